// Which power keeps the mover from something, in a few words: "Persephone: a worker must move up". Almost always it is
// the opponent's.
#pragma once

#include <string>

#include "match/model/square.h"
#include "runtime/words.h"

class GameManager;
class PawnManager;

// All are empty when it isn't that power.
std::string PowerBehindTurn(const GameManager&);                         // that can't be completed
std::string PowerBehindWorker(const GameManager&, const PawnManager&);   // who has nothing to do
std::string PowerBehindControl(const GameManager&, const PawnManager&);  // whom Eris may not have now
std::string PowerBehindPass(const GameManager&);  // with which a step ends where nothing else is left
std::string PowerBehindSquare(const GameManager&, const PawnManager&, Square);  // where he can't go or build now
std::string PowerBehindVictory(const GameManager&);                             // that a step has missed
runtime::Words PowerBehindStep(const GameManager&, const PawnManager&);  // who can't go everywhere, or not stop here

// The turn can be completed, but each way of it builds the fifth complete tower, with which Chronus wins.
bool FifthTowerLoses(const GameManager&);
