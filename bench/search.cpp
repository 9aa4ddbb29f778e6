// How fast and how deep the computer players think: for a fixed set of positions, positions a second and the depth
// reached in 0.5 s and in 3 s.
//
//   bench_search                      the positions below
//   bench_search desktop              the same with the desktop search
//   bench_search pairs [SECONDS]      every pair of offered gods, a little while each; the slowest ones first
//   bench_search device               moves a second, as the strengths' time limits are scaled by: mobile, then desktop
//   bench_search steps                nanoseconds for each step of playing and searching; takes minutes
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <string>
#include <string_view>
#include <vector>

#include "engine/api/benchmark.h"
#include "engine/api/java_api_impl.h"
#include "engine/api/performance_stats.h"
#include "engine/api/search/alpha_beta.h"
#include "engine/foundation/random.h"

namespace {

using api::JavaApiImpl;
using api::SearchType;

struct Case {
  const char *name, *power1, *power2;
  int randomMoves;  // after the placement
  uint32_t seed;
};

const Case CASES[] = {{"plain, opening", "MAN", "MAN", 0, 1},
                      {"plain, middle game", "MAN", "MAN", 24, 2},
                      {"plain, late", "MAN", "MAN", 48, 3},
                      {"Apollo - Minotaur", "APOLLO", "MINOTAUR", 16, 4},
                      {"Artemis - Demeter", "ARTEMIS", "DEMETER", 16, 5},
                      {"Hermes - Persephone", "HERMES", "PERSEPHONE", 16, 6},
                      {"Triton - Athena", "TRITON", "ATHENA", 16, 7},
                      {"Hephaestus - Hades", "HEPHAESTUS", "HADES", 16, 8}};

// Random moves, the same ones every time; a game that ends too early is begun again.
JavaApiImpl position(const SearchType* type, const Case& c) {
  orvu::Random random(c.seed);
  for (;;) {
    JavaApiImpl api;
    if (api.init(type, nullptr, -1, -1, c.power1, c.power2).winner != 0) return api;
    const int moves = 4 + c.randomMoves;
    while (static_cast<int>(api.history.size()) < moves && api.getState().winner == 0) {
      const auto legal = api.getAvailableMoves();
      api.applyMove(legal[random.next(static_cast<int>(legal.size()))].move);
    }
    if (api.getState().winner == 0) return api;
  }
}

struct Result {
  double nodes, scored;  // a second of the processor's time: other programs don't count
  int depth;
  bool full;  // thought as long as it might
};

Result think(JavaApiImpl& api, double seconds) {
  api.setSearch(api.searchType, nullptr, seconds, -1);
  auto& search = dynamic_cast<search::MinimaxBase&>(*api.Search);
  search.seed(1);
  const std::clock_t begin = std::clock();
  api.getBestMove();
  const double time = static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC;
  return {static_cast<double>(search.nodes()) / time, search.Stats().iterations / time, search.Stats().depth,
          !search::isProven(search.RootNode()->value)};
}

void benchPositions(const SearchType* type) {
  std::printf("%-22s %12s %12s %12s %12s\n", "", "nodes/s", "scored/s", "depth 0.5s", "depth 3s");
  for (const Case& c : CASES) {
    JavaApiImpl api = position(type, c);
    const Result brief = think(api, 0.5), full = think(api, 3);
    std::printf("%-22s %12.0f %12.0f %12d %12d\n", c.name, full.nodes, full.scored, brief.depth, full.depth);
  }
}

void benchPairs(double seconds) {
  struct Pair {
    std::string names;
    Result result;
  };
  std::vector<Pair> pairs;
  const auto powers = JavaApiImpl::getPowerList();
  // A busy machine is slower as a whole: compare with the game without gods, measured all along.
  std::vector<double> plain;
  for (const std::string& first : powers) {
    JavaApiImpl reference = position(SearchType::MOBILE, CASES[1]);
    plain.push_back(think(reference, seconds).nodes);
    for (const std::string& second : powers) {
      if (!JavaApiImpl::validatePowerCombination({first, second}).empty()) continue;
      for (uint32_t seed = 1; seed <= 10; ++seed) {  // a position that isn't decided
        JavaApiImpl api = position(SearchType::MOBILE, {"", first.c_str(), second.c_str(), 12, seed});
        const Result result = think(api, seconds);
        if (!result.full) continue;
        pairs.push_back({first + " - " + second, result});
        break;
      }
    }
  }
  std::ranges::sort(pairs, {}, [](const Pair& pair) { return pair.result.nodes; });
  std::ranges::sort(plain);
  std::printf("%zu pairs; without gods %.0f nodes/s\n", pairs.size(), plain[plain.size() / 2]);
  for (size_t i = 0; i < pairs.size(); i += i < 20 ? 1 : pairs.size() / 20) {
    std::printf("%-32s %12.0f nodes/s, depth %d\n", pairs[i].names.c_str(), pairs[i].result.nodes,
                pairs[i].result.depth);
  }
}

}  // namespace

int main(int argc, char** argv) {
  KelvarionGame::SetLog(false);
  const std::string_view mode = argc > 1 ? argv[1] : "";
  if (mode == "pairs") {
    benchPairs(argc > 2 ? std::atof(argv[2]) : 0.05);
  } else if (mode == "device") {
    benchmark::Benchmark device;  // as the app measures it at its first start
    device.run(SearchType::MOBILE, 8, 4, "MAN", "MAN");
    std::printf("%.0f\n", device.itersPerSec());
    benchmark::BenchMarkKelvarion::Main();
  } else if (mode == "steps") {
    benchmark::PerformanceStats::Main();
  } else {
    benchPositions(mode == "desktop" ? SearchType::DESKTOP : SearchType::MOBILE);
  }
}
