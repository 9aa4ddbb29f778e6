// Choosing: what a tap on a worker or a square does.
//
// A worker of one's own is selected; anything else is a target, which goes to the room that is due: set-up, placement,
// or the play of actions. Nothing is judged here but whether the tap counts at all.
#pragma once

#include <string>

#include "match/model/square.h"
#include "match/room.h"

class PawnManager;

class Choosing : public Room {
 public:
  using Room::Room;

  bool isWanted(Square) const;                   // it, or who stands there, may be tapped now
  bool canBeSelected(const PawnManager&) const;  // he waits for his player to choose him
  bool scriptAllows(Square, bool worker) const;  // the guided match lets one thing be touched at a time

  // A tap was meant for it. True: somebody is chosen by it, and nothing has moved.
  bool play(Square);
  bool play(PawnManager&);
  void refuse(Square);                                 // it leads nowhere: says why, if there is a reason
  void tellWhyNot(Square, const std::string& reason);  // a bubble over it

  // What a selection does, in steps that the other device repeats.
  void clearForSelection(bool HasNoMoves);
  void changeTerpsichorePawn(int pawnid);  // the other worker builds
  void select(int pawnid, const std::string& tag, Square);
  void chooseProteus(int playerid, int pawnid);
  void chooseScylla(int playerid, int pawnid);  // -1, -1: takes the choice back
  void chooseAnew();                            // nobody is selected any more, and each who may be is marked

 private:
  bool counts(const PawnManager&) const;
  bool changesPlan(const PawnManager&) const;
  void selectOwn(PawnManager&);
  void hazardSounds(PawnManager&);
  void select(PawnManager&);
  void showAthenaMarkers(const PawnManager&);
  bool isTarget(const PawnManager&) const;
  bool target(PawnManager&);

  bool squareCounts(int placer) const;
  bool placementRefused(int placer, Square);
  void playHazards(Square);
  void onSquare(Square);
  void hand(Square);  // to the room that is due
};
