/*
 * Builds the tables of a rectangular board from its settings: steps, lines, named directions,
 * regions and cells. init runs the stages in order and later ones read what earlier ones left in
 * the members, so lookups by name work only after it. Two kinds of step exist side by side: next
 * goes by coordinates and stops at the edge, while adjacencies_ also holds the wrapping steps.
 * Regions are made from the first kind, radials from the second.
 */
#include "engine/foundation/topology.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "engine/foundation/json.h"
#include "engine/foundation/quov_constants.h"

namespace orvu {

namespace {

constexpr std::array<Direction, 4> extraDirections{
    {{"top", {0, 1}}, {"bottom", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}}};

// Whether the vector goes the target's way in some respect and against it in none.
bool isTowards(const Coords& target, const Coords& vector) {
  // Zeros in either vector are skipped. For the target N (0, 1), NE passes, but E has nothing left
  // to compare and fails. For the target NE (1, 1), SE (1, -1) agrees in the column but not in the
  // row and fails.
  bool towards = false;
  for (size_t i = 0; i < target.size(); ++i) {
    if (target[i] == 0 || vector[i] == 0) continue;
    if (vector[i] != target[i]) return false;
    towards = true;
  }
  return towards;
}

bool equalIgnoringCase(std::string_view a, std::string_view b) {
  // Only A to Z are folded. The lengths must match too, so "n" fits "N" but not "NE".
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; };
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

template <class Named>
const Named& named(const std::vector<Named>& all, std::string_view name) {
  const auto found = std::find_if(all.begin(), all.end(), [&](const Named& n) { return n.name == name; });
  if (found == all.end()) throw std::out_of_range("The board has nothing called " + std::string(name));
  return *found;
}

}  // namespace

bool Region::contains(int cell) const { return std::find(cellIds.begin(), cellIds.end(), cell) != cellIds.end(); }

// The name and the direction names are views, so their text must outlive the board. opp counts
// half way round the list, so the directions must be ordered with each opposite half a turn on.
Topology::Topology(std::string_view name, std::vector<Direction> directions)
    : name_(name), directions_(std::move(directions)) {}

// deadCells_ needs the dimensions, and setAdjacencies needs both, as its steps ask onBoard.
// setCells comes last because it copies from the other tables. setNamedDirections is virtual and a
// constructor wouldn't reach a subclass's version, so it is called here. A second call starts
// afresh and revives dead cells.
void Topology::init(const Value& config) {
  setWrapping(config);
  setDimensions(config);
  deadCells_.assign(CellCount(), false);
  setAdjacencies();
  setNamedDirections();
  setRegions();
  setCells();
}

Map Topology::quovDefaults() { return map({{"size", 8}, {"rows", "@size"}, {"cols", "@size"}}); }

std::string Topology::describeMe() const {
  using namespace JSONUtilities;
  return stringObject({stringKV(QuovConstants::TYPE, "topology"), stringKV(QuovConstants::NAME, name_),
                       stringKV(QuovConstants::DIRECTIONS, std::to_string(numDirections())),
                       stringKV("initParams", quovDefaults()), stringKV("params", parameters_)});
}

const NamedDirections& Topology::findDirections(std::string_view name) const { return named(namedDirections_, name); }
const Region& Topology::findRegion(std::string_view name) const { return named(regions_, name); }

const Cell& Topology::descriptionToCell(std::string_view name) const {
  const auto found = std::find_if(cells_.begin(), cells_.end(), [&](const Cell& cell) { return cell.label == name; });
  if (found == cells_.end()) throw std::out_of_range("The board has no cell " + std::string(name));
  return *found;
}

// Both coordinates are checked because an id alone can't tell: on a board 8 wide, column 8 of row
// 0 would give id 8, which is a2.
bool Topology::inGrid(Coords at) const {
  return at[0] >= 0 && at[0] < dimensions_[0] && at[1] >= 0 && at[1] < dimensions_[1];
}

int Topology::maxPossibleLine(int cell, const std::vector<int>& directions) const {
  int longest = 0;
  for (int direction : directions) longest = std::max(longest, getCell(cell).maxLineLengths.at(direction));
  return longest;
}

void Topology::unlink(int cell) {
  deadCells_.at(cell) = true;
  for (int d = 0; d < numDirections(); ++d) {
    // A reference into the table, so it must serve as the index for the way back before it is set
    // to -1.
    int& neighbour = adjacencies_[cell][d];
    if (neighbour == -1) continue;
    adjacencies_[neighbour][opp(d)] = -1;
    neighbour = -1;
  }
}

void Topology::putNamedDirection(std::string name, std::vector<int> directions) {
  std::erase_if(namedDirections_, [&](const NamedDirections& present) { return present.name == name; });
  namedDirections_.push_back({std::move(name), std::move(directions)});
}

void Topology::setNamedDirections() {
  namedDirections_.clear();
  for (int d = 0; d < numDirections(); ++d) putNamedDirection(std::string(directions_[d].name), {d});
  std::vector<Direction> all = directions_;
  all.insert(all.end(), extraDirections.begin(), extraDirections.end());
  // Each direction gets a "-wards" list, even an empty one, but a plain name only where a vector
  // matches. With the directions of SquareAll, "top" becomes {1} and "top-wards" {0, 1, 2}.
  for (const Direction& direction : all) {
    std::vector<int> towards;
    for (int d = 0; d < numDirections(); ++d) {
      if (isTowards(direction.vector, directions_[d].vector)) towards.push_back(d);
      if (direction.vector == directions_[d].vector) putNamedDirection(std::string(direction.name), {d});
    }
    putNamedDirection(std::string(direction.name) + "-wards", towards);
  }
  std::vector<int> every(directions_.size());
  std::iota(every.begin(), every.end(), 0);
  putNamedDirection("all", every);
  putNamedDirection("flat", every);
}

void Topology::setWrapping(const Value& config) {
  wraps_.assign(directions_.size(), false);
  // A bool sets or clears all directions at once, while an index or a name only adds. An index out
  // of range or an unknown name changes nothing.
  const auto wrap = [&](const Value& which) {
    if (const bool* all = which.as<bool>()) wraps_.assign(directions_.size(), *all);
    const int index = JSONUtilities::asInt(which).value_or(-1);
    if (index >= 0 && index < numDirections()) wraps_[index] = true;
    const std::string* name = which.as<std::string>();
    for (int d = 0; name && d < numDirections(); ++d) {
      if (equalIgnoringCase(*name, directions_[d].name)) wraps_[d] = true;
    }
  };
  const Value directions = JSONUtilities::valueForKey(config, QuovConstants::WRAP_DIRECTIONS);
  if (const List* several = directions.as<List>()) {
    for (const Value& direction : **several) wrap(direction);
  } else {
    wrap(directions);
  }
}

void Topology::setDimensions(const Value& config) {
  // Rows and columns fall back to the size: {"size": 5, "cols": 7} gives 7 columns and 5 rows.
  const int size = JSONUtilities::findInt(config, QuovConstants::SIZE, 8);
  const int rows = JSONUtilities::findInt(config, QuovConstants::ROWS, size);
  const int cols = JSONUtilities::findInt(config, QuovConstants::COLS, size);
  constexpr int letters = 26;  // columns are named a to z
  if (rows < 1 || rows > letters || cols < 1 || cols > letters) {
    throw std::invalid_argument("A board can't have " + std::to_string(cols) + " columns and " + std::to_string(rows) +
                                " rows");
  }
  parameters_ = map({{QuovConstants::ROWS.data(), rows}, {QuovConstants::COLS.data(), cols}, {"size", size}});
  dimensions_ = {cols, rows};
}

int Topology::next(int cell, Coords vector) const {
  const Coords from = calcCoords(cell), to{from[0] + vector[0], from[1] + vector[1]};
  return onBoard(to) ? calcCellId(to) : -1;
}

void Topology::setAdjacencies() {
  const int cells = CellCount(), directions = numDirections();
  adjacencies_.assign(cells, std::vector<int>(directions));
  for (int cell = 0; cell < cells; ++cell) {
    for (int d = 0; d < directions; ++d) {
      int neighbour = nextCellInDirn(cell, d);
      if (neighbour == -1 && wraps_[d]) {  // the far end of the line
        neighbour = cell;
        // Walks back from the edge to the last cell on the board: with NE wrapped on 8x8, h3 goes
        // back over g2 to f1. The corner a8 has no cell behind it and becomes its own neighbour.
        for (int c = cell; c != -1; c = nextCellInDirn(c, opp(d))) neighbour = c;
      }
      adjacencies_[cell][d] = neighbour;
    }
  }
  neighbours_.assign(cells, {});
  validDirections_.assign(cells, {});
  radials_.assign(cells, std::vector<std::vector<int>>(directions));
  // A second pass, because radial follows the steps of other cells, which must all be set by then.
  // neighbours_ and validDirections_ grow together, so equal positions belong to the same step.
  for (int cell = 0; cell < cells; ++cell) {
    for (int d = 0; d < directions; ++d) {
      radials_[cell][d] = radial(cell, d);
      if (adjacencies_[cell][d] == -1) continue;
      neighbours_[cell].push_back(adjacencies_[cell][d]);
      validDirections_[cell].push_back(d);
    }
  }
}

// On a board that wraps, a line ends where it began.
std::vector<int> Topology::radial(int cell, int direction) const {
  std::vector<int> line;
  for (int c = adjacencies_[cell][direction]; c != -1 && c != cell; c = adjacencies_[c][direction]) line.push_back(c);
  return line;
}

void Topology::setRegions() {
  regions_.clear();
  for (const Direction& direction : directions_) addRegion(direction);
  for (const Direction& direction : extraDirections) addRegion(direction);
  for (int d = 0; d < numDirections(); ++d) {
    const std::string name(directions_[d].name), following(directions_[(d + 1) % numDirections()].name);
    const Region& other = findRegion(following + "-wards");
    // Added only after the loop, since push_back could move the regions being read. In SquareAll,
    // "N-NE-side" is the top row: what the top edge shares with the top and right edges together.
    Region side{name + "-" + following + "-side", {}};
    for (int cell : findRegion(name + "-wards").cellIds) {
      if (other.contains(cell)) side.cellIds.push_back(cell);
    }
    regions_.push_back(std::move(side));
  }
}

// The edge in this direction, and the far ends of its longest lines.
void Topology::addRegion(const Direction& direction) {
  std::vector<int> lengths(CellCount());  // of the longest line that ends in the cell
  for (int cell = 0; cell < CellCount(); ++cell) {
    // Walks with next, so a wrapping board has edges too. For NE on 8x8, lines end in the 15 cells
    // of the top row and right column, which form "NE-wards"; only h8 ends a line of 8, so it
    // alone is "NE". Cells where no line ends keep length 0.
    int length = 1, last = cell;
    for (int c = next(cell, direction.vector); c != -1; c = next(c, direction.vector)) {
      last = c;
      ++length;
    }
    lengths[last] = std::max(lengths[last], length);
  }
  const int longest = *std::max_element(lengths.begin(), lengths.end());
  Region edge{std::string(direction.name) + "-wards", {}}, ends{std::string(direction.name), {}};
  for (int cell = 0; cell < CellCount(); ++cell) {
    if (lengths[cell] > 0) edge.cellIds.push_back(cell);
    if (lengths[cell] == longest) ends.cellIds.push_back(cell);
  }
  regions_.push_back(std::move(edge));
  regions_.push_back(std::move(ends));
}

void Topology::setCells() {
  cells_.clear();
  for (int id = 0; id < CellCount(); ++id) {
    const Coords at = calcCoords(id);
    // On 8x8, id 18 is column 2, row 2: label c3, world position (-0.5, -0.5). The first column
    // lies at -1 and the last at 0.75, short of 1.
    Cell cell{.cellId = id,
              .label = static_cast<char>('a' + at[0]) + std::to_string(at[1] + 1),
              .nbors = adjacencies_[id],
              .regions = {},
              .gridPos = at,
              .worldPos = {at[0] * 2.0 / dimensions_[0] - 1, at[1] * 2.0 / dimensions_[1] - 1},
              .isDead = deadCells_[id],
              .maxLineLengths = {}};
    for (const Region& region : regions_) {
      if (region.contains(id)) cell.regions.push_back(region.name);
    }
    for (int d = 0; d < numDirections(); ++d) {
      // The cell itself counts once between its two arms: without wrapping, c3 on 8x8 has 5 cells
      // to the north and 2 to the south, which makes 8.
      cell.maxLineLengths.push_back(static_cast<int>(1 + radials_[id][d].size() + radials_[id][opp(d)].size()));
    }
    cells_.push_back(std::move(cell));
  }
}

// Clockwise, so that opp's four places on lead from N (1) to S (5). The index lists in
// setNamedDirections rely on this order too.
SquareAll::SquareAll()
    : Topology("SquareAll", {{"NW", {-1, 1}},
                             {"N", {0, 1}},
                             {"NE", {1, 1}},
                             {"E", {1, 0}},
                             {"SE", {1, -1}},
                             {"S", {0, -1}},
                             {"SW", {-1, -1}},
                             {"W", {-1, 0}}}) {}

void SquareAll::setNamedDirections() {
  // Must come first, because the base version clears the list.
  Topology::setNamedDirections();
  putNamedDirection("orthogonal", {1, 3, 5, 7});
  putNamedDirection("diagonal", {0, 2, 4, 6});
}

}  // namespace orvu
