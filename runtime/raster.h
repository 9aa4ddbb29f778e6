// Raster: turns surfaces in space and flat shapes into pixels, with smooth edges and soft shadows. It needs no graphics
// card and no window, so that a picture is the same on every machine.
//
// Surfaces come as faces of three or four corners; in each pixel the nearest is seen, and only what is seen is shaded.
// Shapes lie over them in the order in which they came; those with a depth hide behind nearer faces. The picture is
// made of tiles. What looks the same in a tile as in the last frame keeps its pixels.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "runtime/height_grid.h"
#include "runtime/math.h"

namespace runtime {

class Bitmap;

// A number for some bytes; different ones have different numbers, so far as chance allows.
std::uint64_t hashOf(const void* data, std::size_t bytes, std::uint64_t seed = 0);

// A small picture of brightness, repeated without seams: ripples of water, grain of stone.
struct Pattern {
  static constexpr int kSize = 256;
  std::vector<std::int8_t> values = std::vector<std::int8_t>(kSize * kSize);  // −127 darker to 127 brighter
  int at(int x, int y) const { return values[std::size_t((y & (kSize - 1)) * kSize + (x & (kSize - 1)))]; }
};

class Raster {
 public:
  Raster();
  ~Raster();
  void resize(int width, int height);
  int width() const { return width_; }
  int height() const { return height_; }
  const std::uint32_t* pixels() const { return pixels_.data(); }  // 0xAARRGGBB, row by row from above
  int stride() const { return tilesAcross_ * kTileWidth; }        // pixels from one row to the next

  // Its pictures are seen in passing, while everything moves: they take less time, and may be off by a shade.
  bool inPassing = false;

  // A new frame starts without shapes. Faces stay until they are cleared, or the size changes.
  void begin(Color top, Color bottom);
  void clearFaces();
  // The faces that follow belong to one thing. True: it is where it was last time, in the same state, so they are known
  // already. 0 is never the same.
  bool knowsThing(std::uint64_t state);
  bool hasFaces() const { return hasFaces_; }  // none were lost since clearFaces

  // Pixels from the upper left, z grows with the distance. Colours may exceed 1.
  struct Corner {
    Vec3 place;
    Color shade, sun;  // what the place shows in shadow, and what the sun adds
    Vec3 onSunGrid, onSkyGrid;
    Vec2 onPattern;
  };
  struct Look {
    const Pattern* pattern = nullptr;
    float patternStrength = 0;
    bool shadowed = true;  // reads the grids
    int patch = 0;         // neighbours of the same patch have no edge between them that would need smoothing
  };
  void face(std::span<const Corner>, const Look&);  // three or four, clockwise as seen
  HeightGrid sunGrid{512, 8}, skyGrid{128, 4};

  // Colour that changes along a direction, or fades out around a rounded box. No gaps between the fields here and in
  // Depth, as frames are compared by their bytes.
  struct Paint {
    Vec4 from{}, to{};              // blue, green, red 0 to 255, opacity 0 to 1
    Vec3 share{0, 0, 0};            // of `to` at a pixel (x, y): x * share.x + y * share.y + share.z
    int soft = 0;                   // the rest counts only when soft
    Vec3 boxX, boxY;                // pixel to box
    Vec2 boxHalf;                   // half its size, without the corners' radius
    float boxRadius = 0, blur = 1;  // opaque inside, nothing `blur` outside
    // Its pixels times `from`, instead of colours; then boxX and boxY lead to one of them, and corners of boxRadius may
    // be missing. It lives until the frame is drawn.
    const Bitmap* bitmap = nullptr;
    std::uint64_t version = 0;
    float gray = 0;
    int unused = 0;
  };
  struct Depth {
    Vec3 plane{0, 0, -1e30f};  // distance at a pixel, as in Paint::share; far nearer than anything: on top of all
    int tested = 0;
  };
  struct Clip {
    int left = 0, top = 0, right = 1 << 20, bottom = 1 << 20;
    int fade = 0;  // rows above `bottom` in which all fades out
  };
  // Loops of points in pixels, each closed by itself; holes turn the other way. `ends`: index after each loop's last
  // point.
  void shape(std::span<const Vec2> points, std::span<const int> ends, const Paint&, const Clip&, const Depth&);

