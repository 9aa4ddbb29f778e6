// Which god beats which? Lets the computer play every pair of offered gods against itself, in both seats, and writes
// the table from which balanced pairs are drawn.
//
//   win_shares FILE [GAMES]
//
// FILE is engine/rules/selection/win_shares.inc. At most GAMES a pair and seating (default 60), from random placements
// that are the same for both seatings; a pair that is clearly unfair gets fewer. The computer looks a turn and its
// answer ahead, however many actions these take. Equal arguments give equal tables.
//
//   win_shares check [PAIRS] [GAMES]
//
// Draws balanced pairs (60) as the game does, and tells how often the favourite wins fresh games (100).
//
// Measuring takes hours. So it plays ROUND games of every pair, then ROUND more, and writes the table after each round.
// Games are kept in FILE.games: stopped, it goes on where it was.
#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <tuple>
#include <vector>

#include "engine/api/heuristics.h"
#include "engine/api/language.h"
#include "engine/api/search/search.h"
#include "engine/foundation/random.h"
#include "engine/rules/selection/power_selection.h"
#include "engine/rules/selection/power_stats.h"

using namespace kelvarion;
using KelvarionPowerStats::indexNames, KelvarionPowerStats::powerAt, KelvarionPowerStats::SIZE;

namespace {

constexpr int NO_GAMES = -1, ROUND = 10;

// Known from recorded matches.
constexpr std::tuple<Powers, Powers, int> KNOWN[] = {
    {Powers::APOLLO, Powers::ATHENA, 431},   {Powers::ATHENA, Powers::APOLLO, 724},
    {Powers::PAN, Powers::ZEUS, 514},        {Powers::ZEUS, Powers::PAN, 471},
    {Powers::ACHILLES, Powers::ADONIS, 450}, {Powers::ADONIS, Powers::ACHILLES, 700}};

int known(Powers first, Powers second) {
  for (const auto& [row, column, share] : KNOWN) {
    if (row == first && column == second) return share;
  }
  return NO_GAMES;
}

bool mayMeet(Powers first, Powers second) {
  const Powers pair[] = {first, second};
  return first != second && KelvarionPowerSelection::validateCombination(pair).empty();
}

KelvarionGame newGame(Powers first, Powers second, const orvu::Map& settings) {
  settings->set("gods", true);
  settings->set("namedGods", orvu::list({power(first).name, power(second).name}));
  KelvarionGame game;
  game.init(settings);
  return game;
}

bool isOpening(const KelvarionGame& game) { return game.state == States::ADD_BUILDER || game.state == States::SETUP; }

// How many actions a turn of this power takes, found by random games. Two for most.
double turnLength(Powers player) {
  orvu::Random random(1);
  int actions = 0, turns = 0;
  for (int i = 0; i < 50; ++i) {
    KelvarionGame game = newGame(player, Powers::MAN, orvu::map());
    while (!game.isTerminal()) {
      const bool counts = game.mover == 1 && !isOpening(game);
      const int turn = game.turnNumber;
      game.applyNthAction(random.next(game.numActions()));
      actions += counts;
      turns += counts && game.turnNumber != turn;
    }
  }
  return std::min(4.0, static_cast<double>(actions) / turns);  // Hermes walks on and on only at random
}

// The first player's points: 1 for a victory, a half for a game without a winner.
double play(Powers first, Powers second, int depth, uint32_t seed) {
  const auto settings = orvu::map({{"searchDepth", depth}, {"maxSearchSecs", -1.0}, {"quietMode", true}});
  KelvarionGame game = newGame(first, second, settings);
  game.setHeuristics(std::make_shared<KelvarionHeuristics>(game, settings));
  const auto search = api::language::SearchType::MOBILE->getSearch();
  search->init(settings);
  search->seed(seed);
  orvu::Random random(seed);
  while (!game.isTerminal()) {
    if (isOpening(game)) {
      game.applyNthAction(random.next(game.numActions()));
    } else {
      game.applyAction(search->search(nullptr, game));
    }
  }
  return (1 + game.mcScore(1)) / 2.0;
}

struct Pair {
  int row, column;
  int games = 0;
  double points = 0;  // of the row's player, who moves first: 1 for a victory, a half for a game without a winner

