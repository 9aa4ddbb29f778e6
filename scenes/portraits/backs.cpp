// What stands behind gods, and the little that lies before them: wings, halos, waves, winds.
#include <cmath>

#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

// drawWing knows only the left wing; both() draws it a second time, mirrored. The dark and brown
// wings differ in their tones alone.
void wings(const Brush& b, const Figure&) {
  b.both([&](const Brush& s) { drawWing(s, Tone(hex(0xF4EFE2), hex(0xB4BCC6))); });
}
void darkWings(const Brush& b, const Figure&) {
  b.both([&](const Brush& s) { drawWing(s, Tone(hex(0x4C4660), hex(0x2C2840))); });
}
void brownWings(const Brush& b, const Figure&) {
  b.both([&](const Brush& s) { drawWing(s, Tone(hex(0xB08458), hex(0x6C4A34))); });
}
void dreamWings(const Brush& b, const Figure& f) {  // a butterfly's
  const Tone upper(mix(f.trim.light, Color{1, 1, 1}, 0.2f), f.trim.shade), lower(f.trim.shade);
  b.both([&](const Brush& s) {
    // The lower wing comes first, so that the upper one overlaps it.
    s.form("-0.5 -2.2!, -1 -4, -2.2 -5.2, -3.3 -4.6, -3.3 -3.2, -2.2 -2.2", lower, 0.12);
    const Outline wing =
        closedCurve("-0.5 -2!, -0.95 -0.2, -1.9 1.45, -3.3 1.9, -3.9 1.1, -3.7 -0.6, -2.6 -2.1, -1.2 -2.6");
    s.form(wing, upper, 0.14);
    // Veins run from the wing's root to four points near its rim. The middle point lies halfway,
    // moved 0.1 to the left to bend the vein: for the tip (-3.2, 1.4) it is (-2, -0.3).
    for (const auto& [x, y] : {std::pair{-3.2, 1.4}, {-3.4, 0.2}, {-2.8, -1.2}, {-2, 0.9}})
      s.inside(wing, strand({{-0.6, -2}, {(x - 0.6) / 2 - 0.1, (y - 2) / 2}, {x, y}}, 0.08, 0.06, 0.02), f.trim.shade);
    // The eye spot is three ovals painted over one another, so they must go from the largest to
    // the smallest.
    s.fill(oval(-2.55, 0.65, 0.42, 0.5, 30), f.trim.shade), s.fill(oval(-2.55, 0.65, 0.28, 0.34, 30), hex(0xFDFBF0)),
        s.fill(oval(-2.5, 0.66, 0.15, 0.19, 30), hex(0x3C4C84));
    s.fill(oval(-1.5, 0.05, 0.2, 0.26, 30), hex(0xFDFBF0)), s.fill(oval(-2.4, -3.9, 0.26, 0.3), upper.light);
  });
}
void starCloak(const Brush& b, const Figure& f) {  // night itself, spread over her head
  // One closed band: up the outer edge on the left, over the head and down on the right, then back
  // along the inner edge. It stays open at the bottom.
  const Outline cloak = closedCurve(
      "-1.85 -6.3!, -2.7 -5.6, -3.3 -4, -3.5 -1.4, -2.9 1.2, -1.6 2.4, 0 2.8, 1.6 2.4, 2.9 1.2, 3.5 -1.4, 3.3 -4, 2.7 "
      "-5.6, 1.85 -6.3!, 2.4 -4.9, 2.65 -3.2, 2.5 -0.9, 1.85 0.7, 1.1 1.5, 0 1.85, -1.1 1.5, -1.85 0.7, -2.5 -0.9, "
      "-2.65 -3.2, -2.4 -4.9");
  b.form(cloak, f.cloth, 0.14);
  for (int i = 0; i < 110; ++i) {
    // Fractions of multiples of two irrational numbers scatter the stars evenly and give the same
    // sky in every drawing. Star 1 lands near (0.78, -1.44). Every fifth star is twice as large,
    // and what falls outside the cloak is cut off.
    const double x = -3.3 + 6.6 * std::fmod(i * 0.618034, 1), y = 2.7 - 10 * std::fmod(i * 0.414214, 1);
    b.inside(cloak, oval(x, y, i % 5 ? 0.035 : 0.07, i % 5 ? 0.035 : 0.07), hex(0xFDFBF0));
  }
}
void gusts(const Brush& b, const Figure&) {
  const Color c = hex(0xFDFDFA);
  // The list takes its type from the first tuple, so its whole numbers are written as 1. to make
  // them doubles; an int there could not hold 0.8 or 0.9. The last value mirrors a gust when it is
  // -1.
  for (const auto& [x, y, size, side] : {std::tuple{0.9, -2.3, 1., 1.}, {0.6, -3.1, 0.8, 1.}, {-0.9, -2.7, 0.9, -1.}}) {
    const Brush s = b.at(x, y, 0, size).stretched(side, 1);
    s.stroke("-1.3 -0.15, -0.3 0.12, 0.6 0, 1.05 0.35, 0.75 0.72, 0.42 0.5, 0.6 0.3", 0.02, 0.15, 0.04, c);
    s.stroke("-0.8 -0.4, 0.2 -0.2, 1.1 -0.32", 0.02, 0.1, 0.02, c);
  }
}
void rainbow(const Brush& b, const Figure&) {
  static constexpr std::uint32_t kBows[] = {0xD8584A, 0xEE9A4C, 0xF4D264, 0x7CB266, 0x4C9CCB, 0x8A68B4};
  // Each bow is 0.31 wide but only 0.3 further in than the last, so no gap shows between them.
  for (int i = 0; i < 6; ++i) b.ring(0, -1.2, 3.9 - 0.3 * i, 0.31, hex(kBows[i]));
}
void peacock(const Brush& b, const Figure&) {
  // The long feathers come first and the short ones cover their lower parts. The long row is
  // turned by half a step, 7.5 degrees, to show in the gaps.
  for (const int odd : {1, 0})
    for (int i = -5; i <= 5; ++i) {
      const double length = odd ? 3.9 : 3.2;
      const Brush s = b.at(0, -1.2, -(i + (odd ? 0.5 : 0)) * 15);
      // The shifted row has one feather fewer: without this it would reach from 67.5 to -82.5
      // degrees and hang to one side, while now it ends at -67.5.
      if (odd && i == 5) continue;
      s.form({{-0.08, 0, kCorner}, {-0.36, length - 0.6}, {0, length}, {0.36, length - 0.6}, {0.08, 0, kCorner}},
             Tone(hex(0x3C9488), hex(0x24665E)), 0.07);
      s.fill(oval(0, length - 0.5, 0.23, 0.3), hex(0xE2B24A)), s.fill(oval(0, length - 0.53, 0.15, 0.2), hex(0x246E96));
      s.fill(oval(0, length - 0.57, 0.08, 0.11), hex(0x1C2A48));
    }
}
void shell(const Brush& b, const Figure&) {
  const Tone t(hex(0xF8C8B4), hex(0xD8907C));
  for (const int odd : {0, 1})
    for (int i = 5; i >= -5; --i) {
      // Even ribs are laid first and the paler odd ones over them. The bit test also works for
      // negative ribs, where -3 % 2 would be -1 and never equal 1.
      if ((i & 1) != odd) continue;
      const Brush s = b.at(0, -3.4, -i * 14.5);
      s.form("-0.1 0!, -0.7 4.5, -0.36 5, 0 5.12, 0.36 5, 0.7 4.5, 0.1 0!",
             odd ? Tone(hex(0xFCDCCC), hex(0xE4A490)) : t, 0.13);
      s.stroke("0 1, 0 4.7", 0.02, 0.07, 0.02, t.shade.fade(0.6f));
    }
}
void sunBehind(const Brush& b, const Figure& f) {
  for (int i = 0; i < 24; ++i) {
    const Brush s = b.at(0, 0.1, i * 15);
    s.fill({{-0.2, 1.75, kCorner}, {0, i % 2 ? 2.5 : 3.1, kCorner}, {0.2, 1.75, kCorner}}, f.trim.light);
  }
  // Drawn after the rays to hide their feet, which start at 1.75, inside the radius of 1.85.
  b.disc(0, 0.1, 1.85, Fill(hex(0xFFF0C0), hex(0xF4CC60)));
}
void moonBehind(const Brush& b, const Figure&) {
  b.disc(0, 0.15, 2.05, Fill(hex(0xFDFBF0), hex(0xDCE4EC)));
  // Nothing clips these spots, so each must fit within the disc by its own place and radius.
  for (const auto& [x, y, r] : {std::tuple{-1.3, 0.9, 0.24}, {1.4, 0.4, 0.3}, {-1.5, -0.2, 0.16}, {0.9, 1.5, 0.18}})
    b.disc(x, y, r, hex(0xCFD8E2));
}
void sphere(const Brush& b, const Figure&) {  // the heavens, on the shoulders
  const Tone t{hex(0x4C8CC0), hex(0x245C90)};
  b.form(oval(0, 1.6, 2.5, 2.5), t, 0.5);
  b.ring(0, 1.6, 2.5, 0.1, hex(0xE2B24A));
  for (const double k : {0.35, 0.8}) {
    b.both([&](const Brush& s) {
      // The curve joins the globe's top and bottom, 1.6 plus and minus 2.5; its mirror image
      // closes the meridian.
      s.stroke({{0, 4.1}, {-2.5 * k, 2.9}, {-2.5 * k, 0.3}, {0, -0.9}}, 0.03, 0.06, 0.03, hex(0xBCDCEC));
    });
  }
  b.stroke("-2.4 2.2, 0 1.7, 2.4 2.2", 0.05, 0.1, 0.05, hex(0xE2B24A));
  for (const auto& [x, y] : {std::pair{-1.2, 3}, {0.7, 3.3}, {1.6, 2.7}, {-0.4, 2.4}, {-1.7, 1.6}, {1.9, 1.5}})
    b.disc(x, y, 0.08, hex(0xFDFBF0));
}
void wavesBehind(const Brush& b, const Figure&) {
  b.both([&](const Brush& s) {
    const Tone t{hex(0x54AECB), hex(0x2A7CA4)};
    // The outline ends at x = 0, where the mirrored half meets it.
    s.form("-5 -6!, -5 -1, -3.4 0.4, -2.1 0.3, -1.7 -0.5, -2.2 -0.9!, -2.3 -0.4, -3 -0.6, -2.6 -2, -1 -3.4, 0 -6!", t,
           0.14);
    s.stroke("-4.4 -1, -3.2 0.05, -2.1 0.1", 0.02, 0.1, 0.04, hex(0xF2F8F8));
  });
}

}  // namespace

