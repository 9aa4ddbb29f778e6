// What developers try on the engine alone, outside any match: recorded games, balanced pairs, whole games played out.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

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

void testBalancedPowerCombo(const Say&);
void TestDesktopPlayout(const Say&);  // the engine against itself, with the time that it took
void TestRandomPlayout(const Say&, const Chance&);

}  // namespace trials
