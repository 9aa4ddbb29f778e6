#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstring>
#include <mutex>
#include <system_error>
#include <thread>
#include <utility>

#include "runtime/raster_tile.h"

namespace runtime {

namespace {
void take(std::uint64_t& hash, std::uint64_t word) {
  hash = (hash ^ word) * 0xD6E8FEB86659FD93u;
  hash ^= hash >> 32;
}
}  // namespace

// Four running hashes side by side: a chain of one would wait for each multiplication.
std::uint64_t hashOf(const void* data, std::size_t bytes, std::uint64_t seed) {
  std::uint64_t h[4] = {seed + bytes, seed ^ 0x9E3779B97F4A7C15u, ~seed, seed + 0xD6E8FEB86659FD93u};
  const auto* p = static_cast<const unsigned char*>(data);
  for (; bytes >= 32; bytes -= 32, p += 32) {
    std::uint64_t words[4];
    std::memcpy(words, p, 32);
    for (int i = 0; i < 4; ++i) take(h[i], words[i]);
  }
  for (; bytes >= 4; bytes -= 4, p += 4) {
    std::uint32_t word;
    std::memcpy(&word, p, 4);
    take(h[0], word);
  }
  for (int i = 1; i < 4; ++i) take(h[0], h[i]);
  return h[0];
}

constexpr std::size_t kWorthHelp = 8;  // tiles

// Helper threads that wait between frames.
struct Raster::Crew {
  explicit Crew(int helpers) : wanted(helpers) {
    try {
      for (int i = 0; i < helpers; ++i) threads.emplace_back([this](const std::stop_token& stop) { help(stop); });
    } catch (const std::system_error&) {  // the system has no more threads: fewer will do
    }
  }
  ~Crew() {
    for (auto& t : threads) t.request_stop();
    wake.notify_all();
  }
  template <class Work>
  void run(int jobs, Work work) {
    if (threads.empty() || jobs < int(kWorthHelp)) {
      for (int i = 0; i < jobs; ++i) work(i, own);
      return;
    }
    next = 0;
    count = jobs;
    call = [](void* w, int i, Scratch& s) { (*static_cast<Work*>(w))(i, s); };
    context = &work;
    {
      std::lock_guard lock(mutex);
      working = int(threads.size());
      ++round;
    }
    wake.notify_all();
    take(own);
    std::unique_lock lock(mutex);
    done.wait(lock, [this] { return working == 0; });
  }

  const int wanted;

 private:
  void take(Scratch& scratch) {
    for (int i; (i = next++) < count;) call(context, i, scratch);
  }
  void help(const std::stop_token& stop) {
    auto scratch = std::make_unique<Scratch>();
    std::unique_lock lock(mutex);
    for (unsigned seen = 0;;) {
      if (!wake.wait(lock, stop, [&] { return round != seen; })) return;
      seen = round;
      lock.unlock();
      take(*scratch);
      lock.lock();
      if (--working == 0) done.notify_one();
    }
  }
  Scratch own;
  std::atomic<int> next{0};
  int count = 0, working = 0;
  unsigned round = 0;
  void (*call)(void*, int, Scratch&) = nullptr;
  void* context = nullptr;
  std::mutex mutex;
  std::condition_variable_any wake, done;
  std::vector<std::jthread> threads;
};

Raster::Raster() = default;
Raster::~Raster() = default;

void Raster::resize(int width, int height) {
  if (width == width_ && height == height_) return;
  width_ = width;
  height_ = height;
  tilesAcross_ = (width + kWide - 1) / kWide;
  tilesDown_ = (height + kHigh - 1) / kHigh;
  pixels_.assign(std::size_t(stride()) * std::size_t(height), 0);
  tiles_.clear();
  tiles_.resize(std::size_t(tilesAcross_) * std::size_t(tilesDown_));
  things_.clear();
  thingsSeen_ = 0;
  hasFaces_ = false;
}

void Raster::begin(Color top, Color bottom) {
  backTop_ = lanes(top);
  backBottom_ = lanes(bottom);
  shapes_.clear();
  points_.clear();
  ends_.clear();
  background_ = hashOf(&backTop_, sizeof backTop_, hashOf(&backBottom_, sizeof backBottom_, 1));
  for (Tile& tile : tiles_) {
    tile.shapes.clear();
    tile.ofShapes = background_;
    tile.hidden = false;
  }
}

void Raster::clearFaces() {
  hasFaces_ = facesChanged_ = true;
  thingsSeen_ = 0;
}

bool Raster::knowsThing(std::uint64_t state) {
  if (thingsSeen_ == things_.size()) things_.emplace_back();
  Thing& thing = things_[thingsSeen_++];
  if (state && thing.state == state) return true;
  thing.state = state;
  thing.faces.clear();
  thing.touches.clear();
  return false;
}

void Raster::fillTiles() {
  for (Tile& tile : tiles_) {
    tile.faces.clear();
    tile.looks.clear();
    tile.form = tile.shadows = 0;
  }
  things_.resize(thingsSeen_);
  for (const Thing& thing : things_)
    for (const Thing::Touch& touch : thing.touches) {
      Tile& tile = tiles_[touch.tile];
      tile.faces.push_back(&thing.faces[touch.face]);
      tile.looks.push_back(touch.look);
      take(tile.form, touch.form);
      tile.shadows += touch.shadows;
    }
  for (Tile& tile : tiles_) tile.hashFaces();
}

constexpr float kSmall = 30;  // pixels, within which shadows need no detail

void Raster::face(std::span<const Corner> corners, const Look& look) {
  const std::size_t count = corners.size();
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Corner& c : corners) {
    low = {std::min(low.x, c.place.x), std::min(low.y, c.place.y)};
    high = {std::max(high.x, c.place.x), std::max(high.y, c.place.y)};
  }
  if (!(high.x > 0 && high.y > 0 && low.x < float(width_) && low.y < float(height_))) return;

