#include "app/shell/sliding_card.h"

#include "runtime/app.h"
#include "runtime/tween.h"

using namespace runtime;

namespace {

constexpr float kHidden = 1080;

}  // namespace

void SlidingCard::setOpen(bool open) {
  if (auto* group = object().get<CanvasGroup>()) group->opacity = open, group->takesTaps = open;
}

void SlidingCard::setPressable(bool rests) {
  if (auto* group = card() ? card()->get<CanvasGroup>() : nullptr) group->takesTaps = rests;
}

void SlidingCard::awaken() {
  setOpen(false);
  if (!card()) return;
  card()->get<Box>()->setAnchored({0, kHidden});
  card()->add<CanvasGroup>().takesTaps = false;
}

void SlidingCard::onHidden() {
  _paused = false;
  setOpen(false);
  setPressable(false);
}

Sequence SlidingCard::slideIn() {
  _paused = true;
  object().get<CanvasGroup>()->takesTaps = true;
  tween::opacity(object(), 1, 0.25).realTime();
  if (card()) tween::anchoredY(*card(), 0, 0.5).curve(ease::outBack).realTime();
  co_await realSeconds(0.5);
  setPressable(true);
}

Sequence SlidingCard::slideOut() {
  setPressable(false);
  if (card()) tween::anchoredY(*card(), kHidden, 0.5).curve(ease::inBack).realTime();
  co_await realSeconds(0.25);
  tween::opacity(object(), 0, 0.25).realTime();
  co_await realSeconds(0.25);
  object().get<CanvasGroup>()->takesTaps = false;
  _paused = false;
}
