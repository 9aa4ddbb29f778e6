// The match's scene has everything that the game's code looks up by name, and its screens can be used.
#include "scenes/match_scene.h"

#include <gtest/gtest.h>

#include <cmath>

#include "app/godselect/versus_panels.h"
#include "app/shell/back_key.h"
#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/player_prefs.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/turn/hourglass.h"
#include "presentation/popups.h"
#include "presentation/power_card.h"
#include "runtime/driver.h"
#include "runtime/model.h"

using namespace runtime;

namespace {

class MatchScene : public testing::Test {
 protected:
  MatchScene() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}) {
    WriteStartDefaults();
    WriteMatchDefaults();
    scenes::addMatchScene(game.app());
  }
  void open() {
    game.open("MenuMultiplayer");
    ASSERT_TRUE(game.runUntil([&] { return game.app().findByTag("MovementIndicator") != nullptr; }, 20));
  }
  Driver game;
};

TEST_F(MatchScene, HasWhatTheCodeLooksFor) {
  open();
  App& app = game.app();
  for (const char* name : {"Board",
                           "TableBoard",
                           "InnerWalls",
                           "Cliff",
                           "OuterWall1",
                           "OuterWall2",
                           "Sea",
                           "BoardExtras",
                           "Grids",
                           "CameraPivot",
                           "Snow",
                           "GameManager",
                           "Music",
                           "MusicOnline",
                           "MusicOdyssey",
                           "MusicHelperMenu",
                           "Canvas",
                           "Canvas/ControlPanel",
                           "UISafeArea",
                           "GodFrame1_Container",
                           "GodFrame2_Container",
                           "GodPowerIcons",
                           "GodPower1",
                           "GodPower2",
                           "Player1PanelParent",
                           "Player2PanelParent",
                           "CountdownTimerController",
                           "Canvas/PauseMenu",
                           "CanvasParticles",
                           "CanvasVersusPanels",
                           "VersusPanels"})
    EXPECT_TRUE(app.find(name)) << name;
  EXPECT_EQ(app.find("Canvas")->get<Canvas>(), app.findComponent<Canvas>()) << "the oldest canvas is the match's";
  const Vec3 table = app.find("TableBoard")->get<MeshRenderer>()->bounds().size();
  EXPECT_NEAR(table.x / 5, 2.53366f, 0.001f) << "squares are measured on it";

  // Every template that any room creates by name can be made.
  for (const char* name : {"PopupMessagePrefab",
                           "BoardMessagePrefab",
                           "QuitConfirmMessagePrefab",
                           "RestartConfirmMessagePrefab",
                           "NoMovesNotification",
                           "GenericUINotification",
                           "GameEnd_VictoryPrefab",
                           "GameEnd_VictoryPrefabNoButtons",
                           "GameEnd_DefeatPrefab",
                           "GameEnd_DefeatPrefabNoButtons",
                           "VictoryParticleSystem",
                           "MorpheusIndicator1Prefab",
                           "MorpheusIndicator2Prefab",
                           "TokenTalusCoinPrefab",
                           "TokenClioCoinPrefab",
                           "TokenCharybdisWhirlpoolPrefab",
                           "WindToken",
                           "SirenToken",
                           "SirenToken2",
                           "HadesIslandPrefab",
                           "BlobShadowProjector",
                           "BlobSquareShadowProjector"})
    EXPECT_NO_THROW(app.createFrom(name, app.find("Canvas")).destroy()) << name;
}

TEST_F(MatchScene, PauseFreezesTheMatchAndFreesIt) {
  open();
  Clock& clock = game.app().clock;
  ASSERT_TRUE(game.tap("PauseButton"));
  game.run(1);
  EXPECT_EQ(clock.scale, 0);
  ASSERT_TRUE(game.tap("btnQuit"));
  game.run(1);
  ASSERT_TRUE(game.tap("Cancel"));
  game.run(1);
  EXPECT_EQ(clock.scale, 0) << "the menu is still open";
  ASSERT_TRUE(game.tap("btnResume"));
  game.run(1);
  EXPECT_EQ(clock.scale, 1);

  // The back key does the same, one layer after the other.
  game.app().create("BackKey").add<BackKey>();
  game.tap("PauseButton");
  game.run(1);
  game.tap("btnQuit");
  game.run(1);
  game.key("Escape");
  game.run(1);
  EXPECT_FALSE(game.app().find("QuitConfirmMessagePrefab(Clone)"));
  EXPECT_EQ(clock.scale, 0);
  game.key("Escape");
  game.run(1);
  EXPECT_EQ(clock.scale, 1);

  // Left while it stands still: the next scene runs.
  game.tap("PauseButton");
  game.run(1);
  game.open("MenuMultiplayer");
  EXPECT_EQ(clock.scale, 1);
}

