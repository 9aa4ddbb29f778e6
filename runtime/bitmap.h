// Bitmap: a picture kept as pixels, for what is costly to draw and then only moves, and for what other code fills, as a
// film does. A Picture shows one.
#pragma once

#include <cstdint>
#include <vector>

#include "runtime/math.h"

namespace runtime {

class Bitmap {
 public:
  Bitmap() = default;             // nothing, until it borrows pixels
  Bitmap(int width, int height);  // pixels of its own, all see-through
  Bitmap(Bitmap&&) = default;
  Bitmap& operator=(Bitmap&&) = default;

  // 0xAARRGGBB, row by row from above. Colours are multiplied by their opacity already: half a white is 0x80808080.
  const std::uint32_t* pixels() const { return pixels_; }
  int width() const { return width_; }
  int height() const { return height_; }
  // Pixels from one row to the next.
  int stride() const { return stride_; }
  std::uint32_t* row(int y) { return &own_[std::size_t(y) * std::size_t(stride_)]; }  // of its own pixels

  // Shows somebody else's pixels, all of them opaque, which stay where they are as long as this is shown.
  void borrow(const std::uint32_t* pixels, int width, int height, int stride);
  void changed();  // tell it after each change of the pixels
  std::uint64_t version() const { return version_; }

  // What shows in a part of it, in pixels from the upper left. Beyond its edges it is clear.
  enum Part : std::uint8_t { kClear, kMixed, kSolid };
  Part part(Vec2 low, Vec2 high) const;

 private:
  static constexpr int kBlock = 16;
  std::vector<std::uint32_t> own_;
  std::vector<Part> blocks_;  // none: all of it is solid
  const std::uint32_t* pixels_ = nullptr;
  int width_ = 0, height_ = 0, stride_ = 0, blocksAcross_ = 0;
  std::uint64_t version_ = 0;  // no two states of any bitmaps share one
};

}  // namespace runtime
