// MatchEnd: resignations, eliminations, victories, draws.
#pragma once

#include <string>

#include "match/model/state.h"
#include "match/room.h"

class PawnManager;

class MatchEnd : public Room {
 public:
  using Room::Room;

  void Resign();                         // whoever decides now gives up
  void RemovePawnAllPawn(int playerid);  // all his workers go; he is out
  bool CheckIfOnlyPlayerAlive(int playerid) const;

  // The words that every end shares. All of his workers celebrate, or only the hero.
  void declareWinner(int playerid, Ending why, bool waitforMaenads = false, const PawnManager* hero = nullptr);
  void declareDraw();
  // Tells the engine and the players, takes his workers off, and the other one wins.
  void resignActivePlayer(Ending why = Ending::NoMove);

  // No action is left in mid-turn. Where the turn was lost from its start, or a Gaea worker that came in took the last
  // one, he resigns; else he is offered to take the turn back.
  void deadEnd(const std::string& message, const char* resetLine);

  // A step of the turn change: who can only resign does so, who can only pass passes, and who must lose is told. After
  // it somebody can play, or the match is over. True: he has passed his move and builds now.
  bool letGoWhoCannotPlay();

 private:
  void tellResignation();
  void popupCannotComplete(int playerid);
  void resignAtTurnStart();
  void takenByMaenads(int loser);
  void checkMustLose();
  bool forcedPass();
};
