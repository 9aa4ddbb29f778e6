// The earlier computer player's turns, against the rules engine's.
#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "engine_position.h"
#include "legacy/ai/board/known_gods.h"
#include "legacy/ai/moves/action_list.h"
#include "legacy/ai/moves/generators.h"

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

// Blocks are taken away and tokens laid down where the engine offers it to the worker that has moved.
TEST(Builds, CarryWhatOnlyTheEngineKnows) {
  struct Case {
    God god;
    ActionKind kind;
    Square (*chosen)(const KelvarionGame2&, int pawnid, const Build&);
  };
  const Case cases[] = {
      {God::Ares, ActionKind::Remove, [](const KelvarionGame2&, int, const Build& b) { return b.GodAresDestroy; }},
      {God::EuropaTalus, ActionKind::Talus, [](const KelvarionGame2& game, int pawnid, const Build& b) {
         return b.TalusToken.set() ? game.worker({game.activeplayer, pawnid}).at + b.TalusToken : kNoSquare;
       }}};
  const auto less = [](Square a, Square b) { return std::pair(a.x, a.z) < std::pair(b.x, b.z); };
  using Squares = std::set<Square, decltype(less)>;
  std::mt19937 chance(5);
  for (const Case& c : cases)
    for (int i = 0; i < 10; ++i) {
      EnginePosition position(c.god, God::Mortal, 10, chance);
      position.playUntil(c.kind, chance);
      Squares offered(less);
      for (const Action& a : position.legal)
        if (a.is(c.kind)) offered.insert(a.to);
      int matching = 0;
      for (const int pawnid : {0, 1}) {
        Squares chosen(less);
        for (const Build& build : AllowedBuild(position.game, pawnid, true))
          if (const Square s = c.chosen(position.game, pawnid, build); s.set()) chosen.insert(s);
        matching += chosen == offered;
      }
      EXPECT_GE(matching, 1) << namesOf(c.god).card << " in " << written(position.game);
    }
}

}  // namespace
