// The stones of the mode selection: small islands that float in the clouds, each with its way to play on it.
#pragma once

#include "runtime/object.h"

namespace scenes {

enum class Stone { kOnline, kLocal, kOdyssey };

// Adds the stone below an object, around its origin, in a space of 10 by 12 units as the camera sees it.
void addStone(runtime::Object& stage, Stone);

}  // namespace scenes
