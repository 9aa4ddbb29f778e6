// The developers' test board, used as a developer does: he types a position and presses its buttons.
#include "scenes/test_board.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string_view>

#include "match/catalogue/settings.h"
#include "match/model/computer_player.h"
#include "runtime/driver.h"
#include "runtime/widgets.h"
#include "scenes/match_scene.h"
#include "tools/dev/panel/test_panel.h"

using namespace runtime;

namespace {

class TestBoard : public testing::Test {
 protected:
  TestBoard() : game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3}) {
    scenes::addMatchScene(game.app());
    scenes::addTestBoard(game.app());
    game.open("MenuMultiplayer2");
    game.run(0.1);
  }
  template <class T>
  T& widget(const std::string& name) {
    return *game.app().find("Canvas")->child(name)->get<T>();
  }
  void type(std::string_view rows) {
    int cell = 0;
    for (const char c : rows)
      if (c != ' ') widget<TextField>("InputField" + std::to_string(++cell)).set(std::string(1, c));
  }
  std::string board() {
    std::string text;
    for (int cell = 1; cell <= 25; ++cell) text += widget<TextField>("InputField" + std::to_string(cell)).value()[0];
    return text;
  }
  void press(const std::string& name) {
    ASSERT_TRUE(game.tap(name)) << name;
    game.run(0.05);
  }
  void choose(int player, const std::string& god) {
    auto& list = widget<DropDown>("AIGod" + std::to_string(player));
    list.set(int(std::ranges::find(list.options, god) - list.options.begin()));
    game.run(0.05);
  }
  std::string words(const std::string& name) { return widget<Text>(name).text; }
  std::string value(const std::string& name) { return widget<TextField>(name).value(); }

  Driver game;
};

// Blocks and domes on a board; a worker stands on some.
int pieces(std::string_view board) {
  int sum = 0;
  for (const char c : board) sum += c >= 'Q' ? c - 'Q' : c >= 'A' ? c - 'A' : c - '0';
  return sum;
}

TEST_F(TestBoard, PlaysAWholeMatchAgainstItself) {
  type("00000 0A0Q0 00000 0Q0A0 00000");
  int turns = 0;
  while (words("Winner").empty()) {
    const int before = pieces(board());
    press("CalculateMove");
    ASSERT_LT(++turns, 100);
    if (words("Winner").empty()) EXPECT_EQ(pieces(board()), before + 1) << board();
    EXPECT_EQ(std::ranges::count_if(board(), [](char c) { return c >= 'A'; }), 4) << board();
    EXPECT_EQ(value("ActivePlayer"), std::to_string(turns % 2));
  }
  EXPECT_EQ(words("TurnNumber"), "Just Played Turn " + std::to_string(turns) + " God=Human");
  EXPECT_FALSE(widget<Button>("CalculateMove").interactable);
  EXPECT_EQ(words("Winner"), turns % 2 == 1 ? "Player 1 is Winner" : "Player 2 is Winner");
  EXPECT_NE(board().find_first_of("DT"), std::string::npos) << "somebody stands on the third level: " << board();

  press("Reset");
  EXPECT_EQ(words("Winner"), "");
  EXPECT_EQ(board(), std::string(25, '0'));
}

TEST_F(TestBoard, ChangesNothingWhenAFieldMakesNoSense) {
  type("00000 0A0Q0 00000 0Q0A0 00000");
  const std::string before = board();
  for (const auto& [field, text] : {std::pair{"ActivePlayer", "7"}, {"ActivePlayer", ""}, {"AILevel", "high"}}) {
    widget<TextField>("ActivePlayer").set("0");
    widget<TextField>(field).set(text);
    press("CalculateMove");
    EXPECT_EQ(board(), before) << field << "=" << text;
    EXPECT_EQ(words("TurnNumber"), "Turn 0");
    EXPECT_TRUE(words("Actions").ends_with("not \"" + std::string(text) + "\"")) << words("Actions");
  }
}

TEST_F(TestBoard, ShowsWhatAGodNeeds) {
  choose(1, "Aeolus");
  EXPECT_TRUE(game.app().findByTag("WindToken"));
  EXPECT_TRUE(widget<Slider>("AeolusWind").object().active());
  widget<Slider>("AeolusWind").set(4);
  EXPECT_NEAR(game.app().findByTag("WindToken")->localAngles().y, 112.5f, 0.01f);
  choose(2, "Aeolus");
  choose(1, "Human");
  EXPECT_EQ(game.app().allByTag("WindToken").size(), 1u);
  choose(2, "Clio");
  EXPECT_FALSE(game.app().findByTag("WindToken"));
  EXPECT_FALSE(widget<Slider>("AeolusWind").object().active());
  EXPECT_TRUE(widget<Slider>("ClioBuild").object().active());
}

