// The god selection as its players use it: by taps alone, up to the match that has what they chose.
#include "scenes/god_selection.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "app/godselect/god_picks.h"
#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/model/curtain.h"
#include "match/services/online.h"
#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/bitmap.h"
#include "runtime/driver.h"
#include "runtime/input.h"
#include "runtime/renderer.h"
#include "runtime/sound.h"
#include "runtime/widgets.h"
#include "runtime/words.h"
#include "scenes/account_screens.h"
#include "scenes/companion_versus.h"
#include "scenes/main_menu.h"
#include "scenes/match_scene.h"

using namespace runtime;
using setting::PickMode;

namespace {

class GodSelection : public testing::Test {
 protected:
  GodSelection() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}) {
    WriteStartDefaults();
    setting::rulesRead = true;
    WriteMatchDefaults();
    scenes::addMatchScene(app);
    scenes::addMainMenu(app);
    scenes::addGodSelection(app);
    scenes::addCompanionVersus(app);
    CreateLastingObjects(app);
    // 20 February, 10 o'clock: the seventh block of the year, with four days to go.
    app.clock.utcMilliseconds = [] { return std::int64_t(1771581600) * 1000; };
    app.clock.localOffset = [] { return 0; };
  }

  void open(PickMode mode = PickMode::Local) {
    setting::pickMode = mode;
    game.open(mode == PickMode::MultiplayerLobby ? "MultiplayerLobby" : "CharacterSelect");
    game.run(1.1);  // the strip has settled
  }
  static std::string tile(std::string_view god) { return "Select_" + std::to_string(GodList().getID(god)); }
  void press(std::string_view button) {
    ASSERT_TRUE(game.tap(button)) << button;
    game.run(0.6);
  }
  // By the search, as a player would who knows the name.
  void choose(std::string_view god) {
    press("SEARCH");
    game.type(god);
    press(tile(god));
    if (game.shown("ClearSearch")) press("ClearSearch");
  }
  void waitForMatch() {
    ASSERT_TRUE(game.runUntil([] { return GameManager::current() != nullptr; }, 10));
    game.run(4);
  }
  // Seconds from the press on START until the board lies open.
  double untilBoard(std::string_view start, bool taps = false) {
    const double pressed = app.clock.time;
    press(start);
    if (taps) game.run(0.9), game.tapAt({960, 900});
    const auto isOpen = [&] {
      const auto* curtain = GameManager::current() ? app.findComponent<Curtain>() : nullptr;
      return curtain && curtain->done;
    };
    EXPECT_TRUE(game.runUntil(isOpen, 20));
    return app.clock.time - pressed;
  }
  static God godOf(int player) { return GameManager::current()->m_Players[std::size_t(player)].GodName; }
  std::string opens() {
    return game.runUntil([&] { return app.sceneName() != before_; }, 10) ? app.sceneName() : "";
  }
  void leaving() { before_ = app.sceneName(); }

  Driver game;
  App& app = game.app();

 private:
  std::string before_;
};

TEST_F(GodSelection, TheMatchHasTheChosenGodsAndLevel) {
  open();
  choose("Apollo");
  press("Panel3_BtnNextPlayer");
  choose("Zeus");
  for (int i = 0; i < 2; ++i) press("Panel5_BtnHuman/Next");
  EXPECT_EQ(game.text("Panel5_BtnHuman"), "MODEST AI");
  press("Panel5_BtnStartGame");
  game.key("Escape");  // too late
  waitForMatch();
  EXPECT_EQ(godOf(0), God::Apollo);
  EXPECT_EQ(godOf(1), God::Zeus);
  EXPECT_FALSE(GameManager::current()->m_Players[0].isCPU);
  EXPECT_TRUE(GameManager::current()->m_Players[1].isCPU);
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU2);
}

TEST_F(GodSelection, ItsPicturesAreReadyWhenTheyComeIntoView) {
  Renderer renderer(640, 360);
  renderer.setPatience(1);
  game.open("CharacterSelect");
  for (int i = 0; i < 39; ++i) game.frames(), renderer.draw(app);  // one is drawn in each
  for (const char* god : {"Random", "Apollo", "Athena"})
    EXPECT_TRUE(isKept(*game.object(tile(god)).get<Picture>())) << god;
}

