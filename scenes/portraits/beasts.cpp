// Animals that keep a god company in the portrait. They look to the left, out of the picture; (0, 0) is the plinth, and
// the god's hand rests about 2 above it.
#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

// One near-black serves the pupils here and the nose tip of each hound head, so a change shows on
// nearly all the animals.
constexpr Color kEye = hex(0x1C1A20);

// The glint sits up and to the left, on the side the light comes from. Its centre is about 0.46 r
// from the eye's centre and its radius is 0.35 r, so it ends at about 0.81 r and stays within the
// dark disc for any r.
void eyeAt(const Brush& b, double x, double y, double r) {
  b.disc(x, y, r, kEye);
  b.disc(x - r * 0.3, y + r * 0.35, r * 0.35, Color{1, 1, 1});
}

}  // namespace

// Parts are painted from back to front, since later shapes simply cover earlier ones. The antlers
// come first so that the head hides their roots; the markings and the eye come after the coat.
void beast::deer(const Brush& b, const Figure&) {
  const Tone coat(hex(0xC88E54), hex(0x8C5C34)), horn(hex(0xD8C0A0), hex(0x98805C));
  // The far antler, moved 0.16 to the right, has to come first so that the near one overlaps it.
  // It takes the horn's shade as its light colour, and the one-colour Tone constructor derives a
  // still darker shade from that.
  for (const double far : {0.16, 0.}) {
    const Brush s = b.at(far, 0);
    const Tone t = far > 0 ? Tone(horn.shade) : horn;
    s.form(strand("-0.08 2.15, 0.16 2.65, 0.1 3.1, -0.2 3.5", 0.13, 0.11, 0.04), t, 0.03);
    s.form(strand("0.08 2.5, -0.2 2.62, -0.34 2.88", 0.1, 0.08, 0.03), t, 0.03);
    s.form(strand("0.14 2.9, 0.4 3.05, 0.46 3.36", 0.1, 0.08, 0.03), t, 0.03);
  }
  // The first and last knots are both corners at y = -0.5, so the edge that closes the outline
  // between them is straight.
  b.form(
      "1 -0.5!, 0.95 0.7, 0.6 1.4, 0.32 1.95, 0.06 2.22, -0.24 2.2, -0.52 1.95, -0.92 1.66, -1.08 1.48, -1 1.3, "
      "-0.64 1.3, -0.28 1.42, -0.12 1.15, -0.32 0.5, -0.6 -0.5!",
      coat, 0.12);
  // The first three knots repeat those of the chest in the outline above. This fill is not clipped
  // to the coat, so move both sets together.
  b.fill("-0.6 -0.5!, -0.32 0.5, -0.12 1.15, -0.02 0.9, -0.1 0.3, -0.2 -0.5!", hex(0xF6E8D0));
  b.fill("-1.08 1.5, -1 1.6, -0.9 1.5, -0.98 1.4", hex(0x3A2A24));
  b.form("0.12 2.1!, 0.4 2.42, 0.72 2.36!, 0.5 2.05, 0.26 1.9!", coat, 0.05);
  eyeAt(b, -0.36, 1.88, 0.085);
  // Only the first pair names its type; the element type of the list is deduced from it, and the
  // other braces convert to it. The spots are plain fills, so their places must lie within the
  // coat.
  for (const auto& [x, y] : {std::pair{0.5, 0.9}, {0.72, 0.5}, {0.4, 0.4}, {0.65, 0.05}, {0.3, -0.1}})
    b.fill(oval(x, y, 0.07, 0.09), hex(0xF6E8D0));
}

