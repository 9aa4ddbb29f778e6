#include "match/services/leaving.h"

#include <string>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "presentation/menu_music.h"
#include "runtime/app.h"
#include "runtime/sound.h"

void BeginToLeave(runtime::App& app) {
  setting::loadingCanvas = setting::Loading::Quit;
  if (runtime::Emitter* music = musicPlayer(app, "Board")) music->stop();
}

void LeaveMatch(GameManager& gm, bool afterEnd) {
  if (gm.m_AI.LogIntoFile) gm.m_AI.sr.close();

  const bool campaign = gm.Odyssey;
  using setting::WhereToGo;
  setting::whereToGo = campaign ? WhereToGo::Odyssey : gm.Multiplayer ? WhereToGo::None : WhereToGo::Local;
  gm.app().note("WhereToGo=" + std::string(setting::whereToGo.text()));
  const Theme online = afterEnd ? Theme::kGodSelection : Theme::kOnline;  // after its end one chooses the next god
  playTheme(gm.app(), campaign ? Theme::kOdyssey : gm.Multiplayer ? online : Theme::kMenu);

  if (gm.Multiplayer)
    gm.online().leave();
  else
    setting::stopServer = setting::Stop::Stop;  // the next screen stops the match
}