// Closing the window would lose a running match.
TEST_F(MatchScene, WhoClosesTheWindowIsAsked) {
  App& app = game.app();
  CreateLastingObjects(app);
  open();
  EXPECT_TRUE(app.mayClose()) << "nobody has played yet";
  game.tapAt(app.mainCamera()->toScreen(app.findByTag("MovementIndicator")->position()));
  game.run(2);
  for (const char* answer : {"Cancel", "Confirm"}) {
    EXPECT_FALSE(app.mayClose());
    game.run(1);
    EXPECT_FALSE(app.mayClose()) << "closing the window again is no answer";
    EXPECT_EQ(app.clock.scale, 0) << "the match waits";
    EXPECT_FALSE(app.quitRequested());
    ASSERT_TRUE(game.tap(answer));
    game.run(1);
    EXPECT_EQ(app.clock.scale, app.quitRequested() ? 0 : 1);
  }
  EXPECT_TRUE(app.quitRequested());
}

// Aeolus may meet a Siren, and she another one. Their arrows are read all match long.
TEST_F(MatchScene, TheArrowsBesideTheBoardLieApart) {
  open();
  constexpr float kWidth = 2.8f;
  std::vector<Vec3> places;
  for (const char* arrow : {"WindToken", "SirenToken", "SirenToken2"}) {
    const Vec3 at = game.app().createFrom(arrow, game.app().find("Board")).position();
    for (const Vec3 other : places) EXPECT_GT(std::hypot(at.x - other.x, at.z - other.z), kWidth) << arrow;
    places.push_back(at);
  }
}

// Notices move in the game's time, which a pause stops.
TEST_F(MatchScene, NothingLiesOverThePauseMenu) {
  open();
  App& app = game.app();
  app.create("BackKey").add<BackKey>();
  const auto pauseAndResume = [&] {
    ASSERT_TRUE(game.tap("PauseButton"));
    game.run(1);
    EXPECT_EQ(app.clock.scale, 0);
    game.tap("btnResume");
    game.run(1);
    EXPECT_EQ(app.clock.scale, 1);
    game.tap("PauseButton");
    game.run(1);
    game.key("Escape");
    game.run(1);
    EXPECT_EQ(app.clock.scale, 1);
  };
  app.web.network = [] { return false; };
  game.tap("SendEmail");
  game.run(1);
  ASSERT_TRUE(game.shown("NoInternetPopupPrefab(Clone)"));
  pauseAndResume();
  EXPECT_FALSE(app.find("NoInternetPopupPrefab(Clone)"));

  app.web.network = [] { return true; };
  game.tap("SendEmail");
  game.run(1.2);
  auto* form = game.object("GameLogBugPrefab(Clone)").get<GenericPopupMessage>();
  form->Message->set("The dome is green.");
  pauseAndResume();
  ASSERT_TRUE(game.shown("GameLogBugPrefab(Clone)"));
  EXPECT_EQ(form->Message->value(), "The dome is green.");
  game.tap("GameLogBugPrefab(Clone)/Close");
  game.run(1.2);
  EXPECT_FALSE(app.find("GameLogBugPrefab(Clone)"));
}

