#include "app/shell/sliding_card.h"

#include "app/shell/back_key.h"
#include "runtime/app.h"
#include "runtime/input.h"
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
  constexpr double kStillSeen = 0.3;
  slide(panel, hidden);
  panel.app().input().lastTapTakes(kStillSeen);
  WayBack::setComing(panel.object(), false);
}

// What covers the card while it moves: nothing on it is pressed, nor what it hides.
void SlidingCard::setGlass(bool on) {
  if (!glass_) return;
  glass_->setLastSibling();
  glass_->setActive(on);
}

void SlidingCard::setAway() {
  if (auto* all = object().get<CanvasGroup>()) all->opacity = 0, all->takesTaps = false;  // the screen may be going
}

void SlidingCard::awaken() {
  setAway();
  if (!card()) return;
  card()->get<Box>()->setAnchored({0, kHidden});
  glass_ = app().create("Glass", card());
  glass_->add<Box>().stretch();
  glass_->add<Picture>().tint.a = 0;
}

void SlidingCard::onHidden() {
  isOpen_ = false;
  ++slides_;
  setAway();
  if (card()) WayBack::setComing(*card(), false);
}

Sequence SlidingCard::slideIn() {
  constexpr double kSlide = 0.5;
  const int slide = ++slides_;
  isOpen_ = true;
  object().get<CanvasGroup>()->takesTaps = true;
  ground().takesTaps = true;
  setGlass(true);
  tween::cancel(object());
  tween::opacity(object(), 1, 0.25).realTime();
  if (card()) {
    WayBack::setComing(*card(), true);
    tween::cancel(*card());
    tween::anchoredY(*card(), 0, kSlide).curve(ease::outBack).realTime();
  }
  co_await realSeconds(kSlide);
  if (slide != slides_) co_return;
  setGlass(false);
  if (card()) WayBack::setComing(*card(), false);
}

Sequence SlidingCard::slideOut() {
  constexpr double kSlide = 0.3;
  const int slide = ++slides_;
  isOpen_ = false;
  ground().takesTaps = false;
  setGlass(true);
  app().input().lastTapTakes(kSlide);
  tween::cancel(object());
  tween::opacity(object(), 0, kSlide).curve(ease::outQuad).realTime();
  if (card()) {
    WayBack::setComing(*card(), false);
    tween::cancel(*card());
    tween::anchoredY(*card(), kHidden, kSlide).curve(ease::outQuad).realTime();
  }
  co_await realSeconds(kSlide);
  if (slide == slides_) setAway();
}
