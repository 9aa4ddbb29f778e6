// The older set-up screen, "SelectPlayers".
#pragma once

#include "runtime/app.h"

namespace scenes {

void addSelectPlayers(runtime::App&);

}  // namespace scenes
