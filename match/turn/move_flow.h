// MoveFlow: what a finished step means for the turn, and the powers that move more than once.
//
// The engine says what comes next: another step, the build, the next player. Only paths (Artemis, Triton, Atalanta,
// Hermes) are entered step by step, and it hears of them at their end.
#pragma once

#include <string>

#include "match/model/square.h"
#include "match/room.h"
#include "runtime/sequence.h"

class PawnManager;

class MoveFlow : public Room {
 public:
  using Room::Room;

  // A worker has made a step. The floors are building codes: of the square it left, of the one where it stands, of the
  // one it stepped onto (-1 off the board), and the same before the step.
  void FinishMove(int playerid, int pawnid, int initialfloor, int finalfloor, int finalfloorPan,
                  int finalfloorBellerophon, int startx, int startz);

  void SkipMove();  // no more steps: the path so far goes to the engine, the build begins
  void GodHermesUsePower();
  void AtalantaMoveFast();
  void CastorPolluxBothMove();
  void ClearPawnMovementandReplay(int playerid, int pawnid);

  // Opens the step that the engine asks for after a move, or ends the turn.
  void goOn(int pawnid);
  bool isOpenPath(const PawnManager&) const;  // it has made steps of which the engine hasn't heard
  bool otherFollows() const;                  // Hermes: when the selected one ends its move

 private:
  struct Stepped {
    int playerid, pawnid;
    int from, to, onto;  // building codes: left, standing on, stepped onto
    Square start;
  };
  void note(const Stepped&, int climbed);
  void athenaClimbs(const Stepped&);
  bool wouldWin(const Stepped&) const;
  void win(PawnManager&);

  // Paths (paths.cpp)
  std::string wayListed(const PawnManager&) const;
  void tellWinningPath(const PawnManager&);
  void goOnWithPath(PawnManager&);
  bool tellPath(const PawnManager*);
  void goOnAsHermes();
  void offerEndMove(bool);

  void openBuild(PawnManager& moved);
  void openMove(PawnManager& moved);
  void terpsichoreIsStuck();
};
