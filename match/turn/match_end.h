// MatchEnd: resignations, eliminations, victories, draws.
#pragma once

#include <string>
#include <vector>

#include "match/model/state.h"
#include "match/room.h"

class PawnManager;

class MatchEnd : public Room {
 public:
  using Room::Room;

  void Resign();                         // of whoever decides now
  void RemovePawnAllPawn(int playerid);  // all his workers crumble; he is out
  void strikeOut(int playerid);          // the same, but they stay where they are, grey: one sees why he has lost
  bool CheckIfOnlyPlayerAlive(int playerid) const;

  // The words that every end shares. All of his workers celebrate, or only the hero.
  void declareWinner(int playerid, Ending why, const PawnManager* hero = nullptr);
  void declareDraw();
  // Tells the engine, and the other one wins.
  void resignActivePlayer(Ending why);

  // No action is left in mid-turn: the turn was lost from its start, or a Gaea worker that came in took the last one.
  bool isBeyondUndo() const;
  // The turn can't be finished: he resigns, or is offered to take it back.
  void deadEnd(const std::string& message, const char* resetLine);
  std::string cannotFinish() const;  // a message for it
  // The popup for it. The opponent's power behind it is named instead of the message.
  void offerUndo(const std::string& message, const char* resetLine);

  // A step of the turn change: who can only resign does so, who can only pass passes, and who must lose is told. After
  // it somebody can play, or the match is over. True: he has passed his move and builds now.
  bool letGoWhoCannotPlay();

 private:
  std::vector<PawnManager*> takenOff(int playerid);
  void tellResignation();
  void resignAtTurnStart();
  bool takenByMaenads(int loser);
  runtime::Sequence celebrate(runtime::Ref<runtime::Object> winner, bool hero);
  runtime::Sequence tear(runtime::Ref<runtime::Object> victim, runtime::Ref<runtime::Object> first,
                         runtime::Ref<runtime::Object> second);
  void checkMustLose();
  bool forcedPass();
};
