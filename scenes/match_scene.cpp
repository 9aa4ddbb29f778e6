#include "scenes/match_scene.h"

#include "match/catalogue/developer.h"
#include "match/catalogue/seat_color.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/leader_board.h"
#include "net/online/local_host.h"
#include "scenes/effects.h"
#include "scenes/look.h"
#include "scenes/match_developer.h"
#include "scenes/match_screen.h"
#include "scenes/match_sprites.h"
#include "scenes/match_world.h"
#include "scenes/online_room.h"
#include "scenes/rules_card.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

// The older set-up lets the second player choose his colour.
void showPlayersColors() {
  for (int player : {0, 1}) {
    const Color usual = color::kPlayers[player];
    const Color own = setting::multiplayer() ? usual : seatColor(setting::seat(player).color()).value_or(usual);
    addPlayerSprites(player, own);
    addPlayerMedals(player, own == usual ? color::kMedals[player] : mix(own, color::kInk, 0.35f));
  }
}

void buildMatch(App& app) {
  showPlayersColors();
  Object& screen = buildMatchScreen(app);
  buildMatchWorld(app);
  auto& gm = app.create("GameManager").add<GameManager>();
  connectMatchScreen(screen, gm);
  if (withDeveloperTools) addDeveloperControls(screen);
}

void buildOnOneDevice(App& app) {
  buildMatch(app);
  app.create("NetworkManager").add<NetworkManagerHUDCustom>();
  if (setting::multiplayer()) addOlderRoom(*app.find("Canvas"));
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
