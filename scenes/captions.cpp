#include "scenes/captions.h"

#include "runtime/app.h"

namespace scenes {

void Caption::awaken() {
  shown_ = words_.english();
  app().languageChanged.add(this, [this] { follow(); });
  follow();
}

void Caption::onDestroyed() { app().languageChanged.remove(this); }

// What code has written meanwhile stays.
void Caption::follow() {
  auto& widget = *object().get<runtime::Text>();
  if (widget.text == shown_) widget.text = shown_ = runtime::say(words_);
}

}  // namespace scenes
