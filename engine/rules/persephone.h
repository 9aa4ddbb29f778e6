// Persephone obliges her opponents to step up if they can. Whether they can is asked before every one of their moves.
#pragma once

#include "engine/rules/steps.h"

namespace kelvarion {

// Can the player go up in the coming move? Notes in the rules what a walk or a leading worker has to heed.
bool canStepUp(const Position& position, int player, StepRules& rules);

// The player may have other ways up than a move of his own workers: then all ways through the turn have to be tried.
bool needPersephonePruning(const Position& position, int player);

}  // namespace kelvarion
