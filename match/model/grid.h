// Grid: a square of the board that takes taps. 25 of them lie on the board, 24 around it.
//
// Its object is named "Grid (i,j)", i = x + 3, j = z + 3, and lies under "Grids".
#pragma once

#include "match/model/square.h"
#include "runtime/object.h"
#include "runtime/particles.h"

class Match;

class Grid : public runtime::Component {
 public:
  Match* GM = nullptr;
  runtime::Ref<runtime::ParticleSystem> m_FlameEnchant;  // lit on squares that can be built on
  Square square() const;                                 // read from its place

  void begin() override;
  void Destroy() { object().destroy(); }
  void onPointerDown() override;
};
