// Two players find each other, choose their gods and begin their match, each at his own device.
#include <gtest/gtest.h>

#include <random>

#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "match/catalogue/version.h"
#include "match/game_manager.h"
#include "match/services/leaving.h"
#include "match/services/screens.h"
#include "match/turn/match_end.h"
#include "net/online/local_host.h"
#include "net/online/match_making.h"
#include "runtime/driver.h"
#include "runtime/local_post.h"
#include "runtime/running.h"
#include "scenes/god_selection.h"
#include "scenes/match_scene.h"
#include "scenes/waiting_room.h"
#include "tests/forged_call.h"

using namespace runtime;

namespace {

// As a stranger's room is called by this version of the game.
std::string roomName(const char* player) {
  std::string name(kVersion);
  return name.append(" ").append(player).append(" - ELO=1500");
}

struct Device {
  Device(LocalExchange& exchange, const std::string& account, unsigned seed)
      : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = seed}) {
    const Running here(app);
    WriteStartDefaults();
    WriteMatchDefaults();
    scenes::addMatchScene(app);
    scenes::addGodSelection(app);
    scenes::addWaitingRoom(app);
    for (const char* name : {"MainMenu", "ModeSelect"}) app.addScene(name, [](App& a) { RemoveLastMatch(a); });
    CreateLastingObjects(app);
    app.post = exchange.connect(app, account);
    goTo(Screen::ModeSelect);
  }
  void search(const std::string& code = "", setting::Role role = setting::Role::None) {
    const Running here(app);
    setting::privateRoom = !code.empty();
    setting::privateRoomCode = code;
    setting::privateRoomRole = role;
    setting::privateRoomNotFound = false;
    setting::privateRoomRoleForPlayerOne = setting::Drawn::None;
    setting::privateRoomRoleForPlayerTwo = setting::Drawn::None;
    goTo(Screen::MultiplayerWaitingRoom);
  }
  bool isAt(const char* scene) const { return app.sceneName() == scene; }
  bool tap(const char* name) {
    const Running here(app);
    return app.find(name) && game.tap(name);
  }
  std::string text(const char* name) {
    const Object* object = app.find(name);
    return object ? object->get<Text>()->text : "";
  }

  Driver game;
  App& app = game.app();
};

struct Online : testing::Test {
  LocalExchange exchange;
  Device ann{exchange, "ann", 1}, bob{exchange, "bob", 2};
  std::vector<Device*> all{&ann, &bob};

  bool until(const std::function<bool()>& condition, double longest = 30) {
    for (double time = 0; time < longest; time += 1 / 30.) {
      if (condition()) return true;
      for (Device* device : all) device->app.frame(1 / 30.);
    }
    return condition();
  }
  bool bothAt(const char* scene, double longest = 30) {
    return until([&] { return ann.isAt(scene) && bob.isAt(scene); }, longest);
  }
  void run(double seconds) {
    until([] { return false; }, seconds);
  }
  // The one who offers two gods, and the one who picks.
  void chooseGods() {
    Device *offers = nullptr, *picks = nullptr;
    ASSERT_TRUE(until([&] {
      for (Device* device : all)
        if (device->app.find("OpponentChooses")) picks = device, offers = device == &ann ? &bob : &ann;
      return picks != nullptr;
    }));
    run(1);
    ASSERT_TRUE(until([&] { return !offers->app.find("RolesOpen"); })) << "the die is cast";
    const auto takeTile = [&](std::size_t number) {
      const auto tiles = offers->app.allByTag("CharacterSelect_Button");
      const auto corners = tiles.at(number)->get<Box>()->corners();
      const Running here(offers->app);
      offers->game.tapAt((corners[0] + corners[2]) * 0.5f);
      run(0.5);
    };
    takeTile(1);
    ASSERT_TRUE(offers->tap("Panel3_BtnNextPlayer"));
    run(1.5);
    takeTile(3);
    ASSERT_TRUE(until([&] { return offers->app.find("Panel5_BtnStartGame")->get<Button>()->interactable; }, 10));
    ASSERT_TRUE(offers->tap("Panel5_BtnStartGame"));
    ASSERT_TRUE(until([&] { return picks->app.find("Pick") && offers->app.find("OfferSent"); }, 5));
    ASSERT_TRUE(picks->tap("God2"));
    ASSERT_TRUE(until([&] { return picks->app.find("StartMatch")->get<Button>()->interactable; }, 2));
    picked = picks->app.find("God2")->child("Name")->get<Text>()->text;
    ASSERT_TRUE(picks->tap("StartMatch"));
  }
  std::string picked;

  template <class Ask>
  auto of(Device& device, Ask ask) {  // settings belong to the app that runs
    const Running here(device.app);
    return ask();
  }

