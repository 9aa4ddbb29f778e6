// Undo: takes the turn back, in the engine and on the board, and begins it again.
#pragma once

#include <cstddef>
#include <optional>

#include "match/model/match.h"
#include "match/model/square.h"
#include "match/room.h"

class Undo : public Room {
 public:
  using Room::Room;

  // Dionysus takes control after a build. Before anybody has moved he may still think again, as Eris can.
  void turnEnds(bool dionysusControls);
  bool leadsOutOfControl() const { return ownTurn_.has_value(); }

  // Somebody has begun something, and thinks better of it: the engine forgets its last action.
  void takeBackStep();
  void ResetGame();                                         // during placement: takes the player's own workers back
  std::size_t actionsLeft() const { return actionsLeft_; }  // by the last one, before the match passed by itself
  std::size_t turnBegan() const { return turnBegan_; }      // after so many actions

 private:
  void undoPlacement();

  void undoTurn();
  void undoEngine();
  void leaveControl();
  void restorePieces(Square);
  void restoreWorkers(int playerid);
  void placeWorkers(int playerid);
  void restoreTokens();
  std::size_t actionsLeft_ = 0;
  std::size_t turnBegan_ = 0;
  struct OwnTurn {
    TurnState start;
    TurnStart board;
  };
  std::optional<OwnTurn> ownTurn_;  // of Dionysus, while he plays the opponent's
};
