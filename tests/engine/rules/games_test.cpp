// Whole games: recorded ones, which hold every list and text of every power, and random ones between all powers that
// players can choose.
#include <fstream>
#include <map>

#include "engine/rules/selection/power_selection.h"
#include "tests/engine/rules/table.h"

namespace kelvarion {
namespace {

// compact_games.py tells the format.
class Recording {
 public:
  explicit Recording(std::istream& line) { line >> power1 >> power2 >> winner >> positions_; }

  std::string power1, power2;
  int winner = 0;
  int size() const { return static_cast<int>(positions_.size()) / 3; }
  int played(int i) const { return digit(3 * i); }
  uint32_t checksum(int i) const { return static_cast<uint32_t>(digit(3 * i + 1) << 6 | digit(3 * i + 2)); }

 private:
  int digit(int i) const {
    constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    return static_cast<int>(DIGITS.find(positions_.at(i)));
  }
  std::string positions_;
};

std::string describe(KelvarionGame& game) {
  std::string text =
      std::to_string(game.mover) + "\t" + std::string(phase(game.state).StateName) + "\t" + game.stateDescription();
  for (const std::string& action : legal(game)) text += "\t" + action;
  return text;
}

TEST(Games, RecordedOnesAreReproduced) {
  std::ifstream file(PROJECT_FOLDER "/tests/engine/rules/recorded_games.txt");
  int games = 0;
  for (std::string line; std::getline(file, line); ++games) {
    std::istringstream stream(line);
    const Recording recorded(stream);
    KelvarionGame game = newGame({recorded.power1, recorded.power2});
    uint32_t checksum = 2166136261;
    for (int i = 0; i < recorded.size(); ++i) {
      const std::string position = describe(game);
      for (const char c : position) checksum = (checksum ^ static_cast<unsigned char>(c)) * 16777619;
      ASSERT_EQ(checksum >> 20, recorded.checksum(i))
          << recorded.power1 << "-" << recorded.power2 << ", position " << i + 1 << " differs: " << position;
      game.applyNthAction(recorded.played(i));
    }
    EXPECT_TRUE(game.isTerminal());
    EXPECT_EQ(game.winner, recorded.winner) << recorded.power1 << "-" << recorded.power2;
  }
  EXPECT_GT(games, 300);
}

// The same words and masks must tell the same story.
void checkBoard(const KelvarionGame& game) {
  std::map<int, std::pair<int, int>> workers;
  for (int player = 1; player <= game.numPlayers; ++player) {
    for (int i = 0; i < MAX_WORKERS; ++i) {
      if (const int cell = game.pieces[player][i]; cell >= 0) workers[cell] = {player, i};
    }
  }
  int towers = 0;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    const uint32_t word = game.board[cell];
    const auto worker = workers.contains(cell) ? workers[cell] : std::pair(0, 0);
    ASSERT_EQ(std::pair(Owner(word), pieceIdx(word)), worker) << cellName(cell);
    ASSERT_EQ(game.occupied >> cell & 1, Owner(word) != 0) << cellName(cell);
    ASSERT_TRUE(Owner(word) != 0 || !(Flags(word) & M_WORKER_FLAGS)) << cellName(cell);
    for (int bit = 0; bit < 3; ++bit) ASSERT_EQ(game.heightBits[bit] >> cell & 1, word >> bit & 1) << cellName(cell);
    towers += Height(word) == 7;
  }
  ASSERT_EQ(game.completeTowerCount, towers);
}

// Marks that mean nothing to anybody here, but are reason enough to look at every square: the list must be the same.
void checkSlowRoad(KelvarionGame& game) {
  KelvarionGame slow = game;
  slow.playerStateFlags[0] |= F_CHARYBDIS;
  slow.marked = (1u << BOARD_SIZE) - 1;
  const ActionList& expected = slow.generateActions();
  ASSERT_EQ(game.numActions(), expected.size());
  ASSERT_EQ(game.countActions(), expected.size());
  for (int i = 0; i < expected.size(); ++i) {
    ASSERT_EQ(game.actionDescription(i), slow.actionDescription(i));
    ASSERT_EQ(game.actionHash(i), expected[i].hash);
    ASSERT_EQ(game.generateActions()[i].nextState, expected[i].nextState);
  }
}

void playRandomly(KelvarionGame game, orvu::Random& random) {
  std::string played;
  while (!game.isTerminal()) {
    const int n = random.next(game.numActions());
    played += " " + game.actionDescription(n);
    SCOPED_TRACE(game.getInitialStateDescription() + played);
    checkSlowRoad(game);
    game.applyNthAction(n);
    checkBoard(game);
    if (testing::Test::HasFatalFailure()) return;
  }
  EXPECT_TRUE(game.winner > 0 || game.histCount == KelvarionGame::MAX_MOVES)
      << game.getInitialStateDescription() << played;
}

TEST(Games, AllPairsThatPlayersCanChoosePlayToTheEnd) {
  orvu::Random random(1);
  const Texts names = KelvarionPowerSelection::powerList("SHOWABLE");
  for (const std::string& first : names) {
    for (const std::string& second : names) {
      KelvarionGame game = newGame({first, second});
      if (game.winner == 0) playRandomly(game, random);
      if (HasFatalFailure()) return;
    }
  }
}

// Those that no screen offers, and three players, may surprise a player, but not the program.
TEST(Games, AllPowersPlayAmongThree) {
  orvu::Random random(2);
  for (int i = 0; i < 2 * POWER_COUNT; ++i) {
    auto any = [&] { return std::string(POWER_TABLE[random.next(POWER_COUNT)].name); };
    KelvarionGame game = newGame({std::string(POWER_TABLE[i / 2].name), any(), any()});
    if (game.winner == 0) playRandomly(game, random);
    if (HasFatalFailure()) return;
  }
}

}  // namespace
}  // namespace kelvarion
