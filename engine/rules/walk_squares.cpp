// Walk: only the squares where it can end, for whoever judges a position. Where nothing special is in play, whole sets
// of squares step at once.
#include "engine/rules/walk.h"

namespace kelvarion {

using enum Powers;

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
         !(g_.marked & squaresWhere([&](int cell) { return whirlpoolFrom(cell) >= 0; }));
}

namespace {

// Squares next to some others, by the directions that the bits allow.
uint32_t neighboursOf(uint32_t cells, uint32_t directions) {
  constexpr uint32_t COLUMN_A = 0x108421, COLUMN_E = COLUMN_A << 4;
  const uint32_t toEast = (cells & ~COLUMN_E) << 1, toWest = (cells & ~COLUMN_A) >> 1;
  const uint32_t to[] = {toWest << 5, cells << 5, toEast << 5, toEast, toEast >> 5, cells >> 5, toWest >> 5, toWest};
  uint32_t neighbours = 0;
  for (int direction = 0; direction < 8; ++direction) neighbours |= directions >> direction & 1 ? to[direction] : 0;
  return neighbours & ALL_SQUARES;
}

}  // namespace

uint32_t Walk::flood() {
  if (!mayStart()) return 0;
  const uint32_t wind = (g_.playerStateFlags[0] & M_WIND) >> S_WIND;
  const uint32_t directions = (Flags(word_) & BF_MAD ? 0x55 : 0xFF) & ~(1u << wind);
  const bool notHome = own_ == HERMES || own_ == ARTEMIS;
  const uint32_t enter = notHome ? ~(1u << man_) : ALL_SQUARES;

  // `wentUp` are the squares of the walk that a way with a step up has reached.
  uint32_t finals = 0, expanded = 0, expandedUp = 0, frontier = 1u << man_, wentUp = 0;
  const int limit = g_.numMoves(player_);
  for (int step = 1; frontier != 0 && step <= limit; ++step) {
    const bool mustGoUp = steps_.rules.onlyUp || (steps_.rules.onlyUpHeroic && step > 1);
    uint32_t next = 0, nextUp = 0;
    for (int height = 0; height <= 3; ++height) {
      const uint32_t from = frontier & atLeast_[height] & ~atLeast_[height + 1];
      if (from == 0) continue;
      const uint32_t allowed = enter & allowedFrom(height), above = atLeast_[height + 1];
      const uint32_t to = neighboursOf(from, directions) & allowed;
      const uint32_t up = (to & above) | (neighboursOf(from & wentUp, directions) & allowed);
      finals |= mustGoUp ? up : to;
      const uint32_t goesOn = height < 3 ? ~(atLeast_[3] & ~noWin_) : ALL_SQUARES;  // a win ends the walk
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
    finals &= squaresWhere([&](int cell) { return g_.legalLastPosition(player_, cell, pieceIdx(word_)); });
  }
  return finals;
}

}  // namespace kelvarion