  void meetFromAfar() {
    exchange.delay = {0.3, 0.3};
    ann.search();
    run(2);
    bob.search();
    ASSERT_TRUE(bothAt("MultiplayerLobby"));
    chooseGods();
  }
};

TEST_F(Online, ASearchLeadsIntoTheMatch) {
  meetFromAfar();
  ASSERT_TRUE(until([&] { return bob.app.find("VersusPanels")->get<CanvasGroup>()->opacity > 0.1f; }, 5));
  EXPECT_EQ(bob.app.find("LobbyOverlay")->get<CanvasGroup>()->opacity, 1) << "the choice of gods stays covered";
  exchange.delay = {};  // so the match is opened before Bob's lobby has closed
  ASSERT_TRUE(bothAt("Kelvarion"));
  const auto gm = [](const Device& d) { return d.app.findComponent<GameManager>(); };
  ASSERT_TRUE(until([&] { return gm(ann)->MultiplayerPlayer1Started && gm(bob)->MultiplayerPlayer1Started; }));
  for (const std::size_t seat : {0, 1}) {
    EXPECT_EQ(gm(ann)->m_Players[seat].GodName, gm(bob)->m_Players[seat].GodName);
    EXPECT_NE(gm(ann)->m_Players[seat].GodName, God::Mortal);
    EXPECT_EQ(gm(ann)->m_Players[seat].PlayerName, seat == 0 ? "ann" : "bob");
  }
  EXPECT_EQ(upper(namesOf(gm(bob)->m_Players[1].GodName).card), picked) << "he plays whom he has picked";
  EXPECT_NE(gm(ann)->LocalPlayerId, gm(bob)->LocalPlayerId);

  // How they have met, for whoever looks into a report.
  std::size_t told = 0;
  constexpr const char* kStory[] = {"1 - manager.StartMatchMaker",
                                    "3 - manager.matchMaker.CreateMatch",
                                    "A client connected to the server: bob",
                                    "6 - Opponent found!!!",
                                    "0 - LocalPlayerId=0",
                                    "2 - SpreadNameandColor",
                                    "RpcCmdAlignNameandColors - PlayerName (player=1) = bob"};
  for (const std::string& line : ann.app.logLines()) told += told < std::size(kStory) && line == kStory[told];
  EXPECT_EQ(told, std::size(kStory)) << kStory[std::min(told, std::size(kStory) - 1)];

  // Bob's cable is pulled: after a while Ann is told, and may search again.
  exchange.cut("bob");
  ASSERT_TRUE(until([&] { return ann.isAt("ModeSelect"); }, 60));
  ASSERT_TRUE(until([&] { return bob.isAt("ModeSelect"); }, 5));
  {
    const Running here(ann.app);
    EXPECT_TRUE(setting::playerDisconnected() && !setting::connectionLost());
    EXPECT_EQ(setting::outOfReach(), "bob") << "he hasn't left";
    EXPECT_FALSE(ann.app.find("Player(Clone)"));
  }
  const Running here(bob.app);
  EXPECT_TRUE(!setting::playerDisconnected() && setting::connectionLost()) << "it was his own";
}

// The host's own steps are played at once, his guest's when he has heard of them. Both wait for the other device then.
TEST_F(Online, WhoseStepIsntHeardOfIsTold) {
  meetFromAfar();
  ASSERT_TRUE(bothAt("Kelvarion"));
  const auto workers = [](const Device& device) { return device.app.findComponent<GameManager>()->NumPawns; };
  const auto place = [&](Device& device) {
    const Object* mark = device.app.findByTag("MovementIndicator");
    ASSERT_TRUE(mark);
    const Running here(device.app);
    device.game.tapAt(device.app.mainCamera()->toScreen(mark->position()));
  };
  for (Device* device : all) {
    Device& other = device == &ann ? bob : ann;
    const int before = device == &ann ? 0 : 2;
    ASSERT_TRUE(until([&] { return device->app.findComponent<GameManager>()->MayActHere(); }));
    run(3);
    const std::string account(other.app.post->account());
    exchange.cut(account);
    place(*device);
    run(1.5);
    EXPECT_FALSE(device->app.find("ConnectionNotice(Clone)"));
    place(*device);
    run(2.5);
    ASSERT_TRUE(device->app.find("ConnectionNotice(Clone)"));
    EXPECT_EQ(device->app.find("ConnectionNotice(Clone)")->getInChildren<Text>()->text,
              "Your last step hasn't arrived yet. Still trying...");
    exchange.mend(account);
    run(3);
    EXPECT_FALSE(device->app.find("ConnectionNotice(Clone)"));
    EXPECT_EQ(workers(other), before + 2) << "both taps count";
  }
}

