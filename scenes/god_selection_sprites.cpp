#include "scenes/god_selection_sprites.h"

#include <string>

#include "scenes/look.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;
using namespace color;

namespace {

// A tile's frame, with a plate for the name at its foot. Two players share it from side to side.
void addFrame(const char* name, Color left, Color right, float width) {
  addSprite(name, [=](Painter& p, Rect r, Color tint) {
    constexpr float kRadius = 26, kPlate = 84;
    p.rounded({r.x, r.y, r.width, kPlate}, kRadius, {kNight.fade(0.86f) * tint, kDarkNight.fade(0.94f) * tint});
    p.outline(r, kRadius, width, left * tint);
    if (!(left == right))
      p.outline({r.x + width, r.y + width, r.width - 2 * width, r.height - 2 * width}, kRadius - width, width,
                right * tint);
  });
}

void addTrophy(const char* name, Color metal) {
  addSprite(name, [metal](Painter& p, Rect r, Color tint) {
    const Color light = mix(metal, Color{}, 0.35f) * tint, dark = mix(metal, kInk, 0.3f) * tint;
    Pen pen(p, r, dark);
    pen.arc({-0.48f, 0.34f}, 0.3f, 180, 360, 0.12f);
    pen.arc({0.48f, 0.34f}, 0.3f, 0, 180, 0.12f);
    Pen(p, r, light)
        .area({{-0.55f, 0.78f}, {0.55f, 0.78f}, {0.42f, 0.1f}, {0.12f, -0.18f}, {-0.12f, -0.18f}, {-0.42f, 0.1f}});
    pen.bar({-0.1f, -0.5f, 0.2f, 0.4f}, 0.02f);
    pen.bar({-0.42f, -0.78f, 0.84f, 0.3f}, 0.06f);
  });
}

}  // namespace

void addGodSelectionSprites() {
  addSprite("godselect.sky", [](Painter& p, Rect r, Color tint) {
    const float horizon = r.y + r.height * 0.56f;
    p.rounded({r.x, horizon, r.width, r.y + r.height - horizon}, 0,
              {Color::hex(0x96D4E8) * tint, Color::hex(0xCEECF2) * tint});
    p.rounded({r.x, r.y, r.width, horizon - r.y}, 0, {Color::hex(0x60B0CE) * tint, Color::hex(0x1E608C) * tint});
  });
  addFrame("frame_white", mix(kStone, kInk, 0.25f), mix(kStone, kInk, 0.25f), 8);
  addFrame("frame_yellow", kGold, kGold, 12);
  addFrame("frame_blue", kPlayers[0], kPlayers[0], 16);
  addFrame("frame_coral", kPlayers[1], kPlayers[1], 16);
  addFrame("frame_bluecoral", kPlayers[0], kPlayers[1], 12);
  addTrophy("trophy.gold", kGold);
  addTrophy("trophy.silver", Color::hex(0xB9C4CC));
  addTrophy("trophy.gold.open", mix(kStone, kInk, 0.2f).fade(0.5f));
  addTrophy("trophy.silver.open", mix(kStone, kInk, 0.2f).fade(0.5f));
  addSprite("hero.mark", [](Painter& p, Rect r, Color tint) {
    if (const Sprite* star = findSprite("power.ready")) star->draw(p, r, tint);
  });
}

}  // namespace scenes
