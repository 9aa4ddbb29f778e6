// BuildFlow: what a finished build means for the turn.
//
// The engine says what comes next. Each god's step after a build is a row of the table in follow_ups.cpp.
#pragma once

#include "match/model/square.h"
#include "match/room.h"

class PawnManager;

class BuildFlow : public Room {
 public:
  using Room::Room;

  void FinishBuild(int playerid, int pawnid, Square built);
  void FinishDestroy(int playerid, int pawnid);  // Ares

  // Opens the step that the engine asks for after this worker's, or ends the turn. For whoever has ended an optional
  // step.
  void goOn(int pawnid);
  void goOnAfterGaea(int pawnid);  // she has answered the dome

 private:
  void offerWorker();
  bool petrifies();
  bool offerControl(PawnManager* builder);
  bool newTycheDeck();
  void endTurn(PawnManager* builder);
};
