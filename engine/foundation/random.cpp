/*
 * Seeds generators and fills tables of 64-bit keys. A generator from classRng starts at a state
 * fixed by the name alone. Each key then takes four draws and the tables fill in index order, so
 * the same calls in the same order give the same keys.
 */
#include "engine/foundation/random.h"

#include <chrono>
#include <iostream>
#include <random>

namespace orvu {

Random::Random() : state_(static_cast<uint64_t>(FastRandom::seed())) {}

int64_t FastRandom::seed() {
  try {
    std::random_device device;
    return static_cast<int64_t>(static_cast<uint64_t>(device()) << 32 | device());
  } catch (const std::exception& e) {  // a system without a source of chance: take the clocks
    std::cerr << e.what() << '\n';
    const auto ticks = std::chrono::steady_clock::now().time_since_epoch().count();
    const auto time = std::chrono::system_clock::now().time_since_epoch().count();
    return static_cast<int64_t>(static_cast<uint64_t>(ticks) << 32 ^ static_cast<uint64_t>(time));
  }
}

namespace HashGenerator {

Random classRng(std::string_view className) {
  uint32_t hash = 2166136261;  // FNV-1a
  // The cast keeps a byte above 127 from being sign-extended into the upper bits of the hash.
  for (char c : className) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619;
  return Random(hash);
}

int64_t nextLong(Random& random) {
  uint64_t key = 0;
  // next(65535) gives 0 to 65534, so no 16-bit quarter is ever 0xFFFF and the key can't be -1.
  for (int i = 0; i < 4; ++i) key = key << 16 | static_cast<uint64_t>(random.next(65535));
  return static_cast<int64_t>(key);
}

std::vector<int64_t> hashArray1D(Random& random, int size) {
  std::vector<int64_t> keys(size);
  for (int64_t& key : keys) key = nextLong(random);
  return keys;
}

std::vector<std::vector<int64_t>> hashArray2D(Random& random, int d1, int d2) {
  std::vector<std::vector<int64_t>> rows(d1);
  for (auto& row : rows) row = hashArray1D(random, d2);
  return rows;
}

std::vector<std::vector<std::vector<int64_t>>> hashArray3D(Random& random, int d1, int d2, int d3) {
  std::vector<std::vector<std::vector<int64_t>>> blocks(d1);
  for (auto& block : blocks) block = hashArray2D(random, d2, d3);
  return blocks;
}

}  // namespace HashGenerator
}  // namespace orvu
