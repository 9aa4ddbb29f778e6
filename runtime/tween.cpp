/*
 * Moves properties of objects over time. The functions in `tween` wrap what is to change in a
 * `Change` and hand it to `Tweens::add`, which keeps it as a `Run` and returns a `Tween`, a handle
 * that finds the run again by its id. On each `step` a run works out its share of the time, bends
 * it by its curve and has the change written to the object. Runs that end, fail or are cancelled
 * are first marked `over` and erased when the step has gone through the list, so callbacks may add
 * and cancel tweens meanwhile.
 */
#include "runtime/tween.h"

#include <algorithm>
#include <stdexcept>

#include "runtime/model.h"
#include "runtime/widgets.h"
#include "runtime/world.h"

namespace runtime {

// --- Curves. Each "in" has its mirror image "out", and both halves together are "in-out".

namespace ease {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
using Function = float(float);

// Plays the curve backwards and upside down: for `quad` at 0.25 it gives 1 - 0.75², about 0.44.
template <Function in>
float out(float t) {
  return 1 - in(1 - t);
}
// Each half runs the curve at double speed and half height, so both meet at 0.5: `quad` gives
// 0.125 at 0.25 and 0.875 at 0.75.
template <Function in>
float inOut(float t) {
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

float quad(float t) { return t * t; }
float quart(float t) { return t * t * t * t; }
float quint(float t) { return t * t * t * t * t; }
float sine(float t) { return 1 - std::cos(t * kPi / 2); }
// The power alone would start at 2^-10, about 0.001, and not at 0.
float expo(float t) { return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1)); }
// Below 0 until t is about 0.63 (1.70158 / 2.70158), which draws the object back before it sets
// off; the factors differ by 1, so it ends at 1.
float back(float t) { return t * t * (2.70158f * t - 1.70158f); }
float backWide(float t) { return t * t * (3.5949095f * t - 2.5949095f); }  // as far out in half the time
float elastic(float t) {
  return t <= 0 || t >= 1 ? t : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * kPi / 0.3f);
}
// Four parabolas that meet at height 1, at t = 1/2.75, 2/2.75 and 2.5/2.75, and end there at 1.
// Between them it falls back to 0.75, 0.9375 and 0.984375.
float bounceOut(float t) {
  constexpr float kHeight = 7.5625f, kWidth = 2.75f;
  if (t < 1 / kWidth) return kHeight * t * t;
  if (t < 2 / kWidth) return t -= 1.5f / kWidth, kHeight * t * t + 0.75f;
  if (t < 2.5f / kWidth) return t -= 2.25f / kWidth, kHeight * t * t + 0.9375f;
  return t -= 2.625f / kWidth, kHeight * t * t + 0.984375f;
}
float bounce(float t) { return 1 - bounceOut(1 - t); }

}  // namespace

// `constinit` has the curves ready before constructors of static objects run, so those may use
// them too.
constinit const Curve linear{[](float t) { return t; }};
constinit const Curve inQuad{quad}, outQuad{out<quad>}, inOutQuad{inOut<quad>};
constinit const Curve inQuart{quart}, outQuart{out<quart>}, inOutQuart{inOut<quart>};
constinit const Curve inQuint{quint}, outQuint{out<quint>}, inOutQuint{inOut<quint>};
constinit const Curve inSine{sine}, outSine{out<sine>}, inOutSine{inOut<sine>};
constinit const Curve inExpo{expo}, outExpo{out<expo>}, inOutExpo{inOut<expo>};
constinit const Curve inBack{back}, outBack{out<back>}, inOutBack{inOut<backWide>};
constinit const Curve inElastic{elastic}, outElastic{out<elastic>}, inOutElastic{inOut<elastic>};
constinit const Curve inBounce{bounce}, outBounce{out<bounce>}, inOutBounce{inOut<bounce>};
// Reaches 1 at t = 0.2, swings to -1 at 0.6 and is back at 1 at the end.
constinit const Curve shake{[](float t) { return std::sin(t * 2.5f * kPi); }};

}  // namespace ease

// --- All running tweens

struct Tweens::Run {
  std::uint64_t id;
  Ref<Object> object;
  // Owned here; it holds the start and target values, while the run holds only the timing.
  std::unique_ptr<Change> change;
  double start, duration;  // on the game's clock, or on the real one
  Curve curve = ease::linear;
  std::function<void()> then;
  bool pingPong = false, realTime = false;
  // `started`: the change has read where it begins. `over`: nothing more is written, and the next
  // full step erases the run.
  bool started = false, over = false;
};

