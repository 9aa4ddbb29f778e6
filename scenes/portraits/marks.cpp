// What stands on and beside the portraits: frames, trophies, locks, the hero's mark, the computer players' medals.
#include <algorithm>
#include <string>

#include "scenes/look.h"
#include "scenes/portraits/brush.h"
#include "scenes/portraits/portraits.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

namespace {

// A brush whose unit is half the smaller side, in the middle.
Brush inSquare(Painter& p, Rect r, Color tint) { return {p, r, tint, r.centre(), std::min(r.width, r.height) / 2}; }

void frame(Painter& p, Rect r, Color tint, Color left, Color right) {
  const float width = r.width * 0.052f, radius = r.width * 0.092f;
  const auto band = [&](Rect side, Color c) {  // one half of it, or all
    const float far = side.x + side.width;
    const Brush b(p, side, tint, {0, 0}, 1);
    const auto ringOf = [&](float in, float thick, Fill f) {
      const Outline outer = roundedBox({r.x + in, r.y + in, r.width - 2 * in, r.height - 2 * in}, radius - in);
      const float deep = in + thick;
      b.fill(
          withHole(outer, roundedBox({r.x + deep, r.y + deep, r.width - 2 * deep, r.height - 2 * deep}, radius - deep)),
          f);
    };
    if (far <= side.x) return;
    ringOf(0, width, Fill(mix(c, Color{1, 1, 1}, 0.28f), mix(c, color::kInk, 0.12f)));
    ringOf(0, width * 0.16f, mix(c, color::kInk, 0.45f));
    ringOf(width * 0.84f, width * 0.22f, mix(c, color::kInk, 0.5f));
    ringOf(width * 0.3f, width * 0.16f, mix(c, Color{1, 1, 1}, 0.6f));
  };
  if (left == right) return band(r, left);
  band({r.x, r.y, r.width / 2, r.height}, left);
  band({r.x + r.width / 2, r.y, r.width / 2, r.height}, right);
}

// A cup seen a little from above.
void trophy(const Brush& b, const Tone& metal, bool won) {
  const Color shine = mix(metal.light, Color{1, 1, 1}, 0.7f);
  b.both([&](const Brush& s) {
    s.form(strand("-0.46 0.6, -0.88 0.66, -0.84 0.2, -0.34 -0.02", 0.1, 0.13, 0.08), metal, 0.04);
  });
  b.form("-0.46 -0.62!, 0.46 -0.62!, 0.52 -0.92!, -0.52 -0.92!", won ? Tone(hex(0x2C5A7C), hex(0x1C3C58)) : metal,
         0.07);
  b.form("-0.08 -0.1!, 0.08 -0.1!, 0.1 -0.42, 0.34 -0.62!, -0.34 -0.62!, -0.1 -0.42", metal, 0.05);
  b.form("-0.6 0.78!, 0.6 0.78!, 0.53 0.28, 0.26 -0.1, 0 -0.18, -0.26 -0.1, -0.53 0.28", metal, 0.16);
  b.form(oval(0, -0.22, 0.17, 0.07), metal, 0.05);
  b.stroke("-0.46 0.62, -0.41 0.28, -0.2 0.01", 0.03, 0.09, 0.02, shine);
  b.fill(oval(0, 0.8, 0.66, 0.13), metal.light);
  b.fill(oval(0, 0.81, 0.56, 0.085), {metal.shade, mix(metal.shade, metal.light, 0.5f)});
  Knots star;
  for (int i = 0; i < 10; ++i) {
    const double a = i * 36 * 0.0174533, far = i % 2 ? 0.11 : 0.25;
    star.push_back({std::sin(a) * far, std::cos(a) * far, kCorner});
  }
  b.at(0.03, 0.27).fill(star, metal.shade);
  if (won) b.at(0, 0.3).fill(star, shine);
}

void lock(const Brush& b, bool open, const Tone& body = tone::kGold) {
  b.form(strand(open ? "-0.52 0.38, -0.46 0.68, -0.12 0.86, 0.24 0.68, 0.36 0.3, 0.36 -0.1"
                     : "-0.36 -0.1, -0.36 0.4, -0.22 0.7, 0 0.8, 0.22 0.7, 0.36 0.4, 0.36 -0.1",
                0.2, 0.2, 0.2),
         tone::kSilver, 0.06);
  b.form("-0.62 0.14, 0 0.2, 0.62 0.14, 0.68 -0.3, 0.5 -0.8, 0 -0.92, -0.5 -0.8, -0.68 -0.3", body, 0.1);
  b.fill(oval(0, -0.34, 0.42, 0.42), body.shade);
  b.fill(oval(0, -0.34, 0.36, 0.36), open ? hex(0x84AC60) : hex(0x246E96));
  b.fill(oval(0, -0.26, 0.12, 0.12), color::kMarble);
  b.fill("-0.05 -0.28!, 0.05 -0.28!, 0.1 -0.56!, -0.1 -0.56!", color::kMarble);
}

void heroMark(const Brush& b) {
  const Vec2 corner = b.onPicture({-1, -1});
  drawMedal(b.painter(), {corner.x, corner.y, 2 * b.unit(), 2 * b.unit()}, hex(0xB4502C), b.tint());
  const Color c = color::kMarble;
  b.fill(
      "-0.44 -0.06, -0.36 0.34, 0 0.5, 0.36 0.34, 0.44 -0.06, 0.4 -0.5!, 0.14 -0.56!, 0.1 -0.12!, 0.3 0.02, 0.1 0.06, "
      "0 -0.2, -0.1 0.06, -0.3 0.02, -0.1 -0.12!, -0.14 -0.56!, -0.4 -0.5!",
      c);
  b.stroke("-0.58 0.1, -0.4 0.56, 0 0.7, 0.4 0.56, 0.58 0.1", 0.06, 0.17, 0.06, tone::kGold.light);
}

// The stronger the player, the higher the building; the strongest has a wreath.
void computerPlayer(const Brush& b, int level) {
  const Vec2 corner = b.onPicture({-1, -1});
  drawMedal(b.painter(), {corner.x, corner.y, 2 * b.unit(), 2 * b.unit()}, color::kMedals[(level + 1) % 5], b.tint());
  const Tone stone(color::kMarble, hex(0xBCA88C));
  const int floors = std::min(level, 3);
  const double high = floors == 1 ? 0.56 : floors == 2 ? 0.4 : 0.3;
  double y = -0.28 - 0.08 * floors - (level > 3 ? 0.12 : 0);
  for (int i = 0; i < floors; ++i, y += high) {
    const Brush s = b.at(0, y, 0, high).stretched((0.5 - 0.1 * i) / high, 1);
    s.form("-1 0!, 1 0!, 1 0.94!, -1 0.94!", stone, 0.13);
    s.fill("-0.14 0.04!, -0.14 0.42, 0 0.58, 0.14 0.42, 0.14 0.04!", hex(0x265CB0));
  }
  if (level >= 4)
    b.at(0, y - 0.02)
        .form("-0.25 0!, -0.22 0.18, 0 0.31, 0.22 0.18, 0.25 0!", Tone(hex(0x4C84D8), hex(0x265CB0)), 0.05);
  if (level < 5) return;
  b.both([&](const Brush& s) {
    for (int i = 0; i < 5; ++i)
      s.at(0, 0, 38 + i * 19).at(0, 0.7, -20).fill("0 -0.12!, 0.09 0.05, 0 0.24!, -0.09 0.05", tone::kGold.light);
  });
}

}  // namespace

