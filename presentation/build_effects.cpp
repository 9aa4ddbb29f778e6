/*
 * Shows the passing pictures, waves and light of god builds. Init gives a screen picture its board
 * point and starts the sequence that grows it, plays it and at last destroys its object. Meanwhile
 * frameStep places the picture over that point in each frame, at a height that the sequence may
 * change through the shared offset. The light fades in its own frameStep and destroys its object
 * as well.
 */
#include "presentation/build_effects.h"

#include <algorithm>

#include "runtime/app.h"
#include "runtime/particles.h"
#include "runtime/tween.h"

using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

void OverPoint::frameStep() {
  const runtime::Camera* camera = app().mainCamera();
  if (!camera) return;
  const runtime::Vec2 place = camera->toScreen(_targetPosition + runtime::Vec3{0, above, 0});
  // Half the picture's height is kept free at the top: on a screen 1000 high, a picture of 200
  // gets no higher than 900.
  const float highest = app().screenHeight() - object().get<runtime::Box>()->size.y / 2;
  object().setPosition({place.x, std::min(place.y, highest), 0});
}

void AtlasUIController::Init(runtime::Vec3 targetPosition) {
  _targetPosition = targetPosition;
  start(Animate());
}

runtime::Sequence AtlasUIController::Animate() {
  object().setLocalScale(0);
  tween::scale(object(), 1, 0.4).curve(ease::outBack);
  tween::value(object(), 3, 0.4f, kArrival, [this](float height) { above = height; }).curve(ease::inOutQuad);
  co_await seconds(kArrival);
  tween::scale(object(), 0, 0.25).curve(ease::inBack);
  co_await seconds(0.25);
  object().destroy();
}

void ChronosUIController::Init(runtime::Vec3 targetPosition, int step) {
  _targetPosition = targetPosition;
  above = 2.5f;
  // The hand starts one step before its goal and later makes a full turn besides. For step 2 it
  // goes from -72 to -504 degrees, which is 360 plus 72.
  m_handPivot->setLocalAngles({0, 0, float(step - 1) * -72});
  start(Animate(step));
}

runtime::Sequence ChronosUIController::Animate(int step) {
  object().setLocalScale(0);
  tween::scale(object(), 1, 0.4).curve(ease::outBack);
  co_await seconds(0.3);
  tween::rotateZ(*m_handPivot, float(step) * -72 - 360, 0.9).curve(ease::inOutQuad);
  co_await seconds(1.1);
  tween::scale(object(), 0, 0.25).curve(ease::inBack);
  co_await seconds(0.25);
  object().destroy();
}

runtime::Sequence PoseidonWaveAnimation::fade() {
  co_await seconds(1);
  for (auto* waves : object().allInChildren<runtime::ParticleSystem>()) waves->startColor = {1, 1, 1, 0.2f};
}

void AsteriaLightController::frameStep() {
  _intensity -= 20 * float(app().clock.frame);
  if (auto* light = object().get<runtime::PointLight>()) light->intensity = _intensity;
  if (_intensity < 0) object().destroy();
}
