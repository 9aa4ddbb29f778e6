// Rules of thumb for a computer player that doesn't look ahead: where to put a worker, which one to move, what to aim a
// power at.
//
// They answer with a square, kNoSquare when there is none. Where several are equally good, chance decides: it draws a
// number from 0 up to, but without, the given one.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "legacy/ai/board/game.h"

namespace legacy {

using Chance = std::function<int(int)>;

// --- Workers
// For the next worker of a player. Those that aren't placed yet stand on kNoSquare.
Square AIPlacePawn(const KelvarionGame2&, int playerid, const Chance&);
Square AIPlacePawnJason(const KelvarionGame2&, const Chance&);
Square AIBestPlacetoSpawnPawnGaea(const KelvarionGame2&, Square dome);
int AISelectPawn(const KelvarionGame2&, int playerid, const Chance&);  // who moves

// --- Builds
int AIBestPlaceToBuild(const KelvarionGame2&, PawnName, Square delta);  // a score
// Squares one above a level, next to a worker who stands on it and could climb them: one entry for each worker.
std::vector<Square> AIOpponentLevelKNearLevelK1(const KelvarionGame2&, int playerid, int level, bool myself);
std::vector<Square> AIOpponentLevelK(const KelvarionGame2&, int playerid, int level, bool myself);  // workers there

// --- What to aim a power at
enum class Aim { Wind, Eliminate, Destroy, Whirpool, Swap, TalusToken };
int AIBestPlaceTo(Aim, const KelvarionGame2&, Square target);  // a score
Square AISelect(Aim, const KelvarionGame2&, PawnName, const Chance&);
bool AIPolyphemusBuildorSkip(const Chance&);  // true: he builds

}  // namespace legacy
