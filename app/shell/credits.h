// The credits: who made the game, rolling over the evening sky.
#pragma once

#include "runtime/widgets.h"

class Credits : public runtime::Component {
 public:
  void OnClickBack();
};

// The block rises from where it starts until it has left the screen, again and again.
class CreditsAnimation : public runtime::Component {
 public:
  void begin() override { start(Animate()); }
  float speed = 250;  // units of its own height a second

 private:
  runtime::Sequence Animate();
};
