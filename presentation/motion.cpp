#include "presentation/motion.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "presentation/speed.h"
#include "presentation/victory.h"
#include "runtime/model.h"

namespace animation {

using runtime::App;
using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

constexpr float kDay = 3.13f;

namespace {

// How high a worker's feet can be over a point while all of it is seen.
float highestSeen(Vec3 point) {
  constexpr float kWorker = 1.9f, kAnyHeight = 1000;
  const App& app = App::current();
  const runtime::Camera* camera = app.mainCamera();
  if (!camera) return kAnyHeight;
  const float foot = camera->toScreen(point).y, unit = camera->toScreen(point + Vec3{0, 1, 0}).y - foot;
  return unit > 0 ? point.y + (app.screenHeight() - foot) / unit - kWorker : kAnyHeight;
}

}  // namespace

float bearing(Vec3 from, Vec3 to) { return std::atan2(to.x - from.x, to.z - from.z) * runtime::kDegrees; }

Vec3 face(Object& worker, Vec3 from, Vec3 to, double duration) {
  const Vec3 rest{worker.localAngles().x, bearing(from, to), worker.localAngles().z};
  tween::rotate(worker, rest, duration);
  return rest;
}

void wobble(Object& worker, Vec3 rest, double duration) {
  App& app = App::current();
  const float x = app.random(-5, 5), y = app.random(-5, 5), z = app.random(-5, 5);
  tween::rotate(worker, rest + Vec3{x, y, z}, duration);
}

void tilt(Object& worker, float degrees, double duration) {
  tween::rotateX(worker, degrees, duration).curve(ease::inBack);
}

Upright::~Upright() {
  if (!worker_) return;
  worker_->setLocalAngles({0, worker_->localAngles().y, 0});
  worker_->setLocalScale(scale_);
}

void light(float to, double duration) {
  static const runtime::PerApp<runtime::Tween> change{{}};
  App& app = App::current();
  change->cancel();
  if (runtime::Camera* camera = app.mainCamera())
    change =
        tween::value(camera->object(), app.ambientLight, to, duration, PawnAnimationController::UpdateAmbientLight);
}

void Daylight::dawn() {
  if (!std::exchange(over_, true)) light(kDay, duration_);
}

void leaveDust(Object& worker, std::string_view name) {
  effectLeftBy(worker, name, {0, -0.75f, 0});
  touchGround();
}

void goTo(Object& worker, Vec3 end, double duration, runtime::Curve curve) {
  tween::localX(worker, end.x, duration).curve(curve);
  tween::localZ(worker, end.z, duration).curve(curve);
}

Sequence crouch(Ref<Object> worker, float ground, Vec3 rest) {
  const double k = workerSpeed;
  effectLeftBy(*worker, "PawnMoveStartParticleSystem", {0, -0.85f, 0});
  tween::localY(*worker, ground + 1, 0.1 * k);
  co_await seconds(0.25 * k);
  tween::localY(*worker, ground, 0.1 * k);
  tween::rotate(*worker, rest, 0.1 * k);
  co_await seconds(0.1 * k);
}

Sequence hop(Ref<Object> worker, Vec3 start, Vec3 end, std::string_view landing) {
  const double k = workerSpeed;
  const Upright upright(*worker);
  worker->setLocalPosition(start);
  const Vec3 rest = face(*worker, start, end, 0.25 * k);
  Shadow shadow(*worker);
  co_await crouch(worker, start.y, rest);

  goTo(*worker, end, k, ease::inOutBack);
  tween::localY(*worker, std::max(start.y, end.y) + 1, 0.4 * k).curve(ease::inBack);
  for (int swing = 0; swing < 3; ++swing) {
    wobble(*worker, rest, 0.2 * k);
    co_await seconds(0.2 * k);
  }
  tween::localY(*worker, end.y, 0.4 * k).curve(ease::outBack);
  wobble(*worker, rest, 0.2 * k);
  co_await seconds(0.2 * k);

  tween::rotate(*worker, rest, 0.2 * k);
  leaveDust(*worker, landing);
  shadow.end();
  co_await seconds(0.2 * k);
}

float apex(Vec3 start, Vec3 end, float height) {
  constexpr float kHop = 1;
  const float ground = std::max(start.y, end.y);
  float top = ground + height;
  for (const Vec3 point : {start, (start + end) * 0.5f, end})
    if (const float seen = highestSeen(point); seen > point.y) top = std::min(top, seen);  // else it isn't seen anyway
  return std::max(ground + kHop, top);
}

void soar(Object& worker, Vec3 end, float height, double duration) {
  const Vec3 start = worker.position(), middle = (start + end) * 0.5f;
  tween::x(worker, middle.x, duration);
  tween::z(worker, middle.z, duration);
  tween::y(worker, apex(start, end, height), duration).curve(ease::outQuad);
}

void swoop(Object& worker, Vec3 end, double duration) {
  tween::x(worker, end.x, duration);
  tween::z(worker, end.z, duration);
  tween::y(worker, end.y, duration).curve(ease::inQuad);
}

Sequence fling(Ref<Object> worker, Vec3 end, float height, double half) {
  soar(*worker, end, height, half);
  co_await seconds(half);
  swoop(*worker, end, half);
  co_await seconds(half);
}

Sequence drop(Ref<Object> piece, Vec3 end, double k, std::string_view landing) {
  piece->setLocalPosition(end + Vec3{0, 25, 0});
  Shadow shadow(*piece, "BlobSquareShadowProjector", 38.5f);
  tween::localY(*piece, end.y, 0.5 * k).curve(ease::inQuad);
  co_await seconds(0.5 * k);

  shadow.land();
  effectLeftBy(*piece, landing, {0, 0.15f, 0});
  touchGround();
  tween::localY(*piece, end.y + 1, 0.25 * k).curve(ease::outQuad);
  co_await seconds(0.25 * k);
  tween::localY(*piece, end.y, 0.25 * k).curve(ease::inQuad);
  co_await seconds(0.25 * k);
}

Sequence crumble(Ref<Object> worker) {
  const Upright upright(*worker);
  worker->add<GrayscaleEffect>();
  App& app = App::current();
  float strength = 0;
  for (const double duration : {0.3, 0.25, 0.2, 0.15, 0.1, 0.05}) {
    ++strength;
    const Vec3 from = worker->localAngles();
    tween::rotateX(*worker, from.x + app.random(-strength, strength), duration).curve(ease::shake);
    tween::rotateY(*worker, from.y + app.random(-strength, strength), duration).curve(ease::shake);
    tween::rotateZ(*worker, from.z + app.random(-strength, strength), duration).curve(ease::shake);
    co_await seconds(duration);
  }
  shatter(*worker);
}

void shatter(Object& worker) {
  Object* board = worker.parent();
  Object& explosion = App::current().createFrom("GrayExplodeParticleSystem", board ? board->parent() : nullptr);
  explosion.setPosition(worker.position());
  explosion.setLocalAngles({});
  worker.destroy();
}

}  // namespace animation
