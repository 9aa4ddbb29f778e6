// The board's look: measures that the game's code takes from it, and that every sprite can be drawn.
#include "scenes/board_look.h"

#include <gtest/gtest.h>

#include "runtime/driver.h"
#include "runtime/renderer.h"
#include "scenes/parts.h"

namespace scenes {
namespace {

using namespace runtime;

TEST(BoardLook, KeepsTheMeasuresOfTheGame) {
  addSprites();
  Driver game;
  game.app().addScene("Board", [](App& app) {
    addGround(app.create("Board"));
    addScenery(app.create("BoardExtras"));
    addView(app);
  });
  game.open("Board");
  const Bounds table = game.object("TableBoard").get<MeshRenderer>()->bounds();
  EXPECT_NEAR(table.size().x / 5, 2.53366f, 1e-4f);
  EXPECT_NEAR(table.high.y, 3.582772f, 1e-4f);

  const float heights[] = {0.9f, 0.75f, 0.6f, 0.68f}, widths[] = {2.2f, 1.8f, 1.4f, 1.24f};
  for (int i = 0; i < 4; ++i) {
    const Bounds piece = pieceMesh(Piece(i))->bounds;
    EXPECT_NEAR(piece.low.y, 0, 1e-4f);
    EXPECT_NEAR(piece.size().x, widths[i], 1e-3f);
    EXPECT_EQ(pieceHeight(Piece(i)), heights[i]);
    if (Piece(i) != Piece::kDome) EXPECT_NEAR(piece.high.y, heights[i], 1e-3f);
  }
  for (const int worker : {0, 1})
    for (const bool crest : {false, true}) {
      const Bounds body = workerMesh(worker, crest)->bounds;
      EXPECT_NEAR(body.low.y, -kWorkerHeight / 2, 1e-3f);  // its feet
      EXPECT_LE(body.size().x, 1.01f);
    }
  for (const char* name :
       {"InnerWalls", "Cliff", "OuterWall1", "OuterWall2", "Sea", "BoardExtras", "CameraPivot", "Main Camera"})
    EXPECT_TRUE(game.app().find(name)) << name;
}

TEST(Look, EverySpriteDrawsSomething) {
  addSprites();
  Driver game;
  Object& screen = canvas(game.app(), "Canvas");
  Picture& shown = picture(screen, "Sprite", {kCentre, {0, 0}, {900, 900}}, "panel");
  Renderer renderer(64, 36);
  for (const char* name :
       {"panel",       "panel.gold",   "panel.player1",  "panel.player2", "ribbon",       "button.main",
        "button.blue", "button.light", "button.round",   "medal.1",       "medal.5",      "toggle",
        "check",       "slider.track", "slider.fill",    "slider.handle", "field",        "icon.pause",
        "icon.info",   "icon.mail",    "icon.hourglass", "icon.close",    "icon.speaker", "icon.music",
        "icon.left",   "icon.right",   "icon.up",        "icon.down"}) {
    shown.show(name);
    ASSERT_TRUE(shown.sprite) << name;
    renderer.draw(game.app());
    int bright = 0;
    for (int i = 0; i < 36 * renderer.stride(); ++i) bright += (renderer.pixels()[i] & 0xFF) > 20;
    EXPECT_GT(bright, 20) << name;
  }
}

}  // namespace
}  // namespace scenes
