// Hair and beards.
#include <cmath>

#include "scenes/portraits/parts.h"

namespace scenes {

using namespace runtime;

namespace {

Color strandOf(const Figure& f) { return mix(f.hairTone.light, f.hairTone.shade, 0.75f); }
Color shineOf(const Figure& f) { return mix(f.hairTone.light, Color{1, 1, 1}, 0.16f); }

// A curl: a small ball with its turn drawn on it.
void curl(const Brush& b, const Figure& f, double x, double y, double r) {
  b.form(oval(x, y, r, r), f.hairTone, r * 0.35);
  b.stroke({{x + r * 0.45, y + r * 0.2},
            {x, y + r * 0.55},
            {x - r * 0.5, y},
            {x - r * 0.05, y - r * 0.45},
            {x + r * 0.2, y - r * 0.05}},
           r * 0.08, r * 0.2, r * 0.08, strandOf(f));
}

// A cap of hair round the forehead, parted in the middle, down to the ears.
void parted(const Brush& b, const Figure& f, double low) {
  b.form({{0, 0.8, kCorner},
          {0.3, 0.72},
          {0.54, 0.45},
          {0.66, 0.05},
          {0.7, low},
          {0.93, low + 0.12},
          {0.98, 0.35},
          {0.72, 1.02},
          {0, 1.26},
          {-0.72, 1.02},
          {-0.98, 0.35},
          {-0.93, low + 0.12},
          {-0.7, low},
          {-0.66, 0.05},
          {-0.54, 0.45},
          {-0.3, 0.72}},
         f.hairTone, 0.09);
  b.both([&](const Brush& s) {
    s.stroke({{-0.03, 0.98}, {-0.42, 0.82}, {-0.72, 0.35}, {-0.8, low + 0.15}}, 0.01, 0.035, 0.01, strandOf(f));
    s.stroke({{-0.05, 1.12}, {-0.55, 0.95}, {-0.85, 0.4}, {-0.87, low + 0.2}}, 0.01, 0.03, 0.01, strandOf(f));
    s.stroke("-0.02 0.88, -0.34 0.75, -0.62 0.4, -0.73 0", 0.01, 0.025, 0.01, shineOf(f));
  });
}

void shortFront(const Brush& b, const Figure& f) {
  b.form(
      "-0.7 -0.1!, -0.66 0.35, -0.52 0.6, -0.38 0.52!, -0.28 0.7, -0.12 0.58!, 0 0.74, 0.16 0.57!, 0.3 0.7, 0.42 "
      "0.52!, 0.55 0.58, 0.66 0.3, 0.7 -0.1!, 0.84 0.1, 0.92 0.5, 0.74 1.02, 0.36 1.22, 0 1.2, -0.4 1.24, -0.78 1, "
      "-0.92 0.5, -0.84 0.1",
      f.hairTone, 0.09);
  for (const double x : {-0.5, -0.2, 0.12, 0.42})
    b.stroke({{x * 1.1 + 0.1, 1.08}, {x * 1.25, 0.86}, {x, 0.66}}, 0.01, 0.035, 0.01, strandOf(f));
}
void shortBack(const Brush& b, const Figure& f) { b.form(oval(0, 0.3, 0.9, 0.9), f.hairTone); }

void curlsFront(const Brush& b, const Figure& f) {
  struct Curl {
    double x, y, r;
  };
  static constexpr Curl kAll[] = {{0, 1.12, 0.27},    {-0.38, 1.06, 0.27}, {0.38, 1.06, 0.27}, {-0.7, 0.82, 0.26},
                                  {0.7, 0.82, 0.26},  {-0.86, 0.48, 0.24}, {0.86, 0.48, 0.24}, {-0.86, 0.12, 0.21},
                                  {0.86, 0.12, 0.21}, {-0.6, 0.58, 0.2},   {0.6, 0.58, 0.2},   {-0.36, 0.76, 0.21},
                                  {0.36, 0.76, 0.21}, {-0.1, 0.82, 0.21},  {0.14, 0.82, 0.19}, {-0.78, -0.16, 0.15},
                                  {0.78, -0.16, 0.15}};
  for (const Curl& c : kAll) curl(b, f, c.x, c.y, c.r);
}
void curlsBack(const Brush& b, const Figure& f) {
  b.fill(oval(0, 0.35, 0.95, 0.98), f.hairTone.shade);
  for (const double x : {-0.82, -0.66, 0.66, 0.82}) curl(b, f, x, x * x < 0.5 ? -0.6 : -0.35, 0.24);
}

void longBack(const Brush& b, const Figure& f) {
  b.form(symmetric("0 1.24, 0.65 1.1, 0.98 0.6, 1 0, 1.02 -0.8, 1.12 -1.6, 1.1 -2.6, 0.85 -3.1, 0 -3.2"), f.hairTone,
         0.14);
  b.both([&](const Brush& s) {
    s.stroke("-0.86 -0.2, -0.86 -1.2, -0.96 -2.6", 0.02, 0.05, 0.01, strandOf(f));
    s.stroke("-0.7 -0.6, -0.68 -1.4, -0.76 -2.8", 0.02, 0.05, 0.01, strandOf(f));
  });
}
void longFront(const Brush& b, const Figure& f) { parted(b, f, -0.45); }

void wavesBack(const Brush& b, const Figure& f) {
  b.form(symmetric("0 1.26, 0.68 1.12, 1.05 0.6, 1.02 0.05, 1.2 -0.45, 1.12 -0.95, 1.36 -1.45, 1.25 -2, 1.5 -2.6, 1.3 "
                   "-3.3, 0.9 -3.6, 0 -3.4"),
         f.hairTone, 0.14);
  b.both([&](const Brush& s) {
    s.stroke("-0.84 0, -1 -0.5, -0.9 -1, -1.14 -1.5, -1.02 -2.1, -1.26 -2.7", 0.02, 0.06, 0.01, strandOf(f));
    s.stroke("-0.66 -0.5, -0.72 -1, -0.9 -1.6, -0.8 -2.2, -1 -3", 0.02, 0.06, 0.01, strandOf(f));
  });
}
void wavesFront(const Brush& b, const Figure& f) {
  parted(b, f, -0.3);
  b.both([&](const Brush& s) {  // a lock over each shoulder
    s.form(strand("-0.84 -0.1, -0.9 -0.6, -0.74 -1.1, -0.98 -1.7, -0.84 -2.3, -0.98 -2.9", 0.26, 0.34, 0.04),
           f.hairTone, 0.07);
    s.stroke("-0.86 -0.2, -0.88 -0.65, -0.76 -1.1, -0.96 -1.7, -0.86 -2.3", 0.01, 0.035, 0.01, strandOf(f));
  });
}

void bunBack(const Brush& b, const Figure& f) {
  b.form(oval(0, 0.35, 0.95, 0.95), f.hairTone);
  b.form(oval(0.1, 1.42, 0.46, 0.38), f.hairTone, 0.1);
  b.stroke("-0.25 1.45, 0.05 1.62, 0.4 1.5", 0.02, 0.045, 0.01, strandOf(f));
  b.stroke("-0.25 1.3, 0.05 1.45, 0.45 1.35", 0.02, 0.045, 0.01, strandOf(f));
}
void bunFront(const Brush& b, const Figure& f) {
  parted(b, f, -0.05);
  b.both([&](const Brush& s) {
    s.stroke("-0.78 -0.02, -0.86 -0.3, -0.74 -0.55, -0.84 -0.8", 0.1, 0.1, 0.01, f.hairTone.light);
  });
}

void tailBack(const Brush& b, const Figure& f) {
  b.form(oval(0, 0.35, 0.92, 0.93), f.hairTone);
  b.form(strand("0.5 1, 1.15 1.05, 1.5 0.4, 1.35 -0.4, 1.6 -1.3, 1.4 -2", 0.3, 0.62, 0.04), f.hairTone, 0.12);
  b.stroke("0.8 1, 1.2 0.85, 1.42 0.3, 1.3 -0.4, 1.5 -1.2", 0.02, 0.05, 0.01, strandOf(f));
}
void tailFront(const Brush& b, const Figure& f) { parted(b, f, 0); }

void wildBack(const Brush& b, const Figure& f) {
  static constexpr struct {
    double angle, length, bend;
  } kLocks[] = {{-100, 2.1, 0.3}, {-78, 1.9, -0.25}, {-56, 1.95, 0.25}, {-34, 1.75, -0.2},
                {-12, 1.8, 0.2},  {12, 1.75, -0.2},  {34, 1.85, 0.2},   {56, 1.8, -0.25},
                {78, 2, 0.25},    {100, 2, -0.3},    {122, 2.2, 0.3},   {-122, 2.2, -0.3}};
  for (const auto& l : kLocks) {
    const Brush s = b.at(0, 0.2, -l.angle);
    s.form(strand({{0, 0.4}, {l.bend, l.length * 0.55}, {-l.bend * 0.6, l.length * 0.8}, {l.bend * 0.5, l.length}}, 0.9,
                  0.55, 0.02),
           f.hairTone, 0.08);
  }
  b.fill(oval(0, 0.3, 0.98, 0.98), f.hairTone.light);
}
void wildFront(const Brush& b, const Figure& f) {
  parted(b, f, -0.35);
  b.both([&](const Brush& s) {
    s.form(strand("-0.82 0.1, -1.02 -0.5, -0.8 -1, -1.1 -1.6", 0.25, 0.32, 0.03), f.hairTone, 0.07);
  });
}

void maneBack(const Brush& b, const Figure& f) {
  b.form(symmetric("0 1.3, 0.66 1.2, 1.06 0.75, 1.08 0.2, 1.2 -0.35, 1.08 -0.8, 1.18 -1.35, 0.9 -1.8, 0 -1.7"),
         f.hairTone, 0.14);
}
void maneFront(const Brush& b, const Figure& f) {
  b.form(
      "-0.02 0.82!, 0.25 0.86, 0.52 0.62, 0.64 0.2, 0.7 -0.2!, 0.9 -0.3, 1.06 0.1, 1 0.7, 0.68 1.18, 0.2 1.34, -0.02 "
      "1.22!, -0.26 1.34, -0.7 1.16, -1 0.7, -1.06 0.1, -0.9 -0.3, -0.7 -0.2!, -0.64 0.2, -0.52 0.62, -0.25 0.86",
      f.hairTone, 0.1);
  b.both([&](const Brush& s) {
    s.stroke("-0.06 1.1, -0.5 1.02, -0.8 0.55, -0.86 -0.1", 0.01, 0.045, 0.01, strandOf(f));
    s.stroke("-0.04 0.96, -0.42 0.88, -0.68 0.45, -0.75 0", 0.01, 0.04, 0.01, strandOf(f));
    s.stroke("-0.12 1.22, -0.62 1.08, -0.93 0.55, -0.96 0", 0.01, 0.035, 0.01, strandOf(f));
  });
}

void blownBack(const Brush& b, const Figure& f) {
  b.form(oval(0, 0.35, 0.94, 0.94), f.hairTone);
  for (const double y : {0.95, 0.6, 0.25, -0.1, -0.45}) {
    const double reach = 2.1 - std::abs(y - 0.3) * 0.5;
    b.form(strand({{0.3, y}, {1, y + 0.12}, {1.4, y - 0.12}, {reach, y + 0.16}}, 0.5, 0.42, 0.02), f.hairTone, 0.07);
  }
}
void blownFront(const Brush& b, const Figure& f) {
  b.form(
      "-0.7 -0.05!, -0.62 0.4, -0.4 0.68, 0 0.7, 0.4 0.5, 0.68 0.2, 0.72 -0.2!, 0.95 0, 1.05 0.5, 0.8 1.06, 0.2 1.3, "
      "-0.45 1.2, -0.86 0.8, -0.88 0.3",
      f.hairTone, 0.09);
  for (const double y : {0.78, 0.9, 1.04})
    b.stroke({{-0.66, y - 0.25}, {-0.1, y + 0.06}, {0.5, y - 0.12}, {0.9, y - 0.45}}, 0.01, 0.04, 0.01, strandOf(f));
}

void feathersBack(const Brush& b, const Figure& f) {  // a crest, like that of a bird
  for (const int row : {0, 1})
    for (int i = -5; i <= 5; ++i) {
      const Brush s = b.at(0, 0.3, -i * 17.0 - row * 8);
      const double l = (row ? 1.45 : 1.95) - std::abs(i) * 0.06;
      const Tone t = row ? f.hairTone : Tone(f.hairTone.shade);
      s.form({{-0.12, 0.4, kCorner}, {-0.2, l * 0.7}, {0, l, kCorner}, {0.2, l * 0.7}, {0.12, 0.4, kCorner}}, t, 0.07);
      s.stroke({{0, 0.6}, {0, l * 0.9}}, 0.02, 0.035, 0.01, t.shade);
      if (!row)
        s.fill({{-0.13, l * 0.86}, {0, l, kCorner}, {0.13, l * 0.86}, {0, l * 0.8}},
               mix(t.light, Color{1, 1, 1}, 0.6f));
    }
}
void feathersFront(const Brush& b, const Figure& f) {
  for (int i = -5; i <= 5; ++i) {
    const double a = i * 15.5;
    const Brush s = b.at(std::sin(a * 0.01745) * 0.72, 0.05 + std::cos(a * 0.01745) * 0.66, -a * 0.9);
    s.form("-0.16 -0.1!, -0.2 0.24, 0 0.56!, 0.2 0.24, 0.16 -0.1!", f.hairTone, 0.06);
  }
}

void braidsFront(const Brush& b, const Figure& f) {
  parted(b, f, -0.2);
  b.both([&](const Brush& s) {
    for (int i = 0; i < 9; ++i) {
      const double y = -0.35 - 0.3 * i, x = -0.86 - 0.02 * i;
      s.form(oval(x + (i % 2 ? 0.05 : -0.05), y, 0.19 - 0.006 * i, 0.2, i % 2 ? 28 : -28), f.hairTone, 0.07);
    }
    s.form(oval(-1.03, -2.88, 0.12, 0.09), f.trim, 0.04);
  });
}
void braidsBack(const Brush& b, const Figure& f) { b.form(oval(0, 0.3, 0.96, 0.96), f.hairTone); }

}  // namespace

const Part hair::kShort{shortBack, shortFront}, hair::kCurls{curlsBack, curlsFront}, hair::kLong{longBack, longFront},
    hair::kWaves{wavesBack, wavesFront}, hair::kBun{bunBack, bunFront}, hair::kTail{tailBack, tailFront},
    hair::kWild{wildBack, wildFront}, hair::kMane{maneBack, maneFront}, hair::kBlown{blownBack, blownFront},
    hair::kBraids{braidsBack, braidsFront}, hair::kFeathers{feathersBack, feathersFront};

// --- Beards: first the beard, then the mouth in it.

namespace {

void mouthIn(const Brush& b, const Figure& f) {
  b.fill("-0.17 -0.61!, 0 -0.59, 0.17 -0.61!, 0.08 -0.69, 0 -0.7, -0.08 -0.69",
         mix(f.skin.shade, Color::hex(0xA8382E), 0.4f));
  b.both([&](const Brush& s) {  // the moustache
    s.form("0 -0.46, -0.16 -0.45, -0.34 -0.58, -0.44 -0.76!, -0.26 -0.68, -0.1 -0.6, 0 -0.585", f.hairTone, 0.03);
  });
}

}  // namespace

void beard::shortOne(const Brush& b, const Figure& f) {
  b.form(symmetric("0 -0.5, 0.22 -0.47, 0.4 -0.55, 0.56 -0.3, 0.7 0.12, 0.74 -0.25, 0.66 -0.72, 0.38 -1.06, 0 -1.16"),
         f.hairTone, 0.07);
  mouthIn(b, f);
}
void beard::full(const Brush& b, const Figure& f) {
  b.form(
      symmetric(
          "0 -0.5, 0.2 -0.46, 0.4 -0.52, 0.56 -0.28, 0.7 0.12, 0.8 -0.25, 0.82 -0.85, 0.6 -1.4, 0.25 -1.78, 0 -1.88"),
      f.hairTone, 0.11);
  b.both([&](const Brush& s) {
    s.stroke("-0.66 -0.35, -0.62 -0.9, -0.36 -1.45", 0.01, 0.045, 0.01, strandOf(f));
    s.stroke("-0.46 -0.7, -0.4 -1.1, -0.16 -1.6", 0.01, 0.045, 0.01, strandOf(f));
    s.stroke("-0.2 -0.85, -0.18 -1.15, -0.04 -1.5", 0.01, 0.04, 0.01, strandOf(f));
  });
  mouthIn(b, f);
}
void beard::longOne(const Brush& b, const Figure& f) {
  b.form(symmetric("0 -0.5, 0.2 -0.46, 0.4 -0.52, 0.56 -0.28, 0.7 0.12, 0.84 -0.3, 0.78 -0.85, 0.88 -1.35, 0.7 -1.9, "
                   "0.62 -2.5, 0.25 -3, 0 -2.75"),
         f.hairTone, 0.12);
  b.both([&](const Brush& s) {
    s.stroke("-0.7 -0.35, -0.62 -0.9, -0.7 -1.4, -0.5 -2.2", 0.01, 0.05, 0.01, strandOf(f));
    s.stroke("-0.44 -0.75, -0.36 -1.2, -0.44 -1.7, -0.28 -2.5", 0.01, 0.05, 0.01, strandOf(f));
    s.stroke("-0.16 -0.85, -0.1 -1.3, -0.18 -1.8, -0.08 -2.4", 0.01, 0.045, 0.01, strandOf(f));
  });
  mouthIn(b, f);
}
void beard::pointed(const Brush& b, const Figure& f) {
  b.form(symmetric("0 -0.78, 0.12 -0.76, 0.24 -0.86, 0.2 -1.1, 0 -1.5"), f.hairTone, 0.06);
  b.both([&](const Brush& s) {
    s.form("0 -0.46, -0.16 -0.45, -0.34 -0.54, -0.42 -0.7!, -0.24 -0.62, 0 -0.54", f.hairTone, 0.03);
  });
}

}  // namespace scenes