void addMarks() {
  using namespace color;
  static constexpr struct {
    const char* name;
    Color left, right;
  } kFrames[] = {{"frame_white", kMarble, kMarble},
                 {"frame_yellow", kGold, kGold},
                 {"frame_blue", kPlayers[0], kPlayers[0]},
                 {"frame_coral", kPlayers[1], kPlayers[1]},
                 {"frame_bluecoral", kPlayers[0], kPlayers[1]}};
  for (const auto& f : kFrames)
    addSprite(f.name, [f](Painter& p, Rect r, Color tint) { frame(p, r, tint, f.left, f.right); });

  const auto add = [](std::string name, auto draw) {
    addSprite(std::move(name), [draw](Painter& p, Rect r, Color tint) { draw(inSquare(p, r, tint)); });
  };
  add("GoldActive", [](const Brush& b) { trophy(b, tone::kGold, true); });
  add("SilverActive", [](const Brush& b) { trophy(b, tone::kSilver, true); });
  add("GoldInctive", [](const Brush& b) { trophy(b, Tone(hex(0xB0A48C), hex(0x8C826E)), false); });
  add("SilverInactive", [](const Brush& b) { trophy(b, Tone(hex(0xA4A8AC), hex(0x80868C)), false); });
  add("HeroMark", heroMark);
  add("lock.closed", [](const Brush& b) { lock(b, false); });
  add("lock.iron", [](const Brush& b) { lock(b, false, Tone(hex(0xA9B2BA), hex(0x66727E))); });
  add("lock.open", [](const Brush& b) { lock(b, true); });
  for (int level = 1; level <= 5; ++level)
    add("CPU" + std::to_string(level), [level](const Brush& b) { computerPlayer(b, level); });
}

}  // namespace scenes
