// The older online rooms: a match whose opponent is still to come.
#pragma once

#include "runtime/object.h"

namespace scenes {

void addOlderRoom(runtime::Object& screen);  // goes by itself as soon as both are there

}  // namespace scenes
