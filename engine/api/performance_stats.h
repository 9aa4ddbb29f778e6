// For developers: how long the engine's basic operations and the ordering of actions take, over many games.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/api/search/alpha_beta.h"
#include "engine/foundation/random.h"

namespace benchmark {

// The searches with a clock at their steps: a node, the ordering of its actions, one action.
template <class Search>
class TimedSearch : public Search {
 public:
  TimedSearch() { this->times_ = &times; }
  void clearStats() { times = {}; }

  search::StepTimes times;
};
using AlphaBetaWrapper = TimedSearch<search::AlphaBeta>;
using MobileWrapper = TimedSearch<search::MobileAlphaBeta>;

class PerformanceStats {
 public:
  static constexpr int GAME_SAMPLE_SIZE = 1000;
  static constexpr int SEARCH_SAMPLE_SIZE = 10;

  struct Stat {
    std::string label;
    int64_t time = 0;  // nanoseconds
    int64_t count = 0;

    void addStat(int64_t newTime) {
      time += newTime;
      ++count;
    }
  };

  // Plays all games; takes minutes. Fewer give a rougher picture.
  explicit PerformanceStats(int games = GAME_SAMPLE_SIZE, int searches = SEARCH_SAMPLE_SIZE);

  const std::string& report();  // a line an operation, into the log and at the end of `result`
  static void Main();

  // Adds the middle half of the samples.
  void updateStats(std::vector<int64_t> data, std::string_view key);

  std::vector<Stat> timings;  // in the order of their first sample
  std::string result;

 private:
  void gameTimings();
  void aiTimings();

  orvu::Random rand_;
};

}  // namespace benchmark
