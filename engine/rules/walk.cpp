#include "engine/rules/walk.h"

#include <bit>

#include "engine/rules/hash_keys.h"

namespace kelvarion {

using enum Powers;

namespace {

constexpr uint32_t ALL_CELLS = (1u << BOARD_SIZE) - 1;

template <class Test>
uint32_t cellsWhere(Test test) {
  uint32_t cells = 0;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) cells |= test(cell) ? 1u << cell : 0;
  return cells;
}

}  // namespace

Walk::Walk(const Steps& steps, int man)
    : steps_(steps),
      g_(steps.position()),
      player_(steps.player()),
      man_(man),
      own_(g_.powers[player_]),
      word_(g_.board[man]),
      flags_(g_.playerStateFlags[player_]),
      endsByAphrodite_((flags_ & F_APHRODITE) && !(power(own_).tricky & F_APHRODITE) && own_ != HERMES),
      frontier_(1u << man) {
  free_ = ALL_CELLS & ~(g_.occupied | g_.heightBits[2]);
  if (g_.marked) free_ &= cellsWhere([&](int cell) { return !g_.protectedCell(player_, cell, true, false); });
  free_ |= 1u << man;
  enter_ = free_;
  goOn_ = land_ = ALL_CELLS;
  limitByPower();
}

void Walk::limitByPower() {
  switch (own_) {
    case ARIADNE: {
      const uint32_t maze = cellsWhere([&](int cell) { return Flags(g_.board[cell]) & M_MAZE; });
      enter_ |= maze;
      goOn_ = ALL_CELLS & ~maze;
      break;
    }
    case TRITON:
      land_ = GEO.BITS_PERIMETER;
      break;
    case PERSEUS:
      goOn_ = cellsWhere([&](int cell) { return cell != man_ && g_.ownerAt(cell) && !g_.isDomed(player_, cell); });
      enter_ |= goOn_;
      break;
    case ANTAEUS:
      goOn_ = ALL_CELLS & ~(g_.heightBits[0] | g_.heightBits[1] | g_.heightBits[2]);
      break;
    default:
      break;
  }
}

uint32_t Walk::finalSquares() { return isPlain() ? flood() : finalSquaresOneByOne(); }

uint32_t Walk::finalSquaresOneByOne() {
  run();
  return finals_;
}

// The quick road takes all squares of a height together. It knows nothing of what carries a worker on after a step, nor
// of squares that change the directions.
bool Walk::isPlain() const {
  if (own_ == ARIADNE || own_ == PERSEUS || own_ == PHAETON || own_ == URANIA) return false;
  if (flags_ & (F_HARPIES | F_DORVEK_ARACHNE | F_KHIONE | F_DAEDALUS)) return false;
  if (Flags(word_) & BF_TRAGIC) return false;
  return !(g_.playerStateFlags[0] & F_CHARYBDIS) ||
         !(g_.marked & cellsWhere([&](int cell) { return whirlpoolFrom(cell) >= 0; }));
}

namespace {

// Squares next to some others, by the directions that the bits allow.
uint32_t neighboursOf(uint32_t cells, uint32_t directions) {
  constexpr uint32_t COLUMN_A = 0x108421, COLUMN_E = COLUMN_A << 4;
  const uint32_t toEast = (cells & ~COLUMN_E) << 1, toWest = (cells & ~COLUMN_A) >> 1;
  const uint32_t to[] = {toWest << 5, cells << 5, toEast << 5, toEast, toEast >> 5, cells >> 5, toWest >> 5, toWest};
  uint32_t neighbours = 0;
  for (int direction = 0; direction < 8; ++direction) neighbours |= directions >> direction & 1 ? to[direction] : 0;
  return neighbours & ALL_CELLS;
}

}  // namespace

