/*
 * Checks the earlier search against a second, slower version of the rules. Plain makes a new board
 * for each step and tries them all, borrowing from Search only the judgement at the last level, so
 * its value is the one each search mode has to find. A turn is two steps here, a move and then a
 * build by the same worker, and depth counts steps. The other tests look at parts of Search:
 * taking steps back together with the key, the order of steps, the judgement itself, and what is
 * left when time runs out.
 */
#include "legacy/ai/search/search.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <random>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

using namespace legacy;

namespace {

constexpr SearchMode kModes[] = {SearchMode::AlphaBeta,
                                 SearchMode::NegaMax,
                                 SearchMode::PVS,
                                 SearchMode::AlphaBetaSSS,
                                 SearchMode::IterativeDeepening,
                                 SearchMode::IterativeDeepening2};

// Reads what PrintBoard writes.
Kelvarion boardOf(std::string_view text, int activeplayer = 0) {
  // A digit is a height, a letter a worker and the height beneath him: A, B, C for the first
  // player on 0, 1, 2, and Q, R, S for the second. The text must hold kSquares characters.
  Kelvarion game;
  game.activeplayer = activeplayer;
  game.Player.resize(2);
  for (int square = 0; square < kSquares; ++square) {
    const auto [x, z] = Deserialize(square);
    const char letter = text[square];
    const bool worker = letter >= 'A';
    const int player = letter >= 'Q';
    game.Board[x][z] = worker ? letter - (player ? 'Q' : 'A') : letter - '0';
    game.Occupied[x][z] = worker;
    if (worker) game.Player[player].Pawn.push_back({x, z});
  }
  return game;
}

// A position in the middle of a game. On a cramped one there are few steps, so that one can look far ahead.
Kelvarion randomPosition(std::mt19937& random, bool cramped) {
  std::string text;
  // Each character is equally likely, so about 8 of 13 squares are domes on a cramped board and 2
  // of 13 on the other, before the workers are set.
  const std::string_view heights = cramped ? "0112344444444" : "0001112223344";
  for (int square = 0; square < kSquares; ++square) text += heights[random() % heights.size()];
  const std::string_view workers = random() % 4 ? "AAQQ" : "AQ";
  std::vector<int> squares(kSquares);
  for (int square = 0; square < kSquares; ++square) squares[square] = square;
  std::shuffle(squares.begin(), squares.end(), random);
  // The squares are shuffled, so no two workers share one. The height beneath each is drawn anew
  // from 0 to 2, so nobody has won yet.
  for (std::size_t w = 0; w < workers.size(); ++w) text[squares[w]] = char(workers[w] + random() % 3);
  return boardOf(text, int(random() % 2));
}

// The rules once more, as plainly as can be: a new board for each step, no table, nothing left out.
struct Plain {
  int root;

  static std::vector<Kelvarion> after(const Kelvarion& game) {
    std::vector<Kelvarion> boards;
    const std::vector<Pawns>& pawns = game.Player[game.activeplayer].Pawn;
    // A worker with BUILD has moved and must build now; while there is one, nobody else may do
    // anything.
    const auto builder =
        std::find_if(pawns.begin(), pawns.end(), [](const Pawns& p) { return p.PlayerStatus == StatusAi::BUILD; });
    for (std::size_t w = 0; w < pawns.size(); ++w)
      for (int x = 0; x < kSide; ++x)
        for (int z = 0; z < kSide; ++z) {
          const Pawns& pawn = pawns[w];
          if (std::max(std::abs(x - pawn.x), std::abs(z - pawn.z)) != 1 || game.Occupied[x][z] || game.Board[x][z] == 4)
            continue;
          Kelvarion next = game;
          Pawns& mover = next.Player[game.activeplayer].Pawn[w];
          if (builder == pawns.end()) {
            if (game.Board[x][z] > game.Board[pawn.x][pawn.z] + 1) continue;
            next.Occupied[pawn.x][pawn.z] = false;
            next.Occupied[x][z] = true;
            mover = {x, z, StatusAi::BUILD};
          } else {
            if (&*builder != &pawn) continue;
            ++next.Board[x][z];
            mover.PlayerStatus = StatusAi::NEW;
            next.activeplayer = 1 - game.activeplayer;
          }
          boards.push_back(next);
        }
    return boards;
  }

