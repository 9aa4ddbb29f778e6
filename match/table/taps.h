// Taps: which square a touch means, and when it counts.
//
// Towers and workers stand before each other. A tap belongs to what one sees under the finger, but only what may be
// tapped now keeps it: it goes on through other workers and the ground, until a tower stops it. A mark that floats over
// somebody is a part of him. Who just misses it means it too, unless he touches something else that may be tapped.
//
// A tap into a moving board counts when it rests, if it is still allowed. But nothing confirms a tap except the motion
// that follows, so people tap again: what was tapped last means nothing until they can have seen what comes of it.
#pragma once

#include <vector>

#include "match/model/square.h"
#include "match/room.h"
#include "runtime/math.h"

class Taps : public Room {
 public:
  using Room::Room;

  void at(runtime::Vec2 screenPoint);
  // The tap that ends this turn may choose a worker of the next player; nothing is played. It means what is there now:
  // the arrows over his workers come only with his turn.
  void chooseForNextTurn(runtime::Vec2 screenPoint);

  void step();    // plays what was tapped
  void forget();  // another match begins
  bool waits() const { return !waiting_.touched.empty(); }
  bool isMoving() const;                                // the board, here or still on the other device
  bool wasTappedLast(runtime::Vec2 screenPoint) const;  // or just beside it
  bool isBesideBoard(runtime::Vec2 screenPoint) const;
  double patience() const;  // seconds after the last tap, in which another one at the same place means nothing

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
  Square wantedAmong(const std::vector<Touched>&) const;
  bool meantTheTurnBefore(runtime::Vec2 screenPoint) const;
  void chooseNext();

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
};
