// Faces. They are drawn from the front; `turn` moves the features towards the side to which a face looks.
#include "scenes/portraits/figure.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

// The white serves for the teeth of an open mouth too.
constexpr Color kWhiteOfEye = hex(0xFBF6EA), kPupil = hex(0x1C1A20);

// Lines and brows are mixed from the figure's own skin and hair, so they suit any colouring. The
// skin's line is mostly the dark brown, at 0.62; the brow stays nearer to the hair, at 0.35.
Color lineOf(const Figure& f) { return mix(f.skin.shade, hex(0x3A1E1A), 0.62f); }
Color browOf(const Figure& f) { return mix(f.hairTone.shade, hex(0x2A1A16), 0.35f); }

// The eye on the picture's left; `lit`: it lies on the light side of the face.
void drawEye(const Brush& b, const Figure& f, bool lit) {
  const bool woman = f.build == Build::kWoman;
  // On the side away from the light the hollow takes the full shade of the skin, on the lit side
  // 0.6 of it.
  const Color line = lineOf(f), soft = mix(f.skin.light, f.skin.shade, lit ? 0.6f : 1);
  // The hollow between brow and nose, and the fold of the lid.
  b.fill("-0.07 0.17!, -0.085 0.02, -0.12 -0.04!, -0.17 0.05, -0.24 0.15, -0.15 0.2", soft);
  b.stroke("-0.5 0.09, -0.4 0.165, -0.28 0.175, -0.16 0.1", 0.008, 0.03, 0.01, mix(soft, line, 0.25f));
  // A closed eye is just a lid, its line and three lashes. The return keeps the open eye's outline
  // and upper lid from being drawn over it.
  if (f.face.eyes == Eyes::kClosed) {
    b.fill("-0.49 0.01!, -0.38 0.1, -0.25 0.1, -0.12 -0.03!, -0.25 -0.09, -0.38 -0.08",
           mix(f.skin.light, f.skin.shade, lit ? 0.2f : 0.65f));
    b.stroke("-0.52 0.03, -0.4 -0.07, -0.26 -0.09, -0.11 -0.03", 0.02, 0.05, 0.015, line);
    for (const double x : {-0.46, -0.38, -0.29}) b.stroke({{x, -0.05}, {x - 0.035, -0.12}}, 0.02, 0.018, 0.005, line);
    return;
  }
  // This outline also serves as the mask for what lies in the eye. The iris reaches up to 0.132
  // and the lid peaks at 0.11, so the lid cuts off its top.
  const Outline eye = closedCurve(
      "-0.475 0.015!, -0.4 0.085, -0.3 0.11, -0.19 0.055, -0.12 -0.04!, -0.2 -0.065, -0.31 -0.075, -0.41 -0.045");
  if (f.face.eyes == Eyes::kGlowing) {
    // The glow is not clipped and comes first, so it spreads over the skin around the eye while
    // the eye itself stays sharp. There is no pupil.
    b.glow(-0.3, 0.01, 0.32, f.iris.light.fade(0.5f));
    b.fill(eye, f.iris.light);
    b.inside(eye, oval(-0.3, 0, 0.13, 0.06), mix(f.iris.light, Color{1, 1, 1}, 0.75f));
  } else {
    const double x = -0.298 + 0.03 * f.face.turn, y = 0.028;
    b.fill(eye, lit ? kWhiteOfEye : hex(0xE9E0D6));
    // The order runs from large to small. The lighter oval sits 0.012 lower than the dark one,
    // which leaves a rim of 0.032 at the top but 0.008 at the bottom.
    b.inside(eye, oval(x, y, 0.1, 0.104), f.iris.shade);
    b.inside(eye, oval(x, y - 0.012, 0.082, 0.084), f.iris.light);
    b.inside(eye, oval(x, y, 0.046, 0.048), kPupil);
    b.inside(eye, closedCurve("-0.5 0.14!, -0.1 0.14!, -0.11 -0.02, -0.19 0.02, -0.3 0.07, -0.42 0.04"),
             hex(0x3A2A2C).fade(0.28f));  // the lid's shadow
    // Comes after the lid's shadow, which would dim it.
    b.disc(x - 0.035, y + 0.035, 0.02, Color{1, 1, 1});
  }
  // Shared by open and glowing eyes. For a woman the line is thicker and runs past the outer
  // corner and upwards, to (-0.545, 0.06), like long lashes.
  b.stroke(
      {{woman ? -0.545 : -0.495, woman ? 0.06 : 0.02}, {-0.41, 0.09}, {-0.3, 0.12}, {-0.185, 0.06}, {-0.11, -0.045}},
      0.02, woman ? 0.06 : 0.046, 0.015, line);
  b.stroke("-0.45 -0.03, -0.31 -0.08, -0.17 -0.063", 0.005, 0.016, 0.005, line.fade(0.55f));
}

