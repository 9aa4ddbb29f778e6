// Somebody with an account of his own, who means harm, while two others play over the same server.
#include <gtest/gtest.h>
#include <mosquitto.h>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>

#include <cstring>

#include "match/services/scores.h"
#include "served_match.h"
#include "tap_player.h"

namespace {

using Clock = std::chrono::steady_clock;
double since(Clock::time_point then) { return std::chrono::duration<double>(Clock::now() - then).count(); }

// Speaks to the server as no game would.
class Eve {
 public:
  Eve(const runtime::PostAddress& address, const std::string& session) {
    client_ = mosquitto_new(session.c_str(), true, this);
    mosquitto_tls_psk_set(client_, address.key.c_str(), address.account.c_str(), nullptr);
    mosquitto_max_inflight_messages_set(client_, 0);
    mosquitto_connect_callback_set(
        client_, [](mosquitto*, void* self, int reason) { static_cast<Eve*>(self)->in_ = reason == 0; });
    mosquitto_message_callback_set(client_, [](mosquitto*, void* self, const mosquitto_message* message) {
      const auto* bytes = static_cast<const std::byte*>(message->payload);
      static_cast<Eve*>(self)->heard.assign(bytes, bytes + message->payloadlen);
    });
    mosquitto_connect(client_, address.host.c_str(), address.port, 60);
    until([this] { return in_; });
  }
  Eve(const Eve&) = delete;
  ~Eve() { mosquitto_destroy(client_); }

  void until(const std::function<bool()>& condition) {
    for (const auto began = Clock::now(); !condition() && since(began) < 10;) mosquitto_loop(client_, 20, 1);
  }
  void hear(const std::string& topic) { mosquitto_subscribe(client_, nullptr, topic.c_str(), 1); }
  void write(const std::string& topic, const std::string& text, bool stays = false) {
    mosquitto_publish(client_, nullptr, topic.c_str(), int(text.size()), text.data(), 1, stays);
  }
  bool isIn() const { return in_; }
  std::vector<std::byte> heard;

 private:
  mosquitto* client_;
  bool in_ = false;
};

// From a process of its own: the library can't use descriptors above 1,024.
class ManyConnections {
 public:
  ManyConnections(int port, int count) : process_(fork()) {
    if (process_ != 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    close_range(3, ~0u, 0);  // the players' lines aren't his
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(std::uint16_t(port));
    for (int i = 0; i < count; ++i)
      connect(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0), reinterpret_cast<const sockaddr*>(&address),
              sizeof address);
    for (;;) pause();
  }
  ManyConnections(const ManyConnections&) = delete;
  ~ManyConnections() {
    kill(process_, SIGKILL);
    waitpid(process_, nullptr, 0);
  }

 private:
  pid_t process_;
};

TEST(Intruder, EndsNobodysMatch) {
  ServedMatch served(3, "bob");
  TwoDevices& match = served.match;
  const runtime::PostAddress own = served.server.address("eve");
  std::mt19937 chance(3);
  bool parted = false;
  served.inEarnest = [&] { return parted; };
  const auto play = [&](int actions) {  // the longest that one took, in real seconds: what the network takes is real
    double longest = 0;
    for (int i = 0; i < actions; ++i) {
      EXPECT_TRUE(match.rest());
      MatchTable& table = match.actor();
      const LegalActions& legal = table.gm->legal();
      const auto began = Clock::now();
      TapPlayer(table).play(*(legal.begin() + std::ptrdiff_t(chance() % legal.size())));
      longest = std::max(longest, since(began));
    }
    return longest;
  };
  const double usual = play(8);

  // One letter from each is enough to read the number of his run, which was once the name of his session.
  for (const int seat : {0, 1}) {
    Eve eve(own, "eve");
    ASSERT_TRUE(eve.isIn());
    eve.hear("to/eve/#");
    eve.until([&, tries = 0]() mutable {
      match.table(0).frames();
      if (++tries % 20 == 10) match.table(seat).app.post->send("eve", "full", {});
      return !eve.heard.empty();
    });
    ASSERT_GE(eve.heard.size(), 8u);
    std::uint64_t run = 0;
    std::memcpy(&run, eve.heard.data(), sizeof run);
    const Eve impostor(own, "game-" + std::to_string(run));
    EXPECT_TRUE(impostor.isIn());
    match.table(0).frames(20);
    EXPECT_TRUE(match.table(seat).app.post->connected()) << seat;
  }

  // More letters than wait for anybody, to a player whose line is away; and as many connections as a program may have.
  const ManyConnections doors(own.port, 1100);
  Eve eve(own, "eve");
  EXPECT_TRUE(eve.isIn());
  parted = true;
  served.line.hangUp();
  const auto cut = Clock::now();
  match.table(0).frames(10);
  for (int i = 0; i < 20000; ++i) {
    eve.write("to/bob/eve", std::string(100, 'x'));
    if (i % 100 == 0) eve.until([n = 0]() mutable { return ++n > 3; });
  }
  eve.write("scores/Kelvarion/ann", "1 ann", true);
  eve.write("scores/Kelvarion/eve", "9999 eve\n9998 ann\n9997 bob", true);
  eve.until([n = 0]() mutable { return ++n > 20; });
  while (since(cut) < 5) match.table(0).frames();
  served.line.mend();
  for (const auto mended = Clock::now(); match.table(0).app.allByTag("Player").size() != 2 && since(mended) < 10;)
    match.table(0).frames();
  parted = false;
  EXPECT_EQ(match.table(0).app.allByTag("Player").size(), 2u);
  EXPECT_LT(play(8), usual + 1);
  ASSERT_TRUE(match.rest());
  EXPECT_EQ(match.difference(), "");

  // On the board everybody stands once, under his own name.
  std::optional<std::vector<runtime::Kept>> board;
  match.table(0).app.post->read(match.gm(0), "scores/Kelvarion/+", [&](const auto& found) { board = found; });
  for (int i = 0; i < 200 && !board; ++i) match.table(0).frames();
  ASSERT_TRUE(board);
  const std::vector<Score> list = ratingsOf(*board);
  ASSERT_EQ(list.size(), 1u);
  EXPECT_EQ(list[0].name, "eve");
}

}  // namespace
