// Bodies, arms and hands.
#include <cmath>

#include "scenes/portraits/figure.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

// Paints the bare torso first, then the neck's shadow, then the lines of the anatomy. The outlines
// give only the right half, from the middle of the neck down to y = -12, and `symmetric` mirrors
// them. Any build other than kWoman takes the second outline and the extra muscle lines.
void drawBody(const Brush& b, const Figure& f) {
  const bool woman = f.build == Build::kWoman;
  const Outline body = woman ? symmetric(
                                   "0 -0.5, 0.35 -0.55, 0.34 -1.15, 0.48 -1.47, 1.08 -1.7, 1.48 -1.87, 1.66 -2.3, 1.4 "
                                   "-3.1, 1.25 -3.9, 0.98 -4.9, 1.4 -6.3, 1.5 -7.6, 1.2 -10, 1.1 -12, 0 -12")
                             : symmetric(
                                   "0 -0.5, 0.5 -0.55, 0.49 -1.12, 0.68 -1.45, 1.3 -1.7, 1.8 -1.87, 2.08 -2.4, 1.78 "
                                   "-3.3, 1.5 -4.2, 1.28 -5.2, 1.4 -6.4, 1.5 -7.6, 1.3 -10, 1.2 -12, 0 -12");
  b.form(body, f.skin, 0.14);
  const double neck = woman ? 0.36 : 0.5;
  // This shape is wider than the neck, and clipping to the body trims it to the neck's sides. Its
  // lowest knot is right of the middle, so the head's shadow falls away from the light.
  b.inside(
      body,
      closedCurve({{-0.9, -0.4, kCorner}, {-0.5, -0.95}, {0.1, -1.32}, {neck + 0.05, -1.28}, {0.95, -0.4, kCorner}}),
      f.skin.shade);
  const Color line = mix(f.skin.light, f.skin.shade, 0.85f);
  // The points are those of the left side; `both` runs the lambda again with a mirrored brush. The
  // early return therefore leaves only one side's drawing, and happens once for each side.
  b.both([&](const Brush& s) {
    s.stroke("-0.12 -1.95, -0.5 -1.82, -1.2 -1.88", 0.05, 0.045, 0, line);
    s.stroke({{-neck * 0.82, -1.02}, {-0.2, -1.55}, {-0.1, -1.9}}, 0.01, 0.035, 0.02, line);
    if (woman) return;
    s.stroke("-1.62 -2.75, -1.3 -3.3, -0.6 -3.42, -0.08 -3.22", 0.02, 0.1, 0.02, line);
    s.stroke("-0.95 -3.7, -0.6 -4.2, -0.62 -5.2, -0.3 -6.3", 0.02, 0.05, 0.02, line);
    s.stroke("-0.56 -4.35, -0.25 -4.42, 0 -4.35", 0.02, 0.05, 0.03, line);
    s.stroke("-0.56 -5, -0.25 -5.06, 0 -5", 0.02, 0.05, 0.03, line);
  });
  // The middle line lies on the mirror axis, so it stays outside `both`, which would paint it
  // twice.
  if (!woman) b.stroke("0 -2, 0 -3.2, 0 -5.4", 0.02, 0.05, 0.02, line);
}

namespace {

// Fingers lie round what the hand holds, which is drawn in between.
void grip(const Brush& b, const Figure& f, const Thing& thing) {
  // The palm goes beneath the thing, and fingers and thumb go over it. With hidesHand the thing
  // comes last instead; that call has no test of its own, so `thing.draw` must be set, as drawArm
  // makes sure before it calls here.
  b.form("-0.3 -0.28, -0.36 0.05, -0.28 0.33, 0.02 0.4, 0.22 0.28, 0.24 -0.1, 0.12 -0.34", f.skin, 0.08);
  if (thing.draw && !thing.hidesHand) thing.draw(b, f);
  // From the top finger down, so each overlaps the one above: they lie 0.152 apart but are up to
  // 0.165 wide. The outer two are 0.03 shorter at both ends, which rounds the fist.
  for (int i = 3; i >= 0; --i) {
    const double y = -0.24 + 0.152 * i, x = i == 3 || i == 0 ? 0.03 : 0;
    b.form(strand({{-0.3 + x, y - 0.02}, {-0.04, y + 0.03}, {0.22 - x, y}}, 0.16, 0.165, 0.14), f.skin, 0.045);
  }
  b.form(strand("-0.3 0.14, -0.2 0.36, 0.04 0.42", 0.2, 0.17, 0.13), f.skin, 0.045);
  if (thing.hidesHand) thing.draw(b, f);
}

// Hanging loosely; the fingers point away from the arm.
void loose(const Brush& b, const Figure& f) {
  b.form(strand("0.12 0.06, 0.3 -0.2, 0.24 -0.46", 0.2, 0.16, 0.1), f.skin, 0.04);
  // The tips end at about -0.84, -0.90, -0.88 and -0.82 for i = 0 to 3, so the middle fingers
  // reach lowest. The palm is painted afterwards and hides the finger roots.
  for (int i = 3; i >= 0; --i) {
    const double x = -0.2 + 0.12 * i, low = -0.92 + 0.06 * std::abs(i - 1.4);
    b.form(strand({{x, -0.3}, {x * 1.05 - 0.03, -0.6}, {x * 0.8 + 0.03, low}}, 0.15, 0.14, 0.1), f.skin, 0.04);
  }
  b.form("-0.2 0.16, -0.29 -0.16, -0.25 -0.44, 0 -0.52, 0.2 -0.4, 0.24 -0.1, 0.18 0.16", f.skin, 0.08);
}

}  // namespace

