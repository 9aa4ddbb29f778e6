// The title, played by taps and keys as a player does.
#include "scenes/main_menu.h"

#include <gtest/gtest.h>
#include <sched.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <thread>
#include <vector>

#include "app/title/intro_transition.h"
#include "app/title/lasting_objects.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/glory.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/account.h"
#include "match/services/screens.h"
#include "runtime/driver.h"
#include "runtime/input.h"
#include "runtime/jobs.h"
#include "runtime/notices.h"
#include "runtime/running.h"
#include "runtime/sound.h"
#include "runtime/store.h"
#include "scenes/account_screens.h"
#include "scenes/match_scene.h"

using namespace runtime;
using setting::PickMode;

namespace {

Vec2 middleOf(const Object& o) {
  const auto corners = o.get<Box>()->corners();
  return (corners[0] + corners[2]) * 0.5f;
}

class Title : public testing::Test {
 protected:
  Title() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}), app(game.app()) {
    setting::benchmark = 300;  // measured already
    setting::benchmarkIsFair = true;
    WriteStartDefaults();
    WriteMatchDefaults();
    scenes::addMatchScene(app);
    scenes::addMainMenu(app);
    scenes::addAccountScreens(app);
    CreateLastingObjects(app);
    for (const Screen other : {Screen::ModeSelect, Screen::Credits, Screen::CharacterSelect, Screen::CompanionLog})
      if (!exists(other)) app.addScene(std::string(nameOf(other)), [](App&) {});
  }
  void open() {
    game.open("MainMenu");
    game.key("Return");  // no splash, no flight
    game.run(1);
  }
  void tap(std::string_view button) {
    ASSERT_TRUE(game.tap(button)) << button;
    game.run(1.2);
  }
  // A tap that leads to another screen; then back to the title.
  void leads(std::string_view button, Screen to) {
    tap(button);
    EXPECT_EQ(app.sceneName(), nameOf(to)) << button;
    goTo(Screen::MainMenu);
    game.run(2);
  }
  // Its middle is on the screen, and nothing lies over it.
  bool inView(std::string_view name) {
    const auto corners = game.object(name).get<Box>()->corners();
    const Vec2 middle = (corners[0] + corners[2]) * 0.5f;
    return Rect{0, 0, App::kScreenWidth, app.screenHeight()}.contains(middle) && game.shown(name);
  }
  Driver game;
  App& app;
};

class TitleIn : public Title, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(Title, TitleIn, testing::Values("English", "Italian"),
                         [](const auto& test) { return test.param; });

TEST_P(TitleIn, EveryButtonLeadsSomewhereAndBack) {
  const bool italian = GetParam() == std::string("Italian");
  open();
  tap("SettingsButton");
  EXPECT_TRUE(inView("SettingsMenu/Card")) << "the card";
  tap(italian ? "Italiano" : "English");
  EXPECT_EQ(setting::language(), GetParam());
  tap("SettingsMenu/Card/btnResume");
  EXPECT_FALSE(game.shown("SettingsMenu"));
  EXPECT_EQ(game.text("Single Player"), italian ? "GIOCA" : "PLAY");

  tap("AchievementsButton");
  EXPECT_TRUE(game.shown("Trophies(Clone)")) << "without a server there is nothing else";
  game.key("Escape");
  game.run(1);
  EXPECT_FALSE(app.find("Trophies(Clone)"));
  leads("CreditsButton", Screen::Credits);

  tap("Companion");
  leads("Tutorials", Screen::CharacterSelect);
  EXPECT_EQ(setting::pickMode(), PickMode::Standard) << "on the title it counts for nothing";
  EXPECT_TRUE(inView("SelectGods")) << "the companion is open again";
  leads("LogMatch", Screen::CompanionLog);
  tap("SelectGods");
  for (const auto& [button, mode] : {std::pair{"Btn_Random", PickMode::ChooseGodRandom},
                                     {"Btn_Draft", PickMode::ChooseGodDraft},
                                     {"Btn_Choose", PickMode::ChooseGodChoose}}) {
    tap(button);
    EXPECT_EQ(app.sceneName(), "CharacterSelect") << button;
    EXPECT_EQ(setting::pickMode(), mode);
    goTo(Screen::MainMenu);
    game.run(2);
    if (mode == PickMode::ChooseGodRandom) tap("SelectGods");
    EXPECT_TRUE(inView("Btn_Random")) << "where the choice began, after " << button;
  }
  tap("CompanionSelectionMainMenu/Back");
  tap("CompanionMainMenu/Back");
  EXPECT_FALSE(inView("SelectGods"));
  leads("Single Player", Screen::ModeSelect);
}

