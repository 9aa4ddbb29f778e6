// The older set-up screen, by taps and keys.
#include "app/setup/select_players.h"

#include <gtest/gtest.h>

#include <set>

#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/seat_color.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/screens.h"
#include "net/online/custom_manager.h"
#include "presentation/god_frames.h"
#include "runtime/driver.h"
#include "runtime/local_post.h"
#include "runtime/widgets.h"
#include "scenes/god_selection.h"
#include "scenes/match_scene.h"
#include "scenes/select_players.h"

using namespace runtime;

namespace {

class SetUp : public testing::Test {
 protected:
  SetUp() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 5}) {
    WriteStartDefaults();
    WriteMatchDefaults();
    scenes::addMatchScene(app);
    scenes::addGodSelection(app);
    scenes::addSelectPlayers(app);
    app.addScene("MainMenu", [](App&) {});
    CreateLastingObjects(app);
  }
  void open(Mode mode, int players = 2) {
    setMode(mode);
    game.open("SelectPlayers");
    game.run(0.2);
    app.find("NumberOfPlayers")->get<DropDown>()->set(players - 2);
    game.run(0.2);
  }
  void press(std::string_view button) {
    ASSERT_TRUE(game.tap(button)) << button;
    game.run(0.3);
  }
  std::string textOf(std::string_view name) { return app.findHidden(name)->get<Text>()->text; }
  bool isSeen(std::string_view name) { return app.find(name) != nullptr; }
  GodCarousel& carousel() { return *app.findComponent<GodCarousel>(); }
  std::string chosenCard() { return carousel().card(carousel().chosen()).name(); }
  void tapCard(int card) {
    const auto corners = carousel().card(card).get<Box>()->corners();
    ASSERT_TRUE(game.tapAt((corners[0] + corners[2]) * 0.5f));
    game.run(0.3);
  }
  int firstSeenCard() {
    for (int i = 0; i < carousel().count(); ++i)
      if (carousel().card(i).active()) return i;
    return -1;
  }
  // All seats in play have a god, and they may meet.
  void checkDealt(int players) {
    std::vector<int> dealt;
    for (int seat = 1; seat <= players; ++seat) {
      const std::string label = textOf("Player" + std::to_string(seat));
      for (int card = 0; card < carousel().count(); ++card)
        if (label == "Player " + std::to_string(seat) + " (" + carousel().nameOf(card) + ")") dealt.push_back(card);
    }
    EXPECT_EQ(int(dealt.size()), players);
    EXPECT_FALSE(app.findComponent<SelectPlayers>()->CheckDuplicates(dealt));
    EXPECT_TRUE(isSeen("RandomGod")) << "the draft has ended";
  }

  LocalExchange exchange;
  Driver game;
  App& app = game.app();
};

TEST_F(SetUp, TwoSeatsStartTheirMatch) {
  setting::seat(0).godName = "PAN";
  setting::seat(1).godName = "";
  setMode(Mode::Campaign);  // what was played last
  open(Mode::OneDevice);
  app.find("Player1Name")->get<TextField>()->set("Ann");
  press("Player2CPU");
  press("Player2CPU");  // level 2
  press("Player2Color");
  press("Purple");
  press("Player2SelectGod");
  EXPECT_FALSE(isSeen("Start"));
  game.key("Right");
  game.run(1.5);
  EXPECT_EQ(app.find("Canvas")->child(std::size_t(0))->name(), "Background") << "it hides no card";
  const std::string card = chosenCard();
  EXPECT_NE(card, "Human");
  tapCard(carousel().chosen());
  EXPECT_EQ(textOf("Player2"), "Player 2 (" + card + ")");
  press("Start");
  game.run(2);
  EXPECT_EQ(app.sceneName(), "MenuMultiplayer");
  EXPECT_TRUE(setting::singleplayer());
  EXPECT_FALSE(setting::odyssey());
  const auto& players = GameManager::current()->m_Players;
  EXPECT_EQ(players[0].PlayerName, "Ann");
  EXPECT_EQ(players[0].GodName, God::Pan);
  EXPECT_EQ(setting::seat(1).cpu(), setting::Controller::CPU2);
  auto& worker = *app.createFrom(GameManager::current()->m_Pawn[0]).get<PawnManager>();
  worker.m_PlayerColor = players[1].PlayerColor;
  worker.begin();
  EXPECT_EQ(worker.object().getInChildren<MeshRenderer>()->material.groupColors, worker.MatPurple.groupColors);
}