Tweens::Tweens(App& app) : app_(app) {}
Tweens::~Tweens() = default;

Tween Tweens::add(Object& object, double seconds, std::unique_ptr<Change> change) {
  // Each run has its own place on the heap, so this reference holds even if a callback below adds
  // tweens and the list moves.
  Run& run = *runs_.emplace_back(std::make_unique<Run>());
  // Ids only grow and runs are appended, which keeps the list sorted for `find`.
  run.id = ++created_;
  run.object = object;
  run.change = std::move(change);
  run.start = app_.clock.time;
  run.duration = std::max(seconds, 0.0);
  // Its next update writes once more, as the `begin` of a new object may come in between.
  if (run.duration == 0) {
    app_.world_->guard(object, [&] {
      run.change->start(object);
      run.started = true;
      run.change->write(object, 1);
    });
  }
  Tween tween;
  tween.app_ = &app_;
  tween.id_ = run.id;
  return tween;
}

void Tweens::step() {
  // The end is taken beforehand, so tweens added by callbacks wait for the next step. An index is
  // used because the list may move while they are added.
  for (std::size_t i = 0, end = runs_.size(); i < end; ++i) step(*runs_[i]);
  std::erase_if(runs_, [](const auto& run) { return run->over; });
}

void Tweens::step(Run& run) {
  if (run.over) return;
  if (!run.object) {
    run.over = true;
    return;
  }
  const double now = run.realTime ? app_.clock.realTime : app_.clock.time;
  if (!Clock::reached(now, run.start)) return;
  // Going back and forth has no end, except with a duration of 0: that ends here, which also
  // avoids dividing by 0 in the next line.
  const bool ends = Clock::reached(now, run.start + run.duration) && (!run.pingPong || run.duration == 0);
  float share = ends ? 1 : float(std::max(now - run.start, 0.0) / run.duration);
  // Folds the time into there and back: 0.25 stays 0.25, 1.5 becomes 0.5, and 2.25 is 0.25 again.
  if (run.pingPong) share = 1 - std::abs(1 - std::fmod(share, 2.f));

  // Stays true unless the lambda gets to its last line, so an exception in the change counts as a
  // failure.
  bool failed = true;
  Object& object = *run.object;
  app_.world_->guard(object, [&] {
    if (!std::exchange(run.started, true)) run.change->start(object);
    // The last write passes exactly 1 and leaves the curve out, so that rounding can't make it
    // miss the target.
    run.change->write(object, ends ? 1 : run.curve.at(share));
    failed = false;
  });
  if (run.over) return;  // cancelled meanwhile
  // A failed tween ends as well, without calling `then`. The mark is set before `then` runs, so
  // there the tween no longer counts as running.
  run.over = ends || failed;
  if (ends && !failed && run.then) app_.world_->guard(object, run.then);
}

// The property stays where the last write left it, and `then` isn't called.
void Tweens::cancel(const Object& object) {
  for (const auto& run : runs_)
    if (run->object == &object) run->over = true;
}
void Tweens::cancelAll() {
  for (const auto& run : runs_)
    if (!run->realTime) run->over = true;
}

// Null for a run that is over or whose object is gone, so a handle that outlives its tween does
// nothing. The pointer holds until a step erases the run.
Tweens::Run* Tweens::find(std::uint64_t id) const {
  const auto found = std::ranges::lower_bound(runs_, id, {}, [](const auto& run) { return run->id; });
  return found != runs_.end() && (*found)->id == id && !(*found)->over && (*found)->object ? found->get() : nullptr;
}

// --- Options of one tween

Tween& Tween::curve(Curve curve) {
  // A `Tween` that didn't come from `add` has no app, and its options are ignored, as in the
  // methods below.
  if (Tweens::Run* run = app_ ? app_->tweens().find(id_) : nullptr) run->curve = curve;
  return *this;
}

Tween& Tween::delay(double seconds) {
  Tweens::Run* run = app_ ? app_->tweens().find(id_) : nullptr;
  if (!run || seconds <= 0) return *this;
  // Several delays add up.
  run->start += seconds;
  if (run->started && run->duration == 0) {  // applied at once, before it was known that it should wait
    // Share 0 takes back what `add` wrote at once; with `started` cleared, the start is read anew
    // after the wait.
    run->change->write(*run->object, 0);
    run->started = false;
  }
  return *this;
}

Tween& Tween::pingPong() {
  if (Tweens::Run* run = app_ ? app_->tweens().find(id_) : nullptr) run->pingPong = true;
  return *this;
}