  // Nobody draws it as a balanced pair any more, whatever further games say.
  bool isUnfair() const {
    constexpr double FAIR = 0.7, SURE = 2.5;  // standard deviations
    if (games == 0) return false;
    const double share = std::max(points, games - points) / games;
    return share - FAIR > SURE * std::sqrt(FAIR * (1 - FAIR) / games);
  }
};

// A few games tell little of one pair, but all games together tell how strong each god is. So what that lets expect
// counts as much as some more games.
void weighIn(std::vector<std::vector<int>>& shares, const std::vector<Pair>& pairs) {
  constexpr double EXPECTED_GAMES = 8, STEP = 0.5;
  std::vector<double> strengths(SIZE), gains(SIZE);
  double firstMove = 0;
  const auto expected = [&](const Pair& pair) {
    return 1 / (1 + std::exp(strengths[pair.column] - strengths[pair.row] - firstMove));
  };
  for (int round = 0; round < 1000; ++round) {
    std::fill(gains.begin(), gains.end(), 0);
    double gain = 0;
    for (const Pair& pair : pairs) {
      const double surprise = pair.points / pair.games - expected(pair);
      gains[pair.row] += surprise;
      gains[pair.column] -= surprise;
      gain += surprise;
    }
    for (int i = 0; i < SIZE; ++i) strengths[i] += STEP * gains[i] / SIZE;
    firstMove += STEP * gain / static_cast<double>(pairs.size());
  }
  for (const Pair& pair : pairs) {
    const double share = (pair.points + EXPECTED_GAMES * expected(pair)) / (pair.games + EXPECTED_GAMES);
    shares[pair.row][pair.column] = static_cast<int>(std::lround(1000 * share));
  }
}

void write(const std::filesystem::path& file, const std::vector<std::vector<int>>& shares, int games) {
  const std::filesystem::path fresh = file.string() + ".new";
  std::ofstream out(fresh);
  out << "// Written by the tool win_shares: " << games
      << " games an entry (fewer where it is unfair), played by the computer, which looked a turn\n"
         "// and its answer ahead, from random placements; evened out by how strong each god is against all others.\n"
         "// A few entries are known from recorded matches.\n"
         "// Rows and columns as in indexNames.\n// clang-format off\n";
  for (int row = 0; row < SIZE; ++row) {
    out << "/* " << indexNames[row] << " */ {";
    for (int column = 0; column < SIZE; ++column) out << (column > 0 ? "," : "") << shares[row][column];
    out << "},\n";
  }
  out.close();
  if (!out) throw std::runtime_error("Can't write " + fresh.string());
  std::filesystem::rename(fresh, file);
}

int turnsAhead(Powers first, Powers second) {
  return static_cast<int>(std::lround(turnLength(first) + turnLength(second)));
}

void check(int count, int games) {
  struct Drawn {
    std::string first, second;
    bool firstFavoured;
    double share = 0;  // of its favourite
  };
  std::vector<Drawn> pairs;
  for (int seed = 1; static_cast<int>(pairs.size()) < count; ++seed) {
    const auto drawn =
        KelvarionPowerSelection::chooseFromStats("(BASE_SET|PROMO|(VELTHARN -Hero)|(VELTHARN Hero))", 0, 0.15, seed);
    if (drawn.size() == 3) pairs.push_back({drawn[0], drawn[1], drawn[2] == drawn[0]});
  }
  std::atomic<size_t> next = 0;
  {
    std::vector<std::jthread> threads;
    for (unsigned t = 0; t < std::max(1u, std::thread::hardware_concurrency()); ++t) {
      threads.emplace_back([&] {
        for (size_t i; (i = next++) < pairs.size();) {
          const auto power = [](const std::string& name) {
            return *powerAt(
                static_cast<int>(std::find(indexNames.begin(), indexNames.end(), name) - indexNames.begin()));
          };
          Drawn& pair = pairs[i];
          const Powers first = power(pair.first), second = power(pair.second);
          const int depth = turnsAhead(first, second);
          double points = 0;
          for (int game = 0; game < games; ++game) points += play(first, second, depth, 100000 + game);
          pair.share = (pair.firstFavoured ? points : games - points) / games;
        }
      });
    }
  }
  const auto within = [&](double low, double high) {
    return std::count_if(pairs.begin(), pairs.end(), [=](const Drawn& p) { return low <= p.share && p.share <= high; });
  };
  for (const Drawn& p : pairs)
    std::printf("%3.0f%%  %s, %s\n", 100 * p.share, (p.firstFavoured ? p.first : p.second).c_str(),
                (p.firstFavoured ? p.second : p.first).c_str());
  std::printf("%td of %zu favourites win 45 to 70%%, %td lie outside 35 to 80%%\n", within(0.45, 0.7), pairs.size(),
              static_cast<std::ptrdiff_t>(pairs.size()) - within(0.35, 0.8));
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2) {
    std::fprintf(stderr, "win_shares FILE [GAMES], or win_shares check [PAIRS] [GAMES]\n");
    return 1;
  }
  if (std::string(argv[1]) == "check") {
    KelvarionGame::SetLog(false);
    check(argc > 2 ? std::max(1, std::atoi(argv[2])) : 60, argc > 3 ? std::max(1, std::atoi(argv[3])) : 100);
    return 0;
  }
  const int games = argc > 2 ? std::max(1, std::atoi(argv[2])) : 60;
  KelvarionGame::SetLog(false);

