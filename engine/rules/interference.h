// Gods that meddle with other players' workers, or with blocks under them: whether they could do so now. A power's
// phase is entered only then.
#pragma once

#include "engine/rules/position.h"

namespace kelvarion {

bool canNemesisSwap(const Position& position, int player);
bool canSisyphusPull(const Position& position, int dest);  // a dome onto this square
bool canOdysseusBanish(const Position& position, int player);
bool canTheseusRemove(const Position& position, int player);
bool canMedeaRemove(const Position& position, int player);

}  // namespace kelvarion
