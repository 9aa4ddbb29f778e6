// Prompts: what the players read while they play, the markers of passive powers, and the end of the match on screen.
#pragma once

#include "match/room.h"

class Prompts : public Room {
 public:
  using Room::Room;

  void turnPrompt();       // on the mover's frame
  void instructionLine();  // of the active worker's step
  void setUpLine();
  void winnerLine();
  void passiveEffects();
  void resignPopups();
  void endOfMatch();
};
