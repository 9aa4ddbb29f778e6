// BuildFlow: what a finished build means for the turn.
#pragma once

#include "match/room.h"

class BuildFlow : public Room {
 public:
  using Room::Room;

  // `delta` is the offset of the built square; (0, 0): nothing was built, the step was passed. `firstpart` is false
  // when the turn goes on after a Gaea worker came between.
  void FinishBuild(int playerid, int pawnid, int startx, int startz, int deltax, int deltaz, bool firstpart);
  void FinishDestroy(int playerid, int pawnid);  // Ares
};
