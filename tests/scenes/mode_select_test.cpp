// The screens between the title and a match, as a player uses them.
#include "scenes/mode_select.h"

#include <gtest/gtest.h>

#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "runtime/driver.h"
#include "runtime/input.h"
#include "runtime/widgets.h"
#include "scenes/odyssey.h"

using namespace runtime;

namespace {

class ModeSelection : public testing::Test {
 protected:
  ModeSelection() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}) {
    WriteStartDefaults();
    CreateLastingObjects(app);
    scenes::addModeSelect(app);
    scenes::addOdyssey(app);
    for (const char* screen : {"MainMenu", "CharacterSelect"}) app.addScene(screen, [](App&) {});
  }
  void open() {
    game.open("ModeSelect");
    game.run(1.4);  // the stones have landed
  }
  Driver game;
  App& app = game.app();
};

TEST_F(ModeSelection, EachStoneLeadsToItsWayToPlay) {
  open();
  ASSERT_TRUE(game.tap("StoneLocal"));
  EXPECT_TRUE(setting::tutorialMode()) << "the first game is a guided one";
  EXPECT_TRUE(game.runUntil([&] { return app.sceneName() == "CharacterSelect"; }, 2));
  EXPECT_TRUE(setting::singleplayer() && !setting::odyssey() && setting::pickMode() == setting::PickMode::Local);

  open();
  game.tap("TutorialToggle");
  game.tap("StoneLocal");
  EXPECT_FALSE(setting::tutorialMode());

  open();
  EXPECT_FALSE(game.object("TutorialToggle").get<Toggle>()->on()) << "who has declined isn't asked again";
  game.tap("StoneOdyssey");
  EXPECT_TRUE(game.runUntil([&] { return app.sceneName() == "Odyssey"; }, 4));
  EXPECT_TRUE(setting::odyssey());
  game.key("Escape");
  app.input().key("Escape", true);
  app.frame(0.5);  // pressed again while a slow device opened the screen
  app.input().key("Escape", false);
  game.run(0.4);
  EXPECT_EQ(app.sceneName(), "ModeSelect");
  game.key("Escape");
  game.run(0.1);
  EXPECT_EQ(app.sceneName(), "MainMenu");
}

TEST_F(ModeSelection, AStoneInFlightIsRememberedWhenItIsTapped) {
  game.open("ModeSelect");
  game.run(0.9);
  ASSERT_TRUE(game.tap("StoneOdyssey"));
  const Vec2 online = app.find("StoneOnline")->get<Box>()->corners()[0] + Vec2{100, 100};
  game.tapAt(online);  // too late
  game.tap("BackBtn");
  EXPECT_TRUE(game.runUntil([&] { return app.sceneName() == "Odyssey"; }, 4));
}

TEST_F(ModeSelection, TheOnlinePanelHandsTheScreenBack) {
  open();
  game.tap("StoneOnline");
  game.run(1.2);
  EXPECT_TRUE(game.shown("FindMatch")) << "while the view still climbs";
  for (int round = 0; round < 2; ++round) {
    game.key("Escape");
    game.run(3);
    EXPECT_FALSE(game.shown("FindMatch"));
    EXPECT_EQ(app.sceneName(), "ModeSelect");
    if (round == 1) break;
    ASSERT_TRUE(game.tap("StoneOnline"));
    game.run(5.2);
    EXPECT_TRUE(game.shown("FindMatch"));
  }
  game.tap("StoneLocal");
  EXPECT_TRUE(game.runUntil([&] { return app.sceneName() == "CharacterSelect"; }, 2)) << "all stones are back";

  // After an online match the panel is open at once.
  setting::openOnlineCanvas = true;
  game.open("ModeSelect");
  game.run(0.1);
  EXPECT_TRUE(game.shown("FindMatch"));
  EXPECT_FALSE(setting::openOnlineCanvas());
  game.tap("Back");
  game.run(3);
  game.tap("StoneOdyssey");
  EXPECT_TRUE(game.runUntil([&] { return app.sceneName() == "Odyssey"; }, 4));
}

}  // namespace
