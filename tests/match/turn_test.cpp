// What a finished action means for the turn: who goes on with what, how the turn is handed over, and who has won.
#include <gtest/gtest.h>

#include "engine/api/java_api_impl.h"
#include "match/loop/ribbon.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "presentation/god_frames.h"
#include "runtime/input.h"
#include "turns.h"

namespace {

// --- The turn

TEST(Turn, GoesRound) {
  MatchTable match;
  GameManager& gm = *match.gm;
  play(match, "a1, b1, d5, e5, a1->a2, Tile-a1");
  EXPECT_EQ(gm.api().history.size(), 6u);
  EXPECT_EQ(gm.activeplayer, 1);
  for (const PawnManager* w : gm.active().m_Pawns) EXPECT_TRUE(w->isPlaying && w->Status == Step::Move);
  for (const PawnManager* w : gm.opponent().m_Pawns) EXPECT_TRUE(!w->isPlaying && w->Status == Step::None);
}

TEST(Turn, CanBeTakenBackWhileTheHourglassRuns) {
  MatchTable match;
  GameManager& gm = *match.gm;
  play(match, "a1, b1, d5, e5");
  HourglassCountdown& own = gm.CTC->countdown(0);
  gm.CTC->UndoPressed();  // nothing to take back
  EXPECT_EQ(gm.legal().histCount, 4);

  play(match, "a1->a2");
  EXPECT_TRUE(own.isGlow);
  match.tap(squareOf("a1"));
  while (!gm.CountDownStarted) match.frames();
  while (own.time > 1) match.frames();
  EXPECT_EQ(gm.activeplayer, 0);
  gm.CTC->UndoPressed();
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.legal().histCount, 4);
  EXPECT_EQ(gm.activeplayer, 0);
  EXPECT_EQ(own.time, HourglassCountdown::maxtime);
  EXPECT_EQ(gm.differenceFromEngine(), "");

  play(match, "a1->a2");
  match.tap(squareOf("a1"));
  ASSERT_TRUE(gm.stepUnderWay());
  gm.CTC->UndoPressed();  // while the block still falls
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.legal().histCount, 4);

  play(match, "b1->c2, Tile-b1");
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_FALSE(own.isGlow || own.isRunning);
  EXPECT_EQ(gm.CTC->player, 1);
}

TEST(Turn, IsHandedOverByATapBesideTheButtons) {
  MatchTable match;
  GameManager& gm = *match.gm;
  play(match, "a1, b1, d5, e5, a1->a2");
  match.tap(squareOf("a1"));
  const auto tapSea = [&] {
    match.app.input().touch(0, runtime::Touch::kBegan, {30, 500});
    match.app.input().touch(0, runtime::Touch::kEnded, {30, 500});
    match.frames(3);
  };
  while (!gm.CTC->countdown(0).isRunning) match.frames();
  tapSea();
  EXPECT_FALSE(gm.CTC->countdown(0).isRunning);
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_EQ(gm.legal().histCount, 6) << "the tap does nothing else";
}

// Who taps while the block still falls means the same. On the board he may have meant to build elsewhere: that costs no
// undo.
TEST(Turn, IsHandedOverByATapBesideTheBoardWhileTheBlockFalls) {
  constexpr int kLanding = 22;  // frames
  for (const int before : {0, 1, 4, 15}) {
    const auto handsOver = [&](auto where) {
      MatchTable match;
      play(match, "a1, b1, d5, e5, a1->a2");
      const HourglassCountdown& own = match.gm->CTC->countdown(0);
      const runtime::Vec2 built = *match.visiblePoint(squareOf("a1"));
      match.touch(built);
      match.frames(kLanding - before - 2);
      EXPECT_FALSE(own.isRunning);
      match.touch(where(match, built));
      match.frames(before + 6);
      return match.gm->activeplayer == 1;
    };
    EXPECT_TRUE(handsOver([](MatchTable&, runtime::Vec2) { return runtime::Vec2{960, 40}; })) << before;
    EXPECT_FALSE(handsOver([](MatchTable& m, runtime::Vec2) { return *m.visiblePoint(squareOf("c3")); })) << before;
    EXPECT_FALSE(handsOver([](MatchTable&, runtime::Vec2 built) { return built - runtime::Vec2{0, 30}; })) << before;
  }
}

