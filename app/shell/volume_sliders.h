// The two volumes, as every menu with sliders sets them. What is stored is the square of the slider's place: loudness
// then grows as one expects.
#pragma once

#include "runtime/object.h"
#include "runtime/widgets.h"

class VolumeSliders : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Slider> sliderSFX, sliderMX;
  };
  explicit VolumeSliders(Parts parts) : p(std::move(parts)) {}
  void onShown() override;
  void onHidden() override;

 private:
  void SFXUpdate(float val);
  void MXUpdate(float val);
  runtime::Sequence PlaySound();
  Parts p;
  bool soundon = false;
};
