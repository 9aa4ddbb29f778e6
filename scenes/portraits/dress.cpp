// What gods wear. All is cut for a woman; `fitted` makes it wider for a man.
#include <cmath>

#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

Brush fitted(const Brush& b, const Figure& f) { return b.stretched(f.build == Build::kWoman ? 1 : 1.24, 1); }

// Folds that fall from a shoulder or a belt.
void folds(const Brush& b, const Outline& whole, const Tone& t, double width, std::initializer_list<const char*> all) {
  // Each fold is clipped to the garment, so its path may run past the edge. The three widths
  // follow from the one given: 0.15 makes 0.045, 0.15 and 0.03 along the fold.
  for (const char* one : all) b.inside(whole, strand(one, width * 0.3, width, width * 0.2), t.shade);
}
void pin(const Brush& b, const Figure& f, double x, double y) {
  b.ball(x, y, 0.15, f.trim), b.disc(x - 0.03, y + 0.03, 0.05, f.trim.shade);
}
void belt(const Brush& b, const Tone& t, double y = -4.85) {
  // The band sags by 0.1 at the middle and goes on after the cloth, to cover the seam. At the
  // default height its middle reaches down to -5.09, just past the hem of the chiton's top at
  // -5.08.
  const Brush s = b.at(0, y);
  s.form("-1.1 0.14!, 0 0.04, 1.1 0.14!, 1.1 -0.14!, 0 -0.24, -1.1 -0.14!", t, 0.05);
}
void skirt(const Brush& b, const Figure& f) {
  // Expects a brush that is already fitted. The skirt begins at -4.7, higher than the lower edge
  // of the tops that go with it, so it must be drawn before them or it would cover their hems.
  const Outline whole = symmetric("0 -4.7, 1.04 -4.75, 1.42 -6.1, 1.62 -7.6, 1.95 -12, 0 -12");
  b.form(whole, f.cloth, 0.2);
  folds(b, whole, f.cloth, 0.15,
        {"-0.75 -4.8, -1.05 -7.5, -1.35 -12", "-0.4 -4.8, -0.55 -7.5, -0.75 -12", "0.05 -4.8, -0.04 -7.5, 0.1 -12",
         "0.4 -4.8, 0.55 -7.5, 0.75 -12", "0.75 -4.8, 1.05 -7.5, 1.35 -12"});
}
void bosom(const Brush& b, const Figure& f) {
  if (f.build != Build::kWoman) return;
  b.both([&](const Brush& s) {
    s.stroke("-1.34 -3.05, -1.06 -3.52, -0.6 -3.6, -0.16 -3.34", 0.01, 0.09, 0.01, f.cloth.shade.fade(0.75f));
  });
}

void chiton(const Brush& body, const Figure& f) {
  // Works from below upwards: skirt, top, folds and trim, then the belt over the place where the
  // two pieces meet.
  const Brush b = fitted(body, f);
  skirt(b, f);
  const Outline top = symmetric(
      "0 -2.72, 0.42 -2.44, 0.86 -1.82, 1.06 -1.66!, 1.36 -1.76, 1.64 -2.2, 1.54 -3.1, 1.26 -4, 1.16 -4.75, 0.9 -5.02, "
      "0 -5.08");
  b.form(top, f.cloth, 0.16);
  b.both([&](const Brush& s) {
    // The folds are written for the picture's left and mirrored by `both`. Clipping to `top` works
    // on either side because that outline is symmetric.
    folds(
        s, top, f.cloth, 0.1,
        {"-1.08 -1.75, -0.8 -2.6, -0.1 -3.15", "-1.12 -1.75, -1 -2.9, -0.35 -3.8", "-1.2 -1.8, -1.2 -3.2, -0.7 -4.9"});
    s.stroke("-0.86 -1.82, -0.42 -2.44, 0 -2.72", 0.05, 0.09, 0.09, f.trim.light);
    pin(s, f, -1.12, -1.74);
  });
  belt(b, f.trim);
}