// He has tapped beside the board before he was asked for another build: that says nothing about the turn's end.
TEST(Turn, KeepsItsUndoAfterAnEarlierTapBesideTheBoard) {
  MatchTable match({God::Demeter});
  play(match, "a1, b1, d5, e5, a1->a2");
  match.touch(*match.visiblePoint(squareOf("a1")));
  match.frames(16);
  match.touch({960, 40});
  const runtime::Object& skip = objectOf(match, PowerButton::SkipBuild);
  while (!skip.active()) match.frames();
  click(match, skip);
  match.frames(10);
  EXPECT_TRUE(match.gm->CTC->countdown(0).isRunning);
}

TEST(Turn, BeginsWithTheTapOfTheNextPlayerOnHisWorker) {
  MatchTable match;
  GameManager& gm = *match.gm;
  play(match, "a1, b1, d5, e5, a1->a2");
  const auto tapInCountdown = [&](const char* built, const char* tapped) {
    match.tap(squareOf(built));
    while (!gm.CTC->countdown(gm.activeplayer).isRunning) match.frames();
    match.frames(10);
    match.touch(*match.visiblePoint(squareOf(tapped)));
  };
  const float banner = gm.CTC->localPassMessage->object().get<runtime::Box>()->anchored().x;
  tapInCountdown("a1", "e5");
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("e5")));
  play(match, "e5->e4");
  EXPECT_EQ(gm.CTC->localPassMessage->object().get<runtime::Box>()->anchored().x, banner) << "both know the device";
  tapInCountdown("e5", "a1");  // a roof
  EXPECT_EQ(gm.activeplayer, 0);
  EXPECT_EQ(gm.activeWorker(), nullptr);
  EXPECT_EQ(gm.legal().histCount, 8) << "nothing was played";
}

// The pointer rests where the last block was built. Soon after it a tap there comes from doubt, and must not cost the
// undo.
TEST(Turn, IsHandedOverByALaterTapOnTheLastBlock) {
  for (const bool later : {false, true}) {
    MatchTable match;
    play(match, "a1, b1, d5, e5, a1->a2");
    const HourglassCountdown& own = match.gm->CTC->countdown(0);
    const runtime::Vec2 built = *match.visiblePoint(squareOf("a1"));
    match.touch(built);
    while (!own.isRunning) match.frames();
    match.frames(later ? 12 : 6);
    match.touch(built);
    EXPECT_EQ(own.isRunning, !later);
  }
}

// He has seen a number, and lifts his finger after it has gone. But he can't hold the match up with it.
TEST(Turn, IsTakenBackByAFingerThatWasDownInTime) {
  for (const bool holds : {false, true}) {
    MatchTable match;
    play(match, "a1, b1, d5, e5, a1->a2");
    match.tap(squareOf("a1"));
    const HourglassCountdown& own = match.gm->CTC->countdown(0);
    while (own.time > 1 || !own.isRunning) match.frames();
    match.frames(13);
    const auto undo = match.app.find("Hourglass1")->child("Plate")->get<runtime::Box>()->corners();
    const runtime::Vec2 point = (undo[0] + undo[2]) * 0.5f;
    match.app.input().touch(0, runtime::Touch::kBegan, point);
    match.frames(holds ? 30 : 8);
    match.app.input().touch(0, runtime::Touch::kEnded, point);
    ASSERT_TRUE(match.rest());
    EXPECT_EQ(match.gm->legal().histCount, holds ? 6 : 4);
  }
}

// Where the arrow over the next one's worker will be there is still the sea, or another square.
TEST(Turn, ChoosesNobodyByATapWhereAnArrowComes) {
  MatchTable match({}, {God::Apollo});
  play(match, "a1, b1, d5, c3, a1->a2");
  match.tap(squareOf("a1"));
  while (!match.gm->CTC->countdown(0).isRunning) match.frames();
  const runtime::Vec2 point = match.app.mainCamera()->toScreen(match.gm->pointOn(squareOf("c3"), 3));
  match.touch(point);
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(match.gm->activeplayer, 1);
  EXPECT_EQ(match.gm->activeWorker(), nullptr);
  const auto under = match.app.input().under(point);
  ASSERT_TRUE(!under.empty() && under.front()->get<FloatingMark>());
}

