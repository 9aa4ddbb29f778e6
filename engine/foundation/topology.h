// A board of any size as cells, directions and names. The rules have tables of their own for 5x5, made by the compiler
// (engine/rules/geometry.h); a test holds them against this description, which nothing else uses yet.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/foundation/config_map.h"

namespace orvu {

using Coords = std::array<int, 2>;  // column, row: from 0, rows going up

struct Direction {
  std::string_view name;
  Coords vector;
};

struct NamedDirections {
  std::string name;  // "orthogonal", "N-wards"
  std::vector<int> directions;
};

struct Region {
  std::string name;  // "N-wards": the top row
  std::vector<int> cellIds;

  bool contains(int cell) const;
};

struct Cell {
  int cellId;
  std::string label;                 // "c3"
  std::vector<int> nbors;            // by direction, -1 where there is none
  std::vector<std::string> regions;  // names of those that it lies in
  Coords gridPos;
  std::array<double, 2> worldPos;  // the same from -1 to 1
  bool isDead;
  std::vector<int> maxLineLengths;  // by direction: cells on the whole line through this one
};

// A rectangular grid. Settings: "size" (8), or "rows" and "cols"; "wrapDirections" (directions by index or name, or
// true for all) lets a step off one edge arrive at the other. A wrong name or index throws std::out_of_range.
class Topology {
 public:
  static constexpr int DISABLED_CELL = -1;
  static constexpr int BLOCKED_DIRECTION = -1;

  virtual ~Topology() = default;

  void init(const Value& config);  // throws std::invalid_argument for a board without cells or with too many
  static Map quovDefaults();
  std::string describeMe() const;

  int numDirections() const { return static_cast<int>(directions_.size()); }
  std::string_view directionName(int direction) const { return directions_.at(direction).name; }
  int opp(int direction) const { return (direction + numDirections() / 2) % numDirections(); }
  const NamedDirections& findDirections(std::string_view name) const;

  const std::vector<Region>& namedRegions() const { return regions_; }
  const Region& findRegion(std::string_view name) const;

  const Map& Parameters() const { return parameters_; }
  const Coords& Dimensions() const { return dimensions_; }
  int CellCount() const { return dimensions_[0] * dimensions_[1]; }
  const Cell& getCell(int cell) const { return cells_.at(cell); }
  std::string cellToDescription(int cell) const { return cell == DISABLED_CELL ? "Off" : getCell(cell).label; }
  const Cell& descriptionToCell(std::string_view name) const;

  int calcCellId(Coords at) const { return at[0] + at[1] * dimensions_[0]; }
  Coords calcCoords(int cell) const { return {cell % dimensions_[0], cell / dimensions_[0]}; }
  bool inGrid(Coords at) const;
  bool onBoard(Coords at) const { return inGrid(at) && !deadCells_[calcCellId(at)]; }

  // By cell, then by direction.
  const std::vector<std::vector<int>>& Adjacencies() const { return adjacencies_; }          // or -1
  const std::vector<std::vector<int>>& neighbours() const { return neighbours_; }            // without -1
  const std::vector<std::vector<int>>& ValidDirections() const { return validDirections_; }  // that have one
  const std::vector<std::vector<std::vector<int>>>& Radials() const { return radials_; }     // all cells that way
  const std::vector<bool>& DeadCells() const { return deadCells_; }
  int maxPossibleLine(int cell, const std::vector<int>& directions) const;

  int nextCellInDirn(int cell, int direction) const { return next(cell, directions_.at(direction).vector); }
  void unlink(int cell);  // takes the cell off the board: no step leads there or back

 protected:
  explicit Topology(std::string_view name, std::vector<Direction> directions);

  virtual void setNamedDirections();
  void putNamedDirection(std::string name, std::vector<int> directions);

 private:
  void setWrapping(const Value& config);
  void setDimensions(const Value& config);
  void setAdjacencies();
  void setRegions();
  void addRegion(const Direction& direction);
  void setCells();
  int next(int cell, Coords vector) const;  // -1 off the board; doesn't wrap
  std::vector<int> radial(int cell, int direction) const;

  std::string_view name_;
  std::vector<Direction> directions_;
  std::vector<bool> wraps_, deadCells_;
  Map parameters_ = map();
  Coords dimensions_{};
  std::vector<std::vector<int>> adjacencies_, neighbours_, validDirections_;
  std::vector<std::vector<std::vector<int>>> radials_;
  std::vector<NamedDirections> namedDirections_;
  std::vector<Region> regions_;
  std::vector<Cell> cells_;
};

// Squares with all eight directions: NW N NE E SE S SW W.
class SquareAll : public Topology {
 public:
  SquareAll();

 protected:
  void setNamedDirections() override;
};

}  // namespace orvu
