#include "runtime/bitmap.h"

#include <algorithm>
#include <atomic>
#include <cmath>

namespace runtime {

// The rows end with a few clear pixels, and so does the last one, as they are read four by four.
constexpr int kSpare = 8;

Bitmap::Bitmap(int width, int height)
    : own_(std::size_t(width + kSpare) * std::size_t(height + 1) + kSpare),
      pixels_(own_.data()),
      width_(width),
      height_(height),
      stride_(width + kSpare) {
  changed();
}

void Bitmap::borrow(const std::uint32_t* pixels, int width, int height, int stride) {
  own_ = {};
  blocks_ = {};
  pixels_ = pixels;
  width_ = width;
  height_ = height;
  stride_ = stride;
  changed();
}

void Bitmap::changed() {
  static std::atomic<std::uint64_t> last{0};
  version_ = ++last;
  if (own_.empty()) return;
  blocksAcross_ = (width_ + kBlock - 1) / kBlock;
  blocks_.assign(std::size_t(blocksAcross_) * std::size_t((height_ + kBlock - 1) / kBlock), kMixed);
  for (std::size_t i = 0; i < blocks_.size(); ++i) {
    const int left = int(i) % blocksAcross_ * kBlock, top = int(i) / blocksAcross_ * kBlock;
    std::uint32_t any = 0, all = ~0u;
    for (int y = top; y < std::min(top + kBlock, height_); ++y)
      for (int x = left; x < std::min(left + kBlock, width_); ++x) {
        any |= row(y)[x];
        all &= row(y)[x];
      }
    blocks_[i] = any >> 24 == 0 ? kClear : all >> 24 == 255 ? kSolid : kMixed;
  }
}

Bitmap::Part Bitmap::part(Vec2 low, Vec2 high) const {
  if (!pixels_ || high.x <= 0 || high.y <= 0 || low.x >= float(width_) || low.y >= float(height_)) return kClear;
  const bool inside = low.x >= 0 && low.y >= 0 && high.x <= float(width_) && high.y <= float(height_);
  if (blocks_.empty()) return inside ? kSolid : kMixed;
  const int left = int(std::max(low.x, 0.f)) / kBlock, top = int(std::max(low.y, 0.f)) / kBlock;
  const int right = int(std::min(std::ceil(high.x), float(width_)) - 1) / kBlock,
            bottom = int(std::min(std::ceil(high.y), float(height_)) - 1) / kBlock;
  bool clear = true, solid = inside;
  for (int y = top; y <= bottom && (clear || solid); ++y)
    for (int x = left; x <= right; ++x) {
      const Part block = blocks_[std::size_t(y * blocksAcross_ + x)];
      clear = clear && block == kClear;
      solid = solid && block == kSolid;
    }
  return clear ? kClear : solid ? kSolid : kMixed;
}

}  // namespace runtime
