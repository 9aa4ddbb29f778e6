// Orders of actions, random and sorted, and small sums.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numeric>
#include <utility>
#include <vector>

#include "engine/foundation/random.h"

namespace orvu::FastMaths {

// The numbers 0 to n - 1 in random order. Takes one draw for each.
template <class Source>
std::vector<int> randomPermutation(Source& random, int n) {
  std::vector<int> order(n);
  for (int i = 0; i < n; ++i) {
    const int j = random.next(i + 1);
    order[i] = order[j];
    order[j] = i;
  }
  return order;
}

// Sorts moves by ascending weights[move]; equal ones keep their order. For short lists.
template <class Weights, class Moves>
Moves& insertionWeightSort(const Weights& weights, Moves& moves) {
  for (size_t i = 1; i < moves.size(); ++i) {
    for (size_t j = i; j > 0 && weights[moves[j]] < weights[moves[j - 1]]; --j) std::swap(moves[j], moves[j - 1]);
  }
  return moves;
}

template <class Weights>
std::vector<int> weightSort(const Weights& weights) {
  std::vector<int> order(weights.size());
  std::iota(order.begin(), order.end(), 0);
  return insertionWeightSort(weights, order);
}

// The indices of the actions by ascending priority, equal ones in random order.
template <class Actions>
std::vector<int> priorityOrdering(const Actions& actions) {
  Random random;
  std::vector<int> order = randomPermutation(random, static_cast<int>(actions.size()));
  std::stable_sort(order.begin(), order.end(),
                   [&](int a, int b) { return actions[a]->priority() < actions[b]->priority(); });
  return order;
}

inline float intRootRecip(int value) { return value == 0 ? 1 : 1 / std::sqrt(static_cast<float>(value)); }
inline float intRootLog(int value) { return value == 0 ? -1 : static_cast<float>(std::sqrt(std::log(value))); }
inline float divideByInt(float value, int divisor) { return divisor == 0 ? 0 : value / static_cast<float>(divisor); }
inline int GCD(int big, int small) { return std::gcd(big, small); }
inline int sign(int v) { return v < 0 ? -1 : 1; }

}  // namespace orvu::FastMaths
