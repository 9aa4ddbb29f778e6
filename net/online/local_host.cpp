#include "net/online/local_host.h"

#include <string>
#include <vector>

#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "runtime/app.h"

void NetworkManagerHUDCustom::frameStep() {
  if (!setting::multiplayer() && setting::startServer() == setting::Request::Asked) {
    app().log("NetworkManagerHUD=StartHost");
    setting::startServer = setting::Request::Served;
    if (setting::tutorialMode()) setting::guidedGameBegun = true;
  }
  const setting::Stop stop = setting::stopServer();
  if (stop != setting::Stop::Stop && stop != setting::Stop::StopIt) return;
  app().log("NetworkManagerHUD=StopHost");
  setting::stopServer = setting::Stop::Stopped;
  setting::tutorialMode = false;  // whoever leaves the guided game chooses from all gods next
  returnToScreen();
}

void NetworkManagerHUDCustom::returnToScreen() {
  // The wanted screen first, then those that lie before it.
  const setting::WhereToGo wanted = setting::whereToGo();
  setting::whereToGo = setting::WhereToGo::None;
  std::vector<Screen> screens{Screen::MainMenu};
  if (wanted == setting::WhereToGo::Local) screens = {Screen::CharacterSelect, Screen::ModeSelect, Screen::MainMenu};
  if (wanted == setting::WhereToGo::Odyssey) screens = {Screen::Odyssey, Screen::ModeSelect, Screen::MainMenu};
  for (const Screen screen : screens) {
    if (exists(screen)) return goTo(screen);
    app().log("There is no screen \"" + std::string(nameOf(screen)) + "\" yet");
  }
  app().requestQuit();
}

void RemoveLastMatch(runtime::App& app) {
  if (setting::searchGoesOn()) return;
  for (const char* name : {"NetworkManager", "Player(Clone)"})
    while (runtime::Object* left = app.find(name)) left->destroy();
}
