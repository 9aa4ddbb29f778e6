#include "scenes/companion_versus.h"

#include "app/godselect/god_picks.h"
#include "app/shell/back_key.h"
#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/words.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

void build(App& app) {
  menuCamera(app);
  Object& screen = canvas(app, "Canvas");
  picture(screen, "Background", {kCentre, {0, 0}, {1920, 1080}}, "versus").object().get<Box>()->stretch();
  for (const int player : {0, 1}) {
    const int id = GodList().getID(setting::seat(player).godName());
    if (id == -1) continue;
    const CharacterSelectData& god = GodList().data[std::size_t(id)];
    const float x = player == 0 ? -480.f : 480.f;
    picture(screen, "Portrait", {kCentre, {x, 60}, {480, 760}}, god.fullPortrait);
    text(screen, "Name", {kCentre, {x, -390}, {860, 100}}, upper(ShownName(god)), 64, color::kMarble, Font::kTitle);
  }
  Button& back = button(screen, "Back", {kTopLeft, {180, -70}, {280, 90}}, "BACK");
  back.object().add<WayBack>();
  back.pressed.add(&back, [] {
    playClick();
    goTo(Screen::MainMenu);
  });
}

}  // namespace

void addCompanionVersus(App& app) { app.addScene("CompanionVersus", build); }

}  // namespace scenes
