// Small movements of the map: lanterns that flicker, and the pieces of a lock that breaks.
#pragma once

#include <vector>

#include "runtime/object.h"

class OdysseyGlow : public runtime::Component {
 public:
  float frequency = 6, startScale = 3, scaleAdd = 1, startAlpha = 0.35f, alphaAdd = 0;
  void begin() override;
  void frameStep() override;

 private:
  float rand = 0;
};

class LockBreakFragmentParticleSystem : public runtime::Component {
 public:
  std::vector<runtime::Ref<runtime::Object>> lockFrontFragments, lockBackFragments;
  void begin() override { start(burst()); }
  void frameStep() override;

 private:
  runtime::Sequence burst();
  void scatter(const std::vector<runtime::Ref<runtime::Object>>&, float far, double time, float turn);
  float _elapsed = 0, _frequency = 1;
};
