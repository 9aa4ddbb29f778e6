// The first evening of somebody who plays alone, by taps: the guided game, left and begun again, and his next match.
#include <gtest/gtest.h>

#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/model/computer_player.h"
#include "match/services/tutorial.h"
#include "runtime/input.h"
#include "runtime/widgets.h"
#include "scenes/all_screens.h"
#include "tap_player.h"

namespace {

class FirstEvening : public testing::Test {
 protected:
  FirstEvening() {
    WriteStartDefaults();
    scenes::addAllScreens(table.app);
    CreateLastingObjects(table.app);
    computersHurry = true;
    table.app.loadScene("ModeSelect");
    run(3);
  }
  void run(double seconds) { table.frames(int(seconds * 20)); }
  void tap(const std::string& name) {
    const runtime::Object* object = table.app.find(name);
    ASSERT_TRUE(object) << name;
    const auto corners = object->get<runtime::Box>()->corners();
    for (const auto touch : {runtime::Touch::kBegan, runtime::Touch::kEnded}) {
      table.app.input().touch(0, touch, (corners[0] + corners[2]) * 0.5f);
      table.frames();
    }
    run(2);
  }
  bool isOffered() const { return table.app.find("TutorialToggle")->get<runtime::Toggle>()->on(); }
  std::size_t godsOnOffer() const { return table.app.allByTag("CharacterSelect_Button").size(); }

  void beginMatch() {
    tap("Panel5_BtnStartGame");
    for (int i = 0; i < 100 && !GameManager::current(); ++i) run(0.1);
    ASSERT_TRUE(GameManager::current());
    table.sitDown();
    run(8);
  }
  void beginGuidedGame() {
    const std::string mortal = "Select_" + std::to_string(GodList().getID("Mortal"));
    run(1);  // they come into view
    ASSERT_EQ(godsOnOffer(), 1u);
    for (const std::string& button : {mortal, std::string("Panel3_BtnNextPlayer"), mortal}) tap(button);
    beginMatch();
    tap("Start");
    ASSERT_TRUE(table.rest());
    ASSERT_TRUE(Tutorial::running());
  }
  void leave() {
    for (const char* button : {"PauseButton", "btnQuit", "Confirm"}) tap(button);
    run(3);
  }
  void playGuidedGame() {
    for (const char* action : {"d3->c2", "Tile-b3", "a2->b3", "Dome-b4", "b3->b2"}) {
      TapPlayer(table).play(action);
      ASSERT_TRUE(table.rest());
    }
    run(6);
    tap("Exit");
    run(3);
  }

  MatchTable table;
};

TEST_F(FirstEvening, TheGuidedGameWaitsUntilItWasPlayedAndTheComputerStays) {
  ASSERT_TRUE(isOffered());
  tap("StoneLocal");
  beginGuidedGame();
  leave();
  EXPECT_EQ(godsOnOffer(), 1u) << "he hasn't played it yet";
  tap("Panel1_BtnMenu");
  run(2);
  ASSERT_TRUE(isOffered());

  tap("StoneLocal");
  beginGuidedGame();
  playGuidedGame();
  EXPECT_GT(godsOnOffer(), 50u);
  tap("Panel3_BtnNextPlayer");
  beginMatch();
  EXPECT_FALSE(Tutorial::running());
  EXPECT_TRUE(table.gm->m_Players[1].isCPU) << "or he would have to play both sides";
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU1);
  leave();
  tap("Panel1_BtnMenu");
  run(2);
  EXPECT_FALSE(isOffered());
}

TEST_F(FirstEvening, WhoHasChosenOtherwiseKeepsHisChoice) {
  tap("TutorialToggle");
  tap("StoneOnline");
  table.app.loadScene("ModeSelect");
  run(3);
  EXPECT_FALSE(isOffered()) << "he has declined it";

  setting::seat(1).localCpu = setting::Controller::CPU3;
  tap("TutorialToggle");
  tap("StoneLocal");
  beginGuidedGame();
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU1);
  playGuidedGame();
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU3);
}

}  // namespace
