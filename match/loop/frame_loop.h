// FrameLoop: the heartbeat of a match. Every frame it looks at the state from the top and does what is due.
//
// One flat list of sections in a fixed order (frame_loop.cpp); each section is a room of its own in this folder.
// Whatever takes time is a sequence that a section starts.
#pragma once

#include "match/room.h"

class FrameLoop : public Room {
 public:
  using Room::Room;

  void frameStep();

 private:
  bool setUpMatch();
  void playTurn();
  bool setUpDone() const;  // workers stand, powers are set up: turns can be played
  void handOverHourglass();
  bool lastActionEndedTurn() const;
  void showMorpheus();
};