void peplos(const Brush& body, const Figure& f) {  // folded over at the top, with a border
  const Brush b = fitted(body, f);
  skirt(b, f);
  // The outline narrows to 1.08 at the belt and widens again to 1.56 at its hem, so the cloth
  // below the belt reads as the part folded over.
  const Outline top = symmetric(
      "0 -2.2, 0.5 -2.06, 1.02 -1.64!, 1.4 -1.78, 1.66 -2.2, 1.56 -3.1, 1.2 -4.1, 1.08 -4.7, 1.3 -5.3, 1.56 -5.95!, "
      "0.8 -6.12, 0 -6.14");
  b.form(top, f.cloth, 0.18);
  b.both([&](const Brush& s) {
    folds(s, top, f.cloth, 0.12,
          {"-1.1 -1.8, -0.7 -2.55, 0 -2.8", "-1.15 -1.9, -0.9 -3.4, -0.8 -4.7", "-0.45 -3.1, -0.38 -4, -0.4 -4.7",
           "-0.7 -4.9, -0.85 -5.3, -1.05 -5.6", "-0.3 -4.9, -0.35 -5.3, -0.42 -5.6"});
    s.stroke("-1.02 -1.66, -0.5 -2.1, 0 -2.24", 0.07, 0.1, 0.1, f.trim.light);
    pin(s, f, -1.14, -1.74);
  });
  bosom(b, f);
  // The band runs from x -3 to 3, far wider than the dress, and clipping gives it ends that follow
  // the cloth. If the hem of `top` moves, these heights and those of the key pattern must move
  // with it.
  b.inside(top, closedCurve("-3 -5.98!, 0 -6.1, 3 -5.98!, 3 -5.62!, 0 -5.74, -3 -5.62!"), f.trim.light);
  keyPattern(b.at(-1.46, -5.97), 2.95, 0.2, mix(f.trim.shade, f.cloth.shade, 0.5f));
  belt(b, f.trim, -4.68);
  // The beads hang on a parabola: the middle one lies at y -1.72, and the outer ones, with i at 4,
  // at x ±0.5 and y -1.72 + 16 * 0.017 = -1.448.
  for (int i = -4; i <= 4; ++i)  // a necklace
    b.ball(i * 0.125, -1.72 + i * i * 0.017, i == 0 ? 0.085 : 0.058, i == 0 ? Tone(tone::kMarble) : f.trim);
}

void himation(const Brush& body, const Figure& f) {  // over one shoulder; the chest stays bare
  const Brush b = fitted(body, f);
  skirt(b, f);
  // This outline differs from side to side, so its folds, trim and pin are drawn once with `b` and
  // not through `both`.
  const Outline wrap = closedCurve(
      "0.72 -1.5!, 1.3 -1.66, 1.74 -2.1, 1.72 -3.4, 1.5 -5, 1.6 -6.6, 0.34 -6.5, -0.8 -6, -1.42 -5.4, -1.2 -4.5!, "
      "-0.4 -4.3, 0.3 -3.4, 0.62 -2.3");
  b.form(wrap, f.cloth, 0.18);
  folds(b, wrap, f.cloth, 0.13,
        {"0.92 -1.7, 0.9 -3, 0.1 -4.6, -1.2 -5", "1.14 -1.8, 1.18 -3.4, 0.34 -5.2, -1.2 -5.5",
         "1.4 -1.9, 1.42 -3.8, 0.8 -5.4, 0 -6.2"});
  // The trim retraces the upper edge of `wrap` almost point for point. Change the two together, or
  // the border leaves the cloth.
  b.stroke("0.72 -1.55, 0.62 -2.3, 0.3 -3.4, -0.4 -4.3, -1.2 -4.5", 0.08, 0.12, 0.08, f.trim.light);
  pin(b, f, 0.98, -1.72);
}

void tunic(const Brush& body, const Figure& f) {  // short, on one shoulder
  // Takes the body's unfitted brush and fits it here. The pelt, the fleece and the lion's skin
  // call this first and lay their own shapes over it, so they must pass on their brush unfitted.
  const Brush b = fitted(body, f);
  const Outline whole = closedCurve(
      "0.6 -1.5!, 1.15 -1.64, 1.56 -2.2, 1.44 -3.4, 1.1 -4.8, 1.5 -6.6, 1.75 -8.4!, 0 -8.7, -1.75 -8.4!, -1.5 -6.6, "
      "-1.1 -4.8, -1.3 -3.7, -1.34 -3!, -0.6 -2.86, 0.2 -2.3");
  b.form(whole, f.cloth, 0.18);
  folds(b, whole, f.cloth, 0.11,
        {"0.9 -1.7, 0.3 -2.9, -0.9 -3.7", "1.02 -1.7, 0.7 -3.2, -0.5 -4.5", "1.2 -1.8, 1.1 -3.4, 0.5 -4.6",
         "-0.8 -5, -1 -6.5, -1.26 -8.6", "-0.4 -5, -0.5 -6.5, -0.63 -8.6", "0 -5, 0.04 -6.5, 0 -8.6",
         "0.4 -5, 0.5 -6.5, 0.63 -8.6", "0.8 -5, 1 -6.5, 1.26 -8.6"});
  b.stroke("0.62 -1.58, 0.24 -2.34, -0.58 -2.92, -1.3 -3.05", 0.06, 0.08, 0.06, f.trim.light);
  b.inside(whole, closedCurve("-3 -8.35!, 0 -8.5, 3 -8.35!, 3 -8.1!, 0 -8.25, -3 -8.1!"), f.trim.light);
  belt(b, tone::kLeather);
  pin(b, f, 0.92, -1.68);
}

