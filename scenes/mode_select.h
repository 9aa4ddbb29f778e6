// The mode selection: three stones in the clouds.
#pragma once

#include "runtime/app.h"

namespace scenes {

void addModeSelect(runtime::App&);    // "ModeSelect", with its sprites
void drawCloudsAhead(runtime::App&);  // while another screen rests: they take longest

}  // namespace scenes
