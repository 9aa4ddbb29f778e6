#include "presentation/camera_controller.h"

#include <algorithm>
#include <cmath>

#include "match/model/match.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/widgets.h"

namespace {

constexpr float kHighest = 40, kLowest = -25;  // tilt, degrees
// Degrees a second, for a drag over the whole height of a screen that is one unit high.
constexpr float kTilting = 160 * (kHighest - kLowest) / 2, kTurning = 160 * 60;

// As a tilt to both sides of level.
float aroundZero(float degrees) { return degrees > 180 ? degrees - 360 : degrees; }

}  // namespace

// Widgets keep their presses.
bool CameraController::startsHere(runtime::Vec2 point) const {
  const auto under = app().input().under(point);
  return under.empty() || !under.front()->getInParents<runtime::Canvas>();
}

void CameraController::frameStep() {
  const Match* match = Match::current();
  const auto& touches = app().input().touches();
  const auto finger = std::ranges::find(touches, 0, &runtime::Touch::finger);
  if (finger == touches.end() || finger->phase == runtime::Touch::kEnded || (match && match->GameEnd)) {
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
  _ready = _ready || std::hypot(moved.x, moved.y) > runtime::Input::kSteady;  // until then it is a tap
  if (!_ready) return;
  turn(moved);
  initPos = finger->position;
}

void CameraController::turn(runtime::Vec2 by) {
  runtime::Object& pivot = *object().parent();
  const float pace = float(app().clock.frame) / app().screenHeight();
  const float tilt = aroundZero(pivot.localAngles().x) - pace * kTilting * by.y;
  const float x = std::clamp(tilt, kLowest, kHighest);
  pivot.setLocalAngles({x, pivot.localAngles().y + pace * kTurning * by.x, 0});
  // Seen from higher up, the far edge needs more room.
  const runtime::Vec3 place = object().localPosition();
  object().setLocalPosition({place.x, place.y, -37 - 0.05f * std::max(x, 0.f)});
}
