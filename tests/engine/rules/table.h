// A game to test the rules with: set up in a line, played by texts.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/rules/kelvarion_game.h"

namespace kelvarion {

using Texts = std::vector<std::string>;

inline const char* howToRenew() {
  return std::getenv("RENEW")
             ? "They are written anew now, and the next run compares with them."
             : "If a rule was changed on purpose, or a power is new, write games and numbers anew with\n"
               "  RENEW=1 build/release/tests/engine_tests --gtest_filter='*Recorded*'";
}

inline orvu::Map gods(const Texts& names) {
  return orvu::map(
      {{"gods", true}, {"namedGods", orvu::listOf(names)}, {"numPlayers", static_cast<int>(names.size())}});
}

// A game of these powers after these actions.
inline KelvarionGame newGame(const Texts& powers, const Texts& actions = {}) {
  KelvarionGame::SetLog(false);
  KelvarionGame game;
  game.init(gods(powers));
  for (const std::string& action : actions) game.applyAction(action);
  return game;
}

inline Texts legal(KelvarionGame& game) {
  Texts texts;
  for (int i = 0; i < game.numActions(); ++i) texts.push_back(game.actionDescription(i));
  return texts;
}

inline int cellOf(std::string_view name) { return name[0] - 'a' + 5 * (name[1] - '1'); }

// Changes the ground under whatever stands there: {{"c3", 2}, {"d4", 7}}.
inline void setHeights(KelvarionGame& game, std::initializer_list<std::pair<std::string_view, int>> heights) {
  for (const auto& [name, height] : heights) {
    const int cell = cellOf(name);
    game.setCell(cell, (game.board[cell] & ~M_HEIGHT) | static_cast<uint32_t>(height));
  }
  game.completeTowerCount = static_cast<int8_t>(
      std::count_if(game.board.begin(), game.board.end(), [](uint32_t word) { return Height(word) == 7; }));
  game.invalidateActions();
}

}  // namespace kelvarion
