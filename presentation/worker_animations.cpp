// How a worker arrives, steps, goes and wins.
#include <algorithm>

#include "match/model/match.h"
#include "presentation/building_animation_controller.h"
#include "presentation/motion.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/speed.h"
#include "presentation/victory.h"
#include "runtime/model.h"

using namespace animation;
using runtime::App;
using runtime::seconds;
using runtime::until;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

// The camera was set back since the last victory began: a zoom that still runs must not change the new view.
const runtime::PerApp<bool> cameraWasReset{false};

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

void PawnAnimationController::ResetFlags() {
  for (const Flag* flag : {&finihed, &finiheddestroy, &finihedPawn, &finihedMaenads, &finihedHarpies, &finihedScylla,
                           &finihedAeolus, &BuildingAnimationController::finihed})
    *flag = true;
}

runtime::Sequence PawnAnimationController::SpawnPawn(Object pawn, Vec3 end) {
  Raises done(finihedPawn);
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

runtime::Sequence PawnAnimationController::MovePawn(Object pawn, Vec3 start, Vec3 end, bool updatefinished) {
  Raises done(finihed, updatefinished);
  co_await hop(pawn, start, end);
}

runtime::Sequence PawnAnimationController::DestroyPawn(Object pawn) {
  Raises done(finiheddestroy);
  co_await crumble(pawn);
}

runtime::Sequence PawnAnimationController::VictoryPawn(Object pawn, bool waitforMaenads) {
  Raises done(finihed);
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
