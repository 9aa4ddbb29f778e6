// Animator: clips of values and calls.
#include "runtime/animator.h"

#include <gtest/gtest.h>

#include "tests/runtime/teller.h"

namespace runtime {
namespace {

struct AnimatorTest : testing::Test {
  Driver game;
  Object& glass = game.app().create("Hourglass1");
  Animator& animator = glass.add<Animator>();
  int calls = 0;
  AnimatorTest() {
    game.frameLength = 0.1;
    Clip fade{.duration = 1};
    fade.tracks.push_back({{{0, 1}, {0.5, 0}}, [](Object& o, float v) { o.setLocalScale(v); }});
    animator.clips["FadeOut"] = fade;
    Clip countdown{.duration = 1, .loops = true};
    countdown.calls.push_back({1, [this](Object&) { ++calls; }});
    animator.clips["Countdown"] = countdown;
    animator.clips["Idle"] = {};
  }
};

TEST_F(AnimatorTest, PlaysValuesOnceAndKeepsTheStatesName) {
  EXPECT_TRUE(animator.finished());
  animator.play("FadeOut");
  EXPECT_EQ(glass.localScale().x, 1);
  game.run(0.3);
  EXPECT_NEAR(glass.localScale().x, 0.4, 1e-5);
  game.run(0.3);
  EXPECT_EQ(glass.localScale().x, 0);
  EXPECT_FALSE(animator.finished());
  game.run(0.4);
  EXPECT_TRUE(animator.finished());
  EXPECT_EQ(animator.state, "FadeOut");
  animator.play("FadeIn");
  EXPECT_EQ(animator.state, "FadeOut");
  EXPECT_EQ(game.app().logLines().size(), 1u);
}

TEST_F(AnimatorTest, CallsAtTheEndOfEachRoundUntilAnotherClipIsPlayed) {
  animator.play("Countdown");
  game.run(0.9);
  EXPECT_EQ(calls, 0);
  game.run(0.1);
  EXPECT_EQ(calls, 1);
  game.frameLength = 2.5;  // a long frame plays all that falls into it
  game.frames();
  EXPECT_EQ(calls, 3);
  animator.clips["Countdown"].calls[0].method = [this](Object&) {
    if (++calls == 5) animator.play("Idle");
  };
  game.frames(2);
  EXPECT_EQ(calls, 5);
  EXPECT_EQ(animator.state, "Idle");
  EXPECT_TRUE(animator.finished());
}

TEST_F(AnimatorTest, AClipOfNoLengthRunsOnceAFrame) {
  animator.clips["Countdown"].duration = animator.clips["Countdown"].calls[0].time = 0;
  animator.play("Countdown");
  game.frames(3);
  EXPECT_EQ(calls, 3);
}

}  // namespace
}  // namespace runtime
