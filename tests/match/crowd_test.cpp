// Many players look for an opponent. PLAYERS=1000 in the environment makes it a crowd.
#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <vector>

#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "net/online/match_making.h"
#include "runtime/app.h"
#include "runtime/local_post.h"
#include "runtime/running.h"

using namespace runtime;

namespace {

struct Searching {
  Searching(LocalExchange& exchange, int number)
      : app({.randomSeed = std::uint64_t(number) + 1}), account("p" + std::to_string(number)) {
    silenceLog(app);
    const Running here(app);
    for (const char* scene : {"ModeSelect", "MultiplayerLobby"}) app.addScene(scene, [](App&) {});
    app.addScene("MultiplayerWaitingRoom", createNetworkManager);
    app.post = exchange.connect(app, account);
    setting::onlineName = account;
    setting::onlineRating = 900 + number * 37 % 1300;
    setting::privateRoom = false;
  }
  void search() {
    const Running here(app);
    goTo(Screen::MultiplayerWaitingRoom);
  }
  bool found() const { return app.sceneName() == "MultiplayerLobby"; }
  App app;
  std::string account;
};

class Crowd : public testing::TestWithParam<double> {};
INSTANTIATE_TEST_SUITE_P(Crowd, Crowd, testing::Values(0, 0.06),
                         [](const auto& test) { return test.param == 0 ? "AtOnce" : "OneAfterTheOther"; });

TEST_P(Crowd, IsPairedWithinAMinute) {
  const char* many = std::getenv("PLAYERS");
  const std::size_t count = many ? std::size_t(std::atoi(many)) : 101;
  constexpr double kFrame = 1 / 10.;
  LocalExchange exchange;
  exchange.delay = {0.02, 0.15};
  std::vector<std::unique_ptr<Searching>> players;
  for (std::size_t i = 0; i < count; ++i) players.push_back(std::make_unique<Searching>(exchange, int(i)));
  std::size_t searching = 0;
  double last = 0;
  for (double time = 0; time < last + 60; time += kFrame) {
    for (; searching < count && double(searching) * GetParam() <= time; ++searching) {
      players[searching]->search();
      last = time;
    }
    for (const auto& player : players) player->app.frame(kFrame);
  }
  std::size_t alone = 0;
  for (const auto& player : players) {
    if (!player->found()) ++alone;
    if (player->found()) EXPECT_EQ(player->app.allByTag("Player").size(), 2u) << player->account;
  }
  EXPECT_EQ(alone, count % 2);
}

}  // namespace
