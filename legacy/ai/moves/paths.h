// Ways of several steps on the earlier computer player's board.
//
// A path names each step as it was entered. The Harpies and whirlpools may carry the worker farther; whoever walks the
// path meets them again.
#pragma once

#include <optional>
#include <vector>

#include "legacy/ai/board/game.h"

namespace legacy {

using Path = std::vector<Square>;

// To a level-3 square where it may win; the first one that a search finds, not the shortest.
std::optional<Path> CanIClimbToLevel3(const KelvarionGame2&, PawnName);
// Along the edge of the board, to the highest square off its middle lines, if that is level 2 or 3.
std::optional<Path> CanIClimbToLevel2Or3inPerimeter(const KelvarionGame2&, PawnName);

// All ways on its own level, beginning with none at all. From the ground only single steps, as there are too many
// others, unless the other worker stands higher.
std::vector<Path> CalculateAllPossiblePathAtSameLevel(const KelvarionGame2&, PawnName);

}  // namespace legacy
