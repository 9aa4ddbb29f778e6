// Loads the sound banks when the app starts. Until they are there the game is silent.
#pragma once

#include "runtime/object.h"

class SoundStart : public runtime::Component {
 public:
  void begin() override;
  void frameStep() override;
};
