// The search behind the computer players: alpha-beta over single actions, one action deeper in each iteration, until
// time, depth or a forced result ends it.
//
// A turn is several actions of the same player (a move, then a build), so the depth counts actions, and who acts at a
// node decides whether it looks for the highest or the lowest value. There is one search with many options; the two
// kinds below differ in what they set.
#pragma once

#include <bitset>
#include <chrono>
#include <cstdint>
#include <exception>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/api/search/hash_table.h"
#include "engine/api/search/search.h"
#include "engine/foundation/random.h"
#include "engine/rules/kelvarion_game.h"

namespace search {

namespace ab {

// The best actions found from some node on. An action is known again by the hash after it, or, in another position, by
// the change that it makes to the hash.
struct Line {
  std::vector<int> moves;
  std::vector<int64_t> hashes, dhashes;

  void merge(int move, int64_t hash, int64_t dhash, const Line& rest);  // becomes the action and what follows it
  void clear();
};

struct Range {
  int32_t minValue, maxValue;
  bool isClosed() const { return maxValue <= minValue; }
};

class TimeoutException : public std::exception {};

}  // namespace ab

// Time spent in the steps of a search, for the developers' statistics. Recursive calls count again.
struct StepTimes {
  struct Step {
    int count = 0;
    int64_t sum = 0;  // nanoseconds
  };
  Step ab, go, cp;  // the node as a whole, the ordering of its actions, the search below one action
};

class MinimaxBase : public Search {
 public:
  static constexpr int64_t REPORT_INTERVAL = 100;  // milliseconds

  std::string search(WorkerListener* listener, const KelvarionGame& position, std::stop_token stop = {}) override;
  void initForAnalysis(int depth, double searchTime);
  void seed(uint32_t seed) override { rand_ = orvu::Random(seed); }

  node::Node* rawRootNode() const override { return rootNode_.get(); }
  const Statistics& Stats() const override { return stats_; }
  bool IsSearchValid() const override { return isSearchValid_; }
  int64_t nodes() const { return nodes_; }  // visited by the last search; its `iterations` are those that were scored

  // --- Settings of both kinds
  double searchMaxSeconds = 1;  // 0 or less: as long as it takes
  int maxDepth = -1;            // below 1: no limit
  bool quietMode = true;        // no lines in the log
  bool useGameOrder = true;     // begin with the evaluator's order, not a random one
  bool useHistory = true;       // prefer actions that caused cut-offs elsewhere
  bool useQuintessence = true;  // play on from unstable positions before judging them
  bool exitEarlyOnTime = true;  // no iteration that can't end in time
  bool exitEarlyOnScore = true;

 protected:
  explicit MinimaxBase(int moveTableSize) : moveTable_(moveTableSize) {}

  std::string limits() const;  // "depth=4, t=0.5s"

  // --- Settings of one kind each
  bool addAllPv = false;  // prefer actions of the last best line wherever they turn up, not only at their own depth
  int moveDropPercentage = 0;  // of the moves below the root, overlooked at random

  bool usePositionTable = false;  // with it:
  int tableSize = 24;             // of 2^n positions
  bool useBestMoves = true;       // try early what was best here before,
  bool useKillers = true;         // and what cut off
  bool failFast = true;           // the best one even before the others are put in order,
  bool overKill = false;          // and the other one too
  bool fullOrdering = false;      // order the rest by the scores of the positions they lead to
  bool useBounds = false;         // end a node by what is known of its value
  bool useWindowing = false;      // first look only whether the value has changed
  bool recommendedMovesOnly = false;
  bool useShortcuts = false;  // shown, without effect

  StepTimes* times_ = nullptr;  // filled if there is one

 private:
  using Time = std::chrono::steady_clock::time_point;
  using Position = KelvarionGame;
  using Placed = std::bitset<kelvarion::ActionList::MAX_ACTIONS>;

