// Powers that hit once: a look that turns to stone, a spear, a sword, a whirl that changes places.
#include "presentation/strikes.h"

#include "presentation/camera_controller.h"
#include "presentation/motion.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "presentation/speed.h"
#include "runtime/model.h"

using namespace animation;
using runtime::App;
using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

// The victim crumbles, and the block that it has become falls into its place.
runtime::Sequence PawnAnimationController::SpawnMedusaAbility(Object medusa, Object victim, Object block, Vec3 end) {
  Raises done(finihed);
  const double k = workerSpeed;
  face(*medusa, medusa->position(), victim->position(), 0.25 * k);
  co_await seconds(0.25);
  effectOn(meshChild(*medusa), "MedusaEyesParticleSystem");
  co_await seconds(1);
  co_await crumble(victim);
  meshChild(*block).setLocalAngles({0, 90.f * float(App::current().chance(4)), 0});
  co_await drop(block, end, k);
}

runtime::Sequence PawnAnimationController::SpawnAresAbility(Object pawn, Vec3 destination, Object toDestroy) {
  Raises done(finihed);
  const Upright upright(*pawn);
  const double k = workerSpeed;
  const Vec3 rest = face(*pawn, pawn->position(), destination, 0.25 * k);
  co_await seconds(0.25);
  tilt(*pawn, -25, 0.5);
  co_await seconds(0.5 * k);
  tilt(*pawn, 12, 0.25);
  co_await seconds(0.25 * k);
  effectAt("AresSpearOutParticleSystem", pawn->position() + Vec3{0, 3, 0}).setLocalAngles({0, rest.y, 0});
  co_await seconds(0.5 * k);
  tilt(*pawn, 0, 0.25);
  co_await seconds(0.5);
  effectAt("AresSpearInParticleSystem", destination).setLocalScale(1);
  playEffect("event:/SFX/Attacking/Ares");
  co_await seconds(1.4);
  if (toDestroy) toDestroy->destroy();
}

namespace {

// Nobody turns the view by hand while this lives.
class HeldView {
 public:
  HeldView() : hand_(App::current().findComponent<CameraController>()) { set(false); }
  ~HeldView() { set(true); }
  HeldView(const HeldView&) = delete;

 private:
  void set(bool on) {
    if (hand_) hand_->setEnabled(on);
  }
  Ref<CameraController> hand_;
};

}  // namespace

// The whole board turns round them while two workers change places.
runtime::Sequence PawnAnimationController::SpawnNemesisAbility(Objects red, Objects blue) {
  Raises done(finihed);
  const HeldView held;
  App& app = App::current();
  app.createFrom("NemesisParticleSystem");
  if (const runtime::Camera* camera = app.mainCamera())
    if (runtime::Object* pivot = camera->object().parent())
      tween::rotateY(*pivot, pivot->localAngles().y + 3600, 2).curve(ease::inOutQuad);
  co_await seconds(1.75);

  for (std::size_t i = 0; i < red.size() && i < blue.size(); ++i) {
    const Vec3 place = red[i]->position();
    red[i]->setPosition(blue[i]->position());
    blue[i]->setPosition(place);
    for (const Object& moved : {red[i], blue[i]}) effectOn(meshChild(*moved), "NemesisFeatherParticleSystem");
  }
  co_await seconds(0.25);
}

runtime::Sequence PawnAnimationController::SpawnTheseusAbility(Object pawn, Object victim) {
  Raises done(finihed);
  const Upright upright(*pawn);
  const double k = workerSpeed;
  face(*pawn, pawn->position(), victim->position(), 0.25 * k);
  co_await seconds(0.25 * k);
  tilt(*pawn, 45, 0.25);
  co_await seconds(0.25 * k);
  tilt(*pawn, 0, 0.5);
  const Vec3 from = pawn->position() + Vec3{0, 2, 0}, to = victim->position() + Vec3{0, 2, 0};
  effectAt("TheseusSwordThrowPrefab", from).get<TheseusSwordThrowEffect>()->Init(from, to);
  co_await seconds(0.5);
  shatter(*victim);
}

void TheseusSwordThrowEffect::Init(Vec3 startPos, Vec3 endPos) {
  _dY = bearing(startPos, endPos);
  object().setPosition(startPos);
  const Vec3 above = (startPos + endPos) * 0.5f + Vec3{0, 5, 0};
  tween::path(object(), {startPos, above, above, endPos}, 0.5);
  start(finish());
}

runtime::Sequence TheseusSwordThrowEffect::finish() {
  co_await seconds(0.5);
  object().destroy();
}

void TheseusSwordThrowEffect::frameStep() { object().setLocalAngles({0, _dY - 90, -1800 * float(app().clock.time)}); }

runtime::Sequence PawnAnimationController::SpawnHeraclesThrowAbility(Object pawn) {
  effectOn(meshChild(*pawn), "HeraclesThrowParticleSystem");
  return over();
}
