// The campaign as it is played: from an island into its match, won on the board, and back to what that has earned.
#include "match/catalogue/campaign.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "app/odyssey/level_node.h"
#include "app/title/lasting_objects.h"
#include "engine/api/java_api_impl.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "match/model/computer_player.h"
#include "match/services/end_game_menus.h"
#include "runtime/input.h"
#include "runtime/running.h"
#include "runtime/store.h"
#include "runtime/widgets.h"
#include "scenes/all_screens.h"
#include "tap_player.h"

namespace {

using enum OdysseyLevelNodeState;

const CampaignNode& node(God god) { return *campaign::nodeOf(god); }

class Journey : public testing::Test {
 protected:
  Journey() : folder(std::filesystem::temp_directory_path() / ("campaign-test" + std::to_string(getpid()))) {
    std::filesystem::remove_all(folder);
    table = std::make_unique<MatchTable>(Chair{}, Chair{}, 1, folder.string());
    prepare(table->app);
  }
  ~Journey() override {
    table.reset();
    std::filesystem::remove_all(folder);
  }
  static void prepare(runtime::App& app) {
    WriteStartDefaults();
    setting::rulesRead = true;
    scenes::addAllScreens(app);
    CreateLastingObjects(app);
    computersHurry = true;
  }

  runtime::App& app() { return table->app; }
  void run(double seconds) { table->frames(int(seconds * 20)); }
  void tap(const std::string& name) {
    const runtime::Object* object = app().find(name);
    ASSERT_TRUE(object) << name;
    const auto corners = object->get<runtime::Box>()->corners();
    for (const auto touch : {runtime::Touch::kBegan, runtime::Touch::kEnded}) {
      app().input().touch(0, touch, (corners[0] + corners[2]) * 0.5f);
      table->frames();
    }
  }
  void openMap() {
    app().loadScene("Odyssey");
    run(3);
  }
  static bool isOpen(const runtime::App& app, God god) {
    return app.find(campaign::nameOf(node(god)))->get<OdysseyLevelNode>()->isOpen();
  }

  // The person takes as good moves as he finds in a moment.
  void win(God god, int match) {
    SCOPED_TRACE(campaign::matchKey(node(god), match));
    tap(campaign::nameOf(node(god)));
    run(1.5);
    tap("Match" + std::to_string(match));
    for (int i = 0; i < 200 && !GameManager::current(); ++i) run(0.1);
    ASSERT_TRUE(GameManager::current());
    table->sitDown();
    run(5);
    for (int tries = 0; tries < 5 && campaign::stateOf(node(god), match) != COMPLETE; ++tries) {
      if (tries > 0) pressAtEnd("ReplayOdyssey");
      playOn();
    }
    ASSERT_EQ(campaign::stateOf(node(god), match), COMPLETE);
  }
  void playOn() {
    const GameManager& gm = *table->gm;
    while (table->rest() && !gm.GameEnd) {
      const auto mind = gm.api().clone();
      mind->setSearch(api::SearchType::MOBILE, nullptr, 0.05, 6);
      TapPlayer(*table).play(mind->getBestMove().value());
    }
    run(6);
  }
  void pressAtEnd(const std::string& button) {
    const auto* menu = app().findComponent<GameEndMenu>();
    ASSERT_TRUE(menu);
    runtime::Object* found = menu->object().child(button);
    ASSERT_TRUE(found && found->active()) << button;
    found->get<runtime::Button>()->pressed();
    run(2);
  }
  void backToMap(double watch) {
    pressAtEnd("Exit");
    ASSERT_EQ(app().sceneName(), "Odyssey");
    run(watch);
  }

  const std::filesystem::path folder;
  std::unique_ptr<MatchTable> table;
};

TEST_F(Journey, LeadsFromIslandToIslandToAGodAndHisTrophy) {
  openMap();
  win(God::Minotaur, 0);

  // The game is killed before the map has shown anything: what was won is there, and celebrated then. The disk has its
  // own time.
  while (runtime::Store(folder / "settings", {}, true).whole("NewOdysseyCompleted") != 1) {
    run(0.5);
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  const std::filesystem::path copy = folder / "killed";
  std::filesystem::create_directories(copy);
  std::filesystem::copy_file(folder / "settings", copy / "settings");
  {
    runtime::App again({.dataFolder = copy.string(), .assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 1});
    const runtime::Running inside(again);
    prepare(again);
    again.loadScene("Odyssey");
    for (int i = 0; i < 20; ++i) again.frame(1 / 20.0);
    EXPECT_FALSE(isOpen(again, God::Atlas)) << "its path is still to be drawn";
    for (int i = 0; i < 200; ++i) again.frame(1 / 20.0);
    EXPECT_TRUE(isOpen(again, God::Atlas) && isOpen(again, God::Artemis));
    EXPECT_EQ(setting::newOdysseyCompleted(), 0);
  }

  backToMap(9);
  EXPECT_TRUE(isOpen(app(), God::Atlas) && isOpen(app(), God::Artemis));
  EXPECT_FALSE(isOpen(app(), God::Hephaestus));
  win(God::Artemis, 0);
  backToMap(9);

  // A god, and his trophy. The player leaves in the middle of the one and comes back: it is his, and no news any more.
  EXPECT_FALSE(setting::godWon("Hephaestus")());
  win(God::Hephaestus, 0);
  backToMap(2.5);
  EXPECT_TRUE(app().find("GodUnlockPopupPrefab(Clone)"));
  openMap();
  EXPECT_FALSE(app().find("GodUnlockPopupPrefab(Clone)"));
  EXPECT_TRUE(setting::godWon("Hephaestus")());
  win(God::Hephaestus, 1);
  EXPECT_FALSE(campaign::hasTrophy(node(God::Hephaestus)));
  backToMap(2);
  EXPECT_TRUE(app().find("TrophyVictoryPrefab(Clone)"));
  EXPECT_TRUE(campaign::hasTrophy(node(God::Hephaestus)));
}

}  // namespace
