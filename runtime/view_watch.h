// ViewWatch: while the view moves, every pixel is new in every frame. Where that takes long, or goes on for long, a
// smaller picture has to do; it is sharp again as soon as the view rests.
#pragma once

#include "runtime/math.h"

namespace runtime {

class App;

class ViewWatch {
 public:
  // Once a frame, before drawing. `lastDrawing`: the seconds that the last sharp picture of a moving view took.
  bool wantsSmall(const App&, double lastDrawing);
  bool moves() const { return movesSince_ >= 0; }

 private:
  static constexpr double kAim = 0.008, kLong = 2, kRest = 0.1;  // seconds

  struct Eye {
    Vec3 place, angles;
    float size = 0;
    bool operator==(const Eye&) const = default;
  };
  Eye eye_;
  double movesSince_ = -1, movedLast_ = 0;
  bool small_ = false;  // for as long as this movement lasts
};

}  // namespace runtime
