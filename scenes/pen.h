// Pen: draws small pictures in a square from (−1, −1) to (1, 1), y up, in one colour and its shades.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <initializer_list>
#include <span>

#include "runtime/painter.h"

namespace scenes {

class Pen {
 public:
  using Vec2 = runtime::Vec2;

  Pen(runtime::Painter& painter, runtime::Rect r, runtime::Color color)
      : painter_(painter), middle_(r.centre()), half_(std::min(r.width, r.height) / 2), color_(color), own_(color) {}

  // What is drawn from now on is that much darker; 1 is the full colour.
  void shade(float brightness) { color_ = {own_.r * brightness, own_.g * brightness, own_.b * brightness, own_.a}; }

  // A few points in a row, without memory of their own: pictures are drawn anew in every frame.
  struct Points {
    std::array<Vec2, 96> all;
    std::size_t count = 0;
    void push_back(Vec2 p) {
      if (count < all.size()) all[count++] = p;
    }
    std::size_t size() const { return count; }
    Vec2 operator[](std::size_t i) const { return all[i]; }
    Vec2 back() const { return all[count - 1]; }
    const Vec2* begin() const { return all.data(); }
    const Vec2* end() const { return all.data() + count; }
    operator std::span<const Vec2>() const { return {all.data(), count}; }  // NOLINT
  };

  void area(std::span<const Vec2> corners) const { painter_.polygon(placed(corners), color_); }
  void area(std::initializer_list<Vec2> corners) const { area(std::span(corners.begin(), corners.size())); }
  void line(std::span<const Vec2> points, float width, bool closed = false) const {
    painter_.line(placed(points), width * half_, color_, closed);
  }
  void line(std::initializer_list<Vec2> points, float width, bool closed = false) const {
    line(std::span(points.begin(), points.size()), width, closed);
  }
  void disc(Vec2 centre, float radius) const { painter_.disc(at(centre), radius * half_, color_); }
  void ring(Vec2 centre, float radius, float width) const {
    painter_.ring(at(centre), radius * half_, width * half_, color_);
  }
  void bar(runtime::Rect r, float radius) const {
    const Vec2 corner = at({r.x, r.y});
    painter_.rounded({corner.x, corner.y, r.width * half_, r.height * half_}, radius * half_, color_);
  }
  // Angles in degrees, 0 up, clockwise; with another radius at its end it is a spiral.
  void arc(Vec2 centre, float radius, float from, float to, float width, float radiusAtEnd = 0) const {
    line(arcPoints(centre, radius, from, to, radiusAtEnd > 0 ? radiusAtEnd : radius), width);
  }
  static Points arcPoints(Vec2 centre, float radius, float from, float to, float radiusAtEnd) {
    Points points;
    const int steps = 8 + int(std::abs(to - from) / 15);
    for (int i = 0; i <= steps; ++i) {
      const float t = float(i) / float(steps), angle = runtime::mix(from, to, t) * runtime::kRadians;
      const float r = runtime::mix(radius, radiusAtEnd, t);
      points.push_back(centre + Vec2{std::sin(angle) * r, std::cos(angle) * r});
    }
    return points;
  }
  // With long and short rays, four of each.
  void star(Vec2 centre, float radius) const {
    for (const float turn : {0.f, 45.f, 90.f, 135.f}) {
      const float far = turn == 0 || turn == 90 ? radius : radius * 0.55f, a = turn * runtime::kRadians;
      const Vec2 along{std::sin(a) * far, std::cos(a) * far};
      const Vec2 across{std::cos(a) * radius * 0.14f, -std::sin(a) * radius * 0.14f};
      area({centre + along, centre + across, centre - along, centre - across});
    }
  }
  // A moon: what is left of a disc when another one covers it from the right.
  void crescent(Vec2 centre, float radius) const {
    Points edge = arcPoints(centre, radius, 200, 340, radius);
    for (const Vec2 p : arcPoints(centre + Vec2{radius * 0.45f, 0}, radius * 1.02f, 325, 215, radius * 1.02f))
      edge.push_back(p);
    area(edge);
  }
  // Both sides of a picture that mirrors itself: side is −1, then 1.
  template <class Draw>
  void both(Draw draw) const {
    draw(-1.f);
    draw(1.f);
  }

 private:
  Vec2 at(Vec2 p) const { return middle_ + p * half_; }
  Points placed(std::span<const Vec2> points) const {
    Points made;
    for (const Vec2 p : points) made.push_back(at(p));
    return made;
  }
  runtime::Painter& painter_;
  Vec2 middle_;
  float half_;
  runtime::Color color_, own_;
};

}  // namespace scenes
