// Tutorial: a match in which every action is written down beforehand.
#pragma once

#include "match/room.h"
#include "runtime/sequence.h"

class Tutorial : public Room {
 public:
  using Room::Room;

  static bool running();  // the setting "TutorialMode"
  void fillScript();      // TutorialListofMoves
  runtime::Sequence ManageTutorialMode();
};
