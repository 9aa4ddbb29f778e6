// Every god has a portrait and a tile, and what stands beside them is there too.
#include "scenes/portraits/portraits.h"

#include <gtest/gtest.h>

#include <set>
#include <stdexcept>

#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "runtime/driver.h"
#include "runtime/raster_painter.h"
#include "runtime/renderer.h"
#include "scenes/match_sprites.h"
#include "scenes/parts.h"
#include "scenes/portraits/brush.h"

namespace scenes {
namespace {

using namespace runtime;

// Pictures are drawn as pixels and looked at.
class Portraits : public testing::Test {
 protected:
  Portraits() : game({.assetsFolder = PROJECT_FOLDER "/assets"}), renderer(96, 144) {
    addGodSprites();
    game.app().setAspect(96.f / 144);
    shown = &picture(canvas(game.app(), "Canvas", 0, 96), "Sprite", {kCentre, {}, {96, 144}}, "HeroMark");
  }
  // Different colours in the picture, which tells a drawing from a plain surface.
  std::size_t colours(const std::string& sprite) {
    if (!findSprite(sprite)) return 0;
    shown->show(sprite);
    renderer.draw(game.app());
    std::set<std::uint32_t> all;
    const std::uint32_t* row = renderer.pixels();
    for (int y = 0; y < 144; ++y, row += renderer.stride()) all.insert(row, row + 96);
    return all.size();
  }
  std::uint64_t pixels() const {
    return hashOf(renderer.pixels(), std::size_t(144) * std::size_t(renderer.stride()) * 4);
  }
  Driver game;
  Renderer renderer;
  Picture* shown = nullptr;
};

TEST_F(Portraits, OfEveryGod) {
  const CharacterSelectRecord& gods = GodList();
  EXPECT_EQ(gods.data.size(), std::size_t(kGods));
  std::set<std::uint64_t> all;
  for (const CharacterSelectData& god : gods.data)
    for (const std::string& sprite : {god.fullPortrait, god.selectPortrait}) {
      EXPECT_GT(colours(sprite), 300u) << sprite;
      EXPECT_TRUE(all.insert(pixels()).second) << sprite << " looks like another one";
    }
}

TEST_F(Portraits, WithFramesTrophiesAndMedals) {
  for (const char* name : {"frame_white", "frame_yellow", "frame_blue", "frame_coral", "frame_bluecoral", "GoldActive",
                           "GoldInctive", "SilverActive", "SilverInactive", "HeroMark", "lock.closed", "lock.open",
                           "CPU1", "CPU2", "CPU3", "CPU4", "CPU5"})
    EXPECT_GT(colours(name), 20u) << name;
}

// What the painter fills: places inside, counted as often as the outline goes round them.
float areaOf(const Outline& o) {
  float sum = 0;
  for (std::size_t i = 0; i < o.size(); ++i) sum += o[i].x * o[(i + 1) % o.size()].y - o[i].y * o[(i + 1) % o.size()].x;
  return std::abs(sum) / 2;
}

TEST(Brush, CutsBentShapesOutOfEachOther) {
  const Outline ell = closedCurve("0 0!, 4 0!, 4 1!, 1 1!, 1 4!, 0 4!"),
                square = closedCurve("0.5 0.5!, 3 0.5!, 3 3!, 0.5 3!"), arrow = closedCurve("0 0!, 3 3!, 0 2!, -3 3!"),
                turned = closedCurve("3 -1!, -3 -1!, -3 2.5!, 3 2.5!"), far = closedCurve("9 9!, 10 9!, 10 10!");
  EXPECT_NEAR(areaOf(common(ell, square)), 0.5 * 2.5 + 0.5 * 2, 1e-4);
  EXPECT_NEAR(areaOf(common(square, ell)), 2.25, 1e-4);
  EXPECT_NEAR(areaOf(common(arrow, turned)), 2 * (3 - 0.25 * 0.75), 0.2);
  EXPECT_NEAR(areaOf(common(turned, arrow)), areaOf(common(arrow, turned)), 1e-3);
  EXPECT_EQ(areaOf(common(ell, far)), 0);
  EXPECT_NEAR(areaOf(withHole(square, closedCurve("1 1!, 1 2!, 2 2!, 2 1!"))), 5.25, 1e-4);
}

TEST(Brush, KeepsStarsAndPupilsInSmallPictures) {
  Raster raster;
  raster.resize(16, 16);
  raster.begin({0, 0, 0}, {0, 0, 0});
  RasterPainter painter(raster);
  painter.setPlace({{1, 0}, {0, -1}, {0, 16}});
  Brush(painter, {0, 0, 16, 16}, {}, {8.5f, 8.5f}, 1).disc(0, 0, 0.55, Color{1, 1, 1});
  raster.finish();
  EXPECT_GT(raster.pixels()[7 * raster.stride() + 8] & 255, 150u);
}

TEST(Brush, RefusesTextThatIsNoCurve) {
  for (const char* text : {"1", "1 2, x 3", "1 2 3"}) EXPECT_THROW(Knots{text}, std::invalid_argument) << text;
  const Knots knots = "0 1.5!, -2 .25";
  ASSERT_EQ(knots.size(), 2u);
  EXPECT_EQ(knots[0].bend, kCorner);
  EXPECT_EQ(knots[1].x, -2);
}

}  // namespace
}  // namespace scenes
