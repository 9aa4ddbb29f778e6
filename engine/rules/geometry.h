// The board as tables. Squares are numbered from a1 = 0 along the row: b1 = 1, a2 = 5, e5 = 24; -1 is no square.
// Directions go round from north-west: NW N NE E SE S SW W. Lists of neighbours are in that order, and so are the
// actions made from them.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/rules/constants.h"

namespace kelvarion {

inline constexpr int BOARD_CENTRE = 12;
inline constexpr std::array<std::string_view, 9> DIRECTION_NAMES{"NW", "N", "NE", "E", "SE", "S", "SW", "W", "Lull"};

inline std::string cellName(int cell) {
  if (cell < 0) return "Off";
  return {static_cast<char>('a' + cell % 5), static_cast<char>('1' + cell / 5)};
}

// Up to N squares (or directions), in a fixed order.
template <int N>
class CellList {
 public:
  constexpr void add(int cell) {
    cells_[size_++] = static_cast<int8_t>(cell);
    bits_ |= 1u << cell;
  }
  constexpr uint32_t bits() const { return bits_; }  // as a set: bit n for square n
  constexpr const int8_t* begin() const { return cells_.data(); }
  constexpr const int8_t* end() const { return cells_.data() + size_; }
  constexpr int size() const { return size_; }
  constexpr int operator[](int i) const { return cells_[i]; }

 private:
  uint32_t bits_ = 0;
  std::array<int8_t, N> cells_{};
  int8_t size_ = 0;
};

inline constexpr uint32_t ALL_SQUARES = (1u << BOARD_SIZE) - 1;

template <class Test>
uint32_t squaresWhere(Test test) {
  uint32_t squares = 0;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) squares |= test(cell) ? 1u << cell : 0;
  return squares;
}

using Neighbours = CellList<8>;
using NeighbourTable = std::array<Neighbours, BOARD_SIZE>;
using CellTable = std::array<int8_t, BOARD_SIZE>;  // by square
template <class T>
using PairTable = std::array<std::array<T, BOARD_SIZE>, BOARD_SIZE>;  // by two squares

struct Geometry {
  // Which of the eight directions a worker may use, and whether opposite edges touch: the code is
  // 1 (diagonal) + 2 (orthogonal) + 4 (wrapped).
  std::array<NeighbourTable, 8> topologies{};
  const NeighbourTable& onboardNeighbours() const { return topologies[3]; }

  std::array<uint32_t, BOARD_SIZE> onboardNeighbourBits{};
  PairTable<bool> isAdjacent{}, isDiagonallyAdjacent{}, isOrthogonallyAdjacent{};

  std::array<CellTable, 8> nextCellInDirection{};  // by direction and square; -1 off the board
  PairTable<int8_t> moveDirection{};               // from a to its neighbour b, wrapped or not; else -1
  PairTable<int8_t> nextCell{};                    // the square behind b, seen from its neighbour a; -1 off the board
  PairTable<int8_t> middleCell{};                  // the b for which nextCell[a][b] is this square, or -1

  PairTable<int8_t> boardDistance{};   // steps of a worker
  PairTable<int8_t> squareDistance{};  // square of the distance by air
  PairTable<bool> isOppositeEdge{};

  std::array<bool, BOARD_SIZE> isPerimeter{};
  CellList<16> onPerimeter{};
  uint32_t BITS_PERIMETER = 0;

  constexpr Geometry() {
    for (int a = 0; a < BOARD_SIZE; ++a) {
      moveDirection[a].fill(-1);
      nextCell[a].fill(-1);
      middleCell[a].fill(-1);
    }
    for (int cell = 0; cell < BOARD_SIZE; ++cell) {
      for (int direction = 0; direction < 8; ++direction) addStep(cell, direction);
      for (int other = 0; other < BOARD_SIZE; ++other) addPair(cell, other);
      const int x = cell % 5, y = cell / 5;
      isPerimeter[cell] = x == 0 || x == 4 || y == 0 || y == 4;
      if (isPerimeter[cell]) {
        onPerimeter.add(cell);
        BITS_PERIMETER |= 1u << cell;
      }
    }
  }

 private:
  static constexpr std::array<int, 8> DX{-1, 0, 1, 1, 1, 0, -1, -1}, DY{1, 1, 1, 0, -1, -1, -1, 0};
  static constexpr int cellAt(int x, int y) { return x < 0 || x > 4 || y < 0 || y > 4 ? -1 : x + 5 * y; }

  constexpr void addStep(int a, int direction) {
    const int dx = DX[direction], dy = DY[direction], x = a % 5 + dx, y = a / 5 + dy;
    const int kind = direction % 2 == 0 ? 1 : 2;  // diagonal or orthogonal
    const int wrappedX = (x + 5) % 5, wrappedY = (y + 5) % 5, b = wrappedX + 5 * wrappedY;

    topologies[4 + kind][a].add(b);
    topologies[7][a].add(b);
    moveDirection[a][b] = static_cast<int8_t>(direction);
    const int behind = cellAt(wrappedX + dx, wrappedY + dy);
    if (behind >= 0) {
      nextCell[a][b] = static_cast<int8_t>(behind);
      middleCell[a][behind] = static_cast<int8_t>(b);
    }

    nextCellInDirection[direction][a] = static_cast<int8_t>(cellAt(x, y));
    if (cellAt(x, y) < 0) return;
    topologies[kind][a].add(b);
    topologies[3][a].add(b);
    onboardNeighbourBits[a] |= 1u << b;
    isAdjacent[a][b] = true;
    (kind == 1 ? isDiagonallyAdjacent : isOrthogonallyAdjacent)[a][b] = true;
  }

  constexpr void addPair(int a, int b) {
    const int ax = a % 5, ay = a / 5, bx = b % 5, by = b / 5;
    const int dx = ax > bx ? ax - bx : bx - ax, dy = ay > by ? ay - by : by - ay;
    boardDistance[a][b] = static_cast<int8_t>(std::max(dx, dy));
    squareDistance[a][b] = static_cast<int8_t>(dx * dx + dy * dy);
    isOppositeEdge[a][b] = ((ax == 0 || ax == 4) && ax + bx == 4) || ((ay == 0 || ay == 4) && ay + by == 4);
  }
};

inline constexpr Geometry GEO;
inline constexpr const NeighbourTable& onboardNeighbours = GEO.topologies[3];
inline constexpr const NeighbourTable& onboardDiagonalNeighbours = GEO.topologies[1];
inline constexpr const NeighbourTable& onboardOrthogonalNeighbours = GEO.topologies[2];
inline constexpr const NeighbourTable& uraniaNeighbours = GEO.topologies[7];

// Of a step to a neighbour, or of a jump over one; else -1.
constexpr int stepDirection(int from, int to) {
  const int over = GEO.middleCell[from][to];
  return GEO.moveDirection[from][to] >= 0 || over < 0 ? GEO.moveDirection[from][to] : GEO.moveDirection[from][over];
}

inline constexpr std::array<int8_t, 4> boardCorners{0, 4, 20, 24};
inline constexpr std::array<int8_t, 9> directionCells{20, 22, 24, 14, 4, 2, 0, 10, 12};  // the wind's marker: by wind

}  // namespace kelvarion
