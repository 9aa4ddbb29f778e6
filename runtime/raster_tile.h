// One tile of the raster, for the raster's own sources.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <limits>
#include <memory>
#include <type_traits>
#ifdef __SSE2__
#include <emmintrin.h>
#endif

#include "runtime/raster.h"

namespace runtime {

using Int4 = std::int32_t __attribute__((vector_size(16)));
using Byte16 = std::uint8_t __attribute__((vector_size(16)));

constexpr int kWide = Raster::kTileWidth, kHigh = Raster::kTileHeight;
constexpr float kFar = std::numeric_limits<float>::max();

// Where the four samples of a pixel lie: turned, so that steep and flat edges are equally smooth.
constexpr Vec4 kSampleX{0.375f, 0.875f, 0.125f, 0.625f};
constexpr Vec4 kSampleY{0.125f, 0.375f, 0.625f, 0.875f};

inline Vec4 all(float v) { return Vec4{v, v, v, v}; }
#ifdef __SSE2__  // one instruction, which the compiler doesn't find by itself
inline Vec4 least(Vec4 a, Vec4 b) { return _mm_min_ps(a, b); }
inline Vec4 most(Vec4 a, Vec4 b) { return _mm_max_ps(a, b); }
inline Vec4 roots(Vec4 v) { return _mm_sqrt_ps(v); }
#else
inline Vec4 least(Vec4 a, Vec4 b) { return a < b ? a : b; }
inline Vec4 most(Vec4 a, Vec4 b) { return a > b ? a : b; }
inline Vec4 roots(Vec4 v) { return Vec4{std::sqrt(v[0]), std::sqrt(v[1]), std::sqrt(v[2]), std::sqrt(v[3])}; }
#endif
inline bool any(Int4 v) {
  std::uint64_t pairs[2];
  std::memcpy(pairs, &v, sizeof pairs);
  return pairs[0] | pairs[1];
}
inline Vec4 lanes(Color c) { return Vec4{c.b * 255, c.g * 255, c.r * 255, c.a}; }

// Colour 0 to 255 as a pixel without gaps.
inline std::uint32_t pack(Vec4 c) {
  const Byte16 bytes = reinterpret_cast<Byte16>(__builtin_convertvector(c, Int4));
  const Byte16 close = __builtin_shufflevector(bytes, bytes, 0, 4, 8, 12, 0, 4, 8, 12, 0, 4, 8, 12, 0, 4, 8, 12);
  return std::uint32_t(reinterpret_cast<Int4>(close)[0]) | 0xFF000000u;
}
inline Vec4 unpack(std::uint32_t p) { return Vec4{float(p & 255), float(p >> 8 & 255), float(p >> 16 & 255), 0}; }

// Added before rounding, it hides the steps of a slow gradient.
constexpr float kDither[4][4] = {{0.03f, 0.53f, 0.16f, 0.66f},
                                 {0.78f, 0.28f, 0.91f, 0.41f},
                                 {0.22f, 0.72f, 0.09f, 0.59f},
                                 {0.97f, 0.47f, 0.84f, 0.34f}};

// A value that changes evenly over the picture.
struct Slope {
  Vec4 start, x, y;
  Vec4 at(float px, float py) const { return start + x * px + y * py; }
};

// A piece of a surface with three or four corners.
struct Raster::Face {
  Slope shade, sun;         // blue, green, red
  Slope onSun, onSky;       // place on the grids; the last lanes hold the place on the pattern
  Vec4 edgeX, edgeY, edge;  // one lane an edge: inside where edgeX * x + edgeY * y + edge >= 0
  Vec3 depth;               // x * depth.x + y * depth.y + depth.z
  float top, bottom;
  float patternStrength;
  const Pattern* pattern;
  bool underSun, underSky;  // something near is higher: shadows have to be looked up

  // Follows from the above. Where its edges cross a row at y = 0, and how much farther in each following one: each edge
  // in a lane of its own, and the greatest counts. "To" is negated.
  Vec4 from, to, perRowFrom, perRowTo;
  int patch;

