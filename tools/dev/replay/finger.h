// A finger on the board: it touches squares and workers at points where they can be seen.
#pragma once

#include <optional>
#include <random>

#include "match/game_manager.h"

namespace replay {

// A god's card or a menu lies over the match: a tap would close it.
bool somebodyReads(const GameManager&);

class Finger {
 public:
  explicit Finger(GameManager&, unsigned seed = 1);

  // The worker who stands there, or else the square. Turns the view when it can't be seen, and fails when it still
  // can't.
  runtime::Sequence tap(Square);
  runtime::Sequence touch(runtime::Vec2 screenPoint);

  std::optional<runtime::Vec2> visiblePoint(Square);  // in the present view, another one each time
  void look(runtime::Vec2 angles);                    // down and round; the match begins at (0, -75)

 private:
  runtime::Vec3 view() const;
  std::optional<runtime::Vec2> findPoint(Square);

  GameManager& gm;
  runtime::Vec3 view_;  // as it was left
  Square last_;
  runtime::Vec2 lastPoint_;
  std::mt19937 aim_;
};

}  // namespace replay
