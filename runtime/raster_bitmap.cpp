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
#ifdef __SSE2__  // one instruction each, which the compiler doesn't always find by itself
Short8 lower(Byte16 four) {
  return reinterpret_cast<Short8>(_mm_unpacklo_epi8(reinterpret_cast<__m128i>(four), __m128i{}));
}
Short8 upper(Byte16 four) {
  return reinterpret_cast<Short8>(_mm_unpackhi_epi8(reinterpret_cast<__m128i>(four), __m128i{}));
}
Byte16 joined(Short8 low, Short8 high) {
  return reinterpret_cast<Byte16>(_mm_packus_epi16(reinterpret_cast<__m128i>(low), reinterpret_cast<__m128i>(high)));
}
Byte16 loadTwo(const std::uint32_t* pixels) {
  return reinterpret_cast<Byte16>(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(pixels)));
}
#else
Short8 lower(Byte16 four) {
  return reinterpret_cast<Short8>(
      __builtin_shufflevector(four, Byte16{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23));
}
Short8 upper(Byte16 four) {
  return reinterpret_cast<Short8>(
      __builtin_shufflevector(four, Byte16{}, 8, 16, 9, 17, 10, 18, 11, 19, 12, 20, 13, 21, 14, 22, 15, 23));
}
Byte16 joined(Short8 low, Short8 high) {
  return __builtin_shufflevector(reinterpret_cast<Byte16>(low), reinterpret_cast<Byte16>(high), 0, 2, 4, 6, 8, 10, 12,
                                 14, 16, 18, 20, 22, 24, 26, 28, 30);
}
Byte16 loadTwo(const std::uint32_t* pixels) {
  Byte16 two{};
  std::memcpy(&two, pixels, 8);
  return two;
}
#endif
// Both 0 to 256; the product as well.
Short8 times(Short8 values, Short8 share) { return (values * share + alike(128)) >> 8; }

// What a bitmap shows along a part of a row, mixed from four neighbours each in sixteenths. May write up to three
// pixels too many.
class Sampler {
 public:
  Sampler(const Raster::Paint& paint, float x, float y, int count)
      : b_(*paint.bitmap),
        u_(x * paint.boxX.x + y * paint.boxX.y + paint.boxX.z - 0.5f),
        v_(x * paint.boxY.x + y * paint.boxY.y + paint.boxY.z - 0.5f),
        perU_(paint.boxX.x),
        perV_(paint.boxY.x),
        count_(count),
        wide_((count + 3) & ~3) {}

  const std::uint32_t* pixels(std::uint32_t* line) const {
    if (std::abs(perU_ - 1) < 1e-4f && std::abs(perV_) < 1e-4f) {
      if (const std::uint32_t* own = shifted(line)) return own;
    } else if (turned(line)) {
      return line;
    }
    atEdge(line);
    return line;
  }

 private:
  // Upright and in its own size: one mixture for all, or the pixels themselves. Null: it ends on the way.
  const std::uint32_t* shifted(std::uint32_t* line) const {
    const int x = int(std::floor(u_ * 16 + 0.5f)), y = int(std::floor(v_ * 16 + 0.5f));
    const int left = x >> 4, top = y >> 4, partX = x & 15, partY = y & 15;
    if (left < 0 || top < 0 || top >= b_.height() || left + count_ > b_.width()) return nullptr;
    const std::uint32_t* from = b_.pixels() + std::ptrdiff_t(top) * b_.stride() + left;
    if (partX == 0 && partY == 0 && left + wide_ <= b_.stride()) return from;
    if (top + 1 >= b_.height() || left + wide_ >= b_.width()) return nullptr;
    const auto share = [](int part) { return alike(std::uint16_t(part)); };
    const Short8 shares[4] = {share((16 - partX) * (16 - partY)), share(partX * (16 - partY)),
                              share((16 - partX) * partY), share(partX * partY)};
    for (int i = 0; i < wide_; i += 4) {
      Short8 low = alike(128), high = low;
      for (int k = 0; k < 4; ++k) {
        const Byte16 four = load(from + i + (k & 1) + (k < 2 ? 0 : b_.stride()));
        low += lower(four) * shares[k];
        high += upper(four) * shares[k];
      }
      const Byte16 made = joined(low >> 8, high >> 8);
      std::memcpy(line + i, &made, sizeof made);
    }
    return line;
  }

  // Turned or scaled: each pixel by itself, in fixed point. False: it ends on the way.
  bool turned(std::uint32_t* line) const {
    const float endU = u_ + perU_ * float(wide_ - 1), endV = v_ + perV_ * float(wide_ - 1);
    if (!(std::min(u_, endU) >= 0.1f && std::min(v_, endV) >= 0.1f && std::max(u_, endU) < float(b_.width()) - 1.1f &&
          std::max(v_, endV) < float(b_.height()) - 1.1f))
      return false;
    const int stepU = int(std::lround(perU_ * 65536)), stepV = int(std::lround(perV_ * 65536));
    int u = int(std::lround(u_ * 65536)) + 2048, v = int(std::lround(v_ * 65536)) + 2048;
    auto next = [&] {  // in the lower half; the upper one is left over
      const std::uint32_t* from = b_.pixels() + std::ptrdiff_t(v >> 16) * b_.stride() + (u >> 16);
      const int partY = v >> 12 & 15;
      const Short8 mixed = (two(from) * kShares.upper[partY] + two(from + b_.stride()) * kShares.lower[partY]) *
                           kShares.across[u >> 12 & 15];
      u += stepU;
      v += stepV;
      return (mixed + __builtin_shufflevector(mixed, mixed, 4, 5, 6, 7, 0, 1, 2, 3) + alike(128)) >> 8;
    };
    for (int i = 0; i < wide_; i += 4) {
      const Short8 a = next(), b = next(), c = next(), d = next();
      const Byte16 made = joined(__builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11),
                                 __builtin_shufflevector(c, d, 0, 1, 2, 3, 8, 9, 10, 11));
      std::memcpy(line + i, &made, sizeof made);
    }
    return true;
  }

  // Beyond the edges the last pixel goes on.
  void atEdge(std::uint32_t* line) const {
    const float lastU = float(b_.width() - 1), lastV = float(b_.height() - 1);
    for (int i = 0; i < count_; ++i) {
      const int x = int(std::clamp(u_ + float(i) * perU_, 0.f, lastU) * 16 + 0.5f),
                y = int(std::clamp(v_ + float(i) * perV_, 0.f, lastV) * 16 + 0.5f);
      const auto partX = std::uint32_t(x & 15), partY = std::uint32_t(y & 15);
      const std::uint32_t* p = b_.pixels() + std::ptrdiff_t(y >> 4) * b_.stride() + (x >> 4);
      const std::uint32_t *q = partX ? p + 1 : p, *r = partY ? p + b_.stride() : p, *s = partX ? r + 1 : r;
      auto channels = [&](int shift) {  // two at once
        auto of = [&](const std::uint32_t* pixel) { return *pixel >> shift & 0xFF00FF; };
        const std::uint32_t upper = of(p) * (16 - partX) + of(q) * partX, low = of(r) * (16 - partX) + of(s) * partX;
        return (upper * (16 - partY) + low * partY + 0x800080) >> 8 & 0xFF00FF;
      };
      line[i] = channels(0) | channels(8) << 8;
    }
  }

  static Short8 two(const std::uint32_t* pixels) { return lower(loadTwo(pixels)); }
  struct Shares {  // of two neighbours, for each sixteenth between them
    Short8 across[16], upper[16], lower[16];
    constexpr Shares() : across(), upper(), lower() {
      for (int i = 0; i < 16; ++i) {
        const auto part = std::uint16_t(i), rest = std::uint16_t(16 - i);
        across[i] = Short8{rest, rest, rest, rest, part, part, part, part};
        upper[i] = Short8{rest, rest, rest, rest, rest, rest, rest, rest};
        lower[i] = Short8{part, part, part, part, part, part, part, part};
      }
    }
  };
  static const Shares kShares;

  const Bitmap& b_;
  const float u_, v_, perU_, perV_;
  const int count_, wide_;
};
constexpr Sampler::Shares Sampler::kShares;