  Light light[4];
  const bool small = high.x - low.x < kSmall && high.y - low.y < kSmall;
  const bool underSun = look.shadowed && isUnder(sunGrid, corners, &Corner::onSunGrid);
  const bool underSky = look.shadowed && isUnder(skyGrid, corners, &Corner::onSkyGrid);
  const bool baked = small || (!underSun && !underSky);  // light at the corners is enough
  Vec4 shade[4], sun[4], onSun[4], onSky[4];
  for (std::size_t i = 0; i < count; ++i) {
    const Corner& c = corners[i];
    onSun[i] = Vec4{c.onSunGrid.x, c.onSunGrid.y, c.onSunGrid.z, c.onPattern.x};
    onSky[i] = Vec4{c.onSkyGrid.x, c.onSkyGrid.y, c.onSkyGrid.z, c.onPattern.y};
    shade[i] = lanes(c.shade);
    sun[i] = lanes(c.sun);
    if (!baked) continue;
    if (underSun) light[i].sun = sunGrid.lit(c.onSunGrid.x, c.onSunGrid.y, c.onSunGrid.z);
    if (underSky) light[i].open = openness(skyGrid.at(c.onSkyGrid.x, c.onSkyGrid.y) - c.onSkyGrid.z);
    shade[i] = lighten(shade[i], sun[i], light[i]);
    sun[i] = Vec4{};
  }

  // Everything follows from three corners; the fourth must fit.
  auto area = [&](std::size_t i, std::size_t j, std::size_t k) {
    const Vec3 &a = corners[i].place, &b = corners[j].place, &c = corners[k].place;
    return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
  };
  std::size_t second = 1, third = 2, fourth = 3;
  float whole = area(0, 1, 2);
  if (count == 4 && area(0, 2, 3) > whole) whole = area(0, 2, 3), second = 2, third = 3, fourth = 1;
  if (whole <= 1e-5f) return;  // turned away, or too thin to see
  if (count == 4) {
    const float toSecond = area(0, fourth, third) / whole, toThird = area(0, second, fourth) / whole;
    auto differs = [&](const Vec4* v) {
      const Vec4 off = v[0] + (v[second] - v[0]) * toSecond + (v[third] - v[0]) * toThird - v[fourth];
      const Vec4 square = off * off;
      return square[0] + square[1] + square[2] > 12;
    };
    if (differs(shade) || differs(sun)) {
      const Corner other[3] = {corners[0], corners[2], corners[3]};
      face(corners.first(3), look);
      return face(other, look);
    }
  }

