// Which power of the opponent keeps the mover from going on, in a few words: "Persephone: a worker must move up".
#pragma once

#include <string>

class GameManager;
class PawnManager;

// Both are empty when it isn't the opponent's power.
std::string PowerBehindTurn(const GameManager&);                        // that can't be completed
std::string PowerBehindWorker(const GameManager&, const PawnManager&);  // who has nothing to do
