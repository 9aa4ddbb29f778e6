// What a search tells about itself: to a listener while it runs, as a summary afterwards, in the log when it fails.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/api/search/node.h"

class KelvarionGame;

namespace search {

// Follows a running search, on its thread, and can end it.
class WorkerListener {
 public:
  virtual ~WorkerListener() = default;
  virtual void startWork(int endPoint) = 0;
  virtual void reportProgress(int stage) = 0;  // towards the end point; only when the time is limited
  virtual void reportProgress(std::string_view text, const std::vector<int>& bestLine, int depth) = 0;
  virtual void endWork(std::string_view text) = 0;
  virtual bool isStopRequested() = 0;  // asked at every position
};

namespace node {

// One action of the root in the summary. The winners are a set of players, one bit each; none = not proven, or a draw.
struct NodeStats {
  int n = -1;  // -1 and "null": not searched
  std::string action = "null";
  int expectedChildren = 0;
  float meanValue = 0;
  int64_t visits = 0;
  bool isKnown = false;  // a proven result
  uint32_t winners = 0;
  int depth = 0;  // distance of a known result, if there is one
  int owner = 0;

  static constexpr int NO_DISTANCE = 2147483647;

  NodeStats() = default;
  NodeStats(const AlphaBetaNode& node, std::string actionName);
  NodeStats(int nodeId, std::string actionName) : n(nodeId), action(std::move(actionName)) {}

  std::string evaluationSummary(int activePlayer, int numPlayers) const;  // "win", "loss", "57.5%"
  int knownValue() const;                                                 // for the owner: 1, 0 or -1
  static float changePerspective(float score, int numPlayers);            // how the others see it
};

}  // namespace node

// The summary of a search that chose its move itself.
struct Statistics {
  std::vector<node::AlphaBetaNode*> nodeList;  // the root's actions, the chosen one first; null = not searched
  int64_t iterations = 0;                      // positions scored
  double seconds = 0;
  int64_t itsPerSec = 0;
  std::vector<node::NodeStats> nodeStats;  // one for each of nodeList
  int depth = 0;                           // actions in the best line

  void fill(KelvarionGame& position, int64_t its, double secs);  // from the nodeList
};

namespace util {

std::string itsDescription(int64_t its);                 // 1023, 1K, 5M
std::string abValueDescription(int32_t value);           // "57.5%"
std::string domainStateString(KelvarionGame& position);  // powers, history and actions
void debugDomain(KelvarionGame& position);               // into the log: no move was found in time

}  // namespace util
}  // namespace search
