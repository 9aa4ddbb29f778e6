// Tweens: a property that goes from where it is to a target, by itself.
//
//   tween::localY(pawn, 2.f, 0.5f).curve(ease::outBack).delay(0.1f);
//
// A tween reads its start at its first update, applies at once when its duration is 0, ends with its object, and may
// overlap others on the same property: the latest created one writes last.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "runtime/math.h"
#include "runtime/ref.h"

namespace runtime {

class App;
class Object;
class Component;

// How far along (0 to 1, may overshoot) a tween is at a share t of its time.
struct Curve {
  float (*at)(float t);
};
namespace ease {
extern const Curve linear, inQuad, outQuad, inOutQuad, inQuart, outQuart, inOutQuart, inQuint, outQuint, inOutQuint,
    inSine, outSine, inOutSine, inExpo, outExpo, inOutExpo, inBack, outBack, inOutBack, inElastic, outElastic,
    inOutElastic, inBounce, outBounce, inOutBounce;
extern const Curve shake;  // swings about the start, ends at the target
}  // namespace ease

// Refers to a running tween; options count from its first update, so set them where it is made.
class Tween {
 public:
  Tween& curve(Curve);
  Tween& delay(double seconds);
  Tween& pingPong();  // there and back without end
  Tween& realTime();  // goes on while the game is paused
  Tween& then(std::function<void()>);
  void cancel();
  bool running() const;

 private:
  friend class Tweens;
  App* app_ = nullptr;
  std::uint64_t id_ = 0;
};

namespace tween {
Tween move(Object&, Vec3 to, double seconds);  // world position
Tween moveLocal(Object&, Vec3 to, double seconds);
Tween x(Object&, float to, double seconds);
Tween y(Object&, float to, double seconds);
Tween z(Object&, float to, double seconds);
Tween localX(Object&, float to, double seconds);
Tween localY(Object&, float to, double seconds);
Tween localZ(Object&, float to, double seconds);
// A target within one turn of the angle that reads back is reached the short way, any other numerically.
Tween rotate(Object&, Vec3 worldAngles, double seconds);
Tween rotateX(Object&, float degrees, double seconds);  // local, one axis
Tween rotateY(Object&, float degrees, double seconds);
Tween rotateZ(Object&, float degrees, double seconds);
Tween rotateAbout(Object&, Vec3 localAxis, float byDegrees, double seconds);
Tween scale(Object&, Vec3 to, double seconds);
Tween scale(Object&, float to, double seconds);
Tween scaleY(Object&, float to, double seconds);
Tween path(Object&, std::vector<Vec3> worldPoints,
           double seconds);  // cubic Bézier: start, two handles, end, handles, end …
Tween smooth(Object&, std::vector<Vec3> worldPoints, double seconds);  // through all points
// Widgets (the object needs a Box, CanvasGroup or a graphic).
Tween anchored(Object&, Vec2 to, double seconds);
Tween anchoredX(Object&, float to, double seconds);
Tween anchoredY(Object&, float to, double seconds);
Tween opacity(Object&, float to, double seconds);  // of the canvas group, else of the graphic
Tween tint(Object&, Color to, double seconds);     // of the graphic, else of the model's material
Tween value(Object& owner, float from, float to, double seconds, std::function<void(float)> each);

void cancel(Object&);  // every tween of this object
void cancelAll(App&);  // but those in real time: a menu that slides over the game goes on
}  // namespace tween

// What a tween changes: it reads where it starts, then writes how far along it is.
struct Change {
  virtual ~Change() = default;
  virtual void start(Object&) = 0;
  virtual void write(Object&, float share) = 0;
};

// All running tweens of an app.
class Tweens {
 public:
  explicit Tweens(App&);
  ~Tweens();
  Tween add(Object&, double seconds, std::unique_ptr<Change>);
  void step();
  void cancel(const Object&);
  void cancelAll();
  std::size_t count() const { return runs_.size(); }

 private:
  friend class Tween;
  struct Run;
  Run* find(std::uint64_t id) const;
  void step(Run&);
  App& app_;
  std::vector<std::unique_ptr<Run>> runs_;  // in order of creation
  std::uint64_t created_ = 0;
};

}  // namespace runtime
