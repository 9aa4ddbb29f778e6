// What gods wear, and what stands behind them.
#include <cmath>

#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

double wide(const Figure& f) { return f.build == Build::kWoman ? 1 : 1.24; }

// Folds that fall from a shoulder or a belt.
void fold(const Brush& b, const Outline& whole, const Tone& t, const Knots& knots, double width) {
  b.inside(whole, strand(knots, width * 0.3, width, width * 0.2), t.shade);
}
void pins(const Brush& b, const Figure& f, double x, double y) {
  b.both([&](const Brush& s) { s.ball(-x, y, 0.15, f.trim), s.disc(-x - 0.03, y + 0.03, 0.05, f.trim.shade); });
}

void skirt(const Brush& b, const Figure& f, double waist) {
  const double w = wide(f);
  const Outline whole = symmetric({{0, waist + 0.1},
                                   {0.98 * w, waist + 0.05},
                                   {1.4 * w, waist - 1.3},
                                   {1.62 * w, waist - 2.8},
                                   {1.95 * w, -12},
                                   {0, -12}});
  b.form(whole, f.cloth, 0.2);
  b.both([&](const Brush& s) {
    fold(s, whole, f.cloth, {{-0.75 * w, waist}, {-1.05 * w, -7.5}, {-1.35 * w, -12}}, 0.14);
    fold(s, whole, f.cloth, {{-0.4 * w, waist}, {-0.55 * w, -7.5}, {-0.75 * w, -12}}, 0.16);
  });
  fold(b, whole, f.cloth, {{0.05, waist}, {-0.04, -7.5}, {0.1, -12}}, 0.16);
}
void belt(const Brush& b, const Figure& f, double y, const Tone& t) {
  const double w = wide(f);
  b.form({{-1.02 * w, y + 0.14, kCorner},
          {0, y + 0.04},
          {1.02 * w, y + 0.14, kCorner},
          {1.02 * w, y - 0.14, kCorner},
          {0, y - 0.24},
          {-1.02 * w, y - 0.14, kCorner}},
         t, 0.05);
}