void turnGray(std::uint32_t* pixels, int count, float gray) {
  for (int i = 0; i < count; ++i) {
    const Vec4 own = unpack(pixels[i]);
    const float light = 0.3f * own[2] + 0.59f * own[1] + 0.11f * own[0];
    const Vec4 mixed = own + (runtime::all(light) - own) * gray + 0.5f;
    pixels[i] = (pack(mixed) & 0xFFFFFF) | (pixels[i] & 0xFF000000u);
  }
}

}  // namespace

// The part of a bitmap that a tile shows, in its own pixels.
Raster::Part Raster::partIn(const Paint& paint, int left, int top) const {
  const int right = std::min(left + kWide, width_), bottom = std::min(top + kHigh, height_);
  const Vec2 middle{float(left + right) / 2, float(top + bottom) / 2};
  const Vec2 half{float(right - left) / 2, float(bottom - top) / 2};
  const Vec2 at{middle.x * paint.boxX.x + middle.y * paint.boxX.y + paint.boxX.z,
                middle.x * paint.boxY.x + middle.y * paint.boxY.y + paint.boxY.z};
  const Vec2 reach{half.x * std::abs(paint.boxX.x) + half.y * std::abs(paint.boxX.y),
                   half.x * std::abs(paint.boxY.x) + half.y * std::abs(paint.boxY.y)};
  const Vec2 low = at - reach, high = at + reach;
  const float wide = float(paint.bitmap->width()), tall = float(paint.bitmap->height()), round = paint.boxRadius;
  const bool beside = low.x < round || high.x > wide - round, above = low.y < round || high.y > tall - round;
  return {low, high, low.x >= 0 && low.y >= 0 && high.x <= wide && high.y <= tall && !(beside && above && round > 0)};
}