// Bob has no line. When it is back, Ann has given up: he needn't wait for her, nor read that she has left.
TEST_F(Online, WhoHasGivenUpIsntWaitedFor) {
  meetFromAfar();
  ASSERT_TRUE(bothAt("Kelvarion"));
  run(5);
  exchange.cut("bob");
  run(10);
  {
    const Running here(ann.app);
    setting::stopServer = setting::Stop::StopIt;
  }
  ASSERT_TRUE(until([&] { return ann.isAt("ModeSelect"); }, 5));
  EXPECT_FALSE(bob.isAt("ModeSelect"));
  exchange.mend("bob");
  EXPECT_TRUE(until([&] { return bob.isAt("ModeSelect"); }, 3));
  const Running here(bob.app);
  EXPECT_TRUE(!setting::playerDisconnected() && setting::connectionLost());
}

TEST_F(Online, FriendsMeetByACode) {
  ann.search("123456", setting::Role::Server);
  run(2);
  bob.search("654321", setting::Role::Client);
  EXPECT_TRUE(until([&] { return bob.text("Caption").starts_with("Match not found: 654321"); }));
  ASSERT_TRUE(bob.tap("Cancel"));
  ASSERT_TRUE(until([&] { return bob.isAt("ModeSelect"); }));
  run(1);
  bob.search("123456", setting::Role::Client);
  ASSERT_TRUE(bothAt("MultiplayerLobby"));
  chooseGods();
  EXPECT_TRUE(bothAt("Kelvarion"));
}

// Abe has another version of the game. He and Bob can't play each other, and both are told why.
TEST_F(Online, OtherVersionsOfTheGameAreLeftAlone) {
  Device abe(exchange, "abe", 3);
  std::string heard;
  abe.app.post->arrived.add(&abe, [&](const Letter& letter) {
    heard = letter.topic + " " + std::string(reinterpret_cast<const char*>(letter.bytes.data()), letter.bytes.size());
  });
  all.push_back(&abe);
  const std::string own(kVersion);
  for (const std::string& version : {std::string("1.0 "), own + "0 ", own + ".1 ", "1" + own + " "})
    for (const setting::Role role : {setting::Role::None, setting::Role::Client, setting::Role::Server}) {
      const bool guest = role == setting::Role::Client, host = role == setting::Role::Server;
      const std::string name = guest ? "PRIVATE-" + OnlineRoom::hint("123456", 77) : "abe - ELO=1500";
      if (!host) abe.app.post->keepWhileHere(OnlineRoom{"abe", version + name, 77, 1, 2}.text());
      bob.search(guest || host ? "123456" : "", role);
      run(2);
      if (host) abe.app.post->send("bob", "version", std::as_bytes(std::span(version)));
      run(2);
      EXPECT_EQ(bob.app.findComponent<CustomManager>()->inMatch(), !guest) << "his room is open";
      EXPECT_EQ(bob.game.text("ConnectionNotice(Clone)"), "ABE has version " + version.substr(0, version.size() - 1) +
                                                              ", you have " + own + ": both need the newer one.");
      EXPECT_EQ(heard, guest ? "version " + own + " " : "");
      heard.clear();
      abe.app.post->keepWhileHere("");
      ASSERT_TRUE(bob.tap("Cancel"));
      run(1);
    }
  abe.app.post->arrived.remove(&abe);
}

TEST_F(Online, TwoWhoOpenARoomAtOnceFindEachOther) {
  ann.search();
  bob.search();
  EXPECT_TRUE(bothAt("MultiplayerLobby"));
  run(0.5);
  const auto isOffered = [&] {  // to leave, where one waits for the other
    for (const Device* device : all)
      if (const Object* line = device->app.find("MayLeave")) return line->get<Text>()->visible;
    return false;
  };
  EXPECT_FALSE(isOffered());
  run(31);
  EXPECT_TRUE(isOffered());
  ASSERT_TRUE(ann.tap("Panel1_BtnMenu"));
  ASSERT_TRUE(until([&] { return ann.isAt("ModeSelect"); }));
  EXPECT_TRUE(until([&] { return bob.isAt("ModeSelect"); }, 60)) << "he waits for nobody";
}

TEST_F(Online, OnceTheMatchIsAskedForTheGodsStay) {
  meetFromAfar();
  ASSERT_TRUE(bob.tap("God1"));
  EXPECT_FALSE(bob.app.find("StartMatch")->get<Button>()->interactable);
}

