#include "runtime/height_grid.h"

#include <algorithm>

namespace runtime {

void HeightGrid::cover(Vec3 centre, float radius, Vec3 towardsLight, float floor) {
  const Vec3 light = unit(towardsLight);
  scale_ = float(cells_) / (2 * radius);
  const Vec3 side = std::abs(light.y) > 0.99f ? Vec3{1, 0, 0} : unit(cross({0, 1, 0}, light));
  across_ = side * scale_;
  down_ = cross(light, side) * scale_;
  const float middle = float(cells_) / 2;
  shift_ = {middle - dot(centre, across_), middle - dot(centre, down_)};
  floor_ = floor;
  const auto blocks = std::size_t((cells_ + block_ - 1) / block_);
  blocks_.resize(blocks * blocks);
  drawn_.assign(std::size_t(cells_) * std::size_t(cells_), floor_);
  heights_ = drawn_;
  for (Block& block : blocks_) block = {floor_, block.version + 1};
}

void HeightGrid::begin(Vec2 low, Vec2 high) {
  auto cell = [&](float at) { return int(std::clamp(at, 0.f, float(cells_))); };
  left_ = cell(low.x);
  top_ = cell(low.y);
  right_ = cell(high.x + 1);
  bottom_ = cell(high.y + 1);
  for (int y = top_; y < bottom_; ++y) {
    const auto row = drawn_.begin() + std::ptrdiff_t(y) * cells_;
    std::fill(row + left_, row + std::max(left_, right_), floor_);
  }
}

void HeightGrid::add(Vec3 a, Vec3 b, Vec3 c) {
  const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
  if (std::abs(area) < 1e-6f) return;
  const float perX = ((b.z - a.z) * (c.y - a.y) - (c.z - a.z) * (b.y - a.y)) / area;
  const float perY = ((c.z - a.z) * (b.x - a.x) - (b.z - a.z) * (c.x - a.x)) / area;
  if (b.y < a.y) std::swap(a, b);
  if (c.y < a.y) std::swap(a, c);
  if (c.y < b.y) std::swap(b, c);
  const int first = std::max(top_, int(std::ceil(a.y - 0.5f))),
            last = std::min(bottom_ - 1, int(std::floor(c.y - 0.5f)));
  for (int y = first; y <= last; ++y) {
    const float middle = float(y) + 0.5f;
    const float along = a.x + (c.x - a.x) * (middle - a.y) / (c.y - a.y);
    const bool upper = middle < b.y;
    const Vec3 &from = upper ? a : b, &to = upper ? b : c;
    const float other = to.y > from.y ? from.x + (to.x - from.x) * (middle - from.y) / (to.y - from.y) : from.x;
    const int left = std::max(left_, int(std::ceil(std::min(along, other) - 0.5f)));
    const int right = std::min(right_ - 1, int(std::floor(std::max(along, other) - 0.5f)));
    float* row = &drawn_[std::size_t(y) * std::size_t(cells_)];
    const float start = a.z + perY * (middle - a.y) + perX * (0.5f - a.x);
    for (int x = left; x <= right; ++x) row[x] = std::max(row[x], start + perX * float(x));
  }
}

const std::vector<float>& HeightGrid::blur(float radius) {
  const int reach = std::max(1, int(radius * scale_ / 2 + 0.5f)), n = cells_, width = 2 * reach + 1;
  // In whole numbers, as running sums of others would carry tiny errors into rows where nothing has changed.
  constexpr float fine = 4096;
  blurred_.resize(drawn_.size());
  spare_.resize(drawn_.size());
  for (std::size_t i = 0; i < drawn_.size(); ++i) blurred_[i] = int(std::clamp(drawn_[i], -1e4f, 1e4f) * fine);
  // Along rows, written as columns: four rounds blur both ways twice, which is smooth enough.
  for (int round = 0; round < 4; ++round) {
    for (int y = 0; y < n; ++y) {
      const int* row = &blurred_[std::size_t(y) * std::size_t(n)];
      auto at = [&](int x) { return row[std::clamp(x, 0, n - 1)]; };
      int sum = 0;
      for (int x = -reach; x < reach; ++x) sum += at(x);
      for (int x = 0; x < n; ++x) {
        sum += at(x + reach);
        spare_[std::size_t(x) * std::size_t(n) + std::size_t(y)] = sum / width;
        sum -= at(x - reach);
      }
    }
    blurred_.swap(spare_);
  }
  soft_.resize(drawn_.size());
  for (std::size_t i = 0; i < soft_.size(); ++i) soft_[i] = float(blurred_[i]) / fine;
  return soft_;
}

void HeightGrid::finish(float radius) {
  const std::vector<float>& now = radius > 0 ? blur(radius) : drawn_;
  // Blurred, it changes beyond the part that was drawn.
  const int reach = radius > 0 ? cells_ : 0, last = (cells_ - 1) / block_;
  const int left = std::max(left_ - reach, 0) / block_, right = std::min((right_ + reach) / block_, last);
  const int top = std::max(top_ - reach, 0) / block_, bottom = std::min((bottom_ + reach) / block_, last);
  for (int by = top; by <= bottom; ++by)
    for (int bx = left; bx <= right; ++bx) {
      Block& block = blocks_[std::size_t(by * (last + 1) + bx)];
      bool same = true;
      float highest = floor_;
      for (int y = by * block_; y < std::min(cells_, (by + 1) * block_); ++y) {
        const auto start = now.begin() + std::ptrdiff_t(y) * cells_ + bx * block_;
        const auto end = start + std::min(block_, cells_ - bx * block_);
        const auto before = heights_.begin() + (start - now.begin());
        same = same && std::equal(start, end, before);
        std::copy(start, end, before);
        for (auto h = start; h != end; ++h) highest = std::max(highest, *h);
      }
      block.highest = highest;
      if (!same) ++block.version;
    }
}

HeightGrid::Part HeightGrid::part(Vec2 low, Vec2 high) const {
  const int across = (cells_ + block_ - 1) / block_;
  // In this order of the words, what is no number becomes one.
  auto block = [&](float cell) { return int(std::max(0.f, std::min(float(cells_ - 1), cell))) / block_; };
  const int left = block(low.x - 2), right = block(high.x + 2), top = block(low.y - 2), bottom = block(high.y + 2);
  Part sum{floor_, 0};
  for (int y = top; y <= bottom; ++y)
    for (int x = left; x <= right; ++x) {
      const Block& b = blocks_[std::size_t(y * across + x)];
      sum.highest = std::max(sum.highest, b.highest);
      sum.version += b.version;  // they only grow, so the sum tells every change
    }
  return sum;
}

}  // namespace runtime
