#include "net/online/local_host.h"

#include <string>
#include <vector>

#include "match/catalogue/player_prefs.h"
#include "runtime/app.h"

void NetworkManagerHUDCustom::frameStep() {
  if (PlayerPrefs::GetString("Multiplayer") != "true" && PlayerPrefs::GetString("StartServer") == "Start") {
    app().log("NetworkManagerHUD=StartHost");
    PlayerPrefs::SetString("StartServer", "Started");
  }
  const std::string stop = PlayerPrefs::GetString("StopServer");
  if (stop != "Stop" && stop != "StopIt") return;
  app().log("NetworkManagerHUD=StopHost");
  PlayerPrefs::SetString("StopServer", "Stopped");
  returnToScreen();
}

void NetworkManagerHUDCustom::returnToScreen() {
  // The wanted screen first, then those that lie before it.
  std::vector<const char*> screens{"MainMenu"};
  const std::string from = PlayerPrefs::GetString("WhereToGo");
  if (from == "Local" || from == "Odyssey") {
    PlayerPrefs::SetString("WhereToGo", "");
    screens = {from == "Local" ? "CharacterSelect" : "Odyssey", "ModeSelect", "MainMenu"};
  }
  for (const char* screen : screens) {
    if (app().hasScene(screen)) return app().loadScene(screen);
    app().log(std::string("There is no screen \"") + screen + "\" yet");
  }
  app().requestQuit();
}
