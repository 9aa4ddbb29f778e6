#include "engine/rules/walk.h"

#include <bit>

#include "engine/rules/hash_keys.h"

namespace kelvarion {

using enum Powers;

Walk::Walk(const Steps& steps, int man)
    : steps_(steps),
      g_(steps.position()),
      player_(steps.player()),
      man_(man),
      own_(g_.powers[player_]),
      word_(g_.board[man]),
      flags_(g_.playerStateFlags[player_]),
      endsByAphrodite_((flags_ & F_APHRODITE) && !(power(own_).tricky & F_APHRODITE) && own_ != HERMES),
      atLeast_(g_.squaresByHeight()),
      frontier_(1u << man) {
  free_ = ALL_SQUARES & ~(g_.occupied | g_.heightBits[2]);
  if (g_.marked) free_ &= squaresWhere([&](int cell) { return !g_.protectedCell(player_, cell, true, false); });
  enter_ = free_ | (g_.protectedCell(player_, man, true, false) ? 0 : 1u << man);
  free_ |= 1u << man;
  goOn_ = land_ = ALL_SQUARES;
  whirlpools_ = g_.playerStateFlags[0] & F_CHARYBDIS ? openWhirlpools() : 0;
  limitByPower();
  limitByHeight();
}

void Walk::limitByPower() {
  switch (own_) {
    case ARIADNE: {
      const uint32_t maze = squaresWhere([&](int cell) { return Flags(g_.board[cell]) & M_MAZE; });
      enter_ |= maze;
      goOn_ = ALL_SQUARES & ~maze;
      break;
    }
    case TRITON:
      land_ = GEO.BITS_PERIMETER;
      break;
    case PERSEUS:
      goOn_ = squaresWhere([&](int cell) { return cell != man_ && g_.ownerAt(cell) && !g_.isDomed(player_, cell); });
      enter_ |= goOn_;
      break;
    case ANTAEUS:
      goOn_ = ALL_SQUARES & ~(g_.heightBits[0] | g_.heightBits[1] | g_.heightBits[2]);
      break;
    default:
      break;
  }
}

// Whether steps of the walk may lead up and down.
void Walk::limitByHeight() {
  const bool levelOnly = own_ == HERMES;
  const bool locked = static_cast<int>(g_.playerStateFlags[0] & M_ATHENA_LOCK) != player_;
  mayClimb_ = !(levelOnly || steps_.rules.stepNotUp) || !locked;

  // Whoever may not go down still may where he could not win.
  const bool cursed = (flags_ & (F_HERA | F_OLDHERA | F_GERAS)) || g_.state == States::DIONYSUS_EXTRA_TURN;
  noWin_ = cursed ? squaresWhere([&](int cell) { return !g_.winningByMovingAllowed(player_, cell, 0); }) : 0;
  lower_ = levelOnly ? 0 : steps_.rules.stepNotDown ? noWin_ : ALL_SQUARES;
}

// Squares that a step from this height may lead to. (Where squares can be entered that are taken or domed, only
// stepDest knows.)
uint32_t Walk::allowedFrom(int height) const {
  const uint32_t level = atLeast_[height] & ~atLeast_[height + 1];
  const uint32_t above = mayClimb_ ? atLeast_[height + 1] & ~atLeast_[height + 2] : 0;
  return enter_ & (level | above | (lower_ & ~atLeast_[height]));
}

int Walk::firstStepUp() {
  checkUp_ = true;
  run();
  return firstStepUp_;
}

void Walk::list(ActionList& actions, States next, std::span<const int> path) {
  actions_ = &actions;
  next_ = next;
  path_ = path;
  run();
}

bool Walk::mayStart() {
  if (steps_.rules.stepAffectedByHypnus && g_.workerSleepingDueToHypnus(player_, pieceIdx(word_))) return false;
  if (flags_ & F_DORVEK_ARACHNE) {
    const uint32_t traps = squaresWhere([&](int cell) { return g_.workerTrappedByDorvekArachne(player_, cell); });
    if (has(traps, man_)) return false;
    land_ &= ~traps;
  }
  return true;
}

void Walk::run() {
  if (!mayStart()) return;
  mustGoUp_ = checkUp_ || steps_.rules.onlyUp;
  const int limit = g_.numMoves(player_);
  while (frontier_ != 0 && stepNumber_ != limit) {
    if (++stepNumber_ == 2) {
      mustGoUp_ = mustGoUp_ || steps_.rules.onlyUpHeroic;
      if (own_ == ARIADNE) flags_ |= F_DAEDALUS;  // from here on she follows the thread
    }
    nextFrontier_ = 0;
    nextUp_ = upFrontier_;
    for (uint32_t rest = frontier_; rest != 0 && firstStepUp_ == 0; rest &= rest - 1) stepFrom(std::countr_zero(rest));
    if (firstStepUp_ != 0) return;
    frontier_ = nextFrontier_;
    upFrontier_ = nextUp_;
    arrivedBy_ = arrivesBy_;
  }
}

void Walk::stepFrom(int from) {
  const Neighbours& around = steps_.moveTopologyType(from, Flags(word_) & BF_MAD, flags_)[from];
  uint32_t worth = squaresFrom(from, around);
  if (stepNumber_ < static_cast<int>(path_.size())) {
    const int prescribed = path_[stepNumber_];
    worth &= prescribed >= 0 ? 1u << prescribed : 0;
  } else if (!mustGoUp_ && !(flags_ & F_HARPIES) && !(g_.playerStateFlags[0] & F_CHARYBDIS)) {
    worth &= ~reached_ | atLeast_[3];  // coming again to a square is worth it only to win, or to have gone up
  }
  for (int to : around) {
    if (has(worth, to)) visit(from, to);
  }
}

uint32_t Walk::squaresFrom(int from, const Neighbours& around) const {
  const bool tragic = Flags(g_.board[from]) & BF_TRAGIC;
  if (own_ != ARIADNE && own_ != PERSEUS && !tragic) {
    const int ahead = g_.wind() == static_cast<int>(WIND_LULL) ? -1 : GEO.nextCellInDirection[g_.wind()][from];
    return around.bits() & allowedFrom(g_.heightAt(from)) & ~(ahead < 0 ? 0 : 1u << ahead);
  }
  uint32_t squares = 0;
  for (int to : around) {
    if (!has(enter_, to)) continue;
    const int dest = steps_.stepDest(from, to, {.mustBeEmpty = false, .beHeroic = false, .multiStep = true});
    squares |= dest >= 0 ? 1u << dest : 0;
  }
  return squares;
}

void Walk::visit(int from, int to) {
  Hop hop{.from = from,
          .to = to,
          .carriedTo = to,
          .slidTo = to,
          .win = false,
          .up = false,
          .mayEnd = true,
          .tunnel = false};
  hop.win = g_.heightAt(from) <= 2 && winsAt(to);
  hop.up = g_.heightAt(to) > g_.heightAt(from) || has(upFrontier_, from);
  if (const int exit = whirlpoolFrom(to); exit >= 0) {
    hop.carriedTo = exit;
    hop.win = winsAt(exit);
  }
  if (own_ == PHAETON && stepNumber_ == 1 && hop.win) {  // he may not win by a step that he could take at once
    wins_ |= 1u << hop.carriedTo;
    reached_ |= 1u << hop.carriedTo;
    return;
  }
  if ((own_ == ARTEMIS || own_ == PHAETON) && to == man_) return;

  hop.mayEnd = (hop.up || !mustGoUp_) && (!endsByAphrodite_ || g_.legalLastPosition(player_, to, pieceIdx(word_)));
  const bool slides = !hop.win && (flags_ & F_HARPIES);
  hop.slidTo = slides ? slide(from, to, hop.carriedTo) : hop.carriedTo;
  if (own_ == ARIADNE || own_ == PERSEUS) {
    hop.tunnel = !has(free_, from) || !has(free_, hop.carriedTo);
    hop.mayEnd = hop.mayEnd && has(free_, hop.slidTo);
  }
  if (own_ == HERMES && hop.slidTo == man_) return;

  if (!noteArrival(hop)) return;
  if (checkUp_) {
    if (hop.mayEnd && hop.up) firstStepUp_ = stepNumber_;
  } else if (actions_) {
    addAction(hop);
  }
  if (hop.mayEnd) finals_ |= 1u << hop.slidTo;
}

bool Walk::winsAt(int cell) const {
  return g_.heightAt(cell) == 3 && g_.winningByMovingAllowed(player_, cell, Flags(word_));
}

uint32_t Walk::openWhirlpools() const {
  uint32_t open = 0;
  for (uint32_t rest = free_ & g_.marked; rest != 0; rest &= rest - 1) {
    const int exit = g_.charybdisDest(std::countr_zero(rest), true);
    if (exit >= 0 && has(free_, exit)) open |= 1u << exit;
  }
  return open;
}

int Walk::whirlpoolFrom(int cell) const {
  return has(whirlpools_, cell) ? std::countr_zero(whirlpools_ ^ (1u << cell)) : -1;
}

// The Harpies drive the worker on in the direction of its step, until something higher or in the way stops it.
int Walk::slide(int from, int to, int start) const {
  const CellTable& ahead = GEO.nextCellInDirection[GEO.moveDirection[from][to]];
  int cell = start, next = ahead[cell];
  int height = next >= 0 && !has(free_, start) ? g_.heightAt(next) : g_.heightAt(start);
  while (next >= 0 && has(free_, next) && g_.heightAt(next) <= height) {
    cell = next;
    height = g_.heightAt(cell);
    next = ahead[cell];
  }
  return cell;
}

// Walking on from a square, or ending there, is worth it once: and once more by a way that goes up, if it has to.
bool Walk::noteArrival(Hop& hop) {
  const uint32_t here = 1u << hop.slidTo;
  if (hop.win) {
    if ((wins_ & here) || !hop.mayEnd) return false;
    wins_ |= here;
  } else {
    const bool canGoOn = has(land_, hop.carriedTo) && (goOn_ & here);
    const bool better = mustGoUp_ && hop.up;
    if (canGoOn && (!(expanded_ & here) || (better && !(nextUp_ & here)))) {
      nextFrontier_ |= here;
      expanded_ |= here;
      if (hop.up) nextUp_ |= here;
      hop.mayEnd = hop.mayEnd && !(finals_ & here);
    } else if ((reached_ & here) && !(better && !(upReached_ & here))) {
      return false;
    }
  }
  reached_ |= here;
  if (hop.up) upReached_ |= here;
  return true;
}

void Walk::addAction(const Hop& hop) {
  const int16_t previous = stepNumber_ == 1 ? int16_t{-1} : arrivedBy_[hop.from];
  auto cell = [](int c) { return static_cast<int8_t>(c); };
  const WalkStep step{previous, cell(hop.from), cell(hop.to), cell(hop.carriedTo), cell(hop.slidTo), hop.tunnel};
  const int16_t index = actions_->addWalkStep(step);
  if (!hop.win) arrivesBy_[hop.slidTo] = index;
  if (!hop.mayEnd) return;

  Action action;
  const bool oneStep = previous < 0 && hop.slidTo == hop.to && hop.carriedTo == hop.to;
  action.type = oneStep ? (hop.tunnel ? ActionType::TUNNEL_STEP : ActionType::STEP) : ActionType::COMPOSITE;
  action.walk = oneStep ? int16_t{-1} : index;
  action.workerBits = word_ & M_WORKER_BITS;
  action.nextState = next_;
  action.from = cell(man_);
  action.to = cell(hop.slidTo);
  action.hash = g_.hash ^ KEYS.mhashes[g_.mover][man_] ^ KEYS.mhashes[g_.mover][hop.slidTo] ^ changeOfPower();
  if (next_ == States::END_OF_TURN) action.hash ^= KEYS.phashes[g_.mover] ^ KEYS.phashes[g_.peekNextPlayer()];

  // A way up takes the place of the way without, but never that of a win.
  const bool replaces = !hop.win && has(finals_, hop.slidTo) && listedAt_[hop.slidTo] >= 0;
  if (replaces) {
    (*actions_)[listedAt_[hop.slidTo]] = action;
  } else {
    listedAt_[hop.slidTo] = hop.win ? int16_t{-1} : actions_->size();
    actions_->add(action);
  }
}

int64_t Walk::changeOfPower() const {
  const auto& keys = KEYS.fhashes[player_];
  const uint32_t counter = flags_ & M_COUNT;
  if (own_ == ATALANTA && stepNumber_ >= 2) return keys[1];
  if (own_ == HERMES && counter != HERMES_LIMIT) return keys[counter] ^ keys[counter + 1];
  return 0;
}

}  // namespace kelvarion