void chiton(const Brush& b, const Figure& f) {
  const double w = wide(f);
  skirt(b, f, -4.8);
  const Outline top = symmetric({{0, -2.72},
                                 {0.42 * w, -2.44},
                                 {0.86 * w, -1.82},
                                 {1.06 * w, -1.66, kCorner},
                                 {1.36 * w, -1.76},
                                 {1.64 * w, -2.2},
                                 {1.54 * w, -3.2},
                                 {1.3 * w, -4},
                                 {1.14 * w, -4.75},
                                 {0.9 * w, -5.02},
                                 {0, -5.08}});
  b.form(top, f.cloth, 0.16);
  b.both([&](const Brush& s) {
    fold(s, top, f.cloth, {{-1.08 * w, -1.75}, {-0.8 * w, -2.6}, {-0.1, -3.15}}, 0.1);
    fold(s, top, f.cloth, {{-1.12 * w, -1.75}, {-1 * w, -2.9}, {-0.35, -3.8}}, 0.1);
    fold(s, top, f.cloth, {{-1.2 * w, -1.8}, {-1.2 * w, -3.2}, {-0.7 * w, -4.9}}, 0.1);
    s.stroke({{-0.86 * w, -1.82}, {-0.42 * w, -2.44}, {0, -2.72}}, 0.05, 0.09, 0.09, f.trim.light);
  });
  belt(b, f, -4.85, f.trim);
  pins(b, f, 1.12 * w, -1.74);
}
void peplos(const Brush& b, const Figure& f) {  // folded over at the top, with a border
  const double w = wide(f);
  skirt(b, f, -4.8);
  const Outline top = symmetric({{0, -2.2},
                                 {0.5 * w, -2.06},
                                 {1.02 * w, -1.64, kCorner},
                                 {1.4 * w, -1.78},
                                 {1.66 * w, -2.2},
                                 {1.6 * w, -3.2},
                                 {1.36 * w, -4.4},
                                 {1.56 * w, -5.9, kCorner},
                                 {0.8 * w, -6.1},
                                 {0, -6.1}});
  b.form(top, f.cloth, 0.18);
  b.both([&](const Brush& s) {
    fold(s, top, f.cloth, {{-1.1 * w, -1.8}, {-0.7 * w, -2.6}, {0, -2.85}}, 0.09);
    fold(s, top, f.cloth, {{-1.15 * w, -1.9}, {-0.85 * w, -3.4}, {-0.95 * w, -6}}, 0.13);
    fold(s, top, f.cloth, {{-0.5 * w, -3}, {-0.42 * w, -4.4}, {-0.5 * w, -6}}, 0.12);
    s.stroke({{-1.02 * w, -1.66}, {-0.5 * w, -2.1}, {0, -2.24}}, 0.07, 0.1, 0.1, f.trim.light);
  });
  b.inside(top, closedCurve("-3 -5.72!, 0 -5.86, 3 -5.72!, 3 -5.5!, 0 -5.64, -3 -5.5!"), f.trim.light);
  belt(b, f, -4.7, f.trim);
  pins(b, f, 1.14 * w, -1.74);
}
void himation(const Brush& b, const Figure& f) {  // over one shoulder; the chest stays bare
  const double w = wide(f);
  skirt(b, f, -4.9);
  const Outline wrap = closedCurve({{0.72 * w, -1.5, kCorner},
                                    {1.3 * w, -1.66},
                                    {1.74 * w, -2.1},
                                    {1.72 * w, -3.4},
                                    {1.5 * w, -5},
                                    {1.6 * w, -6.6},
                                    {0.4, -6.5},
                                    {-1, -6},
                                    {-1.42 * w, -5.4},
                                    {-1.2 * w, -4.5, kCorner},
                                    {-0.5, -4.3},
                                    {0.3 * w, -3.4},
                                    {0.62 * w, -2.3}});
  b.form(wrap, f.cloth, 0.18);
  fold(b, wrap, f.cloth, {{0.92 * w, -1.7}, {0.9 * w, -3}, {0.1, -4.6}, {-1.2 * w, -5}}, 0.14);
  fold(b, wrap, f.cloth, {{1.14 * w, -1.8}, {1.18 * w, -3.4}, {0.4, -5.2}, {-1.2 * w, -5.5}}, 0.14);
  fold(b, wrap, f.cloth, {{1.4 * w, -1.9}, {1.42 * w, -3.8}, {1, -5.4}, {0, -6.2}}, 0.14);
  b.stroke({{0.72 * w, -1.55}, {0.62 * w, -2.3}, {0.3 * w, -3.4}, {-0.5, -4.3}, {-1.2 * w, -4.5}}, 0.08, 0.12, 0.08,
           f.trim.light);
  b.ball(0.98 * w, -1.72, 0.16, f.trim);
}
void tunic(const Brush& b, const Figure& f) {  // short, on one shoulder
  const double w = wide(f);
  const Outline whole = closedCurve({{0.6 * w, -1.5, kCorner},
                                     {1.15 * w, -1.64},
                                     {1.56 * w, -2.2},
                                     {1.44 * w, -3.4},
                                     {1.1 * w, -4.8},
                                     {1.5 * w, -6.6},
                                     {1.75 * w, -8.4, kCorner},
                                     {0, -8.7},
                                     {-1.75 * w, -8.4, kCorner},
                                     {-1.5 * w, -6.6},
                                     {-1.1 * w, -4.8},
                                     {-1.3 * w, -3.7},
                                     {-1.34 * w, -3, kCorner},
                                     {-0.6 * w, -2.86},
                                     {0.2 * w, -2.3}});
  b.form(whole, f.cloth, 0.18);
  fold(b, whole, f.cloth, {{0.9 * w, -1.7}, {0.3 * w, -2.9}, {-0.9 * w, -3.7}}, 0.11);
  fold(b, whole, f.cloth, {{1.02 * w, -1.7}, {0.7 * w, -3.2}, {-0.5 * w, -4.5}}, 0.11);
  fold(b, whole, f.cloth, {{1.2 * w, -1.8}, {1.1 * w, -3.4}, {0.5 * w, -4.6}}, 0.11);
  for (const double x : {-0.9, -0.45, 0., 0.45, 0.9})
    fold(b, whole, f.cloth, {{x * w * 0.9, -5}, {x * w * 1.1, -6.5}, {x * w * 1.4, -8.6}}, 0.13);
  b.inside(whole, closedCurve("-3 -8.35!, 0 -8.5, 3 -8.35!, 3 -8.1!, 0 -8.25, -3 -8.1!"), f.trim.light);
  belt(b, f, -4.85, tone::kLeather);
  b.ball(0.92 * w, -1.68, 0.17, f.trim);
}
void cuirass(const Brush& b, const Figure& f) {
  const double w = wide(f);
  const Outline kilt = symmetric({{0, -5}, {1.1 * w, -5}, {1.45 * w, -6.8}, {1.55 * w, -8.5, kCorner}, {0, -8.7}});
  b.form(kilt, f.cloth, 0.16);
  for (int i = -4; i <= 4; ++i) {  // strips of leather
    const double x = i * 0.3 * w, low = -7.4 + std::abs(i) * 0.04;
    b.form({{x * 0.92 - 0.13 * w, -5.3, kCorner},
            {x * 0.92 + 0.13 * w, -5.3, kCorner},
            {x * 1.18 + 0.15 * w, low, kCorner},
            {x * 1.18, low - 0.14},
            {x * 1.18 - 0.15 * w, low, kCorner}},
           tone::kLeather, 0.06);
    b.disc(x * 1.15, low + 0.2, 0.07, tone::kGold.light);
  }
  const Outline plate = symmetric({{0, -2.12},
                                   {0.5 * w, -1.98},
                                   {0.76 * w, -1.56, kCorner},
                                   {1.1 * w, -1.64, kCorner},
                                   {1.26 * w, -2.2},
                                   {1.42 * w, -2.9},
                                   {1.3 * w, -3.8},
                                   {1.06 * w, -4.9},
                                   {1.14 * w, -5.4, kCorner},
                                   {0.5, -5.75},
                                   {0, -5.85}});
  b.form(plate, tone::kBronze, 0.18);
  b.both([&](const Brush& s) {
    s.stroke({{-1.28 * w, -2.8}, {-1.04 * w, -3.3}, {-0.5 * w, -3.42}, {-0.06, -3.2}}, 0.03, 0.11, 0.03,
             tone::kBronze.shade);
    s.stroke({{-0.76 * w, -3.7}, {-0.5 * w, -4.3}, {-0.55 * w, -5.3}}, 0.02, 0.07, 0.02, tone::kBronze.shade);
    s.stroke({{-0.5 * w, -4.32}, {0, -4.38}}, 0.02, 0.06, 0.05, tone::kBronze.shade);
    s.stroke({{-0.74 * w, -1.62}, {-0.5 * w, -2.04}, {0, -2.18}}, 0.06, 0.09, 0.09, tone::kGold.light);
    s.stroke({{-1.12 * w, -5.4}, {-0.5, -5.72}, {0, -5.82}}, 0.06, 0.1, 0.1, tone::kGold.light);
    s.form({{-0.74 * w, -1.5, kCorner}, {-1.1 * w, -1.58, kCorner}, {-1 * w, -2.5, kCorner}, {-0.8 * w, -2.5, kCorner}},
           tone::kGold, 0.05);
  });
  b.stroke("0 -2.3, 0 -3.3, 0 -5.5", 0.02, 0.07, 0.02, tone::kBronze.shade);
}
void cloakBehind(const Brush& b, const Figure& f) {
  const double w = wide(f);
  b.form({{0, -1.2},
          {0.9 * w, -1.46},
          {1.8 * w, -1.9},
          {2.05 * w, -3.6},
          {2.1 * w, -7},
          {2.6 * w, -12},
          {-2.4 * w, -12},
          {-2.05 * w, -7},
          {-1.95 * w, -3.6},
          {-1.8 * w, -1.9},
          {-0.9 * w, -1.46}},
         f.cloth, 0.2);
  b.both([&](const Brush& s) {
    s.stroke({{-1.7 * w, -2.2}, {-1.8 * w, -6}, {-2.1 * w, -12}}, 0.04, 0.12, 0.04, f.cloth.shade);
  });
}
void robe(const Brush& b, const Figure& f) {  // wide, with long sleeves
  const double w = wide(f);
  const Outline whole = symmetric({{0, -1.7},
                                   {0.5 * w, -1.55},
                                   {1.1 * w, -1.6},
                                   {1.7 * w, -1.95},
                                   {1.95 * w, -3},
                                   {1.9 * w, -5},
                                   {2 * w, -8},
                                   {2.3 * w, -12},
                                   {0, -12}});
  b.form(whole, f.cloth, 0.2);
  b.both([&](const Brush& s) {
    fold(s, whole, f.cloth, {{-0.7 * w, -1.7}, {-0.4, -3}, {0, -3.6}}, 0.12);
    fold(s, whole, f.cloth, {{-1.1 * w, -1.8}, {-0.9 * w, -4}, {-0.4, -5.4}}, 0.14);
    fold(s, whole, f.cloth, {{-1.5 * w, -2.4}, {-1.4 * w, -6}, {-1.7 * w, -12}}, 0.16);
    fold(s, whole, f.cloth, {{-0.6 * w, -5.5}, {-0.7 * w, -8}, {-0.9 * w, -12}}, 0.16);
  });
}
void pelt(const Brush& b, const Figure& f) {  // an animal's skin with spots, over one shoulder
  tunic(b, f);
  const double w = wide(f);
  const Outline skin = closedCurve({{-0.7 * w, -1.48, kCorner},
                                    {-1.3 * w, -1.66},
                                    {-1.6 * w, -2.3},
                                    {-1.1 * w, -3.3},
                                    {0, -4.6},
                                    {1.15 * w, -5.2, kCorner},
                                    {1.05 * w, -4.3},
                                    {0.1, -3.5},
                                    {-0.55 * w, -2.5}});
  const Tone fur{hex(0xE0A850), hex(0xA8702E)};
  b.form(skin, fur, 0.12);
  for (const auto& [x, y] : {std::pair{-1.1, -2.1},
                             {-0.8, -2.6},
                             {-1.1, -2.7},
                             {-0.5, -3.2},
                             {-0.75, -3.4},
                             {0, -3.9},
                             {-0.2, -4.1},
                             {0.5, -4.4},
                             {0.85, -4.7}})
    b.inside(skin, oval(x * w, y, 0.1, 0.08, 30), hex(0x5A3418));
}
void fleece(const Brush& b, const Figure& f) {  // of gold, with the ram's head
  tunic(b, f);
  const Tone wool(hex(0xF8D878), hex(0xC08C34));
  struct Tuft {
    double x, y, r;
  };
  static constexpr Tuft kTufts[] = {{-1.75, -2.1, 0.5}, {-1.35, -1.75, 0.4}, {-1.9, -2.75, 0.45}, {-1.5, -3.3, 0.5},
                                    {-0.95, -2, 0.42},  {-0.5, -2.75, 0.45}, {-0.9, -3.6, 0.5},   {0.05, -3.2, 0.42},
                                    {-0.2, -4.1, 0.5},  {0.6, -3.75, 0.42},  {0.5, -4.6, 0.48},   {1.15, -4.3, 0.4},
                                    {1.25, -5, 0.42},   {-1.1, -2.75, 0.6},  {-0.4, -3.4, 0.6},   {0.4, -4.1, 0.5}};
  for (const Tuft& t : kTufts) b.form(oval(t.x, t.y, t.r, t.r * 0.94), wool, 0.09);
  for (const Tuft& t : kTufts) {
    b.fill(oval(t.x - 0.04, t.y + 0.03, t.r * 0.86, t.r * 0.8), wool.light);
    b.stroke({{t.x + t.r * 0.5, t.y - t.r * 0.1}, {t.x, t.y - t.r * 0.5}, {t.x - t.r * 0.55, t.y - t.r * 0.1}}, 0.01,
             0.05, 0.01, wool.shade);
  }
  const Brush ram = b.at(-1.15, -2.55, 8, 0.92);
  ram.form("0 0.42, 0.3 0.3, 0.34 -0.1, 0.2 -0.6, 0 -0.72, -0.2 -0.6, -0.34 -0.1, -0.3 0.3",
           Tone(hex(0xFBE8B0), hex(0xC89C50)), 0.07);
  ram.both([&](const Brush& s) {
    s.form(strand("-0.16 0.3, -0.55 0.42, -0.75 0.05, -0.52 -0.22, -0.4 0.02", 0.26, 0.2, 0.04), tone::kHorn, 0.05);
    s.fill(oval(-0.17, 0.02, 0.055, 0.045), hex(0x3A2418)),
        s.stroke("-0.12 -0.52, -0.03 -0.58", 0.03, 0.035, 0.02, hex(0x6A4424));
  });
}
void lionSkin(const Brush& b, const Figure& f) {  // worn as a cloak, its paws tied on the chest
  tunic(b, f);
  const double w = wide(f);
  const Tone fur(hex(0xD8A048), hex(0x9C6A2C));
  b.both([&](const Brush& s) {
    s.form({{-0.5 * w, -1.42, kCorner},
            {-1.3 * w, -1.6},
            {-1.75 * w, -2.1},
            {-1.78 * w, -3.2},
            {-1.5 * w, -4, kCorner},
            {-1.2 * w, -3},
            {-0.75 * w, -2.45},
            {-0.1, -2.75},
            {0.05, -2.45},
            {-0.35 * w, -1.9}},
           fur, 0.12);
  });
  b.both([&](const Brush& s) {
    s.form(strand("-0.7 -2.1, -0.2 -2.5, 0.12 -2.9, 0.3 -3.35", 0.5, 0.44, 0.36), fur, 0.08);
    s.form("0.08 -3.3, 0.06 -3.62, 0.3 -3.78, 0.56 -3.64, 0.54 -3.3", fur, 0.06);
    for (const double x : {0.16, 0.31, 0.46})
      s.fill({{x - 0.045, -3.62, kCorner}, {x + 0.045, -3.62, kCorner}, {x + 0.01, -3.86, kCorner}}, hex(0xFBF6EA));
  });
  b.ball(0, -2.62, 0.25, fur);
}
void scales(const Brush& b, const Figure& f) {  // a body of fish scales from the waist down
  const double w = wide(f);
  const auto scaled = [&](const Outline& whole, double top, int rows) {
    b.form(whole, f.cloth, 0.18);
    for (int row = 0; row < rows; ++row)
      for (int i = -4; i <= 4; ++i) {
        const double x = (i + (row % 2 ? 0.5 : 0)) * 0.46, y = top - row * 0.4;
        b.inside(whole,
                 strand({{x - 0.22, y}, {x - 0.14, y - 0.2}, {x, y - 0.27}, {x + 0.14, y - 0.2}, {x + 0.22, y}}, 0.03,
                        0.05, 0.03),
                 f.cloth.shade);
      }
  };
  scaled(symmetric({{0, -4.5},
                    {0.7 * w, -4.7},
                    {1.08 * w, -5.1},
                    {1.4 * w, -6.4},
                    {1.3 * w, -8},
                    {0.9 * w, -10},
                    {0.5, -12},
                    {0, -12}}),
         -5.2, 14);
  b.stroke({{-1.06 * w, -5.05}, {-0.6 * w, -4.62}, {0, -4.45}, {0.6 * w, -4.62}, {1.06 * w, -5.05}}, 0.08, 0.14, 0.08,
           f.trim.light);
  if (f.build == Build::kMan) return;
  scaled(symmetric("0 -2.75, 0.5 -2.52, 1.05 -2.4, 1.42 -2.55!, 1.36 -3.2, 1.22 -3.85!, 0.6 -3.8, 0 -3.7"), -2.6, 4);
  b.stroke("-1.42 -2.55, -1.05 -2.42, -0.5 -2.54, 0 -2.77, 0.5 -2.54, 1.05 -2.42, 1.42 -2.55", 0.06, 0.1, 0.06,
           f.trim.light);
  b.ball(0, -2.78, 0.17, tone::kMarble);
}

