// StuckWorkers: a step for which nothing is left to do is passed, and who can't go on is told so.
#pragma once

#include "match/room.h"

class StuckWorkers : public Room {
 public:
  using Room::Room;

  bool step();  // false: the frame ends here
};
