#include "presentation/scenery.h"

#include <numbers>

#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "runtime/tween.h"

using runtime::seconds;
using runtime::Vec3;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

float wave(float offset, float frequency, float amplitude, float t) {
  return std::sin(2 * kPi * offset + kPi * frequency * t) * amplitude;
}
Vec3 wave(Vec3 offset, Vec3 frequency, Vec3 amplitude, float t) {
  return {wave(offset.x, frequency.x, amplitude.x, t), wave(offset.y, frequency.y, amplitude.y, t),
          wave(offset.z, frequency.z, amplitude.z, t)};
}

}  // namespace

void AutomaticMovementAnimation::begin() {
  _startPosition = object().localPosition();
  _startRotation = object().localAngles();
}

void AutomaticMovementAnimation::frameStep() {
  float t = float(app().clock.time);
  if (stepsPerSecond > 0) t = std::floor(t * stepsPerSecond) / stepsPerSecond;
  object().setLocalPosition(_startPosition + wave(SinPosOff, SinPosFreq, SinPosAmp, t));
  object().setLocalAngles(_startRotation + wave(SinRotOff, SinRotFreq, SinRotAmp, t) + RotOverTime * t);
}

void TappableScenery::playSounds() {
  if (!soundon) start(sound());
}

runtime::Sequence TappableScenery::sound() {
  if (!soundIsReady()) co_return;
  soundon = true;
  for (const char* event : sounds()) playEffect(event);
  co_await seconds(1.5);  // one at a time: it has faded by then
  soundon = false;
}

void TappableScenery::hide() {
  for (auto* seen : object().allInChildren<runtime::MeshRenderer>()) seen->visible = false;
}

void Clouds::onTap(runtime::Vec2) {
  auto* mesh = object().getInChildren<runtime::MeshRenderer>();
  auto* rain = object().getInChildren<runtime::ParticleSystem>();
  if (!rain || !mesh || !mesh->visible) return;
  hide();
  rain->play();
  playSounds();
}

void Boats::onTap(runtime::Vec2) {
  if (_exploded) return;
  _exploded = true;
  playSounds();
  app().createFrom("BoatExplosionParticleEffect", &object());
  hide();
}

void Sheeps::onTap(runtime::Vec2) {
  if (_animated) return;
  _animated = true;
  if (auto* collider = object().get<runtime::Collider>()) collider->setEnabled(false);
  start(fly());
}

runtime::Sequence Sheeps::fly() {
  playSounds();
  if (auto* sway = object().getInChildren<AutomaticMovementAnimation>()) sway->setEnabled(false);
  const float a = app().random(0, 2 * kPi);
  tween::move(object(), {std::cos(a), 3, std::sin(a)}, 0.5).curve(ease::outQuad);
  co_await seconds(0.5);
  tween::move(object(), {2 * std::cos(a), -3, 2 * std::sin(a)}, 1).curve(ease::inQuad);
  co_await seconds(1);
  hide();
}