  // The value for `root`. A worker on 3 ends the match, so this is looked at before the depth. A
  // player without a step keeps the worst value he began with, and so loses.
  int value(const Kelvarion& game, int depth) const {
    for (int player = 0; player < 2; ++player)
      for (const Pawns& pawn : game.Player[player].Pawn)
        if (game.Board[pawn.x][pawn.z] == 3) return player == root ? Search::MATE : -Search::MATE;
    if (depth == 0) return std::clamp(Search().Score(game, root), -Search::MATE, Search::MATE);
    const bool own = game.activeplayer == root;
    int best = own ? -Search::MATE : Search::MATE;
    for (const Kelvarion& next : after(game))
      best = own ? std::max(best, value(next, depth - 1)) : std::min(best, value(next, depth - 1));
    return best;
  }
};

int limited(int value) { return std::clamp(value, -Search::MATE, Search::MATE); }

}  // namespace

// Each position is played on for two turns or more with the same tables, by both players: what one search has found
// must not mislead the next.
TEST(LegacySearch, AgreesWithPlainMinimax) {
  struct Case {
    Kelvarion position;
    int depth;
  };
  // Here two lines of play lead to the same board, but with another worker that has to build.
  std::vector<Case> cases{{boardOf("42A1S0443433042133A41420R"), 6}, {boardOf("024Q3040414Q304424BB20234", 1), 6}};
  std::mt19937 random(18);
  while (cases.size() < 160) {
    const bool cramped = cases.size() % 2;
    cases.push_back({randomPosition(random, cramped), cramped ? 7 : 4});
  }

  for (std::size_t i = 0; i < cases.size(); ++i) {
    for (const SearchMode mode : kModes) {
      Search search;
      search.AISearch = mode;
      search.AISeconds = 0;
      // 3, 5 and 7 share no factor, so each mix of the switches comes up within 105 positions; at
      // i = 104 all three are off.
      search.SortMoves = i % 3 != 2;
      search.UseKillers = i % 5 != 4;
      search.UseHashTable = i % 7 != 6;
      Kelvarion game = cases[i].position;
      // Each step played takes one off the depth, so the search still ends at the same last level
      // as before.
      for (int depth = cases[i].depth; depth > 0; --depth) {
        SCOPED_TRACE("position " + std::to_string(i) + " " + PrintBoard(game) + ", mode " + std::to_string(int(mode)) +
                     ", depth " + std::to_string(depth));
        const Plain plain{game.activeplayer};
        const int expected = plain.value(game, depth);
        search.AILevel = depth;
        ASSERT_EQ(limited(search.Think(game)), expected);
        if (!search.BestAction) {
          ASSERT_EQ(expected, -Search::MATE);
          break;
        }
        search.ApplyAction(game, *search.BestAction);
        // A best step keeps the value: one step on and one level less deep, the position must be
        // worth the same to the same player.
        ASSERT_EQ(plain.value(game, depth - 1), expected) << "another step is better";
        if (std::abs(plain.value(game, 0)) == Search::MATE) break;  // won, or as good as that
      }
    }
  }
}

TEST(LegacySearch, StepsCanBeTakenBack) {
  std::mt19937 random(5);
  // The key worked out from the board text alone; the one that Search carries along must agree
  // after each step and each step back.
  const auto fresh = [](const Kelvarion& game) { return ZobristKey::ComputeBoardZobristKey(PrintBoard(game)); };
  for (int i = 0; i < 50; ++i) {
    Search search;
    search.SortMoves = i % 2;
    Kelvarion game = randomPosition(random, false);
    search.ZobristKeyValue = fresh(game);
    std::vector<std::string> boards;
    std::vector<Actions> played;
    for (int n = 0; n < 12; ++n) {
      const std::vector<Actions> steps = search.GetListAction(game, search.AILevel);
      ASSERT_EQ(steps.size(), Plain::after(game).size());
      if (steps.empty()) break;
      boards.push_back(PrintBoard(game));
      played.push_back(steps[random() % steps.size()]);
      search.ApplyAction(game, played.back());
      ASSERT_EQ(search.ZobristKeyValue, fresh(game));
      if (Search().Score(game, 0) == Search::MATE || Search().Score(game, 1) == Search::MATE) break;
    }
    // The last step goes back first. Both lists grow together, so boards.back() is the board
    // before played.back().
    for (; !played.empty(); played.pop_back(), boards.pop_back()) {
      search.RollbackAction(game, played.back());
      ASSERT_EQ(PrintBoard(game), boards.back());
      ASSERT_EQ(search.ZobristKeyValue, fresh(game));
      ASSERT_EQ(game.activeplayer, played.back().playerid);
    }
  }
}

