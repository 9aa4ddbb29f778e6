// What one sees on the board, compared with the engine: pieces, workers, tokens and the squares that take taps.
#pragma once

#include <string>

#include "match/game_manager.h"

std::string wrongOnBoard(const GameManager&);  // empty when all is well; ask in play, while nothing moves
