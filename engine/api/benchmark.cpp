#include "engine/api/benchmark.h"

#include <algorithm>
#include <ctime>
#include <iostream>
#include <vector>

#include "engine/api/java_api_impl.h"

namespace benchmark {

namespace {

constexpr int UNTIMED_MOVES = 6;  // the placement and the first turn
constexpr int TIMED_MOVES = 20;

bool playBestMove(api::JavaApiImpl& api) {  // false when the game is over
  return api.applyMove(api.getBestMove().value()).winner == 0;
}

}  // namespace

std::chrono::microseconds Benchmark::programTime() {
  return std::chrono::microseconds(int64_t{std::clock()} * 1'000'000 / CLOCKS_PER_SEC);
}

void Benchmark::warmup(const SearchType* type, int depth, std::string_view name1, std::string_view name2) {
  KelvarionGame::SetLog(false);
  api::JavaApiImpl api;
  bool playing = api.init(type, nullptr, -1, -1, depth, 0, name1, name2).winner == 0;
  while (playing) playing = playBestMove(api);
}

std::optional<Benchmark::Sample> Benchmark::runOnce(const SearchType* type, int depth, std::string_view name1,
                                                    std::string_view name2) const {
  api::JavaApiImpl api;
  if (api.init(type, nullptr, -1, -1, depth, 0, name1, name2).winner != 0) return std::nullopt;
  for (int i = 0; i < UNTIMED_MOVES; ++i) {
    if (!playBestMove(api)) return std::nullopt;
  }
  const auto begin = clock_();
  int moves = 1;
  while (playBestMove(api) && moves < TIMED_MOVES) ++moves;
  return Sample(moves, (clock_() - begin).count());
}

void Benchmark::run(const SearchType* type, int times, int depth, std::string_view name1, std::string_view name2) {
  warmup(type, depth, name1, name2);
  std::vector<Sample> samples;
  for (int i = 0; i < times; ++i) {
    if (const auto sample = runOnce(type, depth, name1, name2)) samples.push_back(*sample);
  }
  std::ranges::sort(samples, {}, &Sample::rate);
  const size_t quarter = samples.size() / 4;
  for (size_t i = quarter; i + quarter < samples.size(); ++i) {
    iters += samples[i].iter;
    micros += samples[i].micro;
  }
}

void BenchMarkKelvarion::Main() {
  Benchmark benchmark;
  benchmark.run(api::language::SearchType::DESKTOP);
  std::cout << benchmark.itersPerSec() << std::endl;
}

}  // namespace benchmark
