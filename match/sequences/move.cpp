#include <optional>

#include "match/sequences/action_sequences.h"
#include "match/sequences/strides.h"
#include "match/turn/match_end.h"
#include "match/turn/move_flow.h"
#include "match/turn/turn_change.h"
#include "presentation/board_effects.h"
#include "presentation/marks.h"

namespace {

void clearMarkers(GameManager& gm) {
  hideButtons(gm, {PowerButton::RunOn, PowerButton::MoveFast, PowerButton::PlaceWorker, PowerButton::AllMove,
                   PowerButton::AllBuild, PowerButton::BuildBefore, PowerButton::EndMove, PowerButton::Control,
                   PowerButton::SkipControl});
  marks::clear({Mark::Movement, Mark::Persephone, Mark::Hand, Mark::Scylla, Mark::Nemesis, Mark::Proteus, Mark::BiaKill,
                Mark::Eros});
}

// A path that is entered step by step goes on from where the worker has come to rest.
void writePaths(const WorkerStep& s) {
  GameManager& gm = s.gm;
  if (!gm.GodHermesMovePath.empty())
    gm.GodHermesMovePath = std::string(beforeLastStep(gm.GodHermesMovePath)) + writeHops(s.hops);
  gm.GodArtemisMovePath += writeHops(s.hops);
}

}  // namespace

Sequence ActionSequences::move(int playerid, int pawnid, Square offset) {
  Busy busy(gm.busy);
  clearMarkers(gm);

  if (gm.GodArtemisNumberofMovement == 0) gm.GodArtemisMovePath = cellOf(gm.worker(playerid, pawnid)->square());
  WorkerStep step(gm, playerid, pawnid, offset);
  gm.InitialLevel = step.initialfloor;
  gm.FinalLevel = step.targetfloor;
  writePaths(step);
  rememberStep(step);
  std::optional<Shown> killed;
  if (step.victim) {
    playEffect("event:/SFX/Attacking/Bia");
    killed.emplace(gm, RemovePawn(Match::other(playerid), step.victim->pawnid, true, false));
  }
  step.take();
  step.worker->Status = Step::Moving;

  // What comes next shows as soon as he lands; he may still be swaying.
  const int before = landings;
  const std::vector<Shown> moved = showStep(step);
  const bool alone = moved.size() == 1 && step.hops.size() == 1 && !killed;
  co_await runtime::until([&] { return moved.front().isOver() || (alone && landings != before); });
  touchGround();
  if (!alone) co_await moved.back().over();
  for (std::size_t leg = 1; leg < step.hops.size(); ++leg) {
    const Shown carried = showLeg(step, leg);
    co_await carried.over();
  }
  if (killed) co_await killed->over();

  gm.effects().UpdateAphroditeEffect();
  if (step.end() == gm.GodTartatusLose)
    fallIntoAbyss(playerid);
  else
    gm.moves().FinishMove({playerid, pawnid, step.start, step.initialfloor, step.targetfloor, step.finalfloor});
  co_await moved.front().over();
}

// Tartarus's square takes all workers of whoever steps onto it.
void ActionSequences::fallIntoAbyss(int playerid) {
  gm.letGo();
  gm.ending().RemovePawnAllPawn(playerid);
  gm.turn().ChangePlayer(TurnChange::kChanges);
}
