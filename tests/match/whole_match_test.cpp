// Whole matches, from the first worker to the end menu and the rematch.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <sstream>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/version.h"
#include "match/loop/ribbon.h"
#include "match/services/end_game_menus.h"
#include "runtime/store.h"
#include "runtime/widgets.h"
#include "tap_player.h"
#include "tests/failing_system.h"

namespace {

std::vector<std::string> words(const std::string& text) {
  std::istringstream in(text);
  return {std::istream_iterator<std::string>(in), {}};
}

// The first player wins.
const char* const kPlacement = "e5 a4 d2 d1";
const char* const kPlay =
    "a4->a3 Tile-a2 d1->e1 Tile-e2 a3->a2 Tile-b1 d2->c1 Tile-b1 a2->b1 Tile-a2 c1->b2 Tile-a2 b1->a2";

class Whole {
 public:
  explicit Whole(MatchTable& played) : table(played) {}

  void play(const std::string& actions) {
    for (const std::string& action : words(actions)) {
      ASSERT_TRUE(table.rest()) << action;
      ASSERT_EQ(table.gm->differenceFromEngine(), "") << action;
      TapPlayer(table).play(action);
      ASSERT_EQ(table.gm->lastAction(), action);
    }
  }
  void press(runtime::Object& button) {
    ASSERT_TRUE(button.active());
    button.get<runtime::Button>()->pressed();
  }
  void pressHourglass(int side) { press(*table.app.find("Hourglass" + std::to_string(side + 1))); }

  GameEndMenu* endMenu() { return table.app.findComponent<GameEndMenu>(); }
  // The menus that stand at the end: there is to be one.
  std::string endMenus() {
    std::string found;
    for (const char* menu : {"GameEnd_VictoryPrefab", "GameEnd_DefeatPrefab", "GameEnd_VictoryPrefabNoButtons",
                             "GameEnd_DefeatPrefabNoButtons"})
      for (const runtime::Object* o : table.app.find("Canvas")->children())
        if (o->name() == std::string(menu) + "(Clone)") found += menu;
    return found;
  }

  MatchTable& table;
};

// Without what the music adds in its own time.
std::vector<std::string> linesOf(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  std::vector<std::string> lines;
  for (std::string line; std::getline(in, line);) {
    EXPECT_TRUE(line.ends_with("\r")) << line;
    line.pop_back();
    if (!line.starts_with("Music Level")) lines.push_back(line);
  }
  return lines;
}

const char* const kDashes = "------------------------------------------------";

std::vector<std::string> logOf(const GameManager& gm, std::initializer_list<const char*> body) {
  const std::string engine = api::JavaApiImpl::getVersion();
  std::vector<std::string> lines{
      kDashes,
      "---GAME START-----------------------------------",
      kDashes,
      kDashes,
      "---Player 1 = Human (Human)---------------------",
      "---Player 2 = Human (Human)---------------------",
      kDashes,
      "OrvuD-" + engine + " - Started for DESKTOP - Seed = " + gm.api().initialState->gettheSeed() + " Benchmark = -1",
      kDashes,
      ("---Version = " + std::string(kVersion) + kDashes).substr(0, 48),
      ("---ORVU = " + engine + kDashes).substr(0, 48),
      "---PASS AND PLAY--------------------------------",
      kDashes,
      "Game will be logged in: " + gm.fileName,
  };
  lines.insert(lines.end(), body.begin(), body.end());
  return lines;
}

TEST(WholeMatch, BetweenTwoPeople) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "whole-match-test";
  std::filesystem::remove_all(folder);
  MatchTable table({}, {}, 1, folder.string());
  GameManager& gm = *table.gm;
  Whole match(table);

  // The second player thinks better of where his workers stand.
  match.play("e5 a4 d3");
  match.pressHourglass(1);
  match.play("d2 d1");
  // And the first one of his first turn, while the hourglass counts.
  match.play("a4->a3 Tile-a4");
  table.frames(10);
  EXPECT_TRUE(gm.CountDownStarted);
  match.pressHourglass(0);
  match.play(kPlay);

