// Looking ahead to the end of a turn: can this player still reach something, whatever the way? Several gods oblige
// their opponents to do a thing "if possible".
#pragma once

#include "engine/rules/position.h"

namespace kelvarion {

enum class OracleResult {
  YES,
  IF_HEROIC,  // only with the once-per-game power
  NO,
  NO_DESPITE_HEROIC,  // no, though an action tried first used that power
};

// Can the player get through this turn without another one winning?
class NotLoseOracle {
 public:
  NotLoseOracle(const Position& position, int player) : position_(position), player_(player) {}
  OracleResult runOracle() const;

 private:
  const Position& position_;
  int player_;
};

}  // namespace kelvarion
