// The title's developer panel, by its buttons.
#include "scenes/developer_panel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "match/catalogue/campaign.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "match/services/account.h"
#include "match/services/screens.h"
#include "runtime/driver.h"
#include "scenes/all_screens.h"
#include "tools/dev/menu/engine_trials.h"
#include "tools/dev/menu/service_ids.h"

using namespace runtime;

namespace {

class DeveloperPanel : public testing::Test {
 protected:
  DeveloperPanel() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}), app(game.app()) {
    withDeveloperTools = true;
    setting::benchmark = 300;  // measured already
    setting::benchmarkIsFair = true;
    WriteStartDefaults();
    WriteMatchDefaults();
    scenes::addAllScreens(app);
    open();
  }
  void open() {
    game.open("MainMenu");
    game.key("Return");  // no splash, no flight
    game.run(1);
    press("OpenDeveloperPanel");
  }
  void press(std::string_view button) {
    ASSERT_TRUE(game.tap(button)) << button;
    game.run(0.3);
  }

  Driver game;
  App& app;
};

TEST_F(DeveloperPanel, ChangesTheProgress) {
  const auto nodes = campaign::nodes();
  const auto won = [&] {
    return std::ranges::count_if(nodes, [](const CampaignNode& n) { return setting::godWon(namesOf(n.god).list)(); });
  };
  press("UnlockAllGods");
  EXPECT_EQ(won(), 25);
  press("LockAllGods");
  EXPECT_EQ(won(), 0);

  campaign::earnTrophy(nodes.front());  // what was won is open again
  press("UnlockAllOdyssey");
  for (const CampaignNode& node : nodes) {
    EXPECT_EQ(campaign::stateOf(node), OdysseyLevelNodeState::AVAILABLE);
    for (int match = 0; match < 3; ++match) EXPECT_EQ(campaign::stateOf(node, match), OdysseyMatchMenuState::AVAILABLE);
  }
  press("SimulateYes");
  EXPECT_TRUE(setting::simulateOdysseyMatch());

  setting::onlineName = "Ann";
  press("ClearPlayerPrefs");
  EXPECT_FALSE(setting::onlineName.isStored() || setting::simulateOdysseyMatch());
  EXPECT_EQ(campaign::stateOf(nodes.front()), OdysseyLevelNodeState::AVAILABLE);
  EXPECT_EQ(campaign::stateOf(nodes.back()), OdysseyLevelNodeState::LOCKED);
}

TEST_F(DeveloperPanel, JumpsToOtherScreens) {
  const std::pair<const char*, Screen> kWays[] = {{"OnClickAITest", Screen::MenuMultiplayer2},
                                                  {"OnClickTestCharacterSelect", Screen::ModeSelect},
                                                  {"OlderSetUp", Screen::SelectPlayers},
                                                  {"OnClickCompanion", Screen::SelectPlayers},
                                                  {"OnClickPlayOnline", Screen::SelectPlayers}};
  for (const auto& [button, screen] : kWays) {
    press(button);
    const std::string_view wanted = nameOf(screen);
    EXPECT_TRUE(game.runUntil([&] { return app.sceneName() == wanted; }, 5)) << button;
    open();
  }
}

TEST_F(DeveloperPanel, EveryOtherButtonWorks) {
  for (const char* button : {"ButtonReportScore",
                             "ButtonReportAchievements",
                             "ButtonReportAchievements2",
                             "PrintCodes",
                             "testBalancedPowerCombo",
                             "testAchillesLoss",
                             "testPanWin",
                             "testHermesInfinite",
                             "TestRandomPlayout",
                             "SetGodDescription",
                             "SetGodDescriptionENG",
                             "SetGoddescriptionITA",
                             "SetSilverAchievement",
                             "SetSilverAchievementENG",
                             "SetSilverAchievementITA",
                             "SetGodPackENG",
                             "SetGodPackITA",
                             "SetGodNameENG",
                             "SetGodNameITA",
                             "PrintGodPack"})
    press(button);
  // Without an id nothing is reported.
  EXPECT_FALSE(setting::achievement("achievement_achilles_challenge")());
  for (const char* button : {"RunTransitionInstant", "PlayReverseTransition", "PlayTransition"}) {
    press(button);
    EXPECT_FALSE(game.shown("DeveloperPanel"));
    game.run(10);
    press("OpenDeveloperPanel");
  }
}

TEST(ServiceIds, NameTwoTrophiesForEachGod) {
  const std::vector<std::string> names = service_ids::names();
  EXPECT_EQ(std::set(names.begin(), names.end()).size(), names.size());
  for (const char* name : {"achievement_castor_and_pollux_challenge", "achievement_circe_odyssey"})
    EXPECT_NE(std::ranges::find(names, name), names.end()) << name;
}

// Long games with domes anywhere, two blocks at once, walks of both workers and passes; none is over at its end.
TEST(EngineTrials, TheRecordedGamesArePlayed) {
  const int kActions[] = {28, 22, 32};
  for (std::size_t i = 0; i < 3; ++i) {
    const trials::RecordedGame& game = trials::recordedGames()[i];
    const trials::Played played = trials::replay(game);
    EXPECT_EQ(played.actions, kActions[i]) << game.name;
    EXPECT_EQ(played.description, game.then) << game.name;
  }
}

TEST(EngineTrials, PathsGoOnAsTheyShould) {
  using namespace trials;
  const auto artemis = apiWithHistoryApplied("ARTEMIS", "MAN", movesArtemisGated);
  EXPECT_EQ(verify(artemis, "a1", "->b2", "->b2"), "");
  EXPECT_EQ(verify(artemis, "a1", "->b2;->a2", ""), "it ends at ->b2\nit goes on from ->b2\n");
  const auto persephone = apiWithHistoryApplied("PERSEPHONE", "ARTEMIS", movesPersephoneArtemis);
  EXPECT_EQ(verify(persephone, "a3", "", "->b3;->b2"), "") << "she has to climb, and the block is two steps away";
  const auto triton = apiWithHistoryApplied("TRITON", "HARPIES", movesTritonHarpies);
  EXPECT_EQ(verify(triton, "a2", "->a3=>a4;->b2=>e2;->a1", "->a3=>a4;->a1"), "");
}

TEST(EngineTrials, SayWhatTheyFound) {
  std::vector<std::string> said;
  const trials::Say say = [&](std::string_view line) { said.emplace_back(line); };
  trials::testBalancedPowerCombo(say);
  EXPECT_EQ(said, (std::vector<std::string>{"3 Apollo Artemis Apollo", "0", "3 Limus Jason Jason"}));
  unsigned n = 0;
  trials::TestRandomPlayout(say,
                            [&](int below) { return int((n = n * 1103515245 + 12345) / 65536 % unsigned(below)); });
  EXPECT_GT(said.size(), 20u);
  EXPECT_TRUE(said.back().starts_with("Applied ")) << said.back();
}

}  // namespace
