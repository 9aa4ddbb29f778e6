// What a search leaves behind: a root, and under it one node for each of the root's actions that was searched.
//
// Values are 32-bit scores as the player to move at the root sees them. A win d actions away is worth WIN - d *
// PLY_COST, a loss LOSS + d * PLY_COST; from PROVEN_WIN up, and below PROVEN_LOSS, a value is a forced result.
#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace search {

inline constexpr int32_t WIN = std::numeric_limits<int32_t>::max();
inline constexpr int32_t LOSS = std::numeric_limits<int32_t>::min();
inline constexpr int32_t WIN_DILUTION_FACTOR = 100000;  // so that the nearest win and the farthest loss are preferred
inline constexpr int32_t PROVEN_WIN = 1 << 30;          // this or more
inline constexpr int32_t PROVEN_LOSS = -(1 << 30);      // less than this

constexpr bool isProven(int32_t value) { return value >= PROVEN_WIN || value < PROVEN_LOSS; }

namespace node {

// A score on the scale from -1 (lost) to 1 (won), by its number of digits.
float meanValue(int32_t value);

class AlphaBetaNode {
 public:
  AlphaBetaNode(int owner, AlphaBetaNode* parent, int n, int expectedChildren);

  int32_t value = 0;  // the latest
  int lastSearchDepth = 0;
  int32_t rangeMin = 0, rangeMax = 0;       // the window in which it was found
  std::vector<int32_t> valueHistory;        // by depth of the iteration
  std::vector<std::vector<int>> pvHistory;  // the best line, likewise
  int historyDepth = 0;                     // the highest depth in valueHistory
  int numShifts = 0;                        // how often the sign of the value changed from depth to depth

  int N() const { return n_; }  // the action that leads here
  int scoreOwner() const { return owner_; }
  int numActions() const { return expectedChildren_; }
  int ExpectedChildren() const { return expectedChildren_; }
  AlphaBetaNode* parent() const { return parent_; }
  bool allVisited() const { return expectedChildren_ == 0; }  // actions aren't counted off: only a dead end is done

  // One place an action, empty where none was searched.
  const std::vector<std::unique_ptr<AlphaBetaNode>>& rawChildren();
  AlphaBetaNode* nthChild(int n) const;
  AlphaBetaNode& addChild(std::unique_ptr<AlphaBetaNode> child);

  int64_t Visits() const { return visits_; }  // positions scored below
  void setVisits(int64_t visits) { visits_ = visits; }

  void setValue(int32_t v, int depth, int searchDepth, int32_t rMin, int32_t rMax);
  void setValue(int32_t v, int depth, int32_t rMin, int32_t rMax) { setValue(v, depth, -1, rMin, rMax); }
  void setPV(const std::vector<int>& pv, int depth);
  bool isInRange() const { return rangeMin <= value && value <= rangeMax; }

  float meanValue() const { return node::meanValue(value); }
  std::string valueDescription() const;              // "Win in 3 h=[…]" or "57.5% h=[…]"
  std::string conciseDescription(int player) const;  // "57%", as the player sees it
  std::string ToString() const;

 private:
  int n_, expectedChildren_, owner_;
  int64_t visits_ = 0;
  AlphaBetaNode* parent_;
  std::vector<std::unique_ptr<AlphaBetaNode>> children_;
};

using Node = AlphaBetaNode;

}  // namespace node
}  // namespace search
