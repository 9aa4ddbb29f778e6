// Creatures, and gods who come in twos and threes.
#include <cmath>

#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

// A snake along a curve, from its tail to its head.
void snake(const Brush& b, const Knots& knots, double width, const Tone& t, double headDegrees) {
  // The body is one strand whose three widths are 1.1, 1 and 0.75 times the width asked for, so it
  // thins toward the head. The head is painted afterwards and hides the blunt end.
  b.form(strand(knots, width * 1.1, width, width * 0.75), t, width * 0.3);
  // The last knot is where the head sits, so the curve must hold at least one knot; an empty list
  // has no end minus one.
  const Knot& end = *(knots.end() - 1);
  // From here on the head is drawn in its own frame, with the last knot as origin and the body's
  // width as unit, so it grows with the body. Zero degrees looks up and positive degrees turn to
  // the left: a curve ending "-0.35 1.85, -0.75 2.25" leaves at 45 degrees left of up, and its
  // caller passes 40. The angle isn't worked out from the curve, so change both together.
  const Brush h = b.at(end.x, end.y, headDegrees, width);
  // The tongue starts at 0.8, inside the skull that ends at 1.02, and is painted first so that the
  // skull covers its root.
  h.stroke("0 0.8, 0.1 1.35, 0.3 1.6", 0.1, 0.08, 0.03, hex(0xD8504A));
  h.form("-0.42 -0.3, -0.66 0.2, -0.4 0.8, 0 1.02, 0.4 0.8, 0.66 0.2, 0.42 -0.3", t, 0.16);
  h.both([&](const Brush& s) {
    s.fill(oval(-0.33, 0.32, 0.13, 0.17, 20), hex(0xFBE268)), s.fill(oval(-0.33, 0.32, 0.04, 0.15, 20), hex(0x1C1A20));
  });
}

// The rear layer uses the shade of the hair as its full tone, which sets it back from the lighter
// snakes in front. The three curves are drawn mirrored as well, so six snakes show.
void snakesBehind(const Brush& b, const Figure& f) {
  const Tone dark(f.hairTone.shade);
  // A dark oval under the snakes fills the gaps between their roots, where the background would
  // otherwise show through.
  b.fill(oval(0, 0.4, 0.95, 0.9), f.hairTone.shade);
  b.both([&](const Brush& s) {
    snake(s, "-0.2 0.7, -0.7 1.35, -0.35 1.85, -0.75 2.25", 0.26, dark, 40);
    snake(s, "-0.5 0.5, -1.3 0.9, -1.3 0.3, -1.8 0.25", 0.26, dark, 95);
    snake(s, "-0.6 0, -1.1 -0.4, -1 -1.1, -1.5 -1.35", 0.25, dark, 120);
  });
}
// Three mirrored curves make six snakes at the sides. The three on top are drawn one by one with
// curves of their own, so the crown of the head doesn't look like a folded pattern.
void snakesBefore(const Brush& b, const Figure& f) {
  const Tone& t = f.hairTone;
  b.both([&](const Brush& s) {
    snake(s, "-0.55 0.45, -0.95 0.2, -0.8 -0.35, -1.15 -0.75, -1 -1.25", 0.27, t, 172);
    snake(s, "-0.5 0.65, -1 0.75, -1.15 0.2, -1.55 -0.3", 0.27, t, 140);
    snake(s, "-0.4 0.8, -0.95 1.15, -1.25 0.9, -1.65 1.1", 0.27, t, 75);
  });
  snake(b, "0.45 0.75, 0.55 1.35, 0.95 1.5, 0.9 2", 0.27, t, -5);
  snake(b, "-0.45 0.8, -0.35 1.35, -0.75 1.55, -0.5 2.05", 0.27, t, -20);
  snake(b, "0 0.8, 0.3 1.2, 0 1.5, 0.25 1.85", 0.28, t, 8);
  b.both([&](const Brush& s) {
    // Two plain coils without heads follow the hairline and hide the roots of the snakes. They
    // begin at x = 0.06, just past the middle, so the mirrored halves overlap and leave no
    // parting.
    s.form(strand("0.06 0.8, -0.25 0.85, -0.55 0.6, -0.72 0.25", 0.24, 0.25, 0.16), t, 0.07);
  });
}

// A dragon's head on its neck, looking to the left.
void dragon(const Brush& b, const Knots& neck, double width, const Tone& t, double headDegrees) {
  // Built like the snake: a tapering strand, then a head in a frame at the last knot, scaled by
  // the neck's width. The neck needs at least one knot. It is widest at the root, 1.35 times the
  // width.
  b.form(strand(neck, width * 1.35, width, width * 0.8), t, width * 0.25);
  const Knot& end = *(neck.end() - 1);
  const Brush h = b.at(end.x, end.y, headDegrees, width);
  const Tone horn = tone::kHorn;
  // The horn further back comes first, so the nearer one overlaps it. Both roots reach into the
  // skull, which is painted later and covers them.
  for (const double x : {0.28, 0.02})
    h.form({{x, 0.35, kCorner}, {x + 0.62, 0.95, kCorner}, {x + 0.3, 0.2, kCorner}}, horn, 0.06);
  // The red of the throat goes down before the jaw and the skull. These two then cover its edges,
  // and what stays visible is the gap of the open mouth.
  h.fill("-0.2 -0.1, -1.2 -0.22, -1 -0.52, -0.3 -0.5", hex(0x8A2432));
  h.form("0.45 -0.35, -0.1 -0.62, -0.85 -0.72, -1.25 -0.62!, -0.8 -0.48, -0.2 -0.3!", t, 0.09);
  h.form(
      "0.5 -0.3, 0.55 0.15, 0.25 0.48, -0.2 0.5, -0.55 0.24, -1.1 0.16, -1.42 -0.04, -1.36 -0.26!, -0.8 -0.2, -0.2 "
      "-0.26, 0.1 -0.5",
      t, 0.12);
  // Three teeth hang from the upper lip, from y = -0.2 to -0.42. They have to follow the skull,
  // since their roots lie on it, and they stop just above the edge of the lower jaw.
  for (const double x : {-1.22, -0.98, -0.74})
    h.fill({{x - 0.07, -0.2, kCorner}, {x + 0.07, -0.2, kCorner}, {x, -0.42, kCorner}}, hex(0xFBF6EA));
  h.fill(oval(-0.18, 0.2, 0.17, 0.12, -14), hex(0xFBD268)), h.fill(oval(-0.2, 0.2, 0.045, 0.11, -5), hex(0x1C1A20));
  h.stroke("-0.42 0.26, -0.2 0.38, 0.08 0.32", 0.05, 0.1, 0.03, t.shade);
  h.disc(-1.2, 0.02, 0.06, t.shade);
}

