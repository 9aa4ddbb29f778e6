// Two looks of one marker: it may be chosen now, or not.
#pragma once

#include "runtime/particles.h"

class ToggleMaterialParticleSystem : public runtime::Component {
 public:
  runtime::Color activeMaterial, inactiveMaterial{0.74f, 0.73f, 0.69f, 1};
  bool startActive = true;

  void SetActive(bool active) {
    startActive = active;
    if (auto* particle = object().get<runtime::ParticleSystem>())
      particle->startColor = active ? activeMaterial : inactiveMaterial;
  }
  void begin() override { SetActive(startActive); }
};
