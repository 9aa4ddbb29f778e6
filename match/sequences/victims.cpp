// Workers that gods take out of play, and one that nobody had seen.
#include <algorithm>

#include "match/sequences/action_sequences.h"
#include "match/sequences/construction.h"
#include "match/sequences/pieces.h"
#include "match/services/challenges.h"
#include "match/services/panel.h"
#include "match/turn/turn_change.h"
#include "presentation/god_frames.h"

namespace {
// It was about to win.
bool couldClimb(const GameManager& gm, Square s) {
  return gm.Buildings[s] == 2 &&
         std::ranges::any_of(kAround, [&](Square by) { return (s + by).onBoard() && gm.Buildings[s + by] == 3; });
}
}  // namespace

// Theseus strikes an opponent down, once in a match.
Sequence ActionSequences::eliminate(int playerid, int pawnid, Square square) {
  Busy busy(gm.busy);
  const Worker theseus = gm.worker(playerid, pawnid), victim = gm.workerAt(square);
  Worker thrower = theseus;  // whoever has moved, the sword comes from beside the victim
  for (PawnManager* w : gm.m_Players[std::size_t(playerid)].m_Pawns)
    if (w && w->square().touches(square) &&
        gm.checks().CheckIfEliminateValid(playerid, w->square(), square - w->square()))
      thrower = w;
  theseus->Status = Step::Eliminating;
  gm.hideButton(PowerButton::SkipEliminate);
  gm.HeroTheseusDestroy[std::size_t(playerid)] = true;
  GodPowerIconController::SetGodIcon(playerid, false, true);
  if (couldClimb(gm, square)) gm.challenges().unlock(God::Theseus, playerid);

  const Removed removed{victim->object()};
  gm.start(RemovePawn(gm.WhoIsThisPawnOwner(square), victim->pawnid, true, true));
  playEffect("event:/SFX/Attacking/Theseus");
  const Shown animation(gm, Show::SpawnTheseusAbility(thrower->object(), victim->object()));
  co_await animation.over();

  if (PawnManager* second = gm.otherWorker(playerid, pawnid)) gm.done(*second);
  endTurnOf(gm, *theseus);
}

// Medusa's victims, one after the other; then her turn is over. `x` and `z` are offsets from her workers.
Sequence ActionSequences::eliminateall(int playerid, std::vector<int> pawnid, std::vector<int> x, std::vector<int> z) {
  Busy busy(gm.busy);
  for (std::size_t i = 0; i < pawnid.size(); ++i) {
    Sequence next = petrify(playerid, pawnid[i], {x[i], z[i]});
    co_await std::move(next);
  }
  for (PawnManager* w : gm.m_Players[std::size_t(playerid)].m_Pawns)
    if (w) gm.done(*w);
  gm.hideButton(PowerButton::SkipEliminate);
  gm.letGo();
  gm.endTurn();
}

// The victim turns to stone: a block on its square.
Sequence ActionSequences::petrify(int playerid, int pawnid, Square offset) {
  Construction stone(gm, playerid, pawnid, offset);
  const Worker victim = gm.workerAt(stone.at);
  if (!victim) co_return;
  stone.builder->Status = Step::Eliminating;
  const Removed removed{victim->object()};
  gm.start(RemovePawn(gm.WhoIsThisPawnOwner(stone.at), victim->pawnid, true, true));
  takeTokens(gm, stone.at);
  stone.lay();
  playEffect("event:/SFX/Attacking/Medusa");
  playOnLanding("event:/SFX/Generic/Build");
  const Shown animation(gm, Show::SpawnMedusaAbility(stone.builder->object(), victim->object(), gm.NewBase, stone.top));
  co_await animation.over();
  stone.settle();
}

// A worker ran into one of Hecate's: it shows itself for a while, and the turn is lost.
Sequence ActionSequences::collision(int playerid, int pawnid) {
  Busy busy(gm.busy);
  const Worker worker = gm.worker(playerid, pawnid), hidden = gm.workerAt({gm.Hecatex, gm.Hecatez});
  worker->Status = Step::Colliding;
  gm.panel().StopAllFlames();
  if (hidden) hidden->object().setActive(true);
  co_await runtime::seconds(7);
  if (hidden) hidden->object().setActive(false);

  worker->Status = Step::Done;
  gm.letGo();
  gm.turn().ChangePlayer(TurnChange::kChanges);
}
