// Small pictures that float over the board: hearts, notes, hands. White, so that the effect's colour shows.
#include <array>
#include <cmath>
#include <vector>

#include "runtime/painter.h"
#include "scenes/effects.h"

namespace scenes {

using namespace runtime;

namespace {

// Draws in a square from −1 to 1, y up.
class Pen {
 public:
  Pen(Painter& painter, Rect rect, Color tint)
      : painter_(painter), middle_(rect.centre()), half_(std::min(rect.width, rect.height) / 2), tint_(tint) {}

  void area(std::vector<Vec2> corners, float shade = 1) const {
    for (Vec2& c : corners) c = at(c);
    painter_.polygon(corners, shaded(shade));
  }
  void line(std::vector<Vec2> points, float width, bool closed = false, float shade = 1) const {
    for (Vec2& p : points) p = at(p);
    painter_.line(points, width * half_, shaded(shade), closed);
  }
  void disc(Vec2 centre, float radius, float shade = 1) const {
    painter_.disc(at(centre), radius * half_, shaded(shade));
  }
  void ring(Vec2 centre, float radius, float width) const {
    painter_.ring(at(centre), radius * half_, width * half_, tint_);
  }

 private:
  Vec2 at(Vec2 p) const { return middle_ + p * half_; }
  Color shaded(float s) const { return {tint_.r * s, tint_.g * s, tint_.b * s, tint_.a}; }
  Painter& painter_;
  Vec2 middle_;
  float half_;
  Color tint_;
};

std::vector<Vec2> arc(Vec2 centre, float radius, float from, float to, float radiusAtEnd) {
  std::vector<Vec2> points;
  constexpr int kSteps = 24;
  for (int i = 0; i <= kSteps; ++i) {
    const float t = float(i) / kSteps, angle = mix(from, to, t) * kRadians, r = mix(radius, radiusAtEnd, t);
    points.push_back(centre + Vec2{std::sin(angle) * r, std::cos(angle) * r});
  }
  return points;
}

void arrowDown(const Pen& p) {
  p.area({{-0.28f, 0.9f}, {0.28f, 0.9f}, {0.28f, -0.05f}, {-0.28f, -0.05f}});
  p.area({{-0.72f, 0.02f}, {0.72f, 0.02f}, {0, -0.9f}});
}
void hand(const Pen& p) {  // open, fingers down
  for (int finger = 0; finger < 4; ++finger) {
    const float x = -0.42f + 0.28f * float(finger), low = finger == 1 || finger == 2 ? -0.9f : -0.72f;
    p.line({{x, 0.1f}, {x, low}}, 0.23f);
  }
  p.area({{-0.54f, 0.62f}, {0.54f, 0.62f}, {0.54f, -0.08f}, {-0.54f, -0.08f}});
  p.line({{0.48f, 0.28f}, {0.86f, -0.2f}}, 0.24f);
  p.area({{-0.36f, 0.95f}, {0.36f, 0.95f}, {0.42f, 0.6f}, {-0.42f, 0.6f}}, 0.82f);
}
void cross(const Pen& p) {
  p.line({{-0.7f, -0.7f}, {0.7f, 0.7f}}, 0.36f);
  p.line({{-0.7f, 0.7f}, {0.7f, -0.7f}}, 0.36f);
}
void blades(const Pen& p) {
  for (float side : {-1.f, 1.f}) {
    p.area({{side * 0.95f, 0.95f}, {side * 0.62f, 0.86f}, {side * -0.42f, -0.3f}, {side * -0.3f, -0.42f}});
    p.line({{side * -0.62f, -0.2f}, {side * -0.2f, -0.62f}}, 0.14f, false, 0.8f);
    p.line({{side * -0.4f, -0.4f}, {side * -0.78f, -0.78f}}, 0.16f, false, 0.8f);
  }
}
void spiral(const Pen& p) { p.line(arc({}, 0.12f, 0, 900, 0.86f), 0.17f); }
void chase(const Pen& p) {
  for (float turn : {0.f, 180.f}) {
    p.line(arc({}, 0.7f, turn + 15, turn + 140, 0.7f), 0.16f);
    const Vec2 tip = arc({}, 0.7f, 0, turn + 178, 0.7f).back(), out = arc({}, 0.98f, 0, turn + 142, 0.98f).back(),
               in = arc({}, 0.42f, 0, turn + 142, 0.42f).back();
    p.area({tip, out, in});
  }
}
void bar(const Pen& p) {
  p.ring({}, 0.86f, 0.16f);
  p.line({{-0.56f, 0.56f}, {0.56f, -0.56f}}, 0.16f);
}
void broken(const Pen& p) {
  for (float turn : {0.f, 90.f, 180.f, 270.f}) p.line(arc({}, 0.84f, turn + 14, turn + 76, 0.84f), 0.2f);
}
void heart(const Pen& p) {
  p.disc({-0.38f, 0.3f}, 0.42f);
  p.disc({0.38f, 0.3f}, 0.42f);
  p.area({{-0.74f, 0.1f}, {0.74f, 0.1f}, {0, -0.85f}});
  p.area({{-0.4f, 0.3f}, {0.4f, 0.3f}, {0.4f, 0}, {-0.4f, 0}});
}
void note(const Pen& p) {
  p.disc({-0.3f, -0.6f}, 0.32f);
  p.line({{-0.04f, -0.6f}, {-0.04f, 0.85f}}, 0.12f);
  p.line({{-0.04f, 0.82f}, {0.55f, 0.45f}, {0.5f, 0.1f}}, 0.16f);
}
void butterfly(const Pen& p) {
  for (float side : {-1.f, 1.f}) {
    p.area({{0, 0.05f}, {side * 0.35f, 0.75f}, {side * 0.9f, 0.7f}, {side * 0.8f, 0.1f}});
    p.area({{0, 0.05f}, {side * 0.7f, 0}, {side * 0.6f, -0.6f}, {side * 0.2f, -0.5f}}, 0.85f);
  }
  p.line({{0, 0.45f}, {0, -0.5f}}, 0.12f, false, 0.5f);
}
void apple(const Pen& p) {
  p.disc({-0.24f, -0.15f}, 0.52f);
  p.disc({0.24f, -0.15f}, 0.52f);
  p.line({{0, 0.25f}, {0.12f, 0.75f}}, 0.1f, false, 0.6f);
  p.area({{0.1f, 0.5f}, {0.45f, 0.85f}, {0.7f, 0.65f}}, 0.8f);
}
void leaf(const Pen& p) {
  p.area({{0, 0.9f}, {0.42f, 0.25f}, {0.36f, -0.3f}, {0, -0.75f}, {-0.36f, -0.3f}, {-0.42f, 0.25f}});
  p.line({{0, 0.7f}, {0, -0.95f}}, 0.08f, false, 0.7f);
}
void feather(const Pen& p) {
  p.area({{0.1f, 0.95f}, {0.36f, 0.4f}, {0.24f, -0.4f}, {0, -0.6f}, {-0.24f, -0.2f}, {-0.2f, 0.45f}});
  p.line({{0.08f, 0.8f}, {-0.06f, -0.95f}}, 0.07f, false, 0.7f);
}
void spear(const Pen& p) {
  p.line({{0, 0.5f}, {0, -0.95f}}, 0.1f, false, 0.75f);
  p.area({{0, 1}, {0.2f, 0.6f}, {0, 0.4f}, {-0.2f, 0.6f}});
}
void sword(const Pen& p) {
  p.area({{0, 1}, {0.14f, 0.8f}, {0.12f, -0.45f}, {-0.12f, -0.45f}, {-0.14f, 0.8f}});
  p.line({{-0.36f, -0.5f}, {0.36f, -0.5f}}, 0.14f, false, 0.75f);
  p.line({{0, -0.5f}, {0, -0.95f}}, 0.14f, false, 0.75f);
}
void star(const Pen& p) {
  for (float turn : {0.f, 45.f, 90.f, 135.f}) {
    const float far = turn == 0 || turn == 90 ? 0.95f : 0.5f, a = turn * kRadians;
    const Vec2 d{std::sin(a) * far, std::cos(a) * far}, aside{std::cos(a) * 0.13f, -std::sin(a) * 0.13f};
    p.area({d, aside, d * -1, aside * -1});
  }
}
void eyes(const Pen& p) {
  for (float side : {-1.f, 1.f})
    p.area({{side * 0.85f, 0.2f}, {side * 0.5f, 0.34f}, {side * 0.15f, 0}, {side * 0.5f, -0.1f}});
}
void cloud(const Pen& p) {
  p.disc({-0.45f, -0.05f}, 0.42f, 0.9f);
  p.disc({0.42f, -0.08f}, 0.46f, 0.9f);
  p.disc({0, 0.18f}, 0.55f);
}
void bolt(const Pen& p) {
  p.area({{0.25f, 1}, {-0.4f, 0}, {0, 0}});
  p.area({{0.4f, 0.1f}, {-0.05f, 0.1f}, {-0.25f, -1}});
}
void corn(const Pen& p) {
  p.line({{0, 0.7f}, {0, -0.95f}}, 0.08f, false, 0.8f);
  for (int i = 0; i < 4; ++i)
    for (float side : {-1.f, 1.f}) p.disc({side * 0.17f, 0.75f - 0.28f * float(i)}, 0.17f);
}
void flame(const Pen& p) {
  p.disc({0, -0.4f}, 0.5f);
  p.area({{-0.48f, -0.3f}, {0.48f, -0.3f}, {0.1f, 0.95f}});
}

}  // namespace

void addGlyphs() {
  using Draw = void (*)(const Pen&);
  static constexpr std::pair<const char*, Draw> kGlyphs[] = {
      {"arrow", arrowDown},     {"hand", hand},   {"cross", cross},   {"blades", blades},   {"spiral", spiral},
      {"chase", chase},         {"bar", bar},     {"broken", broken}, {"heart", heart},     {"note", note},
      {"butterfly", butterfly}, {"apple", apple}, {"leaf", leaf},     {"feather", feather}, {"spear", spear},
      {"sword", sword},         {"star", star},   {"eyes", eyes},     {"cloud", cloud},     {"bolt", bolt},
      {"corn", corn},           {"flame", flame}};
  for (const auto& [name, draw] : kGlyphs)
    addSprite(std::string("glyph.") + name,
              [draw = draw](Painter& painter, Rect rect, Color tint) { draw(Pen(painter, rect, tint)); });
}

}  // namespace scenes