// The second click of an impatient player meets nothing. Elsewhere the board is free at once.
TEST_F(MatchScene, OnlyTheFingerThatResumedWaitsForTheBoard) {
  open();
  App& app = game.app();
  const GameManager& gm = *GameManager::current();
  const Vec2 square = app.mainCamera()->toScreen(app.findByTag("MovementIndicator")->position());
  for (const double after : {0.1, 0.3, 0.6}) {
    game.tap("PauseButton");
    game.run(1);
    const auto corners = game.object("btnResume").get<Box>()->corners();
    const Vec2 resume = (corners[0] + corners[2]) * 0.5f;
    game.tapAt(resume);
    game.run(after);
    game.tapAt(resume);
    game.run(1);
    EXPECT_EQ(app.clock.scale, 1);
    EXPECT_EQ(gm.legal().histCount, 0) << after;
    EXPECT_EQ(setting::soundVolume(), 1) << after;
  }
  game.tap("PauseButton");
  game.run(1);
  game.tap("btnResume");
  game.run(0.3);
  game.tapAt(square);
  game.run(1);
  EXPECT_EQ(gm.legal().histCount, 1);
}

TEST_F(MatchScene, CaptionsFollowTheLanguage) {
  open();
  game.tap("PauseButton");
  game.run(1);
  EXPECT_EQ(game.text("btnResume"), "RESUME");
  game.app().setLanguage("Italian");
  EXPECT_EQ(game.text("btnResume"), "RIPRENDI");
  game.tap("btnQuit");
  game.run(1);
  EXPECT_EQ(game.text("Cancel"), "ANNULLA") << "a new popup, too";
  game.app().setLanguage("English");
  EXPECT_EQ(game.text("Cancel"), "CANCEL");
}

TEST_F(MatchScene, LeavingOpensTheScreenBefore) {
  App& app = game.app();
  for (const char* screen : {"MainMenu", "ModeSelect", "CharacterSelect"}) {  // the nearest that exists
    app.addScene(screen, [](App&) {});
    open();
    game.tap("PauseButton");
    game.run(1);
    game.tap("btnQuit");
    game.run(1);
    ASSERT_TRUE(game.tap("Confirm"));
    game.object("QuitConfirmMessagePrefab(Clone)").destroy();  // as if the match ended at this moment
    game.run(1);
    EXPECT_EQ(app.sceneName(), screen);
    EXPECT_EQ(PlayerPrefs::GetString("StopServer"), "Stopped") << "the next match isn't left at once";
    EXPECT_EQ(PlayerPrefs::GetString("WhereToGo"), "");
  }
}

TEST_F(MatchScene, TheHostStartsAndEndsWhenItIsTold) {
  App& app = game.app();
  for (const char* screen : {"MainMenu", "CharacterSelect", "Odyssey"}) app.addScene(screen, [](App&) {});
  struct Case {
    const char *stop, *from, *screen;
  };
  for (const auto& [stop, from, screen] : {Case{"Stop", "Odyssey", "Odyssey"}, Case{"StopIt", "", "MainMenu"}}) {
    open();
    PlayerPrefs::SetString("StartServer", "Start");
    PlayerPrefs::SetString("WhereToGo", from);
    game.run(0.1);
    EXPECT_EQ(PlayerPrefs::GetString("StartServer"), "Started");
    EXPECT_EQ(app.sceneName(), "MenuMultiplayer");
    PlayerPrefs::SetString("StopServer", stop);
    game.run(0.1);
    EXPECT_EQ(app.sceneName(), screen);
  }
}

TEST_F(MatchScene, ARestartInTheCampaignTakesItsPriceOnce) {
  setting::odyssey = true;
  setting::odysseyGloryCost = 2;
  setting::gloryPoints = 3;
  open();
  game.tap("PauseButton");
  game.run(1);
  ASSERT_TRUE(game.tap("RestartButtonOdyssey"));
  game.run(1);
  game.tap("Confirm");
  game.tap("Confirm");
  EXPECT_EQ(setting::gloryPoints(), 1);
  game.run(5);
  EXPECT_EQ(game.app().clock.scale, 1);
  game.tap("PauseButton");
  game.run(1);
  game.tap("RestartButtonOdyssey");
  game.run(1);
  EXPECT_FALSE(game.app().find("RestartConfirmMessagePrefab(Clone)")) << "he can't pay it again";
}

