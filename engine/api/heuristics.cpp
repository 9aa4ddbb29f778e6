#include "engine/api/heuristics.h"

#include <algorithm>
#include <bit>
#include <iostream>
#include <stdexcept>

#include "engine/foundation/json.h"
#include "engine/rules/steps.h"

namespace kelvarion {

using enum Powers;
namespace JSON = orvu::JSONUtilities;

namespace {

constexpr int HEROIC_MULTIPLIER = 16;

// Points for a step from one height (row) to another (column) that no opponent can disturb.
constexpr int partitionHeightScores[4][8] = {{1, 2}, {0, 2, 3}, {0, 0, 3, 10}, {0, 0, 3}};
constexpr int bellerophonPartitionHeightScores[4][8] = {{1, 2, 3}, {0, 2, 3, 10}, {0, 0, 3, 10}, {0, 0, 3}};

int bits(uint32_t squares) { return std::popcount(squares); }

uint32_t squaresOfHeight(const Position& g, int height) {
  uint32_t squares = (1u << BOARD_SIZE) - 1;
  for (int bit = 0; bit < 3; ++bit) squares &= height >> bit & 1 ? g.heightBits[bit] : ~g.heightBits[bit];
  return squares;
}

uint32_t squaresOf(const NeighbourTable& directions, int man) {
  if (&directions == &onboardNeighbours) return GEO.onboardNeighbourBits[man];
  uint32_t squares = 0;
  for (int to : directions[man]) squares |= 1u << to;
  return squares;
}

template <class Visit>
void forSquares(uint32_t squares, Visit visit) {
  for (; squares; squares &= squares - 1) visit(std::countr_zero(squares));
}

}  // namespace

// What one player reaches. A worker's slot keeps its number, and is -1 while the worker is off the board.
struct KelvarionHeuristics::Reach {
  std::array<int, MAX_WORKERS> workers;
  std::array<uint32_t, MAX_WORKERS> byWorker{};
  std::array<const NeighbourTable*, MAX_WORKERS> topology{};
  uint32_t all = 0;
};

KelvarionHeuristics::KelvarionHeuristics(const KelvarionGame&, const orvu::Value& config) {
  auto weight = [&](std::string_view key, int usual) { return JSON::findInt(config, key, usual); };
  coverageWt = weight("coverageWt", 27);
  positionWt = weight("positionWt", 30);
  heightWt = weight("heightWt", 209);
  pieceWt = weight("pieceWt", 93);
  unreachableByOpponentWt = weight("unreachableByOpponentWt", 14);
  partitionWt = weight("partitionWt", 230);
  chronusTowerWt = weight("chronusTowerWt", 45) * 10;
  pygmalionTowerWt = weight("pygmalionTowerWt", 50) * 10;
  gerasCoinWt = weight("gerasCoinWt", 67) * 10;
  cheloneTurnWt = weight("cheloneTurnWt", 120) * 10;
  cheloneCloseWt = weight("cheloneCloseWt", 70) * 10;
  sisyphusDomeWt = weight("sisyphusDomeWt", 50) * 10;
  erosLevel1Wt = weight("erosLevel1Wt", 60);
  erosTogethernessWt = weight("erosTogethernessWt", 40);
  caryatidsFreedomWt = weight("caryatidsFreedomWt", 27) * 10;
  clioCoinWt = weight("clioCoinWt", 80);
  hadesDropWt = weight("hadesDropWt", 0);
  mnemosyneBuildTokenWt = weight("mnemosyneBuildTokenWt", 70);
  pandoraTallWt = weight("pandoraTallWt", 0);
  panBonusWt = weight("panBonusWt", 90);
  arachneBonusWt = weight("arachneBonusWt", 20);
  charybdisBonusWt = weight("charybdisBonusWt", 115) * 10;
  charybdisBonus3Wt = weight("charybdisBonus3Wt", 50) * 10;
  daedalusBonusWt = weight("daedalusBonusWt", 35);
  dorvekArachneBonusWt = weight("dorvekArachneBonusWt", 0) * 10;
  bellerophonBonusWt = weight("bellerophonBonusWt", 40);
  morpheusWt = weight("morpheusWt", 32) * 10;
  maenadsNeighbourWt = weight("maenadsNeighbourWt", 20) * 10;
  enableMoveOrdering = JSON::findBoolean(config, "enableMoveOrdering", false);
  goodMoveCount = weight("goodMoveCount", 3);
  enableQuintessence = JSON::findBoolean(config, "enableQuintessence", false);
  enableQuorrinHeuristic = JSON::findBoolean(config, "enableQuorrinHeuristic", false);
  readHeightWeights(config);
  readHeroicWeights(config);
}

void KelvarionHeuristics::readHeightWeights(const orvu::Value& config) {
  const auto list = JSON::findList(config, "hw");
  if (!list || list->empty()) return;
  if (list->size() < hw.size()) throw std::invalid_argument("hw needs a weight for each of the heights 0 to 3");
  std::string line = "HeightWeights: ";
  for (size_t i = 0; i < hw.size(); ++i) {
    const auto* whole = (*list)[i].as<int32_t>();
    const auto* read = (*list)[i].as<orvu::Decimal>();
    const int64_t weight = whole ? *whole : read ? read->whole().value_or(INT64_MAX) : INT64_MAX;
    if (weight != static_cast<int32_t>(weight)) throw std::invalid_argument("hw holds more than whole numbers");
    hw[i] = static_cast<int>(weight);
    line += (i ? "," : "") + std::to_string(hw[i]);
  }
  std::clog << line << '\n';
}

// The bonuses are written by a power's place in the list of all powers, and read through a numbering of its own: so
// most heroes' bonus goes to another power. The strengths of the computer players are set for exactly this.
void KelvarionHeuristics::readHeroicWeights(const orvu::Value& config) {
  const int fallback = JSON::findInt(config, "defaultHeroicWt", 137);
  std::array<int, POWER_COUNT + 1> written{};
  int place = 0;
  for (const KelvarionPowers* row : allPowers()) {
    if (row->flags & F_HERO) {
      written[place] = JSON::findInt(config, std::string(row->name) + "_HeroicWt", fallback) * HEROIC_MULTIPLIER;
    }
    ++place;
  }
  written[58] = 160;
  written[47] = 400;

  for (int p = 0; p <= static_cast<int>(PHAETON); ++p)
    heroicWt[p] = written[p < 29 ? p : p == 29 ? 40 : p < 40 ? p : p + 1];
  heroicWt[static_cast<int>(MAENADS)] = written[29];
}

// --- Judging

Scores KelvarionHeuristics::calcHeuristics(const KelvarionGame& game) const {
  if (enableQuorrinHeuristic) return calcQuorrinHeuristics(game);

  Scores scores{};
  std::array<Reach, MAX_PLAYERS + 1> reaches;
  for (int player = 1; player <= game.numPlayers; ++player) {
    Reach& reach = reaches[player];
    scores[player] =
        movementTerm(game, player, reach) + powerTerm(game, player, reach) + whirlpoolTerm(game, player, reach.all);
    if (!(game.playerStateFlags[player] & F_HERO)) scores[player] += heroicWt[static_cast<int>(game.powers[player])];
  }
  for (int player = 1; player <= game.numPlayers; ++player) {
    uint32_t others = 0;
    for (int other = 1; other <= game.numPlayers; ++other) {
      if (other != player) others |= reaches[other].all;
    }
    scores[player] += partitionWt * bestPartition(game, player, reaches[player], others) +
                      unreachableByOpponentWt * bits(others & ~reaches[player].all);
  }
  return scores;
}

int KelvarionHeuristics::movementTerm(const Position& g, int player, Reach& reach) const {
  const Steps steps(g, player);
  const uint32_t flags = g.playerStateFlags[player];
  int workers = 0;
  for (int i = 0; i < MAX_WORKERS; ++i) {
    const int man = reach.workers[i] = g.pieces[player][i];
    if (man >= 0) reach.topology[i] = &steps.moveTopologyType(man, false, flags);
  }
  if (g.powers[player] == MNEMOSYNE) workers -= addMnemosyneTokens(g, player, reach);

  int moves = 0;
  const int numMoves = g.numMoves(player);
  for (int i = 0; i < MAX_WORKERS; ++i) {
    const int man = reach.workers[i];
    if (man < 0) continue;
    ++workers;
    ++moves;
    if (numMoves > 1) {
      reach.byWorker[i] = steps.multiStepWorker(man);
      moves += bits(reach.byWorker[i]);
    }
    if (numMoves <= 1 || g.powers[player] == HERMES) {
      const uint32_t ways = squaresOf(*reach.topology[i], man) & ~g.heightBits[2];
      uint32_t barred = 0;
      forSquares(ways & g.marked, [&](int to) { barred |= g.protectedCell(player, to, true, false) ? 1u << to : 0; });
      moves += bits(ways & ~barred);
      const uint32_t steppedTo = steps.stepSquares(man, ways, false);
      reach.byWorker[i] |= flags & F_HARPIES ? slide(g, player, man, steppedTo) : steppedTo;
    }
    reach.all |= reach.byWorker[i];
  }

  uint32_t high = reach.all;  // a square counts by its height unless a worker who can't win there holds it
  forSquares(high & g.occupied, [&](int cell) { high &= ~(Flags(g.board[cell]) & BF_TRAGIC ? 1u << cell : 0); });
  const uint32_t low = g.heightBits[0], tall = g.heightBits[1];
  const int height = hw[0] * bits(high & ~low & ~tall) + hw[1] * bits(high & low & ~tall) +
                     hw[2] * bits(high & ~low & tall) + hw[3] * bits(high & low & tall);
  return heightWt * height + coverageWt * bits(reach.all) + pieceWt * workers + positionWt * moves;
}

// Mnemosyne's two tokens count as workers that move like the ones who left them, but not as pieces. Returns how many.
int KelvarionHeuristics::addMnemosyneTokens(const Position& g, int player, Reach& reach) {
  int tokens = 0;
  reach.workers[2] = reach.workers[3] = -1;
  for (int k = 0; k < 2; ++k) {
    const int cell = g.extendedPlayerState[player][k];
    if (cell < 0 || reach.workers[k] < 0 || g.ownerAt(cell) != 0) continue;
    if ((Flags(g.board[cell]) & M_TOKEN_INFO) != static_cast<uint32_t>(player + 4 * k)) continue;
    reach.workers[k + 2] = cell;
    reach.topology[k + 2] = reach.topology[k];
    ++tokens;
  }
  return tokens;
}

// Where the Harpies let go of a worker that steps to one of these squares.
uint32_t KelvarionHeuristics::slide(const Position& g, int player, int man, uint32_t squares) {
  uint32_t ends = 0;
  forSquares(squares, [&](int to) {
    int from = man;
    while (g.heightAt(to) != 3) {
      const int next = GEO.nextCell[from][to];
      if (next < 0 || g.heightAt(next) > g.heightAt(to) || g.isObstructed(player, next)) break;
      from = to;
      to = next;
    }
    ends |= 1u << to;
  });
  return ends;
}

int KelvarionHeuristics::whirlpoolTerm(const Position& g, int player, uint32_t reached) const {
  if (!(g.playerStateFlags[0] & F_CHARYBDIS)) return 0;
  int score = 0;
  for (int owner = 1; owner <= g.numPlayers; ++owner) {
    if (g.powers[owner] != CHARYBDIS) continue;
    const int free = g.charybdisFreeToken(owner);
    if (free < 0) continue;
    const int cell = g.extendedPlayerState[owner][1 - free];
    if (cell < 0 || g.ownerAt(cell) != 0 || TokenOwner(g.board[cell]) != owner) continue;
    const bool within = reached >> cell & 1;
    if (g.heightAt(cell) != 3) {
      if (within) score += charybdisBonusWt;
    } else if (player == owner && !within) {
      score += charybdisBonus3Wt;
    }
  }
  return score;
}

// The best climb of a worker next to which no opponent can come.
int KelvarionHeuristics::bestPartition(const Position& g, int player, const Reach& reach, uint32_t others) {
  const uint32_t flags = g.playerStateFlags[player];
  if (flags & (F_HERA | F_OLDHERA)) return 0;
  const bool climbs = g.powers[player] == BELLEROPHON && (flags & F_HERO);
  const auto& points = climbs ? bellerophonPartitionHeightScores : partitionHeightScores;
  int best = 0;
  for (int i = 0; i < MAX_WORKERS; ++i) {
    const int man = reach.workers[i];
    if (man < 0 || (GEO.onboardNeighbourBits[man] & others) || g.heightAt(man) > 3) continue;
    forSquares(GEO.onboardNeighbourBits[man] & reach.byWorker[i],
               [&](int cell) { best = std::max(best, points[g.heightAt(man)][g.heightAt(cell)]); });
  }
  return best;
}

// --- What a god makes of the board

namespace {

// Pairs of a square and one of its neighbours where the heights fit.
template <class Fits>
int countNeighbours(const Position& g, Fits fits) {
  int count = 0;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    for (int next : onboardNeighbours[cell]) count += fits(g.heightAt(cell), g.heightAt(next));
  }
  return count;
}

int mazes(const Position& g, int player) {
  const int opponent = player == 1 ? 2 : 1;
  const Steps steps(g, opponent, StepRules{});
  auto isMaze = [&](int cell) { return (Flags(g.board[cell]) & M_MAZE) != 0; };
  int points = 0;
  forSquares(g.marked, [&](int cell) {
    const int height = g.heightAt(cell);
    if (!isMaze(cell) || height > 2) return;
    uint32_t ways = 0;
    for (int to : steps.moveTopology(cell)) {
      ways |= 1u << to;
      if (isMaze(to)) points += 2;
    }
    for (int next : onboardNeighbours[cell]) {
      if (g.ownerAt(next) != 0 && g.ownerAt(next) != player) points += 2;
      if (g.heightAt(next) == height + 1 && !(ways >> next & 1)) points += 2;
    }
  });
  return points;
}

int coins(const Position& g, int player, bool diagonals) {
  std::array<int, 3> cells{};
  int count = 0, onEdge = 0, points = 0;
  forSquares(g.marked, [&](int cell) {
    if (Flags(g.board[cell]) != static_cast<uint32_t>(player) || count == 3) return;
    cells[count++] = cell;
    onEdge += GEO.isPerimeter[cell];
    points += 5 * g.heightAt(cell);
  });
  const auto& close = diagonals ? GEO.isDiagonallyAdjacent : GEO.isOrthogonallyAdjacent;
  for (int i = 0; i < count; ++i) {
    for (int j = 0; j < i; ++j) {
      if (GEO.isAdjacent[cells[i]][cells[j]]) points += close[cells[i]][cells[j]] ? 4 : 2;
    }
  }
  return onEdge > 1 ? points + 2 - 2 * onEdge : points;
}

// Where the Caryatids' square would let a worker step off.
int caryatidsFreedom(const Position& g, int player, const NeighbourTable& directions) {
  const int cell = g.counter(player);
  if (cell >= BOARD_SIZE || g.ownerAt(cell) != player) return 0;
  int count = 0;
  for (int next : directions[cell]) count += g.heightAt(next) <= g.heightAt(cell) && g.ownerAt(next) != 0;
  return count;
}

// Arachne surrounds: the corners of each 3x3 window.
int webs(const Position& g, int player) {
  int points = 0;
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      const int corner = 5 * row + column;
      int sum = 0;
      for (int cell : {corner, corner + 2, corner + 10, corner + 12}) {
        sum += g.isObstructed(player, cell) ? 4 : g.heightAt(cell);
      }
      points += sum * sum;
    }
  }
  return points;
}

