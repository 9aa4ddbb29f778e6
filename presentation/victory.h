// How the end of a match shows on its workers.
#pragma once

#include "runtime/object.h"

// The winner jumps for joy.
class PawnRotateAndBob : public runtime::Component {
 public:
  void begin() override { start(turnAndBob()); }

 private:
  runtime::Sequence turnAndBob();
};

// Whoever has lost, or is removed, loses his colours within a second.
class GrayscaleEffect : public runtime::Component {
 public:
  void frameStep() override;

 private:
  float dt = 0;
};
