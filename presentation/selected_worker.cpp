#include "presentation/selected_worker.h"

#include "match/model/match.h"
#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/model.h"
#include "runtime/particles.h"

using namespace animation;

runtime::Sequence PawnSelectedMovement::hop() {
  const float rest = object().localPosition().y;
  for (;;) {
    tween::localY(object(), rest + 0.1f, 0.25).curve(ease::inOutQuad);
    co_await seconds(0.25);
    if (_readyDispose) co_await settle(rest);
    tween::localY(object(), rest, 0.25).curve(ease::inOutQuad);
    co_await seconds(0.25);

    tween::localY(object(), rest + 0.05f, 0.125).curve(ease::outQuad);
    co_await seconds(0.125);
    if (_readyDispose) co_await settle(rest);
    tween::localY(object(), rest, 0.125).curve(ease::inOutQuad);
    co_await seconds(1.25);
    if (_readyDispose) co_await settle(rest);
  }
}

// Ends the component, and with it the sequence that waits for this one.
runtime::Sequence PawnSelectedMovement::settle(float rest) {
  tween::localY(object(), rest, 0.1);
  co_await seconds(0.1);
  destroy();
  co_await runtime::nextFrame();
}

namespace {

PawnSelectedMovement* hopOf(runtime::Object& pawn) {
  for (runtime::Object* child : pawn.children())
    if (auto* hop = child->get<runtime::MeshRenderer>() ? child->get<PawnSelectedMovement>() : nullptr) return hop;
  return pawn.get<PawnSelectedMovement>();
}

}  // namespace

void PawnAnimationController::PlayPawnSelected(Object pawn) { meshChild(*pawn).add<PawnSelectedMovement>(); }

void PawnAnimationController::StopPawnSelected(Object pawn) {
  if (auto* hop = hopOf(*pawn)) hop->Dispose();
}

bool PawnAnimationController::IsPawnSelected(Object pawn) { return pawn && hopOf(*pawn); }

void SelectedRing::lateFrameStep() {
  const Match* match = Match::current();
  const PawnManager* worker = !match || match->GameEnd ? nullptr : awaited ? awaited.get() : match->activeWorker();
  const bool waits = worker && worker->StableState();
  if (waits && worker->Status == Step::Corner) worker = match->workerAt({match->Odysseusx, match->Odysseusz});
  const bool chosen = waits && worker && worker->object().active();
  if (chosen) object().setPosition(worker->object().position() + Vec3{0, 0.06f, 0});
  auto& ring = *object().get<runtime::ParticleSystem>();
  if (chosen != ring.playing()) chosen ? ring.play() : ring.clear();
}