TEST(LegacySearch, LooksAtGoodStepsFirst) {
  const std::string board = "0000001A102000001000Q0010";
  for (const int thinker : {0, 1}) {
    Search search;
    Kelvarion game = boardOf(board, thinker);
    search.AILevel = 0;
    search.Think(game);  // it thinks for this player from now on
    search.AILevel = 8;
    for (const int player : {0, 1}) {
      game.activeplayer = player;
      const std::vector<Actions> steps = search.GetListAction(game, 8);
      ASSERT_GE(steps.size(), 3u);
      EXPECT_TRUE(std::is_sorted(steps.begin(), steps.end(), [&](const Actions& a, const Actions& b) {
        // Good means good for the thinker, so his own steps fall in score and the opponent's rise.
        return player == thinker ? a.score > b.score : a.score < b.score;
      }));
      // If all scores were equal, any order would pass as sorted.
      EXPECT_NE(steps.front().score, steps.back().score);
    }
  }
}

TEST(LegacySearch, JudgesHeightWaysUpAndDistance) {
  // A player's own worth less eight times the opponent's: a worker in the corner is worth 33 here,
  // and 42 with a 1 beside him. So the second board gives 42 - 264 = -222 and 33 - 336 = -303.
  const struct {
    std::string_view board;
    int first, second;  // the value for each player
  } cases[] = {
      {"A00000000000000000000000Q", 33 - 8 * 33, 33 - 8 * 33},
      {"A10000000000000000000000Q", 42 - 8 * 33, 33 - 8 * 42},
      {"C30000000000000000000000Q", 400'000 - 8 * 33, 33 - 8 * 400'000},
      {"D00000000000000000000000Q", Search::MATE, -Search::MATE},
      {"000000333003S300333000000", -std::numeric_limits<int>::max(), 8 * 20 * 10'000},  // nobody is near
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Search().Score(boardOf(c.board), 0), c.first) << c.board;
    EXPECT_EQ(Search().Score(boardOf(c.board), 1), c.second) << c.board;
  }
  // The older judgement: a step up within reach counts 3 * 209.
  EXPECT_EQ(ScoreOld(boardOf("A10000000000000000000000Q"), 0), 627);
  EXPECT_EQ(ScoreOld(boardOf("A10000000000000000000000Q"), 1), -627);
}

TEST(LegacySearch, KeepsTheStepOfTheLastWholeLevelWhenTimeIsUp) {
  const Kelvarion position = boardOf("01000A0120002Q01B00100R00");
  for (const SearchMode mode : {SearchMode::IterativeDeepening, SearchMode::IterativeDeepening2}) {
    Search search;
    search.AISearch = mode;
    search.AILevel = 40;
    search.AISeconds = 3;
    search.SortMoves = false;  // what is sorted depends on the deepest level
    double now = 100;
    // At 0.0001 a look, 3 seconds are some 30,000 looks, however fast the machine is.
    search.clock = [&] { return now += 0.0001; };  // every look at the clock takes time
    int levels = 0;
    std::string last;
    search.onLog = [&](const std::string& line) {
      levels += line.starts_with("Level=");
      last = line;
    };
    const int value = search.Think(position);
    EXPECT_TRUE(last.ends_with("(3)---BestAction:FOUND")) << last;
    // Breaking off in the middle must still take back all steps, or the key would belong to
    // another board.
    EXPECT_EQ(search.ZobristKeyValue, ZobristKey::ComputeBoardZobristKey(PrintBoard(position)));
    ASSERT_GT(levels, 2);
    ASSERT_LT(levels, 40);

    Search whole;
    whole.AISearch = mode;
    // The last level logged was broken off, so the one before it is the last whole one. A search
    // that ends there must find the same value and step.
    whole.AILevel = levels - 1;
    whole.AISeconds = 0;
    whole.SortMoves = false;
    EXPECT_EQ(whole.Think(position), value);
    ASSERT_TRUE(search.BestAction && whole.BestAction);
    EXPECT_TRUE(CompareActions(*search.BestAction, *whole.BestAction));
  }
}

TEST(LegacySearch, RefusesABoardTextThatIsTooShort) {
  EXPECT_THROW(ZobristKey::ComputeBoardZobristKey("0000"), std::invalid_argument);
}