TEST_F(MatchScene, APowerCardTellsWhoseItIsAndClosesByAnyTap) {
  PlayerPrefs::SetString("Player1GodName", "APOLLO");
  PlayerPrefs::SetString("Player2GodName", "CHARYBDIS");
  PlayerPrefs::SetString("Player2CPU", "CPU1");
  game.app().setLanguage("Italian");
  open();
  game.app().create("BackKey").add<BackKey>();
  game.run(1);
  EXPECT_EQ(game.text("Prompt"), "PIAZZA UN LAVORATORE");
  const auto openCardOf = [&](const char* frame) {
    const auto corners = game.object(frame).child("InfoButton")->get<Box>()->corners();
    game.tapAt((corners[0] + corners[2]) * 0.5f);
    game.run(1);
    return game.app().find("PowerCard") != nullptr;
  };
  ASSERT_TRUE(openCardOf("GodFrame1_Container"));
  EXPECT_EQ(game.text("Whose"), "IL TUO POTERE");
  EXPECT_NE(game.text("Words").find("Obiettivo:"), std::string::npos);
  game.key("Escape");  // it doesn't pause
  game.run(1);
  EXPECT_FALSE(game.app().find("PowerCard"));
  EXPECT_EQ(game.app().clock.scale, 1);

  ASSERT_TRUE(openCardOf("GodFrame2_Container"));
  EXPECT_EQ(game.text("Whose"), "IL POTERE DELL'AVVERSARIO");
  EXPECT_EQ(game.text("PowerCard/Panel/Name"), "Cariddi");
  game.tap("PauseButton");  // covered
  game.run(1);
  EXPECT_FALSE(game.app().find("PowerCard"));
  EXPECT_EQ(game.app().clock.scale, 1);
}

TEST_F(MatchScene, WhoReadsAPowerKeepsHisUndo) {
  open();
  App& app = game.app();
  for (int worker = 0; worker < 2; ++worker) {
    game.tapAt(app.mainCamera()->toScreen(app.findByTag("MovementIndicator")->position()));
    game.run(1.5);
  }
  ASSERT_TRUE(game.runUntil([] { return HourglassCountdown::IsRunning(); }, 3));
  const auto corners = game.object("GodFrame1_Container").child("InfoButton")->get<Box>()->corners();
  game.tapAt((corners[0] + corners[2]) * 0.5f);
  game.run(6);
  EXPECT_TRUE(HourglassCountdown::IsRunning());
  ASSERT_TRUE(app.find("PowerCard"));
  game.tapAt({640, 300});
  game.run(6);
  EXPECT_FALSE(HourglassCountdown::IsRunning());
}

TEST_F(MatchScene, EveryPowerFitsItsCardAndTheScreenBeforeTheMatch) {
  open();
  const auto fits = [](const Text& words) {
    const float scale = words.object().parent()->localScale().y;
    return words.shownSize() * scale >= 22 && words.extent().y <= words.object().get<Box>()->size.y;
  };
  const Object& panels = *game.app().find("CanvasVersusPanels")->child("VersusPanels");
  for (const char* language : {"English", "Italian"}) {
    game.app().setLanguage(language);
    for (const CharacterSelectData& god : GodList().data) {
      setting::seat(0).godName = god.name;
      game.object("Canvas").child("PowerCard")->get<PowerCard>()->open(0);
      EXPECT_TRUE(fits(*game.object("Words").get<Text>())) << god.name << language;
      panels.get<CharacterSelectVersusPanels>()->SetupScene();
      EXPECT_TRUE(fits(*panels.child("player1DescPage/player1Desc")->get<Text>())) << god.name << language;
    }
  }
}

// A finger finds every corner of the board.
void expectFreeBoard(App& app) {
  GameManager& gm = *GameManager::current();
  for (int i = 0; i < 25 * 4; ++i) {
    const Square square{i / 4 % 5 - 2, i / 20 - 2};
    const Vec3 corner{i & 1 ? 1.15f : -1.15f, 0, i & 2 ? 1.15f : -1.15f};
    const auto under = app.input().under(app.mainCamera()->toScreen(gm.pointOn(square) + corner));
    const OnSquare* seen = under.empty() ? nullptr : under.front()->get<OnSquare>();
    EXPECT_TRUE(seen && seen->square() == square) << square.x << " " << square.z;
  }
}
constexpr float kAspects[] = {16 / 9.f, 4 / 3.f, 844 / 390.f, 3440 / 1440.f};

