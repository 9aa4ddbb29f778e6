// The gods that the companion has drawn for a game on the table: both of them, and the way back.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addCompanionVersus(runtime::App&);

}  // namespace scenes
