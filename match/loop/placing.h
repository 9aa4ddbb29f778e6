// Placing: workers come onto the board before the first turn, by taps or by the computer's choice.
//
// Each player places all of his workers. Then his hourglass runs, during which he can take them back; a computer hands
// over at once.
#pragma once

#include "match/model/square.h"
#include "match/room.h"

class Placing : public Room {
 public:
  using Room::Room;

  void step();         // the frame's sections about placement, the start of play included
  void place(Square);  // the next worker, by a tap or by the computer

 private:
  bool isOpen() const;
  void changePlacer();
  void upkeep();
  void placeForComputer();
  void startPlay();
};
