// The back key, which is Escape on a keyboard: it presses the topmost way back that the player sees.
//
// A screen only marks its button:    button(panel, "Back", …).object().add<WayBack>();
// What covers the button for a tap covers it for the key, too. On a card that still slides in, the key is remembered.
// Pressed twice in a hurry it leads one step back, as a double tap presses one button.
// The title alone has no way back: there the key asks whether to leave the game.
#pragma once

#include <functional>

#include "runtime/object.h"
#include "runtime/widgets.h"

// Closes a panel, cancels a question, leads to the screen before.
class WayBack : public runtime::Component {
 public:
  bool comes = false;  // its card still slides in
  static void setComing(const runtime::Object& card, bool);
};

// One for the whole run.
class BackKey : public runtime::Component {
 public:
  std::function<void()> otherwise;  // where no way back is seen
  void frameStep() override;

 private:
  void press();
  void goBack(runtime::Button& way);
  runtime::Ref<WayBack> awaited_;
  double sinceBack_ = 1000;  // seconds
};
