// Generator: where blocks and domes may go, and how each power changes that.
#include "engine/rules/generator.h"
#include "engine/rules/interference.h"

namespace kelvarion {

using enum Powers;

// How one worker builds: the ordinary way, until its player's power has changed it.
struct Generator::BuildPlan {
  int worker;       // square of the builder
  int actor;        // the same, if the action has to name it; else -1
  States next;      // after a block
  States domeNext;  // after a dome; the same unless the power says otherwise

  std::span<const int8_t> cells;
  bool blocks = true;     // else only domes
  bool lowDomes = false;  // domes at any level
  int forbidden = -1;     // Demeter's first square
  bool noPerimeter = false;
  int64_t mod = 0;  // what else the build changes in the hash

  int aresWorker = -1;  // Ares' unmoved worker has no block beside it yet; a low one built there leads to its removal

  bool isPlain() const { return blocks && !lowDomes && forbidden < 0 && !noPerimeter && aresWorker < 0; }
};

namespace {

constexpr auto ALL_CELLS = [] {
  std::array<int8_t, BOARD_SIZE> cells{};
  for (int i = 0; i < BOARD_SIZE; ++i) cells[i] = i;
  return cells;
}();

std::span<const int8_t> spanOf(const Neighbours& cells) { return {cells.begin(), cells.end()}; }

}  // namespace

// Who builds: the worker that acted last, or, for -1, all.
void Generator::buildMoves(int worker, bool implicitWorker, States next) {
  if (worker < 0) return buildMovesOfAll(next);
  switch (own_) {
    case HERMES:
      return counter() == 0 ? buildMovesInternal(worker, implicitWorker, next) : buildMovesOfAll(next);
    case GRAEAE:  // whoever didn't move
      for (int other : g_.pieces[player_]) {
        if (other >= 0 && other != worker) buildMovesInternal(other, false, next);
      }
      return;
    case SIREN:  // after a lure, any
      return g_.ownerAt(worker) == player_ ? buildMovesInternal(worker, implicitWorker, next) : buildMovesOfAll(next);
    default:
      return buildMovesInternal(worker, implicitWorker, next);
  }
}

void Generator::buildMovesOfAll(States next) {
  for (int worker : g_.pieces[player_]) {
    if (worker >= 0) buildMovesInternal(worker, false, next);
  }
}

void Generator::buildMovesInternal(int worker, bool implicitWorker, States next) {
  if (implicitWorker && own_ == CASTOR_POLLUX && (flags_ & F_CASTOR_POLLUX_BUILT)) return castorPolluxBuilds();
  if (implicitWorker && own_ == TERPSICHORE && !(flags_ & 1)) {
    for (int other : g_.pieces[player_]) {
      if (other >= 0) buildMoves(other, false, States::BUILD);
    }
    return;
  }

  BuildPlan plan{.worker = worker,
                 .actor = implicitWorker ? -1 : worker,
                 .next = next,
                 .domeNext = next,
                 .cells = spanOf(onboardNeighbours[worker])};
  adaptToPower(plan);

  const int owner = g_.ownerAt(worker) ? g_.ownerAt(worker) : player_;
  const bool limus = plan.blocks && (g_.playerStateFlags[owner] & F_LIMUS);
  const bool watched = limus || g_.marked != 0 || (g_.playerStateFlags[0] & F_GAEA);
  if (plan.isPlain() && !watched && own_ != HEPHAESTUS) return addPlainBuilds(plan);
  for (int cell : plan.cells) {
    if ((g_.board[cell] & M_DOMED_OR_OCCUPIED) || g_.protectedCell(player_, cell)) continue;
    if (cell == plan.forbidden || (plan.noPerimeter && GEO.isPerimeter[cell])) continue;
    addBuilds(plan, cell, plan.blocks && !(limus && g_.limusCell(owner, cell)));
  }
}

// The quick road: one action a free square, a block or the dome of a finished tower.
void Generator::addPlainBuilds(const BuildPlan& plan) {
  constexpr std::array<int8_t, 8> RAISED{1, 2, 3, 7, 7, 7, 7, 7};
  const uint32_t free = ~(g_.occupied | g_.heightBits[2]);
  const int64_t base = g_.hash ^ plan.mod ^ (plan.actor < 0 ? 0 : KEYS.mhashes[player_][plan.actor]);
  const int64_t afterBlock = plan.next == States::END_OF_TURN ? base ^ turn_ : base;
  const int64_t afterDome = plan.domeNext == States::END_OF_TURN ? base ^ turn_ : base;
  Action build;
  build.third = plan.actor;
  list_.reserve(static_cast<int>(plan.cells.size()));
  for (int cell : plan.cells) {
    const int height = g_.heightAt(cell);
    const bool dome = height == 3;
    build.type = dome ? ActionType::BUILD_DOME : ActionType::BUILD;
    build.nextState = dome ? plan.domeNext : plan.next;
    build.to = cell;
    build.hash = (dome ? afterDome : afterBlock) ^ changeHeight(cell, height, RAISED[height]);
    list_.addIf(free >> cell & 1, build);
  }
}

// The actions on one free square, in their order: block, double block, dome.
void Generator::addBuilds(const BuildPlan& plan, int cell, bool blockAllowed) {
  const int height = g_.heightAt(cell);
  if (height == 3) {
    if (!(Flags(g_.board[plan.worker]) & BF_TRAGIC)) addDome(plan, cell);
    return;
  }
  if (blockAllowed) {
    const int64_t turn = plan.next == States::END_OF_TURN ? turn_ : 0;
    const bool byAres = plan.aresWorker >= 0 && height < 2 && GEO.isAdjacent[cell][plan.aresWorker];
    add(ActionType::BUILD, cell, hashForBuild(cell, height + 1, plan.actor) ^ plan.mod ^ turn,
        byAres ? States::ARES_REMOVE_BLOCK : plan.next)
        .third = plan.actor;
    if (own_ == HEPHAESTUS && height < 2) {
      add(ActionType::DOUBLE_BUILD, cell, hashForBuild(cell, height + 2, plan.actor) ^ turn, plan.next);
    }
  }
  if (plan.lowDomes) addDome(plan, cell);
}

// While Gaea has workers in reserve, a dome is answered by her before the turn goes on.
void Generator::addDome(const BuildPlan& plan, int cell) {
  bool isPlayerChange = plan.domeNext == States::END_OF_TURN;
  if (g_.playerStateFlags[0] & F_GAEA) isPlayerChange = own_ != GAEA || counter() == power(GAEA).count;
  add(ActionType::BUILD_DOME, cell,
      hashForBuild(cell, g_.heightAt(cell) + 4, plan.actor) ^ plan.mod ^ (isPlayerChange ? turn_ : 0), plan.domeNext)
      .third = plan.actor;
}

// What a build changes in the hash: the height, the token that it buries, and, if the action names it, the builder.
int64_t Generator::hashForBuild(int cell, int height, int asWorker) const {
  const uint32_t word = g_.board[cell];
  int64_t change = changeHeight(cell, Height(word), height);
  if (asWorker >= 0) change ^= KEYS.mhashes[player_][asWorker];
  if (const uint32_t token = Flags(word) & M_TOKEN_INFO; token != 0) change ^= KEYS.thashes[token][cell];
  return change;
}

void Generator::adaptToPower(BuildPlan& plan) {
  const int n = counter();
  const bool buildingDomes = g_.state == States::BUILD_DOME;
  auto leadTo = [&](States next, bool condition = true) {
    if (condition) plan.next = plan.domeNext = next;
  };
  auto domesOnly = [&](States next) {
    plan.blocks = false;
    plan.lowDomes = true;
    plan.domeNext = next;
  };

  switch (own_) {
    case ATLAS:
      plan.lowDomes = true;
      return;
    case URANIA:
      plan.cells = spanOf(uraniaNeighbours[plan.worker]);
      return;
    case GRAEAE_WEAKER:
      plan.blocks = plan.worker == g_.last;
      return;
    case SELENE:
      if (plan.worker != g_.pieces[player_][0]) return;
      plan.lowDomes = true;
      plan.blocks = plan.worker == g_.last;
      return;
    case MEDUSA:
      plan.mod = medusaPetrifications();
      return;

    // Several builds in a turn
    case DEMETER:
    case HESTIA:  // the counter holds the first build
      if (n == OFF_BOARD) return leadTo(States::BUILD);
      addPassAction();
      plan.forbidden = own_ == DEMETER ? n : -1;
      plan.noPerimeter = own_ == HESTIA;
      return;
    case POSEIDON:
      if (n == 4) {
        const int other = g_.otherWorker(player_, plan.worker);
        return leadTo(States::BUILD, other >= 0 && g_.heightAt(other) == 0);
      }
      addPassAction();
      return leadTo(States::BUILD, n != 1);
    case MORPHEUS:
      addPassAction();
      return leadTo(States::BUILD, n >= 2);
    case ANTAEUS:
      return leadTo(States::BUILD, n == 0 && g_.heightAt(plan.worker) == 0);

    // Domes at any level, for Polyphemus and Asteria anywhere
    case POLYPHEMUS:
    case ASTERIA:
      leadTo(States::BUILD_DOME, own_ == ASTERIA ? n & 1 : !(flags_ & F_HERO));
      if (!buildingDomes) return;
      addPassAction();
      plan.cells = ALL_CELLS;
      return domesOnly(own_ == ASTERIA || n != 0 ? States::END_OF_TURN : plan.next);
    case HERACLES:
      if (buildingDomes) domesOnly(States::BUILD_DOME);
      return;

    default:
      return adaptNextPhase(plan);
  }
}

// Powers that have something to do after an ordinary build.
void Generator::adaptNextPhase(BuildPlan& plan) const {
  const int n = counter();
  const bool heroic = !(flags_ & F_HERO);  // the once-per-game power is still there
  auto leadTo = [&](States next, bool condition = true) {
    if (condition) plan.next = plan.domeNext = next;
  };

  switch (own_) {
    case KHIONE:
      plan.next = States::KHIONE_PLACE;
      return;
    case MNEMOSYNE:
      plan.next = States::MNEMOSYNE_BUILD_TOKEN;
      return;
    case DIONYSUS:
      plan.domeNext = States::DIONYSUS_EXTRA_TURN;
      return;
    case CHARYBDIS:
      return leadTo(States::CHARYBDIS_PLACE);
    case OCEANUS:
      return leadTo(States::OCEANUS_PLACE);
    case EUROPA_TALUS:
      return leadTo(States::MOVE_TALUS);
    case CARYATIDS:  // with his worker on them
      return leadTo(States::MOVE_CARYATIDS, TokenOwner(g_.board[n]) == player_ && g_.ownerAt(n) == player_);
    case CARYATIDS2:  // with nobody on them
      return leadTo(States::MOVE_CARYATIDS, TokenOwner(g_.board[n]) == player_ && g_.ownerAt(n) == 0);
    case AEOLUS_OLD:
    case AEOLUS:
    case AEOLUS_TURN:
      return leadTo(States::MOVE_WIND);
    case EPIMETHEUS:
      return leadTo(States::MOVE_BUILDER_NOT_UP);
    case MANIAE:
    case ADONIS:
      return leadTo(States::CRAZE_WORKER, heroic);
    case MEDEA:
      return leadTo(States::MEDEA_REMOVE_BLOCK, heroic && canMedeaRemove(g_, player_));
    case THESEUS:
      return leadTo(States::REMOVE_WORKER, heroic && canTheseusRemove(g_, player_));
    case NEMESIS:
      return leadTo(States::NEMESIS_SWAP, canNemesisSwap(g_, player_));
    case ARES:
      return adaptToAres(plan);
    case ARION:
      return leadTo(States::ARION_EXTRA_TURN, n == 3 && g_.otherWorker(player_, g_.last) >= 0);
    case CHELONE:
      return leadTo(States::CHELONE_CHOICE,
                    n >= 3 && g_.state == States::BUILD && g_.otherWorker(player_, g_.last) >= 0);
    default:
      return;
  }
}

// After the build, Ares' unmoved worker may take away a block beside it.
void Generator::adaptToAres(BuildPlan& plan) const {
  const int worker = g_.otherWorker(player_, plan.worker);
  if (worker < 0) return;
  const auto& around = onboardNeighbours[worker];
  if (std::any_of(around.begin(), around.end(), [&](int cell) { return isRemovableBlock(cell); })) {
    plan.next = plan.domeNext = States::ARES_REMOVE_BLOCK;
  } else if (!(g_.playerStateFlags[0] & F_GAEA)) {
    plan.aresWorker = worker;
  }
}

bool Generator::isRemovableBlock(int cell) const {
  const int height = g_.heightAt(cell);
  return height >= 1 && height <= 3 && g_.ownerAt(cell) == 0 && !g_.protectedCell(player_, cell);
}

void Generator::removeBlockMoves(int worker) {
  addPassAction();
  if (worker < 0) return;
  for (int cell : onboardNeighbours[worker]) {
    if (!isRemovableBlock(cell)) continue;
    const int height = g_.heightAt(cell);
    add(ActionType::REMOVE_TILE, cell, changeHeight(cell, height, height - 1) ^ turn_, States::END_OF_TURN);
  }
}

// The twins each build once.
void Generator::castorPolluxBuilds() {
  CellList<MAX_WORKERS> unbuilt;
  for (int i = 0; i < MAX_WORKERS; ++i) {
    const int worker = g_.pieces[player_][i];
    if (worker >= 0 && !(flags_ >> i & 1)) unbuilt.add(worker);
  }
  for (int worker : unbuilt) buildMoves(worker, false, unbuilt.size() == 1 ? States::END_OF_TURN : States::BUILD);
  if (unbuilt.size() == 0) addPassAction();
}

// At the end of the turn Medusa turns lower neighbours to stone: each leaves its square, which rises by a block.
int64_t Generator::medusaPetrifications() const {
  int64_t change = 0;
  for (int cell : g_.petrified(player_)) {
    const int height = g_.heightAt(cell);
    change ^= changeHeight(cell, height, height + 1) ^ KEYS.mhashes[g_.ownerAt(cell)][cell];
  }
  return change;
}

}  // namespace kelvarion
