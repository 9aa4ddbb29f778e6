#include <gtest/gtest.h>

#include "presentation/camera_controller.h"
#include "runtime/input.h"
#include "runtime/widgets.h"
#include "stage.h"

namespace {

using runtime::Touch;
using runtime::Vec2;

struct View : testing::Test, Stage {
  Object& pivot = *app.find("CameraPivot");
  View() { app.find("Main Camera")->add<CameraController>(); }
  // Steps of a hundred units each, so that the end is known whatever the frame's length.
  void drag(Vec2 from, Vec2 step, int steps) {
    app.input().touch(0, Touch::kBegan, from);
    frames(1);
    for (int i = 1; i <= steps; ++i) {
      app.input().touch(0, Touch::kMoved, from + step * float(i));
      frames(1);
    }
    app.input().touch(0, Touch::kEnded, from + step * float(steps));
    frames(1);
  }
};

TEST_F(View, TurnsWithTheFingerAndTiltsOnlySoFar) {
  const float before = pivot.localAngles().y;
  drag({500, 500}, {3, 0}, 1);  // a tap that trembles
  EXPECT_FLOAT_EQ(pivot.localAngles().y, before);
  drag({500, 500}, {100, 0}, 4);
  EXPECT_NEAR(pivot.localAngles().y - before, 400 * 160 / 1080.0, 0.01) << "whatever a frame lasts";
  drag({500, 900}, {0, -100}, 200);
  EXPECT_FLOAT_EQ(pivot.localAngles().x, 40);
  EXPECT_FLOAT_EQ(app.find("Main Camera")->localPosition().z, -39);
  drag({500, 100}, {0, 100}, 200);
  EXPECT_FLOAT_EQ(pivot.localAngles().x, 335);
}

TEST_F(View, ComesBackAfterTwoTapsOnTheSea) {
  const auto tap = [&](Vec2 point) { drag(point, {}, 1); };
  const Vec2 sea{30, 30};
  ASSERT_TRUE(app.input().under(sea).empty());
  const runtime::Vec3 before = pivot.localAngles();
  drag({500, 500}, {100, -50}, 10);
  const float turned = pivot.localAngles().y;
  tap(sea);
  run(1);
  tap(sea);
  run(0.5);
  EXPECT_FLOAT_EQ(pivot.localAngles().y, turned) << "two single ones";
  tap(sea);
  tap(sea);
  run(0.5);
  EXPECT_NEAR(pivot.localAngles().y, before.y, 0.01);
  EXPECT_NEAR(pivot.localAngles().x, before.x, 0.01);
}

TEST_F(View, StaysWhenAWidgetIsDragged) {
  Object& canvas = *app.find("Canvas");
  canvas.add<runtime::Canvas>();
  Object& plate = app.create("Plate", &canvas);
  plate.add<runtime::Box>().size = {400, 400};
  plate.add<runtime::Picture>();
  frames(2);
  const float before = pivot.localAngles().y;
  drag({960, 540}, {100, 0}, 4);
  EXPECT_FLOAT_EQ(pivot.localAngles().y, before);
}

}  // namespace