  if (thingsSeen_ == 0) knowsThing(0);
  Thing& thing = things_[thingsSeen_ - 1];
  Face& f = thing.faces.emplace_back();
  const Vec3 origin = corners[0].place;
  const Vec2 ab{corners[second].place.x - origin.x, corners[second].place.y - origin.y},
      ac{corners[third].place.x - origin.x, corners[third].place.y - origin.y};
  auto slope = [&](Vec4 atA, Vec4 atB, Vec4 atC) {
    const Vec4 b = atB - atA, c = atC - atA;
    const Vec4 x = (b * ac.y - c * ab.y) * (1 / whole), y = (c * ab.x - b * ac.x) * (1 / whole);
    return Slope{atA - x * origin.x - y * origin.y, x, y};
  };
  f.shade = slope(shade[0], shade[second], shade[third]);
  f.sun = baked ? Slope{} : slope(sun[0], sun[second], sun[third]);
  f.onSun = baked && !look.pattern ? Slope{} : slope(onSun[0], onSun[second], onSun[third]);
  f.onSky = baked && !look.pattern ? Slope{} : slope(onSky[0], onSky[second], onSky[third]);
  const Slope depth = slope(all(origin.z), all(corners[second].place.z), all(corners[third].place.z));
  f.depth = {depth.x[0], depth.y[0], depth.start[0]};
  f.top = std::max(low.y, -1.f);
  f.bottom = std::min(high.y, float(height_) + 1);
  f.pattern = look.pattern;
  f.patternStrength = look.patternStrength;
  f.underSun = !baked && underSun;
  f.underSky = !baked && underSky;
  f.patch = look.patch;
  f.setEdges(corners);
  findTiles(thing, low, high);
}

// Whether something near a face is higher, so that shadows have to be looked up.
bool Raster::isUnder(const HeightGrid& grid, std::span<const Corner> corners, Vec3 Corner::*place) {
  Vec3 low = corners[0].*place, high = low;
  for (const Corner& c : corners) {
    const Vec3 p = c.*place;
    low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y), 0};
  }
  return grid.part({low.x, low.y}, {high.x, high.y}).highest > low.z;
}

void Raster::Face::setEdges(std::span<const Corner> corners) {
  edgeX = edgeY = edge = Vec4{};
  from = to = all(-1e9f);
  perRowFrom = perRowTo = Vec4{};
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Vec3 &a = corners[i].place, &b = corners[(i + 1) % corners.size()].place;
    const float x = a.y - b.y, y = b.x - a.x, start = a.x * b.y - b.x * a.y;
    edgeX[i] = x;
    edgeY[i] = y;
    edge[i] = start;
    const float inverse = x >= 0 ? -1 / std::max(x, 1e-6f) : 1 / std::min(x, -1e-6f);
    // By reference: GCC 16.2 loses what is written to (a ? one : other)[i].
    Vec4 &crossing = x >= 0 ? from : to, &perRow = x >= 0 ? perRowFrom : perRowTo;
    crossing[i] = start * inverse;
    perRow[i] = y * inverse;
  }
}

void Raster::Tile::hashFaces() {
  ofFaces = form;
  for (std::size_t i = 0; i < looks.size(); ++i)
    if (form != drawnForm || owns[i]) take(ofFaces, looks[i]);
}

void Raster::findTiles(Thing& thing, Vec2 low, Vec2 high) const {
  const Face& f = thing.faces.back();
  const std::uint64_t hash = f.hash(), form = f.form();
  const auto index = std::uint32_t(thing.faces.size() - 1);
  // A tile sees one pixel beyond its sides.
  const int firstX = int(std::max(low.x - 1, 0.f)) / kWide,
            lastX = int(std::min(high.x + 1, float(width_ - 1))) / kWide;
  const int firstY = int(std::max(low.y - 1, 0.f)) / kHigh,
            lastY = int(std::min(high.y + 1, float(height_ - 1))) / kHigh;
  const Vec4 none{}, right = f.edgeX > none ? all(kWide + 1) : all(-1),
                     lower = f.edgeY > none ? all(kHigh + 1) : all(-1);
  // The state of the shadows that this face receives within a tile.
  auto versionIn = [&](const HeightGrid& grid, const Slope& place, Vec2 middle, Vec2 half) {
    const Vec4 at = place.at(middle.x, middle.y);
    const Vec2 reach{std::abs(place.x[0]) * half.x + std::abs(place.y[0]) * half.y,
                     std::abs(place.x[1]) * half.x + std::abs(place.y[1]) * half.y};
    return grid.part(Vec2{at[0], at[1]} - reach, Vec2{at[0], at[1]} + reach).version;
  };
  for (int y = firstY; y <= lastY; ++y)
    for (int x = firstX; x <= lastX; ++x) {
      // Not when the whole tile lies beyond one edge.
      const Int4 beyond = f.edgeX * (right + float(x * kWide)) + f.edgeY * (lower + float(y * kHigh)) + f.edge < none;
      if (beyond[0] | beyond[1] | beyond[2] | beyond[3]) continue;
      std::uint64_t state[3] = {hash, 0, 0};
      if (f.underSun || f.underSky) {
        const Vec2 from{std::max(low.x, float(x * kWide - 1)), std::max(low.y, float(y * kHigh - 1))};
        const Vec2 to{std::min(high.x, float(x * kWide + kWide + 1)), std::min(high.y, float(y * kHigh + kHigh + 1))};
        const Vec2 middle = (from + to) * 0.5f, half = (to - from) * 0.5f;
        if (f.underSun) state[1] = versionIn(sunGrid, f.onSun, middle, half);
        if (f.underSky) state[2] = versionIn(skyGrid, f.onSky, middle, half);
      }
      const bool shadowed = f.underSun || f.underSky;
      const std::uint64_t look = (hashOf(state, sizeof state, 4) & ~std::uint64_t{1}) | shadowed;
      const std::uint64_t shadows = shadowed ? hashOf(state + 1, sizeof state - sizeof *state, form) : 0;
      thing.touches.push_back({std::uint32_t(y * tilesAcross_ + x), index, look, form, shadows});
    }
}