TEST_F(Title, TheBackKeyDoesWhatTheTopmostWayBackDoes) {
  open();
  auto escape = [&] {
    game.key("Escape");
    game.run(1.5);
  };
  const char* question = "ApplicationExitConfirmMessagePrefab(Clone)";
  tap("SettingsButton"), escape();
  EXPECT_FALSE(game.shown("SettingsMenu") || app.find(question));
  tap("AchievementsButton"), escape();
  EXPECT_FALSE(app.find("Trophies(Clone)") || app.find(question));
  game.tap("SettingsButton"), game.run(0.15), escape();
  EXPECT_FALSE(game.shown("SettingsMenu") || app.find(question)) << "the card was still on its way";
  tap("SettingsButton"), game.key("Escape"), escape();
  EXPECT_FALSE(game.shown("SettingsMenu") || app.find(question)) << "pressed twice";
  tap("Companion"), tap("SelectGods");
  EXPECT_EQ(game.object("CompanionBackground").get<CanvasGroup>()->opacity, 1) << "it stays dark from panel to panel";
  escape();
  EXPECT_TRUE(inView("SelectGods"));
  escape();
  EXPECT_FALSE(inView("SelectGods") || app.find(question));

  escape();
  EXPECT_EQ(game.text(question + std::string("/Text")), "ARE YOU SURE YOU WANT TO EXIT?");
  escape();
  EXPECT_FALSE(app.find(question)) << "cancelled";
  app.setLanguage("Italian");
  app.input().key("Escape", true);
  game.frames();
  EXPECT_LT(game.object(question).get<CanvasGroup>()->opacity, 0.1f) << "it fades in from its first frame on";
  app.input().key("Escape", false);
  game.run(1.5);
  EXPECT_EQ(game.text(question + std::string("/Text")), "VUOI DAVVERO USCIRE?");
  EXPECT_FALSE(app.quitRequested());
  tap("Confirm");
  EXPECT_TRUE(app.quitRequested());
}

TEST_F(Title, InAMatchTheBackKeyPausesAndGoesOn) {
  game.open("MenuMultiplayer");
  ASSERT_TRUE(game.runUntil([&] { return app.findByTag("MovementIndicator") != nullptr; }, 20));
  auto escape = [&] {
    game.key("Escape");
    game.run(1);
  };
  escape();
  EXPECT_EQ(app.clock.scale, 0);
  // Impatient clicks meet the panel that slides away.
  const Vec2 resume = middleOf(game.object("btnResume"));
  for (int i = 0; i < 12; ++i) game.tapAt(resume), game.frames(3);
  game.run(1);
  EXPECT_EQ(app.clock.scale, 1);
  EXPECT_EQ(setting::soundVolume(), 1);
  EXPECT_EQ(setting::musicVolume(), 1);
  escape();
  tap("btnQuit");
  escape();
  EXPECT_FALSE(app.find("QuitConfirmMessagePrefab(Clone)"));
  EXPECT_EQ(app.clock.scale, 0);
  escape();
  EXPECT_EQ(app.clock.scale, 1);
}

TEST_F(Title, TheFirstVisitHasASplashThatATapEnds) {
  game.open("MainMenu");
  game.run(3);
  EXPECT_FALSE(game.shown("Single Player"));
  game.key("Escape");
  game.run(0.4);
  EXPECT_FALSE(app.find("ApplicationExitConfirmMessagePrefab(Clone)")) << "the key only ends the splash";
  leads("Single Player", Screen::ModeSelect);
  EXPECT_TRUE(game.shown("Single Player")) << "no second splash";
  EXPECT_EQ(app.allComponents<Emitter>().size(), 4u) << "and no second set of music players";
}

TEST_F(Title, UntouchedItIsReadyAfterSevenSeconds) {
  game.open("MainMenu");
  const auto& title = *app.findComponent<IntroTransition>();
  game.run(3.4);
  EXPECT_FALSE(IntroTransition::ZelmorSplashOver);
  game.run(3.5);
  EXPECT_TRUE(IntroTransition::ZelmorSplashOver && title.comesUp());
  game.run(0.2);
  EXPECT_FALSE(title.comesUp());
  leads("Single Player", Screen::ModeSelect);
}