// Works from far to near: the far ear and the rear mane first, then one outline for head and neck,
// then the features, the near ear and the front locks. There is no body; the neck simply runs down
// to y = -7.5.
void drawHorse(const Brush& b, const Tone& coat, const Tone& mane) {  // head and neck, looking to the left
  // The far ear, then the neck with the head.
  b.form("0.12 0.95!, 0.08 1.42, 0.2 1.72!, 0.4 1.4, 0.42 1!", Tone(coat.shade), 0.05);
  // Seven locks are rooted along the back of the neck. As t goes from 0 to 1, x runs evenly from
  // 0.55 to 2, while the squared term makes y fall faster and faster, from 1.05 to -2.55, with
  // 0.05 halfway. The roots lie inside the neck outline painted next, so only the loose ends stick
  // out.
  for (int i = 0; i < 7; ++i) {  // the mane behind
    const double t = i / 6.0, x = 0.55 + t * 1.45, y = 1.05 - t * t * 3.2 - t * 0.4;
    b.form(strand({{x - 0.1, y + 0.1}, {x + 0.55, y + 0.3}, {x + 0.95, y - 0.25}, {x + 1.45 - t * 0.3, y - 0.3}}, 0.5,
                  0.42, 0.03),
           mane, 0.07);
  }
  // The outline starts between the ears, goes down the forehead and nose to the lips near y =
  // -1.5, returns along the jaw to the throat corner at "0.56 -1.1", and then takes the front of
  // the neck down and its back up again.
  b.form(
      "0.42 1.12, 0.08 0.98, -0.18 0.62, -0.48 0.05, -0.8 -0.5, -1.08 -0.92, -1.2 -1.2, -1.14 -1.42, -0.98 -1.46!, "
      "-0.96 -1.6, -0.74 -1.58, -0.6 -1.34, -0.24 -1.06, 0.12 -0.98, 0.42 -0.86, 0.56 -1.1!, 0.6 -1.9, 0.4 -2.9, -0.1 "
      "-3.9, -0.3 -5.5, -0.2 -7.5, 3.4 -7.5, 3.3 -5, 2.9 -3.3, 2.4 -2, 2.05 -0.8, 1.55 0.3, 0.95 0.98",
      coat, 0.14);
  b.fill("0.42 -0.86!, 0.62 -0.5, 0.6 -0.05, 0.5 -0.1, 0.46 -0.5, 0.2 -0.82, 0 -0.98",
         coat.shade.fade(0.7f));  // the cheek
  // Nostril, mouth line and eyelid mix the coat's shade with a dark brown instead of using a fixed
  // colour, so they follow whatever coat is passed in.
  b.fill("-1.1 -0.98, -0.98 -0.9, -0.92 -1.04, -1.04 -1.12", mix(coat.shade, hex(0x3A2A2C), 0.5f));
  b.stroke("-1.02 -1.45, -0.82 -1.32, -0.68 -1.22", 0.02, 0.04, 0.01, mix(coat.shade, hex(0x3A2A2C), 0.4f));
  b.fill("-0.34 0.38, -0.16 0.5, 0.06 0.38, 0.08 0.24, -0.12 0.2", hex(0x2A2430));
  b.disc(-0.12, 0.39, 0.045, Color{1, 1, 1});
  b.stroke("-0.42 0.4, -0.16 0.58, 0.14 0.42", 0.02, 0.06, 0.02, mix(coat.shade, hex(0x3A2A2C), 0.4f));
  // The near ear and the locks below must come after the neck, because their roots lie on top of
  // it.
  b.form("0.28 1!, 0.3 1.5, 0.48 1.86!, 0.66 1.48, 0.66 1.02!", coat, 0.06);
  // Forelock, and locks on the neck.
  b.form(strand("0.5 1.2, 0.1 1.15, -0.12 0.85, -0.3 0.6", 0.24, 0.26, 0.02), mane, 0.05);
  b.form(strand("0.6 1.15, 0.9 0.7, 0.85 0.2, 1.1 -0.2", 0.34, 0.34, 0.02), mane, 0.06);
  b.form(strand("0.95 0.95, 1.35 0.4, 1.3 -0.3, 1.6 -0.8", 0.36, 0.38, 0.02), mane, 0.06);
  b.form(strand("1.4 0.45, 1.8 -0.3, 1.75 -1.1, 2.05 -1.7", 0.36, 0.4, 0.02), mane, 0.06);
}

// Takes the figure by value, lets the callback alter that copy and returns it. The caller's figure
// stays as it was, so a scene can derive several people from one. What the callback doesn't touch
// is inherited from the original.
Figure with(Figure f, auto change) {
  change(f);
  return f;
}

// Eight corners, 45 degrees apart, at r and 0.3 r by turns, give a star with four points. With r =
// 0.36 the notches lie 0.108 from the centre.
void starAt(const Brush& b, double x, double y, double r, Color c) {
  Knots tips;
  for (int i = 0; i < 8; ++i) {
    // Sine gives x and cosine gives y, so angle 0 points straight up and the first tip is the top
    // one. The factor turns degrees into radians.
    const double a = i * 45 * 0.0174533, far = i % 2 ? r * 0.3 : r;
    tips.push_back({x + std::sin(a) * far, y + std::cos(a) * far, kCorner});
  }
  b.glow(x, y, r * 1.3, c.fade(0.35f));
  b.fill(closedCurve(tips), c);
}

}  // namespace

