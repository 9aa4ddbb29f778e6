// A panel over the screen: on a dimmed ground a card slides in from above. In real time, as the game may stand still.
//
// From the first frame on the ground keeps all taps from what lies below, and lets them through as soon as the card has
// been told to go: no tap is lost to a panel that is leaving. The card itself is pressed only while it rests, and what
// it hides isn't tapped: the second click of an impatient player meets nothing that just slides by.
#pragma once

#include "runtime/object.h"
#include "runtime/widgets.h"

// For panels that do it in the game's time, with a ground of their own: y is 0 in view. They take taps only while they
// rest there, so the back key finds nothing on a hidden one.
void SlideIn(runtime::CanvasGroup& panel);
void SlideAway(runtime::CanvasGroup& panel, float hidden);

// Its first child is the ground, its second the card.
class SlidingCard : public runtime::Component {
 public:
  void awaken() override;
  void onHidden() override;
  bool isOpen() const { return isOpen_; }  // until it is told to go

 protected:
  runtime::Sequence slideIn();  // also while it still leaves
  runtime::Sequence slideOut();

 private:
  runtime::Graphic& ground() const { return *object().child(std::size_t(0))->get<runtime::Picture>(); }
  runtime::Object* card() const { return object().child(1); }
  void setGlass(bool on);
  void setAway();
  bool isOpen_ = false;
  int slides_ = 0;  // the last one counts
  runtime::Ref<runtime::Object> glass_;
};
