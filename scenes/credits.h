// The credits.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addCredits(runtime::App&);  // "Credits"

}  // namespace scenes
