// The guided first match, from its opening to the victory.
#include <gtest/gtest.h>

#include "board_check.h"
#include "match/catalogue/settings.h"
#include "match/services/end_game_menus.h"
#include "match/services/tutorial.h"
#include "match/turn/hourglass.h"
#include "match_table.h"
#include "runtime/widgets.h"
#include "tap_player.h"

namespace {

struct GuidedMatch : testing::Test {
  GuidedMatch() : table({}, {God::Mortal, "CPU1"}) {
    // As the menus do.
    setting::tutorialMode = true;
    setting::pickMode = setting::PickMode::Local;
    setting::loadingCanvas = setting::Loading::Play;
    table.open();
  }
  // The card covers the opening until it has been read.
  void begin() {
    table.frames(600);
    ASSERT_TRUE(card());
    EXPECT_FALSE(gm().RecoveringBoardGameStateCompleted);
    EXPECT_EQ(gm().legal().histCount, 24);
    press("Start");
    press("PauseButton");  // the menu stops the clock of the game
    table.frames(20);
    EXPECT_FALSE(card());
    press("btnResume");
    table.frames(10);
    ASSERT_TRUE(table.rest());
  }
  void press(const char* button) {
    const runtime::Object* found = table.app.find(button);
    ASSERT_TRUE(found) << button;
    const runtime::Vec2 at = found->get<runtime::Box>()->rect().centre();
    table.touch(at);
  }
  const RulesCard* card() const { return table.app.findComponent<RulesCard>(); }
  GameManager& gm() const { return *table.gm; }
  std::string words() const {
    const runtime::Object* popup = table.app.find("TutorialModePopup(Clone)");
    const std::string all = popup ? popup->child("Content/UnlockText")->get<runtime::Text>()->text : "";
    return all.substr(0, all.find('\n'));
  }
  std::size_t marks(const char* tag) const { return table.app.allByTag(tag).size(); }
  MatchTable table;
};

TEST_F(GuidedMatch, LeadsToTheVictoryAndBeginsAnew) {
  begin();
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(wrongOnBoard(gm()), "");
    EXPECT_EQ(gm().activeplayer, 0);
    EXPECT_EQ(gm().CTC->player, 0);
    EXPECT_EQ(words(), "LET'S START!");
    EXPECT_EQ(marks("ArrowSelectIndicator"), 1u);

    table.tap(squareOf("a2"));  // not the one of the script
    table.frames(2);
    EXPECT_EQ(gm().activepawn, -1);
    table.tap(squareOf("d3"));
    table.frames(2);
    EXPECT_EQ(gm().activepawn, 0);
    EXPECT_EQ(words(), "MOVE...");
    EXPECT_EQ(marks("MovementIndicator"), 1u) << "only where the script goes";

    const std::pair<const char*, const char*> steps[] = {{"d3->c2", "...AND THEN BUILD."},
                                                         {"Tile-b3", "BUILD A DOME TO STOP THE OPPONENT!"},
                                                         {"a2->b3", "BUILD A DOME TO STOP THE OPPONENT!"},
                                                         {"Dome-b4", "MOVE UP TO LEVEL THREE TO WIN!"},
                                                         {"b3->b2", "NICE WORK!"}};
    for (const auto& [action, next] : steps) {
      TapPlayer(table).play(action);
      ASSERT_TRUE(table.rest());
      EXPECT_EQ(words(), next);
      EXPECT_EQ(gm().GameEnd ? "" : wrongOnBoard(gm()), "");
    }
    EXPECT_TRUE(gm().GameEnd && gm().m_Players[0].isWinner);
    if (round > 0) break;

    table.frames(100);
    ASSERT_TRUE(table.app.findComponent<GameEndVictoryMenu>());
    EXPECT_FALSE(table.app.find("SwapGods"));
    press("Replay");
    table.frames(2);
    begin();
  }
}

TEST_F(GuidedMatch, TellsWhatIsDueAfterAnUndo) {
  begin();
  TapPlayer(table).play("d3->c2");
  ASSERT_TRUE(table.rest());
  EXPECT_EQ(words(), "...AND THEN BUILD.");
  gm().ResetGame();
  ASSERT_TRUE(table.rest());
  EXPECT_EQ(words(), "LET'S START!");
  EXPECT_EQ(marks("ArrowSelectIndicator"), 1u);

  TapPlayer(table).play("d3->c2");
  ASSERT_TRUE(table.rest());
  TapPlayer(table).play("Tile-b3");
  table.frames(25);  // the hourglass runs
  ASSERT_TRUE(gm().CountDownStarted);
  EXPECT_EQ(words(), "");
  gm().CTC->UndoPressed();
  ASSERT_TRUE(table.rest());
  EXPECT_EQ(words(), "LET'S START!");
}

}  // namespace
