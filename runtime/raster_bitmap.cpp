// The raster's bitmaps: pixels that are shown moved, turned, scaled, tinted and faded.
#include <cmath>
#include <cstring>

#include "runtime/bitmap.h"
#include "runtime/raster_tile.h"

namespace runtime {

namespace {

using Short8 = std::uint16_t __attribute__((vector_size(16)));  // two pixels with room to count

Short8 alike(std::uint16_t v) { return Short8{v, v, v, v, v, v, v, v}; }
Byte16 load(const std::uint32_t* pixels) {
  Byte16 four;
  std::memcpy(&four, pixels, sizeof four);
  return four;
}
Short8 lower(Byte16 four) {
  const Byte16 order{0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23};
  return reinterpret_cast<Short8>(__builtin_shuffle(four, Byte16{}, order));
}
Short8 upper(Byte16 four) {
  const Byte16 order{8, 16, 9, 17, 10, 18, 11, 19, 12, 20, 13, 21, 14, 22, 15, 23};
  return reinterpret_cast<Short8>(__builtin_shuffle(four, Byte16{}, order));
}
Byte16 joined(Short8 low, Short8 high) {
#ifdef __SSE2__
  return reinterpret_cast<Byte16>(_mm_packus_epi16(reinterpret_cast<__m128i>(low), reinterpret_cast<__m128i>(high)));
#else
  const Byte16 order{0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 30};
  return __builtin_shuffle(reinterpret_cast<Byte16>(low), reinterpret_cast<Byte16>(high), order);
#endif
}
// Both 0 to 256; the product as well.
Short8 times(Short8 values, Short8 share) { return (values * share + alike(128)) >> 8; }

// What the bitmap shows along a part of a row: its own pixels where they fit, else mixed from four neighbours each in
// sixteenths. May write up to three pixels too many.
const std::uint32_t* pixelsAlong(const Raster::Paint& paint, float x, float y, int count, std::uint32_t* line) {
  const Bitmap& b = *paint.bitmap;
  const float u = x * paint.boxX.x + y * paint.boxX.y + paint.boxX.z - 0.5f,
              v = x * paint.boxY.x + y * paint.boxY.y + paint.boxY.z - 0.5f;
  const float perU = paint.boxX.x, perV = paint.boxY.x;
  const int wide = (count + 3) & ~3;
  if (std::abs(perU - 1) < 1e-4f && std::abs(perV) < 1e-4f) {
    const int sixteenthsX = int(std::floor(u * 16 + 0.5f)), sixteenthsY = int(std::floor(v * 16 + 0.5f));
    const int left = sixteenthsX >> 4, top = sixteenthsY >> 4;
    const bool own = b.stride() > b.width() + 4;
    const bool inside = left >= 0 && top >= 0 && top < b.height() && left + count <= b.width();
    const int partX = sixteenthsX & 15, partY = sixteenthsY & 15;
    const std::uint32_t* from = b.pixels() + std::ptrdiff_t(top) * b.stride() + left;
    if (inside && partX == 0 && partY == 0 && left + wide <= (own ? b.stride() : b.width())) return from;
    if (inside && top + 1 < b.height() && left + wide < b.width()) {
      const Short8 a1 = alike(std::uint16_t((16 - partX) * (16 - partY))), b1 = alike(std::uint16_t(partX * (16 - partY))),
                   a2 = alike(std::uint16_t((16 - partX) * partY)), b2 = alike(std::uint16_t(partX * partY));
      const std::uint32_t* below = from + b.stride();
      for (int i = 0; i < wide; i += 4) {
        const Byte16 p = load(from + i), q = load(from + i + 1), r = load(below + i), s = load(below + i + 1);
        const Short8 low = (lower(p) * a1 + lower(q) * b1 + lower(r) * a2 + lower(s) * b2 + alike(128)) >> 8,
                     high = (upper(p) * a1 + upper(q) * b1 + upper(r) * a2 + upper(s) * b2 + alike(128)) >> 8;
        const Byte16 four = joined(low, high);
        std::memcpy(line + i, &four, sizeof four);
      }
      return line;
    }
  }
  const float lastU = float(b.width() - 1), lastV = float(b.height() - 1);
  for (int i = 0; i < count; ++i) {
    const float pu = std::clamp(u + float(i) * perU, 0.f, lastU), pv = std::clamp(v + float(i) * perV, 0.f, lastV);
    const int sixteenthsX = int(pu * 16 + 0.5f), sixteenthsY = int(pv * 16 + 0.5f);
    const int left = sixteenthsX >> 4, top = sixteenthsY >> 4, partX = sixteenthsX & 15, partY = sixteenthsY & 15;
    const std::uint32_t* p = b.pixels() + std::ptrdiff_t(top) * b.stride() + left;
    const std::uint32_t* below = partY ? p + b.stride() : p;
    const int next = partX ? 1 : 0;
    const auto a1 = std::uint32_t((16 - partX) * (16 - partY)), b1 = std::uint32_t(partX * (16 - partY)),
               a2 = std::uint32_t((16 - partX) * partY), b2 = std::uint32_t(partX * partY);
    auto two = [&](int shift) {  // channels at once
      const std::uint32_t mask = 0xFF00FF;
      return (((p[0] >> shift & mask) * a1 + (p[next] >> shift & mask) * b1 + (below[0] >> shift & mask) * a2 +
               (below[next] >> shift & mask) * b2 + 0x800080) >> 8) & mask;
    };
    line[i] = two(0) | two(8) << 8;
  }
  return line;
}

void turnGray(std::uint32_t* pixels, int count, float gray) {
  for (int i = 0; i < count; ++i) {
    const Vec4 own = unpack(pixels[i]);
    const float light = 0.3f * own[2] + 0.59f * own[1] + 0.11f * own[0];
    const Vec4 mixed = own + (runtime::all(light) - own) * gray + 0.5f;
    pixels[i] = (pack(mixed) & 0xFFFFFF) | (pixels[i] & 0xFF000000u);
  }
}

}  // namespace

// What a bitmap does to a whole tile.
Raster::Cover Raster::coverOf(const Shape& shape, int left, int top) const {
  const Paint& paint = shape.paint;
  const int right = std::min(left + kWide, width_), bottom = std::min(top + kHigh, height_);
  const Vec2 middle{float(left + right) / 2, float(top + bottom) / 2};
  const Vec2 half{float(right - left) / 2, float(bottom - top) / 2};
  const Vec2 at{middle.x * paint.boxX.x + middle.y * paint.boxX.y + paint.boxX.z,
                middle.x * paint.boxY.x + middle.y * paint.boxY.y + paint.boxY.z};
  const Vec2 reach{half.x * std::abs(paint.boxX.x) + half.y * std::abs(paint.boxX.y),
                   half.x * std::abs(paint.boxY.x) + half.y * std::abs(paint.boxY.y)};
  const Bitmap& b = *paint.bitmap;
  const Bitmap::Part part = b.part(at - reach - Vec2{0.5f, 0.5f}, at + reach + Vec2{0.5f, 0.5f});
  if (part == Bitmap::kClear) return Cover::kNone;
  if (part != Bitmap::kSolid || paint.from[3] < 1 || shape.depth.tested) return Cover::kSome;
  if (left < shape.left || top < shape.top || right > shape.right || bottom > shape.bottom) return Cover::kSome;
  const float round = paint.boxRadius;
  const bool beside = at.x - reach.x < round || at.x + reach.x > float(b.width()) - round;
  const bool above = at.y - reach.y < round || at.y + reach.y > float(b.height()) - round;
  return beside && above && round > 0 ? Cover::kSome : Cover::kWhole;
}

void Raster::paintBitmap(const Shape& shape, const Area& area, int y, int from, int to, const Scratch& s) {
  const Paint& paint = shape.paint;
  // The share of each pixel within the edges; most rows lie inside as a whole.
  alignas(16) std::uint16_t inside[kWide + 4];
  const bool whole = s.coverTo[y] <= 1 && std::abs(s.cover[y][0]) > 0.999f;
  if (!whole) {
    float sum = 0;
    for (int x = 0; x < to; ++x) {
      if (x < s.coverTo[y]) sum += s.cover[y][x];
      inside[x] = std::uint16_t(std::min(std::abs(sum), 1.f) * 256 + 0.5f);
    }
    while (from < to && inside[from] == 0) ++from;
    while (from < to && inside[to - 1] == 0) --to;
  }
  if (shape.depth.tested)
    for (int x = from; x < to; ++x) {
      const float px = float(area.left + x) + 0.5f, py = float(area.top + y) + 0.5f;
      const Vec3 plane = shape.depth.plane;
      const float seen = s.seen(x, y, px * plane.x + (plane.y * py + plane.z));
      inside[x] = std::uint16_t(seen * (whole ? 256.f : float(inside[x])));
    }
  if (from >= to) return;

  alignas(16) std::uint32_t line[kWide + 4];
  const std::uint32_t* pixels =
      pixelsAlong(paint, float(area.left + from) + 0.5f, float(area.top + y) + 0.5f, to - from, line);
  if (paint.gray > 0) {
    if (pixels != line) std::memcpy(line, pixels, std::size_t(to - from) * 4);
    turnGray(line, to - from, paint.gray);
    pixels = line;
  }
  // Shares of blue, green, red and opacity, each 0 to 256.
  std::uint16_t tint[4];
  for (int i = 0; i < 4; ++i) {
    const float share = std::clamp(i < 3 ? paint.from[i] / 255 : 1.f, 0.f, 1.f) * std::clamp(paint.from[3], 0.f, 1.f);
    tint[i] = std::uint16_t(share * 256 + 0.5f);
  }
  const bool plain = tint[0] == 256 && tint[1] == 256 && tint[2] == 256 && tint[3] == 256;
  const Short8 tints{tint[0], tint[1], tint[2], tint[3], tint[0], tint[1], tint[2], tint[3]};
  const bool covered = whole && !shape.depth.tested;
  std::uint32_t* row = area.row(y) + from;
  const int count = to - from;
  for (int x = 0; x < count; x += 4) {
    std::uint32_t last[4] = {}, *target = row + x;
    const int left = std::min(count - x, 4);
    Byte16 four = load(pixels + x);
    const auto words = reinterpret_cast<Int4>(four);
    const std::uint32_t any = std::uint32_t(words[0] | words[1] | words[2] | words[3]),
                        every = std::uint32_t(words[0] & words[1] & words[2] & words[3]);
    if (any >> 24 == 0) continue;
    if (every >> 24 != 255 || !plain || !covered) {
      Byte16 under;
      if (left == 4) {
        under = load(target);
      } else {
        std::memcpy(last, target, std::size_t(left) * 4);
        under = load(last);
      }
      Short8 low = lower(four), high = upper(four);
      if (!plain) {
        low = times(low, tints);
        high = times(high, tints);
      }
      if (!covered) {
        const std::uint16_t* in = inside + from + x;
        low = times(low, Short8{in[0], in[0], in[0], in[0], in[1], in[1], in[1], in[1]});
        high = times(high, Short8{in[2], in[2], in[2], in[2], in[3], in[3], in[3], in[3]});
      }
      auto over = [](Short8 above, Short8 below) {
        const Short8 opacity = __builtin_shuffle(above, Short8{3, 3, 3, 3, 7, 7, 7, 7});
        return above + times(below, alike(256) - opacity - (opacity >> 7));
      };
      four = joined(over(low, lower(under)), over(high, upper(under)));
    }
    std::memcpy(target, &four, std::size_t(left) * 4);
  }
}

}  // namespace runtime
