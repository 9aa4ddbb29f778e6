// Looks ahead whole turns, with the powers of both gods.
//
//   legacy::TurnSearch search;
//   search.CalculateMove(game, 2);  // for the active player, two turns deep
//   if (search.BestAction) …
#pragma once

#include <functional>
#include <iosfwd>
#include <optional>

#include "legacy/ai/moves/action_list.h"

namespace legacy {

class TurnSearch {
 public:
  std::optional<ActionAi> BestAction;
  int ScoredResult = 0;
  bool NoActionsAllowed = false;  // the active player is stuck

  std::function<void(float)> onProgress;  // 0 to 100
  std::ostream* sr = nullptr;             // a trace of all that is tried; long

  void CalculateMove(KelvarionGame2, int depth);  // at least 1

 private:
  struct Node;
  int alphaBetaMinMax(const KelvarionGame2&, int alpha, int beta, int depthleft, bool ChangePlayer, const Line&);
  void keep(Node&, const ActionAi&, int value);
  void progress(float percent);

  int Level = -1;  // the depth of the whole search
  float CurrentProgressBar = 0;
};

}  // namespace legacy
