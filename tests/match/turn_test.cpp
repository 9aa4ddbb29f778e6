// What a finished action means for the turn: who goes on with what, how the turn is handed over, and who has won.
#include <gtest/gtest.h>

#include "engine/api/java_api_impl.h"
#include "match/loop/ribbon.h"
#include "match/services/power_button.h"
#include "match/table/indicators.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "match/turn/turn_change.h"
#include "presentation/afflictions.h"
#include "presentation/god_frames.h"
#include "runtime/input.h"
#include "tap_player.h"
#include "tests/engine/rules/table.h"

namespace {

// Actions with ", " between them.
void play(MatchTable& match, std::string_view line) {
  while (!line.empty()) {
    const std::size_t end = std::min(line.find(", "), line.size());
    const std::string action(line.substr(0, end));
    line.remove_prefix(std::min(end + 2, line.size()));
    TapPlayer(match).play(action);
    ASSERT_TRUE(match.rest()) << action;
    if (!match.gm->GameEnd) ASSERT_EQ(match.gm->differenceFromEngine(), "") << action;
  }
}

void click(MatchTable& match, const runtime::Object& button) {
  const auto corners = button.get<runtime::Box>()->corners();
  match.touch((corners[0] + corners[2]) * 0.5f);
}
const runtime::Object& objectOf(const MatchTable& match, PowerButton button) {
  return *match.app.find("Canvas")->child("ControlPanel")->child(rowOf(button).name);
}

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

// She chooses where her song leads to, and then goes on with her workers.
TEST(Turn, OfTheSirenKeepsTheDeviceAfterHerSong) {
  MatchTable match({God::Siren});
  match.frames(2);
  match.tap({1, 0});
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(match.gm->mover(), 0);
  EXPECT_EQ(match.gm->CTC->player, 0);
  EXPECT_FALSE(match.gm->DeviceWasPassed);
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

// Each of her steps can be the wrong one.
TEST(Turn, OfTerpsichoreCanBeTakenBackWhereItLeadsNowhere) {
  struct Case {
    God opponent;
    const char* line;
  };
  const Case cases[] = {{God::Mortal, "a5, a3, b5, b4, a3->a4"},
                        {God::Limus, "c5, d4, c4, b4, c5->b5, d4->c5"},
                        {God::Hippolyta, "b4, a3, b5, a4, b4->a5, a3->b4, Tile-a3 using b4"}};
  for (const Case& c : cases) {
    MatchTable match({God::Terpsichore}, {c.opponent});
    play(match, c.line);
    EXPECT_TRUE(match.gm->legal().onlyResign() && !match.gm->GameEnd) << c.line;
    EXPECT_TRUE(match.app.find("PopupMessagePrefab(Clone)")) << c.line;
  }
}

// Whoever has carried somebody also moves.
TEST(Turn, OfCharonStaysWithWhoHasCarried) {
  MatchTable match({God::Charon});
  play(match, "b2, d4, b3, e1");
  for (const char* cell : {"b2", "b3", "d4"}) match.tap(squareOf(cell)), match.rest();
  EXPECT_EQ(match.gm->lastAction(), "b3=>b1");
  EXPECT_EQ(match.gm->activeWorker(), match.gm->workerAt(squareOf("b2")));
}

// His power counts once in a match, and only a dome spends it.
TEST(Turn, OfHeraclesComesBackToTheBuildWithoutADome) {
  MatchTable match({God::Heracles});
  GameManager& gm = *match.gm;
  const std::string dome = rowOf(PowerButton::BuildDome).name, skip = rowOf(PowerButton::SkipBuild).name;
  play(match, "a1, d4, b5, e5, a1->a2");
  ASSERT_TRUE(match.press(dome));
  match.rest();
  match.tap(squareOf("d4")), match.rest();
  ASSERT_TRUE(match.press(skip));
  match.rest();
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("a2"))) << "who has moved builds";
  EXPECT_FALSE(match.offers(skip));
  EXPECT_EQ(match.app.find("GodPower1")->child("PowerState")->get<runtime::Text>()->text, "POWER\nREADY");
  match.tap(squareOf("d3")), match.rest();
  match.tap(squareOf("a1")), match.rest();
  EXPECT_EQ(gm.lastAction(), "Tile-a1");
  play(match, "b5->b4, Tile-b5, a2->a3");
  ASSERT_TRUE(match.press(dome)) << "in another turn";
  match.rest();
  play(match, "Dome-a2");
  ASSERT_TRUE(match.press(skip));
  match.rest();
  EXPECT_EQ(gm.activeplayer, 1);
}

