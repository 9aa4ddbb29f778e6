#include "presentation/build_effects.h"

#include "runtime/app.h"
#include "runtime/particles.h"
#include "runtime/tween.h"

using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

void AtlasUIController::Init(runtime::Vec3 targetPosition) {
  _targetPosition = targetPosition;
  start(Animate());
}

void AtlasUIController::begin() { m_BG->opacity = 0; }

void AtlasUIController::frameStep() {
  if (const runtime::Camera* camera = app().mainCamera()) {
    const runtime::Vec2 place = camera->toScreen(_targetPosition);
    m_earth->object().setPosition({place.x, place.y, 0});
  }
  // Out of the dark, through cyan, to its own colours.
  if (auto* picture = m_earth->object().get<runtime::Picture>())
    picture->tint = {_v * (1 - _s), _v, _v, picture->tint.a};
}

runtime::Sequence AtlasUIController::Animate() {
  runtime::Object& earth = m_earth->object();
  object().get<runtime::CanvasGroup>()->opacity = 0;
  earth.setLocalScale(0);
  tween::opacity(object(), 1, 0.25).curve(ease::inOutQuad);
  co_await seconds(0.5);
  tween::opacity(m_BG->object(), 1, 1).curve(ease::inOutQuad);
  tween::scale(earth, 0.5f, 1);
  tween::value(object(), 1, 0, 1, [this](float s) { _s = s, _v = 1 - s; });
  co_await seconds(1);
  tween::scale(earth, 0, 0.5).curve(ease::inBack);
  tween::opacity(m_BG->object(), 0, 0.5).curve(ease::inOutQuad);
  co_await seconds(0.5);
  object().destroy();
}

void ChronosUIController::Init(runtime::Vec3, int step) {
  m_handPivot->setLocalAngles({0, 0, float(step - 1) * -72});
  start(Animate(step));
}

runtime::Sequence ChronosUIController::Animate(int step) {
  runtime::Object& face = m_face->object();
  object().get<runtime::CanvasGroup>()->opacity = 0;
  face.setLocalScale(0);
  tween::opacity(object(), 1, 0.5).curve(ease::inOutQuad);
  co_await seconds(0.5);
  tween::scale(face, 1, 1).curve(ease::outBack);
  co_await seconds(0.5);
  tween::rotateZ(*m_handPivot, float(step) * -72 - 1080, 1.5).curve(ease::inOutQuad);
  co_await seconds(1.5);
  tween::opacity(m_BG->object(), 0, 0.5).curve(ease::inOutQuad);
  co_await seconds(0.5);
  tween::scale(face, 4, 0.75).curve(ease::inBack);
  tween::opacity(object(), 0, 1).curve(ease::inOutQuad);
  co_await seconds(1);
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

void MorpheusParticlePivot::frameStep() {
  const runtime::Camera* camera = app().mainCamera();
  if (!camera) return;
  const auto ray = camera->rayThrough({ViewPoint.x * runtime::App::kScreenWidth, ViewPoint.y * app().screenHeight()});
  object().setPosition(ray.origin + ray.direction * ViewPoint.z);
}
