// The earlier computer player's turns, against the rules engine's.
#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <set>

#include "engine_position.h"
#include "legacy/ai/board/known_gods.h"
#include "legacy/ai/moves/action_list.h"

using namespace legacy;

namespace {

// With them it knows fewer turns than there are. Costly variants are left out, and so are extra workers, removed blocks
// and whatever else the engine offers only in the middle of a turn.
constexpr God kKnowsFewer[] = {God::Achilles, God::Ares,       God::Atlas,      God::Bia,    God::Gaea,
                               God::Heracles, God::Hermes,     God::Jason,      God::Medea,  God::Morpheus,
                               God::Odysseus, God::Polyphemus, God::Prometheus, God::Triton, God::Atalanta};

// And here it takes turns for possible that aren't quite: Medusa turns all to stone whom she can, and one of them is
// foreseen; against Persephone one worker must climb for the other; nobody enters a square of Hecate's and stays there.
constexpr God kKnowsMore[] = {God::Medusa, God::Persephone, God::Hecate};

std::string firstOf(const std::set<std::string>& these, const std::set<std::string>& butNotThose) {
  const auto found = std::ranges::find_if(these, [&](const auto& board) { return !butNotThose.contains(board); });
  return found == these.end() ? "" : *found;
}

TEST(Turns, AreThoseOfTheRules) {
  constexpr int kPositions = 5;
  std::mt19937 chance(7);
  for (const God god : kKnownGods)
    for (int i = 0; i < kPositions; ++i) {
      const EnginePosition position(god, God::Mortal, 14, chance);
      const std::vector<ActionAi> turns = AllowedActionsSorted(position.game, true, true);
      EXPECT_TRUE(std::ranges::is_sorted(turns, std::greater(), &ActionAi::score));
      std::set<std::string> known;
      for (const ActionAi& turn : turns) {
        KelvarionGame2 played = position.game;
        ExecuteMove(played, turn.pawnid, turn.move, Purpose::kPlay);
        ExecuteBuild(played, turn.pawnid, turn.build, Purpose::kPlay);
        known.insert(written(played));
      }
      const std::set<std::string> possible = position.afterOneTurn();
      const std::string where = namesOf(god).card + ", from " + written(position.game);
      if (std::ranges::find(kKnowsMore, god) == std::end(kKnowsMore))
        EXPECT_EQ(firstOf(known, possible), "") << "not legal for " << where;
      if (std::ranges::find(kKnowsFewer, god) == std::end(kKnowsFewer))
        EXPECT_EQ(firstOf(possible, known), "") << "not found for " << where;
    }
}

}  // namespace
