#include "runtime/view_watch.h"

namespace runtime {

void ViewWatch::saw(double now, float newShare, double took) {
  const bool isNew = newShare > kMost;
  const bool goesOn = isNew && wasNew_;  // a single new picture, such as a step of the lava, is no movement
  wasNew_ = isNew;
  if (goesOn) {
    if (movesSince_ < 0) movesSince_ = now;
    movedLast_ = now;
    if (took > kAim && small_) ++slowFrames_;
    small_ = small_ || took > kAim || now - movesSince_ > kLong;
  } else if (now - movedLast_ > kRest) {
    movesSince_ = -1;
    small_ = false;
  }
}

}  // namespace runtime
