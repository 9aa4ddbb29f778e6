// What the rules hand to whoever judges positions for the computer players. The judge itself is no business of the
// rules; a game without one gives all positions the same score.
#pragma once

#include <array>
#include <cstdint>

#include "engine/foundation/random.h"
#include "engine/rules/action.h"

class KelvarionGame;

namespace kelvarion {

using Scores = std::array<int, MAX_PLAYERS + 1>;  // by player, larger is better for that player; entry 0 says nothing

// Indices into the list of legal actions, in the order in which to try them. May leave some out.
class MoveOrder {
 public:
  void add(int index) {
    if (size_ < ActionList::MAX_ACTIONS) indices_[size_++] = static_cast<uint8_t>(index);
  }
  int size() const { return size_; }
  bool empty() const { return size_ == 0; }
  uint8_t& operator[](int i) { return indices_[i]; }
  int operator[](int i) const { return indices_[i]; }
  uint8_t* begin() { return indices_; }
  uint8_t* end() { return indices_ + size_; }
  const uint8_t* begin() const { return indices_; }
  const uint8_t* end() const { return indices_ + size_; }

 private:
  int size_ = 0;
  uint8_t indices_[ActionList::MAX_ACTIONS];
};

// Shared by all copies of a game, on any number of threads.
class Heuristics {
 public:
  virtual ~Heuristics() = default;

  virtual Scores calcHeuristics(const KelvarionGame& position) const = 0;
  virtual MoveOrder recommendedMoveOrder(KelvarionGame& position, orvu::Random& random) const = 0;
  virtual bool isStable(const KelvarionGame& position) const = 0;  // may be judged as it stands
};

}  // namespace kelvarion
