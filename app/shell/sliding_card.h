// A panel over the screen: its second child, the card, slides in from above. In real time, as the game may stand still.
#pragma once

#include "runtime/object.h"
#include "runtime/widgets.h"

class SlidingCard : public runtime::Component {
 public:
  void awaken() override;
  void onHidden() override;

 protected:
  runtime::Sequence slideIn();  // from then on it takes all taps
  runtime::Sequence slideOut();
  bool _paused = false;  // opening, open or closing

 private:
  runtime::Object* card() const { return object().child(1); }
  void setOpen(float opacity, bool takesTaps);
};
