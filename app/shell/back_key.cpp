#include "app/shell/back_key.h"

#include <algorithm>
#include <utility>

#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/widgets.h"

namespace {

// What a tap in its middle would press.
runtime::Button* buttonToTap(const WayBack& way) {
  auto* button = way.object().get<runtime::Button>();
  const auto* box = way.object().get<runtime::Box>();
  if (!button || !box || !button->usable()) return nullptr;
  const auto corners = box->corners();
  const auto under = way.app().input().under((corners[0] + corners[2]) * 0.5f);
  return !under.empty() && under.front()->getInParents<runtime::Button>() == button ? button : nullptr;
}

}  // namespace

void WayBack::setComing(const runtime::Object& card, bool on) {
  for (WayBack* way : card.allInChildren<WayBack>()) way->comes = on;
}

void BackKey::frameStep() {
  sinceBack_ += std::min(app().clock.realFrame, runtime::Input::kLongFrame);
  if (app().input().pressed("Escape") && sinceBack_ >= runtime::Input::kDoubleTap) press();
  if (!awaited_ || awaited_->comes) return;
  const runtime::Ref<WayBack> way = std::exchange(awaited_, nullptr);
  if (runtime::Button* button = buttonToTap(*way)) goBack(*button);
}

void BackKey::goBack(runtime::Button& way) {
  sinceBack_ = 0;
  way.clicked();
}

void BackKey::press() {
  runtime::Button* latest = nullptr;  // popups come after what they cover
  app().each<WayBack>([&](WayBack& way) {
    if (way.comes) awaited_ = way;
    if (runtime::Button* button = buttonToTap(way)) latest = button;
  });
  if (awaited_) return;
  if (latest)
    goBack(*latest);
  else if (otherwise)
    otherwise();
}
