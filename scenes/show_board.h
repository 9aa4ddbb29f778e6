// A board to look at, with a few towers and workers. It turns when dragged.
#pragma once

#include "runtime/app.h"

namespace scenes {

void buildShowBoard(runtime::App&);

}  // namespace scenes