void beast::hound(const Brush& b, const Figure&) {  // with three heads
  const Tone coat(hex(0x7C7494), hex(0x4C4664));
  b.form("-0.9 -0.5!, -0.8 0.6, -0.2 1, 0.7 0.9, 1.3 0.3, 1.5 -0.5!", coat, 0.14);
  // The heads overlap in list order: the smaller one at the upper right is painted first and ends
  // up behind, the one at the lower left in front. Positive turns run against the clock, so -16
  // tips a head clockwise.
  for (const auto& [x, y, turn, size] :
       {std::tuple{0.75, 1.55, -16., 0.92}, {0.1, 1.1, 4., 1.}, {-0.2, 0.3, 22., 1.}}) {
    const Brush s = b.at(x, y, turn, size);
    // The outline includes the neck, which runs down to 1.1 below the head's own origin, so that
    // it reaches over the body whatever the head's place in the list.
    s.form(
        "0.75 -1.1!, 0.72 0, 0.4 0.5, 0 0.6, -0.3 0.42, -0.78 0.26, -1.08 0.12, -1.06 -0.06, -0.5 -0.12, -0.2 -0.3, "
        "-0.25 -1.1!",
        coat, 0.1);
    s.fill("-0.98 -0.05!, -0.4 -0.1, -0.3 -0.3, -0.82 -0.26", hex(0x8A2432));
    // All three knots are corners, which gives straight-edged triangles. For t = -0.9 the tooth
    // runs from -0.95 to -0.85 at the top, with its tip at (-0.9, -0.2), over the red of the mouth
    // painted just before.
    for (const double t : {-0.9, -0.74, -0.58})
      s.fill({{t - 0.05, -0.06, kCorner}, {t + 0.05, -0.06, kCorner}, {t, -0.2, kCorner}}, hex(0xFBF6EA));
    s.form("-0.94 -0.3, -0.3 -0.38, -0.1 -0.3, -0.3 -0.52, -0.8 -0.42", coat, 0.04);
    s.form("0.1 0.5!, 0.22 0.98!, 0.5 0.38!", coat, 0.05);
    s.fill(oval(-0.24, 0.22, 0.11, 0.07, -15), hex(0xF8A040)), s.disc(-0.26, 0.22, 0.035, hex(0xFFF2C4));
    s.disc(-1.02, 0.09, 0.07, kEye);
    s.line("0.62 -0.42, 0.2 -0.62, -0.22 -0.5", 0.13, tone::kGold.light);
  }
}

void beast::pig(const Brush& b, const Figure&) {
  const Tone skin(hex(0xF4B8A8), hex(0xC8807C));
  b.form("-0.6 -0.5!, -0.5 0.5, 0 1, 0.8 1.15, 1.5 0.8, 1.8 -0.5!", skin, 0.14);
  b.form("0.5 1.2, 0.1 1.5, -0.36 1.42, -0.66 1.1, -0.95 0.92, -1 0.55, -0.7 0.42, -0.4 0.15, 0.1 0.05, 0.5 0.4", skin,
         0.1);
  // The snout is centred at -0.98 with a half width of 0.13, so it reaches to about -1.11, past
  // the head's leftmost knot at -1. It must follow the head, and the nostrils must follow it.
  b.form(oval(-0.98, 0.74, 0.13, 0.23, 8), Tone(hex(0xE89C94), hex(0xB86C6C)), 0.05);
  b.fill(oval(-1.01, 0.8, 0.035, 0.05), hex(0x8A4448)), b.fill(oval(-0.99, 0.65, 0.035, 0.05), hex(0x8A4448));
  b.form("0.02 1.4!, 0.28 1.78!, 0.5 1.3, 0.32 0.95!", Tone(hex(0xE89C94), hex(0xB86C6C)), 0.06);
  eyeAt(b, -0.4, 1.06, 0.07);
  b.stroke("-0.84 0.5, -0.6 0.48, -0.46 0.6", 0.02, 0.04, 0.02, skin.shade);
}

void beast::boar(const Brush& b, const Figure&) {
  const Tone coat(hex(0x7C5640), hex(0x4C3228));
  // Painted before the body, which covers the roots. The steps follow the falling line of the
  // back: i = 0 stands at (-0.1, 1.5) turned by -12 degrees, i = 8 at (1.66, 0.604) turned by -52.
  for (int i = 0; i < 9; ++i) {  // bristles
    const Brush s = b.at(-0.1 + i * 0.22, 1.5 - i * i * 0.014, -12 - i * 5);
    s.fill("-0.12 -0.2!, 0 0.42!, 0.12 -0.2!", coat.shade);
  }
  b.form("-0.5 -0.5!, -0.4 0.5, 0 1, 0.5 1.55, 1.3 1.25, 1.8 0.5, 1.9 -0.5!", coat, 0.16);
  b.form("0.6 1.45, 0.1 1.55, -0.3 1.28, -0.7 0.92, -1.1 0.68, -1.12 0.36, -0.75 0.25, -0.3 0.1, 0.3 0.15, 0.7 0.6",
         coat, 0.1);
  b.form(oval(-1.1, 0.52, 0.1, 0.19, 8), Tone(hex(0xA87868), hex(0x6C4840)), 0.04);
  // The tusk narrows from 0.15 at its root to 0.02 at the tip, and comes after head and snout so
  // that it lies over both.
  b.form(strand("-0.78 0.3, -0.92 0.55, -0.82 0.86", 0.15, 0.12, 0.02), tone::kMarble, 0.04);
  b.form("0.1 1.5!, 0.4 1.95!, 0.58 1.35, 0.36 1.1!", coat, 0.05);
  b.disc(-0.3, 1.02, 0.07, hex(0xF0A040)), b.disc(-0.3, 1.02, 0.035, kEye);
}

