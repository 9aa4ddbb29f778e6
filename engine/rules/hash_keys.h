// Random keys, one for each thing that can be true of a position. A position's hash is the exclusive-or of the keys of
// what has changed since the start, so an action knows the hash after it without being applied.
#pragma once

#include <array>
#include <cstdint>

#include "engine/rules/constants.h"

namespace kelvarion {

struct HashKeys {
  template <int Rows, int Columns>
  using Table = std::array<std::array<int64_t, Columns>, Rows>;
  static constexpr int PLAYERS = MAX_PLAYERS + 1;

  Table<8, BOARD_SIZE> hashes;           // a square has this height
  std::array<int64_t, PLAYERS> phashes;  // this player is to act
  Table<PLAYERS, BOARD_SIZE> mhashes;    // a worker of this player stands here
  Table<PLAYERS, MAX_WORKERS> shashes;   // this worker of this player has been chosen
  Table<16, BOARD_SIZE> thashes;         // a token (owner and style) lies here; also the wind set by this player
  Table<PLAYERS, 32> fhashes;            // the player's counter has this value, or this mark is set

  HashKeys();
};

// Defined in the header, so that it is ready before anything that uses it.
inline const HashKeys KEYS;

}  // namespace kelvarion
