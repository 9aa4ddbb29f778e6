// Whole games: recorded ones, which hold every list and text of every power, and random ones between all powers that
// players can choose.
#include <cstdlib>
#include <fstream>
#include <map>

#include "engine/rules/selection/power_selection.h"
#include "tests/engine/rules/table.h"

namespace kelvarion {
namespace {

constexpr char kFile[] = PROJECT_FOLDER "/tests/engine/rules/recorded_games.txt";

std::string describe(KelvarionGame& game) {
  std::string text =
      std::to_string(game.mover) + "\t" + std::string(phase(game.state).StateName) + "\t" + game.stateDescription();
  for (const std::string& action : legal(game)) text += "\t" + action;
  return text;
}

struct Replay {
  std::string line, difference;
};

// A recorded game is a line: both powers, the winner, and of each position the index of the action that was played and
// twelve bits of a checksum over all texts up to there. It is played again with the same choices, as long as there are
// so many.
Replay playAgain(const std::string& recorded) {
  constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  std::istringstream words(recorded);
  std::string power1, power2, winner, before, now, difference;
  words >> power1 >> power2 >> winner >> before;
  KelvarionGame game = newGame({power1, power2});
  uint32_t checksum = 2166136261;
  while (!game.isTerminal()) {
    const std::string position = describe(game);
    for (const char c : position) checksum = (checksum ^ static_cast<unsigned char>(c)) * 16777619;
    int played = now.size() < before.size() ? static_cast<int>(DIGITS.find(before[now.size()])) : 0;
    if (played >= game.numActions()) played = 0;
    now += {DIGITS[static_cast<std::size_t>(played)], DIGITS[checksum >> 26], DIGITS[checksum >> 20 & 63]};
    if (difference.empty() && !before.starts_with(now)) difference = position;
    game.applyNthAction(played);
  }
  return {power1 + " " + power2 + " " + std::to_string(game.winner) + " " + now, difference};
}

TEST(Games, RecordedOnesAreReproduced) {
  std::ifstream file(kFile);
  std::string all;
  int games = 0;
  for (std::string line; std::getline(file, line); ++games) {
    const Replay now = playAgain(line);
    EXPECT_TRUE(now.line == line) << line.substr(0, 40) << "… differs: " << now.difference << '\n' << howToRenew();
    all += now.line + "\n";
  }
  EXPECT_GT(games, 300);
  if (getenv("RENEW")) std::ofstream(kFile) << all;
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
