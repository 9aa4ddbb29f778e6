#include "presentation/menu_music.h"

#include <string_view>

#include "match/catalogue/settings.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"

void playTheme(runtime::App& app, Theme theme) {
  if (!soundIsReady()) return;
  const std::string_view wanted = theme == Theme::kOdyssey  ? "MusicOdyssey"
                                  : theme == Theme::kOnline ? "MusicOnline"
                                                            : "Music";
  for (const std::string_view name : {"Music", "MusicOdyssey", "MusicOnline", "MusicHelperMenu"}) {
    const runtime::Object* object = app.find(name);
    auto* music = object ? object->get<runtime::Emitter>() : nullptr;
    if (!music) continue;
    if (name == "MusicOdyssey") music->setParameter("ChallengeMenu", 0);
    if (name != wanted) {
      music->stop();
      continue;
    }
    if (music->state() != runtime::Emitter::State::kPlaying) music->play();
    if (name == "Music") music->setParameter("GodSelect", theme == Theme::kGodSelection ? 1 : 0);
    music->setVolume(setting::musicVolume());
  }
}
