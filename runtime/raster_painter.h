// RasterPainter: a Painter whose shapes go into the raster, placed anywhere on the screen or on a plane in space.
#pragma once

#include <vector>

#include "runtime/painter.h"
#include "runtime/raster.h"

namespace runtime {

class RasterPainter : public Painter {
 public:
  explicit RasterPainter(Raster& raster) : raster_(raster) {}

  // Where the painter's units lie in the picture: pixel = x * unit.x + y * unit.y + origin.
  struct Place {
    Vec2 x{1, 0}, y{0, -1}, origin;
    Vec2 operator()(Vec2 p) const { return x * p.x + y * p.y + origin; }
  };
  void setPlace(const Place&);
  const Place& place() const { return place_; }
  Raster::Depth depth;
  Raster::Clip clip;
  float opacity = 1;
  // Only what lies on the inner side of these lines is drawn: a * x + b * y + c >= 0, in units.
  std::vector<Vec3> cuts;
  bool cutsAway = false;  // the other way round: what lies on the inner side of all of them is left out
  float gray = 0;         // share by which all colours fade to grey

  void polygon(std::span<const Vec2> corners, Fill) override;
  void rounded(Rect, float radius, Fill) override;
  void outline(Rect, float radius, float width, Color) override;
  void shadow(Rect, float radius, float blur, Color) override;
  void disc(Vec2 centre, float radius, Fill) override;
  void ring(Vec2 centre, float radius, float width, Color) override;
  void sector(Vec2 centre, float radius, float fromDegrees, float toDegrees, Color) override;
  void line(std::span<const Vec2> points, float width, Color, bool closed) override;
  void text(Vec2 baselineStart, std::string_view, Font, float size, Color) override;
  float textWidth(std::string_view, Font, float size) override;
  void bitmap(Rect, float radius, const Bitmap&, Color tint) override;

 private:
  void addArc(Vec2 centre, float radius, float fromQuarter, float quarters);
  void addRounded(Rect, float radius, bool hole);
  void closeLoop() { ends_.push_back(int(points_.size())); }
  void fill(Fill, float top, float bottom);
  Vec4 lanes(Color) const;
  void submit(const Raster::Paint&);
  void cutLoops();
  Raster& raster_;
  Place place_;
  Vec3 unitX_{1, 0, 0}, unitY_{0, -1, 0};  // from pixels back to units
  float pixels_ = 1;                       // of one unit
  std::vector<Vec2> points_, wholePoints_, cutPoints_;
  std::vector<int> ends_, wholeEnds_;
};

}  // namespace runtime
