// What god builds bring along: pictures over the screen, waves, a light.
#pragma once

#include "runtime/model.h"
#include "runtime/object.h"
#include "runtime/widgets.h"

// A picture over the screen that stays over a point of the board, wherever the camera goes.
class OverPoint : public runtime::Component {
 public:
  void frameStep() override;

 protected:
  runtime::Vec3 _targetPosition;
  float above = 0;
};

// It appears over the square that is built on and comes down on it: the earth of Atlas, Selene's moon.
class AtlasUIController : public OverPoint {
 public:
  static constexpr double kArrival = 0.9;
  void Init(runtime::Vec3 targetPosition);

 private:
  runtime::Sequence Animate();
};

// A clock over the tower, whose hand runs back.
class ChronosUIController : public OverPoint {
 public:
  void Init(runtime::Vec3 targetPosition, int step);  // steps of a fifth of a turn

  runtime::Ref<runtime::Object> m_handPivot;  // set by the template

 private:
  runtime::Sequence Animate(int step);
};

// Waves turn pale after a second and roll on until the build step is over.
class PoseidonWaveAnimation : public runtime::Component {
 public:
  void begin() override { start(fade()); }

 private:
  runtime::Sequence fade();
};

// A light that goes out within a second.
class AsteriaLightController : public runtime::Component {
 public:
  void frameStep() override;

 private:
  float _intensity = 20;
};
