// Curtain: what hides the board when a match opens. Nothing is played before it is done.
#pragma once

#include "runtime/object.h"

class Curtain : public runtime::Component {
 public:
  bool done = false;
  virtual void SetupScene() {}  // the gods may have been dealt only now
};