// No block is allowed to him: his power lets him build nothing at all.
TEST(Turn, OfHeraclesEndsWithoutADomeWhereLimusForbidsTheRest) {
  MatchTable match({God::Heracles}, {God::Limus});
  play(match, "a2, e5, b2, d1, a2->a1");
  for (const PowerButton button : {PowerButton::BuildDome, PowerButton::SkipBuild}) {
    ASSERT_TRUE(match.press(rowOf(button).name));
    match.rest();
  }
  EXPECT_EQ(match.gm->lastAction(), "Pass");
  EXPECT_EQ(match.gm->activeplayer, 1);
}

TEST(Turn, OfHermesGoesOnWithATap) {
  MatchTable match({God::Hermes});
  GameManager& gm = *match.gm;
  play(match, "a1, e1, c5, d5");
  const auto tap = [&](const char* cell) { match.tap(squareOf(cell)), match.rest(); };
  tap("a1"), tap("a2"), tap("e1");
  EXPECT_EQ(gm.lastAction(), "a1->a2");
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("e1")));
  tap("e2");
  ASSERT_TRUE(match.press(rowOf(PowerButton::EndMove).name));
  match.rest();
  EXPECT_TRUE(gm.legal().any(ActionKind::Block));
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("e2"))) << "who has walked last builds";
}

TEST(Turn, OfHermesBuildsAfterOneWalkWithOnePress) {
  MatchTable match({God::Hermes});
  GameManager& gm = *match.gm;
  play(match, "a1, e1, c5, d5");
  for (const char* cell : {"a1", "a2", "a1"}) match.tap(squareOf(cell)), match.rest();
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("a2")));
  EXPECT_TRUE(match.app.find("NoMovesNotification(Clone)")) << "he is told why he can't go back";
  ASSERT_TRUE(match.press(rowOf(PowerButton::EndMove).name));
  match.rest();
  EXPECT_TRUE(gm.legal().any(ActionKind::Block));
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("a2")));
}

// Whoever has only looked where the other one could go still walks on, and can take all of it back.
TEST(Turn, OfHermesGoesOnWithTheFirstWalkAfterALook) {
  MatchTable match({God::Hermes});
  GameManager& gm = *match.gm;
  play(match, "a1, a2, b1, b2");
  const auto tap = [&](const char* cell) { match.tap(squareOf(cell)), match.rest(); };
  tap("a2"), tap("a3"), tap("a1"), tap("a3");
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("a3")));
  tap("a4");
  ASSERT_EQ(gm.activeWorker(), gm.workerAt(squareOf("a4")));
  gm.CTC->UndoPressed();
  match.rest();
  EXPECT_EQ(gm.legal().histCount, 4);
  EXPECT_EQ(gm.differenceFromEngine(), "");
  tap("a2"), tap("a3"), tap("a1"), tap("a3"), tap("a4"), tap("a1"), tap("a2");
  EXPECT_EQ(gm.lastAction(), "a2->a3->a4");
  tap("a4");
  EXPECT_EQ(gm.lastAction(), "a1->a2") << "that walk may not go back any more";
  EXPECT_EQ(gm.differenceFromEngine(), "");
}

