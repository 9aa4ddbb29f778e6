// The gods' pictures: a round medal with the god's emblem.
#include <string>

#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "scenes/look.h"
#include "scenes/match_sprites.h"

namespace scenes {

using namespace runtime;

namespace {

// The first letter, until the god has an emblem.
void drawInitial(Painter& p, Rect r, char letter, Color tint) {
  const std::string initial(1, letter);
  const float size = r.height * 0.5f, width = p.textWidth(initial, Font::kTitle, size);
  p.text({r.centre().x - width / 2, r.centre().y - size * 0.35f}, initial, Font::kTitle, size, color::kMarble * tint);
}

}  // namespace

void addGodSprites() {
  int medal = 0;
  for (const CharacterSelectData& god : GodList().data) {
    const Color face = color::kMedals[medal++ % 5];
    const char letter = god.name.empty() ? '?' : god.name[0];
    const auto draw = [face, letter](Painter& p, Rect r, Color tint) {
      drawMedal(p, r, face, tint);
      drawInitial(p, r, letter, tint);
    };
    for (const std::string& name : {god.fullPortrait, god.selectPortrait, god.godPodiumImage, god.godPowerImage})
      if (!name.empty()) addSprite(name, draw);
  }
}

}  // namespace scenes