// The order matters: the first function is the layer behind the head, the second the one in front
// of it.
const Part hair::kSnakes{snakesBehind, snakesBefore};

// Both twins are copies of one figure. The dark one gets his own colours, while the fair one keeps
// those of the figure passed in. Their faces turn and tilt opposite ways.
void scene::twins(const Brush& b, const Figure& f, View view) {
  const bool whole = view == View::kWhole;
  const double size = whole ? 0.84 : 0.8;
  const Figure dark = with(f, [](Figure& g) {
    // Only turn and tilt of the face are set here, so the rest of the expression stays shared
    // between the brothers. The empty braces take away whatever the figure held in the left hand.
    g.hairTone = 0x5A3A2C, g.cloth = 0xC8603C, g.skin = 0xC8906A, g.face.turn = -0.7, g.face.tilt = -4, g.left = {};
    g.right = {Hold::kHip};
  });
  const Figure fair = with(f, [](Figure& g) { g.face.turn = 0.7, g.face.tilt = 5, g.left = {Hold::kHip}; });
  drawPerson(b.at(whole ? -1.35 : -0.92, whole ? -0.1 : 0.05, 0, size), dark, view);
  // Painted second, so the fair twin overlaps his brother where the two meet.
  drawPerson(b.at(whole ? 1.25 : 0.85, whole ? -0.5 : -0.55, 0, size), fair, view);
  // In the whole view the stars use the same x as the figures, so moving a twin means moving his
  // star too. The bust has star places of its own.
  starAt(b, whole ? -1.35 : -0.5, whole ? 2.1 : 2.05, 0.36, hex(0xFFF2B8)),
      starAt(b, whole ? 1.25 : 0.95, whole ? 1.7 : 1.5, 0.36, hex(0xFFF2B8));
}

void scene::chaos(const Brush& b, const Figure& f, View view) {
  // Everything that will be, still turning about itself.
  static constexpr std::uint32_t kMatter[] = {0x3C2460, 0x6C3480, 0xB0487C, 0xE8805C, 0xF8C868};
  // Everything after this hangs on one frame, so the swirl, the sparks and the head move and grow
  // together.
  const Brush s = view == View::kWhole ? b.at(0, -1.6, 0, 1.35) : b.at(0, -0.2);
  // Five layers of three arms make fifteen spirals. The layer also picks the colour, so the loop
  // must not run past the five entries of the table.
  for (int layer = 0; layer < 5; ++layer)
    for (int arm = 0; arm < 3; ++arm) {
      Knots way;
      for (int i = 0; i <= 18; ++i) {
        // Arms stand 120 degrees apart and each layer is turned 17 degrees further. Along an arm
        // the angle grows by 27 degrees a step, 486 in all, or a little over one and a third
        // turns, while the radius grows from 0.35 to about 6.2, faster toward the end.
        const double a = arm * 120 + layer * 17 + i * 27, r = 0.35 + 0.24 * i * (1 + i * 0.02);
        way.push_back({std::sin(a * 0.0174533) * r, std::cos(a * 0.0174533) * r});
      }
      // The middle width shrinks from 1.05 in the first layer to 0.41 in the last, so the later,
      // brighter layers leave the earlier ones visible as borders.
      s.form(strand(way, 0.2, 1.05 - 0.16 * layer, 0.1), Tone(kMatter[layer]), 0.07);
    }
  for (int i = 0; i < 60; ++i) {
    // Scatters the sparks without random numbers, so the picture is the same each time. The
    // fractional part of i * 0.618034 spreads the radii between 1 and 4.4: 3.1 for i = 1, 1.8 for
    // i = 2. Steps of 2.4 radians, close to the golden angle, keep the sparks from lining up in
    // spokes. One in six is larger.
    const double r = 1 + 3.4 * std::fmod(i * 0.618034, 1), a = i * 2.4;
    s.disc(std::sin(a) * r, std::cos(a) * r, i % 6 ? 0.02 : 0.045, hex(0xFDFBF0).fade(0.85f));
  }
  const Brush head = s.at(0, 0.1, -6, view == View::kWhole ? 1.15 : 1.2);
  head.glow(0, 0, 1.7, hex(0xFFE2A0).fade(0.5f));
  drawFace(head, f);
  // Night has half of it.
  head.inside(symmetric("0 1, 0.45 0.9, 0.7 0.5, 0.72 0.1, 0.685 -0.25, 0.61 -0.6, 0.34 -0.91, 0 -1"),
              closedCurve("0.02 1.2!, 0.14 0.6, -0.06 0.15, 0.12 -0.35, -0.02 -1.2!, 1.2 -1.2!, 1.2 1.2!"),
              hex(0x1C1438).fade(0.8f));
  // The first entry names its type and thereby settles the type of the whole list; the others can
  // then be bare braces.
  for (const auto& [x, y] : {std::pair{0.3, 0.7}, {0.55, 0.35}, {0.22, -0.2}, {0.5, -0.42}, {0.2, -0.8}, {0.4, 0.5}})
    head.disc(x, y, 0.026, hex(0xFDFBF0));
  // The eye on the night side has to be lit after the dark half is laid over the face, or it would
  // be dimmed along with it.
  head.glow(0.3, 0.02, 0.2, hex(0xF8C868).fade(0.8f)), head.disc(0.3, 0.02, 0.06, hex(0xFFF2C4));
}