// The engine names one way to each square, and not always the one that he has gone.
TEST(Turn, OfHermesFindsTheSameSquaresAfterALook) {
  MatchTable match({God::Hermes});
  GameManager& gm = *match.gm;
  play(match, "e2, e5, a4, d1");
  const auto tap = [&](const char* cell) { match.tap(squareOf(cell)), match.rest(); };
  const auto marked = [&] {
    std::string cells;
    eachSquare([&](Square s) { cells += gm.indicators().markedSince(s) ? cellOf(s) + " " : ""; });
    return cells;
  };
  tap("e5"), tap("e4"), tap("d3");
  const std::string before = marked();
  EXPECT_NE(before.find("d4"), before.npos);
  tap("e2"), tap("d3");
  EXPECT_EQ(marked(), before);
}

TEST(Turn, OfHermesBuildsOnMarkedSquaresOnly) {
  MatchTable match({God::Hermes});
  GameManager& gm = *match.gm;
  play(match, "a1, e1, c5, d5");
  for (const char* cell : {"a1", "a2", "e1", "e2"}) match.tap(squareOf(cell)), match.rest();
  click(match, objectOf(match, PowerButton::EndMove));
  match.rest();
  const std::string before = gm.lastAction();
  const bool first = gm.activeWorker() == gm.workerAt(squareOf("a2"));
  const Square others = squareOf(first ? "e3" : "a3");
  match.tap(others), match.rest();
  EXPECT_EQ(gm.lastAction(), before);
  match.tap(squareOf(first ? "e2" : "a2")), match.rest();
  match.tap(others), match.rest();
  EXPECT_TRUE(gm.lastAction().starts_with("Tile-" + cellOf(others))) << gm.lastAction();
}

// Whoever has walked away from Aphrodite's or Adonis's worker has to go back before anybody builds.
TEST(Turn, OfHermesGoesOnWithWhoIsCalledBack) {
  struct Case {
    God opponent;
    const char* before;
  };
  const Case cases[] = {
      {God::Aphrodite, "c3, e1, c2, a5"},
      {God::Adonis, "b3, e1, d2, a5, b3->c3, Pass, Tile-b4 using c3, d2->c2, Tile-b1, Select c2, Select c3"}};
  for (const Case& c : cases) {
    MatchTable match({God::Hermes}, {c.opponent});
    GameManager& gm = *match.gm;
    play(match, c.before);
    const auto tap = [&](const char* cell) { match.tap(squareOf(cell)), match.rest(); };
    const std::string button = rowOf(PowerButton::EndMove).name;
    tap("c3"), tap("d4"), tap("e1"), tap("e2");
    ASSERT_TRUE(match.press(button));
    match.rest();
    EXPECT_EQ(gm.lastAction(), "e1->e2");
    EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("d4")));
    EXPECT_FALSE(match.offers(button)) << "he can't stay there";
    tap("d3");
    ASSERT_TRUE(match.press(button));
    match.rest();
    EXPECT_TRUE(gm.legal().any(ActionKind::Block)) << gm.legal().description;
    EXPECT_EQ(gm.differenceFromEngine(), "");
  }
}

// Whoever has only looked what his power could do moves after all.
TEST(Turn, OfOdysseusAndJasonComesBackToTheMove) {
  for (const God god : {God::Odysseus, God::Jason}) {
    MatchTable match({god});
    GameManager& gm = *match.gm;
    play(match, "b2, d2, c3, e5");
    const auto tap = [&](const char* cell) { match.tap(squareOf(cell)), match.rest(); };
    tap("b2");
    if (god == God::Odysseus)
      tap("c3");
    else
      ASSERT_TRUE(match.press(rowOf(PowerButton::PlaceWorker).name));
    match.rest();
    ASSERT_EQ(gm.activeWorker()->Status, god == God::Odysseus ? Step::Corner : Step::PlacePawn);
    tap("b2");
    EXPECT_EQ(gm.activeWorker()->Status, Step::Move);
    EXPECT_EQ(match.offers(rowOf(PowerButton::PlaceWorker).name), god == God::Jason);
    tap("b3");
    EXPECT_EQ(gm.lastAction(), "b2->b3");
  }
}

