// Blocks leave the board.
#include "match/sequences/action_sequences.h"
#include "match/sequences/pieces.h"
#include "match/sequences/stage.h"
#include "match/turn/build_flow.h"
#include "presentation/god_frames.h"
#include "presentation/marks.h"

namespace {
void lower(GameManager& gm, Square s) {
  takeTokens(gm, s);
  --gm.Buildings[s];
  raiseFlame(gm, s);
}
}  // namespace

// Ares throws his spear at a block.
Sequence ActionSequences::destroy(int playerid, int pawnid, Square direction) {
  Busy busy(gm.busy);
  const Worker ares = gm.worker(playerid, pawnid);
  const Square at = ares->square() + directionOf(direction);
  gm.hideButton(PowerButton::SkipDestroy);
  ares->Status = Step::Destroying;

  if (runtime::Object* block = topPiece(gm, at)) {
    const Shown animation(gm, Show::SpawnAresAbility(ares->object(), gm.pointOn(at), block));
    co_await animation.over();
  }
  lower(gm, at);
  gm.builds().FinishDestroy(playerid, pawnid);
}

// Medea takes the tower from under a worker, one block each time. The runs of one removal are started together and wait
// for each other.
Sequence ActionSequences::removeblock(int playerid, int pawnid, Square offset, bool changeplayer) {
  co_await runtime::until([this] { return !gm.removing; });
  Busy busy(gm.busy), removing(gm.removing);
  const Worker medea = gm.worker(playerid, pawnid);
  const Square at = medea->square() + offset;
  const Worker lowered = gm.workerAt(at);
  gm.hideButton(PowerButton::SkipRemoveBlock);
  marks::clear({Mark::Destroy});
  medea->Status = Step::RemovingBlock;
  gm.HeroMedeaRemovedBlock[std::size_t(playerid)] = true;
  gm.MedeaRemovedBlockPawn[std::size_t(Match::other(playerid))] = lowered->pawnid;
  GodPowerIconController::SetGodIcon(playerid, false, true);

  const runtime::Ref<runtime::Object> block = topPiece(gm, at);
  lower(gm, at);
  playEffect("event:/SFX/Attacking/Medea");
  const Shown animation(gm, ShowPiece::SpawnMedeaAbility(lowered->object(), block, gm.pointOn(at)));
  co_await animation.over();
  lowered->Status = Step::Falled;
  if (changeplayer) endTurnOf(gm, *medea);
}
