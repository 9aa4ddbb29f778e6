#include "match/services/leaving.h"

#include <string>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "presentation/menu_music.h"
#include "runtime/app.h"
#include "runtime/sound.h"

namespace {

runtime::Sequence leaveBehindCurtain(GameManager& gm) {
  co_await runtime::realSeconds(kCurtainFalls);
  gm.app().clock.scale = 1;  // the pause menu had stopped it
  LeaveMatch(gm);
}

}  // namespace

void AskToLeave(GameManager& gm) {
  if (gm.GameEnd) return BeginToLeave(gm);
  gm.app().createFrom("QuitConfirmMessagePrefab", gm.app().find("Canvas"));
}

void BeginToLeave(GameManager& gm) {
  setting::loadingCanvas = setting::Loading::Quit;
  if (runtime::Emitter* music = musicPlayer(gm.app(), "Board")) music->stop();
  // The curtain itself leaves: the question that let it fall is gone at once if the match ends just now.
  gm.app().createFrom("LeavingCurtain").start(leaveBehindCurtain(gm));
}

void LeaveMatch(GameManager& gm) {
  if (gm.m_AI.LogIntoFile) gm.m_AI.sr.close();

  const bool campaign = gm.Odyssey;
  using setting::WhereToGo;
  setting::whereToGo = campaign ? WhereToGo::Odyssey : gm.Multiplayer ? WhereToGo::None : WhereToGo::Local;
  gm.app().note("WhereToGo=" + std::string(setting::whereToGo.text()));
  const Theme online = gm.GameEnd ? Theme::kGodSelection : Theme::kOnline;  // after its end one chooses the next god
  playTheme(gm.app(), campaign ? Theme::kOdyssey : gm.Multiplayer ? online : Theme::kMenu);

  if (gm.Multiplayer)
    gm.online().leave();
  else
    setting::stopServer = setting::Stop::Stop;  // the next screen stops the match
}
