// What happens to a match when one of its two devices is silent, late, or gone.
#include <gtest/gtest.h>

#include "app/shell/pause_menu.h"
#include "match/services/leaving.h"
#include "runtime/running.h"
#include "tap_player.h"
#include "two_devices.h"

namespace {

int playersAt(const MatchTable& table) { return int(table.app.allByTag("Player").size()); }

// Whoever is on turn plays.
bool playOne(TwoDevices& match, std::mt19937& chance) {
  if (!match.rest()) return false;
  MatchTable& table = match.actor();
  const LegalActions& legal = table.gm->legal();
  const Action next = *(legal.begin() + std::ptrdiff_t(chance() % legal.size()));
  if (!next.is(ActionKind::Resign)) TapPlayer(table).play(next);
  return true;
}

TEST(PartedDevices, PlayOnWhenTheConnectionIsBack) {
  std::mt19937 chance(7);
  TwoDevices match(God::Mortal, God::Mortal, 7);
  for (const char* lost : {"ann", "bob"}) {
    for (int i = 0; i < 6; ++i) ASSERT_TRUE(playOne(match, chance));
    ASSERT_TRUE(match.rest());
    // A tap in the dark: its letter waits for better times.
    const int seat = match.gm(0).MayActHere() ? 0 : 1;
    const auto before = match.gm(0).legal().histCount;
    match.exchange().cut(lost);
    MatchTable& table = match.table(seat);
    for (const Square s : {Square{-2, -2}, {2, 2}, {0, 0}, {1, -1}, {-1, 1}}) table.tap(s);
    table.frames(20 * 20);
    EXPECT_EQ(playersAt(match.table(0)), 1);
    EXPECT_EQ(playersAt(match.table(1)), 1);
    match.exchange().mend(lost);
    table.frames(100);
    EXPECT_EQ(playersAt(match.table(0)), 2);
    EXPECT_EQ(playersAt(match.table(1)), 2);
    ASSERT_TRUE(match.rest());
    EXPECT_EQ(match.difference(), "");
    EXPECT_GE(match.gm(0).legal().histCount, before);
  }
  for (int i = 0; i < 6; ++i) ASSERT_TRUE(playOne(match, chance));
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(match.difference(), "");
}

// A worker who is chosen before the line is lost doesn't go where somebody has tried to tap meanwhile.
TEST(PartedDevices, ForgetWhatWasTappedWithoutALine) {
  TwoDevices match(God::Mortal, God::Mortal, 9);
  play(match, {"a1", "b1", "d5", "e5", "a1->a2", "Tile-a1"});
  match.exchange().cut("bob");
  MatchTable& guest = match.table(1);
  for (const char* cell : {"d5", "d4", "c4"}) guest.tap(squareOf(cell)), guest.frames(20);
  guest.frames(10 * 20);
  EXPECT_TRUE(guest.app.allByTag("MovementIndicator").empty()) << "no square looks as if it counted";
  match.exchange().mend("bob");
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(guest.gm->lastAction(), "Tile-a1");
  EXPECT_EQ(match.difference(), "");
}

TEST(PartedDevices, AgreeWhoseTimeIsUp) {
  std::mt19937 chance(3);
  for (const auto& [god, actions] : {std::pair{God::Mortal, 0}, {God::Mortal, 6}, {God::Siren, 0}}) {
    TwoDevices match(god, God::Mortal, 3, true);
    for (int i = 0; i < actions; ++i) ASSERT_TRUE(playOne(match, chance));
    ASSERT_TRUE(match.rest());
    const int slow = match.gm(0).MayActHere() ? 0 : 1;
    match.table(0).frames(40 * 20);
    EXPECT_FALSE(match.gm(0).GameEnd || match.gm(1).GameEnd);
    match.table(0).frames(10 * 20);
    for (const int seat : {0, 1}) {
      EXPECT_TRUE(match.gm(seat).GameEnd);
      EXPECT_EQ(match.gm(seat).ended, Ending::TimeUp);
      EXPECT_TRUE(match.gm(seat).m_Players[std::size_t(1 - slow)].isWinner);
    }
  }
}

// He can't decide whom to move, and every tap is on its way for a while.
TEST(PartedDevices, CountTheSameTimeHoweverManyTapsTravel) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  match.exchange().delay = {0.3, 0.3};
  play(match, {"a1", "b3", "d5", "e3"});
  MatchTable& slow = match.actor();
  for (int i = 0; i < 30; ++i) {
    slow.tap(squareOf(i % 2 == 0 ? "a1" : "b3"));
    slow.frames(14);
  }
  EXPECT_NEAR(match.gm(0).TimeLeft, match.gm(1).TimeLeft, 1);
  slow.frames(50 * 20);
  for (const int seat : {0, 1}) EXPECT_EQ(match.gm(seat).ended, Ending::TimeUp) << seat;
}

