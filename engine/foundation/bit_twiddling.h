// Questions about the bits of a number, for sets of cells kept as masks. The rules ask <bit> directly: nothing in the
// game uses these yet.
#pragma once

#include <bit>
#include <concepts>
#include <type_traits>

namespace orvu::BitTwiddling {

template <std::integral Int>
constexpr std::make_unsigned_t<Int> bits(Int v) {
  return static_cast<std::make_unsigned_t<Int>>(v);
}

constexpr int countBits(std::integral auto v) { return std::popcount(bits(v)); }
constexpr bool exactlyOneBitSet(std::integral auto v) { return std::has_single_bit(bits(v)); }
constexpr bool leOneBitSet(std::integral auto v) { return countBits(v) <= 1; }
constexpr int onlyBitPos(std::integral auto v) { return std::countr_zero(bits(v)); }  // v has exactly one
constexpr int topBitPos(std::integral auto v) { return v == 0 ? 0 : std::bit_width(bits(v)) - 1; }

template <std::integral Int>
constexpr bool oppositeSigns(Int a, Int b) {
  return (a < 0) != (b < 0);
}

// The next larger number with as many bits; v isn't 0.
template <std::integral Int>
constexpr Int nextPermutation(Int v) {
  const auto u = bits(v), lowest = u & -u, carried = u + lowest;
  return static_cast<Int>(carried | ((u ^ carried) >> 2) / lowest);
}

template <std::integral Int>
constexpr Int oneIfNonZero(Int n) {
  return n != 0;
}

template <std::integral Int>
constexpr Int oneIfZero(Int n) {
  return n == 0;
}

}  // namespace orvu::BitTwiddling
