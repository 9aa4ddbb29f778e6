// Powers that hit once: a look that turns to stone, a spear, a sword, a whirl that changes places.
#include "presentation/strikes.h"

#include "presentation/motion.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "presentation/speed.h"
#include "runtime/model.h"

using namespace animation;

// The victim crumbles, and the block that it has become falls into its place.
runtime::Sequence PawnAnimationController::SpawnMedusaAbility(Object medusa, Object victim, Object block, Vec3 end) {
  const double k = workerSpeed;
  face(*medusa, medusa->position(), victim->position(), 0.25 * k);
  co_await seconds(0.25);
  effectOn(meshChild(*medusa), "MedusaEyesParticleSystem");
  effectOn(meshChild(*victim), "MedusaGazeParticleSystem");
  co_await seconds(0.5);
  co_await crumble(victim);
  meshChild(*block).setLocalAngles({0, 90.f * float(App::current().chance(4)), 0});
  co_await drop(block, end, k);
}

// His spear sticks in the block for a moment, then the block goes.
runtime::Sequence PawnAnimationController::SpawnAresAbility(Object pawn, Vec3 destination, Object toDestroy) {
  const Upright upright(*pawn);
  const double k = workerSpeed;
  const Vec3 hand = pawn->position() + Vec3{0, 1.5f, 0};
  const float bearing = face(*pawn, pawn->position(), destination, 0.25 * k).y;
  co_await seconds(0.25 * k);
  tilt(*pawn, -25, 0.3);
  co_await seconds(0.3 * k);
  tilt(*pawn, 12, 0.15);
  co_await seconds(0.15 * k);
  constexpr double kFlight = 0.4;
  effectAt("AresSpearOutParticleSystem", hand).get<ThrownSpear>()->Init(hand, destination, kFlight);
  co_await seconds(kFlight);

  tilt(*pawn, 0, 0.25);
  effectAt("AresSpearInParticleSystem", destination).setLocalAngles({0, bearing, 0});
  playEffect("event:/SFX/Attacking/Ares");
  co_await seconds(0.6);
  if (toDestroy) toDestroy->destroy();
}

// Two workers change places, one high over the other.
runtime::Sequence PawnAnimationController::SpawnNemesisAbility(Objects red, Objects blue) {
  constexpr double kHalf = 0.6;
  App::current().createFrom("NemesisParticleSystem");
  struct Flight {
    Object worker;
    Vec3 end;
  };
  std::vector<Flight> flights;
  for (std::size_t i = 0; i < red.size() && i < blue.size(); ++i) {
    const Vec3 first = red[i]->position(), second = blue[i]->position();
    soar(*red[i], second, 3.5f, kHalf);
    soar(*blue[i], first, 1.2f, kHalf);
    flights.push_back({red[i], second});
    flights.push_back({blue[i], first});
  }
  for (const Flight& f : flights) {
    leaveGround(*f.worker);
    face(*f.worker, f.worker->position(), f.end, 0.25);
    effectOn(meshChild(*f.worker), "NemesisFeatherParticleSystem");
  }
  co_await seconds(kHalf);
  for (const Flight& f : flights) swoop(*f.worker, f.end, kHalf);
  co_await seconds(kHalf);
  for (const Flight& f : flights) leaveDust(*f.worker);
}

runtime::Sequence PawnAnimationController::SpawnTheseusAbility(Object pawn, Object victim) {
  const Upright upright(*pawn);
  const double k = workerSpeed;
  face(*pawn, pawn->position(), victim->position(), 0.25 * k);
  co_await seconds(0.25 * k);
  tilt(*pawn, -20, 0.25);
  co_await seconds(0.25 * k);
  tilt(*pawn, 0, 0.5);
  constexpr double kFlight = 0.5;
  const Vec3 from = pawn->position() + Vec3{0, 2, 0}, to = victim->position() + Vec3{0, 1, 0};
  effectAt("TheseusSwordThrowPrefab", from).get<TheseusSwordThrowEffect>()->Init(from, to, kFlight);
  co_await seconds(kFlight);
  shatter(*victim);
}

void PawnAnimationController::SpawnHeraclesThrowAbility(Object pawn, Vec3 end, double duration) {
  const Vec3 from = pawn->position() + Vec3{0, 2, 0};
  face(*pawn, from, end, 0.25 * workerSpeed);
  effectAt("HeraclesThrowParticleSystem", from).get<ThrownBoulder>()->Init(from, end, duration);
}

void Thrown::Init(Vec3 startPos, Vec3 endPos, double duration) {
  from_ = startPos, to_ = endPos, duration_ = duration;
  height_ = apex(from_, to_, 3) - (from_.y + to_.y) / 2;
  frameStep();
}

void Thrown::frameStep() {
  elapsed_ += app().clock.frame;
  if (elapsed_ >= duration_) return object().destroy();
  const auto share = float(elapsed_ / duration_);
  const Vec3 above{0, 4 * height_ * share * (1 - share), 0}, rising{0, 4 * height_ * (1 - 2 * share), 0};
  object().setPosition(runtime::mix(from_, to_, share) + above);
  turn(to_ - from_ + rising);
}

void TheseusSwordThrowEffect::turn(Vec3 way) { object().setAngles({0, bearing({}, way) - 90, -1800 * seconds()}); }
void ThrownBoulder::turn(Vec3 way) { object().setAngles({700 * seconds(), bearing({}, way), 0}); }
void ThrownSpear::turn(Vec3 way) { object().lookAt(object().position() + way); }