  table.frames(200);
  EXPECT_TRUE(gm.m_Players[0].isWinner);
  EXPECT_FALSE(gm.m_Players[1].isWinner);
  EXPECT_EQ(match.endMenus(), "GameEnd_VictoryPrefab");
  EXPECT_EQ(linesOf(gm.fileName), logOf(gm, {"Human - PlacePawn=e5 (Black (Man)  to add a Worker)",
                                             "Human - PlacePawn=a4 (Red (Man)  to add a Worker)",
                                             "Human - PlacePawn=d3 (Red (Man)  to add a Worker)",
                                             "Reset Invoked - Point 3.2 False",
                                             "Reset Start",
                                             "Human - Undo (Red (Man)  to add a Worker)",
                                             "Reset End",
                                             "Human - PlacePawn=d2 (Red (Man)  to add a Worker)",
                                             "Human - PlacePawn=d1 (Black (Man)  to move)",
                                             "Human - Move=a4->a3 (Black (Man)  to build a block or dome)",
                                             "Human - Build=Tile-a4 (Red (Man)  to move)",
                                             "Reset Invoked - Point 3.1 False",
                                             "Reset Start",
                                             "Human - Undo (Black (Man)  to move)",
                                             "Reset End",
                                             "Human - Move=a4->a3 (Black (Man)  to build a block or dome)",
                                             "Human - Build=Tile-a2 (Red (Man)  to move)",
                                             "Human - Move=d1->e1 (Red (Man)  to build a block or dome)",
                                             "Human - Build=Tile-e2 (Black (Man)  to move)",
                                             "Human - Move=a3->a2 (Black (Man)  to build a block or dome)",
                                             "Human - Build=Tile-b1 (Red (Man)  to move)",
                                             "Human - Move=d2->c1 (Red (Man)  to build a block or dome)",
                                             "Human - Build=Tile-b1 (Black (Man)  to move)",
                                             "Human - Move=a2->b1 (Black (Man)  to build a block or dome)",
                                             "Human - Build=Tile-a2 (Red (Man)  to move)",
                                             "Human - Move=c1->b2 (Red (Man)  to build a block or dome)",
                                             "Human - Build=Tile-a2 (Black (Man)  to move)",
                                             "Human - Move=b1->a2 (Black (Man) won)"}));

  // Another one on the same board starts from nothing, and ends as well.
  const std::string firstLog = gm.fileName;
  match.press(*match.endMenu()->object().child("Replay"));
  table.frames(60);
  EXPECT_EQ(match.endMenus(), "");
  EXPECT_NE(gm.fileName, firstLog);
  EXPECT_FALSE(gm.GameEnd || gm.winner() != -1);
  EXPECT_EQ(gm.api().history.size(), 0u);
  EXPECT_TRUE(table.app.allByTag("Building").empty());
  match.play(std::string(kPlacement) + " " + kPlay);
  table.frames(200);
  EXPECT_EQ(match.endMenus(), "GameEnd_VictoryPrefab");
  std::filesystem::remove_all(folder);
}

// --- Computers

// Plays on, for people at random, until the match is over. The board is the engine's after every turn.
void finish(MatchTable& table, unsigned seed = 1) {
  GameManager& gm = *table.gm;
  std::mt19937 chance(seed);
  int turn = -1;
  for (int i = 0; i < 100'000 && !gm.GameEnd; ++i) {
    table.frames();
    if (gm.GameEnd) break;  // who could do nothing more has been taken off the board, not out of the engine
    if (gm.TurnNumber != turn && !gm.stepUnderWay()) {
      turn = gm.TurnNumber;
      ASSERT_EQ(gm.differenceFromEngine(), "") << "turn " << turn;
    }
    if (gm.isRealComputer(gm.mover())) {
      table.letThink();
      continue;
    }
    ASSERT_TRUE(table.rest());
    if (gm.GameEnd || gm.isRealComputer(gm.mover())) continue;
    const LegalActions& legal = gm.legal();
    if (legal.onlyResign())
      gm.ResetGame();
    else
      TapPlayer(table).play(legal.begin()[std::ptrdiff_t(chance() % legal.size())]);
  }
  ASSERT_TRUE(gm.GameEnd) << "turn " << turn << ": " << gm.legal().description;
  table.frames(200);
}

