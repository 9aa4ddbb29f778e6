// How workers travel whose god knows another way than a step.
#include <algorithm>
#include <cmath>
#include <string>

#include "presentation/motion.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/speed.h"
#include "runtime/model.h"

using namespace animation;

namespace {

constexpr Vec3 kOnGround{0, 0.1f, 0};

// --- Quick hops: a turn, over, down, in three beats of the same length.

runtime::Sequence dart(Ref<runtime::Object> worker, Vec3 start, Vec3 end, double beat, const char* splash = nullptr) {
  worker->setLocalPosition(start);
  face(*worker, start, end, 1.5 * beat);
  leaveGround(*worker);
  effectOn(meshChild(*worker), "PawnMoveStartParticleSystem");
  tween::localY(*worker, std::max(start.y, end.y) + 1, 2 * beat).curve(ease::inQuad);
  co_await seconds(beat);

  if (splash) effectAt(splash, start + kOnGround);
  goTo(*worker, end, 2 * beat);
  co_await seconds(beat);
  tween::localY(*worker, end.y, beat).curve(ease::outQuad);
  co_await seconds(beat);
}

constexpr double kQuick = 0.1666, kQuickest = kQuick / 2;

// --- Leaps high over the board

struct Leap {
  const char *trail, *splash;
};
constexpr Leap kIris{"IrisTrailParticleSystem", "IrisSplashParticleEffect"},
    kPegasus{"PegasusTrailParticleSystem", "PegasusSplashParticleEffect"};

runtime::Sequence leap(Ref<runtime::Object> worker, Vec3 start, Vec3 end, Leap look) {
  worker->setLocalPosition(start);
  face(*worker, start, end, 0.25 * workerSpeed);
  leaveGround(*worker);
  effectOn(meshChild(*worker), "PawnMoveStartParticleSystem");
  effectOn(meshChild(*worker), look.trail);
  tween::localY(*worker, apex(start, end, 4), 0.6664).curve(ease::outQuad);
  co_await seconds(0.1666);

  effectAt(look.splash, start + kOnGround);
  goTo(*worker, end, 0.9996);
  co_await seconds(0.4998);
  tween::localY(*worker, end.y, 0.6664).curve(ease::inQuad);
  co_await seconds(0.6664);
  effectAt(look.splash, end + kOnGround);
}

}  // namespace

runtime::Sequence PawnAnimationController::MovePawnTerpsichore(Object pawn, Vec3 start, Vec3 end) {
  const Lasting trail(effectOn(meshChild(*pawn), "TerpsichoreTrailParticleSystem"));
  co_await hop(pawn, start, end, "TerpsichoreMoveEndParticleSystem");
}

runtime::Sequence PawnAnimationController::MovePawnAtalantaAbility(Object pawn, Vec3 start, Vec3 end, bool isBlue) {
  effectOn(meshChild(*pawn), isBlue ? "AtalantaBlueParticleSystem" : "AtalantaOrangeParticleSystem");
  co_await dart(pawn, start, end, kQuickest * workerSpeed);
}

// Pictures of him stay behind in the air for a moment.
runtime::Sequence PawnAnimationController::MovePawnHermesAbility(Object pawn, int player, Vec3 start, Vec3 end) {
  co_await dart(pawn, start, end, kQuick * workerSpeed);
  for (int i = 0; i < 4; ++i) {
    const Vec3 place = runtime::mix(start, end, float(i) / 4) + Vec3{0, 0.8f, 0};
    effectAt("Hermes" + std::to_string(player + 1) + "ParticleEffect", place)
        .setLocalAngles({0, pawn->localAngles().y, 0});
  }
}

runtime::Sequence PawnAnimationController::MovePawnTritonAbility(Object pawn, Vec3 start, Vec3 end) {
  co_await dart(pawn, start, end, kQuick * workerSpeed, "TritonSplashParticleEffect");
}

// A somersault.
runtime::Sequence PawnAnimationController::MovePawnArtemisAbility(Object pawn, Vec3 start, Vec3 end) {
  const Upright upright(*pawn);
  const double k = workerSpeed;
  pawn->setLocalPosition(start);
  face(*pawn, start, end, 0.25 * k);
  leaveGround(*pawn);
  co_await seconds(0.25 * k);

  tween::localY(*pawn, apex(start, end, 4), 0.3332 * k).curve(ease::inQuad);
  tween::rotateAbout(*pawn, {1, 0, 0}, 360, 0.6664);
  co_await seconds(0.1 * k);
  effectAt("ArtemisJumpParticleEffect", start + kOnGround);
  co_await seconds(0.2332 * k);
  goTo(*pawn, end, 0.3332 * k);
  co_await seconds(0.1666 * k);
  tween::localY(*pawn, end.y, 0.1666 * k).curve(ease::outQuad);
  co_await seconds(0.1666 * k);
  effectAt("ArtemisLandParticleEffect", end + kOnGround);
}

runtime::Sequence PawnAnimationController::MovePawnIrisAbility(Object pawn, Vec3 start, Vec3 end) {
  co_await leap(pawn, start, end, kIris);
}

runtime::Sequence PawnAnimationController::MovePawnPegasusAbility(Object pawn, Vec3 start, Vec3 end) {
  co_await leap(pawn, start, end, kPegasus);
}

// Off the board at one edge and back in at the other.
runtime::Sequence PawnAnimationController::MovePawnUraniaAbility(Object pawn, Vec3 start, Vec3 end) {
  const Upright upright(*pawn);
  const double k = workerSpeed;
  pawn->setLocalPosition(start);
  const Vec3 rest = face(*pawn, end, start, 0.25 * k);  // her back to where she will be
  Shadow shadow(*pawn);
  co_await crouch(pawn, start.y, rest);

  const bool climbs = end.y > start.y;
  tween::localY(*pawn, climbs ? end.y + 1 : start.y + 20, 0.75 * k).curve(ease::inQuint);
  co_await seconds(0.25 * k);
  const float angle = rest.y * runtime::kRadians;
  const Vec3 away{std::sin(angle), 0, std::cos(angle)};
  goTo(*pawn, start + away * 15, 0.5 * k, ease::inQuad);
  co_await seconds(0.5 * k);

  pawn->setPosition({end.x - 15 * away.x, pawn->position().y, end.z - 12.5f * away.z});
  goTo(*pawn, end, 0.5 * k, ease::outQuad);
  tween::localY(*pawn, end.y, 0.5 * k).curve(ease::outQuint);
  co_await seconds(0.5 * k);
  leaveDust(*pawn);
  shadow.end();
  co_await seconds(0.2 * k);
}

// On the winged horse: it rises with him, then it glides.
runtime::Sequence PawnAnimationController::MovePawnBellerophonAbility(Object pawn, Vec3 end) {
  leaveGround(*pawn);
  effectAt("BellerophonParticleSystem", meshChild(*pawn).position());
  face(*pawn, pawn->position(), end, 0.25 * workerSpeed);
  const Vec3 start = pawn->position();
  tween::y(*pawn, apex(start, start, 1.5f), 0.6).curve(ease::inOutQuad);
  co_await seconds(0.6);

  Shadow shadow(*pawn);
  co_await fling(pawn, end, 2, 0.5);
  effectAt("BellerophonBurstParticleSystem", end);
  leaveDust(*pawn);
}