TEST_F(GodSelection, ADoubleTapOnNextPlayerIsOne) {
  open();
  const auto corners = game.object("Panel3_BtnNextPlayer").get<Box>()->corners();
  const Vec2 next = (corners[0] + corners[2]) * 0.5f;
  for (const double apart : {0.0, 0.1, 0.25, 0.5}) {
    game.tapAt(next);
    game.run(apart);
    game.tapAt(next);
    game.run(4);
    EXPECT_EQ(app.sceneName(), "CharacterSelect") << apart;
    EXPECT_EQ(game.text("Panel3_BtnNextPlayer"), "< PREVIOUS PLAYER") << apart;
    press("Panel3_BtnNextPlayer");
  }
}

// The title has its trophies there.
TEST_F(GodSelection, ADoubleTapOnMainMenuLeadsToTheTitle) {
  scenes::addAccountScreens(app);
  game.run(1);  // no splash: the game has run for a while
  open();
  press("Panel3_BtnNextPlayer");
  const auto corners = game.object("Exit").get<Box>()->corners();
  for (const double wait : {0.4, 2.0}) {
    game.tapAt((corners[0] + corners[2]) * 0.5f);
    game.run(wait);
  }
  EXPECT_EQ(app.sceneName(), "MainMenu");
  EXPECT_FALSE(app.find("Trophies(Clone)"));
}

TEST_F(GodSelection, TheBoardIsThereAsSoonAsBothGodsAreKnown) {
  const auto start = [&](const char* second, bool taps = false) {
    open();
    choose("Charybdis");
    press("Panel3_BtnNextPlayer");
    choose(second);
    return untilBoard("Panel5_BtnStartGame", taps);
  };
  EXPECT_NEAR(start("Clio"), 6, 0.2);
  const double drawn = start("Random");  // there is more to read
  EXPECT_GT(drawn, 7);
  EXPECT_LT(drawn, 11.1);
  EXPECT_LT(start("Random", true), 4.5) << "a tap on the first picture counts";
}

// The picture of both gods leaves by itself, just when somebody wants to press BEGIN NOW. Soon afterwards he means the
// board.
TEST_F(GodSelection, WhoTapsThePictureAsItLeavesPlacesNobody) {
  for (const auto& [after, workers] : {std::pair{0.8, 0}, {1.1, 0}, {1.3, 1}}) {
    open();
    choose("Apollo");
    press("Panel3_BtnNextPlayer");
    choose("Zeus");
    press("Panel5_BtnStartGame");
    ASSERT_TRUE(game.runUntil([] { return GameManager::current() != nullptr; }, 10));
    const auto& picture = *game.object("VersusPanels").get<Box>();
    ASSERT_TRUE(game.runUntil([&] { return picture.anchored().y > 0; }, 20));
    game.run(after);
    game.tapAt(app.mainCamera()->toScreen({}));
    game.run(3);
    EXPECT_EQ(GameManager::current()->NumPawns, workers) << after;
  }
}

TEST_F(GodSelection, TheLevelWaitsForTheNextMatch) {
  const auto openLevel = [&] {
    open();
    press("Panel3_BtnNextPlayer");
  };
  openLevel();
  press("Panel5_BtnHuman/Previous");
  for (const PickMode companion : {PickMode::Tutorial, PickMode::ChooseGodDraft}) {
    open(companion);
    openLevel();
    EXPECT_EQ(game.text("Panel5_BtnHuman"), "GODLIKE AI");
  }
}

TEST_F(GodSelection, TheCampaignsComputerStaysThere) {
  handOverCampaignMatch(God::Apollo, God::Zeus, 5);
  open();
  press("Panel3_BtnNextPlayer");
  EXPECT_EQ(game.text("Panel5_BtnHuman"), "HUMAN");
}

// Player 2 has a god by chance when the screen opens. Whoever can't face him may still be chosen first.
TEST_F(GodSelection, TheFirstPlayerChoosesFreely) {
  const auto& gods = GodList().data;
  const auto mayMeet = [](int one, int other) { return GodPicks(GodList(), PickRules::now()).mayMeet(one, other); };
  const auto idOf = [&](int player) {
    const auto god = findGod(&GodNames::handOff, setting::seat(player).godName());
    return GodList().getID(namesOf(god.value()).list);
  };
  const auto enemyOfSecond = [&] {
    for (int i = 0; i < int(gods.size()); ++i)
      if (gods[std::size_t(i)].visible && !mayMeet(i, idOf(1))) return i;
    return -1;
  };
  do open();
  while (enemyOfSecond() == -1);
  const std::string enemy = gods[std::size_t(enemyOfSecond())].name;
  choose(enemy);
  EXPECT_EQ(idOf(0), GodList().getID(enemy));
  EXPECT_TRUE(mayMeet(idOf(0), idOf(1)));
  press("Panel3_BtnNextPlayer");
  press("Panel5_BtnStartGame");
  waitForMatch();
  EXPECT_EQ(namesOf(godOf(0)).list, enemy);
}