Raster::Cover Raster::coverOf(const Shape& shape, int left, int top) const {
  const Part shown = partIn(shape.paint, left, top);
  const Vec2 edge{0.5f, 0.5f};  // neighbours count where pixels are mixed
  const Bitmap::Part part = shape.paint.bitmap->part(shown.low - edge, shown.high + edge);
  if (part == Bitmap::kClear) return Cover::kNone;
  const bool clipped = left < shape.left || top < shape.top || std::min(left + kWide, width_) > shape.right ||
                       std::min(top + kHigh, height_) > shape.bottom;
  const bool whole = part == Bitmap::kSolid && shown.inside && !clipped && shape.paint.from[3] >= 1 &&
                     shape.opacityAt(std::min(top + kHigh, height_) - 1) >= 1;
  return whole && !shape.depth.tested ? Cover::kWhole : Cover::kSome;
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
      Sampler(paint, float(area.left + from) + 0.5f, float(area.top + y) + 0.5f, to - from).pixels(line);
  if (paint.gray > 0) {
    if (pixels != line) std::memcpy(line, pixels, std::size_t(to - from) * 4);
    turnGray(line, to - from, paint.gray);
    pixels = line;
  }
  // Shares of blue, green, red and opacity, each 0 to 256.
  std::uint16_t tint[4];
  const float seen = std::clamp(paint.from[3], 0.f, 1.f) * shape.opacityAt(area.top + y);
  for (int i = 0; i < 4; ++i) {
    const float share = std::clamp(i < 3 ? paint.from[i] / 255 : 1.f, 0.f, 1.f) * seen;
    tint[i] = std::uint16_t(share * 256 + 0.5f);
  }
  const bool plain = tint[0] == 256 && tint[1] == 256 && tint[2] == 256 && tint[3] == 256;
  const Short8 tints{tint[0], tint[1], tint[2], tint[3], tint[0], tint[1], tint[2], tint[3]};
  const bool covered = whole && !shape.depth.tested;
  std::uint32_t* row = area.row(y) + from;
  const std::uint16_t* shares = inside + from;
  auto lay = [&](int x, std::uint32_t* target) {  // four pixels
    const Byte16 four = load(pixels + x);
    const auto words = reinterpret_cast<Int4>(four);
    const int any = words[0] | words[1] | words[2] | words[3], every = words[0] & words[1] & words[2] & words[3];
    if ((any & int(0xFF000000)) == 0) return;
    if (plain && covered && (every & int(0xFF000000)) == int(0xFF000000)) {
      std::memcpy(target, &four, sizeof four);
      return;
    }
    Short8 low = lower(four), high = upper(four);
    if (!plain) {
      low = times(low, tints);
      high = times(high, tints);
    }
    if (!covered) {
      const std::uint16_t* in = shares + x;
      low = times(low, Short8{in[0], in[0], in[0], in[0], in[1], in[1], in[1], in[1]});
      high = times(high, Short8{in[2], in[2], in[2], in[2], in[3], in[3], in[3], in[3]});
    }
    auto over = [](Short8 above, Short8 below) {
      const Short8 opacity = __builtin_shufflevector(above, above, 3, 3, 3, 3, 7, 7, 7, 7);
      return above + times(below, alike(256) - opacity - (opacity >> 7));
    };
    const Byte16 under = load(target), made = joined(over(low, lower(under)), over(high, upper(under)));
    std::memcpy(target, &made, sizeof made);
  };
  const int count = to - from, fours = count & ~3;
  for (int x = 0; x < fours; x += 4) lay(x, row + x);
  if (fours == count) return;
  std::uint32_t last[4] = {};  // what follows belongs to somebody else
  std::copy(row + fours, row + count, last);
  lay(fours, last);
  std::copy(last, last + (count - fours), row + fours);
}

}  // namespace runtime