  // What the table knew of a position when its node was entered. Deeper nodes may take the entry over; then it is left
  // alone.
  struct Known {
    hash::ABPosHashEntry* entry = nullptr;
    uint64_t hash = 0;
    int bestMove = -1, lastKiller = -1;

    template <class Change>
    void update(Change change) {
      if (entry && entry->hash == hash) change(*entry);
    }
  };

  void resetSearch(Position& root);
  std::string singleActionChoice(Position& root);
  std::string randomChoice(Position& root);
  void startAlphaBeta(Position& root);
  bool isFinished(int32_t value, Time::duration lastIteration) const;

  int32_t alphabeta(node::Node* parent, Position& position, int depth, int32_t minV, int32_t maxV);
  int32_t searchActions(node::Node* parent, Position& position, int depth, ab::Range& range, Known& known);
  int32_t checkPosition(node::Node* parent, Position& position, int depth, bool isFriend, ab::Range& range,
                        int32_t value, int move, Known& known);
  void updateChild(node::Node& parent, Position& position, Position& child, int move, int64_t its, int32_t score,
                   const ab::Range& range) const;

  template <class Visit>  // bool(int action): that is enough
  bool inOrder(Position& position, int depth, const Known& known, Visit visit);
  template <class Visit>  // bool(int action, bool isOverlooked)
  bool inOrderOverlookingSome(Position& position, int depth, const Known& known, Visit visit);
  bool isOnBestLine(int64_t actionHash, int64_t hash, int depth) const;
  void setBestLine(const ab::Line& line);
  void sortByScore(const kelvarion::ActionList& actions, kelvarion::MoveOrder& base, const Placed& placed);
  void updateHistory(Position& position, const kelvarion::MoveOrder& tried);

  int32_t terminalState(const Position& position, int depth);
  int32_t heuristic(Position& position, int depth, Known& known);
  int32_t playOn(Position& position, int depth);
  int32_t staticScore(const Position& position) const;

  Known look(int64_t hash);
  void checkStop();
  void report(const ab::Range& range, int depth);

  // --- The search that runs, or the last one
  std::unique_ptr<node::Node> rootNode_;
  Statistics stats_;
  bool isSearchValid_ = false;
  int activePlayer_ = 0;    // to move at the root; all scores are as this player sees them
  int searchDepth_ = 0;     // of this iteration
  int64_t iterations_ = 0;  // positions scored
  int64_t nodes_ = 0;
  bool hasJudged_ = false;                      // in this iteration: some position in which the game goes on
  uint64_t pvHashBits_ = 0, pvChangeBits_ = 0;  // a bit for the low end of each hash in pv_
  ab::Line pv_;                                 // the best line of the last complete iteration
  std::vector<ab::Line> lines_;                 // by depth: the best one from the node that is being searched there
  hash::HashTable<hash::ABMoveHashEntry> moveTable_;
  std::optional<hash::HashTable<hash::ABPosHashEntry>> positionTable_;
  int builtSize_ = 0;
  orvu::Random rand_;

  std::stop_token stop_;
  Time startT_, stopT_;
  WorkerListener* listener_ = nullptr;
  std::optional<Time> reportT_;
  int greatestDepth_ = 0;
};

// Plays every computer move. It remembers nothing but the last best line and how actions fared; for weak players it can
// overlook moves.
class MobileAlphaBeta : public MinimaxBase {
 public:
  MobileAlphaBeta();
  orvu::Map Defaults() const override;
  void init(const orvu::Value& params) override;
  std::string ToString() const override;  // "Mobileαβ + oqka (depth=4)"
};

// Remembers positions, which pays off on a machine with much memory. Overlooks nothing.
class AlphaBeta : public MinimaxBase {
 public:
  AlphaBeta();
  orvu::Map Defaults() const override;
  void init(const orvu::Value& params) override;
  std::string ToString() const override;

 private:
  using Switch = std::pair<std::string_view, bool MinimaxBase::*>;
  static std::span<const Switch> switches();  // the settings that are on or off, by name
};

}  // namespace search
