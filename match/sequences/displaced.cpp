// Workers that are moved without a step of their own.
#include "match/sequences/action_sequences.h"
#include "match/sequences/stage.h"
#include "match/services/challenges.h"
#include "match/services/panel.h"
#include "match/table/choosing.h"
#include "match/table/indicators.h"
#include "match/turn/move_flow.h"
#include "presentation/god_frames.h"
#include "presentation/marks.h"

// Nemesis's workers change places with the opponent's. Both swaps are one action, told when the second is made.
Sequence ActionSequences::swap(int playerid, int pawnid, Square square) {
  Busy busy(gm.busy);
  const Worker own = gm.worker(playerid, pawnid), other = gm.workerAt(square);
  const Square start = own->square();
  for (auto [path, s] : {std::pair(&gm.GodNemesisFrom, start), std::pair(&gm.GodNemesisTo, square)})
    *path += (path->empty() ? "" : ",") + cellOf(s);
  own->setSquare(square);
  other->setSquare(start);
  if (gm.Buildings[start] == 0 && gm.Buildings[square] == 2) gm.challenges().unlock(God::Nemesis, playerid);
  gm.hideButton(PowerButton::SkipSwap);
  own->isPlaying = false;
  own->Status = Step::Swapping;
  other->Status = Step::Swapped;

  playEffect("event:/SFX/Musical/Nemesis");
  playOnLanding("event:/SFX/Generic/Move");
  const Shown animation(gm, Show::SpawnNemesisAbility({own->object()}, {other->object()}));
  co_await animation.over();

  const bool isFirst = gm.GodNemesisFrom == cellOf(start);
  if (PawnManager* second = gm.otherWorker(playerid, pawnid); second && isFirst) {
    gm.done(*own);
    gm.choose(*second, Step::Swap);
  } else {
    if (!gm.active().isCPU)
      gm.recordHumanStep("Swap", gm.tokens().ReorderStringForNemesis(gm.GodNemesisFrom, gm.GodNemesisTo));
    endTurnOf(gm, *own);
  }
}

// The Siren draws an opponent's worker towards her arrow. She may lure more of them before one of hers builds.
Sequence ActionSequences::lurepawn(int playerid, int pawnid, Square offset) {
  Busy busy(gm.busy);
  marks::clear({Mark::Arrow, Mark::Hand});
  gm.hideButton(PowerButton::SkipLure);
  const Worker lured = gm.worker(playerid, pawnid);
  const Square start = lured->square(), end = start + offset;
  gm.SirenIsLuring = true;
  PawnManager* first =
      gm.activeWorker() ? gm.activeWorker() : gm.worker(gm.activeplayer, 0);  // she may not have chosen
  if (first) gm.choose(*first), first->Status = Step::Luring;
  lured->setSquare(end);
  lured->Status = Step::Lured;
  if (gm.Buildings[end] == 3) gm.challenges().unlock(God::Siren, gm.activeplayer);
  if (!gm.active().isCPU) gm.recordHumanStep("Lure", cellOf(start) + "=>" + cellOf(end));

  playEffect("event:/SFX/Musical/Siren");
  playOnLanding("event:/SFX/Generic/Move");
  gm.start(Show::PlaySirenWindAnimation(gm.SirenDirection[std::size_t(playerid)]));
  const Shown animation(gm, Show::MovePawn(lured->object(), lured->object().localPosition(), gm.pointOn(end)));
  co_await animation.over();
  lured->object().setLocalAngles({});

  const bool luresMore = gm.legal().any(ActionKind::Force);
  const bool mayBuild = gm.legal().any(ActionKind::Block) || gm.legal().any(ActionKind::Dome);
  gm.showButton(PowerButton::SkipLure, luresMore && mayBuild);
  if (PawnManager* siren = gm.activeWorker(); siren && luresMore)
    gm.choose(*siren, Step::LureSelected);
  else if (!luresMore)
    gm.moves().goOn(gm.activepawn);
}

