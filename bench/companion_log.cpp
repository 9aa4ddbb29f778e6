// Reading the log of the matches on the table, as its page does whenever it opens: no slower an entry when it is long.
#include <benchmark/benchmark.h>

#include "app/companion/companion_log_file.h"

namespace {

void readLog(benchmark::State& state) {
  CompanionLogRecord record;
  record.data.assign(std::size_t(state.range(0)),
                     {.godWinner = "PAN", .godLoser = "ATLAS", .Player1Name = "Ann", .Player2Name = "Ben"});
  const std::string text = companion_log::textOf(record);
  for (auto _ : state) benchmark::DoNotOptimize(companion_log::parse(text));
}
BENCHMARK(readLog)->Arg(100)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
