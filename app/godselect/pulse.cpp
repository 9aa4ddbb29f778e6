#include "app/godselect/pulse.h"

#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"

using namespace runtime;

void Pulse::set(bool on) {
  if (on == on_) return;
  on_ = on;
  if (object().active()) onShown();  // else it will be shown one day
}

void Pulse::onShown() {
  stopSequences();
  tween::cancel(object());
  object().get<CanvasGroup>()->opacity = 1;
  if (on_) start(beat());
}

Sequence Pulse::beat() {
  while (true) {
    tween::opacity(object(), 0.3f, 0.5).curve(ease::inQuad);
    co_await seconds(0.5);
    tween::opacity(object(), 1, 0.5).curve(ease::outQuad);
    co_await seconds(0.5);
  }
}
