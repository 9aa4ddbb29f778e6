#include "scenes/all_screens.h"

#include "match/catalogue/developer.h"
#include "scenes/account_screens.h"
#include "scenes/companion_log.h"
#include "scenes/companion_versus.h"
#include "scenes/credits.h"
#include "scenes/god_selection.h"
#include "scenes/loading.h"
#include "scenes/main_menu.h"
#include "scenes/match_scene.h"
#include "scenes/mode_select.h"
#include "scenes/odyssey.h"
#include "scenes/select_players.h"
#include "scenes/test_board.h"
#include "scenes/waiting_room.h"

namespace scenes {

void addAllScreens(runtime::App& app) {
  addMatchScene(app);
  addMainMenu(app);
  addGodSelection(app);
  addCompanionVersus(app);
  addModeSelect(app);
  addCredits(app);
  addOdyssey(app);
  addCompanionLog(app);
  addSelectPlayers(app);
  addLoadingScreen(app);
  addWaitingRoom(app);
  addAccountScreens(app);
  if (withDeveloperTools) addTestBoard(app);
}

}  // namespace scenes
