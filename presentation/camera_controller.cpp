/*
 * Turns a drag of the first finger into tilt and turn of the camera's pivot, and a double tap on
 * the open sea into a short glide back to the first view. Each frame frameStep follows the finger,
 * decides between tap and drag and hands over to tapped or turn. Drag and glide both end in look,
 * which limits the tilt and sets the camera's distance. The pivot needs its first angles before
 * begin runs, because they become the view to return to.
 */
#include "presentation/camera_controller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/widgets.h"

namespace {

constexpr float kHighest = 40, kLowest = -25;  // tilt, degrees
// Degrees for a drag over the whole height of the screen.
constexpr float kTilting = 160 * (kHighest - kLowest) / 2 / 60, kTurning = 160;
constexpr double kDoubleTap = 0.35, kReturn = 0.4;  // seconds

// As a tilt to both sides of level.
float aroundZero(float degrees) { return degrees > 180 ? degrees - 360 : degrees; }

}  // namespace

void CameraController::begin() {
  const runtime::Vec3 angles = object().parent()->localAngles();
  home_ = {aroundZero(angles.x), angles.y};
}

// Widgets keep their presses.
bool CameraController::startsHere(runtime::Vec2 point) const {
  const auto under = app().input().under(point);
  return under.empty() || !under.front()->getInParents<runtime::Canvas>();
}

void CameraController::frameStep() {
  const auto& touches = app().input().touches();
  const auto finger = std::ranges::find(touches, 0, &runtime::Touch::finger);
  // This comes before the checks on the finger, so the glide goes on with no finger down. A drag
  // ends it and carries on from the angles reached.
  if (returning_) comeHome();
  if (finger == touches.end() || finger->phase == runtime::Touch::kEnded) {
    if (finger != touches.end() && _isDown && !_ready) tapped(finger->position);
    _isDown = _ready = false;
    return;
  }
  if (finger->phase == runtime::Touch::kBegan) {
    _isDown = startsHere(finger->position);
    _ready = false;
    initPos = finger->position;
  }
  if (!_isDown) return;
  const runtime::Vec2 moved = finger->position - initPos;
  _ready = _ready || std::hypot(moved.x, moved.y) > runtime::Touch::kSteady;  // until then it is a tap
  if (!_ready) return;
  returning_ = false;
  turn(moved);
  // The start moves along, so that turn gets just the movement since the last frame.
  initPos = finger->position;
}

// Two taps on the open sea set the view back.
void CameraController::tapped(runtime::Vec2 point) {
  const bool onSea = app().input().under(point).empty();
  const double now = app().clock.realTime, before = std::exchange(seaTapped_, onSea ? now : -1);
  if (!onSea || before < 0 || now - before > kDoubleTap) return;
  // The pair is used up, so a third quick tap counts as the first of a new one.
  seaTapped_ = -1;
  const runtime::Vec3 angles = object().parent()->localAngles();
  // The remainder picks the shorter way round. With home at 10 and the view at 350 degrees, the
  // glide starts from -10 and covers 20 degrees instead of 340.
  from_ = {aroundZero(angles.x), home_.y + std::remainder(angles.y - home_.y, 360.f)};
  returnBegan_ = now;
  returning_ = true;
}

void CameraController::comeHome() {
  const double share = std::min((app().clock.realTime - returnBegan_) / kReturn, 1.0);
  const float eased = 1 - float(std::pow(1 - share, 3));
  const runtime::Vec2 at = runtime::mix(from_, home_, eased);
  look(at.x, at.y);
  returning_ = share < 1;
}

void CameraController::turn(runtime::Vec2 by) {
  const runtime::Vec3 angles = object().parent()->localAngles();
  const float share = 1 / app().screenHeight();
  look(aroundZero(angles.x) - share * kTilting * by.y, angles.y + share * kTurning * by.x);
}

void CameraController::look(float tilt, float turned) {
  const float x = std::clamp(tilt, kLowest, kHighest);
  object().parent()->setLocalAngles({x, turned, 0});
  // Seen from higher up, the far edge needs more room.
  const runtime::Vec3 place = object().localPosition();
  // A tilt of 40 degrees moves the camera from -37 to -39; below level it stays at -37.
  object().setLocalPosition({place.x, place.y, -37 - 0.05f * std::max(x, 0.f)});
}