// The longest one, too.
TEST_F(MatchScene, AMessageCoversNoSquare) {
  game.app().setLanguage("Italian");
  for (const float aspect : kAspects) {
    SCOPED_TRACE(aspect);
    game.app().setAspect(aspect);
    open();
    GameManager& gm = *GameManager::current();
    gm.popup(say("No move lets you finish this turn. You may try, but in the end you will have to resign.") + "\n" +
             say("Eris: not the one that moved last"));
    game.run(1.5);
    ASSERT_TRUE(game.shown("PopupMessagePrefab(Clone)"));
    expectFreeBoard(game.app());
    ASSERT_TRUE(game.tap("PopupMessagePrefab(Clone)/Button"));
    game.run(0.6);
    EXPECT_FALSE(game.shown("PopupMessagePrefab(Clone)"));
  }
}

TEST_F(MatchScene, OnePlaysOnBesideAReport) {
  game.app().web.network = [] { return true; };
  for (const float aspect : kAspects) {
    SCOPED_TRACE(aspect);
    game.app().setAspect(aspect);
    open();
    game.tap("SendEmail");
    game.tap("PauseButton");  // while the form still comes
    game.run(1);
    game.tap("btnResume");
    game.run(1.5);
    expectFreeBoard(game.app());
    const float lowest = game.object("GameLogBugPrefab(Clone)").child("Panel")->get<Box>()->corners()[0].y;
    for (const auto& undo : GameManager::current()->CTC->undoPlates)
      EXPECT_LT(undo->get<Box>()->corners()[2].y, lowest);
  }
}

// Long names stay in one line, beside the hint.
TEST_F(MatchScene, NothingCoversTheNamesBeforeTheMatch) {
  game.app().setLanguage("Italian");
  setting::seat(0).godName = "EUROPA & TALUS";
  setting::seat(1).godName = "CASTOR & POLLUX";
  const auto placeOf = [](const Text& words) {
    const auto corners = words.object().get<Box>()->corners();
    const Vec2 middle = (corners[0] + corners[2]) * 0.5f, size = words.extent();
    return Rect{middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
  };
  for (const float aspect : {16 / 9.f, 844 / 390.f}) {
    game.app().setAspect(aspect);
    open();
    const Object& panels = *game.app().find("CanvasVersusPanels")->child("VersusPanels");
    auto& screen = *panels.get<CharacterSelectVersusPanels>();
    screen.SetupScene();
    const Rect hint = placeOf(*screen.hint);
    for (const auto* side : {&screen.player1, &screen.player2}) {
      const Text& name = *side->name;
      const Rect place = placeOf(name);
      EXPECT_LT(place.height, 1.6f * name.size) << name.text << " has two lines";
      const bool apart = hint.x >= place.x + place.width || place.x >= hint.x + hint.width ||
                         hint.y >= place.y + place.height || place.y >= hint.y + hint.height;
      EXPECT_TRUE(apart) << name.text << " at " << aspect;
    }
  }
}

TEST_F(MatchScene, TheGodsStayUntilTheyAreReadOrTappedAway) {
  const auto lifted = [&] { return game.app().findComponent<CharacterSelectVersusPanels>()->done; };
  PlayerPrefs::SetString("Player1GodName", "CHARYBDIS");
  PlayerPrefs::SetString("Player2GodName", "CLIO");
  setting::pickMode = setting::PickMode::Local;
  setting::loadingCanvas = setting::Loading::Play;
  game.open("MenuMultiplayer");
  game.run(4);
  EXPECT_FALSE(lifted());
  game.tapAt({960, 900});
  game.run(2.5);
  EXPECT_TRUE(lifted());
  game.open("MenuMultiplayer");
  game.run(16);
  EXPECT_TRUE(lifted()) << "nobody has to tap";
  setting::pickMode = setting::PickMode::MultiplayerLobby;
  game.open("MenuMultiplayer");
  game.run(4);
  EXPECT_TRUE(lifted()) << "the other device doesn't wait";
}

}  // namespace
