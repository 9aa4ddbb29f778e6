#include "runtime/kept_picture.h"

#include <algorithm>
#include <atomic>
#include <limits>

#include "runtime/font.h"
#include "runtime/scene_view.h"

namespace runtime {

namespace {

constexpr int kMostPixels = 4096;  // along one side; larger ones are kept coarser
constexpr double kRest = 0.25;     // seconds for which a picture keeps its size before it is drawn sharply for it

// Draws nothing, but knows how far all of it reaches.
class Reach : public Painter {
 public:
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  void polygon(std::span<const Vec2> corners, Fill) override {
    for (Vec2 p : corners) add(p, 0);
  }
  void rounded(Rect r, float, Fill) override { add(r, 0); }
  void outline(Rect r, float, float, Color) override { add(r, 0); }
  void shadow(Rect r, float, float blur, Color) override { add(r, blur / 2); }
  void disc(Vec2 centre, float radius, Fill) override { add(centre, radius); }
  void ring(Vec2 centre, float radius, float, Color) override { add(centre, radius); }
  void sector(Vec2 centre, float radius, float, float, Color) override { add(centre, radius); }
  void line(std::span<const Vec2> points, float width, Color, bool) override {
    for (Vec2 p : points) add(p, width / 2);
  }
  void text(Vec2 start, std::string_view text, Font font, float size, Color) override {
    add({start.x, start.y - size, textWidth(text, font, size), 2 * size}, size / 4);
  }
  float textWidth(std::string_view text, Font font, float size) override { return glyphsOf(font, text).width * size; }
  void bitmap(Rect r, float, const Bitmap&, Color) override { add(r, 0); }

 private:
  void add(Vec2 p, float around) {
    low = {std::min(low.x, p.x - around), std::min(low.y, p.y - around)};
    high = {std::max(high.x, p.x + around), std::max(high.y, p.y + around)};
  }
  void add(Rect r, float around) {
    add(Vec2{r.x, r.y}, around);
    add(Vec2{r.x + r.width, r.y + r.height}, around);
  }
};

int nextNumber() {
  static std::atomic<int> last{0};
  return ++last;
}

// The factor between two scales, whichever is larger.
float apart(Vec2 a, Vec2 b) { return std::max({a.x / b.x, b.x / a.x, a.y / b.y, b.y / a.y}); }

}  // namespace

PictureKeeper::PictureKeeper(int threads) : threads_(threads), number_(nextNumber()) {}

const Picture::Kept* PictureKeeper::keep(const Picture& picture, const Sprite* sprite, Rect room,
                                         const RasterPainter::Place& place) {
  const Vec2 scale{std::hypot(place.x.x, place.x.y), std::hypot(place.y.x, place.y.y)};
  const Object* stage = picture.stage ? &picture.stage->object() : nullptr;
  if (scale.x < 1e-4f || scale.y < 1e-4f || room.width <= 0 || room.height <= 0) return nullptr;
  const double now = picture.app().clock.realTime;
  if (!picture.kept) picture.kept = std::make_shared<Picture::Kept>();
  Picture::Kept& kept = *picture.kept;
  if (!(kept.wanted == scale)) {
    kept.wanted = scale;
    kept.since = now;
  }
  const bool other = kept.keeper == 0 || kept.sprite != sprite || kept.stage != stage || !(kept.room == room);
  // While it grows or shrinks the pixels are stretched. One picture a frame gets sharp again, so that none takes long.
  const float off = other ? 1 : apart(scale, kept.scale);
  const bool rests = now - kept.since >= kRest && drawn_ == 0;
  if (other || off > 2 || (off > 1.01f && (rests || kept.keeper != number_))) {
    kept.sprite = sprite;
    kept.stage = stage;
    kept.room = room;
    kept.scale = scale;
    kept.keeper = number_;
    draw(picture, kept, place);
    ++drawn_;
  }
  return kept.bitmap.pixels() ? &kept : nullptr;
}

void PictureKeeper::draw(const Picture& picture, Picture::Kept& kept, const RasterPainter::Place& place) {
  const Rect room = kept.room;
  Vec2 low{room.x, room.y}, high{room.x + room.width, room.y + room.height};
  if (!kept.stage) {
    Reach reach;
    kept.sprite->draw(reach, room, {});
    low = reach.low;
    high = reach.high;
  }
  kept.bitmap = {};
  if (!(low.x < high.x && low.y < high.y)) return;
  Vec2 scale = kept.scale;
  scale.x = std::min(scale.x, kMostPixels / (high.x - low.x));
  scale.y = std::min(scale.y, kMostPixels / (high.y - low.y));
  // Upright, its pixels lie on those of the screen, so that at rest it is as sharp as if drawn there. A clear pixel
  // around it keeps its edges smooth.
  const bool upright = place.x.y == 0 && place.y.x == 0 && place.x.x > 0 && place.y.y < 0;
  const Vec2 origin = upright ? place.origin : Vec2{};
  const float left = std::floor(origin.x + low.x * scale.x) - 1, right = std::ceil(origin.x + high.x * scale.x) + 1;
  const float top = std::floor(origin.y - high.y * scale.y) - 1, bottom = std::ceil(origin.y - low.y * scale.y) + 1;
  const int width = int(right - left), height = int(bottom - top);
  kept.place = {(left - origin.x) / scale.x, (origin.y - bottom) / scale.y, float(width) / scale.x,
                float(height) / scale.y};

  // Once on black and once on white: the difference is what shows through.
  raster_.resize(width, height);
  SceneView view(raster_, painter_);
  const Camera* camera = kept.stage ? kept.stage->getInChildren<Camera>(false) : nullptr;
  Bitmap made(width, height);
  for (const float ground : {0.f, 1.f}) {
    raster_.begin({ground, ground, ground}, {ground, ground, ground});
    painter_.depth = {};
    if (kept.stage) {
      view.draw(picture.app(), camera, picture.stage);
    } else {
      raster_.clearFaces();
      painter_.setPlace({{scale.x, 0}, {0, -scale.y}, {origin.x - left, origin.y - top}});
      kept.sprite->draw(painter_, room, {});
    }
    raster_.finish(threads_);
    for (int y = 0; y < height; ++y) {
      std::uint32_t* row = made.row(y);
      const std::uint32_t* drawn = raster_.pixels() + std::ptrdiff_t(y) * raster_.stride();
      for (int x = 0; x < width; ++x) {
        if (ground == 0) {
          row[x] = drawn[x] & 0xFFFFFF;
          continue;
        }
        const int through = int(drawn[x] >> 8 & 255) - int(row[x] >> 8 & 255);
        const auto opacity = std::uint32_t(std::clamp(through <= 1 ? 255 : 255 - through, 0, 255));
        auto channel = [&](int shift) { return std::min(row[x] >> shift & 255, opacity) << shift; };
        row[x] = opacity << 24 | channel(0) | channel(8) | channel(16);
      }
    }
  }
  made.changed();
  kept.bitmap = std::move(made);
}

}  // namespace runtime
