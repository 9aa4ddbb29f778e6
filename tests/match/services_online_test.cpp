// A match between two devices, seen from one of them: the turn clock, what the other one sends, and leaving.
#include <gtest/gtest.h>

#include "match/catalogue/player_prefs.h"
#include "match/catalogue/settings.h"
#include "match/commands/step_line.h"
#include "match/services/online.h"
#include "match/services/reports.h"
#include "match/services/turn_clock.h"
#include "match/turn/hourglass.h"
#include "match_table.h"
#include "tap_player.h"

namespace {

struct Line : runtime::Component, CommandSender {
  bool isMine() const override { return true; }
  bool send(Command command) override {
    sent.push_back(std::move(command));
    return true;
  }
  std::vector<Command> sent;
};

// This device plays first.
struct OnlineMatch : testing::Test {
  OnlineMatch() {
    for (const char* action : {"a1", "b1", "d5", "e5"}) TapPlayer(table).play(action), table.rest();
    gm.Multiplayer = gm.MultiplayerOrvuStarted = gm.MultiplayerPlayer1Started = true;
    gm.OriginalLocalPlayerId = gm.LocalPlayerId = 0;
    for (Player& p : gm.m_Players) p.ELO = 1500;
    gm.TimeLeft = gm.OnlineTimeLeft = gm.TimerLimit;
    runtime::Object& player = table.app.create("PlayerScript");
    player.setTag("Player");
    line = player.add<Line>();
  }
  std::string time() { return gm.m_TextMessage4->text; }
  runtime::Text& number() { return *gm.CTC->countdown(gm.CTC->player).text[1]; }
  std::string result() { return gm.m_TextMessage->text; }

