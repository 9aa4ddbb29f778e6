// Where one waits for an opponent, "MultiplayerWaitingRoom".
#pragma once

#include "runtime/app.h"

namespace scenes {

void addWaitingRoom(runtime::App&);

}  // namespace scenes
