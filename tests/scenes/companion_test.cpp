// The companion of the board on the table, as two people use it: from the dealt pair to the log, and back.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "app/companion/companion_log_file.h"
#include "app/companion/companion_versus.h"
#include "app/title/lasting_objects.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "runtime/driver.h"
#include "runtime/widgets.h"
#include "scenes/companion_log.h"
#include "scenes/companion_versus.h"
#include "scenes/god_selection.h"
#include "scenes/match_scene.h"

using namespace runtime;

namespace {

// Goes after the app, which writes into it to the end.
struct Folder {
  const std::filesystem::path path = testing::TempDir() + "table" + std::to_string(getpid());
  ~Folder() { std::filesystem::remove_all(path); }
};

class Companion : public testing::Test {
 protected:
  Companion() : game({.dataFolder = folder.path.string(), .assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}) {
    WriteStartDefaults();
    WriteMatchDefaults();
    scenes::addMatchScene(app);
    scenes::addGodSelection(app);
    scenes::addCompanionVersus(app);
    scenes::addCompanionLog(app);
    app.addScene("MainMenu", [](App&) {});
    CreateLastingObjects(app);
    setting::seat(0).godName = "APOLLO";
    setting::seat(1).godName = "CASTOR & POLLUX";
  }

  void open(std::string_view scene) {
    game.open(scene);
    game.run(0.3);
  }
  void press(std::string_view button) {
    ASSERT_TRUE(game.tap(button)) << button;
    game.run(1);
  }
  void openForm() {
    open("CompanionVersus");
    press("LogThisMatch");
  }
  // Of the match in a slot of the log; empty without one.
  Object* inSlot(int slot, const std::string& part) {
    return app.find("Slots")->child("Slot" + std::to_string(slot) + "/CompanionLogContent(Clone)/Card/" + part);
  }
  std::string winner(int slot) {
    const Object* name = inSlot(slot, "Player1NameData");
    return name ? name->get<Text>()->text : "";
  }
  void deleteSlot(int slot) {
    const auto corners = inSlot(slot, "Clear")->get<Box>()->corners();
    ASSERT_TRUE(game.tapAt((corners[0] + corners[2]) * 0.5f));
    game.run(0.7);
  }
  static void addMatches(int count) {
    for (int i = 1; i <= count; ++i)
      companion_log::add({.godWinner = "PAN", .godLoser = "ATLAS", .Player1Name = std::to_string(i)});
  }

