// Music: it follows the fortunes of the match, from calm (1) over a worker who could win next (2) to decided (3).
//
// After every turn the engine thinks about the position in a thread of its own, and the board's theme moves to the
// level that comes of it.
#pragma once

#include <stop_token>
#include <string>

#include "match/room.h"
#include "runtime/jobs.h"
#include "runtime/sequence.h"

namespace api {
class JavaApiImpl;
}

class Music : public Room {
 public:
  using Room::Room;

  runtime::Sequence UpdateMusicTheme();
  void turnTo(int level);

 private:
  struct Outlook;
  static Outlook think(::api::JavaApiImpl&, std::stop_token);

  runtime::Job evaluation_;  // of the latest turn; there is never more than one
  std::string change_;       // the latest one, for the log
};
