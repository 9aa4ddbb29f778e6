// Turns and tilts the view while a finger drags over the world. It sits on the main camera; the pivot is its parent.
#pragma once

#include "runtime/object.h"

class CameraController : public runtime::Component {
 public:
  void frameStep() override;

 private:
  bool startsHere(runtime::Vec2 point) const;
  void turn(runtime::Vec2 by);

  runtime::Vec2 initPos;
  bool _isDown = false;  // the press was on the world
  bool _ready = false;   // and has become a drag
};