TEST_F(GodSelection, ComparesGodsThatThePlayersHaveSeen) {
  open();
  choose("Apollo");
  EXPECT_EQ(game.text("Comparison"), "") << "the other one has a god by chance, whom nobody has looked at";
  press("Panel3_BtnNextPlayer");
  choose("Zeus");
  EXPECT_NE(game.text("Comparison"), "");
}

TEST_F(GodSelection, RandomTilesGiveGodsOfTheCheckedSets) {
  open();
  press(tile("Random"));
  for (const char* box : {"CheckBase1", "CheckVeltharn1", "CheckHero1"}) press(box);
  press("Panel3_BtnNextPlayer");
  press(tile("Random"));
  press("Panel5_BtnStartGame");
  waitForMatch();
  for (const int player : {0, 1}) {
    const auto& god = GodList().data[std::size_t(GodList().getID(namesOf(godOf(player)).list))];
    EXPECT_EQ(god.BoardGamePack, "Promo") << god.name;
  }
}

TEST_F(GodSelection, TheLastSetCantBeTakenOut) {
  open();
  press(tile("Random"));
  for (const char* box : {"CheckBase1", "CheckVeltharn1", "CheckPromo1"}) press(box);
  EXPECT_FALSE(setting::baseGods() || setting::veltharnGods() || setting::promoGods());
  press("CheckHero1");
  EXPECT_TRUE(setting::baseGods() && setting::veltharnGods() && setting::promoGods() && setting::heroes());
  EXPECT_TRUE(game.object("CheckBase1").get<Toggle>()->on());
}

TEST_F(GodSelection, TheGodOfTheWeekIsOnePressAway) {
  open();
  EXPECT_EQ(game.text("FeaturedGodPrefab(Clone)/Title"), "GOD OF THE WEEK");
  EXPECT_EQ(game.text("FeaturedGodPrefab(Clone)/TimeLeft"), "4D 14HR");
  press("Panel3_BtnNextPlayer");
  press("FeaturedGodButton");
  press("Panel5_BtnStartGame");
  waitForMatch();
  EXPECT_EQ(namesOf(godOf(1)).list, setting::featuredGod());
}

TEST_F(GodSelection, TheGuidedFirstMatchIsBetweenMortals) {
  setting::tutorialMode = true;
  open();
  EXPECT_EQ(app.allByTag("CharacterSelect_Button").size(), 1u);
  EXPECT_EQ(setting::seat(0).godName(), "");
  game.tap("Panel3_BtnNextPlayer");
  game.run(0.6);
  EXPECT_EQ(game.object("Panels").localPosition().x, 0) << "nobody has been chosen yet";
  const auto hands = [&] { return app.allByTag("GodHandIndicator").size(); };
  press(tile("Mortal"));
  for (const std::size_t shown : {1u, 0u, 1u}) {  // there, back, and there again
    press("Panel3_BtnNextPlayer");
    EXPECT_EQ(hands(), shown) << "it points at what is still to do";
  }
  press(tile("Mortal"));
  press("Panel5_BtnStartGame");
  waitForMatch();
  EXPECT_EQ(godOf(0), God::Mortal);
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU1);
}

TEST_F(GodSelection, ADragOrAForbiddenGodChoosesNobody) {
  open();
  choose("Aphrodite");
  press("Panel3_BtnNextPlayer");
  choose("Zeus");
  press("SEARCH");
  game.type("nemesis");
  press(tile("Nemesis"));
  EXPECT_EQ(setting::seat(1).godName(), "ZEUS") << "Aphrodite won't face her";
  EXPECT_EQ(game.text("PopupMessagePrefab(Clone)"), "NEMESIS and APHRODITE can't meet");
  press("ClearSearch");
  choose("Zeus");
  EXPECT_FALSE(app.find("PopupMessagePrefab(Clone)")) << "it isn't about him";
  const Vec2 start = game.object(tile("Achilles")).get<Box>()->corners()[0] + Vec2{20, 20};
  game.drag(start, start + Vec2{0, 12}, 2);
  EXPECT_EQ(setting::seat(1).godName(), "ZEUS");
  game.drag(start, start + Vec2{0, 8}, 2);
  EXPECT_EQ(setting::seat(1).godName(), "ACHILLES");
}

