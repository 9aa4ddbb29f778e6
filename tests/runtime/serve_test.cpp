// `./serve` itself: what a second call does beside a running server, and how it ends.
#include "tests/serve.h"

#include <gtest/gtest.h>

#include <array>
#include <chrono>
#include <thread>

#include "runtime/app.h"

using namespace runtime;

namespace {

// What `./serve WORDS` says until it ends.
std::string serve(const std::string& words) {
  FILE* said = popen(("timeout 20 ./serve " + words + " 2>&1").c_str(), "r");
  std::string text;
  std::array<char, 512> part{};
  while (fgets(part.data(), int(part.size()), said)) text += part.data();
  pclose(said);
  return text;
}

// Of the first line that starts a game.
std::optional<PostAddress> invitation(const std::string& text) {
  const std::string before = "--online ";
  const std::size_t at = text.find(before);
  if (at == text.npos) return {};
  const std::size_t from = at + before.size();
  return PostAddress::read(text.substr(from, text.find('\n', from) - from));
}

bool until(const std::function<bool()>& condition, std::initializer_list<App*> apps) {
  for (int i = 0; i < 1000; ++i) {
    if (condition()) return true;
    for (App* app : apps) app->frame(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return false;
}

TEST(Serve, AddsAPlayerToTheRunningServer) {
  Server server;
  App ann({.randomSeed = 1}), dave({.randomSeed = 2});
  ann.post = connectPost(ann, server.address("ann"));
  ASSERT_TRUE(until([&] { return ann.post->connected(); }, {&ann}));

  const std::string said = serve("--port " + std::to_string(freePort()) + " --folder " + server.folder() + " dave");
  std::optional<PostAddress> address = invitation(said);
  ASSERT_TRUE(address) << said;
  EXPECT_EQ(address->account, "dave");
  EXPECT_EQ(address->port, server.port()) << "the folder has one server";
  address->host = "127.0.0.1";
  dave.post = connectPost(dave, *address);
  std::string got;
  ann.post->arrived.add(&ann, [&](const Letter& letter) { got = letter.from; });
  ASSERT_TRUE(until([&] { return dave.post->connected(); }, {&ann, &dave})) << dave.post->trouble();
  dave.post->send("ann", "hello", {});
  EXPECT_TRUE(until([&] { return got == "dave"; }, {&ann, &dave})) << "who was there before stays connected";

  EXPECT_EQ(invitation(serve("--folder " + server.folder() + " ann"))->text(),
            invitation(serve("--folder " + server.folder()))->text())
      << "who has an account keeps his key";
}

TEST(Serve, EndsWithItsTerminal) {
  Server server;
  App ann({.randomSeed = 1});
  ann.post = connectPost(ann, server.address("ann"));
  ASSERT_TRUE(until([&] { return ann.post->connected(); }, {&ann}));
  server.stop(SIGHUP);
  EXPECT_TRUE(until([&] { return !ann.post->connected(); }, {&ann}));
  server.start();  // nobody has kept folder or port
  EXPECT_TRUE(until([&] { return ann.post->connected(); }, {&ann})) << ann.post->trouble();
}

// The players' games have kept where it was.
TEST(Serve, OpensWhereItWasTheLastTime) {
  Server server;
  App ann({.randomSeed = 1});
  ann.post = connectPost(ann, server.address("ann"));
  ASSERT_TRUE(until([&] { return ann.post->connected(); }, {&ann}));
  server.stop();
  EXPECT_TRUE(until([&] { return !ann.post->connected(); }, {&ann}));
  server.start(false);
  EXPECT_TRUE(until([&] { return ann.post->connected(); }, {&ann})) << ann.post->trouble();
}

// Letters to somebody who is away wait for him, but not without end.
TEST(Serve, NobodyFillsItsMemory) {
  Server server;
  App ann({.randomSeed = 1}), bob({.randomSeed = 2});
  ann.post = connectPost(ann, server.address("ann"));
  bob.post = connectPost(bob, server.address("bob"));
  ASSERT_TRUE(until([&] { return ann.post->connected() && bob.post->connected(); }, {&ann, &bob}));
  int got = 0;
  bob.post->arrived.add(&bob, [&](const Letter&) { ++got; });
  ann.post->send("bob", "first", {});
  ASSERT_TRUE(until([&] { return got == 1; }, {&ann, &bob}));
  bob.post.reset();

  const std::vector<std::byte> letter(900000);
  for (int i = 0; i < 150; ++i) ann.post->send("bob", "more", letter);
  bool kept = false;
  ann.post->keep("scores/God/ann", "3 Pan", [&](bool done) { kept = done; });  // after them
  ASSERT_TRUE(until([&] { return kept; }, {&ann}));
  EXPECT_LT(server.memory(), 80);
}

}  // namespace
