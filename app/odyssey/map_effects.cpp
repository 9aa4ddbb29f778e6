#include "app/odyssey/map_effects.h"

#include <cmath>

#include "runtime/app.h"
#include "runtime/noise.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"

using namespace runtime;

void OdysseyGlow::begin() { rand = app().random(0, 100); }

void OdysseyGlow::frameStep() {
  constexpr double kSteps = 12;  // a second: nothing else moves on a map at rest, and each shows the whole picture anew
  const float at = rand + float(std::floor(app().clock.time * kSteps) / kSteps) * frequency, n = noise(at, at);
  object().setLocalScale(startScale + n * scaleAdd);
  object().get<CanvasGroup>()->opacity = startAlpha + n * alphaAdd;
}

// It trembles faster and faster, then it bursts.
void LockBreakFragmentParticleSystem::frameStep() {
  if (_elapsed >= 1) return;
  const auto dt = float(app().clock.frame);
  _frequency += dt * (dt + 1) * 30;
  _elapsed += dt;
  object().setLocalScale(_elapsed < 1 ? std::sin(_elapsed * _frequency) * 0.05f + 0.7f : 0.7f);
}

Sequence LockBreakFragmentParticleSystem::burst() {
  co_await seconds(1);
  scatter(lockFrontFragments, app().random(600, 800), 2, 720);
  co_await seconds(0.125);
  scatter(lockBackFragments, app().random(400, 500), 1, 90);
  co_await seconds(4);
  object().destroy();
}

void LockBreakFragmentParticleSystem::scatter(const std::vector<Ref<Object>>& pieces, float far, double time,
                                              float turn) {
  float angle = app().random(0, 360);
  for (const auto& piece : pieces) {
    const float a = angle * kRadians;
    tween::moveLocal(*piece, piece->localPosition() + Vec3{std::cos(a) * far, std::sin(a) * far, 0}, time)
        .curve(ease::outQuad);
    tween::rotateZ(*piece, app().random(-turn, turn), 3).curve(ease::outQuad);
    tween::opacity(*piece, 0, 1).curve(ease::inQuad).delay(1);
    angle += 360 / float(pieces.size());
  }
}
