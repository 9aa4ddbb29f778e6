#include "runtime/view_watch.h"

#include "runtime/app.h"
#include "runtime/model.h"

namespace runtime {

bool ViewWatch::wantsSmall(const App& app, double lastDrawing) {
  const double now = app.clock.realTime;
  const Camera* camera = app.mainCamera();
  const Eye eye =
      camera ? Eye{camera->object().position(), camera->object().angles(), camera->orthographicSize} : Eye{};
  if (eye != eye_) {
    const bool jumped = now - movedLast_ > kRest;  // a single change is no movement yet
    eye_ = eye;
    movedLast_ = now;
    if (!jumped && movesSince_ < 0) movesSince_ = now;
  } else if (now - movedLast_ > kRest) {
    movesSince_ = -1;
    small_ = false;
  }
  small_ = small_ || (moves() && (lastDrawing > kAim || now - movesSince_ > kLong));
  return small_;
}

}  // namespace runtime
