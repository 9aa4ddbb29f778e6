// How good a position of the earlier computer player is, without looking ahead.
#pragma once

#include "legacy/ai/board/game.h"

namespace legacy {

inline constexpr int kWin = 1'000'000;

// What is known of the line of play that led to the position.
struct Line {
  bool BuiltOnInspiration = false;                    // on one of Clio's coins, at any time
  bool AmIDoming = false, AmILevelBuilding3 = false;  // the first action did; of two losses, this tells the better one
  int AmIEliminating = -1;                            // who takes a worker away from an opponent
  int EliminateLevel = -1;                            // and how early: steps that were left
  int MovedNotSafely = 0;                             // how often somebody stood where Tartarus's abyss may be
};

// Large values are good for the player. Wins and losses are those of the thinker.
int evaluate(const KelvarionGame2&, int playerid, const Line& = {});
int winnerOf(const KelvarionGame2&);  // by the last action; -1: the game goes on

// -1 on a square that the Moerae have chosen: who wins there has lost.
int MoeraeMultiplier(const KelvarionGame2&, PawnName);
// The squared distance from a worker to the nearest one of playerme, one of whom may be left out (-1: none). 10000 if
// there is nobody.
int MinSquareDistanceFromMe(const KelvarionGame2&, int playerme, PawnName, int excludepawnid);

}  // namespace legacy