// Each match deals him another god; the one before isn't his.
TEST_F(SetUp, ASeatLeftToChanceStaysSo) {
  open(Mode::OneDevice);
  app.find("Player1Name")->get<TextField>()->set("Ann");
  for (const char* seat : {"Player1GodChoice", "Player2GodChoice"}) press(seat);
  press("Start");
  game.run(2);
  ASSERT_EQ(app.sceneName(), "MenuMultiplayer");
  for (const int seat : {0, 1}) {
    const auto* frame = GodFrameController::of(seat);
    const int god = GodList().getID(setting::seat(seat).godName());
    ASSERT_NE(god, -1);
    EXPECT_EQ(frame->m_GodName->text, GodList().data[std::size_t(god)].shownName());
    EXPECT_TRUE(frame->m_GodImage->override) << "his medal";
  }
  open(Mode::OneDevice);
  EXPECT_EQ(textOf("Player1"), "Player 1");
  EXPECT_EQ(setting::seat(0).godName() + setting::seat(1).godName(), "");
}

TEST_F(SetUp, WhatCantStartSaysWhy) {
  open(Mode::OneDevice, 3);
  press("Start");
  EXPECT_EQ(textOf("GodSelected"), "Two players only");
  std::set<std::string> colors;
  for (const char* seat : {"Player1", "Player2", "Player3"})
    colors.insert(seatColorCode(app.find(seat)->get<Text>()->tint));
  EXPECT_EQ(colors.size(), 3u);
  app.find("NumberOfPlayers")->get<DropDown>()->set(0);
  game.run(0.1);
  EXPECT_EQ(textOf("GodSelected"), "");
  app.find("Player1Name")->get<TextField>()->set("Ann");
  setting::seat(0).godName = "CIRCE";
  press("Start");
  EXPECT_EQ(textOf("GodSelected"), "This god can't be played here");
  setting::seat(0).godName = "LIMUS";  // closes what Zeus builds under himself
  setting::seat(1).godName = "TERPSICHORE";
  press("Start");
  EXPECT_EQ(textOf("GodSelected"), "Gods are not compatible");
  EXPECT_EQ(app.sceneName(), "SelectPlayers");
}

// START says nothing there: what must change is marked until it has.
TEST_F(SetUp, WhatKeepsAMatchFromStartingIsMarked) {
  for (const int seat : {0, 1}) setting::seat(seat).godName = "PAN";
  open(Mode::OneDevice);
  const auto marks = [&] {
    std::string seen;
    for (const char* field : {"Player1Name/SameName", "Player2Name/SameName", "Player2Color/SameColor",
                              "Player1SelectGod/NoGod", "Player2SelectGod/NoGod"})
      if (app.find("Canvas")->child(field)->active()) seen += std::string(field) + " ";
    return seen;
  };
  const auto refusesFor = [&](const std::string& marked) {
    press("Start");
    EXPECT_EQ(app.sceneName(), "SelectPlayers");
    EXPECT_EQ(marks(), marked);
  };
  const auto type = [&](const char* field, const char* name) {
    press(field);
    for (int i = 0; i < 10; ++i) game.key("Backspace");
    game.type(name);
  };
  type("Player1Name", "Ann");
  type("Player2Name", "Ann");
  refusesFor("Player2Name/SameName ");
  press("Player2Color");
  press("Blue");
  refusesFor("Player2Name/SameName Player2Color/SameColor ");
  type("Player2Name", "Bob");
  press("Player2GodChoice");
  press("Player2GodChoice");
  refusesFor("Player2Color/SameColor Player2SelectGod/NoGod ");
  press("Player2Color");
  press("Pink");
  press("Player2GodChoice");
  EXPECT_EQ(marks(), "");
  press("Start");
  game.run(2);
  EXPECT_EQ(app.sceneName(), "MenuMultiplayer");
}

TEST_F(SetUp, ASwipeTurnsAndChoosesNothing) {
  setting::seat(0).godName = "";
  open(Mode::OneDevice);
  press("Player1SelectGod");
  EXPECT_EQ(carousel().chosen(), 0);
  game.drag({1300, 400}, {820, 400});  // two eighths of the screen
  game.run(1.5);
  EXPECT_EQ(carousel().chosen(), 2);
  EXPECT_FALSE(isSeen("Start")) << "the carousel is still open";
}

TEST_F(SetUp, EveryDraftDealsGodsThatMayMeet) {
  for (const int players : {2, 3}) {
    open(Mode::Companion, players);
    press("RandomGod");
    EXPECT_FALSE(isSeen("RandomGod"));
    game.run(5.0 * players);
    checkDealt(players);

    press("SecretSelection");
    for (int player = 0; player < players; ++player) {
      game.tapAt({960, 700});
      game.run(8);
      tapCard(firstSeenCard());
    }
    checkDealt(players);

    press("IcutYouChoose");
    game.tapAt({960, 700});
    game.run(0.5);
    for (int picks = 0; picks < 40 && !textOf("GodSelected").ends_with("select the God."); ++picks) {
      tapCard(carousel().chosen());
      game.run(1.2);
      if (textOf("GodSelected").ends_with("select the God.")) break;
      game.key("Right");
      game.run(1.2);
      game.run(0.1);
    }
    for (int player = 1; player < players; ++player) tapCard(firstSeenCard());
    game.run(1.5);
    checkDealt(players);
  }
}

