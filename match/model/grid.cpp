#include "match/model/grid.h"

#include <cmath>

#include "match/model/match.h"

Square OnSquare::square() const {
  const runtime::Vec3 at = object().position();
  const float size = Match::current()->gridSize;
  return {int(std::lround(at.x / size)), int(std::lround(at.z / size))};
}

void OnSquare::onTap(runtime::Vec2 screenPoint) {
  if (Match* match = Match::current()) match->tapped(screenPoint);
}