void Raster::shape(std::span<const Vec2> points, std::span<const int> ends, const Paint& paint, const Clip& clip,
                   const Depth& depth) {
  if (points.size() < 3 || (paint.from[3] <= 0 && paint.to[3] <= 0)) return;
  Vec2 low = points[0], high = points[0];
  for (Vec2 p : points) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  const float edge = 1e6f;
  if (!(low.x > -edge && low.y > -edge && high.x < edge && high.y < edge)) return;  // also refuses what is no number
  const int left = std::max({0, clip.left, int(std::floor(low.x))});
  const int top = std::max({0, clip.top, int(std::floor(low.y))});
  const int right = std::min({width_, clip.right, int(std::ceil(high.x))});
  const int bottom = std::min({height_, clip.bottom, int(std::ceil(high.y))});
  if (left >= right || top >= bottom) return;

  Shape& s = shapes_.emplace_back();
  std::memset(static_cast<void*>(&s), 0, sizeof s);  // gaps between the fields count in the hash
  s.left = left, s.top = top, s.right = right, s.bottom = bottom;
  if (clip.fade > 0 && bottom > clip.bottom - clip.fade) s.fadeFrom = clip.bottom - clip.fade, s.fadeTo = clip.bottom;
  s.paint = paint;
  s.depth = depth;
  std::uint64_t hash = hashOf(&s, sizeof s, 3);
  s.hash = hash = hashOf(points.data(), points.size_bytes(), hash);
  s.firstPoint = int(points_.size());
  s.firstEnd = int(ends_.size());
  points_.insert(points_.end(), points.begin(), points.end());
  ends_.insert(ends_.end(), ends.begin(), ends.end());
  s.lastEnd = int(ends_.size());

  const auto index = std::uint32_t(shapes_.size() - 1);
  for (int y = top / kHigh; y <= (bottom - 1) / kHigh; ++y)
    for (int x = left / kWide; x <= (right - 1) / kWide; ++x) {
      Tile& tile = tiles_[std::size_t(y * tilesAcross_ + x)];
      if (paint.bitmap) {
        const Cover cover = coverOf(s, x * kWide, y * kHigh);
        if (cover == Cover::kNone) continue;
        if (cover == Cover::kWhole) {  // whatever lies below doesn't matter
          tile.shapes.clear();
          tile.ofShapes = 0;
          tile.hidden = true;
        }
      }
      tile.shapes.push_back(index);
      tile.ofShapes = hashOf(&hash, sizeof hash, tile.ofShapes);
    }
}

bool Raster::finish(int threads, int mostTiles) {
  dirty_.clear();
  changed_ = {};
  if (std::exchange(facesChanged_, false)) fillTiles();
  bool all = true;
  for (std::size_t i = 0; i < tiles_.size(); ++i) {
    Tile& tile = tiles_[i];
    const std::uint64_t now = (tile.hidden ? 0 : tile.ofFaces * 3) + tile.ofShapes;
    if (now == tile.drawn) continue;
    all = int(dirty_.size()) < mostTiles;
    if (!all) break;
    tile.drawn = now;
    dirty_.push_back(int(i));
    const int row = int(i) / tilesAcross_ * kHigh;
    if (changed_.to == 0) changed_.from = row;
    changed_.to = std::min(row + kHigh, height_);
  }
  // A few tiles need no help, so nobody is woken or even hired for them.
  const int helpers = dirty_.size() < kWorthHelp ? 0 : threads - 1;
  if (!crew_ || (helpers > 0 && crew_->wanted != helpers)) crew_ = std::make_unique<Crew>(helpers);
  crew_->run(int(dirty_.size()), [this](int i, Scratch& scratch) { drawTile(dirty_[std::size_t(i)], scratch); });
  return all;
}

