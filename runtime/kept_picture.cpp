#include "runtime/kept_picture.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <atomic>
#include <functional>
#include <limits>
#include <string>
#include <utility>

#include "runtime/font.h"

namespace runtime {

namespace {

constexpr int kMostPixels = 4096;  // along one side; larger ones are kept coarser
constexpr double kRest = 0.25;     // seconds for which a picture keeps its size before it is drawn sharply for it

constexpr long kMostKept = 20'000'000;  // pixels, for those who show the same again
constexpr long kPlenty = 1'000'000;     // pixels of a picture that is sharp enough for as long as it grows

// Writes down what a sprite draws, to play it back, and knows how far all of it reaches.
class Recorder : public Painter {
 public:
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  void playBack(Painter& to) const {
    for (const auto& call : calls_) call(to);
  }

  void polygon(std::span<const Vec2> corners, Fill f) override {
    for (Vec2 p : corners) add(p, 0);
    record([c = std::vector(corners.begin(), corners.end()), f](Painter& p) { p.polygon(c, f); });
  }
  void rounded(Rect r, float radius, Fill f) override {
    add(r, 0);
    record([=](Painter& p) { p.rounded(r, radius, f); });
  }
  void outline(Rect r, float radius, float width, Color c) override {
    add(r, 0);
    record([=](Painter& p) { p.outline(r, radius, width, c); });
  }
  void shadow(Rect r, float radius, float blur, Color c) override {
    add(r, blur / 2);
    record([=](Painter& p) { p.shadow(r, radius, blur, c); });
  }
  void disc(Vec2 centre, float radius, Fill f) override {
    add(centre, radius);
    record([=](Painter& p) { p.disc(centre, radius, f); });
  }
  void ring(Vec2 centre, float radius, float width, Color c) override {
    add(centre, radius);
    record([=](Painter& p) { p.ring(centre, radius, width, c); });
  }
  void sector(Vec2 centre, float radius, float from, float to, Color c) override {
    add(centre, radius);
    record([=](Painter& p) { p.sector(centre, radius, from, to, c); });
  }
  void line(std::span<const Vec2> points, float width, Color c, bool closed) override {
    for (Vec2 p : points) add(p, width / 2);
    record(
        [l = std::vector(points.begin(), points.end()), width, c, closed](Painter& p) { p.line(l, width, c, closed); });
  }
  void text(Vec2 start, std::string_view words, Font font, float size, Color c) override {
    add({start.x, start.y - size, textWidth(words, font, size), 2 * size}, size / 4);
    record([start, w = std::string(words), font, size, c](Painter& p) { p.text(start, w, font, size, c); });
  }
  float textWidth(std::string_view words, Font font, float size) override { return glyphsOf(font, words).width * size; }
  void bitmap(Rect r, float radius, const Bitmap& pixels, Color tint) override {
    add(r, 0);
    record([=, shown = &pixels](Painter& p) { p.bitmap(r, radius, *shown, tint); });
  }

