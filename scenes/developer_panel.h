// The title's developer panel: a small button in the corner opens it.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addDeveloperPanel(runtime::App&);

}  // namespace scenes
