// Turns and tilts the view while a finger drags over the world; a double tap on the sea sets it back. It sits on the
// main camera; the pivot is its parent.
#pragma once

#include "runtime/object.h"

class CameraController : public runtime::Component {
 public:
  void begin() override;
  void frameStep() override;

 private:
  bool startsHere(runtime::Vec2 point) const;
  void tapped(runtime::Vec2 point);
  void comeHome();
  void turn(runtime::Vec2 by);
  void look(float tilt, float turned);  // degrees

  runtime::Vec2 initPos;
  bool _isDown = false;  // the press was on the world
  bool _ready = false;   // and has become a drag

  runtime::Vec2 home_, from_;  // tilt and turn: of the first view, and where the way back to it began
  double seaTapped_ = -1, returnBegan_ = 0;
  bool returning_ = false;
};
