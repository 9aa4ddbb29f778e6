// Square: one place of the board, and its three ways of being written.
//
// Code counts squares from the centre: x and z from -2 to 2, (0, 0) is the middle. The engine writes the same square as
// a cell: "c3" is the middle, letters grow with x, digits with z. A direction is a square too: an offset of -1 to 1.
#pragma once

#include <array>
#include <cstdlib>
#include <string>
#include <string_view>

struct Square {
  int x = -10, z = -10;  // (-10, -10): no square

  bool set() const { return x != -10 || z != -10; }
  bool onBoard() const { return std::abs(x) <= 2 && std::abs(z) <= 2; }
  bool onEdge() const { return onBoard() && (std::abs(x) == 2 || std::abs(z) == 2); }
  bool onCorner() const { return std::abs(x) == 2 && std::abs(z) == 2; }
  // The eight around it, and itself.
  bool touches(Square other) const { return std::abs(x - other.x) <= 1 && std::abs(z - other.z) <= 1; }

  friend Square operator+(Square a, Square b) { return {a.x + b.x, a.z + b.z}; }
  friend Square operator-(Square a, Square b) { return {a.x - b.x, a.z - b.z}; }
  friend bool operator==(Square, Square) = default;
};
inline constexpr Square kNoSquare{};

// The eight directions in the order in which rules look around a square: x first, then z, both growing.
inline constexpr std::array<Square, 8> kAround{{{-1, -1}, {-1, 0}, {-1, 1}, {0, -1}, {0, 1}, {1, -1}, {1, 0}, {1, 1}}};

// A value for each of the 25 squares.
template <class T>
class PerSquare {
 public:
  T& operator[](Square s) { return values_[std::size_t(s.x + 2)][std::size_t(s.z + 2)]; }
  const T& operator[](Square s) const { return values_[std::size_t(s.x + 2)][std::size_t(s.z + 2)]; }
  friend bool operator==(const PerSquare&, const PerSquare&) = default;

 private:
  std::array<std::array<T, 5>, 5> values_{};
};

// Calls visit(square) for all 25, x first, then z.
template <class Visit>
void eachSquare(Visit visit) {
  for (int x = -2; x <= 2; ++x)
    for (int z = -2; z <= 2; ++z) visit(Square{x, z});
}

// Between squares and the engine's cells. What is no cell reads as no square; a square off the board has no cell.
std::string cellOf(Square);
Square squareOf(std::string_view cell);

// A step across the edge comes back in on the other side: Urania's way to see the board.
Square wrapped(Square);

// The engine's compass name of a direction: (-1, 0) is "E", (0, -1) is "N". Anything else: empty; (0, 0).
std::string OrientWind(Square direction);
Square OrientWindInverse(std::string_view name);
