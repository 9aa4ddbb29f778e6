#include "engine/rules/referee.h"

namespace kelvarion {

using enum Powers;

void Referee::applyOneAction(const ActionList& list, const Action& action) {
  switch (action.type) {
    case ActionType::STEP:
      step(action.from, action.to, action.forced);
      break;
    case ActionType::TUNNEL_STEP:
      tunnelStep(action.from, action.to, action.workerBits, false);
      break;
    case ActionType::COMPOSITE:
      composite(list, action);
      break;
    case ActionType::SWAP:
      if (g_.ownerAt(action.to) == 0) return swapWithTower(action);
      swap(action);
      break;
    case ActionType::PUSH:
      push(action);
      break;
    case ActionType::DOUBLE_BUILD:
      raise(action.to, 2, 0);
      break;
    case ActionType::REMOVE_TILE:
      removeTile(action.to);
      break;
    case ActionType::REMOVE_WORKER:
      removeWorker(action.to);
      break;

    // These settle the phase by themselves.
    case ActionType::BUILD:
      return build(action);
    case ActionType::BUILD_DOME:
      return buildDome(action);
    case ActionType::PLACE_BUILDER:
      return placeBuilder(action);
    case ActionType::PASS:
      g_.state = action.nextState;
      return gaeaUpdateState();
    case ActionType::RESIGN:  // also ends the turn of a player who has just won by it
      if (g_.winner <= 0) lose(g_.mover);
      break;
    default:
      if (!godAction(action)) return;
  }
  g_.state = action.nextState;
}

void Referee::step(int from, int to, bool isForced) {
  const uint32_t worker = g_.board[from];
  g_.last = to;
  vacate(from);
  occupy(from, worker, to, isForced);
}

// A walk may pass through squares that are taken: the worker doesn't stay there, so it may not be the one standing on
// the square from which it goes on.
void Referee::tunnelStep(int from, int to, uint32_t workerBits, bool isForced) {
  const uint32_t word = g_.board[from];
  g_.last = to;
  if ((word & M_WORKER_BITS) == workerBits) vacate(from);
  if (!g_.isObstructedForMovement(g_.mover, to)) occupy(from, workerBits | (word & ~M_WORKER_BITS), to, isForced);
  if (own() == PERSEUS) useHeroicPower();
}

void Referee::composite(const ActionList& list, const Action& action) {
  if (action.walk >= 0) return walk(list, action, action.walk);
  switch (action.base) {
    case ActionType::SWAP:
      swap(action);
      break;
    case ActionType::PUSH:
      push(action);
      break;
    default:
      step(action.from, action.to, false);
      if (action.third < 0) break;
      step(action.third, action.from, true);  // whoever follows into the square that was left
      g_.last = action.to;
  }
  g_.state = action.nextState;
  int cell = action.to;
  for (int next : {action.carriedTo, action.slidTo}) {
    if (next < 0) continue;
    step(cell, next, true);
    cell = next;
  }
}

void Referee::walk(const ActionList& list, const Action& action, int stepIndex) {
  const WalkStep& hop = list.walkStep(stepIndex);
  if (hop.previous >= 0) walk(list, action, hop.previous);
  bool tunnel = hop.tunnel;
  auto go = [&](int from, int to, bool isForced) {
    tunnel ? tunnelStep(from, to, action.workerBits, isForced) : step(from, to, isForced);
    g_.state = action.nextState;
  };
  go(hop.from, hop.to, false);
  if (hop.carriedTo != hop.to) {
    go(hop.to, hop.carriedTo, true);
    tunnel = false;
  }
  if (hop.slidTo != hop.carriedTo) go(hop.carriedTo, hop.slidTo, true);
}

// Blocks or a dome on a square: what lay there is buried, lasting marks stay.
void Referee::raise(int cell, uint32_t by, uint32_t keep) {
  const uint32_t word = g_.board[cell];
  g_.setCell(cell, ((word & M_HEIGHT) + by) | (word & (keep | M_BUILD_KEEP_FLAGS << S_FLAGS)));
}

void Referee::build(const Action& action) {
  raise(action.to, 1, M_OWNER | M_INDEX);
  if (own() == CLIO && g_.counter(g_.mover) > 0) {
    setCounter(g_.counter(g_.mover) - 1);
    g_.setCell(action.to, g_.board[action.to] | static_cast<uint32_t>(g_.mover) << S_FLAGS);
  }
  buildUpdateState(action.third, action.to, action.nextState);
}

void Referee::buildDome(const Action& action) {
  raise(action.to, 4, 0);
  if (g_.heightAt(action.to) == static_cast<int>(COMPLETE_TOWER_HEIGHT) && completeTower()) return;
  if (g_.state == States::BUILD_DOME) {
    useHeroicPower();
    if (own() == POLYPHEMUS) setCounter(g_.counter(g_.mover) + 1);
  }
  buildUpdateState(action.third, action.to, action.nextState);
  if (g_.playerStateFlags[0] & F_GAEA) offerToGaea(action.to, action.nextState);
}

// Every Gaea player with workers in reserve may answer a dome, beginning with the one after the builder. Each offer
// remembers who has to go on after it, and in which phase.
void Referee::offerToGaea(int dome, States next) {
  const int n = g_.numPlayers, builder = g_.mover;
  for (int k = 1; k <= n; ++k) {
    const int player = (n + builder - 1 - k) % n + 1;
    if (g_.powers[player] != GAEA || g_.counter(player) == power(GAEA).count) continue;
    g_.extendedPlayerState[player] = GaeaOffer{g_.mover, next, dome}.record();
    g_.mover = player;
    g_.state = next = States::GAEA_ADD_BUILDER;
  }
}

// A worker enters the board: at the start of the game, or later through Jason or Gaea.
void Referee::placeBuilder(const Action& action) {
  const int deploy = power(own()).deploy;
  int index = 0;
  if (own() == JASON && phase(g_.state).isMove()) {
    index = deploy;
    useHeroicPower();
    g_.last = action.to;
    g_.state = action.nextState;
  } else if (own() == GAEA && record().present()) {
    index = g_.counter(g_.mover);
    setCounter(index + 1);
    if (!gaeaHasReserves()) g_.playerStateFlags[0] &= ~F_GAEA;
    g_.state = action.nextState;
  } else {
    while (g_.pieces[g_.mover].at(index) >= 0) ++index;
  }
  enter(index, action.to);
  if (index + 1 != deploy) return gaeaUpdateState();

  // The player has placed the last worker of the start; once everybody has, the game begins.
  g_.mover = g_.peekNextPlayer();
  ++g_.turnNumber;
  g_.turnNotes = 0;
  if (g_.pieces[g_.mover][0] >= 0) g_.state = advanceState(g_.state);
}

void Referee::enter(int index, int cell) {
  const bool female = index % 2 == 0 && (power(own()).powerFlags & PF_GENDERED);
  const bool hippolyta = std::find(g_.powers.begin(), g_.powers.end(), HIPPOLYTA) != g_.powers.end();
  const bool mad = hippolyta && !(index == 0 && own() == HIPPOLYTA);
  const uint32_t flags = (female ? BF_FEMALE : 0) | (mad ? BF_MAD : 0);
  g_.pieces[g_.mover][index] = cell;
  g_.setCell(cell, (g_.board[cell] & ~(M_OWNER | M_INDEX)) | value(flags, index, g_.mover, 0));
}

bool Referee::gaeaHasReserves() const {
  for (int player = 1; player <= g_.numPlayers; ++player) {
    if (g_.powers[player] == GAEA && g_.counter(player) != power(GAEA).count) return true;
  }
  return false;
}

void Referee::swap(const Action& action) {
  const int from = action.from, to = action.to;
  const uint32_t worker = g_.board[from], other = g_.board[to];
  vacate(to);
  vacate(from);
  occupy(to, other, from, true);
  occupy(from, worker, to, false);
  g_.last = action.to;
}

// Pygmalion's worker takes the place of a complete tower, of which one block remains, and leaves a dome behind.
void Referee::swapWithTower(const Action& action) {
  const int from = action.from, tower = action.to;
  const uint32_t worker = g_.board[from];
  constexpr uint32_t TRAITS = M_WORKER_FLAGS << S_FLAGS;
  const uint32_t ground = g_.board[tower] & ~(M_HEIGHT | M_OWNER | M_INDEX | TRAITS);

  g_.pieces[g_.mover][pieceIdx(worker)] = action.to;
  g_.last = action.to;
  g_.setCell(tower, ground | (worker & (M_OWNER | M_INDEX | TRAITS)) | 1);
  g_.setCell(from, ((worker & M_HEIGHT) + DOME_HEIGHT) | (worker & (BF_WIND | M_MAZE) << S_FLAGS));
  --g_.completeTowerCount;
  g_.state = action.nextState;
  if (g_.heightAt(from) == static_cast<int>(COMPLETE_TOWER_HEIGHT)) ++g_.completeTowerCount;
  chronusVictory();
}

void Referee::push(const Action& action) {
  const int from = action.from, to = action.to;
  const uint32_t worker = g_.board[from], other = g_.board[to];
  occupy(to, other, action.third, true);
  vacate(to);
  occupy(from, worker, to, false);
  vacate(from);
  g_.last = action.to;
}

void Referee::removeTile(int cell) {
  const uint32_t word = g_.board[cell];
  uint32_t height = (word & M_HEIGHT) - 1;
  if (own() == MEDEA) {
    useHeroicPower();
    height = 0;
  }
  g_.setCell(cell, height | (word & (M_OWNER | M_INDEX | M_BUILD_KEEP_FLAGS << S_FLAGS)));
}

void Referee::removeWorker(int cell) {
  const uint32_t word = g_.board[cell];
  vacate(cell);
  g_.pieces[Owner(word)][pieceIdx(word)] = -1;
  if (own() == THESEUS) useHeroicPower();
}

}  // namespace kelvarion
