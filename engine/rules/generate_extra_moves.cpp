// Generator: what a power may do in the moving phase beside the ordinary steps.
#include "engine/rules/generator.h"
#include "engine/rules/special_moves.h"

namespace kelvarion {

using enum Powers;

void Generator::extraMoves(const Steps& steps) {
  const bool heroic = !(flags_ & F_HERO);  // the once-per-game power is still there
  switch (own_) {
    case IRIS:
      anyJump(steps, [&](int man, int target) {
        addMoveAction(man, target, false, States::BUILD);
        return false;
      });
      return;
    case PYGMALION_GALATEA:
      return pygmalionSwaps(upOrAny(steps));
    case CHELONE:
      if (!steps.rules.onlyUp && counter() < CHELONE_MAX_COINS) addCheloneOption(1, States::CHELONE_BUILD_AFTER_PASS);
      return;
    case EPIMETHEUS:
      if (g_.state == States::MOVE_BUILDER_NOT_UP) addPassAction();
      return;
    case ODYSSEUS:
      if (g_.state == States::MOVE_ODYSSEUS) odysseusBanishWorker();
      return;
    case APOLLO:
      return apolloSwaps(steps);
    case MINOTAUR:
      return minotaurPushes(steps);
    case SISYPHUS:
      return sisyphusPushes(steps);
    case CHARON:
      if (!(counter() & 1)) charonFerries(steps);
      return;
    case SIREN:
      return sirenLures(steps);
    case JASON:
      if (heroic) jasonPlaces();
      return;
    case ACHILLES:
      if (heroic) buildMovesOfAll(afterAchillesBuilds(steps));
      return;
    case PANDORA:
      if (heroic) pandoraOpens();
      return;
    case PROMETHEUS:
      if (g_.state == States::MOVE_BUILDER_NOT_UP || steps.rules.onlyUp) return;
      return buildMovesOfAll(States::MOVE_BUILDER_NOT_UP);
    case CASTOR_POLLUX:
      if (!(flags_ & 7) && !steps.rules.onlyUp) castorPolluxBuilds();
      return;
    case HERMES:
      return hermesMoves(steps);
    case ERIS:
      return erisMoves(upOrAny(steps));
    default:
      return;
  }
}

States Generator::upOrAny(const Steps& steps) const {
  return steps.rules.onlyUp ? States::MOVE_BUILDER_UP : States::MOVE_BUILDER;
}

// Instead of a move, the worker takes the place of a complete tower, which shrinks to one block. A dome rises where it
// stood.
void Generator::pygmalionSwaps(States next) {
  if (g_.last >= 0) return;
  for (int tower = 0; tower < BOARD_SIZE; ++tower) {
    if (g_.heightAt(tower) != static_cast<int>(COMPLETE_TOWER_HEIGHT)) continue;
    for (int man : g_.pieces[player_]) {
      if (man < 0) continue;
      const int height = g_.heightAt(man);
      const uint32_t token = Flags(g_.board[man]) & M_TOKEN_INFO;
      const int64_t change = changeHeight(tower, COMPLETE_TOWER_HEIGHT, 1) ^ changeHeight(man, height, height + 4) ^
                             moveWorker(player_, man, tower) ^ KEYS.thashes[token][man] ^ KEYS.thashes[0][man];
      add(ActionType::SWAP, tower, change, next).from = man;
    }
  }
}

void Generator::apolloSwaps(const Steps& steps) {
  anyAttack(steps, [&](int man, int target) {
    Action swap;
    swap.type = swap.base = ActionType::SWAP;
    swap.from = man;
    swap.to = target;
    swap.nextState = advanceState(g_.state);
    swap.hash = g_.hash ^ moveWorker(player_, man, target) ^ moveWorker(g_.ownerAt(target), target, man);
    addWithFollowUps(swap);
    return false;
  });
}

void Generator::minotaurPushes(const Steps& steps) {
  anyPush(steps, [&](int man, int target, int behind) {
    Action push;
    push.type = push.base = ActionType::PUSH;
    push.from = man;
    push.to = target;
    push.third = behind;
    push.nextState = advanceState(g_.state);
    push.hash = g_.hash ^ moveWorker(player_, man, target) ^ moveWorker(g_.ownerAt(target), target, behind);
    addWithFollowUps(push);
    return false;
  });
}

// He rolls a dome ahead of him, off whatever it stands on. No height stops him.
void Generator::sisyphusPushes(const Steps& steps) {
  for (int man : g_.pieces[player_]) {
    if (man < 0) continue;
    for (int target : steps.moveTopology(man)) {
      const int behind = GEO.nextCell[man][target], height = g_.heightAt(target);
      if (behind < 0 || height < 5 || g_.obstructedCell(player_, behind)) continue;
      const int below = g_.heightAt(behind);
      const int64_t change = moveWorker(player_, man, target) ^ changeHeight(target, height, height - 4) ^
                             changeHeight(behind, below, below + 4);
      Action& push = add(ActionType::SISYPHUS_PUSH, target, change, advanceState(g_.state));
      push.from = man;
      push.third = behind;
    }
  }
}

// When he has to go up, the passenger must make room one level up. But if there are other ways up already, any ferry
// is fine: he can still go up after it.
void Generator::charonFerries(const Steps& steps) {
  const bool anyPassenger = !steps.rules.onlyUp || !list_.empty();
  anyFerry(steps, [&](int man, int passenger, int landing) {
    if (anyPassenger || g_.heightAt(passenger) == g_.heightAt(man) + 1) {
      addMoveAction(passenger, landing, true, upOrAny(steps));
    }
    return false;
  });
}

// The song draws each opponent's worker one square in the direction chosen before play, each once a turn.
void Generator::sirenLures(const Steps& steps) {
  if (g_.last < 0 && steps.rules.onlyUp) return;
  if (counter() >= 8) return;
  for (int other = 1; other <= g_.numPlayers; ++other) {
    if (other == player_) continue;
    const int lured = g_.extendedPlayerState[player_][other - 1];
    for (int i = 0; i < MAX_WORKERS; ++i) {
      const int man = g_.pieces[other][i];
      if (man < 0 || (lured >> i & 1)) continue;
      const int dest = GEO.nextCellInDirection[counter()][man];
      if (dest < 0 || g_.protectedCell(player_, man, false, false) || g_.isObstructed(player_, dest)) continue;
      addMoveAction(man, dest, true, States::MOVE_BUILDER);
    }
  }
  if (g_.last >= 0) buildMoves(-1, true, States::END_OF_TURN);
}

void Generator::jasonPlaces() {
  for (int cell : GEO.onPerimeter) {
    if (g_.ownerAt(cell) != 0 || g_.heightAt(cell) != 0 || g_.protectedCell(player_, cell, true, false)) continue;
    add(ActionType::PLACE_BUILDER, cell, KEYS.mhashes[player_][cell] ^ turn_, States::MOVE_BUILDER);
  }
}

// Under Persephone, a build may raise the way up that she then demands.
States Generator::afterAchillesBuilds(const Steps& steps) const {
  if (steps.rules.onlyUp) return States::MOVE_BUILDER_UP;
  if (!(flags_ & F_PERSEPHONE)) return States::MOVE_BUILDER;
  for (int man : g_.pieces[player_]) {
    if (man < 0) continue;
    for (int cell : onboardNeighbours[man]) {
      if (g_.ownerAt(cell) == 0 && g_.heightAt(cell) == g_.heightAt(man)) return States::MOVE_BUILDER_UP;
    }
  }
  return States::MOVE_BUILDER;
}

// Every tower without a worker of hers loses its top.
void Generator::pandoraOpens() {
  int64_t change = KEYS.fhashes[player_][0];
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    const int height = g_.heightAt(cell);
    if (height == 0 || height == 4 || g_.ownerAt(cell) == player_ || g_.protectedCell(player_, cell)) continue;
    change ^= changeHeight(cell, height, height > 4 ? height - 4 : height - 1);
  }
  add(ActionType::PANDORA_OPEN, -1, change, States::MOVE_BUILDER);
}

