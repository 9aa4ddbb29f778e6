#include "match/loop/placing.h"

#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/loop/match_start.h"
#include "match/services/turn_clock.h"
#include "match/table/god_dealer.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

bool Placing::isOpen() const {
  return !gm.GameEnd && gm.activeplayerCanPlacePawn && gm.GodSirenDone && gm.GodMoeraeDone &&
         gm.NumPawns < gm.TotalNumberofPawn;
}

void Placing::step() {
  if (gm.activeplayer == -1 && gm.GodSirenDone && gm.GodMoeraeDone) {
    changePlacer();
    if (isOpen()) upkeep();
    if (isOpen()) placeForComputer();
  }
  if (gm.activeplayerCanPlacePawn && gm.NumPawns == gm.TotalNumberofPawn) startPlay();
}

// Has the next one's turn to place come?
void Placing::changePlacer() {
  const int next = gm.placement().CalculatePlayerToPlacePawn(), last = gm.activeplayerplacingpawn;
  if (last == -1) {
    gm.activeplayerCanPlacePawn = true;
    gm.activeplayerplacingpawn = next;
    gm.gods().ShowGodCard();
  } else if (next != last && gm.m_Players[std::size_t(last)].isCPU) {
    gm.CTC->TogglePlayerCPU(true, false);
    gm.placement().PlacePawnDone();
  } else if (next != last) {
    gm.activeplayerCanPlacePawn = false;  // the time to think again begins when the last worker stands
    if (!gm.CoroutineRunning() && !std::exchange(gm.CountDownStarted, true)) gm.CTC->MadeMove();
  }
}

void Placing::upkeep() {
  gm.turnClock().DecrementOnlineTimer();
  runtime::Object* fate = gm.m_MoeraeSquareInstance;
  if (gm.GameEnd || !fate) return;
  const int moerae = gm.CheckIfGodisPlaying(God::Moerae);
  const bool placesNow = !gm.m_Players[std::size_t(moerae)].isCPU && moerae == gm.activeplayerplacingpawn;
  fate->setActive(gm.Multiplayer ? moerae == gm.LocalPlayerId : placesNow);
}

void Placing::placeForComputer() {
  const int placer = gm.activeplayerplacingpawn;
  if (gm.GameEnd || placer == -1 || !gm.m_Players[std::size_t(placer)].isCPU) return;
  if (gm.stepUnderWay() || gm.CountDownStarted) return;
  if (gm.m_ORVU.OrvuStatus != OrvuIntegration::DONE) return gm.computer().CallOrvu();
  const std::string cell = gm.m_ORVU.result;
  gm.recordComputerStep("PlacePawn", cell);
  place(squareOf(cell));
}

void Placing::place(Square square) {
  if (!isOpen() || gm.activeplayerplacingpawn == -1) return;
  const int placer = gm.activeplayerplacingpawn, worker = gm.placement().CalculatePawnIdToPlace();
  const bool human = !gm.m_Players[std::size_t(placer)].isCPU;
  if (!gm.speaksFor(placer) || (human && !gm.legal().has(ActionKind::Place, square))) return;

  // Whoever was told where her workers may start has understood.
  const God god = gm.m_Players[std::size_t(placer)].GodName;
  runtime::Object* message = gm.app().find("PopupMessagePrefab(Clone)");
  if (message && (god == God::Bia || god == God::Eros)) message->destroy();

  std::vector<Command> step{command::Spawn{placer, worker, square}};
  if (human) {
    const int mover = gm.mover();
    for (Command& told : gm.tell("PlacePawn", cellOf(square), true)) step.push_back(std::move(told));
    marks::clear({Mark::Movement});
    if (gm.mover() == mover) gm.placement().showPlaces();
  }
  gm.performTogether(std::move(step));
  if (gm.NumPawns == gm.TotalNumberofPawn) gm.activeplayerCanPlacePawn = false;
}

void Placing::startPlay() {
  if (!gm.GodSirenDone || !gm.GodMoeraeDone) return;
  using Begin = command::ChangePlayerandDestroyGrid;
  if (gm.activeplayer == -1 && !gm.line().holds<Begin>()) gm.perform(Begin{});
  if (gm.activeplayer != -1 && !gm.GodTartarusDone) gm.matchStart().setUpTartarus();
}
