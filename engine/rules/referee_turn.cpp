// Referee: the end of a turn, the next player, the start of a turn, and losing.
#include "engine/rules/oracle.h"
#include "engine/rules/referee.h"

namespace kelvarion {

using enum Powers;

void Referee::postActionCleanup() {
  bool out = g_.winner == 0 && (word() & F_LOST);  // among three players: the turn goes on without him
  if (!out && (g_.state == States::END_OF_TURN || g_.state == States::GERAS_SKIP_TURN)) {
    if (g_.state == States::END_OF_TURN) endOfTurnPower();
    g_.state = States::END_OF_TURN;
    if (g_.workerOutOfPosition != 0 || g_.failedAdonis(g_.mover)) {
      lose(g_.mover);
      out = g_.winner == 0;
      if (!out) return;
    } else {
      word() &= ~F_ADONIS;
      if (g_.winner > 0) return;
      passTurnOn();
    }
  }
  if (out) {
    g_.workerOutOfPosition = 0;
    word() &= ~F_ADONIS;
    passTurnOn();
  }
  extraTurn();
  setupTurn();
  if (g_.state == States::START_OF_TURN) startTurn();
}

void Referee::passTurnOn() {
  g_.last = -1;
  g_.state = States::START_OF_TURN;
  g_.mover = g_.peekNextPlayer();
  countTurn();
}

void Referee::countTurn() {
  ++g_.turnNumber;
  if (!(g_.turnNotes & TN_FILTERING)) g_.turnNotes = 0;
}

// The same player goes on, with the other worker.
void Referee::extraTurn() {
  if (g_.state == States::DIONYSUS_EXTRA_TURN) return countTurn();
  if (g_.state != States::ARION_EXTRA_TURN && g_.state != States::CHELONE_EXTRA_TURN) return;
  if (g_.state == States::ARION_EXTRA_TURN) setCounter(0);
  g_.last = g_.otherWorker(g_.mover, g_.last);
  g_.state = States::START_OF_TURN;
  countTurn();
}

// Some powers prepare the board, before or after the workers are placed. Then every player gets a turn for it; the
// global word counts them down.
void Referee::setupTurn() {
  uint32_t& global = g_.playerStateFlags[0];
  const bool early = g_.pieces[1][0] < 0;
  const States play = early ? States::ADD_BUILDER : States::START_OF_TURN;
  if (g_.state == States::PRE_SETUP) {
    const uint32_t wanted = early ? PF_SETUP_EARLY : PF_SETUP;
    const bool any = std::any_of(g_.powers.begin() + 1, g_.powers.begin() + 1 + g_.numPlayers,
                                 [&](Powers p) { return power(p).powerFlags & wanted; });
    g_.state = any ? States::SETUP : play;
    if (any) global |= static_cast<uint32_t>(g_.numPlayers);
  } else if (g_.state == States::NEXT_SETUP) {
    const uint32_t left = global & M_SETUP;
    g_.state = left == 1 ? play : States::SETUP;
    global = (global & ~M_SETUP) | (left - 1);
    countTurn();
    g_.mover = g_.peekNextPlayer();
  }
}

void Referee::startTurn() {
  if ((word() & F_APHRODITE) && own() != SCYLLA && own() != PEITHO) {
    uint32_t beside = 0;
    for (int i = 0; i < MAX_WORKERS; ++i) {
      const int man = g_.pieces[g_.mover][i];
      if (man >= 0 && g_.nextToAphrodite(man, g_.mover)) beside |= 1u << i;
    }
    markForPower(APHRODITE, beside);
  }
  if (word() & F_HYPNUS) putHighestToSleep();
  g_.state = g_.startState(g_.mover);
  settleAdonis();
}

void Referee::markForPower(Powers holder, uint32_t workers) {
  for (int other = 1; other <= g_.numPlayers; ++other) {
    if (other == g_.mover || g_.powers[other] != holder) continue;
    g_.playerStateFlags[other] = (g_.playerStateFlags[other] & ~M_COUNT) | workers;
  }
}

void Referee::putHighestToSleep() {
  int highest = -1, top = -1;
  for (int i = 0; i < MAX_WORKERS; ++i) {
    const int man = g_.pieces[g_.mover][i];
    if (man < 0 || g_.heightAt(man) < top) continue;
    highest = g_.heightAt(man) == top ? -1 : i;
    top = g_.heightAt(man);
  }
  markForPower(HYPNUS, highest < 0 ? 0 : 1u << highest);
}

// Whom Adonis has named must end this turn beside him: if that is possible at all.
void Referee::settleAdonis() {
  if (!(word() & F_ADONIS)) return;
  const int adonis = g_.findOpposingPower(g_.mover, ADONIS);
  const OracleResult result = adonis < 0 ? OracleResult::NO : AdonisOracle(g_, g_.mover).runOracle();
  if (result == OracleResult::YES) return;
  if (result == OracleResult::IF_HEROIC) {
    g_.extendedPlayerState[adonis].values[0] |= AdonisOath::HEROIC;
  } else {
    word() &= ~F_ADONIS;
  }
}

// --- What powers do at the end of their turn

void Referee::endOfTurnPower() {
  const int player = g_.mover, counter = g_.counter(player);
  const bool canWin = g_.winner == 0 && !(word() & F_LOST) && !g_.gerasNeedPass(player);
  switch (own()) {
    case ARACHNE:
      if (canWin && holdsFourCorners(player)) g_.winner = g_.mover;
      return;
    case MAENADS:
      if (canWin && surroundsOpponent(player)) g_.winner = g_.mover;
      return;
    case MEDUSA:
      return petrify();
    case ARION:
      return setCounter((counter + 1) % 32);
    case CHARON:
    case CASTOR_POLLUX:
    case TERPSICHORE:
    case ATALANTA:
    case HERMES:
    case ANTAEUS:
      return setCounter(0);
    case DEMETER:
    case HESTIA:
      return setCounter(OFF_BOARD);
    case POSEIDON:
      return setCounter(4);
    case MORPHEUS:
      return setCounter(std::min(counter + 1, 31));
    default:
      return;
  }
}

// Arachne wins with the corners of a 3x3 square.
bool Referee::holdsFourCorners(int player) const {
  auto held = [&](int cell) { return g_.isObstructed(player, cell); };
  for (int corner : {0, 1, 2, 5, 6, 7, 10, 11, 12}) {
    if (held(corner) && held(corner + 2) && held(corner + 10) && held(corner + 12)) return true;
  }
  return false;
}

// The Maenads win with an opponent between them.
bool Referee::surroundsOpponent(int player) const {
  const int a = g_.pieces[player][0], b = g_.pieces[player][1];
  if (a < 0 || b < 0 || GEO.middleCell[a][b] < 0) return false;
  const int between = GEO.middleCell[a][b], owner = g_.ownerAt(between);
  return GEO.isAdjacent[a][between] && owner != 0 && owner != player && !g_.protectedCell(player, between);
}

void Referee::petrify() {
  for (int cell : g_.petrified(g_.mover)) {
    const uint32_t word = g_.board[cell];
    g_.pieces[Owner(word)][pieceIdx(word)] = -1;
    g_.setCell(cell, (word & (M_HEIGHT | (BF_WIND | M_MAZE) << S_FLAGS)) + 1);
  }
}

// --- Losing

void Referee::lose(int player) {
  g_.playerStateFlags[player] |= F_LOST;
  const KelvarionPowers& lost = power(g_.powers[player]);
  int live = 0, same = 0, sameHolder = 0;
  for (int other = 1; other <= g_.numPlayers; ++other) {
    if (g_.playerStateFlags[other] & F_LOST) continue;
    ++live;
    if (g_.powers[other] != lost.enumValue) continue;
    ++same;
    sameHolder = other;
  }
  if (live == 1) {
    g_.winner = g_.peekNextPlayer();
    return;
  }

  // Two go on: what the loser's power did to them and to the board goes with it, unless another one holds it too. A
  // single other holder is then free of the curse himself.
  if (lost.enumValue == ATHENA) athenaUnlock(player);
  if (same == 0 && (lost.enumValue == AEOLUS_OLD || lost.enumValue == AEOLUS || lost.enumValue == AEOLUS_TURN))
    calmWind();
  for (int other = 1; other <= g_.numPlayers; ++other) {
    if (same == 0 || (same == 1 && other == sameHolder)) g_.playerStateFlags[other] &= ~(lost.flags & M_CURSES);
  }
  if (same == 0) g_.playerStateFlags[0] &= ~lost.globalFlag;
  removeTraces(player);
}

void Referee::calmWind() {
  const int cell = directionCells[g_.wind()];
  g_.setCell(cell, g_.board[cell] & ~(BF_WIND << S_FLAGS));
  g_.playerStateFlags[0] = (g_.playerStateFlags[0] & ~M_WIND) | WIND_LULL << S_WIND;
}

// The loser's workers, his tokens, and the marks that his power put on workers.
void Referee::removeTraces(int player) {
  for (int8_t& man : g_.pieces[player]) {
    if (man >= 0) vacate(man);
    man = -1;
  }
  const Powers lost = g_.powers[player];
  const uint32_t marks = lost == MELPOMENE ? BF_TRAGIC : lost == MANIAE ? BF_MAD : 0;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    const uint32_t token = TokenOwner(g_.board[cell]) == player ? M_TOKEN_INFO : 0;
    g_.setCell(cell, g_.board[cell] & ~((marks | token) << S_FLAGS));
  }
}

void Referee::vacate(int cell) { g_.setCell(cell, g_.board[cell] & ~(M_OWNER | M_INDEX | M_WORKER_FLAGS << S_FLAGS)); }

}  // namespace kelvarion