void beast::leopard(const Brush& b, const Figure&) {
  const Tone coat(hex(0xE8B058), hex(0xAC7834));
  // Kept as an outline rather than passed on as knots, because the spots below are clipped against
  // the same curve.
  const Outline whole = closedCurve(
      "1.2 -0.5!, 1.15 0.7, 0.8 1.5, 0.45 1.98, 0 2.08, -0.36 1.9, -0.56 1.6, -0.9 1.42, -0.98 1.2, -0.84 0.98, -0.45 "
      "0.9, "
      "-0.2 0.8, -0.42 0.2, -0.55 -0.5!");
  b.form(whole, coat, 0.12);
  b.form(oval(0.36, 2.02, 0.2, 0.22), coat, 0.05), b.fill(oval(0.36, 2, 0.1, 0.12), hex(0x6C4824));
  // Each spot goes through `inside`, so one moved close to the edge is cut off at the coat instead
  // of hanging over it.
  for (const auto& [x, y] : {std::pair{0.3, 1.5},
                             {0.62, 1.15},
                             {0.15, 1.1},
                             {0.85, 0.7},
                             {0.45, 0.7},
                             {0, 0.55},
                             {0.7, 0.25},
                             {0.25, 0.2},
                             {-0.2, 0},
                             {0.95, 0},
                             {0.1, 1.82},
                             {-0.1, 1.62}})
    b.inside(whole, oval(x, y, 0.095, 0.07, 30), hex(0x5A3418));
  b.fill("-0.98 1.2, -0.84 0.98, -0.5 0.92, -0.5 1.2, -0.8 1.34", hex(0xFBEBD0));
  b.fill("-1 1.3, -0.88 1.42, -0.8 1.3", hex(0x4A2C20));
  b.fill(oval(-0.36, 1.58, 0.1, 0.065, -12), hex(0xB4D070)), b.disc(-0.37, 1.58, 0.035, kEye);
  b.stroke("-0.94 1.14, -0.7 1.06, -0.5 1.14", 0.02, 0.035, 0.02, hex(0x5A3418));
}

// The order makes the overlaps: wing feathers over the body, the white head over the feather
// roots, the beak over the head, and the eye over the brow line.
void beast::eagle(const Brush& b, const Figure&) {
  const Tone plumage(hex(0x8C6440), hex(0x5A3C28)), white(hex(0xF8F2E4), hex(0xC4B8A8));
  b.form("0.6 -0.5!, 0.95 0.2, 0.9 1.1, 0.4 1.8, -0.1 1.85, -0.4 1.3, -0.45 0.5, -0.2 -0.5!", plumage, 0.12);
  // A feather is written pointing up, and the turn of about 180 degrees hangs it down. The turns
  // go from 186 to 174, so the tips swing from right to left of their roots, and each feather
  // partly covers the one before. The shading still comes from the upper left, because `form`
  // works it out after the turn.
  for (int i = 0; i < 5; ++i) {
    const Brush s = b.at(0.22 + i * 0.13, 1.45 - i * 0.1, 186 - i * 3);
    s.form("-0.15 0!, -0.2 1.1, 0 1.85!, 0.18 1.1, 0.15 0!", plumage, 0.06);
  }
  // The corners along the lower edge, alternately near 1.4 and 1.6, make straight zigzag tips that
  // lie over the body and the wing.
  b.form(
      "0.35 1.6!, 0.42 2.1, 0.15 2.48, -0.2 2.48, -0.45 2.25, -0.5 1.95, -0.4 1.4!, -0.2 1.6!, -0.05 1.38!, 0.12 1.62!",
      white, 0.08);
  b.form("-0.42 2.3!, -0.7 2.3, -0.92 2.1, -0.9 1.85!, -0.76 2.02, -0.48 2.02!", tone::kGold, 0.05);
  b.stroke("-0.44 2.26, -0.26 2.32, -0.08 2.26", 0.03, 0.06, 0.02, white.shade);
  b.disc(-0.24, 2.2, 0.075, hex(0xF4C040)), b.disc(-0.25, 2.2, 0.04, kEye);
}

