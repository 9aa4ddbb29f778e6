#include "app/shell/sliding_card.h"

#include "runtime/app.h"
#include "runtime/tween.h"

using namespace runtime;

namespace {

constexpr float kHidden = 1080;

}  // namespace

void SlidingCard::setOpen(float opacity, bool takesTaps) {
  if (auto* group = object().get<CanvasGroup>()) group->opacity = opacity, group->takesTaps = takesTaps;
}

void SlidingCard::awaken() {
  setOpen(0, false);
  if (card()) card()->get<Box>()->setAnchored({0, kHidden});
}

void SlidingCard::onHidden() {
  _paused = false;
  setOpen(0, false);
}

Sequence SlidingCard::slideIn() {
  _paused = true;
  tween::opacity(object(), 1, 0.25).realTime();
  if (card()) tween::anchoredY(*card(), 0, 0.5).curve(ease::outBack).realTime();
  co_await realSeconds(0.5);
  if (auto* group = object().get<CanvasGroup>()) group->takesTaps = true;
}

Sequence SlidingCard::slideOut() {
  if (card()) tween::anchoredY(*card(), kHidden, 0.5).curve(ease::inBack).realTime();
  co_await realSeconds(0.25);
  tween::opacity(object(), 0, 0.25).realTime();
  co_await realSeconds(0.25);
  if (auto* group = object().get<CanvasGroup>()) group->takesTaps = false;
  _paused = false;
}
