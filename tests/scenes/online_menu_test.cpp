// The online panel of the mode selection, as players use it.
#include <gtest/gtest.h>

#include "app/online/private_match_menu.h"
#include "app/shell/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "runtime/driver.h"
#include "runtime/local_post.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"
#include "scenes/all_screens.h"

using namespace runtime;

namespace {

struct Player {
  Player(LocalExchange& exchange, const char* account, int seed)
      : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = std::uint64_t(seed)}), app(game.app()) {
    setting::benchmark = 300;
    WriteStartDefaults();
    WriteMatchDefaults();
    scenes::addAllScreens(app);
    CreateLastingObjects(app);
    app.post = exchange.connect(app, account);
  }
  Driver game;
  App& app;
};

class OnlinePanel : public testing::Test {
 protected:
  void run(double seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) ann.game.frames(), bob.game.frames();
  }
  bool runUntil(const std::function<bool()>& condition, double longest) {
    for (int i = 0; i < int(longest * 60); ++i) {
      if (condition()) return true;
      run(1.1 / 60);
    }
    return condition();
  }
  void openPanel(Player& player) {
    player.game.open("ModeSelect");
    player.game.run(1.4);
    ASSERT_TRUE(player.game.tap("StoneOnline"));
    player.game.run(6);
  }
  template <class Ask>
  auto of(Player& player, Ask ask) {  // settings belong to the app that runs
    struct Asks : Component {};
    decltype(ask()) answer{};
    auto& here = player.app.create("Asks").add<Asks>();
    tween::value(here.object(), 0, 0, 0, [&](float) { answer = ask(); });
    player.game.frames();
    here.object().destroy();
    return answer;
  }
  bool bothIn(const char* scene) { return ann.app.sceneName() == scene && bob.app.sceneName() == scene; }

  LocalExchange exchange;
  Player ann{exchange, "ann", 1}, bob{exchange, "bob", 2};
};

TEST_F(OnlinePanel, OnePressFindsAnOpponentAndLeadsToTheMatch) {
  for (Player* player : {&ann, &bob}) {
    openPanel(*player);
    EXPECT_EQ(player->game.text("RatingIcon/Rating"), "1500");
    ASSERT_TRUE(player->game.tap("FindMatch"));
    run(2);
  }
  ASSERT_TRUE(runUntil([&] { return bothIn("MultiplayerLobby"); }, 30));
}

TEST(RoomCode, ComesFromTheClock) {
  const auto at = [](int minute, int second, int millisecond) {
    return PrivateMatchMenu::RoomCode({2026, 1, 1, 12, minute, second, millisecond});
  };
  EXPECT_EQ(at(0, 0, 0), "654321");
  EXPECT_EQ(at(0, 8, 0), "652321");
  EXPECT_EQ(at(7, 9, 5), "153391");
  for (const int same : {50, 500, 509}) EXPECT_EQ(at(0, 0, same), "604321") << same;
  for (const auto& [typed, code] : {std::pair{"012345", true},
                                    {"12345", false},
                                    {"1234567", false},
                                    {"12a456", false},
                                    {"", false},
                                    {"      ", false}})
    EXPECT_EQ(PrivateMatchMenu::isCode(typed), code) << typed;
}

}  // namespace
