// Where a worker may step: the rule of one step with everything that any god changes about it.
#pragma once

#include <cstdint>
#include <span>

#include "engine/rules/position.h"

namespace kelvarion {

class ActionList;

// What binds all steps of one player in one phase.
struct StepRules {
  bool stepNotDown = false;
  bool stepNotUp = false;
  bool onlyUp = false;        // there is a way up, and Persephone wants it taken
  bool onlyUpHeroic = false;  // the same from the second step of a walk on
  bool bellerophonStepPossible = false;
  bool stepAffectedByAphrodite = false;
  bool stepAffectedByHypnus = false;
  int8_t leader = -1;  // the only way up: this worker leaves, and the other one follows into its square
};

// `flags` are usually the player's own word, and the phase that of the position.
StepRules prepareForStep(const Position& position, int player, uint32_t flags, States moveState,
                         bool ignoreNotUp = false);

// How a step is meant. Most are plain: to a free square, a heroic climb included.
struct StepOptions {
  bool mustBeEmpty = true;
  bool anyHeight = false;
  bool beHeroic = true;
  bool multiStep = false;  // one of several in a walk
};

// The steps that a player's workers, or others in the player's hand, may take:
//   const Steps steps(position, player);
//   for (int to : steps.moveTopology(man)) if (steps.stepDest(man, to) >= 0) …
class Steps {
 public:
  Steps(const Position& position, int player);  // in the position's phase
  Steps(const Position& position, int player, const StepRules& stepRules)
      : rules(stepRules), position_(&position), player_(player) {}

  // The squares next to `man` in the directions that the worker there may use; by square for wherever it may come.
  const Neighbours& moveTopology(int man) const;
  const NeighbourTable& moveTopologyType(int man, bool knownToBeMad, uint32_t playerFlags) const;

  int stepDest(int from, int to, StepOptions options = {}) const;  // `to` if the worker may step there, else -1
  bool canStep(int from, int to, bool mustBeEmpty) const { return stepDest(from, to, {mustBeEmpty}) >= 0; }

  // All squares of a set to which the worker on `from` may step: the rule of stepDest for many squares at once.
  uint32_t stepSquares(int from, uint32_t squares, bool beHeroic = true) const;

  uint32_t multiStepWorker(int man) const;  // where a worker that may step several times can end

  const Position& position() const { return *position_; }
  int player() const { return player_; }

  StepRules rules;

 private:
  const Position* position_;
  int player_;
};

}  // namespace kelvarion
