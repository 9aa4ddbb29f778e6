// The raster's flat shapes: their edges as exact shares of pixels, and their paint.
#include "runtime/raster_tile.h"

namespace runtime {

namespace {

// Adds an edge to the cover of a shape: each cell holds how much the cover grows there, going right. Its sum along a row
// is the exact share of each pixel inside.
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
      s.coverFrom[y] = std::min(s.coverFrom[y], first);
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
      s.coverFrom[y] = 0;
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

inline std::uint32_t blend(std::uint32_t below, Vec4 color, float opacity, float dither) {
  const Vec4 under = unpack(below);
  return pack(under + (color - under) * opacity + dither);
}

}  // namespace



void Raster::drawShape(const Shape& shape, const Area& area, Scratch& s) {
  const int from = std::max(0, shape.left - area.left), to = std::min(area.wide, shape.right - area.left);
  const int firstRow = std::max(0, shape.top - area.top), lastRow = std::min(area.high, shape.bottom - area.top);
  for (int y = firstRow; y < lastRow; ++y) {
    std::fill_n(s.cover[y], kWide + 2, 0.f);
    s.coverFrom[y] = kWide;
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
  const Paint& paint = shape.paint;
  for (int y = firstRow; y < lastRow; ++y) {
    std::uint32_t* row = area.row(y);
    const float py = float(area.top + y) + 0.5f;
    const float* dither = kDither[y & 3];
    float sum = 0;
    for (int x = 0; x < to; ++x) {
      if (x < s.coverTo[y]) sum += s.cover[y][x];
      if (x < from) continue;
      float opacity = std::min(1.f, std::abs(sum));
      if (opacity < 1 / 512.f) {
        if (x >= s.coverTo[y]) break;
        continue;
      }
      const float px = float(area.left + x) + 0.5f;
      Vec4 color = paint.from;
      if (paint.soft) {
        const float bx = std::abs(paint.boxX.x * px + paint.boxX.y * py + paint.boxX.z) - paint.boxHalf.x;
        const float by = std::abs(paint.boxY.x * px + paint.boxY.y * py + paint.boxY.z) - paint.boxHalf.y;
        const float ox = std::max(bx, 0.f), oy = std::max(by, 0.f);
        const float outside = std::sqrt(ox * ox + oy * oy) + std::min(std::max(bx, by), 0.f) - paint.boxRadius;
        const float t = std::clamp(outside / paint.blur + 0.5f, 0.f, 1.f);
        color += (paint.to - paint.from) * (t * t * (3 - 2 * t));
      } else {
        const float t = paint.share.x * px + paint.share.y * py + paint.share.z;
        color += (paint.to - paint.from) * std::clamp(t, 0.f, 1.f);
      }
      opacity *= color[3];
      if (shape.depth.tested) {
        const Vec3 plane = shape.depth.plane;
        const float depth = plane.x * px + plane.y * py + plane.z;
        const int place = Scratch::at(x, y), owner = s.owner[place];
        if (owner < 0) {
          const Int4 seen = s.edge[-1 - owner].depth >= depth;
          opacity *= -0.25f * float(seen[0] + seen[1] + seen[2] + seen[3]);
        } else if (s.depth[place] < depth) {
          continue;
        }
      }
      row[x] = blend(row[x], color, opacity, dither[x & 3]);
    }
  }
}

}  // namespace runtime
