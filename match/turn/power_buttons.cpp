#include "match/turn/power_buttons.h"

#include "match/game_manager.h"
#include "match/services/panel.h"
#include "match/table/god_dealer.h"
#include "match/turn/build_flow.h"
#include "match/turn/hourglass.h"
#include "match/turn/turn_change.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"

using Show = PawnAnimationController;

// --- Domes

void PowerButtons::BuildDome() {
  gm.hideButton(PowerButton::BuildDome);
  PawnManager* worker = gm.activeWorker();
  const auto p = std::size_t(gm.activeplayer);
  switch (gm.active().GodName) {
    case God::Heracles:
      if (!gm.active().isCPU) gm.recordHumanStep("Dome", "Heroic Build");
      gm.HeroHeraclesBuildDome[p] = gm.HeroHeraclesBuildDomeNow[p] = true;
      break;
    case God::Polyphemus:
      gm.HeroPolyphemusBuildDome[p] = true;
      break;
    case God::Selene: {  // only the woman does it
      gm.GodSeleneBuildDome = true;
      if (worker) gm.done(*worker);
      gm.panel().StopAllFlames();
      if (PawnManager* woman = gm.worker(gm.activeplayer, 0)) gm.choose(*woman, Step::Build);
      return;
    }
    default:
      return;
  }
  gm.gods().ShowGodCard();
  gm.builds().goOn(gm.activepawn);
}

// --- Builds before, or in place of, the move

void PowerButtons::CastorPolluxBothBuild() {
  gm.CTC->Glow();
  bothBuild();
}

void PowerButtons::bothBuild() {
  gm.hideButton(PowerButton::AllMove);
  gm.hideButton(PowerButton::AllBuild);
  marks::clear({Mark::Movement, Mark::Persephone});
  gm.GodCastorPolluxBothBuild = true;
  for (PawnManager* w : gm.active().m_Pawns) {
    if (!w) continue;
    w->HasNoMoves = false;
    gm.offer(*w, Step::Build);
  }
  PawnManager* worker = gm.activeWorker();
  if (worker && gm.legal().first([&](const Action& a) { return a.builder == worker->square(); }))
    gm.choose(*worker, Step::Build);
  else
    gm.letGo();  // who can't yet builds after the other one
  gm.turn().inviteWorkers();
}

void PowerButtons::BuildBeforeMove() {
  gm.HeroAchillesBuildBeforeMoveThisTurn = true;
  gm.hideButton(PowerButton::BuildBefore);
  if (gm.activeplayer == -1) return;
  const auto p = std::size_t(gm.activeplayer);
  if (gm.active().GodName == God::Achilles) {
    gm.HeroAchillesBuildBeforeMove[p] = gm.HeroAchillesBuildBeforeMoveNow[p] = true;
    gm.gods().ShowGodCard();
  } else {
    gm.GodPrometheusBuildBeforeMove = true;
  }
  gm.CTC->Glow();
  PawnManager* worker = gm.activeWorker();
  if (!worker) return;
  if (PawnManager* second = gm.otherWorker(gm.activeplayer, worker->pawnid)) gm.done(*second);
  gm.choose(*worker, Step::Build);
}

// --- Extra workers

// Jason's worker comes in place of the move of another one.
void PowerButtons::PlacePawn() {
  gm.hideButton(PowerButton::PlaceWorker);
  gm.CTC->Glow();
  marks::clear({Mark::Arrow});
  PawnManager* worker = gm.activeWorker() ? gm.activeWorker() : gm.worker(gm.activeplayer, 0);
  if (worker) return gm.choose(*worker, Step::PlacePawn);
  gm.chooseNewcomer();
  for (const Action& a : gm.legal())  // he has none left to show the squares
    if (a.is(ActionKind::Place)) Show::PlayGodHandIndicator(gm.pointOn(a.to, 0.2f));
}

// --- Odysseus

void PowerButtons::HeroOdysseusSelectCorneredPlayer(int playerid, int pawnid, Square chosen) {
  gm.Odysseusx = chosen.x, gm.Odysseusz = chosen.z;
  gm.CTC->Glow();
  for (PawnManager* w : gm.m_Players[std::size_t(Match::other(playerid))].m_Pawns)
    if (w && w->square() != chosen && gm.checks().CheckIfOdysseus(w->square())) gm.done(*w, Step::NotSelected);
  if (PawnManager* worker = gm.worker(playerid, pawnid)) gm.choose(*worker, Step::Corner);
}
