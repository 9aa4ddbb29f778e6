// Counts the action sequences that the rules allow from a start: the quickest proof that a change kept the rules, and a
// measure of their speed.
//
//   perft POWER1 POWER2 c3,a1,e5,e1 DEPTH
//
// The squares (or other texts, if a power prepares the board) are played first. Prints depth, sequences, seconds.
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <exception>
#include <sstream>

#include "engine/rules/kelvarion_game.h"

namespace {

int64_t countSequences(KelvarionGame& game, int depth) {
  if (game.winner != 0) return 0;
  if (depth == 1) return game.countActions();
  int64_t sum = 0;
  for (int i = 0; i < game.numActions(); ++i) {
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
    const std::clock_t begin = std::clock();
    const int64_t count = countSequences(game, depth);
    const double seconds = static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC;
    std::printf("%d %lld %.3f\n", depth, static_cast<long long>(count), seconds);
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
