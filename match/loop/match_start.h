// MatchStart: from the opened scene to a board on which workers can be placed.
#pragma once

#include "match/room.h"
#include "runtime/sequence.h"

class MatchStart : public Room {
 public:
  using Room::Room;

  void begin();                        // also of a rematch
  runtime::Sequence StartProcedure();  // reads what the menus handed over, measures the board, opens the log

  // Sections of the frame. False: the frame ends here, players are still missing.
  bool assignGodsAndCreateGrid();
  void setUpSiren();
  void setUpMoerae();
  void setUpHades();
  void setUpTartarus();
};
