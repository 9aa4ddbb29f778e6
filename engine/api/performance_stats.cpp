#include "engine/api/performance_stats.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <iostream>
#include <memory>

#include "engine/api/heuristics.h"
#include "engine/foundation/fast_maths.h"

namespace benchmark {

namespace {

KelvarionGame createGame() {
  const orvu::Map config = orvu::map({{"world", orvu::map({{"numPlayers", 2}})},
                                      {"topology", orvu::map({{"class", "world.topology.SquareAll"}, {"size", 5}})},
                                      {"gods", false}});
  KelvarionGame game;
  game.init(config);
  game.setHeuristics(std::make_shared<kelvarion::KelvarionHeuristics>(game, config));
  return game;
}

void initSearch(search::Search& search) {
  const orvu::Map params = search.Defaults();
  params->set("searchDepth", -1);
  params->set("maxSearchSecs", 0.1);
  search.init(params);
}

// Plays a game against itself; `watch` looks at the search after each move.
template <class Watch>
void playGame(search::Search& search, Watch watch) {
  initSearch(search);
  KelvarionGame game = createGame();
  while (!game.isTerminal()) {
    game.applyAction(search.search(nullptr, game));
    watch();
  }
}

template <class Work>
int64_t nanoseconds(Work work) {
  const auto begin = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now() - begin).count();
}

}  // namespace

PerformanceStats::PerformanceStats(int games, int searches) {
  AlphaBetaWrapper desktop;
  MobileWrapper mobile;
  playGame(desktop, [] {});
  playGame(mobile, [] {});
  for (int i = 0; i < games; ++i) gameTimings();
  for (int i = 0; i < searches; ++i) aiTimings();
}

// One random game.
void PerformanceStats::gameTimings() {
  enum { GENERATE, COUNT, COPY, JUDGE, ORDER, APPLY, HASH, PERMUTE, OPERATIONS };
  std::array<std::vector<int64_t>, OPERATIONS> times;
  KelvarionGame game = createGame();
  while (!game.isTerminal()) {
    int count = 0;
    auto take = [&](int operation, auto work) { times[operation].push_back(nanoseconds(work)); };
    take(GENERATE, [&] { game.generateActions(); });
    take(COUNT, [&] { count = game.numActions(); });
    take(JUDGE, [&] { game.calcHeuristics(); });
    take(ORDER, [&] { game.recommendedMoveOrder(rand_); });
    take(PERMUTE, [&] { orvu::FastMaths::randomPermutation(rand_, count); });

    int64_t copying = 0, applying = 0, hashing = 0;
    for (int k = 0; k < count; ++k) {
      std::unique_ptr<KelvarionGame> copy;
      copying += nanoseconds([&] { copy = std::make_unique<KelvarionGame>(game); });
      copy->generateActions();
      applying += nanoseconds([&] { copy->applyNthAction(k); });
      hashing += nanoseconds([&] { game.actionHash(k); });
    }
    times[COPY].push_back(copying / count);
    times[APPLY].push_back(applying / count);
    times[HASH].push_back(hashing / count);
    game.applyNthAction(rand_.next(count));
  }
  updateStats(times[GENERATE], "Game - generateActions(...)");
  updateStats(times[COUNT], "Game - numActions(...)");
  updateStats(times[COPY], "Game - deepCopy(...)");
  updateStats(times[JUDGE], "Game - calcHeuristics(...)");
  updateStats(times[ORDER], "Game - recommendedMoveOrder(...)");
  updateStats(times[APPLY], "Game - applyAction(...)");
  updateStats(times[HASH], "Game - actionHash(...)");
  updateStats(times[PERMUTE], "FastMaths - randomPermutation(...)");
}

void PerformanceStats::aiTimings() {
  auto timeOrdering = [this](auto& search, std::string_view label) {
    std::vector<int64_t> means;
    playGame(search, [&] {
      const auto& ordering = search.times.go;
      means.push_back(ordering.count < 1 ? 0 : ordering.sum / ordering.count);
      search.clearStats();
    });
    updateStats(means, label);
  };
  AlphaBetaWrapper desktop;
  timeOrdering(desktop, "DESKTOP - getOrder(...)");
  MobileWrapper mobile;
  timeOrdering(mobile, "MOBILE - getOrder(...)");
}

void PerformanceStats::updateStats(std::vector<int64_t> data, std::string_view key) {
  auto stat = std::ranges::find(timings, key, &Stat::label);
  if (stat == timings.end()) stat = timings.insert(stat, Stat{std::string(key)});
  std::ranges::sort(data);
  const size_t quarter = data.size() / 4;
  for (size_t i = quarter; i + quarter < data.size(); ++i) stat->addStat(data[i]);
}

const std::string& PerformanceStats::report() {
  for (const Stat& stat : timings) {
    const std::string line =
        stat.label + (stat.count < 1 ? ": error! " + std::to_string(stat.time) + "/" + std::to_string(stat.count)
                                     : ": " + std::to_string(stat.time / stat.count) + "ns");
    std::clog << line << '\n';
    result += line + "\n";
  }
  return result;
}

void PerformanceStats::Main() { PerformanceStats().report(); }

}  // namespace benchmark
