// Sequences: when each part of them runs, and how they end.
#include <gtest/gtest.h>

#include <algorithm>

#include "runtime/tween.h"
#include "tests/runtime/teller.h"

namespace runtime {
namespace {

struct SequenceTest : testing::Test {
  Lines lines;
  Driver game;
  App& app = game.app();
  Object& owner = app.create("GameManager");
  Clock& clock = app.clock;
  bool flag = false;

  Sequence tell(std::string line) {
    lines.push_back(line);
    co_return;
  }
  Sequence tellAfter(std::string line, Wait wait) {
    co_await wait;
    lines.push_back(line);
  }
};

// Tells when it goes: when the frame of a stopped sequence is cleaned up.
struct Guard {
  Lines& lines;
  std::string name;
  ~Guard() { lines.push_back(name + " cleaned up"); }
};

TEST_F(SequenceTest, EachWaitTakesItsNumberOfFrames) {
  struct Case {
    const char* name;
    Wait wait;
    int frames;
  };
  const Case cases[] = {
      {"next frame", nextFrame(), 1},         {"0 s", seconds(0), 1},          {"less than a frame", seconds(0.001), 1},
      {"a quarter", seconds(0.25), 15},       {"in floats", seconds(0.1f), 6}, {"real time", realSeconds(0.25), 15},
      {"end of this frame", endOfFrame(), 1},
  };
  for (const Case& c : cases) {
    taken(lines);
    owner.start(tellAfter(c.name, c.wait));
    int frames = 0;
    for (; lines.empty() && frames < 100; ++frames) game.frames();
    EXPECT_EQ(frames, c.frames) << c.name;
  }
}

TEST_F(SequenceTest, TheFirstPartRunsInsideStart) {
  const auto outer = [this](Lines& l) -> Sequence {
    l.push_back("outer");
    owner.start(tell("started inside"));
    co_await tell("awaited");
    l.push_back("outer goes on");
    co_await nextFrame();
    l.push_back("outer ends");
  };
  owner.start(outer(lines));
  EXPECT_EQ(taken(lines), (Lines{"outer", "started inside", "awaited", "outer goes on"}));
  game.frames();
  EXPECT_EQ(taken(lines), Lines{"outer ends"});
  EXPECT_EQ(app.sequences().count(), 0u);
}

// What waits since a frame step must not go on in the sequences' part of that same frame.
TEST_F(SequenceTest, AWaitBegunInAFrameEndsInTheNext) {
  Teller& teller = owner.add<Teller>(lines, "");
  teller.then["begin"] = [&] {
    owner.start(tellAfter("zero", seconds(0)));
    owner.start(tellAfter("next", nextFrame()));
    owner.start(tellAfter("end", endOfFrame()));
  };
  game.frames();
  EXPECT_EQ(lines.back(), "end");
  EXPECT_EQ(std::ranges::count(lines, "zero") + std::ranges::count(lines, "next"), 0);
  taken(lines);
  game.frames();
  EXPECT_EQ(lines, (Lines{"frameStep", "zero", "next", "lateFrameStep", "drawOverlay"}));
}

TEST_F(SequenceTest, AConditionIsTestedAtOnceAndThenOnceAFrame) {
  int tests = 0;
  const auto wait = [](bool& holds, int& count, Lines& l) -> Sequence {
    co_await until([&] { return ++count, holds; });
    l.push_back("held");
  };
  owner.start(wait(flag, tests, lines));
  EXPECT_EQ(tests, 1);
  game.frames(3);
  EXPECT_EQ(tests, 4);
  flag = true;
  game.frames();
  EXPECT_EQ(taken(lines), Lines{"held"});
  owner.start(wait(flag, tests, lines));  // true costs nothing
  EXPECT_EQ(taken(lines), Lines{"held"});
}

TEST_F(SequenceTest, GoesOnInTheOrderInWhichWaitsBegan) {
  owner.start(tellAfter("half", seconds(0.5)));
  owner.start(tellAfter("half, real", realSeconds(0.5)));
  game.run(0.25);
  owner.start(tellAfter("quarter", seconds(0.25)));
  owner.start(tellAfter("quarter too", seconds(0.25)));
  game.run(0.25);
  EXPECT_EQ(lines, (Lines{"half", "half, real", "quarter", "quarter too"}));
}

// A sequence that waits as long as its tween lasts must find the tween's work done.
TEST_F(SequenceTest, EqualDurationsEndInOneFrameTheTweenFirst) {
  const auto hop = [](Object& pawn, double duration, float& seen) -> Sequence {
    tween::localY(pawn, 1, duration);
    co_await seconds(duration);
    seen = pawn.localPosition().y;
  };
  for (const double duration : {0.0, 0.05, 0.1, 0.25, 0.3333, 0.7, 1.0, 2.35}) {
    for (const double frame : {1 / 60.0, 1 / 30.0, 0.0171, 0.1}) {
      game.frameLength = frame;
      Object& pawn = app.create("Pawn");
      float seen = -1;
      pawn.start(hop(pawn, duration, seen));
      game.run(duration + frame);
      EXPECT_EQ(seen, 1) << duration << " s in frames of " << frame;
    }
  }
}

TEST_F(SequenceTest, GameTimeStandsStillWhilePausedAndRealTimeGoesOn) {
  owner.start(tellAfter("game", seconds(0.1)));
  owner.start(tellAfter("real", realSeconds(0.1)));
  clock.scale = 0;
  game.run(1);
  EXPECT_EQ(lines, Lines{"real"});
  clock.scale = 1;
  game.run(0.1);
  EXPECT_EQ(lines, (Lines{"real", "game"}));
}

// --- Ends

TEST_F(SequenceTest, EndsWithItsOwner) {
  const auto wait = [](Lines& l, std::string name) -> Sequence {
    const Guard guard{l, name};
    co_await seconds(0.1);
    l.push_back(name + " ended");
  };
  struct Case {
    const char* name;
    void (*end)(Object& parent, Object& child, Component& part);
    Lines ended;
  };
  const Lines both{"child cleaned up", "part cleaned up"};
  const Case cases[] = {
      {"stopped",
       [](Object&, Object& child, Component&) { child.stopSequences(); },
       {"child cleaned up", "part ended", "part cleaned up"}},
      {"part stopped",
       [](Object&, Object&, Component& p) { p.stopSequences(); },
       {"part cleaned up", "child ended", "child cleaned up"}},
      {"parent switched off", [](Object& parent, Object&, Component&) { parent.setActive(false); }, both},
      {"part destroyed",
       [](Object&, Object&, Component& p) { p.destroy(); },
       {"part cleaned up", "child ended", "child cleaned up"}},
      {"parent destroyed", [](Object& parent, Object&, Component&) { parent.destroy(); }, both},
  };
  struct Part : Component {};
  for (const Case& c : cases) {
    Object& parent = app.create("Parent");
    Object& child = app.create("Child", &parent);
    Part& part = child.add<Part>();
    part.start(wait(lines, "part"));
    child.start(wait(lines, "child"));
    game.frames();
    c.end(parent, child, part);
    game.run(0.2);
    EXPECT_EQ(taken(lines), c.ended) << c.name;
    EXPECT_EQ(app.sequences().count(), 0u);
  }
}

TEST_F(SequenceTest, MayStopItselfAndItsLikeFromInside) {
  const auto sleeper = [](Lines& l) -> Sequence {
    const Guard guard{l, "sleeper"};
    co_await seconds(100);
  };
  const auto inner = [](Object& self, Lines& l) -> Sequence {
    const Guard guard{l, "inner"};
    co_await nextFrame();
    self.stopSequences();
    l.push_back("still runs");
    co_await nextFrame();
    l.push_back("never");
  };
  const auto outer = [&](Object& self, Lines& l) -> Sequence {
    const Guard guard{l, "outer"};
    co_await inner(self, l);
    l.push_back("never");
  };
  owner.start(sleeper(lines));
  owner.start(outer(owner, lines));
  game.frames();
  EXPECT_EQ(lines, (Lines{"sleeper cleaned up", "still runs", "inner cleaned up", "outer cleaned up"}));
  game.frames(3);
  EXPECT_EQ(lines.size(), 4u);
  EXPECT_EQ(app.sequences().count(), 0u);
}

TEST_F(SequenceTest, MayDestroyItsOwnerAndStartAgainWhileItIsStopped) {
  const auto suicide = [](Object& self, Lines& l) -> Sequence {
    co_await nextFrame();
    self.destroy();
    l.push_back(self.name());
    co_await until([&] { return true; });
    l.push_back("up to the next wait");
    co_await nextFrame();
    l.push_back("never");
  };
  Object& pawn = app.create("Pawn");
  pawn.start(suicide(pawn, lines));
  game.frames(3);
  EXPECT_EQ(taken(lines), (Lines{"Pawn", "up to the next wait"}));

  // The clean-up of one starts its successor, as an effect does that puts things back.
  struct Successor {
    SequenceTest& test;
    ~Successor() { test.owner.start(test.tellAfter("successor", nextFrame())); }
  };
  const auto first = [](SequenceTest& test) -> Sequence {
    const Successor successor{test};
    co_await seconds(100);
  };
  owner.start(first(*this));
  owner.start(first(*this));
  owner.stopSequences();
  EXPECT_EQ(app.sequences().count(), 4u);  // two of them are only waiting to be swept up
  game.frames();
  EXPECT_EQ(taken(lines), (Lines{"successor", "successor"}));
}

TEST_F(SequenceTest, AConditionMayStopItsOwnSequence) {
  const auto wait = [](Object& self, Lines& l) -> Sequence {
    const Guard guard{l, "waiter"};
    int tests = 0;
    co_await until([&] {
      if (++tests == 2) self.stopSequences();
      return tests >= 2;
    });
    l.push_back("never");
  };
  owner.start(wait(owner, lines));
  game.frames(3);
  EXPECT_EQ(lines, Lines{"waiter cleaned up"});
}

TEST_F(SequenceTest, IsNotStartedOnAnOwnerThatIsOff) {
  owner.setActive(false);
  owner.start(tell("never"));
  EXPECT_EQ(lines, Lines{});
  EXPECT_EQ(app.logLines().back().find("GameManager: "), 0u);
}

// --- Errors

TEST_F(SequenceTest, AnExceptionEndsOnlyItsSequence) {
  const auto fail = [](std::string what) -> Sequence {
    co_await nextFrame();
    throw std::runtime_error(what);
  };
  const auto handles = [&](Lines& l) -> Sequence {
    try {
      co_await fail("inside");
    } catch (const std::exception& e) {
      l.push_back(e.what());
    }
    co_await nextFrame();
    l.push_back("goes on");
  };
  const auto failingTest = []() -> Sequence {
    int tests = 0;
    co_await until([&]() -> bool { return ++tests > 1 ? throw std::runtime_error("in a condition") : false; });
  };
  owner.start(fail("outside"));
  owner.start(handles(lines));
  owner.start(failingTest());
  game.frames(3);
  EXPECT_EQ(lines, (Lines{"inside", "goes on"}));
  EXPECT_EQ(app.logLines(), (Lines{"GameManager: outside", "GameManager: in a condition"}));
  EXPECT_EQ(app.sequences().count(), 0u);
}

TEST_F(SequenceTest, ManyInnerOnesThatEndAtOnceNeedNoStack) {
  const auto loop = [this](int times) -> Sequence {
    for (int i = 0; i < times; ++i) {
      taken(lines);
      co_await tell("round " + std::to_string(i));
    }
  };
  owner.start(loop(100'000));
  EXPECT_EQ(lines, Lines{"round 99999"});
}

}  // namespace
}  // namespace runtime