// He walks on his level (the ordinary steps), or takes a single step up or down, or stays where he is.
void Generator::hermesMoves(const Steps& steps) {
  if (g_.state != States::MOVE_BUILDER_HERMES) {
    if (g_.workerOutOfPosition != 0 || g_.failedAdonis(player_)) return addResign();
    return addPassAction(false, States::BUILD);
  }
  for (int man : g_.pieces[player_]) {
    if (man < 0) continue;
    for (int to : steps.moveTopology(man)) {
      if (g_.heightAt(to) != g_.heightAt(man) && steps.canStep(man, to, true)) {
        addMoveAction(man, to, false, States::BUILD);
      }
    }
  }
  if (!steps.rules.onlyUp) addPassAction(false, States::BUILD);
}

// She moves an opponent's worker, bound by what binds that opponent.
void Generator::erisMoves(States moveState) {
  for (int other = 1; other <= g_.numPlayers; ++other) {
    if (other == player_) continue;
    const Steps steps(g_, player_, prepareForStep(g_, other, dionysusFlags(other), moveState, ignoreNotUp_));
    for (int man : playerPieces(g_, player_, other)) {
      if (man >= 0 && !g_.protectedCell(player_, man)) stepWorker(steps, man, States::BUILD);
    }
  }
}

}  // namespace kelvarion
