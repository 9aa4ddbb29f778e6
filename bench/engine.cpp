// How fast the rules are: action records listed and actions applied a second, over positions from random games.
//
//   bench_engine             plain powers and a dozen pairs of gods
//   bench_engine POWER POWER one pair
//   bench_engine all         every pair that the players can choose; prints the ten slowest
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <string>
#include <vector>

#include "engine/rules/kelvarion_game.h"
#include "engine/rules/selection/power_selection.h"

namespace {

struct Result {
  std::string pair;
  double records, applied;  // millions a second
};

std::vector<KelvarionGame> positionsOf(const std::string& first, const std::string& second) {
  constexpr size_t POSITIONS = 300;
  orvu::Random random(1);
  std::vector<KelvarionGame> positions;
  while (positions.size() < POSITIONS) {
    KelvarionGame game;
    game.init(orvu::map({{"gods", true}, {"namedGods", orvu::list({first, second})}}));
    if (game.isTerminal()) break;  // a pair that doesn't make a game
    for (int i = 0; !game.isTerminal(); ++i) {
      if (i % 3 == 0) positions.push_back(game);
      game.applyNthAction(random.next(game.numActions()));
    }
  }
  return positions;
}

// Runs `work`, which returns how much it has done, for at least the time given: millions a second of the processor.
template <class Work>
double rate(double seconds, Work work) {
  const std::clock_t begin = std::clock();
  int64_t done = 0;
  for (;;) {
    done += work();
    const double time = static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC;
    if (time >= seconds) return static_cast<double>(done) / time / 1e6;
  }
}

Result measure(const std::string& first, const std::string& second, double seconds) {
  std::vector<KelvarionGame> positions = positionsOf(first, second);
  if (positions.empty()) return {};
  const double records = rate(seconds, [&] {
    int64_t count = 0;
    for (KelvarionGame& game : positions) {
      game.invalidateActions();
      count += game.numActions();
    }
    return count;
  });
  const double applied = rate(seconds, [&] {
    int64_t count = 0;
    for (KelvarionGame& game : positions) {
      for (int i = 0; i < game.numActions(); ++i) {
        const KelvarionGame child(game, i);
        count += child.histCount > 0;
      }
    }
    return count;
  });
  return {first + "-" + second, records, applied};
}

void print(const Result& result) {
  std::printf("%-26s %8.1f M records/s %8.1f M applied/s\n", result.pair.c_str(), result.records, result.applied);
}

void measureAll() {
  const std::vector<std::string> names = kelvarion::KelvarionPowerSelection::powerList("SHOWABLE");
  std::vector<Result> results;
  for (const std::string& first : names) {
    for (const std::string& second : names) {
      Result result = measure(first, second, 0.01);
      if (!result.pair.empty()) results.push_back(std::move(result));
    }
  }
  std::sort(results.begin(), results.end(), [](const Result& a, const Result& b) { return a.records < b.records; });
  for (size_t i = 0; i < 10 && i < results.size(); ++i) print(results[i]);
}

}  // namespace

int main(int count, char** arguments) {
  KelvarionGame::SetLog(false);
  if (count == 2 && std::string(arguments[1]) == "all") {
    measureAll();
  } else if (count == 3) {
    print(measure(arguments[1], arguments[2], 1));
  } else {
    const char* pairs[][2] = {
        {"Man", "Man"},       {"Apollo", "Minotaur"},     {"Artemis", "Athena"}, {"Hermes", "Demeter"},
        {"Pan", "Hades"},     {"Atlas", "Hephaestus"},    {"Harpies", "Triton"}, {"Charybdis", "Ares"},
        {"Adonis", "Hermes"}, {"Persephone", "Odysseus"}, {"Eris", "Siren"},     {"Aphrodite", "Atalanta"},
        {"Proteus", "Gaea"}};
    for (const auto& [first, second] : pairs) print(measure(first, second, 0.3));
  }
}
