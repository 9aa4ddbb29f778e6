#include "presentation/menu_music.h"

#include "match/catalogue/settings.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"

namespace {

constexpr std::string_view kPlayers[] = {"Music", "MusicOdyssey", "MusicOnline", "MusicHelperMenu"};

}  // namespace

runtime::Emitter* musicPlayer(const runtime::App& app, std::string_view name) {
  const runtime::Object* object = soundIsReady() ? app.find(name) : nullptr;
  return object ? object->get<runtime::Emitter>() : nullptr;
}

void setMusicVolume(runtime::App& app, float volume) {
  for (const std::string_view name : kPlayers)
    if (runtime::Emitter* music = musicPlayer(app, name)) music->setVolume(volume);
}

void playTheme(runtime::App& app, Theme theme) {
  const std::string_view wanted = theme == Theme::kOdyssey  ? "MusicOdyssey"
                                  : theme == Theme::kOnline ? "MusicOnline"
                                                            : "Music";
  for (const std::string_view name : kPlayers) {
    runtime::Emitter* music = musicPlayer(app, name);
    if (!music) continue;
    if (name == "MusicOdyssey") music->setParameter("ChallengeMenu", 0);
    music->setParameter("VS", 0);  // no match begins any more
    if (name != wanted) {
      music->stop();
      continue;
    }
    if (music->state() != runtime::Emitter::State::kPlaying) music->play();
    if (name == "Music") music->setParameter("GodSelect", theme == Theme::kGodSelection ? 1 : 0);
    music->setVolume(setting::musicVolume());
  }
}