TEST_F(Online, ASearchKeepsTheRatingThatArrivesMeanwhile) {
  exchange.delay = {0.5, 0.5};
  ann.search();
  run(0.2);
  const Running here(ann.app);
  setting::onlineRating = 1720;
  run(3);
  EXPECT_EQ(setting::onlineRating(), 1720);
  EXPECT_NE(exchange.shelves["rooms/ann"].find("ELO=1720"), std::string::npos);
}

// The other device deals what it likes; nobody loses a rated match to that.
TEST_F(Online, AHostDealsOnlyWhatTheLobbyHasAgreedOn) {
  meetFromAfar();
  exchange.delay = {};
  ASSERT_TRUE(bothAt("Kelvarion"));
  const auto* gm = bob.app.findComponent<GameManager>();
  const std::string agreed = of(bob, [] { return setting::seat(0).godName(); });
  of(ann, [&] { return setting::seat(0).godName = agreed == "PAN" ? "ZEUS" : "PAN", 0; });
  run(30);
  EXPECT_TRUE(bob.isAt("Kelvarion"));
  EXPECT_EQ(gm->m_Players[0].StaticGodName, God::Random) << "he has none yet";
  EXPECT_FALSE(gm->MultiplayerPlayer1Started);
  ASSERT_TRUE(until([&] { return bob.isAt("ModeSelect"); }, 60));
  EXPECT_FALSE(of(bob, [] { return setting::onlineMatchWon() || setting::onlineMatchLost(); }));
}

// There nobody has agreed on gods: the host's count, and his guest sees them.
TEST_F(Online, TheOlderRoomsBeginAMatch) {
  struct Way {
    const setting::Choice<setting::Request>& wish;
    const char* second;
  };
  for (const Way& way : {Way{setting::autoMatch, "ZEUS"}, Way{setting::joinRoom, "RANDOM"}}) {
    const auto enter = [&](Device& device, const auto& wish) {
      const Running here(device.app);
      setMode(Mode::Online);
      setting::onlineName = device.app.post->account();
      wish = setting::Request::Asked;
      goTo(Screen::MenuMultiplayer);
    };
    of(ann, [&] { return setting::seat(0).godName = "PAN", setting::seat(1).godName = way.second, 0; });
    enter(ann, setting::createRoom);
    run(90);
    ASSERT_TRUE(ann.isAt("MenuMultiplayer")) << "she may wait as long as she likes";
    EXPECT_EQ(ann.game.text("OlderRoom/Card/Words"), "Nobody is here yet. Your room is open.");
    of(bob, [&] {
      setting::roomId = 1;
      setting::room(1).networkId = std::to_string(OnlineRoom::read("ann", exchange.shelves["rooms/ann"])->networkId);
      return 0;
    });
    enter(bob, way.wish);
    const auto gm = [](const Device& d) { return d.app.findComponent<GameManager>(); };
    ASSERT_TRUE(
        until([&] { return gm(bob) && gm(ann)->MultiplayerPlayer1Started && gm(bob)->MultiplayerPlayer1Started; }));
    run(0.2);
    EXPECT_EQ(gm(ann)->LocalPlayerId, 0);
    EXPECT_EQ(gm(bob)->LocalPlayerId, 1);
    for (Device* device : all) {
      EXPECT_FALSE(device->app.find("OlderRoom"));
      EXPECT_EQ(gm(*device)->m_Players[0].GodName, God::Pan);
      EXPECT_EQ(gm(*device)->m_Players[1].GodName, gm(ann)->m_Players[1].GodName);
      EXPECT_EQ(device->text("GodFrame1_Container/NameArea/Name"), "Pan");
      for (const std::string& line : device->app.logLines()) EXPECT_FALSE(line.starts_with("Refused")) << line;
    }
    const int rating = of(ann, [] { return setting::onlineRating(); });
    of(bob, [&] { return bob.app.findComponent<CustomManager>()->onQuit(), 0; });
    ASSERT_TRUE(bothAt("MainMenu"));
    EXPECT_GT(of(ann, [] { return setting::onlineRating(); }), rating) << "he has left, and she has won";
    run(1);
  }
}

