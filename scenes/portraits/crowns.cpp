// What gods wear on their heads.
#include <cmath>

#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

// A leaf grows from its root at x, y, and the angle turns it about that root: 0 points up,
// positive leans left. The tip lies at 0.85, so a size of 0.5 gives a leaf 0.425 long.
void leaf(const Brush& b, double x, double y, double degrees, double size, const Tone& tone) {
  const Brush s = b.at(x, y, degrees, size);
  s.form("0 0!, 0.16 0.25, 0.1 0.62, 0 0.85!, -0.1 0.62, -0.16 0.25", tone, 0.1);
  s.stroke("0 0.05, 0 0.7", 0.02, 0.035, 0.005, tone.shade);
}
// Draws something at places along the brow, from the left ear over the forehead to the right one.
template <class One>
void alongBrow(int count, One draw) {
  // A count of one is put in the middle, which also avoids dividing by zero; a count of zero draws
  // nothing. With five places the angles are -78, -39, 0, 39 and 78.
  for (int i = 0; i < count; ++i) {
    const double t = count > 1 ? double(i) / (count - 1) : 0.5, a = (t * 2 - 1) * 78;  // degrees from the top
    // The places lie on a flat ellipse around "0 0.08"; the middle one is at "0 0.84". The
    // callback also gets the angle, which grows to the right, while brushes turn to the left. That
    // is why callers pass it on negated to make things point outward.
    draw(std::sin(a * 0.01745) * 0.88, 0.08 + std::cos(a * 0.01745) * 0.76, a, i);
  }
}
// The lower edge is traced from left to right, then the upper one back again, higher by the width.
// The ends sit 0.3 below y, so the band bends round the head. With the defaults it covers 0.72 to
// 0.88 in the middle.
void band(const Brush& b, const Tone& tone, double y = 0.62, double width = 0.16) {
  const Outline shape = closedCurve({{-0.96, y - 0.3, kCorner},
                                     {-0.5, y + 0.02},
                                     {0, y + 0.1},
                                     {0.5, y + 0.02},
                                     {0.96, y - 0.3, kCorner},
                                     {0.97, y - 0.3 + width, kCorner},
                                     {0.5, y + 0.02 + width},
                                     {0, y + 0.1 + width},
                                     {-0.5, y + 0.02 + width},
                                     {-0.97, y - 0.3 + width, kCorner}});
  b.form(shape, tone, 0.05);
}

