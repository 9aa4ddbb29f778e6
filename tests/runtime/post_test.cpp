// Both kinds of Post keep the same promises; the one for friends is tried against a real broker.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "runtime/local_post.h"
#include "runtime/mqtt_post.h"

using namespace runtime;

namespace {

class Asks : public Component {};

// A port that nobody uses now.
int freePort() {
  const int way = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_storage place{};
  place.ss_family = AF_INET;
  socklen_t size = sizeof place;
  bind(way, reinterpret_cast<sockaddr*>(&place), 16);
  getsockname(way, reinterpret_cast<sockaddr*>(&place), &size);
  const auto* bytes = reinterpret_cast<const unsigned char*>(&place) + 2;
  close(way);
  return bytes[0] * 256 + bytes[1];
}

// `./serve`, as a player would start it.
class Server {
 public:
  Server() : folder_(testing::TempDir() + "serve" + std::to_string(getpid())) { start(); }
  ~Server() {
    stop();
    std::filesystem::remove_all(folder_);
  }
  void start() {
    process_ = fork();
    if (process_ == 0) {
      setpgid(0, 0);
      freopen("/dev/null", "w", stdout);
      execl("./serve", "./serve", "--port", port_.c_str(), "--folder", folder_.c_str(), "ann", "bob", nullptr);
      _exit(1);
    }
  }
  void stop() {  // properly: it keeps what waits for somebody
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
  }
  PostAddress address(const std::string& account) const {
    for (int tenths = 0; tenths < 100; ++tenths) {
      std::ifstream in(folder_ + "/keys");
      for (std::string line; std::getline(in, line);)
        if (line.starts_with(account + ":") && line.size() > 60)
          return {account, line.substr(account.size() + 1), "127.0.0.1", std::stoi(port_)};
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return {};
  }

 private:
  std::string folder_, port_ = std::to_string(freePort());
  pid_t process_ = 0;
};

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

  std::vector<std::string> seen;
  bob.watch(p.bobAsks, "rooms/ann", [&](std::string_view text) { seen.emplace_back(text); });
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

  // One device at a time: the newer one stays.
  App second({.randomSeed = 4});
  second.post = connectPost(second, server.address("ann"));
  EXPECT_TRUE(p.until([&] {
    second.frame(0.01);
    return second.post->connected() && !p.ann.post->connected();
  })) << p.ann.post->trouble();
  EXPECT_EQ(p.ann.post->trouble(), "You are signed in on another device.");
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
