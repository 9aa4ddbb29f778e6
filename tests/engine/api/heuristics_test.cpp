// What the searches know about the game: the score of a position, and the order of its actions.
#include "engine/api/heuristics.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <numeric>

#include "engine/api/java_api_impl.h"
#include "engine/rules/steps.h"
#include "engine/rules/walk.h"

namespace kelvarion {
namespace {

using api::JavaApiImpl;
using api::SearchType;
using Moves = std::vector<std::string>;

JavaApiImpl newGame(std::string_view power1, std::string_view power2, const Moves& moves = {}) {
  JavaApiImpl api;
  api.init(SearchType::MOBILE, nullptr, -1, -1, power1, power2);
  api.applyHistory(moves);
  return api;
}

// Calls `look` at every position of a random game of each power against another one.
template <class Look>
void playAllPowers(Look look) {
  orvu::Random random(11);
  for (size_t i = 0; i < POWER_TABLE.size(); ++i) {
    const KelvarionPowers& own = POWER_TABLE[i];
    const KelvarionPowers& other = POWER_TABLE[(7 * i + 3) % POWER_TABLE.size()];
    KelvarionGame game = *newGame(own.name, other.name).currentState;
    while (!game.isTerminal()) {
      look(game);
      game.applyNthAction(random.next(game.numActions()));
    }
  }
}

TEST(Heuristics, StepsOfManySquaresAreThoseOfEachSquare) {
  KelvarionGame::SetLog(false);
  playAllPowers([](KelvarionGame& game) {
    for (int player = 1; player <= 2; ++player) {
      const Steps steps(game, player);
      for (int man : game.pieces[player]) {
        if (man < 0) continue;
        for (bool heroic : {false, true}) {
          uint32_t all = 0, single = 0;
          for (int to : steps.moveTopology(man)) {
            all |= 1u << to;
            if (steps.stepDest(man, to, {.beHeroic = heroic}) >= 0) single |= 1u << to;
          }
          ASSERT_EQ(steps.stepSquares(man, all, heroic), single)
              << game.getInitialStateDescription() << " " << game.stateDescription() << " " << cellName(man);
        }
      }
    }
  });
}

TEST(Heuristics, WalksTakenAtOnceEndWhereWalksStepByStepEnd) {
  KelvarionGame::SetLog(false);
  orvu::Random random(12);
  for (const char* walker : {"ARTEMIS", "HERMES", "TRITON", "ATALANTA", "ANTAEUS"}) {
    for (const KelvarionPowers& other : POWER_TABLE) {
      KelvarionGame game = *newGame(walker, other.name).currentState;
      while (!game.isTerminal()) {
        const Steps steps(game, 1);
        for (int man : game.pieces[1]) {
          if (man < 0) continue;
          ASSERT_EQ(Walk(steps, man).finalSquares(), Walk(steps, man).finalSquaresOneByOne())
              << game.getInitialStateDescription() << " " << game.stateDescription() << " " << cellName(man);
        }
        game.applyNthAction(random.next(game.numActions()));
      }
    }
  }
}

// By hand, from the weights: squares and ways in reach, heights, workers, squares that only the other one reaches, and
// the climb that nobody can disturb.
TEST(Heuristics, ScoresAPosition) {
  const JavaApiImpl corners = newGame("", "", {"a1", "e1", "a5", "e5"});  // 3 squares each worker, 3 + 1 ways
  EXPECT_EQ(corners.currentState->calcHeuristics(),
            (Scores{0, 6 * 27 + 2 * 93 + 8 * 30 + 6 * 14 + 230, 6 * 27 + 2 * 93 + 8 * 30 + 6 * 14 + 230, 0}));

  const JavaApiImpl built = newGame("", "", {"a1", "e1", "a5", "e5", "a1->b1", "Tile-a1"});
  const Scores scores = built.currentState->calcHeuristics();
  // b1 reaches 5 squares, one of them on level 1; e1 reaches 3. Next to both nobody comes: a climb from 0 to 1 is best.
  EXPECT_EQ(scores[1], 8 * 27 + 209 + 2 * 93 + 10 * 30 + 6 * 14 + 2 * 230);
  EXPECT_EQ(scores[2], 6 * 27 + 2 * 93 + 8 * 30 + 8 * 14 + 230);
}

TEST(Heuristics, BonusForAnUnusedHeroicPower) {
  const JavaApiImpl plain = newGame("", "");
  const KelvarionHeuristics heuristics(*plain.currentState, orvu::map());
  std::map<std::string_view, int> found;
  for (const KelvarionPowers& row : POWER_TABLE) {
    if (const int weight = heuristics.heroicWt[static_cast<int>(row.enumValue)]) found[row.name] = weight;
  }
  const std::map<std::string_view, int> expected = {
      {"BELLEROPHON", 2192}, {"EPIMETHEUS", 2192}, {"MANIAE", 2192}, {"POLYPHEMUS", 2192}, {"HERACLES", 2192},
      {"MEDEA", 2192},       {"MEDUSA", 2192},     {"SIREN", 2192},  {"ACHILLES", 2192},   {"TRITON", 2192},
      {"ATALANTA", 2192},    {"THESEUS", 400},     {"JASON", 160}};
  EXPECT_EQ(found, expected);
}

TEST(Heuristics, ReadsItsWeightsFromTheSettings) {
  const JavaApiImpl api = newGame("", "", {"a1", "e1", "a5", "e5"});
  auto scores = [&](const orvu::Map& config) {
    return KelvarionHeuristics(*api.currentState, config).calcHeuristics(*api.currentState);
  };
  const int usual = scores(orvu::map())[1];
  EXPECT_EQ(scores(orvu::map({{"coverageWt", 28}}))[1], usual + 6);
  EXPECT_EQ(scores(orvu::map({{"hw", orvu::list({1, 1, 4, 9})}}))[1], usual + 6 * 209);
  EXPECT_ANY_THROW(scores(orvu::map({{"hw", orvu::list({1, 1, "4", 9})}})));
  // Each worker: 3 free neighbours of the same height, as near to the others as 16 / 4.
  EXPECT_EQ(scores(orvu::map({{"enableQuorrinHeuristic", true}}))[1], 2 * 3 * 4 * 11);
}

TEST(MoveOrder, HoldsEveryActionOnceUnlessOneIsForced) {
  KelvarionGame::SetLog(false);
  orvu::Random random(5);
  const JavaApiImpl plain = newGame("", "");
  const KelvarionHeuristics sorting(*plain.currentState, orvu::map({{"enableMoveOrdering", true}}));
  playAllPowers([&](KelvarionGame& game) {
    for (const MoveOrder& order : {game.recommendedMoveOrder(random), sorting.recommendedMoveOrder(game, random)}) {
      if (order.size() == 1) {
        ASSERT_LT(order[0], game.numActions());
        continue;
      }
      std::vector<int> sorted(order.begin(), order.end()), all(game.numActions());
      std::ranges::sort(sorted);
      std::iota(all.begin(), all.end(), 0);
      ASSERT_EQ(sorted, all);
    }
  });
}

}  // namespace
}  // namespace kelvarion
