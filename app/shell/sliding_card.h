// A panel over the screen: its second child, the card, slides in from above. In real time, as the game may stand still.
//
// From the first frame to the last it keeps all taps from what lies below. Its card is pressed only while it rests: the
// second click of an impatient player meets nothing that just slides by.
#pragma once

#include "runtime/object.h"
#include "runtime/widgets.h"

// For panels that do it in the game's time, with a ground of their own: y is 0 in view. They take taps only while they
// rest there, so the back key finds nothing on a hidden one.
void SlideIn(runtime::CanvasGroup& panel);
void SlideAway(runtime::CanvasGroup& panel, float hidden);

class SlidingCard : public runtime::Component {
 public:
  void awaken() override;
  void onHidden() override;

 protected:
  runtime::Sequence slideIn();
  runtime::Sequence slideOut();
  bool _paused = false;  // opening, open or closing

 private:
  runtime::Object* card() const { return object().child(1); }
  void setOpen(bool);
  void setPressable(bool);  // the card
};