TEST_F(Title, SettingsHoldTheSceneAndKeepTheirValues) {
  setting::musicVolume = 0.25f;
  open();
  tap("SettingsButton");
  EXPECT_EQ(app.clock.scale, 0);
  EXPECT_FLOAT_EQ(game.object("sliderMX").get<Slider>()->value(), 0.5f);
  const auto corners = game.object("sliderSFX").get<Box>()->corners();
  game.tapAt((corners[0] + corners[2]) * 0.5f);
  EXPECT_NEAR(setting::soundVolume(), 0.25f, 0.01f);
  EXPECT_EQ(setting::musicVolume(), 0.25f);
  tap("SettingsMenu/Card/btnResume");
  EXPECT_EQ(app.clock.scale, 1);

  // Left while it is open: nothing stays behind.
  tap("SettingsButton");
  goTo(Screen::MainMenu);
  game.run(2);
  EXPECT_EQ(app.clock.scale, 1);
  game.key("Escape");
  EXPECT_TRUE(app.find("ApplicationExitConfirmMessagePrefab(Clone)"));
}

// --- Quick fingers

// Each tap comes while the card that the one before has called still moves. What it leaves free can be tapped at once.
TEST_F(Title, ACardThatComesTakesNoTapAndLetsNoneThrough) {
  open();
  const Vec2 gear = middleOf(game.object("SettingsButton")), play = middleOf(game.object("Single Player")),
             cup = middleOf(game.object("AchievementsButton")), companion = middleOf(game.object("Companion"));
  const auto quickly = [&](std::initializer_list<Vec2> taps, double between) {
    for (const Vec2 at : taps) game.tapAt(at), game.run(between);
    game.run(1.2);
  };
  for (const double between : {0.1, 0.3}) {
    quickly({gear, play, cup, companion}, between);
    ASSERT_EQ(app.sceneName(), "MainMenu") << between;
    EXPECT_TRUE(game.shown("SettingsMenu"));
    EXPECT_FALSE(app.find("Trophies(Clone)") || inView("SelectGods")) << "one card at a time, " << between;
    const Vec2 back = middleOf(game.object("SettingsMenu/Card/btnResume"));
    quickly({back, back}, between);
    ASSERT_EQ(app.sceneName(), "MainMenu") << between;
    EXPECT_FALSE(game.shown("SettingsMenu"));
    EXPECT_EQ(setting::soundVolume(), 1);
    EXPECT_EQ(setting::musicVolume(), 1);
  }
  for (const double after : {0.1, 0.3, 0.55, 0.7, 0.9}) {
    tap("Companion");
    game.tap("CompanionMainMenu/Back");
    game.run(after);
    tap("Companion");
    EXPECT_TRUE(game.shown("CompanionMainMenu/Backing")) << after << " s after BACK";
    tap("CompanionMainMenu/Back");
  }
}

TEST_F(Title, WhatOneSeesCanBePressed) {
  game.open("MainMenu");
  ASSERT_TRUE(game.runUntil([&] { return app.find("Single Player") != nullptr; }, 10));
  game.run(0.2);
  ASSERT_TRUE(app.findComponent<IntroTransition>()->comesUp());
  tap("Single Player");
  EXPECT_EQ(app.sceneName(), "ModeSelect");
}

TEST_F(Title, WithoutASetThereIsNoGodToDraw) {
  setting::veltharnGods = false;
  open();
  tap("Companion"), tap("SelectGods");
  EXPECT_FALSE(game.object("Check_Veltharn").get<Toggle>()->on());
  for (const char* set : {"Check_Base", "Check_Promo", "Check_Hero"}) tap(set);
  EXPECT_TRUE(game.object("Check_Balanced").get<Toggle>()->on());
  EXPECT_FALSE(game.object("Btn_Random").get<Button>()->interactable);
  tap("Check_Hero"), tap("Check_Balanced"), tap("Btn_Draft");
  EXPECT_EQ(app.sceneName(), "CharacterSelect");
  EXPECT_TRUE(setting::heroes() && !setting::baseGods() && !setting::promoGods() && !setting::balancedPair());
}

// A game service whose answers the test holds back.
struct Service : Account {
  bool signedIn() const override { return in; }
  void signIn(std::function<void(bool)> answer) override {
    answers["sign-in"] = [this, answer] { answer(in = true); };
  }
  std::string email() const override { return "ada@example.org"; }
  void loadRating(std::function<void(std::optional<long>)> answer) override {
    answers["rating"] = [this, answer] { answer(rating); };
  }
  void reportRating(long r, std::function<void(bool)>) override { reported.push_back(r); }
  void loadProgress(std::function<void(bool)> answer) override {
    answers["progress"] = [this, answer] { answer(found); };
  }
  void saveProgress() override { ++saved; }

