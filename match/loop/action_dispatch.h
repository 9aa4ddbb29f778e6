// ActionDispatch: from a tapped square to an action.
//
// Is it in reach, does the engine allow it? Then it is told to the engine, logged, and its sequence is started, or sent
// to both devices. One table row an action.
#pragma once

#include "match/room.h"

class ActionDispatch : public Room {
 public:
  using Room::Room;

  void step();
};
