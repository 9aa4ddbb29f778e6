// WorkerStep: one step of one worker, and everybody whom it moves or kills.
//
// The rules have been applied already, by the engine. Here its action is read: whirlpools and the Harpies carry a
// worker on, some gods move a second worker, and Bia kills one. A step of a god who enters a path is known to the
// engine only at the path's end; until then it says how the path would go on.
#pragma once

#include <vector>

#include "match/sequences/stage.h"

struct WorkerStep {
  WorkerStep(GameManager&, int playerid, int pawnid, Square offset);

  GameManager& gm;
  const int playerid, pawnid;
  const Worker worker;
  const God god;               // the mover's
  const Square start, offset;  // Urania's offset may lead off the board,
  const Square target;         // and in again on the other side
  std::vector<Hop> hops;       // to the target, and where it is carried on to

  Worker second;  // is moved too
  Square secondFrom, secondTo;
  Worker victim;

  // Building codes before anybody has moved.
  int initialfloor = 0, targetfloor = 0, finalfloor = 0;
  runtime::Vec3 startPoint, targetPoint;

  Square end() const { return hops.back().to; }
  int climb() const { return targetfloor - initialfloor; }
  bool crossesEdge() const { return target != start + offset; }
  bool hasTwoWorkers() const { return gm.m_Players[std::size_t(playerid)].m_Pawns.size() == 2; }

  void take();  // everybody stands on his new square, for whoever asks; the objects follow

 private:
  std::vector<Hop> readHops() const;
  void readOthers();
};
