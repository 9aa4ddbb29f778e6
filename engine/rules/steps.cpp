#include "engine/rules/steps.h"

#include <algorithm>
#include <bit>

#include "engine/rules/walk.h"

namespace kelvarion {

using enum Powers;

Steps::Steps(const Position& position, int player)
    : Steps(position, player, prepareForStep(position, player, position.playerStateFlags[player], position.state)) {}

const Neighbours& Steps::moveTopology(int man) const {
  return moveTopologyType(man, false, position_->playerStateFlags[player_])[man];
}

const NeighbourTable& Steps::moveTopologyType(int man, bool knownToBeMad, uint32_t playerFlags) const {
  const Position& g = *position_;
  const uint32_t flags = Flags(g.board[man]) | (knownToBeMad ? BF_MAD : 0);
  bool diagonal = true, orthogonal = true;

  if (flags & (BF_MAD | M_MAZE)) {
    if (flags & BF_MAD) orthogonal = false;
    if (playerFlags & F_DAEDALUS) (flags & BF_ORTHO ? diagonal : orthogonal) = false;
  }
  if (playerFlags & F_KHIONE) {
    const int owner = TokenOwner(g.board[man]);
    if (owner != 0 && g.powers[owner] == KHIONE) (flags & M_TOKEN_STYLE ? diagonal : orthogonal) = false;
  }
  return GEO.topologies[(diagonal ? 1 : 0) + (orthogonal ? 2 : 0) + (g.powers[player_] == URANIA ? 4 : 0)];
}

namespace {

bool againstWind(const Position& g, int from, int to) {
  const uint32_t wind = (g.playerStateFlags[0] & M_WIND) >> S_WIND;
  return wind != WIND_LULL && stepDirection(from, to) == static_cast<int>(wind);
}

}  // namespace

int Steps::stepDest(int from, int to, StepOptions options) const {
  if (to < 0) return -1;
  const Position& g = *position_;
  const Powers own = g.powers[player_];
  const uint32_t fromWord = g.board[from], toWord = g.board[to];
  const int height = Height(toWord);
  if (againstWind(g, from, to)) return -1;
  if ((toWord & DOME_HEIGHT) && !options.multiStep) return -1;
  if (options.mustBeEmpty && Owner(toWord) != 0) return -1;
  if (g.protectedCell(player_, to, true, false)) return -1;

  // Up and down. A walk may pass over domes; those count as level.
  const int start = toWord & DOME_HEIGHT ? height : Height(fromWord);
  const bool levelOnly = options.multiStep && own == HERMES;
  if (height > start + 1 && own != PEGASUS && !options.anyHeight) {
    if (height > start + 2 || !rules.bellerophonStepPossible || !options.beHeroic) return -1;
  }
  if (height <= start && rules.onlyUp && !options.multiStep) {
    const bool mayFollowLater = (own == CASTOR_POLLUX || own == TERPSICHORE) && g.counter(player_) == 0;
    if (!mayFollowLater) return -1;
  }
  if (height > start && (rules.stepNotUp || levelOnly)) {
    if (static_cast<int>(g.playerStateFlags[0] & M_ATHENA_LOCK) != player_) return -1;
  }
  const bool mustEndByAphrodite =
      rules.stepAffectedByAphrodite && !options.multiStep && !(power(own).tricky & F_APHRODITE) && Owner(toWord) == 0;
  if (mustEndByAphrodite && !g.legalLastPosition(player_, to, pieceIdx(fromWord))) return -1;
  if (height < start && levelOnly) return -1;  // wherever it leads
  if (height < start && rules.stepNotDown) {
    const bool panDrops = own == PAN && height < start - 1;
    if (!panDrops && g.winningByMovingAllowed(player_, to, Flags(fromWord))) return -1;
  }

  if (options.multiStep) return to;  // the walk itself looks at who may leave his square
  if (rules.stepAffectedByHypnus && g.workerSleepingDueToHypnus(player_, pieceIdx(fromWord))) return -1;
  if ((g.playerStateFlags[player_] & F_DORVEK_ARACHNE) && g.workerTrappedByDorvekArachne(player_, from)) return -1;
  return to;
}

namespace {

// The squares without those of the doubtful ones that aren't kept.
template <class Keep>
uint32_t filter(uint32_t squares, uint32_t doubtful, Keep keep) {
  for (doubtful &= squares; doubtful; doubtful &= doubtful - 1) {
    if (!keep(std::countr_zero(doubtful))) squares &= ~(doubtful & -doubtful);
  }
  return squares;
}

}  // namespace

// Must say the same as stepDest. What needs a look at a single square is rare.
uint32_t Steps::stepSquares(int from, uint32_t squares, bool beHeroic) const {
  const Position& g = *position_;
  const Powers own = g.powers[player_];
  const uint32_t fromWord = g.board[from], global = g.playerStateFlags[0];
  const int start = Height(fromWord);

  squares &= ~(g.heightBits[2] | g.occupied);
  squares = filter(squares, g.marked, [&](int to) { return !g.protectedCell(player_, to, true, false); });
  if ((global & M_WIND) >> S_WIND != WIND_LULL) {
    squares = filter(squares, ~0u, [&](int to) { return !againstWind(g, from, to); });
  }

  const Position::Heights atLeast = g.squaresByHeight();
  const int climb = own == PEGASUS ? 3 : beHeroic && rules.bellerophonStepPossible ? 2 : 1;
  uint32_t up = squares & atLeast[start + 1] & ~atLeast[std::min(start + 1 + climb, 4)];
  uint32_t level = squares & atLeast[start] & ~atLeast[start + 1];
  uint32_t down = squares & ~atLeast[start];
  if (rules.onlyUp && !((own == CASTOR_POLLUX || own == TERPSICHORE) && g.counter(player_) == 0)) level = down = 0;
  if (rules.stepNotUp && static_cast<int>(global & M_ATHENA_LOCK) != player_) up = 0;
  if (rules.stepNotDown) {
    down = filter(down, ~0u, [&](int to) {
      return (own == PAN && g.heightAt(to) < start - 1) || !g.winningByMovingAllowed(player_, to, Flags(fromWord));
    });
  }
  squares = up | level | down;

  if (rules.stepAffectedByAphrodite && !(power(own).tricky & F_APHRODITE)) {
    squares = filter(squares, ~0u, [&](int to) { return g.legalLastPosition(player_, to, pieceIdx(fromWord)); });
  }
  if (rules.stepAffectedByHypnus && g.workerSleepingDueToHypnus(player_, pieceIdx(fromWord))) return 0;
  if ((g.playerStateFlags[player_] & F_DORVEK_ARACHNE) && g.workerTrappedByDorvekArachne(player_, from)) return 0;
  return squares;
}

uint32_t Steps::multiStepWorker(int man) const { return Walk(*this, man).finalSquares(); }

}  // namespace kelvarion
