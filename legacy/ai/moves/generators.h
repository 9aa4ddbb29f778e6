// All that the active player can do with one worker: moves, and then builds, each with the choices of his god.
//
// thorough: the variants of some gods are so many that they are worth it only in the first two turns of a search.
#pragma once

#include <vector>

#include "legacy/ai/board/actions.h"

namespace legacy {

std::vector<Move> AllowedMove(const KelvarionGame2&, int pawnid, bool thorough);
std::vector<Build> AllowedBuild(const KelvarionGame2&, int pawnid, bool thorough);  // after its move

// Where an opponent on level 2 could win by his next step: what Heracles and Polyphemus cap. A square that two of them
// reach comes twice.
std::vector<Square> CheckifThereIsAnOpponentAtLevel2ThatCanWin(const KelvarionGame2&, int playerid);

}  // namespace legacy
