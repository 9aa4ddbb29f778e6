// Every button is heard: one that makes no sound of its own clicks. One for the whole run.
#pragma once

#include "runtime/object.h"
#include "runtime/sound.h"

class ButtonSounds : public runtime::Component {
 public:
  void begin() override;
  void lateFrameStep() override;
  void onDestroyed() override;

 private:
  runtime::Sound::Voice before_ = 0;  // the latest sound of the frame before
};
