// Chance: one generator for the whole engine, so that a seed gives the same draws on every device; and tables of keys
// for position hashes.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace orvu {

// A source of random numbers. Give each thread its own.
class Random {
 public:
  Random();  // seeded anew
  explicit Random(uint32_t seed) : state_(seed) {}

  // 0 to bound - 1.
  int next(int bound) { return static_cast<int>((getLong() >> 32) * static_cast<uint64_t>(bound) >> 32); }
  int next() { return static_cast<int>(getLong() >> 33); }  // 0 or more

  uint64_t getLong() {
    uint64_t z = state_ += 0x9E3779B97F4A7C15;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return z ^ z >> 31;
  }

 private:
  uint64_t state_;
};

// Draws 0, 1, 2, …: for tests that want to know what comes.
class TestRandom {
 public:
  int next(int bound) { return count_++ % bound; }

 private:
  int count_ = 0;
};

namespace FastRandom {

int64_t seed();  // a fresh one for a game

}  // namespace FastRandom

namespace HashGenerator {

// The source for the keys of one class of game: the same at every start, so hashes can be compared between runs.
Random classRng(std::string_view className);

int64_t nextLong(Random& random);  // one key; never -1, which means "no hash"

std::vector<int64_t> hashArray1D(Random& random, int size);
std::vector<std::vector<int64_t>> hashArray2D(Random& random, int d1, int d2);
std::vector<std::vector<std::vector<int64_t>>> hashArray3D(Random& random, int d1, int d2, int d3);

}  // namespace HashGenerator
}  // namespace orvu