  std::map<std::string, std::function<void()>> answers;
  std::optional<long> rating;
  std::vector<long> reported;
  int saved = 0;
  bool in = false, found = false;
};

TEST_F(Title, SignsInWithoutLosingWhatTheAccountKeeps) {
  auto service = std::make_shared<Service>();
  Account::use(service);
  open();
  EXPECT_FALSE(setting::onlineRating.isStored()) << "signed out still";
  leads("CreditsButton", Screen::Credits);  // the title that asked is gone
  service->answers.at("sign-in")();
  EXPECT_EQ(setting::userEmail(), "ada@example.org");
  EXPECT_EQ(setting::onlineRating(), 1500);
  EXPECT_TRUE(service->reported.empty() && service->saved == 0) << "nothing is written before it was read";
  EXPECT_FALSE(service->answers.contains("rating")) << "a saved game would know it better";
  service->answers.at("progress")();
  EXPECT_EQ(service->saved, 1);
  service->rating = 1720;
  service->answers.at("rating")();
  EXPECT_EQ(setting::onlineRating(), 1720);
  EXPECT_TRUE(service->reported.empty());

  // On another device, who lost more than there is and has no score on the board yet.
  setting::onlineRating = 250;
  service->answers.at("sign-in")();
  service->answers.at("progress")();
  service->rating.reset();
  service->answers.at("rating")();
  EXPECT_EQ(setting::onlineRating(), 1500);
  EXPECT_EQ(service->reported, std::vector<long>{1500});

  // What was earned without a connection goes up with the saved game.
  setting::onlineRating = 1610;
  service->found = true;
  service->answers.at("sign-in")();
  service->answers.at("progress")();
  EXPECT_EQ(service->reported.back(), 1610);
}

// Threads that begin while it lives share one processor, with so many others.
class BusyDevice {
 public:
  explicit BusyDevice(int others) {
    sched_getaffinity(0, sizeof all_, &all_);
    cpu_set_t one;
    CPU_ZERO(&one);
    CPU_SET(sched_getcpu(), &one);
    sched_setaffinity(0, sizeof one, &one);
    const auto compute = [](const std::stop_token& stop) {
      while (!stop.stop_requested()) {
      }
    };
    for (int i = 0; i < others; ++i) others_.emplace_back(compute);
  }
  ~BusyDevice() { sched_setaffinity(0, sizeof all_, &all_); }
  BusyDevice(const BusyDevice&) = delete;

 private:
  cpu_set_t all_;
  std::vector<std::jthread> others_;
};

TEST_F(Title, MeasuresTheDeviceOnceHoweverBusyItIs) {
  const auto measured = [&](int others) {
    setting::benchmark = 1;  // by a version that took a busy device for a slow one
    setting::benchmarkIsFair = false;
    const BusyDevice device(others);
    open();
    while (app.jobs().busy()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      game.frames();
    }
    EXPECT_TRUE(setting::benchmarkIsFair()) << "the next title would measure anew";
    return setting::benchmark();
  };
  const float alone = measured(0);
  EXPECT_GT(alone, 1);
  EXPECT_GT(measured(4), alone / 2);

  setting::benchmark = 42;
  leads("CreditsButton", Screen::Credits);
  open();
  game.run(1);
  EXPECT_EQ(setting::benchmark(), 42);
}

TEST_F(Title, AnnouncesTheNextGodOfTheWeek) {
  // 14 January 2026, 10:25 here; the next seven days begin on the 21st.
  constexpr std::int64_t kDay = 86'400'000, kStart = 1'768'386'300'000;
  std::int64_t now = kStart;
  app.clock.utcMilliseconds = [&now] { return now; };
  app.clock.localOffset = [] { return 0; };
  std::vector<std::string> told;
  app.findComponent<Notices>()->show = [&](const std::string&, const std::string& text) { told.push_back(text); };
  setting::notifications = true;
  setting::gloryPoints = kFullGlory;  // nothing else is to be announced
  open();
  now = kStart + 6 * kDay + 13 * kDay / 24;
  game.frames();
  EXPECT_TRUE(told.empty());
  now += kDay / 24;
  game.frames();
  ASSERT_EQ(told.size(), 1u);
  EXPECT_TRUE(told[0].starts_with("You can now play as ")) << told[0];
}