TEST_F(GodSelection, TheSearchReadsWhatPlayersRead) {
  app.setLanguage("Italian");
  open();
  const auto found = [&](const char* words) {
    press("SEARCH");
    game.type(words);
    std::string names;
    for (const Object* shown : app.allByTag("CharacterSelect_Button")) names += game.text(shown->name()) + " ";
    press("ClearSearch");
    return names;
  };
  EXPECT_EQ(found("hephaest"), "Efesto ") << "the other language's name";
  press("SEARCH");
  game.type("z");
  const Vec2 zeus = game.object(tile("Zeus")).get<Box>()->anchored(),
             ade = game.object(tile("Hades")).get<Box>()->anchored();
  EXPECT_TRUE(zeus.y == ade.y && zeus.x < ade.x) << "a name comes before what powers say";
  press("ClearSearch");
  EXPECT_EQ(found("può"), found("PUO"));
  EXPECT_EQ(found("size=110"), "");
  EXPECT_GT(app.allByTag("CharacterSelect_Button").size(), 50u);
}

TEST_F(GodSelection, EscapeClosesWhatIsOpenFirst) {
  app.addScene("ModeSelect", [](App&) {});
  open();
  press("SEARCH");
  game.type("zeus");
  game.key("Escape");
  EXPECT_EQ(game.object("SEARCH").get<TextField>()->value(), "");
  choose("Apollo");
  press("Panel3_BtnNextPlayer");
  press("SEARCH");
  game.type("zeus");
  for (const char* next : {"< PREVIOUS PLAYER", "NEXT PLAYER >"}) {
    game.key("Escape");
    game.run(0.6);
    EXPECT_EQ(game.object("SEARCH").get<TextField>()->value(), "");
    EXPECT_EQ(game.text("Panel3_BtnNextPlayer"), next);
  }
  EXPECT_EQ(game.text("PANEL1_NAME"), "APOLLO");
  leaving();
  game.key("Escape");
  EXPECT_EQ(opens(), "ModeSelect");
}

// The text is set anew for a window that has become lower, as it is for a god who is chosen there.
TEST_F(GodSelection, TextsFollowTheWindow) {
  open(PickMode::Standard);
  choose("Proteus");
  const auto scale = [&] { return game.object("Panel1Text").localScale().x; };
  const float high = scale();
  app.setAspect(844 / 390.f);
  game.frames(3);
  const float low = scale();
  EXPECT_LT(low, high);
  choose("Pan"), choose("Proteus");
  EXPECT_EQ(scale(), low);
}

TEST_F(GodSelection, InTheCampaignOneChoosesAmongTheWonGods) {
  setting::odysseyFirstGod = "Hera";
  setting::odysseyAiLevel = 4;
  setting::godWon("Achilles") = true;
  open(PickMode::Odyssey);
  EXPECT_EQ(game.text("Panel3_BtnNextPlayer"), "START MATCHUP!");
  EXPECT_EQ(game.text("Panel1_BtnMenu"), "ODYSSEY MAP");
  EXPECT_FALSE(game.shown("Panel1_BtnHuman"));
  EXPECT_EQ(game.text("Opponent"), "AGAINST HERA · EXPERT AI");
  EXPECT_FALSE(game.object("Panel3_BtnNextPlayer").get<Button>()->interactable) << "nobody is chosen yet";
  press("SEARCH");
  game.type("theseus ");
  press(tile("Theseus"));
  EXPECT_EQ(setting::seat(0).godName(), "") << "still to be won";
  EXPECT_EQ(game.text("LockedGodNotice(Clone)/Panel/Text"), "UNLOCK THESEUS IN ODYSSEY MODE!");
  game.run(0.5);
  game.key("Escape");
  game.run(0.6);
  EXPECT_FALSE(game.shown("LockedGodNotice(Clone)"));
  press("SEARCH");
  game.type("?");
  EXPECT_TRUE(game.object("Nobody").get<Text>()->visible);
  press("ClearSearch");
  EXPECT_FALSE(game.object("Nobody").get<Text>()->visible);

  choose("Achilles");
  EXPECT_LE(untilBoard("Panel3_BtnNextPlayer"), 11.1) << "Hera's power may be new to the player";
  EXPECT_EQ(godOf(0), God::Achilles);
  EXPECT_EQ(godOf(1), God::Hera);
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU4);
  EXPECT_TRUE(setting::odyssey() && GameManager::current()->Odyssey);
}

