// What gods hold. The hand is at (0, 0); a staff reaches up to about 3.6 and down out of the picture.
#include <cmath>

#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

void shaft(const Brush& b, const Tone& t, double high, double width = 0.2) {
  b.form({{-width / 2, high, kCorner}, {width / 2, high, kCorner}, {width / 2, -9, kCorner}, {-width / 2, -9, kCorner}},
         t, 0.06);
}
void flameAt(const Brush& b, double x, double y, double size) {
  const Brush s = b.at(x, y, 0, size);
  s.fill("0 -0.1, 0.42 0.2, 0.4 0.65, 0.2 1, 0.16 1.45!, -0.12 1.1, -0.32 1.2!, -0.44 0.6, -0.4 0.2",
         Fill(hex(0xF08A3C), hex(0xD8502C)));
  s.fill("0 -0.05, 0.27 0.18, 0.22 0.55, 0.04 0.98!, -0.22 0.6, -0.27 0.18", Fill(hex(0xFBD268), hex(0xF4A444)));
  s.fill(oval(0, 0.2, 0.12, 0.2), hex(0xFFF6D8));
}

void trident(const Brush& b, const Figure&) {
  shaft(b, tone::kGold, 2.5);
  b.form(
      "-0.62 3.55!, -0.74 2.95!, -0.68 2.3, -0.3 1.98, 0 1.95, 0.3 1.98, 0.68 2.3, 0.74 2.95!, 0.62 3.55!, 0.44 2.95!, "
      "0.42 2.5, 0.12 2.24!, 0.12 3.1!, 0.2 3.1!, 0 3.9!, -0.2 3.1!, -0.12 3.1!, -0.12 2.24!, -0.42 2.5, -0.44 2.95!",
      tone::kGold, 0.06);
  b.ball(0, 1.9, 0.17, tone::kGold);
}
void bident(const Brush& b, const Figure&) {
  const Tone dark{hex(0x6C6480), hex(0x403A54)};
  shaft(b, dark, 2.3);
  b.form(
      "-0.42 3.9!, -0.58 3.2, -0.6 2.5, -0.3 2.05, 0 1.98, 0.3 2.05, 0.6 2.5, 0.58 3.2, 0.42 3.9!, 0.32 3.1, 0.32 "
      "2.62, 0 2.34, -0.32 2.62, -0.32 3.1",
      tone::kGold, 0.06);
  b.ball(0, 1.95, 0.17, tone::kGold);
}
void spear(const Brush& b, const Figure&) {
  shaft(b, tone::kWood, 2.9, 0.16);
  b.form("0 4.1!, 0.24 3.3, 0.09 2.75!, -0.09 2.75!, -0.24 3.3", tone::kSilver, 0.09);
  b.form("-0.12 2.85!, 0.12 2.85!, 0.12 2.6!, -0.12 2.6!", tone::kGold, 0.04);
}
void thunderbolt(const Brush& b, const Figure&) {
  b.glow(0, 0.3, 1.5, hex(0xFFF2B8).fade(0.5f));
  b.form("0.36 2.1!, -0.56 0.16!, -0.08 0.2!, -0.42 -1.6!, 0.56 0.5!, 0.1 0.46!", Tone(hex(0xFFE27A), hex(0xE8A83C)),
         0.09);
}
void caduceus(const Brush& b, const Figure&) {
  shaft(b, tone::kGold, 3.3, 0.15);
  b.both([&](const Brush& s) {
    for (int i = 2; i >= 0; --i)
      s.form({{-0.05, 2.95 - 0.1 * i, kCorner},
              {-0.5, 3.2 - 0.17 * i},
              {-1.1 + 0.16 * i, 3.35 - 0.32 * i, kCorner},
              {-0.5, 2.92 - 0.2 * i},
              {-0.05, 2.75 - 0.1 * i, kCorner}},
             tone::kMarble, 0.05);
  });
  b.stroke("0 0.6, 0.4 0.95, 0 1.35, -0.42 1.75, 0 2.15, 0.34 2.45, 0.2 2.72", 0.06, 0.14, 0.1, hex(0x5C9460));
  b.stroke("0 0.6, -0.4 0.95, 0 1.35, 0.42 1.75, 0 2.15, -0.34 2.45, -0.2 2.72", 0.06, 0.14, 0.1, hex(0x3E7C94));
  b.ball(0, 3.35, 0.18, tone::kGold);
}
void lyre(const Brush& b, const Figure&) {
  b.both([&](const Brush& s) {
    s.form(strand("-0.2 0.25, -0.72 0.6, -0.6 1.3, -0.5 1.75, -0.82 2.15", 0.3, 0.24, 0.13), tone::kGold, 0.06);
  });
  b.form("-0.62 0.5, 0 0.62, 0.62 0.5, 0.5 0.12, 0 -0.02, -0.5 0.12", tone::kGold, 0.08);
  b.form("-0.72 1.76!, 0.72 1.76!, 0.72 1.6!, -0.72 1.6!", tone::kGold, 0.05);
  for (const double x : {-0.27, -0.09, 0.09, 0.27}) b.line({{x, 0.55}, {x, 1.65}}, 0.035, hex(0xFDFBF0));
}
void bow(const Brush& b, const Figure& f) {
  b.line("-0.35 2.35, -0.38 0, -0.35 -2.35", 0.035, hex(0xFDFBF0));
  b.form(strand("-0.42 2.5, -0.15 2.1, 0.35 1.2, 0.05 0, 0.35 -1.2, -0.15 -2.1, -0.42 -2.5", 0.08, 0.24, 0.08), f.trim,
         0.06);
}
void club(const Brush& b, const Figure&) {
  b.form("-0.13 -0.6, 0.13 -0.6, 0.2 0.6, 0.42 1.9, 0.36 2.6, 0 2.8, -0.36 2.6, -0.42 1.9, -0.2 0.6", tone::kWood,
         0.13);
  for (const auto& [x, y] : {std::pair{-0.12, 2.2}, {0.14, 1.8}, {-0.1, 1.4}, {0.1, 2.4}})
    b.ball(x, y, 0.08, Tone(hex(0x7C4C2A), hex(0x54301C)));
}
void hammer(const Brush& b, const Figure&) {
  b.form("-0.1 1.9!, 0.1 1.9!, 0.1 -0.8!, -0.1 -0.8!", tone::kWood, 0.06);
  b.form("-0.72 2.15!, 0.62 2.15!, 0.74 1.85, 0.62 1.4!, -0.72 1.4!", Tone(hex(0x8C98A4), hex(0x56626E)), 0.12);
}
void torch(const Brush& b, const Figure&) {
  b.glow(0, 1.7, 1.5, hex(0xFFDC8C).fade(0.5f));
  b.form("-0.1 -1.4!, 0.1 -1.4!, 0.24 1!, -0.24 1!", tone::kWood, 0.08);
  b.form("-0.3 1.12!, 0.3 1.12!, 0.24 0.8!, -0.24 0.8!", tone::kGold, 0.06);
  flameAt(b, 0, 1.2, 0.95);
}
void scalesOf(const Brush& b, const Figure&) {
  b.line("0 0, 0 1.9", 0.09, tone::kGold.shade);
  b.form(strand("-0.95 1.62, 0 1.82, 0.95 1.62", 0.09, 0.17, 0.09), tone::kGold, 0.05);
  b.ball(0, 1.95, 0.15, tone::kGold);
  b.both([&](const Brush& s) {
    s.line("-0.92 1.6, -1.28 0.72", 0.03, tone::kGold.shade), s.line("-0.92 1.6, -0.56 0.72", 0.03, tone::kGold.shade);
    s.form("-1.36 0.74!, -0.48 0.74!, -0.66 0.46, -0.92 0.38, -1.18 0.46", tone::kGold, 0.06);
  });
}
void sword(const Brush& b, const Figure&) {
  b.form("0 3.2!, 0.2 2.6, 0.14 1.6, 0.18 0.42!, -0.18 0.42!, -0.14 1.6, -0.2 2.6", tone::kSilver, 0.1);
  b.form("-0.46 0.46!, 0.46 0.46!, 0.4 0.28!, -0.4 0.28!", tone::kGold, 0.05);
  b.form("-0.09 0.3!, 0.09 0.3!, 0.09 -0.4!, -0.09 -0.4!", tone::kWood, 0.05);
  b.ball(0, -0.48, 0.15, tone::kGold);
}
void axe(const Brush& b, const Figure&) {  // with two blades
  shaft(b, tone::kWood, 2.55, 0.17);
  b.both([&](const Brush& s) {
    s.form("-0.05 2.15!, -0.35 2.2, -0.72 2.62!, -0.9 1.9, -0.72 1.2!, -0.35 1.6, -0.05 1.66!", tone::kSilver, 0.08);
    s.stroke("-0.72 2.56, -0.86 1.9, -0.72 1.26", 0.02, 0.05, 0.02, hex(0xFDFEFF));
  });
  b.form("-0.14 2.3!, 0.14 2.3!, 0.14 1.52!, -0.14 1.52!", tone::kGold, 0.05);
}
void scroll(const Brush& b, const Figure&) {
  b.form("-0.58 1.85!, 0.58 1.85!, 0.58 0.25!, -0.58 0.25!", tone::kMarble, 0.08);
  for (const double y : {1.55, 1.3, 1.05, 0.8, 0.55}) b.line({{-0.38, y}, {0.38, y}}, 0.05, hex(0x8C7C6C));
  for (const double y : {1.9, 0.2}) b.form(oval(0, y, 0.74, 0.15), Tone(hex(0xE2D3B4), hex(0xA8906C)), 0.06);
}
void goblet(const Brush& b, const Figure& f) {
  b.form("-0.5 1.5!, 0.5 1.5!, 0.42 0.9, 0.1 0.62, 0.08 0.3, 0.32 0.12!, -0.32 0.12!, -0.08 0.3, -0.1 0.62, -0.42 0.9",
         tone::kGold, 0.09);
  b.fill(oval(0, 1.5, 0.5, 0.13), tone::kGold.shade),
      b.fill(oval(0, 1.48, 0.42, 0.09), f.god == God::Circe ? hex(0x74C46C) : hex(0x7A2444));
}
void sheaf(const Brush& b, const Figure&) {
  const Tone ear{hex(0xF0C860), hex(0xB4842E)};
  for (int i = -3; i <= 3; ++i) {
    const Brush s = b.at(0, -0.1, -i * 9.0);
    const double top = 1.75 - std::abs(i) * 0.07;
    s.line({{0, -0.7}, {0, top}}, 0.06, ear.shade);
    for (int k = 0; k < 4; ++k)
      for (const double side : {-1., 1.})
        s.form(oval(side * 0.09, top - 0.45 + 0.2 * k, 0.075, 0.14, -side * 25), ear, 0.04);
    s.form(oval(0, top + 0.35, 0.07, 0.16), ear, 0.04);
  }
}
void thyrsus(const Brush& b, const Figure&) {
  shaft(b, tone::kWood, 2.8, 0.15);
  b.form("0 3.9, 0.38 3.3, 0.34 2.8, 0 2.55, -0.34 2.8, -0.38 3.3", Tone(hex(0xB07840), hex(0x7A4C28)), 0.1);
  for (const double y : {2.85, 3.1, 3.35})
    b.stroke({{-0.34, y + 0.1}, {0, y - 0.06}, {0.34, y + 0.1}}, 0.02, 0.05, 0.02, hex(0x6A4024));
  const Tone leaf{hex(0x86A84E), hex(0x54763A)};
  b.both([&](const Brush& s) { s.form("0 2.6!, -0.4 2.75, -0.75 2.4!, -0.4 2.3", leaf, 0.05); });
}
void pipes(const Brush& hand, const Figure&) {
  const Brush b = hand.at(0, 0, 0, 0.85);
  const Tone reed{hex(0xE6C47C), hex(0xA87E42)};
  for (int i = 0; i < 7; ++i) {
    const double x = -0.66 + 0.22 * i;
    b.form({{x - 0.1, 1.55, kCorner},
            {x + 0.1, 1.55, kCorner},
            {x + 0.1, 0.1 + 0.15 * i, kCorner},
            {x - 0.1, 0.1 + 0.15 * i, kCorner}},
           reed, 0.05);
    b.fill(oval(x, 1.55, 0.1, 0.04), hex(0x54381E));
  }
  b.form("-0.8 1.35!, 0.8 1.35!, 0.8 1.15!, -0.8 1.15!", tone::kWood, 0.04);
}
void cornucopia(const Brush& b, const Figure&) {
  for (const auto& [x, y, c] : {std::tuple{-0.35, 1.5, 0xD8584AU},
                                {0.1, 1.72, 0xEE9A4CU},
                                {0.5, 1.5, 0x7CA24EU},
                                {0.1, 1.35, 0x8A4C8EU},
                                {-0.1, 1.6, 0xF4D264U}})
    b.ball(x, y, 0.26, Tone(c));
  b.form("-0.62 1.35!, 0.1 1.15, 0.72 1.3!, 0.6 0.6, 0.2 0, -0.4 -0.35!, -0.1 0.2, -0.4 0.8", tone::kGold, 0.1);
  for (const double t : {0.25, 0.6})
    b.stroke({{-0.45 + t * 0.4, 1 - t}, {0.1, 0.85 - t}, {0.6 - t * 0.3, 0.95 - t}}, 0.02, 0.05, 0.02,
             tone::kGold.shade);
}
void scythe(const Brush& b, const Figure&) {
  shaft(b, tone::kWood, 3.3, 0.17);
  b.form("-0.14 3.45!, 0.8 3.55, 1.7 3, 2 2.1!, 1.4 2.75, 0.7 3.05, -0.14 3!", tone::kSilver, 0.09);
}
void hourglass(const Brush& b, const Figure&) {
  b.fill(
      "-0.46 1.9!, 0.46 1.9!, 0.36 1.45, 0.07 1.1, 0.36 0.75, 0.46 0.3!, -0.46 0.3!, -0.36 0.75, -0.07 1.1, -0.36 1.45",
      hex(0xDCF0F4).fade(0.85f));
  b.fill("-0.33 1.5!, 0.33 1.5!, 0.04 1.12!, -0.04 1.12!", tone::kGold.light);
  b.fill("0 0.75!, 0.4 0.32!, -0.4 0.32!", tone::kGold.light);
  for (const double y : {1.9, 0.16})
    b.form({{-0.62, y + 0.16, kCorner}, {0.62, y + 0.16, kCorner}, {0.62, y, kCorner}, {-0.62, y, kCorner}},
           tone::kGold, 0.05);
  b.both([&](const Brush& s) { s.line("-0.54 0.3, -0.54 1.92", 0.07, tone::kGold.shade); });
}
void appleOf(const Brush& b, const Figure&) {
  b.form("0 1.02, 0.3 1.12, 0.56 0.82, 0.46 0.36, 0.14 0.14, 0 0.19, -0.14 0.14, -0.46 0.36, -0.56 0.82, -0.3 1.12",
         tone::kGold, 0.12);
  b.line("0 1, 0.08 1.32", 0.07, hex(0x704626));
  b.form("0.06 1.15!, 0.3 1.42, 0.6 1.35!, 0.36 1.14", Tone(hex(0x86A84E), hex(0x54763A)), 0.04);
  b.fill(oval(-0.24, 0.82, 0.08, 0.13, 25), hex(0xFFF2C4));
}
void pomegranate(const Brush& b, const Figure&) {
  const Tone red{hex(0xC8413C), hex(0x8A2432)};
  b.form("0 1.05, 0.5 0.95, 0.64 0.52, 0.4 0.1, 0 0, -0.4 0.1, -0.64 0.52, -0.5 0.95", red, 0.12);
  b.form("-0.2 0.98!, -0.28 1.35!, -0.08 1.18!, 0 1.4!, 0.08 1.18!, 0.28 1.35!, 0.2 0.98!", red, 0.05);
  b.fill("-0.1 0.82, 0.34 0.75, 0.4 0.4, 0.1 0.2, -0.16 0.4", hex(0xF4D8C0));
  for (const auto& [x, y] : {std::pair{0.02, 0.68}, {0.2, 0.66}, {0.08, 0.5}, {0.27, 0.5}, {0.14, 0.34}})
    b.ball(x, y, 0.08, red);
}
void conch(const Brush& b, const Figure&) {
  const Tone t{hex(0xFBE0C8), hex(0xD49878)};
  b.form("-0.9 2.05!, -0.3 1.9, 0.5 1.5, 0.72 0.9, 0.4 0.2, -0.1 0!, -0.35 0.6, -0.3 1.2", t, 0.1);
  b.fill("0.3 1.35, 0.56 0.9, 0.3 0.35, 0.08 0.3, 0.12 0.9", hex(0xE88870));
  for (const double k : {0., 0.25, 0.5})
    b.stroke({{-0.62 + k, 1.98 - k * 0.4}, {-0.42 + k, 1.7 - k * 0.5}, {-0.38 + k * 0.6, 1.4 - k}}, 0.02, 0.05, 0.02,
             t.shade);
}
void oar(const Brush& b, const Figure&) {
  shaft(b, tone::kWood, 2.2, 0.17);
  b.form("-0.1 2.1!, -0.36 2.8, -0.34 3.7, 0 3.95, 0.34 3.7, 0.36 2.8, 0.1 2.1!", tone::kWood, 0.1);
}
void lantern(const Brush& b, const Figure& f) {
  b.glow(0, -1, 1.6, f.iris.light.fade(0.6f));
  b.line("0 0, 0 -0.45", 0.06, tone::kBronze.shade);
  b.fill("-0.36 -0.6!, 0.36 -0.6!, 0.42 -1.4!, -0.42 -1.4!", mix(f.iris.light, Color{1, 1, 1}, 0.5f));
  b.both([&](const Brush& s) { s.line("-0.38 -0.6, -0.44 -1.4", 0.08, tone::kBronze.shade); });
  b.form("-0.5 -0.62!, 0.5 -0.62!, 0.16 -0.35, -0.16 -0.35", tone::kBronze, 0.05);
  b.form("-0.52 -1.4!, 0.52 -1.4!, 0.46 -1.56!, -0.46 -1.56!", tone::kBronze, 0.04);
}
void flask(const Brush& b, const Figure&) {
  b.fill("-0.13 1.75!, 0.13 1.75!, 0.14 1.15, 0.55 0.7, 0.5 0.2, 0.2 0!, -0.2 0!, -0.5 0.2, -0.55 0.7, -0.14 1.15",
         hex(0xDCF0E8).fade(0.9f));
  b.fill("-0.52 0.72, 0 0.66, 0.52 0.72, 0.48 0.22, 0.2 0.04!, -0.2 0.04!, -0.48 0.22",
         Fill(hex(0x74D08C), hex(0x2C9468)));
  b.disc(-0.15, 0.45, 0.07, hex(0xDCF8E0)), b.disc(0.12, 0.3, 0.05, hex(0xDCF8E0)),
      b.disc(0.08, 0.95, 0.05, hex(0x74D08C));
  b.form("-0.16 1.98!, 0.16 1.98!, 0.13 1.7!, -0.13 1.7!", tone::kWood, 0.04);
}
void spindle(const Brush& b, const Figure&) {
  b.line("0 -0.5, 0 2.2", 0.09, tone::kWood.shade);
  b.form("0 1.9, 0.36 1.2, 0 0.5, -0.36 1.2", tone::kMarble, 0.09);
  for (const double y : {0.95, 1.15, 1.35}) b.line({{-0.3, y - 0.06}, {0.3, y + 0.06}}, 0.04, hex(0xB8A898));
}
void globe(const Brush& b, const Figure&) {
  b.form(oval(0, 0.9, 0.85, 0.85), Tone(hex(0x3C7CB4), hex(0x1E4C84)), 0.2);
  b.ring(0, 0.9, 0.85, 0.07, tone::kGold.light);
  b.stroke("-0.8 0.7, 0 0.5, 0.8 0.98", 0.05, 0.09, 0.05, tone::kGold.light);
  for (const auto& [x, y] : {std::pair{-0.35, 1.25}, {0.1, 1.4}, {0.4, 1.1}, {0.05, 0.95}, {-0.3, 0.85}})
    b.disc(x, y, 0.055, hex(0xFDFBF0));
  b.line("-0.35 1.25, 0.1 1.4, 0.4 1.1, 0.05 0.95, -0.3 0.85", 0.02, hex(0xFDFBF0).fade(0.7f));
}
void pitcher(const Brush& b, const Figure&) {
  b.form(strand("0.3 1.5, 0.75 1.4, 0.7 0.85, 0.42 0.6", 0.1, 0.12, 0.1), tone::kGold, 0.04);
  b.form(
      "-0.42 1.86!, 0.26 1.74!, 0.2 1.35, 0.5 0.85, 0.36 0.2, 0.2 0.02!, -0.2 0.02!, -0.36 0.2, -0.5 0.85, -0.2 1.35",
      tone::kGold, 0.1);
}
void bowl(const Brush& b, const Figure&) {
  const Tone clay{hex(0xB07A54), hex(0x744A34)};
  b.form("-0.85 0.85!, 0.85 0.85!, 0.62 0.3, 0.25 0.06, -0.25 0.06, -0.62 0.3", clay, 0.1);
  b.fill(oval(0, 0.85, 0.85, 0.17), hex(0x4A3024));
}
void hearth(const Brush& b, const Figure&) {
  b.glow(0, 1.1, 1.7, hex(0xFFDC8C).fade(0.6f));
  b.form("-0.62 0.48!, 0.62 0.48!, 0.4 0.12, -0.4 0.12", tone::kBronze, 0.07);
  flameAt(b, 0, 0.5, 1.1);
}
void poppy(const Brush& b, const Figure&) {
  for (const double x : {-0.45, 0., 0.45}) {
    b.line({{x * 0.15, -0.8}, {x * 0.5, 0.4}, {x, 1.2 - std::abs(x) * 0.4}}, 0.05, hex(0x6A8A48));
    const Brush s = b.at(x, 1.3 - std::abs(x) * 0.4);
    const Tone red{hex(0xD8504A), hex(0x9A2E3A)};
    s.form(oval(-0.17, 0.06, 0.24, 0.22), red, 0.06), s.form(oval(0.17, 0.06, 0.24, 0.22), red, 0.06),
        s.form(oval(0, -0.08, 0.26, 0.2), red, 0.06);
    s.disc(0, 0.03, 0.08, hex(0x2C1C24));
  }
}
void threadBall(const Brush& b, const Figure&) {
  const Tone red{hex(0xD8584A), hex(0x9A3236)};
  b.ball(0, 0.6, 0.5, red);
  for (const double a : {-30., 0., 30.})
    b.at(0, 0.6, a).stroke("-0.45 0.08, 0 0.2, 0.45 0.08", 0.02, 0.05, 0.02, red.shade);
  b.line("0.4 0.35, 0.7 -0.3, 0.4 -1, 0.7 -2", 0.05, red.light);
}
void shield(const Brush& b, const Figure& f) {
  b.form(oval(0, 0, 1.5, 1.5), tone::kBronze, 0.2);
  b.ring(0, 0, 1.5, 0.2, tone::kGold.light);
  b.disc(0, 0, 1.2, f.cloth.light);
  drawEmblemOn(b, f.god, 0, 0, 0.85, tone::kGold.light);
}
void maskOf(const Brush& b, const Figure&) {
  b.form("0 1.7, 0.5 1.55, 0.58 0.9, 0.3 0.25, 0 0.1, -0.3 0.25, -0.58 0.9, -0.5 1.55", tone::kMarble, 0.1);
  b.both([&](const Brush& s) { s.fill("-0.42 1.1!, -0.26 1.2, -0.1 1.06!, -0.26 1.02", hex(0x3A3A54)); });
  b.fill("-0.24 0.62!, 0 0.55, 0.24 0.62!, 0 0.38", hex(0x3A3A54));
}

