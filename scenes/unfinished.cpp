#include "scenes/unfinished.h"

#include "app/shell/back_key.h"
#include "match/services/screens.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/model.h"
#include "scenes/parts.h"
#include "scenes/skies.h"
#include "scenes/stones.h"

namespace scenes {

using namespace runtime;

namespace {

void build(App& app, Stone stone, const char* words, Screen before) {
  app.create("Main Camera").add<Camera>();
  Object& screen = canvas(app, "Canvas");
  sky(screen, Hour::kMorning);
  view(screen, "Isle", {kCentre, {0, 130}, {700, 740}}, 10.6f, {30, 30, 0},
       [stone](Object& stage) { addStone(stage, stone); });
  Object& panel = picture(screen, "Panel", {kCentre, {0, -360}, {1100, 130}}, "panel.gold").object();
  text(panel, "Missing", {kCentre, {0, 0}, {1040, 100}}, words, 40);
  Button& back = iconButton(screen, "Back", {kTopLeft, {85, -85}, {100, 100}}, "icon.left");
  back.object().add<WayBack>();
  back.pressed.add(&app, [&app, before] {
    playClick();
    playTheme(app, Theme::kMenu);
    goTo(before);
  });
}

}  // namespace

void addUnfinishedScreens(App& app) {
  addSkies();
  app.addScene("CompanionLog", [](App& a) {
    build(a, Stone::kLocal, "Matches of the board game can't be logged yet.", Screen::MainMenu);
  });
}

}  // namespace scenes
