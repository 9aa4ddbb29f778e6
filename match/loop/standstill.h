// Standstill: a match that the other device doesn't begin or let go on, or a turn without an end, counts for nobody.
#pragma once

#include <cstddef>

#include "match/room.h"

class Standstill : public Room {
 public:
  using Room::Room;

  void step();  // every frame

 private:
  bool isHeldUp() const;
  double heldUpSince_ = -1;  // real time

  bool turnIsEndless();
  int onTurn_ = -1;
  double onTurnSince_ = 0;
  std::size_t latestTurn_ = 0;  // began after so many actions
};
