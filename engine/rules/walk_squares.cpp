// Walk: only the squares where it can end, for whoever judges a position. Where nothing special is in play, whole sets
// of squares step at once.
#include "engine/rules/walk.h"

namespace kelvarion {

using enum Powers;

uint32_t Walk::finalSquares() {
  if (!isPlain()) return finalSquaresOneByOne();
  if (!mayStart()) return 0;
  return flags_ & F_HARPIES ? floodSliding() : flood();
}

uint32_t Walk::finalSquaresOneByOne() {
  run();
  return finals_;
}

// The quick roads know nothing of whirlpools, nor of squares that change the directions.
bool Walk::isPlain() const {
  if (own_ == ARIADNE || own_ == PERSEUS || own_ == PHAETON || own_ == URANIA) return false;
  if (flags_ & (F_DORVEK_ARACHNE | F_KHIONE | F_DAEDALUS)) return false;
  if (Flags(word_) & BF_TRAGIC) return false;
  if ((flags_ & F_HARPIES) && (flags_ & (F_PERSEPHONE | F_APHRODITE))) return false;
  return whirlpools_ == 0;
}

namespace {

// All squares of a set one step further in a direction; what leaves the board is gone.
constexpr uint32_t shifted(uint32_t cells, int direction) {
  constexpr uint32_t COLUMN_A = 0x108421, COLUMN_E = COLUMN_A << 4;
  constexpr std::array<int, 8> DX{-1, 0, 1, 1, 1, 0, -1, -1}, DY{5, 5, 5, 0, -5, -5, -5, 0};
  const int by = DX[direction] + DY[direction];
  cells &= DX[direction] < 0 ? ~COLUMN_A : DX[direction] > 0 ? ~COLUMN_E : ~0u;
  return (by > 0 ? cells << by : cells >> -by) & ALL_SQUARES;
}

uint32_t neighboursOf(uint32_t cells, uint32_t directions) {
  uint32_t neighbours = 0;
  for (int d = 0; d < 8; ++d) neighbours |= directions >> d & 1 ? shifted(cells, d) : 0;
  return neighbours;
}

}  // namespace

uint32_t Walk::usableDirections() const {
  const uint32_t all = Flags(word_) & BF_MAD ? 0x55 : 0xFF;
  return all & ~(1u << g_.wind());
}

uint32_t Walk::flood() {
  const uint32_t directions = usableDirections();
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

// The same where the Harpies drive the worker on after each step. A win stops him; so does all that blocks or is
// higher.
uint32_t Walk::floodSliding() {
  const uint32_t directions = usableDirections(), home = 1u << man_;
  std::array<uint32_t, 8> slippery;  // squares that one can't stop on: the next one lies open and no higher
  for (int d = 0; d < 8; ++d) {
    slippery[d] = 0;
    for (int height = 0; height <= 3; ++height) {
      const uint32_t level = atLeast_[height] & ~atLeast_[height + 1];
      slippery[d] |= level & shifted(free_ & ~atLeast_[height + 1], (d + 4) % 8);
    }
  }

  uint32_t finals = 0, expanded = 0, frontier = home;
  const int limit = g_.numMoves(player_);
  for (int step = 1; frontier != 0 && step <= limit; ++step) {
    uint32_t next = 0;
    for (int height = 0; height <= 3; ++height) {
      const uint32_t from = frontier & atLeast_[height] & ~atLeast_[height + 1];
      if (from == 0) continue;
      const uint32_t allowed = allowedFrom(height) & (own_ == ARTEMIS ? ~home : ALL_SQUARES);
      const uint32_t wins = height < 3 ? atLeast_[3] & ~noWin_ : 0;
      for (int d = 0; d < 8; ++d) {
        if (!(directions >> d & 1)) continue;
        const uint32_t to = shifted(from, d) & allowed;
        finals |= to & wins;
        auto slide = [&](uint32_t cells) {
          for (uint32_t on; (on = cells & slippery[d]) != 0;) cells = (cells & ~on) | shifted(on, d);
          return own_ == HERMES ? cells & ~home : cells;
        };
        finals |= slide(to & ~wins);
        next |= slide(to & ~wins & land_);
      }
    }
    frontier = next & goOn_ & ~expanded;
    expanded |= frontier;
  }
  return finals;
}

}  // namespace kelvarion
