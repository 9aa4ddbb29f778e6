// The god selection as its players use it: by taps alone, up to the match that has what they chose.
#include "scenes/god_selection.h"

#include <gtest/gtest.h>

#include "match/catalogue/first_run.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "runtime/driver.h"
#include "scenes/match_scene.h"

using namespace runtime;

namespace {

class GodSelection : public testing::Test {
 protected:
  GodSelection() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}) {
    WriteStartDefaults();
    WriteMatchDefaults();
    scenes::addMatchScene(game.app());
    scenes::addGodSelection(game.app());
  }
  void open() {
    game.open("CharacterSelect");
    game.run(1.1);  // the strip has settled
  }
  void choose(std::string_view god) {
    ASSERT_TRUE(game.tap("Select_" + std::to_string(GodList().getID(god)))) << god;
    game.run(0.6);
  }
  void press(std::string_view button) {
    ASSERT_TRUE(game.tap(button)) << button;
    game.run(0.6);
  }
  Driver game;
};

TEST_F(GodSelection, TheMatchHasTheChosenGodsAndLevel) {
  open();
  choose("Apollo");
  press("Panel3_BtnNextPlayer");
  choose("Artemis");
  for (int i = 0; i < 2; ++i) press("Panel5_BtnHuman/Next");
  EXPECT_EQ(game.text("Panel5_BtnHuman"), "MODEST AI");
  press("Panel5_BtnStartGame");
  ASSERT_TRUE(game.runUntil([] { return GameManager::current() != nullptr; }, 10));
  game.run(4);
  const auto& players = GameManager::current()->m_Players;
  EXPECT_EQ(players[0].GodName, God::Apollo);
  EXPECT_EQ(players[1].GodName, God::Artemis);
  EXPECT_FALSE(players[0].isCPU);
  EXPECT_TRUE(players[1].isCPU);
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU2);
}

}  // namespace
