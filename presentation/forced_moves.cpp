// Workers that don't go by themselves: blown, dragged, knocked, swallowed, ferried. And those who do it to them.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "presentation/motion.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "presentation/speed.h"
#include "runtime/model.h"
#include "runtime/particles.h"

using namespace animation;

namespace {

constexpr Vec3 kChest{0, 2, 0};  // above a worker's feet

// A point outside the board and below it, in any direction.
Vec3 somewhereOutside(float distance) {
  const float angle = App::current().random(0, 2 * std::numbers::pi_v<float>);
  // The distance is measured level, from the middle of the world; the depth of 3.5 comes on top of
  // it.
  return {distance * std::cos(angle), -3.5f, distance * std::sin(angle)};
}

// One square further in the Harpies' wind.
runtime::Sequence drift(Ref<runtime::Object> worker, Vec3 to, Vec3 rest) {
  const double k = workerSpeed;
  // The way over takes half of k, and the waits below add up to the same: three swings, the last
  // one and the return to the resting pose, each a tenth of k. If one changes, the other must
  // follow, or the next drift starts too early or too late.
  goTo(*worker, to, 0.5 * k, ease::linear);
  // He flies one unit above the higher of the two squares. From height 3 down to 0 he first rises
  // to 4 and sinks only at the end, so he doesn't cut through the tower he leaves.
  tween::localY(*worker, std::max(to.y, worker->localPosition().y) + 1, 0.2 * k);
  for (int swing = 0; swing < 3; ++swing) {
    wobble(*worker, rest, 0.1 * k);
    co_await seconds(0.1 * k);
  }
  tween::localY(*worker, to.y, 0.2 * k);
  wobble(*worker, rest, 0.1 * k);
  co_await seconds(0.1 * k);
  tween::rotate(*worker, rest, 0.1 * k);
  co_await seconds(0.1 * k);
}

// Into the ground here and out of it there, spinning.
void sink(runtime::Object& worker, float turn, double duration) {
  tween::scaleY(worker, 0, duration).curve(ease::inQuad);
  tween::rotateY(worker, turn, duration).curve(ease::inQuad);
}
void emerge(runtime::Object& worker, Vec3 place, float height, float turn, double duration) {
  // The jump to the new place goes unseen only because sink has flattened him before. The height
  // must come from the caller, since the scale is zero by now.
  worker.setPosition(place);
  tween::scaleY(worker, height, duration).curve(ease::outQuad);
  tween::rotateY(worker, turn, duration).curve(ease::outQuad);
}

}  // namespace

runtime::Sequence PawnAnimationController::MovePawnHarpiesAbility(Object pawn, Vec3 start, std::vector<Vec3> next,
                                                                  bool playinitial) {
  // Without a square to go to nothing happens, and front and back below may rely on at least one.
  if (next.empty()) co_return;
  const Upright upright(*pawn);
  const double k = workerSpeed;
  if (playinitial) co_await hop(pawn, start, next.front());

  playEffect("event:/SFX/Attacking/Harpies");
  pawn->setLocalPosition(playinitial ? next.front() : start);
  // One direction, from the start to the last square, serves the whole flight: the wind is turned
  // to it and each drift brings him back to it after swinging.
  const Vec3 rest = face(*pawn, start, next.back(), 0.25 * k);
  const Lasting wind(App::current().createFrom("HarpiesWindParticleSystem")),
      feathers(effectOn(meshChild(*pawn), "HarpiesFeatherParticleSystem"));
  wind.effect->setLocalAngles({0, rest.y, 0});

  Shadow shadow(*pawn);
  tween::localY(*pawn, pawn->localPosition().y + 1, 0.1 * k);
  co_await seconds(0.25 * k);
  tween::rotate(*pawn, rest, 0.1 * k);
  co_await seconds(0.1 * k);
  // If he hopped first, the first square is already reached and the wind takes over from the
  // second. Three squares then give one hop and two drifts; without the hop they give three
  // drifts, beginning at the start.
  for (std::size_t i = playinitial ? 1 : 0; i < next.size(); ++i) co_await drift(pawn, next[i], rest);

  leaveDust(*pawn);
}