// Nor does a tap on whom he can't banish take it away.
TEST(Turn, OfOdysseusOffersHisPowerFromTheStartOn) {
  MatchTable match({God::Odysseus});
  play(match, "b3, d3, c4, e1");
  const auto hands = [&] { return match.app.allByTag("GodHandIndicator").size(); };
  EXPECT_EQ(hands(), 1u);
  for (const char* cell : {"e1", "b3", "e1"}) {
    match.tap(squareOf(cell));
    match.rest();
    EXPECT_EQ(hands(), 1u) << cell;
  }
  match.gm->ResetGame();
  match.rest();
  EXPECT_EQ(hands(), 1u) << "taken back";
  for (const char* cell : {"c4", "a1"}) match.tap(squareOf(cell)), match.rest();
  EXPECT_EQ(match.gm->lastAction(), "c4=>a1");
}

// A look at the second twin costs neither the build nor the feat.
TEST(Turn, OfCastorAndPolluxStaysOpenAfterTheFirstStep) {
  MatchTable match({God::CastorPollux});
  GameManager& gm = *match.gm;
  const bool& spoilt = gm.CastorPolluxDidntUseBoth[0];
  play(match, "b3, d3, c5, c1");
  const auto tap = [&](const char* cell) { match.tap(squareOf(cell)), match.rest(); };
  tap("b3"), tap("a3");
  for (int looks = 0; looks < 2; ++looks) {
    EXPECT_EQ(gm.activeWorker()->Status, Step::Build);
    EXPECT_TRUE(spoilt);
    tap("d3");
    EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("d3")));
    EXPECT_EQ(gm.activeWorker()->Status, Step::Move);
    EXPECT_FALSE(spoilt);
    if (looks == 0) tap("a3");
  }
  tap("e3");
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_FALSE(spoilt);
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

TEST(Turn, OfErisBeginsWithATapOnWhomSheControls) {
  MatchTable match({God::Eris});
  GameManager& gm = *match.gm;
  play(match, "a1, e1, c3, d5");
  match.tap(squareOf("c3"));
  match.rest();
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_EQ(gm.activeWorker(), gm.workerAt(squareOf("c3")));
  EXPECT_EQ(gm.mover(), 0);
}

// Rings and signs are those of what will happen.
TEST(Turn, LeavesNoMarkOfWhatWasGivenUp) {
  MatchTable scylla({God::Scylla});
  play(scylla, "b3, d3, c4, e1");
  for (const auto& [cell, rings] : {std::pair{"b3", 0u}, {"c4", 1u}, {"d3", 0u}}) {
    scylla.tap(squareOf(cell));
    scylla.rest();
    EXPECT_EQ(scylla.app.allByTag("ScyllaIndicator").size(), rings) << cell;
  }
  MatchTable twins({God::CastorPollux});
  play(twins, "b3, d3, c4, e1");
  ASSERT_TRUE(twins.press(rowOf(PowerButton::AllMove).name));
  for (const auto& [cell, signs] : {std::pair{"b3", 0u}, {"b2", 1u}, {"b2", 0u}}) {
    twins.tap(squareOf(cell));
    twins.rest();
    twins.frames(20);  // they fade
    EXPECT_EQ(twins.app.allComponents<CastorAndPolluxEffect>().size(), signs) << cell;
  }
}

TEST(Turn, OfCastorAndPolluxKeepsWhatTheyHaveChosen) {
  MatchTable match({God::CastorPollux});
  play(match, "b3, d3, c5, c1");
  ASSERT_TRUE(match.press(rowOf(PowerButton::AllBuild).name));
  match.tap(squareOf("b3"));
  match.tap(squareOf("d3"));
  match.tap(squareOf("d4"));
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(match.gm->lastAction(), "Tile-d4 using d3");
}

// Medusa turns both to stone.
TEST(Turn, OfCastorAndPolluxPassesByItselfOnceBothAreGone) {
  MatchTable match({God::Medusa}, {God::CastorPollux});
  play(match, "b3, d3, a4, c2, b3->a3, Tile-b3, c2->c3, Tile-c2, a3->b3, Tile-b2");
  const GameManager& gm = *match.gm;
  ASSERT_TRUE(gm.m_Players[1].m_Pawns.empty());
  EXPECT_FALSE(gm.GameEnd);
  EXPECT_EQ(gm.activeplayer, 0);
  EXPECT_EQ(gm.lastAction(), "Pass");
  play(match, "b3->b4, Tile-b3");
  EXPECT_EQ(gm.activeplayer, 0);
  EXPECT_EQ(gm.differenceFromEngine(), "");
}

