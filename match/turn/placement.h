// Placement: who places which worker, at the start and when a power gives one more.
#pragma once

#include "match/room.h"
#include "runtime/sequence.h"

class Placement : public Room {
 public:
  using Room::Room;

  int CalculatePlayerToPlacePawn();  // -1: nobody. Notes who begins the match, too
  int CalculatePawnIdToPlace();
  void PlacePawnDone();  // the next player's turn to place
  runtime::Sequence PlacePawnDoneCoroutine();
  void showPlaces();                  // marks where a human mover may place a worker
  void ChangePlayerandDestroyGrid();  // all stand: the first turn

  // More workers than two. Online, only with `doit`, which comes from the relayed call.
  void IncreasePawnforGraeae(int playerid, bool doit) { giveThreeWorkers(playerid, doit); }
  void IncreasePawnforProteus(int playerid, bool doit) { giveThreeWorkers(playerid, doit); }
  void IncreasePawnforMoerae(int playerid, bool doit) { giveThreeWorkers(playerid, doit); }
  void IncreasePawnforGaea(int playerid, bool doit) { giveOneMoreWorker(playerid, doit); }
  void IncreasePawnforJason(int playerid, bool doit) { giveOneMoreWorker(playerid, doit); }

  // Gaea's players who may place one after a dome.
  void FillGaeaPlayerToPlacePawn();
  bool AnyGaeaCanPlacePawn() const;

 private:
  void giveThreeWorkers(int playerid, bool doit);
  void giveOneMoreWorker(int playerid, bool doit);
};
