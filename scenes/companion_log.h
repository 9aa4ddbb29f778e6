// The companion's log of matches, "CompanionLog".
#pragma once

#include "runtime/app.h"

namespace scenes {

void addCompanionLog(runtime::App&);

}  // namespace scenes