void cloakBehind(const Brush& body, const Figure& f) {
  const Brush b = fitted(body, f);
  // Uses the same cloth as the skirt under the cuirass. It is the `behind` side of that dress, so
  // it does not belong in `cuirass` itself, which draws what lies before the body.
  b.form(
      "0 -1.2, 0.9 -1.46, 1.8 -1.9, 2.05 -3.6, 2.1 -7, 2.6 -12!, -2.4 -12!, -2.05 -7, -1.95 -3.6, -1.8 -1.9, -0.9 "
      "-1.46",
      f.cloth, 0.2);
  b.both([&](const Brush& s) { s.stroke("-1.7 -2.2, -1.8 -6, -2.1 -12", 0.04, 0.12, 0.04, f.cloth.shade); });
}
void cuirass(const Brush& body, const Figure& f) {
  const Brush b = fitted(body, f);
  b.form(symmetric("0 -5, 1.1 -5, 1.45 -6.8, 1.55 -8.5!, 0 -8.7"), f.cloth, 0.16);
  // Nine strips fan out from the waist: the outermost starts at x 1.12 and ends near 1.43, and its
  // lower end is 0.16 higher than the middle one's. The tip has no corner mark, unlike the other
  // four points.
  for (int i = -4; i <= 4; ++i) {  // strips of leather
    const double x = i * 0.28, y = -7.4 + std::abs(i) * 0.04;
    b.form({{x - 0.13, -5.3, kCorner},
            {x + 0.13, -5.3, kCorner},
            {x * 1.28 + 0.15, y, kCorner},
            {x * 1.28, y - 0.14},
            {x * 1.28 - 0.15, y, kCorner}},
           tone::kLeather, 0.06);
    b.disc(x * 1.25, y + 0.2, 0.07, tone::kGold.light);
  }
  // The bronze comes after the strips, so that its lower edge, at -5.85 in the middle, hides where
  // they begin.
  b.form(
      symmetric("0 -2.12, 0.5 -1.98, 0.76 -1.56!, 1.1 -1.64!, 1.26 -2.2, 1.42 -2.9, 1.3 -3.8, 1.06 -4.9, 1.14 -5.4!, "
                "0.5 -5.75, 0 -5.85"),
      tone::kBronze, 0.18);
  // Strokes that end at x 0 meet their mirror images there, so the neckline, the lower rim and the
  // line across the belly run through without a gap.
  b.both([&](const Brush& s) {
    const Color line = tone::kBronze.shade, gold = tone::kGold.light;
    s.stroke("-1.28 -2.8, -1.04 -3.3, -0.5 -3.42, -0.06 -3.2", 0.03, 0.11, 0.03, line);
    s.stroke("-0.76 -3.7, -0.5 -4.3, -0.55 -5.3", 0.02, 0.07, 0.02, line);
    s.stroke("-0.5 -4.32, 0 -4.38", 0.02, 0.06, 0.05, line);
    s.stroke("-0.34 -2.5, -0.62 -2.34, -0.82 -2.56, -0.62 -2.76, -0.5 -2.6", 0.03, 0.07, 0.02, line);
    s.stroke("-0.74 -1.62, -0.5 -2.04, 0 -2.18", 0.06, 0.09, 0.09, gold);
    s.stroke("-1.12 -5.4, -0.5 -5.72, 0 -5.82", 0.06, 0.1, 0.1, gold);
    s.form("-0.74 -1.5!, -1.1 -1.58!, -1 -2.5!, -0.8 -2.5!", tone::kGold, 0.05);
    s.disc(-0.9, -2.32, 0.06, tone::kGold.shade);
  });
  // This line lies on the axis itself, so it is drawn once, outside `both`.
  b.stroke("0 -2.3, 0 -3.3, 0 -5.5", 0.02, 0.07, 0.02, tone::kBronze.shade);
}

