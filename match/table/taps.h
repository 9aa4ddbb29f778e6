// Taps: what a touch on a worker or a square means.
//
// Towers and workers stand before each other. A tap belongs to what one sees under the finger, but only what may be
// tapped now keeps it: it goes on through other workers and the ground, until a tower stops it. A mark that floats over
// somebody is a part of him. Who just misses it means it too, unless he touches something else that may be tapped.
//
// A worker of one's own is selected; anything else is a target, which goes to the room that is due: set-up, placement,
// or the play of actions. Nothing is judged here but whether the tap counts at all.
//
// A tap into a moving board counts when it rests, if it is still allowed. But nothing confirms a tap except the motion
// that follows, so people tap again: what was tapped last means nothing until they can have seen what comes of it.
#pragma once

#include <string>
#include <vector>

#include "match/model/square.h"
#include "match/room.h"
#include "runtime/math.h"

class PawnManager;

class Taps : public Room {
 public:
  using Room::Room;

  void at(runtime::Vec2 screenPoint);
  // The tap that ends this turn may choose a worker of the next player; nothing is played. It means what is there now:
  // the arrows over his workers come only with his turn.
  void chooseForNextTurn(runtime::Vec2 screenPoint);
  bool scriptAllows(Square, bool worker) const;  // the guided match lets one thing be touched at a time

  void step();    // plays what was tapped
  void forget();  // another match begins
  bool waits() const { return !waiting_.touched.empty(); }
  bool wasTappedLast(runtime::Vec2 screenPoint) const;  // or just beside it
  bool isBesideBoard(runtime::Vec2 screenPoint) const;
  double patience() const;  // seconds after the last tap, in which another one at the same place means nothing

  // What a selection does, in steps that the other device repeats.
  void clearForSelection(bool HasNoMoves);
  void changeTerpsichorePawn(int pawnid);  // the other worker builds
  void select(PawnManager&);
  void select(int pawnid, const std::string& tag, Square);
  void chooseProteus(int playerid, int pawnid);
  void chooseScylla(int playerid, int pawnid);         // -1, -1: takes the choice back
  void tellWhyNot(Square, const std::string& reason);  // a bubble over it

 private:
  // A square that something under the finger belongs to. Taps don't go through towers, nor through who is chosen.
  struct Touched {
    Square square;
    bool tower, worker;
    bool nearly;  // the finger has just missed the mark that floats above it
  };
  bool isChosen(const Touched&) const;
  static Square seenAmong(const std::vector<Touched>&);
  std::vector<Touched> touchedAt(runtime::Vec2 screenPoint) const;  // from near to far
  struct Waiting {
    std::vector<Touched> touched;
    int turn = -1, mover = -1;
    bool atRest = false;  // it came when nothing moved
  };
  Waiting waiting_;
  struct Last {
    Square square;
    runtime::Vec2 point;
    int turn = -1;
    double at = -1;
    bool chose = false;  // somebody: nothing has moved
  };
  Last last_;
  double movedAt_ = -1;      // when something moved for the last time
  double countdownAt_ = -1;  // when the hourglass ran for the last time, on the frame clock
  struct Next {
    Square square;
    int turn = -1;
  };
  Next next_;

  bool meantTheTurnBefore(runtime::Vec2 screenPoint) const;
  void chooseNext();
  Square wantedAmong(const std::vector<Touched>&) const;
  bool isWanted(Square) const;
  void play(Square);
  void refuse(Square);
  bool changesPlan(const PawnManager&) const;
  void onWorker(PawnManager&);
  void onSquare(Square);
  void hand(Square);  // to the room that is due

  bool isMoving() const;
  bool squareCounts(int placer) const;
  bool placementRefused(int placer, Square);
  void playHazards(Square);

  bool counts(const PawnManager&) const;
  bool canBeSelected(const PawnManager&) const;
  void selectOwn(PawnManager&);
  void target(PawnManager&);
  bool isTarget(const PawnManager&) const;
  void hazardSounds(PawnManager&);
  void showAthenaMarkers(const PawnManager&);
};
