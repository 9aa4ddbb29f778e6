#include "match/loop/stuck_workers.h"

#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/table/choosing.h"
#include "match/turn/decline_buttons.h"
#include "match/turn/power_behind.h"
#include "match/turn/turn_change.h"

void StuckWorkers::step() {
  if (gm.CoroutineRunning() || !gm.line().isBetweenSteps() || gm.CountDownStarted) return;
  if (gm.legal().awaiting(awaits::kGaeaWorker) && gm.legal().onlyPass())
    return gm.decline().SkipPlacePawn();  // two devices see it for themselves
  if (gm.stepUnderWay()) return;
  const bool midTurn = !gm.OrvuUndoDone && gm.mover() == gm.controller();
  if (midTurn && gm.legal().onlyPass() && gm.MayActHere()) return passOn();

  PawnManager* worker = gm.activeWorker();
  if (!worker || (worker->Status != Step::Move && worker->Status != Step::FastMove)) return;
  const God god = gm.active().GodName;
  if (god == God::Siren || god == God::Prometheus) return;  // there is something else to do
  if (gm.checks().CheckifNumber(gm.activeplayer, Step::Move, worker->square()) > 0) return;
  if (god != God::Hermes || !gm.GodHermesUsingPower) return letGo(*worker);
  if (!gm.MayActHere() || !gm.legal().contains("Pass")) return;
  gm.Logger("Skip Move 1");
  gm.perform(command::SkipMove{});
}

// In mid-turn nothing else is left to do, so nobody is asked. If a power is behind it, the player is told.
void StuckWorkers::passOn() {
  const PawnManager* worker = gm.activeWorker();
  if (const std::string reason = PowerBehindPass(gm); worker && !reason.empty())
    gm.choosing().tellWhyNot(worker->square(), reason);
  gm.Logger("Nothing is left but to pass");
  gm.perform(gm.legal().awaiting(awaits::kMove) ? Command(command::SkipMove{}) : Command(command::SkipBuild{}));
}

// Another worker has to be chosen. If a power is behind it, the player is told.
void StuckWorkers::letGo(PawnManager& worker) {
  if (const std::string reason = PowerBehindWorker(gm, worker); gm.MayActHere() && !reason.empty()) gm.popup(reason);
  gm.letGo();
  gm.turn().inviteWorkers();
}
