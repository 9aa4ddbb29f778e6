#include "app/shell/sliding_card.h"

#include "app/shell/back_key.h"
#include "runtime/app.h"
#include "runtime/tween.h"

using namespace runtime;

namespace {

constexpr float kHidden = 1080;

void slide(CanvasGroup& panel, float y) {
  constexpr double kSlide = 0.75;
  panel.takesTaps = false;
  tween::cancel(panel.object());
  tween::anchoredY(panel.object(), y, kSlide).curve(ease::outBack);
}

}  // namespace

void SlideIn(CanvasGroup& panel) {
  constexpr double kAlmostRests = 0.6;
  slide(panel, 0);
  WayBack::setComing(panel.object(), true);
  tween::value(panel.object(), 0, 1, kAlmostRests, [](float) {}).then([&panel] {
    panel.takesTaps = true;
    WayBack::setComing(panel.object(), false);
  });
}

void SlideAway(CanvasGroup& panel, float hidden) {
  slide(panel, hidden);
  WayBack::setComing(panel.object(), false);
}

void SlidingCard::setOpen(bool open) {
  if (auto* group = object().get<CanvasGroup>()) group->opacity = open, group->takesTaps = open;
}

void SlidingCard::setPressable(bool rests) {
  if (!card()) return;
  if (auto* group = card()->get<CanvasGroup>()) group->takesTaps = rests;
  WayBack::setComing(*card(), false);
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
  if (card()) {
    WayBack::setComing(*card(), true);
    tween::anchoredY(*card(), 0, 0.5).curve(ease::outBack).realTime();
  }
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