int boxes(const Position& g, const std::array<int8_t, MAX_WORKERS>& workers, const NeighbourTable& directions) {
  uint32_t around = 0;
  for (int man : workers) {
    if (man < 0) continue;
    for (int cell : directions[man]) around |= 1u << cell;
  }
  int points = 0;
  forSquares(around, [&](int cell) {
    const int height = KelvarionHeuristics::postPandoraHeight(g.heightAt(cell));
    int sum = 0;
    for (int next : directions[cell]) {
      if (next < cell) sum += KelvarionHeuristics::postPandoraHeight(g.heightAt(next));
    }
    points += sum * height;
  });
  return points;
}

// Opponents between a Maenads' worker and a square to which another one could come, in the first turns.
int flanks(const Position& g, int player) {
  if (g.turnNumber > 4 * g.numPlayers || g.pieces[player][0] < 0 || g.pieces[player][1] < 0) return 0;
  if (player != (g.turnNumber + g.numPlayers - g.mover) % g.numPlayers + 1) return 0;
  int count = 0;
  for (int other = 1; other <= g.numPlayers; ++other) {
    if (other == player) continue;
    for (int victim : g.pieces[other]) {
      for (int man : g.pieces[player]) {
        if (victim < 0 || man < 0 || !GEO.isAdjacent[victim][man]) continue;
        const int behind = GEO.nextCell[man][victim];
        count += behind >= 0 && !g.isDomed(player, behind);
      }
    }
  }
  return count;
}

}  // namespace

