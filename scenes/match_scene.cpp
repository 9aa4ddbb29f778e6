#include "scenes/match_scene.h"

#include "match/catalogue/player_prefs.h"
#include "match/game_manager.h"
#include "scenes/effects.h"
#include "scenes/look.h"
#include "scenes/match_screen.h"
#include "scenes/match_sprites.h"
#include "scenes/match_world.h"

namespace scenes {

using namespace runtime;

namespace {

// A match that was left says so in the settings. Its next screen is opened; without one, the game ends.
class WayOut : public Component {
 public:
  void frameStep() override {
    if (PlayerPrefs::GetString("StopServer") != "Stop") return;
    PlayerPrefs::SetString("StopServer", "");
    app().requestQuit();
  }
};

void build(App& app) {
  Object& screen = buildMatchScreen(app);
  buildMatchWorld(app);
  auto& gm = app.create("GameManager").add<GameManager>();
  connectMatchScreen(screen, gm);
  app.create("NetworkManager").add<WayOut>();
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
  app.addScene("MenuMultiplayer", build);
}

}  // namespace scenes
