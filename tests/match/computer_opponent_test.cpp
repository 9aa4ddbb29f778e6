// A person against the computer: whatever happens while it thinks, its thoughts end with their position.
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "match/catalogue/player_prefs.h"
#include "match/services/end_menus.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "tap_player.h"

namespace {

class Opponent : public testing::Test {
 protected:
  Opponent() : table({God::Pan}, {God::Atlas, "CPU1"}), gm(*table.gm) {}

  // Plays for the person until the computer wonders about its move, which takes it long.
  void letItThink(int inTurnOf = 1) {
    playUntil(inTurnOf, "CPU5");
    ASSERT_TRUE(thinks());
    frames(15);  // its thread is at it
    ASSERT_TRUE(thinks());
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      table.frames();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  }
  void playUntil(int inTurnOf, const char* level) {
    while (!(gm.activeplayer == inTurnOf && gm.mover() == 1 && thinks())) {
      PlayerPrefs::SetString("Player2CPU", gm.activeplayer == -1 ? "CPU1" : level);
      if (gm.mover() == 0 && !gm.CoroutineRunning() && !gm.CountDownStarted) TapPlayer(table).play(*gm.legal().begin());
      frames(1);
    }
  }
  bool thinks() const { return gm.m_ORVU.OrvuStatus == OrvuIntegration::RUNNING; }

  MatchTable table;
  GameManager& gm;
};

TEST_F(Opponent, ThinksAnewAfterAnUndo) {
  letItThink();
  gm.ResetGame();
  EXPECT_FALSE(thinks());
  letItThink();
}

TEST_F(Opponent, ThinksWhileTheHourglassOfThePersonRuns) {
  playUntil(0, "CPU1");
  ASSERT_TRUE(thinks() && gm.CountDownStarted);
  const int played = gm.legal().histCount;
  while (thinks()) {  // the match's time stands still
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    table.app.frame(0);
  }
  ASSERT_EQ(gm.m_ORVU.OrvuStatus, OrvuIntegration::DONE);
  for (; gm.activeplayer == 0; frames(1)) ASSERT_EQ(gm.legal().histCount, played) << "it isn't its turn yet";
  frames(1);
  EXPECT_EQ(gm.legal().histCount, played + 1) << "it knows already";
}

TEST_F(Opponent, ForgetsATurnThatIsTakenBack) {
  letItThink(0);
  const int played = gm.legal().histCount;
  gm.CTC->UndoPressed();
  frames(100);
  EXPECT_FALSE(thinks());
  EXPECT_EQ(gm.mover(), 0);
  EXPECT_EQ(gm.legal().histCount, played - 2);
}

TEST_F(Opponent, StopsAtTheEnd) {
  letItThink();
  gm.ending().Resign();
  frames(20);
  EXPECT_TRUE(gm.GameEnd);
  EXPECT_FALSE(thinks());
}

TEST_F(Opponent, PlaysARematch) {
  letItThink();
  gm.endMenus().RestartWithSameGods(false);
  for (int i = 0; i < 1000 && gm.legal().histCount > 0; ++i) frames(1);
  frames(5);
  EXPECT_FALSE(thinks());
  EXPECT_EQ(gm.legal().histCount, 0);
  letItThink();
}

TEST_F(Opponent, IsGoneWithItsScene) {
  letItThink();
  table.open();  // the same scene, anew
  EXPECT_EQ(table.gm->m_ORVU.OrvuStatus, OrvuIntegration::IDLE);
  frames(20);
}

}  // namespace
