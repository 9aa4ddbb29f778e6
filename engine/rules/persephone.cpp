#include "engine/rules/persephone.h"

#include <utility>

#include "engine/rules/special_moves.h"
#include "engine/rules/walk.h"

namespace kelvarion {

using enum Powers;

namespace {

using Workers = std::array<int8_t, MAX_WORKERS>;

bool leadsUp(const Position& g, int from, int to) { return g.heightAt(to) > g.heightAt(from); }

bool canStepUpSingle(const Steps& steps, const Workers& workers) {
  for (int man : workers) {
    if (man < 0) continue;
    for (int to : steps.moveTopology(man)) {
      if (leadsUp(steps.position(), man, to) && steps.stepDest(man, to, {.beHeroic = false}) >= 0) return true;
    }
  }
  return false;
}

bool erisCanStepUp(const Steps& steps) {
  const Position& g = steps.position();
  if (canStepUpSingle(steps, g.pieces[steps.player()])) return true;
  for (int other = 1; other <= g.numPlayers; ++other) {
    if (other != steps.player() && canStepUpSingle(steps, playerPieces(g, steps.player(), other))) return true;
  }
  return false;
}

// A once-per-game walk is never forced: only its first step obliges, the others oblige once the walk is chosen.
bool canStepUpMulti(const Steps& steps, StepRules& rules) {
  const Position& g = steps.position();
  const bool heroic = power(g.powers[steps.player()]).flags & F_HERO;
  for (int man : g.pieces[steps.player()]) {
    const int firstStepUp = man < 0 ? 0 : Walk(steps, man).firstStepUp();
    if (firstStepUp == 0) continue;
    if (!heroic) return true;
    rules.onlyUpHeroic = true;
    if (firstStepUp == 1) return true;
  }
  return false;
}

// Both workers move: the higher one leaves, and the lower one steps up into its square.
bool canFollowUp(const Steps& steps, StepRules& rules) {
  const Position& g = steps.position();
  int low = g.pieces[steps.player()][0], high = g.pieces[steps.player()][1];
  if (low < 0 || high < 0 || !GEO.isAdjacent[low][high]) return false;
  if (g.heightAt(low) > g.heightAt(high)) std::swap(low, high);
  if (g.heightAt(high) != g.heightAt(low) + 1 || !steps.canStep(low, high, false)) return false;
  for (int to : steps.moveTopology(high)) {
    if (!steps.canStep(high, to, true)) continue;
    rules.leader = high;
    return true;
  }
  return false;
}

}  // namespace

bool canStepUp(const Position& g, int player, StepRules& rules) {
  const Steps steps(g, player, rules);
  const int counter = g.counter(player);
  auto single = [&] { return canStepUpSingle(steps, g.pieces[player]); };
  auto up = [&](int man, int target, auto...) { return leadsUp(g, man, target); };

  switch (g.powers[player]) {
    case IRIS:
      return single() || anyJump(steps, up);
    case APOLLO:
      return single() || anyAttack(steps, up);
    case MINOTAUR:
      return single() || anyPush(steps, up);
    case CHARON:  // the ferried worker makes room one level up
      return !(counter & 1) && (single() || anyFerry(steps, [&](int man, int passenger, int) {
                                  return g.heightAt(passenger) == g.heightAt(man) + 1 &&
                                         steps.canStep(man, passenger, false);
                                }));
    case CASTOR_POLLUX:
    case TERPSICHORE:
      return counter == 0 && (single() || canFollowUp(steps, rules));
    case HERMES:
      return counter == 0 && single();
    case DIONYSUS:
      return single();
    case ERIS:
      return erisCanStepUp(steps);
    case PERSEPHONE:  // her worker in the hand of Eris
      if ((g.playerStateFlags[player] & F_ERIS) && g.powers[g.mover] == ERIS) {
        return erisCanStepUp(Steps(g, g.mover, rules));
      }
      return single();
    default:
      if (needPersephonePruning(g, player)) return false;
      return g.numMoves(player) >= 2 ? canStepUpMulti(steps, rules) : single();
  }
}

bool needPersephonePruning(const Position& g, int player) {
  const KelvarionPowers& own = power(g.powers[player]);
  if (own.enumValue == ODYSSEUS) return g.state == States::MOVE_ODYSSEUS;
  const bool usedUp = (own.flags & F_HERO) && (g.playerStateFlags[player] & F_HERO);
  return (own.powerFlags & PF_PERSEPHONE_FILTER) && !usedUp;
}

StepRules prepareForStep(const Position& g, int player, uint32_t flags, States moveState, bool ignoreNotUp) {
  const int athena = static_cast<int>(g.playerStateFlags[0] & M_ATHENA_LOCK);
  const bool locked = athena != 0 && athena != player;
  const bool levelOnly = moveState == States::MOVE_BUILDER_LEVEL;

  StepRules rules;
  rules.stepNotDown = (flags & F_HADES) || levelOnly;
  rules.stepNotUp = !ignoreNotUp && (locked || levelOnly || moveState == States::MOVE_BUILDER_NOT_UP);
  rules.bellerophonStepPossible = g.powers[player] == BELLEROPHON && !(flags & F_HERO);
  rules.stepAffectedByAphrodite = flags & F_APHRODITE;
  rules.stepAffectedByHypnus = flags & F_HYPNUS;
  rules.onlyUp = moveState == States::MOVE_BUILDER_UP ||
                 ((flags & F_PERSEPHONE) && !rules.stepNotUp && canStepUp(g, player, rules));
  return rules;
}

}  // namespace kelvarion
