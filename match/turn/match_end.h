// MatchEnd: resignations, eliminations, victories, draws.
#pragma once

#include "match/room.h"

class MatchEnd : public Room {
 public:
  using Room::Room;

  void Resign(bool doit);                // the player to move gives up
  void RemovePawnAllPawn(int playerid);  // all his workers go; he is out
  bool CheckIfOnlyPlayerAlive(int playerid) const;

  // The words that every end shares.
  void declareWinner(int playerid, bool waitforMaenads = false);
  void declareDraw();
  void resignActivePlayer();  // tells the engine and the players, removes his workers, and the other one wins

  // Steps of the turn change. Players who can only resign do so, one after the other; true when none is left.
  bool resignationSweep();
  void checkMustLose();
  void forcedPass();
};
