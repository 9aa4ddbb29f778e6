// Random matches: whatever the engine allows can be played by taps and buttons, and then the board is the engine's.
#include <gtest/gtest.h>

#include <random>

#include "engine/api/java_api_impl.h"
#include "tap_player.h"

namespace {

// Plays one match to its end. Empty when all went well.
std::string playRandomly(Chair first, Chair second, unsigned seed) {
  MatchTable match(first, second, int(seed));
  GameManager& gm = *match.gm;
  TapPlayer player(match);
  std::mt19937 chance(seed);
  std::string played;
  for (int actions = 0; actions < 400; ++actions) {
    if (!match.rest()) return played + "never comes to rest";
    if (gm.GameEnd) return "";
    if (const std::string difference = gm.differenceFromEngine(); !difference.empty()) return played + difference;
    const LegalActions& legal = gm.legal();
    const Action a = *(legal.begin() + chance() % legal.size());
    if (a.is(ActionKind::Resign) && legal.size() > 1) continue;
    played += a.text + " ";
    const auto before = std::size_t(legal.histCount);
    try {
      player.play(a);
    } catch (const std::exception& e) {
      return played + ": " + e.what();
    }
    const std::vector<std::string>& history = gm.api().getHistory();
    if (history.size() <= before || history[before] != a.text)
      return played + "wasn't played: " + gm.legal().description;
  }
  return "";
}

TEST(RandomMatch, WithoutPowers) {
  for (unsigned seed = 1; seed <= 20; ++seed) EXPECT_EQ(playRandomly({}, {}, seed), "") << seed;
}

}  // namespace
