/*
 * Holds the parts of the action classes that need more than a line: which cells belong to an
 * action, how two actions compare, and how a composite builds its text. Comparisons first check
 * the kind by dynamic_cast, which also turns a null pointer into NOT_COMPARABLE, and then the
 * hash. A composite hands notation and comparison on to its parts.
 */
#include "engine/foundation/action.h"

#include <algorithm>

namespace orvu {

// Leaves out -1 and lists a cell once if the action starts and ends there.
std::vector<int> ActionInstance::keyCells() const {
  const int from = fromCell(), to = toCell();
  std::vector<int> cells;
  if (from != -1) cells.push_back(from);
  if (to != -1 && to != from) cells.push_back(to);
  return cells;
}

bool ActionInstance::isKeyCell(int cell) const {
  // The call is virtual, so a composite with key cells of its own is asked for those.
  const std::vector<int> cells = keyCells();
  return std::find(cells.begin(), cells.end(), cell) != cells.end();
}

// Another choice counts as another kind, not as a small difference.
int Option::similar(const ActionInstance* other) const {
  const auto* same = dynamic_cast<const Option*>(other);
  return same && same->choice_ == choice_ ? hashDifference(*same) : NOT_COMPARABLE;
}

// The cast also accepts the classes derived from Pass, so a forced and a voluntary pass with equal
// hashes compare as 0.
int Pass::similar(const ActionInstance* other) const {
  return dynamic_cast<const Pass*>(other) ? hashDifference(*other) : NOT_COMPARABLE;
}

int SwapSides::similar(const ActionInstance* other) const {
  return dynamic_cast<const SwapSides*>(other) ? hashDifference(*other) : NOT_COMPARABLE;
}

CompositeAction::CompositeAction(int64_t hash, Actions actions, std::optional<std::vector<int>> keyCells, int from,
                                 int to, std::optional<std::string> notation, std::string joinCharacter)
    : ActionInstance(hash),
      actions_(std::move(actions)),
      keyCells_(std::move(keyCells)),
      from_(from),
      to_(to),
      notation_(std::move(notation)),
      joiner_(std::move(joinCharacter)) {}

// A given notation wins even if it is empty. Otherwise parts "a1" and "xb2" with the joiner "+"
// give "a1+xb2".
std::string CompositeAction::notation(const Topology& board) const {
  if (notation_) return *notation_;
  std::string text;
  for (size_t i = 0; i < actions_.size(); ++i) text.append(i == 0 ? "" : joiner_).append(actions_[i]->notation(board));
  return text;
}

std::vector<int> CompositeAction::keyCells() const { return keyCells_ ? *keyCells_ : ActionInstance::keyCells(); }

// The order of the parts matters, and the first pair that differs decides the result. The
// composite's own hash counts only if all pairs match; its own cells and notation aren't compared.
int CompositeAction::similar(const ActionInstance* other) const {
  const auto* same = dynamic_cast<const CompositeAction*>(other);
  if (!same || same->actions_.size() != actions_.size()) return NOT_COMPARABLE;
  for (size_t i = 0; i < actions_.size(); ++i) {
    if (const int difference = actions_[i]->similar(same->actions_[i].get())) return difference;
  }
  return hashDifference(*same);
}

}  // namespace orvu
