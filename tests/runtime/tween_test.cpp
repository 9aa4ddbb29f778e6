// Tweens: when they read and write, the way they take, and how they end.
#include "runtime/tween.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "runtime/model.h"
#include "runtime/widgets.h"
#include "tests/runtime/teller.h"

namespace runtime {
namespace {

// Members are built in this order, and each of `app` and `pawn` needs the one before it. `lines`
// comes first and so is destroyed last, after the objects that write into it.
struct TweenTest : testing::Test {
  Lines lines;
  Driver game;
  App& app = game.app();
  Object& pawn = app.create("Pawn");
  float height() const { return pawn.localPosition().y; }
};

TEST_F(TweenTest, EveryPropertyGoesFromWhereItIsToItsTarget) {
  Object& above = app.create("Board");
  // With its parent at x = 10 the pawn's world and local positions differ, so a tween that mixes
  // them up is caught. The `false` keeps the pawn's local position, which puts it at 10 in the
  // world.
  above.setPosition({10, 0, 0});
  pawn.setParent(&above, false);
  Box& box = pawn.add<Box>();
  CanvasGroup& group = pawn.add<CanvasGroup>();
  Graphic& graphic = pawn.add<Graphic>();
  struct Case {
    const char* name;
    std::function<void()> start;
    std::function<float()> read;
    float from, half, to;
  };
  using namespace tween;
  Object& o = pawn;
  // The cases share one pawn and run in this order, so many start where an earlier one ended.
  // "move" ends at x = 4 in the world, which is 4 - 10 = -6 below the parent, the `from` of
  // "moveLocal". Moving or removing a case changes the numbers of those after it.
  const Case cases[] = {
      {"move",
       [&] {
         move(o, {4, 2, 0}, 1);
       },
       [&] { return o.position().x; }, 10, 7, 4},
      {"moveLocal",
       [&] {
         moveLocal(o, {4, 2, 0}, 1);
       },
       [&] { return o.localPosition().x; }, -6, -1, 4},
      {"x", [&] { x(o, 10, 1); }, [&] { return o.localPosition().x; }, 4, 2, 0},
      {"y", [&] { y(o, 6, 1); }, [&] { return o.localPosition().y; }, 2, 4, 6},
      {"z", [&] { z(o, 6, 1); }, [&] { return o.localPosition().z; }, 0, 3, 6},
      {"localX", [&] { localX(o, 2, 1); }, [&] { return o.position().x; }, 10, 11, 12},
      {"localZ", [&] { localZ(o, 2, 1); }, [&] { return o.localPosition().z; }, 6, 4, 2},
      {"scale", [&] { scale(o, 2, 1); }, [&] { return o.localScale().z; }, 1, 1.5, 2},
      {"scaleY", [&] { scaleY(o, 0, 1); }, [&] { return o.localScale().y; }, 2, 1, 0},
      {"rotateX", [&] { rotateX(o, 50, 1); }, [&] { return o.localAngles().x; }, 0, 25, 50},
      {"rotateAbout",
       [&] {
         rotateAbout(o, {1, 0, 0}, -50, 1);
       },
       [&] { return o.localAngles().x; }, 50, 25, 0},
      {"anchored",
       [&] {
         anchored(o, {8, 0}, 1);
       },
       [&] { return box.anchored().x; }, 2, 5, 8},
      {"anchoredX", [&] { anchoredX(o, 4, 1); }, [&] { return box.anchored().x; }, 8, 6, 4},
      {"anchoredY", [&] { anchoredY(o, 4, 1); }, [&] { return box.anchored().y; }, 0, 2, 4},
      {"opacity of a group", [&] { opacity(o, 0, 1); }, [&] { return group.opacity; }, 1, 0.5, 0},
      {"tint",
       [&] {
         tint(o, {0, 1, 1, 1}, 1);
       },
       [&] { return graphic.tint.r; }, 1, 0.5, 0},
  };
  // Four frames make the one second of each tween, and two make its half. A quarter is exact in
  // binary, so no rounding shifts the end by a frame.
  game.frameLength = 0.25;
  for (const Case& c : cases) {
    c.start();
    // Read before any frame has run: starting a tween with a duration doesn't move the value yet.
    EXPECT_NEAR(c.read(), c.from, 1e-4) << c.name;
    game.frames(2);
    EXPECT_NEAR(c.read(), c.half, 1e-4) << c.name;
    game.frames(2);
    EXPECT_NEAR(c.read(), c.to, 1e-4) << c.name;
    EXPECT_EQ(app.tweens().count(), 0u) << c.name;
  }

  Object& block = app.create("Block");
  block.add<MeshRenderer>();
  // Without a Graphic the tint goes to the material of the MeshRenderer; from white to black, half
  // the time gives 0.5.
  tween::tint(block, {0, 0, 0, 1}, 1);
  game.run(0.5);
  EXPECT_EQ(block.get<MeshRenderer>()->material.color, (Color{0.5, 0.5, 0.5, 1}));
  // Having nothing to fade is reported in the log under the object's name and isn't thrown at the
  // caller.
  tween::opacity(block, 0, 0);  // has neither group nor graphic
  EXPECT_EQ(app.logLines().back().find("Block: "), 0u);
}

TEST_F(TweenTest, AnglesTakeTheShortWayWithinOneTurn) {
  struct Case {
    float from, to, half, end;
  };
  // From 10 to 350 the short way is 20 degrees back, so half of it is 0. A difference of more than
  // one turn is run in full: 90 to 500 is 410 degrees, and half of that gives 90 + 205 = 295.
  // Likewise 0 to -1152 is at -576 halfway, which is the same angle as 144.
  const Case cases[] = {
      {10, 350, 0, 350}, {350, 10, 0, 10},   {350, 370, 0, 10}, {0, -90, 315, 270},  {270, 360, 315, 0},
      {0, 1800, 180, 0}, {0, -1080, 180, 0}, {45, 45, 45, 45},  {90, 500, 295, 140}, {0, -1152, 144, 288},
  };
  game.frameLength = 0.25;
  for (const Case& c : cases) {
    pawn.setLocalAngles({5, c.from, 0});
    tween::rotateY(pawn, c.to, 1);
    game.frames(2);
    // The remainder by 360 lies between -180 and 180, so 359.9999 and 0 count as neighbours.
    EXPECT_NEAR(std::remainder(pawn.localAngles().y - c.half, 360.f), 0, 1e-3) << c.from << " to " << c.to;
    game.frames(2);
    EXPECT_NEAR(std::remainder(pawn.localAngles().y - c.end, 360.f), 0, 1e-3) << c.from << " to " << c.to;
    EXPECT_EQ(pawn.localAngles().x, 5);
  }
}

// `begin` of a new object runs after its creator has started a tween on it.
TEST_F(TweenTest, GoesOnFromWhatBeginHasSet) {
  // With a duration, the tween has to read its start after `begin` has set 100; a start of 0 would
  // leave the banner below 100 after one frame. Without one, 200 is written at once, `begin`
  // overwrites it with 100, and the tween has to write it again.
  for (const double duration : {0.5, 0.0}) {
    Object& banner = app.create("Banner");
    banner.add<Teller>(lines, "").then["begin"] = [&] { banner.setLocalPosition({0, 100, 0}); };
    tween::localY(banner, 200, duration);
    EXPECT_EQ(banner.localPosition().y, duration > 0 ? 0 : 200);
    game.frames();
    EXPECT_GE(banner.localPosition().y, 100);
    game.run(duration);
    EXPECT_EQ(banner.localPosition().y, 200);
  }
}

TEST_F(TweenTest, WithoutDurationAppliesAtOnceUnlessItIsDelayed) {
  bool over = false;
  tween::localY(pawn, 3, 0).then([&] { over = true; });
  EXPECT_EQ(height(), 3);
  // The value is there at once, but the callback waits for the next frame, so it doesn't run
  // inside the statement that creates the tween.
  EXPECT_FALSE(over);
  game.frames();
  EXPECT_TRUE(over);
  // The delay is chained after the creation and still has to hold the value back. At 0.45 s the
  // pawn keeps the 4 that was set meanwhile, and at 0.55 s it has the 9.
  tween::localY(pawn, 9, 0).delay(0.5);
  EXPECT_EQ(height(), 3);
  game.run(0.25);
  pawn.setLocalPosition({0, 4, 0});
  game.run(0.2);
  EXPECT_EQ(height(), 4);
  game.run(0.1);
  EXPECT_EQ(height(), 9);
}

TEST_F(TweenTest, TheLatestCreatedWritesLast) {
  tween::localY(pawn, 100, 1);
  tween::localY(pawn, -100, 0.5);
  // Both tweens write in each frame, and the later one wins with a negative height. By 0.75 s it
  // has ended, and the first, which lasts until 1 s, shows again.
  game.run(0.25);
  EXPECT_LT(height(), 0);
  game.run(0.5);
  EXPECT_GT(height(), 0);
}

TEST_F(TweenTest, KeepsToItsClockAndSwings) {
  // A scale of 0 halts the game's clock. The pawn's tween stands still, while the menu's, on real
  // time, waits half a second and then runs for another half.
  app.clock.scale = 0;
  Object& menu = app.create("Menu");
  tween::localY(pawn, 1, 0.5);
  Tween real = tween::localY(menu, 1, 0.5).realTime().delay(0.5);
  game.run(0.5);
  EXPECT_EQ(menu.localPosition().y, 0);
  game.run(0.5);
  EXPECT_EQ(menu.localPosition().y, 1);
  EXPECT_FALSE(real.running());
  EXPECT_EQ(height(), 0);

  app.clock.scale = 1;
  // The pawn's first tween is still waiting for the clock and would write to the same height as
  // the swing below.
  tween::cancelAll(app);
  Tween swing = tween::localY(pawn, 8, 1).pingPong();
  for (const float expected : {4.f, 8.f, 4.f, 0.f, 4.f}) {
    game.run(0.5);
    EXPECT_NEAR(height(), expected, 1e-3);
  }
  EXPECT_TRUE(swing.running());
}

TEST_F(TweenTest, EndsWithItsObjectOrWhenCancelled) {
  Object& other = app.create("Other");
  int calls = 0;
  const auto start = [&](Object& o) {
    // The callback for the end sets 999, so if it ran after a cancel or the end of the object, the
    // counts below would show it.
    return tween::value(o, 0, 1, 1, [&](float) { ++calls; }).then([&] { calls = 999; });
  };
  Tween first = start(pawn), second = start(pawn), third = start(other);
  game.frames();
  // Three tweens give 3 calls in the first frame. With the first cancelled, the next frame adds 2
  // and makes 5; with the second gone too, only the third adds one, 6. Destroying `other` ends
  // that one as well.
  EXPECT_EQ(calls, 3);
  first.cancel();
  EXPECT_FALSE(first.running());
  game.frames();
  EXPECT_EQ(calls, 5);
  tween::cancel(pawn);
  EXPECT_FALSE(second.running());
  game.frames();
  EXPECT_EQ(calls, 6);
  other.destroy();
  EXPECT_FALSE(third.running());
  game.run(2);
  EXPECT_EQ(calls, 6);
  EXPECT_EQ(app.tweens().count(), 0u);
  // A handle may outlive its tween and its object; cancelling through it then does nothing
  // harmful.
  third.cancel();
}

TEST_F(TweenTest, CallbacksMayStartCancelAndFail) {
  // Each end starts the next tween from inside the callback. That one has to wait for the
  // following frame, or a single frame would go round without end; so three frames give three
  // rounds.
  std::function<void()> again = [&] {
    lines.push_back("round");
    tween::localY(pawn, 1, 0).then(again);
  };
  tween::localY(pawn, 1, 0).then(again);
  game.frames(3);
  EXPECT_EQ(taken(lines).size(), 3u);

  // Declared before it is assigned, so that the callback can refer to the handle and cancel its
  // own tween while that is being updated.
  Tween self;
  self = tween::value(pawn, 0, 1, 0.1, [&](float) { self.cancel(); }).then([&] { lines.push_back("never"); });
  tween::value(pawn, 0, 1, 1, [&](float) { throw std::runtime_error("no light"); });
  game.run(1);
  // The rounds from above go on and fill `lines`, so only the unwanted word is counted.
  EXPECT_EQ(std::count(lines.begin(), lines.end(), "never"), 0);
  // One entry after a whole second of frames: a tween whose callback throws is told of once and
  // then ended.
  EXPECT_EQ(app.logLines(), Lines{"Pawn: no light"});
}

TEST_F(TweenTest, WaysRunThroughTheirPointsAtAnEvenSpeed) {
  game.frameLength = 0.25;
  // The way is 3 to the right and then 9 up, 12 in all. After a quarter of the time the pawn has
  // gone 3 and stands at the corner; after three quarters it has gone 9, which is 6 up. The uneven
  // spacing of the points mustn't show in the speed.
  tween::path(pawn, {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {3, 0, 0}, {3, 4, 0}, {3, 9, 0}}, 1);
  game.frames(1);
  EXPECT_NEAR(pawn.position().x, 3, 1e-3);
  EXPECT_NEAR(pawn.position().y, 0, 1e-3);
  game.frames(2);
  EXPECT_NEAR(pawn.position().y, 6, 1e-3);
  game.frames(1);
  EXPECT_EQ(pawn.position(), (Vec3{3, 9, 0}));

  // Both halves are equally long, so the middle point is reached at half the time.
  tween::smooth(pawn, {{0, 0, 0}, {2, 2, 0}, {4, 0, 0}}, 1);
  game.frames(2);
  EXPECT_NEAR(length(pawn.position() - Vec3{2, 2, 0}), 0, 1e-3);
  game.frames(2);
  EXPECT_EQ(pawn.position(), (Vec3{4, 0, 0}));
  // Too few points are the caller's mistake and are thrown at once, not logged in a later frame.
  EXPECT_THROW(tween::path(pawn, {{0, 0, 0}, {1, 0, 0}}, 1), std::invalid_argument);
  EXPECT_THROW(tween::smooth(pawn, {}, 1), std::invalid_argument);
}

TEST(Curves, RunFromStartToTargetEachHalfTheOthersMirror) {
  using namespace ease;
  // The values at 0.25 come from the formulas: 0.25 squared is 0.0625, and for expo 2 to the power
  // of -7.5 is 0.0055243. "back" and "elastic" are negative there because they first swing below
  // the start.
  const struct {
    const char* name;
    Curve in, out, inOut;
    float quarter;  // of the "in" curve
  } cases[] = {
      {"linear", linear, linear, linear, 0.25f},
      {"quad", inQuad, outQuad, inOutQuad, 0.0625f},
      {"quart", inQuart, outQuart, inOutQuart, 0.00390625f},
      {"quint", inQuint, outQuint, inOutQuint, 0.0009765625f},
      {"sine", inSine, outSine, inOutSine, 0.0761205f},
      {"expo", inExpo, outExpo, inOutExpo, 0.0055243f},
      {"back", inBack, outBack, inOutBack, -0.0641366f},
      {"elastic", inElastic, outElastic, inOutElastic, -0.0055243f},
      {"bounce", inBounce, outBounce, inOutBounce, 0.0273437f},
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(c.in.at(0.25f), c.quarter, 1e-5) << c.name;
    for (const Curve curve : {c.in, c.out, c.inOut}) {
      EXPECT_NEAR(curve.at(0), 0, 1e-3) << c.name;
      EXPECT_NEAR(curve.at(1), 1, 1e-3) << c.name;
    }
    // Steps of 0.125 add up exactly in binary, so the loop does reach t = 1.
    for (float t = 0; t <= 1; t += 0.125f) {
      // "out" is "in" turned round: for quad at 0.25 it gives 1 - 0.75 * 0.75 = 0.4375. "inOut"
      // has to mirror itself about its middle.
      EXPECT_NEAR(c.out.at(t), 1 - c.in.at(1 - t), 1e-5) << c.name;
      EXPECT_NEAR(c.inOut.at(t), 1 - c.inOut.at(1 - t), 1e-5) << c.name;
    }
  }
  EXPECT_NEAR(shake.at(1), 1, 1e-5);
  // On its way to the target, shake swings nearly as far to the other side.
  EXPECT_LT(shake.at(0.6f), -0.9f);
}

}  // namespace
}  // namespace runtime
