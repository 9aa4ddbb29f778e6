#include "scenes/match_sprites.h"

#include <array>
#include <cmath>
#include <vector>

#include "scenes/look.h"

namespace scenes {

using namespace runtime;
using namespace color;

namespace {

Color tinted(Color c, Color tint) { return c * tint; }
Rect around(Vec2 centre, float width, float height) {
  return {centre.x - width / 2, centre.y - height / 2, width, height};
}

// Points of an outline given from −1 to 1, x to the right and y up.
std::vector<Vec2> within(Rect r, std::initializer_list<Vec2> points) {
  std::vector<Vec2> placed;
  for (Vec2 p : points) placed.push_back({r.x + (p.x + 1) / 2 * r.width, r.y + (p.y + 1) / 2 * r.height});
  return placed;
}

// Two glasses between wooden plates; the sand and the plates' edges have the player's colour.
void hourglass(Painter& p, Rect r, Color sand, Color tint) {
  const Color wood = Color::hex(0xB98550), glass{1, 1, 1, 0.28f};
  // On a dark medal like the buttons in the corners: clouds pass behind, and the number of the last seconds is white.
  const float radius = r.height * 0.5f;
  p.shadow({r.centre().x - radius, r.centre().y - radius, 2 * radius, 2 * radius}, radius, 12,
           tinted({0, 0, 0, 0.3f}, tint));
  p.disc(r.centre(), radius, {tinted(sand, tint), tinted(sand, tint)});
  for (int i = 0; i < 2; ++i)  // twice, as it waits half transparent, and must not turn pale over a cloud
    p.disc(r.centre(), radius * 0.93f, {tinted(Color::hex(0x1F3348), tint), tinted(Color::hex(0x14202E), tint)});
  r = around(r.centre(), r.width * 0.62f, r.height * 0.68f);
  p.polygon(within(r, {{-0.72f, 0.82f}, {0.72f, 0.82f}, {0.5f, 0.3f}, {0.08f, 0}, {-0.08f, 0}, {-0.5f, 0.3f}}),
            tinted(glass, tint));
  p.polygon(within(r, {{-0.08f, 0}, {0.08f, 0}, {0.5f, -0.3f}, {0.72f, -0.82f}, {-0.72f, -0.82f}, {-0.5f, -0.3f}}),
            tinted(glass, tint));
  p.polygon(within(r, {{-0.52f, 0.42f}, {0.52f, 0.42f}, {0.4f, 0.24f}, {0, 0.02f}, {-0.4f, 0.24f}}),
            tinted(sand, tint));
  p.polygon(within(r, {{0, -0.42f}, {0.62f, -0.8f}, {-0.62f, -0.8f}}), tinted(sand, tint));
  for (const float y : {-0.9f, 0.9f}) {
    const Vec2 centre = within(r, {{0, y}})[0];
    p.rounded(around(centre, r.width * 0.98f, r.height * 0.12f), r.height * 0.05f, tinted(wood, tint));
  }
}

// Blown upwards to the right, with a pennant below.
void trumpet(Painter& p, Rect r, Color tint) {
  const Color dark = kGold * Color{0.72f, 0.66f, 0.55f, 1}, light = mix(kGold, Color{}, 0.45f);
  const auto tube = within(r, {{-0.92f, -0.34f}, {-0.1f, 0.02f}, {0.42f, 0.3f}});
  p.polygon(within(r, {{-0.52f, -0.14f}, {0.22f, 0.16f}, {0.14f, -0.78f}, {-0.16f, -0.52f}, {-0.46f, -0.98f}}),
            {tinted(kTerracotta, tint), tinted(kDarkTerracotta, tint)});
  p.line(tube, r.height * 0.13f, tinted(dark, tint));
  p.line(tube, r.height * 0.07f, tinted(light, tint));
  p.polygon(within(r, {{0.3f, 0.14f}, {0.34f, 0.4f}, {0.62f, 0.66f}, {0.7f, 0.16f}}),
            {tinted(light, tint), tinted(dark, tint)});
  p.polygon(within(r, {{0.6f, 0.64f}, {0.86f, 0.98f}, {0.98f, 0.02f}, {0.69f, 0.18f}}),
            {tinted(light, tint), tinted(dark, tint)});
  for (const Vec2 knob : {Vec2{-0.92f, -0.34f}, Vec2{-0.3f, -0.07f}})
    p.disc(within(r, {knob})[0], r.height * 0.085f, {tinted(light, tint), tinted(dark, tint)});
}

void cloud(Painter& p, Rect r, Color tint) {
  const Vec2 puffs[] = {{-0.6f, -0.3f}, {-0.25f, 0.1f}, {0.2f, 0.2f}, {0.6f, -0.25f}, {0, -0.3f}};
  const float sizes[] = {0.32f, 0.42f, 0.46f, 0.34f, 0.42f};
  for (std::size_t i = 0; i < 5; ++i)
    p.disc(within(r, {puffs[i]})[0], r.height * sizes[i],
           {tinted({1, 1, 1, 0.96f}, tint), tinted({0.86f, 0.93f, 0.97f, 0.96f}, tint)});
}

// A glow that fades outwards.
void halo(Painter& p, Rect r, Color color, Color tint) {
  const float radius = std::min(r.width, r.height) / 2;
  for (int ring = 5; ring >= 1; --ring)
    p.disc(r.centre(), radius * (0.55f + 0.09f * float(ring)), tinted(color.fade(0.16f), tint));
}

void star(Painter& p, Vec2 centre, float radius, Color color) {
  std::array<Vec2, 4> arm;
  for (int i = 0; i < 4; ++i) {
    const float a = float(i) * 45 * kRadians;
    const Vec2 along{std::sin(a) * radius * (i % 2 ? 0.6f : 1), std::cos(a) * radius * (i % 2 ? 0.6f : 1)};
    const Vec2 across{std::cos(a) * radius * 0.16f, -std::sin(a) * radius * 0.16f};
    arm = {centre + along, centre + across, centre - along, centre - across};
    p.polygon(arm, color);
  }
}

}  // namespace

void addPlayerSprites(int player, Color own) {
  const std::string number = std::to_string(player + 1);
  // Light around his name and his medal: a bright rim, which shows on sand and on rock, and what it casts around.
  addSprite("glow.player" + number, [player](Painter& p, Rect r, Color tint) {
    const Rect name = around(r.centre() + Vec2{0, 104}, 372, 92),
               medal = around(r.centre() + Vec2{player == 0 ? -88.f : 88.f, -38}, 204, 204);
    const auto shine = [&](float wider, float soft, Color light) {
      for (const Rect& lit : {name, medal}) {
        const Rect wide = around(lit.centre(), lit.width + 2 * wider, lit.height + 2 * wider);
        p.shadow(wide, wide.height / 2, soft, tinted(light, tint));
      }
    };
    shine(16, 70, Color::hex(0xFFB52E));
    shine(12, 24, Color::hex(0xFFC94A));
    shine(8, 3, Color::hex(0xFFE89A));
  });
  addSprite("rim.player" + number, [own](Painter& p, Rect r, Color tint) {
    const float radius = r.width / 2, thin = std::max(radius * 0.02f, 1.5f);
    p.ring(r.centre(), radius, radius * 0.15f, tinted(mix(own, kInk, 0.65f), tint));
    p.ring(r.centre(), radius - thin, radius * 0.15f - 2 * thin, tinted(own, tint));
  });
  addSprite("card.player" + number, [own](Painter& p, Rect r, Color tint) {
    drawPlate(p, r, std::min(26.f, std::min(r.width, r.height) / 2), kPlateFace, own, 6, tint);
  });
  addSprite("ribbon.player" + number, [own](Painter& p, Rect r, Color tint) {
    drawPlate(p, r, r.height / 2, {kNight, kDarkNight}, own, 5, tint);
  });
  addSprite("hourglass." + number, [own](Painter& p, Rect r, Color tint) { hourglass(p, r, own, tint); });
  for (const bool withStar : {false, true})
    addSprite("banner.player" + number + (withStar ? ".star" : ""), [own, withStar](Painter& p, Rect r, Color tint) {
      drawPlate(p, r, r.height / 2, {mix(own, Color{}, 0.35f), own}, kGold, 4, tint);
      if (withStar) findSprite("power.ready")->draw(p, around(r.centre(), r.height, r.height), tint);
    });
}

void addMatchSprites() {
  for (int player : {0, 1}) addPlayerSprites(player, kPlayers[player]);
  // Faces that a power's button takes when it means something else: to end it, or to go over to the other worker.
  const Fill blue{Color::hex(0x2C7BA6), kDarkBlue}, olive{Color::hex(0x6E9A4C), Color::hex(0x45682C)};
  for (const auto& [name, face] :
       {std::pair{"ButtonSkipSwap", blue}, {"ButtonLull", blue}, {"ButtonOtherPawn", olive}, {"ButtonLeave", olive}})
    addSprite(name, [face = face](Painter& p, Rect r, Color tint) { drawButton(p, r, face, tint); });
  addSprite("hourglass.rim", [](Painter& p, Rect r, Color tint) {
    const float radius = r.height * 0.47f;
    p.outline(around(r.centre(), 2 * radius, 2 * radius), radius, 8, tinted(kGold, tint));
    p.disc(r.centre(), radius * 1.08f, {tinted(kGold.fade(0.22f), tint), tinted(kGold.fade(0.22f), tint)});
  });
  addSprite("hourglass.shade", [](Painter& p, Rect r, Color tint) {  // below the number
    const Color night = tinted(Color::hex(0x14202E).fade(0.7f), tint);
    p.disc(r.centre(), r.width / 2, {night, night});
  });
  addSprite("glow.power", [](Painter& p, Rect r, Color tint) { halo(p, r, kGold, tint); });

  // A hero's power, to be used once.
  addSprite("power.ready", [](Painter& p, Rect r, Color tint) {
    drawMedal(p, r, kNight, tint);  // of neither player's colour
    star(p, r.centre(), r.width * 0.32f, tinted(kGold, tint));
  });
  addSprite("power.spent", [](Painter& p, Rect r, Color tint) {
    drawMedal(p, r, Color::hex(0x8C8C88), tint);
    star(p, r.centre(), r.width * 0.32f, tinted(Color::hex(0xB8B6AE), tint));
  });
  addSprite("coin", [](Painter& p, Rect r, Color tint) { drawMedal(p, r, Color::hex(0x9664AA), tint); });

  // Player 1's colour everywhere, and player 2's over it from a slanting line on. His god may stand before that.
  addSprite("versus.left", [](Painter& p, Rect r, Color tint) {
    p.rounded(r, 0, {tinted(Color::hex(0x2C7BA6), tint), tinted(kDarkBlue, tint)});
  });
  addSprite("versus.right", [](Painter& p, Rect r, Color tint) {
    p.polygon(within(r, {{-0.12f, -1}, {0.12f, 1}, {1, 1}, {1, -1}}),
              {tinted(kTerracotta, tint), tinted(kDarkTerracotta, tint)});
    p.line(within(r, {{-0.12f, -1}, {0.12f, 1}}), 12, tinted(kGold, tint));
  });
  addSprite("versus.foot", [](Painter& p, Rect r, Color tint) {
    const Color night = tinted(kDarkNight, tint);
    for (int layer = 0; layer < 2; ++layer) p.rounded(r, 0, {night.fade(0), night.fade(0.9f)});  // soon quite dark
  });
  addSprite("versus.emblem", [](Painter& p, Rect r, Color tint) {
    halo(p, r, kGold, {1, 1, 1, tint.a});
    drawMedal(p, around(r.centre(), r.width * 0.74f, r.height * 0.74f), kNight, {1, 1, 1, tint.a});
    const float size = r.height * 0.3f, width = p.textWidth("VS", Font::kTitle, size);
    p.text({r.centre().x - width / 2, r.centre().y - size * 0.35f}, "VS", Font::kTitle, size, kMarble.fade(tint.a));
  });

  addSprite("cloud", cloud);
  addSprite("trumpet", trumpet);
  addSprite("flake", [](Painter& p, Rect r, Color tint) {
    p.rounded({r.x, r.y + r.height * 0.2f, r.width, r.height * 0.6f}, 0.08f * r.width, tint);
  });
}

}  // namespace scenes