// Who taps twice to go on, or as the time runs out, has no hand in the other one's turn.
TEST(Turn, IsNotPlayedByTheTapsThatEndedTheOneBefore) {
  enum class How { Twice, TwiceSlowly, TooLate };
  for (const How how : {How::Twice, How::TwiceSlowly, How::TooLate})
    for (const bool placing : {true, false}) {
      if (how == How::TooLate && !placing) continue;  // then it chooses at most
      MatchTable match;
      GameManager& gm = *match.gm;
      play(match, placing ? "c3" : "a2, c3, b3, e1, a2->a3");
      match.tap(squareOf(placing ? "a1" : "a4"));
      while (!gm.CTC->countdown(0).isRunning) match.frames();
      const auto done = gm.legal().histCount;
      // In a turn, an arrow comes there, over the worker behind it.
      const runtime::Vec2 point = match.app.mainCamera()->toScreen(gm.pointOn(squareOf(placing ? "e5" : "d1")));
      if (how == How::TooLate) {
        while (gm.CTC->countdown(0).time > 1) match.frames();
        match.app.input().touch(0, runtime::Touch::kBegan, point);
        while (gm.CTC->countdown(0).isRunning) match.frames();
        match.app.input().touch(0, runtime::Touch::kEnded, point);
      } else {
        match.touch(point);
        match.frames(how == How::Twice ? 1 : 4);
        match.touch(point);
      }
      ASSERT_TRUE(match.rest());
      EXPECT_EQ(gm.legal().histCount, done) << int(how);
      EXPECT_EQ(gm.activeWorker(), nullptr) << int(how);

      if (!placing) continue;
      match.tap(squareOf("e5"));
      EXPECT_EQ(gm.legal().histCount, done + 1) << "now he means it";
    }
}

// Nor by whoever taps his last square again, or just misses UNDO.
TEST(Turn, IsNotHandedOverByMistake) {
  MatchTable match;
  GameManager& gm = *match.gm;
  play(match, "a1, b1, d5, e5, a1->a2");
  const HourglassCountdown& own = gm.CTC->countdown(0);
  match.tap(squareOf("b2"));
  while (!own.isRunning) match.frames();
  match.frames(8);
  match.touch(*match.visiblePoint(squareOf("b2")));
  EXPECT_TRUE(own.isRunning);

  const auto click = [&](const char* button, int frames) {
    const auto corners = match.app.find(button)->get<runtime::Box>()->corners();
    const runtime::Vec2 place = (corners[0] + corners[2]) * 0.5f;
    match.touch(place);
    match.frames(frames);
    return place;
  };
  click("PauseButton", 11);
  match.touch({30, 500});              // beside the menu
  match.touch(click("btnResume", 6));  // where it was a moment ago
  EXPECT_TRUE(own.isRunning);
  match.frames(4);

  const auto undo = match.app.find("Hourglass1")->child("Plate")->get<runtime::Box>()->corners();
  match.touch({(undo[0].x + undo[2].x) / 2, undo[0].y - 70});
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.activeplayer, 0);
  EXPECT_EQ(gm.legal().histCount, 4);
}

// The last button of a turn may stand where a tap would take the turn back once the hourglass runs.
TEST(Turn, IsEndedByATapOnSkip) {
  struct Case {
    God god;
    PowerButton skip;
  };
  for (const Case& c : {Case{God::EuropaTalus, PowerButton::SkipToken}, {God::Nemesis, PowerButton::SkipSwap}}) {
    MatchTable match({c.god});
    GameManager& gm = *match.gm;
    play(match, "a1, b1, d5, e5, a1->a2, Tile-a1");
    const runtime::Object& skip = objectOf(match, c.skip);
    ASSERT_TRUE(skip.active());
    click(match, skip);
    EXPECT_FALSE(skip.active());
    match.frames(2);
    click(match, skip);  // a double tap
    EXPECT_TRUE(gm.CTC->countdown(0).isRunning);
    ASSERT_TRUE(match.rest());
    EXPECT_EQ(gm.activeplayer, 1);
    EXPECT_EQ(gm.Buildings[squareOf("a1")], 1);
  }
}

