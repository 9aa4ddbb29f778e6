// How a worker arrives, steps, goes and wins.
#include <algorithm>
#include <cmath>

#include "match/model/match.h"
#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/speed.h"
#include "presentation/victory.h"
#include "runtime/model.h"

using namespace animation;
using runtime::App;
using runtime::nextFrame;
using runtime::seconds;
using runtime::until;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

// The camera was set back since the last victory began: a zoom that still runs must not change the new view.
const runtime::PerApp<bool> cameraWasReset{false};

// A little unsteadiness around the direction in which the worker moves.
void wobble(Object& pawn, Vec3 rest, double duration) {
  App& app = App::current();
  const float x = app.random(-5, 5), y = app.random(-5, 5), z = app.random(-5, 5);
  tween::rotate(pawn, rest + Vec3{x, y, z}, duration);
}

// The angles that turn the camera towards the winner once the pivot stands below him.
Vec3 anglesTowards(Object& pivot, Object& camera, Vec3 winner) {
  const Vec3 pivotPlace = pivot.position(), cameraAngles = camera.localAngles();
  pivot.setPosition({winner.x, pivotPlace.y, winner.z});
  camera.lookAt(winner);
  const Vec3 towards = camera.localAngles();
  camera.setLocalAngles(cameraAngles);
  pivot.setPosition(pivotPlace);
  return towards;
}

}  // namespace

runtime::Sequence PawnAnimationController::SpawnPawn(Object pawn, Vec3 end) {
  const double k = workerSpeed;
  pawn->setLocalPosition(end + Vec3{0, 5, 0});
  Ref<runtime::Object> shadow = castShadow(*pawn);
  tween::localY(*pawn, end.y, 0.5 * k).curve(ease::inQuad);
  co_await seconds(0.5 * k);

  land(*pawn, shadow);
  effectLeftBy(*pawn, "BaseMoveEndParticleSystem", {0, -0.75f, 0}).setLocalScale(1);
  tween::localY(*pawn, end.y + 0.25f, 0.25 * k).curve(ease::outQuad);
  co_await seconds(0.25 * k);
  tween::localY(*pawn, end.y, 0.25 * k).curve(ease::inQuad);
  co_await seconds(0.25 * k);

  finihedPawn = true;
  co_await nextFrame();
}

runtime::Sequence PawnAnimationController::MovePawn(Object pawn, Vec3 start, Vec3 end, bool updatefinished) {
  const double k = workerSpeed;
  const float facing = std::atan2(end.x - start.x, end.z - start.z) * runtime::kDegrees;
  const float top = std::max(start.y, end.y) + 1;
  pawn->setLocalPosition(start);
  const Vec3 rest{pawn->localAngles().x, facing, pawn->localAngles().z};

  // It turns and crouches.
  tween::rotate(*pawn, rest, 0.25 * k);
  Ref<runtime::Object> shadow = castShadow(*pawn);
  effectLeftBy(*pawn, "PawnMoveStartParticleSystem", {0, -0.85f, 0});
  tween::localY(*pawn, start.y + 1, 0.1 * k);
  co_await seconds(0.25 * k);
  tween::localY(*pawn, start.y, 0.1 * k);
  tween::rotate(*pawn, rest, 0.1 * k);
  co_await seconds(0.1 * k);

  // It flies over and comes down.
  tween::localX(*pawn, end.x, k).curve(ease::inOutBack);
  tween::localZ(*pawn, end.z, k).curve(ease::inOutBack);
  tween::localY(*pawn, top, 0.4 * k).curve(ease::inBack);
  for (int swing = 0; swing < 3; ++swing) {
    wobble(*pawn, rest, 0.2 * k);
    co_await seconds(0.2 * k);
  }
  tween::localY(*pawn, end.y, 0.4 * k).curve(ease::outBack);
  wobble(*pawn, rest, 0.2 * k);
  co_await seconds(0.2 * k);

  tween::rotate(*pawn, rest, 0.2 * k);
  effectLeftBy(*pawn, "PawnMoveEndParticleSystem", {0, -0.75f, 0});
  if (shadow) shadow->destroy();
  co_await seconds(0.2 * k);

  if (updatefinished) finihed = true;
  co_await nextFrame();
}