// Player 1 of the lobby, connected.
struct Sender : Component, CommandSender {
  bool isMine() const override { return true; }
  bool send(Command command) override {
    sent = std::move(command);
    ++count;
    return true;
  }
  Command sent;
  int count = 0;
};

TEST_F(GodSelection, InTheLobbyPlayer1OffersTwoGodsOfTwelve) {
  Sender* sender = nullptr;
  for (int i = 0; i < 2; ++i) {
    Object& player = app.create("Player(Clone)");
    player.setTag("Player");
    player.makePersistent();
    if (i == 0) sender = &player.add<Sender>();
  }
  setting::rollingDie = true;
  open(PickMode::MultiplayerLobby);
  const auto tiles = app.allByTag("CharacterSelect_Button");
  EXPECT_EQ(tiles.size(), 12u);
  EXPECT_FALSE(app.find(tile("Mortal")) || app.find(tile("Random")));
  const auto usable = [&](const char* button) { return game.object(button).get<Button>()->usable(); };
  EXPECT_FALSE(usable("Panel3_BtnNextPlayer"));
  const std::string first = tiles[0]->name(), second = tiles[1]->name();
  press(first);
  press("Panel3_BtnNextPlayer");
  press(second);
  EXPECT_FALSE(usable("Panel5_BtnStartGame")) << "the die is still rolling";
  setting::rollingDie = false;
  game.frames();
  press("Panel5_BtnStartGame");
  press("Panel5_BtnStartGame");  // the answer takes a moment
  EXPECT_EQ(sender->count, 1);
  const auto handOff = [](const std::string& name) {
    return runtime::upper(GodList().data[std::size_t(std::stoi(name.substr(7)))].name);
  };
  const auto* offer = std::get_if<command::Player1Finished>(&sender->sent);
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->first + ", " + offer->second, handOff(first) + ", " + handOff(second));
  EXPECT_FALSE(offer->israndom1 || offer->israndom2);
  EXPECT_EQ(app.sceneName(), "MultiplayerLobby") << "the host opens the match";
}

TEST_F(GodSelection, ADraftHasEachGodOnce) {
  for (const PickMode mode : {PickMode::ChooseGodDraft, PickMode::MultiplayerLobby}) {
    open(mode);
    const auto tiles = app.allByTag("CharacterSelect_Button");
    const std::string first = tiles[0]->name(), second = tiles[1]->name();
    press(first);
    press("Panel3_BtnNextPlayer");
    press(first);
    EXPECT_EQ(game.text("PopupMessagePrefab(Clone)"), "This god is already taken");
    press("PopupMessagePrefab(Clone)/Button");
    game.run(1);
    press(second);
    EXPECT_NE(setting::seat(0).godName(), setting::seat(1).godName());
  }
}

TEST_F(GodSelection, TheCompanionsPairsArriveAtItsTable) {
  for (const PickMode mode : {PickMode::ChooseGodRandom, PickMode::ChooseGodDraft, PickMode::ChooseGodChoose}) {
    for (const bool balanced : {true, false}) {
      setting::balancedPair = balanced;
      leaving();
      open(mode);
      leaving();
      if (mode != PickMode::ChooseGodRandom) {
        const auto tiles = app.allByTag("CharacterSelect_Button");
        press(tiles[2]->name());
        press("Panel3_BtnNextPlayer");
        press(tiles[3]->name());
        press("Panel5_BtnStartGame");
      }
      ASSERT_EQ(opens(), "CompanionVersus");
      for (const int player : {0, 1}) {
        const std::string name = setting::seat(player).godName();
        EXPECT_TRUE(findGod(&GodNames::handOff, name) && name != "MORTAL" && name != "RANDOM") << name;
      }
      game.run(0.5);
      press("Back");
      EXPECT_EQ(app.sceneName(), "MainMenu");
    }
  }
}

// Every text that can be seen has at least 22 units of the screen's 1920 and lies within its widget.
void checkTexts(App& app, const std::string& where) {
  int seen = 0;
  app.each<Text>([&](const Text& text) {
    if (text.text.empty() || !text.visible) return;
    ++seen;
    const float scale = text.object().worldScale().x;
    const std::string what = where + ": \"" + text.text + "\"";
    EXPECT_GE(text.shownSize() * scale, 21.9f) << what;
    EXPECT_LE(text.extent().x, text.object().get<Box>()->wholeSize().x + 1) << what;
    const auto corners = text.object().get<Box>()->corners();
    const bool inView = corners[2].x > 0 && corners[0].x < App::kScreenWidth;
    if (inView && !text.object().getInParents<ScrollView>()) {
      EXPECT_TRUE(corners[0].x >= 0 && corners[2].x <= App::kScreenWidth && corners[0].y >= 0 &&
                  corners[2].y <= app.screenHeight())
          << what;
    }
  });
  EXPECT_GT(seen, 20) << where;
}