// Neither can move, and only the one on a1 can build. Whoever has shut a computer in reads that, too.
TEST(Turn, OfCastorAndPolluxIsLostAtOnceWhereOnlyOneCanBuild) {
  for (const char* player : {"Human", "CPU1"}) {
    MatchTable match({God::CastorPollux, player});
    const std::vector<std::string> places{"a1", "e1", "a2", "c5"};
    match.gm->TutorialListofMoves = places;
    match.gm->computer().stop();  // it has begun to think for itself
    while (match.gm->legal().histCount < 4) {
      kelvarion::setHeights(*match.gm->api().currentState, {{"b1", 2}, {"b2", 7}, {"d1", 7}, {"d2", 7}, {"e2", 7}});
      if (match.gm->MayActHere()) TapPlayer(match).play(places[std::size_t(match.gm->legal().histCount)]);
      ASSERT_TRUE(match.rest());
    }
    EXPECT_TRUE(match.gm->GameEnd) << player;
    EXPECT_TRUE(match.gm->m_Players[1].isWinner) << player;
    EXPECT_EQ(match.gm->ended, Ending::NoMove) << player;
  }
}

// Two steps that end where one leads to.
TEST(Turn, OfAtalantaSpendsHerPowerAsTheEngineSays) {
  for (const bool far : {false, true}) {
    MatchTable match({God::Atalanta});
    play(match, "b3, d3, c5, c1");
    match.tap(squareOf("b3"));
    ASSERT_TRUE(match.press(rowOf(PowerButton::MoveFast).name));
    for (const char* cell : {"a3", far ? "a2" : "a4"}) match.tap(squareOf(cell)), match.rest();
    if (far) match.tap(squareOf("a1")), match.rest();
    ASSERT_TRUE(match.press(rowOf(PowerButton::EndMove).name));
    ASSERT_TRUE(match.rest());
    EXPECT_EQ(match.gm->HeroAtalantaMovedFast[0], far) << match.gm->lastAction();
  }
}

