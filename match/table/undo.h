// Undo: takes the turn back, in the engine and on the board, and begins it again.
#pragma once

#include "match/model/square.h"
#include "match/room.h"

class Undo : public Room {
 public:
  using Room::Room;

  void ResetGame();  // during placement: takes the player's own workers back

 private:
  void clearMarkers();
  void undoPlacement();

  void undoTurn();
  void undoEngine();
  void endImpersonation();
  void restorePieces(Square);
  void restoreWorkers(int playerid);
  void placeWorkers(int playerid);
  void restoreTokens();
};