// Odysseus sends an opponent's worker into a corner before he moves.
Sequence ActionSequences::corner(int playerid, int pawnid, Square square) {
  Busy busy(gm.busy);
  marks::clear({Mark::Hand});
  const Worker sent = gm.worker(playerid, pawnid);
  const int levels = gm.Buildings[sent->square()] - gm.Buildings[square];
  sent->setSquare(square);
  gm.HeroOdysseusCorneringEnemy[std::size_t(gm.activeplayer)] = true;
  GodPowerIconController::SetGodIcon(gm.activeplayer, gm.legal().any(ActionKind::Force), true);  // there may be more
  if (levels == 2 && ++gm.OdysseusCorneredEnemiesDown2Levels == 2)
    gm.challenges().unlock(God::Odysseus, gm.activeplayer);

  playEffect("event:/SFX/Attacking/Odysseus");
  const Shown animation(gm, Show::MovePawnOdysseus(sent->object(), sent->object().localPosition(), gm.pointOn(square)));
  co_await animation.over();

  gm.eachWorker([&](PawnManager& w) {
    w.Status = gm.WhoIsThisPawnOwner(w.square()) == gm.activeplayer ? Step::Move : Step::None;
  });
  gm.panel().StopAllFlames();
  if (gm.active().isCPU) co_return;
  gm.choosing().chooseAnew();  // either of his workers may move
  gm.indicators().showLures();
}

// Charon carries a neighbour over to his other side before he moves.
Sequence ActionSequences::ferry(int playerid, int pawnid, Square offset) {
  Busy busy(gm.busy);
  marks::clear({Mark::Movement, Mark::Persephone, Mark::Hand});
  const Worker charon = gm.worker(playerid, pawnid), ferried = gm.workerAt(charon->square() + offset);
  const Square end = charon->square() - offset;
  ferried->setSquare(end);
  gm.GodCharonJumped = true;
  gm.CharonFerriedPawn[std::size_t(playerid)] = ferried->pawnid;

  playEffect("event:/SFX/Musical/Charon");
  const Shown animation(gm, Show::SpawnCharonAbility(ferried->object(), gm.pointOn(end)));
  co_await animation.over();
  ferried->object().setLocalAngles({});
  for (PawnManager* w : gm.active().m_Pawns)
    if (w && w != charon.get()) gm.done(*w);
  gm.choose(*charon, Step::Move);
}

void ActionSequences::showAdonis() {
  marks::fade({Mark::Adonis});
  const PawnManager *chosen = gm.worker(gm.AdonisPlayerId, gm.AdonisPawnId),
                    *own = gm.worker(gm.AdonisPlayerId2, gm.AdonisPawnId2);
  if (chosen && own) Show::SpawnAdonisAbility(chosen->object(), own->object());
}

// Adonis chooses one of his workers, then the opponent's that it attracts.
Sequence ActionSequences::adonis(int playerid, int pawnid) {
  Busy busy(gm.busy);
  marks::clear({Mark::Hand});
  playEffect("event:/SFX/Musical/Adonis");
  hideButtons(gm, {PowerButton::SkipControl, PowerButton::SkipDestroy});
  GodPowerIconController::SetGodIcon(gm.activeplayer, false, true);
  const Worker chosen = gm.worker(playerid, pawnid), active = gm.activeWorker();
  const bool first = active->Status == Step::Adonis;
  if (!gm.active().isCPU) gm.recordHumanStep("AdonisSelect", "Select " + cellOf(chosen->square()));

  if (first) {
    gm.AdonisPlayerId2 = playerid, gm.AdonisPawnId2 = pawnid;
    for (PawnManager* w : gm.active().m_Pawns)
      if (w) w->Status = Step::Adonis2;
    active->ManageSliders();
  } else {
    gm.AdonisPlayerId = playerid, gm.AdonisPawnId = pawnid;
    gm.HeroAdonisUsedPower[std::size_t(gm.activeplayer)] = true;
    showAdonis();
    endTurnOf(gm, *active);
  }
  co_return;
}
