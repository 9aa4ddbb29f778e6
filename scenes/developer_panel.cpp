#include "scenes/developer_panel.h"

#include <functional>
#include <string>
#include <utility>

#include "app/shell/back_key.h"
#include "app/title/intro_transition.h"
#include "app/title/menu_script.h"
#include "runtime/words.h"
#include "scenes/parts.h"
#include "tools/dev/menu/developer_menu.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr Vec2 kButton{290, 56};

// One group of buttons below its heading.
class Column {
 public:
  Column(Object& panel, float x, std::string heading) : panel_(panel), x_(x) {
    text(panel, "Heading", {kTop, {x, -60}, {kButton.x, 40}}, std::move(heading), 26, color::kDarkTerracotta,
         Font::kTitle);
  }
  Place next() { return {kTop, {x_, y_ -= 64}, kButton}; }
  void add(const char* name, const Label& caption, std::function<void()> press) {
    Button& made = button(panel_, name, next(), std::move(caption));
    made.pressed.add(&made, std::move(press));
  }

 private:
  Object& panel_;
  float x_, y_ = -56;
};

void addProgress(Column column, DeveloperMenu& menu) {
  column.add("UnlockAllGods", say("unlock all gods"), [&] { menu.UnlockAllGods(); });
  column.add("LockAllGods", say("lock all gods"), [&] { menu.LockAllGods(); });
  column.add("UnlockAllOdyssey", say("open all islands"), [&] { menu.UnlockAllOdyssey(); });
  column.add("SimulateYes", say("win at once: on"), [&] { menu.SimulateYes(); });
  column.add("SimulateNo", say("win at once: off"), [&] { menu.SimulateNo(); });
  column.add("ClearPlayerPrefs", say("clear everything"), [&] { menu.ClearPlayerPrefs(); });
}

void addScreens(Column column, DeveloperMenu& menu, MenuScript& title) {
  column.add("OnClickAITest", say("test board"), [&] { menu.OnClickAITest(); });
  column.add("OnClickTestCharacterSelect", say("choice of modes"), [&] { menu.OnClickTestCharacterSelect(); });
  column.add("OlderSetUp", say("older set-up"), [&] { menu.OlderSetUp(); });
  column.add("OnClickCompanion", say("the same, companion"), [&] { title.OnClickCompanion(); });
  column.add("OnClickPlayOnline", say("the same, online"), [&] { title.OnClickPlayOnline(); });
}

DeveloperMenu& addServices(Column column, Object& panel) {
  Slider& score = slider(panel, "Score", column.next());
  score.low = 300, score.high = 3000, score.whole = true;
  score.setWithoutNotify(1500);
  auto& menu = panel.add<DeveloperMenu>(score);
  const auto caption = [](float value) { return say("report {}", {std::to_string(int(value))}); };
  column.add("ButtonReportScore", caption(score.value()), [&] { menu.ButtonReportScore(); });
  Text& label = *panel.child("ButtonReportScore")->getInChildren<Text>();
  score.changed.add(&label, [&label, caption](float value) { label.text = caption(value); });
  column.add("ButtonReportAchievements", say("report Achilles"), [&] { menu.ButtonReportAchievements(); });
  column.add("ButtonReportAchievements2", say("report Adonis"), [&] { menu.ButtonReportAchievements2(); });
  column.add("PrintCodes", say("print room codes"), [&] { menu.PrintCodes(); });
  return menu;
}

void addEngine(Column column, DeveloperMenu& menu) {
  column.add("testBalancedPowerCombo", say("balanced pairs"), [&] { menu.testBalancedPowerCombo(); });
  column.add("testAchillesLoss", "Achilles - Atlas", [&] { menu.testAchillesLoss(); });
  column.add("testPanWin", "Hephaestus - Pan", [&] { menu.testPanWin(); });
  column.add("testHermesInfinite", "Hermes - Limus", [&] { menu.testHermesInfinite(); });
  column.add("TestDesktopPlayout", say("engine plays itself"), [&] { menu.TestDesktopPlayout(); });
  column.add("TestRandomPlayout", say("a game by lot"), [&] { menu.TestRandomPlayout(); });
}

void addTexts(Column column, DeveloperMenu& menu) {
  for (const char* tool : {"SetGodDescription", "SetGodDescriptionENG", "SetGoddescriptionITA", "SetSilverAchievement",
                           "SetSilverAchievementENG", "SetSilverAchievementITA", "SetGodPackENG", "SetGodPackITA",
                           "SetGodNameENG", "SetGodNameITA", "PrintGodDescription", "PrintGodPack"})
    column.add(tool, tool, [&menu, tool] { menu.godTexts(tool); });
}

// The panel goes, or nothing could be seen.
void addTitle(Column column, Object& panel) {
  const auto add = [&](const char* name, const Label& caption, void (IntroTransition::*play)()) {
    column.add(name, std::move(caption), [&panel, play] {
      panel.setActive(false);
      if (auto* title = panel.app().findComponent<IntroTransition>()) (title->*play)();
    });
  };
  add("PlayTransition", say("flight down"), &IntroTransition::PlayTransition);
  add("PlayReverseTransition", say("flight up"), &IntroTransition::PlayReverseTransition);
  add("RunTransitionInstant", say("title at once"), &IntroTransition::RunTransitionInstant);
}

}  // namespace

void addDeveloperPanel(App& app) {
  Object& screen = canvas(app, "Developer", 50);
  Button& open = button(screen, "OpenDeveloperPanel", {kLeft, {90, 0}, {150, 60}}, say("DEVELOPER"));
  Object& panel = picture(screen, "DeveloperPanel", {kCentre, {0, 0}, {1880, 920}}, "panel").object();
  open.pressed.add(&open, [&panel] { panel.setActive(true); });

  float x = -775;
  const auto column = [&](std::string heading) { return Column(panel, std::exchange(x, x + 310), std::move(heading)); };
  Column progress = column(say("PROGRESS")), screens = column(say("SCREENS"));
  DeveloperMenu& menu = addServices(column(say("SERVICES")), panel);
  addProgress(progress, menu);
  addScreens(screens, menu, *app.findComponent<MenuScript>());
  addEngine(column(say("ENGINE")), menu);
  addTexts(column(say("GOD TEXTS")), menu);
  addTitle(column(say("TITLE")), panel);

  Button& close = button(panel, "CloseDeveloperPanel", {kBottomRight, {-165, 60}, kButton}, say("CLOSE"));
  close.pressed.add(&close, [&panel] { panel.setActive(false); });
  close.object().add<WayBack>();
  panel.setActive(false);
}

}  // namespace scenes
