// ComputerTurn: chooses the computer's worker and turns what it thought of into actions on the board.
//
// The answer waits in `gm.m_ORVU`. An action of several steps is played one square at a time; the chosen square is
// written where a tap would have put it, and ActionDispatch plays it in the same frame.
#pragma once

#include "match/room.h"
#include "runtime/sequence.h"

class ComputerTurn : public Room {
 public:
  using Room::Room;

  void selectWorker();
  void applyResult();

  runtime::Sequence AIImpersonate();  // will Dionysus or Eris take control?
};
