// What today's computer player does on the test board, in the engine's words: "d2->c3->c4", "Tile-c5".
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "legacy/ai/board/game.h"

namespace panel {

struct EngineTurn {
  struct Step {
    std::string action, then;  // and how the engine describes the position after it
  };
  std::vector<Step> steps;
  int winner = -1;
};

// A whole turn of the active player's, played on the board, too. Tokens lie and powers stand as at a match's start.
// Fails, with words for the window, when a god can't have as many workers as have been typed.
EngineTurn playEngineTurn(legacy::KelvarionGame2&, std::string_view level);

}  // namespace panel
