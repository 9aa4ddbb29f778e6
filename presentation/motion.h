// What the animations of workers and pieces are made of: turns, hops, flights and falls.
//
// Functions without a return value only set things going. Sequences end with the movement that they show.
#pragma once

#include <string_view>

#include "presentation/animation.h"

namespace animation {

inline constexpr std::string_view kDust = "PawnMoveEndParticleSystem",
                                  kBlockDust = "BlockLandParticleSystem";  // around its foot

float bearing(Vec3 from, Vec3 to);  // degrees
// Turns a worker towards a point. The result is how it stands then; movements sway around that.
Vec3 face(Object& worker, Vec3 from, Vec3 to, double duration);
void wobble(Object& worker, Vec3 rest, double duration);
void tilt(Object& worker, float degrees, double duration);  // forwards, or backwards

void leaveDust(Object& worker, std::string_view name = kDust);  // at its feet, left behind
void goTo(Object& worker, Vec3 end, double duration, runtime::Curve = runtime::ease::inOutQuad);  // in height not

// A worker stands upright and in full size when this ends, also when an undo cuts its animation short.
class Upright {
 public:
  explicit Upright(Object& worker) : worker_(worker), scale_(worker.localScale()) {}
  ~Upright();
  Upright(const Upright&) = delete;

 private:
  Ref<Object> worker_;
  Vec3 scale_;
};

// The light of the whole scene. An effect that changes it holds a Daylight, which brings the day back at the end.
inline constexpr float kDusk = 2.1f;  // the darkest that effects make it: everybody goes on reading the board
void light(float to, double duration);
class Daylight {
 public:
  explicit Daylight(double duration) : duration_(duration) {}  // of the dawn
  ~Daylight() { dawn(); }
  Daylight(const Daylight&) = delete;
  void dawn();

 private:
  double duration_;
  bool over_ = false;
};

// A worker's ordinary step. `landing` is left where it comes down.
Sequence hop(Ref<Object> worker, Vec3 start, Vec3 end, std::string_view landing = kDust);
Sequence crouch(Ref<Object> worker, float ground, Vec3 rest);  // how it begins

// The top of a way through the air, so much above its higher end. Lower where a worker up there would leave the
// picture.
float apex(Vec3 start, Vec3 end, float height);

// Through the air in a high arc: up to the middle, then down.
void soar(Object& worker, Vec3 end, float height, double duration);
void swoop(Object& worker, Vec3 end, double duration);
Sequence fling(Ref<Object> worker, Vec3 end, float height, double half);  // both, so long each

// Drops a piece from above onto its place, where it bounces once.
Sequence drop(Ref<Object> piece, Vec3 end, double k, std::string_view landing = kBlockDust);

// A worker turns grey, shakes and bursts. Its object is gone then.
Sequence crumble(Ref<Object> worker);
void shatter(Object& worker);  // the burst alone

}  // namespace animation
