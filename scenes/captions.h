// What the widgets of a screen say.
#pragma once

#include <string>
#include <utility>

#include "runtime/widgets.h"
#include "runtime/words.h"

namespace scenes {

// A text that stays as it is, or Words("PAUSE"), which follow the player's language by themselves.
struct Label {
  Label(std::string fixed) : text(std::move(fixed)) {}
  Label(const char* fixed) : text(fixed) {}
  Label(const runtime::Words& translated) : text(translated.english()), words(translated) {}
  std::string text;
  runtime::Words words;
};

class Caption : public runtime::Component {
 public:
  explicit Caption(const runtime::Words& words) : words_(words) {}
  void awaken() override;
  void onDestroyed() override;

 private:
  void follow();
  runtime::Words words_;
  std::string shown_;
};

}  // namespace scenes
