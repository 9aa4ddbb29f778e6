// Where gods stand. The ground reaches from x −1 to 1, y 0 is the picture's lower edge; what matters lies below 3.
#include <cmath>

#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr double kHigh = 5;  // of the highest picture

void wall(const Brush& b, Fill f) {
  b.fill("-1.1 -0.1!, 1.1 -0.1!, 1.1 3.4!, -1.1 3.4!", f);
  // A little lower, as between areas that only meet there would be a line of light.
  b.fill({{-1.1, 3.38, kCorner}, {1.1, 3.38, kCorner}, {1.1, kHigh, kCorner}, {-1.1, kHigh, kCorner}}, f.top);
}
void wall(const Brush& b, const Figure& f) { wall(b, Fill(f.sky.light, f.sky.shade)); }

void cloud(const Brush& b, double x, double y, double size, Color c) {
  b.fill({{x - size, y},
          {x - size * 0.8, y + size * 0.22},
          {x - size * 0.45, y + size * 0.26},
          {x - size * 0.15, y + size * 0.5},
          {x + size * 0.25, y + size * 0.42},
          {x + size * 0.45, y + size * 0.22},
          {x + size * 0.8, y + size * 0.2},
          {x + size, y},
          {x, y - size * 0.05}},
         c);
}
void wavesAcross(const Brush& b, double y, Color c, double phase, double high = 0.05) {
  Knots k{{-1.2, -0.2, kCorner}};
  for (int i = 0; i <= 16; ++i) k.push_back({-1.2 + i * 0.15, y + (i % 2 ? high : 0) + 0.01 * std::sin(phase + i)});
  k.push_back({1.2, -0.2, kCorner});
  b.fill(closedCurve(k), c);
}
void column(const Brush& b, double x, double low, double high, double width, const Tone& t) {
  b.form({{x - width * 0.44, low, kCorner},
          {x + width * 0.44, low, kCorner},
          {x + width * 0.38, high, kCorner},
          {x - width * 0.38, high, kCorner}},
         t, width * 0.25);
  for (const double k : {-0.2, 0., 0.2})
    b.line({{x + k * width, low}, {x + k * width * 0.9, high}}, width * 0.05, t.shade);
  b.form({{x - width * 0.4, high, kCorner},
          {x + width * 0.4, high, kCorner},
          {x + width * 0.62, high + width * 0.2, kCorner},
          {x + width * 0.62, high + width * 0.34, kCorner},
          {x - width * 0.62, high + width * 0.34, kCorner},
          {x - width * 0.62, high + width * 0.2, kCorner}},
         t, width * 0.1);
}

}  // namespace