TEST_F(Online, WhoWaitsInAnOlderRoomCanLeave) {
  of(bob, [] {
    setMode(Mode::Online);
    setting::joinRoom = setting::Request::Asked;
    setting::roomId = 1;
    goTo(Screen::MenuMultiplayer);
    return 0;
  });
  run(5);
  EXPECT_EQ(bob.game.text("OlderRoom/Card/Words"), "Nobody answers from this room any more.");
  ASSERT_TRUE(bob.tap("OlderRoom/Card/Cancel"));
  EXPECT_TRUE(until([&] { return bob.isAt("MainMenu"); }, 3));

  // Somebody comes, and goes before the match has begun.
  of(bob, [] {
    setMode(Mode::Online);
    setting::createRoom = setting::Request::Asked;
    goTo(Screen::MenuMultiplayer);
    return 0;
  });
  ASSERT_TRUE(until([&] { return exchange.shelves.contains("rooms/bob"); }, 5));
  CustomManager& guest = ann.app.create("NetworkManager").add<CustomManager>();
  guest.joinRoom(*OnlineRoom::read("bob", exchange.shelves["rooms/bob"]));
  ASSERT_TRUE(until([&] { return guest.hasMet(); }, 5));
  EXPECT_FALSE(bob.game.shown("OlderRoom/Card"));
  guest.stop();
  run(1);
  EXPECT_EQ(bob.game.text("OlderRoom/Card/Words"), "Your opponent has left.");
  ASSERT_TRUE(bob.tap("OlderRoom/Card/Cancel"));
  EXPECT_TRUE(until([&] { return bob.isAt("MainMenu"); }, 3));
}

TEST_F(Online, EachLooksAtTheEndAsLongAsHeLikes) {
  for (const bool linesLast : {true, false})
    for (Device* first : {&ann, &bob}) {
      ann.search();
      run(2);
      bob.search();
      ASSERT_TRUE(bothAt("MultiplayerLobby"));
      chooseGods();
      ASSERT_TRUE(bothAt("Kelvarion"));
      const auto plays = [](Device& device) {
        const GameManager* gm = device.app.findComponent<GameManager>();
        return gm && gm->MultiplayerPlayer1Started;
      };
      ASSERT_TRUE(until([&] { return plays(ann) && plays(bob); }));
      for (Device* device : all) {
        const Running here(device->app);
        GameManager::current()->ending().declareWinner(0, Ending::GaveUp);
      }
      run(5);
      Device& second = first == &ann ? bob : ann;
      if (!linesLast) exchange.cut(first->app.post->account());
      for (Device* device : {first, &second}) {
        ASSERT_TRUE(until([&] { return device->tap("Exit"); }, 5)) << device->app.sceneName();
        EXPECT_TRUE(until([&] { return device->isAt("ModeSelect"); }, 1));
        if (device == first) run(40);
      }
      exchange.mend(first->app.post->account());
      run(1);
    }
}

// Ann hears that Bob has left in the moment in which her own curtain has fallen.
TEST_F(Online, WhoWantedToLeaveTooCanSearchAgain) {
  meetFromAfar();
  ASSERT_TRUE(bothAt("Kelvarion"));
  run(5);
  exchange.delay = {0.1, 0.1};
  for (Device* device : {&bob, &ann}) {
    const Running here(device->app);
    BeginToLeave(*GameManager::current());
    run(0.1);
  }
  ASSERT_TRUE(bothAt("ModeSelect", 3));
  for (Device* device : all) device->search(), run(3);
  EXPECT_TRUE(bothAt("MultiplayerLobby"));
}

// Ann's match goes on when she opens the game elsewhere, until she wants to play there.
TEST_F(Online, AMatchEndsWhereAnotherDeviceTakesOver) {
  meetFromAfar();
  ASSERT_TRUE(bothAt("Kelvarion"));
  run(5);
  Device second(exchange, "ann", 3);
  all.push_back(&second);
  run(10);
  EXPECT_TRUE(bothAt("Kelvarion", 0));
  second.app.post->returnHere();
  ASSERT_TRUE(until([&] { return ann.isAt("ModeSelect"); }, 3));
  EXPECT_FALSE(of(ann, [] { return setting::connectionLost(); })) << "it isn't the line";
  ASSERT_TRUE(until([&] { return bob.isAt("ModeSelect"); }, 35));
  EXPECT_EQ(of(bob, [] { return setting::onlineRating(); }), 1500);
}

// Ann's search goes on in the menus. The moment in which she is found is that in which her next screen comes.
TEST_F(Online, WhoIsFoundBetweenTwoScreensComesToTheLobby) {
  struct Walks : Component {
    void lateFrameStep() override {
      if (app().findComponent<CustomManager>()->hasMet() && !std::exchange(gone, true)) goTo(Screen::ModeSelect);
    }
    bool gone = false;
  };
  ann.search();
  run(2);
  of(ann, [] { return setting::searchGoesOn = true, goTo(Screen::MainMenu), 0; });
  run(1);
  ann.app.create("Walks").add<Walks>();
  bob.search();
  EXPECT_TRUE(bothAt("MultiplayerLobby"));
}

