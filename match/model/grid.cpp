#include "match/model/grid.h"

#include <cmath>

#include "match/model/match.h"

void Grid::begin() { GM = Match::current(); }

Square Grid::square() const {
  const runtime::Vec3 at = object().position();
  return {int(std::lround(at.x / GM->gridSize)), int(std::lround(at.z / GM->gridSize))};
}

void Grid::onPointerDown() {
  if (GM) GM->tapped(*this);
}