runtime::Sequence PawnAnimationController::MovePawnScyllaAbility(Object pawn, Vec3 start, Vec3 end) {
  // fling is told only where to go, so he must stand at the start before it is called.
  pawn->setLocalPosition(start);
  face(*pawn, start, end, 0.25 * workerSpeed);
  effectAt("ScyllaBurstParticleSystem", start);
  effectAt("OdysseusHitParticleSystem", start + kChest);
  co_await fling(pawn, end, 5, 0.5);
  effectAt("PawnMoveEndParticleSystem", end + Vec3{0, 0.1f, 0});
}

runtime::Sequence PawnAnimationController::MovePawnMinotaurAttack(Object pawn1, Vec3 start1, Vec3 end1, Object pawn2,
                                                                  Vec3 start2, Vec3 end2) {
  const Upright upright(*pawn1);
  // With k = 1 he rears up until 0.5 s and charges until 0.75 s. The other takes off at 0.6 s, is
  // highest at 0.85 s and lands at 1.1 s. The attacker comes down from 1.0 to 1.25 s, when the
  // sequence ends. The waits interleave both motions, so moving one of them shifts everything
  // after it.
  const double k = workerSpeed;
  // He rears up with his horns down …
  pawn1->setLocalPosition(start1);
  leaveGround(*pawn2);
  effectLeftBy(*pawn1, "PawnMoveStartParticleSystem", {0, -0.85f, 0});
  tween::localY(*pawn1, end1.y + 1.5f, 0.5 * k);
  tween::rotateY(*pawn1, bearing(start1, end1), 0.1 * k);
  tilt(*pawn1, 45, 0.5);
  co_await seconds(0.5 * k);

  // … and runs into the other,
  tilt(*pawn1, -45, 0.25);
  goTo(*pawn1, end1, 0.25 * k, ease::inOutBack);
  effectLeftBy(*pawn2, "MinotaurBashParticleSystem", {});
  // This is shorter than the charge itself, so the other is already leaving while the attacker
  // still comes on to the square.
  co_await seconds(0.1 * k);

  // who flies on to the next square.
  Shadow shadow(*pawn2);
  // The flight is cut at its highest point, halfway between the squares and 4 units above the
  // landing place. It gains speed up to there and loses it afterwards.
  goTo(*pawn2, (start2 + end2) * 0.5f, 0.25 * k, ease::inQuad);
  tween::localY(*pawn2, end2.y + 4, 0.25 * k).curve(ease::inQuad);
  co_await seconds(0.15 * k);
  tilt(*pawn1, 0, 0.5);
  co_await seconds(0.1 * k);
  goTo(*pawn2, end2, 0.25 * k, ease::outQuad);
  tween::localY(*pawn2, end2.y, 0.25 * k).curve(ease::outQuad);
  co_await seconds(0.15 * k);
  tween::localY(*pawn1, end1.y, 0.25 * k);
  co_await seconds(0.1 * k);
  leaveDust(*pawn2);
  shadow.end();
  co_await seconds(0.15 * k);
}

runtime::Sequence PawnAnimationController::MovePawnProteus(Object pawn, Vec3 start, Vec3 end) {
  const Upright upright(*pawn);
  const double k = workerSpeed;
  // His height has to be read before he sinks, for sinking brings it down to zero and emerge needs
  // the old value.
  const float height = pawn->localScale().y;
  effectAt("ProteusInParticleSystem", start);
  sink(*pawn, 1800, 0.5);
  co_await seconds(0.5 * k);
  effectAt("ProteusOutParticleSystem", end);
  co_await seconds(0.25);
  emerge(*pawn, end, height, -1800, 0.7);
  co_await seconds(0.7 * k);
}

runtime::Sequence PawnAnimationController::MovePawnCharybdisWhirlpool(Object pawn, Vec3 start, Vec3 end, Vec3 whirlpool,
                                                                      bool playJump) {
  const Upright upright(*pawn);
  const double k = workerSpeed;
  const float height = pawn->localScale().y;
  // `end` is the square where he is swallowed and `whirlpool` the one where he comes out. Without
  // the jump he must already stand where he sinks, and neither `start` nor `end` is used.
  if (playJump) co_await hop(pawn, start, end);
  sink(*pawn, 1800, 0.7);
  co_await seconds(0.7 * k);
  emerge(*pawn, whirlpool, height, -1800, 0.7);
  co_await seconds(0.7 * k);
}

runtime::Sequence PawnAnimationController::MovePawnOdysseus(Object pawn, Vec3 start, Vec3 end) {
  Shadow shadow(*pawn);
  // `start` places only this effect; the flight begins wherever the worker stands.
  effectAt("OdysseusHitParticleSystem", start + kChest);
  co_await fling(pawn, end, 4, 0.35);
  leaveDust(*pawn);
}

