// Control: Dionysus and Eris play the opponent's workers for a turn.
//
// The engine goes on asking the one who controls. In the match the controlled player is the active one meanwhile,
// without his power (`God::Mortal`), and on one device he is played by whoever plays the other, person or computer.
//
// A turn change runs through it: a controlled turn that is over ends, one that was asked for (PowerButtons) begins.
#pragma once

#include "match/room.h"

class Control : public Room {
 public:
  using Room::Room;

  void end();  // before the next player is known
  void begin();
};
