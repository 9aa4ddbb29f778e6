// Moves that some gods have beside the ordinary step, as searches: each calls `found` for every such move, until it
// returns true. So one rule both lists the moves and answers whether one of them leads up.
#pragma once

#include "engine/rules/steps.h"

namespace kelvarion {

// Iris jumps over a neighbour: found(man, target).
template <class Found>
bool anyJump(const Steps& steps, Found found) {
  const Position& g = steps.position();
  for (int man : g.pieces[steps.player()]) {
    if (man < 0) continue;
    for (int over : steps.moveTopology(man)) {
      if (g.ownerAt(over) == 0 || g.protectedCell(steps.player(), over)) continue;
      const int target = GEO.nextCell[man][over];
      if (steps.stepDest(man, target, {.anyHeight = true, .beHeroic = false}) >= 0 && found(man, target)) return true;
    }
  }
  return false;
}

// A worker enters the square of another player's worker, if its own step could lead there: found(man, target).
template <class Found>
bool anyAttack(const Steps& steps, Found found) {
  const Position& g = steps.position();
  for (int man : g.pieces[steps.player()]) {
    if (man < 0) continue;
    for (int target : steps.moveTopology(man)) {
      const int owner = g.ownerAt(target);
      if (owner == 0 || owner == steps.player() || !steps.canStep(man, target, false)) continue;
      if (found(man, target)) return true;
    }
  }
  return false;
}

// The Minotaur attacks where the other worker can be pushed back: found(man, target, pushedTo).
template <class Found>
bool anyPush(const Steps& steps, Found found) {
  return anyAttack(steps, [&](int man, int target) {
    const int behind = GEO.nextCell[man][target];
    return behind >= 0 && !steps.position().obstructedCell(steps.player(), behind) && found(man, target, behind);
  });
}

// Charon carries a neighbour to his other side: found(man, passenger, landing).
template <class Found>
bool anyFerry(const Steps& steps, Found found) {
  const Position& g = steps.position();
  const int player = steps.player();
  for (int man : g.pieces[player]) {
    if (man < 0) continue;
    for (int passenger : onboardNeighbours[man]) {
      const int owner = g.ownerAt(passenger);
      if (owner == 0 || owner == player || g.protectedCell(player, passenger, false, false)) continue;
      const int landing = GEO.nextCell[passenger][man];
      if (landing < 0 || (g.board[landing] & M_DOMED_OR_OCCUPIED)) continue;
      if (!g.protectedCell(player, landing, false, false) && found(man, passenger, landing)) return true;
    }
  }
  return false;
}

// The workers of another player whom Eris may use: not the one moved last. Squares, -1 for none.
inline std::array<int8_t, MAX_WORKERS> playerPieces(const Position& g, int eris, int otherPlayer) {
  std::array<int8_t, MAX_WORKERS> workers = g.pieces[otherPlayer];
  const int lastMoved = g.extendedPlayerState[eris][otherPlayer - 1];
  if (lastMoved >= 0) workers[lastMoved] = -1;
  return workers;
}

}  // namespace kelvarion