// The wing on the picture's left: long feathers from its arm down and out, shorter ones over them.
void drawWing(const Brush& b, const Tone& t) {
  const Tone light(mix(t.light, Color{1, 1, 1}, 0.35f), t.shade);
  const auto row = [&](int count, double length, double width, const Tone& tone) {
    // Counts down from the shoulder to the wrist, so the feathers nearer the wrist lie on top, and
    // draws count + 1 of them. At the shoulder a feather has 58 percent of the full length: 3.9
    // becomes about 2.26.
    for (int i = count; i >= 0; --i) {
      const double k = double(i) / count;  // 0 at the wing's wrist, 1 at the shoulder
      const Brush s = b.at(-2 + 1.1 * k, 0.62 - 2.7 * k, 58 + 112 * k);
      const double l = length * (1 - 0.42 * k);
      s.form({{-width * 0.5, -0.1, kCorner},
              {-width * 0.62, l * 0.6},
              {0, l, kCorner},
              {width * 0.6, l * 0.62},
              {width * 0.5, -0.1, kCorner}},
             tone, 0.09);
      s.stroke({{0, l * 0.3}, {0.02, l * 0.9}}, 0.015, 0.04, 0.01, t.shade);
    }
  };
  // From the longest row to the shortest, so that each covers the roots of the one before; the arm
  // then hides those of the last.
  row(10, 3.9, 0.62, t), row(9, 2.3, 0.56, light), row(8, 1.15, 0.5, light);
  b.form(strand("-0.7 -2.3, -1.25 -1, -1.7 0.35, -2.15 0.8, -2.6 0.75", 0.6, 0.62, 0.3), light, 0.1);
}

namespace back {
// A Part takes up to two drawing functions here. The gusts leave the first one null and come
// second, since they lie before the god and not behind.
const Part kWings{wings}, kDarkWings{darkWings}, kBrownWings{brownWings}, kDreamWings{dreamWings},
    kStarCloak{starCloak}, kGusts{nullptr, gusts}, kRainbow{rainbow}, kPeacock{peacock}, kShell{shell}, kSun{sunBehind},
    kMoon{moonBehind}, kSphere{sphere}, kWaves{wavesBehind};
}

}  // namespace scenes
