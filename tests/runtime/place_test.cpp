// Where objects stand: position, rotation and scale, in their parent and in the world.
#include <gtest/gtest.h>

#include "tests/runtime/teller.h"

namespace runtime {
namespace {

void expectNear(Vec3 a, Vec3 b, const std::string& what) {
  EXPECT_NEAR(length(a - b), 0, 2e-4) << what << ": " << a.x << ' ' << a.y << ' ' << a.z << " instead of " << b.x << ' '
                                      << b.y << ' ' << b.z;
}

struct PlaceTest : testing::Test {
  Driver game;
  Object& board = game.app().create("Board");
  Object& pawn = game.app().create("Pawn", &board);
};

TEST_F(PlaceTest, AnglesTurnAsTheyAreDescribed) {
  const struct {
    Vec3 angles, forward, up;
  } cases[] = {
      {{0, 0, 0}, {0, 0, 1}, {0, 1, 0}},   {{90, 0, 0}, {0, -1, 0}, {0, 0, 1}},  // looks down
      {{0, 90, 0}, {1, 0, 0}, {0, 1, 0}},                                        // to the right
      {{0, 0, 90}, {0, 0, 1}, {-1, 0, 0}}, {{-90, 90, 0}, {0, 1, 0}, {-1, 0, 0}},
      {{0, 90, 90}, {1, 0, 0}, {0, 0, 1}},  // first about z, then about y
  };
  for (const auto& c : cases) {
    const std::string what = std::to_string(c.angles.x) + ' ' + std::to_string(c.angles.y);
    expectNear(turnOf(c.angles).z, c.forward, what);
    expectNear(turnOf(c.angles).y, c.up, what);
  }
  for (float x = -90; x <= 90; x += 15)
    for (float y = 0; y < 360; y += 45)
      for (float z = 0; z < 360; z += 45) {
        const Turn turn = turnOf({x, y, z}), again = turnOf(eulerAnglesOf(turn));
        const std::string what = std::to_string(x) + ' ' + std::to_string(y) + ' ' + std::to_string(z);
        expectNear(again.x, turn.x, what);
        expectNear(again.z, turn.z, what);
      }
}

TEST_F(PlaceTest, AnglesReadBackAsTheyWereSetWithinOneTurn) {
  pawn.setLocalAngles({-10, 725, 190});
  EXPECT_EQ(pawn.localAngles(), (Vec3{350, 5, 190}));
  EXPECT_EQ(pawn.angles(), (Vec3{350, 5, 190}));  // nothing above it is turned
  pawn.setAngles({100, 0, 0});
  EXPECT_EQ(pawn.localAngles(), (Vec3{100, 0, 0}));
  EXPECT_EQ(wholeTurn(-1e-9f), 0);
  board.setLocalAngles({0, 90, 0});
  pawn.setLocalAngles({0, 30, 0});
  expectNear(pawn.angles(), {0, 120, 0}, "world");
  pawn.setAngles({10, 20, 30});
  expectNear(pawn.angles(), {10, 20, 30}, "set in the world");
}

TEST_F(PlaceTest, TheWorldFollowsTheParents) {
  board.setPosition({10, 0, 0});
  board.setLocalAngles({0, 90, 0});
  board.setLocalScale({2, 1, 1});
  pawn.setLocalPosition({1, 0, 0});
  expectNear(pawn.position(), {10, 0, -2}, "child");
  expectNear(pawn.toWorld({1, 0, 0}), {10, 0, -4}, "point");
  expectNear(pawn.toLocal({10, 0, -4}), {1, 0, 0}, "point back");
  board.setPosition({0, 0, 0});
  expectNear(pawn.position(), {0, 0, -2}, "after the parent moved");
  pawn.setPosition({3, 4, 5});
  expectNear(pawn.position(), {3, 4, 5}, "set in the world");
  EXPECT_EQ(pawn.worldScale(), (Vec3{2, 1, 1}));

  // An effect is put under the board's parent and stays where it was made.
  pawn.setParent(nullptr);
  expectNear(pawn.position(), {3, 4, 5}, "without parent");
  expectNear(pawn.angles(), {0, 90, 0}, "without parent");
  EXPECT_EQ(pawn.localScale(), (Vec3{2, 1, 1}));
  pawn.setParent(&board, false);
  EXPECT_EQ(pawn.localPosition(), (Vec3{3, 4, 5}));

  board.setLocalScale(0);  // shrunk to nothing
  pawn.setPosition({1, 1, 1});
  EXPECT_TRUE(std::isfinite(pawn.localPosition().x));
}

TEST_F(PlaceTest, LooksAtAPoint) {
  for (const Vec3 target : {Vec3{1, 2, 3}, Vec3{0, 5, 0}, Vec3{0, -5, 0}, Vec3{-4, 0, 1}}) {
    pawn.setPosition({0, 0, 0});
    pawn.lookAt(target);
    expectNear(pawn.forward(), unit(target), "forward");
  }
  pawn.setLocalAngles({0, 30, 0});
  pawn.rotateAbout({0, 1, 0}, 60);
  expectNear(pawn.localAngles(), {0, 90, 0}, "about its own axis");
}

}  // namespace
}  // namespace runtime
