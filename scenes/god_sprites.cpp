// The gods' pictures: portraits, and round medals with their emblems.
#include <string>

#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "scenes/god_emblems.h"
#include "scenes/look.h"
#include "scenes/match_sprites.h"
#include "scenes/portraits/portraits.h"

namespace scenes {

using namespace runtime;

namespace {

void addMedal(const std::string& name, God god, Color face) {
  addSprite(name, [face, god](Painter& p, Rect r, Color tint) {
    drawMedal(p, r, face, tint);
    const Vec2 c = r.centre();
    const float size = std::min(r.width, r.height) * 0.56f;
    const Rect inner{c.x - size / 2, c.y - size / 2, size, size};
    Pen shadow(p, {inner.x, inner.y - size * 0.04f, size, size}, Color{0.05f, 0.1f, 0.15f, 0.35f}.fade(tint.a));
    drawEmblem(god, shadow);
    Pen pen(p, inner, color::kMarble * tint);
    drawEmblem(god, pen);
  });
}

}  // namespace

void addGodSprites() {
  addPortraits();
  addMarks();
  int medal = 0;
  for (const CharacterSelectData& entry : GodList().data) {
    const Color face = color::kMedals[medal++ % 5];
    const God god = findGod(&GodNames::list, entry.name).value_or(God::Mortal);
    for (const std::string& name : {entry.godPodiumImage, entry.godPowerImage}) {
      if (name.empty()) continue;
      addMedal(name, god, face);
    }
  }
  for (int player : {0, 1}) addPlayerMedals(player, color::kMedals[player]);
}

void addPlayerMedals(int player, Color face) {
  for (const CharacterSelectData& entry : GodList().data)
    for (const std::string& name : {entry.godPodiumImage, entry.godPowerImage})
      if (!name.empty())
        addMedal(name + ".player" + std::to_string(player + 1),
                 findGod(&GodNames::list, entry.name).value_or(God::Mortal), face);
}

}  // namespace scenes
