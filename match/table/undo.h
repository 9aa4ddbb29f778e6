// Undo: takes the turn back, in the engine and on the board, and begins it again.
#pragma once

#include "match/room.h"

class Undo : public Room {
 public:
  using Room::Room;

  void ResetGame();  // during placement: takes the player's own workers back

 private:
  void clearEffects();
  void undoPlacement();
  void undoTurn();
};
