// The order of things in a frame.
#include <gtest/gtest.h>

#include "runtime/driver.h"
#include "runtime/tween.h"

namespace runtime {
namespace {

TEST(Frame, RunsObjectsSequencesAndTweens) {
  Driver game;
  Object& pawn = game.app().create("Pawn");
  std::vector<std::string> told;
  const auto hop = [](Object& o, std::vector<std::string>& log) -> Sequence {
    tween::localY(o, 1, 0.25);
    log.push_back("started");
    co_await seconds(0.25);
    log.push_back("landed at " + std::to_string(o.localPosition().y));
  };
  pawn.start(hop(pawn, told));
  EXPECT_EQ(told, std::vector<std::string>{"started"});
  game.run(0.25);
  EXPECT_EQ(told.back(), "landed at 1.000000");
}

}  // namespace
}  // namespace runtime