void ground::sky(const Brush& b, const Figure& f) {
  wall(b, f);
  const Color c = mix(f.sky.light, Color{1, 1, 1}, 0.6f).fade(0.75f);
  cloud(b, -0.7, 2.35, 0.4, c), cloud(b, 0.8, 1.9, 0.45, c), cloud(b, -0.85, 1.25, 0.35, c), cloud(b, 0.7, 0.9, 0.5, c);
}
void ground::sea(const Brush& b, const Figure& f) {
  wall(b, f);
  for (int i = 0; i < 6; ++i)
    wavesAcross(b, 1.5 - i * 0.27, mix(mix(f.sky.light, f.sky.shade, 0.55f), f.sky.shade, float(i) / 5), i * 1.7);
}
void ground::shore(const Brush& b, const Figure& f) {
  wall(b, Fill(f.sky.light, mix(f.sky.light, Color{1, 1, 1}, 0.4f)));
  b.fill("-1.1 1.42!, -0.75 1.62, -0.45 1.5, -0.25 1.56, 0 1.42!", mix(f.sky.shade, f.sky.light, 0.55f));
  b.fill("-1.1 -0.1!, 1.1 -0.1!, 1.1 1.42!, -1.1 1.42!", Fill(mix(f.sky.shade, f.sky.light, 0.35f), f.sky.shade));
  b.fill("-1.1 -0.1!, 1.1 -0.1!, 1.1 0.55!, 0.3 0.72, -0.4 0.6, -1.1 0.78!", Fill(hex(0xF2E2BC), hex(0xDCC08C)));
}
void ground::temple(const Brush& b, const Figure& f) {
  wall(b, f);
  const Tone stone(mix(f.sky.light, hex(0xF6F1E5), 0.6f), mix(f.sky.shade, hex(0xC4B8A4), 0.5f));
  for (const double x : {-0.84, 0.84}) column(b, x, -0.1, 2.3, 0.3, stone);
  b.form("-1.1 2.4!, 1.1 2.4!, 1.1 2.6!, -1.1 2.6!", stone, 0.05);
}
void ground::underworld(const Brush& b, const Figure& f) {
  wall(b, f);
  const Color rock = mix(f.sky.shade, hex(0x101420), 0.45f);
  b.fill({{-1.1, kHigh, kCorner},
          {-1.1, 1.7, kCorner},
          {-0.92, 2.5, kCorner},
          {-0.78, 2.1, kCorner},
          {-0.6, 2.72, kCorner},
          {-0.35, 2.5, kCorner},
          {0, 2.95, kCorner},
          {0.3, 2.55, kCorner},
          {0.55, 2.8, kCorner},
          {0.8, 2.05, kCorner},
          {0.93, 2.5, kCorner},
          {1.1, 1.6, kCorner},
          {1.1, kHigh, kCorner}},
         rock);
  b.fill("-1.1 -0.1!, 1.1 -0.1!, 1.1 1.2!, 0.86 0.8!, 0.6 0.95!, 0.2 0.5!, -0.5 0.7!, -0.8 1.1!, -1.1 0.9!", rock);
}
void ground::night(const Brush& b, const Figure& f) {
  wall(b, f);
  for (int i = 0; i < 34; ++i) {
    const double x = std::fmod(i * 0.618034, 1) * 2 - 1, y = std::fmod(i * 0.414214 + 0.1, 1) * 3.3;
    b.disc(x, y, i % 5 ? 0.011 : 0.022, hex(0xFDFBF0).fade(i % 3 ? 0.6f : 0.95f));
  }
}
void ground::meadow(const Brush& b, const Figure& f) {
  wall(b, Fill(f.sky.light, mix(f.sky.light, Color{1, 1, 1}, 0.5f)));
  const Color far = mix(f.sky.light, f.sky.shade, 0.6f);
  b.fill("-1.1 -0.1!, 1.1 -0.1!, 1.1 1.5!, 0.6 1.62, 0.1 1.4, -0.5 1.68, -1.1 1.45!", far);
  for (const auto& [x, y] : {std::pair{-0.86, 1.3}, {-0.7, 1.2}, {0.88, 1.2}})
    b.fill({{x, y + 0.75, kCorner}, {x + 0.09, y + 0.3}, {x + 0.07, y}, {x - 0.07, y}, {x - 0.09, y + 0.3}},
           mix(f.sky.shade, hex(0x1C3A2C), 0.4f));
  b.fill("-1.1 -0.1!, 1.1 -0.1!, 1.1 1.05!, 0.4 1.15, -0.4 0.95, -1.1 1.2!",
         Fill(f.sky.shade, mix(f.sky.shade, hex(0x1C3A2C), 0.3f)));
}
void ground::fire(const Brush& b, const Figure& f) {
  wall(b, f);
  const auto flames = [&](double high, double phase, Fill fill) {
    for (int i = 0; i < 9; ++i) {
      const double h = high * (0.62 + 0.38 * std::abs(std::sin(i * 2.3 + phase)) + 0.22 * std::abs(i - 4) / 4);
      const Brush s = b.at(-1.05 + i * 0.2625 + 0.05 * std::sin(i + phase), -0.2).stretched(i % 2 ? 1 : -1, 1);
      s.fill({{-0.3, 0, kCorner},
              {-0.2, h * 0.45},
              {-0.04, h * 0.72},
              {0.1, h, kCorner},
              {0.14, h * 0.7},
              {0.24, h * 0.4},
              {0.3, 0, kCorner}},
             fill);
    }
  };
  flames(2.1, 0, mix(f.sky.light, hex(0xE8703C), 0.35f));
  flames(1.5, 1.4, Fill(mix(f.sky.light, hex(0xF09048), 0.7f), hex(0xE8703C)));
  flames(0.95, 2.6, Fill(hex(0xF8C060), hex(0xF08A3C)));
  for (int i = 0; i < 14; ++i)
    b.disc(std::fmod(i * 0.618034, 1) * 2 - 1, 1.4 + std::fmod(i * 0.414214, 1) * 1.7, i % 3 ? 0.011 : 0.018,
           hex(0xFBD268).fade(0.9f));
}
void ground::vase(const Brush& b, const Figure& f) {
  wall(b, f);
  const Color dark = mix(f.sky.shade, hex(0x2A1A16), 0.65f);
  b.both([&](const Brush& s) {  // a band with a running key on both sides
    s.fill({{-1.1, -0.1, kCorner}, {-0.85, -0.1, kCorner}, {-0.85, kHigh, kCorner}, {-1.1, kHigh, kCorner}}, dark);
    keyPattern(s.at(-0.885, -0.05, 90), kHigh, 0.085, f.sky.light);
    s.line({{-0.845, -0.1}, {-0.845, kHigh}}, 0.014, tone::kGold.light);
  });
}

void keyPattern(const Brush& b, double length, double high, Color c) {
  const double step = high * 1.5, w = high * 0.16;
  b.line({{0, 0}, {length, 0}}, w, c);
  for (double x = 0; x + step <= length; x += step) {
    const Brush s = b.at(x, 0, 0, high);
    s.line("0.08 0!, 0.08 0.92!, 1.1 0.92!, 1.1 0.28!, 0.56 0.28!, 0.56 0.62!", 0.16, c);
  }
}

}  // namespace scenes