void robe(const Brush& body, const Figure& f) {  // wide, with long sleeves
  const Brush b = fitted(body, f);
  // One piece from neck to hem, without a belt. No sleeves are drawn here; the `true` in kRobe
  // marks the dress as one that covers the arms.
  const Outline whole = symmetric("0 -1.7, 0.5 -1.55, 1.1 -1.6, 1.7 -1.95, 1.95 -3, 1.9 -5, 2 -8, 2.3 -12, 0 -12");
  b.form(whole, f.cloth, 0.2);
  b.both([&](const Brush& s) {
    folds(s, whole, f.cloth, 0.15,
          {"-0.7 -1.7, -0.35 -3, 0 -3.6", "-1.1 -1.8, -0.9 -4, -0.35 -5.4", "-1.5 -2.4, -1.4 -6, -1.7 -12",
           "-0.6 -5.5, -0.7 -8, -0.9 -12"});
  });
}

void pelt(const Brush& body, const Figure& f) {  // a leopard's skin over one shoulder
  // The tunic hangs from the shoulder on the picture's right, and the skin crosses from the other
  // one, over the chest that the tunic leaves bare.
  tunic(body, f);
  const Brush b = fitted(body, f);
  const Tone fur{hex(0xE0A850), hex(0xA8702E)};
  const Outline skin =
      closedCurve("-0.7 -1.48!, -1.3 -1.66, -1.6 -2.3, -1.1 -3.3, 0 -4.6, 1.15 -5.2!, 1.05 -4.3, 0.1 -3.5, -0.55 -2.5");
  b.form(skin, fur, 0.12);
  // The spots are clipped to the skin, so one near its edge is cut off there and does not spill
  // onto the tunic.
  for (const Knot& k :
       Knots("-1.1 -2.1, -0.8 -2.6, -1.1 -2.7, -0.5 -3.2, -0.75 -3.4, 0 -3.9, -0.2 -4.1, 0.5 -4.4, 0.85 -4.7, "
             "-1.35 -2.3, -0.85 -2, -0.3 -3.6, 0.25 -4.2"))
    b.inside(skin, oval(k.x, k.y, 0.085, 0.08, 30), hex(0x5A3418));
}

void fleece(const Brush& b, const Figure& f) {  // of gold, with the ram's head
  // Only the tunic is fitted. The wool and the ram's head use the plain brush, so they keep their
  // shape and place for both builds.
  tunic(b, f);
  const Tone wool(hex(0xF8D878), hex(0xC08C34));
  const Knots tufts(
      "-1.75 -2.1, -1.35 -1.75, -1.9 -2.75, -1.5 -3.3, -0.95 -2, -0.5 -2.75, -0.9 -3.6, 0.05 -3.2, -0.2 -4.1, "
      "0.6 -3.75, 0.5 -4.6, 1.15 -4.3, 1.25 -5, -1.1 -2.75, -0.4 -3.4, 0.4 -4.1");
  // Two passes are needed. Light ovals, smaller by 0.07 each way, go over the tufts once these are
  // all laid; in a single loop the rim of a later tuft would cut across the light middle of an
  // earlier one.
  for (const Knot& t : tufts) b.form(oval(t.x, t.y, 0.47, 0.44), wool, 0.09);
  for (const Knot& t : tufts) {
    b.fill(oval(t.x - 0.04, t.y + 0.03, 0.4, 0.37), wool.light);
    b.stroke({{t.x + 0.23, t.y - 0.05}, {t.x, t.y - 0.23}, {t.x - 0.26, t.y - 0.05}}, 0.01, 0.05, 0.01, wool.shade);
  }
  // The head has its own origin, tilt and scale, so `both` mirrors the horns and eyes about the
  // tilted head and not about the body.
  const Brush ram = b.at(-1.15, -2.4, 8, 0.92);
  ram.form("0 0.42, 0.3 0.3, 0.34 -0.1, 0.2 -0.6, 0 -0.72, -0.2 -0.6, -0.34 -0.1, -0.3 0.3",
           Tone(hex(0xFBE8B0), hex(0xC89C50)), 0.07);
  ram.both([&](const Brush& s) {
    s.form(strand("-0.16 0.3, -0.55 0.42, -0.75 0.05, -0.52 -0.22, -0.4 0.02", 0.26, 0.2, 0.04), tone::kHorn, 0.05);
    s.fill(oval(-0.17, 0.02, 0.055, 0.045), hex(0x3A2418));
    s.stroke("-0.12 -0.52, -0.03 -0.58", 0.03, 0.035, 0.02, hex(0x6A4424));
  });
}

