// What the earlier computer player makes of small positions.
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "legacy/ai/board/rules.h"
#include "legacy/ai/moves/choosers.h"
#include "legacy/ai/moves/paths.h"
#include "legacy/ai/moves/turn_search.h"

using namespace legacy;

namespace {

// As PrintBoard writes it: the far row first.
KelvarionGame2 board(std::string_view rows, God first = God::Mortal, God second = God::Mortal) {
  KelvarionGame2 game;
  game.m_Players = {{first, first, {}}, {second, second, {}}};
  int i = 0;
  for (const char c : rows) {
    if (c == ' ') continue;
    // The 25 characters run from (-2, 2) to (2, -2); i = 7, for example, gives (0, 1).
    const Square s{i % 5 - 2, 2 - i / 5};
    ++i;
    // A letter is a worker and the height beneath him: A to D for the first player on 0 to 3, from
    // Q on for the second, so S is the second player's on 2. Workers are numbered in reading
    // order.
    const int player = c >= 'Q' ? 1 : c >= 'A' ? 0 : -1;
    game.m_Board[s] = c - (player == -1 ? '0' : player == 0 ? 'A' : 'Q');
    if (player != -1) game.side(player).m_Pawns.push_back({s, game.m_Board[s]});
  }
  return game;
}

Square goesTo(const KelvarionGame2& game, int depth) {
  TurnSearch search;
  search.CalculateMove(game, depth);
  if (!search.BestAction) return kNoSquare;
  return game.worker({game.activeplayer, search.BestAction->pawnid}).at + search.BestAction->move.step;
}

TEST(TurnSearch, FindsAWinInOne) {
  struct Case {
    const char* rows;
    God god, opponent;
    Square wins;
  };
  // The gods decide what wins here: C climbs from 2 to 3, but against Hera only off the edge, so
  // to (1, 1) and not (2, 0); Pan's worker drops from 2 to 0, and Bellerophon's climbs from 1 to
  // 3.
  const Case cases[] = {
      {"00000 00Q00 02C30 0A0Q0 00000", God::Mortal, God::Mortal, {1, 0}},
      {"00000 00Q00 02C30 0A0Q0 00000", God::Apollo, God::Clio, {1, 0}},
      {"000Q0 00030 000C3 0A0Q0 00000", God::Mortal, God::Hera, {1, 1}},  // not on the edge
      {"00000 00000 22C22 AR222 02220", God::Pan, God::Mortal, {-1, 1}},
      {"00000 00300 00B22 0A0Q0 0000Q", God::Bellerophon, God::Mortal, {0, 1}},
  };
  for (const Case& c : cases)
    for (const int depth : {1, 2}) {
      KelvarionGame2 game = board(c.rows, c.god, c.opponent);
      TurnSearch search;
      search.CalculateMove(game, depth);
      EXPECT_EQ(search.ScoredResult, kWin) << c.rows << " " << depth;
      // Pan can win by dropping to (-1, 1), (0, 1) or (1, 1), so the square chosen isn't checked.
      if (c.god != God::Pan) EXPECT_EQ(goesTo(game, depth), c.wins) << c.rows << " " << depth;
    }
}

// The first A can do it by stepping from (2, -1) to (1, 0), which touches (0, 1); building there
// turns the 3 into a full tower. The trace is then searched for its fixed parts, turn number
// included.
TEST(TurnSearch, StopsAnOpponentWhoWouldWin) {
  // Q on level 2 beside a tower of three; only a dome on it helps.
  KelvarionGame2 game = board("00000 0S300 00010 0000A A000Q");
  game.TurnNumber = 7;
  TurnSearch search;
  std::ostringstream trace;
  search.sr = &trace;
  search.CalculateMove(game, 2);
  ASSERT_TRUE(search.BestAction);
  const KelvarionGame2 next = after(game, *search.BestAction);
  EXPECT_EQ((next.m_Board[{0, 1}]), kFullTower) << PrintBoard(next);
  EXPECT_GT(search.ScoredResult, -kWin);
  for (const char* part : {"@\nTurn=7, WhoPlays=0, GodName=Human, Depth=2", "@\nTurn=7, WhoPlays=0, Depth=2",
                           "@@@ NEW BEST MOVE = ", "@@@RESULT@", "@@@SELECTED MOVE@", "||||Score at level "})
    EXPECT_NE(trace.str().find(part), std::string::npos) << part;
}

// The same look ahead with nothing left out.
int plainValue(const KelvarionGame2& game, int depth) {
  // A judgement is kept at least two points away from kWin on both sides, so that it can't pass
  // for a match that is over; a finished one keeps its score.
  const auto within = [](int value, bool over) { return over ? value : std::clamp(value, -kWin + 2, kWin - 2); };
  const bool mine = game.activeplayer == game.thinker;
  // Starting from the worst result means that a player without a turn loses.
  int best = mine ? -kWin : kWin;
  for (const ActionAi& turn : AllowedActionsSorted(game, mine, true)) {
    KelvarionGame2 next = after(game, turn);
    next.activeplayer = 1 - next.activeplayer;
    const bool over = winnerOf(next) != -1;
    const int value = depth == 1 || over ? within(turn.score, over) : plainValue(next, depth - 1);
    best = mine ? std::max(best, value) : std::min(best, value);
  }
  return best;
}

// Leaving turns out may save work but must not change the value. The many domes keep the turns
// few, so that the plain search can go three deep.
TEST(TurnSearch, AgreesWithPlainMinimax) {
  for (const char* rows :
       {"44444 4A014 4112Q 40044 44444", "A1040 12444 0144Q 42Q44 44444", "44444 4B2R4 41234 44444 44444",
        "00444 0A444 11244 02Q44 44444", "4444A 44411 44102 4421Q 44444"})
    for (const int depth : {1, 2, 3}) {
      TurnSearch search;
      search.CalculateMove(board(rows), depth);
      EXPECT_EQ(search.ScoredResult, plainValue(board(rows), depth)) << rows << " " << depth;
    }
}

// The worker in the corner has domes on all three squares he could step to, so the position counts
// as lost.
TEST(TurnSearch, SaysWhenNobodyCanMove) {
  TurnSearch search;
  search.CalculateMove(board("A4000 44000 00000 0000Q 00000"), 2);
  EXPECT_TRUE(search.NoActionsAllowed);
  EXPECT_FALSE(search.BestAction);
  EXPECT_EQ(search.ScoredResult, -kWin);
}

TEST(Evaluate, KnowsWhoHasWon) {
  KelvarionGame2 game = board("D0000 00000 00Q00 00000 0000R", God::Mortal, God::Chronus);
  EXPECT_EQ(winnerOf(game), -1) << "standing there isn't enough, one has to climb";
  game.SteppedUpOneLevel = {0, 0};
  EXPECT_EQ(evaluate(game, 0), kWin);
  game.thinker = 1;
  EXPECT_EQ(evaluate(game, 1), -kWin);
  // The flags grade a lost position: AmIDoming makes it one point better than a plain loss, and
  // AmILevelBuilding3 besides makes it one point worse.
  EXPECT_EQ(evaluate(game, 1, {.AmIDoming = true}), -kWin + 1);
  EXPECT_EQ(evaluate(game, 1, {.AmIDoming = true, .AmILevelBuilding3 = true}), -kWin - 1);
  // The first player's climb still stands here, so the five domes count before it.
  game.GodChronusNumberofDomes = 5;
  EXPECT_EQ(evaluate(game, 1), kWin) << "five towers";

  KelvarionGame2 fate = board("D0000 00000 00Q00 00000 0000R", God::Mortal, God::Moerae);
  fate.SteppedUpOneLevel = {0, 0};
  // This is the very square the first player has climbed to, so his win becomes a loss.
  fate.GodMoeraeWin2 = {-2, 2};
  EXPECT_EQ(evaluate(fate, 0), -kWin);

  EXPECT_EQ(evaluate(board("00000 0RR00 00000 00A00 00A00", God::Mortal, God::Eros), 0), -kWin) << "they have met";
}

TEST(Ground, MovesWorkers) {
  // Gives the whole way from the start, not the square reached: from (-2, 0) to the far edge is
  // (4, 0). The first step is taken as given, even up to level 2 in the second case.
  const auto slides = [](const char* rows, God god = God::Mortal) {
    return HarpiesPushMe(board(rows, god, God::Harpies), 0, {-2, 0}, {1, 0});
  };
  EXPECT_EQ(slides("00000 00000 A0000 00000 0000Q"), (Square{4, 0})) << "to the edge";
  EXPECT_EQ(slides("00000 00000 A2100 00000 0000Q"), (Square{4, 0})) << "downwards too";
  EXPECT_EQ(slides("00000 00000 A0100 00000 0000Q"), (Square{1, 0})) << "not upwards";
  EXPECT_EQ(slides("00000 00000 A00Q0 00000 00000"), (Square{2, 0})) << "until somebody stands there";
  EXPECT_EQ(slides("00000 00000 A0000 00000 0000Q", God::Harpies), (Square{1, 0}));

  KelvarionGame2 game = board("00000 00000 B1003 00000 0000Q", God::Mortal, God::Charybdis);
  // The step ends on the whirlpool at (-1, 0), which carries the worker to the other one at (2,
  // 0), on a tower of three.
  game.WhirpoolTokenPosition[1] = {{-1, 0}, {2, 0}};
  Move east;
  east.step = {1, 0};
  ExecuteMove(game, 0, east);
  EXPECT_EQ(game.worker({0, 0}).at, (Square{2, 0}));
  EXPECT_EQ(game.SteppedUpOneLevel, (PawnName{0, 0})) << "carried to the third level";

  // Unlike the push above, this gives a square: (-2, 2) + (-1, 1) is (-3, 3), which comes round to
  // (2, -2).
  EXPECT_EQ(TransformUraniaCoordinates(God::Urania, {-2, 2}, {-1, 1}), (Square{2, -2}));
}

TEST(Paths, LeadUp) {
  // The way leads along the ones to (2, 0), then over the 2 at (2, 1) to the 3 in the corner.
  // Without that 2 there is no way, and against Hera a tower on the edge is no use.
  const KelvarionGame2 stair = board("00003 00002 A1001 01111 0000Q");
  const auto path = CanIClimbToLevel3(stair, {0, 0});
  ASSERT_TRUE(path);
  KelvarionGame2 game = stair;
  // The path holds steps, not squares, so each is checked from where the worker stands at that
  // moment, and then walked.
  for (const Square step : *path) {
    EXPECT_LE((game.m_Board[game.worker({0, 0}).at + step]), game.worker({0, 0}).level + 1);
    walk(game, {0, 0}, step);
  }
  EXPECT_EQ(game.worker({0, 0}).level, 3);

  EXPECT_FALSE(CanIClimbToLevel3(board("00003 00000 A1001 01111 0000Q"), {0, 0})) << "a step is missing";
  EXPECT_FALSE(CanIClimbToLevel3(board("00003 00002 A1001 01111 0000Q", God::Mortal, God::Hera), {0, 0}));
  EXPECT_TRUE(CanIClimbToLevel2Or3inPerimeter(board("00002 00001 A0000 00000 0000Q"), {0, 0}));
  EXPECT_FALSE(CanIClimbToLevel2Or3inPerimeter(board("00300 00001 A0000 00000 0000Q"), {0, 0})) << "a middle line";

  // Staying put counts as a way: among higher squares it is the only one, and a corridor of five
  // squares has ways of 0 to 4 steps.
  EXPECT_EQ(CalculateAllPossiblePathAtSameLevel(board("11111 11111 A1111 11111 1111Q"), {0, 0}).size(), 1u);
  EXPECT_EQ(CalculateAllPossiblePathAtSameLevel(board("B1111 44444 00000 00000 0000Q"), {0, 0}).size(), 5u);
}

TEST(Choosers, AimWell) {
  const Chance first = [](int) { return 0; };
  EXPECT_EQ(AISelectPawn(board("A4000 44000 00000 000A0 0000Q"), 0, first), 1) << "the other one can't move";
  // An opponent is about to climb to (0, 1).
  const KelvarionGame2 threat = board("00000 0S300 0000A 0A000 00000");
  EXPECT_EQ(AISelectPawn(threat, 0, first), 1);
  EXPECT_EQ(AIBestPlaceToBuild(board("00000 0S3A0 00000 00000 00000"), {0, 0}, {-1, 0}), 400);

  const KelvarionGame2 medusa = board("00000 00000 00B00 0Q000 00000", God::Medusa);
  EXPECT_EQ(AISelect(Aim::Eliminate, medusa, {0, 0}, first), (Square{-1, -1}));
  EXPECT_EQ(AISelect(Aim::Eliminate, threat, {0, 0}, first), kNoSquare);

  KelvarionGame2 empty = board("00000 00000 00000 00000 00000", God::Eros);
  EXPECT_TRUE(AIPlacePawn(empty, 0, first).onEdge());
  EXPECT_TRUE(AIPlacePawn(empty, 1, first).touches({0, 0}));
  for (int draw = 0; draw < 3; ++draw) {
    const KelvarionGame2 one = board("00000 00000 000A0 00000 00000");
    const Square second = AIPlacePawn(one, 0, [&](int choices) { return draw % choices; });
    EXPECT_TRUE(second.touches({0, 0}) && one.isFree(second));
    EXPECT_TRUE(one.isFree(AIPlacePawn(one, 1, [&](int choices) { return draw % choices; })));
  }

  // Against Circe the second one stays with the first, straight beside it.
  const KelvarionGame2 circe = board("00000 00000 000A0 00000 00000", God::Mortal, God::Circe);
  int squares = 0;
  // The draw is used to look in: it notes how many squares are on offer, then takes the first.
  AIPlacePawn(circe, 0, [&](int choices) { return squares = choices, 0; });
  EXPECT_EQ(squares, 2);
  for (const int draw : {0, 1}) EXPECT_TRUE(AIPlacePawn(circe, 0, [=](int) { return draw; }).touches({1, 0}));
}

}  // namespace
