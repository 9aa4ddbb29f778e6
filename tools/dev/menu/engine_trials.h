// What developers try on the engine alone, outside any match: recorded games, balanced pairs, whole games played out.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/api/java_api_impl.h"

namespace trials {

using Say = std::function<void(std::string_view)>;
using Chance = std::function<int(int)>;  // a number below this one

// Long ones, with domes anywhere, two blocks at once, walks of both workers and passes; none is over at its end.
struct RecordedGame {
  std::string_view name, power1, power2;
  std::string_view actions;  // "e1, a5, …"
  std::string_view then;     // how the engine describes its end
};
std::span<const RecordedGame> recordedGames();

// Fails at the first action that the engine refuses, with its reason. Else: how many were played, and the description
// of the end.
struct Played {
  int actions;
  std::string description;
};
Played replay(const RecordedGame&);

// Positions in which a worker may take several steps, and how his path goes on there.
//
//   const auto engine = apiWithHistoryApplied("ARTEMIS", "MAN", movesArtemisGated);
//   verify(engine, "a1", "->b2", "->b2");
inline constexpr std::string_view movesArtemisGated = "a1, d4, b1, a2";
inline constexpr std::string_view movesPersephoneArtemis = "b1, d4, a1, a3, b1->c1, Tile-c2";
inline constexpr std::string_view movesTritonHarpies = "a2, a5, b1, b3";
api::JavaApiImpl apiWithHistoryApplied(std::string_view p1, std::string_view p2, std::string_view moves);

// Where the path may end, and from where it may go on, each as a list with ";". Empty when the engine says the same,
// else what it says.
std::string verify(const api::JavaApiImpl&, std::string_view movePrefix, std::string_view terminal,
                   std::string_view internalvar);
std::string checkList(std::string_view note, const std::vector<std::string>& toTest, std::string_view actual);

void testBalancedPowerCombo(const Say&);
void TestDesktopPlayout(const Say&);  // the engine against itself, with the time that it took
void TestRandomPlayout(const Say&, const Chance&);

}  // namespace trials