void owl(const Brush& b, const Figure&) {  // sits on the hand
  const Tone down(hex(0xD8C4A0), hex(0x9C8260)), dark(hex(0x9C7C54), hex(0x6C5238));
  b.form("0 1.95, 0.5 1.75, 0.66 1.1, 0.5 0.45, 0 0.2, -0.5 0.45, -0.66 1.1, -0.5 1.75", dark, 0.12);
  b.form("0 1.2, 0.34 1.05, 0.32 0.6, 0 0.35, -0.32 0.6, -0.34 1.05", down, 0.06);
  for (const auto& [x, y] : {std::pair{-0.12, 0.92}, {0.12, 0.92}, {0., 0.74}, {-0.12, 0.58}, {0.12, 0.58}})
    b.fill({{x - 0.07, y, kCorner}, {x, y - 0.1}, {x + 0.07, y, kCorner}}, dark.light);
  b.both([&](const Brush& s) {
    s.form("-0.46 1.75!, -0.55 2.12!, -0.2 1.92!", dark, 0.04);
    s.fill(oval(-0.23, 1.5, 0.25, 0.26), down.light), s.fill(oval(-0.22, 1.49, 0.15, 0.15), hex(0xF4C860)),
        s.fill(oval(-0.21, 1.49, 0.08, 0.08), hex(0x1C1A20));
    s.fill(oval(-0.16, 0.22, 0.07, 0.12), hex(0xE2B24A));
  });
  b.fill("-0.08 1.4!, 0.08 1.4!, 0 1.2!", hex(0xE2A03C));
}
void block(const Brush& b, const Figure&) {  // of marble, as towers are built from
  b.fill("-0.62 0.36!, 0.5 0.36!, 0.5 1.3!, -0.62 1.3!", tone::kMarble.light);
  b.fill("-0.62 0.36!, -0.92 0.62!, -0.92 1.56!, -0.62 1.3!", tone::kMarble.shade);
  b.fill("-0.62 1.3!, 0.5 1.3!, 0.2 1.56!, -0.92 1.56!", hex(0xFFFEFA));
  for (const double x : {-0.32, 0.2})
    b.fill({{x - 0.12, 0.58, kCorner}, {x - 0.12, 0.88}, {x, 1}, {x + 0.12, 0.88}, {x + 0.12, 0.58, kCorner}},
           hex(0x265CB0));
}
void scepter(const Brush& b, const Figure& f) {
  shaft(b, tone::kGold, 3, 0.14);
  b.form("0 3.75, 0.3 3.45, 0.2 3.05, 0 2.95, -0.2 3.05, -0.3 3.45", f.trim, 0.07);
  b.ball(0, 3.78, 0.12, tone::kMarble);
  b.form("-0.2 2.95!, 0.2 2.95!, 0.12 2.75!, -0.12 2.75!", tone::kGold, 0.04);
}
void starOf(const Brush& b, const Figure&) {
  b.glow(0, 1, 1.5, hex(0xFFF2B8).fade(0.7f));
  Knots tips;
  for (int i = 0; i < 16; ++i) {
    const double a = i * 22.5 * 0.0174533, far = i % 2 ? 0.26 : i % 4 ? 0.55 : 0.92;
    tips.push_back({std::sin(a) * far, 1 + std::cos(a) * far, kCorner});
  }
  b.form(closedCurve(tips), Tone(hex(0xFFF0B0), hex(0xF0C058)), 0.05);
}
void mirror(const Brush& b, const Figure&) {
  b.form("-0.08 0.6!, 0.08 0.6!, 0.1 -0.55!, -0.1 -0.55!", tone::kGold, 0.05);
  b.ball(0, -0.6, 0.13, tone::kGold);
  b.form(oval(0, 1.2, 0.66, 0.72), tone::kGold, 0.08);
  b.fill(oval(0, 1.2, 0.53, 0.59), Fill(hex(0xF2FAFC), hex(0xA8D4E4)));
  b.stroke("-0.3 1.25, -0.05 1.55", 0.04, 0.08, 0.04, Color{1, 1, 1});
}
void dagger(const Brush& b, const Figure&) {
  b.form("0 1.9!, 0.17 1.3, 0.13 0.42!, -0.13 0.42!, -0.17 1.3", tone::kSilver, 0.07);
  b.form("-0.34 0.44!, 0.34 0.44!, 0.28 0.3!, -0.28 0.3!", tone::kGold, 0.04);
  b.ball(0, -0.42, 0.13, tone::kGold);
}
void die(const Brush& hand, const Figure&) {
  const Brush b = hand.at(0.1, 0.04, 0, 0.84);
  b.fill("-0.6 0.3!, 0.55 0.3!, 0.55 1.35!, -0.6 1.35!", tone::kMarble.light);
  b.fill("-0.6 0.3!, -0.9 0.56!, -0.9 1.61!, -0.6 1.35!", tone::kMarble.shade);
  b.fill("-0.6 1.35!, 0.55 1.35!, 0.25 1.61!, -0.9 1.61!", hex(0xFFFEFA));
  for (const Knot& k : Knots("-0.3 1.08, 0.25 1.08, -0.02 0.83, -0.3 0.57, 0.25 0.57"))
    b.disc(k.x, k.y, 0.095, hex(0xB4502C));
  for (const Knot& k : Knots("-0.75 1.2, -0.75 0.78")) b.fill(oval(k.x, k.y, 0.055, 0.095), hex(0x8C3C28));
  b.fill(oval(-0.17, 1.48, 0.13, 0.055), hex(0xB4502C));
}
void heartArrow(const Brush& b, const Figure&) {
  b.line("0 -1.1, 0 2.2", 0.1, tone::kGold.shade);
  b.form("0 2.75!, 0.2 2.2!, -0.2 2.2!", tone::kGold, 0.05);
  for (const double y : {-0.95, -0.75})
    b.both([&](const Brush& s) { s.line({{0, y}, {-0.24, y - 0.22}}, 0.09, hex(0xFBF6EA)); });
  b.form("0 1.72!, 0.22 1.96, 0.52 1.94, 0.66 1.62, 0.5 1.2, 0 0.72!, -0.5 1.2, -0.66 1.62, -0.52 1.94, -0.22 1.96",
         Tone(hex(0xE0505C), hex(0xA42E44)), 0.1);
  b.fill(oval(0.36, 1.66, 0.1, 0.15, -25), hex(0xF8B4B0));
}
void sheep(const Brush& b, const Figure&) {
  const Tone wool(hex(0xFBF6EA), hex(0xC8BCB0)), face(hex(0x5C4840), hex(0x3A2C28));
  for (const auto& [x, y, r] :
       {std::tuple{-0.5, 0.55, 0.42}, {0.45, 0.5, 0.42}, {0., 0.45, 0.48}, {-0.3, 0.95, 0.42}, {0.3, 0.95, 0.42}})
    b.ball(x, y, r, wool);
  b.fill(oval(0, 0.7, 0.52, 0.42), wool.light);
  b.both([&](const Brush& s) { s.form("-0.2 1.2!, -0.55 1.32, -0.66 1.08!, -0.3 1", face, 0.04); });
  b.form("0 1.4, 0.26 1.28, 0.24 0.85, 0.1 0.55, 0 0.52, -0.1 0.55, -0.24 0.85, -0.26 1.28", face, 0.06);
  b.ball(0, 1.42, 0.2, wool);
  b.both([&](const Brush& s) { s.disc(-0.12, 1.05, 0.055, hex(0xFBF6EA)), s.disc(-0.11, 1.05, 0.028, hex(0x1C1A20)); });
}
void chain(const Brush& b, const Figure&) {  // broken, on the wrist of a raised fist
  const Tone iron(hex(0x9CA4AC), hex(0x5C646E));
  for (const auto& [x, y, a] : {std::tuple{0.38, -0.75, 20.}, {0.55, -1.08, -25.}, {0.5, -1.45, 15.}}) {
    const Brush s = b.at(x, y, a);
    s.form(withHole(oval(0, 0, 0.14, 0.24), oval(0, 0, 0.06, 0.15)), iron, 0.03);
  }
  b.form("-0.32 -0.42!, 0.3 -0.42!, 0.32 -0.74!, -0.34 -0.74!", iron, 0.07);
}

}  // namespace

