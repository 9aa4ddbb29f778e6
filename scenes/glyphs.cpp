// Small pictures that float over the board: hearts, notes, hands. White, so that the effect's colour shows.
#include "scenes/effects.h"
#include "scenes/look.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;

namespace {

void arrowDown(Pen& p) {
  p.area({{-0.28f, 0.9f}, {0.28f, 0.9f}, {0.28f, -0.05f}, {-0.28f, -0.05f}});
  p.area({{-0.72f, 0.02f}, {0.72f, 0.02f}, {0, -0.9f}});
}
void hand(Pen& p) {  // open, fingers down
  for (int finger = 0; finger < 4; ++finger) {
    const float x = -0.42f + 0.28f * float(finger), low = finger == 1 || finger == 2 ? -0.9f : -0.72f;
    p.line({{x, 0.1f}, {x, low}}, 0.23f);
  }
  p.area({{-0.54f, 0.62f}, {0.54f, 0.62f}, {0.54f, -0.08f}, {-0.54f, -0.08f}});
  p.line({{0.48f, 0.28f}, {0.86f, -0.2f}}, 0.24f);
  p.shade(0.82f), p.area({{-0.36f, 0.95f}, {0.36f, 0.95f}, {0.42f, 0.6f}, {-0.42f, 0.6f}}), p.shade(1);
}
void cross(Pen& p) {
  p.line({{-0.7f, -0.7f}, {0.7f, 0.7f}}, 0.36f);
  p.line({{-0.7f, 0.7f}, {0.7f, -0.7f}}, 0.36f);
}
void blades(Pen& p) {
  for (float side : {-1.f, 1.f}) {
    p.area({{side * 0.95f, 0.95f}, {side * 0.62f, 0.86f}, {side * -0.42f, -0.3f}, {side * -0.3f, -0.42f}});
    p.shade(0.8f), p.line({{side * -0.62f, -0.2f}, {side * -0.2f, -0.62f}}, 0.14f), p.shade(1);
    p.shade(0.8f), p.line({{side * -0.4f, -0.4f}, {side * -0.78f, -0.78f}}, 0.16f), p.shade(1);
  }
}
void spiral(Pen& p) { p.line(Pen::arcPoints({}, 0.12f, 0, 900, 0.86f), 0.17f); }
void chase(Pen& p) {
  for (float turn : {0.f, 180.f}) {
    p.line(Pen::arcPoints({}, 0.7f, turn + 15, turn + 140, 0.7f), 0.16f);
    const Vec2 tip = Pen::arcPoints({}, 0.7f, 0, turn + 178, 0.7f).back(),
               out = Pen::arcPoints({}, 0.98f, 0, turn + 142, 0.98f).back(),
               in = Pen::arcPoints({}, 0.42f, 0, turn + 142, 0.42f).back();
    p.area({tip, out, in});
  }
}
void bar(Pen& p) {
  p.ring({}, 0.86f, 0.16f);
  p.line({{-0.56f, 0.56f}, {0.56f, -0.56f}}, 0.16f);
}
void broken(Pen& p) {
  for (float turn : {0.f, 90.f, 180.f, 270.f}) p.line(Pen::arcPoints({}, 0.84f, turn + 14, turn + 76, 0.84f), 0.2f);
}
void heart(Pen& p) {
  p.disc({-0.38f, 0.3f}, 0.42f);
  p.disc({0.38f, 0.3f}, 0.42f);
  p.area({{-0.74f, 0.1f}, {0.74f, 0.1f}, {0, -0.85f}});
  p.area({{-0.4f, 0.3f}, {0.4f, 0.3f}, {0.4f, 0}, {-0.4f, 0}});
}
void note(Pen& p) {
  p.disc({-0.3f, -0.6f}, 0.32f);
  p.line({{-0.04f, -0.6f}, {-0.04f, 0.85f}}, 0.12f);
  p.line({{-0.04f, 0.82f}, {0.55f, 0.45f}, {0.5f, 0.1f}}, 0.16f);
}
void butterfly(Pen& p) {
  for (float side : {-1.f, 1.f}) {
    p.area({{0, 0.05f}, {side * 0.35f, 0.75f}, {side * 0.9f, 0.7f}, {side * 0.8f, 0.1f}});
    p.shade(0.85f), p.area({{0, 0.05f}, {side * 0.7f, 0}, {side * 0.6f, -0.6f}, {side * 0.2f, -0.5f}}), p.shade(1);
  }
  p.shade(0.5f), p.line({{0, 0.45f}, {0, -0.5f}}, 0.12f), p.shade(1);
}
void apple(Pen& p) {
  p.disc({-0.24f, -0.15f}, 0.52f);
  p.disc({0.24f, -0.15f}, 0.52f);
  p.shade(0.6f), p.line({{0, 0.25f}, {0.12f, 0.75f}}, 0.1f), p.shade(1);
  p.shade(0.8f), p.area({{0.1f, 0.5f}, {0.45f, 0.85f}, {0.7f, 0.65f}}), p.shade(1);
}
void leaf(Pen& p) {
  p.area({{0, 0.9f}, {0.42f, 0.25f}, {0.36f, -0.3f}, {0, -0.75f}, {-0.36f, -0.3f}, {-0.42f, 0.25f}});
  p.shade(0.7f), p.line({{0, 0.7f}, {0, -0.95f}}, 0.08f), p.shade(1);
}
void feather(Pen& p) {
  p.area({{0.1f, 0.95f}, {0.36f, 0.4f}, {0.24f, -0.4f}, {0, -0.6f}, {-0.24f, -0.2f}, {-0.2f, 0.45f}});
  p.shade(0.7f), p.line({{0.08f, 0.8f}, {-0.06f, -0.95f}}, 0.07f), p.shade(1);
}
void sword(Pen& p) {
  p.area({{0, 1}, {0.14f, 0.8f}, {0.12f, -0.45f}, {-0.12f, -0.45f}, {-0.14f, 0.8f}});
  p.shade(0.75f), p.line({{-0.36f, -0.5f}, {0.36f, -0.5f}}, 0.14f), p.shade(1);
  p.shade(0.75f), p.line({{0, -0.5f}, {0, -0.95f}}, 0.14f), p.shade(1);
}
void star(Pen& p) { p.star({}, 0.95f); }
void eyes(Pen& p) {
  for (float side : {-1.f, 1.f})
    p.area({{side * 0.85f, 0.2f}, {side * 0.5f, 0.34f}, {side * 0.15f, 0}, {side * 0.5f, -0.1f}});
}
void cloud(Pen& p) {
  p.shade(0.9f), p.disc({-0.45f, -0.05f}, 0.42f), p.shade(1);
  p.shade(0.9f), p.disc({0.42f, -0.08f}, 0.46f), p.shade(1);
  p.disc({0, 0.18f}, 0.55f);
}
void bolt(Pen& p) {
  p.area({{0.25f, 1}, {-0.4f, 0}, {0, 0}});
  p.area({{0.4f, 0.1f}, {-0.05f, 0.1f}, {-0.25f, -1}});
}
void corn(Pen& p) {  // an ear, its grains slanting outwards
  p.shade(0.75f), p.line({{0, 0.3f}, {0, -0.98f}}, 0.09f), p.shade(1);
  for (int i = 0; i < 4; ++i) {
    const float y = -0.35f + 0.3f * float(i);
    for (float side : {-1.f, 1.f})
      p.area({{0, y}, {side * 0.36f, y + 0.12f}, {side * 0.42f, y + 0.46f}, {side * 0.1f, y + 0.32f}});
  }
  p.area({{0, 0.98f}, {0.14f, 0.7f}, {0, 0.48f}, {-0.14f, 0.7f}});
}
void flame(Pen& p) {
  p.disc({0, -0.4f}, 0.5f);
  p.area({{-0.48f, -0.3f}, {0.48f, -0.3f}, {0.1f, 0.95f}});
}

}  // namespace

