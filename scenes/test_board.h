// The developers' test board for the earlier computer player.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addTestBoard(runtime::App&);  // as "MenuMultiplayer2"; needs the templates of the match scene

}  // namespace scenes
