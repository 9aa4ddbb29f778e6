#include <SDL2/SDL_log.h>

#include <algorithm>
#include <array>
#include <set>
#include <unordered_map>
#include <utility>

#include "runtime/bitmap.h"
#include "runtime/font.h"
#include "runtime/raster_painter.h"

namespace runtime {

// --- Sprites

namespace {
std::unordered_map<std::string, Sprite>& sprites() {
  static std::unordered_map<std::string, Sprite> all;
  return all;
}
}  // namespace

void addSprite(std::string name, std::function<void(Painter&, Rect, Color)> draw) {
  Sprite& sprite = sprites()[name];  // one that others already point to keeps its place
  sprite.name = std::move(name);
  sprite.draw = std::move(draw);
  ++sprite.edition;
}

const Sprite* findSprite(std::string_view name) {
  const std::string key(name);
  if (const auto found = sprites().find(key); found != sprites().end()) return &found->second;
  static std::set<std::string> reported;
  if (reported.insert(key).second) SDL_Log("unknown sprite: %s", key.c_str());
  return nullptr;
}

// --- Shapes

namespace {

constexpr int kCircle = 128;  // points of the finest circle

const std::array<Vec2, kCircle + 1>& circle() {
  static const auto points = [] {
    std::array<Vec2, kCircle + 1> made;
    for (int i = 0; i <= kCircle; ++i) {
      const float angle = float(i) * 2 * std::numbers::pi_v<float> / kCircle;
      made[std::size_t(i)] = {std::cos(angle), std::sin(angle)};
    }
    return made;
  }();
  return points;
}

}  // namespace

void RasterPainter::setPlace(const Place& place) {
  place_ = place;
  const float area = place.x.x * place.y.y - place.x.y * place.y.x;
  pixels_ = std::sqrt(std::abs(area));
  const float share = area != 0 ? 1 / area : 0;
  unitX_ = {place.y.y * share, -place.y.x * share, 0};
  unitY_ = {-place.x.y * share, place.x.x * share, 0};
  unitX_.z = -(unitX_.x * place.origin.x + unitX_.y * place.origin.y);
  unitY_.z = -(unitY_.x * place.origin.x + unitY_.y * place.origin.y);
}

// Counted in quarter turns from the right, against the clock.
void RasterPainter::addArc(Vec2 centre, float radius, float fromQuarter, float quarters) {
  const float size = std::abs(radius) * pixels_;
  const int stride = size < 2.5f ? 16 : size < 10 ? 8 : size < 40 ? 4 : size < 160 ? 2 : 1;
  constexpr float perQuarter = kCircle / 4.f;
  const float start = fromQuarter * perQuarter, end = (fromQuarter + quarters) * perQuarter;
  auto add = [&](float step) {
    const float whole = std::floor(step), part = step - whole;
    const Vec2 a = circle()[std::size_t(int(whole) & (kCircle - 1))];
    const Vec2 direction = part > 0 ? mix(a, circle()[std::size_t((int(whole) + 1) & (kCircle - 1))], part) : a;
    points_.push_back(place_(centre + direction * radius));
  };
  const float step = quarters < 0 ? -float(stride) : float(stride);
  const int count = int(std::ceil(std::abs(end - start) / float(stride) - 0.001f));
  for (int i = 0; i < count; ++i) add(start + step * float(i));
  add(end);
}

void RasterPainter::addRounded(Rect r, float radius, bool hole) {
  radius = std::clamp(radius, 0.f, std::min(r.width, r.height) / 2);
  const float left = r.x + radius, right = r.x + r.width - radius, low = r.y + radius, high = r.y + r.height - radius;
  const Vec2 corners[4] = {{right, high}, {left, high}, {left, low}, {right, low}};
  for (int i = 0; i < 4; ++i) {
    const int corner = hole ? 3 - i : i;
    if (radius <= 0)
      points_.push_back(place_(corners[corner]));
    else
      addArc(corners[corner], radius, float(hole ? corner + 1 : corner), hole ? -1 : 1);
  }
  closeLoop();
}

Vec4 RasterPainter::lanes(Color c) const {
  const Vec4 own{c.b * 255, c.g * 255, c.r * 255, c.a * opacity};
  if (gray <= 0) return own;
  const float light = 255 * (0.3f * c.r + 0.59f * c.g + 0.11f * c.b);
  return own + (Vec4{light, light, light, own[3]} - own) * gray;
}

void RasterPainter::fill(Fill fill, float top, float bottom) {
  Raster::Paint paint;
  paint.from = lanes(fill.top);
  paint.to = lanes(fill.bottom);
  if (top > bottom && !(fill.top == fill.bottom)) {
    const float share = 1 / (top - bottom);
    paint.share = {-unitY_.x * share, -unitY_.y * share, (top - unitY_.z) * share};
  }
  submit(paint);
}

void RasterPainter::submit(const Raster::Paint& paint) {
  if (!cuts.empty()) cutLoops();
  raster_.shape(points_, ends_, paint, clip, depth);
  points_.clear();
  ends_.clear();
}

// Cuts every loop along every line. Pieces that fall apart stay joined by an edge on the line, which covers nothing.
void RasterPainter::cutLoops() {
  if (cutsAway) {
    wholePoints_ = points_;
    wholeEnds_ = ends_;
  }
  for (const Vec3 cut : cuts) {
    const Vec3 line = unitX_ * cut.x + unitY_ * cut.y + Vec3{0, 0, cut.z};
    auto side = [&](Vec2 p) { return line.x * p.x + line.y * p.y + line.z; };
    cutPoints_.clear();
    int first = 0;
    for (int& end : ends_) {
      for (int i = first, before = end - 1; i < end; before = i++) {
        const Vec2 a = points_[std::size_t(before)], b = points_[std::size_t(i)];
        const float sideA = side(a), sideB = side(b);
        if ((sideA >= 0) != (sideB >= 0)) cutPoints_.push_back(mix(a, b, sideA / (sideA - sideB)));
        if (sideB >= 0) cutPoints_.push_back(b);
      }
      first = std::exchange(end, int(cutPoints_.size()));
    }
    points_.swap(cutPoints_);
  }
  if (!cutsAway) return;
  // The same loops turned round are holes in the whole.
  for (int first = 0; const int end : ends_) {
    wholePoints_.insert(wholePoints_.end(), points_.rend() - end, points_.rend() - first);
    wholeEnds_.push_back(int(wholePoints_.size()));
    first = end;
  }
  points_.swap(wholePoints_);
  ends_.swap(wholeEnds_);
}

void RasterPainter::polygon(std::span<const Vec2> corners, Fill color) {
  if (corners.empty()) return;
  float top = corners[0].y, bottom = top;
  for (Vec2 p : corners) {
    points_.push_back(place_(p));
    top = std::max(top, p.y);
    bottom = std::min(bottom, p.y);
  }
  closeLoop();
  fill(color, top, bottom);
}

void RasterPainter::rounded(Rect r, float radius, Fill color) {
  if (r.width <= 0 || r.height <= 0) return;
  addRounded(r, radius, false);
  fill(color, r.y + r.height, r.y);
}

void RasterPainter::outline(Rect r, float radius, float width, Color color) {
  if (r.width <= 0 || r.height <= 0 || width <= 0) return;
  addRounded(r, radius, false);
  if (r.width > 2 * width && r.height > 2 * width)
    addRounded({r.x + width, r.y + width, r.width - 2 * width, r.height - 2 * width}, radius - width, true);
  fill(color, 0, 0);
}

void RasterPainter::shadow(Rect r, float radius, float blur, Color color) {
  if (r.width <= 0 || r.height <= 0) return;
  radius = std::clamp(radius, 0.f, std::min(r.width, r.height) / 2);
  Raster::Paint paint;
  paint.from = lanes(color);
  paint.to = lanes(color.fade(0));
  paint.soft = 1;
  const Vec2 centre = r.centre();
  paint.boxX = unitX_ + Vec3{0, 0, -centre.x};
  paint.boxY = unitY_ + Vec3{0, 0, -centre.y};
  paint.boxHalf = {r.width / 2 - radius, r.height / 2 - radius};
  paint.boxRadius = radius;
  paint.blur = std::max(blur, 1 / std::max(pixels_, 1e-3f));
  const float grow = blur / 2;
  addRounded({r.x - grow, r.y - grow, r.width + 2 * grow, r.height + 2 * grow}, 0, false);
  submit(paint);
}

void RasterPainter::disc(Vec2 centre, float radius, Fill color) {
  if (radius <= 0) return;
  addArc(centre, radius, 0, 4);
  closeLoop();
  fill(color, centre.y + radius, centre.y - radius);
}

void RasterPainter::ring(Vec2 centre, float radius, float width, Color color) {
  if (radius <= 0 || width <= 0) return;
  addArc(centre, radius, 0, 4);
  closeLoop();
  if (radius > width) {
    addArc(centre, radius - width, 4, -4);
    closeLoop();
  }
  fill(color, 0, 0);
}

void RasterPainter::sector(Vec2 centre, float radius, float fromDegrees, float toDegrees, Color color) {
  if (radius <= 0 || toDegrees <= fromDegrees) return;
  if (toDegrees - fromDegrees >= 360) return disc(centre, radius, color);
  points_.push_back(place_(centre));
  addArc(centre, radius, 1 - toDegrees / 90, (toDegrees - fromDegrees) / 90);
  closeLoop();
  fill(color, 0, 0);
}

void RasterPainter::line(std::span<const Vec2> points, float width, Color color, bool closed) {
  if (points.empty() || width <= 0) return;
  const float half = width / 2;
  const std::size_t count = points.size();
  // Each piece and each joint is a loop of the same direction; together they are one shape.
  for (std::size_t i = 0; i + 1 < count + (closed ? 1 : 0); ++i) {
    const Vec2 a = points[i], b = points[(i + 1) % count], along = b - a;
    const float length = std::hypot(along.x, along.y);
    if (length <= 0) continue;
    const Vec2 aside = Vec2{-along.y, along.x} * (half / length);
    for (Vec2 p : {a - aside, b - aside, b + aside, a + aside}) points_.push_back(place_(p));
    closeLoop();
  }
  for (Vec2 p : points) {
    addArc(p, half, 0, 4);
    closeLoop();
  }
  fill(color, 0, 0);
}

void RasterPainter::text(Vec2 start, std::string_view text, Font font, float size, Color color) {
  if (size <= 0 || text.empty()) return;
  for (const auto& [outline, at] : glyphsOf(font, text).glyphs) {
    const Vec2 origin = place_(start + at * size), x = place_.x * size, y = place_.y * size;
    for (Vec2 p : outline->points) points_.push_back(origin + x * p.x + y * p.y);
    ends_ = outline->ends;
    fill(color, 0, 0);
  }
}

float RasterPainter::textWidth(std::string_view text, Font font, float size) {
  return glyphsOf(font, text).width * size;
}

void RasterPainter::bitmap(Rect r, float radius, const Bitmap& bitmap, Color tint) {
  if (r.width <= 0 || r.height <= 0 || !bitmap.pixels()) return;
  addRounded(r, radius, false);
  Raster::Paint paint;
  paint.from = paint.to = Vec4{tint.b * 255, tint.g * 255, tint.r * 255, tint.a * opacity};
  paint.gray = gray;
  const float across = float(bitmap.width()) / r.width, down = float(bitmap.height()) / r.height;
  paint.boxX = (unitX_ + Vec3{0, 0, -r.x}) * across;
  paint.boxY = (unitY_ + Vec3{0, 0, -(r.y + r.height)}) * -down;
  paint.boxRadius = cuts.empty() ? radius * std::max(across, down) : 1e9f;  // cut, it may miss any part
  paint.bitmap = &bitmap;
  paint.version = bitmap.version();
  submit(paint);
}

}  // namespace runtime
