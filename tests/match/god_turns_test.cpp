// Turns of single gods: how they begin, what they may take back, and how they come out of them.
#include <gtest/gtest.h>

#include "engine/api/java_api_impl.h"
#include "match/loop/ribbon.h"
#include "match/table/indicators.h"
#include "match/turn/hourglass.h"
#include "presentation/afflictions.h"
#include "tests/engine/rules/table.h"
#include "turns.h"

namespace {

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

TEST(Turn, OfHermesIsPlayedToItsEndWhenTheMatchHasBecomeTooLong) {
  MatchTable match({God::Hermes});
  play(match, "a1, d4, b5, e5");
  match.gm->api().currentState->histCount = KelvarionGame::MAX_MOVES - 1;
  play(match, "a1->a2, d4->c3->d2");
  EXPECT_EQ(match.gm->lastAction(), "d4->c3->d2");
  EXPECT_FALSE(match.gm->GameEnd);
}

// Who builds without a walk has given up walking, with both.
TEST(Turn, OfHermesWhoStaysMovesNobodyAnyMore) {
  MatchTable match({God::Hermes}, {God::Limus});
  GameManager& gm = *match.gm;
  play(match, "b2, e2, e5, d2");
  ASSERT_TRUE(match.press(rowOf(PowerButton::EndMove).name));
  match.rest();
  for (const char* cell : {"e2", "d3"}) match.tap(squareOf(cell)), match.rest();
  EXPECT_EQ(gm.differenceFromEngine(), "") << "Limus lets only the other one build";
  play(match, "Tile-a2 using b2");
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
  play(match, "b3, d3, c4, d2");
  const auto hands = [&] { return match.app.allByTag("GodHandIndicator").size(); };
  EXPECT_EQ(hands(), 2u);
  for (const char* cell : {"e5", "b3", "e5"}) {
    match.tap(squareOf(cell));
    match.rest();
    EXPECT_EQ(hands(), 2u) << cell;
  }
  match.gm->ResetGame();
  match.rest();
  EXPECT_EQ(hands(), 2u) << "taken back";
  for (const char* cell : {"c4", "a1"}) match.tap(squareOf(cell)), match.rest();
  EXPECT_EQ(match.gm->lastAction(), "c4=>a1");
  EXPECT_EQ(hands(), 1u) << "there is another one";
  for (const char* cell : {"d2", "e1"}) match.tap(squareOf(cell)), match.rest();
  EXPECT_EQ(match.gm->lastAction(), "d2=>e1");
  EXPECT_EQ(RibbonWords(*match.gm), "SELECT A WORKER") << "either may move";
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

// Gaea is asked after the first dome, and then the other one may still build.
TEST(CastorAndPollux, MayBuildTwoDomesAgainstGaea) {
  MatchTable match({God::CastorPollux}, {God::Gaea});
  play(match,
       "d1, e1, b4, e3, Tile-c1 using d1, Tile-d2 using e1, b4->c4, Tile-c3, Tile-c1 using d1, Tile-d2 using e1");
  play(match, "c4->d3, Tile-e2, Tile-e2 using e1, Tile-c1 using d1, d3->c3, Tile-b3, Tile-d2 using d1");
  play(match, "Tile-e2 using e1, c3->c2, Tile-b3, Dome-d2 using d1, Pass, Dome-e2 using e1");
  EXPECT_EQ(match.gm->api().getHistory().back(), "Dome-e2 using e1");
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

// Where only her power meets Adonis's wish, the engine names the long ways first.
TEST(Turn, OfAtalantaStepsOnceWithoutHerPower) {
  MatchTable match({God::Atalanta}, {God::Adonis});
  play(match, "d4, e5, a2, b2, d4->d5, Tile-c5, b2->c2, Tile-d3, Select a2, Select d5");
  for (const char* cell : {"d5", "c4"}) match.tap(squareOf(cell)), match.rest();
  EXPECT_EQ(match.gm->lastAction(), "d5->c4");
}

// The man builds as everybody does.
TEST(Turn, OfSeleneOffersNoDomeWithoutHerWoman) {
  MatchTable match({God::Selene}, {God::Bia});
  play(match, "b5, e4, c4, e5, e4->d4, Tile-c5, e5->d5, Tile-c5, d4->c4, Tile-c5, d5->d4");
  EXPECT_TRUE(match.gm->legal().any(ActionKind::Dome));
  EXPECT_FALSE(match.offers(rowOf(PowerButton::BuildDome).name));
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
    EXPECT_EQ(RibbonWords(gm), "BUILD AGAIN, OR SKIP");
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

// Her answer ends the computer's turn. Hers has only begun then.
TEST(Turn, OfGaeaBeginsWithNothingToTakeBack) {
  for (const char* answer : {"c4", "Pass"}) {
    MatchTable match({God::Gaea}, {God::Atlas, "CPU1"});
    match.gm->TutorialListofMoves = {"", "", "d5", "e5", "", "", "d5->d4", "Dome-d5"};
    for (const char* action : {"a1", "b1", "a1->a2", "Tile-a1", answer}) match.rest(), TapPlayer(match).play(action);
    ASSERT_TRUE(match.rest() && match.gm->activeplayer == 0) << answer;
    EXPECT_FALSE(match.gm->CTC->countdown(0).isGlow) << answer;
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

}  // namespace