TEST_F(TestBoard, TodaysEngineAnswersInItsOwnWords) {
  computersHurry = true;
  widget<TextField>("AILevel").set("CPU3");
  choose(1, "Hermes");
  choose(2, "Bia");  // who begins a match, and places her workers at the edge
  type("00000 0AR00 00340 056QA 00000");
  press("Score");
  press("CalculateMove");
  EXPECT_EQ(value("Result"), "") << "it was the position's before";
  EXPECT_NE(words("Actions").find("->"), std::string::npos) << words("Actions");
  EXPECT_EQ(value("ActivePlayer"), "1");
  widget<TextField>("InputField1").set("A");
  press("CalculateMove");
  EXPECT_EQ(words("Actions"), "Hermes has 2 Workers at most");

  press("Reset");
  widget<TextField>("AILevel").set("CPU1");
  choose(1, "Pan");
  widget<TextField>("ActivePlayer").set("1");
  type("00000 0C300 00000 0R2Q0 00000");  // one step, and he has won
  widget<TextField>("InputField18").set("S"), widget<TextField>("InputField17").set("3");
  press("CalculateMove");
  EXPECT_EQ(words("Winner"), "Player 2 is Winner") << words("Actions");

  for (const std::string& god : std::vector(widget<DropDown>("AIGod1").options)) {
    press("Reset");
    widget<TextField>("AILevel").set("CPU2");
    choose(1, god);
    choose(2, "Human");
    type("01200 0A1Q0 02110 0Q0A0 00100");
    press("CalculateMove");
    EXPECT_EQ(value("ActivePlayer"), "1") << god << ": " << words("Actions");
  }
}

// Also with workers that a power has placed.
TEST_F(TestBoard, TodaysEngineGoesOnFromWhatItHasMade) {
  computersHurry = true;
  for (const char* god : {"Jason", "Gaea"}) {
    press("Reset");
    widget<TextField>("AILevel").set("CPU1");
    choose(1, god);
    type("AA000 0A0Q0 00000 0Q000 00000");
    int turns = 0;
    for (; words("Winner").empty() && turns < 60; ++turns) {
      press("CalculateMove");
      ASSERT_EQ(value("ActivePlayer"), turns % 2 ? "0" : "1") << god << ": " << words("Actions");
    }
    EXPECT_GT(turns, 1) << god;
  }
  press("Reset");
  widget<TextField>("AILevel").set("CPU1");
  choose(1, "Jason");
  type("AAAA0 00000 00000 0Q0Q0 00000");
  press("CalculateMove");
  EXPECT_EQ(words("Actions"), "Jason has 3 Workers at most");
}

TEST_F(TestBoard, WalksUpTheStairThatItFinds) {
  type("00023 00001 A1001 01111 0000Q");
  press("Climb3");
  game.run(0.6);
  press("Climb3");  // he goes on from there
  game.run(10);
  EXPECT_EQ(board()[4], 'D') << board();
  press("Score");
  EXPECT_FALSE(value("Result").empty());
}

TEST_F(TestBoard, ShowsThePositionOnTheIsland) {
  type("40000 0B000 00600 00000 0000T");
  widget<TextField>("InputField5").set("01!");  // as one types it, behind the "0"
  game.run(0.1);
  App& app = game.app();
  EXPECT_EQ(app.allByTag("Building").size(), 4u + 1 + 2 + 3 + 1);
  EXPECT_EQ(app.allByTag("WhirpoolToken").size(), 1u);
  EXPECT_GT(app.findByTag("Pawn-1-0")->position().y, app.findByTag("Pawn-0-0")->position().y);
  press("Leave");
  EXPECT_EQ(setting::stopServer(), setting::Stop::Stopped);
}

TEST_F(TestBoard, ADomeBringsGaeaAnotherWorker) {
  choose(1, "Human");
  choose(2, "Gaea");
  type("00000 00000 0AS30 00000 Q0000");  // who doesn't close the tower has lost
  press("CalculateMove");
  EXPECT_EQ(words("Winner"), "");
  EXPECT_EQ(std::ranges::count_if(board(), [](char c) { return c >= 'Q'; }), 3) << board();
  EXPECT_EQ(widget<Slider>("GaeaPawn").value(), 3);
}

TEST_F(TestBoard, PlaysOnWhateverTheGodsDoToWorkersAndTurns) {
  constexpr const char* kPairs[][2] = {
      {"Harpies", "Aeolus"}, {"Chaos", "Circe"}, {"Dionysus", "Clio"}, {"Bia", "Gaea"}, {"Prometheus", "Eros"}};
  for (const auto& [first, second] : kPairs) {
    press("Reset");
    choose(1, first);
    choose(2, second);
    type("01200 0A1Q0 02110 0Q0A0 00100");
    for (int turns = 0; words("Winner").empty() && turns < 80; ++turns) press("CalculateMove");
    EXPECT_NE(words("Winner"), "") << first << " and " << second << ": " << board();
  }
}

}  // namespace
