#include "app/shell/credits.h"

#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"

void Credits::OnClickBack() {
  playClick();
  goTo(Screen::MainMenu);
}

runtime::Sequence CreditsAnimation::Animate() {
  auto& block = *object().get<runtime::Box>();
  const runtime::Vec2 start = block.anchored();
  for (;;) {
    block.setAnchored(start);
    const double time = block.wholeSize().y / speed;
    runtime::tween::anchoredY(object(), app().screenHeight(), time);
    co_await runtime::seconds(time);
  }
}
