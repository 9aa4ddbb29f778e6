
/*
 * Carries out the move half of a turn: powers that act ahead of the step, the step itself, then
 * further steps and what follows them. Steps go through walk, which changes the worker and reports
 * how he got there; from this the code marks in the game who has won by climbing, Pan's jump down
 * and Athena's step up. The three stages must keep their order, as each one reads the squares and
 * heights that the one before has left.
 */
#include "legacy/ai/board/actions.h"
#include "legacy/ai/board/rules.h"
#include "match/model/token_lists.h"

namespace legacy {

namespace {

// Square and level are set together, so the level matches the ground at this moment. Whoever
// stands on the square already isn't moved away.
void put(KelvarionGame2& game, PawnName pawn, Square s) { game.worker(pawn) = {s, game.m_Board[s]}; }

// Call it after walk, when the worker has his final square and level. Going from 2 to 3 wins, from
// 3 to 3 doesn't; Bellerophon may also come from 1. With whirlpools at both ends the starting
// level doesn't count, so a worker from 0 who is carried to a level 3 wins.
bool wins(const KelvarionGame2& game, PawnName pawn, const Walked& way) {
  const Worker& worker = game.worker(pawn);
  if (worker.level != 3 || game.HeraForbids(pawn.player, worker.at)) return false;
  const bool throughWhirlpool = token::whirlpool(game, way.landing) && token::whirlpool(game, worker.at);
  const bool longStep = game.side(pawn.player).GodName == God::Bellerophon && way.before == 1;
  return way.before == 2 || longStep || throughWhirlpool;
}

// Sets the mark on a win but doesn't clear it otherwise, so a win by an earlier step of the turn
// survives.
void furtherStep(KelvarionGame2& game, PawnName pawn, Square delta) {
  const Walked way = walk(game, pawn, delta);
  if (wins(game, pawn, way)) game.SteppedUpOneLevel = pawn;
}

// Powers that come before the step, or instead of it.
void beforeStep(KelvarionGame2& game, PawnName mover, const Move& move) {
  const Square here = game.worker(mover).at;
  // Must be looked up before the main step, after which the mover himself stands there.
  const PawnName there = move.step.set() ? game.pawnAt(here + move.step) : PawnName{};
  switch (game.active().GodName) {
    case God::Achilles:
      if (!move.AchillesBuild.set()) return;
      placeBlock(game, here + move.AchillesBuild);
      return;
    case God::Prometheus:
      if (move.PrometheusBuild.set()) placeBlock(game, here + move.PrometheusBuild);
      return;
    case God::Jason:  // his third worker builds; it isn't foreseen any further
      if (!move.JasonWherePlacePawn.set() || !move.JasonWhereBuild.set()) return;
      placeBlock(game, move.JasonWherePlacePawn + move.JasonWhereBuild);
      return;
    case God::Scylla:
      if (!move.Scylla.set()) return;
      // For a moment two workers share this square. That does no harm, since the mover is found by
      // his name and leaves it in mainStep.
      put(game, move.Scylla, here);
      TransferPawnThroughWhirpool(game, game.worker(move.Scylla));
      return;
    case God::Apollo:
      if (!there.set()) return;
      put(game, there, here);
      TransferPawnThroughWhirpool(game, game.worker(there));
      return;
    case God::Minotaur:
      // The victim goes one square further in the same line: with a step of (1, 0) from (0, 0) he
      // is put from (1, 0) onto (2, 0).
      if (there.set() && there.player != mover.player && CheckIfCanBePushedBack(game, here + move.step))
        put(game, there, here + move.step + move.step);
      return;
    case God::Charon:
      if (move.CharonPawnFerry.set()) put(game, move.CharonPawnFerry, move.CharonFinalFerryPosition);
      return;
    case God::Odysseus:
    case God::Siren:
      for (const Move::Moved& other : move.others) put(game, other.pawn, other.to);
      return;
    default:
      return;
  }
}

void mainStep(KelvarionGame2& game, PawnName mover, Square step) {
  const God god = game.active().GodName;
  const Walked way = walk(game, mover, step);
  const Worker& worker = game.worker(mover);
  // Down two levels, as from 3 to 1 or from 2 to 0, unless Hera forbids a win on this square.
  const bool jumped = god == God::Pan && worker.level == way.before - 2 && !game.HeraForbids(mover.player, worker.at);
  game.PanSteppingDown2 = jumped ? mover.pawn : -1;
  // Written at each main step, so an old mark vanishes here; further steps come later and can
  // still set it.
  game.SteppedUpOneLevel = wins(game, mover, way) ? mover : PawnName{};
  // Compares the height where the step landed, before a whirlpool carried her on: from 1 to 2
  // counts, whatever the level of the other whirlpool.
  if (god == God::Athena) game.GodAthenaSteppedUp[std::size_t(mover.player)] = way.landed == way.before + 1;
}

void afterStep(KelvarionGame2& game, PawnName mover, const Move& move, Purpose purpose) {
  switch (game.active().GodName) {
    case God::Hermes:
      // All steps of both workers come before the first block, because the build offsets count
      // from the squares where they end.
      for (int w = 0; w < int(move.HermesMoves.size()); ++w)
        for (const Square delta : move.HermesMoves[std::size_t(w)]) furtherStep(game, {mover.player, w}, delta);
      for (int w = 0; w < int(move.HermesBuild.size()); ++w)
        if (const Square block = move.HermesBuild[std::size_t(w)]; block.set())
          placeBlock(game, game.worker({mover.player, w}).at + block);
      return;
    case God::Atalanta:
    case God::Triton:
      for (const Square delta : move.fastMoves) furtherStep(game, mover, delta);
      return;
    case God::Terpsichore:
      if (move.Terpsichore.set()) furtherStep(game, {mover.player, mover.pawn == 0 ? 1 : 0}, move.Terpsichore);
      return;
    case God::Artemis:
      if (move.Artemis.set()) furtherStep(game, mover, move.Artemis);
      return;
    case God::Bia: {
      // The mover has already stepped, so adding the same step again gives the next square in
      // line: after (0, 0) to (1, 0) it is (2, 0).
      const Square here = game.worker(mover).at;
      if (purpose == Purpose::kPlay && move.step.set() && CheckIfSelectValid(game, here, move.step, false, false))
        game.worker(game.pawnAt(here + move.step)).at = kRemoved;
      return;
    }
    default:
      return;
  }
}

}  // namespace

void ExecuteMove(KelvarionGame2& game, int pawnid, const Move& move, Purpose purpose) {
  const PawnName mover{game.activeplayer, pawnid};
  beforeStep(game, mover, move);
  if (move.step.set()) mainStep(game, mover, move.step);
  afterStep(game, mover, move, purpose);
}

}  // namespace legacy