// The man builds as everybody does.
TEST(Turn, OfSeleneOffersNoDomeWithoutHerWoman) {
  MatchTable match({God::Selene}, {God::Bia});
  play(match, "b5, e4, c4, e5, e4->d4, Tile-c5, e5->d5, Tile-c5, d4->c4, Tile-c5, d5->d4");
  EXPECT_TRUE(match.gm->legal().any(ActionKind::Dome));
  EXPECT_FALSE(match.offers(rowOf(PowerButton::BuildDome).name));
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

// --- Steps of the gods

struct GodStep {
  God god;
  const char* line;
  const char* worker;   // who is asked,
  Step step;            // to do what,
  const char* decline;  // and how not to
};

class OptionalStep : public testing::TestWithParam<GodStep> {};

TEST_P(OptionalStep, OpensAfterABuildAndCanBeDeclined) {
  const GodStep& c = GetParam();
  MatchTable match({c.god});
  GameManager& gm = *match.gm;
  play(match, c.line);
  ASSERT_TRUE(gm.activeWorker());
  EXPECT_EQ(cellOf(gm.activeWorker()->square()), c.worker);
  EXPECT_EQ(gm.activeWorker()->Status, c.step);
  EXPECT_TRUE(gm.activeWorker()->isSelected() && gm.activeWorker()->isPlaying);
  ASSERT_TRUE(match.press(c.decline));
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_FALSE(match.offers(c.decline));
  EXPECT_EQ(gm.differenceFromEngine(), "");
}

constexpr const char* kSkipBuild = "GodDemeterPoseidonSkipBuild";
INSTANTIATE_TEST_SUITE_P(
    Turn, OptionalStep,
    testing::Values(
        GodStep{God::Adonis, "a5, b3, d3, a1, b3->a4, Tile-b4", "a4", Step::Adonis, "GodDionysusSkipSelect"},
        GodStep{God::Aeolus, "a5, b3, d3, a1, b3->a4, Tile-b4", "a4", Step::Wind, "GodAeolusPass"},
        GodStep{God::Ares, "a5, b3, d3, a1, b3->a4, Tile-b4", "a5", Step::Destroy, "GodAresSkipDestroy"},
        GodStep{God::Charybdis, "a5, b3, d3, a1, b3->a4, Tile-b4", "a4", Step::Whirpool, "GodCharybdisSkipWhirpool"},
        GodStep{God::Demeter, "a5, b3, d3, a1, b3->a4, Tile-b4", "a4", Step::Build, kSkipBuild},
        GodStep{God::EuropaTalus, "a5, b3, d3, a1, b3->a4, Tile-b4", "a4", Step::Talus, "GodEuropaTalusSkipPlaceToken"},
        GodStep{God::Medea, "d1, b2, b5, e4, b2->c3, Tile-c2, b5->a5, Tile-b5, d1->c2, Tile-b1", "c2",
                Step::RemoveBlock, "HeroMedeaRemoveBlock"},
        GodStep{God::Nemesis, "a5, b3, d3, a1, b3->a4, Tile-b4", "a4", Step::Swap, "GodNemesisSkipSwap"},
        GodStep{God::Polyphemus, "a5, b3, d3, a1, b3->a4, Tile-b4", "a4", Step::BuildDome, kSkipBuild},
        GodStep{God::Poseidon, "a5, b3, d3, a1, b3->a4, Tile-b4", "a5", Step::Build, kSkipBuild},
        GodStep{God::Theseus,
                "b3, d2, b4, d1, b3->a4, Tile-a5, b4->a5, Tile-b4, d2->e1, Tile-e2, d1->e2, Tile-d2, e1->d1, Tile-d2, "
                "a5->b5, Tile-c4, d1->c1, Tile-b1, e2->d2, Tile-d1, c1->b2, Tile-b1, b5->a5, Tile-b5, b2->c2, Tile-d3",
                "c2", Step::Eliminate, "GodMedusaEliminatePawn"}),
    [](const auto& test) { return namesOf(test.param.god).enginePower; });

// Gaea answers a dome in whosever turn it was built. Then that turn goes on.
TEST(Turn, GoesOnAfterGaea) {
  const char* line =
      "c1, a1, d3, a5, a1->b2, Tile-a2, Tile-a3, d3->c3, Tile-b4, b2->a1, Tile-a2, Pass, c3->d4, Tile-d5, c1->b2, "
      "Tile-a2, Tile-c1, d4->e3, Tile-d3, b2->b1, Dome-a2";
  for (const bool places : {true, false}) {
    MatchTable match({God::Demeter}, {God::Gaea});
    GameManager& gm = *match.gm;
    play(match, line);
    EXPECT_EQ(gm.activeplayer, 0);  // it is still Demeter's turn
    EXPECT_EQ(gm.mover(), 1);
    EXPECT_EQ(gm.CTC->player, 1);
    ASSERT_TRUE(match.offers("HeroJasonSkipPlacePawn"));
    play(match, places ? "b2" : "Pass");
    EXPECT_EQ(gm.m_Players[1].m_Pawns.size(), places ? 3u : 2u);
    EXPECT_EQ(gm.mover(), 0);  // who may build a second time
    EXPECT_EQ(cellOf(gm.activeWorker()->square()), "b1");
    EXPECT_EQ(gm.activeWorker()->Status, Step::Build);
    play(match, "Pass");
    EXPECT_EQ(gm.activeplayer, 1);
    EXPECT_EQ(gm.CTC->player, 1);
  }
}

// She presses twice: that says nothing about the end of his turn.
TEST(Turn, KeepsItsUndoWhenGaeaDeclinesTwice) {
  MatchTable match({God::CastorPollux}, {God::Gaea});
  GameManager& gm = *match.gm;
  play(match,
       "d1, e1, b4, e3, Tile-c1 using d1, Tile-d2 using e1, b4->c4, Tile-c3, Tile-c1 using d1, Tile-d2 using e1");
  play(match, "c4->d3, Tile-e2, Tile-e2 using e1, Tile-c1 using d1, d3->c3, Tile-b3, Tile-d2 using d1");
  play(match, "Tile-e2 using e1, c3->c2, Tile-b3, Dome-d2 using d1, Pass, Dome-e2 using e1");
  const runtime::Object& no = objectOf(match, PowerButton::SkipPlaceWorker);
  ASSERT_TRUE(no.active());
  const auto corners = no.get<runtime::Box>()->corners();
  const runtime::Vec2 point = (corners[0] + corners[2]) * 0.5f;
  match.touch(point);
  match.frames(int(1 / match.frameTime));
  ASSERT_TRUE(gm.CTC->countdown(0).isRunning);
  match.touch(point);
  match.frames(4);
  EXPECT_TRUE(gm.CTC->countdown(0).isRunning);
}

// The dome was hers, and what she answers ends the turn.
TEST(Turn, OfGaeaCanBeTakenBackInPlainSight) {
  for (const char* answer : {"a3", "Pass"}) {
    MatchTable match({God::Gaea});
    play(match, "b4, d5, d4, b1, d5->c4, Tile-c3, b1->a2, Tile-b2, b4->b3, Tile-b2, a2->a1, Tile-b2, c4->c3, Dome-b2");
    TapPlayer(match).play(answer);
    while (!match.gm->CTC->countdown(0).isRunning) match.frames();
    match.frames(12);
    EXPECT_EQ(match.gm->CTC->hourglass1CanvasGroup->opacity, 1) << answer;
  }
}

// --- Control of the opponent

void expectControl(const GameManager& gm, bool on) {
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_EQ(gm.mover(), on ? 0 : 1);
  EXPECT_EQ(gm.m_Players[1].GodName, on ? God::Mortal : God::Demeter);
  EXPECT_EQ(gm.m_Players[1].isCPU, !on);  // a person plays the computer's workers
}

TEST(Control, LastsATurnAndCanBeTakenBack) {
  MatchTable match({God::Eris}, {God::Demeter, "CPU1"});
  GameManager& gm = *match.gm;
  play(match, "a5, b3");
  ASSERT_EQ(gm.activeplayer, 0);
  ASSERT_TRUE(match.press("GodDionysusSelect"));
  ASSERT_TRUE(match.rest());
  expectControl(gm, true);
  gm.CTC->UndoPressed();  // she may think again before anybody has moved
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.activeplayer, 0);
  ASSERT_TRUE(match.press("GodDionysusSelect"));
  ASSERT_TRUE(match.rest());
  expectControl(gm, true);

  const Action step = *gm.legal().first([&](const Action& a) { return gm.WhoIsThisPawnOwner(a.from) == 1; });
  TapPlayer(match).play(step);
  gm.ResetGame();  // back to Eris's own turn
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.activeplayer, 0);
  EXPECT_EQ(gm.m_Players[1].GodName, God::Demeter);
  EXPECT_TRUE(gm.m_Players[1].isCPU);

  TapPlayer(match).play(step);
  expectControl(gm, true);
  const Action build = *gm.legal().first([](const Action& a) { return a.builds(); });
  TapPlayer(match).play(build);
  while (gm.CountDownStarted) match.frames();
  expectControl(gm, false);
}