Tween& Tween::realTime() {
  Tweens::Run* run = app_ ? app_->tweens().find(id_) : nullptr;
  // The start was noted on the game's clock and is moved to the real one: with game time 10, real
  // time 25 and a start at 10.5, it becomes 25.5. Done only once, as a second shift would put it
  // off further.
  if (run && !std::exchange(run->realTime, true)) run->start += app_->clock.realTime - app_->clock.time;
  return *this;
}

Tween& Tween::then(std::function<void()> then) {
  // Replaces an earlier callback. Even with a duration of 0 it isn't too late here, because the
  // run ends only in a step.
  if (Tweens::Run* run = app_ ? app_->tweens().find(id_) : nullptr) run->then = std::move(then);
  return *this;
}

void Tween::cancel() {
  if (Tweens::Run* run = app_ ? app_->tweens().find(id_) : nullptr) run->over = true;
}
bool Tween::running() const { return app_ && app_->tweens().find(id_); }

// --- What can be tweened

namespace {

// The ends come back untouched by arithmetic. Shares below 0 or above 1 go on to `mix`, as curves
// may overshoot.
template <class Value>
Value between(const Value& from, const Value& to, float share) {
  return share == 1 ? to : share == 0 ? from : mix(from, to, share);
}

// Each write is worked out from the start and the target, not from the present value, so uneven
// frames don't add up to an error.
template <class Value, class Read, class Write>
struct Property : Change {
  Property(Value target, Read r, Write w) : to(target), read(r), write_(w) {}
  void start(Object& o) override { from = read(o); }
  void write(Object& o, float share) override { write_(o, between(from, to, share)); }
  Value from{}, to;
  Read read;
  Write write_;
};

template <class Value, class Read, class Write>
Tween tweenTo(Object& object, Value to, double seconds, Read read, Write write) {
  return object.app().tweens().add(object, seconds, std::make_unique<Property<Value, Read, Write>>(to, read, write));
}

// One axis of a property that is read and written as a whole.
template <Vec3 (Object::*read)() const, void (Object::*write)(Vec3)>
Tween axisTo(Object& object, float Vec3::*axis, float to, double seconds) {
  return tweenTo(
      object, to, seconds, [axis](Object& o) { return (o.*read)().*axis; },
      [axis](Object& o, float value) {
        // Read anew each time, so tweens of the other axes can run alongside.
        Vec3 whole = (o.*read)();
        whole.*axis = value;
        (o.*write)(whole);
      });
}

// Rotations turn each angle by itself: within one turn the short way, else as many turns as the numbers say. An angle
// that went a little below 0 reads as nearly a whole turn, so the way counts as longer than one only if it is from
// both.
template <Vec3 (Object::*get)() const, void (Object::*set)(Vec3)>
struct Rotation : Change {
  Rotation(std::vector<float Vec3::*> turned, Vec3 target) : axes(std::move(turned)), wanted(target) {}
  void start(Object& o) override {
    from = to = (o.*get)();
    for (auto axis : axes) {
      // From 350 to 10, `by` is -340 and `alsoBy` 20, so it counts as the short way and goes up to
      // 370. From 0 to 720 both are 720, and it makes two full turns. From 0 to 360 is not more
      // than one turn: the remainder is 0 and nothing moves.
      const float by = wanted.*axis - from.*axis;
      const float alsoBy = from.*axis > 180 ? by + 360 : by;
      const bool turns = std::min(std::abs(by), std::abs(alsoBy)) > 360;
      to.*axis = turns ? wanted.*axis : from.*axis + std::remainder(by, 360.f);
    }
  }
  void write(Object& o, float share) override {
    // Angles that aren't in `axes` are written back as they were read, so tweens of single axes
    // can overlap.
    Vec3 angles = (o.*get)();
    for (auto axis : axes) angles.*axis = between(from.*axis, to.*axis, share);
    (o.*set)(angles);
  }
  std::vector<float Vec3::*> axes;
  Vec3 wanted, from, to;
};

template <Vec3 (Object::*get)() const, void (Object::*set)(Vec3)>
Tween turnTo(Object& o, std::vector<float Vec3::*> axes, Vec3 to, double seconds) {
  return o.app().tweens().add(o, seconds, std::make_unique<Rotation<get, set>>(std::move(axes), to));
}

struct OwnAxis : Change {
  OwnAxis(Vec3 a, float d) : axis(a), degrees(d) {}
  void start(Object& o) override { from = o.localAngles(); }
  void write(Object& o, float share) override {
    // Goes back to the start before turning, since `rotateAbout` adds to the present rotation.
    // Other turns of the object during the tween are therefore overwritten.
    o.setLocalAngles(from);
    if (share * degrees != 0) o.rotateAbout(axis, share * degrees);
  }
  Vec3 axis, from;
  float degrees;
};

// A way through space at an even speed, as short straight pieces.
struct Way : Change {
  // `lengths[i]` is the way from the first point to point i. Needs two points or more, which
  // `path` and `smooth` see to.
  explicit Way(std::vector<Vec3> line) : points(std::move(line)), lengths{0} {
    for (std::size_t i = 1; i < points.size(); ++i)
      lengths.push_back(lengths.back() + length(points[i] - points[i - 1]));
  }
  // Nothing to read: the way begins at its first point, wherever the object is.
  void start(Object&) override {}
  void write(Object& o, float share) override {
    const float gone = share * lengths.back();
    // Finds the piece in which the distance lies: with lengths 0, 3, 10 and share 0.5, 5 is gone,
    // which is 2/7 of the second piece. The first and last lengths are left out of the search, so
    // an overshoot extends the outer pieces instead of leaving the list.
    const auto next = std::ranges::upper_bound(lengths.begin() + 1, lengths.end() - 1, gone);
    const std::size_t i = std::size_t(next - lengths.begin());
    const float piece = lengths[i] - lengths[i - 1];
    // A piece between two equal points has no length to divide by.
    o.setPosition(between(points[i - 1], points[i], piece > 0 ? (gone - lengths[i - 1]) / piece : 1));
  }
  std::vector<Vec3> points;
  std::vector<float> lengths;
};
constexpr int kPiecesPerCurve = 24;

// Throws while the tween reads or writes, not when it is made, so a missing component ends the
// tween as failed.
template <class T>
T& need(Object& o, const char* what) {
  if (T* found = o.get<T>()) return *found;
  throw std::logic_error(std::string("a tween needs ") + what);
}

// Looked up at each read and write instead of being kept, so a component may be exchanged while
// the tween runs.
Color& tintOf(Object& o) {
  if (Graphic* graphic = o.get<Graphic>()) return graphic->tint;
  if (MeshRenderer* model = o.getInChildren<MeshRenderer>()) return model->material.color;
  throw std::logic_error("a tween needs a graphic or a model");
}

float& opacityOf(Object& o) {
  if (CanvasGroup* group = o.get<CanvasGroup>()) return group->opacity;
  return need<Graphic>(o, "a canvas group or a graphic").tint.a;
}

}  // namespace

