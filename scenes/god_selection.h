// The god selection. Its canvas has 3840 units in width, and a strip of five columns of 1280: player 1 sees the first
// three, player 2 the last three, and the tiles in the middle are both players'.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addGodSelection(runtime::App&);

}  // namespace scenes
