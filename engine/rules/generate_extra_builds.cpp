// Generator: what a power may do in the building phase beside the ordinary builds.
#include "engine/rules/generator.h"

namespace kelvarion {

using enum Powers;

void Generator::extraBuilds() {
  const auto& workers = g_.pieces[player_];
  switch (own_) {
    case HELIOS:
      return heliosJumps();
    case CHELONE:
      return cheloneSavesBuild();
    case HERACLES:
      return heraclesBuilds();
    case HECATONCHEIRES:
      return hecatoncheiresBuilds();
    case GRAEAE_WEAKER:
      for (int worker : workers) {
        if (worker >= 0 && worker != g_.last) buildMoves(worker, true, States::END_OF_TURN);
      }
      return;
    case SELENE:
      if (workers[0] >= 0 && workers[0] != g_.last) buildMoves(workers[0], true, States::END_OF_TURN);
      return;
    case ZEUS:  // a block under his own worker
      if (const int cell = g_.last; cell >= 0 && g_.heightAt(cell) <= 2 && !g_.limusCell(player_, cell)) {
        add(ActionType::BUILD, cell, hashForBuild(cell, g_.heightAt(cell) + 1, -1) ^ turn_, States::END_OF_TURN);
      }
      return;
    case ANTAEUS:
      if (counter() != 0) addPassAction();
      return;
    default:
      return;
  }
}

// Instead of building, the male worker flies to a square next to an opponent's worker.
void Generator::heliosJumps() {
  const int man = g_.pieces[player_][1];
  if (man < 0) return;
  uint32_t seen = 0;
  for (int other = 1; other <= g_.numPlayers; ++other) {
    for (int worker : g_.pieces[other]) {
      if (other == player_ || worker < 0) continue;
      for (int cell : onboardNeighbours[worker]) {
        if (seen >> cell & 1) continue;
        seen |= 1u << cell;
        const int height = g_.heightAt(cell);
        if (height < 1 || height > 2 || g_.obstructedCell(player_, cell)) continue;
        addMoveAction(man, cell, true, States::END_OF_TURN, true);
      }
    }
  }
}

// She can pass for a coin, or for an extra turn if she has saved enough.
void Generator::cheloneSavesBuild() {
  if (counter() < CHELONE_MAX_COINS) addCheloneOption(1, States::END_OF_TURN);
  const bool canSpend = counter() >= 2 && g_.state != States::CHELONE_BUILD_AFTER_PASS;
  if (canSpend && g_.otherWorker(player_, g_.last) >= 0) addCheloneOption(-2, States::CHELONE_EXTRA_TURN);
}

void Generator::heraclesBuilds() {
  if (g_.state == States::BUILD && !(flags_ & F_HERO)) {
    add(ActionType::SPECIAL_TURN, -1, KEYS.fhashes[player_][1], States::BUILD_DOME);
  }
  if (g_.state != States::BUILD_DOME) return;
  addPassAction();
  if (const int other = g_.otherWorker(player_, g_.last); other >= 0) buildMoves(other, true, States::BUILD_DOME);
}

// His hundred arms reach two squares far, over whatever stands between.
void Generator::hecatoncheiresBuilds() {
  if (g_.last < 0) return;
  for (int between : onboardNeighbours[g_.last]) {
    const int cell = GEO.nextCell[g_.last][between];
    if (cell < 0 || g_.obstructedCell(player_, cell)) continue;
    const int height = g_.heightAt(cell);
    if (height == 3) {
      add(ActionType::BUILD_DOME, cell, hashForBuild(cell, 7, -1) ^ turn_, States::END_OF_TURN);
    } else if (!g_.limusCell(player_, cell)) {
      add(ActionType::BUILD, cell, hashForBuild(cell, height + 1, -1) ^ turn_, States::END_OF_TURN);
    }
  }
}

}  // namespace kelvarion
