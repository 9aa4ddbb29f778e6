// No tap is lost to a panel that has been closed: the next thing can be pressed at once.
#include <gtest/gtest.h>

#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "runtime/driver.h"
#include "runtime/input.h"
#include "runtime/widgets.h"
#include "scenes/all_screens.h"

using namespace runtime;

namespace {

struct Case {
  const char* scene;
  std::vector<const char*> open;  // the buttons that lead to the panel
  const char* close;
  const char *next, *shows;  // what is pressed then, and what comes of it
};

void PrintTo(const Case& c, std::ostream* out) { *out << c.close << ", then " << c.next; }

class QuickFingers : public testing::TestWithParam<Case> {};
INSTANTIATE_TEST_SUITE_P(
    Panels, QuickFingers,
    testing::Values(Case{"MenuMultiplayer", {"PauseButton"}, "btnResume", "InfoButton", "PowerCard"},
                    Case{"MenuMultiplayer", {"PauseButton"}, "btnResume", "PauseButton", "btnResume"},
                    Case{"MenuMultiplayer",
                         {"PauseButton", "btnQuit"},
                         "Cancel",
                         "btnRestart",
                         "RestartConfirmMessagePrefab(Clone)"},
                    Case{"MenuMultiplayer", {"InfoButton"}, "PowerCard", "PauseButton", "btnResume"},
                    Case{"MenuMultiplayer", {"SendEmail"}, "Close", "SendEmail", "GameLogBugPrefab(Clone)"},
                    Case{"MenuMultiplayer", {"SendEmail"}, "Close", "PauseButton", "btnResume"},
                    Case{"MainMenu", {"SettingsButton"}, "btnResume", "Companion", "CompanionMainMenu/Backing"},
                    Case{"MainMenu", {"SettingsButton"}, "btnResume", "SettingsButton", "SettingsMenu/Card"},
                    Case{"MainMenu", {"Companion"}, "CompanionMainMenu/Back", "SettingsButton", "SettingsMenu/Card"}));

TEST_P(QuickFingers, FindTheNextButtonAtOnce) {
  const Case& c = GetParam();
  Driver game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3});
  App& app = game.app();
  WriteStartDefaults();
  WriteMatchDefaults();
  scenes::addAllScreens(app);
  CreateLastingObjects(app);
  const auto press = [&](const char* button, double wait) {
    ASSERT_TRUE(game.tap(button)) << button;
    game.run(wait);
  };
  const auto isSeen = [&](const char* name) {
    if (!app.find(name) || !game.shown(name)) return false;
    const auto corners = game.object(name).get<Box>()->corners();
    return Rect{0, 0, App::kScreenWidth, app.screenHeight()}.contains((corners[0] + corners[2]) * 0.5f);
  };
  for (const double after : {0.1, 0.3, 0.6}) {
    game.open(c.scene);
    game.run(0.5);
    game.key("Return");  // no splash
    game.run(5);
    for (const char* button : c.open) press(button, 1.5);
    press(c.close, after);
    press(c.next, 1.5);
    EXPECT_TRUE(isSeen(c.shows)) << after << " s after " << c.close;
    game.key("Escape");
    game.run(1.5);
    EXPECT_FALSE(isSeen(c.shows)) << "no way back, " << after << " s after " << c.close;
  }
}

}  // namespace
