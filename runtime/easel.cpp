#include "runtime/easel.h"

#include <algorithm>

#include "runtime/font.h"

namespace runtime {

namespace {

constexpr int kMostPixels = 4096;  // along one side; larger ones are kept coarser
constexpr int kFine = 2;           // small faces have rough edges, so a stage is drawn so many times as fine

// Draws nothing, but knows how far all of it would reach.
class Reach : public Painter {
 public:
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};

  void polygon(std::span<const Vec2> corners, Fill) override { add(corners, 0); }
  void rounded(Rect r, float, Fill) override { add(r, 0); }
  void outline(Rect r, float, float, Color) override { add(r, 0); }
  void shadow(Rect r, float, float blur, Color) override { add(r, blur / 2); }
  void disc(Vec2 centre, float radius, Fill) override { add({&centre, 1}, radius); }
  void ring(Vec2 centre, float radius, float, Color) override { add({&centre, 1}, radius); }
  void sector(Vec2 centre, float radius, float, float, Color) override { add({&centre, 1}, radius); }
  void line(std::span<const Vec2> points, float width, Color, bool) override { add(points, width / 2); }
  void text(Vec2 start, std::string_view words, Font font, float size, Color) override {
    add({start.x, start.y - size, textWidth(words, font, size), 2 * size}, size / 4);
  }
  float textWidth(std::string_view words, Font font, float size) override { return glyphsOf(font, words).width * size; }
  void bitmap(Rect r, float, const Bitmap&, Color) override { add(r, 0); }

 private:
  void add(std::span<const Vec2> points, float around) {
    for (const Vec2 p : points) {
      low = {std::min(low.x, p.x - around), std::min(low.y, p.y - around)};
      high = {std::max(high.x, p.x + around), std::max(high.y, p.y + around)};
    }
  }
  void add(Rect r, float around) {
    const Vec2 corners[] = {{r.x, r.y}, {r.x + r.width, r.y + r.height}};
    add(corners, around);
  }
};

std::uint32_t meanOfFour(const std::uint32_t* corner, std::ptrdiff_t stride) {
  std::uint32_t mean = 0;
  for (int shift = 0; shift < 24; shift += 8) {
    std::uint32_t sum = 2;
    for (const std::uint32_t* pixel : {corner, corner + 1, corner + stride, corner + stride + 1})
      sum += *pixel >> shift & 255;
    mean |= sum / 4 << shift;
  }
  return mean;
}

}  // namespace

void Easel::begin(const Motif& motif, const RasterPainter::Place& place, Vec2 scale, bool isSolid) {
  kept_ = std::make_shared<KeptPixels>(KeptPixels{motif, scale, {}, {}});
  isSolid_ = isSolid;
  onWhite_ = isLaidOut_ = false;
  const Rect& room = motif.room;
  Vec2 low{room.x, room.y}, high{room.x + room.width, room.y + room.height};
  if (motif.sprite && !isSolid) {
    Reach reach;
    motif.sprite->draw(reach, room, {});
    low = reach.low, high = reach.high;
  }
  // A clear pixel around it keeps its edges smooth; a solid sprite ends a pixel further in.
  if (low.x < high.x && low.y < high.y) makeRoom(low, high, place, motif.sprite && isSolid ? -1 : 1);
}

// Upright, its pixels lie on those of the screen, so that at rest it is as sharp as if drawn there.
void Easel::makeRoom(Vec2 low, Vec2 high, const RasterPainter::Place& place, float margin) {
  // Coarser both ways: a stage fills what is given to it, and would show another part of its space.
  const float wide = (high.x - low.x) * kept_->scale.x, tall = (high.y - low.y) * kept_->scale.y;
  const Vec2 scale = kept_->scale * std::min({1.f, kMostPixels / wide, kMostPixels / tall});
  const bool upright = place.x.y == 0 && place.y.x == 0 && place.x.x > 0 && place.y.y < 0;
  const Vec2 origin = upright ? place.origin : Vec2{};
  const float left = std::floor(origin.x + low.x * scale.x) - margin,
              right = std::ceil(origin.x + high.x * scale.x) + margin;
  const float top = std::floor(origin.y - high.y * scale.y) - margin,
              bottom = std::ceil(origin.y - low.y * scale.y) + margin;
  if (left >= right || top >= bottom) return;
  kept_->place = {(left - origin.x) / scale.x, (origin.y - bottom) / scale.y, (right - left) / scale.x,
                  (bottom - top) / scale.y};
  kept_->bitmap = Bitmap(int(right - left), int(bottom - top));
  place_ = {{scale.x, 0}, {0, -scale.y}, {origin.x - left, origin.y - top}};
  const int fine = kept_->motif.sprite ? 1 : kFine;
  raster_.resize(kept_->bitmap.width() * fine, kept_->bitmap.height() * fine);
}

std::shared_ptr<const KeptPixels> Easel::goOn(Time until, int threads) {
  const int some = until == Time::max() ? 1 << 20 : 32 * threads;  // tiles
  while (kept_->bitmap.width() > 0) {
    if (!isLaidOut_ && !layOut(until)) return nullptr;
    isLaidOut_ = true;
    while (!raster_.finish(threads, some))
      if (Time::clock::now() > until) return nullptr;
    take();
    if (onWhite_ || isSolid_) break;
    onWhite_ = true;
    isLaidOut_ = false;
  }
  kept_->bitmap.changed();
  return std::move(kept_);
}

bool Easel::layOut(Time until) {
  const float ground = onWhite_ ? 1 : 0;
  painter_.depth = {};
  raster_.begin({ground, ground, ground}, {ground, ground, ground});
  const Motif& motif = kept_->motif;
  if (const Stage* stage = motif.stage)
    return scene_.draw(stage->app(), stage->object().getInChildren<Camera>(false), stage, until);
  raster_.clearFaces();
  painter_.setPlace(place_);
  motif.sprite->draw(painter_, motif.room, {});
  return true;
}

void Easel::take() {
  const int fine = kept_->motif.sprite ? 1 : kFine;
  for (int y = 0; y < kept_->bitmap.height(); ++y) {
    std::uint32_t* row = kept_->bitmap.row(y);
    const std::uint32_t* drawn = raster_.pixels() + std::ptrdiff_t(y) * fine * raster_.stride();
    for (int x = 0; x < kept_->bitmap.width(); ++x) {
      const std::uint32_t now = fine == 1 ? drawn[x] : meanOfFour(drawn + std::ptrdiff_t(x) * fine, raster_.stride());
      if (!onWhite_) {
        row[x] = (now & 0xFFFFFF) | (isSolid_ ? 0xFF000000 : 0);
        continue;
      }
      const int through = int(now >> 8 & 255) - int(row[x] >> 8 & 255);
      const auto opacity = std::uint32_t(std::clamp(through <= 1 ? 255 : 255 - through, 0, 255));
      auto channel = [&](int shift) { return std::min(row[x] >> shift & 255, opacity) << shift; };
      row[x] = opacity << 24 | channel(0) | channel(8) | channel(16);
    }
  }
}

}  // namespace runtime
