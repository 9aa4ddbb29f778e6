#include "scenes/match_scene.h"

#include "match/catalogue/developer.h"
#include "match/game_manager.h"
#include "match/services/leader_board.h"
#include "net/online/local_host.h"
#include "scenes/effects.h"
#include "scenes/look.h"
#include "scenes/match_developer.h"
#include "scenes/match_screen.h"
#include "scenes/match_sprites.h"
#include "scenes/match_world.h"
#include "scenes/rules_card.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

void buildMatch(App& app) {
  Object& screen = buildMatchScreen(app);
  buildMatchWorld(app);
  auto& gm = app.create("GameManager").add<GameManager>();
  connectMatchScreen(screen, gm);
  if (withDeveloperTools) addDeveloperControls(screen);
}

void buildOnOneDevice(App& app) {
  buildMatch(app);
  app.create("NetworkManager").add<NetworkManagerHUDCustom>();
}

// "NetworkManager" lives already.
void buildOnTwoDevices(App& app) {
  buildMatch(app);
  app.create("LeaderBoard").add<LeaderBoard>().gameName = "God";
}

}  // namespace

void addMatchScene(App& app) {
  addSprites();
  addGlyphs();
  addMatchSprites();
  addGodSprites();
  addEffects(app);
  addMatchTemplates(app);
  addScreenTemplates(app);
  addSkies();
  addRulesCard(app);
  app.addScene("MenuMultiplayer", buildOnOneDevice);
  app.addScene("Kelvarion", buildOnTwoDevices);
}

}  // namespace scenes
