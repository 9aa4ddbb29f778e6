#include "presentation/afflictions.h"

#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"

using namespace animation;

namespace {

// Below everything else on the screen.
runtime::Object& onScreen(std::string_view name) {
  const runtime::Object* panel = App::current().find("ControlPanel");
  runtime::Object& widget = App::current().createFrom(name, panel ? panel->parent() : nullptr);
  widget.setFirstSibling();
  return widget;
}

}  // namespace

// --- Drunk

void PawnAnimationController::SpawnDionysusDrunkAbility(Object pawn) {
  runtime::Object& mesh = meshChild(*pawn);
  effectOn(mesh, "DionysusDrunkEffectPrefab").get<DionysusDrunkEffect>()->Init(mesh);
}

void DionysusDrunkEffect::Init(runtime::Object& mesh) {
  _mesh = mesh;
  _lastAngle = {0, mesh.localAngles().y, 0};
  _lastPosition = mesh.localPosition();
  start(sway());
}

runtime::Sequence DionysusDrunkEffect::sway() {
  constexpr Vec3 kBackwards{0, 0, -1};
  for (;;) {
    co_await seconds(1.5);
    tween::rotateAbout(*_mesh, kBackwards, 15, 0.2).curve(ease::inQuad);
    tween::localY(*_mesh, _lastPosition.y + 0.1f, 0.2).curve(ease::inQuad);
    co_await seconds(0.2);
    tween::localY(*_mesh, _lastPosition.y, 0.2).curve(ease::outBounce);
    tween::rotateAbout(*_mesh, kBackwards, -15, 0.2).curve(ease::outBounce);
    co_await seconds(0.3);
  }
}

void DionysusDrunkEffect::steady() {
  if (!_mesh) return;
  tween::cancel(*_mesh);
  _mesh->setLocalPosition(_lastPosition);
  _mesh->setLocalAngles(_lastAngle);
  _mesh = nullptr;
}

void DionysusDrunkEffect::Finish() {
  stopSequences();
  steady();
  object().destroy();
}

// --- Tempted

runtime::Sequence PawnAnimationController::SpawnErisAbility(Object pawn) {
  effectOn(meshChild(*pawn), "ErisFallParticleSystem");
  co_await seconds(1);
  if (pawn) effectOn(meshChild(*pawn), "ErisAppleEffectPrefab");  // a rematch takes the workers off
}

// --- Asleep

void PawnAnimationController::SpawnHypnusAbility(Object pawn) { effectOn(meshChild(*pawn), "HypnusEffectPrefab"); }

runtime::Sequence HypnusEffect::rock() {
  for (float by = 60;; by = -by) {
    tween::rotateAbout(object(), {-1, 0, 0}, by, 1).curve(ease::inOutQuad);
    co_await seconds(1);
  }
}

void HypnusEffect::frameStep() {
  runtime::Object* root = object().parent();
  const runtime::Camera* camera = app().mainCamera();
  if (!root || !camera) return;
  root->lookAt(camera->object().position());
  root->setLocalAngles({0, root->localAngles().y + 60, 0});
}

// --- Watched

void FollowsWorker::frameStep() {
  const runtime::Camera* camera = app().mainCamera();
  if (!_pawn || !camera) return;
  const runtime::Vec2 place = camera->toScreen(_pawn->position() + Vec3{0, above, 0});
  object().setPosition({place.x, place.y, 0});
}

void PawnAnimationController::SpawnGraeaeAbility(Object pawn) {
  runtime::Object& smoke = effectOn(meshChild(*pawn), "GraeaeParticleSystem");
  onScreen("GraeaeEyeUIPrefab").get<GraeaeEyeEffect>()->Init(*pawn, smoke);
}

void GraeaeEyeEffect::Init(runtime::Object& pawn, runtime::Object& particleSystem) {
  _pawn = pawn;
  _particleSystem = particleSystem;
  above = 2.5f;
  frameStep();
  start(lookAround());
}

void GraeaeEyeEffect::Finish() {
  if (_particleSystem) _particleSystem->destroy();
  object().destroy();
}

runtime::Sequence GraeaeEyeEffect::lookAround() {
  struct Glance {
    runtime::Vec2 at;
    double duration;
    float rest;  // at least; at most twice as long
  };
  static constexpr Glance kGlances[] = {{{25, 0}, 0.1, 1},       {{24, 5}, 0.01, 0.4f},  {{24, -5}, 0.02, 0.6f},
                                        {{25, 0}, 0.01, 0.8f},   {{-25, 0}, 0.1, 1},     {{-24, 5}, 0.01, 0.4f},
                                        {{-24, -5}, 0.02, 0.6f}, {{-25, 0}, 0.01, 0.8f}, {{0, 0}, 0.05, 1}};
  for (;;) {
    for (const Glance& glance : kGlances) {
      tween::anchored(m_pupil->object(), glance.at, glance.duration);
      co_await seconds(app().random(glance.rest, 2 * glance.rest));
    }
    tween::scaleY(m_eye->object(), 0.1f, 0.1);  // it blinks
    co_await seconds(0.1);
    tween::scaleY(m_eye->object(), 1, 0.1);
    co_await seconds(app().random(0.5f, 1));
  }
}

// --- The twins, when both act

void PawnAnimationController::SpawnCastorAndPolluxAbility(Object pawn, bool isBuild, int index) {
  onScreen(isBuild ? "CastorAndPollux_Build" : "CastorAndPollux_Move").get<CastorAndPolluxEffect>()->Init(*pawn, index);
  effectOn(*pawn, "CastorAndPolluxParticleSystem");
}

void CastorAndPolluxEffect::awaken() {
  if (auto* group = object().get<runtime::CanvasGroup>()) group->opacity = 0;
  object().setLocalScale(0);
}

void CastorAndPolluxEffect::Init(runtime::Object& pawn, int worker) {
  _pawn = pawn;
  index = worker;
  above = 2.5f;
  tween::opacity(object(), 1, 0.5);
  tween::scale(object(), 0.22f, 0.5).curve(ease::outBack);
}

runtime::Sequence CastorAndPolluxEffect::close() {
  tween::scale(object(), 0, 0.5).curve(ease::inBack);
  co_await seconds(0.25);
  tween::opacity(object(), 0, 0.25);
  co_await seconds(0.5);
  object().destroy();
}
