// Taps: what a touch on a worker or a square means.
//
// A worker of one's own is selected; anything else is a target, written down as a tapped square (Gridx, Gridz). The
// frame loop turns it into an action in the same frame. Nothing is judged here but whether the tap counts at all.
#pragma once

#include "match/model/square.h"
#include "match/room.h"

class Grid;
class PawnManager;

class Taps : public Room {
 public:
  using Room::Room;

  void onWorker(PawnManager&);
  void onSquare(Grid&);

  // Parts of a selection that a second device repeats.
  void clearForSelection(bool hasNoMoves);
  void select(int pawnid);
  void chooseProteus(int playerid, int pawnid);
  void chooseScylla(int playerid, int pawnid);  // -1, -1: takes the choice back
  void changeTerpsichorePawn(int pawnid);
  void showAthenaMarkers(PawnManager&);  // where he could step but for her
};