runtime::Sequence PawnAnimationController::DestroyPawn(Object pawn) {
  pawn->add<GrayscaleEffect>();
  App& app = App::current();
  float strength = 0;
  for (const double duration : {0.3, 0.25, 0.2, 0.15, 0.1, 0.05}) {
    ++strength;
    const Vec3 from = pawn->localAngles();
    tween::rotateX(*pawn, from.x + app.random(-strength, strength), duration).curve(ease::shake);
    tween::rotateY(*pawn, from.y + app.random(-strength, strength), duration).curve(ease::shake);
    tween::rotateZ(*pawn, from.z + app.random(-strength, strength), duration).curve(ease::shake);
    co_await seconds(duration);
  }

  runtime::Object* board = pawn->parent();
  runtime::Object& explosion = app.createFrom("GrayExplodeParticleSystem", board ? board->parent() : nullptr);
  explosion.setPosition(pawn->position());
  explosion.setLocalAngles({});
  pawn->destroy();
  finiheddestroy = true;
  co_await nextFrame();
}

runtime::Sequence PawnAnimationController::VictoryPawn(Object pawn, bool waitforMaenads) {
  co_await until([] { return !Match::current() || !Match::current()->CoroutineRunning(false); });
  if (waitforMaenads) co_await until([] { return finihedMaenads.get(); });

  App& app = App::current();
  runtime::Object* world = pawn->parent() ? pawn->parent()->parent() : nullptr;
  cameraWasReset = false;

  // He rises in the light of a clear sky.
  app.createFrom("PawnVictoryParticleSystem", world).setPosition(pawn->position() + Vec3{0, 3, 0});
  tween::localY(*pawn, pawn->localPosition().y + 2, 1.5).curve(ease::outQuad);
  tween::value(*pawn, app.ambientLight, 2, 1.5, UpdateAmbientLight);
  runtime::Object& beam = app.createFrom("VictoryBlobLightProjector", world);
  beam.setPosition(pawn->position() + Vec3{0, 60, 0});
  tween::y(beam, beam.position().y - 40, 1.5).curve(ease::inOutQuad);

  Object pivot = app.find("CameraPivot");
  tween::moveLocal(*pivot, {}, 0.5).curve(ease::inQuad);
  tween::rotateLocal(*pivot, {0, pivot->localAngles().y, 0}, 0.5).curve(ease::inQuad);
  co_await seconds(0.5);

  runtime::Camera& camera = *app.mainCamera();
  const Vec3 winner = pawn->position();
  tween::move(*pivot, {winner.x, pivot->position().y, winner.z}, 1.5).curve(ease::inOutQuad);
  tween::rotateLocal(camera.object(), anglesTowards(*pivot, camera.object(), winner), 1.5).curve(ease::inOutQuad);
  tween::value(*pawn, camera.orthographicSize, 5, 4, UpdateCameraSize).curve(ease::inOutQuad);
  co_await seconds(1.5);

  if (!cameraWasReset) {
    pawn->add<PawnRotateAndBob>();
    pivot->add<VictoryRotateCamera>();
  }
  finihed = true;
  co_await nextFrame();
}

runtime::Sequence PawnRotateAndBob::turnAndBob() {
  for (float step = -1;; step = -step) {
    tween::rotateY(object(), object().localAngles().y + 180, 3);
    tween::y(object(), object().position().y + step, 3).curve(ease::inOutSine);
    co_await seconds(3);
  }
}

runtime::Sequence VictoryRotateCamera::circle() {
  for (;;) {
    tween::rotateY(object(), object().localAngles().y + 11.25f, 0.375);
    co_await seconds(0.375);
  }
}

void GrayscaleEffect::frameStep() {
  dt = std::min(dt + float(app().clock.frame), 1.f);
  for (auto* seen : object().allInChildren<runtime::MeshRenderer>()) seen->material.gray = dt;
}

// --- Camera and light

void PawnAnimationController::UpdateAmbientLight(float to) { App::current().ambientLight = to; }

void PawnAnimationController::UpdateCameraSize(float to) {
  if (runtime::Camera* camera = App::current().mainCamera(); camera && !cameraWasReset) camera->orthographicSize = to;
}

runtime::Sequence PawnAnimationController::ResetCamera() {
  App& app = App::current();
  cameraWasReset = true;
  tween::cancelAll(app);
  for (auto* orbit : app.allComponents<VictoryRotateCamera>()) orbit->Dispose();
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
  return over();
}
