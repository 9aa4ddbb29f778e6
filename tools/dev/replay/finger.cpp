#include "tools/dev/replay/finger.h"

#include <cmath>
#include <stdexcept>

#include "match/table/taps.h"
#include "presentation/power_card.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/model.h"
#include "runtime/words.h"

namespace replay {

Finger::Finger(GameManager& match, unsigned seed) : gm(match), view_(view()), aim_(seed) {}

bool somebodyReads(const GameManager& gm) { return gm.GamePause || gm.app().findComponent<PowerCard>(); }

runtime::Sequence Finger::tap(Square s) {
  while (view() != view_ || somebodyReads(gm)) {  // a power turns the world
    view_ = view();
    co_await runtime::nextFrame();
  }
  auto point = findPoint(s);
  // Who taps the same place again, and means it, has first seen what came of it.
  if (point && (s == last_ || std::hypot(point->x - lastPoint_.x, point->y - lastPoint_.y) < runtime::Touch::kSteady)) {
    co_await runtime::realSeconds(gm.taps().patience() + 0.05);
    point = findPoint(s);  // workers hop
  }
  if (!point) {
    const auto there = gm.app().input().under(gm.app().mainCamera()->toScreen(gm.pointOn(s)));
    throw std::runtime_error(there.empty() ? runtime::say("nobody can see {}", {cellOf(s)})
                                           : runtime::say("{} hides {}", {there.front()->name(), cellOf(s)}));
  }
  last_ = s, lastPoint_ = *point;
  co_await touch(*point);
}

runtime::Sequence Finger::touch(runtime::Vec2 point) {
  gm.app().input().touch(0, runtime::Touch::kBegan, point);
  co_await runtime::nextFrame();
  gm.app().input().touch(0, runtime::Touch::kEnded, point);
  co_await runtime::nextFrame();
}

runtime::Vec3 Finger::view() const { return gm.app().find("CameraPivot")->localAngles(); }

void Finger::look(runtime::Vec2 angles) {
  gm.app().find("CameraPivot")->setLocalAngles({angles.x, angles.y, 0});
  view_ = view();
}

std::optional<runtime::Vec2> Finger::findPoint(Square s) {
  if (const auto point = visiblePoint(s)) return point;
  for (const runtime::Vec2 angles : {runtime::Vec2{0, -75}, {30, 15}, {30, 105}, {40, 195}}) {
    look(angles);
    if (const auto point = visiblePoint(s)) return point;
  }
  return std::nullopt;
}

std::optional<runtime::Vec2> Finger::visiblePoint(Square s) {
  const PawnManager* worker = gm.workerAt(s);
  if (worker && !worker->object().active()) worker = nullptr;
  std::uniform_real_distribution<float> aside(-1.2f, 1.2f), up(0, 1.5f);
  for (int tries = 0; tries < 60; ++tries) {
    // Somewhere around the worker, or on the ground and the walls above it.
    runtime::Vec3 point = gm.pointOn(s) + runtime::Vec3{aside(aim_), 0, aside(aim_)} * (worker ? 0.4f : 1);
    point.y = worker ? point.y + up(aim_) : gm.boardSize + up(aim_) / 1.5f * (point.y - gm.boardSize);
    const runtime::Vec2 onScreen = gm.app().mainCamera()->toScreen(point);
    const std::vector<runtime::Object*> under = gm.app().input().under(onScreen);
    const OnSquare* seen = under.empty() ? nullptr : under.front()->get<OnSquare>();
    if (seen && seen->square() == s && !under.front()->get<FloatingMark>()) return onScreen;
  }
  return std::nullopt;
}

}  // namespace replay
