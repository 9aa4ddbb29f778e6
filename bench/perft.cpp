// Counts the action sequences that the rules allow from a start: the quickest proof that a change kept the rules, and a
// measure of their speed.
//
//   perft POWER1 POWER2 c3,a1,e5,e1 DEPTH
//
// The squares (or other texts, if a power prepares the board) are played first. Prints depth, sequences, seconds.
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <sstream>

#include "engine/rules/kelvarion_game.h"

namespace {

int64_t countSequences(KelvarionGame& game, int depth) {
  if (game.winner != 0) return 0;
  const int count = game.numActions();
  if (depth == 1) return count;
  int64_t sum = 0;
  for (int i = 0; i < count; ++i) {
    KelvarionGame child(game, i);
    sum += countSequences(child, depth - 1);
  }
  return sum;
}

void run(char** arguments) {
  KelvarionGame::SetLog(false);
  KelvarionGame game;
  game.init(orvu::map({{"gods", true}, {"namedGods", orvu::list({arguments[1], arguments[2]})}}));
  std::istringstream start(arguments[3]);
  for (std::string text; std::getline(start, text, ',');) game.applyAction(text);

  for (int depth = 1; depth <= std::atoi(arguments[4]); ++depth) {
    const auto begin = std::chrono::steady_clock::now();
    const int64_t count = countSequences(game, depth);
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - begin;
    std::printf("%d %lld %.3f\n", depth, static_cast<long long>(count), time.count());
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 5) {
    std::fprintf(stderr, "perft POWER1 POWER2 c3,a1,e5,e1 DEPTH\n");
    return 2;
  }
  try {
    run(arguments);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
