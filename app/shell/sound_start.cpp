#include "app/shell/sound_start.h"

#include <algorithm>

#include "match/catalogue/settings.h"
#include "presentation/menu_music.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/store.h"

namespace {

constexpr const char* kBanks[] = {"sounds/Master Bank.bank", "sounds/Music.bank", "sounds/SFX.bank"};
constexpr const char* kLoaded = "FMODLoad";  // a plain entry; every sound of the game asks for it

}  // namespace

void SoundStart::begin() {
  app().store().setText(kLoaded, "False");
  for (const char* bank : kBanks) app().sound().loadBank(app().options().assetsFolder + "/" + bank);
}

void SoundStart::frameStep() {
  const bool loaded = std::ranges::all_of(kBanks, [&](const char* bank) {
    return app().sound().bankState(app().options().assetsFolder + "/" + bank) == runtime::Sound::Loading::kLoaded;
  });
  if (!loaded) return;
  app().store().setText(kLoaded, "True");
  // The scene that is open already begins its music now.
  runtime::Emitter* music = musicPlayer(app(), "Board");
  if (music && music->state() == runtime::Emitter::State::kStopped) {
    music->setVolume(setting::musicVolume());
    music->play();
  }
  destroy();
}
