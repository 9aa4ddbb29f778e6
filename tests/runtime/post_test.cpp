// Both kinds of Post keep the same promises; the one for friends is tried against a real broker.
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "runtime/local_post.h"
#include "runtime/mqtt_post.h"
#include "tests/relay.h"
#include "tests/serve.h"

using namespace runtime;

namespace {

class Asks : public Component {};

// Two apps and the way between them.
struct Pair {
  App ann{{.randomSeed = 1}}, bob{{.randomSeed = 2}};
  Asks &annAsks = ann.create("Asks").add<Asks>(), &bobAsks = bob.create("Asks").add<Asks>();
  bool real = false;

  bool until(const std::function<bool()>& condition, double longest = 20) {
    for (double time = 0; time < longest; time += 0.01) {
      if (condition()) return true;
      ann.frame(0.01), bob.frame(0.01);
      if (real) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
  }
};

std::span<const std::byte> bytesOf(const std::string& text) { return std::as_bytes(std::span(text)); }

// Letters once and in order, also over a lost connection; shelves by their owner only.
void keepsItsPromises(Pair& p, const std::function<void()>& cut, const std::function<void()>& mend) {
  Post &ann = *p.ann.post, &bob = *p.bob.post;
  ASSERT_TRUE(p.until([&] { return ann.connected() && bob.connected(); })) << ann.trouble() << bob.trouble();
  std::string got;
  bob.arrived.add(&p, [&](const Letter& letter) {
    EXPECT_EQ(letter.from, "ann");
    EXPECT_EQ(letter.topic, "match");
    got += char(letter.bytes.at(0));
  });
  for (const char* c : {"a", "b", "c"}) ann.send("bob", "match", bytesOf(c));
  EXPECT_TRUE(p.until([&] { return got == "abc"; })) << got;

  const auto told = std::make_shared<std::vector<std::string>>();  // it is told of for as long as Bob is there
  const std::vector<std::string>& seen = *told;
  bob.watch(p.bobAsks, "rooms/ann", [told](std::string_view text) { told->emplace_back(text); });
  EXPECT_TRUE(p.until([&] { return seen == std::vector<std::string>{""}; }));
  ann.keepWhileHere("a room");
  EXPECT_TRUE(p.until([&] { return !seen.empty() && seen.back() == "a room"; }));

  int kept = 0, refused = 0;
  const auto count = [&](bool done) { ++(done ? kept : refused); };
  ann.keep("scores/God/ann", "Apollo 3", count);
  ann.keep("scores/God/bob", "Apollo 9", count);  // that is his
  bob.keep("scores/God/bob", "Pan 1", count);
  EXPECT_TRUE(p.until([&] { return kept == 2 && refused == 1; }));
  std::optional<std::vector<Kept>> board, empty, secret{std::in_place};
  bool answered = false;
  ann.read(p.annAsks, "scores/God/+", [&](auto found) { board = std::move(found); });
  ann.read(p.annAsks, "scores/Nothing/+", [&](auto found) { empty = std::move(found); });
  ann.read(p.annAsks, "save/bob/#", [&](auto found) { secret = std::move(found), answered = true; });
  EXPECT_TRUE(p.until([&] { return board && empty && answered; }));
  ASSERT_EQ(board->size(), 2u);
  EXPECT_EQ((*board)[0].account() + (*board)[0].text + (*board)[1].text, "annApollo 3Pan 1");
  EXPECT_TRUE(empty->empty());
  EXPECT_FALSE(secret) << "another's saved game";

  cut();
  EXPECT_TRUE(p.until([&] { return !bob.connected(); }));
  ann.send("bob", "match", bytesOf("d"));
  ann.send("bob", "match", bytesOf("e"));
  p.until([] { return false; }, 0.5);
  mend();
  EXPECT_TRUE(p.until([&] { return got == "abcde"; }, 30)) << got;
  EXPECT_TRUE(p.until([&] { return bob.connected() && seen.back() == "a room"; }));
}

TEST(Post, InMemoryKeepsItsPromises) {
  LocalExchange exchange;
  exchange.delay = {0.01, 0.3};
  Pair p;
  p.ann.post = exchange.connect(p.ann, "ann");
  p.bob.post = exchange.connect(p.bob, "bob");
  keepsItsPromises(
      p, [&] { exchange.cut("bob"); }, [&] { exchange.mend("bob"); });
}

TEST(Post, WithABrokerKeepsItsPromises) {
  Server server;
  Pair p;
  p.real = true;
  p.ann.post = connectPost(p.ann, server.address("ann"));
  p.bob.post = connectPost(p.bob, server.address("bob"));
  keepsItsPromises(
      p, [&] { server.stop(); }, [&] { server.start(); });

  PostAddress wrong = server.address("ann");
  wrong.key.back() = wrong.key.back() == '0' ? '1' : '0';
  App stranger({.randomSeed = 3});
  stranger.post = connectPost(stranger, wrong);
  EXPECT_TRUE(p.until([&] { return stranger.post->trouble().find("know you") != std::string::npos; }));
  EXPECT_FALSE(stranger.post->connected());

  // One device at a time: the one with a room, until the other one wants its place.
  App second({.randomSeed = 4});
  second.post = connectPost(second, server.address("ann"));
  const auto moves = [&](const Post& from, const Post& to) {
    return p.until([&] {
      second.frame(0.01);
      return to.connected() && !from.connected() && from.trouble() == "You are signed in on another device.";
    });
  };
  EXPECT_TRUE(moves(*second.post, *p.ann.post)) << second.post->trouble();
  second.post->returnHere();
  EXPECT_TRUE(moves(*p.ann.post, *second.post)) << p.ann.post->trouble();
  p.ann.post->returnHere();
  EXPECT_TRUE(p.until([&] {
    second.frame(0.01);
    return p.ann.post->connected() && !second.post->connected();
  })) << second.post->trouble();
}

// A letter that was under way when the line broke goes out before those that were written later.
TEST(Post, WithABrokerLettersKeepTheirOrderOverALostLine) {
  Server server;
  Pair p;
  p.real = true;
  PostAddress address = server.address("ann");
  Relay line(address.port);
  address.port = line.port();
  p.ann.post = connectPost(p.ann, address);
  p.bob.post = connectPost(p.bob, server.address("bob"));
  ASSERT_TRUE(p.until([&] { return p.ann.post->connected() && p.bob.post->connected(); }));
  std::string got, shelf;
  p.bob.post->arrived.add(&p, [&](const Letter& letter) { got += char(letter.bytes.at(0)); });
  p.bob.post->watch(p.bobAsks, "scores/God/ann", [&](std::string_view text) { shelf = text; });
  p.until([] { return false; }, 0.5);

  line.fallSilent();
  p.ann.post->send("bob", "match", bytesOf("a"));
  p.ann.post->keep("scores/God/ann", "old");
  p.until([] { return false; }, 0.5);
  line.hangUp();
  ASSERT_TRUE(p.until([&] { return !p.ann.post->connected(); }));
  line.holdAnswers();
  ASSERT_TRUE(p.until([&] { return line.holdsAnswer(); }));
  p.ann.post->send("bob", "match", bytesOf("b"));
  p.ann.post->keep("scores/God/ann", "new");
  p.ann.post->send("bob", "match", bytesOf("c"));
  p.until([] { return false; }, 0.5);
  line.mend();
  EXPECT_TRUE(p.until([&] { return got.size() == 3 && !shelf.empty(); }, 3));
  p.until([] { return false; }, 0.5);
  EXPECT_EQ(got, "abc");
  EXPECT_EQ(shelf, "new");
}

// The last run's number still lies there.
TEST(Post, WithABrokerWhoStartsAgainIsLetIn) {
  Server server;
  const PostAddress address = server.address("ann");
  for (int run = 0; run < 50; ++run) {
    App ann;
    ann.post = connectPost(ann, address);
    const auto frames = [&](auto more) {  // as many as there can be: one comes in each moment of the sign-in
      for (const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
           more() && std::chrono::steady_clock::now() < end;)
        ann.post->deliver();
    };
    frames([&] { return !ann.post->connected(); });
    bool answered = false;
    ann.post->read(ann.create("Asks").add<Asks>(), "save/ann/+", [&](const auto&) { answered = true; });
    frames([&] { return !answered; });
    ASSERT_EQ(ann.post->trouble(), "") << run;
  }
}

// A laptop whose line falls silent with an old match, and letters under way, ends no new one: not when the server
// misses it, nor when it wakes up.
TEST(Post, WithABrokerWhoWakesUpLateGivesWay) {
  Server server;
  Pair devices;  // both are Ann's
  devices.real = true;
  PostAddress address = server.address("ann");
  Relay line(address.port);
  address.port = line.port();
  auto &laptop = devices.ann.post, &other = devices.bob.post;
  laptop = connectPost(devices.ann, address);
  laptop->keepWhileHere("an old match");
  ASSERT_TRUE(devices.until([&] { return laptop->connected(); }));
  devices.until([] { return false; }, 0.5);
  line.fallSilent();
  for (int i = 0; i < 20; ++i) laptop->send("bob", "match", bytesOf("a"));
  devices.until([] { return false; }, 0.2);

  other = connectPost(devices.bob, server.address("ann"));
  other->keepWhileHere("a new match");
  ASSERT_TRUE(devices.until([&] { return other->connected(); }));
  std::string found;
  const auto othersFind = [&](const std::string& match) {
    found.clear();
    devices.until([] { return false; }, 0.5);
    other->read(devices.bobAsks, "rooms/+",
                [&](const auto& rooms) { found = rooms && !rooms->empty() ? rooms->front().text : "nothing"; });
    return devices.until([&] { return !found.empty(); }) && found == match;
  };
  line.hangUp();
  ASSERT_TRUE(devices.until([&] { return !laptop->connected(); }));
  EXPECT_TRUE(othersFind("a new match")) << found;
  line.mend();
  EXPECT_TRUE(devices.until([&] { return laptop->trouble() == kSignedInElsewhere; }));
  EXPECT_TRUE(othersFind("a new match")) << found;
  EXPECT_TRUE(other->connected()) << other->trouble();
}

TEST(Post, AddressesAreReadWithCare) {
  const std::string key(64, 'a');
  const auto address = PostAddress::read("ann:" + key + "@example.org");
  ASSERT_TRUE(address);
  EXPECT_EQ(address->port, PostAddress::kUsualPort);
  EXPECT_EQ(PostAddress::read("ann:" + key + "@10.0.0.1:99")->text(), "ann:" + key + "@10.0.0.1:99");
  for (const std::string& wrong :
       std::vector<std::string>{"", "ann", "ann:" + key, "ann:xyz@host", "a/b:" + key + "@host",
                                "ann:" + key + "@host:0", "ann:" + key + "@host:1x", "ann:" + key + "@"})
    EXPECT_FALSE(PostAddress::read(wrong)) << wrong;
}

}  // namespace