// His clock stands while his steps travel for long, and his host's goes on.
TEST(PartedDevices, NobodyIsSentAwayForASlowLine) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  play(match, {"a1", "b1", "d5", "e5", "a1->a2", "Tile-a1"});
  match.exchange().delay = {3, 3};
  MatchTable& guest = match.table(1);
  for (int i = 0; i < 11; ++i) {
    guest.tap(squareOf(i % 2 == 0 ? "d5" : "e5"));
    for (int frames = 0; frames < 400 && guest.gm->stepUnderWay(); ++frames) guest.frames();
  }
  EXPECT_GT(guest.gm->TimeLeft, 0);
  EXPECT_LT(match.gm(0).TimeLeft, -20);
  const runtime::Running here(match.table(0).app);
  EXPECT_NE(setting::stopServer(), setting::Stop::StopIt);
}

// The Siren thinks for long before she turns her arrow, and Gaea is asked again about a dome that was taken back.
TEST(PartedDevices, NobodyThinksInAnothersTime) {
  {
    TwoDevices match(God::Mortal, God::Siren, 3, true);
    ASSERT_TRUE(match.rest());
    match.table(1).frames(40 * 20);
    match.table(1).tap({0, 1});
    match.table(1).frames(8 * 20);
    ASSERT_TRUE(match.gm(0).MayActHere());
    EXPECT_GT(match.gm(0).TimeLeft, 38);
  }
  TwoDevices match(God::Mortal, God::Gaea, 5, true);
  play(match, {"c3", "c5", "e5", "a5", "c3->c2", "Tile-b2", "e5->e4", "Tile-e5", "c2->c3", "Tile-b2", "e4->e3",
               "Tile-e4", "c3->c2", "Tile-b2", "e3->e2", "Tile-e3"});
  for (int time = 0; time < 2; ++time) {
    ASSERT_TRUE(match.rest());
    TapPlayer(match.table(0)).play("c2->c3");
    match.table(0).frames(8 * 20);
    TapPlayer(match.table(0)).play("Dome-b2");
    match.table(0).frames(2);
    EXPECT_GT(match.gm(0).timetoshow, 40) << "of her time, not the builder's";
    match.table(0).frames(20 * 20);
    EXPECT_GT(match.gm(1).TimeLeft2, 20) << time;
    TapPlayer(match.table(1)).play("Pass");
    match.table(0).frames(20);
    const runtime::Running here(match.table(0).app);
    match.gm(0).CTC->UndoPressed();
  }
}

// Castor and Pollux go on without workers: they pass, and Medusa has one turn after the other.
TEST(PartedDevices, WhoPlaysAloneHasTimeInEachTurn) {
  TwoDevices match(God::Medusa, God::CastorPollux, 3, true);
  play(match, {"b3", "d3", "a4", "c2", "b3->a3", "Tile-b3", "c2->c3", "Tile-c2", "a3->b3", "Tile-b2"});
  ASSERT_TRUE(match.gm(0).m_Players[1].m_Pawns.empty());
  for (int turn = 0; turn < 12; ++turn) {
    ASSERT_TRUE(match.rest());
    match.table(0).frames(25 * 20);
    for (const char* action : {turn % 2 == 0 ? "b3->a3" : "a3->b3", "Tile-e5"}) {
      const Action* next = match.gm(0).legal().find(action);
      TapPlayer(match.table(0)).play(next ? *next : *match.gm(0).legal().begin());
    }
  }
  const runtime::Running here(match.table(0).app);
  EXPECT_NE(setting::stopServer(), setting::Stop::StopIt);
}

// Eris gives back the control that she has just taken, again and again, and each time her clock is full.
TEST(PartedDevices, ATurnWithoutAnEndCountsForNobody) {
  TwoDevices match(God::Eris, God::Mortal, 5, true);
  play(match, {"b3", "d3", "c4", "c2"});
  MatchTable& eris = match.table(0);
  const auto ended = [&] {
    const runtime::Running here(match.table(1).app);
    return setting::stopServer() == setting::Stop::StopIt;
  };
  const double began = eris.app.clock.realTime;
  while (!ended() && eris.app.clock.realTime < began + 400) {
    ASSERT_TRUE(eris.press("GodDionysusSelect"));
    eris.frames(36 * 20);
    const runtime::Running here(eris.app);
    eris.gm->CTC->UndoPressed();
    eris.frames(40);
  }
  EXPECT_NEAR(eris.app.clock.realTime - began, 310, 30);
  const runtime::Running here(match.table(1).app);
  EXPECT_FALSE(setting::onlineMatchWon() || setting::onlineMatchLost());
}