TEST(Control, OfAnotherTurnIsDeclinedAndTheAnswerTakenBack) {
  MatchTable match({God::Dionysus});
  GameManager& gm = *match.gm;
  play(match,
       "b2, a1, d4, e1, b2->b3, Tile-c3, d4->d5, Tile-c4, b3->b2, Tile-c3, d5->d4, Tile-c4, b2->b3, Tile-c3, "
       "d4->d5, Tile-c4, b3->b2, Dome-c3, d5->d4, Dome-c4");  // each of his domes earns him a turn of the opponent
  ASSERT_TRUE(gm.legal().awaiting(awaits::kDionysusMove));
  TapPlayer(match).play("Pass");
  gm.ResetGame();
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.lastAction(), "Dome-c3");
  EXPECT_EQ(gm.differenceFromEngine(), "");
  expectControl(gm, true);
}

void buildTowerOfDionysus(MatchTable& match) {
  play(match, "b2, a1, d4, e1, b2->b3, Tile-c3, d4->d5, Tile-c4, Pass, b3->b2, Tile-c3, d5->d4, Tile-c4, Pass");
  play(match, "b2->b3, Tile-c3, d4->d5, Tile-c4, Pass, b3->b2, Dome-c3");
}

// The dome may have been a mistake.
TEST(Control, OfDionysusIsTakenBackWithHisTurn) {
  MatchTable match({God::Dionysus}, {God::Demeter});
  GameManager& gm = *match.gm;
  buildTowerOfDionysus(match);
  const int built = gm.legal().histCount;
  const auto undo = [&] {
    click(match, *match.app.find("Hourglass1"));
    ASSERT_TRUE(match.rest());
    EXPECT_EQ(gm.differenceFromEngine(), "");
  };
  const auto control = [&] {
    ASSERT_TRUE(match.press(rowOf(PowerButton::Control).name));
    ASSERT_TRUE(match.rest());
    expectControl(gm, true);
  };
  const auto expectOwnTurn = [&] {
    EXPECT_EQ(gm.legal().histCount, built - 2);
    EXPECT_EQ(gm.activeplayer, 0);
    EXPECT_EQ(gm.mover(), 0);
    EXPECT_EQ(gm.m_Players[0].GodName, God::Dionysus);
    EXPECT_EQ(gm.m_Players[1].GodName, God::Demeter);
  };
  control();
  undo();
  expectOwnTurn();
  play(match, "b3->b2, Dome-c3");
  control();
  play(match, "d5->e5");
  undo();  // first only the step
  EXPECT_EQ(gm.legal().histCount, built);
  expectControl(gm, true);
  undo();
  expectOwnTurn();
}

