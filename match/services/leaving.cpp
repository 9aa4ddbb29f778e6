#include "match/services/leaving.h"

#include <string>

#include "match/catalogue/player_prefs.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"

namespace {

using runtime::Emitter;

Emitter* music(GameManager& gm, const char* name) {
  const runtime::Object* object = gm.app().find(name);
  return object ? object->get<Emitter>() : nullptr;
}

// One of the screens' themes plays on, the others end.
void playOnly(GameManager& gm, const char* theme) {
  for (const char* name : {"Music", "MusicOdyssey", "MusicOnline", "MusicHelperMenu"}) {
    Emitter* emitter = music(gm, name);
    if (!emitter) continue;
    if (std::string_view(name) != theme) {
      emitter->stop();
    } else if (emitter->state() != Emitter::State::kPlaying) {
      emitter->play();
    }
    if (std::string_view(name) == theme) emitter->setVolume(PlayerPrefs::GetFloat("MXVolume", 1));
  }
}

void set(GameManager& gm, const char* theme, const char* parameter, float value) {
  if (Emitter* emitter = music(gm, theme)) emitter->setParameter(parameter, value);
}

}  // namespace

void LeaveMatch(GameManager& gm, bool afterEnd) {
  if (gm.m_AI.LogIntoFile) gm.m_AI.sr.close();

  const bool campaign = gm.Odyssey;
  const std::string to = campaign ? "Odyssey" : gm.Multiplayer ? "" : "Local";
  PlayerPrefs::SetString("WhereToGo", to);
  gm.app().log("WhereToGo=" + to);
  if (soundIsReady()) {
    const bool lobby = !campaign && gm.Multiplayer && !afterEnd;  // after an online match one chooses the next god
    playOnly(gm, campaign ? "MusicOdyssey" : lobby ? "MusicOnline" : "Music");
    set(gm, "MusicOdyssey", "ChallengeMenu", 0);
    if (!campaign && !lobby) set(gm, "Music", "GodSelect", gm.Multiplayer ? 1 : 0);
  }

  // Online the host tells both devices; on one device the next screen stops the match.
  if (gm.Multiplayer && gm.online().GetPS())
    gm.online().send(Cmd::StopServer, {gm.OriginalLocalPlayerId});
  else
    PlayerPrefs::SetString("StopServer", "Stop");
}
