// Generator: the steps of the mover's workers, and what each step brings with it.
#include <bit>

#include "engine/rules/generator.h"
#include "engine/rules/interference.h"
#include "engine/rules/referee.h"
#include "engine/rules/walk.h"

namespace kelvarion {

using enum Powers;

namespace {

// Some powers make more of a step: somebody follows, something is remembered, another phase comes.
constexpr bool isJustAStep(Powers own) {
  // Every power with a case in stepNextState or addMoveAction, or a change in hashForStep for an
  // unforced step, must be named here; otherwise addPlainSteps would list its steps with the wrong
  // phase or hash. Odysseus and Siren are left out because hashForStep treats only their forced
  // steps differently.
  switch (own) {
    case SCYLLA:
    case PEITHO:
    case PROTEUS:
    case PROTEUS_TWO_BLOB:
    case MNEMOSYNE:
    case SISYPHUS:
    case CASTOR_POLLUX:
    case TERPSICHORE:
    case BIA:
    case CADMUS:
    case ASTERIA:
      return false;
    default:
      return true;
  }
}

}  // namespace

// Which workers step: all at the start of a turn; later usually the one that has moved.
void Generator::stepMoves(const Steps& steps, States next) {
  if (own_ == SIREN && g_.last >= 0) return;
  const int last = steps.rules.leader >= 0 ? steps.rules.leader : g_.last;
  if (last < 0) {
    for (int man : g_.pieces[player_]) {
      if (man >= 0) stepWorker(steps, man, next);
    }
    return;
  }
  switch (own_) {
    case EPIMETHEUS:
      return stepWorker(steps, last, States::END_OF_TURN);
    // While the counter is zero the same twin goes on. The phase given here matters only for
    // walks, since stepNextState chooses its own for the twins' single steps.
    case CASTOR_POLLUX:
      return counter() == 0 ? stepWorker(steps, last, States::MOVE_BUILDER_UP) : stepUnmoved(steps);
    case HERMES:
      if (const int other = g_.otherWorker(player_, last); other >= 0) stepWorker(steps, other, next);
      return;
    case PANDORA:
      if (g_.state == States::MOVE_BUILDER) addPassAction(false, States::BUILD);
      return stepWorker(steps, last, next);
    default:
      return stepWorker(steps, last, next);
  }
}

// The twins' counter marks those who have moved.
void Generator::stepUnmoved(const Steps& steps) {
  CellList<MAX_WORKERS> unmoved;
  for (int i = 0; i < MAX_WORKERS; ++i) {
    const int man = g_.pieces[player_][i];
    if (man >= 0 && !(flags_ >> i & 1)) unmoved.add(man);
  }
  for (int man : unmoved) stepWorker(steps, man, unmoved.size() == 1 ? States::END_OF_TURN : States::MOVE_BUILDER);
}

// A player with two or more moves gets whole walks. Otherwise the legal squares come as a bit set,
// and both roads below go through `around` in its order, so the order of the list doesn't depend
// on the road taken.
void Generator::stepWorker(const Steps& steps, int man, States next) {
  if (g_.numMoves(player_) >= 2) return Walk(steps, man).list(list_, next);
  const Neighbours& around = steps.moveTopology(man);
  const uint32_t legal = steps.stepSquares(man, around.bits());
  // The Harpies are looked up for the worker's owner, who need not be the mover, and the whirlpool
  // in entry 0.
  const uint32_t carried = (g_.playerStateFlags[g_.ownerAt(man)] & F_HARPIES) | (g_.playerStateFlags[0] & F_CHARYBDIS);
  if (!carried && isJustAStep(own_)) return addPlainSteps(man, around, legal, next);
  for (int to : around) {
    if (legal >> to & 1) addMoveAction(man, to, false, stepNextState(steps, man, to, next));
  }
}

// The quick road. Writing every record and keeping the legal ones costs less than deciding about each.
void Generator::addPlainSteps(int man, const Neighbours& around, uint32_t legal, States next) {
  Action step;
  step.type = step.base = ActionType::STEP;
  step.from = man;
  step.nextState = next;
  const auto& present = KEYS.mhashes[player_];
  const int64_t left = g_.hash ^ present[man];
  list_.reserve(around.size());
  for (int to : around) {
    step.to = to;
    step.hash = left ^ present[to];
    list_.addIf(legal >> to & 1, step);
  }
}

States Generator::stepNextState(const Steps& steps, int from, int to, States next) const {
  const auto& workers = g_.pieces[player_];
  // Under onlyUp a level step still counts as below: from height 1 to 1 this is true, from 1 to 2
  // false.
  const bool stillBelow = steps.rules.onlyUp && g_.heightAt(from) >= g_.heightAt(to);
  switch (own_) {
    case MNEMOSYNE:
      return TokenOwner(g_.board[from]) != 0 ? next : States::MNEMOSYNE_WORKER_TOKEN;
    case SISYPHUS:
      return canSisyphusPull(g_, from) ? States::SISYPHUS_PULL : next;
    case CASTOR_POLLUX: {
      // The flags are read before this step is applied, so `moved` leaves this worker out: with
      // two on board and one moved, 2 == 1 + 1 and the step ends the turn.
      const int onBoard = (workers[0] >= 0) + (workers[1] >= 0), moved = std::popcount(flags_ & 7);
      if (onBoard == 1) return States::CASTOR_POLLUX_BUILD_OR_PASS;
      if (moved != 0) return onBoard == moved + 1 ? States::END_OF_TURN : States::MOVE_BUILDER;
      return stillBelow ? States::MOVE_BUILDER_UP : States::CASTOR_POLLUX_BUILD_OR_MOVE;
    }
    case TERPSICHORE:
      if ((flags_ & 1) || workers[0] < 0 || workers[1] < 0) return next;
      return stillBelow ? States::MOVE_BUILDER_UP : States::MOVE_BUILDER;
    default:
      return next;
  }
}

void Generator::addMoveAction(int man, int dest, bool isForced, States next, bool isPlayerChange) {
  Action step;
  step.type = step.base = ActionType::STEP;
  step.from = man;
  step.to = dest;
  step.nextState = next;
  step.forced = isForced;
  step.hash = hashForStep(man, dest, isForced) ^ (isPlayerChange ? turn_ : 0);
  // A forced step is listed alone: no follower, whirlpool or Harpies are worked out for it.
  if (isForced) {
    list_.add(step);
    return;
  }
  switch (own_) {
    case SCYLLA:
    case PEITHO:
      return addWithDragged(step);
    case PROTEUS: {
      bool followed = false;
      for (int follower : g_.pieces[player_]) {
        if (follower >= 0 && follower != man && addFollowed(step, follower, '&')) followed = true;
      }
      // The step alone is offered only if no other worker can follow, each being off the board or
      // protected.
      if (!followed) addWithFollowUps(step);
      return;
    }
    case PROTEUS_TWO_BLOB:  // a pair moves together or not at all
      // The ^ 2 pairs worker 0 with 2 and 1 with 3. If the partner is off the board or protected,
      // no action is added.
      if (const int partner = g_.pieces[player_][pieceIdx(g_.board[man]) ^ 2]; partner >= 0) {
        addFollowed(step, partner, ',');
      }
      return;
    default:
      return addWithFollowUps(step);
  }
}

// Scylla drags an opponent's worker behind her, Peitho any. Who must stay near Aphrodite but leaves her can only drag
// others along.
void Generator::addWithDragged(const Action& step) {
  const bool leavesAphrodite =
      (flags_ & F_APHRODITE) && g_.nextToAphrodite(step.from, player_) && !g_.nextToAphrodite(step.to, player_);
  for (int follower : onboardNeighbours[step.from]) {
    const int owner = g_.ownerAt(follower);
    if (owner == 0 || (owner == player_ && (own_ != PEITHO || leavesAphrodite))) continue;
    addFollowed(step, follower, '&');
  }
  if (!leavesAphrodite) addWithFollowUps(step);
}

// Another worker takes the place that this one leaves.
bool Generator::addFollowed(Action step, int follower, char joiner) {
  if (g_.protectedCell(player_, follower)) return false;
  step.type = ActionType::COMPOSITE;
  step.third = follower;
  step.joiner = joiner;
  step.hash ^= hashForStep(follower, step.from, true) ^ g_.hash;
  addWithFollowUps(step);
  return true;
}

// Appends a move, with the whirlpool and the Harpies that may carry the worker on after it.
void Generator::addWithFollowUps(const Action& move) {
  Action& action = list_.add(move);
  const int owner = g_.ownerAt(action.from);
  if (!(g_.playerStateFlags[owner] & F_HARPIES) && !(g_.playerStateFlags[0] & F_CHARYBDIS)) return;

  // Played out on a copy, because where the worker ends depends on the position after the move,
  // while g_ must stay as it is for the actions still to come.
  Position after = g_;
  Referee(after).applyOneAction(list_, action);
  if (after.playerStateFlags[player_] & F_LOST) return;
  int cell = action.to;
  if (const int exit = after.charybdisDest(cell, false); exit >= 0) {
    Referee(after).forcedStep(cell, exit);
    action.carriedTo = exit;
    cell = exit;
  }
  const bool isOver = after.winner > 0 || (after.playerStateFlags[player_] & F_LOST);
  if (!isOver && (after.playerStateFlags[owner] & F_HARPIES)) {
    // The direction is that of the step itself, even when the whirlpool has put the worker down
    // elsewhere.
    const int stop = slide(after, cell, stepDirection(action.from, action.to));
    if (stop != cell) action.slidTo = stop;
    cell = stop;
  }
  if (action.carriedTo < 0 && action.slidTo < 0) return;
  action.type = ActionType::COMPOSITE;
  // hashForStep returns a whole hash, so g_.hash cancels its start and leaves only the change. For
  // a step from 6 to 7 that slides on to 9, the worker's key for 7 goes in and out again, leaving
  // those for 6 and 9.
  action.hash ^= hashForStep(action.to, cell, true) ^ g_.hash;
}

// Each square is compared with the one before it, not with the start. Going east from square 10
// over heights 1, 1, 0, 1, the worker passes 11 and stops on 12, because 13 is higher again.
int Generator::slide(const Position& after, int from, int direction) const {
  int cell = from;
  for (;;) {
    const int next = GEO.nextCellInDirection[direction][cell];
    if (next < 0 || after.heightAt(next) > after.heightAt(cell) || after.isObstructed(player_, next)) return cell;
    cell = next;
  }
}

int64_t Generator::hashForStep(int from, int to, bool isForced) const {
  const auto& present = KEYS.mhashes[player_];
  int64_t hash = g_.hash ^ present[from] ^ present[to];
  switch (own_) {
    case BIA:
      // From 6 to 7 the square behind is 8; an opponent's unprotected worker there is taken off,
      // so its key goes out. A forced step, or a square behind that is off the board, gives -1 and
      // removes nobody.
      if (const int behind = isForced ? -1 : GEO.nextCell[from][to]; behind >= 0) {
        const int owner = g_.ownerAt(behind);
        if (owner != 0 && owner != player_ && !g_.protectedCell(player_, behind)) hash ^= KEYS.mhashes[owner][behind];
      }
      return hash;
    case CADMUS:
      return TokenOwner(g_.board[from]) == 0 ? hash ^ KEYS.thashes[player_][from] : hash;
    case ODYSSEUS:
      if (const int owner = g_.ownerAt(from); isForced && owner != 0 && owner != player_) {
        // Each owner has five marks in a row: worker 1 of player 2 gets 1 + 10 - 5 = 6.
        hash ^= KEYS.fhashes[player_][pieceIdx(g_.board[from]) + 5 * owner - 5];
      }
      return hash;
    case SIREN:
      return isForced ? hash ^ KEYS.thashes[player_][to] : hash;
    case ASTERIA:
      // The counter becomes 1 after a step down and 0 otherwise; if it had that value already, the
      // two keys cancel.
      return isForced ? hash : hash ^ changeCounter(counter(), g_.heightAt(from) > g_.heightAt(to) ? 1 : 0);
    default:
      return hash;
  }
}

}  // namespace kelvarion
