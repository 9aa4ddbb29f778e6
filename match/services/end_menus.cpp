#include "match/services/end_menus.h"

#include <string>
#include <utility>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/loop/match_start.h"
#include "match/services/bug_report.h"
#include "match/services/challenges.h"
#include "match/services/music.h"
#include "match/services/panel.h"
#include "match/table/indicators.h"
#include "match/table/taps.h"
#include "match/turn/hourglass.h"
#include "presentation/animation.h"
#include "presentation/building_animation_controller.h"
#include "presentation/god_frames.h"
#include "presentation/marks.h"
#include "presentation/menu_music.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/popups.h"
#include "presentation/scenery.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/store.h"

using Show = PawnAnimationController;
using runtime::nextFrame;
using runtime::seconds;
using runtime::until;

namespace {

void destroyNamed(GameManager& gm, std::string_view name) {
  if (runtime::Object* o = gm.app().find(name)) o->destroy();
}

bool hadesPlays(const GameManager& gm) {
  const std::string& hades = namesOf(God::Hades).handOff;
  return gm.isPlayingGod(God::Hades) || setting::seat(0).godName() == hades || setting::seat(1).godName() == hades;
}

template <class Entry>
void exchange(const Entry& one, const Entry& other) {
  const auto first = one();
  one = other();
  other = first;
}

// The music turns to its ending. It may have been there already.
void playEnding(GameManager& gm, const char* ending) {
  runtime::Emitter* theme = musicPlayer(gm.app(), "Board");
  if (!theme) return;
  gm.music().turnTo(3);
  theme->setParameter(ending, 1);
}

}  // namespace

void EndMenus::PlayVictoryJingle() { playEnding(gm, "Victory"); }
void EndMenus::PlayDefeatJingle() { playEnding(gm, "Defeat"); }

runtime::Sequence EndMenus::PlayEndGameMenu(std::string menuname) {
  co_await seconds(3);  // first one looks at the board
  runtime::Object* canvas = gm.app().find("Canvas");
  gm.app().createFrom(menuname, canvas);
  if (runtime::Object* report = gm.app().find("SendEmail")) {
    report->setParent(canvas);
    report->setLastSibling();
  }
  co_await nextFrame();
}

// --- Another match on the same board

void EndMenus::RestartWithSameGods(bool swapgods) {
  if (std::exchange(pending_, true)) return;
  for (int side : {0, 1}) gm.CTC->countdown(side).StopCountdown();  // nobody's turn comes any more
  gm.computer().stop();
  marks::clearTurn();
  destroyNamed(gm, "GloryAnimationPrefab(Clone)");
  hideExtrasFromHades();
  gm.startService(rematch(swapgods));
}

void EndMenus::resetView() {
  Show::ResetCamera();
  for (int player : {0, 1}) {
    gm.start(Show::ClearMorpheusIndicator(player));
    Show::StopGodFrameGlow(player);
  }
}

void EndMenus::hideExtrasFromHades() {
  if (!hadesPlays(gm)) return;
  if (runtime::Object* extras = gm.app().find("BoardExtras")) extras->setActive(false);
}

runtime::Sequence EndMenus::rematch(bool swapgods) {
  gm.hideButton(PowerButton::Resign);
  GameManager& match = gm;
  co_await until([&match] { return !match.celebrating && !match.CoroutineRunning(false); });
  co_await nextFrame();

  // What was under way until now may have left something.
  gm.indicators().clearAll();
  marks::clearTurn();
  gm.letGo();
  gm.taps().forget();
  gm.CountDownStarted = false;
  gm.activeplayerplacingpawn = -1;
  if (const runtime::Object* canvas = gm.app().find("Canvas"))
    if (runtime::Object* menu = canvas->child("PauseMenu")) menu->setActive(true);
  // What was said, asked or being written is about the match before.
  GenericPopupMessage::removeAll();
  gm.bugReport().forget();
  resetView();
  HourglassCountdown::SetVisible(true);
  if (swapgods) swapSeats();
  gm.GameEnd = false;
  clearBoard();

  gm.panel().ObjectUIVisible("GameEndWindow", false);
  gm.CTC->beginMatch();
  gm.ResetVariables();
  gm.challenges().ResetAchievementsVariables(true);
  gm.begin();
  GodFrameController::showBoth(true);
  gm.computer().stop();
  resetView();
  hideExtrasFromHades();
  pending_ = false;
}

// Against the computer the human takes the other seat, between two people the gods change seats: either way each player
// gets the other's god.
void EndMenus::swapSeats() {
  const runtime::Store::ForNow untilTheGameEnds(gm.app().store());
  const bool computerPlays = gm.isRealComputer(0) || gm.isRealComputer(1);  // also while Eris plays its workers
  if (computerPlays)
    exchange(setting::seat(0).cpu, setting::seat(1).cpu);
  else
    exchange(setting::seat(0).godName, setting::seat(1).godName);
}

void EndMenus::clearBoard() {
  gm.DestroyGrid();
  if (const runtime::Object* board = gm.app().find("Board"))
    for (runtime::Object* child : board->children())
      if (!child->get<BoardExtras>() || !hadesPlays(gm)) child->setActive(true);
  for (int player = 0; player < 3; ++player)
    for (int worker = 0; worker < 4; ++worker)
      animation::destroyByTag("Pawn-" + std::to_string(player) + "-" + std::to_string(worker));
  gm.panel().StopAllFlames();
  Show::ClearAeolusToken(false);
  Show::StopAeolusWindAnimation();
  for (const char* tag : {"Building", "InspirationToken", "SirenToken", "WhirpoolToken", "MoeraeSquare",
                          "TalusDeployedToken", "TartarusSquare"})
    animation::destroyByTag(tag);
  GodPowerIconController::hideBoth();
}
