// Screens that don't exist yet: each says so and leads back.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addUnfinishedScreens(runtime::App&);  // "Odyssey", "CompanionLog"

}  // namespace scenes
