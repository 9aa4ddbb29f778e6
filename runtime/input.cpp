#include "runtime/input.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "runtime/model.h"
#include "runtime/widgets.h"
#include "runtime/world.h"

namespace runtime {

namespace {
bool has(const std::vector<std::string>& keys, std::string_view key) {
  return std::ranges::find(keys, key) != keys.end();
}

Rect placeOf(const Control& control) {
  const auto* box = control.object().get<Box>();
  if (!box) return {};
  const Vec2 low = box->corners()[0], high = box->corners()[2];
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}
}  // namespace

Input::Input(App& app) : app_(app) {}

bool Input::pressed(std::string_view key) const { return has(pressed_, key); }
bool Input::held(std::string_view key) const { return has(held_, key); }
Object* Input::focused() const { return focused_ ? &focused_->object() : nullptr; }

void Input::touch(int finger, Touch::Phase phase, Vec2 point) {
  waiting_.push_back({.kind = Event::kTouch, .finger = finger, .phase = phase, .point = point});
}
void Input::hover(Vec2 point) { waiting_.push_back({.kind = Event::kHover, .point = point}); }
void Input::key(std::string_view name, bool down) {
  waiting_.push_back({.kind = Event::kKey, .text = std::string(name), .down = down});
}
void Input::type(std::string_view utf8) { waiting_.push_back({.kind = Event::kText, .text = std::string(utf8)}); }
void Input::wheel(float steps) { waiting_.push_back({.kind = Event::kWheel, .steps = steps}); }

void Input::releaseAll() {
  for (const Touch& t : touches_)
    if (t.phase != Touch::kEnded) touch(t.finger, Touch::kEnded, t.position);
  for (const std::string& k : held_) key(k, false);
}

// --- Step 1: what holds for this frame

void Input::fix() {
  std::erase_if(touches_, [](const Touch& t) { return t.phase == Touch::kEnded; });
  for (Touch& t : touches_) t.phase = Touch::kStill, t.moved = {};
  pressed_.clear();
  typed_.clear();
  wheel_ = 0;

  std::vector<Event> later;
  for (Event& e : waiting_) {
    switch (e.kind) {
      case Event::kTouch: {
        const bool fingerWaits = std::ranges::any_of(later, [&](const Event& l) { return l.finger == e.finger; });
        if (fingerWaits || !touchNow(e)) later.push_back(e);
        break;
      }
      case Event::kHover:
        pointer_ = e.point;
        pointerKnown_ = true;
        break;
      case Event::kKey:
        if (e.down && !has(held_, e.text)) {
          pressed_.push_back(e.text);
          held_.push_back(e.text);
        } else if (!e.down) {
          std::erase(held_, e.text);
        }
        if (e.down) typed_.push_back(std::move(e));
        break;
      case Event::kText:
        typed_.push_back(std::move(e));
        break;
      case Event::kWheel:
        wheel_ += e.steps;
        break;
    }
  }
  waiting_ = std::move(later);
}

// False: the finger already came or went in this frame, so this has to wait for the next.
bool Input::touchNow(const Event& e) {
  const auto known = std::ranges::find(touches_, e.finger, &Touch::finger);
  if (known == touches_.end()) {
    if (e.phase != Touch::kBegan) return true;
    touches_.push_back({Touch::kBegan, e.finger, e.point, {}, e.point, app_.clock.time});
  } else {
    Touch& t = *known;
    if (t.phase == Touch::kEnded) return false;
    if (t.phase == Touch::kBegan && e.phase == Touch::kEnded) return false;
    t.moved = t.moved + (e.point - t.position);
    t.position = e.point;
    if (e.phase == Touch::kEnded)
      t.phase = Touch::kEnded;
    else if (t.phase == Touch::kStill && t.moved != Vec2{})
      t.phase = Touch::kMoved;
  }
  if (e.finger == touches_.front().finger) {
    pointer_ = e.point;
    pointerKnown_ = true;
  }
  return true;
}

bool Touch::isTap() const {
  return phase == kEnded && std::hypot(position.x - start.x, position.y - start.y) <= kSteady;
}

// --- Step 2: who is told

std::vector<Object*> Input::under(Vec2 point) const {
  std::vector<Object*> found;
  addWidgetsUnder(app_, point, found);
  addCollidersUnder(app_, point, found);
  return found;
}

// A tap goes to the topmost widget that takes taps; only when there is none, to the nearest collider.
Input::Target Input::targetAt(Vec2 point) {
  found_.clear();
  addWidgetsUnder(app_, point, found_);
  if (!found_.empty()) {
    Control* control = found_.front()->getInParents<Control>();
    return {control ? &control->object() : found_.front(), control};
  }
  addCollidersUnder(app_, point, found_);
  return {found_.empty() ? nullptr : found_.front(), nullptr};
}

bool Input::isMeantForLast(const Control* control, Vec2 point) const {
  constexpr float kNear = 100;
  const Vec2 aside = point - lastTap_.point;
  return lastTap_.ago < lastTap_.takes + kDoubleTap && lastTap_.place.contains(point) &&
         std::hypot(aside.x, aside.y) < kNear && (!control || lastTap_.control.get() != control);
}

void Input::isNew(const Control& control) {
  constexpr double kJust = 1, kNoticed = 0.3;  // what stood there is gone, but who taps again hasn't seen it yet
  const Rect place = placeOf(control);
  if (lastTap_.ago > kJust || !lastTap_.place.contains(place.centre())) return;
  lastTap_.ago = 0;
  lastTap_.takes = kNoticed;
  if (lastTap_.control.get() == &control) lastTap_.control = nullptr;
}

void Input::lastTapTakes(double seconds) {
  if (lastTap_.ago == 0) lastTap_.takes = seconds;
}

void Input::dispatch() {
  lastTap_.ago += std::min(app_.clock.realFrame, kLongFrame);
  // Under a resting pointer things change too, but there a short delay goes unnoticed and saves the search.
  const bool moved = std::exchange(pointedAt_, pointer_) != pointer_ || !touches_.empty();
  const bool hidden = hovered_ && !hovered_->active();
  if (pointerKnown_ && (moved || hidden || app_.clock.frameCount % 8 == 0)) pointAt(targetAt(pointer_));
  for (std::size_t i = 0; i < touches_.size(); ++i) {
    if (touches_[i].phase == Touch::kBegan) {
      press(touches_[i]);
      continue;
    }
    const Touch touch = touches_[i];
    const auto pressed = std::ranges::find(presses_, touch.finger, &Press::finger);
    if (pressed == presses_.end()) continue;
    if (touch.phase != Touch::kStill) drag(*pressed, touch);
    if (touch.phase == Touch::kEnded) {
      const Press over = *pressed;
      presses_.erase(pressed);
      release(over, touch);
    }
  }
  for (const Event& e : typed_) {
    if (!focused_) break;
    if (e.kind == Event::kKey && e.text == "Tab") {
      focusNext();
      continue;
    }
    app_.world_->guard(focused_->object(), [&] {
      if (e.kind == Event::kText)
        focused_->typed(e.text);
      else
        focused_->keyed(e.text);
    });
    const auto* field = focused_ ? focused_->as<TextField>() : nullptr;
    if (e.kind == Event::kKey && e.text == "Return" && !(field && field->severalLines)) focused_ = nullptr;
  }
}

void Input::pointAt(Target target) {
  if (target.object.get() == hovered_.get()) return;
  const Ref<Object> before = std::exchange(hovered_, target.object);
  if (before) call(*before, &Component::onPointerExit);
  if (hovered_) call(*hovered_, &Component::onPointerEnter);
}

void Input::press(Touch& touch) {
  const Target target = targetAt(touch.position);
  const bool again = isMeantForLast(target.control.get(), touch.position);
  touch.taken = again || (target.object && target.object->get<Box>());
  if (again || (target.control && !target.control->usable())) return focus(nullptr);
  focus(dynamic_cast<TextField*>(target.control.get()));
  if (!target.object) return;
  presses_.push_back({touch.finger, target, touch.position});
  call(*target.object, &Component::onPointerDown);
  if (target.control) app_.world_->guard(*target.object, [&] { target.control->dragged(touch.position); });
}

void Input::drag(Press& press, const Touch& touch) {
  const Target target = press.target;
  const Vec2 way = touch.position - press.start;
  if (std::hypot(way.x, way.y) > Touch::kSteady) press.taps = false;
  if (!target.control) return;
  if (!press.taps && target.object->getInParents<ScrollView>()) press.clicks = false;
  if (target.control->usable()) app_.world_->guard(*target.object, [&] { target.control->dragged(touch.position); });
}

void Input::release(Press press, const Touch& touch) {
  const Target& target = press.target;
  if (!target.object) return;
  const bool onIt = targetAt(touch.position).object.get() == target.object.get();
  call(*target.object, &Component::onPointerUp);
  if (press.taps && target.object && target.object->active()) call(*target.object, &Component::onTap, press.start);
  if (!onIt || !press.clicks || !target.control || !target.control->usable()) return;
  lastTap_ = {target.control, placeOf(*target.control), touch.position, 0};
  app_.world_->guard(*target.object, [&] { target.control->clicked(); });
  clicked();
}

void Input::focus(Control* control) {
  if (control == focused_.get()) return;
  const Ref<Control> before = std::exchange(focused_, Ref<Control>(control));
  if (before) app_.world_->guard(before->object(), [&] { before->keyboardLost(); });
}

// Tab leads to the next field that could be tapped, as one reads the screen; with Shift to the one before.
void Input::focusNext() {
  const float way = held("Left Shift") || held("Right Shift") ? -1.f : 1.f;
  const auto order = [way](const Control& field) {
    const Vec2 at = placeOf(field).centre();
    return std::pair(-at.y * way, at.x * way);
  };
  std::map<std::pair<float, float>, TextField*> others;
  app_.each<TextField>([&](TextField& field) {
    const bool takesText = field.usable() && !field.readOnly && &field != focused_.get();
    if (takesText && targetAt(placeOf(field).centre()).control.get() == &field) others[order(field)] = &field;
  });
  if (others.empty()) return;
  const auto next = others.upper_bound(order(*focused_));
  TextField& field = *(next == others.end() ? others.begin() : next)->second;
  focus(&field);
  if (!field.severalLines) field.markAll();  // the next letter replaces it; that would be too much of a long text
}

template <class... Arguments>
void Input::call(Object& object, void (Component::*hook)(Arguments...), Arguments... arguments) {
  const auto& all = object.components();
  for (std::size_t i = 0; i < all.size(); ++i)
    if (all[i]->enabled() && !all[i]->destroyed()) app_.world_->guard(object, [&] { (*all[i].*hook)(arguments...); });
}

}  // namespace runtime
