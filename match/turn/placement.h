// Placement: who places which worker, at the start and when a power gives one more.
#pragma once

#include "match/room.h"

class Placement : public Room {
 public:
  using Room::Room;

  int CalculatePlayerToPlacePawn();  // -1: nobody. Notes who begins the match, too
  int CalculatePawnIdToPlace();
  void PlacePawnDone();               // the next player's turn to place
  void showPlaces();                  // marks where a human mover may place a worker
  void ChangePlayerandDestroyGrid();  // all stand: the first turn

  // More workers than two.
  void giveThreeWorkers(int playerid);   // from the start: Graeae, Proteus, the Moerae
  void giveOneMoreWorker(int playerid);  // in play: Gaea, Jason

  // Gaea's players who may place one after a dome.
  void FillGaeaPlayerToPlacePawn();
};
