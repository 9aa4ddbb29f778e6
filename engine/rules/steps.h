// Where a worker may step: the rule of one step with everything that any god changes about it.
#pragma once

#include <cstdint>
#include <span>

#include "engine/rules/position.h"

namespace kelvarion {

// What binds all steps of one player in one phase. Made afresh for each player and phase.
struct StepRules {
  bool stepNotDown = false;
  bool stepNotUp = false;
  bool onlyUp = false;        // Persephone: there is a way up, so it must be taken
  bool onlyUpHeroic = false;  // from the second step of a walk on
  bool bellerophonStepPossible = false;
  bool stepAffectedByAphrodite = false;
  bool stepAffectedByHypnus = false;
};

// How a step is meant. Most are plain: to a free square, a heroic climb included.
struct StepOptions {
  bool mustBeEmpty = true;
  bool anyHeight = false;
  bool beHeroic = true;
  bool multiStep = false;  // one of several in a walk
};

// The steps of one player's workers:
//   const Steps steps(position, player);
//   for (int to : steps.moveTopology(man)) if (steps.stepDest(man, to) >= 0) …
class Steps {
 public:
  Steps(const Position& position, int player);                                    // in the phase of the position
  Steps(const Position& position, int player, uint32_t flags, States moveState);  // in another, or with other curses

  // Squares next to the worker on `man`, as far as its directions go; by square for any square it may come to.
  const Neighbours& moveTopology(int man) const;
  const NeighbourTable& moveTopologyType(int man, bool knownToBeMad, uint32_t playerFlags) const;

  int stepDest(int from, int to, StepOptions options = {}) const;  // `to` if the worker may step there, else -1

  // Squares where a worker that may step several times can end.
  uint32_t multiStepWorker(int man) const;

  StepRules rules;

 private:
  const Position& position_;
  int player_;
};

}  // namespace kelvarion