// His device knows where a worker can go; only whether he is chosen comes from the other one.
TEST(PartedDevices, ATapIsAnsweredAtOnce) {
  TwoDevices match(God::Mortal, God::Mortal, 9);
  play(match, {"a1", "b1", "d5", "e5", "a1->a2", "Tile-a1"});
  match.exchange().delay = {0.3, 0.3};
  MatchTable& guest = match.table(1);
  const auto marks = [&] { return guest.app.allByTag("MovementIndicator").size(); };
  guest.tap(squareOf("d5"));
  EXPECT_EQ(marks(), 4u);
  EXPECT_EQ(guest.gm->activepawn, -1);
  guest.tap(squareOf("d4"));  // on an early mark
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(guest.gm->lastAction(), "d5->d4");
  EXPECT_EQ(match.difference(), "");
  play(match, {"Tile-d5", "a2->a3", "Tile-a2"});

  const auto allows = guest.gm->line().allows;
  guest.gm->line().allows = [](const Command&, int) { return false; };
  guest.tap(squareOf("e5"));
  EXPECT_GT(marks(), 0u);
  guest.frames(30);
  EXPECT_EQ(marks(), 0u) << "he isn't chosen";
  guest.gm->line().allows = allows;

  guest.tap(squareOf("e5"));
  ASSERT_TRUE(match.rest());
  EXPECT_GT(marks(), 0u);
  guest.tap(squareOf("e4"));
  EXPECT_EQ(marks(), 0u) << "nothing invites to change a step that is on its way";
}

// Bob taps before Ann's turn is over. He isn't told that a step of his is on its way.
TEST(PartedDevices, WhoOnlyWaitsHasPlayedNothing) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  play(match, {"a1", "b1", "d5", "e5"});
  match.exchange().delay = {1.5, 1.5};
  for (const char* action : {"a1->a2", "Tile-a1"}) TapPlayer(match.table(0)).play(action);
  MatchTable& bob = match.table(1);
  while (!bob.gm->MayActHere()) {
    bob.tap(squareOf("e5"));
    bob.frames(15);
    EXPECT_LT(bob.gm->online().unconfirmed(), 1);
  }
}

// Hermes may go on, but not back. Only he is told so.
TEST(PartedDevices, WhoOnlyWaitsIsRefusedNothing) {
  TwoDevices match(God::Hermes, God::Iris, 9);
  play(match, {"b2", "d4", "b4", "d2"});
  for (const char* cell : {"b2", "c2"}) match.table(0).tap(squareOf(cell)), match.table(0).frames(40);
  for (const int seat : {1, 0}) {
    match.table(seat).tap(squareOf("b2"));
    match.table(seat).frames(10);
    EXPECT_EQ(match.table(seat).app.find("NoMovesNotification(Clone)") != nullptr, seat == 0) << seat;
  }
}

TEST(PartedDevices, WhatWasTappedBeforeZeroCounts) {
  for (const int late : {0, 1}) {
    TwoDevices match(God::Mortal, God::Mortal, 3, true);
    match.exchange().delay = {0.3, 0.3};
    play(match, {"a1", "b1", "d5", "e5"});
    if (late == 1) play(match, {"a1->a2", "Tile-a1"});
    MatchTable& table = match.table(late);
    table.gm->TimeLeft = 0.8f;
    table.tap(squareOf(late == 0 ? "b1" : "d5"));
    table.tap(squareOf(late == 0 ? "b2" : "d4"));
    EXPECT_GT(table.gm->TimeLeft, 0) << late;
    table.frames(100);
    EXPECT_EQ(table.gm->lastAction(), late == 0 ? "b1->b2" : "d5->d4");
    for (const int seat : {0, 1}) EXPECT_EQ(match.gm(seat).ended, Ending::TimeUp) << "he was to build, too";
  }
}

TEST(PartedDevices, WhoNeverTellsHisTimeHasLeft) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  ASSERT_TRUE(match.rest());
  match.gm(0).object().setActive(false);  // connected, but its match stands still
  match.table(1).frames(60 * 20);
  const runtime::Running here(match.table(1).app);
  EXPECT_NE(setting::stopServer(), setting::Stop::StopIt);
  match.table(1).frames(15 * 20);
  EXPECT_EQ(setting::stopServer(), setting::Stop::StopIt);
  EXPECT_TRUE(setting::playerDisconnected() && setting::onlineMatchWon());
}

