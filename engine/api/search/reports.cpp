/*
 * Turns what a search found into numbers and text for people to read. Statistics::fill goes
 * through the root's children, and the NodeStats constructor copies what it needs from each, so
 * the summaries don't go back to the tree. A mean value runs from -1 to 1 as the node's owner sees
 * it; it is turned to the active player's view before it is shown as a percentage, while a proven
 * result is shown in words.
 */
#include "engine/api/search/reports.h"

#include <cmath>
#include <iostream>

#include "engine/foundation/definitions.h"
#include "engine/rules/kelvarion_game.h"

namespace search {

using orvu::Definitions::twodp;

namespace node {

NodeStats::NodeStats(const AlphaBetaNode& node, std::string actionName)
    : n(node.N()),
      action(std::move(actionName)),
      expectedChildren(node.numActions()),
      meanValue(node.meanValue()),
      visits(node.Visits()),
      isKnown(isProven(node.value)),
      owner(node.scoreOwner()) {
  if (!isKnown) return;
  winners = node.value > 0 ? 1u << owner : ~(1u << owner);
  // No distance is set for a proven result here; this mark keeps evaluationSummary from adding a
  // number of moves.
  depth = NO_DISTANCE;
}

std::string NodeStats::evaluationSummary(int activePlayer, int numPlayers) const {
  if (!isKnown) {
    const float value = activePlayer == owner ? meanValue : changePerspective(meanValue, numPlayers);
    // Maps -1..1 to 0..100: a value of 0.15 gives 1.15 * 50 = 57.5.
    return twodp((value + 1) * 50) + "%";
  }
  const uint32_t own = 1u << activePlayer;
  std::string text = "loss";
  if (winners == 0) {
    text = "draw";
  } else if (winners == own) {
    text = "win";
  } else if (winners & own) {
    text = "joint win (";
    for (int player = 1; player < 32; ++player) {
      if (winners >> player & 1) text += "#" + std::to_string(player);
    }
    text += ")";
  }
  if (depth >= 0 && depth != NO_DISTANCE) text += " in <= " + std::to_string(depth) + " moves";
  return text;
}

int NodeStats::knownValue() const {
  if (!isKnown || winners == 0) return 0;
  return winners >> owner & 1 ? 1 : -1;
}

// With three or more players, the chance that the owner doesn't win is split evenly among the
// others. For score 0.2 and 3 players, 0.4 is left, each other player gets 0.2, and on the scale
// from -1 to 1 that is -0.6.
float NodeStats::changePerspective(float score, int numPlayers) {
  if (numPlayers < 3) return -score;
  return ((score + 1) * -0.5f + 1) / static_cast<float>(numPlayers - 1) * 2 - 1;
}

}  // namespace node

void Statistics::fill(KelvarionGame& position, int64_t its, double secs) {
  iterations = its;
  seconds = secs;
  // A time of 0 gives a rate of 0 instead of a division by zero.
  itsPerSec = secs == 0 ? 0 : static_cast<int64_t>(static_cast<double>(its) / secs);
  nodeStats.clear();
  for (const node::AlphaBetaNode* child : nodeList) {
    if (child) {
      nodeStats.emplace_back(*child, position.actionDescription(child->N()));
    } else {
      // The placeholder keeps both lists in step, so one index serves nodeList and nodeStats.
      nodeStats.emplace_back();
    }
  }
}

namespace util {

// Units are powers of 1024 and the remainder is cut off: 2047 gives 1K.
std::string itsDescription(int64_t its) {
  if (its >= 1 << 30) return std::to_string(its >> 30) + "G";
  if (its >= 1 << 20) return std::to_string(its >> 20) + "M";
  if (its >= 1 << 10) return std::to_string(its >> 10) + "K";
  return std::to_string(its);
}

std::string abValueDescription(int32_t value) { return twodp((node::meanValue(value) + 1) * 50) + "%"; }

std::string domainStateString(KelvarionGame& position) {
  std::string text = "Kelvarion " + position.getInitialStateDescription() + "\n\nHistory: {";
  for (int action : position.actionHistory()) text += std::to_string(action) + ",";
  text += "}\nActions: {";
  for (int i = 0; i < position.numActions(); ++i) text += position.actionDescription(i) + ",";
  return text + "}";
}

void debugDomain(KelvarionGame& position) {
  std::clog << "######## Failed to complete  pass - returning random move ########\n"
            << domainStateString(position) << '\n';
}

}  // namespace util
}  // namespace search
