// A walk from the title through every button that one meets, to every screen and back, in both languages.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "app/godselect/god_grid.h"
#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/driver.h"
#include "runtime/input.h"
#include "runtime/sound.h"
#include "runtime/widget_tree.h"
#include "runtime/widgets.h"
#include "scenes/all_screens.h"

using namespace runtime;

namespace {

class Walker {
 public:
  explicit Walker(std::string language)
      : language_(std::move(language)), game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}) {
    game.frameLength = 1 / 20.0;
    app.setLanguage(language_);
    WriteStartDefaults();
    WriteMatchDefaults();
    setting::benchmark = 300;  // measured already
    setting::benchmarkIsFair = true;
    scenes::addAllScreens(app);
    CreateLastingObjects(app);
  }

  // Presses whatever can be pressed here and hasn't been, and then what appears behind it.
  void walk() { explore({}); }

  std::set<std::string> screens;
  std::size_t pressed() const { return done_.size(); }

 private:
  using Way = std::vector<std::string>;  // names of buttons, from the title on

  // Until something can be pressed again: a match opens behind a curtain.
  void wait(double seconds) {
    game.run(seconds);
    for (int i = 0; i < 30 && controls(1).empty(); ++i) game.run(0.5);
    screens.insert(app.sceneName());
  }

  static std::string pathOf(const Object& o) {
    if (o.get<CharacterSelectButton>()) return "tile";  // chance deals them
    return o.parent() ? pathOf(*o.parent()) + "/" + o.name() : o.name();
  }
  // The god selection is another one for each purpose.
  std::string placeOf(const std::string& control) const {
    if (control.starts_with("CanvasFilms/")) return control;  // one player for all
    const bool forMany = app.sceneName() == "CharacterSelect";
    return app.sceneName() + (forMany ? " " + std::string(setting::pickMode.text()) : "") + ": " + control;
  }

  // Every text that one sees can be read, and stays in its place.
  void readAll() {
    std::vector<Canvas*> canvases;
    visitWidgets(app, canvases, [&](const Object& object, const Box* box, const WidgetState& state) {
      const auto* text = object.get<Text>();
      if (!text || !box || !text->visible || text->text.empty() || state.opacity < 0.9f || text->tint.a < 0.5f) return;
      const Vec2 set = text->extent();
      const Rect room = box->localRect();
      EXPECT_GE(text->shownSize() * object.worldScale().y, 22) << placeOf(pathOf(object)) << ": " << text->text;
      EXPECT_LE(set.x, room.width + 4) << placeOf(pathOf(object)) << ": " << text->text;
      EXPECT_LE(set.y, room.height + 8) << placeOf(pathOf(object)) << ": " << text->text;
    });
  }

  // What a button's code looks for by name is there. Where it isn't, the player sees nothing happen.
  void readLog() {
    for (const std::string& line : app.logLines())
      for (const char* fault : {"no template is called", "is destroyed or was never set"})
        if (line.find(fault) != line.npos && faults_.insert(line).second) ADD_FAILURE() << line;
  }

  // The first ones, of this path or any, that a tap in their middle would press. Of the gods' tiles one is enough.
  std::vector<Control*> controls(std::size_t most, const std::string& path = {}) {
    std::vector<Control*> all;
    bool hasTile = false;
    const auto add = [&](Control& c) {
      const auto* box = c.object().get<Box>();
      const bool isTile = dynamic_cast<CharacterSelectButton*>(&c);
      if (all.size() == most || !box || !c.usable() || (isTile && hasTile)) return;
      if (!path.empty() && pathOf(c.object()) != path) return;
      const auto corners = box->corners();
      const Vec2 middle = (corners[0] + corners[2]) * 0.5f;
      if (!Rect{0, 0, App::kScreenWidth, app.screenHeight()}.contains(middle)) return;
      const auto under = app.input().under(middle);
      if (under.empty() || under.front()->getInParents<Control>() != &c) return;
      all.push_back(&c);
      hasTile = hasTile || isTile;
    };
    app.each<Button>(add);
    app.each<Toggle>(add);
    app.each<CharacterSelectButton>(add);
    return all;
  }
  Control* find(const std::string& path) {
    const auto found = controls(1, path);
    return found.empty() ? nullptr : found.front();
  }
  std::set<std::string> here() {
    std::set<std::string> names{app.sceneName()};
    for (const Control* c : controls(1000)) names.insert(pathOf(c->object()));
    return names;
  }

  bool press(const std::string& path) {
    const Control* control = find(path);
    if (!control) return false;
    const auto* button = dynamic_cast<const Button*>(control);
    EXPECT_FALSE(button && button->pressed.empty()) << "nothing happens by " << placeOf(path);
    const auto corners = control->object().get<Box>()->corners();
    const auto before = app.sound().latest();
    game.tapAt((corners[0] + corners[2]) * 0.5f);
    game.run(0.3);
    // A tap on the picture of both gods only hurries them.
    if (soundIsReady() && !path.ends_with("VersusPanels"))
      EXPECT_GT(app.sound().latest(), before) << "nothing is heard by " << placeOf(path);
    wait(2.2);
    readAll();
    readLog();
    app.setLanguage(language_);  // a button may have changed it
    return true;
  }
  // From the title, as a player would come back here.
  bool go(const Way& way) {
    app.clock.scale = 1;
    setting::guidedGameDone = false;  // the switch that offers it stands as it did
    game.open("MainMenu");
    game.key("Return");  // no splash, no flight
    wait(1.5);
    return std::ranges::all_of(way, [&](const std::string& path) { return press(path); });
  }

  void explore(const Way& way) {
    ASSERT_TRUE(go(way));
    const std::set<std::string> place = here();
    for (const std::string& path : place) {
      if (path == app.sceneName() || !done_.insert(placeOf(path)).second) continue;
      SCOPED_TRACE(placeOf(path));
      if (here() != place) ASSERT_TRUE(go(way));
      if (!press(path) || here() == place) continue;
      const bool isNew = std::ranges::any_of(
          here(), [&](const std::string& p) { return p != app.sceneName() && !done_.contains(placeOf(p)); });
      goBack();
      Way on = way;
      on.push_back(path);
      if (isNew) explore(on);
      if (here() != place) ASSERT_TRUE(go(way));
    }
  }

  // By the back key alone one always comes to the title.
  void goBack() {
    const std::string from = app.sceneName();
    for (int i = 0; i < 12 && app.sceneName() != "MainMenu"; ++i) {
      game.key("Escape");
      wait(2.5);
      if (Control* leave = find("Canvas/QuitConfirmMessagePrefab(Clone)/Confirm")) leave->clicked(), wait(2.5);
      if (app.sceneName() == "MenuMultiplayer" && app.clock.scale == 0)  // the back key goes on with the match
        if (Control* quit = find("Canvas/PauseMenu/Panel/btnQuit")) quit->clicked(), wait(1);
      if (Control* leave = find("Canvas/QuitConfirmMessagePrefab(Clone)/Confirm")) leave->clicked(), wait(2.5);
    }
    EXPECT_EQ(app.sceneName(), "MainMenu") << "from " << from;
  }

  const std::string language_;
  Driver game;
  App& app = game.app();
  std::set<std::string> done_, faults_;
};

class Walk : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(Screens, Walk, testing::Values("English", "Italian"),
                         [](const auto& test) { return test.param; });

TEST_P(Walk, LeadsThroughEveryButtonAndBack) {
  Walker walker(GetParam());
  walker.walk();
  for (const Screen screen : {Screen::MainMenu, Screen::ModeSelect, Screen::CharacterSelect, Screen::Odyssey,
                              Screen::CompanionVersus, Screen::CompanionLog, Screen::Credits, Screen::MenuMultiplayer})
    EXPECT_TRUE(walker.screens.contains(std::string(nameOf(screen)))) << nameOf(screen);
  EXPECT_GT(walker.pressed(), 100u);
}

}  // namespace