void laurel(const Brush& b, const Figure& f) {
  for (const double side : {-1., 1.})
    for (int i = 0; i < 7; ++i) {
      // The angle climbs from 84 degrees beside the ear to 9 near the top, so the two branches
      // leave a small gap in the middle. Multiplying by the side mirrors both the place and the
      // lean of the leaves.
      const double a = side * (84 - 12.5 * i), x = std::sin(a * 0.01745) * 0.94,
                   y = 0.12 + std::cos(a * 0.01745) * 0.78;
      leaf(b, x, y, -a + side * 58, 0.46, f.trim);
      leaf(b, x * 0.94, y * 0.94, -a + side * 112, 0.36, f.trim);
    }
}
void ivy(const Brush& b, const Figure&) {
  alongBrow(
      9, [&](double x, double y, double a, int i) { leaf(b, x, y - 0.05, -a + (i % 2 ? 40 : -40), 0.5, tone::kLeaf); });
  b.both([&](const Brush& s) {
    const Tone grape{hex(0x7A4A8E), hex(0x4C2C62)};
    // Rows of four, three, two and one grapes form a bunch of ten that hangs point down.
    // Subtracting half the row's length centres each row on x = -0.98. The leaves come afterwards
    // and hide the top of the bunch.
    for (int row = 0; row < 4; ++row)
      for (int i = 0; i < 4 - row; ++i) s.ball(-0.98 + (i - (3 - row) * 0.5) * 0.2, 0.2 - row * 0.19, 0.125, grape);
    leaf(s, -0.85, 0.3, 60, 0.5, tone::kLeaf), leaf(s, -0.95, 0.32, -20, 0.45, tone::kLeaf);
  });
}
void wheat(const Brush& b, const Figure&) {
  const Tone ear{hex(0xF0C860), hex(0xB4842E)};
  alongBrow(11, [&](double x, double y, double a, int) {
    // Only three quarters of the angle is used, so the outermost ears lean 58.5 degrees instead of
    // 78 and the wreath stands up more. Each ear has three pairs of grains and one on top.
    const Brush s = b.at(x, y - 0.06, -a * 0.75, 0.9);
    for (int i = 0; i < 3; ++i)
      for (const double side : {-1., 1.}) s.form(oval(side * 0.07, 0.08 + 0.15 * i, 0.055, 0.1, -side * 24), ear, 0.03);
    s.form(oval(0, 0.55, 0.05, 0.11), ear, 0.03);
  });
  // The band is painted last to cover the lower ends of the ears.
  band(b, tone::kLeaf, 0.6, 0.08);
}
void flower(const Brush& b, double x, double y, double r, const Tone& petal) {
  for (int i = 0; i < 5; ++i) {
    // Here the angle is measured from the x axis, unlike along the brow. Starting at 18 puts the
    // second petal at 90, straight up. The petals reach 1.1 r from the centre, so the flower is
    // slightly larger than r.
    const double a = (i * 72 + 18) * 0.01745;
    b.form(oval(x + std::cos(a) * r * 0.6, y + std::sin(a) * r * 0.6, r * 0.5, r * 0.5), petal, r * 0.15);
  }
  b.disc(x, y, r * 0.3, hex(0xF2CC5C));
}
void flowers(const Brush& b, const Figure& f) {
  // Ten leaves lie under seven flowers; as the counts differ, the leaves peep out between the
  // blossoms instead of hiding behind them.
  alongBrow(10, [&](double x, double y, double a, int i) {
    leaf(b, x, y - 0.02, -a + (i % 2 ? 50 : -50), 0.42, tone::kLeaf);
  });
  alongBrow(7, [&](double x, double y, double, int i) {
    flower(b, x, y + 0.04, i % 2 ? 0.17 : 0.22, i % 2 ? Tone(0xFBF3E4) : f.trim);
  });
}
void leaves(const Brush& b, const Figure&) {
  alongBrow(13, [&](double x, double y, double a, int i) {
    // Sizes alternate by twos and colours go by threes, so the pattern repeats only after six
    // leaves. The light leaves fall on both ends and the middle.
    leaf(b, x, y - 0.08, -a * 0.9 + (i % 2 ? 14 : -14), i % 2 ? 0.85 : 0.65, i % 3 ? tone::kLeaf : Tone(0xB4C468));
  });
}
void diadem(const Brush& b, const Figure& f) {
  b.form("-0.94 0.38!, -0.5 0.7, 0 0.76, 0.5 0.7, 0.94 0.38!, 0.62 0.98, 0 1.3!, -0.62 0.98", f.trim, 0.06);
  b.ball(0, 0.98, 0.1, Tone(0xDE7846));
  b.both(
      [&](const Brush& s) { s.ball(-0.34, 0.88, 0.065, Tone(0xF6F1E5)), s.ball(-0.62, 0.7, 0.055, Tone(0xF6F1E5)); });
}
void tall(const Brush& b, const Figure& f) {  // the high crown of a queen
  b.form("-0.84 0.6!, 0 0.76, 0.84 0.6!, 0.98 1.5!, 0 1.66, -0.98 1.5!", f.trim, 0.1);
  for (const double x : {-0.66, -0.33, 0., 0.33, 0.66}) {
    // The ornaments drop with the square of x to follow the arched crown: at 0.66 they sit about
    // 0.05 lower than in the middle.
    b.fill(oval(x, 1.2 - x * x * 0.12, 0.1, 0.19), f.trim.shade);
    b.fill(oval(x, 1.2 - x * x * 0.12, 0.055, 0.13), hex(0x246E96));
  }
  b.stroke("-0.83 0.72, 0 0.88, 0.83 0.72", 0.04, 0.05, 0.04, f.trim.shade);
  b.stroke("-0.95 1.4, 0 1.55, 0.95 1.4", 0.04, 0.05, 0.04, f.trim.shade);
}
void rays(const Brush& b, const Figure& f) {
  alongBrow(9, [&](double x, double y, double a, int i) {
    const Brush s = b.at(x, y, -a);
    // Even rays are long and odd ones short. With nine of them the middle and both ends are long;
    // another count may break that. The band below covers their feet.
    s.form({{-0.1, 0, kCorner}, {0, i % 2 ? 0.5 : 0.85, kCorner}, {0.1, 0, kCorner}}, f.trim, 0.04);
  });
  band(b, f.trim, 0.62, 0.15);
}
void towers(const Brush& b, const Figure&) {
  const Tone stone{hex(0xF0E2C0), hex(0xB89C70)};
  b.form("-0.84 0.6!, 0 0.74, 0.84 0.6!, 0.88 1.14!, 0 1.28, -0.88 1.14!", stone, 0.1);
  for (const double x : {-0.74, -0.25, 0.25, 0.74}) {
    // The towers follow the curve of the wall, so the outer ones stand about 0.1 lower. Each
    // outline has a notch in its top that leaves two battlements.
    const double y = 1.24 - x * x * 0.2;
    b.form({{x - 0.17, y - 0.35, kCorner},
            {x + 0.17, y - 0.35, kCorner},
            {x + 0.17, y + 0.3, kCorner},
            {x + 0.06, y + 0.3, kCorner},
            {x + 0.06, y + 0.18, kCorner},
            {x - 0.06, y + 0.18, kCorner},
            {x - 0.06, y + 0.3, kCorner},
            {x - 0.17, y + 0.3, kCorner}},
           stone, 0.06);
    b.fill(oval(x, y - 0.08, 0.045, 0.1), hex(0x6A5238));
  }
}
void star(const Brush& b, double x, double y, double r, const Tone& tone) {
  Knots tips;
  for (int i = 0; i < 10; ++i) {
    // Ten corners, 36 degrees apart and alternately at r and 0.42 r, give five points with the
    // first one straight up.
    const double a = i * 36 * 0.01745, far = i % 2 ? r * 0.42 : r;
    tips.push_back({x + std::sin(a) * far, y + std::cos(a) * far, kCorner});
  }
  b.form(closedCurve(tips), tone, r * 0.16);
}
void stars(const Brush& b, const Figure& f) {
  band(b, f.trim, 0.6, 0.09);
  alongBrow(5, [&](double x, double y, double, int i) {
    // Index 2 is the middle of five places; that star is larger and set higher. If the count
    // changes, this index has to change with it.
    star(b, x * 0.95, y + (i == 2 ? 0.3 : 0.16), i == 2 ? 0.36 : 0.24, f.trim);
  });
}
void moon(const Brush& b, const Figure& f) {
  band(b, f.trim, 0.6, 0.1);
  // The crescent is one outline: down and up along the outer curve from tip to tip, then back
  // along the shallower inner one.
  b.form("-0.56 1.62!, -0.5 1.12, 0 0.78, 0.5 1.12, 0.56 1.62!, 0.3 1.22, 0 1.08, -0.3 1.22", f.trim, 0.06);
}
void headband(const Brush& b, const Figure& f) { band(b, f.trim, 0.6, 0.15); }