  Folder folder;
  Driver game;
  App& app = game.app();
};

TEST_F(Companion, AMatchIsLogged) {
  openForm();
  EXPECT_FALSE(game.object("LogMatch").get<Button>()->usable()) << "nobody has won yet";
  EXPECT_EQ(game.text("Missing"), "First tap the winner and give the match its stars.");
  press("Star_5");
  press("Star_2");
  EXPECT_FALSE(game.object("LogMatch").get<Button>()->usable());
  EXPECT_EQ(game.text("Missing"), "Now tap the god who won.");
  press("LogMatchGodIcon1");
  press("LogMatchGodIcon2");
  EXPECT_EQ(game.text("Missing"), "");
  const auto gauge = game.object("Slider").get<Box>()->corners();
  game.tapAt(mix(gauge[0], gauge[3], 0.25f) + Vec2{0, 50});  // the second of five places
  press("Player1Name");
  game.type("Ann");
  press("Player2Name");
  game.type("<b>Ben");
  press("ExitLogMatchupButton");
  press("LogThisMatch");  // all of it stands
  press("LogMatch");
  ASSERT_EQ(app.sceneName(), "CompanionLog");
  const auto logged = companion_log::read().data;
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_EQ(logged[0], (CompanionLogData{.id = 0,
                                         .godWinner = "CASTOR & POLLUX",
                                         .godLoser = "APOLLO",
                                         .advantage = 2,
                                         .rating = 2,
                                         .Player1Name = "<b>Ben",
                                         .Player2Name = "Ann"}));
  EXPECT_EQ(winner(1), "<b>Ben");
  EXPECT_EQ(inSlot(1, "Gauge")->get<Slider>()->value(), 4);
  EXPECT_TRUE(inSlot(1, "Star_2")->get<Picture>()->sprite == findSprite("star.full"));
  EXPECT_TRUE(inSlot(1, "Star_3")->get<Picture>()->sprite == findSprite("star.empty"));
  press("Log");
  EXPECT_EQ(app.sceneName(), "CharacterSelect");
  EXPECT_EQ(setting::pickMode(), setting::PickMode::ChooseGodChoose2);
}

// Equal gods are told apart by the portrait that was tapped.
TEST_F(Companion, TheSecondOfTwoMortalsCanWin) {
  for (const int player : {0, 1}) setting::seat(player).godName = "MORTAL";
  openForm();
  press("Player2Name");
  game.type("Ben");
  press("LogMatchGodIcon2");
  press("Star_3");
  press("LogMatch");
  EXPECT_EQ(companion_log::read().data.at(0).Player1Name, "Ben");
}

TEST_F(Companion, EachWayBackLeadsToItsPanel) {
  for (const bool cameToLog : {false, true}) {
    setting::logMatchPressed = cameToLog;
    setting::doLoadSelectGodsPressed = false;
    openForm();
    game.key("Escape");  // the form first
    game.run(1);
    ASSERT_EQ(app.sceneName(), "CompanionVersus");
    press("LogThisMatch");
    press("SkipBtn");
    EXPECT_EQ(app.sceneName(), "MainMenu");
    EXPECT_TRUE(setting::showCompanionMenu() && !setting::logMatchPressed());
    EXPECT_EQ(setting::doLoadSelectGodsPressed(), !cameToLog);
  }
  for (const char* screen : {"CompanionVersus", "CompanionLog"}) {
    setting::doLoadSelectGodsPressed = false;
    setting::showCompanionMenu = false;
    open(screen);
    game.key("Escape");
    game.run(0.1);
    EXPECT_EQ(app.sceneName(), "MainMenu");
    EXPECT_TRUE(setting::showCompanionMenu() && !setting::doLoadSelectGodsPressed());
  }
}

TEST_F(Companion, AFilmShowsTheGodsPower) {
  open("CompanionVersus");
  press("BtnTutorial2");
  EXPECT_TRUE(game.shown("Film"));
  EXPECT_FALSE(game.shown("LogThisMatch"));
  game.key("Escape");
  game.run(0.5);
  EXPECT_FALSE(game.shown("Film"));
  EXPECT_EQ(app.sceneName(), "CompanionVersus");
  press("LogThisMatch");

  GodList().data[std::size_t(GodList().getID("Apollo"))].tutorialYoutubeString = "";
  open("CompanionVersus");
  EXPECT_FALSE(app.find("BtnTutorial1"));
}

// Of the sets that are ticked; nobody's power without one.
TEST_F(Companion, AnotherPairIsDealt) {
  for (const auto* set : {&setting::baseGods, &setting::veltharnGods, &setting::promoGods}) *set = false;
  for (const bool balanced : {true, false})
    for (const bool heroes : {true, false}) {
      setting::balancedPair = balanced;
      setting::heroes = heroes;
      CompanionVersus::SetRandomGods();
      for (const int player : {0, 1}) {
        const CharacterSelectData* god = GodList().find(setting::seat(player).godName());
        ASSERT_TRUE(god) << setting::seat(player).godName();
        EXPECT_TRUE(heroes ? god->ishero : god->name == "Mortal") << god->name;
      }
    }
}

// Also the longest texts, on a phone.
TEST_F(Companion, AllOfAPowerCanBeRead) {
  app.setAspect(844 / 390.f);
  setting::seat(0).godName = "CHAOS";
  open("CompanionVersus");
  const auto edge = [&](const char* box, std::size_t corner) {
    return game.object(box).get<Box>()->corners()[corner].y;
  };
  EXPECT_LT(edge("Panel1Text", 0), edge("Description1", 0));
  const auto view = game.object("Description1").get<Box>()->corners();
  for (int i = 0; i < 3; ++i) game.drag(mix(view[0], view[2], 0.1f), mix(view[0], view[2], 0.9f));
  game.run(1);
  EXPECT_NEAR(edge("Panel1Text", 0), edge("Description1", 0), 2);
}

TEST_F(Companion, TheLogTurnsItsPagesAndForgetsOneMatch) {
  open("CompanionLog");
  EXPECT_EQ(game.text("Page"), "1/1");
  EXPECT_TRUE(game.shown("Empty"));
  addMatches(9);
  open("CompanionLog");
  EXPECT_EQ(game.text("Page") + winner(1) + winner(2), "3/39");
  press("Previous");
  EXPECT_EQ(game.text("Page") + winner(1) + winner(4), "2/358");

  deleteSlot(2);
  EXPECT_EQ(game.text("About"), "Pan (6) – Atlas");
  game.key("Escape");
  game.run(0.7);
  EXPECT_EQ(winner(2), "6") << "no";
  deleteSlot(2);
  game.tap("Confirm");
  game.tap("Confirm");  // in haste
  game.run(0.7);
  EXPECT_EQ(game.text("Page") + winner(1) + winner(2), "2/257");
  EXPECT_EQ(companion_log::read().data.size(), 8u);
  press("Previous");
  EXPECT_FALSE(game.object("Previous").get<Button>()->usable());
  press("Next");
  EXPECT_FALSE(game.object("Next").get<Button>()->usable());
}

TEST_F(Companion, DevelopersDeleteTheWholeLog) {
  addMatches(5);
  open("CompanionLog");
  EXPECT_FALSE(app.find("DeleteAll"));
  withDeveloperTools = true;
  open("CompanionLog");
  press("DeleteAll");
  EXPECT_EQ(game.text("Page") + winner(1), "1/1");
  EXPECT_TRUE(game.shown("Empty"));
  const auto file = folder.path / "xml" / "CompanionLogRecord.xml";
  EXPECT_FALSE(std::filesystem::exists(file));

  std::filesystem::create_directory(file);  // which can't be opened as a log
  open("CompanionLog");
  game.run(1);
  EXPECT_TRUE(game.shown("PopupMessagePrefab(Clone)"));
  ASSERT_TRUE(game.tap("DeleteAll"));
  game.frames();
  EXPECT_TRUE(game.shown("Empty"));
  EXPECT_FALSE(app.find("PopupMessagePrefab(Clone)")) << "one message at a time";
}

TEST_F(Companion, ADamagedLogMakesRoomForANewOne) {
  const auto file = folder.path / "xml" / "CompanionLogRecord.xml";
  const auto damage = [&] { std::ofstream(file) << "<Comp"; };
  std::filesystem::create_directories(file.parent_path());
  damage();
  open("CompanionLog");
  game.run(1);
  EXPECT_EQ(game.text("ClearLogConfirmMessagePrefab(Clone)"), "BEGIN A NEW LOG?");
  press("Cancel");
  EXPECT_EQ(std::filesystem::file_size(file), 5u);
  open("CompanionLog");
  game.run(1);
  press("Confirm");
  EXPECT_TRUE(game.shown("Empty"));

  damage();
  openForm();
  press("LogMatchGodIcon1");
  press("Star_3");
  press("LogMatch");
  EXPECT_EQ(app.sceneName(), "CompanionVersus");
  press("Confirm");
  EXPECT_EQ(app.sceneName(), "CompanionLog");
  EXPECT_EQ(companion_log::read().data.size(), 1u);
  EXPECT_EQ(std::filesystem::file_size(file.string() + ".damaged2"), 5u);
}

}  // namespace