// Nor does a second press, when nothing has changed under the finger yet, take the turn back or end it at once.
TEST(Turn, StaysAfterASecondPressOnSkip) {
  for (const bool second : {false, true}) {
    const Chair charybdis{God::Charybdis};
    MatchTable match(second ? Chair{} : charybdis, second ? charybdis : Chair{});
    GameManager& gm = *match.gm;
    play(match, second ? "a1, b1, d5, e5, a1->a2, Tile-a1, d5->d4, Tile-d5" : "a1, b1, d5, e5, a1->a2, Tile-a1");
    const int played = gm.legal().histCount;
    const HourglassCountdown& own = gm.CTC->countdown(second);
    const runtime::Object& skip = objectOf(match, PowerButton::SkipWhirlpool);
    ASSERT_TRUE(skip.active());
    click(match, skip);
    for (int i = 0; i < 3; ++i) {
      match.frames(10);
      click(match, skip);
      EXPECT_TRUE(own.isRunning) << i;
    }
    ASSERT_TRUE(match.rest());
    EXPECT_EQ(gm.activeplayer, second ? 0 : 1);
    EXPECT_GE(gm.legal().histCount, played);
  }
}

TEST(Turn, TheFirstOneBeginsWithATapToo) {
  MatchTable match;
  GameManager& gm = *match.gm;
  play(match, "a1, b1, d5");
  match.tap(squareOf("e5"));
  while (!gm.CTC->countdown(1).isRunning) match.frames();
  match.frames(10);
  match.touch(*match.visiblePoint(squareOf("b1")));
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.activeplayer, 0);
  ASSERT_TRUE(gm.activeWorker());
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("b1")));
}

TEST(Turn, OfAComputerPassesAtOnce) {
  MatchTable match({}, {God::Mortal, "CPU1"});
  GameManager& gm = *match.gm;
  play(match, "a1, b1");
  ASSERT_TRUE(match.rest());  // it places its workers
  play(match, "a1->a2, Tile-a1");
  while (gm.activeplayer == 1) {
    ASSERT_FALSE(gm.CountDownStarted || gm.CTC->countdown(1).isGlow);
    match.frames();
  }
  EXPECT_GE(gm.legal().histCount, 8);
}

// Beside Limus Morpheus may build nothing here.
TEST(Turn, PassesByItselfWhereNothingElseIsLeft) {
  MatchTable match({God::Morpheus}, {God::Limus});
  match.meanwhile = [&] {
    ASSERT_FALSE(match.offers(rowOf(PowerButton::SkipBuild).name));
    ASSERT_EQ(RibbonWords(*match.gm).find("BUILD"), std::string::npos);
  };
  play(match, "a4, e3, c4, b3, a4->a5");
  EXPECT_EQ(match.gm->lastAction(), "Pass");
  EXPECT_EQ(match.gm->activeplayer, 1);
}

// The word lies over squares that the other one may need.
TEST(Turn, TellsWhoCannotMoveUntilAnotherOneIsChosen) {
  MatchTable match;
  play(match, "a1, b2, a2, b1");
  ASSERT_TRUE(match.app.find("NoMovesNotification(Clone)"));
  match.tap(squareOf("b2"));
  match.frames(2);
  EXPECT_FALSE(match.app.find("NoMovesNotification(Clone)"));
}

// --- Placement

struct Seats {
  God first, second;
  const char* placers;  // in order
  int begins;
};

TEST(Placement, SomeGodsPlaceBeforeOrAfterTheOthers) {
  const Seats cases[] = {{God::Mortal, God::Mortal, "0011", 0}, {God::Mortal, God::Bia, "1100", 1},
                         {God::Tartarus, God::Bia, "1100", 1},  {God::Pan, God::Tartarus, "1100", 1},
                         {God::Hecate, God::Pan, "1100", 1},    {God::Pan, God::Hecate, "0011", 0}};
  MatchTable match;
  GameManager& gm = *match.gm;
  for (const Seats& c : cases) {
    gm.m_Players[0].GodName = gm.m_Players[0].StaticGodName = c.first;
    gm.m_Players[1].GodName = gm.m_Players[1].StaticGodName = c.second;
    gm.whostartsfirst = -1;
    std::string placers;
    for (gm.NumPawns = 0; gm.NumPawns < 4; ++gm.NumPawns)
      placers += std::to_string(gm.placement().CalculatePlayerToPlacePawn());
    EXPECT_EQ(placers, c.placers) << namesOf(c.first).card << ", " << namesOf(c.second).card;
    EXPECT_EQ(gm.placement().CalculatePlayerToPlacePawn(), -1);
    EXPECT_EQ((gm.whostartsfirst + 1) % 2, c.begins) << namesOf(c.first).card << ", " << namesOf(c.second).card;
  }
}

