/*
 * Keeps what an iterative search learns about a node: its latest value and window and, by
 * iteration depth, its values and best lines. The descriptions are built from these. setValue and
 * setPV fill their histories separately, and only setValue moves historyDepth, where
 * valueDescription stops reading. A parent owns its children, whose places are made on first use.
 */
#include "engine/api/search/node.h"

#include <algorithm>
#include <cmath>

#include "engine/foundation/definitions.h"

namespace search::node {

namespace {
constexpr int HISTORY_LENGTH = 100;

// Doubling keeps growth rare: depth 100 takes 100 entries to 200. New entries are zero or empty,
// so a skipped depth reads as 0.
template <class T>
void makeRoom(std::vector<T>& history, int depth) {
  if (depth >= static_cast<int>(history.size())) {
    history.resize(std::max<size_t>(2 * history.size(), depth + 1));
  }
}

int sign(int32_t v) { return (v > 0) - (v < 0); }
}  // namespace

// Zero has no logarithm, hence its own case. A score of 1000 gives 3 / 9.33, about 0.32.
float meanValue(int32_t value) {
  if (value == LOSS) return -1;
  if (value == 0) return 0;
  const double digits = std::log10(std::abs(static_cast<double>(value))) / 9.331929865381182;  // log10(WIN)
  return static_cast<float>(value > 0 ? digits : -digits);
}

AlphaBetaNode::AlphaBetaNode(int owner, AlphaBetaNode* parent, int n, int expectedChildren)
    : valueHistory(HISTORY_LENGTH),
      pvHistory(HISTORY_LENGTH),
      n_(n),
      expectedChildren_(expectedChildren),
      owner_(owner),
      parent_(parent) {}

const std::vector<std::unique_ptr<AlphaBetaNode>>& AlphaBetaNode::rawChildren() {
  children_.resize(expectedChildren_);
  return children_;
}

AlphaBetaNode* AlphaBetaNode::nthChild(int n) const { return children_.empty() ? nullptr : children_.at(n).get(); }

// The child's number picks its place, and at() throws if that lies outside the expected actions. A
// child already there is destroyed, so pointers to it dangle.
AlphaBetaNode& AlphaBetaNode::addChild(std::unique_ptr<AlphaBetaNode> child) {
  children_.resize(expectedChildren_);
  auto& place = children_.at(child->N());
  place = std::move(child);
  return *place;
}

void AlphaBetaNode::setValue(int32_t v, int depth, int searchDepth, int32_t rMin, int32_t rMax) {
  rangeMin = rMin;
  rangeMax = rMax;
  value = v;
  lastSearchDepth = searchDepth;
  makeRoom(valueHistory, depth);
  valueHistory[depth] = v;
  // Zero is a sign of its own, so going from 0 to 5 counts as a shift.
  if (depth > 0 && sign(v) != sign(valueHistory[depth - 1])) ++numShifts;
  historyDepth = std::max(historyDepth, depth);
}

void AlphaBetaNode::setPV(const std::vector<int>& pv, int depth) {
  makeRoom(pvHistory, depth);
  pvHistory[depth] = pv;
}

std::string AlphaBetaNode::valueDescription() const {
  std::string text;
  if (isProven(value)) {
    // The first depth with this value dates the result: found at depth 4, it reads "Win in 3".
    int found = 1;
    while (found <= historyDepth && valueHistory[found] != value) ++found;
    text = (value > 0 ? "Win in " : "Loss in ") + std::to_string(found <= historyDepth ? found - 1 : historyDepth);
  } else {
    text = orvu::Definitions::twodp((meanValue() + 1) * 50) + "%";
  }
  text += " h=[";
  for (int i = 1; i <= historyDepth; ++i) {
    const int64_t v = valueHistory[i];
    if (v >= PROVEN_WIN) {
      // WIN - 300000 prints as "w3".
      text += "w" + std::to_string((WIN - v) / WIN_DILUTION_FACTOR);
    } else if (v < PROVEN_LOSS) {
      text += "l" + std::to_string((v - LOSS) / WIN_DILUTION_FACTOR);
    } else {
      text += std::to_string(v);
    }
    text += ",";
  }
  return text + "]";
}

std::string AlphaBetaNode::conciseDescription(int player) const {
  const float share = (meanValue() + 1) * 50;
  // The cast drops decimals: 57.5 shows as 57 to the owner and 42 to the other player.
  return std::to_string(static_cast<int>(player == owner_ ? share : 100 - share)) + "%";
}

std::string AlphaBetaNode::ToString() const {
  std::string children;
  for (const auto& child : children_) {
    if (child) children += (children.empty() ? "" : ",") + std::to_string(child->N());
  }
  return "val=" + valueDescription() + ", visits=" + std::to_string(Visits()) +
         ", #children=" + std::to_string(numActions()) + ", children=[" + children + "]";
}

}  // namespace search::node