// He may come back; and when the other one gives up, nobody has beaten him.
TEST(PartedDevices, WhoseConnectionIsLostLosesNoRating) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  ASSERT_TRUE(match.rest());
  ASSERT_TRUE(match.gm(0).MayActHere());
  match.exchange().cut("ann");
  match.table(0).frames(60 * 20);
  const runtime::Running here(match.table(1).app);
  EXPECT_FALSE(setting::onlineMatchWon() || setting::onlineMatchLost());
}

TEST(PartedDevices, WaitForAMinuteUntilTheOtherOneBegins) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  match.gm(1).object().setActive(false);
  match.table(0).frames(50 * 20);
  const runtime::Running here(match.table(0).app);
  EXPECT_EQ(setting::stopServer(), setting::Stop::None);
  match.table(0).frames(15 * 20);
  EXPECT_EQ(setting::stopServer(), setting::Stop::StopIt);
  EXPECT_TRUE(setting::playerDisconnected());
  EXPECT_FALSE(setting::onlineMatchWon() || setting::onlineMatchLost()) << "it counts for nobody";
}

TEST(PartedDevices, BothHearThatOneLeaves) {
  for (const bool closesWindow : {false, true})
    for (const int leaver : {0, 1}) {
      TwoDevices match(God::Mortal, God::Mortal, 3, true);
      ASSERT_TRUE(match.rest());
      {
        const runtime::Running here(match.table(leaver).app);
        if (closesWindow)
          match.table(leaver).app.each<CustomManager>([](CustomManager& c) { c.onQuit(); });
        else
          LeaveMatch(match.gm(leaver));
      }
      match.table(0).frames(60);
      for (const int seat : {0, 1}) {
        const runtime::Running here(match.table(seat).app);
        EXPECT_EQ(setting::stopServer(), setting::Stop::StopIt) << leaver << seat;
        EXPECT_EQ(setting::playerDisconnected(), seat != leaver) << leaver << seat;
        EXPECT_EQ(setting::onlineMatchWon(), seat != leaver) << leaver << seat;
        EXPECT_EQ(setting::onlineRating(), seat == leaver ? 1480 : 1520) << leaver << seat;
      }
    }
}

// He is free at once. But who has no line himself leaves somebody who is there.
TEST(PartedDevices, WhoLeavesLosesUnlessTheOtherOneIsOutOfReach) {
  for (const int leaver : {0, 1})
    for (const int cut : {0, 1}) {
      TwoDevices match(God::Mortal, God::Mortal, 3, true);
      ASSERT_TRUE(match.rest());
      const char* account = cut == 0 ? "ann" : "bob";
      match.exchange().cut(account);
      match.table(0).frames(6 * 20);
      {
        const runtime::Running here(match.table(leaver).app);
        LeaveMatch(match.gm(leaver));
        EXPECT_EQ(setting::stopServer(), setting::Stop::StopIt) << leaver << cut;
      }
      match.exchange().mend(account);
      match.table(0).frames(20);
      for (const int seat : {0, 1}) {
        const int change = cut != leaver ? 0 : seat == leaver ? -20 : 20;
        EXPECT_EQ(match.gm(seat).m_Players[std::size_t(seat)].ELO, 1500 + change) << leaver << cut << seat;
      }
    }
}

// What he has counts as before, and not as nothing.
TEST(PartedDevices, WhoLeavesBeforeTheMatchHasBegunKeepsHisRating) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  match.exchange().cut("ann", runtime::LocalExchange::Loss::Closed);
  for (const int seat : {0, 1}) {
    const runtime::Running here(match.table(seat).app);
    setting::onlineRating = 1800;
  }
  match.table(0).frames(2);
  match.table(0).open();  // the scene is there, the other player isn't
  const runtime::Running here(match.table(0).app);
  ASSERT_FALSE(match.gm(0).MultiplayerPlayer1Started);
  LeaveMatch(match.gm(0));
  EXPECT_EQ(setting::onlineRating(), 1800);
}

TEST(PartedDevices, WhenBothLeaveAtOnceNobodyWins) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  match.exchange().delay = {0.3, 0.3};
  ASSERT_TRUE(match.rest());
  for (const int seat : {0, 1}) {
    const runtime::Running here(match.table(seat).app);
    LeaveMatch(match.gm(seat));
  }
  match.table(0).frames(20);
  for (const int seat : {0, 1}) {
    const runtime::Running here(match.table(seat).app);
    EXPECT_FALSE(setting::onlineMatchWon() || setting::playerDisconnected()) << seat;
  }
}

