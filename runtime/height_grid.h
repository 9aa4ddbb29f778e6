// HeightGrid: the highest thing in each cell of a grid, seen from one direction. Seen from the sun it gives soft
// shadows; seen from straight above, and blurred, it tells how much a place is hidden from the sky.
#pragma once

#include <cstdint>
#include <vector>

#include "runtime/math.h"

namespace runtime {

using Vec4 = float __attribute__((vector_size(16)));

class HeightGrid {
 public:
  HeightGrid(int cells, int cellsPerBlock) : cells_(cells), block_(cellsPerBlock) { cover({}, 10, {0, 1, 0}, 0); }

  // Looks at the surroundings of a point. Where nothing stands, the height is `floor`.
  void cover(Vec3 centre, float radius, Vec3 towardsLight, float floor);
  // Draws the part between two corners anew: begin forgets what was there, add takes triangles by their places on the
  // grid, finish blurs the result, by a radius in the world's units, and notes which blocks look different now.
  void begin(Vec2 low, Vec2 high);
  void add(Vec3 a, Vec3 b, Vec3 c);
  void finish(float blur);

  // Cells across, cells down, and the height in the world, by which all that lies on one ray of light is in order.
  Vec3 toGrid(Vec3 world) const { return {dot(world, across_) + shift_.x, dot(world, down_) + shift_.y, world.y}; }
  // Of everything between these corners: the greatest height, and a number that changes with any of it.
  struct Part {
    float highest;
    std::uint64_t version;
  };
  Part part(Vec2 low, Vec2 high) const;

  // Share of the light that arrives: 1 when nothing near is higher.
  float lit(float x, float y, float height) const;
  // The height at a place, between the cells.
  float at(float x, float y) const;

 private:
  const std::vector<float>& blur(float radius);
  int cells_, block_;
  Vec3 across_, down_;
  Vec2 shift_;
  float scale_ = 1, floor_ = 0;
  int left_ = 0, top_ = 0, right_ = 0, bottom_ = 0;  // the part that is drawn anew
  std::vector<float> drawn_, soft_, heights_;
  std::vector<int> blurred_, spare_;
  struct Block {
    float highest = 0;
    std::uint32_t version = 0;
  };
  std::vector<Block> blocks_;
};

inline float HeightGrid::lit(float x, float y, float height) const {
  const float cx = x - 0.5f, cy = y - 0.5f;
  if (!(cx >= 1 && cy >= 1 && cx < float(cells_ - 3) && cy < float(cells_ - 3))) return 1;
  const int ix = int(cx), iy = int(cy);
  const float fx = cx - float(ix), fy = cy - float(iy);
  const Vec4 across{1 - fx, 1, 1, fx}, limit{height, height, height, height}, none{};
  const float down[4] = {1 - fy, 1, 1, fy};
  const float* cell = &heights_[std::size_t(iy - 1) * std::size_t(cells_) + std::size_t(ix - 1)];
  Vec4 sum{};
  for (int i = 0; i < 4; ++i, cell += cells_) {
    Vec4 h;
    __builtin_memcpy(&h, cell, sizeof h);
    sum += (h <= limit ? across : none) * down[i];
  }
  return (sum[0] + sum[1] + sum[2] + sum[3]) * (1 / 9.f);
}

inline float HeightGrid::at(float x, float y) const {
  const float cx = x - 0.5f, cy = y - 0.5f;
  if (!(cx >= 0 && cy >= 0 && cx < float(cells_ - 1) && cy < float(cells_ - 1))) return floor_;
  const int ix = int(cx), iy = int(cy);
  const float fx = cx - float(ix), fy = cy - float(iy);
  const float* cell = &heights_[std::size_t(iy) * std::size_t(cells_) + std::size_t(ix)];
  const float above = cell[0] + (cell[1] - cell[0]) * fx, below = cell[cells_] + (cell[cells_ + 1] - cell[cells_]) * fx;
  return above + (below - above) * fy;
}

}  // namespace runtime
