// Does the instruction line name only what the marked squares take?
#pragma once

#include <string>
#include <vector>

#include "match/game_manager.h"

// Empty when it is true, whenever a person is asked for something.
std::string untrueWords(const GameManager&, const std::vector<Square>& marked);
