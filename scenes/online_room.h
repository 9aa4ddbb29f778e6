// The older online rooms: a match whose opponent is still to come.
#pragma once

#include "runtime/object.h"

namespace scenes {

void addOlderRoom(runtime::Object& screen);  // goes when the match begins

}  // namespace scenes