// Until this player has only to tap d3.
void playToLastStep(TwoDevices& match, int winner) {
  if (winner == 0)
    play(match, {"b2", "a5", "e5", "a1"});
  else
    play(match, {"e5", "a1", "b2", "a5", "e5->d5", "Tile-e5"});
  play(match, {"b2->b3", "Tile-c2", winner == 0 ? "e5->d4" : "d5->d4", "Tile-c3", "b3->c2", "Tile-c3", "d4->e4",
               "Tile-d3", "c2->c3", "Tile-d3", "e4->e3", "Tile-d3"});
  match.table(winner).tap(squareOf("c3")), match.table(0).frames(20);
}

// The guest's winning step has arrived; the answer never does.
TEST(PartedDevices, WhoHasWonWinsAlsoWithoutALine) {
  TwoDevices match(God::Mortal, God::Mortal, 3, true);
  playToLastStep(match, 1);
  match.exchange().delay = {0.3, 0.3};
  match.table(1).tap(squareOf("d3")), match.table(0).frames(8);
  match.exchange().cut("bob");
  match.table(0).frames(20 * 20);
  const auto rating = [&](int seat) {
    const runtime::Running here(match.table(seat).app);
    return setting::onlineRating();
  };
  ASSERT_EQ(rating(0), 1480);
  const runtime::Running here(match.table(1).app);
  match.gm(1).online().lineIsGone();
  EXPECT_EQ(rating(1), 1520);
}

// The match is won, and the last step still being shown, or on its way to the host, who leaves.
TEST(PartedDevices, WhoLeavesDuringTheLastStepChangesNothing) {
  struct Case {
    int winner, leaver, frames;
    bool atOnce = false;  // the step and the goodbye arrive together, as the line was lost for a moment
  };
  for (const auto& [winner, leaver, frames, atOnce] :
       {Case{0, 0, 10}, Case{0, 1, 10}, Case{1, 0, 10}, Case{1, 0, 1}, Case{0, 0, 10, true}, Case{1, 1, 10, true}}) {
    TwoDevices match(God::Mortal, God::Mortal, 3, true);
    playToLastStep(match, winner);
    if (atOnce) match.exchange().cut(leaver == 0 ? "ann" : "bob");
    match.table(winner).tap(squareOf("d3")), match.table(0).frames(frames);
    ASSERT_FALSE(match.gm(0).GameEnd || match.gm(1).GameEnd);
    {
      const runtime::Running here(match.table(leaver).app);
      LeaveMatch(match.gm(leaver));
      match.table(leaver).app.findComponent<CustomManager>()->stop();
    }
    match.exchange().mend(leaver == 0 ? "ann" : "bob");
    match.table(0).frames(60);
    for (const int seat : {0, 1}) {
      const runtime::Running here(match.table(seat).app);
      EXPECT_EQ(setting::onlineRating(), seat == winner ? 1520 : 1480) << winner << leaver << seat << atOnce;
      EXPECT_EQ(setting::stopServer(), seat == leaver ? setting::Stop::StopIt : setting::Stop::None)
          << winner << leaver;
    }
  }
}

TEST(PartedDevices, AnOpenPauseMenuHidesNoVictory) {
  std::mt19937 chance(3);
  TwoDevices match(God::Mortal, God::Mortal, 3);
  while (match.gm(0).activeplayer != 0) {
    ASSERT_TRUE(playOne(match, chance));
    match.rest();
  }
  MatchTable& waiting = match.table(1);
  {
    const runtime::Running here(waiting.app);
    waiting.app.findComponent<PauseMenu>()->Enable();
  }
  waiting.frames(20);
  ASSERT_EQ(waiting.app.clock.scale, 0);
  const auto leave = waiting.app.find("btnQuit")->get<runtime::Box>()->corners();
  waiting.touch((leave[0] + leave[2]) * 0.5f);
  waiting.frames(20);
  ASSERT_TRUE(waiting.app.find("QuitConfirmMessagePrefab(Clone)"));
  {
    const runtime::Running here(match.table(0).app);
    match.gm(0).perform(command::Resign{});
  }
  waiting.frames(20 * 10);
  EXPECT_EQ(waiting.app.clock.scale, 1);
  EXPECT_TRUE(waiting.app.find("GameEnd_VictoryPrefabNoButtons(Clone)"));
  EXPECT_FALSE(waiting.app.find("QuitConfirmMessagePrefab(Clone)")) << "there is nothing to leave any more";
}

}  // namespace