void lionSkin(const Brush& body, const Figure& f) {  // worn as a cloak, its paws tied on the chest
  tunic(body, f);
  const Brush b = fitted(body, f);
  const Tone fur(hex(0xD8A048), hex(0x9C6A2C));
  b.both([&](const Brush& s) {
    s.form(
        "-0.5 -1.42!, -1.3 -1.6, -1.75 -2.1, -1.78 -3.2, -1.5 -4!, -1.2 -3, -0.75 -2.45, -0.1 -2.75, 0.05 -2.45, -0.35 "
        "-1.9",
        fur, 0.12);
  });
  // The paws use the unfitted brush, so claws and knot are not widened on a man. Each paw starts
  // on one side and ends on the other, which makes the pair cross below the neck.
  body.both([&](const Brush& s) {
    s.form(strand("-0.7 -2.1, -0.2 -2.5, 0.12 -2.9, 0.3 -3.35", 0.5, 0.44, 0.36), fur, 0.08);
    s.form("0.08 -3.3, 0.06 -3.62, 0.3 -3.78, 0.56 -3.64, 0.54 -3.3", fur, 0.06);
    for (const double x : {0.16, 0.31, 0.46})
      s.fill({{x - 0.045, -3.62, kCorner}, {x + 0.045, -3.62, kCorner}, {x + 0.01, -3.86, kCorner}}, hex(0xFBF6EA));
  });
  // The knot comes last because it hides the crossing of the paws.
  body.ball(0, -2.62, 0.25, fur);
}

void fishScales(const Brush& b, const Outline& whole, const Tone& t, double top, double low) {
  b.form(whole, t, 0.18);
  // Stops before a row would reach `low`: from -5.2 to -10 there are 12 rows, the last at -9.6.
  for (int row = 0; top - row * 0.4 > low; ++row)
    for (int i = -4; i <= 4; ++i) {
      // Odd rows shift by half a step, 0.23, so their scales sit between those above. Nine to a
      // row reach past the widest outline in use, 1.55, and clipping trims the rest.
      const double x = (i + (row % 2 ? 0.5 : 0)) * 0.46, y = top - row * 0.4;
      const Knots edge{{x - 0.22, y}, {x - 0.14, y - 0.2}, {x, y - 0.27}, {x + 0.14, y - 0.2}, {x + 0.22, y}};
      b.inside(whole, strand(edge, 0.03, 0.05, 0.03), t.shade);
    }
}
void scales(const Brush& body, const Figure& f) {  // a fish from the waist down
  const Brush b = fitted(body, f);
  fishScales(b, symmetric("0 -4.5, 0.7 -4.7, 1.08 -5.1, 1.44 -6.3, 1.55 -7.6, 1.25 -10, 1.15 -12, 0 -12"), f.cloth,
             -5.2, -10);
  b.stroke("-1.06 -5.05, -0.6 -4.62, 0 -4.45, 0.6 -4.62, 1.06 -5.05", 0.08, 0.14, 0.08, f.trim.light);
  // A man's chest stays bare; for a woman a second, separate piece of scales follows, with its own
  // border and a bead.
  if (f.build == Build::kMan) return;
  fishScales(b, symmetric("0 -2.75, 0.5 -2.52, 1.05 -2.4, 1.42 -2.55!, 1.36 -3.2, 1.22 -3.85!, 0.6 -3.8, 0 -3.7"),
             f.cloth, -2.6, -4);
  b.stroke("-1.42 -2.55, -1.05 -2.42, -0.5 -2.54, 0 -2.77, 0.5 -2.54, 1.05 -2.42, 1.42 -2.55", 0.06, 0.1, 0.06,
           f.trim.light);
  b.ball(0, -2.78, 0.17, tone::kMarble);
}

}  // namespace

namespace dress {
// The order is behind, before, sleeves. A null side has nothing to draw.
const Part kChiton{nullptr, chiton}, kPeplos{nullptr, peplos}, kHimation{nullptr, himation}, kTunic{nullptr, tunic},
    kCuirass{cloakBehind, cuirass}, kLionSkin{nullptr, lionSkin}, kRobe{nullptr, robe, true}, kFleece{nullptr, fleece},
    kPelt{nullptr, pelt}, kScales{nullptr, scales};
}

}  // namespace scenes
