// Taps: what a touch on a worker or a square means.
//
// A worker of one's own is selected; anything else is a target, written down as a tapped square (Gridx, Gridz). The
// frame loop turns it into an action in the same frame. Nothing is judged here but whether the tap counts at all.
#pragma once

#include <string>

#include "match/model/square.h"
#include "match/room.h"

class Grid;
class PawnManager;

class Taps : public Room {
 public:
  using Room::Room;

  void onWorker(PawnManager&);
  void onSquare(Grid&);

  // What a selection does, in steps that the other device repeats.
  void clearForSelection(bool HasNoMoves);
  void changeTerpsichorePawn(int pawnid);  // the other worker builds
  void select(PawnManager&);
  void select(int pawnid, const std::string& tag, Square);
  void chooseProteus(int playerid, int pawnid);
  void chooseScylla(int playerid, int pawnid);  // -1, -1: takes the choice back

 private:
  bool scriptAllows(Square, bool worker) const;
  bool devicesInStep() const;
  bool squareCounts(int placer) const;
  bool placementRefused(int placer, Square);
  void playHazards(Square);

  void selectOwn(PawnManager&);
  void target(PawnManager&);
  bool isTarget(const PawnManager&) const;
  void hazardSounds(PawnManager&);
  void showAthenaMarkers(const PawnManager&);
};