void beast::dolphin(const Brush& sea, const Figure&) {
  // Everything below uses the moved brush, the waves included, so changing this offset shifts
  // animal and water together.
  const Brush b = sea.at(-0.1, 0.35);
  const Tone skin(hex(0x6CA8C4), hex(0x3C7494));
  b.form("0.7 1.2!, 1 1.95, 1.25 1.95!, 1.2 1.1", skin, 0.06);
  const Outline whole = closedCurve(
      "1.75 -0.5!, 1.6 0.7, 1 1.4, 0.2 1.68, -0.5 1.5, -0.85 1.22, -1.3 1.1, -1.36 0.95, -0.9 0.82, -0.5 0.72, 0 0.4, "
      "0.3 -0.5!");
  b.form(whole, skin, 0.14);
  // The pale belly is deliberately larger than the body, reaching x = -1.4 and y = -0.6; clipping
  // to `whole` gives it the exact lower contour.
  b.inside(whole, closedCurve("-1.4 0.98!, -0.8 0.98, -0.2 0.85, 0.4 0.3, 0.7 -0.5!, 0 -0.6!, -1.4 0.6!"),
           hex(0xE8F2F4));
  b.stroke("-1.3 1, -0.9 0.98, -0.66 1.06", 0.02, 0.035, 0.02, skin.shade);
  eyeAt(b, -0.52, 1.2, 0.065);
  b.form("-0.05 0.62!, 0.1 0.1, 0.5 -0.1!, 0.45 0.5", skin, 0.05);
  // Knots alternate between y and y + 0.22, which the smooth curve turns into waves. They are
  // painted last and unclipped, so they run across the body and beyond both of its sides.
  for (const double y : {0.1, -0.15})
    b.stroke({{-1.3, y}, {-0.8, y + 0.22}, {-0.3, y}, {0.3, y + 0.22}, {0.9, y}, {1.5, y + 0.22}, {2.1, y}}, 0.05, 0.2,
             0.05, hex(0xF2FAFA));
}

void beast::goat(const Brush& b, const Figure&) {
  const Tone coat(hex(0xF4ECDC), hex(0xBCAC98));
  // The horn goes first so that the head covers its root; the beard and ear come after the coat
  // and lie on top of it.
  b.form(strand("0.1 1.8, 0.4 2.3, 0.85 2.3, 1 1.95", 0.22, 0.18, 0.03), tone::kHorn, 0.05);
  b.form(
      "1.1 -0.5!, 1 0.7, 0.6 1.4, 0.3 1.85, -0.02 1.95, -0.32 1.78, -0.6 1.4, -0.86 1.1, -0.84 0.88, -0.6 0.82, -0.3 "
      "0.95, -0.06 0.85, -0.3 0.3, -0.5 -0.5!",
      coat, 0.12);
  b.form("-0.62 0.84!, -0.6 0.4, -0.46 0.2!, -0.36 0.6, -0.38 0.9!", coat, 0.05);
  b.form("0.18 1.72!, 0.6 1.66, 0.85 1.4!, 0.5 1.36, 0.24 1.5!", coat, 0.05);
  // The pupil is a flat oval, 0.06 by 0.022 in half widths, which makes the level slit of a goat's
  // eye; eyeAt would give a round one.
  b.fill(oval(-0.28, 1.5, 0.085, 0.065), hex(0xE8B850)), b.fill(oval(-0.28, 1.5, 0.06, 0.022), kEye);
  b.disc(-0.8, 1.02, 0.04, hex(0x8A6C60));
}

}  // namespace scenes
