// Brush: draws the curved, two-toned shapes that portraits are made of.
//
// A shape is an outline through a few points; it is smooth there, or has a corner. Light falls from the upper left:
// `form` fills a shape and shades the side that turns away. What lies outside the picture's frame is cut off.
#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <vector>

#include "runtime/painter.h"

namespace scenes {

enum class Bend { kSmooth, kCorner };
inline constexpr Bend kCorner = Bend::kCorner;
struct Knot {
  double x, y;
  Bend bend = Bend::kSmooth;
};
// The points of a curve. Most are written as text, "0 1.2, 0.8 0.5!, 0 -1": x and y of each, and a "!" where there is a
// corner; those that are calculated in braces.
class Knots : public std::vector<Knot> {
 public:
  Knots() = default;
  Knots(std::initializer_list<Knot> all) : std::vector<Knot>(all) {}  // NOLINT
  Knots(const char* text);                                            // NOLINT; throws std::invalid_argument
};

class Outline : public std::vector<runtime::Vec2> {
 public:
  Outline() = default;
};
Outline closedCurve(const Knots&);
Outline openCurve(const Knots&);
Outline symmetric(const Knots& rightHalf);  // from the middle of the top to the middle of the bottom
Outline oval(double x, double y, double halfWidth, double halfHeight, double degrees = 0);
Outline roundedBox(runtime::Rect, float radius);
// A stroke along a curve, as wide as told at its start, middle and end.
Outline strand(const Knots&, double start, double middle, double end);
Outline common(const Outline& a, const Outline& b);  // where both are
Outline withHole(Outline whole, Outline hole);

// A colour in light and in shade. Of itself the shade of a warm colour is warm, that of a pale or cold one cool.
struct Tone {
  runtime::Color light, shade;
  constexpr Tone(runtime::Color l, runtime::Color s) : light(l), shade(s) {}
  constexpr Tone(runtime::Color l) : Tone(l, shadeOf(l)) {}              // NOLINT
  constexpr Tone(std::uint32_t hex) : Tone(runtime::Color::hex(hex)) {}  // NOLINT

 private:
  static constexpr runtime::Color shadeOf(runtime::Color c) {
    const float warm = std::clamp((c.r - c.b) * 2, 0.f, 1.f);
    return {c.r * (0.76f + 0.08f * warm), c.g * (0.76f - 0.05f * warm), c.b * (0.84f - 0.18f * warm), c.a};
  }
};

class Brush {
 public:
  using Vec2 = runtime::Vec2;
  using Fill = runtime::Fill;

  // `origin` in the painter's units, and how many of them one unit of the brush is. The frame's corners may be round.
  Brush(runtime::Painter&, runtime::Rect frame, runtime::Color tint, Vec2 origin, float unit, float cornerRadius = 0);

  // The same brush elsewhere: moved, turned against the clock, larger; `width` below 0 mirrors.
  Brush at(double x, double y, double degrees = 0, double size = 1) const;
  Brush flipped() const;
  Brush stretched(double width, double height) const;

  void fill(const Outline&, Fill) const;
  void fill(const Knots& knots, Fill f) const { fill(closedCurve(knots), f); }
  // `depth`: how far the shade reaches into the shape.
  void form(const Outline&, const Tone&, double depth = 0.12) const;
  void form(const Knots& knots, const Tone& tone, double depth = 0.12) const { form(closedCurve(knots), tone, depth); }
  // Only what lies within `whole` too.
  void inside(const Outline& whole, const Outline& part, Fill f) const { fill(common(whole, part), f); }

  void disc(double x, double y, double radius, Fill f) const { fill(oval(x, y, radius, radius), f); }
  void ball(double x, double y, double radius, const Tone& t) const {
    form(oval(x, y, radius, radius), t, radius * 0.4);
  }
  void ring(double x, double y, double radius, double width, runtime::Color) const;
  void line(const Knots& knots, double width, runtime::Color c) const { fill(strand(knots, width, width, width), c); }
  void stroke(const Knots& knots, double start, double middle, double end, runtime::Color c) const {
    fill(strand(knots, start, middle, end), c);
  }
  // A soft light or shadow, brightest in its middle.
  void glow(double x, double y, double radius, runtime::Color) const;

  template <class Draw>
  void both(Draw draw) const {  // the left side, then its mirror image
    draw(*this), draw(flipped());
  }

  runtime::Painter& painter() const { return *painter_; }
  runtime::Color tint() const { return tint_; }
  Vec2 onPicture(Vec2 p) const { return x_ * p.x + y_ * p.y + origin_; }
  float unit() const;

 private:
  void paint(Outline placed, Fill) const;
  Outline placed(const Outline&) const;
  runtime::Painter* painter_;
  Outline frame_;
  runtime::Color tint_;
  Vec2 x_, y_, origin_;
};

}  // namespace scenes
