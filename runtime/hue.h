// Colours by hue (0 to 1, once round the circle from red over green and blue), saturation and value.
#pragma once

#include <algorithm>
#include <cmath>

#include "runtime/math.h"

namespace runtime {

struct Hue {
  float hue = 0, saturation = 0, value = 0;
};

inline Color colorOf(Hue h) {
  auto channel = [&](float shift) {
    const float place = (h.hue + shift - std::floor(h.hue + shift)) * 6;
    const float full = std::clamp(std::abs(place - 3) - 1, 0.f, 1.f);
    return h.value * (1 - h.saturation * (1 - full));
  };
  return {channel(0), channel(2 / 3.f), channel(1 / 3.f)};
}

}  // namespace runtime