// Her feat is to stay at the edge.
TEST(Placement, TakenBackCostsHestiaNothing) {
  MatchTable match({God::Hestia});
  GameManager& gm = *match.gm;
  for (const char* cell : {"c3", "a1"}) match.tap(squareOf(cell)), match.frames(30);
  ASSERT_TRUE(gm.CountDownStarted && gm.HestiaMovedInTheCenter[0]);
  gm.CTC->UndoPressed();
  match.rest();
  EXPECT_FALSE(gm.HestiaMovedInTheCenter[0]);
  play(match, "a1, a2, c3, c4");
  EXPECT_FALSE(gm.HestiaMovedInTheCenter[0]);
}

// --- The end

struct Ending {
  const char* name;
  God first, second;
  const char* line;
  int winner;
};
class Victory : public testing::TestWithParam<Ending> {};

TEST_P(Victory, IsTheEnginesToo) {
  const Ending& c = GetParam();
  MatchTable match({c.first}, {c.second});
  GameManager& gm = *match.gm;
  play(match, c.line);
  EXPECT_TRUE(gm.GameEnd);
  EXPECT_EQ(gm.legal().winner, c.winner);
  EXPECT_TRUE(gm.m_Players[std::size_t(c.winner)].isWinner);
  EXPECT_FALSE(gm.m_Players[std::size_t(Match::other(c.winner))].isWinner);
  EXPECT_EQ(gm.m_TextMessage->text, "Player " + std::to_string(c.winner + 1) + " is the winner!");
}
INSTANTIATE_TEST_SUITE_P(
    Turn, Victory,
    testing::Values(
        Ending{"Climbing", God::Mortal, God::Mortal,
               "b3, c2, e3, e2, c2->d1, Tile-c2, e2->e1, Tile-d2, d1->d2, Tile-c3, e3->d3, Tile-c3, d2->c3, Tile-d2, "
               "d3->e3, Tile-d2, c3->d2",
               0},
        // The engine hears of a path when it ends: with a victory that is at once.
        Ending{"FirstStepOfArtemis", God::Artemis, God::Mortal,
               "c3, a1, a2, a4, c3->b2->b1, Tile-b2, a4->b5, Tile-a5, b1->b2, Tile-a3, b5->b4, Tile-a3, b2->a3, "
               "Tile-b2, b4->b3, Tile-b2, a3->b2",
               0},
        Ending{"PathOfTriton", God::Triton, God::Mortal,
               "e4, e3, d5, b4, e4->d3, Tile-d4, b4->c4, Tile-d4, e3->e4, Tile-d4, c4->b3, Tile-c4, "
               "e4->e3->e2->d1->c1->b1->a2->a3->a4->b5->c4, "
               "Tile-c5, b3->b4, Tile-c5, c4->c5->d4",
               0},
        Ending{"BetweenTheMaenads", God::Maenads, God::Mortal, "a3, b5, d4, b4, b5->c5, Tile-d5", 0}),
    [](const auto& test) { return test.param.name; });

TEST(MatchEnd, EitherPlayerMayResign) {
  for (const int loser : {0, 1}) {
    MatchTable match;
    GameManager& gm = *match.gm;
    play(match, loser == 0 ? "a1, b1, d5, e5, a1->a2" : "a1, b1, d5, e5, a1->a2, Tile-a1, e5->e4");
    gm.perform(command::Resign{});
    gm.perform(command::Resign{});  // a second tap
    EXPECT_TRUE(gm.GameEnd);
    EXPECT_TRUE(gm.m_Players[std::size_t(Match::other(loser))].isWinner);
    EXPECT_FALSE(gm.m_Players[std::size_t(loser)].isWinner);
    EXPECT_TRUE(gm.m_Players[std::size_t(loser)].m_Pawns.empty());
    EXPECT_EQ(gm.PopupMessage, "");  // the line below the board says it
  }
}

}  // namespace
