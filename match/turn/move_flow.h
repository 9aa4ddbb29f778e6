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

  // What a worker has done, in building codes: of the square that it left, of the one it stepped onto, and of the one
  // where it stands, as a whirlpool may have carried it on.
  struct Stepped {
    int playerid, pawnid;
    Square start;
    int from, onto, to;
  };
  void FinishMove(const Stepped&);

  void endMove();   // what the button says
  void SkipMove();  // no more steps: the path so far goes to the engine, the build begins
  void GodHermesUsePower();
  void AtalantaMoveFast();
  void CastorPolluxBothMove();
  void CastorPolluxBuildAfterAll();
  bool mayBuildAfterAll() const;  // one twin has moved, and the other one has only been chosen
  void ClearPawnMovementandReplay(int playerid, int pawnid);

  // Opens the step that the engine asks for after a move, or ends the turn.
  void goOn(int pawnid);
  bool isOpenPath(const PawnManager&) const;  // it has made steps of which the engine hasn't heard
  // Hermes: when the selected one ends its move, as the button offers.
  bool handsOn() const { return walkEnd_ == WalkEnd::HandsOn; }  // the other one has to go on
  bool handsOnTo(const PawnManager&) const;                      // a tap on the other one says so, too
  bool handsBackTo(const PawnManager&) const;                    // the other one hasn't stepped: he may still walk on
  void walkOn();

  std::string whyNotThere(Square) const;  // a rule of the player's own god: on a path one doesn't go back

 private:
  enum class WalkEnd { None, HandsOn, Builds, OtherMayStay };  // the last: he builds, unless the other one walks, too
  WalkEnd walkEnd_ = WalkEnd::None;
  WalkEnd endOfWalk() const;

  void note(const Stepped&);
  void athenaClimbs(const Stepped&);
  bool wouldWin(const Stepped&) const;
  void win(PawnManager&);

  // Paths (paths.cpp)
  std::string wayListed(const PawnManager&) const;
  void tellWinningPath(const PawnManager&);
  void goOnWithPath(PawnManager&);
  bool tellPath(const PawnManager*);
  void goOnAsHermes(bool stayed);
  void offerEndMove(bool);

  void openBuild(PawnManager& moved);
  void openMove(PawnManager& moved);
};
