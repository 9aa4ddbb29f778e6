// What god builds bring along: pictures over the screen, waves, a light, sand.
#pragma once

#include "runtime/model.h"
#include "runtime/object.h"
#include "runtime/widgets.h"

// A dark screen with one picture, which grows over the square that is built on: the earth of Atlas, Selene's moon.
class AtlasUIController : public runtime::Component {
 public:
  void Init(runtime::Vec3 targetPosition);
  void begin() override;
  void frameStep() override;

  runtime::Ref<runtime::CanvasGroup> m_BG, m_earth;  // set by the template

 private:
  runtime::Sequence Animate();
  runtime::Vec3 _targetPosition;
  float _s = 0, _v = 1;  // of the picture's colour
};

// A clock whose hand runs back.
class ChronosUIController : public runtime::Component {
 public:
  void Init(runtime::Vec3 targetPosition, int step);  // steps of a fifth of a turn

  runtime::Ref<runtime::CanvasGroup> m_BG, m_face;  // set by the template
  runtime::Ref<runtime::Object> m_handPivot;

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

// Stays at one place of the picture, whatever the camera does.
class MorpheusParticlePivot : public runtime::Component {
 public:
  runtime::Vec3 ViewPoint;  // 0 to 1 across and up, and the distance from the camera
  void frameStep() override;
};
