// ParticleLook: what one particle looks like now, in space and on a canvas. For the runtime's own sources.
#pragma once

#include "runtime/painter.h"
#include "runtime/particles.h"

namespace runtime {

inline bool liesFlat(const ParticleStyle& style) {
  return style.flat || style.shape == ParticleStyle::kRing || style.shape == ParticleStyle::kTile;
}

class ParticleLook {
 public:
  ParticleLook(const ParticleSystem&, const ParticleSystem::Particle&);
  bool seen() const { return size_ > 0 && color_.a > 0; }
  float turn = 0;                          // of the particle itself, against the clock
  void draw(Painter&, Vec2 moving) const;  // around (0, 0), in the system's units

 private:
  const ParticleStyle& style_;
  Color color_;
  float size_;
  Color edge_;
};

}  // namespace runtime
