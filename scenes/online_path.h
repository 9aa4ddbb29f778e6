// The picture behind the online panel.
#pragma once

#include "runtime/painter.h"

namespace scenes {

inline constexpr float kPathWide = 3840, kPathHigh = 13000, kClimb = 10078.36f;  // the view rises by the last one

void drawOnlinePath(runtime::Painter&, runtime::Rect, runtime::Color tint);

}  // namespace scenes
