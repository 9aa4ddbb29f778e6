// Generator: what gods do to other players' workers, builds and turns. Each search calls `found` for every possibility
// until it returns true, so that it both lists them and answers whether there is one.
#include "engine/rules/interference.h"

#include "engine/rules/generator.h"

namespace kelvarion {

using enum Powers;

namespace {

constexpr auto FIRST = [](auto...) { return true; };

template <class Found>
bool anyWorker(const Position& g, int player, Found found) {
  for (int man : g.pieces[player]) {
    if (man >= 0 && found(man)) return true;
  }
  return false;
}

// Every square beside one of the player's workers, as often as it is beside one: found(man, cell).
template <class Found>
bool anyNeighbour(const Position& g, int player, Found found) {
  return anyWorker(g, player, [&](int man) {
    for (int cell : onboardNeighbours[man]) {
      if (found(man, cell)) return true;
    }
    return false;
  });
}

// Nemesis swaps her two workers with two of a player none of whom is beside hers: found(other, to0, to1).
template <class Found>
bool anyNemesisSwap(const Position& g, int player, Found found) {
  const int own0 = g.pieces[player][0], own1 = g.pieces[player][1];
  if (own0 < 0 || own1 < 0) return false;
  uint32_t neighbours = 0;  // a bit a player
  anyNeighbour(g, player, [&](int, int cell) {
    if (!g.protectedCell(player, cell)) neighbours |= 1u << g.ownerAt(cell);
    return false;
  });

  // Which of hers goes where matters only when one can tell them, or the others, apart.
  auto looksAlike = [&](int a, int b) { return !((g.board[a] ^ g.board[b]) & M_WORKER_FLAGS << S_FLAGS); };
  const bool eitherWay = !looksAlike(own0, own1) || (g.playerStateFlags[player] & F_ERIS);
  for (int other = 1; other <= g.numPlayers; ++other) {
    if (other == player || (neighbours >> other & 1)) continue;
    CellList<MAX_WORKERS> workers;
    anyWorker(g, other, [&](int man) {
      if (!g.protectedCell(player, man)) workers.add(man);
      return false;
    });
    for (int i = 0; i < workers.size(); ++i) {
      for (int j = i + 1; j < workers.size(); ++j) {
        const int a = workers[i], b = workers[j];
        if (found(other, a, b)) return true;
        if ((eitherWay || !looksAlike(a, b)) && found(other, b, a)) return true;
      }
    }
  }
  return false;
}

// Sisyphus pulls the dome of a neighbouring tower onto the square that he has left. Found(cell).
template <class Found>
bool anyDomeToPull(const Position& g, int dest, Found found) {
  for (int cell : onboardNeighbours[dest]) {
    if (g.heightAt(cell) > static_cast<int>(DOME_HEIGHT) && found(cell)) return true;
  }
  return false;
}

CellList<4> freeCorners(const Position& g, int player) {
  CellList<4> corners;
  for (int corner : boardCorners) {
    if (!g.obstructedCell(player, corner)) corners.add(corner);
  }
  return corners;
}

// Neighbours that Odysseus hasn't banished yet: found(cell).
template <class Found>
bool anyToBanish(const Position& g, int player, Found found) {
  uint32_t seen = 0;
  return anyNeighbour(g, player, [&](int, int cell) {
    const uint32_t word = g.board[cell];
    const int owner = Owner(word);
    if ((seen >> cell & 1) || owner == 0 || owner == player || g.protectedCell(player, cell)) return false;
    seen |= 1u << cell;
    const bool banished = g.extendedPlayerState[player][0] >> (5 * (owner - 1) + pieceIdx(word)) & 1;
    return !banished && found(cell);
  });
}

// Theseus removes a neighbour who stands exactly two levels higher: found(cell).
template <class Found>
bool anyToRemove(const Position& g, int player, Found found) {
  return anyNeighbour(g, player, [&](int man, int cell) {
    const int owner = g.ownerAt(cell);
    return g.heightAt(man) <= 1 && g.heightAt(cell) == g.heightAt(man) + 2 && owner != 0 && owner != player &&
           !g.protectedCell(player, cell) && found(cell);
  });
}

// Medea takes the blocks away under any neighbouring worker: found(cell).
template <class Found>
bool anyBlocksToRemove(const Position& g, int player, Found found) {
  return anyNeighbour(g, player, [&](int, int cell) {
    const int height = g.heightAt(cell);
    return g.ownerAt(cell) != 0 && height >= 1 && height <= 3 && TokenOwner(g.board[cell]) != player &&
           !g.protectedCell(player, cell) && found(cell);
  });
}

}  // namespace

bool canNemesisSwap(const Position& g, int player) { return anyNemesisSwap(g, player, FIRST); }
bool canSisyphusPull(const Position& g, int dest) { return anyDomeToPull(g, dest, FIRST); }
bool canOdysseusBanish(const Position& g, int player) {
  return freeCorners(g, player).size() > 0 && anyToBanish(g, player, FIRST);
}
bool canTheseusRemove(const Position& g, int player) { return anyToRemove(g, player, FIRST); }
bool canMedeaRemove(const Position& g, int player) { return anyBlocksToRemove(g, player, FIRST); }

void Generator::nemesisSwap() {
  addPassAction();
  const int own0 = g_.pieces[player_][0], own1 = g_.pieces[player_][1];
  anyNemesisSwap(g_, player_, [&](int other, int to0, int to1) {
    const int64_t change = moveWorker(player_, own0, to0) ^ moveWorker(player_, own1, to1) ^
                           moveWorker(other, to0, own0) ^ moveWorker(other, to1, own1);
    Action& swap = add(ActionType::NEMESIS_SWAP, to0, change ^ turn_, States::END_OF_TURN);
    swap.third = to1;
    swap.from = own0;
    swap.value = own1;
    return false;
  });
}

void Generator::sisyphusPullDome() {
  addPassAction(false, States::BUILD);
  const int dest = counter(), height = g_.heightAt(dest);
  if (g_.ownerAt(dest) != 0) return;  // somebody was carried there after his step
  anyDomeToPull(g_, dest, [&](int cell) {
    const int domed = g_.heightAt(cell);
    add(ActionType::SELECT_WORKER, cell, changeHeight(dest, height, height + 4) ^ changeHeight(cell, domed, domed - 4),
        States::BUILD);
    return false;
  });
}

void Generator::odysseusBanishWorker() {
  const CellList<4> corners = freeCorners(g_, player_);
  CellList<BOARD_SIZE> candidates;
  anyToBanish(g_, player_, [&](int cell) {
    candidates.add(cell);
    return false;
  });
  for (int i = candidates.size() - 1; i >= 0; --i) {
    for (int corner : corners) addMoveAction(candidates[i], corner, true, States::MOVE_ODYSSEUS);
  }
}

void Generator::theseusRemoveWorker() {
  addPassAction();
  anyToRemove(g_, player_, [&](int cell) {
    add(ActionType::REMOVE_WORKER, cell, KEYS.mhashes[g_.ownerAt(cell)][cell] ^ turn_, States::END_OF_TURN);
    return false;
  });
}

void Generator::medeaRemoveBlocks() {
  addPassAction();
  anyBlocksToRemove(g_, player_, [&](int cell) {
    add(ActionType::REMOVE_TILE, cell, changeHeight(cell, g_.heightAt(cell), 0) ^ turn_, States::END_OF_TURN);
    return false;
  });
}

// Maniae make any one worker mad. Adonis names two: a worker of his own first, then one of his opponent. Own workers
// are worth driving mad only where somebody else may have them in hand.
void Generator::maniaeSelectWorker() {
  auto select = [&](int other, bool isPlayerChange, States next) {
    anyWorker(g_, other, [&](int man) {
      if (!g_.protectedCell(player_, man)) addSelectWorker(man, isPlayerChange, next);
      return false;
    });
  };
  const bool hasNamedOwn = g_.extendedPlayerState[player_].present();
  if (own_ == ADONIS && !hasNamedOwn) {
    addPassAction();
    return select(player_, false, States::CRAZE_WORKER);
  }
  bool ownToo = false;
  if (own_ != ADONIS) {
    addPassAction();
    ownToo = g_.numPlayers == 3;
    for (int p = 1; p <= g_.numPlayers; ++p) {
      ownToo = ownToo || g_.powers[p] == PERSEPHONE || g_.powers[p] == DIONYSUS || g_.powers[p] == ERIS;
    }
  }
  for (int other = 1; other <= g_.numPlayers; ++other) {
    if (other != player_ || ownToo) select(other, true, States::END_OF_TURN);
  }
}

// Ourea's opponents build next to his workers if they can.
void Generator::oureaActionFilter() {
  int ourea = 0;
  for (int other = 1; other <= g_.numPlayers; ++other) {
    if (other != player_ && g_.powers[other] == OUREA) ourea = other;
  }
  auto isBuild = [](const Action& action) {
    return action.type == ActionType::BUILD || action.type == ActionType::BUILD_DOME ||
           action.type == ActionType::DOUBLE_BUILD;
  };
  auto isFar = [&](const Action& action) {
    return isBuild(action) &&
           !anyWorker(g_, ourea, [&](int man) { return GEO.isAdjacent[man][static_cast<int>(action.to)]; });
  };
  const bool anyNear =
      std::any_of(list_.begin(), list_.end(), [&](const Action& a) { return isBuild(a) && !isFar(a); });
  if (anyNear) list_.resize(static_cast<int>(std::remove_if(list_.begin(), list_.end(), isFar) - list_.begin()));
}

// Gaea answers a dome with a worker on the ground beside it, then its builder goes on.
void Generator::gaeaAddWorker() {
  const GaeaOffer offer(g_.extendedPlayerState[player_]);
  const int64_t turnBack = KEYS.phashes[player_] ^ KEYS.phashes[offer.builder];
  add(ActionType::PASS, -1, turnBack, offer.next);
  for (int cell : onboardNeighbours[offer.dome]) {
    if (g_.ownerAt(cell) != 0 || g_.heightAt(cell) != 0 || g_.protectedCell(player_, cell, true, false)) continue;
    add(ActionType::PLACE_BUILDER, cell, turnBack ^ KEYS.mhashes[player_][cell], offer.next);
  }
}

uint32_t Generator::dionysusFlags(int other) const {
  return g_.playerStateFlags[other] | (flags_ & F_PERSEPHONE) | F_HERO;
}

// He takes an extra turn with an opponent's worker. Under Persephone it is one that can go up, if there is any.
void Generator::dionysusExtraTurn() {
  if (g_.gerasNeedPass(player_)) {
    addGerasPass();
  } else {
    addPassAction();
  }
  States moveState = States::MOVE_BUILDER;
  int first = 1;
  if (flags_ & F_PERSEPHONE) {
    auto canGoUp = [&](int other) {
      return other != player_ && prepareForStep(g_, other, dionysusFlags(other), States::MOVE_BUILDER).onlyUp;
    };
    while (first <= g_.numPlayers && !canGoUp(first)) ++first;
    moveState = first <= g_.numPlayers ? States::MOVE_BUILDER_UP : States::MOVE_BUILDER_NOT_UP;
    if (first > g_.numPlayers) first = 1;
  }
  for (int other = first; other <= g_.numPlayers; ++other) {
    if (other == player_) continue;
    const Steps steps(g_, player_, prepareForStep(g_, other, dionysusFlags(other), moveState, ignoreNotUp_));
    anyWorker(g_, other, [&](int man) {
      if (!g_.protectedCell(player_, man)) stepWorker(steps, man, States::BUILD);
      return false;
    });
  }
}

}  // namespace kelvarion
