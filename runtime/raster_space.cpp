// The raster's faces: which one is nearest in each pixel, what light makes of it, and smooth edges between them.
#include <array>
#include <cstring>

#include "runtime/raster_tile.h"

namespace runtime {

namespace {

// 1 / n, and for 0 nothing: cheaper to look up than to divide.
constexpr auto kShares = [] {
  std::array<float, kWide + 1> shares{};
  for (int i = 1; i <= kWide; ++i) shares[std::size_t(i)] = 1 / float(i);
  return shares;
}();

}  // namespace

void Raster::drawSpace(Tile& tile, const Area& area, Scratch& s) const {
  if (isKept(tile)) {
    restore(tile, area, s);
  } else {
    const bool sameForm = tile.form == tile.drawnForm && background_ == tile.drawnBackground;
    tile.kept.reset();
    drawFaces(tile, area, s);
    tile.owns.resize(tile.faces.size());
    for (std::size_t i = 0; i < tile.faces.size(); ++i) tile.owns[i] = s.owns[std::min(i + 1, std::size(s.faces) - 1)];
    tile.drawnForm = tile.form;
    tile.drawnBackground = background_;
    tile.hashFaces();
    tile.drawn = tile.ofFaces * 3 + tile.ofShapes;
    if (sameForm) keep(tile, area, s);
  }
  const Window& drawn = area.drawn;
  for (int i = 0; i < s.edges; ++i) {
    const Scratch::Edge& edge = s.edge[i];
    if (edge.x < drawn.left || edge.x >= drawn.right || edge.y < drawn.top || edge.y >= drawn.bottom) continue;
    area.row(edge.y)[edge.x] = edge.color;
    s.owner[Scratch::at(edge.x, edge.y)] = -1 - i;
  }
}

void Raster::keep(Tile& tile, const Area& area, const Scratch& s) const {
  tile.kept = std::make_unique<Tile::Kept>();
  Tile::Kept& kept = *tile.kept;
  kept.below = below(tile);
  kept.looks = tile.looks;
  for (int y = 0; y < area.high; ++y) std::copy_n(area.row(y), area.wide, kept.pixels[y]);
  std::copy(std::begin(s.depth), std::end(s.depth), kept.depth);
  std::copy(std::begin(s.owner), std::end(s.owner), kept.owner);
  kept.edges.assign(s.edge, s.edge + s.edges);
}

void Raster::restore(const Tile& tile, const Area& area, Scratch& s) {
  const Tile::Kept& kept = *tile.kept;
  const Window& drawn = area.drawn;
  for (int y = drawn.top; y < drawn.bottom; ++y)
    std::copy(kept.pixels[y] + drawn.left, kept.pixels[y] + drawn.right, area.row(y) + drawn.left);
  const int from = Scratch::at(-4, drawn.top - 1), to = Scratch::at(-4, drawn.bottom + 1);
  std::copy(kept.depth + from, kept.depth + to, s.depth + from);
  std::copy(kept.owner + from, kept.owner + to, s.owner + from);
  std::copy(kept.edges.begin(), kept.edges.end(), s.edge);
  s.edges = int(kept.edges.size());
}

// All is where it was, but some faces look different: flowing water, a glow. Brings what is kept up to date, and
// returns the part in which it has changed.
Raster::Window Raster::relight(Tile& tile, const Area& place, Scratch& s) const {
  Tile::Kept& kept = *tile.kept;
  const Area area{place.left, place.top, place.wide, place.high, kept.pixels[0], kWide, {}};
  std::copy(std::begin(kept.owner), std::end(kept.owner), s.owner);
  const std::size_t count = listFaces(tile, s);
  bool shadows = false;
  std::fill_n(s.shades, count + 1, Scratch::kNot);
  for (std::size_t i = 0; i < count; ++i) {
    if (!tile.owns[i] || tile.looks[i] == kept.looks[i]) continue;
    s.shades[i + 1] = Scratch::kAnew;
    shadows |= (tile.looks[i] | kept.looks[i]) & 1;
  }
  if (shadows) {
    s.knowsLight = kept.light && kept.shadows == tile.shadows;
    // What is known of the light passes from row to row: so at first all that ask for it have to do so again.
    for (std::size_t i = 0; i < count && !s.knowsLight; ++i)
      if (s.shades[i + 1] == Scratch::kNot && tile.owns[i] && (tile.looks[i] & 1)) s.shades[i + 1] = Scratch::kAgain;
    if (!kept.light) kept.light = std::make_unique<Light[]>(kWide * kHigh);
    s.light = kept.light.get();
    kept.shadows = tile.shadows;
  }
  s.relights = true;
  s.changed = {kWide, kHigh, 0, 0};
  shadeFaces(area, s);
  s.light = nullptr;
  s.knowsLight = false;
  const auto isAnew = [&](int pixel) { return s.shades[placeOf(s.owner[pixel])] == Scratch::kAnew; };
  for (Scratch::Edge& edge : kept.edges) {
    const int at = Scratch::at(edge.x, edge.y);
    if (!isAnew(at) && !isAnew(at - 1) && !isAnew(at + 1) && !isAnew(at - Scratch::kPitch) &&
        !isAnew(at + Scratch::kPitch))
      continue;
    s.edges = 0;
    smoothEdge(area, edge.x, edge.y, s);
    edge = s.edge[0];
    s.changed.include({edge.x, edge.y, edge.x + 1, edge.y + 1});
  }
  kept.looks = tile.looks;
  kept.below = below(tile);
  return s.changed;
}

std::size_t Raster::listFaces(const Tile& tile, Scratch& s) const {
  const std::size_t count = std::min(tile.faces.size(), std::size(s.faces) - 1);  // eight faces for each of its pixels
  for (std::size_t i = 1; i <= count; ++i) s.faces[i] = tile.faces[i - 1];
  return count;
}

void Raster::drawFaces(const Tile& tile, const Area& area, Scratch& s) const {
  s.clear();
  const std::size_t count = listFaces(tile, s);
  for (std::size_t i = 1; i <= count; ++i) fill(*s.faces[i], ownerOf(int(i), s.faces[i]->patch), area, s);
  std::fill_n(s.owns, count + 1, false);
  for (const int owner : s.owner) s.owns[placeOf(owner)] = true;
  s.relights = false;
  shadeFaces(area, s);
  smoothEdges(area, s);
}

// Gives each pixel whose middle a face covers, and that shows nothing nearer, to the face.
void Raster::fill(const Face& f, int number, const Area& area, Scratch& s) {
  const int first = std::max(-1, int(f.top) - area.top), last = std::min(area.high, int(f.bottom) - area.top);
  const auto left = float(area.left);
  const Vec4 steps{0, 1, 2, 3};
  const Int4 owner{number, number, number, number};
  const auto roundedUp = [&](Vec4 x) {  // by way of numbers that are never negative
    x = most(least(x - left + 1.5f, all(kWide + 3)), all(1));
    const Int4 whole = __builtin_convertvector(x, Int4);
    return whole - (__builtin_convertvector(whole, Vec4) < x) - 2;
  };
  Int4 starts{}, ends{};  // of four rows
  for (int y = first; y <= last; ++y) {
    const float row = float(area.top + y) + 0.5f;
    const int lane = (y - first) & 3;
    if (lane == 0) {
      // The greatest of all edges counts. Neighbours get the same ends from their common edge, so no gap is left.
      const Vec4 rows = steps + row;
      Vec4 enters = all(-1e9f), leaves = enters;
      for (int e = 0; e < 4; ++e) {
        enters = most(enters, rows * f.perRowFrom[e] + f.from[e]);
        leaves = most(leaves, rows * f.perRowTo[e] + f.to[e]);
      }
      starts = roundedUp(enters);
      ends = roundedUp(-leaves);
    }
    const int from = starts[lane], to = ends[lane];
    if (from >= to) continue;
    Vec4 z = steps * f.depth.x + (f.depth.x * (float(from) + left + 0.5f) + f.depth.y * row + f.depth.z);
    Int4 place = Int4{0, 1, 2, 3} + from;
    for (int at = Scratch::at(from, y), end = Scratch::at(to, y); at < end; at += 4, z += 4 * f.depth.x, place += 4) {
      Vec4 d;
      Int4 o;
      std::memcpy(&d, s.depth + at, sizeof d);
      std::memcpy(&o, s.owner + at, sizeof o);
      const Int4 nearer = (z < d) & (place < to);
      d = nearer ? z : d;
      o = nearer ? owner : o;
      std::memcpy(s.depth + at, &d, sizeof d);
      std::memcpy(s.owner + at, &o, sizeof o);
    }
  }
}

// --- Light

Vec4 Raster::lighten(Vec4 color, Vec4 sun, Light light) {
  return least(most(color * light.open + sun * (light.sun * (0.4f + 0.6f * light.open)), all(0)), all(254.99f));
}

Raster::Light Raster::lightAt(const Face& f, float x, float y) const {
  Light light;
  if (f.underSun) {
    const Vec4 place = f.onSun.at(x, y);
    light.sun = sunGrid.lit(place[0], place[1], place[2]);
  }
  if (f.underSky) {
    const Vec4 place = f.onSky.at(x, y);
    light.open = openness(skyGrid.at(place[0], place[1]) - place[2]);
  }
  return light;
}

void Raster::shadeFaces(const Area& area, Scratch& s) const {
  std::fill(std::begin(s.lights), std::end(s.lights), Scratch::KnownLight{});
  for (int y = 0; y < area.high; ++y) shadeRow(area, y, s);
}

void Raster::shadeRow(const Area& area, int y, Scratch& s) const {
  const int* owners = s.owner + Scratch::at(0, y);
  for (int x = 0; x < area.wide;) {
    const int owner = owners[x], from = x++;
    while (x < area.wide && owners[x] == owner) ++x;
    if (s.relights) {
      const Scratch::Shades shades = s.shades[placeOf(owner)];
      if (shades == Scratch::kNot) continue;
      if (shades == Scratch::kAnew) s.changed.include({from, y, x, y + 1});
    }
    if (owner) {
      const Face& face = *s.faces[placeOf(owner)];
      if (x - from <= 4)
        shadeBriefly(face, area, y, from, x);
      else
        shadeRun(face, owner, area, y, from, x, s);
    } else {
      const Vec4 color = ground(area.top + y);
      for (int i = from; i < x; ++i) area.row(y)[i] = pack(color + kDither[y & 3][i & 3]);
    }
  }
}

// A few pixels of one row that belong to one face: their light is the same.
void Raster::shadeBriefly(const Face& f, const Area& area, int y, int from, int to) const {
  const float px = float(area.left) + float(from + to) * 0.5f, py = float(area.top + y) + 0.5f;
  Vec4 color = f.shade.at(px, py);
  if (f.underSun || f.underSky) color = lighten(color, f.sun.at(px, py), lightAt(f, px, py));
  if (f.pattern) {
    const int u = int(std::floor(f.onSun.at(px, py)[3])), v = int(std::floor(f.onSky.at(px, py)[3]));
    color *= 1 + f.patternStrength / 127 * float(f.pattern->at(u, v));
  }
  color = least(most(color, all(0)), all(254.99f));
  for (int x = from; x < to; ++x) area.row(y)[x] = pack(color + kDither[y & 3][x & 3]);
}

// Goes over the pattern of a face along a row, four pixels a step.
struct Raster::PatternWalk {
  static constexpr float kWhole = 1 << 8;  // of a step to the next value
  const std::int8_t* values;
  float strength;
  Int4 u{}, v{};
  int stepU = 0, stepV = 0;