 private:
  void record(std::function<void(Painter&)> call) { calls_.push_back(std::move(call)); }
  void add(Vec2 p, float around) {
    low = {std::min(low.x, p.x - around), std::min(low.y, p.y - around)};
    high = {std::max(high.x, p.x + around), std::max(high.y, p.y + around)};
  }
  void add(Rect r, float around) {
    add(Vec2{r.x, r.y}, around);
    add(Vec2{r.x + r.width, r.y + r.height}, around);
  }
  std::vector<std::function<void(Painter&)>> calls_;
};

int nextNumber() {
  static std::atomic<int> last{0};
  return ++last;
}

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

// Large rooms that were given back stay with the program otherwise.
void returnMemory() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

long sizeOf(const KeptPixels& p) { return long(p.bitmap.width()) * p.bitmap.height(); }

// The factor between two scales, whichever is larger.
float apart(Vec2 a, Vec2 b) { return std::max({a.x / b.x, b.x / a.x, a.y / b.y, b.y / a.y}); }

}  // namespace

PictureKeeper::PictureKeeper() : number_(nextNumber()) {}

void PictureKeeper::beginFrame(int threads) {
  constexpr int kLong = 60;
  threads_ = threads;
  began_ = Time::clock::now();
  if (work_ && !std::exchange(work_->isWanted, false)) work_.reset();
  idleFrames_ = std::exchange(drawn_, 0) > 0 || work_ ? 0 : idleFrames_ + 1;
  lacks_ = false;
  took_ = 0;
  if (idleFrames_ == kLong) rest();
}

void PictureKeeper::rest() {
  if (!easel_) return;
  easel_.reset();
  work_.reset();
  returnMemory();
}

const KeptPixels* PictureKeeper::keep(const Picture& picture, const Sprite* sprite, Rect room,
                                      const RasterPainter::Place& place, bool inView) {
  const Vec2 scale{std::hypot(place.x.x, place.x.y), std::hypot(place.y.x, place.y.y)};
  const Object* stage = !sprite && picture.stage ? &picture.stage->object() : nullptr;
  if (scale.x < 1e-4f || scale.y < 1e-4f || room.width <= 0 || room.height <= 0) return nullptr;
  const double now = picture.app().clock.realTime;
  if (!picture.kept) picture.kept = std::make_shared<Picture::Kept>();
  Picture::Kept& kept = *picture.kept;
  if (!(kept.wanted == scale)) {
    kept.wanted = scale;
    kept.since = now;
  }
  const KeptPixels* old = kept.pixels.get();
  const bool other = !old || !(old->room == room) ||
                     (stage ? old->stage != stage && (old->view.empty() || old->view != picture.stage->view)
                            : old->stage || old->sprite != sprite || old->edition != sprite->edition);
  // While it grows or shrinks the pixels are stretched. One picture a frame gets sharp again, so that none takes long.
  const float off = other ? 1 : apart(scale, old->scale);
  const bool rests = now - kept.since >= kRest && drawn_ == 0;
  if (other || (off > 2 && sizeOf(*old) < kPlenty) || (off > 1.01f && (rests || kept.keeper != number_))) {
    auto made = std::make_shared<KeptPixels>();
    made->sprite = stage ? nullptr : sprite;
    made->edition = stage ? 0 : sprite->edition;
    made->stage = stage;
    made->view = stage ? picture.stage->view : "";
    made->room = room;
    made->scale = scale;
    std::shared_ptr<const KeptPixels> same = find(*made);
    if (!same) {
      same = draw(picture, made, place, inView, inView && other);
      if (same && (!stage || !made->view.empty())) remember(same);
    }
    if (same) {
      kept.pixels = same;
      kept.keeper = number_;
    } else if (other) {
      lacks_ |= inView && stage;
      return nullptr;
    }
  }
  return kept.pixels->bitmap.pixels() ? kept.pixels.get() : nullptr;
}

namespace {
bool showSame(const KeptPixels& a, const KeptPixels& b) {
  return a.sprite == b.sprite && a.edition == b.edition && a.room == b.room &&
         (a.stage == b.stage || (!a.view.empty() && a.view == b.view));
}
}  // namespace

std::shared_ptr<const KeptPixels> PictureKeeper::find(const KeptPixels& like) {
  const auto same = std::ranges::find_if(recent_, [&](const auto& pixels) {
    return showSame(*pixels, like) && apart(pixels->scale, like.scale) < 1.001f;
  });
  if (same == recent_.end()) return nullptr;
  std::rotate(same, same + 1, recent_.end());
  return recent_.back();
}

void PictureKeeper::remember(std::shared_ptr<const KeptPixels> pixels) {
  recentPixels_ += sizeOf(*pixels);
  recent_.push_back(std::move(pixels));
  std::size_t old = 0;
  while (recentPixels_ > kMostKept && old + 1 < recent_.size()) recentPixels_ -= sizeOf(*recent_[old++]);
  recent_.erase(recent_.begin(), recent_.begin() + std::ptrdiff_t(old));
}

namespace {

constexpr int kFine = 2;  // small faces have rough edges, so a stage is drawn so many times as fine

// Upright, its pixels lie on those of the screen, so that at rest it is as sharp as if drawn there. A clear pixel
// around it keeps its edges smooth; a solid one ends a pixel further in. Returns where the widget's own units are among
// the pixels.
RasterPainter::Place layOut(KeptPixels& kept, Vec2 low, Vec2 high, const RasterPainter::Place& place, float margin) {
  // Coarser both ways: a stage fills what is given to it, and would show another part of its space.
  const float wide = (high.x - low.x) * kept.scale.x, tall = (high.y - low.y) * kept.scale.y;
  const Vec2 scale = kept.scale * std::min({1.f, kMostPixels / wide, kMostPixels / tall});
  const bool upright = place.x.y == 0 && place.y.x == 0 && place.x.x > 0 && place.y.y < 0;
  const Vec2 origin = upright ? place.origin : Vec2{};
  const float left = std::floor(origin.x + low.x * scale.x) - margin,
              right = std::ceil(origin.x + high.x * scale.x) + margin;
  const float top = std::floor(origin.y - high.y * scale.y) - margin,
              bottom = std::ceil(origin.y - low.y * scale.y) + margin;
  kept.place = {(left - origin.x) / scale.x, (origin.y - bottom) / scale.y, (right - left) / scale.x,
                (bottom - top) / scale.y};
  kept.bitmap = Bitmap(int(right - left), int(bottom - top));
  return {{scale.x, 0}, {0, -scale.y}, {origin.x - left, origin.y - top}};
}

// Drawn once on black and once on white, the difference is what shows through.
void take(const Raster& raster, KeptPixels& kept, bool onWhite, bool isSolid) {
  Bitmap& made = kept.bitmap;
  const int fine = kept.stage ? kFine : 1;
  for (int y = 0; y < made.height(); ++y) {
    std::uint32_t* row = made.row(y);
    const std::uint32_t* drawn = raster.pixels() + std::ptrdiff_t(y) * fine * raster.stride();
    for (int x = 0; x < made.width(); ++x) {
      const std::uint32_t now = fine == 1 ? drawn[x] : meanOfFour(drawn + std::ptrdiff_t(x) * 2, raster.stride());
      if (!onWhite) {
        row[x] = (now & 0xFFFFFF) | (isSolid ? 0xFF000000 : 0);
        continue;
      }
      const int through = int(now >> 8 & 255) - int(row[x] >> 8 & 255);
      const auto opacity = std::uint32_t(std::clamp(through <= 1 ? 255 : 255 - through, 0, 255));
      auto channel = [&](int shift) { return std::min(row[x] >> shift & 255, opacity) << shift; };
      row[x] = opacity << 24 | channel(0) | channel(8) | channel(16);
    }
  }
}

}  // namespace

PictureKeeper::Haste PictureKeeper::hasteFor(const Picture& picture, bool inView, bool isMissing) const {
  if (patience <= 0) return inView ? kNow : kSpare;
  if (!isMissing) return kSpare;
  if (picture.isSolid && !picture.mayComeLater) return kNow;
  return picture.stage ? kSoon : kSpare;  // a sprite can be drawn as it is
}

// Null: there is more to do in the next frames. One picture after the other; a more urgent one takes the easel.
std::shared_ptr<const KeptPixels> PictureKeeper::draw(const Picture& picture, std::shared_ptr<KeptPixels> wanted,
                                                      const RasterPainter::Place& place, bool inView, bool isMissing) {
  const Haste haste = hasteFor(picture, inView, isMissing);
  const bool isBegun = work_ && work_->owner == picture.kept && showSame(*work_->pixels, *wanted);
  if (isBegun) work_->isWanted = true;
  const Time now = Time::clock::now();
  const std::chrono::duration<double> share(haste == kSpare ? patience / 2 : patience);
  const Time until =
      haste == kNow || patience <= 0 ? Time::max() : began_ + std::chrono::duration_cast<Time::duration>(share);
  if (drawn_ > 0 && (haste == kSpare || now > until)) return nullptr;
  if (!isBegun) {
    if (work_ && haste != kNow && haste <= work_->haste) return nullptr;
    work_ = Work{.owner = picture.kept, .pixels = std::move(wanted), .isSolid = picture.isSolid};
    // Where a region of a map will rest is unknown yet. So all of one size are, and need the same room.
    begin(inView || !(picture.stage && picture.isSolid) ? place : RasterPainter::Place{place.x, place.y, {}});
  }
  work_->haste = haste;
  ++drawn_;
  const bool isDone = work_->pixels->bitmap.width() == 0 || goOn(picture, until);
  took_ += std::chrono::duration<double>(Time::clock::now() - now).count();
  if (!isDone) return nullptr;
  const auto made = std::move(work_->pixels);
  work_.reset();
  return made;
}

void PictureKeeper::begin(const RasterPainter::Place& place) {
  if (!easel_) easel_ = std::make_unique<Easel>();
  auto& [raster, painter, scene] = *easel_;
  KeptPixels& kept = *work_->pixels;
  const Rect room = kept.room;
  Vec2 low{room.x, room.y}, high{room.x + room.width, room.y + room.height};
  Recorder shapes;
  if (!kept.stage) {
    kept.sprite->draw(shapes, room, {});
    if (!work_->isSolid) low = shapes.low, high = shapes.high;
  }
  if (!(low.x < high.x && low.y < high.y)) return;
  const RasterPainter::Place own = layOut(kept, low, high, place, work_->isSolid && !kept.stage ? -1 : 1);
  const int fine = kept.stage ? kFine : 1;
  raster.resize(kept.bitmap.width() * fine, kept.bitmap.height() * fine);
  work_->isLaidOut = !kept.stage;
  if (kept.stage) return;
  painter.depth = {};
  raster.begin({0, 0, 0}, {0, 0, 0});
  raster.clearFaces();
  painter.setPlace(own);
  shapes.playBack(painter);
}

bool PictureKeeper::goOn(const Picture& picture, Time until) {
  auto& [raster, painter, scene] = *easel_;
  Work& work = *work_;
  KeptPixels& kept = *work.pixels;
  for (;;) {
    if (!work.isLaidOut) {
      const float ground = work.onWhite ? 1 : 0;
      painter.depth = {};
      raster.begin({ground, ground, ground}, {ground, ground, ground});
      work.isLaidOut = scene.draw(picture.app(), kept.stage->getInChildren<Camera>(false), picture.stage, until);
      if (!work.isLaidOut) return false;
    }
    const int some = until == Time::max() ? 1 << 20 : 32 * threads_;  // tiles
    while (!raster.finish(threads_, some))
      if (Time::clock::now() > until) return false;
    take(raster, kept, work.onWhite, work.isSolid);
    if (work.onWhite || work.isSolid) break;
    work.onWhite = true;
    work.isLaidOut = !kept.stage;
    if (!kept.stage) raster.changeGround({1, 1, 1});
  }
  kept.bitmap.changed();
  return true;
}

}  // namespace runtime
