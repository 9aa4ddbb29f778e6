// A game in play. Ask it for the legal actions, and tell it which one was played, by text or by index:
//
//   KelvarionGame game;
//   game.init(config);             // players' gods, seed
//   game.applyAction("c3");        // throws NotSupportedException if that isn't legal, and changes nothing
//   for (int i = 0; i < game.numActions(); ++i) show(game.actionDescription(i));
//
// There is no undo: whoever wants one applies the earlier actions again to a copy of the start.
// A game, reading included, belongs to one thread at a time; copies are independent.
//
// Behind it: position.h is all the data, power_table.inc the gods in a line each, generator.h lists the legal actions,
// referee.h carries them out, and oracle.h looks ahead where a rule says "if possible". Everything about one god is
// found by searching this folder for its name.
#pragma once

#include <atomic>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/foundation/config_map.h"
#include "engine/rules/action.h"
#include "engine/rules/heuristics.h"
#include "engine/rules/position.h"
#include "engine/rules/steps.h"

class KelvarionGame : public kelvarion::Position {
 public:
  static constexpr int MAX_MOVES = 300;  // then the game counts as abandoned

  KelvarionGame();  // empty; only init makes it playable
  KelvarionGame(const KelvarionGame& other);
  KelvarionGame& operator=(const KelvarionGame& other);

  // For searches: the parent after one of its actions. Cheap, because it keeps no history of its own; the game that it
  // stems from must outlive it.
  KelvarionGame(KelvarionGame& parent, int action);

  // --- Setting up. Throws if the settings name an unknown power, another board than 5x5 or other than 2 or 3 players.
  void init(const orvu::Value& config);
  std::string gettheSeed() const;            // "0x2A"
  static void SetLog(bool on) { log = on; }  // lines about seeds and powers at set-up

  // --- The legal actions, in their binding order. Kept until the next action is applied; whoever changes the position
  // by hand calls invalidateActions.
  const kelvarion::ActionList& generateActions();
  void invalidateActions() { actions_.clear(); }
  int numActions() { return generateActions().size(); }
  int countActions() const;                                        // the same, without keeping a list
  std::string actionDescription(int n);                            // "c3->d4"
  int actionIndex(std::string_view text);                          // in any letter case; -1 if it isn't legal
  int64_t actionHash(int n) { return generateActions()[n].hash; }  // of the position after it

  // --- Playing.
  void applyAction(std::string_view text);
  bool tryAction(std::string_view text);  // false, and nothing changed, if it isn't legal
  void applyNthAction(int n);

  // --- The outcome and the players.
  bool isTerminal();              // ends a game that has become too long
  int mcScore(int player) const;  // 1 won, -1 lost, 0 neither
  int getOwner() const { return mover; }
  int numAgents() const { return numPlayers; }
  std::string getPlayerName(int player) const;  // "Black (Apollo)"
  std::string getOwnerName() const { return getPlayerName(mover); }
  int64_t Hash() const { return hash; }
  int historyCount() const { return histCount; }
  const std::vector<int>& actionHistory() const { return movesMade_; }  // indices of the actions applied

  // --- Texts for players.
  std::string prompt();                            // "Black (Apollo)  to move"
  std::string stateDescription();                  // the same, or how the game has ended
  std::string getInitialStateDescription() const;  // "Apollo-Pan"
  std::string workerTraits(int man) const;         // "Mad,Female"
  std::string cellTokens(int cell) const;          // "Maze=Diag,2=COIN"
  std::string inspectState(int player) const;      // "Hero Power=Unused"

  // --- For the computer players.
  void setHeuristics(std::shared_ptr<const kelvarion::Heuristics> heuristics);  // after init; shared by copies
  const kelvarion::Heuristics* heuristics() const { return heuristics_; }
  kelvarion::Scores calcHeuristics() const;
  kelvarion::MoveOrder recommendedMoveOrder(orvu::Random& random);
  bool isStable() const;
  void nullMove();  // the mover gives up the rest of the turn

  // --- For the match. While set, steps up are listed although Athena or the phase forbids them.
  bool stepNotUpForced = false;

  // Lists only the walks of the worker on path[0] that go over the other squares of the path, in place of the legal
  // actions, with obligations enforced. Call invalidateActions afterwards.
  const kelvarion::ActionList& walksAlong(int player, std::span<const int> path);

  static inline std::atomic<bool> log = true;
  static constexpr std::array<std::string_view, 4> PLAYER_NAMES{"", "Black", "Red", "Green"};

 private:
  void apply(const kelvarion::ActionList& list, const kelvarion::Action& action, int n);
  std::string stateDebug();  // actions and history, for error messages
  std::string inspectStateCustom(int player) const;

  kelvarion::ActionList actions_;
  std::vector<int> movesMade_;
  const bool isSearchCopy_ = false;
  int64_t seed_ = 0;
  std::shared_ptr<const kelvarion::Heuristics> heuristicsOwner_;
  const kelvarion::Heuristics* heuristics_ = nullptr;
};
