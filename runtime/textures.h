// The patterns that materials can have. Made at the first use.
#pragma once

#include "runtime/model.h"
#include "runtime/raster.h"

namespace runtime {

const Pattern* patternOf(Texture);  // null for none

}  // namespace runtime