// A server that was killed brings back the rooms of those who have gone.
TEST_F(Online, ARoomThatNobodyAnswersFromHoldsUpNobody) {
  exchange.put("rooms/zoe", OnlineRoom{"zoe", roomName("zoe"), 77, 1, 2}.text());
  ann.search();
  bob.search();
  EXPECT_TRUE(bothAt("MultiplayerLobby"));
}

// Eve lets everybody in, or comes in everywhere, and nothing ever comes of it.
TEST_F(Online, NobodyKeepsOthersApart) {
  enum Eve { FallsSilent, LeavesAtOnce, TalksNonsense };
  Device eve(exchange, "eve", 3);
  Post& post = *eve.app.post;
  const std::vector<std::byte> match(8, std::byte{7});
  Eve way{};
  int met = 0;
  const auto waste = [&](const std::string& other, std::vector<std::byte> letter) {
    ++met;
    letter.resize(14);
    letter[8] = std::byte(way == LeavesAtOnce ? 1 : 9);  // its number
    letter[12] = std::byte{5};                           // a goodbye
    if (way != FallsSilent) post.send(other, "match", letter);
  };
  post.arrived.add(&eve, [&](const Letter& letter) {
    if (letter.topic == "join") post.send(letter.from, "joined", match), waste(letter.from, match);
    if (letter.topic == "joined") waste(letter.from, letter.bytes);
  });
  all.push_back(&eve);
  for (const bool hosts : {true, false})
    for (const Eve kind : {FallsSilent, LeavesAtOnce, TalksNonsense}) {
      way = kind, met = 0;
      post.keepWhileHere(hosts ? OnlineRoom{"eve", roomName("Eve"), 77, 1, 2}.text() : "");
      ann.search(), bob.search();
      const bool found = until(
          [&] {
            const auto room = OnlineRoom::read("ann", exchange.shelves["rooms/ann"]);
            if (!hosts && room && room->isFree()) {
              std::vector<std::byte> id;
              for (int i = 0; i < 8; ++i) id.push_back(std::byte(room->networkId >> 8 * i));
              post.send("ann", "join", id);
            }
            return ann.isAt("MultiplayerLobby") && bob.isAt("MultiplayerLobby");
          },
          40);
      EXPECT_TRUE(found) << hosts << kind;
      EXPECT_TRUE(met > 0 && met < 6) << hosts << kind << ": " << met;
      for (Device* device : {&ann, &bob}) {
        const Running here(device->app);
        EXPECT_FALSE(setting::playerDisconnected()) << hosts << kind;
        setting::stopServer = setting::Stop::StopIt;
      }
      ASSERT_TRUE(bothAt("ModeSelect"));
      for (Device* device : {&ann, &bob}) {
        const Running here(device->app);
        setting::playerDisconnected = false;
      }
      run(1);
    }
  post.arrived.remove(&eve);
}

TEST_F(Online, OnlyWhoKnowsTheCodeComesIn) {
  Device eve(exchange, "eve", 3);
  all.push_back(&eve);
  ann.search("123456", setting::Role::Server);
  run(2);
  const auto room = OnlineRoom::read("ann", exchange.shelves["rooms/ann"]);
  ASSERT_TRUE(room && room->isFree());
  EXPECT_EQ(room->text().find("123456"), std::string::npos);
  int alike = 0;
  for (int code = 100000; code < 200000; ++code)
    alike += room->name.ends_with("PRIVATE-" + OnlineRoom::hint(std::to_string(code), room->networkId));
  EXPECT_GT(alike, 5000) << "what everybody sees must not tell it";

  CustomManager& intruder = eve.app.create("NetworkManager").add<CustomManager>();
  const auto comesIn = [&](const std::string& code) {
    intruder.joinRoom(*room, code);
    run(1);
    return intruder.isJoined() || ann.app.findComponent<CustomManager>()->isJoined();
  };
  for (const char* code : {"", "000000", "123457", "123456"}) EXPECT_FALSE(comesIn(code)) << code;

  // She offers a room that looks the same, and lets him in: he finds his friend all the same, and tells her nothing.
  intruder.stop();
  std::string heard;
  eve.app.post->arrived.add(&eve, [&](const Letter& letter) {
    if (letter.topic != "join") return;
    for (const std::byte byte : letter.bytes) heard += char(byte);
    for (const std::size_t length : {8, 10}) eve.app.post->send("bob", "joined", std::vector<std::byte>(length));
  });
  eve.app.post->keepWhileHere(room->text());
  run(1);
  exchange.put("rooms/ann", "");
  bob.search("123456", setting::Role::Client);
  ASSERT_TRUE(until([&] { return !heard.empty(); }, 5));
  exchange.put("rooms/ann", room->text());
  EXPECT_TRUE(bothAt("MultiplayerLobby"));
  EXPECT_EQ(heard.find("123456"), std::string::npos);
  eve.app.post->arrived.remove(&eve);
}

