/*
 * Searches whole turns by minimax with alpha-beta cuts. CalculateMove makes the active player the
 * thinker and starts alphaBetaMinMax, which plays each sorted turn on a copy, extends what is
 * known of the line, hands the copy to the next player and calls itself one level lower. Values
 * are seen by the thinker at every depth, so no sign changes on the way up. At the last level a
 * turn's own score serves as its value; evaluate judges positions where the game is over or a
 * worker is being taken.
 */
#include "legacy/ai/moves/turn_search.h"

#include <algorithm>

#include "legacy/ai/board/rules.h"
#include "legacy/ai/moves/turn_trace.h"

namespace legacy {

// A position in the tree, and what is known of it so far.
struct TurnSearch::Node {
  const KelvarionGame2& game;
  const int depthleft;
  const bool maximises, root;
  int alpha, beta, best;

  bool improvedBy(int value) const { return maximises ? value > best : value < best; }
  // Moves only the bound of the side that chooses: alpha where the node maximises, beta where it
  // minimises. The other stays as the caller gave it.
  void take(int value) {
    best = maximises ? std::max(best, value) : std::min(best, value);
    (maximises ? alpha : beta) = maximises ? std::max(alpha, best) : std::min(beta, best);
  }
};

namespace {

// Who takes away a worker by this turn, or could take away the one that has just moved; -1: nobody.
int eliminator(const KelvarionGame2& next, const ActionAi& turn) {
  const God god = next.active().GodName;
  if ((god == God::Medusa || god == God::Theseus) && turn.build.eliminate.set()) return next.activeplayer;
  const Square here = next.worker({next.activeplayer, turn.pawnid}).at;
  if (god == God::Bia)
    return turn.move.step.set() && CheckIfSelectValid(next, here, turn.move.step, false, false) ? next.activeplayer
                                                                                                : -1;
  // Looks for a Bia two squares away in a straight line. If the worker is at (0,0) and she is at
  // (2,0), her step (-1,0) to (1,0) would put the worker next in her way.
  for (const Square d : kAround) {
    const Square opposite = here + d + d;
    if (next.WhoIsThere(opposite) != God::Bia) continue;
    const PawnName hunter = next.pawnAt(opposite);
    if (CheckIfMovementValid(next, hunter, opposite, {-d.x, -d.z}, {.OdysseusCanSelectPawns = true}))
      return hunter.player;
  }
  return -1;
}

// What is known of the line of play after this turn.
Line extended(Line line, const KelvarionGame2& next, const ActionAi& turn, int depthleft, bool root) {
  line.BuiltOnInspiration |= next.BuiltOnInspiration;
  const int tartarus = next.CheckIfGodisPlaying(God::Tartarus);
  // Counts anew after every turn of the thinker, so a worker that stays on such a square is
  // counted again.
  if (tartarus != -1 && tartarus != next.activeplayer && next.activeplayer == next.thinker)
    for (const Worker& w : next.active().m_Pawns) line.MovedNotSafely += w.at.onBoard() && !next.MoveSafe[w.at];
  line.AmIEliminating = eliminator(next, turn);
  if (line.AmIEliminating != -1) line.EliminateLevel = depthleft;
  const Built built = builtBy(next, turn.pawnid, turn.build);
  if (root) line.AmIDoming = built.tower, line.AmILevelBuilding3 = built.thirdLevel;
  return line;
}

// A tower lets Dionysus play the opponent's next turn; then it is the opponent's own.
bool passTurn(KelvarionGame2& next, bool ChangePlayer, bool builtTower) {
  // The god must be read before the player changes. If player 0 is Dionysus and builds a tower,
  // player 1 becomes active under his control and the result is false; after that turn the player
  // therefore stays the same, and 1 plays again for itself.
  const bool takesControl = builtTower && next.active().GodName == God::Dionysus;
  if (ChangePlayer) next.activeplayer = (next.activeplayer + 1) % int(next.m_Players.size());
  next.GodDionysusStartImpersonate = takesControl;
  dealPowers(next);
  return !takesControl;
}

// However good a position is, a win is better.
int undecided(int value) { return std::clamp(value, -kWin + 2, kWin - 2); }

// At the end of the line the turn's own score must do.
int lastValue(const ActionAi& turn, const Line& line, bool maximises, int thinker) {
  if (line.AmIEliminating == -1) return turn.score;
  // Matters at depth 1, as deeper turns get their value from the next call. EliminateLevel is 1
  // there, so the worker is worth 150,000 where the node maximises and 400,000 where it minimises.
  const int worth = maximises ? line.EliminateLevel * 150'000 : line.EliminateLevel * 200'000 + 200'000;
  return line.AmIEliminating == thinker ? turn.score + worth : turn.score - worth;
}

}  // namespace

void TurnSearch::CalculateMove(KelvarionGame2 game, int depth) {
  BestAction.reset();
  NoActionsAllowed = false;
  Level = depth;
  progress(0);
  game.thinker = game.activeplayer;
  static_cast<ActionResult&>(game) = {};
  ScoredResult = alphaBetaMinMax(game, -kWin, kWin, depth, true, {});
}

int TurnSearch::alphaBetaMinMax(const KelvarionGame2& game, int alpha, int beta, int depthleft, bool ChangePlayer,
                                const Line& line) {
  const TurnTrace trace(sr);
  const bool over = winnerOf(game) != -1;
  if (over || line.AmIEliminating != -1) {
    const int value = evaluate(game, game.thinker, line);
    return trace.leaf(over, over ? value : undecided(value));
  }

  const bool mine = game.activeplayer == game.thinker;
  // Under Dionysus's control the opponent of the active player chooses: the thinker's own turn is
  // then minimised, and the other player's maximised.
  const bool maximises = mine != game.GodDionysusStartImpersonate;
  Node node{game, depthleft, maximises, depthleft == Level, alpha, beta, maximises ? -kWin : kWin};
  const std::vector<ActionAi> turns = AllowedActionsSorted(game, maximises, depthleft >= Level - 1, line);
  if (turns.empty()) {
    NoActionsAllowed |= node.root;
    // Goes by whose turn it is, not by who controls it: the player who can't act loses.
    return trace.stuck(mine ? -kWin : kWin);
  }
  for (const ActionAi& turn : turns) {
    KelvarionGame2 next = after(game, turn);
    const Line known = extended(line, next, turn, depthleft, node.root);
    trace.before(next, turn, {depthleft, maximises, node.alpha, node.beta, node.best});
    int value = winnerOf(next) != -1 ? turn.score : undecided(lastValue(turn, known, maximises, game.thinker));
    if (depthleft > 1) {
      // Must come after extended, which still needs the mover as the active player.
      const bool changes = passTurn(next, ChangePlayer, builtBy(next, turn.pawnid, turn.build).tower);
      value = alphaBetaMinMax(next, node.alpha, node.beta, depthleft - 1, changes, known);
    }
    trace.after(maximises, value, node.root && (!BestAction || node.improvedBy(value)));
    keep(node, turn, value);
    trace.result(next, {game.activeplayer, turn.pawnid}, turn, {depthleft, maximises, node.alpha, node.beta, node.best},
                 BestAction ? &*BestAction : nullptr, node.root);
    if (node.root) progress(CurrentProgressBar + 100 / float(turns.size()));
    if (node.beta <= node.alpha) break;
  }
  if (node.root) progress(100);
  return node.best;
}

// The first of equal turns stays: the later one may only look as good, as its line was cut short.
void TurnSearch::keep(Node& node, const ActionAi& turn, int value) {
  // The first turn is taken whatever its value. Since best starts at the worst value, improvedBy
  // alone would leave no BestAction when every turn loses.
  if (node.root && (!BestAction || node.improvedBy(value))) BestAction = turn;
  node.take(value);
}

void TurnSearch::progress(float percent) {
  // The shares are summed as floats and may pass 100, so the cap is applied to what is reported.
  CurrentProgressBar = percent;
  if (onProgress) onProgress(std::min(percent, 100.f));
}

}  // namespace legacy
