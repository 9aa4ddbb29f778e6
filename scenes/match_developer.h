// What developers have in a match: another way out, and the replayer of match logs.
#pragma once

#include "runtime/object.h"

namespace scenes {

void addDeveloperControls(runtime::Object& screen);

}  // namespace scenes
