// Makes the list of legal actions. The order of the list is binding: searches, histories and recorded games name an
// action by its place in it. Every action carries the phase it leads to and the position's hash after it.
//
// A power's own rules are cases of the switches in the files generate*.cpp; what needs more than a few lines there is a
// function with its name.
#pragma once

#include <cstdint>
#include <span>

#include "engine/rules/action.h"
#include "engine/rules/hash_keys.h"
#include "engine/rules/position.h"
#include "engine/rules/steps.h"

namespace kelvarion {

class Generator {
 public:
  Generator(const Position& position, ActionList& list, bool ignoreNotUp = false);

  void generate();  // all legal actions; Resign if there is nothing else
  int count();      // only their number: much quicker where nothing special is in play

  // Only the walks of the worker on path[0] over the other squares of the path, with obligations enforced.
  void walksAlong(int owner, std::span<const int> path);

 private:
  // --- generate.cpp: phases, set-up, and single actions. `change` is what an action does to the hash.
  void addBasicMovements();
  void specialPhase();
  bool turnIsOrdinary() const;
  void pruneActions(int owner, bool forcePrune);
  void removeDuplicates();
  void placeBuilder();
  void setupActionsEarly();
  void setupActions();
  void placeMazeMark(int lastMark, bool onWorkers);
  void chooseTragicWorker();

  Action& add(ActionType type, int cell, int64_t change, States next);
  void addPassAction() { addPassAction(true, States::END_OF_TURN); }
  void addPassAction(bool isPlayerChange, States next);
  void addSelectWorker(int man, bool isPlayerChange, States next);
  void addResign() { add(ActionType::RESIGN, -1, turn_, States::END_OF_TURN); }
  void addGerasPass() { add(ActionType::GERAS_PASS, -1, turn_, States::GERAS_SKIP_TURN); }
  void addCheloneOption(int coins, States next);

  // --- generate_steps.cpp
  void stepMoves(const Steps& steps, States next);
  void stepUnmoved(const Steps& steps);
  void stepWorker(const Steps& steps, int man, States next);
  States stepNextState(const Steps& steps, int from, int to, States next) const;
  void addMoveAction(int man, int dest, bool isForced, States next, bool isPlayerChange = false);
  void addWithDragged(const Action& step);
  bool addFollowed(Action step, int follower, char joiner);
  void addPlainSteps(int man, const Neighbours& around, uint32_t legal, States next);
  void addWithFollowUps(const Action& move);
  int slide(const Position& after, int from, int direction) const;
  int64_t hashForStep(int from, int to, bool isForced) const;

  // --- generate_extra_moves.cpp
  void extraMoves(const Steps& steps);
  States upOrAny(const Steps& steps) const;
  void pygmalionSwaps(States next);
  void apolloSwaps(const Steps& steps);
  void minotaurPushes(const Steps& steps);
  void sisyphusPushes(const Steps& steps);
  void charonFerries(const Steps& steps);
  void sirenLures(const Steps& steps);
  void jasonPlaces();
  States afterAchillesBuilds(const Steps& steps) const;
  void pandoraOpens();
  void hermesMoves(const Steps& steps);
  void erisMoves(States moveState);

  // --- generate_builds.cpp
  struct BuildPlan;
  void buildMoves(int worker, bool implicitWorker, States next);
  void buildMovesOfAll(States next);
  void buildMovesInternal(int worker, bool implicitWorker, States next);
  void adaptToPower(BuildPlan& plan);
  void adaptNextPhase(BuildPlan& plan) const;
  void adaptToAres(BuildPlan& plan) const;
  void addPlainBuilds(const BuildPlan& plan);
  void addBuilds(const BuildPlan& plan, int cell, bool blockAllowed);
  void addDome(const BuildPlan& plan, int cell);
  int64_t hashForBuild(int cell, int height, int asWorker) const;
  int64_t medusaPetrifications() const;
  void castorPolluxBuilds();
  bool isRemovableBlock(int cell) const;
  void removeBlockMoves(int worker);

  // --- generate_extra_builds.cpp
  void extraBuilds();
  void heliosJumps();
  void cheloneSavesBuild();
  void heraclesBuilds();
  void hecatoncheiresBuilds();

  // --- generate_tokens.cpp: also movable pieces and the wind
  void addToken(int cell, int style, States next = States::END_OF_TURN);
  void mnemosyneUndo();
  void mnemosyneWorkerToken();
  void mnemosyneBuildToken();
  void addMnemosyneToken(int style, int cell, States next);
  void charybdisPlaceToken();
  void talusMoves();
  void caryatidsMoves();
  void khionePlace();
  void oceanusPlace();
  void aeolusWind();

  // --- interference.cpp: what gods do to others
  void nemesisSwap();
  void sisyphusPullDome();
  void odysseusBanishWorker();
  void theseusRemoveWorker();
  void maniaeSelectWorker();
  void medeaRemoveBlocks();
  void oureaActionFilter();
  void gaeaAddWorker();
  void dionysusExtraTurn();
  uint32_t dionysusFlags(int other) const;  // what binds another player's worker in the mover's hand

  // --- What common changes do to the hash
  static int64_t changeHeight(int cell, int before, int after) {
    return KEYS.hashes[before][cell] ^ KEYS.hashes[after][cell];
  }
  static int64_t moveWorker(int owner, int from, int to) { return KEYS.mhashes[owner][from] ^ KEYS.mhashes[owner][to]; }
  int counter() const { return static_cast<int>(flags_ & M_COUNT); }
  int64_t changeCounter(int before, int after) const {
    return KEYS.fhashes[player_][before] ^ KEYS.fhashes[player_][after];
  }

  const Position& g_;
  ActionList& list_;
  const bool ignoreNotUp_;
  const int player_;      // the mover
  const Powers own_;      // and what it plays
  const uint32_t flags_;  // its word
  const int64_t turn_;    // what handing the turn on does to the hash
};

}  // namespace kelvarion
