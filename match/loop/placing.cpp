#include "match/loop/placing.h"

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/loop/match_start.h"
#include "match/sequences/action_sequences.h"
#include "match/services/online.h"
#include "match/table/god_dealer.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "match/turn/turn_change.h"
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
    if (isOpen()) placeTapped();
  }
  if (gm.CoroutineRunning()) gm.tap(kNoSquare);  // nobody taps into a moving board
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
    gm.turn().ChangePlayerDone();
  } else if (next != last) {
    gm.activeplayerCanPlacePawn = false;
    if (!std::exchange(gm.CountDownStarted, true)) gm.CTC->MadeMove();
  }
}

void Placing::upkeep() {
  if (gm.Multiplayer && !setting::privateRoom()) gm.online().DecrementOnlineTimer();
  runtime::Object* fate = gm.m_MoeraeSquareInstance;
  if (gm.GameEnd || !fate) return;
  const int moerae = gm.CheckIfGodisPlaying(God::Moerae);
  const bool placesNow = !gm.m_Players[std::size_t(moerae)].isCPU && moerae == gm.activeplayerplacingpawn;
  fate->setActive(gm.Multiplayer ? moerae == gm.LocalPlayerId : placesNow);
}

void Placing::placeForComputer() {
  const int placer = gm.activeplayerplacingpawn;
  if (gm.GameEnd || gm.Multiplayer || placer == -1 || !gm.m_Players[std::size_t(placer)].isCPU) return;
  if (gm.CoroutineRunning()) return;
  if (gm.m_ORVU.OrvuStatus != OrvuIntegration::DONE) return gm.computer().CallOrvu();
  const std::string cell = gm.m_ORVU.result;
  gm.recordComputerStep("PlacePawn", cell);
  gm.tap(squareOf(cell));
  gm.CreatePawn = true;
}

void Placing::placeTapped() {
  const Square tapped = gm.tappedSquare();
  if (!tapped.set() || gm.CountDownStarted || (gm.CoroutineRunning() && !gm.Multiplayer)) return;
  const bool wanted = std::exchange(gm.CreatePawn, false);
  gm.tap(kNoSquare);
  const int placer = gm.activeplayerplacingpawn, worker = gm.placement().CalculatePawnIdToPlace();
  const bool human = !gm.m_Players[std::size_t(placer)].isCPU;
  if (!wanted || (human && !gm.legal().has(ActionKind::Place, tapped)) ||
      (gm.Multiplayer && placer != gm.LocalPlayerId)) {
    gm.CoroutineSpawnRunning = false;
    return;
  }

  // Whoever was told where her workers may start has understood.
  const God god = gm.m_Players[std::size_t(placer)].GodName;
  runtime::Object* message = gm.app().find("PopupMessagePrefab(Clone)");
  if (message && (god == God::Bia || god == God::Eros)) message->destroy();

  if (human) {
    const std::string cell = cellOf(tapped);
    const int mover = gm.mover();
    if (gm.Multiplayer) {
      gm.CMDStarted = true;
      gm.online().send(Cmd::Spawn, {placer, worker, tapped.x, tapped.z});
      gm.applyAction(cell);
      gm.online().send(Cmd::CallAi, {cell, "Human - PlacePawn=" + cell, gm.LocalPlayerId, gm.mover() == mover, false});
    } else {
      gm.recordHumanStep("PlacePawn", cell);
    }
    gm.start(Show::ClearPlaceIndicators());
    if (gm.mover() == mover) gm.placement().showPlaces();
  }
  if (!gm.Multiplayer) gm.start(gm.sequences().AddPawn(placer, worker, tapped, true));
  if (gm.NumPawns == gm.TotalNumberofPawn) gm.activeplayerCanPlacePawn = false;
}

void Placing::startPlay() {
  if (!gm.GodSirenDone || !gm.GodMoeraeDone) return;
  if (gm.activeplayer == -1) {
    if (gm.Multiplayer)
      gm.online().send(Cmd::ChangePlayerandDestroyGrid);
    else
      gm.placement().ChangePlayerandDestroyGrid();
  }
  if (gm.activeplayer != -1 && !gm.GodTartarusDone) gm.matchStart().setUpTartarus();
}
