// The raster's flat shapes: their edges as exact shares of pixels, and their paint.
#include <cstring>
#include <utility>

#include "runtime/raster_tile.h"

namespace runtime {

namespace {

// An edge to the left of the tile: all pixels beside it lie within.
template <class Scratch>
void addBefore(Scratch& s, float from, float to, float sign) {
  for (int y = std::max(int(from), s.firstRow); y < s.lastRow && float(y) < to; ++y) {
    s.cover[y][0] += sign * (std::min(to, float(y + 1)) - std::max(from, float(y)));
    s.coverFrom[y] = 0;
    s.coverTo[y] = std::max(s.coverTo[y], 1);
  }
}

// Adds an edge to the cover of a shape: each cell holds how much the cover grows there, going right. Its sum along a
// row is the exact share of each pixel inside.
template <class Scratch>
void addEdge(Scratch& s, Vec2 a, Vec2 b) {
  if (a.y == b.y) return;
  const float sign = a.y < b.y ? 1.f : -1.f;
  if (a.y > b.y) std::swap(a, b);
  if (b.y <= float(s.firstRow) || a.y >= float(s.lastRow) || (a.x >= kWide && b.x >= kWide)) return;
  if (a.x <= 0 && b.x <= 0) return addBefore(s, std::max(a.y, 0.f), std::min(b.y, float(kHigh)), sign);
  const float slope = (b.x - a.x) / (b.y - a.y);
  if (a.y < 0) a = {a.x - a.y * slope, 0};
  if (b.y > kHigh) b = {b.x + (kHigh - b.y) * slope, kHigh};
  auto piece = [&](Vec2 from, Vec2 to) {  // from above down, between the tile's sides
    const auto at = [&](float y) { return std::clamp(from.x + (y - from.y) * slope, 0.f, float(kWide)); };
    int y = std::max(int(from.y), s.firstRow);
    float x = float(y) > from.y ? at(float(y)) : from.x;
    for (; y < s.lastRow && float(y) < to.y; ++y) {
      const float upper = std::max(from.y, float(y)), lower = std::min(to.y, float(y + 1)), height = lower - upper;
      const float next = at(lower);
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
  if (a.x <= 0 && b.x <= 0) return addBefore(s, a.y, b.y, sign);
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

// In passing, the widgets on top mostly stay while all below them turns: so they are drawn once, and then laid over it.
void Raster::drawShapes(Tile& tile, const Area& area, Scratch& s) const {
  std::size_t first = tile.shapes.size();  // of those on top
  std::uint64_t onTop = 0;
  while (inPassing && first > 0 && !shapes_[tile.shapes[first - 1]].depth.tested)
    onTop = hashOf(&shapes_[tile.shapes[--first]].hash, sizeof onTop, onTop);
  const bool stay = std::exchange(tile.onTop, onTop) == onTop && onTop != 0;
  if (!stay) {
    first = tile.shapes.size();
    tile.overlay.reset();
  }
  for (std::size_t i = 0; i < first; ++i) drawShape(shapes_[tile.shapes[i]], area, s);
  if (!stay) return;
  if (!tile.overlay) makeOverlay(tile, first, area, s);
  layOver(tile, area);
}

void Raster::makeOverlay(Tile& tile, std::size_t first, const Area& place, Scratch& s) const {
  tile.overlay = std::make_unique<Tile::Overlay>();
  Tile::Overlay& over = *tile.overlay;
  over.part = {kWide, kHigh, 0, 0};
  const auto drawOn = [&](std::uint32_t ground, std::uint32_t(&pixels)[kHigh][kWide]) {
    std::fill(pixels[0], pixels[kHigh], ground);
    const Area area{place.left, place.top, place.wide, place.high, pixels[0], kWide, {0, 0, place.wide, place.high}};
    for (std::size_t i = first; i < tile.shapes.size(); ++i) {
      drawShape(shapes_[tile.shapes[i]], area, s);
      over.part.include(partOf(shapes_[tile.shapes[i]], area));
    }
  };
  drawOn(0xFF000000, over.onBlack);
  drawOn(0xFFFFFFFF, over.through);
  for (int y = 0; y < kHigh; ++y)
    for (int x = 0; x < kWide; ++x) over.through[y][x] -= over.onBlack[y][x];  // no channel is darker on white
}

void Raster::layOver(const Tile& tile, const Area& area) {
  const Tile::Overlay& over = *tile.overlay;
  const int from = std::max(over.part.left, area.drawn.left), to = std::min(over.part.right, area.drawn.right);
  for (int y = std::max(over.part.top, area.drawn.top); y < std::min(over.part.bottom, area.drawn.bottom); ++y) {
    auto* pixels = reinterpret_cast<std::uint8_t*>(area.row(y));
    const auto *onBlack = reinterpret_cast<const std::uint8_t*>(over.onBlack[y]),
               *through = reinterpret_cast<const std::uint8_t*>(over.through[y]);
    for (int i = 4 * from; i < 4 * to; ++i) {
      const auto ground = std::uint16_t(pixels[i] * through[i] + 128);
      pixels[i] = std::uint8_t(onBlack[i] + (std::uint16_t(ground + (ground >> 8)) >> 8));  // divided by 255
    }
  }
}

void Raster::drawShape(const Shape& shape, const Area& area, Scratch& s) const {
  Window part = partOf(shape, area);
  if (!part.meets(area.drawn)) return;
  part = {std::max(part.left, area.drawn.left), std::max(part.top, area.drawn.top),
          std::min(part.right, area.drawn.right), std::min(part.bottom, area.drawn.bottom)};
  for (int y = part.top; y < part.bottom; ++y) s.clearCover(y);
  const Paint& paint = shape.paint;
  if (paint.bitmap && partIn(paint, area.left, area.top).inside) {
    for (int y = part.top; y < part.bottom; ++y) {
      s.cover[y][0] = 1;
      s.coverFrom[y] = 0;
      s.coverTo[y] = 1;
    }
  } else {
    addEdges(shape, area, s);
  }
  if (paint.bitmap)
    for (int y = part.top; y < part.bottom; ++y) paintBitmap(shape, area, y, part.left, part.right, s);
  else if (paint.soft)
    paintRows<kSoft>(shape, area, part, s);
  else if (any(paint.from != paint.to))
    paintRows<kTwo>(shape, area, part, s);
  else
    paintRows<kOne>(shape, area, part, s);
}

void Raster::addEdges(const Shape& shape, const Area& area, Scratch& s) const {
  const Vec2 corner{float(area.left), float(area.top)};
  s.firstRow = area.drawn.top;
  s.lastRow = area.drawn.bottom;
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
}

// Lays the paint over some rows, four pixels at a time, by the shares that the edges have left in `cover`.
template <Raster::Colors colors>
void Raster::paintRows(const Shape& shape, const Area& area, const Window& part, const Scratch& s) {
  constexpr float kLeast = 0.001f;  // of opacity, below which a pixel keeps its value, whatever the dither
  // Copies, as the compiler can't know that writing pixels leaves them alone.
  const Paint paint = shape.paint;
  const Vec3 plane = shape.depth.plane;
  const bool tested = shape.depth.tested;
  const Vec4 steps{0, 1, 2, 3}, none{}, change = paint.to - paint.from;
  const int from = part.left, to = part.right;
  for (int y = part.top; y < part.bottom; ++y) {
    int x = s.coverFrom[y] & ~3;
    const int edgesTo = s.coverTo[y];
    const float* cover = s.cover[y];
    const float py = float(area.top + y) + 0.5f, seen = shape.opacityAt(area.top + y);
    const float strongest = std::max(paint.from[3], paint.to[3]) * seen;
    const float* dither = kDither[y & 3];
    const Vec4 dithers{dither[0], dither[1], dither[2], dither[3]};
    std::uint32_t* row = area.row(y);
    float sum = 0;
    for (; x < to; x += 4) {
      Vec4 opacity = all(sum);
      if (x < edgesTo) {
        Vec4 grows;
        std::memcpy(&grows, cover + x, sizeof grows);
        if (any(grows != none))
          for (int i = 0; i < 4; ++i) opacity[i] = sum += grows[i];
      } else if (std::abs(sum) < 1e-3f) {
        break;
      }
      if (x + 4 <= from) continue;
      opacity = least(most(opacity, -opacity), all(1));
      if (x < from || x + 4 > to) {
        const Int4 place = Int4{0, 1, 2, 3} + x;
        opacity = (place >= from) & (place < to) ? opacity : none;
      }
      if (!any(opacity * strongest > 0.9f * kLeast)) continue;  // the middle of a ring

      const Vec4 px = steps + (float(area.left + x) + 0.5f);
      Vec4 share{};  // of the second colour
      if constexpr (colors == kSoft) {
        const Vec4 bx = px * paint.boxX.x + (paint.boxX.y * py + paint.boxX.z),
                   by = px * paint.boxY.x + (paint.boxY.y * py + paint.boxY.z);
        const Vec4 dx = most(bx, -bx) - paint.boxHalf.x, dy = most(by, -by) - paint.boxHalf.y;
        const Vec4 ox = most(dx, none), oy = most(dy, none);
        const Vec4 distance = roots(ox * ox + oy * oy) + (least(most(dx, dy), none) - paint.boxRadius);
        share = least(most(distance * (1 / paint.blur) + 0.5f, none), all(1));
        share = share * share * (3 - 2 * share);
      } else if constexpr (colors == kTwo) {
        share = least(most(px * paint.share.x + (paint.share.y * py + paint.share.z), none), all(1));
      }
      if constexpr (colors == kOne)
        opacity *= paint.from[3] * seen;
      else
        opacity *= (paint.from[3] + share * change[3]) * seen;
      if (tested) opacity *= s.seen(x, y, px * plane.x + (plane.y * py + plane.z));

      Int4 pixels;
      std::memcpy(&pixels, row + x, sizeof pixels);
      auto mixed = [&](int shift, int lane) {
        const Vec4 below = __builtin_convertvector(pixels >> shift & 255, Vec4);
        const Vec4 color = colors == kOne ? all(paint.from[lane]) : paint.from[lane] + share * change[lane];
        return __builtin_convertvector(below + (color - below) * opacity + dithers, Int4);
      };
      const Int4 made = mixed(0, 0) | mixed(8, 1) << 8 | mixed(16, 2) << 16 | int(0xFF000000);
      pixels = opacity > kLeast ? made : pixels;
      std::memcpy(row + x, &pixels, sizeof pixels);
    }
  }
}

}  // namespace runtime