  MatchTable table;
  GameManager& gm = *table.gm;
  runtime::Ref<Line> line;
};

TEST_F(OnlineMatch, TheClockRunsForWhoeverIsOnTurn) {
  table.frames(20);
  EXPECT_EQ(time(), "44 seconds");
  EXPECT_EQ(number().size, 70);
  ASSERT_EQ(line->sent.size(), 20u);
  EXPECT_TRUE(std::holds_alternative<command::UpdateTimerLeft>(line->sent.back()));

  // It stands still while something moves.
  ++gm.busy;
  table.frames(40);
  --gm.busy;
  table.frames();
  EXPECT_EQ(time(), "44 seconds");

  gm.TimeLeft = 1.3f;
  table.frames();
  EXPECT_EQ(time(), "1 second");
  EXPECT_EQ(number().size, 133);
  EXPECT_EQ(number().tint, (runtime::Color{1, 0, 0, 1}));
  EXPECT_FALSE(gm.GameEnd);
  table.frames(30);
  EXPECT_TRUE(gm.GameEnd && gm.m_Players[1].isWinner && gm.m_Players[0].m_Pawns.empty());
  EXPECT_EQ(result(), "Player 2 is the winner!");
  EXPECT_EQ(PlayerPrefs::GetString("OnlinePlayer1ELO"), "1480");
}

TEST_F(OnlineMatch, TheOtherDeviceTellsItsTime) {
  gm.OriginalLocalPlayerId = gm.LocalPlayerId = 1;
  gm.OnlineTimeLeft = 12;
  table.frames(40);
  EXPECT_EQ(time(), "12 seconds");
  EXPECT_TRUE(line->sent.empty());
  gm.OnlineTimeLeft = 0;
  table.frames();
  EXPECT_TRUE(gm.GameEnd && gm.m_Players[1].isWinner);
}

// Who doesn't place his workers has lost, too.
TEST_F(OnlineMatch, TheClockRunsFromTheFirstWorkerOn) {
  table.open();
  GameManager& match = *table.gm;
  match.Multiplayer = match.MultiplayerOrvuStarted = match.MultiplayerPlayer1Started = true;
  match.OriginalLocalPlayerId = match.LocalPlayerId = 1;
  match.OnlineTimeLeft = 0;
  table.frames(100);
  EXPECT_TRUE(match.GameEnd && match.m_Players[1].isWinner);
}

// Who plays the other one's turn loses by waiting, not the other one.
TEST_F(OnlineMatch, InAControlledTurnTheControllersTimeRuns) {
  gm.GodDionysusEndImpersonate = true;
  gm.OnlineTimeLeft = 0;
  gm.turnClock().DecrementOnlineTimer();
  EXPECT_TRUE(gm.m_Players[0].isWinner);
}

TEST_F(OnlineMatch, WhatTheOtherDeviceSendsMustFit) {
  carryOut(gm, command::CallAi{"a1->a2", "Human - Move=a1->a2", 1, false, true});
  EXPECT_EQ(gm.lastAction(), "a1->a2");
  // This device's own: it has told its engine already.
  carryOut(gm, command::CallAi{"Tile-a1", "Human - Build=Tile-a1", 0, false, true});
  EXPECT_EQ(gm.lastAction(), "a1->a2");
  carryOut(gm, command::CallAi{"Tile-e5", "Human - Build=Tile-e5", 1, false, true});
  EXPECT_EQ(gm.lastAction(), "a1->a2");
  carryOut(gm, command::ManageSliders{7, "Pawn-0-7", {0, 0}});
  carryOut(gm, command::Proteus{-3, 9});
  EXPECT_EQ(gm.GodProteusPlayerId, -1);
  carryOut(gm, command::StopServer{5});
  EXPECT_NE(gm.currentState, HandOver::stopserver);
  carryOut(gm, command::UpdateGodName{"PrivateRoomCode", "ZEUS"});
  EXPECT_EQ(setting::privateRoomCode(), "") << "gods' names go into no other setting";
  carryOut(gm, command::UpdateGodName{"Player2GodName", "ZEUS"});
  EXPECT_EQ(setting::seat(1).godName(), "ZEUS");

  gm.activeplayer = 0;
  carryOut(gm, command::ManageSliders{0, "Pawn-0-0", squareOf("a1")});
  EXPECT_EQ(gm.activepawn, 0);
}

// A step begins when the one before is over on both devices: carried out, or left out.
TEST_F(OnlineMatch, OneStepAtATime) {
  setting::privateRoom = true;
  gm.perform(command::SkipMove{});
  gm.perform(command::SkipMove{});  // a second tap
  gm.ResetGame();
  ASSERT_EQ(line->sent.size(), 1u);
  gm.perform(command::UpdateTurn{0, 4});
  EXPECT_EQ(line->sent.size(), 2u);
  EXPECT_TRUE(gm.stepUnderWay());

  gm.line().allows = [](const Command&, int) { return false; };
  gm.line().arrived(command::SkipMove{}, 0);
  table.frames();
  EXPECT_FALSE(gm.stepUnderWay());
}

// A host could keep back what his guest does, and whoever is about to lose his turn.
TEST_F(OnlineMatch, ThatDoesntGoOnCountsForNobody) {
  table.app.create("the other player").setTag("Player");
  for (const bool ownStep : {true, false}) {
    SCOPED_TRACE(ownStep);
    gm.line().clear();
    setting::playerDisconnected = false;
    if (ownStep) {
      gm.perform(command::SkipMove{});
    } else {
      gm.OriginalLocalPlayerId = gm.LocalPlayerId = 1;
      gm.CountDownStarted = true;
      gm.CTC->MadeMove();
    }
    table.frames(20 * 55);
    EXPECT_GT(gm.TimeLeft, 42);
    EXPECT_FALSE(setting::playerDisconnected());
    table.frames(20 * 12);
    EXPECT_TRUE(setting::playerDisconnected());
    EXPECT_FALSE(setting::onlineMatchWon() || setting::onlineMatchLost());
  }
}

TEST_F(OnlineMatch, WhoeverLeavesLoses) {
  gm.online().StopServer(1);
  EXPECT_EQ(PlayerPrefs::GetString("PlayerDisconnected"), "True");
  EXPECT_EQ(PlayerPrefs::GetString("StopServer"), "StopIt");
  EXPECT_EQ(PlayerPrefs::GetString("OnlineMatchWon"), "true");
  EXPECT_EQ(PlayerPrefs::GetString("OnlinePlayer1ELO"), "1520");
  table.frames(40);
  EXPECT_EQ(gm.TimeLeft, gm.TimerLimit);

  gm.online().StopServer(0);  // too late
  EXPECT_EQ(PlayerPrefs::GetString("OnlinePlayer1ELO"), "1520");
}

TEST_F(OnlineMatch, InTheBackgroundAMatchIsGivenUp) {
  PlayerPrefs::SetString("PrivateRoom", "True");
  gm.online().onPauseChanged(true);
  EXPECT_TRUE(line->sent.empty());  // friends wait for each other

  PlayerPrefs::SetString("PrivateRoom", "");
  table.app.addScene("ModeSelect", [](runtime::App&) {});
  gm.online().onPauseChanged(false);
  EXPECT_TRUE(line->sent.empty());
  gm.online().onPauseChanged(true);
  ASSERT_EQ(line.get(), nullptr);
  EXPECT_EQ(PlayerPrefs::GetString("OnlinePlayer1ELO"), "1480");
  table.frames();
  EXPECT_EQ(table.app.sceneName(), "ModeSelect");
}

TEST_F(OnlineMatch, RatingAfterManyMatches) {
  struct Case {
    const char* matches;  // before this one
    int own, other;
    bool won, draw;
    int rating;
    float scroll;  // from 0.5
  };
  const Case cases[] = {
      {"", 1500, 1500, true, false, 1520, 0.625f},   {"30", 2399, 2399, false, false, 2389, 0.375f},
      {"40", 2400, 2400, true, false, 2405, 0.625f}, {"29", 1500, 1900, true, false, 1536, 0.625f},
      {"5", 1500, 1900, false, true, 1516, 0.375f},  {"5", 1500, 2'000'000, false, false, 1500, 0.375f},
      {"", 1500, 0, false, false, 1480, 0.375f}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.rating);
    PlayerPrefs::SetString("OnlinePlayer1NumberofMatches", c.matches);
    PlayerPrefs::SetFloat("OnlineScrollPercent", 0.5f);
    gm.ELOUpdated = false;
    gm.m_Players[0].ELO = c.own;
    gm.m_Players[1].ELO = c.other;
    gm.m_Players[0].isWinner = c.won;
    gm.reports().UpdateElo(c.draw);
    EXPECT_EQ(gm.m_Players[0].ELO, c.rating);
    EXPECT_EQ(PlayerPrefs::GetFloat("OnlineScrollPercent"), c.scroll);
  }
}

}  // namespace
