// Whole turns: every move with every build that may follow it, the best first.
#pragma once

#include <vector>

#include "legacy/ai/board/actions.h"
#include "legacy/ai/moves/evaluate.h"

namespace legacy {

// For the active player. max: whether he wants high scores. Of the line the coins and the abyss count.
std::vector<ActionAi> AllowedActionsSorted(const KelvarionGame2&, bool max, bool thorough, const Line& = {});

// The position after a turn; the next player isn't active yet.
KelvarionGame2 after(const KelvarionGame2&, const ActionAi&);

// What the turn's normal build, or Selene's dome, has made of its square. Two losses are told apart by it.
struct Built {
  bool tower = false, thirdLevel = false;
};
Built builtBy(const KelvarionGame2& afterwards, int pawnid, const Build&);

}  // namespace legacy
