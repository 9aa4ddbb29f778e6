// How a worker arrives, steps, goes and wins.
#include <algorithm>

#include "match/model/match.h"
#include "presentation/motion.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/speed.h"
#include "presentation/victory.h"
#include "runtime/model.h"

using namespace animation;

runtime::Sequence PawnAnimationController::SpawnPawn(Object pawn, Vec3 end) {
  const double k = workerSpeed;
  pawn->setLocalPosition(end + Vec3{0, 5, 0});
  Shadow shadow(*pawn);
  tween::localY(*pawn, end.y, 0.5 * k).curve(ease::inQuad);
  co_await seconds(0.5 * k);

  shadow.land();
  leaveDust(*pawn, "BaseMoveEndParticleSystem");
  tween::localY(*pawn, end.y + 0.25f, 0.25 * k).curve(ease::outQuad);
  co_await seconds(0.25 * k);
  tween::localY(*pawn, end.y, 0.25 * k).curve(ease::inQuad);
  co_await seconds(0.25 * k);
}

runtime::Sequence PawnAnimationController::MovePawn(Object pawn, Vec3 start, Vec3 end) {
  co_await hop(pawn, start, end);
}

runtime::Sequence PawnAnimationController::DestroyPawn(Object pawn) { co_await crumble(pawn); }

// The view stays as it is: everybody wants to see how it was won. Light falls on the hero, the others hop with him.
runtime::Sequence PawnAnimationController::VictoryPawn(Object pawn, bool hero) {
  co_await until([] { return !Match::current() || !Match::current()->CoroutineRunning(false); });

  pawn->add<PawnRotateAndBob>();
  if (!hero) co_return;
  App& app = App::current();
  runtime::Object* world = pawn->parent() ? pawn->parent()->parent() : nullptr;
  const Vec3 feet = pawn->position();
  app.createFrom("PawnVictoryParticleSystem", world).setPosition(feet);
  app.createFrom("VictoryBlobLightProjector", world).setPosition(feet + Vec3{0, 0.06f, 0});  // below his foot
}

runtime::Sequence PawnRotateAndBob::turnAndBob() {
  constexpr int kHops = 4;
  constexpr double kUp = 0.28;
  const float feet = object().localPosition().y;
  for (int i = 0; i < kHops; ++i) {
    tween::rotateY(object(), object().localAngles().y + 180, 2 * kUp).curve(ease::inOutSine);
    tween::localY(object(), feet + 0.8f, kUp).curve(ease::outQuad);
    co_await seconds(kUp);
    tween::localY(object(), feet, kUp).curve(ease::inQuad);
    co_await seconds(2 * kUp);
  }
}

void GrayscaleEffect::frameStep() {
  dt = std::min(dt + float(app().clock.frame), 1.f);
  for (auto* seen : object().allInChildren<runtime::MeshRenderer>()) seen->material.gray = dt;
}

// --- Camera and light

void PawnAnimationController::UpdateAmbientLight(float to) { App::current().ambientLight = to; }

void PawnAnimationController::ResetCamera() {
  App& app = App::current();
  tween::cancelAll(app);
  if (runtime::Object* pivot = app.find("CameraPivot")) {
    pivot->setPosition({});
    pivot->setLocalAngles({0, -75, 0});
  }
  if (runtime::Camera* camera = app.mainCamera()) {
    camera->object().setLocalAngles({46.83f, 0, 0});
    camera->orthographicSize = 9;
  }
  UpdateAmbientLight(3.13f);
  destroyByTag("PawnVictoryEffect");
}