uint32_t Walk::flood() {
  if (!mayStart()) return 0;
  const uint32_t low = g_.heightBits[0], high = g_.heightBits[1];
  const uint32_t atLeast[] = {ALL_CELLS, low | high, high, low & high, 0, 0};
  const uint32_t wind = (g_.playerStateFlags[0] & M_WIND) >> S_WIND;
  const uint32_t directions = (Flags(word_) & BF_MAD ? 0x55 : 0xFF) & ~(1u << wind);
  const bool levelOnly = own_ == HERMES, notHome = own_ == HERMES || own_ == ARTEMIS;
  const bool locked = static_cast<int>(g_.playerStateFlags[0] & M_ATHENA_LOCK) != player_;
  const bool mayClimb = !(levelOnly || steps_.rules.stepNotUp) || !locked;
  // Whoever may not go down still may where he could not win.
  const bool cursed = (flags_ & (F_HERA | F_OLDHERA | F_GERAS)) || g_.state == States::DIONYSUS_EXTRA_TURN;
  const uint32_t noWin =
      cursed ? cellsWhere([&](int cell) { return !g_.winningByMovingAllowed(player_, cell, Flags(word_)); }) : 0;
  const uint32_t lower = levelOnly || steps_.rules.stepNotDown ? noWin : ALL_CELLS;
  const uint32_t enter = notHome ? enter_ & ~(1u << man_) : enter_;

  // `wentUp` are the squares of the walk that a way with a step up has reached.
  uint32_t finals = 0, expanded = 0, expandedUp = 0, frontier = 1u << man_, wentUp = 0;
  const int limit = g_.numMoves(player_);
  for (int step = 1; frontier != 0 && step <= limit; ++step) {
    const bool mustGoUp = steps_.rules.onlyUp || (steps_.rules.onlyUpHeroic && step > 1);
    uint32_t next = 0, nextUp = 0;
    for (int height = 0; height <= 3; ++height) {
      const uint32_t level = atLeast[height] & ~atLeast[height + 1], from = frontier & level;
      if (from == 0) continue;
      const uint32_t above = atLeast[height + 1] & ~atLeast[height + 2];
      const uint32_t allowed = enter & ((mayClimb ? above : 0) | level | (lower & ~atLeast[height]));
      const uint32_t to = neighboursOf(from, directions) & allowed;
      const uint32_t up = (to & above) | (neighboursOf(from & wentUp, directions) & allowed);
      finals |= mustGoUp ? up : to;
      const uint32_t goesOn = height < 3 ? ~(atLeast[3] & ~noWin) : ALL_CELLS;  // a win ends the walk
      next |= to & goesOn;
      nextUp |= up & goesOn;
    }
    const uint32_t on = goOn_ & land_;
    const uint32_t again = mustGoUp ? nextUp & ~expandedUp : 0;  // a way up is worth a second look
    frontier = on & ((next & ~expanded) | again);
    expanded |= frontier;
    wentUp |= nextUp & on;
    expandedUp |= nextUp & frontier;
  }
  if (endsByAphrodite_) {
    finals &= cellsWhere([&](int cell) { return g_.legalLastPosition(player_, cell, pieceIdx(word_)); });
  }
  return finals;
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
    const uint32_t traps = cellsWhere([&](int cell) { return g_.workerTrappedByDorvekArachne(player_, cell); });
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
  if (stepNumber_ < static_cast<int>(path_.size())) {
    const int to = path_[stepNumber_];
    if (to >= 0 && GEO.moveDirection[from][to] >= 0) visit(from, to);
    return;
  }
  const bool mad = Flags(word_) & BF_MAD;
  for (int to : steps_.moveTopologyType(from, mad, flags_)[from]) visit(from, to);
}

void Walk::visit(int from, int to) {
  if (!has(enter_, to)) return;
  if (steps_.stepDest(from, to, {.mustBeEmpty = false, .beHeroic = false, .multiStep = true}) < 0) return;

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

int Walk::whirlpoolFrom(int cell) const {
  const int exit = has(free_, cell) ? g_.charybdisDest(cell, true) : -1;
  return exit >= 0 && has(free_, exit) ? exit : -1;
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
  const int16_t index = static_cast<int16_t>(actions_->addWalkStep(step));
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
    listedAt_[hop.slidTo] = hop.win ? int16_t{-1} : static_cast<int16_t>(actions_->size());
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