// No person appears here, so the figure is left unnamed. Water, throat, teeth and ship are stacked
// from the outside in.
void scene::whirlpool(const Brush& b, const Figure&, View view) {
  const bool whole = view == View::kWhole;
  const Brush s = whole ? b.at(0, -2.6, 0, 1.55) : b.at(0, -0.75);
  static constexpr std::uint32_t kWater[] = {0x8CD0E0, 0x54AECB, 0x3A92B8, 0x2A769C, 0x1E5C80, 0x164462};
  for (int i = 0; i < 6; ++i) {
    // Each disc is 0.27 smaller than the one before and sits 0.04 lower, from radius 2.55 down to
    // 1.2. Painted large to small, each leaves a ring of its own colour, and the sinking centres
    // make the funnel look deep.
    const double r = 2.55 - i * 0.27;
    s.fill(oval(0, -0.04 * i, r, r * 0.98), hex(kWater[i]));
    for (int k = 0; k < 5; ++k) {  // foam, drawn along
      // Turning the frame allows one foam arc to serve for all places: five per ring, 72 degrees
      // apart, with each ring shifted by 37 so that the arcs don't line up. The arc's points lie
      // at 0.92 to 0.94 of r, just inside the rim.
      const Brush t = s.at(0, -0.04 * i, k * 72 + i * 37);
      t.stroke({{-r * 0.6, r * 0.72}, {0, r * 0.93}, {r * 0.55, r * 0.74}}, 0.01, 0.09, 0.01,
               hex(0xF2FAFA).fade(0.9f - 0.1f * float(i)));
    }
  }
  s.fill(oval(0, -0.25, 1.1, 1.06), hex(0x5C1C2C));
  s.fill(oval(0, -0.28, 0.72, 0.68), Fill(hex(0x1C0C18), hex(0x8A2432)));
  // Two rows of fourteen teeth point inward. The outer row reaches from 1.16 to 0.66, the inner
  // one from 0.86 to 0.52. The inner row is turned by 13 degrees, about half the spacing of 25.7,
  // so its teeth stand in the gaps.
  for (const int row : {0, 1})
    for (int i = 0; i < 14; ++i) {
      // 360.0 keeps the division in floating point; with whole numbers the angles would be cut
      // down and the last gap would come out wider.
      const Brush t = s.at(0, -0.25, i * 360.0 / 14 + row * 13);
      const double r = row ? 0.86 : 1.16, high = row ? 0.34 : 0.5;
      t.form({{-0.17, r, kCorner}, {0.17, r, kCorner}, {0.02, r - high, kCorner}}, tone::kMarble, 0.05);
    }
  // A ship that will not come back.
  const Brush ship = s.at(1.32, 1.2, -38, 0.62);
  ship.form("-0.8 0.1!, 0.8 0.1!, 0.5 -0.34, -0.5 -0.34", tone::kWood, 0.08);
  ship.line("0 0.1, 0 1.25", 0.08, tone::kWood.shade);
  ship.form("0.06 1.15!, 0.72 0.75, 0.66 0.25!, 0.06 0.28!", tone::kMarble, 0.08);
}

void scene::bronzeGiant(const Brush& b, const Figure& f, View view) {
  const bool whole = view == View::kWhole;
  // The giant goes first and the much smaller woman after him, so she stands in front; the
  // difference between 1.12 and 0.72 is what makes him huge.
  drawPerson(whole ? b.at(0.35, 0.3, 0, 1.12) : b.at(0.42, 0.35, 0, 1.05), f, view);
  const Figure europa = with(f, [](Figure& g) {
    g.build = Build::kWoman, g.skin = 0xF2C8A4, g.iris = 0x4C6E78, g.hairTone = 0x7A4A2E, g.cloth = 0xF6F1E5,
    g.trim = 0xD8584A;
    // Assigning the whole face resets each field not named here to its default, unlike setting
    // single fields, which would keep the giant's expression. The named fields must stay in the
    // order of their declaration.
    g.face = {.frown = -0.3, .turn = -0.4, .tilt = 4, .mouth = Mouth::kSmile};
    g.hair = hair::kWaves, g.crown = crown::kFlowers, g.dress = dress::kChiton, g.left = {}, g.right = {};
  });
  drawPerson(whole ? b.at(-1.75, -2.6, 0, 0.72) : b.at(-0.88, -1.55, 0, 0.66), europa, view);
}

void scene::greySisters(const Brush& b, const Figure& f, View view) {
  const bool whole = view == View::kWhole;
  const auto sister = [&](double x, double y, double size, double tilt, std::uint32_t cloth) {
    // The turn is derived from the tilt, so one number sets the pose: a tilt of 7 gives a turn of
    // about -0.58, and -7 the mirror image.
    drawPerson(b.at(x, y, 0, size),
               with(f, [&](Figure& g) { g.cloth = cloth, g.face.tilt = tilt, g.face.turn = -tilt / 12; }), view);
  };
  sister(whole ? -1.7 : -1.02, whole ? 0.6 : 0.55, 0.74, 7, 0x54586C);
  sister(whole ? 1.7 : 1.02, whole ? 0.6 : 0.55, 0.74, -7, 0x6C5C6C);
  const Figure holder = with(f, [&](Figure& g) {
    g.cloth = 0x8C8C9C;
    // In the whole view the usual arms are hidden, because this scene paints its own sleeves
    // further down. Without this she would have four arms.
    if (whole) g.left = g.right = {Hold::kHidden};
  });
  const Brush middle = b.at(0, whole ? -0.9 : -0.72, 0, whole ? 0.88 : 0.82);
  drawPerson(middle, holder, view);
  if (whole)
    middle.both([&](const Brush& s) {
      // The sleeves are drawn in the middle sister's frame, but the eye and fingers in another.
      // They end near "-0.84 -4.5" in the scene's coordinates, beneath the fingers, so a change to
      // either frame has to be matched in the other.
      s.form(strand("-1.45 -2.45, -1.9 -3.2, -1.8 -4.05, -0.95 -4.1", 0.95, 1.05, 0.85), holder.cloth, 0.14);
    });
  // Their one eye, passed from hand to hand.
  const Brush e = whole ? b.at(0, -4.1, 0, 1.5) : b.at(0, -2.55, 0, 1.15);
  e.glow(0, 0, 0.95, hex(0xFFF2B8).fade(0.7f));
  e.ball(0, 0, 0.5, tone::kMarble), e.disc(0, 0.02, 0.27, hex(0x4C94A4)), e.disc(0, 0.02, 0.13, hex(0x1C1A20)),
      e.disc(-0.08, 0.12, 0.05, Color{1, 1, 1});
  // Three fingers from each side come last and reach over the rim of the eyeball, which makes the
  // hands seem to hold it.
  e.both([&](const Brush& s) {
    for (const double y : {-0.34, -0.2, -0.06})
      s.form(strand({{-0.95, y - 0.3}, {-0.62, y - 0.1}, {-0.36, y}}, 0.18, 0.17, 0.12), f.skin, 0.05);
  });
}

