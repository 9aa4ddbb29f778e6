// Captions of the screens in both languages. `text()` and `button()` (parts.h) are given the English one; if it stands
// in the table, the widget follows the player's language by itself.
#pragma once

#include <string>
#include <string_view>

#include "runtime/widgets.h"

namespace scenes {

std::string_view italianFor(std::string_view english);  // empty: there is none

class Caption : public runtime::Component {
 public:
  explicit Caption(std::string english) : english_(std::move(english)) {}
  void awaken() override;
  void onDestroyed() override;

 private:
  void follow();
  std::string english_, shown_;
};

}  // namespace scenes