// --- Behind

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
    s.form("-0.5 -2.2!, -1 -4, -2.2 -5.2, -3.3 -4.6, -3.3 -3.2, -2.2 -2.2", lower, 0.12);
    const Outline wing =
        closedCurve("-0.5 -2!, -0.95 -0.2, -1.9 1.45, -3.3 1.9, -3.9 1.1, -3.7 -0.6, -2.6 -2.1, -1.2 -2.6");
    s.form(wing, upper, 0.14);
    for (const auto& [x, y] : {std::pair{-3.2, 1.4}, {-3.4, 0.2}, {-2.8, -1.2}, {-2, 0.9}})
      s.inside(wing, strand({{-0.6, -2}, {(x - 0.6) / 2 - 0.1, (y - 2) / 2}, {x, y}}, 0.08, 0.06, 0.02), f.trim.shade);
    s.fill(oval(-2.55, 0.65, 0.42, 0.5, 30), f.trim.shade), s.fill(oval(-2.55, 0.65, 0.28, 0.34, 30), hex(0xFDFBF0)),
        s.fill(oval(-2.5, 0.66, 0.15, 0.19, 30), hex(0x3C4C84));
    s.fill(oval(-1.5, 0.05, 0.2, 0.26, 30), hex(0xFDFBF0)), s.fill(oval(-2.4, -3.9, 0.26, 0.3), upper.light);
  });
}
void starCloak(const Brush& b, const Figure& f) {  // night itself, spread over her head
  const Outline cloak = closedCurve(
      "-1.85 -6.3!, -2.7 -5.6, -3.3 -4, -3.5 -1.4, -2.9 1.2, -1.6 2.4, 0 2.8, 1.6 2.4, 2.9 1.2, 3.5 -1.4, 3.3 -4, 2.7 "
      "-5.6, 1.85 -6.3!, 2.4 -4.9, 2.65 -3.2, 2.5 -0.9, 1.85 0.7, 1.1 1.5, 0 1.85, -1.1 1.5, -1.85 0.7, -2.5 -0.9, "
      "-2.65 -3.2, -2.4 -4.9");
  b.form(cloak, f.cloth, 0.14);
  for (int i = 0; i < 110; ++i) {
    const double x = -3.3 + 6.6 * std::fmod(i * 0.618034, 1), y = 2.7 - 10 * std::fmod(i * 0.414214, 1);
    b.inside(cloak, oval(x, y, i % 5 ? 0.035 : 0.07, i % 5 ? 0.035 : 0.07), hex(0xFDFBF0));
  }
}
void gusts(const Brush& b, const Figure&) {
  const Color c = hex(0xFDFDFA);
  for (const auto& [x, y, size, side] : {std::tuple{0.9, -2.3, 1., 1.}, {0.6, -3.1, 0.8, 1.}, {-0.9, -2.7, 0.9, -1.}}) {
    const Brush s = b.at(x, y, 0, size).stretched(side, 1);
    s.stroke("-1.3 -0.15, -0.3 0.12, 0.6 0, 1.05 0.35, 0.75 0.72, 0.42 0.5, 0.6 0.3", 0.02, 0.15, 0.04, c);
    s.stroke("-0.8 -0.4, 0.2 -0.2, 1.1 -0.32", 0.02, 0.1, 0.02, c);
  }
}
void rainbow(const Brush& b, const Figure&) {
  static constexpr std::uint32_t kBows[] = {0xD8584A, 0xEE9A4C, 0xF4D264, 0x7CB266, 0x4C9CCB, 0x8A68B4};
  for (int i = 0; i < 6; ++i) b.ring(0, -1.2, 3.9 - 0.3 * i, 0.31, hex(kBows[i]));
}
void peacock(const Brush& b, const Figure&) {
  for (const int odd : {1, 0})
    for (int i = -5; i <= 5; ++i) {
      const double length = odd ? 3.9 : 3.2;
      const Brush s = b.at(0, -1.2, -(i + (odd ? 0.5 : 0)) * 15);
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
  b.disc(0, 0.1, 1.85, Fill(hex(0xFFF0C0), hex(0xF4CC60)));
}
void moonBehind(const Brush& b, const Figure&) {
  b.disc(0, 0.15, 2.05, Fill(hex(0xFDFBF0), hex(0xDCE4EC)));
  for (const auto& [x, y, r] : {std::tuple{-1.3, 0.9, 0.24}, {1.4, 0.4, 0.3}, {-1.5, -0.2, 0.16}, {0.9, 1.5, 0.18}})
    b.disc(x, y, r, hex(0xCFD8E2));
}
void sphere(const Brush& b, const Figure&) {  // the heavens, on the shoulders
  const Tone t{hex(0x4C8CC0), hex(0x245C90)};
  b.form(oval(0, 1.6, 2.5, 2.5), t, 0.5);
  b.ring(0, 1.6, 2.5, 0.1, hex(0xE2B24A));
  for (const double k : {0.35, 0.8}) {
    b.both([&](const Brush& s) {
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
  row(10, 3.9, 0.62, t), row(9, 2.3, 0.56, light), row(8, 1.15, 0.5, light);
  b.form(strand("-0.7 -2.3, -1.25 -1, -1.7 0.35, -2.15 0.8, -2.6 0.75", 0.6, 0.62, 0.3), light, 0.1);
}

namespace dress {
const Part kChiton{nullptr, chiton}, kPeplos{nullptr, peplos}, kHimation{nullptr, himation}, kTunic{nullptr, tunic},
    kCuirass{cloakBehind, cuirass}, kLionSkin{nullptr, lionSkin}, kRobe{nullptr, robe, true}, kFleece{nullptr, fleece},
    kPelt{nullptr, pelt}, kScales{nullptr, scales};
}
namespace back {
const Part kWings{wings}, kDarkWings{darkWings}, kBrownWings{brownWings}, kDreamWings{dreamWings},
    kStarCloak{starCloak}, kGusts{nullptr, gusts}, kRainbow{rainbow}, kPeacock{peacock}, kShell{shell}, kSun{sunBehind},
    kMoon{moonBehind}, kCloak{cloakBehind}, kSphere{sphere}, kWaves{wavesBehind};
}

}  // namespace scenes