TEST_F(SetUp, ACardThatIsCutTurnsAway) {
  open(Mode::Companion);
  press("IcutYouChoose");
  game.tapAt({960, 700});
  game.run(0.3);
  EXPECT_EQ(textOf("Player1"), "Player 1, tap 2 cards");
  game.key("Right");
  game.run(1.2);
  const Object& taken = carousel().card(1);
  const float face = taken.localScale().x;
  tapCard(1);
  EXPECT_LT(taken.localScale().x, 0.8f * face);
  EXPECT_EQ(textOf("Player1"), "Player 1, tap one more card");
  game.run(1);
  EXPECT_EQ(carousel().chosen(), 0);
  game.key("Right");
  game.run(1.2);
  tapCard(1);
  EXPECT_EQ(textOf("GodSelected"), "You have taken this card");
}

// Whoever has opened one by mistake, or lacks a third player, isn't caught in it.
TEST_F(SetUp, TheWayBackLeadsOutOfWhatIsOpen) {
  setting::seat(0).godName = "PAN";
  for (const char* button : {"Player1SelectGod", "RandomGod", "SecretSelection", "IcutYouChoose", "ScrollGod"}) {
    open(button == std::string_view("Player1SelectGod") ? Mode::OneDevice : Mode::Companion);
    press(button);
    game.run(1.5);
    game.key("Escape");
    game.run(5);
    EXPECT_TRUE(isSeen("Start") || isSeen("RandomGod")) << button;
    EXPECT_EQ(firstSeenCard(), -1) << button;
    EXPECT_EQ(textOf("GodSelected"), "") << button;
    EXPECT_EQ(setting::seat(0).godName(), "PAN");
    game.key("Escape");
    game.run(0.2);
    EXPECT_EQ(app.sceneName(), "MainMenu") << button;
  }
}

TEST_F(SetUp, TheOthersShowAndClear) {
  open(Mode::Companion);
  press("ScrollGod");
  EXPECT_FALSE(textOf("GodSelectedDescription").empty());
  press("ScrollGod");
  EXPECT_TRUE(isSeen("RandomGod"));
  press("EliminationDraft");
  EXPECT_FALSE(isSeen("RandomGod"));
  press("Back");
  EXPECT_EQ(app.sceneName(), "MainMenu");
}

TEST_F(SetUp, RoomsAreListedBySize) {
  setting::room(1).name = "Bob - 3 players - ELO=1500";
  setting::room(3).name = "Eve - 2 players - ELO=1500";
  open(Mode::Online);
  EXPECT_FALSE(isSeen("Start"));
  EXPECT_EQ(app.find("RoomList")->get<DropDown>()->options, std::vector<std::string>{"Eve - 2 players - ELO=1500"});
  press("JoinRoom");
  EXPECT_EQ(textOf("GodSelected"), "Online play needs a server.");
}

TEST_F(SetUp, OneOpensARoomAndTheOtherOneFindsIt) {
  exchange.put("rooms/eve", OnlineRoom{"eve", "Eve - 2 players - ELO=1550", 77, 1, 2}.text());
  app.post = exchange.connect(app, "ann");
  open(Mode::Online);
  app.find("Player1Name")->get<TextField>()->set("Ann");
  press("GetRoom");
  ASSERT_TRUE(game.runUntil([&] { return app.sceneName() == "SelectPlayers" && isSeen("RoomList"); }, 10));
  game.run(0.3);
  EXPECT_EQ(app.find("RoomList")->get<DropDown>()->options, std::vector<std::string>{"Eve - 2 players - ELO=1550"});
  std::string asked;
  const auto eve = exchange.connect(app, "eve");
  eve->arrived.add(this, [&](const Letter& letter) { asked = letter.from + " " + letter.topic; });
  press("JoinRoom");
  game.runUntil(
      [&] {
        eve->deliver();
        return !asked.empty();
      },
      5);
  EXPECT_EQ(asked, "ann join");
  setting::stopServer = setting::Stop::Stop;
  game.run(0.5);

  open(Mode::Online);
  press("CreateRoom");
  ASSERT_TRUE(game.runUntil([&] { return exchange.shelves.contains("rooms/ann"); }, 5));
  EXPECT_TRUE(exchange.shelves["rooms/ann"].starts_with("ann - 2 players - ELO=1500")) << "the account's name counts";
}

}  // namespace