namespace thing {
const Thing kTrident{Hold::kStaff, trident}, kBident{Hold::kStaff, bident}, kSpear{Hold::kStaff, spear},
    kThunderbolt{Hold::kHigh, thunderbolt}, kCaduceus{Hold::kStaff, caduceus}, kLyre{Hold::kOffered, lyre},
    kBow{Hold::kOffered, bow}, kClub{Hold::kOffered, club}, kHammer{Hold::kOffered, hammer},
    kTorch{Hold::kOffered, torch}, kScales{Hold::kOffered, scalesOf}, kSword{Hold::kOffered, sword},
    kAxe{Hold::kOffered, axe}, kScroll{Hold::kOffered, scroll}, kGoblet{Hold::kOffered, goblet},
    kWheat{Hold::kOffered, sheaf}, kThyrsus{Hold::kStaff, thyrsus}, kPipes{Hold::kOffered, pipes},
    kHorn{Hold::kOffered, cornucopia}, kScythe{Hold::kStaff, scythe}, kApple{Hold::kOffered, appleOf},
    kPomegranate{Hold::kOffered, pomegranate}, kConch{Hold::kOffered, conch}, kOar{Hold::kStaff, oar},
    kFlask{Hold::kOffered, flask}, kSpindle{Hold::kOffered, spindle}, kGlobe{Hold::kOffered, globe},
    kPitcher{Hold::kOffered, pitcher}, kBowl{Hold::kOffered, bowl}, kFlame{Hold::kOffered, hearth},
    kPoppy{Hold::kOffered, poppy}, kThread{Hold::kOffered, threadBall}, kShield{Hold::kStaff, shield, true},
    kMask{Hold::kOffered, maskOf}, kHourglass{Hold::kOffered, hourglass}, kLantern{Hold::kHigh, lantern},
    kOwl{Hold::kOffered, owl}, kBlock{Hold::kHigh, block}, kFist{Hold::kHigh, chain, true},
    kHeartArrow{Hold::kOffered, heartArrow}, kSheep{Hold::kOffered, sheep, true}, kScepter{Hold::kStaff, scepter},
    kStar{Hold::kOffered, starOf}, kMirror{Hold::kOffered, mirror}, kDagger{Hold::kOffered, dagger},
    kDie{Hold::kOffered, die};
}

}  // namespace scenes
