// What a player sees of turns that aren't his, and of powers that hold him back.
#include <gtest/gtest.h>

#include "match/loop/ribbon.h"
#include "match/services/power_button.h"
#include "match/turn/power_behind.h"
#include "presentation/god_frames.h"
#include "presentation/last_turn.h"
#include "tap_player.h"
#include "two_devices.h"

namespace {

std::string who(int player) { return GodFrameController::of(player)->m_Who->text; }

void play(MatchTable& match, std::initializer_list<const char*> actions) {
  for (const char* action : actions) {
    TapPlayer(match).play(action);
    ASSERT_TRUE(match.rest()) << action;
  }
}

TEST(WhoseTurn, IsWrittenOnTheFrames) {
  MatchTable match;
  match.frames(2);
  EXPECT_EQ(who(0), "YOUR TURN");
  EXPECT_EQ(who(1), "PLAYER 2");
  TapPlayer(match).play("a1");
  TapPlayer(match).play("b1");
  while (!match.gm->CountDownStarted) match.frames();
  match.frames(2);
  EXPECT_EQ(who(0), "YOUR TURN") << "he may still take it back";
  ASSERT_TRUE(match.rest());
  match.frames(2);
  EXPECT_EQ(who(1), "YOUR TURN");
  EXPECT_EQ(who(0), "PLAYER 1");
}

TEST(WhoseTurn, StaysWithTheSirenWhileHerArrowCanBeTakenBack) {
  MatchTable match({}, {God::Siren});
  match.frames(2);
  match.tap({1, 0});
  for (int frames = 0; match.gm->CountDownStarted; ++frames, match.frames()) {
    ASSERT_EQ(who(1), "YOUR TURN") << frames;
    ASSERT_EQ(who(0), "PLAYER 1") << frames;
  }
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(who(0), "YOUR TURN");
}

// Each lure takes a while, in which she can do nothing.
TEST(WhoseTurn, OfTheSirenOffersNothingWhileSheLures) {
  MatchTable match({}, {God::Siren});
  play(match, {"NW", "c3", "d1", "b2", "d2", "c3->b4", "Tile-b3"});
  for (const char* lured : {"b4", "d1"}) {
    match.tap(squareOf(lured));
    while (match.gm->stepUnderWay()) {
      ASSERT_EQ(RibbonWords(*match.gm), "THE SIREN LURES A WORKER");
      ASSERT_FALSE(match.offers(rowOf(PowerButton::SkipLure).name));
      match.frames();
    }
    EXPECT_EQ(match.offers(rowOf(PowerButton::SkipLure).name), std::string_view(lured) == "b4");
  }
}

// Her device tells the other one whom she looks at, and that takes a moment.
TEST(WhoseTurn, StaysWithMedusaUntilHerVictimsAreStone) {
  TwoDevices match(God::Medusa, God::Mortal, 3);
  play(match, {"b3", "d3", "a4", "c2", "b3->a3", "Tile-b3", "c2->c1", "Tile-c2", "a3->b3"});
  match.table(0).tap(squareOf("a3"));
  const runtime::Running here(match.table(1).app);
  for (; match.gm(1).activeplayer == 0; match.table(0).frames()) ASSERT_NE(who(1), "YOUR TURN");
}

TEST(WhoseTurn, TheComputersStepsStayMarkedUntilTheNextTap) {
  MatchTable match({}, {God::Mortal, "CPU1"});
  match.hurryComputers();
  play(match, {"a1", "b1"});
  while (match.gm->activeplayer != 0) match.frames();
  play(match, {"a1->a2", "Tile-a1"});
  EXPECT_EQ(who(1), "NOVICE AI");
  while (match.gm->activeplayer != 0 || match.gm->CoroutineRunning()) match.frames();
  const auto marks = [&] { return match.app.allComponents<LastTurnMark>().size(); };
  EXPECT_EQ(marks(), 2u) << "where it went, and what it built";
  match.touch({30, 500});
  match.frames(2);
  EXPECT_EQ(marks(), 0u);
}

TEST(WhoseTurn, FrameAndInstructionsChangeTogether) {
  MatchTable match({}, {God::Atlas, "CPU1"});
  match.hurryComputers();
  play(match, {"a1", "b1"});
  TapPlayer(match).play("a1->a2");
  TapPlayer(match).play("Tile-a1");
  int told = 0;
  while (match.gm->mover() != 0 || match.gm->stepUnderWay()) {
    match.frames();
    match.letThink();
    if (!RibbonWords(*match.gm).ends_with("IS PLAYING")) continue;
    ++told;
    ASSERT_NE(who(0), "YOUR TURN") << told;
  }
  EXPECT_GT(told, 10);
}

TEST(PowerBehind, NamesWhoHoldsAWorkerBack) {
  MatchTable match({}, {God::Persephone});
  GameManager& gm = *match.gm;
  play(match, {"a1", "e1", "d5", "e5", "a1->a2", "Tile-a3", "d5->d4", "Tile-d5"});
  EXPECT_EQ(PowerBehindWorker(gm, *gm.workerAt(squareOf("a2"))), "");
  EXPECT_EQ(PowerBehindWorker(gm, *gm.workerAt(squareOf("e1"))), "Persephone: a worker must move up");
  EXPECT_EQ(PowerBehindTurn(gm), "");
}

}  // namespace