  std::vector<std::vector<int>> shares(SIZE, std::vector<int>(SIZE, NO_GAMES));
  std::vector<Pair> pairs;
  std::vector<double> lengths(SIZE);
  for (int i = 0; i < SIZE; ++i) {
    if (const auto player = powerAt(i)) lengths[i] = turnLength(*player);
  }
  for (int row = 0; row < SIZE; ++row) {
    for (int column = 0; column < SIZE; ++column) {
      const auto first = powerAt(row), second = powerAt(column);
      if (!first || !second || !mayMeet(*first, *second)) continue;
      if ((power(*first).powerFlags | power(*second).powerFlags) & PF_UNIMPLEMENTED) continue;
      shares[row][column] = known(*first, *second);
      if (shares[row][column] == NO_GAMES) pairs.push_back({row, column});
    }
  }

  const std::string journal = std::string(argv[1]) + ".games";
  {
    std::ifstream in(journal);
    for (Pair played; in >> played.row >> played.column >> played.games >> played.points;) {
      for (Pair& pair : pairs) {
        if (pair.row == played.row && pair.column == played.column) pair = played;
      }
    }
  }
  std::ofstream out(journal, std::ios::app);
  std::mutex writing;

  for (int goal = std::min(ROUND, games);; goal = std::min(goal + ROUND, games)) {
    std::atomic<size_t> next = 0;
    {
      std::vector<std::jthread> threads;
      for (unsigned t = 0; t < std::max(1u, std::thread::hardware_concurrency()); ++t) {
        threads.emplace_back([&] {
          for (size_t i; (i = next++) < pairs.size();) {
            Pair& pair = pairs[i];
            if (pair.games >= goal || pair.isUnfair()) continue;
            const int depth = static_cast<int>(std::lround(lengths[pair.row] + lengths[pair.column]));
            for (; pair.games < goal; ++pair.games) {
              pair.points += play(*powerAt(pair.row), *powerAt(pair.column), depth, pair.games);
            }
            const std::lock_guard lock(writing);
            out << pair.row << ' ' << pair.column << ' ' << pair.games << ' ' << pair.points << std::endl;
          }
        });
      }
    }
    weighIn(shares, pairs);
    write(argv[1], shares, goal);
    std::fprintf(stderr, "%d of %d games a pair\n", goal, games);
    if (goal == games) break;
  }
  std::filesystem::remove(journal);
}
