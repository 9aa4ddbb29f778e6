#include "scenes/god_selection_sprites.h"

#include <array>
#include <cmath>

#include "scenes/look.h"

namespace scenes {

using namespace runtime;
using namespace color;

namespace {

// Long, low swells, from the horizon to the foot of the picture.
void drawSea(Painter& p, Rect r, Color tint) {
  constexpr int kSwells = 7, kSteps = 120;
  for (int swell = 0; swell < kSwells; ++swell) {
    const float near = float(swell) / kSwells, level = r.y + r.height * 0.62f * (1 - near * near);
    const float high = r.height * 0.012f * (1 + 3 * near), length = r.width * (0.11f + 0.12f * near);
    std::array<Vec2, kSteps + 3> outline;
    for (int i = 0; i <= kSteps; ++i) {
      const float x = r.width * float(i) / kSteps;
      outline[std::size_t(i)] = {r.x + x, level + high * std::sin(x / length * 6.2832f + float(swell) * 2.1f)};
    }
    outline[kSteps + 1] = {r.x + r.width, r.y};
    outline[kSteps + 2] = {r.x, r.y};
    p.polygon(outline, mix(Color::hex(0x2C7BA6), Color::hex(0x123C5C), near) * tint);
  }
}

}  // namespace

void addGodSelectionSprites() {
  addSprite("godselect.sea", [](Painter& p, Rect r, Color tint) {
    p.rounded(r, 0, {Color::hex(0x4E9CC0) * tint, Color::hex(0x8CC8DC) * tint});
    drawSea(p, r, tint);
  });
  // Under the portrait, which leaves a line of it on both sides.
  addSprite("godselect.column", [](Painter& p, Rect r, Color tint) {
    p.rounded(r, 0, {mix(kGold, kMarble, 0.3f) * tint, mix(kGold, kInk, 0.3f) * tint});
  });
  // The foot of a tile, with its god's name.
  addSprite("tile.name", [](Painter& p, Rect r, Color tint) {
    p.rounded(r, 18, {kNight.fade(0.8f) * tint, kDarkNight.fade(0.94f) * tint});
  });
  const std::pair<const char*, std::pair<Color, Color>> frames[] = {{"banner_yellow", {kGold, kGold}},
                                                                    {"banner_blue", {kPlayers[0], kPlayers[0]}},
                                                                    {"banner_coral", {kPlayers[1], kPlayers[1]}},
                                                                    {"banner_bluecoral", {kPlayers[0], kPlayers[1]}}};
  for (const auto& [name, sides] : frames)
    addSprite(name, [sides = sides](Painter& p, Rect r, Color tint) {
      p.shadow({r.x, r.y - 10, r.width, r.height}, 40, 30, Color{0.03f, 0.09f, 0.14f, 0.4f} * tint);
      p.rounded(r, 40, mix(sides.first, kInk, 0.1f) * tint);
      const Rect half{r.x + r.width / 2, r.y, r.width / 2, r.height};
      if (!(sides.first == sides.second)) p.rounded(half, 40, mix(sides.second, kInk, 0.1f) * tint);
      p.rounded({r.x + 12, r.y + 12, r.width - 24, r.height - 24}, 30,
                {Color::hex(0x2A4C68) * tint, Color::hex(0x16304A) * tint});
    });
}

}  // namespace scenes