void drawBrow(const Brush& b, const Figure& f) {
  const bool woman = f.build == Build::kWoman;
  const double frown = f.face.frown;
  // A frown lowers the inner end and lifts the outer one. At 1 they lie at 0.155 and 0.24, so the
  // brow slopes down to the nose; at -1 they lie at 0.315 and 0.17, and the slope is reversed.
  b.stroke({{-0.57, 0.205 + 0.035 * frown},
            {-0.44, 0.29 + 0.01 * frown},
            {-0.27, 0.285 - 0.04 * frown},
            {-0.095, 0.235 - 0.08 * frown}},
           0.01, woman ? 0.05 : 0.08, woman ? 0.035 : 0.065, browOf(f));
}

void drawNose(const Brush& b, const Figure& f) {
  const Color line = lineOf(f);
  // Draws the underside alone. The bridge comes from the edge of the shade in drawFace, so both
  // must be moved by the same amount.
  b.fill(
      "-0.125 -0.335!, -0.07 -0.36, 0 -0.345, 0.07 -0.36, 0.135 -0.335!, 0.09 -0.405, 0.03 -0.425, -0.03 -0.425, -0.08 "
      "-0.405",
      f.skin.shade);
  b.both([&](const Brush& s) {
    s.fill("-0.1 -0.375, -0.065 -0.362, -0.035 -0.385, -0.07 -0.4", line.fade(0.8f));
    s.stroke("-0.115 -0.27, -0.14 -0.325, -0.115 -0.38", 0.006, 0.022, 0.012, mix(f.skin.shade, line, 0.45f));
  });
}

void drawMouth(const Brush& b, const Figure& f) {
  const bool woman = f.build == Build::kWoman;
  const Color line = lineOf(f), upper = mix(f.skin.shade, hex(0xA8382E), woman ? 0.6f : 0.3f),
              lower = mix(f.skin.light, hex(0xC85A4A), woman ? 0.55f : 0.32f);
  // An open mouth is built up as lips, dark hollow and teeth, each over the last. It returns
  // before the corners are worked out, so smile and stern have no part in it.
  if (f.face.mouth == Mouth::kOpen) {
    b.fill(
        "-0.19 -0.6, -0.1 -0.545, -0.035 -0.528, 0 -0.545, 0.035 -0.528, 0.1 -0.545, 0.19 -0.6, 0.14 -0.76, 0 -0.81, "
        "-0.14 -0.76",
        lower);
    b.fill("-0.17 -0.6, -0.06 -0.58, 0 -0.59, 0.06 -0.58, 0.17 -0.6, 0.11 -0.72, 0 -0.755, -0.11 -0.72", hex(0x4A1A1C));
    b.fill("-0.13 -0.598, -0.05 -0.583, 0 -0.592, 0.05 -0.583, 0.13 -0.598, 0.09 -0.632, -0.09 -0.632", kWhiteOfEye);
    return;
  }
  // `corner` lifts or lowers the ends of the lips and `wide` sets how far out they lie: a smile
  // ends at (0.23, -0.555), a stern mouth at (0.205, -0.635).
  const double corner = f.face.mouth == Mouth::kSmile ? 0.05 : f.face.mouth == Mouth::kStern ? -0.03 : 0.008;
  const double wide = f.face.mouth == Mouth::kSmile ? 0.23 : 0.205;
  b.fill({{-wide, -0.605 + corner, kCorner},
          {-0.1, -0.555},
          {-0.035, -0.532},
          {0, -0.546},
          {0.035, -0.532},
          {0.1, -0.555},
          {wide, -0.605 + corner, kCorner},
          {0.08, -0.612},
          {0, -0.622},
          {-0.08, -0.612}},
         upper);
  // Its upper edge meets the upper lip at (0, -0.622). The dark line drawn later runs through the
  // same point and covers the join, so shift all three together.
  b.fill({{-wide * 0.86, -0.606 + corner * 0.8, kCorner},
          {0, -0.622},
          {wide * 0.86, -0.606 + corner * 0.8, kCorner},
          {0.1, -0.692},
          {0, -0.712},
          {-0.1, -0.692}},
         lower);
  b.fill(oval(-0.045, -0.66, 0.05, 0.014), mix(lower, Color{1, 1, 1}, 0.3f));
  b.stroke({{-wide - 0.015, -0.604 + corner * 1.25},
            {-0.08, -0.612},
            {0, -0.622},
            {0.08, -0.612},
            {wide + 0.015, -0.604 + corner * 1.25}},
           0.012, 0.026, 0.012, line);
  b.stroke("-0.07 -0.765, 0 -0.785, 0.07 -0.765", 0.005, 0.025, 0.005, f.skin.shade);  // above the chin
}

