// The order of things in a frame, clocks, and several apps in one process.
#include <gtest/gtest.h>

#include <thread>

#include "runtime/jobs.h"
#include "runtime/tween.h"
#include "tests/runtime/teller.h"

namespace runtime {
namespace {

TEST(Frame, HasAFixedOrder) {
  Lines lines;
  Driver game;
  App& app = game.app();
  app.addScene("Next", [&](App& a) { a.create("Board").add<Teller>(lines, "next scene's"); });
  app.onDraw = [&](App&) { lines.push_back("draw"); };
  game.frames();
  taken(lines);

  Object& pawn = app.create("Pawn");
  pawn.add<Teller>(lines, "");
  const auto work = [](Lines& l, Object& self) -> Sequence {
    co_await nextFrame();
    l.push_back("sequence");
    co_await endOfFrame();
    l.push_back("end of frame");
    self.destroy();
    self.app().loadScene("Next");
  };
  app.create("Owner").start(work(lines, pawn));
  tween::value(pawn, 0, 1, 1, [&](float) { lines.push_back("tween"); });
  game.frames();
  EXPECT_EQ(taken(lines),
            (Lines{"awaken", "onShown", "begin", "frameStep", "tween", "sequence", "lateFrameStep", "drawOverlay",
                   "draw", "end of frame", "onHidden", "onDestroyed", "next scene's awaken", "next scene's onShown"}));
}

TEST(Frame, ClocksFollowTheScaleAndTheDate) {
  Driver game;
  Clock& clock = game.app().clock;
  game.run(1);
  clock.scale = 0.5;
  game.run(1);
  clock.scale = 0;
  game.run(1);
  EXPECT_NEAR(clock.time, 1.5, 1e-9);
  EXPECT_NEAR(clock.realTime, 3, 1e-9);
  EXPECT_EQ(clock.frame, 0);
  EXPECT_EQ(clock.frameCount, 180u);

  const Date date = dateOf(951'782'399'123);  // a second before a leap day began
  EXPECT_EQ(date.year, 2000);
  EXPECT_EQ(date.month * 100 + date.day, 228);
  EXPECT_EQ(date.hour * 10000 + date.minute * 100 + date.second, 235959);
  EXPECT_EQ(date.millisecond, 123);
}

PerApp<int> workersLeft{4};

TEST(Frame, EachAppHasItsOwnValues) {
  Lines lines;
  Driver first;
  {
    Driver second;
    second.app().create("Counter").add<Teller>(lines, "").then["frameStep"] = [] { workersLeft = 2; };
    second.frames();
    EXPECT_EQ(workersLeft, 2);  // of the app that ran last
    first.frames();
    EXPECT_EQ(workersLeft, 4);
  }
  EXPECT_EQ(workersLeft, 4);
  std::jthread([] { EXPECT_THROW(App::current(), std::logic_error); });
}

TEST(Frame, ChanceIsFairAndTheSameForOneSeed) {
  Driver game, again;
  int counts[5] = {};
  float least = 1, most = 0;
  for (int i = 0; i < 5000; ++i) {
    ++counts[game.app().chance(5)];
    const float r = game.app().random(-1, 1);
    least = std::min(least, r), most = std::max(most, r);
    again.app().chance(5);
    ASSERT_EQ(again.app().random(-1, 1), r);
  }
  for (const int count : counts) EXPECT_NEAR(count, 1000, 150);
  EXPECT_GE(least, -1);
  EXPECT_LE(most, 1);
  EXPECT_LT(least, -0.99);
  EXPECT_GT(most, 0.99);
}

}  // namespace
}  // namespace runtime
