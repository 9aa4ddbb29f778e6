#include "runtime/textures.h"

#include <algorithm>
#include <array>

namespace runtime {

namespace {

constexpr int kSize = Pattern::kSize;

float chanceAt(unsigned x, unsigned y, unsigned seed) {
  unsigned h = x * 374761393u + y * 668265263u + seed * 2246822519u;
  h = (h ^ h >> 13) * 1274126177u;
  return float((h ^ h >> 16) & 0xFFFF) / 65535.f;
}

// Smooth chance values on a grid of so many cells, which closes at the edges. 0 to 1.
float noise(float x, float y, int cellsX, int cellsY, unsigned seed) {
  x *= float(cellsX) / kSize;
  y *= float(cellsY) / kSize;
  const int ix = int(x), iy = int(y);
  auto smooth = [](float t) { return t * t * (3 - 2 * t); };
  const float fx = smooth(x - float(ix)), fy = smooth(y - float(iy));
  auto at = [&](int i, int j) { return chanceAt(unsigned((ix + i) % cellsX), unsigned((iy + j) % cellsY), seed); };
  return mix(mix(at(0, 0), at(1, 0), fx), mix(at(0, 1), at(1, 1), fx), fy);
}

float layered(float x, float y, int cells, unsigned seed) {
  float sum = 0, weight = 0.5f;
  for (int i = 0; i < 4; ++i, weight /= 2, cells *= 2) sum += weight * noise(x, y, cells, cells, seed + unsigned(i));
  return sum / 0.9375f;
}

template <class Value>
Pattern made(Value value) {
  Pattern pattern;
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x)
      pattern.values[std::size_t(y * kSize + x)] = std::int8_t(127 * std::clamp(value(float(x), float(y)), -1.f, 1.f));
  return pattern;
}

// Bright lines where two slow noises meet, as light draws them on water.
float lines(float x, float y, int cellsX, int cellsY, unsigned seed, float width) {
  const float d = std::abs(noise(x, y, cellsX, cellsY, seed) - noise(x, y, cellsX + 1, cellsY + 1, seed + 7));
  return std::max(0.f, 1 - d / width);
}

}  // namespace

const Pattern* patternOf(Texture texture) {
  static const std::array<Pattern, 4> all{
      made([](float x, float y) {
        const float vein = lines(x, y, 5, 4, 3, 0.02f) * 0.5f;
        return (layered(x, y, 8, 1) - 0.5f) * 1.6f - vein + (chanceAt(unsigned(x), unsigned(y), 5) - 0.5f) * 0.25f;
      }),
      made([](float x, float y) {
        return (layered(x, y, 10, 11) - 0.5f) * 1.4f + (noise(x, y, 128, 64, 12) - 0.5f) * 0.9f;
      }),
      made([](float x, float y) {
        return lines(x, y, 6, 14, 21, 0.10f) * 0.6f + lines(x, y, 11, 24, 23, 0.08f) * 0.4f +
               (layered(x, y, 4, 25) - 0.5f) * 0.5f - 0.15f;
      }),
      made([](float x, float y) { return lines(x, y, 8, 6, 31, 0.16f) * 1.4f + layered(x, y, 8, 33) - 1; })};
  return texture == Texture::kNone ? nullptr : &all[std::size_t(texture) - 1];
}

}  // namespace runtime