TEST_F(Online, WhoWaitsIsToldThatHisLineIsLost) {
  const auto notice = [&] {
    const Object* line = ann.app.find("ConnectionNotice(Clone)");
    return line ? line->getInChildren<Text>()->text : "";
  };
  for (const char* code : {"", "123456"}) {
    ann.search(code, *code ? setting::Role::Server : setting::Role::None);
    run(3);
    EXPECT_EQ(notice(), "");
    exchange.cut("ann", LocalExchange::Loss::Closed);
    run(3);
    EXPECT_EQ(notice(), "Your connection is lost. Still trying...");
    exchange.mend("ann");
    run(1);
    EXPECT_EQ(notice(), "");
    ASSERT_TRUE(ann.tap("Cancel"));
    ASSERT_TRUE(until([&] { return ann.isAt("ModeSelect"); }));
    run(1);
  }
}

TEST_F(Online, TheNoticeCoversNothingThatOneNeeds) {
  const auto covers = [](Device& device, const std::vector<const char*>& names) {
    std::string covered;
    const auto line = device.app.find("ConnectionNotice(Clone)")->child("Line")->get<Box>()->corners();
    for (const char* name : names) {
      const auto part = device.game.object(name).get<Box>()->corners();
      if (line[0].x < part[2].x && part[0].x < line[2].x && line[0].y < part[2].y && part[0].y < line[2].y)
        covered += std::string(name) + " ";
    }
    return covered;
  };
  for (const float aspect : {16 / 9.f, 844 / 390.f}) {
    for (Device* device : all) device->app.setAspect(aspect);
    ann.search();
    run(2);
    bob.search();
    ASSERT_TRUE(bothAt("MultiplayerLobby"));
    ann.app.findComponent<CustomManager>()->send(command::Player1Finished{"APOLLO", "ATLAS", false, false});
    ASSERT_TRUE(until([&] { return bob.app.find("Pick") && ann.app.find("OfferSent"); }, 5));
    exchange.cut("bob");
    run(10);
    EXPECT_EQ(covers(bob, {"Pick/Words", "God1", "God2", "StartMatch", "Forfeit", "Opponent"}), "") << aspect;
    EXPECT_EQ(covers(ann, {"OfferSent/Words", "Offered1", "Offered2", "OfferHint", "Panel3_BtnNextPlayer"}), "")
        << aspect;
    exchange.mend("bob");
    run(1);
    ASSERT_TRUE(bob.tap("Forfeit"));
    ASSERT_TRUE(bothAt("ModeSelect"));
  }
  ann.search();
  run(2);
  ASSERT_TRUE(ann.tap("Continue"));
  ASSERT_TRUE(until([&] { return ann.isAt("ModeSelect"); }));
  {
    const Running here(ann.app);
    goTo(Screen::CharacterSelect);
  }
  run(2);
  EXPECT_EQ(covers(ann, {"PANEL1_NAME"}), "") << "the search goes on while he chooses a god for another match";
}

TEST_F(Online, NoHostPicksForHisGuest) {
  std::vector<std::byte> last;
  bob.app.post->arrived.add(&last, [&](const Letter& letter) {
    if (letter.topic == "match") last = letter.bytes;
  });
  ann.search();
  run(2);
  bob.search();
  ASSERT_TRUE(bothAt("MultiplayerLobby"));
  run(1);
  ann.app.findComponent<CustomManager>()->send(command::Player1Finished{"APOLLO", "ATLAS", false, false});
  ASSERT_TRUE(until([&] { return bob.app.find("Pick") != nullptr; }, 5));
  std::vector<std::byte> forged = last;
  ann.app.post->send("bob", "match", forgeCall(forged, command::AssignGodToGame{"APOLLO", "ATLAS"}));
  ann.app.post->send("bob", "match", forgeCall(forged, command::StartGameKelvarion{}));
  for (int i = 0; i < 200; ++i) bob.app.frame(1 / 30.);
  EXPECT_EQ(last, forged) << "they have arrived";
  const Running here(bob.app);
  EXPECT_NE(setting::seat(1).godName(), "ATLAS");
  EXPECT_NE(setting::game(), setting::Request::Asked);
  bob.app.post->arrived.remove(&last);
}

