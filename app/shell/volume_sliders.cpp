#include "app/shell/volume_sliders.h"

#include <cmath>

#include "match/catalogue/settings.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"

void VolumeSliders::onShown() {
  p.sliderSFX->setWithoutNotify(std::sqrt(setting::soundVolume()));
  p.sliderMX->setWithoutNotify(std::sqrt(setting::musicVolume()));
  p.sliderSFX->changed.add(this, [this](float value) { SFXUpdate(value); });
  p.sliderMX->changed.add(this, [this](float value) { MXUpdate(value); });
}

void VolumeSliders::onHidden() {
  soundon = false;
  for (runtime::Slider* slider : {p.sliderSFX.get(), p.sliderMX.get()})
    if (slider) slider->changed.remove(this);
}

void VolumeSliders::SFXUpdate(float val) {
  setting::soundVolume = val * val;
  if (!soundon) start(PlaySound());
}

// A sound to judge by, at most every 0.6 seconds while the slider is moved.
runtime::Sequence VolumeSliders::PlaySound() {
  if (!soundIsReady()) co_return;
  soundon = true;
  playClick();
  co_await runtime::realSeconds(0.6);
  soundon = false;
}

void VolumeSliders::MXUpdate(float val) {
  setting::musicVolume = val * val;
  setMusicVolume(app(), val * val);
  if (runtime::Emitter* match = musicPlayer(app(), "Board")) match->setVolume(val * val);
}
