// The scene of a match on one device.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addMatchScene(runtime::App&);  // with all its templates and sprites, as "MenuMultiplayer"

}  // namespace scenes
