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

inline Hue hueOf(Color c) {
  const float most = std::max({c.r, c.g, c.b}), span = most - std::min({c.r, c.g, c.b});
  if (span <= 0) return {0, 0, most};
  const float sixths = most == c.r ? (c.g - c.b) / span : most == c.g ? 2 + (c.b - c.r) / span : 4 + (c.r - c.g) / span;
  return {sixths < 0 ? sixths / 6 + 1 : sixths / 6, span / most, most};
}

}  // namespace runtime
