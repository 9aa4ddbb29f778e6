// Faces and bodies.
#include <cmath>

#include "scenes/portraits/figure.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr Color kWhiteOfEye = hex(0xFBF6EA), kPupil = hex(0x1C1A20);

Color lineOf(const Figure& f) { return mix(f.skin.shade, hex(0x3A1E1A), 0.6f); }

void drawEye(const Brush& b, const Figure& f, bool lit) {  // the one on the picture's left
  const Color line = lineOf(f);
  const Outline eye = closedCurve({{-0.48, 0, kCorner},
                                   {-0.39, 0.085},
                                   {-0.28, 0.1},
                                   {-0.17, 0.02},
                                   {-0.12, -0.045, kCorner},
                                   {-0.24, -0.08},
                                   {-0.38, -0.06}});
  const Color socket = mix(f.skin.light, f.skin.shade, lit ? 0.55f : 0.9f);
  b.fill({{-0.53, 0.03}, {-0.4, 0.17}, {-0.2, 0.15}, {-0.08, 0}, {-0.12, -0.06}, {-0.3, 0.02}}, socket);
  if (f.face.eyes == Eyes::kClosed) {
    b.fill({{-0.49, 0, kCorner}, {-0.38, 0.1}, {-0.25, 0.11}, {-0.12, -0.03, kCorner}, {-0.25, -0.09}, {-0.38, -0.08}},
           mix(f.skin.light, f.skin.shade, lit ? 0.25f : 0.6f));
    b.stroke({{-0.5, 0}, {-0.38, -0.085}, {-0.25, -0.095}, {-0.11, -0.03}}, 0.02, 0.045, 0.015, line);
    return;
  }
  if (f.face.eyes == Eyes::kGlowing) {
    b.fill(eye, f.iris.light);
    b.inside(eye, oval(-0.3, 0, 0.12, 0.06), mix(f.iris.light, Color{1, 1, 1}, 0.7f));
  } else {
    b.fill(eye, kWhiteOfEye);
    b.inside(eye,
             closedCurve({{-0.5, 0.12, kCorner}, {-0.1, 0.12, kCorner}, {-0.1, -0.01}, {-0.3, 0.05}, {-0.5, 0.02}}),
             hex(0xC9C3C0));
    b.inside(eye, oval(-0.3, 0.015, 0.088, 0.098), f.iris.light);
    b.inside(eye, oval(-0.3, 0.015, 0.042, 0.048), kPupil);
    b.disc(-0.325, 0.045, 0.018, Color{1, 1, 1});
  }
  const bool woman = f.build == Build::kWoman;
  b.stroke({{woman ? -0.54 : -0.5, woman ? 0.035 : 0}, {-0.39, 0.095}, {-0.28, 0.115}, {-0.16, 0.03}, {-0.11, -0.05}},
           0.02, woman ? 0.062 : 0.05, 0.015, line);
  b.stroke({{-0.46, -0.03}, {-0.3, -0.085}, {-0.15, -0.06}}, 0.005, 0.015, 0.005, line.fade(0.6f));
}

void drawBrow(const Brush& b, const Figure& f) {
  const bool woman = f.build == Build::kWoman;
  const double frown = f.face.frown;
  const Color c = mix(f.hairTone.shade, hex(0x2A1A16), 0.35f);
  b.stroke({{-0.56, 0.19 + 0.03 * frown},
            {-0.42, 0.275 + 0.01 * frown},
            {-0.26, 0.265 - 0.04 * frown},
            {-0.1, 0.215 - 0.075 * frown}},
           0.012, woman ? 0.05 : 0.085, woman ? 0.035 : 0.065, c);
}

