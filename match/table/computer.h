// ComputerPlayer: has the computer think at the right time, and keeps its answer only as long as it fits.
//
// It thinks on a clone of the engine in a thread of its own. A result counts only for the position it was made for; an
// undo, the end of the match, a rematch or leaving the scene stops it.
#pragma once

#include <cstdint>
#include <string>

#include "match/room.h"
#include "runtime/jobs.h"
#include "runtime/sequence.h"

class ComputerPlayer : public Room {
 public:
  using Room::Room;

  void CallOrvu();  // a request: the computer's next action, when the board has come to rest
  void step();      // every frame: drops answers that came too late, thinks when nobody asked
  void stop();      // and forgets what it thought of

  // An answer of several steps is being played; nothing new is wanted until it is over.
  void setHalfPlayed(bool half) { halfPlayed_ = half; }

  runtime::Sequence AIImpersonate();  // will Dionysus or Eris take control?

 private:
  bool decides() const;
  runtime::Sequence think();

  runtime::Job job_, impersonation_;
  std::uint64_t stamp_ = 0;
  bool halfPlayed_ = false;
  int failures_ = 0;
};