// The height is the y of the plume's shoulders, and its tip rises 0.16 above that. The sides have
// fixed points at y = 1.5, so the height must lie above them.
void crest(const Brush& b, const Tone& tone, double high) {  // seen from the front: a tall plume
  b.form(
      {{-0.2, 1, kCorner}, {-0.3, 1.5}, {-0.24, high}, {0, high + 0.16}, {0.24, high}, {0.3, 1.5}, {0.2, 1, kCorner}},
      tone, 0.1);
  for (const double x : {-0.1, 0.04}) b.stroke({{x, 1.3}, {x * 1.2, high - 0.1}}, 0.02, 0.04, 0.01, tone.shade);
}
void crestBehind(const Brush& b, const Figure& f) {  // a bow of horse hair over the helmet
  const Tone t = f.cloth;
  // The bow is open below, and the helmet painted later fills its inside. It takes the colour of
  // the clothes, so the plume matches what the figure wears.
  b.form("-1.12 -0.5!, -1.5 0.4, -1.15 1.4, 0 2.02, 1.15 1.4, 1.5 0.4, 1.12 -0.5!, 0.9 0.8, 0 1.2, -0.9 0.8", t, 0.12);
  for (int i = -7; i <= 7; ++i) {
    // Fifteen hairs fan out from -87.5 to 87.5 degrees, each running from near the inner edge of
    // the bow to near the outer one.
    const double a = i * 12.5 * 0.01745;
    b.stroke({{std::sin(a) * 1.08, 0.3 + std::cos(a) * 1.12}, {std::sin(a) * 1.38, 0.3 + std::cos(a) * 1.58}}, 0.02,
             0.045, 0.02, t.shade);
  }
}
void helmetOpen(const Brush& b, const Figure&) {  // the face is free
  b.form(
      "-0.98 0.3!, -1.06 0.8, -0.72 1.34, 0 1.52, 0.72 1.34, 1.06 0.8, 0.98 0.3!, 0.6 0.62, 0.14 0.66, 0 0.44!, "
      "-0.14 0.66, -0.6 0.62",
      tone::kBronze, 0.12);
  b.form("-0.1 1.5!, 0.1 1.5!, 0.09 0.75!, 0 0.62!, -0.09 0.75!", tone::kGold, 0.05);
  b.both([&](const Brush& s) {
    s.stroke("-0.18 0.84, -0.46 1, -0.74 0.86, -0.7 0.7, -0.54 0.76", 0.03, 0.06, 0.02, tone::kBronze.shade);
    s.stroke("-0.95 0.4, -0.6 0.7, -0.16 0.74, 0 0.52", 0.04, 0.055, 0.04, tone::kGold.light);
  });
}
void helmetClosed(const Brush& b, const Figure& f) {
  // One unbroken outline does without holes: on each side it climbs the slit beside the nose
  // guard, runs round the eye and comes back down. The eyes and mouth beneath stay visible. Both
  // halves are written out, so a change on one side needs its mirror on the other.
  b.form(
      "0 1.4, 0.66 1.24, 0.98 0.7, 0.96 0, 1 -0.6, 0.86 -1.25, 0.3 -1.4!, 0.16 -0.3!, 0.14 -0.06, 0.4 -0.13, 0.62 "
      "0.02, 0.42 0.16, 0.2 0.1, 0.1 0.14, 0.12 -0.42!, 0 -0.52, -0.12 -0.42!, -0.1 0.14, -0.2 0.1, -0.42 0.16, -0.62 "
      "0.02, -0.4 -0.13, -0.14 -0.06, -0.16 -0.3!, -0.3 -1.4!, -0.86 -1.25, -1 -0.6, -0.96 0, -0.98 0.7, -0.66 1.24",
      tone::kBronze, 0.12);
  b.both([&](const Brush& s) {
    s.stroke("-0.08 0.2, -0.3 0.28, -0.6 0.2, -0.74 0.05", 0.03, 0.05, 0.02, tone::kGold.light);
    s.stroke("-0.34 -1.3, -0.22 -0.5, -0.2 -0.25", 0.03, 0.04, 0.02, tone::kGold.light);
  });
  crest(b, f.cloth, 1.9);
}
void attic(const Brush& b, const Figure&) {  // the face free, cheek plates turned up
  b.form("-0.9 0.25!, -1 0.75, -0.68 1.28, 0 1.44, 0.68 1.28, 1 0.75, 0.9 0.25!, 0.56 0.58, 0 0.86!, -0.56 0.58",
         tone::kGold, 0.12);
  b.both([&](const Brush& s) {
    // The turned-up plates are painted after the cap so that they overlap its rim.
    s.form("-0.92 0.3!, -1.26 0.5, -1.3 1.05!, -1 0.95", tone::kGold, 0.06);
    s.stroke("-0.86 0.36, -0.54 0.68, 0 0.96", 0.03, 0.05, 0.03, tone::kGold.shade);
    s.stroke("-0.3 0.96, -0.56 1.06, -0.62 0.88, -0.46 0.84", 0.02, 0.04, 0.01, tone::kGold.shade);
  });
}
void pilos(const Brush& b, const Figure& f) {  // a sailor's cap
  b.form("-0.98 0.42!, -0.8 1.1, -0.3 1.72, 0 1.84, 0.3 1.72, 0.8 1.1, 0.98 0.42!, 0.5 0.66, 0 0.74, -0.5 0.66", f.trim,
         0.14);
  b.stroke("-0.95 0.5, -0.5 0.75, 0 0.83, 0.5 0.75, 0.95 0.5", 0.05, 0.07, 0.05, f.trim.shade);
}
void smallWing(const Brush& b, double size, double degrees, const Tone& t) {  // to the left
  const Brush s = b.at(0, 0, degrees, size);
  // Counts down so that the longest feather, at the top, is painted last and overlaps the shorter
  // ones. The tips go from "-0.57 -0.34" for i = 3 to "-1.05 0.5" for i = 0.
  for (int i = 3; i >= 0; --i)
    s.form({{0, 0.05 - 0.06 * i, kCorner},
            {-0.45, 0.32 - 0.16 * i},
            {-1.05 + 0.16 * i, 0.5 - 0.28 * i, kCorner},
            {-0.5, 0.06 - 0.2 * i},
            {0, -0.1 - 0.06 * i, kCorner}},
           t, 0.05);
}
void wingedHat(const Brush& b, const Figure& f) {
  b.form("-0.8 0.55!, -0.78 1.05, -0.42 1.42, 0 1.5, 0.42 1.42, 0.78 1.05, 0.8 0.55!", f.trim, 0.12);
  // The brim follows the cap and covers its lower edge; the wings come last and stand in front of
  // both.
  b.form("-1.3 0.42, -0.8 0.72, 0 0.86, 0.8 0.72, 1.3 0.42, 0.8 0.5, 0 0.6, -0.8 0.5", f.trim, 0.06);
  b.both([&](const Brush& s) { smallWing(s.at(-0.72, 0.95), 0.95, -28, Tone(0xF8F4EA)); });
}
void templeWing(const Brush& b, const Figure&) {
  b.both([&](const Brush& s) { smallWing(s.at(-0.8, 0.35), 1.15, -30, Tone(0xF8F4EA)); });
}
void phrygian(const Brush& b, const Figure& f) {
  // The tip falls over to the right, so the outline is written in full; only the side flaps can be
  // mirrored.
  b.form(
      "-0.96 0.3!, -0.98 0.9, -0.5 1.46, 0.1 1.72, 0.62 1.6, 0.74 1.3, 0.56 1.2, 0.86 0.9, 0.96 0.3!, 0.5 0.62, 0 0.7, "
      "-0.5 0.62",
      f.trim, 0.12);
  b.both([&](const Brush& s) { s.form(strand("-0.9 0.35, -0.98 -0.4, -0.92 -1.2", 0.24, 0.22, 0.1), f.trim, 0.05); });
  b.stroke("-0.92 0.42, -0.5 0.72, 0 0.8, 0.5 0.72, 0.92 0.42", 0.05, 0.06, 0.05, tone::kGold.light);
}
void hoodBehind(const Brush& b, const Figure& f) {
  // Only the right half is listed and the call mirrors it. The shape is wide enough to serve as
  // the back of both the hood and the veil.
  b.form(symmetric("0 1.62, 0.6 1.4, 1.12 0.7, 1.22 -0.2, 1.3 -1.2, 1.75 -2, 1.8 -3, 0 -3"), f.cloth, 0.16);
}
void hoodBefore(const Brush& b, const Figure& f) {
  b.form(
      "0 1.6, 0.62 1.36, 1.12 0.7, 1.2 -0.2, 1.26 -1.1, 0.72 -1.7!, 0.78 -0.6, 0.72 0.2, 0.42 0.78, 0 0.96!, -0.42 "
      "0.78, -0.72 0.2, -0.78 -0.6, -0.72 -1.7!, -1.26 -1.1, -1.2 -0.2, -1.12 0.7, -0.62 1.36",
      f.cloth, 0.12);
  // A narrow strip in the shade colour lies along the inner edge of the hood. It gives the cloth
  // thickness and must follow the edge drawn above.
  b.fill(
      "0 0.97!, 0.42 0.79, 0.72 0.2, 0.78 -0.6, 0.72 -1.6!, 0.66 -0.5, 0.58 0.15, 0.34 0.62, 0 0.76, -0.34 0.62, -0.58 "
      "0.15, -0.66 -0.5, -0.72 -1.6!, -0.78 -0.6, -0.72 0.2, -0.42 0.79",
      f.cloth.shade);
}
void veilBefore(const Brush& b, const Figure& f) {  // lies on the hair, falls on the shoulders
  b.form(
      "0 1.46, 0.6 1.26, 1.08 0.66, 1.14 -0.3, 1.3 -1.3, 1.5 -1.9, 1.1 -2.1!, 0.95 -1.2, 0.92 -0.2, 0.84 0.5, 0.5 "
      "0.98, 0 1.12, -0.5 0.98, -0.84 0.5, -0.92 -0.2, -0.95 -1.2, -1.1 -2.1!, -1.5 -1.9, -1.3 -1.3, -1.14 -0.3, -1.08 "
      "0.66, -0.6 1.26",
      f.cloth, 0.1);
}
void lion(const Brush& b, const Figure&) {  // the lion's upper jaw over the forehead
  const Tone fur{hex(0xD8A048), hex(0x9C6A2C)}, mane{hex(0xA8682E), hex(0x744420)};
  // The mane is a frame, open where the face looks out. Ears, muzzle and teeth are laid on it in
  // that order, so the muzzle overlaps the mane.
  b.form(
      "0 1.7, 0.6 1.6, 1.1 1.05, 1.2 0.3, 1.16 -0.5, 1.3 -1.3, 0.9 -1.75!, 0.82 -0.8, 0.78 0, 0.6 0.5, 0 0.68, -0.6 "
      "0.5, -0.78 0, -0.82 -0.8, -0.9 -1.75!, -1.3 -1.3, -1.16 -0.5, -1.2 0.3, -1.1 1.05, -0.6 1.6",
      mane, 0.1);
  b.both([&](const Brush& s) {
    s.form(oval(-0.72, 1.5, 0.24, 0.26), fur, 0.07), s.fill(oval(-0.72, 1.5, 0.12, 0.14), mane.shade);
  });
  b.form("0 1.62, 0.5 1.5, 0.76 1.05, 0.62 0.66, 0.3 0.56, 0 0.6, -0.3 0.56, -0.62 0.66, -0.76 1.05, -0.5 1.5", fur,
         0.08);
  b.fill("0 0.98, 0.14 0.92, 0.1 0.76, 0 0.7, -0.1 0.76, -0.14 0.92", hex(0x3A2418));
  b.both([&](const Brush& s) {
    s.fill("-0.5 1.18, -0.36 1.24, -0.2 1.12, -0.36 1.1", hex(0x3A2418));
    // The fangs begin at the edge of the upper jaw and hang down to y = 0.36, over the wearer's
    // forehead.
    for (const double x : {-0.5, -0.26})
      s.fill({{x - 0.06, 0.62, kCorner}, {x + 0.06, 0.6, kCorner}, {x, 0.36, kCorner}}, hex(0xFBF6EA));
  });
}
void coral(const Brush& b, const Figure& f) {
  alongBrow(7, [&](double x, double y, double a, int i) {
    // Branches lean with four fifths of the angle and alternate between two sizes; their common
    // foot disappears under the band painted at the end.
    const Brush s = b.at(x, y - 0.05, -a * 0.8, i % 2 ? 0.8 : 1.05);
    s.form(strand("0 0, 0.02 0.4, 0 0.78", 0.14, 0.13, 0.08), f.trim, 0.04);
    s.form(strand("0 0.25, 0.16 0.4, 0.2 0.6", 0.1, 0.1, 0.07), f.trim, 0.03);
    s.form(strand("0 0.35, -0.14 0.5, -0.16 0.68", 0.1, 0.1, 0.07), f.trim, 0.03);
  });
  band(b, f.trim, 0.6, 0.12);
}
void horns(const Brush& b, const Figure&) {
  const Tone horn{hex(0xEADCC0), hex(0xA88C68)};
  b.both([&](const Brush& s) {
    s.form(strand("-0.42 0.9, -0.72 1.35, -1.12 1.42, -1.38 1.12, -1.3 0.78", 0.34, 0.26, 0.03), horn, 0.07);
    // The ridges move outward and up with t to follow the first stretch of the horn, before it
    // curls down.
    for (const double t : {0.2, 0.5, 0.8})
      s.stroke({{-0.5 - t * 0.5, 1.02 + t * 0.2}, {-0.62 - t * 0.5, 1.2 + t * 0.36}}, 0.02, 0.03, 0.02, horn.shade);
  });
}
void spikes(const Brush& b, const Figure& f) {  // the crown of the world below
  // The lower rim runs from left to right, then the spikes are traced back from the right, rising
  // from 1.5 at the sides to 1.95 in the middle.
  b.form(
      "-0.92 0.36!, -0.5 0.64, 0 0.72, 0.5 0.64, 0.92 0.36!, 1.08 1.5!, 0.66 0.98!, 0.5 1.76!, 0.22 1.08!, 0 1.95!, "
      "-0.22 1.08!, -0.5 1.76!, -0.66 0.98!, -1.08 1.5!",
      f.trim, 0.07);
}

}  // namespace

namespace crown {
// Each pair names the layer behind the head and the one before it; a null pointer means there is
// nothing behind. The three helmets share one plume, and hood and veil share one back, so a change
// to either shows in several crowns.
const Part kLaurel{nullptr, laurel}, kIvy{nullptr, ivy}, kWheat{nullptr, wheat}, kFlowers{nullptr, flowers},
    kLeaves{nullptr, leaves}, kDiadem{nullptr, diadem}, kTall{nullptr, tall}, kRays{nullptr, rays},
    kTowers{nullptr, towers}, kStars{nullptr, stars}, kMoon{nullptr, moon}, kHeadband{nullptr, headband},
    kHelmet{crestBehind, helmetOpen}, kClosedHelmet{crestBehind, helmetClosed}, kAtticHelmet{crestBehind, attic},
    kPilos{nullptr, pilos}, kWingedHat{nullptr, wingedHat}, kPhrygian{nullptr, phrygian}, kHood{hoodBehind, hoodBefore},
    kVeil{hoodBehind, veilBefore}, kLion{nullptr, lion}, kCoral{nullptr, coral}, kHorns{nullptr, horns},
    kTempleWing{nullptr, templeWing}, kSpikes{nullptr, spikes};
}

}  // namespace scenes