// Until the first step, as Eris can.
TEST(Control, OfDionysusCanBeLeftAgain) {
  MatchTable match({God::Dionysus}, {God::Demeter});
  GameManager& gm = *match.gm;
  buildTowerOfDionysus(match);
  const std::string skip = rowOf(PowerButton::SkipControl).name;
  ASSERT_TRUE(match.press(rowOf(PowerButton::Control).name));
  ASSERT_TRUE(match.rest());
  expectControl(gm, true);
  match.tap(squareOf("d5"));
  match.frames(20);  // a button that has just come takes no tap yet
  ASSERT_TRUE(match.press(skip));
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(gm.lastAction(), "Pass");
  EXPECT_EQ(gm.differenceFromEngine(), "");
  EXPECT_EQ(gm.mover(), 1);
  EXPECT_EQ(gm.activeplayer, 1);
  EXPECT_EQ(gm.m_Players[1].GodName, God::Demeter);
  EXPECT_FALSE(match.offers(skip));
  play(match, "d5->e5, Tile-d5, Pass");  // she plays herself
  EXPECT_EQ(gm.activeplayer, 0);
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

// Gaea is asked after the first dome, and then the other one may still build.
TEST(CastorAndPollux, MayBuildTwoDomesAgainstGaea) {
  MatchTable match({God::CastorPollux}, {God::Gaea});
  play(match,
       "d1, e1, b4, e3, Tile-c1 using d1, Tile-d2 using e1, b4->c4, Tile-c3, Tile-c1 using d1, Tile-d2 using e1");
  play(match, "c4->d3, Tile-e2, Tile-e2 using e1, Tile-c1 using d1, d3->c3, Tile-b3, Tile-d2 using d1");
  play(match, "Tile-e2 using e1, c3->c2, Tile-b3, Dome-d2 using d1, Pass, Dome-e2 using e1");
  EXPECT_EQ(match.gm->api().getHistory().back(), "Dome-e2 using e1");
}

}  // namespace
