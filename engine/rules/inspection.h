// For developers and their tools: how two positions differ, and games played by lot.
#pragma once

#include <string>

#include "engine/rules/kelvarion_game.h"

namespace kelvarion {

// A line for each difference, none for the same position: whose turn it is, the legal actions, the board and all that
// the powers remember. The way that led there doesn't count.
std::string reportPositionDifferences(KelvarionGame& game, KelvarionGame& other);
bool isSamePosition(KelvarionGame& game, KelvarionGame& other);

// Plays legal actions by lot to the end: 1 if the player to move wins, -1 if another one does, 0 if nobody.
int randomPlayout(KelvarionGame& game);

bool canSwap(KelvarionGame& game);  // the players may change sides

// The legal action that a key stands for, or -1. In this game actions are chosen on the board, and none has a key.
constexpr int actionFromKeyCode(const KelvarionGame&, int /*keyCode*/) { return -1; }

}  // namespace kelvarion
