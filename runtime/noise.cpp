#include "runtime/noise.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace runtime {

// Perlin's: each corner of the grid has a slope of its own, and the four around a place are mixed.
float noise(float x, float y) {
  const float left = std::floor(x), low = std::floor(y);
  const float dx = x - left, dy = y - low;
  // Large places wrap round, as a number beyond what an integer holds can't be turned into one.
  const int column = int(std::fmod(left, 65536.f)), row = int(std::fmod(low, 65536.f));
  auto corner = [&](int i, int j) {
    std::uint32_t hash = std::uint32_t(column + i) * 0x9E3779B1u ^ std::uint32_t(row + j) * 0x85EBCA77u;
    hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
    hash = (hash ^ hash >> 12) * 0x297A2D39u;
    const float angle = float(hash >> 8) / float(1 << 24) * 2 * std::numbers::pi_v<float>;
    return std::cos(angle) * (dx - float(i)) + std::sin(angle) * (dy - float(j));
  };
  auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
  const float u = ease(dx), v = ease(dy);
  auto between = [](float from, float to, float share) { return from + (to - from) * share; };
  const float lower = between(corner(0, 0), corner(1, 0), u), upper = between(corner(0, 1), corner(1, 1), u);
  return std::clamp(0.5f + between(lower, upper, v) * std::numbers::sqrt2_v<float> / 2, 0.f, 1.f);
}

}  // namespace runtime
