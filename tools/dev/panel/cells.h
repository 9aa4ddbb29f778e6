// The position as a developer types it: a text for each square, the far row first.
//
// Its height, or its worker: "A" to "D" for one of the first player on level 0 to 3, "Q" to "T" for the second.
// "4" is a full tower, "5", "6" and "7" are a dome on the ground, on one block, on two. And what lies there: "!" a
// whirlpool, "#" one of Clio's coins, "?" the abyss, "|" the far left square of the Moerae's four, "$" Talus.
#pragma once

#include <array>
#include <string>

#include "legacy/ai/board/game.h"

namespace panel {

using Cells = std::array<std::string, 25>;
inline constexpr std::size_t kMostWorkers = 4;  // of a player; of more, the last one counts as the fourth

constexpr Square squareOf(std::size_t cell) { return {int(cell % 5) - 2, 2 - int(cell / 5)}; }

void read(const Cells&, legacy::KelvarionGame2&);  // the gods must be there already: tokens are theirs
Cells write(const legacy::KelvarionGame2&);

}  // namespace panel