void scene::fates(const Brush& b, const Figure& f, View view) {
  const bool whole = view == View::kWhole;
  // The shears are a held thing like those in the shared set: a hold and a function that draws in
  // the frame of the hand. The lambda must not capture anything, or it could not become part of
  // this constant.
  static constexpr Thing kShears{Hold::kOffered, [](const Brush& hand, const Figure&) {
                                   const Brush shears = hand.at(0, 0.85, 0, 1.1);
                                   // One blade leans to the right while its handle runs down to
                                   // the left. Mirroring it makes the two halves cross at the
                                   // origin, and the rivet is added last to cover the crossing.
                                   shears.both([&](const Brush& s) {
                                     s.form("-0.05 0!, 0.22 0.85!, 0.38 0.75, 0.1 -0.05", tone::kSilver, 0.04);
                                     s.stroke("0.03 0, -0.14 -0.25, -0.16 -0.5", 0.09, 0.09, 0.09, tone::kGold.shade);
                                     s.ring(-0.2, -0.6, 0.2, 0.08, tone::kGold.light);
                                   });
                                   shears.disc(0, 0, 0.07, tone::kGold.light);
                                 }};
  const Figure maiden = with(f, [](Figure& g) {
    g.hairTone = 0xD8A858, g.cloth = 0xE8C4B8, g.face = {.frown = -0.2, .turn = 0.8, .tilt = -5}, g.right = g.left = {};
  });
  const Figure crone = with(f, [](Figure& g) {
    g.hairTone = 0xE4E0DC, g.cloth = 0x6C7494, g.right = g.left = {};
    g.face = {.frown = 0.5, .turn = -0.8, .tilt = 5, .mouth = Mouth::kStern, .age = 1};
  });
  const Figure mother = with(f, [](Figure& g) {
    g.hairTone = 0x6A4230, g.cloth = 0xF2EEE6, g.face = {.frown = 0.1}, g.right = thing::kSpindle, g.left = kShears;
  });
  drawPerson(b.at(whole ? 1.75 : 1.04, 0.5, 0, 0.74), crone, view);
  drawPerson(b.at(whole ? -1.75 : -1.04, 0.5, 0, 0.74), maiden, view);
  // The mother comes after the other two, so she stands in front of them. The thread that follows
  // is given in the scene's coordinates, not hers: if she is moved or resized, its ends must be
  // moved to her hands again.
  drawPerson(whole ? b.at(0, -0.9, 0, 0.88) : b.at(0, -0.7, 0, 0.82), mother, view);
  // The thread of a life, from the spindle to the shears.
  b.fill(strand(whole ? "-2.25 -2.5, -1.2 -3.9, 0.6 -3.9, 2.2 -2.45" : "-2.3 -2.1, -1.2 -2.7, 0.2 -2.6, 1.2 -1.75",
                0.06, 0.08, 0.06),
         hex(0xF4CC60));
}

namespace {
// A face from the side, looking to the left.
void profile(const Brush& b, const Figure& f) {
  // The brow, nose tip at "-0.86 -0.34", lips and chin are drawn with care. The back of the head
  // is only a rough cut, since the hair painted next and the front face cover it.
  b.form(
      "0.2 1, -0.3 0.9, -0.56 0.5, -0.6 0.2, -0.72 -0.1, -0.86 -0.34, -0.66 -0.42!, -0.72 -0.53, -0.64 -0.6!, -0.68 "
      "-0.7, -0.56 -0.78, -0.58 -0.94, -0.4 -1.04, 0 -0.85, 0.5 -0.6",
      f.skin, 0.1);
  b.form("0.5 1.22, -0.1 1.2, -0.52 0.92, -0.6 0.62!, -0.3 0.5, -0.05 0.2, 0.1 -0.3, 0.3 -0.8!, 1 -0.8, 1.1 0.5",
         f.hairTone, 0.08);
  const Color line = mix(f.skin.shade, hex(0x3A1E1A), 0.6f);
  b.fill("-0.56 0.02!, -0.42 0.1, -0.24 0!, -0.42 -0.05", hex(0xFBF6EA));
  b.disc(-0.46, 0.02, 0.055, f.iris.light);
  b.stroke("-0.58 0.03, -0.42 0.12, -0.18 0.01", 0.02, 0.05, 0.02, line);
  b.stroke("-0.6 0.2, -0.42 0.26, -0.16 0.2", 0.02, 0.05, 0.01, line);
  b.stroke("-0.64 -0.6, -0.5 -0.6", 0.03, 0.03, 0.01, line);
}
}  // namespace

void scene::threeFaces(const Brush& b, const Figure& f, View view) {
  const Brush low = b.at(0, -0.1);
  // The rear hair is removed from the front figure because it is drawn separately below; otherwise
  // it would be painted over the two side faces.
  const Figure front = with(f, [](Figure& g) { g.hair.behind = nullptr; });
  // The rear hair is widened by 1.45 to back all three faces. The figure must have a rear hair
  // layer, since it is called directly here.
  f.hair.behind(low.stretched(1.45, 1.02), f);
  low.both([&](const Brush& s) { profile(s.at(-0.72, 0, 4), f); });
  drawPerson(low, front, view);
}

