// Jobs: work on other threads, whose results come back in a frame.
#include "runtime/jobs.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <thread>

#include "tests/runtime/teller.h"

namespace runtime {
namespace {

struct Player : Component {};

struct JobsTest : testing::Test {
  Lines lines;
  Driver game;
  Player& player = game.app().create("Player").add<Player>();
  bool runUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 5000 && !condition(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      game.frames();
    }
    return condition();
  }
};

TEST_F(JobsTest, BringsItsResultBackAtTheStartOfAFrame) {
  Teller& teller = game.app().create("Teller").add<Teller>(lines, "");
  game.frames();
  std::thread::id worker;
  auto engine = std::make_unique<int>(6);  // what can't be copied goes along
  const Job job = game.app().jobs().start<std::string>(
      player,
      [&worker, engine = std::move(engine)](const std::stop_token&) {
        worker = std::this_thread::get_id();
        return "move " + std::to_string(*engine * 7);
      },
      [&](const Outcome<std::string>& result) { lines.push_back(result.value.value_or("nothing")); });
  EXPECT_TRUE(job.running());
  ASSERT_TRUE(runUntil([&] { return !job.running(); }));
  EXPECT_EQ(lines[lines.size() - 4], "move 42");  // before the frame's hooks
  EXPECT_NE(worker, std::this_thread::get_id());
  EXPECT_EQ(std::ranges::count(lines, "move 42"), 1);
  EXPECT_TRUE(teller.enabled());
}

TEST(TimeComputed, StandsWhileTheThreadWaits) {
  const auto begin = timeComputed();
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_LT(timeComputed() - begin, std::chrono::milliseconds(25));
  while (timeComputed() - begin < std::chrono::milliseconds(30)) {
  }
}

TEST_F(JobsTest, TellsWhatWentWrong) {
  std::string error, unknown;
  const auto keep = [](std::string& to) { return [&to](const Outcome<int>& o) { to = o.value ? "none" : o.error; }; };
  game.app().jobs().start<int>(
      player, [](std::stop_token) -> int { throw std::runtime_error("no move"); }, keep(error));
  game.app().jobs().start<int>(
      player, [](std::stop_token) -> int { throw 3; }, keep(unknown));
  ASSERT_TRUE(runUntil([&] { return !error.empty() && !unknown.empty(); }));
  EXPECT_EQ(error, "no move");
  EXPECT_EQ(unknown, "unknown error");
}

TEST_F(JobsTest, AResultNobodyWaitsForIsDropped) {
  std::atomic<int> ended = 0;
  const auto start = [&](Component& owner) {
    return game.app().jobs().start<int>(
        owner,
        [&ended](const std::stop_token& stop) {
          while (!stop.stop_requested()) std::this_thread::yield();
          return ++ended;
        },
        [this](const Outcome<int>&) { lines.push_back("delivered"); });
  };
  Job stopped = start(player);
  Job orphan = start(game.app().create("Computer").add<Player>());
  stopped.stop();
  game.app().find("Computer")->destroy();
  EXPECT_FALSE(stopped.running());
  EXPECT_FALSE(orphan.running());
  EXPECT_TRUE(runUntil([&] { return ended == 2; }));
  game.frames(3);
  EXPECT_EQ(lines, Lines{});
}

TEST(Jobs, NoThreadIsLeftWhenTheAppEnds) {
  std::atomic<int> running = 0;
  Job job;
  {
    Driver game;
    Player& player = game.app().create("Player").add<Player>();
    for (int i = 0; i < 4; ++i)
      job = game.app().jobs().start<int>(
          player,
          [&running](const std::stop_token& stop) {
            ++running;
            while (!stop.stop_requested()) std::this_thread::yield();
            return --running;
          },
          [](const Outcome<int>&) { FAIL(); });
    while (running < 4) std::this_thread::yield();
  }
  EXPECT_EQ(running, 0);
  EXPECT_FALSE(job.running());
}

}  // namespace
}  // namespace runtime
