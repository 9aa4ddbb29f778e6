// The raster's flat shapes: their edges as exact shares of pixels, and their paint.
#include <cstring>

#include "runtime/raster_tile.h"

namespace runtime {

namespace {

// Adds an edge to the cover of a shape: each cell holds how much the cover grows there, going right. Its sum along a
// row is the exact share of each pixel inside.
template <class Scratch>
void addEdge(Scratch& s, Vec2 a, Vec2 b) {
  if (a.y == b.y) return;
  const float sign = a.y < b.y ? 1.f : -1.f;
  if (a.y > b.y) std::swap(a, b);
  if (b.y <= 0 || a.y >= kHigh) return;
  const float slope = (b.x - a.x) / (b.y - a.y);
  if (a.y < 0) a = {a.x - a.y * slope, 0};
  if (b.y > kHigh) b = {b.x + (kHigh - b.y) * slope, kHigh};
  auto piece = [&](Vec2 from, Vec2 to) {  // from above down, between the tile's sides
    float x = from.x;
    for (int y = int(from.y); y < kHigh && float(y) < to.y; ++y) {
      const float upper = std::max(from.y, float(y)), lower = std::min(to.y, float(y + 1)), height = lower - upper;
      const float next = std::clamp(from.x + (lower - from.y) * slope, 0.f, float(kWide));
      const float left = std::min(x, next), right = std::max(x, next), cover = sign * height;
      const int first = int(left), last = int(right);
      float* row = s.cover[y];
      s.coverTo[y] = std::max(s.coverTo[y], std::min(last + 2, kWide));
      if (first == last || right - left < 1e-6f) {
        const float beside = (left + right) / 2 - float(first);
        row[first] += cover * (1 - beside);
        row[first + 1] += cover * beside;
      } else {
        // The edge crosses several pixels: each gets the area to its right.
        const float perPixel = cover / (right - left);
        float before = 0;
        for (int i = first; i <= last; ++i) {
          const float l = std::max(left, float(i)), r = std::min(right, float(i + 1));
          const float part = (r - l) * perPixel, area = part * (float(i + 1) - (l + r) / 2);
          row[i] += before + area;
          before = part - area;
        }
        row[last + 1] += before;
      }
      x = next;
    }
  };
  if (a.x >= kWide && b.x >= kWide) return;
  if (a.x <= 0 && b.x <= 0) {
    for (int y = int(a.y); y < kHigh && float(y) < b.y; ++y) {
      s.cover[y][0] += sign * (std::min(b.y, float(y + 1)) - std::max(a.y, float(y)));
      s.coverTo[y] = std::max(s.coverTo[y], 1);
    }
    return;
  }
  if (a.x >= 0 && b.x >= 0 && a.x <= kWide && b.x <= kWide) return piece(a, b);
  // It crosses a side of the tile: cut it there and add the parts.
  for (const float side : {0.f, float(kWide)})
    if ((a.x < side) != (b.x < side) && a.x != side && b.x != side) {
      const Vec2 cut{side, std::clamp(a.y + (side - a.x) / slope, a.y, b.y)};
      if (cut.y <= a.y || cut.y >= b.y) continue;
      if (sign > 0) return addEdge(s, a, cut), addEdge(s, cut, b);
      return addEdge(s, cut, a), addEdge(s, b, cut);
    }
  piece({std::clamp(a.x, 0.f, float(kWide)), a.y}, {std::clamp(b.x, 0.f, float(kWide)), b.y});
}

}  // namespace

void Raster::drawShape(const Shape& shape, const Area& area, Scratch& s) {
  const int from = std::max(0, shape.left - area.left), to = std::min(area.wide, shape.right - area.left);
  const int firstRow = std::max(0, shape.top - area.top), lastRow = std::min(area.high, shape.bottom - area.top);
  const auto paint = shape.paint.bitmap ? paintBitmap : paintRow;
  if (shape.paint.bitmap && partIn(shape.paint, area.left, area.top).inside) {
    for (int y = firstRow; y < lastRow; ++y) {
      s.cover[y][0] = 1;
      s.coverTo[y] = 1;
      paint(shape, area, y, from, to, s);
    }
    return;
  }
  for (int y = firstRow; y < lastRow; ++y) {
    std::fill(std::begin(s.cover[y]), std::end(s.cover[y]), 0.f);
    s.coverTo[y] = 0;
  }
  const Vec2 corner{float(area.left), float(area.top)};
  int first = shape.firstPoint;
  for (int e = shape.firstEnd; e < shape.lastEnd; ++e) {
    const int end = shape.firstPoint + ends_[std::size_t(e)];
    if (end == first) continue;  // cut away
    Vec2 last = points_[std::size_t(end - 1)] - corner;
    for (int i = first; i < end; ++i) {
      const Vec2 p = points_[std::size_t(i)] - corner;
      addEdge(s, last, p);
      last = p;
    }
    first = end;
  }
  for (int y = firstRow; y < lastRow; ++y) paint(shape, area, y, from, to, s);
}

// Lays the paint over one row, four pixels at a time, by the shares that the edges have left in `cover`.
void Raster::paintRow(const Shape& shape, const Area& area, int y, int from, int to, const Scratch& s) {
  const Paint& paint = shape.paint;
  const Vec4 steps{0, 1, 2, 3}, change = paint.to - paint.from;
  const float py = float(area.top + y) + 0.5f;
  const float* dither = kDither[y & 3];
  const float seen = shape.opacityAt(area.top + y);
  const Vec4 dithers{dither[0], dither[1], dither[2], dither[3]};
  std::uint32_t* row = area.row(y);
  float sum = 0;
  for (int x = 0; x < to; x += 4) {
    Vec4 opacity = all(sum);
    if (x < s.coverTo[y])
      for (int i = 0; i < 4; ++i) opacity[i] = sum += s.cover[y][x + i];
    else if (std::abs(sum) < 1e-3f)
      break;
    if (x + 4 <= from) continue;
    opacity = least(most(opacity, -opacity), all(1));
    const Int4 place = Int4{0, 1, 2, 3} + x;
    opacity = (place >= from) & (place < to) ? opacity : Vec4{};

    const Vec4 px = steps + (float(area.left + x) + 0.5f);
    Vec4 share;  // of the second colour
    if (paint.soft) {
      const Vec4 none{}, bx = px * paint.boxX.x + (paint.boxX.y * py + paint.boxX.z),
                         by = px * paint.boxY.x + (paint.boxY.y * py + paint.boxY.z);
      const Vec4 dx = most(bx, -bx) - paint.boxHalf.x, dy = most(by, -by) - paint.boxHalf.y;
      const Vec4 ox = most(dx, none), oy = most(dy, none), square = ox * ox + oy * oy;
      Vec4 distance{std::sqrt(square[0]), std::sqrt(square[1]), std::sqrt(square[2]), std::sqrt(square[3])};
      distance += least(most(dx, dy), none) - paint.boxRadius;
      share = least(most(distance * (1 / paint.blur) + 0.5f, none), all(1));
      share = share * share * (3 - 2 * share);
    } else {
      share = least(most(px * paint.share.x + (paint.share.y * py + paint.share.z), all(0)), all(1));
    }
    opacity *= (paint.from[3] + share * change[3]) * seen;
    if (shape.depth.tested) {
      const Vec3 plane = shape.depth.plane;
      const Vec4 depth = px * plane.x + (plane.y * py + plane.z);
      for (int i = 0; i < 4; ++i) opacity[i] *= s.seen(x + i, y, depth[i]);
    }

    Int4 pixels;
    std::memcpy(&pixels, row + x, sizeof pixels);
    auto mixed = [&](int shift, int lane) {
      const Vec4 below = __builtin_convertvector(pixels >> shift & 255, Vec4);
      return __builtin_convertvector(below + (paint.from[lane] + share * change[lane] - below) * opacity + dithers,
                                     Int4);
    };
    // Untouched pixels keep their value, whatever the dither.
    const Int4 made = mixed(0, 0) | mixed(8, 1) << 8 | mixed(16, 2) << 16 | int(0xFF000000);
    pixels = opacity > 0.001f ? made : pixels;
    std::memcpy(row + x, &pixels, sizeof pixels);
  }
}

}  // namespace runtime
