// How fast this device thinks: moves a second that the computer finds, playing against itself at a fixed depth. The
// strengths with a time limit are scaled by it, so that they play alike on all devices.
//
//   benchmark::Benchmark speed(runtime::timeComputed);
//   do speed.run(SearchType::MOBILE, 8, 4, "MAN", "MAN");
//   while (speed.micros < 300'000);  // what was measured for a moment only is a lottery
//   if (const double measured = speed.itersPerSec(); benchmark::isUsable(measured)) store(measured);
#pragma once

#include <chrono>
#include <cmath>
#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>
#include <utility>

#include "engine/api/language.h"

namespace benchmark {

// A speed may be kept only if it is one: without a game or without time, itersPerSec is none.
inline bool isUsable(double itersPerSec) { return std::isfinite(itersPerSec) && itersPerSec > 0; }

class Benchmark {
 public:
  using SearchType = api::language::SearchType;
  using Clock = std::function<std::chrono::microseconds()>;

  // The clock runs only while the program computes: a busy device is no slower. The usual one counts all threads.
  static std::chrono::microseconds programTime();
  explicit Benchmark(Clock clock = programTime) : clock_(std::move(clock)) {}

  // One stretch of play.
  struct Sample {
    int iter;       // moves
    int64_t micro;  // microseconds
    double rate;

    Sample(int moves, int64_t time) : iter(moves), micro(time), rate(static_cast<double>(moves) / time) {}
  };

  // Plays one game to warm up and then `times` samples; the middle half of them counts. Runs add up.
  void run(const SearchType* type, int times = 40, int depth = 6, std::string_view name1 = {},
           std::string_view name2 = {});
  double itersPerSec() const { return iters * 1e6 / static_cast<double>(micros); }

  static void warmup(const SearchType* type, int depth, std::string_view name1, std::string_view name2);
  std::optional<Sample> runOnce(const SearchType* type, int depth, std::string_view name1,
                                std::string_view name2) const;  // none if the game ends too early

  int iters = 0;
  int64_t micros = 0;

 private:
  Clock clock_;
};

struct BenchMarkKelvarion {
  static void Main();  // prints the speed of the desktop search
};

}  // namespace benchmark