  // Draws what changed, but no more than so many tiles. True: nothing is left.
  bool finish(int threads = 1, int mostTiles = 1 << 20);
  struct Rows {
    int from = 0, to = 0;
  };
  Rows changedRows() const { return changed_; }  // by the last finish; to is the first one after them
  float changedShare() const { return float(dirty_.size()) / float(std::max(tilesAcross_ * tilesDown_, 1)); }
  static constexpr int kTileWidth = 64, kTileHeight = 32;

 private:
  struct Face;
  struct Thing;
  struct Shape;
  struct Tile;
  struct Scratch;
  struct Crew;
  struct Area;
  static bool isUnder(const HeightGrid&, std::span<const Corner>, Vec3 Corner::*place);
  void findTiles(Thing&, Vec2 low, Vec2 high) const;  // of its last face
  void fillTiles();
  void drawTile(int index, Scratch&);
  struct Window {  // a part of a tile
    int left, top, right, bottom;
    bool empty() const { return left >= right || top >= bottom; }
    bool meets(const Window& w) const { return left < w.right && w.left < right && top < w.bottom && w.top < bottom; }
    void include(const Window& w) {
      left = std::min(left, w.left), top = std::min(top, w.top);
      right = std::max(right, w.right), bottom = std::max(bottom, w.bottom);
    }
  };
  std::uint64_t below(const Tile&) const;
  bool isKept(const Tile&) const;
  Window changedPart(const Tile&, const Area&, Window changed) const;
  Window partOf(const Shape&, const Area&) const;
  void drawBackground(const Area&, Scratch&) const;
  Vec4 ground(int y) const;
  void drawSpace(Tile&, const Area&, Scratch&) const;
  void keep(Tile&, const Area&, const Scratch&) const;
  static void restore(const Tile&, const Area&, Scratch&);
  Window relight(Tile&, const Area&, Scratch&) const;
  std::size_t listFaces(const Tile&, Scratch&) const;
  void drawFaces(const Tile&, const Area&, Scratch&) const;
  static void fill(const Face&, int owner, const Area&, Scratch&);
  struct Light {  // shares of the sun's and the sky's light that reach a place
    float sun = 1, open = 1;
  };
  static float openness(float depth) { return depth > 0 ? 1 / (1 + 0.55f * depth) : 1; }
  static Vec4 lighten(Vec4 shade, Vec4 sun, Light);
  Light lightAt(const Face&, float x, float y) const;
  void shadeFaces(const Area&, Scratch&) const;
  void shadeRow(const Area&, int y, Scratch&) const;
  struct PatternWalk;
  void shadeBriefly(const Face&, const Area&, int y, int from, int to) const;
  void shadeRun(const Face&, int owner, const Area&, int y, int from, int to, Scratch&) const;
  void smoothEdges(const Area&, Scratch&) const;
  void smoothEdge(const Area&, int x, int y, Scratch&) const;
  void drawShapes(Tile&, const Area&, Scratch&) const;
  void makeOverlay(Tile&, std::size_t first, const Area&, Scratch&) const;
  static void layOver(const Tile&, const Area&);
  void drawShape(const Shape&, const Area&, Scratch&) const;
  void addEdges(const Shape&, const Area&, Scratch&) const;
  enum Colors { kOne, kTwo, kSoft };
  template <Colors>
  static void paintRows(const Shape&, const Area&, const Window&, const Scratch&);
  struct Part {
    Vec2 low, high;
    bool inside;  // all its edges lie elsewhere
  };
  Part partIn(const Paint&, int left, int top) const;
  enum class Cover { kNone, kSome, kWhole };  // what a bitmap hides of a tile
  Cover coverOf(const Shape&, int left, int top) const;
  static void paintBitmap(const Shape&, const Area&, int y, int from, int to, const Scratch&);
  int width_ = 0, height_ = 0, tilesAcross_ = 0, tilesDown_ = 0;
  Vec4 backTop_{}, backBottom_{};
  std::uint64_t background_ = 0;
  std::vector<std::uint32_t> pixels_;
  std::vector<Thing> things_;
  std::size_t thingsSeen_ = 0;  // since clearFaces
  std::vector<Shape> shapes_;
  std::vector<Vec2> points_;
  std::vector<int> ends_;
  std::vector<Tile> tiles_;
  std::vector<int> dirty_;
  Rows changed_;
  bool hasFaces_ = false, facesChanged_ = false;
  std::unique_ptr<Crew> crew_;
};

}  // namespace runtime
