// How long animations take: 1 in play, 0 while the tutorial replays its opening (each step then takes one frame).
#pragma once

#include "runtime/app.h"

inline const runtime::PerApp<double> workerSpeed{1}, buildingSpeed{1};
