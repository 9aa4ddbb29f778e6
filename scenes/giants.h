// The two giants who play on the title's island, as models of clay. One unit is half a head.
#pragma once

#include "runtime/object.h"

namespace scenes {

void addPoseidon(runtime::Object& parent, bool eyesClosed = false);
void addPoseidonsHand(runtime::Object& parent);  // from the elbow, which is its origin, with a dome between its fingers
void addAphrodite(runtime::Object& parent, bool eyesClosed = false);

}  // namespace scenes