void drawMouth(const Brush& b, const Figure& f) {
  const Color line = lineOf(f), lips = mix(f.skin.shade, hex(0xA8382E), f.build == Build::kWoman ? 0.6f : 0.35f),
              lower = mix(f.skin.light, hex(0xC85A4A), f.build == Build::kWoman ? 0.5f : 0.3f);
  const double corner = f.face.mouth == Mouth::kSmile ? 0.05 : f.face.mouth == Mouth::kStern ? -0.03 : 0;
  if (f.face.mouth == Mouth::kOpen) {
    const Outline open = closedCurve({{-0.2, -0.6},
                                      {-0.08, -0.54},
                                      {0, -0.555},
                                      {0.08, -0.54},
                                      {0.2, -0.6},
                                      {0.14, -0.75},
                                      {0, -0.8},
                                      {-0.14, -0.75}});
    b.fill(open, lips);
    b.fill({{-0.15, -0.61}, {0, -0.595}, {0.15, -0.61}, {0.1, -0.71}, {0, -0.74}, {-0.1, -0.71}}, hex(0x4A1A1C));
    b.fill({{-0.12, -0.605}, {0, -0.597}, {0.12, -0.605}, {0.08, -0.635}, {-0.08, -0.635}}, kWhiteOfEye);
    return;
  }
  b.fill({{-0.2, -0.6 + corner, kCorner},
          {-0.08, -0.535},
          {0, -0.555},
          {0.08, -0.535},
          {0.2, -0.6 + corner, kCorner},
          {0.08, -0.615},
          {0, -0.62},
          {-0.08, -0.615}},
         lips);
  b.fill({{-0.17, -0.605 + corner * 0.8, kCorner},
          {0, -0.62},
          {0.17, -0.605 + corner * 0.8, kCorner},
          {0.09, -0.685},
          {0, -0.7},
          {-0.09, -0.685}},
         lower);
  b.stroke({{-0.22, -0.6 + corner * 1.3}, {-0.08, -0.614}, {0, -0.62}, {0.08, -0.614}, {0.22, -0.6 + corner * 1.3}},
           0.01, 0.026, 0.01, line);
}

}  // namespace

void drawFace(const Brush& b, const Figure& f) {
  const bool woman = f.build == Build::kWoman;
  const Color line = lineOf(f), half = mix(f.skin.light, f.skin.shade, 0.45f);
  const double jaw = woman ? 0.54 : 0.61, chin = woman ? 0.24 : 0.34;
  // Ears, for those whose hair shows them.
  b.both([&](const Brush& s) {
    s.fill({{-0.68, 0.1}, {-0.8, 0.14}, {-0.83, -0.02}, {-0.76, -0.25}, {-0.66, -0.3}}, f.skin.shade);
  });
  const Outline face =
      symmetric({{0, 1}, {0.45, 0.9}, {0.7, 0.5}, {0.72, 0.1}, {0.685, -0.25}, {jaw, -0.6}, {chin, -0.91}, {0, -1}});
  b.fill(face, f.skin.light);
  // The far half lies in a soft shade, which draws the straight nose.
  b.inside(face,
           closedCurve({{0.05, 1.1, kCorner},
                        {0.035, 0.3},
                        {0.14, 0.17},
                        {0.07, 0.02},
                        {0.085, -0.2},
                        {0.15, -0.35},
                        {0.06, -0.42, kCorner},
                        {0.05, -0.5},
                        {0.085, -0.6},
                        {0.04, -0.72},
                        {0.09, -0.84},
                        {0.02, -1.05, kCorner},
                        {1, -1.05, kCorner},
                        {1, 1.1, kCorner}}),
           half);
  b.inside(face,
           closedCurve({{0.5, 1.1, kCorner},
                        {0.63, 0.5},
                        {0.61, 0.1},
                        {0.53, -0.25},
                        {0.42, -0.58},
                        {0.12, -0.93},
                        {0, -1.1, kCorner},
                        {1, -1.05, kCorner},
                        {1, 1.1, kCorner}}),
           f.skin.shade);
  if (f.face.eyes == Eyes::kOne) {
    drawEye(b.at(0.5, 0.12, 0, 1.65), f, true);
    b.stroke({{-0.6, 0.42}, {-0.3, 0.5}, {0, 0.42}, {0.3, 0.5}, {0.6, 0.42}}, 0.05, 0.16, 0.05,
             mix(f.hairTone.shade, hex(0x2A1A16), 0.35f));
  } else {
    drawEye(b, f, true), drawEye(b.flipped(), f, false);
    drawBrow(b, f), drawBrow(b.flipped(), f);
  }
  b.fill({{-0.115, -0.33},
          {-0.06, -0.37},
          {0, -0.4},
          {0.06, -0.37},
          {0.115, -0.33},
          {0.07, -0.41},
          {0, -0.425},
          {-0.07, -0.41}},
         line.fade(0.75f));
  drawMouth(b, f);
  if (f.face.age > 0) {
    const Color c = f.skin.shade.fade(float(f.face.age));
    b.both([&](const Brush& s) {
      s.stroke({{-0.14, -0.36}, {-0.25, -0.48}, {-0.3, -0.62}}, 0.01, 0.035, 0.005, c);
      s.stroke({{-0.44, -0.14}, {-0.3, -0.19}, {-0.16, -0.13}}, 0.005, 0.03, 0.005, c);
      s.stroke({{-0.42, 0.5}, {-0.2, 0.54}, {0, 0.51}}, 0.005, 0.03, 0.03, c);
    });
  }
}