// Five necks are painted from the far ones, in the hair's shade, to the near ones, in the skin
// tone. The right-hand necks use a flipped brush with curves of their own, so the two sides don't
// match exactly.
void scene::hydra(const Brush& b, const Figure& f, View view) {
  const bool whole = view == View::kWhole;
  const Brush s = whole ? b.at(0, -1.6, 0, 1.25) : b.at(0, -0.3);
  const Tone far(f.hairTone.shade);
  dragon(s.flipped(), "-0.2 -4.2, -1.9 -2.6, -1 -1, -1.15 0.5", 0.62, far, 12);
  dragon(s, "-0.2 -4.2, -2 -2.7, -1 -1.2, -1.1 0.3", 0.62, far, 8);
  dragon(s, "0 -4.6, 0.7 -2, -0.3 -0.4, 0.25 1.5", 0.72, f.hairTone, 4);
  dragon(s.flipped(), "-0.1 -4.8, -1.6 -3.6, -0.5 -2.5, -0.85 -1.2", 0.72, f.skin, 6);
  dragon(s, "-0.2 -4.8, -1.5 -3.9, -0.5 -2.9, -0.85 -1.65", 0.72, f.skin, 0);
  if (whole) {
    // The body comes last because the necks begin between y = -4.2 and -4.8, inside its outline,
    // and it has to cover their roots.
    s.form("-1.5 -3.6, 0 -3.1, 1.5 -3.6, 2.2 -5, 1.8 -7, -1.8 -7, -2.2 -5", f.hairTone, 0.25);
    for (const double y : {-4., -4.5, -5., -5.5})
      s.stroke({{-0.8, y + 0.1}, {0, y - 0.1}, {0.8, y + 0.1}}, 0.03, 0.1, 0.03, hex(0xD8D088));
  }
}

// The person is painted between two sets of necks, so she seems to rise out of them. The bust
// shows two heads behind and two before her; the whole view shows four behind and two before.
void scene::scylla(const Brush& b, const Figure& f, View view) {
  const Tone necks(0x5C8C9C), far(0x3C6478);
  if (view == View::kBust) {
    const Brush s = b.at(0, -0.1, 0, 0.8);
    s.both([&](const Brush& t) { dragon(t, "-0.8 -3, -1.9 -1.6, -1.2 -0.1, -1.55 1.1", 0.6, far, 6); });
    drawPerson(s, f, view);
    s.both([&](const Brush& t) { dragon(t, "-0.6 -5.5, -2.3 -4.4, -1.35 -3, -1.75 -1.75", 0.72, necks, 4); });
    return;
  }
  b.both([&](const Brush& s) {
    dragon(s, "-0.5 -8, -3.4 -5.5, -2.1 -2.6, -2.7 -0.2", 0.72, far, 8);
    dragon(s, "-0.4 -7.5, -3.2 -7, -2.2 -4.6, -2.8 -3.2", 0.8, necks, 5);
  });
  drawPerson(b, f, view);
  b.both([&](const Brush& s) { dragon(s, "-0.1 -8.5, -1.6 -7.6, -0.6 -6.6, -1.15 -5.7", 0.7, necks, 0); });
}

void scene::maenads(const Brush& b, const Figure& f, View view) {
  const bool whole = view == View::kWhole;
  const Figure other = with(f, [](Figure& g) {
    g.hairTone = 0x4C2C34, g.cloth = 0x9A5C9C, g.skin = 0xC89068,
    g.face = {.frown = 0, .turn = 0.8, .tilt = -14, .eyes = Eyes::kClosed, .mouth = Mouth::kOpen};
    g.left = {}, g.right = thing::kGoblet;
  });
  drawPerson(whole ? b.at(-1.55, 0.35, 0, 0.8) : b.at(-0.95, 0.5, 0, 0.76), other, view);
  drawPerson(whole ? b.at(0.6, -0.55, 0, 0.92) : b.at(0.6, -0.5, 0, 0.86), f, view);
}