  PatternWalk(const Face& f, float px, float py)
      : values(f.pattern ? f.pattern->values.data() : nullptr), strength(f.patternStrength / 127) {
    if (!values) return;
    auto along = [&](const Slope& s) {
      const Vec4 steps{0, 1, 2, 3};
      return __builtin_convertvector((steps * s.x[3] + (s.start[3] + s.x[3] * px + s.y[3] * py)) * kWhole, Int4);
    };
    u = along(f.onSun);
    v = along(f.onSky);
    stepU = int(4 * kWhole * f.onSun.x[3]);
    stepV = int(4 * kWhole * f.onSky.x[3]);
  }
  Vec4 next() {
    constexpr int mask = Pattern::kSize - 1;
    const Int4 at = (v >> 8 & mask) * Pattern::kSize + (u >> 8 & mask);
    const Int4 found{values[at[0]], values[at[1]], values[at[2]], values[at[3]]};
    u += stepU;
    v += stepV;
    return __builtin_convertvector(found, Vec4) * strength + 1;
  }
};

// Pixels of one row that belong to one face.
void Raster::shadeRun(const Face& f, int owner, const Area& area, int y, int from, int to, Scratch& s) const {
  const float left = float(area.left) + 0.5f, py = float(area.top + y) + 0.5f;
  const Vec4 steps{0, 1, 2, 3};
  const float* dither = kDither[y & 3];
  const Vec4 dithers{dither[0], dither[1], dither[2], dither[3]};
  std::uint32_t* row = area.row(y);

  // Light changes slowly: it is worked out at a few places, for two rows at once, and goes evenly between.
  const bool shadowed = f.underSun || f.underSky;
  const Vec4 shade = f.shade.at(left, py), sun = f.sun.at(left, py);
  struct Known {
    int x;
    Light light;
    Vec4 color;
  };
  auto know = [&](int x, Light light) {
    const Vec4 own = shade + f.shade.x * float(x);
    if (!shadowed) return Known{x, light, least(most(own, all(0)), all(254.99f))};
    return Known{x, light, lighten(own, sun + f.sun.x * float(x), light)};
  };
  Light* kept = s.light ? s.light + y * kWide + from : nullptr;  // there are fewer than pixels
  auto light = [&](int x) {
    if (!shadowed) return Light{};
    if (s.knowsLight) return *kept++;
    Scratch::KnownLight& known = s.lights[x / 4];
    if (known.owner != owner || known.y != y - 1 || std::abs(known.x - x) > 2)
      known = {owner, x, y, lightAt(f, left + float(x), py)};
    if (kept) *kept++ = known.light;
    return known.light;
  };

  PatternWalk pattern(f, left + float(from & ~3), py);
  Known now = know(from, light(from));
  for (int x = from & ~3; x < to;) {
    int ahead = shadowed ? std::min((now.x & ~7) + 8, to - 1) : to - 1;
    Light there = light(ahead);
    if (ahead - now.x > 4 && std::abs(there.sun - now.light.sun) > 0.02f)  // a shadow's edge
      there = light(ahead = (now.x & ~3) + 4);
    const Known next = know(ahead, there);
    const int end = next.x == to - 1 ? to : next.x;
    const Vec4 step = (next.color - now.color) * kShares[std::size_t(next.x - now.x)];
    const Vec4 along = steps + float(x - now.x);
    Vec4 b = along * step[0] + now.color[0], g = along * step[1] + now.color[1], r = along * step[2] + now.color[2];
    now = next;
    for (; x < end; x += 4) {
      const Vec4 grain = pattern.values ? pattern.next() : all(1);
      auto channel = [&](Vec4 c) { return __builtin_convertvector(least(c * grain, all(254.99f)) + dithers, Int4); };
      Int4 pixels = channel(b) | channel(g) << 8 | channel(r) << 16 | int(0xFF000000);
      if (x < from || x + 4 > to) {  // at the ends of the run some of the four are others'
        const Int4 place = Int4{0, 1, 2, 3} + x;
        Int4 before;
        std::memcpy(&before, row + x, sizeof before);
        pixels = (place >= from) & (place < to) ? pixels : before;
      }
      std::memcpy(row + x, &pixels, sizeof pixels);
      b += 4 * step[0];
      g += 4 * step[1];
      r += 4 * step[2];
    }
  }
}

// --- Edges
//
// So far each pixel shows only what covers its middle. Where neighbours show different surfaces, the pixel is looked at
// again in four places, and mixes the colours that the neighbours have already.

void Raster::smoothEdges(const Area& area, Scratch& s) const {
  s.edges = 0;
  for (int y = 0; y < area.high; ++y)
    for (int x = 0; x < area.wide; x += 4) {
      const int* owners = s.owner + Scratch::at(x, y);
      Int4 own, left, right, above, below;
      std::memcpy(&own, owners, sizeof own);
      std::memcpy(&left, owners - 1, sizeof own);
      std::memcpy(&right, owners + 1, sizeof own);
      std::memcpy(&above, owners - Scratch::kPitch, sizeof own);
      std::memcpy(&below, owners + Scratch::kPitch, sizeof own);
      const Int4 other = ((own ^ left) | (own ^ right) | (own ^ above) | (own ^ below)) >> kPlaceBits;
      std::uint64_t pairs[2];
      std::memcpy(pairs, &other, sizeof pairs);
      if (!(pairs[0] | pairs[1])) continue;
      for (int i = 0; i < std::min(4, area.wide - x); ++i)
        if (other[i]) smoothEdge(area, x + i, y, s);
    }
}

void Raster::smoothEdge(const Area& area, int x, int y, Scratch& s) const {
  const int here = Scratch::at(x, y);
  const std::uint32_t* pixel = area.row(y) + x;
  // The pixel itself and its neighbours, as far as they belong to this tile.
  struct Seen {
    int owner;
    std::uint32_t color;
  } seen[5]{{s.owner[here], *pixel}};
  int count = 1;
  auto look = [&](bool inside, int place, std::ptrdiff_t from) {
    const int owner = s.owner[place];
    for (int i = 0; i < count; ++i)
      if (seen[i].owner == owner) return;
    seen[count++] = {owner, inside ? pixel[from] : 0};
  };
  look(x > 0, here - 1, -1);
  look(x + 1 < area.wide, here + 1, 1);
  look(y > 0, here - Scratch::kPitch, -area.stride);
  look(y + 1 < area.high, here + Scratch::kPitch, area.stride);

  const Vec4 px = kSampleX + float(area.left + x), py = kSampleY + float(area.top + y);
  Vec4 nearest = all(kFar);
  std::uint32_t rest = *pixel;  // shown where none of them is
  Int4 colors = Int4{} + int(rest);
  for (int i = 0; i < count; ++i) {
    if (!seen[i].owner) {
      rest = seen[i].color ? seen[i].color : pack(ground(area.top + y) + 0.5f);
      colors = nearest == kFar ? Int4{} + int(rest) : colors;
      continue;
    }
    const Face& f = *s.faces[placeOf(seen[i].owner)];
    const Vec4 z = px * f.depth.x + py * f.depth.y + f.depth.z;
    Int4 inside = z < nearest;
    for (int e = 0; e < 4; ++e) inside &= px * f.edgeX[e] + py * f.edgeY[e] + f.edge[e] >= 0;
    if (!seen[i].color) {  // in another tile: worked out here
      const float mx = float(area.left + x) + 0.5f, my = float(area.top + y) + 0.5f;
      seen[i].color = pack(lighten(f.shade.at(mx, my), f.sun.at(mx, my), lightAt(f, mx, my)) + 0.5f);
    }
    nearest = inside ? z : nearest;
    colors = inside ? Int4{} + int(seen[i].color) : colors;
  }
  // Two channels side by side have room for the sum of four.
  const Int4 even = colors & 0x00FF00FF, odd = colors >> 8 & 0x00FF00FF;
  const auto sumEven = std::uint32_t(even[0] + even[1] + even[2] + even[3]) + 0x00020002u;
  const auto sumOdd = std::uint32_t(odd[0] + odd[1] + odd[2] + odd[3]) + 0x00020002u;
  s.edge[s.edges++] = {nearest, std::int16_t(x), std::int16_t(y),
                       (sumEven >> 2 & 0x00FF00FF) | (sumOdd >> 2 & 0x00FF00FF) << 8};
}

}  // namespace runtime