class EveryLevel : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(WholeMatch, EveryLevel, testing::Values("CPU1", "CPU2", "CPU3", "CPU4", "CPU5"),
                         [](const auto& level) { return std::string(level.param); });

TEST_P(EveryLevel, AgainstAPerson) {
  for (const bool first : {true, false}) {
    const Chair computer{God::Mortal, GetParam()};
    MatchTable table(first ? computer : Chair{}, first ? Chair{} : computer);
    table.hurryComputers();
    finish(table);
    const int winner = table.gm->legal().winner;
    EXPECT_TRUE(table.gm->m_Players[std::size_t(winner)].isWinner);
    const bool computerWon = (winner == 0) == first;
    EXPECT_EQ(Whole(table).endMenus(), computerWon ? "GameEnd_DefeatPrefab" : "GameEnd_VictoryPrefab");
    EXPECT_TRUE(ResultWords(*table.gm).starts_with(computerWon ? "The computer wins: " : "You win: "));
  }
}

TEST_P(EveryLevel, AgainstItself) {
  MatchTable table({God::Mortal, GetParam()}, {God::Mortal, GetParam()});
  table.hurryComputers();
  finish(table);
  EXPECT_TRUE(table.gm->m_Players[std::size_t(table.gm->legal().winner)].isWinner);
  EXPECT_EQ(Whole(table).endMenus(), "GameEnd_VictoryPrefab");
}

// However much is in motion, another match starts from nothing.
TEST(WholeMatch, NeedsNoThread) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "threadless-match-test";
  std::filesystem::remove_all(folder);
  const NoThreads system;
  MatchTable table({}, {}, 1, folder.string());
  Whole match(table);
  match.play(kPlacement);
  match.play(kPlay);
  table.frames(200);
  EXPECT_TRUE(table.gm->m_Players[0].isWinner);
  EXPECT_GT(system.refused(), 0);
  EXPECT_EQ(runtime::Store(folder / "settings").text("LogName"), table.gm->fileName) << "saved while it ran";
  std::filesystem::remove_all(folder);
}

TEST(WholeMatch, BeginsWhateverBecameOfTheLogs) {
  namespace fs = std::filesystem;
  const fs::path folder = testing::TempDir() + "match-log" + std::to_string(getpid()), away = folder.string() + ".away";
  fs::create_directories(folder);
  for (int i = 0; i < 60; ++i) {  // written before the clock was set back
    const fs::path later = folder / ("Log-2999" + std::to_string(i) + ".txt");
    std::ofstream(later) << "a match";
    fs::last_write_time(later, fs::file_time_type::clock::now() + std::chrono::hours(1));
  }
  {
    MatchTable table({}, {}, 1, folder.string());
    EXPECT_TRUE(fs::exists(table.gm->fileName));

    table.app.store().save();  // so that nothing is being written now
    fs::rename(folder, away);
    fs::create_symlink(folder, folder);  // nobody can enter it, not even root
    table.open();
    TapPlayer(table).play("a1");
    EXPECT_EQ(table.gm->api().history.size(), 1u);
    table.app.store().save();
    fs::remove(folder);
    fs::rename(away, folder);
  }
  fs::remove_all(folder);
}

TEST(WholeMatch, IsLeftAtAnyMoment) {
  MatchTable table({God::Scylla}, {God::Harpies});
  std::mt19937 chance(1);
  for (int match = 0; match < 60; ++match) {
    SCOPED_TRACE(match);
    GameManager& gm = *table.gm;
    ASSERT_EQ(gm.api().history.size(), 0u);
    for (std::size_t left = 1 + chance() % 12; left > 0 && !gm.GameEnd; --left) {
      ASSERT_TRUE(table.rest());
      ASSERT_EQ(gm.differenceFromEngine(), "");
      const LegalActions& legal = gm.legal();
      const Action next = legal.begin()[std::ptrdiff_t(chance() % legal.size())];
      if (next.is(ActionKind::Resign)) break;
      if (left > 1)
        TapPlayer(table).play(next);
      else
        for (const Square s : {next.from, next.to})
          if (s.set()) table.tap(s), table.frames();
    }
    table.frames(int(chance() % 40));
    table.open();
  }
}

}  // namespace