void drawBody(const Brush& b, const Figure& f) {
  const bool woman = f.build == Build::kWoman;
  const Outline body = woman ? symmetric({{0, -0.5},
                                          {0.35, -0.55},
                                          {0.35, -1.15},
                                          {0.48, -1.45},
                                          {1.1, -1.68},
                                          {1.5, -1.85},
                                          {1.68, -2.3},
                                          {1.4, -3.1},
                                          {1.25, -3.9},
                                          {0.98, -4.9},
                                          {1.4, -6.3},
                                          {1.5, -7.6},
                                          {1.2, -10},
                                          {1.1, -12},
                                          {0, -12}})
                             : symmetric({{0, -0.5},
                                          {0.5, -0.55},
                                          {0.5, -1.15},
                                          {0.66, -1.45},
                                          {1.3, -1.68},
                                          {1.8, -1.85},
                                          {2.1, -2.4},
                                          {1.78, -3.3},
                                          {1.5, -4.2},
                                          {1.28, -5.2},
                                          {1.4, -6.4},
                                          {1.5, -7.6},
                                          {1.3, -10},
                                          {1.2, -12},
                                          {0, -12}});
  b.form(body, f.skin, 0.14);
  const double neck = woman ? 0.36 : 0.5;
  b.inside(
      body,
      closedCurve({{-0.9, -0.4, kCorner}, {-0.5, -0.95}, {0.1, -1.32}, {neck + 0.05, -1.28}, {0.95, -0.4, kCorner}}),
      f.skin.shade);
  const Color line = mix(f.skin.light, f.skin.shade, 0.85f);
  b.both([&](const Brush& s) {
    s.stroke({{-0.12, -1.95}, {-0.5, -1.8}, {-1.2, -1.86}}, 0.05, 0.05, 0, line);
    if (woman) return;
    s.stroke({{-1.62, -2.75}, {-1.3, -3.3}, {-0.6, -3.42}, {-0.08, -3.22}}, 0.02, 0.1, 0.02, line);
    s.stroke({{-0.95, -3.7}, {-0.6, -4.2}, {-0.62, -5.2}, {-0.3, -6.3}}, 0.02, 0.05, 0.02, line);
    s.stroke({{-0.56, -4.35}, {-0.25, -4.42}, {0, -4.35}}, 0.02, 0.05, 0.03, line);
    s.stroke({{-0.56, -5}, {-0.25, -5.06}, {0, -5}}, 0.02, 0.05, 0.03, line);
  });
  if (!woman) b.stroke({{0, -2}, {0, -3.2}, {0, -5.4}}, 0.02, 0.05, 0.02, line);
}

void drawArm(const Brush& b, const Figure& f, ArmPlace place, const Thing& thing) {
  const bool woman = f.build == Build::kWoman;
  const double w = woman ? 0.68 : 1;
  const double sx = woman ? -1.36 : -1.66, sy = -2.28;
  const Vec2 e = place.elbow, h = place.hand;
  b.form(strand({{sx, sy},
                 {(sx + e.x) / 2 - 0.06, (sy + e.y) / 2},
                 {e.x, e.y},
                 {(e.x + h.x) / 2, (e.y + h.y) / 2},
                 {h.x, h.y}},
                0.95 * w, 0.74 * w, 0.42 * w),
         f.skin, 0.13);
  const Brush hand = b.at(h.x, h.y, 0, woman ? 0.85 : 1);
  if (thing.draw) thing.draw(hand, f);
  // Fingers round what it holds.
  const double turn = std::atan2(double(h.y - e.y), double(h.x - e.x)) * 180 / 3.14159 - 90;
  const Brush fist = hand.at(0, 0, turn);
  fist.form({{-0.27, -0.2}, {-0.3, 0.12}, {-0.2, 0.32}, {0.05, 0.36}, {0.26, 0.26}, {0.3, 0.02}, {0.2, -0.22}}, f.skin,
            0.1);
  const Color line = mix(f.skin.light, f.skin.shade, 0.9f);
  for (const double y : {0.17, 0.02, -0.12})
    fist.stroke({{-0.24, y}, {0, y + 0.02}, {0.16, y - 0.01}}, 0.02, 0.035, 0.02, line);
}

}  // namespace scenes
