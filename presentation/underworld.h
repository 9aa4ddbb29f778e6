// The underworld, which lies around the board when Hades plays: a sea of lava, and rock that glows like embers.
#pragma once

#include "runtime/object.h"

// Lets the lava flow and swell.
class HadesLavaTextureAnimator : public runtime::Component {
 public:
  float speedOffset = 0.025f, speedScale = 0.05f, amplitude = 0.05f, waveAdd = 1, textureScale = 10;
  float xOffset = -0.5f, yOffset = -0.4f;
  void frameStep() override;
};

class HadesCliffTextureAnimator : public runtime::Component {
 public:
  float speedEmission = 0.2f;  // embers breathe, they don't blink
  void frameStep() override;
};
