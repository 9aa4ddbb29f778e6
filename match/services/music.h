// Music: it follows the fortunes of the match.
#pragma once

#include "match/room.h"
#include "runtime/sequence.h"

class Music : public Room {
 public:
  using Room::Room;

  runtime::Sequence UpdateMusicTheme();
};