int KelvarionHeuristics::powerTerm(const Position& g, int player, const Reach& reach) const {
  const auto& workers = g.pieces[player];
  const bool bothStand = workers[0] >= 0 && workers[1] >= 0;
  const bool heroUsed = g.playerStateFlags[player] & F_HERO;
  const int counter = g.counter(player);

  switch (g.powers[player]) {
    case PAN:
      return panBonusWt < 1 ? 0 : panBonusWt * countNeighbours(g, [](int a, int b) { return a == 2 && b == 0; });
    case HADES:
      return hadesDropWt < 1
                 ? 0
                 : hadesDropWt * countNeighbours(g, [](int a, int b) { return (a == 1 || a == 2) && b == a - 1; });
    case DAEDALUS:
      return daedalusBonusWt < 1 ? 0 : daedalusBonusWt * mazes(g, player);
    case CLIO:
      return clioCoinWt * coins(g, player, useDiags(g));
    case CARYATIDS:
      return caryatidsFreedomWt * caryatidsFreedom(g, player, onboardOrthogonalNeighbours);
    case CARYATIDS2:
      return caryatidsFreedomWt * caryatidsFreedom(g, player, onboardDiagonalNeighbours) / 2;
    case BELLEROPHON: {
      if (!heroUsed || bellerophonBonusWt < 1) return 0;
      int climbs = 0;
      for (int i = 0; i < MAX_WORKERS; ++i) {
        if (workers[i] < 0 || g.heightAt(workers[i]) != 1) continue;
        for (int to : (*reach.topology[i])[workers[i]]) climbs += g.heightAt(to) == 2 || g.heightAt(to) == 3;
      }
      return bellerophonBonusWt * climbs;
    }
    case CHRONUS:
      return chronusTowerWt * bits(squaresOfHeight(g, COMPLETE_TOWER_HEIGHT));
    case EROS: {
      if (!bothStand) return 0;
      const uint32_t ground = squaresOfHeight(g, 0), level1 = squaresOfHeight(g, 1);
      uint32_t both = reach.byWorker[0] & reach.byWorker[1];
      if (both) both |= 1u << workers[0] | 1u << workers[1];
      return erosTogethernessWt * (bits(both & ground) + 2 * bits(both & level1)) + erosLevel1Wt * bits(level1);
    }
    case ARACHNE:
      return arachneBonusWt < 1 ? 0 : arachneBonusWt * webs(g, player);
    case DORVEK_ARACHNE: {
      if (dorvekArachneBonusWt < 1) return 0;
      int trapped = 0;
      for (int other = 1; other <= g.numPlayers; ++other) {
        if (other == player) continue;
        for (int man : g.pieces[other]) trapped += man >= 0 && g.workerTrappedByDorvekArachne(other, man);
      }
      return dorvekArachneBonusWt * trapped;
    }
    case GERAS:
      return gerasCoinWt * counter;
    case PYGMALION_GALATEA: {
      const uint32_t towers = squaresOfHeight(g, COMPLETE_TOWER_HEIGHT), level2 = squaresOfHeight(g, 2);
      int points = 2 * bits(towers);
      forSquares(towers, [&](int cell) { points += bits(GEO.onboardNeighbourBits[cell] & level2); });
      return pygmalionTowerWt * points / 3;
    }
    case CHELONE: {
      if (!bothStand) return 0;
      const bool close = GEO.boardDistance[workers[0]][workers[1]] <= 2;
      return cheloneTurnWt * counter / 3 + (close ? cheloneCloseWt : 0);
    }
    case MNEMOSYNE: {
      const int cell = g.extendedPlayerState[player][2];
      if (cell < 0 || (Flags(g.board[cell]) & M_TOKEN_INFO) != static_cast<uint32_t>(player + 8)) return 0;
      return mnemosyneBuildTokenWt * g.heightAt(cell);
    }
    case SISYPHUS:
      return sisyphusDomeWt * bits(g.heightBits[2] & (g.heightBits[0] | g.heightBits[1]));
    case PANDORA:
      if (heroUsed || pandoraTallWt == 0) return 0;
      return pandoraTallWt * boxes(g, workers, useDiags(g) ? onboardDiagonalNeighbours : onboardOrthogonalNeighbours);
    case MORPHEUS:  // each stored build after the second is worth half as much as the one before
      return counter <= 2 ? counter * morpheusWt : 3 * morpheusWt - (morpheusWt >> (counter - 2));
    case MAENADS:
      return maenadsNeighbourWt < 1 ? 0 : maenadsNeighbourWt * flanks(g, player);
    default:
      return 0;
  }
}

