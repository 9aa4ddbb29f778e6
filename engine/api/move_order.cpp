// Which actions to try first, and when there is only one worth trying.
#include <algorithm>
#include <utility>

#include "engine/api/heuristics.h"

namespace kelvarion {

using enum Powers;

namespace {

// Against these Siren sets her arrow one way, against all others the other way.
constexpr Powers SIREN_S_POWERS[] = {AEOLUS,    ASTERIA,    ATLAS,   BELLEROPHON, CHARYBDIS, EPIMETHEUS, HARPIES,
                                     HIPPOLYTA, HYPNUS,     JASON,   MEDUSA,      MINOTAUR,  PERSEPHONE, POLYPHEMUS,
                                     POSEIDON,  PROMETHEUS, PROTEUS, TERPSICHORE, THESEUS,   URANIA};

int firstOf(const ActionList& actions, auto... types) {
  for (int i = 0; i < actions.size(); ++i) {
    if (((actions[i].type == types) || ...)) return i;
  }
  return -1;
}

// The one action to consider in this position, or -1.
int forcedChoice(KelvarionGame& game) {
  using enum ActionType;
  const int mover = game.mover;
  const Powers own = game.powers[mover];
  const Powers opponent = game.numPlayers == 2 ? game.powers[3 - mover] : MAN;

  switch (game.state) {
    case States::SETUP:
      if (own != SIREN) return -1;
      return std::ranges::count(SIREN_S_POWERS, opponent) ? 5 : 6;
    case States::BUILD_DOME:  // too early for Polyphemus to throw
      if (game.historyCount() > 9 || own != POLYPHEMUS || opponent == TERPSICHORE) return -1;
      return firstOf(game.generateActions(), PASS);
    case States::MOVE_BUILDER_LEVEL: {  // further level steps lead nowhere
      const int steps = game.counter(mover);
      const bool bothStand = game.pieces[mover][0] >= 0 && game.pieces[mover][1] >= 0;
      const bool bound = game.playerStateFlags[mover] & (F_APHRODITE | F_ERIS);
      if (bothStand && (steps < 2 || bound) && steps < HERMES_LIMIT) return -1;
      return firstOf(game.generateActions(), PASS, RESIGN);
    }
    default:
      return -1;
  }
}

// Puts the most promising actions in front and the least promising ones at the end.
void sortByPromise(const KelvarionGame& game, const ActionList& actions, int wanted, MoveOrder& order) {
  int front = 0, last = order.size() - 1;
  for (int i = 0; i <= last && front < wanted; ++i) {
    const Action& action = actions[order[i]];
    auto toFront = [&] { std::swap(order[i], order[front++]); };
    auto toEnd = [&] { std::swap(order[i], order[last--]); };
    // Somebody's worker next to the square that stands no higher than this.
    auto neighbour = [&](bool own, int height) {
      return std::ranges::any_of(onboardNeighbours[action.to], [&](int cell) {
        const int owner = game.ownerAt(cell);
        return owner != 0 && (owner == game.mover) == own && game.heightAt(cell) <= height;
      });
    };
    const int height = action.to >= 0 ? game.heightAt(action.to) : 0;

    switch (action.type) {
      case ActionType::STEP:
        if (height == 3) {
          toFront();
        } else if (height < game.heightAt(action.from)) {
          toEnd();
        }
        break;
      case ActionType::PASS:
        toEnd();
        break;
      case ActionType::BUILD:
        if (front != i && neighbour(true, height) && !neighbour(false, height)) toFront();
        break;
      case ActionType::BUILD_DOME:
        if (front == i) break;
        if (neighbour(false, height - 1)) {
          toFront();
        } else {
          toEnd();
        }
        break;
      case ActionType::PLACE_BUILDER:
        if (front != i && !GEO.isPerimeter[action.to] && !neighbour(true, 7)) toFront();
        break;
      default:
        toFront();
    }
  }
}

}  // namespace

MoveOrder KelvarionHeuristics::recommendedMoveOrder(KelvarionGame& game, orvu::Random& random) const {
  MoveOrder order;
  const int count = game.numActions();
  const int only = count == 1 ? 0 : forcedChoice(game);
  if (only >= 0 && only < count) {
    order.add(only);
    return order;
  }
  for (int i = 0; i < count; ++i) {
    const int j = random.next(i + 1);
    order.add(i);
    std::swap(order[i], order[j]);
  }
  const bool sorts =
      game.state == States::ADD_BUILDER || game.state == States::MOVE_BUILDER || game.state == States::BUILD;
  if (enableMoveOrdering && sorts) sortByPromise(game, game.generateActions(), goodMoveCount, order);
  return order;
}

}  // namespace kelvarion