void scene::minotaur(const Brush& b, const Figure& f, View view) {
  // Hair, beard and crown are removed because the bull's head is painted over the human one and
  // they would stick out around it.
  const Figure body = with(f, [](Figure& g) { g.hair = {}, g.beard = nullptr, g.crown = {}; });
  drawPerson(b, body, view);
  // The figure's skin serves as the bull's fur, so the head matches the body beneath; the hair
  // tone colours neck and curls.
  const Tone& fur = f.skin;
  const Tone& dark = f.hairTone;
  // A thick neck, horns, ears; then the bull's face, from the front.
  b.form(symmetric("0 0.6, 0.8 0.3, 1.12 -0.7, 1.4 -1.5, 0.9 -2.1, 0 -2.5"), dark, 0.12);
  b.both([&](const Brush& s) {
    for (int i = 0; i < 5; ++i)
      s.form(strand({{-0.2 * i, -1.5 + 0.1 * i}, {-0.22 * i - 0.12, -2 + 0.12 * i}, {-0.22 * i, -2.5 + 0.18 * i}}, 0.34,
                    0.3, 0.02),
             dark, 0.06);
    s.form(strand("-0.5 0.72, -1.15 0.78, -1.62 1.1, -1.62 1.75, -1.4 2.1", 0.5, 0.4, 0.03), tone::kHorn, 0.1);
    for (const double t : {0., 0.16, 0.32})
      s.stroke({{-0.78 - t, 0.55 + t * 0.1}, {-0.84 - t, 0.96 + t * 0.15}}, 0.03, 0.04, 0.03, tone::kHorn.shade);
    s.form("-0.66 0.4!, -1.1 0.5, -1.5 0.22!, -1.1 0.02, -0.7 0.1!", fur, 0.07);
    s.fill("-0.8 0.3, -1.1 0.34, -1.3 0.22, -1.05 0.14", hex(0xD89A88));
  });
  b.form(symmetric("0 1.05, 0.52 0.96, 0.84 0.5, 0.74 0, 0.54 -0.5, 0.56 -0.86, 0.64 -1.12, 0.46 -1.42, 0 -1.5"), fur,
         0.12);
  // The shadow on one side is clipped to the face. The clip repeats the outline used just above,
  // so both strings must be changed together.
  b.inside(symmetric("0 1.05, 0.52 0.96, 0.84 0.5, 0.74 0, 0.54 -0.5, 0.56 -0.86, 0.64 -1.12, 0.46 -1.42, 0 -1.5"),
           closedCurve("0.06 1.2!, 0.2 0.4, 0.22 -0.4, 0.1 -0.8!, 1 -0.8!, 1 1.2!"), fur.shade.fade(0.45f));
  b.form(symmetric("0 -0.7, 0.36 -0.74, 0.6 -1, 0.52 -1.32, 0.28 -1.46, 0 -1.5"), Tone(hex(0xD8A48C), hex(0xA86C5C)),
         0.08);
  b.both([&](const Brush& s) {
    s.fill("-0.42 -0.98, -0.26 -0.9, -0.16 -1, -0.28 -1.1", hex(0x3A1E1A));
    s.fill("-0.64 0.14!, -0.46 0.26, -0.24 0.08!, -0.44 0.02", hex(0xF8E8C0));
    s.disc(-0.42, 0.13, 0.085, hex(0xB4402C)), s.disc(-0.42, 0.13, 0.04, hex(0x1C1A20));
    s.stroke("-0.72 0.3, -0.46 0.36, -0.18 0.12", 0.04, 0.13, 0.05, dark.shade);
  });
  b.ring(0, -1.42, 0.25, 0.075, tone::kGold.light);
  // A patch in the colour of the muzzle covers the top of the ring, which reaches up to y = -1.17,
  // so the ring seems to pass through the nose.
  b.fill("-0.2 -1.28!, 0.2 -1.28!, 0.16 -1.16!, -0.16 -1.16!", hex(0xD8A48C));
  // The first tuple fixes the type for the list, so its x has to be written 0. and not 0: with an
  // int there, -0.34 would be cut to 0. The curls run from the top row down, each overlapping
  // those above.
  for (const auto& [x, y, r] : {std::tuple{0., 1.02, 0.3},
                                {-0.34, 0.95, 0.26},
                                {0.34, 0.95, 0.26},
                                {-0.18, 0.72, 0.24},
                                {0.18, 0.72, 0.24},
                                {0., 0.5, 0.2}}) {
    b.ball(x, y, r, dark);
    b.stroke({{x + r * 0.5, y}, {x, y + r * 0.5}, {x - r * 0.45, y}, {x, y - r * 0.4}}, 0.02, 0.05, 0.02, dark.shade);
  }
}

// The far wing, in duller colours, goes before the horse and the near one after it, so the neck
// stands between them. The near wing is flipped to sweep the other way.
void scene::horse(const Brush& b, const Figure& f, View view) {
  const Brush s = view == View::kWhole ? b.at(-0.75, -0.7, 0, 1.3) : b.at(-0.5, -0.05, 0, 0.84);
  drawWing(s.at(1, -0.3, -12, 0.95), Tone(hex(0xD4E0E8), hex(0x8CA4BC)));
  drawHorse(s, f.skin, f.hairTone);
  drawWing(s.at(0.35, -1.5, 8, 1.1).flipped(), Tone(hex(0xF4F4F0), hex(0x9CB0C6)));
}

void scene::rider(const Brush& b, const Figure& f, View view) {
  const bool whole = view == View::kWhole;
  const Brush h = whole ? b.at(2.2, -0.6, 0, 1) : b.at(1.5, 0.5, 0, 0.8);
  // The horse is drawn looking left, so the flip makes it look right. The shift follows the flip,
  // so its 0.9 moves the horse to the left: from 2.2 to 1.3 in the whole view.
  const Brush horse = h.flipped().at(0.9, 0);
  drawHorse(horse, tone::kMarble, Tone(hex(0xDCE0E4), hex(0x9CA8B4)));
  horse.stroke("-0.9 -0.55, -0.6 -0.85, -0.42 -1.16", 0.1, 0.1, 0.1, tone::kGold.light);  // a golden bridle
  horse.stroke("0.42 0.95, 0.3 0.2, -0.5 -1", 0.1, 0.1, 0.1, tone::kGold.light);
  // The bit covers the end of the cheek strap, and the bridle uses the horse's frame to stay on
  // its head at either size.
  horse.ball(-0.5, -1, 0.12, tone::kGold);
  drawPerson(whole ? b.at(-0.7, 0) : b.at(-0.45, -0.3, 0, 0.94), f, view);
}

