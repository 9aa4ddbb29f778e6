#include "match/services/leaving.h"

#include <string>

#include "match/catalogue/player_prefs.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "presentation/menu_music.h"
#include "runtime/app.h"

void LeaveMatch(GameManager& gm, bool afterEnd) {
  if (gm.m_AI.LogIntoFile) gm.m_AI.sr.close();

  const bool campaign = gm.Odyssey;
  const std::string to = campaign ? "Odyssey" : gm.Multiplayer ? "" : "Local";
  PlayerPrefs::SetString("WhereToGo", to);
  gm.app().log("WhereToGo=" + to);
  const Theme online = afterEnd ? Theme::kGodSelection : Theme::kOnline;  // after its end one chooses the next god
  playTheme(gm.app(), campaign ? Theme::kOdyssey : gm.Multiplayer ? online : Theme::kMenu);

  // Online the host tells both devices; on one device the next screen stops the match.
  if (gm.Multiplayer && gm.online().GetPS())
    gm.online().send(Cmd::StopServer, {gm.OriginalLocalPlayerId});
  else
    PlayerPrefs::SetString("StopServer", "Stop");
}
