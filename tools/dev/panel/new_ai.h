// NewAI: the earlier computer player of the test board. It plays the plain game, whatever the gods.
#pragma once

#include <optional>

#include "legacy/ai/board/game.h"
#include "legacy/ai/search/search.h"
#include "runtime/widgets.h"

class NewAI : public runtime::Component {
 public:
  explicit NewAI(runtime::Given<runtime::ProgressBar> bar) : PB(bar) {}

  // A whole turn for the active player. The frame lasts as long as it thinks.
  void CalculateMove(const legacy::KelvarionGame2&);
  std::optional<legacy::Actions> BestActionMove;   // none: he can't move
  std::optional<legacy::Actions> BestActionBuild;  // none: he has won, or can't build
  int ScoredResult = 0;

  void ShowProgressBar() { PB->object().setActive(true); }
  void HideProgressBar() { PB->object().setActive(false); }

  void CleanHashTable() { search_.CleanHashTable(); }  // for another game

  void awaken() override;

 private:
  runtime::Ref<runtime::ProgressBar> PB;
  legacy::Search search_;
};
