// Two games that know of each other only what comes through a real server play a whole match.
//
// The test starts its own program once more as the second player.
#include <cstdlib>
#include <fstream>
#include <random>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/settings.h"
#include "match/commands/step_line.h"
#include "match/turn/hourglass.h"
#include "match_table.h"
#include "net/online/custom_manager.h"
#include "tap_player.h"
#include "tests/serve.h"

namespace {

using runtime::PostAddress;

class Player {
 public:
  Player(const PostAddress& address, bool host)
      : table_({God::Pan}, {God::Minotaur}, host ? 1 : 2), host_(host), chance_(host ? 1 : 2) {
    setting::multiplayer = true;
    setting::privateRoom = true;
    setting::singleplayer = false;
    setting::privateRoomRole = host ? setting::Role::Server : setting::Role::Client;
    setting::privateRoomRoleForPlayerOne = setting::Drawn::Id1;
    setting::privateRoomRoleForPlayerTwo = setting::Drawn::Id2;
    table_.app.post = connectPost(table_.app, address);
    runtime::Object& object = table_.app.create("NetworkManager");
    object.makePersistent();
    connection_ = object.add<CustomManager>();
    table_.meanwhile = [] { std::this_thread::sleep_for(std::chrono::milliseconds(2)); };
  }

  bool meet() {
    if (!until([&] { return table_.app.post->connected(); })) return false;
    if (host_) connection_->createRoom("a room", 2);
    const bool met = until([&] {
      if (!host_ && !connection_->inMatch()) {
        if (connection_->rooms && !connection_->rooms->empty())
          connection_->joinRoom(connection_->rooms->front());
        else if (++frames_ % 50 == 1)
          connection_->listRooms([](const OnlineRoom&) { return true; });
      }
      return connection_->isJoined();
    });
    if (met) table_.open();
    return met && until([&] { return table_.gm->MultiplayerPlayer1Started; });
  }

  // Whatever is allowed, whenever it is his turn. The history when the match is over.
  std::string play(int longest = 1000000) {
    GameManager& gm = *table_.gm;
    for (int actions = 0; !gm.GameEnd && actions < longest;) {
      const auto isOpen = [&] {  // the first turn opens a little after the last worker was placed
        return gm.activeplayer != -1 || gm.legal().any(ActionKind::Place) || gm.legal().any(ActionKind::Wind);
      };
      const auto calm = [&] { return isOpen() && !gm.stepUnderWay() && !gm.CountDownStarted && gm.line().isQuiet(); };
      if (!until([&] { return gm.GameEnd || (calm() && gm.MayActHere()) || !otherIsHere(); }, 120))
        return "he waits for ever";
      if (gm.GameEnd || !otherIsHere()) break;
      const LegalActions& legal = gm.legal();
      const Action next = *(legal.begin() + std::ptrdiff_t(chance_() % legal.size()));
      if (next.is(ActionKind::Resign) || !TapPlayer(table_).canPlay(next)) continue;
      try {
        TapPlayer(table_).play(next);
        ++actions;
      } catch (const std::exception&) {  // the turn was over meanwhile
      }
    }
    std::string all;
    for (const std::string& action : gm.api().getHistory()) all += action + " ";
    return all;
  }

  double time() const { return table_.app.clock.realTime; }
  bool otherIsHere() const { return table_.app.allByTag("Player").size() == 2; }
  bool until(const std::function<bool()>& condition, double longest = 30) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(longest);
    while (!condition() && std::chrono::steady_clock::now() < end) table_.frames();
    return condition();
  }

 private:
  MatchTable table_;
  bool host_;
  std::mt19937 chance_;
  runtime::Ref<CustomManager> connection_;
  int frames_ = 0;
};

struct SecondPlayer {
  SecondPlayer(const PostAddress& address, const std::string& file) {
    process = fork();
    if (process != 0) return;
    setenv("SECOND_PLAYER", address.text().c_str(), 1);
    setenv("HISTORY", file.c_str(), 1);
    execl("/proc/self/exe", "match_tests", "--gtest_filter=TwoProcesses.TheSecondPlayer", nullptr);
    _exit(1);
  }
  ~SecondPlayer() {
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
  }
  pid_t process;
};

TEST(TwoProcesses, TheSecondPlayer) {
  const char* address = getenv("SECOND_PLAYER");
  if (!address) GTEST_SKIP() << "only the other tests start him";
  Player player(PostAddress::read(address).value(), false);
  ASSERT_TRUE(player.meet());
  const std::string history = player.play();
  std::ofstream(getenv("HISTORY")) << history;
}

TEST(TwoProcesses, PlayAMatchToItsEnd) {
  Server server;
  const std::string file = testing::TempDir() + "history" + std::to_string(getpid());
  SecondPlayer second(server.address("bob"), file);
  Player first(server.address("ann"), true);
  ASSERT_TRUE(first.meet());
  const std::string history = first.play();
  std::string others;
  first.until([&] {
    std::ifstream in(file);
    return static_cast<bool>(std::getline(in, others));
  });
  EXPECT_GT(history.size(), 40u);
  EXPECT_EQ(history, others);
  std::filesystem::remove(file);
}

TEST(TwoProcesses, AKilledOneIsMissedAtOnce) {
  Server server;
  Player first(server.address("ann"), true);
  SecondPlayer second(server.address("bob"), "/dev/null");
  ASSERT_TRUE(first.meet());
  first.play(3);
  ASSERT_TRUE(first.otherIsHere());
  const double then = first.time();
  kill(second.process, SIGKILL);
  // Whoever only falls silent is missed after 15 seconds.
  const auto missed = [&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(45));  // so that his clock doesn't outrun the server's
    return !first.otherIsHere() || first.time() > then + 14;
  };
  EXPECT_TRUE(first.until(missed, 60));
  EXPECT_LT(first.time(), then + 14);
}

}  // namespace
