#include "match/model/match.h"

#include <gtest/gtest.h>

#include "engine/rules/kelvarion_game.h"
#include "fixture.h"
#include "match/catalogue/settings.h"

namespace {

TEST(Match, ReadsTheEngineOnceForEachPosition) {
  MatchInApp match;
  const LegalActions* first = &match.gm->legal();
  const std::string text = first->begin()->text;
  EXPECT_EQ(first->size(), 25u);                                                   // workers anywhere
  EXPECT_EQ(match.gm->legal().begin()->text.data(), first->begin()->text.data());  // the same list, not a new one
  match.gm->applyAction(text);
  EXPECT_FALSE(match.gm->legal().contains(text));
  EXPECT_EQ(match.gm->legal().histCount, 1);

  EXPECT_ANY_THROW(match.gm->applyAction(text));
  EXPECT_FALSE(match.gm->applyIfLegal("Pass"));
  EXPECT_EQ(match.gm->legal().histCount, 1);
  match.gm->undoAction();
  EXPECT_TRUE(match.gm->legal().contains(text));
}

TEST(Match, TurnComesBackWhole) {
  MatchInApp match(God::Eris, God::Pan);
  Match& gm = *match.gm;
  gm.activeplayer = 1;
  gm.GodDemeterNumberofBuild = 1;
  gm.HeroJasonThirdPawnTaken[3] = true;
  gm.HermesMovedFromInitialPosition[1][1] = true;
  gm.DomesPosition = {{1, 2}};
  gm.WhirpoolTokenPosition[1] = {{0, 0}, {1, 1}};
  gm.PolyphemusDomesPositions[0] = {{2, 2}};
  gm.TycheCardsDeck = std::make_shared<std::vector<GodCard>>(1);
  gm.m_Players[0].isCPU = true;
  gm.SaveStart();

  gm.GodDemeterNumberofBuild = 2;
  gm.HeroJasonThirdPawnTaken[3] = false;
  gm.HermesMovedFromInitialPosition = {};
  gm.DomesPosition.clear();
  gm.WhirpoolTokenPosition[1].pop_back();
  gm.PolyphemusDomesPositions[0].clear();
  const Deck deck = gm.TycheCardsDeck;
  gm.TycheCardsDeck = nullptr;
  gm.m_Players[0].isCPU = false;
  gm.RestoreStart(true);

  EXPECT_EQ(gm.GodDemeterNumberofBuild, 1);
  EXPECT_TRUE(gm.HeroJasonThirdPawnTaken[3]);
  EXPECT_TRUE(gm.HermesMovedFromInitialPosition[1][1]);
  EXPECT_EQ(gm.DomesPosition, (std::vector<Square>{{1, 2}}));
  EXPECT_EQ(gm.WhirpoolTokenPosition[1].size(), 2u);
  EXPECT_EQ(gm.PolyphemusDomesPositions[0].size(), 1u);
  EXPECT_EQ(gm.TycheCardsDeck, deck);   // the same one: only the place in it goes back
  EXPECT_FALSE(gm.m_Players[0].isCPU);  // who plays stays, in an undo

  gm.activeplayer = 0;  // Eris has players change sides
  gm.RestoreStart(true);
  EXPECT_TRUE(gm.m_Players[0].isCPU);
}

TEST(Match, StartsAnewForARematch) {
  MatchInApp match;
  Match& gm = *match.gm;
  gm.activepawn = 1;
  gm.GameEnd = gm.CountDownStarted = gm.GodSirenDone = gm.StartTurn.GodCharonJumped = true;
  gm.Buildings[{0, 0}] = 3;
  setting::multiplayer = true;
  gm.ResetVariables();
  EXPECT_EQ(gm.oldactivepawn, 1);
  EXPECT_EQ(gm.activepawn, -1);
  EXPECT_TRUE(gm.Multiplayer);
  EXPECT_EQ((gm.Buildings[{0, 0}]), 0);
  EXPECT_FALSE(gm.GameEnd || gm.CountDownStarted || gm.GodSirenDone || gm.StartTurn.GodCharonJumped);
}

TEST(Match, FindsWorkersAndHeights) {
  MatchInApp match(God::Pan, God::Hera);
  Match& gm = *match.gm;
  for (const char* a : {"a1", "b2", "c3", "e5"}) match.play(a);
  EXPECT_EQ(gm.WhoIsThere({0, 0}), God::Hera);
  EXPECT_EQ(gm.WhoIsThere({0, 1}), std::nullopt);
  EXPECT_EQ(gm.WhoIsThisPawnOwner({2, 2}), 1);
  EXPECT_EQ(gm.WhoIsThisPawnId({2, 2}), 1);
  EXPECT_TRUE(gm.PawnAreNeighbouring(0));
  EXPECT_FALSE(gm.PawnAreNeighbouring(1));
  EXPECT_EQ(gm.OtherPawn(0, 1), 0);
  EXPECT_EQ(gm.differenceFromEngine(), "");
  gm.Buildings[{1, 1}] = 2;
  EXPECT_NE(gm.differenceFromEngine(), "");

  gm.boardSize = 1;
  gm.baseSize = gm.midSize = gm.topSize = gm.domeSize = 2;
  EXPECT_FLOAT_EQ(gm.CalculateHeight(0), 1);
  EXPECT_FLOAT_EQ(gm.CalculateHeight(2), 1 + 2 * 0.95f * 2);
  EXPECT_FLOAT_EQ(gm.pointOn({1, 1}).y, gm.CalculateHeight(2));
}

TEST(Match, CreatesItsSquares) {
  MatchInApp match;
  Match& gm = *match.gm;
  gm.gridSize = 2.5f;
  gm.CreateGrid();
  match.app.frame(0.1);  // squares begin
  Grid& corner = *gm.gridAt({-3, 3});
  EXPECT_EQ(corner.object().name(), "Grid (0,6)");
  EXPECT_EQ(corner.object().layer, "CameraInputLayer");
  EXPECT_EQ(corner.square(), (Square{-3, 3}));
  gm.DestroyGrid();
  EXPECT_EQ(match.app.allComponents<Grid>().size(), 0u);
}

TEST(Tokens, WhirlpoolsComeInPairs) {
  MatchInApp match(God::Charybdis);
  Match& gm = *match.gm;
  gm.WhirpoolTokenPosition[0] = {{0, 0}, {1, 2}};
  EXPECT_EQ(gm.tokens().CheckForOtherWhirpoolToken({0, 0}), (Square{1, 2}));
  EXPECT_EQ(gm.tokens().CheckForOtherWhirpoolToken({1, 2}), (Square{0, 0}));
  EXPECT_FALSE(gm.tokens().CheckForOtherWhirpoolToken({2, 2}).set());
  EXPECT_EQ(gm.tokens().DestroyWhirpoolToken({2, 2}, true), -1);
  EXPECT_EQ(gm.tokens().DestroyWhirpoolToken({0, 0}, true), 0);
  EXPECT_FALSE(gm.tokens().CheckForWhirpoolToken({0, 0}));
  EXPECT_FALSE(gm.tokens().CheckForOtherWhirpoolToken({1, 2}).set());
}

TEST(Tokens, NemesisSwapsInAnyOrder) {
  MatchInApp match(God::Nemesis);
  for (const char* a : {"a1", "b1", "e4", "e5", "a1->a2", "Tile-a3"}) match.play(a);
  const Action* swap = match.gm->legal().first([](const Action& a) { return a.is(ActionKind::Swap); });
  ASSERT_TRUE(swap);
  const Tokens& tokens = match.gm->tokens();
  for (const char* from : {"a2,b1", "b1,a2"})
    for (const char* to : {"e4,e5", "e5,e4"}) {
      const std::string text = tokens.ReorderStringForNemesis(from, to);
      EXPECT_TRUE(match.gm->legal().contains(text)) << from << " with " << to << ": " << text;
    }
  EXPECT_EQ(tokens.ReorderStringForNemesis("a2,b1", "e4,d4"), "");
}

}  // namespace
