#include "runtime/kept_picture.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <atomic>
#include <functional>
#include <string>
#include <utility>

namespace runtime {

namespace {

constexpr double kRest = 0.25;          // seconds for which a picture keeps its size before it is drawn sharply for it
constexpr long kMostKept = 20'000'000;  // pixels, for those who show the same again
constexpr long kPlenty = 1'000'000;     // pixels of a picture that is sharp enough for as long as it grows

int nextNumber() {
  static std::atomic<int> last{0};
  return ++last;
}

Motif motifOf(const Picture& picture, const Sprite* sprite, Rect room) {
  if (sprite) return {sprite, nullptr, room, std::size_t(sprite->edition)};
  const std::string& view = picture.stage->view;
  return {nullptr, picture.stage, room, view.empty() ? 0 : std::hash<std::string>()(view)};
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
  idleFrames_ = std::exchange(hasDrawn_, false) || work_ ? 0 : idleFrames_ + 1;
  lacks_ = false;
  took_ = 0;
  if (idleFrames_ != kLong || !easel_) return;
  easel_.reset();
#ifdef __GLIBC__
  malloc_trim(0);  // large rooms that were given back stay with the program otherwise
#endif
}

const KeptPixels* PictureKeeper::keep(const Picture& picture, const Sprite* sprite, Rect room,
                                      const RasterPainter::Place& place, bool inView) {
  const Vec2 scale{std::hypot(place.x.x, place.x.y), std::hypot(place.y.x, place.y.y)};
  if (scale.x < 1e-4f || scale.y < 1e-4f || room.width <= 0 || room.height <= 0) return nullptr;
  if (!picture.kept) picture.kept = std::make_shared<Picture::Kept>();
  Picture::Kept& kept = *picture.kept;
  const double now = picture.app().clock.realTime;
  if (!(kept.wanted == scale)) kept.wanted = scale, kept.since = now;

  const Motif motif = motifOf(picture, sprite, room);
  const bool isMissing = !kept.pixels || !(kept.pixels->motif == motif);
  if (isMissing || isBlurred(kept, now)) {
    Pixels made = find(motif, scale, 1.001f);
    if (!made && isMissing && picture.stage && patience > 0) made = find(motif, scale, 2);  // sharp when it rests
    if (!made) made = draw(picture, motif, scale, place, hasteFor(picture, inView, isMissing));
    if (made) {
      kept.pixels = std::move(made);
      kept.keeper = number_;
    } else if (isMissing) {
      lacks_ |= inView && !sprite;  // a sprite can be drawn as it is
      return nullptr;
    }
  }
  return kept.pixels->bitmap.pixels() ? kept.pixels.get() : nullptr;
}

// While a picture grows or shrinks, its pixels are stretched.
bool PictureKeeper::isBlurred(const Picture::Kept& kept, double now) const {
  const float off = apart(kept.wanted, kept.pixels->scale);
  const bool rests = now - kept.since >= kRest || kept.keeper != number_;
  return (off > 1.01f && rests) || (off > 2 && sizeOf(*kept.pixels) < kPlenty);
}

PictureKeeper::Haste PictureKeeper::hasteFor(const Picture& picture, bool inView, bool isMissing) const {
  if (!inView) return kSpare;
  if (patience <= 0) return kNow;
  if (!isMissing) return kSpare;
  if (picture.stage) return kSoon;
  return picture.isSolid ? kNow : kSpare;  // to show a whole sky as it is takes as long as to keep it
}

// --- Those who show the same

PictureKeeper::Pixels PictureKeeper::find(const Motif& motif, Vec2 scale, float furthest) {
  const auto same = std::ranges::find_if(
      recent_, [&](const Pixels& p) { return p->motif == motif && apart(p->scale, scale) < furthest; });
  if (same == recent_.end()) return nullptr;
  std::rotate(same, same + 1, recent_.end());
  return recent_.back();
}

void PictureKeeper::remember(Pixels pixels) {
  recentPixels_ += sizeOf(*pixels);
  recent_.push_back(std::move(pixels));
  std::size_t old = 0;
  while (recentPixels_ > kMostKept && old + 1 < recent_.size()) recentPixels_ -= sizeOf(*recent_[old++]);
  recent_.erase(recent_.begin(), recent_.begin() + std::ptrdiff_t(old));
}

// --- Drawing

// One picture after the other; one with more haste takes the easel. Null: it isn't finished.
PictureKeeper::Pixels PictureKeeper::draw(const Picture& picture, const Motif& motif, Vec2 scale,
                                          const RasterPainter::Place& place, Haste haste) {
  const bool isBegun =
      work_ && work_->owner == picture.kept && easel_->motif() == motif && easel_->motif().stage == motif.stage;
  if (isBegun) work_->isWanted = true;

  const Time now = Time::clock::now();
  Time until = Time::max();
  if (haste != kNow && patience > 0) {
    const std::chrono::duration<double> share(haste == kSpare ? patience / 2 : patience);
    until = began_ + std::chrono::duration_cast<Time::duration>(share);
  }
  if (hasDrawn_ && (haste == kSpare || now > until)) return nullptr;
  if (!isBegun) {
    if (work_ && haste != kNow && haste <= work_->haste) return nullptr;
    if (!easel_) easel_ = std::make_unique<Easel>();
    easel_->begin(motif, place, scale, picture.isSolid);
  }
  work_ = Work{picture.kept, haste, true};
  hasDrawn_ = true;
  Pixels made = easel_->goOn(until, threads_);
  took_ += std::chrono::duration<double>(Time::clock::now() - now).count();
  if (!made) return nullptr;
  work_.reset();
  if (motif.sprite || motif.edition != 0) remember(made);  // another stage may get the place of one without a name
  return made;
}

}  // namespace runtime
