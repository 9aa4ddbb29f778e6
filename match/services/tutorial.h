// Tutorial: the guided first match, without gods' powers.
//
// Every action of both players is written down beforehand. The opening is played at once, behind the curtain; then the
// player follows the script, with a word and a marker for each step, up to the victory. Taps (match/table/taps.cpp) and
// the computer (match/model/computer_player.cpp) keep to the script by themselves.
#pragma once

#include <string>

#include "match/room.h"
#include "runtime/sequence.h"

class Tutorial : public Room {
 public:
  using Room::Room;

  static bool running();      // the setting "TutorialMode"
  void fillScript();          // TutorialListofMoves
  void ManageTutorialMode();  // every frame

 private:
  runtime::Sequence playOpening();
  void tellNextStep();
  void markNextStep();
};