// His boat takes the worker over him.
runtime::Sequence PawnAnimationController::SpawnCharonAbility(Object victim, Vec3 end) {
  leaveGround(*victim);
  const Vec3 start = victim->position();
  effectAt("CharonSplashParticleSystem", start);
  effectOn(meshChild(*victim), "CharonSpawnParticleSystem").setAngles({0, bearing(start, end), 0});
  co_await fling(victim, end, 2.5f, 0.5);
  effectAt("CharonSplashParticleSystem", end);
}

// They run at the worker between them, take it up and throw it off the board.
runtime::Sequence PawnAnimationController::SpawnMaenadsAbility(Object pawn1, Object pawn2, Object victim) {
  leaveGround(*victim);
  const Vec3 outside = somewhereOutside(15), middle = victim->position();
  // Both homes are kept before anyone moves, since the runners have to find their way back after
  // the throw.
  const Vec3 home1 = pawn1->position(), home2 = pawn2->position();
  face(*pawn1, home1, middle, 0.25 * workerSpeed);
  face(*pawn2, home2, middle, 0.25 * workerSpeed);
  co_await seconds(0.25);

  // They stop halfway. A runner 3 units from the victim covers 1.5, and the last part is left free
  // between them.
  tween::move(*pawn1, (middle + home1) * 0.5f, 0.25).curve(ease::inOutQuad);
  tween::move(*pawn2, (middle + home2) * 0.5f, 0.25).curve(ease::inOutQuad);
  co_await seconds(0.25);

  for (const Object& up : {pawn1, pawn2, victim}) tween::y(*up, up->position().y + 3, 0.25).curve(ease::outQuad);
  Shadow shadow(*victim);
  co_await seconds(0.25);

  effectAt("OdysseusHitParticleSystem", victim->position() + kChest);
  // Home includes its height, so this single tween also undoes the lift of 3 units.
  tween::move(*pawn1, home1, 0.25).curve(ease::inQuad);
  tween::move(*pawn2, home2, 0.25).curve(ease::inQuad);
  co_await fling(victim, outside, 13.5f, 0.5);
}

// --- Extra workers

runtime::Sequence PawnAnimationController::MovePawnJason(Object pawn, Vec3 end) {
  const Vec3 start = somewhereOutside(18);
  // He is set outside before his facing is worked out and before fling takes him from there to his
  // square.
  pawn->setPosition(start);
  face(*pawn, start, end, 0.25 * workerSpeed);
  Shadow shadow(*pawn);
  co_await fling(pawn, end, 6, 0.4);
  effectOn(meshChild(*pawn), "JasonLandParticleSystem");
  leaveDust(*pawn);
}

// Grows out of the earth in three pushes and hops.
runtime::Sequence PawnAnimationController::SpawnGaeaAbility(Object pawn, Vec3 end) {
  const Upright upright(*pawn);
  const double k = workerSpeed;
  // The full size is read before the scale goes to zero; the pushes to a quarter, a half and the
  // whole are all measured by it.
  const Vec3 full = pawn->localScale();
  pawn->setLocalPosition(end - Vec3{0, 2, 0});
  pawn->setLocalScale(0);
  Lasting leaves(effectAt("GaeaParticleSystem", end));
  tween::localY(*pawn, end.y, 0.25 * k).curve(ease::inOutQuad);
  for (const float size : {0.25f, 0.5f}) {
    tween::scale(*pawn, full * size, 0.375).curve(ease::inOutBack);
    co_await seconds(0.375 * k + 0.25);
  }
  leaves.end();
  tween::scale(*pawn, full, 0.375).curve(ease::inOutBack);
  // The last growth is not waited for: it goes on during the hop. With k = 1 the wait and the two
  // halves of the hop make 0.375 s, so he lands just as he reaches full size.
  co_await seconds(0.125 * k);
  tween::localY(*pawn, end.y + 3, 0.125 * k).curve(ease::outQuad);
  co_await seconds(0.125 * k);
  tween::localY(*pawn, end.y, 0.125 * k).curve(ease::inQuad);
  co_await seconds(0.125 * k);
  effectAt("GaeaBurstParticleSystem", end + Vec3{0, 0.1f, 0});
}