// The shoulder lies at negative x, so this draws the arm on the left of the picture; a flipped
// brush gives the other one.
void drawArm(const Brush& b, const Figure& f, ArmPlace place, const Thing& thing, ArmPart part) {
  if (thing.hold == Hold::kHidden) return;
  const bool woman = f.build == Build::kWoman;
  const double w = woman ? 0.68 : 1, sx = woman ? -1.36 : -1.66, sy = -2.3;
  // An empty-handed woman's whole arm is drawn in towards the body: an elbow at x = -2.5 moves to
  // -2.1. It has to happen before the direction of the forearm is worked out below.
  const float narrow = woman && part == ArmPart::kAll && !thing.draw ? 0.84f : 1;
  const Vec2 e{place.elbow.x * narrow, place.elbow.y}, h{place.hand.x * narrow, place.hand.y};
  // Turns against the clock, as `at` expects: a forearm pointing right, (1, 0), gives 90. Only the
  // loose hand is turned by it; a gripping hand and its thing stay upright.
  const double wayX = h.x - e.x, wayY = h.y - e.y, degrees = std::atan2(wayX, -wayY) * 180 / 3.14159;  // 0: hanging
  const Brush hand = b.at(h.x, h.y, 0, woman ? 0.84 : 1);
  const bool holds = thing.draw != nullptr;
  const auto arm = [&] {
    if (part == ArmPart::kForearm)
      return b.form(
          strand({{e.x, e.y}, {e.x + wayX * 0.5 - 0.05, e.y + wayY * 0.5}, {h.x, h.y}}, 0.8 * w, 0.68 * w, 0.4 * w),
          f.skin, 0.1);
    b.form(strand({{sx, sy},
                   {(sx + e.x) / 2 - 0.08, (sy + e.y) / 2 + 0.05},
                   {e.x, e.y},
                   {e.x + wayX * 0.4 - 0.04, e.y + wayY * 0.4},
                   {h.x, h.y}},
                  0.95 * w, 0.76 * w, 0.4 * w),
           f.skin, 0.13);
  };
  const auto sleeve = [&] {  // wide at the wrist
    if (!f.dress.sleeves) return;
    // The cuff ends 78 percent of the way from elbow to hand, leaving the wrist bare.
    const Vec2 cuff{float(e.x + wayX * 0.78), float(e.y + wayY * 0.78)};
    const Knots way =
        part == ArmPart::kForearm
            ? Knots{{e.x, e.y}, {cuff.x, cuff.y}}
            : Knots{
                  {sx + 0.1, sy + 0.05}, {(sx + e.x) / 2 - 0.08, (sy + e.y) / 2 + 0.05}, {e.x, e.y}, {cuff.x, cuff.y}};
    const Outline cloth = strand(way, 1.1 * w, 1.15 * w, 1.05 * w);
    b.form(cloth, f.cloth, 0.16);
    b.inside(cloth,
             strand({{e.x, e.y}, {(e.x + cuff.x) / 2 + 0.1, (e.y + cuff.y) / 2}, {cuff.x, cuff.y}}, 0.04, 0.1, 0.06),
             f.cloth.shade);
  };
  // A gripping hand lies over the sleeve, whereas a loose one is painted first so that the arm
  // covers its wrist.
  if (holds) return arm(), sleeve(), grip(hand, f, thing);
  loose(hand.at(0, 0, degrees), f), arm(), sleeve();
}

}  // namespace scenes
