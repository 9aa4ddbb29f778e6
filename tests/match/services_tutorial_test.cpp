// The guided first match, from its opening to the victory.
#include <gtest/gtest.h>

#include "board_check.h"
#include "match/catalogue/player_prefs.h"
#include "match/model/curtain.h"
#include "match/turn/hourglass.h"
#include "match_table.h"
#include "runtime/widgets.h"
#include "tap_player.h"

namespace {

struct GuidedMatch : testing::Test {
  GuidedMatch() : table({}, {God::Mortal, "CPU1"}) {
    PlayerPrefs::SetString("TutorialMode", "true");
    // As the menus do: the curtain with both players' names stays down until the opening is over.
    PlayerPrefs::SetString("CharacterSelect", "Local");
    PlayerPrefs::SetString("LoadingCanvas", "Play");
    table.open();
    EXPECT_FALSE(table.app.findComponent<Curtain>()->done);
    for (int i = 0; i < 600 && !table.gm->RecoveringBoardGameStateCompleted; ++i) table.frames();
  }
  std::string words() {
    const runtime::Object* popup = table.app.find("TutorialModePopup(Clone)");
    return popup ? popup->child("Content/UnlockText")->get<runtime::Text>()->text : "";
  }
  MatchTable table;
};

TEST_F(GuidedMatch, LeadsToTheVictory) {
  GameManager& gm = *table.gm;
  ASSERT_EQ(gm.legal().histCount, 24);
  ASSERT_TRUE(table.rest());
  EXPECT_EQ(wrongOnBoard(gm), "");
  EXPECT_EQ(gm.activeplayer, 0);
  EXPECT_EQ(gm.CTC->player, 0);
  EXPECT_EQ(words(), "LET'S START!!\n\nSELECT YOUR WORKER...");

  table.tap(squareOf("a2"));  // not the one of the script
  table.frames(2);
  EXPECT_EQ(gm.activepawn, -1);
  EXPECT_NE(table.app.findByTag("Tutorial"), nullptr);
  table.tap(squareOf("d3"));
  table.frames(2);
  EXPECT_EQ(gm.activepawn, 0);
  EXPECT_EQ(words(), "MOVE...");

  const std::pair<const char*, const char*> steps[] = {{"d3->c2", "...AND THEN BUILD."},
                                                       {"Tile-b3", "BUILD A DOME"},
                                                       {"a2->b3", "BUILD A DOME"},
                                                       {"Dome-b4", "MOVE UP TO LEVEL THREE TO WIN!"},
                                                       {"b3->b2", "NICE WORK!"}};
  for (const auto& [action, next] : steps) {
    TapPlayer(table).play(action);
    ASSERT_TRUE(table.rest());
    EXPECT_EQ(words().substr(0, std::string(next).size()), next);
    EXPECT_EQ(gm.GameEnd ? "" : wrongOnBoard(gm), "");  // the winner dances
  }
  EXPECT_TRUE(gm.GameEnd && gm.m_Players[0].isWinner);
}

}  // namespace
