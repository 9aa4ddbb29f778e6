#include "runtime/raster.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <condition_variable>
#include <cstring>
#include <limits>
#include <mutex>
#include <thread>

namespace runtime {

namespace {

using Int4 = std::int32_t __attribute__((vector_size(16)));
using Byte16 = std::uint8_t __attribute__((vector_size(16)));

constexpr int kWide = Raster::kTileWidth, kHigh = Raster::kTileHeight;
constexpr float kFar = std::numeric_limits<float>::max();

// Where the four samples of a pixel lie: turned, so that steep and flat edges are equally smooth.
constexpr Vec4 kSampleX{0.375f, 0.875f, 0.125f, 0.625f};
constexpr Vec4 kSampleY{0.125f, 0.375f, 0.625f, 0.875f};

inline Vec4 all(float v) { return Vec4{v, v, v, v}; }
inline Vec4 least(Vec4 a, Vec4 b) { return a < b ? a : b; }
inline Vec4 most(Vec4 a, Vec4 b) { return a > b ? a : b; }
inline Vec4 lanes(Color c) { return Vec4{c.b * 255, c.g * 255, c.r * 255, c.a}; }

// Colour 0 to 255 as a pixel without gaps.
inline std::uint32_t pack(Vec4 c) {
  const Byte16 bytes = reinterpret_cast<Byte16>(__builtin_convertvector(c, Int4));
  const Byte16 order{0, 4, 8, 12, 0, 4, 8, 12, 0, 4, 8, 12, 0, 4, 8, 12};
  return std::uint32_t(reinterpret_cast<Int4>(__builtin_shuffle(bytes, order))[0]) | 0xFF000000u;
}
inline Vec4 unpack(std::uint32_t p) {
  return Vec4{float(p & 255), float(p >> 8 & 255), float(p >> 16 & 255), 0};
}

// Added before rounding, it hides the steps of a slow gradient.
constexpr float kDither[4][4] = {{0.03f, 0.53f, 0.16f, 0.66f},
                                 {0.78f, 0.28f, 0.91f, 0.41f},
                                 {0.22f, 0.72f, 0.09f, 0.59f},
                                 {0.97f, 0.47f, 0.84f, 0.34f}};

// Four running hashes side by side: a chain of one would wait for each multiplication.
std::uint64_t hashOf(const void* data, std::size_t bytes, std::uint64_t seed) {
  std::uint64_t h[4] = {seed + bytes, seed ^ 0x9E3779B97F4A7C15u, ~seed, seed + 0xD6E8FEB86659FD93u};
  const auto* p = static_cast<const unsigned char*>(data);
  auto take = [](std::uint64_t& hash, std::uint64_t word) {
    hash = (hash ^ word) * 0xD6E8FEB86659FD93u;
    hash ^= hash >> 32;
  };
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

// A value that changes evenly over the picture.
struct Slope {
  Vec4 start, x, y;
  Vec4 at(float px, float py) const { return start + x * px + y * py; }
};

}  // namespace

struct Raster::Triangle {
  Slope shade, sun;      // blue, green, red
  Slope onSun, onSky;    // place on the grids; the last lanes hold the place on the pattern
  float edgeX[3], edgeY[3], edge[3];  // inside where edgeX * x + edgeY * y + edge >= 0
  float depthX, depthY, depth;
  float patternStrength;
  const Pattern* pattern;
  std::uint64_t shadowed;  // version of the shadows it may receive; 0: receives none
};

struct Raster::Shape {
  int firstPoint, lastPoint, firstEnd, lastEnd;
  int left, top, right, bottom;  // pixels that it can touch
  Paint paint;
  Depth depth;
};

struct Raster::Tile {
  std::vector<std::uint32_t> triangles, shapes;
  std::uint64_t hash = 0, drawn = 0;
};

// What one thread needs to draw a tile.
struct Raster::Scratch {
  Vec4 depth[kWide * kHigh];
  Int4 owner[kWide * kHigh];  // index in the tile's triangles, plus one, for each sample
  float cover[kHigh][kWide + 2];
  int coverFrom[kHigh], coverTo[kHigh];
};

// Helper threads that wait between frames.
struct Raster::Crew {
  explicit Crew(int helpers) {
    for (int i = 0; i < helpers; ++i) threads.emplace_back([this](std::stop_token stop) { help(stop); });
  }
  ~Crew() {
    for (auto& t : threads) t.request_stop();
    wake.notify_all();
  }
  template <class Work>
  void run(int jobs, Work work) {
    if (threads.empty() || jobs < 8) {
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
  pixels_.assign(std::size_t(width) * std::size_t(height), 0);
  tiles_.clear();
  tiles_.resize(std::size_t(tilesAcross_) * std::size_t(tilesDown_));
}

void Raster::begin(Color top, Color bottom) {
  backTop_ = lanes(top);
  backBottom_ = lanes(bottom);
  triangles_.clear();
  shapes_.clear();
  points_.clear();
  ends_.clear();
  const std::uint64_t ground = hashOf(&backTop_, sizeof backTop_, hashOf(&backBottom_, sizeof backBottom_, 1));
  for (Tile& tile : tiles_) {
    tile.triangles.clear();
    tile.shapes.clear();
    tile.hash = ground;
  }
}

void Raster::triangle(const Corner& a, const Corner& b, const Corner& c, const Look& look) {
  const Vec2 ab{b.place.x - a.place.x, b.place.y - a.place.y}, ac{c.place.x - a.place.x, c.place.y - a.place.y};
  const float area = ab.x * ac.y - ac.x * ab.y;
  if (area <= 1e-5f) return;  // turned away, or too thin to see
  const float left = std::min({a.place.x, b.place.x, c.place.x}), right = std::max({a.place.x, b.place.x, c.place.x});
  const float top = std::min({a.place.y, b.place.y, c.place.y}), bottom = std::max({a.place.y, b.place.y, c.place.y});
  if (!(right > 0 && bottom > 0 && left < float(width_) && top < float(height_))) return;

  Triangle& t = triangles_.emplace_back();
  const float share = 1 / area;
  auto slope = [&](Vec4 atA, Vec4 atB, Vec4 atC) {
    const Vec4 b1 = atB - atA, c1 = atC - atA;
    const Vec4 x = (b1 * ac.y - c1 * ab.y) * share, y = (c1 * ab.x - b1 * ac.x) * share;
    return Slope{atA - x * a.place.x - y * a.place.y, x, y};
  };
  auto grids = [](Vec3 place, float pattern) { return Vec4{place.x, place.y, place.z, pattern}; };
  t.shade = slope(lanes(a.shade), lanes(b.shade), lanes(c.shade));
  t.sun = slope(lanes(a.sun), lanes(b.sun), lanes(c.sun));
  t.onSun = slope(grids(a.onSunGrid, a.onPattern.x), grids(b.onSunGrid, b.onPattern.x), grids(c.onSunGrid, c.onPattern.x));
  t.onSky = slope(grids(a.onSkyGrid, a.onPattern.y), grids(b.onSkyGrid, b.onPattern.y), grids(c.onSkyGrid, c.onPattern.y));
  const Slope depth = slope(all(a.place.z), all(b.place.z), all(c.place.z));
  t.depth = depth.start[0];
  t.depthX = depth.x[0];
  t.depthY = depth.y[0];
  const Vec3* p[3] = {&a.place, &b.place, &c.place};
  for (int i = 0; i < 3; ++i) {
    const Vec3 &from = *p[i], &to = *p[(i + 1) % 3];
    t.edgeX[i] = from.y - to.y;
    t.edgeY[i] = to.x - from.x;
    t.edge[i] = from.x * to.y - to.x * from.y;
  }
  t.pattern = look.pattern;
  t.patternStrength = look.patternStrength;
  t.shadowed = 0;
  if (look.shadowed) {
    auto version = [](const HeightGrid& grid, Vec3 u, Vec3 v, Vec3 w) {
      return grid.version({std::min({u.x, v.x, w.x}), std::min({u.y, v.y, w.y})},
                          {std::max({u.x, v.x, w.x}), std::max({u.y, v.y, w.y})});
    };
    t.shadowed = 1 + (version(sunGrid, a.onSunGrid, b.onSunGrid, c.onSunGrid) << 32) +
                 version(skyGrid, a.onSkyGrid, b.onSkyGrid, c.onSkyGrid);
  }

  const std::uint64_t hash = hashOf(&t, sizeof t, 2);
  const auto index = std::uint32_t(triangles_.size() - 1);
  const int firstX = std::max(0, int(left) / kWide), lastX = std::min(tilesAcross_ - 1, int(right) / kWide);
  const int firstY = std::max(0, int(top) / kHigh), lastY = std::min(tilesDown_ - 1, int(bottom) / kHigh);
  for (int y = firstY; y <= lastY; ++y)
    for (int x = firstX; x <= lastX; ++x) {
      bool touches = true;  // unless the whole tile lies beyond one edge
      for (int i = 0; touches && i < 3; ++i)
        touches = t.edgeX[i] * float((x + (t.edgeX[i] > 0)) * kWide) + t.edgeY[i] * float((y + (t.edgeY[i] > 0)) * kHigh) +
                      t.edge[i] >= 0;
      if (!touches) continue;
      Tile& tile = tiles_[std::size_t(y * tilesAcross_ + x)];
      tile.triangles.push_back(index);
      tile.hash = hashOf(&hash, sizeof hash, tile.hash);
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
  s.paint = paint;
  s.depth = depth;
  std::uint64_t hash = hashOf(&s, sizeof s, 3);
  hash = hashOf(points.data(), points.size_bytes(), hash);
  s.firstPoint = int(points_.size());
  s.firstEnd = int(ends_.size());
  points_.insert(points_.end(), points.begin(), points.end());
  ends_.insert(ends_.end(), ends.begin(), ends.end());
  s.lastPoint = int(points_.size());
  s.lastEnd = int(ends_.size());

  const auto index = std::uint32_t(shapes_.size() - 1);
  for (int y = top / kHigh; y <= (bottom - 1) / kHigh; ++y)
    for (int x = left / kWide; x <= (right - 1) / kWide; ++x) {
      Tile& tile = tiles_[std::size_t(y * tilesAcross_ + x)];
      tile.shapes.push_back(index);
      tile.hash = hashOf(&hash, sizeof hash, tile.hash);
    }
}

void Raster::finish(int threads) {
  dirty_.clear();
  changed_ = {};
  for (std::size_t i = 0; i < tiles_.size(); ++i)
    if (tiles_[i].hash != tiles_[i].drawn) {
      tiles_[i].drawn = tiles_[i].hash;
      dirty_.push_back(int(i));
      const int row = int(i) / tilesAcross_ * kHigh;
      if (changed_.to == 0) changed_.from = row;
      changed_.to = std::min(row + kHigh, height_);
    }
  if (!crew_) crew_ = std::make_unique<Crew>(threads - 1);
  crew_->run(int(dirty_.size()), [this](int i, Scratch& scratch) { drawTile(dirty_[std::size_t(i)], scratch); });
}

// --- One tile. Coordinates are pixels from its upper left corner, unless they say otherwise.

namespace {

// The pixels of one row that a triangle touches, and among them those that it covers wholly.
struct Row {
  int from, to, innerFrom, innerTo;
};

template <class Triangle>
struct Filler {
  const Triangle& t;
  float edge[3], low[3], high[3], inverse[3], depth;
  Filler(const Triangle& triangle, float left, float top) : t(triangle) {
    for (int i = 0; i < 3; ++i) {
      edge[i] = t.edgeX[i] * left + t.edgeY[i] * top + t.edge[i];
      const Vec4 offset = kSampleX * t.edgeX[i] + kSampleY * t.edgeY[i];
      low[i] = std::min(std::min(offset[0], offset[1]), std::min(offset[2], offset[3]));
      high[i] = std::max(std::max(offset[0], offset[1]), std::max(offset[2], offset[3]));
      inverse[i] = t.edgeX[i] != 0 ? -1 / t.edgeX[i] : 0;
    }
    depth = t.depthX * left + t.depthY * top + t.depth;
  }
  Row row(int y) const {
    float from = 0, to = kWide, innerFrom = 0, innerTo = kWide;
    for (int i = 0; i < 3; ++i) {
      const float start = edge[i] + t.edgeY[i] * float(y);
      if (t.edgeX[i] > 0) {
        from = std::max(from, (start + high[i]) * inverse[i]);
        innerFrom = std::max(innerFrom, (start + low[i]) * inverse[i] + 1);
      } else if (t.edgeX[i] < 0) {
        to = std::min(to, (start + high[i]) * inverse[i] + 1);
        innerTo = std::min(innerTo, (start + low[i]) * inverse[i]);
      } else if (start + high[i] < 0) {
        return {0, 0, 0, 0};
      } else if (start + low[i] < 0) {
        innerTo = 0;
      }
    }
    Row r{int(std::min(from, float(kWide))), int(std::max(to, 0.f)), int(std::min(innerFrom, float(kWide))),
          int(std::max(innerTo, 0.f))};
    if (r.innerFrom >= r.innerTo) r.innerFrom = r.innerTo = std::max(r.from, std::min(r.to, r.innerFrom));
    return r;
  }
  void fill(Vec4* depths, Int4* owners, int index, int firstRow, int lastRow) const {
    const Int4 owner{index, index, index, index};
    const Vec4 sampleDepth = kSampleX * t.depthX + kSampleY * t.depthY + depth;
    for (int y = firstRow; y <= lastRow; ++y) {
      const Row r = row(y);
      if (r.from >= r.to) continue;
      const Vec4 start = sampleDepth + t.depthY * float(y);
      Vec4* d = depths + y * kWide;
      Int4* o = owners + y * kWide;
      Vec4 edges[3];
      for (int i = 0; i < 3; ++i) edges[i] = kSampleX * t.edgeX[i] + (kSampleY + float(y)) * t.edgeY[i] + edge[i];
      auto partly = [&](int from, int to) {
        for (int x = from; x < to; ++x) {
          const Vec4 z = start + t.depthX * float(x);
          const Int4 inside = (edges[0] + t.edgeX[0] * float(x) >= 0) & (edges[1] + t.edgeX[1] * float(x) >= 0) &
                              (edges[2] + t.edgeX[2] * float(x) >= 0) & (z < d[x]);
          d[x] = inside ? z : d[x];
          o[x] = inside ? owner : o[x];
        }
      };
      partly(r.from, r.innerFrom);
      Vec4 z = start + t.depthX * float(r.innerFrom);
      for (int x = r.innerFrom; x < r.innerTo; ++x, z += t.depthX) {
        const Int4 nearer = z < d[x];
        d[x] = nearer ? z : d[x];
        o[x] = nearer ? owner : o[x];
      }
      partly(std::max(r.innerTo, r.from), r.to);
    }
  }
};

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

void Raster::drawTile(int index, Scratch& s) {
  const Tile& tile = tiles_[std::size_t(index)];
  const int left = index % tilesAcross_ * kWide, top = index / tilesAcross_ * kHigh;
  const int wide = std::min(kWide, width_ - left), high = std::min(kHigh, height_ - top);
  std::uint32_t* const pixels = &pixels_[std::size_t(top) * std::size_t(width_) + std::size_t(left)];

  for (int y = 0; y < high; ++y) {
    std::uint32_t* row = pixels + y * width_;
    const Vec4 color = backTop_ + (backBottom_ - backTop_) * ((float(top + y) + 0.5f) / float(height_));
    std::uint32_t steps[4];
    for (int i = 0; i < 4; ++i) steps[i] = pack(color + kDither[y & 3][i]);
    for (int x = 0; x < wide; ++x) row[x] = steps[x & 3];
  }

  if (!tile.triangles.empty()) {
    std::fill_n(s.depth, kWide * high, all(kFar));
    std::fill_n(s.owner, kWide * high, Int4{});
    for (std::size_t i = 0; i < tile.triangles.size(); ++i)
      Filler(triangles_[tile.triangles[i]], float(left), float(top)).fill(s.depth, s.owner, int(i) + 1, 0, high - 1);

    // What a pixel shows of a triangle that covers it.
    auto shadeAt = [&](const Triangle& t, float x, float y) {
      Vec4 color = t.shade.at(x, y), sun = t.sun.at(x, y);
      if (t.shadowed) {
        const Vec4 onSun = t.onSun.at(x, y), onSky = t.onSky.at(x, y);
        const float hidden = std::max(0.f, skyGrid.at(onSky[0], onSky[1]) - onSky[2]);
        const float open = 1 / (1 + 0.55f * hidden);
        const float lit = sunGrid.lit(onSun[0], onSun[1], onSun[2]);
        color = color * open + sun * (lit * (0.4f + 0.6f * open));
      } else {
        color += sun;
      }
      return least(most(color, all(0)), all(254.99f));
    };
    auto patternAt = [](const Triangle& t, float x, float y) {
      const float u = t.onSun.start[3] + t.onSun.x[3] * x + t.onSun.y[3] * y;
      const float v = t.onSky.start[3] + t.onSky.x[3] * x + t.onSky.y[3] * y;
      constexpr int mask = Pattern::kSize - 1;
      return 1 + t.patternStrength * t.pattern->values[std::size_t((int(std::floor(v)) & mask) * Pattern::kSize +
                                                                   (int(std::floor(u)) & mask))];
    };
    for (int y = 0; y < high; ++y) {
      const Int4* owners = s.owner + y * kWide;
      std::uint32_t* row = pixels + y * width_;
      const float py = float(top + y) + 0.5f;
      const float* dither = kDither[y & 3];
      auto whole = [&](int x) {
        std::uint64_t pair[2];
        std::memcpy(pair, &owners[x], sizeof pair);
        return pair[0] == pair[1] && std::uint32_t(pair[0]) == pair[0] >> 32;
      };
      for (int x = 0; x < wide;) {
        const int owner = owners[x][0];
        if (!whole(x)) {
          Vec4 sum{};
          for (int i = 0; i < 4; ++i) {
            const int one = owners[x][i];
            int times = 1;
            bool seen = false;
            for (int j = 0; j < i; ++j) seen |= owners[x][j] == one;
            if (seen) continue;
            for (int j = i + 1; j < 4; ++j) times += owners[x][j] == one;
            Vec4 color = unpack(row[x]);
            if (one) {
              const Triangle& t = triangles_[tile.triangles[std::size_t(one - 1)]];
              color = shadeAt(t, float(left + x) + 0.5f, py);
              if (t.pattern) color *= patternAt(t, float(left + x) + 0.5f, py);
            }
            sum += color * (float(times) * 0.25f);
          }
          row[x] = pack(least(sum + dither[x & 3], all(255)));
          ++x;
          continue;
        }
        int end = x + 1;
        while (end < wide && owners[end][0] == owner && whole(end)) ++end;
        if (owner == 0) {
          x = end;
          continue;
        }
        // Light changes slowly: work it out every few pixels, and go evenly between.
        const Triangle& t = triangles_[tile.triangles[std::size_t(owner - 1)]];
        Vec4 color = shadeAt(t, float(left + x) + 0.5f, py);
        while (x < end) {
          const int next = std::min((x & ~3) + 4, end - 1);
          Vec4 step{};
          if (next > x) {
            const Vec4 there = shadeAt(t, float(left + next) + 0.5f, py);
            step = (there - color) * (1 / float(next - x));
          }
          const int stop = next == end - 1 ? end : next;
          if (t.pattern) {
            for (; x < stop; ++x, color += step)
              row[x] = pack(least(color * patternAt(t, float(left + x) + 0.5f, py) + dither[x & 3], all(255)));
          } else {
            for (; x < stop; ++x, color += step) row[x] = pack(color + dither[x & 3]);
          }
        }
      }
    }
  }

  for (const std::uint32_t which : tile.shapes) {
    const Shape& shape = shapes_[which];
    const int from = std::max(0, shape.left - left), to = std::min(wide, shape.right - left);
    const int firstRow = std::max(0, shape.top - top), lastRow = std::min(high, shape.bottom - top);
    for (int y = firstRow; y < lastRow; ++y) {
      std::fill_n(s.cover[y], kWide + 2, 0.f);
      s.coverFrom[y] = kWide;
      s.coverTo[y] = 0;
    }
    const Vec2 corner{float(left), float(top)};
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
      std::uint32_t* row = pixels + y * width_;
      const float py = float(top + y) + 0.5f;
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
        const float px = float(left + x) + 0.5f;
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
          const Int4 seen = s.depth[y * kWide + x] >= plane.x * px + plane.y * py + plane.z;
          opacity *= -0.25f * float(seen[0] + seen[1] + seen[2] + seen[3]);
        }
        row[x] = blend(row[x], color, opacity, dither[x & 3]);
      }
    }
  }
}

}  // namespace runtime
