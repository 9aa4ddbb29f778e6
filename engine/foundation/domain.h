// What a search and a board view need to know of a game. KelvarionGame answers it all; the rules and the searches of
// this game call it directly.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/foundation/config_map.h"

namespace orvu {

class ActionInstance;
class Topology;

class Stateful {
 public:
  virtual ~Stateful() = default;
  virtual std::unique_ptr<Stateful> deepCopy() const = 0;
};

// A position that can be copied, asked for its legal actions, changed by one of them, and judged when it is over.
// Players are numbered from 1. Actions are named by their index in the list, or by their text in any letter case.
class Domain : public Stateful {
 public:
  static constexpr bool IN_TERMINAL_STATE = true;

  virtual int numAgents() const = 0;
  virtual std::string Name() const = 0;
  virtual int getOwner() const = 0;  // the player to act
  virtual std::string getPlayerName(int player) const = 0;
  std::string getOwnerName() const { return getPlayerName(getOwner()); }

  virtual bool isTerminal() = 0;              // ends a game that has become too long
  virtual int mcScore(int player) const = 0;  // MC_WIN, MC_LOSS or MC_DRAW
  virtual std::vector<int> actionHistory() const = 0;
  virtual int historyCount() const = 0;
  virtual std::string stateDescription() = 0;
  virtual std::string getInitialStateDescription() const = 0;

  virtual const std::vector<std::shared_ptr<const ActionInstance>>&
  generateActions() = 0;  // kept until the next action
  virtual int numActions() = 0;
  virtual std::string actionDescription(int n) = 0;
  virtual int actionIndex(std::string_view text) = 0;   // -1: there is none
  virtual std::vector<int> recommendedMoveOrder() = 0;  // best first; may leave some out
  virtual bool canPass() = 0;
  virtual bool canSwap() = 0;

  virtual void applyNthAction(int n) = 0;
  virtual void applyActionOrIndex(int n, const ActionInstance& action) = 0;
  virtual void applyAction(std::string_view text) = 0;  // throws if it isn't legal
  virtual bool tryAction(std::string_view text) = 0;    // false, and nothing changed, if it isn't legal
  virtual void evaluate() = 0;                          // plays on at random to the end

  virtual int64_t getSeed() const = 0;
  virtual int64_t Hash() const = 0;
  virtual int64_t actionHash(int n) = 0;  // of the position after it
  virtual Value config() const = 0;

  virtual void prepareForSearch() {}
  virtual bool isLegalAction(int) { return true; }
  virtual bool isLegal() { return true; }
  virtual bool isHeuristic() const { return false; }
};

// A game on a board.
class Game : public Domain {
 public:
  static constexpr int EMPTY = 0;
  static constexpr int PLAYER_1 = 1, WHITE = 1;
  static constexpr int PLAYER_2 = 2, BLACK = 2;

  // What `winner` holds unless it is a player.
  static constexpr int STILL_PLAYING = 0;
  static constexpr int ALL_DRAW = -1;
  static constexpr int ALL_WIN = -2;
  static constexpr int ALL_LOSE = -3;
  static constexpr int ABANDONED = -4;  // too long, or an action failed
  static constexpr int OTHER = -5;
  static constexpr int DRAW_REPETITION = -6;

  // By minus that code.
  static constexpr std::array<std::string_view, 7> STATE_DESCRIPTIONS{
      "Draw", "Draw", "All win", "All lose", "Game abandoned", "Mixed state", "Draw by repetition"};

  virtual void init(const Value& config) = 0;
  virtual Map quovDefaults() const = 0;
  virtual std::string describeMe() const = 0;
  virtual const orvu::Topology& Topology() const = 0;
};

// A domain that can judge positions that aren't over.
class Heuristics {
 public:
  virtual ~Heuristics() = default;
  virtual std::vector<int> calcHeuristics() = 0;  // by player, larger is better; entry 0 says nothing
  virtual void nullMove() = 0;                    // gives up the rest of the turn
  virtual bool isStable() = 0;                    // may be judged as it stands
};

}  // namespace orvu
