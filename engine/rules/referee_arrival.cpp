// Referee: what it causes that a worker enters a square, or that something is built. Most victories are here.
#include "engine/rules/referee.h"

namespace kelvarion {

using enum Powers;

// Puts the worker that stood on `from` (`worker` is the word of that square) on `to`. The caller vacates `from`. A
// forced worker didn't choose to come: it doesn't win by it.
void Referee::occupy(int from, uint32_t worker, int to, bool isForced) {
  const uint32_t target = g_.board[to];
  const uint32_t travels = M_OWNER | M_INDEX | M_WORKER_FLAGS << S_FLAGS;
  g_.setCell(to, (target & ~(M_OWNER | M_INDEX)) | (worker & travels));
  const int player = Owner(worker), index = pieceIdx(worker);
  g_.pieces[player][index] = to;

  if (isForced) return player == g_.mover ? ownForced(from, to, index) : otherForced(from, to, player, index);

  const int before = Height(worker), height = Height(target);
  g_.turnNotes |= before < height ? TN_MOVED | TN_MOVED_UP : TN_MOVED;
  noteStep(from, index, before, height);
  if (!mayStandHere(player, to, index)) return lose(g_.mover);
  if ((word() & F_ERIS) && player == g_.mover) {
    for (int eris = 1; eris <= g_.numPlayers; ++eris) {
      if (g_.powers[eris] == ERIS) g_.extendedPlayerState[eris].values[player - 1] = index;
    }
  }
  const bool movedUp = player == g_.mover && before < 3 && height == 3;
  if (arrivalWins(from, to, index, before, height, movedUp)) winByMoving(player, to);
}

void Referee::otherForced(int from, int to, int owner, int index) {
  switch (own()) {
    case ODYSSEUS:
      useHeroicPower();
      record().values[0] |= 1 << ((owner - 1) * 5 + index);
      g_.last = -1;
      return;
    case SIREN:
      record().values[owner - 1] |= 1 << index;
      return;
    case CHARON:  // the ferryman has to move after it
      word() |= 1;
      g_.last = GEO.middleCell[from][to];
      return;
    default:
      return;
  }
}

// Of all forced ways, only a whirlpool can make a worker of one's own win: by where it comes out.
void Referee::ownForced(int from, int to, int index) {
  const int partner = g_.pieces[g_.mover][index ^ 1];
  if (own() == TERPSICHORE && partner >= 0) g_.last = partner;
  if (g_.charybdisDest(to, false) != from) return;
  g_.winner = 0;
  if (g_.heightAt(to) == 3 || (own() == EROS && meetsEros(to, index))) winByMoving(g_.mover, to);
}

// What powers remember of a step for the rest of the turn.
void Referee::noteStep(int from, int index, int before, int height) {
  const int counter = g_.counter(g_.mover);
  switch (own()) {
    case MNEMOSYNE:
      record().values[3] = index;
      record().values[4] = from;
      record().length = 5;
      return;
    case SISYPHUS:
      return setCounter(from);
    case ATALANTA:  // a second step uses the heroic power
      word() |= word() & 1 ? F_HERO : 1;
      return;
    case HERMES:
      if (before == height && counter != HERMES_LIMIT) setCounter(counter + 1);
      return;
    case ASTERIA:
      return setCounter(before > height ? 1 : 0);
    default:
      return;
  }
}

// Aphrodite holds those who began the turn beside her. Who can still move on may be away from her for a while.
bool Referee::mayStandHere(int player, int cell, int index) {
  const uint8_t worker = 1 << index;
  if (g_.legalLastPosition(player, cell, index)) {
    g_.workerOutOfPosition &= ~worker;
    return true;
  }
  if (!canMoveAgain()) return false;
  g_.workerOutOfPosition |= worker;
  return true;
}

bool Referee::canMoveAgain() const {
  switch (own()) {
    case ATALANTA:
    case PERSEUS:
      return true;
    case HERMES:
      return g_.counter(g_.mover) != 0;
    case EPIMETHEUS:
      return g_.state == States::MOVE_BUILDER;
    default:
      return g_.numMoves(g_.mover) >= 2;
  }
}

// What the step does by the mover's power, and whether it wins. Usually only a step up to the third level does.
bool Referee::arrivalWins(int from, int to, int index, int before, int height, bool movedUp) {
  const int partner = g_.pieces[g_.mover][index ^ 1];
  switch (own()) {
    case PAN:
      return movedUp || before - height >= 2;
    case ATHENA:
      athenaUnlock(g_.mover);
      if (before < height) g_.playerStateFlags[0] |= static_cast<uint32_t>(g_.mover);
      return movedUp;
    case GAIA: {
      const auto& workers = g_.pieces[g_.mover];
      return movedUp && std::count_if(workers.begin(), workers.end(),
                                      [&](int man) { return man >= 0 && g_.heightAt(man) == 3; }) >= 2;
    }
    case BELLEROPHON:
      if (height == before + 2) useHeroicPower();
      return movedUp;
    case EROS:
      return movedUp || meetsEros(to, index);
    case BIA:
      removeBehind(from, to);
      return movedUp;
    case CADMUS:
      if (TokenOwner(g_.board[from]) == 0) {
        g_.setCell(from, g_.board[from] | static_cast<uint32_t>(g_.mover) << S_FLAGS);
      }
      return movedUp;
    case CASTOR_POLLUX:
      word() |= 1u << index;
      return movedUp;
    case TERPSICHORE:
      word() ^= 1;
      if (partner >= 0) g_.last = partner;
      return movedUp;
    case PEGASUS:
      return movedUp && height == before + 1;
    default:
      return movedUp;
  }
}

// Both workers side by side on the first level, or, among three players, on any.
bool Referee::meetsEros(int cell, int index) const {
  const int partner = g_.pieces[g_.mover][index ^ 1], height = g_.heightAt(cell);
  return partner >= 0 && GEO.isAdjacent[partner][cell] && g_.heightAt(partner) == height &&
         (height == 1 || g_.numPlayers == 3);
}

void Referee::removeBehind(int from, int to) {
  const int behind = GEO.nextCell[from][to];
  if (behind < 0) return;
  const uint32_t victim = g_.board[behind];
  if (Owner(victim) == 0 || Owner(victim) == g_.mover || g_.protectedCell(g_.mover, behind)) return;
  vacate(behind);
  g_.pieces[Owner(victim)][pieceIdx(victim)] = -1;
}

// Who owes something, to Aphrodite or Adonis, loses by winning too early.
void Referee::winByMoving(int player, int cell) {
  if (!g_.winningByMovingAllowed(player, cell, Flags(g_.board[cell]))) return;
  if (g_.workerOutOfPosition == 0 && !g_.failedAdonis(g_.mover)) {
    g_.winner = player;
    return;
  }
  lose(g_.mover);
  word() &= ~F_ADONIS;
}

void Referee::buildUpdateState(int worker, int cell, States next) {
  const int player = g_.mover, counter = g_.counter(player);
  if (worker >= 0) {
    if (own() == ACHILLES) useHeroicPower();
    g_.last = worker;
  }
  g_.state = next;
  if (own() == MNEMOSYNE && next == States::MNEMOSYNE_BUILD_TOKEN) {
    record().values[3] = cell;
    record().length = 4;
  }
  if (own() == MORPHEUS) setCounter(counter - 1);
  if (own() == SIREN && next == States::END_OF_TURN) record().values = {};
  if (next != States::BUILD) return;

  switch (own()) {  // another build follows
    case DEMETER:
    case HESTIA:
      return setCounter(cell);
    case POSEIDON:  // the other builds are those of the unmoved worker
      if (counter == 4) g_.last = g_.otherWorker(player, g_.last);
      return setCounter(counter - 1);
    case CASTOR_POLLUX:
      word() |= 1u << pieceIdx(g_.board[worker]) | F_CASTOR_POLLUX_BUILT;
      return;
    case TERPSICHORE:
      g_.last = g_.otherWorker(player, g_.last);
      word() ^= 1;
      if (g_.last < 0) g_.state = States::END_OF_TURN;
      return;
    case ANTAEUS:
      word() |= 1;
      return;
    default:
      return;
  }
}

bool Referee::completeTower() {
  ++g_.completeTowerCount;
  for (int player = 1; player <= g_.numPlayers; ++player) {
    if (g_.powers[player] != GERAS) continue;
    gerasModifyPasses(player, 1);
    break;
  }
  return chronusVictory();
}

// Chronus wins with five complete towers, whoever has finished the last.
bool Referee::chronusVictory() {
  if (g_.completeTowerCount < 5) return false;
  for (int player = 1; player <= g_.numPlayers; ++player) {
    if (g_.powers[player] != CHRONUS || (g_.playerStateFlags[player] & F_LOST) || g_.gerasNeedPass(player)) continue;
    g_.winner = player;
    g_.state = States::END_OF_TURN;
    return true;
  }
  return false;
}

void Referee::gerasModifyPasses(int geras, int by) {
  if (geras < 0) return;
  uint32_t& flags = g_.playerStateFlags[geras];
  flags = (flags & ~M_COUNT) | static_cast<uint32_t>(std::clamp(g_.counter(geras) + by, 0, 31));
}

void Referee::athenaUnlock(int player) {
  uint32_t& global = g_.playerStateFlags[0];
  if (static_cast<int>(global & M_ATHENA_LOCK) == player) global &= ~M_ATHENA_LOCK;
}

// After Gaea's answer the builder of the dome goes on.
void Referee::gaeaUpdateState() {
  if (own() != GAEA || !record().present()) return;
  const int builder = GaeaOffer(record()).builder;
  record() = {};
  g_.mover = builder;
}

}  // namespace kelvarion