TEST_F(Online, NobodyPicksAGodWhoWasntOnOffer) {
  ann.search();
  run(2);
  bob.search();
  ASSERT_TRUE(bothAt("MultiplayerLobby"));
  run(1);
  ann.app.findComponent<CustomManager>()->send(command::Player1Finished{"APOLLO", "ATLAS", false, false});
  ASSERT_TRUE(until([&] { return bob.app.find("Pick") != nullptr; }, 5));
  const auto begins = [&](const std::string& own, const std::string& other) {
    for (const Command& command :
         std::initializer_list<Command>{command::AssignGodToGame{other, own}, command::StartGameKelvarion{}})
      bob.app.findComponent<CustomManager>()->send(command);
    run(5);
    const Running here(ann.app);
    return setting::game() != setting::Request::None;
  };
  EXPECT_FALSE(begins("ZEUS", "APOLLO"));
  EXPECT_FALSE(begins("ATLAS", "ATLAS"));
  EXPECT_TRUE(begins("ATLAS", "APOLLO"));
}

// His answer and his goodbye arrive together.
TEST_F(Online, WhoseHostLeavesAtOnceSearchesOn) {
  ann.search();
  run(2);
  exchange.delay = {0.3, 0.3};
  bob.search();
  ASSERT_TRUE(until([&] { return ann.app.findComponent<CustomManager>()->isJoined(); }));
  exchange.delay = {};
  {
    const Running here(ann.app);
    setting::stopServer = setting::Stop::StopIt;
  }
  ASSERT_TRUE(until([&] { return ann.isAt("ModeSelect"); }));
  ann.search();
  EXPECT_TRUE(bothAt("MultiplayerLobby"));
}

// His letter was under way when he changed his mind, and he has a room of his own now.
TEST_F(Online, NobodyWaitsForAGuestWhoHasCancelled) {
  ann.search();
  run(2);
  bob.search();
  ASSERT_TRUE(until(
      [&] { return bob.app.findComponent<CustomManager>() && bob.app.findComponent<CustomManager>()->inMatch(); }));
  exchange.delay = {1, 1};
  ASSERT_TRUE(bob.tap("Cancel"));
  ASSERT_TRUE(until([&] { return bob.isAt("ModeSelect"); }));
  bob.search("123456", setting::Role::Server);
  const auto& host = *ann.app.findComponent<CustomManager>();
  ASSERT_TRUE(until([&] { return host.isJoined(); }, 5));
  ASSERT_TRUE(until([&] { return !host.isJoined(); }, 5));
  EXPECT_TRUE(until([&] { return host.isHost(); }, 5)) << "her room is open again";
  EXPECT_TRUE(ann.isAt("MultiplayerWaitingRoom"));
}

// They search, change their minds, and leave the lobby again, over slow lines. In the end nobody waits who needn't.
TEST(Matchmaking, SurvivesFicklePlayers) {
  for (unsigned seed = 1; seed <= 40; ++seed) {
    std::mt19937 chance(seed);
    LocalExchange exchange;
    exchange.delay = {0, 3};
    std::vector<std::unique_ptr<Device>> all;
    for (const char* account : {"ann", "bob", "cat", "dan"})
      all.push_back(std::make_unique<Device>(exchange, account, seed));
    const auto run = [&](double seconds) {
      for (double time = 0; time < seconds; time += 1 / 30.)
        for (auto& device : all) device->app.frame(1 / 30.);
    };
    for (int i = 0; i < 90; ++i) {
      const bool fickle = i < 30;
      for (auto& device : all) {
        if (device->isAt("ModeSelect") && (!fickle || chance() % 2 == 0)) device->search();
        if (!fickle || device->isAt("ModeSelect") || chance() % 5 != 0) continue;
        const Running here(device->app);
        setting::stopServer = setting::Stop::StopIt;
      }
      run(fickle ? double(chance() % 30) / 15 : 1);
    }
    const auto waits = [](const auto& device) { return !device->isAt("MultiplayerLobby"); };
    EXPECT_EQ(std::ranges::count_if(all, waits), 0) << seed;
  }
}

TEST(Matchmaking, JoinsWhoeverIsNearInStrength) {
  const auto room = [](const char* name) { return OnlineRoom{"x", name, 1, 1, 2}; };
  using Search = NetworkManagerHUDCustomNew;
  const std::vector<OnlineRoom> rooms{room("1.0Eve - ELO=1700"), room("1.0Eve - ELO=1699"), room("1.0Eve - ELO=100")};
  EXPECT_EQ(Search::choose(rooms, 1500)->name, rooms[1].name);
  EXPECT_EQ(Search::choose(rooms, 3000)->name, rooms[2].name) << "nobody is near: the last one";
  EXPECT_FALSE(Search::choose({}, 1500));
  for (const auto& [name, rating] : {std::pair{"1.0Eve", 1500}, {"1.0Eve - ELO=", 1500}, {"1.0Eve - ELO=x", 1500}})
    EXPECT_EQ(Search::ratingOf(room(name)), rating) << name;
}

}  // namespace