void addGlyphs() {
  using Draw = void (*)(Pen&);
  static constexpr std::pair<const char*, Draw> kGlyphs[] = {
      {"arrow", arrowDown},     {"hand", hand},   {"cross", cross},   {"blades", blades},   {"spiral", spiral},
      {"chase", chase},         {"bar", bar},     {"broken", broken}, {"heart", heart},     {"note", note},
      {"butterfly", butterfly}, {"apple", apple}, {"leaf", leaf},     {"feather", feather}, {"sword", sword},
      {"star", star},           {"eyes", eyes},   {"cloud", cloud},   {"bolt", bolt},       {"corn", corn},
      {"flame", flame}};
  for (const auto& [name, draw] : kGlyphs)
    addSprite(std::string("glyph.") + name, [draw = draw](Painter& painter, Rect rect, Color tint) {
      Pen pen(painter, rect, tint);
      draw(pen);
    });
  // Shafts of light from above, which fade around who stands in them: he keeps his colour.
  addSprite("glyph.beam", [](Painter& p, Rect r, Color tint) {
    const auto shaft = [&](float middle, float half, float opacity) {
      const auto at = [&](float side, float height) {
        const float spread = mix(0.1f, 0.045f, height);
        return Vec2{r.centre().x + ((middle + side * half) * spread - 0.2f * height) * r.width,
                    r.y + height * r.height};
      };
      constexpr float kBrightest = 0.2f;
      const Vec2 low[] = {at(-1, 0), at(1, 0), at(1, kBrightest), at(-1, kBrightest)};
      const Vec2 high[] = {at(-1, kBrightest), at(1, kBrightest), at(1, 1), at(-1, 1)};
      p.polygon(low, {tint.fade(opacity), tint.fade(0)});
      p.polygon(high, {tint.fade(0), tint.fade(opacity)});
    };
    for (const float middle : {-0.8f, -0.42f, 0.1f, 0.5f, 0.86f})
      for (const float half : {0.26f, 0.18f, 0.1f}) shaft(middle, half, 0.11f);
  });
  addSprite("glyph.rays", drawRays);
  // Around the winner's feet: his roof shows its colour inside.
  addSprite("glyph.hoop",
            [](Painter& p, Rect r, Color tint) { p.ring(r.centre(), r.width / 2, r.width * 0.08f, tint); });
  // A soft ring.
  addSprite("glyph.halo", [](Painter& p, Rect r, Color tint) {
    const float middle = r.width * 0.45f;
    for (int i = 1; i <= 8; ++i) {
      const float half = r.width * 0.05f * float(i) / 8;
      p.ring(r.centre(), middle + half, 2 * half, tint.fade(0.2f));
    }
  });
}

}  // namespace scenes
