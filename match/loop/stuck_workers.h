// StuckWorkers: who has been chosen but can't go on is let go, and a step for which nothing is left to do is passed.
#pragma once

#include "match/room.h"

class PawnManager;

class StuckWorkers : public Room {
 public:
  using Room::Room;

  void step();

 private:
  void passOn();
  void letGo(PawnManager&);
};
