#include "match/loop/frame_loop.h"

#include "engine/api/java_api_impl.h"
#include "match/game_manager.h"
#include "match/loop/computer_turn.h"
#include "match/loop/match_start.h"
#include "match/loop/placing.h"
#include "match/loop/prompts.h"
#include "match/loop/standstill.h"
#include "match/loop/stuck_workers.h"
#include "match/services/challenges.h"
#include "match/services/end_menus.h"
#include "match/services/online.h"
#include "match/services/turn_clock.h"
#include "match/services/tutorial.h"
#include "match/table/taps.h"
#include "match/turn/hourglass.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

void FrameLoop::frameStep() {
  if (gm.endMenus().isPending() || (!Tutorial::running() && !Tutorial::rulesAreRead())) return;
  if (Tutorial::running() && gm.GodMoeraeDone) gm.tutorial().step();
  if (gm.RecoveringBoardGameState) return;  // the tutorial plays by itself
  if (gm.activeplayer != -1) gm.challenges().step();
  gm.prompts().passiveEffects();

  gm.prompts().resignPopups();
  if (gm.GameEnd) return gm.prompts().endOfMatch();

  gm.taps().step();
  gm.online().countWaiting();
  gm.standstill().step();
  if (!setUpMatch()) return;
  gm.placing().step();
  gm.GodAeolusDone = true;  // he turns his wind in play
  if (setUpDone())
    playTurn();
  else
    gm.prompts().setUpLine();
}

bool FrameLoop::setUpMatch() {
  MatchStart& start = gm.matchStart();
  if (!start.assignGodsAndCreateGrid()) return false;
  start.setUpSiren();
  start.setUpMoerae();
  start.setUpHades();
  return true;
}

bool FrameLoop::setUpDone() const {
  return gm.activeplayerCanPlacePawn && gm.activeplayer != -1 && gm.NumPawns == gm.TotalNumberofPawn &&
         gm.GodMoeraeDone && gm.GodTartarusDone && gm.GodAeolusDone && gm.GodSirenDone;
}

void FrameLoop::playTurn() {
  showMorpheus();
  handOverHourglass();
  gm.turnClock().DecrementOnlineTimer();
  if (gm.GameEnd) return;  // the time was up
  if (gm.active().isWinner) return gm.prompts().winnerLine();
  gm.prompts().instructionLine();
  if (gm.isRealComputer(gm.mover())) return gm.computerTurn().step();
  gm.stuck().step();
}

void FrameLoop::showMorpheus() {
  for (const int player : {0, 1}) {
    if (gm.m_Players[std::size_t(player)].StaticGodName != God::Morpheus) continue;
    if (gm.app().findByTag(player == 0 ? "Morpheus1Indicator" : "Morpheus2Indicator")) continue;
    Show::SpawnMorpheusIndicator(gm.GodMorpheusNumberofNectarTokens[std::size_t(player)], player);
  }
}

// --- The hourglass belongs to who acts: in a controlled turn that is the other one.

void FrameLoop::handOverHourglass() {
  const bool controlled = gm.GodDionysusEndImpersonate;
  if ((gm.activeplayer != gm.CTC->player) == controlled) return;
  if (gm.legal().awaiting(awaits::kGaeaWorker)) return;  // a worker of hers comes first
  const God opponent = gm.opponent().GodName;
  const bool controls = controlled && (opponent == God::Eris || opponent == God::Dionysus);
  if (controls) gm.CTC->Glow();
  gm.CTC->TogglePlayerCPU(!controls || (opponent == God::Dionysus && lastActionEndedTurn()), false);
}

bool FrameLoop::lastActionEndedTurn() const {
  const auto trial = gm.api().clone();
  const int mover = trial->currentState->mover;
  trial->undo();
  return trial->currentState->mover != mover;
}
