// Every god has a portrait and a tile, and what stands beside them is there too.
#include "scenes/portraits/portraits.h"

#include <gtest/gtest.h>

#include <set>

#include "match/catalogue/gods_list.h"
#include "runtime/driver.h"
#include "runtime/renderer.h"
#include "scenes/match_sprites.h"
#include "scenes/parts.h"

namespace scenes {
namespace {

using namespace runtime;

class Portraits : public testing::Test {
 protected:
  Portraits() : game({.assetsFolder = PROJECT_FOLDER "/assets"}), renderer(96, 144) {
    addGodSprites();
    game.app().setAspect(96.f / 144);
    shown = &picture(canvas(game.app(), "Canvas", 0, 96), "Sprite", {kCentre, {}, {96, 144}}, "panel");
  }
  // Different colours in the picture, which tells a drawing from a plain surface.
  std::size_t colours(const std::string& sprite) {
    if (!findSprite(sprite)) return 0;
    shown->show(sprite);
    renderer.draw(game.app());
    std::set<std::uint32_t> all;
    for (int y = 0; y < 144; ++y)
      all.insert(renderer.pixels() + y * renderer.stride(), renderer.pixels() + y * renderer.stride() + 96);
    return all.size();
  }
  Driver game;
  Renderer renderer;
  Picture* shown = nullptr;
};

TEST_F(Portraits, OfEveryGod) {
  const CharacterSelectRecord& gods = GodList();
  EXPECT_EQ(gods.data.size(), 69u);
  for (const CharacterSelectData& god : gods.data) {
    EXPECT_GT(colours(god.fullPortrait), 300u) << god.fullPortrait;
    EXPECT_GT(colours(god.selectPortrait), 300u) << god.selectPortrait;
  }
}

TEST_F(Portraits, WithFramesTrophiesAndMedals) {
  for (const char* name : {"frame_white", "frame_yellow", "frame_blue", "frame_coral", "frame_bluecoral", "GoldActive",
                           "GoldInctive", "SilverActive", "SilverInactive", "HeroMark", "lock.closed", "lock.open",
                           "CPU1", "CPU2", "CPU3", "CPU4", "CPU5"})
    EXPECT_GT(colours(name), 20u) << name;
}

}  // namespace
}  // namespace scenes
