// Placing: workers come onto the board before the first turn, by taps or by the computer's choice.
#pragma once

#include "match/room.h"

class Placing : public Room {
 public:
  using Room::Room;

  void step();  // the frame's sections about placement, the start of play included
};