void Raster::drawTile(int index, Scratch& s) {
  Tile& tile = tiles_[std::size_t(index)];
  const int left = index % tilesAcross_ * kTileWidth, top = index / tilesAcross_ * kTileHeight;
  const int wide = std::min(kTileWidth, width_ - left), high = std::min(kTileHeight, height_ - top);
  Area area{left,
            top,
            wide,
            high,
            &pixels_[std::size_t(top) * std::size_t(stride()) + std::size_t(left)],
            stride(),
            {0, 0, wide, high}};
  // Only what looks different now; all of it when its pixels are of another time.
  Window changed{kWide, kHigh, 0, 0};
  bool shown = tile.drawnBelow == below(tile) && (tile.hidden || tile.faces.empty());
  if (isKept(tile)) {
    shown = tile.drawnBelow == tile.kept->below;
    if (tile.kept->below != below(tile)) changed = relight(tile, area, s);
  }
  if (shown) area.drawn = changedPart(tile, area, changed);
  if (!area.drawn.empty()) {
    if (tile.hidden)
      s.clear();
    else if (tile.faces.empty())
      drawBackground(area, s);
    else
      drawSpace(tile, area, s);
    drawShapes(tile, area, s);
  }
  tile.drawnBelow = below(tile);
  tile.drawnShapes.clear();
  for (const std::uint32_t which : tile.shapes)
    tile.drawnShapes.push_back({shapes_[which].hash, partOf(shapes_[which], area)});
}

// A number for what a tile shows under its shapes.
std::uint64_t Raster::below(const Tile& tile) const { return tile.hidden ? 0 : tile.ofFaces * 3 + background_; }

// All its faces are where they were.
bool Raster::isKept(const Tile& tile) const {
  return !tile.hidden && tile.kept && tile.form == tile.drawnForm && background_ == tile.drawnBackground;
}

Raster::Window Raster::partOf(const Shape& shape, const Area& area) const {
  return {std::max(0, shape.left - area.left), std::max(0, shape.top - area.top),
          std::min(area.wide, shape.right - area.left), std::min(area.high, shape.bottom - area.top)};
}

// Where the shapes over a tile aren't what they were: an arrow that bobs, not the ring that it points to.
Raster::Window Raster::changedPart(const Tile& tile, const Area& area, Window changed) const {
  const std::vector<Tile::DrawnShape>& before = tile.drawnShapes;
  const std::vector<std::uint32_t>& now = tile.shapes;
  const auto same = [&](std::size_t i, std::size_t j) { return before[i].hash == shapes_[now[j]].hash; };
  std::size_t first = 0, last = 0;  // so many are the same at both ends
  const std::size_t fewer = std::min(before.size(), now.size());
  while (first < fewer && same(first, first)) ++first;
  while (last < fewer - first && same(before.size() - 1 - last, now.size() - 1 - last)) ++last;
  const bool paired = before.size() == now.size();
  for (std::size_t i = first; i < before.size() - last; ++i)
    if (!paired || !same(i, i)) changed.include(before[i].part);
  for (std::size_t i = first; i < now.size() - last; ++i)
    if (!paired || !same(i, i)) changed.include(partOf(shapes_[now[i]], area));
  // A row of a bitmap is drawn as a whole, as its pixels follow from the first one.
  for (bool grows = true; grows;) {
    grows = false;
    for (const std::uint32_t which : now) {
      const Window part = partOf(shapes_[which], area);
      if (!shapes_[which].paint.bitmap || !part.meets(changed)) continue;
      grows |= part.left < changed.left || part.right > changed.right;
      changed.left = std::min(changed.left, part.left);
      changed.right = std::max(changed.right, part.right);
    }
  }
  return changed;
}

// The background's colour in a row of the picture.
Vec4 Raster::ground(int y) const { return backTop_ + (backBottom_ - backTop_) * ((float(y) + 0.5f) / float(height_)); }

void Raster::drawBackground(const Area& area, Scratch& s) const {
  s.clear();
  for (int y = area.drawn.top; y < area.drawn.bottom; ++y) {
    const Vec4 color = ground(area.top + y);
    std::uint32_t steps[4], *row = area.row(y);
    for (int i = 0; i < 4; ++i) steps[i] = pack(color + kDither[y & 3][i]);
    for (int x = area.drawn.left; x < area.drawn.right; ++x) row[x] = steps[x & 3];
  }
}

}  // namespace runtime
