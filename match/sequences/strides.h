// Strides: how each god's workers step, what one sees and hears of it, and what the match remembers.
#pragma once

#include "match/sequences/worker_step.h"

void rememberStep(const WorkerStep&);  // before anybody moves: for powers and challenges

std::vector<Shown> showStep(const WorkerStep&);  // the step, and who is moved with it
// hops[leg], by which a whirlpool or the Harpies carry the worker on.
Shown showLeg(const WorkerStep&, std::size_t leg);