  void setEdges(std::span<const Corner>);
  std::uint64_t hash() const { return hashOf(this, offsetof(Face, from), 2); }
  std::uint64_t form() const { return hashOf(&edgeX, offsetof(Face, patternStrength) - offsetof(Face, edgeX), 3); }
};

// The faces of one thing, and the tiles in which they may be seen.
struct Raster::Thing {
  std::uint64_t state = 0;
  std::vector<Face> faces;
  struct Touch {
    std::uint32_t tile, face;
    std::uint64_t look, form, shadows;
  };
  std::vector<Touch> touches;
};

struct Raster::Shape {
  int firstPoint, firstEnd, lastEnd;
  int left, top, right, bottom;  // pixels that it can touch
  int fadeFrom, fadeTo;          // rows in which it fades out; none when both are 0
  Paint paint;
  Depth depth;
  std::uint64_t hash;
  float opacityAt(int row) const {
    return row < fadeFrom || fadeTo == 0 ? 1 : (float(fadeTo - row) - 0.5f) / float(fadeTo - fadeFrom);
  }
};

// A face as the owner of a pixel: its place in the tile's list, from 1, and the number of its patch, so that one
// comparison tells whether neighbours need a smooth edge between them.
constexpr int kPlaceBits = 14;
inline int ownerOf(int place, int patch) { return (patch % 0xFFFF + 1) << kPlaceBits | place; }
inline int placeOf(int owner) { return owner & ((1 << kPlaceBits) - 1); }

// What one thread needs to draw a tile.
struct Raster::Scratch {
  // Pixels with a border of their neighbours in other tiles.
  static constexpr int kPitch = kWide + 8;
  static constexpr int at(int x, int y) { return (y + 1) * kPitch + x + 4; }
  float depth[(kHigh + 2) * kPitch];
  int owner[(kHigh + 2) * kPitch];  // see ownerOf; 0: none; below 0: −1 − index in edge
  struct Edge {
    Vec4 depth;  // of its four samples
    std::int16_t x, y;
    std::uint32_t color;
  };
  Edge edge[kWide * kHigh];
  int edges;
  struct KnownLight {
    int owner = 0, x = 0, y = -9;
    Light light;
  };
  KnownLight lights[kWide / 4 + 1];
  Light* light = nullptr;   // to keep it: of each run of pixels in its order, from the place of its first one on
  bool knowsLight = false;  // it stands there already
  void clear() {            // nothing in space
    std::fill(std::begin(depth), std::end(depth), kFar);
    std::fill(std::begin(owner), std::end(owner), 0);
  }
  // Share of a pixel in which nothing is nearer than a depth.
  float seen(int x, int y, float than) const {
    const int place = at(x, y), number = owner[place];
    if (number >= 0) return depth[place] >= than ? 1.f : 0.f;
    const Int4 farther = edge[-1 - number].depth >= than;  // −1 for each
    return -0.25f * float(farther[0] + farther[1] + farther[2] + farther[3]);
  }
  Vec4 seen(int x, int y, Vec4 than) const {  // of four
    const int place = at(x, y);
    Int4 numbers;
    std::memcpy(&numbers, owner + place, sizeof numbers);
    if (any(numbers < 0))
      return Vec4{seen(x, y, than[0]), seen(x + 1, y, than[1]), seen(x + 2, y, than[2]), seen(x + 3, y, than[3])};
    Vec4 nearest;
    std::memcpy(&nearest, depth + place, sizeof nearest);
    return nearest >= than ? all(1) : all(0);
  }
  const Face* faces[1 << kPlaceBits];                                  // by place
  bool owns[1 << kPlaceBits];                                          // a pixel, by place
  bool relights;                                                       // only some faces get their colours:
  enum Shades : char { kNot, kAgain, kAnew } shades[1 << kPlaceBits];  // by place
  Window changed;                                                      // by those that get other ones

  // Of the shape that is drawn: how much its share of a pixel grows from the one before.
  float cover[kHigh][kWide + 4]{};
  int firstRow, lastRow;                     // that are needed
  int coverFrom[kHigh]{}, coverTo[kHigh]{};  // no edge changes the cover before, nor from here on
  void clearCover(int y) {
    std::fill(cover[y] + std::min(coverFrom[y], coverTo[y]), cover[y] + coverTo[y] + 2, 0.f);
    coverFrom[y] = kWide;
    coverTo[y] = 0;
  }
};

// A tile. Where only the shapes over its faces move, as markers do, it keeps what the faces look like.
struct Raster::Tile {
  std::vector<const Face*> faces;
  std::vector<std::uint32_t> shapes;
  std::uint64_t ofFaces = 0, ofShapes = 0, drawn = 0;  // hashes of its contents; drawn: when its pixels were made
  // Of a face that owns no pixel the look doesn't matter: lava may flow behind the island. Who owns one is known from
  // the last drawing, as long as all faces keep their form.
  std::uint64_t form = 0, drawnForm = 0, drawnBackground = 0;
  std::vector<std::uint64_t> looks;  // a hash for each face; its last bit: shadows have to be looked up
  std::vector<char> owns;            // a pixel, for each face
  std::uint64_t shadows = 0;         // on its faces
  void hashFaces();
  bool hidden = false;  // faces and background, by the first of the shapes
  // What its pixels show now: faces and background, and the shapes over them.
  std::uint64_t drawnBelow = 0;
  struct DrawnShape {
    std::uint64_t hash;
    Window part;
  };
  std::vector<DrawnShape> drawnShapes;
  std::uint64_t onTop = 0;  // in passing: a hash of the last shapes, those that no face can hide
  struct Overlay;
  std::unique_ptr<Overlay> overlay;  // while those stay
  struct Kept;
  std::unique_ptr<Kept> kept;
};

// Its faces, before their edges are smooth.
struct Raster::Tile::Kept {
  std::uint64_t below = 0;
  std::vector<std::uint64_t> looks;
  std::uint32_t pixels[kHigh][kWide];
  float depth[std::extent_v<decltype(Scratch::depth)>];
  int owner[std::extent_v<decltype(Scratch::owner)>];
  std::vector<Scratch::Edge> edges;
  std::unique_ptr<Light[]> light;  // see Scratch; as long as its shadows are these
  std::uint64_t shadows = 0;
};

// Shapes as they look on black, and how much of the ground they let through, for each channel.
struct Raster::Tile::Overlay {
  Window part;
  std::uint32_t onBlack[kHigh][kWide], through[kHigh][kWide];
};

// A tile's place in the picture.
struct Raster::Area {
  int left, top, wide, high;
  std::uint32_t* pixels;  // the upper left one
  int stride;
  Window drawn;  // only this part
  std::uint32_t* row(int y) const { return pixels + std::ptrdiff_t(y) * stride; }
};

}  // namespace runtime