TEST_F(GodSelection, AFilmShowsWhatAGodDoes) {
  setting::musicVolume = 0.5f;
  open();
  ASSERT_TRUE(game.runUntil(
      [] {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the sounds are loaded beside the game
        return soundIsReady();
      },
      1000));
  const auto& music = *app.find("Music")->get<Emitter>();
  choose("Random");
  EXPECT_FALSE(game.shown("Panel2_BtnTutorial")) << "nobody can be filmed yet";
  choose("Medusa");
  const auto watch = [&] {
    press("Panel2_BtnTutorial");
    EXPECT_TRUE(game.shown("Film"));
    EXPECT_EQ(game.text("Fullscreen Player/Title"), "MEDUSA");
    EXPECT_EQ(music.volume(), 0);
  };
  const auto expectClosed = [&](const char* how) {
    EXPECT_FALSE(game.shown("Film")) << how;
    EXPECT_TRUE(game.shown("Panel2_BtnTutorial")) << how;
    EXPECT_EQ(music.volume(), 0.5f) << how;
  };
  watch();
  const auto seen = [&] { return game.object("Film").get<Picture>()->bitmap->version(); };
  auto before = seen();
  press("PauseVideo");
  before = seen();
  game.run(1);
  EXPECT_EQ(seen(), before) << "it is held";
  press("PauseVideo");
  EXPECT_NE(seen(), before);
  press("CloseVideo");
  expectClosed("by its button");
  EXPECT_FALSE(app.input().focused()) << "nobody wants to type";
  watch();
  game.key("Escape");
  game.run(0.6);
  expectClosed("by the back key");
  watch();
  const auto pause = game.object("PauseVideo").get<Box>()->corners();
  EXPECT_TRUE(game.runUntil([&] { return music.volume() > 0; }, 30));
  game.tapAt((pause[0] + pause[2]) * 0.5f);
  EXPECT_TRUE(game.shown("Film")) << "its last picture stays, and whoever was about to hold it leaves nothing";
  press("CloseVideo");
  expectClosed("after its end");

  // Who is being guided goes on at once. The way back lies where the film could be held.
  open(PickMode::Tutorial);
  choose("Medusa");
  watch();
  EXPECT_TRUE(game.runUntil([&] { return music.volume() > 0; }, 30));
  game.tapAt((pause[0] + pause[2]) * 0.5f);
  game.run(0.7);
  expectClosed("by its end");
  EXPECT_EQ(app.sceneName(), "CharacterSelect");
}

TEST_F(GodSelection, TheRulesAreAFilmAndAText) {
  open(PickMode::Tutorial);
  press("Panel3_BtnNextPlayer");
  game.run(0.5);
  press("Rules");
  game.run(0.5);
  EXPECT_TRUE(game.shown("RulesTextContainer/Card/Back"));
  game.key("Escape");
  game.run(0.9);
  EXPECT_FALSE(game.shown("RulesTextContainer/Card"));
  press("Veltharn");
  game.run(0.5);
  EXPECT_EQ(game.text("Fullscreen Player/Title"), "VELTHARN");
  game.key("Escape");
  game.run(0.9);
  EXPECT_TRUE(game.shown("Panels"));
  EXPECT_FALSE(game.shown("GameTutorialOverlay/Card"));
}

TEST_F(GodSelection, AllTextsCanBeReadOnEveryScreen) {
  for (const float aspect : {4 / 3.f, 16 / 9.f, 19.5f / 9})
    for (const char* language : {"English", "Italian"})
      for (const PickMode mode : {PickMode::Local, PickMode::Odyssey, PickMode::MultiplayerLobby, PickMode::Tutorial,
                                  PickMode::ChooseGodDraft, PickMode::ChooseGodChoose}) {
        app.setAspect(aspect);
        app.setLanguage(language);
        open(mode);
        const std::string where =
            std::string(language) + " " + std::to_string(int(mode)) + " " + std::to_string(aspect);
        checkTexts(app, where);
        if (mode == PickMode::Odyssey || mode == PickMode::Tutorial) continue;
        game.tap("Panel3_BtnNextPlayer");
        game.run(0.6);
        checkTexts(app, where + ", player 2");
      }
}

}  // namespace