namespace tween {

using V = Vec3;
using O = Object;

Tween move(O& o, V to, double s) {
  return tweenTo(
      o, to, s, [](O& a) { return a.position(); }, [](O& a, V v) { a.setPosition(v); });
}
Tween moveLocal(O& o, V to, double s) {
  return tweenTo(
      o, to, s, [](O& a) { return a.localPosition(); }, [](O& a, V v) { a.setLocalPosition(v); });
}
Tween x(O& o, float to, double s) { return axisTo<&O::position, &O::setPosition>(o, &V::x, to, s); }
Tween y(O& o, float to, double s) { return axisTo<&O::position, &O::setPosition>(o, &V::y, to, s); }
Tween z(O& o, float to, double s) { return axisTo<&O::position, &O::setPosition>(o, &V::z, to, s); }
Tween localX(O& o, float to, double s) { return axisTo<&O::localPosition, &O::setLocalPosition>(o, &V::x, to, s); }
Tween localY(O& o, float to, double s) { return axisTo<&O::localPosition, &O::setLocalPosition>(o, &V::y, to, s); }
Tween localZ(O& o, float to, double s) { return axisTo<&O::localPosition, &O::setLocalPosition>(o, &V::z, to, s); }

Tween rotate(O& o, V to, double s) { return turnTo<&O::angles, &O::setAngles>(o, {&V::x, &V::y, &V::z}, to, s); }
// The zeros for the other axes are never used, because only x is listed.
Tween rotateX(O& o, float to, double s) {
  return turnTo<&O::localAngles, &O::setLocalAngles>(o, {&V::x}, {to, 0, 0}, s);
}
Tween rotateY(O& o, float to, double s) {
  return turnTo<&O::localAngles, &O::setLocalAngles>(o, {&V::y}, {0, to, 0}, s);
}
Tween rotateZ(O& o, float to, double s) {
  return turnTo<&O::localAngles, &O::setLocalAngles>(o, {&V::z}, {0, 0, to}, s);
}
Tween rotateAbout(O& o, V axis, float degrees, double s) {
  return o.app().tweens().add(o, s, std::make_unique<OwnAxis>(axis, degrees));
}

Tween scale(O& o, V to, double s) {
  return tweenTo(
      o, to, s, [](O& a) { return a.localScale(); }, [](O& a, V v) { a.setLocalScale(v); });
}
Tween scale(O& o, float to, double s) { return scale(o, V{to, to, to}, s); }
Tween scaleY(O& o, float to, double s) { return axisTo<&O::localScale, &O::setLocalScale>(o, &V::y, to, s); }

Tween path(O& o, std::vector<V> p, double s) {
  // Each curve adds three points to the first, so 4, 7, 10 and so on are valid.
  if (p.size() < 4 || p.size() % 3 != 1)
    throw std::invalid_argument("a path has a start and then two handles and an end for each curve");
  std::vector<V> line{p[0]};
  for (std::size_t i = 0; i + 3 < p.size(); i += 3) {
    // Starts at 1, as the point for 0 is already in the line as the end of the curve before. 7
    // points give 2 curves and 49 points in the line.
    for (int k = 1; k <= kPiecesPerCurve; ++k) {
      const float t = float(k) / kPiecesPerCurve, u = 1 - t;
      line.push_back(p[i] * (u * u * u) + p[i + 1] * (3 * u * u * t) + p[i + 2] * (3 * u * t * t) +
                     p[i + 3] * (t * t * t));
    }
  }
  return o.app().tweens().add(o, s, std::make_unique<Way>(std::move(line)));
}

Tween smooth(O& o, std::vector<V> p, double s) {
  if (p.size() < 2) throw std::invalid_argument("a smooth way needs two points or more");
  std::vector<V> line{p[0]};
  for (std::size_t i = 0; i + 1 < p.size(); ++i) {
    // At each point it runs in parallel to the line between the points beside it.
    const V from = p[i], to = p[i + 1];
    // The first and last point stand in for their missing neighbours. For 0, 10, 30 the directions
    // are 5, 15 and 10; both curves at the middle point use the same 15, so there is no kink.
    const V out = (to - p[i ? i - 1 : 0]) * 0.5f, in = (p[std::min(i + 2, p.size() - 1)] - from) * 0.5f;
    for (int k = 1; k <= kPiecesPerCurve; ++k) {
      const float t = float(k) / kPiecesPerCurve, t2 = t * t, t3 = t2 * t;
      // The weights give exactly `from` at t = 0 and `to` at t = 1; `out` and `in` only bend the
      // way between.
      line.push_back(from * (2 * t3 - 3 * t2 + 1) + out * (t3 - 2 * t2 + t) + to * (3 * t2 - 2 * t3) + in * (t3 - t2));
    }
  }
  return o.app().tweens().add(o, s, std::make_unique<Way>(std::move(line)));
}

Tween anchored(O& o, Vec2 to, double s) {
  return tweenTo(
      o, to, s, [](O& a) { return need<Box>(a, "a box").anchored(); },
      [](O& a, Vec2 v) { need<Box>(a, "a box").setAnchored(v); });
}
Tween anchoredX(O& o, float to, double s) {
  return tweenTo(
      o, to, s, [](O& a) { return need<Box>(a, "a box").anchored().x; },
      [](O& a, float v) {
        // The other coordinate is read at each write, so `anchoredX` and `anchoredY` can run
        // together.
        Box& box = need<Box>(a, "a box");
        box.setAnchored({v, box.anchored().y});
      });
}
Tween anchoredY(O& o, float to, double s) {
  return tweenTo(
      o, to, s, [](O& a) { return need<Box>(a, "a box").anchored().y; },
      [](O& a, float v) {
        Box& box = need<Box>(a, "a box");
        box.setAnchored({box.anchored().x, v});
      });
}
Tween opacity(O& o, float to, double s) {
  return tweenTo(
      o, to, s, [](O& a) { return opacityOf(a); }, [](O& a, float v) { opacityOf(a) = v; });
}
Tween tint(O& o, Color to, double s) {
  return tweenTo(
      o, to, s, [](O& a) { return tintOf(a); }, [](O& a, Color v) { tintOf(a) = v; });
}
// The object isn't changed; it only sets how long the tween may live. With 0 seconds `each` gets
// `to` within this call and once more at the next step.
Tween value(O& owner, float from, float to, double s, std::function<void(float)> each) {
  return tweenTo(
      owner, to, s, [from](O&) { return from; }, [each = std::move(each)](O&, float v) { each(v); });
}

void cancel(O& o) { o.app().tweens().cancel(o); }
void cancelAll(App& app) { app.tweens().cancelAll(); }

}  // namespace tween

}  // namespace runtime
