// After a victory the winner turns and bobs, and the camera circles around him.
#pragma once

#include "runtime/object.h"

class PawnRotateAndBob : public runtime::Component {
 public:
  void begin() override { start(turnAndBob()); }

 private:
  runtime::Sequence turnAndBob();
};

class VictoryRotateCamera : public runtime::Component {
 public:
  void begin() override { start(circle()); }
  void Dispose() { destroy(); }

 private:
  runtime::Sequence circle();
};

// A removed worker loses its colours within a second.
class GrayscaleEffect : public runtime::Component {
 public:
  void frameStep() override;

 private:
  float dt = 0;
};
