// Pulse: fades a frame out and in, as long as its god is chosen.
#pragma once

#include "runtime/object.h"

class Pulse : public runtime::Component {
 public:
  void set(bool on);
  void onShown() override;  // being hidden ends it

 private:
  runtime::Sequence beat();
  bool on_ = false;
};