// --- The simple judgement

Scores KelvarionHeuristics::calcQuorrinHeuristics(const Position& g) const {
  constexpr int WEIGHT_OF_HEIGHT[] = {1, 100, 10000};
  Scores scores{};
  for (int player = 1; player <= g.numPlayers; ++player) {
    uint32_t score = 0;  // may wrap around
    for (int man : g.pieces[player]) {
      if (man < 0) continue;
      const int height = g.heightAt(man);
      if (height == 3) {
        score = INT32_MAX;
        break;
      }
      if (height > 2) continue;
      const int closeness = std::max(1, MinSquareDistanceFromMe(g, player, man) / 4);
      for (int cell : onboardNeighbours[man]) {
        const int above = g.ownerAt(cell) == 0 ? g.heightAt(cell) - height : -1;
        const int factor = above == 0 ? 11 : above == 1 ? 20 : 10;
        score += static_cast<uint32_t>(closeness) * WEIGHT_OF_HEIGHT[height] * factor;
      }
    }
    scores[player] = static_cast<int>(score);
  }
  return scores;
}

int KelvarionHeuristics::MinSquareDistanceFromMe(const Position& g, int player, int pawn) {
  int nearest = 10000;
  for (int other = 1; other <= g.numPlayers; ++other) {
    if (other == player) continue;
    for (int man : g.pieces[other]) {
      if (man >= 0) nearest = std::min<int>(nearest, GEO.squareDistance[pawn][man]);
    }
  }
  return nearest;
}

bool KelvarionHeuristics::useDiags(const Position& g) {
  return std::any_of(g.powers.begin() + 1, g.powers.begin() + g.numPlayers + 1,
                     [](Powers power) { return power == HIPPOLYTA || power == MANIAE; });
}

int KelvarionHeuristics::postPandoraHeight(int height) { return std::max(0, height < 4 ? height - 1 : height - 4); }

bool KelvarionHeuristics::isStable(const KelvarionGame& game) const {
  return !enableQuintessence || game.peekNextPlayer() != game.mover;
}

}  // namespace kelvarion
