#include "scenes/look.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <string>

#include "scenes/pen.h"

namespace scenes {

using namespace runtime;
using namespace color;

namespace {

constexpr Color kWhite{1, 1, 1}, kShadow{0.03f, 0.09f, 0.14f, 0.4f};

Fill tinted(Fill f, Color tint) { return {f.top * tint, f.bottom * tint}; }
Rect inset(Rect r, float by) { return {r.x + by, r.y + by, r.width - 2 * by, r.height - 2 * by}; }

}  // namespace

void drawPlate(Painter& p, Rect r, float radius, Fill face, Color edge, float edgeWidth, Color tint) {
  p.shadow({r.x, r.y - 7, r.width, r.height}, radius, 22, kShadow.fade(tint.a));
  p.rounded(r, radius, tinted({mix(edge, kWhite, 0.18f), mix(edge, kInk, 0.22f)}, tint));
  const Rect inner = inset(r, edgeWidth);
  p.rounded(inner, radius - edgeWidth, tinted(face, tint));
  // Light catches the upper rim.
  p.outline(inner, radius - edgeWidth, 1.5f, Color{1, 1, 1, 0.22f}.fade(tint.a));
}

void drawButton(Painter& p, Rect r, Fill face, Color tint) {
  const float radius = std::min(r.height / 2, 46.f), edge = std::clamp(r.height * 0.05f, 3.f, 5.f);
  drawPlate(p, r, radius, face, kGold, edge, tint);
  const Rect gloss{r.x + radius * 0.42f, r.y + r.height * 0.56f, r.width - radius * 0.84f, r.height * 0.33f};
  p.rounded(gloss, gloss.height * 0.5f, {Color{1, 1, 1, 0.26f}.fade(tint.a), Color{1, 1, 1, 0.03f}.fade(tint.a)});
}

void drawMedal(Painter& p, Rect r, Color face, Color tint) {
  const Vec2 c = r.centre();
  const float radius = std::min(r.width, r.height) / 2, rim = std::max(radius * 0.09f, 2.f);
  p.shadow({c.x - radius, c.y - radius * 1.08f, 2 * radius, 2 * radius}, radius, radius * 0.35f, kShadow.fade(tint.a));
  p.disc(c, radius, tinted({mix(kGold, kWhite, 0.35f), mix(kGold, kInk, 0.35f)}, tint));
  p.disc(c, radius - rim, tinted({mix(kGold, kInk, 0.45f), mix(kGold, kWhite, 0.1f)}, tint));
  p.disc(c, radius - rim * 1.4f, tinted({mix(face, kWhite, 0.22f), mix(face, kInk, 0.38f)}, tint));
  // A soft light from above on the enamel.
  const float glow = radius * 0.62f;
  p.shadow({c.x - glow / 2, c.y + radius * 0.18f - glow / 4, glow, glow / 2}, glow / 4, glow * 1.1f,
           Color{1, 1, 1, 0.34f}.fade(tint.a));
}

void drawRays(Painter& p, Rect r, Color light) {
  const Pen pen(p, r, light.fade(0.1f));
  for (int i = 0; i < 16; ++i)
    for (float far = i % 2 ? 0.72f : 1, size = far; size > 0.4f * far; size -= 0.06f) {  // so that they fade outwards
      const auto at = [&](float aside, float along) {
        const float turn = (22.5f * float(i) + aside) * kRadians;
        return Vec2{std::sin(turn), std::cos(turn)} * along;
      };
      pen.area({at(0, 0.25f), at(-5, 0.55f * size), at(0, size), at(5, 0.55f * size)});
    }
}

namespace {

void addIcon(const char* name, std::function<void(Pen&)> draw) {
  addSprite(std::string("icon.").append(name), [draw = std::move(draw)](Painter& p, Rect r, Color tint) {
    Pen pen(p, r, tint);
    draw(pen);
  });
}

void addIcons() {
  addIcon("pause", [](Pen& p) {
    p.bar({-0.55f, -0.7f, 0.38f, 1.4f}, 0.12f);
    p.bar({0.17f, -0.7f, 0.38f, 1.4f}, 0.12f);
  });
  addIcon("play", [](Pen& p) { p.area({{-0.45f, 0.78f}, {0.72f, 0}, {-0.45f, -0.78f}}); });
  addIcon("info", [](Pen& p) {
    p.disc({0, 0.58f}, 0.17f);
    p.bar({-0.14f, -0.75f, 0.28f, 1.02f}, 0.1f);
  });
  addIcon("mail", [](Pen& p) {
    p.line({{-0.78f, -0.5f}, {-0.78f, 0.5f}, {0.78f, 0.5f}, {0.78f, -0.5f}}, 0.14f, true);
    p.line({{-0.74f, 0.46f}, {0, -0.1f}, {0.74f, 0.46f}}, 0.14f);
  });
  addIcon("hourglass", [](Pen& p) {
    p.bar({-0.62f, 0.68f, 1.24f, 0.2f}, 0.08f);
    p.bar({-0.62f, -0.88f, 1.24f, 0.2f}, 0.08f);
    p.line({{-0.44f, 0.66f}, {-0.44f, 0.4f}, {-0.08f, 0}, {-0.44f, -0.4f}, {-0.44f, -0.66f}}, 0.11f);
    p.line({{0.44f, 0.66f}, {0.44f, 0.4f}, {0.08f, 0}, {0.44f, -0.4f}, {0.44f, -0.66f}}, 0.11f);
    p.area({{-0.26f, 0.36f}, {0.26f, 0.36f}, {0, 0.06f}});
    p.area({{-0.38f, -0.64f}, {0, -0.3f}, {0.38f, -0.64f}});
  });
  addIcon("close", [](Pen& p) {
    p.line({{-0.52f, -0.52f}, {0.52f, 0.52f}}, 0.24f);
    p.line({{-0.52f, 0.52f}, {0.52f, -0.52f}}, 0.24f);
  });
  addIcon("speaker", [](Pen& p) {
    p.bar({-0.82f, -0.28f, 0.4f, 0.56f}, 0.08f);
    p.area({{-0.5f, 0.26f}, {-0.02f, 0.68f}, {-0.02f, -0.68f}, {-0.5f, -0.26f}});
    p.arc({0, 0}, 0.38f, 45, 135, 0.13f);
    p.arc({0, 0}, 0.72f, 45, 135, 0.13f);
  });
  addIcon("music", [](Pen& p) {
    p.disc({-0.46f, -0.56f}, 0.24f);
    p.disc({0.48f, -0.4f}, 0.24f);
    p.line({{-0.28f, -0.56f}, {-0.28f, 0.46f}, {0.66f, 0.62f}, {0.66f, -0.4f}}, 0.13f);
    p.area({{-0.28f, 0.5f}, {0.66f, 0.68f}, {0.66f, 0.38f}, {-0.28f, 0.2f}});
  });
  addIcon("settings", [](Pen& p) {
    for (int i = 0; i < 8; ++i) {
      const float a = 45 * float(i) * kRadians;
      const Vec2 out{std::sin(a), std::cos(a)}, side{out.y * 0.17f, -out.x * 0.17f};
      p.area({out * 0.5f + side * 1.3f, out * 0.92f + side, out * 0.92f - side, out * 0.5f - side * 1.3f});
    }
    p.ring({0, 0}, 0.66f, 0.34f);
  });
  addIcon("trophy", [](Pen& p) {
    p.area(
        {{-0.5f, 0.82f}, {0.5f, 0.82f}, {0.44f, 0.3f}, {0.26f, -0.04f}, {0, -0.14f}, {-0.26f, -0.04f}, {-0.44f, 0.3f}});
    p.both([&](float side) { p.arc({side * 0.5f, 0.42f}, 0.26f, side > 0 ? 0 : 180, side > 0 ? 180 : 360, 0.13f); });
    p.bar({-0.09f, -0.5f, 0.18f, 0.5f}, 0.03f);
    p.bar({-0.4f, -0.82f, 0.8f, 0.3f}, 0.08f);
  });
  const std::array<const char*, 4> names{"right", "up", "left", "down"};
  for (std::size_t i = 0; i < 4; ++i)
    addIcon(names[i], [i](Pen& p) {
      const float angle = 90 * float(i) * kRadians, s = std::sin(angle), c = std::cos(angle);
      auto turned = [&](Vec2 v) { return Vec2{v.x * c - v.y * s, v.x * s + v.y * c}; };
      p.line({turned({-0.22f, 0.58f}), turned({0.34f, 0}), turned({-0.22f, -0.58f})}, 0.26f);
    });
}

}  // namespace

void addSprites() {
  const Fill light = kPlateFace, dark{kNight, kDarkNight};
  auto plate = [](const char* name, Fill face, Color edge, float width) {
    addSprite(name, [=](Painter& p, Rect r, Color tint) {
      drawPlate(p, r, std::min(26.f, std::min(r.width, r.height) / 2), face, edge, width, tint);
    });
  };
  plate("panel", light, mix(kStone, kInk, 0.25f), 3);
  plate("panel.gold", light, kGold, 5);
  plate("panel.player1", light, kPlayers[0], 6);
  plate("panel.player2", light, kPlayers[1], 6);
  addSprite("ribbon", [=](Painter& p, Rect r, Color tint) { drawPlate(p, r, r.height / 2, dark, kGold, 3, tint); });

  auto button = [](const char* name, Fill face) {
    addSprite(name, [=](Painter& p, Rect r, Color tint) { drawButton(p, r, face, tint); });
  };
  button("button.main", {kTerracotta, kDarkTerracotta});
  button("button.blue", {Color::hex(0x2C7BA6), kDarkBlue});
  button("button.chosen", {mix(kGold, kWhite, 0.25f), Color::hex(0xB07F26)});
  button("button.light", light);
  addSprite("button.round", [=](Painter& p, Rect r, Color tint) {
    const float size = std::min(r.width, r.height);
    const Vec2 c = r.centre();
    drawPlate(p, {c.x - size / 2, c.y - size / 2, size, size}, size / 2, dark, kGold, 3, tint);
  });

  for (int i = 0; i < 5; ++i)
    addSprite(std::string("medal.").append(1, char('1' + i)),
              [i](Painter& p, Rect r, Color tint) { drawMedal(p, r, kMedals[i], tint); });

  addSprite("toggle", [=](Painter& p, Rect r, Color tint) {
    p.rounded(r, 10, tinted({mix(kStone, kInk, 0.35f), mix(kStone, kInk, 0.15f)}, tint));
    p.rounded(inset(r, 3), 8, tinted({Color::hex(0xEFE6D2), Color::hex(0xFBF8F0)}, tint));
  });
  addSprite("check", [](Painter& p, Rect r, Color tint) {
    Pen(p, r, tint * kDarkTerracotta).line({{-0.5f, 0.02f}, {-0.12f, -0.4f}, {0.56f, 0.46f}}, 0.28f);
  });
  addSprite("field", [=](Painter& p, Rect r, Color tint) {
    p.rounded(r, 14, tinted({mix(kStone, kInk, 0.35f), mix(kStone, kInk, 0.15f)}, tint));
    p.rounded(inset(r, 3), 11, tinted({Color::hex(0xF3ECDB), Color::hex(0xFDFBF5)}, tint));
  });
  addSprite("slider.track", [](Painter& p, Rect r, Color tint) {
    p.rounded(r, r.height / 2, tinted({mix(kStone, kInk, 0.45f), mix(kStone, kInk, 0.25f)}, tint));
  });
  addSprite("slider.fill", [](Painter& p, Rect r, Color tint) {
    p.rounded(r, r.height / 2, tinted({mix(kGold, kWhite, 0.2f), kGold}, tint));
  });
  addSprite("slider.handle", [=](Painter& p, Rect r, Color tint) {
    drawPlate(p, r, std::min(r.width, r.height) / 2, light, kGold, 4, tint);
  });
  addSprite("dim", [](Painter& p, Rect r, Color tint) {
    p.rounded(r, 0, tinted({Color{0.05f, 0.12f, 0.18f, 0.5f}, Color{0.05f, 0.12f, 0.18f, 0.68f}}, tint));
  });
  addSprite("veil", [](Painter& p, Rect r, Color tint) {
    p.rounded(r, 0, tinted({Color::hex(0x2A6E92).fade(0.72f), Color::hex(0x12384F).fade(0.88f)}, tint));
  });
  addIcons();
}

}  // namespace scenes
