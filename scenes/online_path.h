// The picture behind the online panel.
#pragma once

#include "runtime/object.h"

namespace scenes {

inline constexpr float kPathWide = 3840, kPathHigh = 13000;

void addOnlinePath(runtime::Object& content);  // whose box has that size

}  // namespace scenes