void drawAge(const Brush& b, const Figure& f) {
  // `age` fades the colour and leaves the shapes alone, so a small value gives the same wrinkles,
  // but fainter.
  const Color c = mix(f.skin.shade, lineOf(f), 0.25f).fade(float(f.face.age));
  b.both([&](const Brush& s) {
    s.stroke("-0.16 -0.36, -0.26 -0.48, -0.29 -0.62", 0.008, 0.032, 0.005, c);
    s.stroke("-0.44 -0.12, -0.3 -0.17, -0.17 -0.12", 0.005, 0.026, 0.005, c);
    s.stroke("-0.54 0.06, -0.62 0.1", 0.02, 0.018, 0.004, c), s.stroke("-0.54 0.02, -0.63 0.01", 0.02, 0.018, 0.004, c);
    // Keeps its full width up to x 0, where it joins its mirror image into one line across the
    // forehead.
    s.stroke("-0.42 0.5, -0.2 0.54, 0 0.51", 0.005, 0.026, 0.026, c);
  });
}

}  // namespace

void drawFace(const Brush& b, const Figure& f) {
  const bool woman = f.build == Build::kWoman;
  const Color half = mix(f.skin.light, f.skin.shade, 0.5f);
  const double jaw = woman ? 0.54 : 0.61, chin = woman ? 0.24 : 0.34, turn = f.face.turn;
  // The ears come before the face, whose outline then covers their inner edges. They use `b`, so
  // `turn` does not move them.
  b.both([&](const Brush& s) {  // ears, for those whose hair shows them
    s.fill("-0.68 0.1, -0.79 0.14, -0.82 -0.02, -0.76 -0.24, -0.66 -0.3", f.skin.shade);
    s.stroke("-0.74 0.07, -0.775 -0.02, -0.73 -0.16", 0.01, 0.025, 0.01, lineOf(f).fade(0.5f));
  });
  const Outline face =
      symmetric({{0, 1}, {0.45, 0.9}, {0.7, 0.5}, {0.72, 0.1}, {0.685, -0.25}, {jaw, -0.6}, {chin, -0.91}, {0, -1}});
  b.fill(face, f.skin.light);
  // The far side lies in a soft shade, whose edge draws the brow and the straight nose, and in a deeper one at its rim.
  const double x = 0.085 * turn;
  // Just the left edge of this shape shows; the points at x 1.2 lie outside the face and are
  // clipped away. With `turn` at 1 the edge beside the nose moves from 0.065 to 0.15.
  b.inside(face,
           closedCurve({{0.5 + x, 1.1, kCorner},
                        {0.36 + x, 0.62},
                        {0.22 + x, 0.3},
                        {0.1 + x, 0.17},
                        {0.065 + x, 0},
                        {0.08 + x, -0.2},
                        {0.135 + x, -0.34, kCorner},
                        {0.05 + x, -0.42, kCorner},
                        {0.045 + x, -0.5},
                        {0.09 + x, -0.62},
                        {0.05 + x, -0.74},
                        {0.1 + x, -0.86},
                        {0.05 + x, -1.05, kCorner},
                        {1.2, -1.05, kCorner},
                        {1.2, 1.1, kCorner}}),
           half);
  b.inside(
      face,
      closedCurve("0.56 1.1!, 0.64 0.5, 0.615 0.1, 0.54 -0.25, 0.43 -0.58, 0.14 -0.93, 0 -1.1!, 1.2 -1.05!, 1.2 1.1!"),
      f.skin.shade);
  // The features take the same shift as the edge of the shade. With another value the nose would
  // part from the shadow that forms its bridge.
  const Brush s = b.at(x, 0);
  if (f.face.eyes == Eyes::kOne) {
    // drawEye places its eye around x -0.3. Scaled by 1.7 that is -0.51, and the shift of 0.5
    // brings it to about the middle of the face. One long brow replaces the pair, so `frown` has
    // no effect here.
    drawEye(s.at(0.5, 0.1, 0, 1.7), f, true);
    s.stroke("-0.6 0.36, -0.34 0.47, 0 0.36, 0.34 0.47, 0.6 0.36", 0.05, 0.16, 0.05, browOf(f));
  } else {  // the eye further away is narrower
    // Eye and brow are written for the picture's left, so the other side needs a negative x factor
    // to mirror them. The shade lies on the right, hence `false` for that eye.
    const Brush near = s.stretched(1 + 0.06 * turn, 1), far = s.stretched(turn - 1 < 0 ? -(1 - 0.1 * turn) : -1, 1);
    drawEye(near, f, true), drawEye(far, f, false);
    drawBrow(near, f), drawBrow(far, f);
  }
  drawNose(s, f);
  drawMouth(s, f);
  if (f.face.age > 0) drawAge(s, f);
  if (f.face.hunger > 0)
    b.both([&](const Brush& side) {
      // The hollows belong to the cheeks and not to the features, so they use `b` and stay in
      // place when the face turns. `hunger` sets how strongly they show; those under the eyes are
      // fainter by a further 0.7.
      const Color c = mix(f.skin.shade, lineOf(f), 0.2f).fade(float(f.face.hunger));
      side.fill("-0.7 -0.1!, -0.52 -0.3, -0.42 -0.62, -0.5 -0.72!, -0.66 -0.5", c);
      side.fill("-0.52 -0.08, -0.3 -0.13, -0.13 -0.08, -0.2 -0.19, -0.36 -0.21", c.fade(0.7f));
    });
}

}  // namespace scenes
