// Do the stronger computer players win? Each strength plays the next weaker one over many openings, both colours each,
// and the score is printed.
//
//   tournament [GAMES] [SPEED] [gods] [STRENGTH …]
//
// GAMES a pairing (default 40). SPEED is the device's: 300 gives the two strongest their full thinking time, more
// shortens it; 0 (the default) measures it, as the app does at its first start. With "gods" every opening has its own
// pair of gods instead of none. Strengths by name: only their games against the next weaker one.
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "engine/api/benchmark.h"
#include "engine/api/java_api_impl.h"
#include "engine/foundation/random.h"

namespace {

using api::JavaApiImpl;
using api::SearchStrength;
using api::SearchType;
using Pair = std::vector<std::string>;

// From weak to strong. BEGINNER is left out: it is the same as NOVICE.
const SearchStrength* const STRENGTHS[] = {
    SearchStrength::EXTREMELY_CARELESS, SearchStrength::CARELESS, SearchStrength::LESS_CARELESS, SearchStrength::NOVICE,
    SearchStrength::COMPETENT,          SearchStrength::MASTER,   SearchStrength::EXPERT};

std::vector<Pair> playablePairs() {
  const auto powers = JavaApiImpl::getPowerList();
  std::vector<Pair> pairs;
  for (const std::string& first : powers) {
    for (const std::string& second : powers) {
      if (JavaApiImpl::validatePowerCombination({first, second}).empty()) pairs.push_back({first, second});
    }
  }
  return pairs;
}

// The winner of one game. The workers stand at random, the same way for both games of an opening.
int play(const SearchStrength* first, const SearchStrength* second, const Pair& powers, double speed,
         uint32_t opening) {
  JavaApiImpl api;
  api.init(SearchType::MOBILE, first, speed, -1, -1, 0, powers[0], powers[1]);
  orvu::Random random(opening);
  while (api.currentState->state == kelvarion::States::ADD_BUILDER) {
    const auto moves = api.getAvailableMoves();
    api.applyMove(moves[random.next(static_cast<int>(moves.size()))].move);
  }
  while (api.getState().winner == 0) {
    api.setSearch(SearchType::MOBILE, api.currentState->mover == 1 ? first : second, -1, -1);
    api.applyMove(api.getBestMove().value());
  }
  return api.currentState->winner;
}

}  // namespace

int main(int argc, char** argv) {
  const int games = argc > 1 ? std::atoi(argv[1]) : 40;
  double speed = argc > 2 ? std::atof(argv[2]) : 0;
  std::vector<std::string_view> chosen(argv + std::min(argc, 3), argv + argc);
  const bool gods = std::erase(chosen, "gods") > 0;
  KelvarionGame::SetLog(false);
  const std::vector<Pair> pairs = gods ? playablePairs() : std::vector<Pair>{{"MAN", "MAN"}};

  if (speed <= 0) {
    benchmark::Benchmark device;
    device.run(SearchType::MOBILE, 8, 4, "MAN", "MAN");
    speed = device.itersPerSec();
    std::printf("speed %.0f\n", speed);
  }

  for (size_t i = 1; i < std::size(STRENGTHS); ++i) {
    const SearchStrength *weak = STRENGTHS[i - 1], *strong = STRENGTHS[i];
    if (!chosen.empty() && !std::ranges::count(chosen, strong->key)) continue;
    std::atomic<int> next = 0, won = 0, lost = 0;
    std::vector<std::jthread> threads;
    for (unsigned t = 0; t < std::max(1u, std::thread::hardware_concurrency() / 2); ++t) {
      threads.emplace_back([&] {
        for (int game; (game = next++) < games;) {
          const uint32_t opening = static_cast<uint32_t>(game / 2);
          const Pair& powers = pairs[orvu::Random(opening + 1000).next(static_cast<int>(pairs.size()))];
          const int seat = game % 2 + 1;  // of the stronger one
          const int winner = play(seat == 1 ? strong : weak, seat == 1 ? weak : strong, powers, speed, opening);
          if (winner > 0) ++(winner == seat ? won : lost);
        }
      });
    }
    threads.clear();
    const int drawn = games - won - lost;
    std::printf("%-14s against %-20s %4d : %-4d %5.1f %%\n", std::string(strong->key).c_str(),
                std::string(weak->key).c_str(), won.load(), lost.load(), 100 * (won + drawn / 2.0) / games);
    std::fflush(stdout);
  }
}