void scene::abyss(const Brush& b, const Figure& f, View view) {
  const bool whole = view == View::kWhole;
  const Brush s = whole ? b.at(0, -2.4, 0, 1.75) : b.at(0, -0.4, 0, 1.12);
  const Tone rock(hex(0x6C5058), hex(0x3C2A34)), deep(hex(0x54404A), hex(0x2C1E28));
  // The figure lends only the light of its iris, which colours the eyes and the glowing cracks; no
  // person is drawn.
  const Color glow = f.iris.light;
  // A face of rock, and the gate in its mouth.
  s.form(
      "-1.9 2.2!, -1.2 1.7!, -0.7 2.3!, 0 1.8!, 0.6 2.4!, 1.2 1.75!, 1.95 2.1!, 2.1 0.6!, 1.8 -0.6!, 2.2 -2!, 1.5 "
      "-3.4!, -1.5 -3.4!, -2.2 -2!, -1.8 -0.6!, -2.1 0.6!",
      deep, 0.2);
  s.form(
      "-0.9 1.5!, -0.1 1.15!, 0.9 1.5!, 1.4 0.7!, 1.25 -0.5!, 1.45 -1.5!, 0.95 -2.5!, 0 -2.8!, -0.95 -2.5!, -1.45 "
      "-1.5!, -1.25 -0.5!, -1.4 0.7!",
      rock, 0.16);
  s.both([&](const Brush& t) {
    t.form("-1.3 0.72!, -0.9 0.95!, -0.12 0.4!, -0.2 0.18!, -0.8 0.42!", rock, 0.07);  // brow
    t.glow(-0.62, 0.16, 0.62, glow.fade(0.6f));
    t.fill("-1 0.28!, -0.68 0.34!, -0.3 0.06!, -0.62 -0.02!", glow);
    t.fill("-0.8 0.22!, -0.62 0.24!, -0.46 0.1!, -0.62 0.08!", hex(0xFFF2C4));
    t.line("-1.2 -0.3!, -0.95 -0.6!, -1.1 -0.95!, -0.9 -1.2!", 0.05, glow);
    t.line("-0.5 1.2!, -0.6 0.95!, -0.42 0.8!", 0.04, glow);
  });
  s.form("-0.16 0.3!, 0.16 0.3!, 0.3 -0.5!, 0 -0.66!, -0.3 -0.5!", rock, 0.08);
  // The outline is kept because it is used twice, as the glowing gate and as the clip for the
  // bars. The bars are drawn longer than the opening, from -0.8 to -2.5, and the clip trims them
  // to its curved edge.
  const Outline mouth = closedCurve("-0.72 -2.4!, -0.72 -1.4, -0.4 -0.96, 0 -0.86, 0.4 -0.96, 0.72 -1.4, 0.72 -2.4!");
  s.fill(mouth, Fill(hex(0x2A0C10), hex(0xF08A3C)));
  for (const double x : {-0.48, -0.24, 0., 0.24, 0.48})
    s.inside(mouth, strand({{x, -0.8}, {x, -2.5}}, 0.08, 0.08, 0.08), hex(0x2C1E28));
  s.inside(mouth, strand("-0.8 -1.6, 0.8 -1.6", 0.08, 0.08, 0.08), hex(0x2C1E28));
}

void scene::bearer(const Brush& b, const Figure& f, View view) {
  const Brush s = view == View::kWhole ? b.at(0, -1.6) : b.at(0, -0.95, 0, 0.8);
  // The load is painted by hand, raised by 0.45, and then removed from the copy handed to the
  // person, so it isn't painted twice. The figure must carry something with a rear layer.
  f.back.behind(s.at(0, 0.45), f);
  // The whole figure is asked for even in the bust view, where a smaller and differently placed
  // frame does the framing instead.
  drawPerson(s, with(f, [](Figure& g) { g.back = {}; }), View::kWhole);
}

void scene::shifter(const Brush& b, const Figure& f, View view) {
  const Tone fish(hex(0x3CA0A0), hex(0x20686C));
  // The fins are painted before the person, who covers their roots; their tips stay visible on the
  // right.
  b.form("0.3 1.1!, 0.62 1.75!, 0.85 1.15!, 1.3 1.45!, 1.15 0.75!, 1.65 0.75!, 1.2 0.25!, 1.6 -0.1!, 0.8 -0.5!",
         Tone(hex(0xF0A468), hex(0xB06A48)), 0.08);
  drawPerson(b, f, view);
  // One half of him is already something else.
  const Outline half = closedCurve(
      "0.02 1.02!, 0.45 0.92, 0.72 0.52, 0.76 0.1, 0.7 -0.3, 0.6 -0.52!, 0.3 -0.46, 0.05 -0.42!, 0.1 -0.2, 0.02 0.2, "
      "0.08 0.6");
  b.form(half, fish, 0.08);
  for (int row = 0; row < 9; ++row)
    for (int i = 0; i < 5; ++i) {
      // Nine rows of five scales, with odd rows shifted by 0.085, half the spacing of 0.17, like
      // roof tiles. Some scales reach past the edge, so each is clipped to the changed half.
      const double x = 0.05 + i * 0.17 + (row % 2 ? 0.085 : 0), y = 0.98 - row * 0.165;
      b.inside(half, strand({{x - 0.085, y}, {x, y - 0.1}, {x + 0.085, y}}, 0.015, 0.03, 0.015), fish.shade);
    }
  b.fill(oval(0.34, 0.03, 0.2, 0.2), fish.shade), b.fill(oval(0.34, 0.03, 0.155, 0.155), hex(0xF8D05C)),
      b.fill(oval(0.34, 0.03, 0.05, 0.13), hex(0x1C1A20));
  b.disc(0.29, 0.09, 0.03, Color{1, 1, 1});
}

void scene::unknown(const Brush& b, const Figure& f, View view) {
  drawPerson(b, f, view);
  // No face in the hood: a question among stars.
  const Outline hood = closedCurve(
      "0 0.98, 0.42 0.8, 0.74 0.2, 0.8 -0.6, 0.66 -1.3, 0 -1.75, -0.66 -1.3, -0.8 -0.6, -0.74 0.2, -0.42 0.8");
  // The figure is drawn complete with its face, and this dark shape then covers it. Stars, glow
  // and question mark must therefore come later.
  b.fill(hood, Fill(hex(0x1C2444), hex(0x2C1834)));
  for (const auto& [x, y] :
       {std::pair{-0.5, 0.3}, {0.45, 0.45}, {-0.55, -0.5}, {0.55, -0.3}, {0.4, -1}, {-0.35, -1.1}, {-0.2, 0.75}})
    b.disc(x, y, 0.025, hex(0xFDFBF0).fade(0.8f));
  b.glow(0, -0.2, 0.9, hex(0xF4CC60).fade(0.5f));
  b.form(strand("-0.34 0.2, -0.2 0.5, 0.12 0.54, 0.36 0.26, 0.2 -0.08, 0 -0.3, 0 -0.58", 0.17, 0.2, 0.17), tone::kGold,
         0.04);
  b.ball(0, -0.9, 0.13, tone::kGold);
}

}  // namespace scenes
