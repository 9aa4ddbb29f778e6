#include "scenes/developer_panel.h"

#include <functional>
#include <string>
#include <utility>

#include "app/shell/back_key.h"
#include "app/shell/intro_transition.h"
#include "app/shell/menu_script.h"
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
  void add(const char* name, std::string caption, std::function<void()> press) {
    Button& made = button(panel_, name, next(), std::move(caption));
    made.pressed.add(&made, std::move(press));
  }

 private:
  Object& panel_;
  float x_, y_ = -56;
};

void addProgress(Column column, DeveloperMenu& menu) {
  column.add("UnlockAllGods", localized("unlock all gods", "sblocca gli dei"), [&] { menu.UnlockAllGods(); });
  column.add("LockAllGods", localized("lock all gods", "blocca gli dei"), [&] { menu.LockAllGods(); });
  column.add("UnlockAllOdyssey", localized("open all islands", "apri le isole"), [&] { menu.UnlockAllOdyssey(); });
  column.add("SimulateYes", localized("win at once: on", "vinci subito: sì"), [&] { menu.SimulateYes(); });
  column.add("SimulateNo", localized("win at once: off", "vinci subito: no"), [&] { menu.SimulateNo(); });
  column.add("ClearPlayerPrefs", localized("clear everything", "cancella tutto"), [&] { menu.ClearPlayerPrefs(); });
}

void addScreens(Column column, DeveloperMenu& menu, MenuScript& title) {
  column.add("OnClickAITest", localized("test board", "plancia di prova"), [&] { menu.OnClickAITest(); });
  column.add("OnClickTestCharacterSelect", localized("choice of modes", "scelta del modo"),
             [&] { menu.OnClickTestCharacterSelect(); });
  column.add("OlderSetUp", localized("older set-up", "vecchia preparazione"), [&] { menu.OlderSetUp(); });
  column.add("OnClickCompanion", localized("the same, companion", "la stessa, da tavolo"),
             [&] { title.OnClickCompanion(); });
  column.add("OnClickPlayOnline", localized("the same, online", "la stessa, online"),
             [&] { title.OnClickPlayOnline(); });
}

DeveloperMenu& addServices(Column column, Object& panel) {
  Slider& score = slider(panel, "Score", column.next());
  score.low = 300, score.high = 3000, score.whole = true;
  score.setWithoutNotify(1500);
  auto& menu = panel.add<DeveloperMenu>(score);
  const auto caption = [](float value) { return localized("report ", "invia ") + std::to_string(int(value)); };
  column.add("ButtonReportScore", caption(score.value()), [&] { menu.ButtonReportScore(); });
  Text& label = *panel.child("ButtonReportScore")->getInChildren<Text>();
  score.changed.add(&label, [&label, caption](float value) { label.text = caption(value); });
  column.add("ButtonReportAchievements", localized("report Achilles", "invia Achille"),
             [&] { menu.ButtonReportAchievements(); });
  column.add("ButtonReportAchievements2", localized("report Adonis", "invia Adone"),
             [&] { menu.ButtonReportAchievements2(); });
  column.add("PrintCodes", localized("print room codes", "stampa codici"), [&] { menu.PrintCodes(); });
  return menu;
}

void addEngine(Column column, DeveloperMenu& menu) {
  column.add("testBalancedPowerCombo", localized("balanced pairs", "coppie equilibrate"),
             [&] { menu.testBalancedPowerCombo(); });
  column.add("testAchillesLoss", "Achilles - Atlas", [&] { menu.testAchillesLoss(); });
  column.add("testPanWin", "Hephaestus - Pan", [&] { menu.testPanWin(); });
  column.add("testHermesInfinite", "Hermes - Limus", [&] { menu.testHermesInfinite(); });
  column.add("TestDesktopPlayout", localized("engine plays itself", "gioca da solo"),
             [&] { menu.TestDesktopPlayout(); });
  column.add("TestRandomPlayout", localized("a game by lot", "partita a caso"), [&] { menu.TestRandomPlayout(); });
}

void addTexts(Column column, DeveloperMenu& menu) {
  for (const char* tool : {"SetGodDescription", "SetGodDescriptionENG", "SetGoddescriptionITA", "SetSilverAchievement",
                           "SetSilverAchievementENG", "SetSilverAchievementITA", "SetGodPackENG", "SetGodPackITA",
                           "SetGodNameENG", "SetGodNameITA", "PrintGodDescription", "PrintGodPack"})
    column.add(tool, tool, [&menu, tool] { menu.godTexts(tool); });
}

// The panel goes, or nothing could be seen.
void addTitle(Column column, Object& panel) {
  const auto add = [&](const char* name, std::string caption, void (IntroTransition::*play)()) {
    column.add(name, std::move(caption), [&panel, play] {
      panel.setActive(false);
      if (auto* title = panel.app().findComponent<IntroTransition>()) (title->*play)();
    });
  };
  add("PlayTransition", localized("flight down", "volo in basso"), &IntroTransition::PlayTransition);
  add("PlayReverseTransition", localized("flight up", "volo in alto"), &IntroTransition::PlayReverseTransition);
  add("RunTransitionInstant", localized("title at once", "titolo subito"), &IntroTransition::RunTransitionInstant);
}

}  // namespace

void addDeveloperPanel(App& app) {
  Object& screen = canvas(app, "Developer", 50);
  Button& open = button(screen, "OpenDeveloperPanel", {kLeft, {90, 0}, {150, 60}}, localized("DEVELOPER", "SVILUPPO"));
  Object& panel = picture(screen, "DeveloperPanel", {kCentre, {0, 0}, {1880, 920}}, "panel").object();
  open.pressed.add(&open, [&panel] { panel.setActive(true); });

  float x = -775;
  const auto column = [&](std::string heading) { return Column(panel, std::exchange(x, x + 310), std::move(heading)); };
  Column progress = column(localized("PROGRESS", "PROGRESSI")), screens = column(localized("SCREENS", "SCHERMATE"));
  DeveloperMenu& menu = addServices(column(localized("SERVICES", "SERVIZI")), panel);
  addProgress(progress, menu);
  addScreens(screens, menu, *app.findComponent<MenuScript>());
  addEngine(column(localized("ENGINE", "MOTORE")), menu);
  addTexts(column(localized("GOD TEXTS", "TESTI DEGLI DEI")), menu);
  addTitle(column(localized("TITLE", "TITOLO")), panel);

  Button& close =
      button(panel, "CloseDeveloperPanel", {kBottomRight, {-165, 60}, kButton}, localized("CLOSE", "CHIUDI"));
  close.pressed.add(&close, [&panel] { panel.setActive(false); });
  close.object().add<WayBack>();
  panel.setActive(false);
}

}  // namespace scenes