// What was lost is told once; the title opens whatever an outside service does.
TEST(Start, TellsWhatADamagedFileHasLost) {
  const std::filesystem::path folder = testing::TempDir() + "start" + std::to_string(getpid());
  const auto start = [&](const char* damage) {
    std::filesystem::create_directories(folder);
    if (damage) {
      std::ifstream in(folder / "settings");
      std::string text{std::istreambuf_iterator<char>(in), {}};
      const auto at = text.find("whole \"GloryPoints\" ");
      if (damage == std::string("value") && at != text.npos) text.replace(at, 22, "whole \"GloryPoints\" 9");
      if (damage == std::string("half")) text.resize(text.size() / 2);
      if (damage == std::string("all")) text = "?";
      std::ofstream(folder / "settings") << text;
    }
    Driver game({.dataFolder = folder.string(), .assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3});
    runtime::silenceLog(game.app());
    WriteStartDefaults();
    scenes::addMatchScene(game.app());
    scenes::addMainMenu(game.app());
    CreateLastingObjects(game.app());
    game.open("MainMenu");
    game.run(3);
    EXPECT_FALSE(game.app().find("SavingNotice(Clone)")) << "after the splash";
    game.key("Return");
    game.run(1.5);
    const std::string told = game.app().find("SavingNotice(Clone)") ? game.text("SavingNotice(Clone)") : "";
    game.run(9);
    EXPECT_FALSE(game.app().find("SavingNotice(Clone)"));
    return told;
  };
  const std::string some = "Some settings or progress were damaged, and may be lost.";
  EXPECT_EQ(start(nullptr), "");
  EXPECT_EQ(start("value"), some);
  EXPECT_EQ(start(nullptr), "") << "it is known";
  EXPECT_EQ(start("half"), some);
  EXPECT_EQ(start("all"), "Your settings and progress could not be read: the game begins anew.");
  EXPECT_EQ(start(nullptr), "");
  std::filesystem::remove_all(folder);
}

// A file lies where the folder was: the disk refuses, until the folder is back.
TEST(Start, TellsWhenNothingCanBeSavedAndSavesItLater) {
  const std::filesystem::path folder = testing::TempDir() + "refused" + std::to_string(getpid()),
                              away = folder.string() + ".away";
  {
    Driver game({.dataFolder = folder.string(), .assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3});
    App& app = game.app();
    silenceLog(app);
    WriteStartDefaults();
    scenes::addMatchScene(app);
    scenes::addMainMenu(app);
    CreateLastingObjects(app);
    game.open("MainMenu");
    game.key("Return");
    const auto waitFor = [&](Store::Saving saving) {
      return game.runUntil(
          [&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the disk works beside the game
            return app.store().saving() == saving;
          },
          100);
    };
    game.run(3);
    ASSERT_TRUE(app.store().save());  // nothing writes there any more
    std::filesystem::rename(folder, away);
    std::ofstream(folder) << "in the way";
    setting::gloryPoints = 7;
    ASSERT_TRUE(waitFor(Store::Saving::kRefused));
    game.run(0.5);
    EXPECT_EQ(game.text("SavingNotice(Clone)"), "Progress isn't being saved: the disk refuses it.");
    game.run(20);
    EXPECT_FALSE(app.find("SavingNotice(Clone)")) << "once is enough";
    EXPECT_FALSE(app.store().save());  // nothing writes there meanwhile
    std::filesystem::remove(folder);
    std::filesystem::rename(away, folder);
    ASSERT_TRUE(waitFor(Store::Saving::kWorks));
  }
  EXPECT_EQ(Store(folder / "settings").whole("GloryPoints"), 7);
  std::filesystem::remove_all(folder);
}

TEST_F(Title, OpensAlthoughTheAccountFails) {
  struct Broken : Account {
    void signIn(std::function<void(bool)>) override { throw std::runtime_error("no such service"); }
  };
  Account::use(std::make_shared<Broken>());
  open();
  EXPECT_EQ(
      std::ranges::count(app.logLines(), "Kelvarion - Bug - Crash on Android Google Play Games Login: no such service"),
      1)
      << "without a mail server the letter goes to the log";
  leads("Single Player", Screen::ModeSelect);
}

// The developers' way out of a match.
TEST_F(Title, AMatchCanBeLeftAtOnce) {
  withDeveloperTools = true;
  game.open("MenuMultiplayer");
  ASSERT_TRUE(game.runUntil([&] { return app.findByTag("MovementIndicator") != nullptr; }, 20));
  tap("ExitButton");
  EXPECT_TRUE(GameManager::current()->GamePause);
  game.key("Escape");
  EXPECT_FALSE(game.shown("QuitWindow") || GameManager::current()->GamePause);
  tap("ExitButton"), tap("QuitWindow/Yes");
  EXPECT_EQ(app.sceneName(), "MainMenu");
}

}  // namespace
