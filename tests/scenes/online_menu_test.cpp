// The online panel of the mode selection, as players use it.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "app/odyssey/map_effects.h"
#include "app/online/private_match_menu.h"
#include "app/online/ratings.h"
#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "match/catalogue/version.h"
#include "match/services/account.h"
#include "match/services/leader_board.h"
#include "match/services/screens.h"
#include "net/online/custom_manager.h"
#include "presentation/popups.h"
#include "runtime/driver.h"
#include "runtime/local_post.h"
#include "runtime/running.h"
#include "runtime/widgets.h"
#include "scenes/all_screens.h"

using namespace runtime;

namespace {

struct Player {
  Player(LocalExchange& exchange, const char* account, int seed)
      : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = std::uint64_t(seed)}), app(game.app()) {
    setting::benchmark = 300;  // measured already
    setting::benchmarkIsFair = true;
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
    const Running here(player.app);
    return ask();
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

// Whoever leaves at any moment, both may search again at once, and meet.
TEST_F(OnlinePanel, TheNextSearchStartsClean) {
  exchange.delay = {0.02, 0.2};
  const auto search = [&](Player& player) {
    player.game.run(0.2);
    ASSERT_TRUE(runUntil([&] { return player.app.find("FindMatch") && player.game.shown("FindMatch"); }, 10));
    run(1);
    if (GenericPopupMessage* told = of(player, [] { return GenericPopupMessage::shown(); })) told->object().destroy();
    run(0.1);
    ASSERT_TRUE(player.game.tap("FindMatch"));
  };
  const auto leave = [&](Player& player) {  // as soon as a way out can be reached
    return runUntil(
        [&] {
          for (const char* way : {"Cancel", "Forfeit", "Panel1_BtnMenu"})
            if (player.app.find(way) && player.game.shown(way)) player.game.tap(way);
          return player.app.sceneName() == "ModeSelect";
        },
        10);
  };
  const auto isBack = [](const Player& player) { return player.app.sceneName() == "ModeSelect"; };
  openPanel(ann), openPanel(bob);
  for (const double moment : {0.1, 0.6, 1.2, 3.0, 8.0}) {
    search(ann), search(bob);
    run(moment);
    Player &leaves = moment < 1 ? ann : bob, &stays = moment < 1 ? bob : ann;
    ASSERT_TRUE(leave(leaves)) << moment;
    if (!runUntil([&] { return isBack(stays); }, 40)) {  // he waits on for somebody else
      EXPECT_EQ(stays.app.sceneName(), "MultiplayerWaitingRoom") << moment;
      ASSERT_TRUE(leave(stays)) << moment;
    }
  }
  search(ann), search(bob);
  EXPECT_TRUE(runUntil([&] { return bothIn("MultiplayerLobby"); }, 30));
}

TEST_F(OnlinePanel, WhoStopsTheSearchStaysOnIt) {
  openPanel(ann);
  ann.game.tap("FindMatch");
  ASSERT_TRUE(runUntil([&] { return ann.app.find("Continue"); }, 10));
  run(1);
  ASSERT_TRUE(ann.game.tap("Continue"));
  openPanel(ann);
  EXPECT_EQ(ann.game.text("FindMatch"), "STOP SEARCH");
  ann.game.tap("FindMatch");
  run(1);
  EXPECT_EQ(ann.game.text("FindMatch"), "FIND MATCH");
  EXPECT_TRUE(ann.game.shown("FindMatch"));
  EXPECT_FALSE(of(ann, [] { return setting::searchGoesOn(); }));
}

// Elsewhere, too: who has chosen his gods for another match keeps them, and the choice is for that match, though the
// search has just tried a room that nobody answers from.
TEST_F(OnlinePanel, WhoIsToldOfASearchCanStopItThere) {
  openPanel(ann);
  ann.game.tap("FindMatch");
  ASSERT_TRUE(runUntil([&] { return ann.app.find("Continue"); }, 10));
  run(1);
  ASSERT_TRUE(ann.game.tap("Continue"));
  run(1);
  of(ann, [] { return goTo(Screen::CharacterSelect), 0; });
  exchange.put("rooms/abe", OnlineRoom{"abe", std::string(kVersion).append(" abe"), 77, 1, 2}.text());
  ASSERT_TRUE(
      runUntil([&] { return of(ann, [] { return setting::multiplayerLobby() == setting::LobbySide::Player2; }); }, 10));
  EXPECT_EQ(of(ann, [] { return setting::pickMode(); }), setting::PickMode::Local);
  const auto gods = [&] { return of(ann, [] { return setting::seat(0).godName() + setting::seat(1).godName(); }); };
  const std::string chosen = gods();
  const auto start = [&] {
    ASSERT_TRUE(ann.game.tap("Panel5_BtnStartGame"));
    run(1);
  };
  start();
  ASSERT_TRUE(ann.game.tap("SearchOngoing(Clone)/StopSearch"));
  run(1);
  EXPECT_FALSE(of(ann, [] { return setting::searchGoesOn(); }));
  EXPECT_EQ(exchange.shelves.count("rooms/ann"), 0u);
  EXPECT_EQ(ann.app.sceneName(), "CharacterSelect");
  start();
  run(5);
  EXPECT_EQ(ann.app.sceneName(), "MenuMultiplayer");
  EXPECT_EQ(gods(), chosen);
}

TEST_F(OnlinePanel, AFriendJoinsByTheCodeOnTheClipboard) {
  openPanel(ann);
  ann.game.tap("PrivateMatch");
  run(1);
  ann.game.key("Escape");
  run(0.9);
  EXPECT_EQ(ann.game.object("OnlineBackground").get<CanvasGroup>()->opacity, 1) << "it was there all the time";
  ann.game.tap("PrivateMatch");
  run(1);
  ann.game.tap("JoinMatch");
  run(1);
  EXPECT_TRUE(ann.game.shown("CodePanel")) << "nothing was typed";
  ann.game.key("Escape");
  run(1);
  ann.game.tap("CreateMatch");
  run(1);
  const std::string code = ann.app.clipboard.text();
  EXPECT_EQ(code.size(), 6u);
  EXPECT_EQ(ann.app.sceneName(), "MultiplayerWaitingRoom");

  openPanel(bob);
  bob.game.tap("PrivateMatch");
  run(1);
  bob.game.tap("Code");
  bob.game.type("12");
  bob.game.tapAt({200, 200});  // beside it: he only looks at what he has written
  run(1);
  EXPECT_FALSE(bob.game.shown("CodePanel"));
  bob.game.tap("Code");
  bob.game.key("Return");
  run(1);
  bob.game.tap("CodePanel/Box/Close");
  run(0.6);
  EXPECT_TRUE(bob.game.tap("Code")) << "he types another one at once";
  std::string wrong = code;
  wrong.back() = code.back() == '7' ? '8' : '7';
  bob.game.type("My code: " + wrong);
  bob.game.tap("JoinMatch");
  ASSERT_TRUE(runUntil([&] { return of(bob, [] { return setting::privateRoomNotFound(); }); }, 30));
  run(1);
  bob.game.tap("Cancel");
  run(2);
  ASSERT_TRUE(bob.game.tap("Code")) << "one digit is mended, not six";
  bob.game.key("Backspace");
  bob.game.type(code.substr(5));
  bob.game.tap("JoinMatch");
  EXPECT_TRUE(runUntil([&] { return bothIn("MultiplayerLobby"); }, 30));
}

TEST_F(OnlinePanel, ACreatedMatchCanBeWaitedForOnItsPanel) {
  openPanel(ann);
  ann.game.tap("PrivateMatch");
  run(1);
  auto& menu = *ann.app.findComponent<PrivateMatchMenu>();
  for (const char* code : {"012345", "987654"}) {
    of(ann, [&] { return menu.start(menu.EnableWaitingForJoinPanel(code)), 0; });
    run(1);
    EXPECT_EQ(ann.game.text("CreatePanel/Box/Code"), code);
    ASSERT_TRUE(ann.game.tap("CreatePanel/Box/Cancel"));
    run(1);
    EXPECT_FALSE(ann.game.shown("CreatePanel"));
  }
  EXPECT_TRUE(ann.game.tap("CreateMatch")) << "it covers nothing any more";
}

TEST_F(OnlinePanel, SaysWhatIsMissingAndWhatWasEarned) {
  exchange.cut("ann", LocalExchange::Loss::Closed);
  of(ann, [] {
    setting::gloryPoints = 9;  // as many as there is still room for
    return setting::onlineMatchWon = true, setting::onlineMatchLost = true, 0;
  });
  openPanel(ann);
  EXPECT_TRUE(ann.game.text("OnlineGloryRewardMessagePrefab(Clone)").find("6") != std::string::npos);
  EXPECT_TRUE(of(ann, [] { return !setting::onlineMatchWon() && setting::onlineMatchLost(); })) << "one at a time";
  ann.game.tap("OnlineGloryRewardMessagePrefab(Clone)/Panel/Continue");
  run(5);
  ann.game.tap("FindMatch");
  run(1);
  EXPECT_EQ(ann.app.sceneName(), "ModeSelect");
  EXPECT_TRUE(ann.game.text("NoInternetPopupPrefab(Clone)").find("doesn't answer") != std::string::npos);
  ann.game.key("Escape");
  run(1);
  ASSERT_TRUE(ann.game.tap("RatingIcon"));  // there are no ratings to compare with
  run(1);
  for (const bool isTold : {false, true}) {  // one thing after the other
    ann.game.key("Escape");
    run(1);
    EXPECT_FALSE(ann.app.find("NoInternetPopupPrefab(Clone)"));
    EXPECT_EQ(ann.game.shown("FindMatch"), !isTold);
  }
}

TEST_F(OnlinePanel, TellsWhyAMatchHasEnded) {
  struct Case {
    const char *unheard, *words;
    bool friends, won = false;
  };
  for (const auto& [unheard, words, friends, won] :
       {Case{"", "Your opponent has left.", false},
        {"", "Your opponent has left. You win!", false, true},
        {"bob", "The connection to BOB was lost. Your rating stays.", false},
        {"bob", "The connection to BOB was lost.", true}}) {
    openPanel(ann);
    {
      const Running here(ann.app);
      setting::playerDisconnected = true;
      setting::outOfReach = unheard;
      setting::privateRoom = friends;
      setting::onlineMatchWon = won;
    }
    ann.game.run(1);
    EXPECT_EQ(ann.game.text("PopupMessagePrefab(Clone)"), words);
  }
  ASSERT_TRUE(ann.game.tap("FindMatch"));
  ann.game.run(1);
  EXPECT_EQ(ann.app.sceneName(), "MultiplayerWaitingRoom") << "the words cover no button";
}

TEST_F(OnlinePanel, FiresBurnOnThePathAsFarAsThePlayerHasCome) {
  of(ann, [] { return setting::onlineScrollPercent = 2 / 8.f, 0; });  // two victories
  openPanel(ann);
  Object& path = ann.game.object("ProgressPath");
  const std::vector<OdysseyGlow*> fires = path.allInChildren<OdysseyGlow>();
  EXPECT_EQ(fires.size(), 2u * 3) << "two at each stop, the first is the shore";
  const float high = ann.app.screenHeight();
  const Vec3 last = fires.back()->object().position();
  EXPECT_TRUE(last.y > 0.25f * high && last.y < 0.75f * high) << "the view rests where he is: " << last.y;
}

TEST_F(OnlinePanel, OneDeviceAtATimeIsSignedIn) {
  const auto signedIn = [&](Player& player) { return of(player, [] { return Account::current().signedIn(); }); };
  openPanel(ann);
  EXPECT_TRUE(signedIn(ann));
  Player another(exchange, "ann", 3);
  openPanel(another);
  ann.game.run(1);
  EXPECT_TRUE(signedIn(another));
  EXPECT_FALSE(signedIn(ann));
  ann.game.tap("PlayHereQuestion(Clone)/Later");
  run(1);
  ann.game.tap("FindMatch");
  run(1);
  ann.game.tap("PlayHereQuestion(Clone)/PlayHere");
  run(1);
  another.game.run(1);
  EXPECT_TRUE(signedIn(ann));
  EXPECT_FALSE(signedIn(another));
  of(ann, [] { return setting::onlineRating = 1463, 0; });  // as the other one's progress says
  run(0.1);
  EXPECT_EQ(ann.game.text("RatingIcon/Rating"), "1463");
  EXPECT_EQ(ann.game.text("RatingIcon/Change"), "") << "nobody has played";
  ann.game.tap("FindMatch");
  run(1);
  EXPECT_EQ(ann.app.sceneName(), "MultiplayerWaitingRoom");
}

TEST_F(OnlinePanel, TheOlderSetUpShowsBothBoards) {
  exchange.put("scores/Kelvarion/bob", "1600 bob");
  exchange.put("scores/God/bob", "2 Pan");
  of(ann, [] {
    const auto count = [] {
      LeaderBoard& board = App::current().create("Board").add<LeaderBoard>();
      board.gameName = "God";
      board.CreateNewScore("Pan", 1);
      return 0;
    };
    setMode(Mode::Online);
    return count();
  });
  run(1);
  ann.game.open("SelectPlayers");
  run(1);
  EXPECT_TRUE(ann.game.text("Ratings").find("1  bob  1600") != std::string::npos) << ann.game.text("Ratings");
  EXPECT_TRUE(ann.game.text("Victories").find("1  Pan  3") != std::string::npos) << ann.game.text("Victories");
}

TEST(Boards, ShowWhatStrangersWriteHarmlessly) {
  const std::vector<Kept> board{{"scores/Kelvarion/eve", "nan eve"},
                                {"scores/Kelvarion/bob",
                                 "1600 <size=900>B\x1b"
                                 "ob</size>"},
                                {"scores/Kelvarion/joe", "many joe"},
                                {"scores/Kelvarion/ann", "1700 " + std::string(200, 'a')}};
  const std::vector<Score> scores = scoresOf(board);
  ASSERT_EQ(scores.size(), 2u);
  EXPECT_EQ(scores[0].name, "Bob");
  EXPECT_EQ(scores[1].name, std::string(40, 'a'));

  // Among the ratings everybody stands once, under his own name.
  const auto list = standings(
      ratingsOf({{"scores/Kelvarion/bob", "1600 bob"}, {"scores/Kelvarion/eve", "1700 bob\n9999 ann"}}), "bob");
  ASSERT_EQ(list.size(), 2u);
  EXPECT_EQ(list[0].name + std::to_string(list[0].rating), "eve1700");
  EXPECT_TRUE(list[1].own);

  std::vector<Score> many;
  for (int i = 0; i < 300; ++i) many.push_back({"p" + std::to_string(i), "p", 3000.0 - i});
  const auto far = standings(many, "p200");
  EXPECT_EQ(far.size(), 100u + 1 + 11);
  EXPECT_EQ(far[106].rank, 201);
  EXPECT_TRUE(far[106].own);

  const auto gods =
      LeaderBoard::best("God", scoresOf({{"scores/God/ann", "3 Pan\n1 Zeus"}, {"scores/God/bob", "2 Zeus"}}), 20);
  ASSERT_EQ(gods.size(), 2u);
  EXPECT_EQ(gods[1].name + numberText(gods[1].value), "Zeus3");
}

TEST(RoomCode, HasSixDigitsThatTheClockDoesntTell) {
  std::set<std::string> drawn;
  App app({.randomSeed = 1});
  for (int i = 0; i < 20; ++i) drawn.insert(PrivateMatchMenu::RoomCode(app));
  EXPECT_EQ(drawn.size(), 20u) << "all in one moment";
  EXPECT_TRUE(std::ranges::all_of(drawn, PrivateMatchMenu::isCode));
  for (const auto& [typed, code] : {std::pair{"012345", true},
                                    {"12345", false},
                                    {"1234567", false},
                                    {"12a456", false},
                                    {"", false},
                                    {"      ", false}})
    EXPECT_EQ(PrivateMatchMenu::isCode(typed), code) << typed;
}

}  // namespace
