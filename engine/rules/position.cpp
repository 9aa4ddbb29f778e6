#include "engine/rules/position.h"

#include <limits>

#include "engine/rules/interference.h"

namespace kelvarion {

using enum Powers;

bool Position::tokenProtects(int player, int cell, bool isMove, bool isBuild) const {
  const int owner = TokenOwner(board[cell]);
  switch (powers[owner]) {
    case CLIO:
      return player != owner;
    case CARYATIDS:
      return !(player == owner && isMove);
    case CARYATIDS2:
      return isBuild;
    case CADMUS:
    case OCEANUS:
      return isMove && player != owner;
    case EUROPA_TALUS:
      return true;
    default:
      return false;
  }
}

bool Position::isDomed(int player, int cell) const {
  const uint32_t word = board[cell];
  if (word & DOME_HEIGHT) return true;
  const int owner = TokenOwner(word);
  return owner != 0 && (powers[owner] == EUROPA_TALUS || (powers[owner] == CLIO && player != owner));
}

bool Position::isObstructed(int player, int cell) const { return ownerAt(cell) != 0 || isDomed(player, cell); }

bool Position::isObstructedForMovement(int player, int cell) const {
  return (board[cell] & M_DOMED_OR_OCCUPIED) || protectedCell(player, cell, true, false);
}

bool Position::obstructedCell(int player, int cell) const {
  return (board[cell] & M_DOMED_OR_OCCUPIED) || protectedCell(player, cell);
}

bool Position::limusCell(int player, int cell) const { return nextToPower(cell, player, LIMUS); }

int Position::charybdisFreeToken(int player) const {
  const PowerRecord& whirlpools = extendedPlayerState[player];
  auto onBoard = [&](int i) { return TokenOwner(board[whirlpools[i]]) == player; };
  if (whirlpools[0] == whirlpools[1]) return 1;
  if (!onBoard(0)) return 0;
  return onBoard(1) ? -1 : 1;
}

int Position::charybdisDest(int dest, bool ignoreOccupation) const {
  if (!(playerStateFlags[0] & F_CHARYBDIS)) return -1;
  const int owner = TokenOwner(board[dest]);
  if (owner == 0 || powers[owner] != CHARYBDIS || charybdisFreeToken(owner) != -1) return -1;
  const PowerRecord& whirlpools = extendedPlayerState[owner];
  const int other = dest ^ whirlpools[0] ^ whirlpools[1];
  return ignoreOccupation || ownerAt(other) == 0 ? other : -1;
}

bool Position::nextToPower(int man, int player, Powers power) const {
  for (int other = 1; other <= numPlayers; ++other) {
    if (other == player || powers[other] != power) continue;
    for (int cell : pieces[other]) {
      if (cell >= 0 && GEO.isAdjacent[cell][man]) return true;
    }
  }
  return false;
}

bool Position::legalLastPosition(int player, int cell, int idx) const {
  if (!(playerStateFlags[player] & F_APHRODITE) || nextToAphrodite(cell, player)) return true;
  for (int other = 1; other <= numPlayers; ++other) {
    if (other != player && powers[other] == APHRODITE && playerStateFlags[other] >> idx & 1) return false;
  }
  return true;
}

bool Position::workerSleepingDueToHypnus(int player, int idx) const {
  for (int other = 1; other <= numPlayers; ++other) {
    if (other != player && powers[other] == HYPNUS && playerStateFlags[other] >> idx & 1) return true;
  }
  return false;
}

bool Position::workerTrappedByDorvekArachne(int player, int man) const {
  for (int neighbour : onboardNeighbours[man]) {
    const int owner = ownerAt(neighbour);
    if (owner == 0 || owner == player || powers[owner] != DORVEK_ARACHNE) continue;
    const int behind = GEO.nextCell[neighbour][man];
    if (behind >= 0 && ownerAt(behind) == owner) return true;
  }
  return false;
}

CellList<BOARD_SIZE> Position::petrified(int medusa) const {
  CellList<BOARD_SIZE> cells;
  uint32_t seen = 0;
  for (int man : pieces[medusa]) {
    if (man < 0 || heightAt(man) == 0) continue;
    for (int cell : onboardNeighbours[man]) {
      const int owner = ownerAt(cell);
      if (owner == 0 || owner == medusa || heightAt(cell) >= heightAt(man) || (seen >> cell & 1)) continue;
      if (protectedCell(medusa, cell) || limusCell(medusa, cell)) continue;
      seen |= 1u << cell;
      cells.add(cell);
    }
  }
  return cells;
}

bool Position::winningByMovingAllowed(int player, int dest, uint32_t workerFlags) const {
  const uint32_t flags = playerStateFlags[player];
  return !((flags & F_OLDHERA) && !nextToPower(dest, player, OLDHERA)) &&
         !((flags & F_HERA) && GEO.isPerimeter[dest]) && !gerasNeedPass(player) &&
         state != States::DIONYSUS_EXTRA_TURN && !(workerFlags & BF_TRAGIC);
}

int Position::peekNextPlayer() const {
  int player = mover;
  do {
    player = player == numPlayers ? 1 : player + 1;
  } while ((playerStateFlags[player] & F_LOST) && player != mover);
  return player;
}

int Position::findOpposingPower(int player, Powers power) const {
  for (int other = 1; other <= numPlayers; ++other) {
    if (other != player && powers[other] == power) return other;
  }
  return -1;
}

States Position::startState(int player) const {
  switch (powers[player]) {
    case MNEMOSYNE:
      return States::MNEMOSYNE_UNDO;
    case HERMES:
      return States::MOVE_BUILDER_HERMES;
    case ODYSSEUS:
      return !(playerStateFlags[player] & F_HERO) && canOdysseusBanish(*this, player) ? States::MOVE_ODYSSEUS
                                                                                      : States::MOVE_BUILDER;
    default:
      return States::MOVE_BUILDER;
  }
}

int Position::numMoves(int player) const {
  constexpr int NO_LIMIT = std::numeric_limits<int>::max();
  switch (powers[player]) {
    case ARTEMIS:
    case ANTAEUS:
      return 2;
    case ATALANTA:
    case PERSEUS:
      return playerStateFlags[player] & F_HERO ? 1 : NO_LIMIT;
    case ARIADNE:
    case TRITON:
    case HERMES:
    case PHAETON:
      return NO_LIMIT;
    default:
      return 1;
  }
}

bool Position::gerasNeedPass(int player) const {
  if (!(playerStateFlags[player] & F_GERAS)) return false;
  const int geras = findOpposingPower(player, GERAS);
  return geras > 0 && counter(geras) != 0;
}

bool Position::failedAdonis(int player) const {
  if (!(playerStateFlags[player] & F_ADONIS)) return false;
  const int adonis = findOpposingPower(player, ADONIS);
  if (adonis < 0) return false;
  const AdonisOath oath(extendedPlayerState[adonis]);
  if (oath.heroic && !(playerStateFlags[player] & F_HERO)) return false;
  const int his = pieces[adonis][oath.adonisIdx], own = pieces[player][oath.manIdx];
  return his < 0 || own < 0 || !GEO.isAdjacent[own][his];
}

}  // namespace kelvarion
