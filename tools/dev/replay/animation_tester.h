// AnimationTester: lets the hourglasses of a match blink, to see how they come and go. Its object is switched off:
// whoever wants to look switches it on.
#pragma once

#include "match/turn/hourglass.h"

class AnimationTester : public runtime::Component {
 public:
  void begin() override { start(blink()); }

 private:
  static runtime::Sequence blink() {
    for (int change = 0; change < 6; ++change) {
      co_await runtime::seconds(1);
      HourglassCountdown::SetVisible(change % 2 == 1);
    }
  }
};
