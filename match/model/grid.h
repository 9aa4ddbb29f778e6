// What the board consists of for a finger: squares, and whatever stands on them.
#pragma once

#include "match/model/square.h"
#include "runtime/object.h"
#include "runtime/particles.h"

// Takes the taps of its square: the ground, a worker, each piece of a tower. Who is meant by a tap depends on all that
// lies under the finger; the match finds out.
class OnSquare : public runtime::Component {
 public:
  virtual Square square() const;  // read from its place
  void onTap(runtime::Vec2 screenPoint) override;
};

// What floats over a worker or a square that may be chosen: a tap on it is a tap on what stands below.
class FloatingMark : public OnSquare {};

// The ground of a square. 25 of them lie on the board, 24 around it.
//
// Its object is named "Grid (i,j)", i = x + 3, j = z + 3, and lies under "Grids".
class Grid : public OnSquare {
 public:
  runtime::Ref<runtime::ParticleSystem> m_FlameEnchant;  // lit on squares that can be built on, on top of the tower

  void Destroy() { object().destroy(); }
};
