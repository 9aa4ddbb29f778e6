// MoveFlow: what a finished step means for the turn, and the powers that move more than once.
#pragma once

#include "match/room.h"
#include "runtime/sequence.h"

class MoveFlow : public Room {
 public:
  using Room::Room;

  // A worker has made a step. The floors are building codes: of the square it left, of the one where it stands, of the
  // one it stepped onto (-1 off the board), and the same before the step.
  void FinishMove(int playerid, int pawnid, int initialfloor, int finalfloor, int finalfloorPan,
                  int finalfloorBellerophon, int startx, int startz);

  void SkipMove(bool doit);  // no more steps: the path so far goes to the engine, the build begins
  void GodHermesUsePower(bool doit);
  void AtalantaMoveFast(bool doit);
  void CastorPolluxBothMove(bool doit);
  runtime::Sequence ClearPawnMovementandReplay(int playerid, int pawnid);
};
