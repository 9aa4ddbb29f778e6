/*
 * Lists what the player to move may do in a position, or just counts it. The phase of the current
 * state decides which candidates go into the shared list_; pruning then drops those that fail an
 * obligation, and resigning stands in when nothing remains. Actions made by add() carry the hash
 * of the position they lead to, got by XORing key changes into the present hash. Order matters:
 * ordinary steps and builds go in before a power's extras, which may look at the list so far.
 */
#include <bit>

#include "engine/rules/generator.h"
#include "engine/rules/oracle.h"
#include "engine/rules/persephone.h"
#include "engine/rules/walk.h"

namespace kelvarion {

using enum Powers;

// turn_ takes the mover's key out of the hash and puts the next player's in, so one XOR hands the
// turn over. Members are initialized in declaration order, so the class must declare player_ ahead
// of own_, flags_ and turn_.
Generator::Generator(const Position& position, ActionList& list, bool ignoreNotUp)
    : g_(position),
      list_(list),
      ignoreNotUp_(ignoreNotUp),
      player_(position.mover),
      own_(position.powers[player_]),
      flags_(position.playerStateFlags[player_]),
      turn_(KEYS.phashes[player_] ^ KEYS.phashes[position.peekNextPlayer()]) {}

void Generator::generate() {
  addBasicMovements();
  pruneActions(player_, false);
  // Pruning can empty the list, so this test has to come after it.
  if (list_.empty()) addResign();
}

// On an ordinary turn the number comes from bit masks and list_ stays untouched. The floor of 1
// stands for the resignation that generate() would add.
int Generator::count() {
  if (turnIsOrdinary() && g_.state == States::BUILD) {
    // A dome adds 4 to a height, so bit 2 marks domed squares. Of 8 neighbours with two occupied
    // and another one domed, 5 remain.
    return std::max(1, std::popcount(onboardNeighbours[g_.last].bits() & ~(g_.occupied | g_.heightBits[2])));
  }
  if (turnIsOrdinary() && g_.state == States::MOVE_BUILDER) {
    const Steps steps(g_, player_, prepareForStep(g_, player_, flags_, g_.state, ignoreNotUp_));
    int count = 0;
    for (int man : g_.pieces[player_]) {
      if (man >= 0) count += std::popcount(steps.stepSquares(man, steps.moveTopology(man).bits()));
    }
    return std::max(1, count);
  }
  generate();
  return list_.size();
}

// Every step that is possible is one action, and so is a build on every free square beside the worker.
bool Generator::turnIsOrdinary() const {
  // Limus bars blocks, Ourea filters the list, Geras can add a pass and Adonis prunes, so counting
  // squares would give a wrong number.
  constexpr uint32_t CHANGES_LIST = F_LIMUS | F_OUREA | F_GERAS | F_ADONIS;
  if (g_.marked != 0 || (flags_ & CHANGES_LIST)) return false;
  switch (own_) {
    case MAN:
    case PAN:
    case ATHENA:
    case APHRODITE:
    case HADES:
    case PERSEPHONE:
    case HERA:
    case CHRONUS:
    case LIMUS:
    case HYPNUS:
    case MAENADS:
      // A build needs the worker that acted last, because count() looks up the neighbours of its
      // square; a move is ordinary only while no worker is recorded there.
      return (g_.last >= 0) == (g_.state == States::BUILD);
    default:
      return false;
  }
}

void Generator::addBasicMovements() {
  const KelvarionState& now = phase(g_.state);
  if (now.isAdd()) placeBuilder();
  if (now.isMove()) {
    const Steps steps(g_, player_, prepareForStep(g_, player_, flags_, g_.state, ignoreNotUp_));
    stepMoves(steps, now.next);
    // This must follow stepMoves: when only steps up are allowed, charonFerries takes a non-empty
    // list as proof that there is another way up.
    extraMoves(steps);
  }
  if (now.isBuild()) {
    buildMoves(g_.last, true, now.next);
    const int count = list_.size();
    extraBuilds();
    // Every action is compared with those kept before it, so this runs only when extras have
    // joined the ordinary builds.
    if (list_.size() != count) removeDuplicates();
  }
  // The filter comes before the Geras pass and the special actions, which therefore don't go
  // through it.
  if (flags_ & F_OUREA) oureaActionFilter();
  if (g_.gerasNeedPass(player_) && g_.state == g_.startState(player_)) addGerasPass();
  specialPhase();
}

void Generator::specialPhase() {
  switch (g_.state) {
    case States::GAEA_ADD_BUILDER:
      return gaeaAddWorker();
    case States::ARES_REMOVE_BLOCK:
      return removeBlockMoves(g_.otherWorker(player_, g_.last));
    case States::MEDEA_REMOVE_BLOCK:
      return medeaRemoveBlocks();
    case States::MOVE_TALUS:
      return talusMoves();
    case States::MOVE_CARYATIDS:
      return caryatidsMoves();
    case States::MOVE_WIND:
      return aeolusWind();
    case States::DIONYSUS_EXTRA_TURN:
      return dionysusExtraTurn();
    case States::CHELONE_CHOICE:
      // A build leads here only with at least 3 coins, so the counter can't fall below zero: 4
      // coins leave 1.
      addCheloneOption(-3, States::CHELONE_EXTRA_TURN);
      return addPassAction();
    case States::CASTOR_POLLUX_BUILD_OR_PASS:
      return addPassAction();
    case States::NEMESIS_SWAP:
      return nemesisSwap();
    case States::REMOVE_WORKER:
      return theseusRemoveWorker();
    case States::CRAZE_WORKER:
      return maniaeSelectWorker();
    case States::OCEANUS_PLACE:
      return oceanusPlace();
    case States::CHARYBDIS_PLACE:
      return charybdisPlaceToken();
    case States::SISYPHUS_PULL:
      return sisyphusPullDome();
    case States::SETUP:
      return g_.pieces[1][0] < 0 ? setupActionsEarly() : setupActions();
    case States::MNEMOSYNE_UNDO:
      return mnemosyneUndo();
    case States::MNEMOSYNE_WORKER_TOKEN:
      return mnemosyneWorkerToken();
    case States::MNEMOSYNE_BUILD_TOKEN:
      return mnemosyneBuildToken();
    case States::KHIONE_PLACE:
      return khionePlace();
    default:
      return;
  }
}

// Obligations that bind only where they can be met: what doesn't lead to meeting them goes.
void Generator::pruneActions(int owner, bool forcePrune) {
  if ((g_.turnNotes & TN_FILTERING) || phase(g_.state).isAdd()) return;
  const uint32_t flags = g_.playerStateFlags[owner];
  // Outside MOVE_BUILDER_HERMES, Adonis prunes nothing of Hermes; hermesMoves tests failedAdonis
  // instead before it lets him stop walking.
  const bool hermesWalksOn = g_.powers[owner] == HERMES && g_.state != States::MOVE_BUILDER_HERMES;
  if ((flags & F_ADONIS) && !hermesWalksOn) AdonisOracle(g_, owner).pruneActions(list_, forcePrune);
  if ((flags & F_PERSEPHONE) && needPersephonePruning(g_, owner)) {
    PersephoneOracle(g_, owner).pruneActions(list_, false);
  }
}

// The path must hold at least its starting square. The flags are read for owner, who need not be
// the player to move.
void Generator::walksAlong(int owner, std::span<const int> path) {
  const Steps steps(g_, owner, prepareForStep(g_, owner, g_.playerStateFlags[owner], g_.state, ignoreNotUp_));
  Walk(steps, path[0]).list(list_, States::BUILD, path);
  const bool hermesUnderOath = g_.powers[owner] == HERMES && (g_.playerStateFlags[owner] & F_ADONIS);
  if (!hermesUnderOath) pruneActions(owner, true);
}

// Two builds that leave the same position count once: the later one, in the place of the earlier one.
void Generator::removeDuplicates() {
  // Compacts in place: the write position never passes the read position. Hashes A, B, A end as
  // the second A followed by B, with kept at 2.
  int kept = 0;
  for (const Action& action : list_) {
    int place = 0;
    while (place < kept && list_[place].hash != action.hash) ++place;
    list_[place] = action;
    if (place == kept) ++kept;
  }
  list_.resize(kept);
}

// The change is XORed in as given, so a caller whose action ends the turn must include turn_
// itself.
Action& Generator::add(ActionType type, int cell, int64_t change, States next) {
  Action action;
  action.hash = g_.hash ^ change;
  action.type = type;
  action.nextState = next;
  action.to = cell;
  return list_.add(action);
}

void Generator::addPassAction(bool isPlayerChange, States next) {
  add(ActionType::PASS, -1, isPlayerChange ? turn_ : 0, next);
}

void Generator::addCheloneOption(int coins, States next) {
  add(ActionType::CHELONE_OPTIONS, -1, changeCounter(counter(), counter() + coins), next).value = coins;
}

void Generator::addSelectWorker(int man, bool isPlayerChange, States next) {
  const uint32_t word = g_.board[man];
  // The key belongs to the selected worker's owner, not to the player who chooses, so the square
  // must hold a worker.
  const int64_t chosen = KEYS.shashes[Owner(word)][pieceIdx(word)];
  add(ActionType::SELECT_WORKER, man, chosen ^ (isPlayerChange ? turn_ : 0), next);
}

// --- Setting up

void Generator::placeBuilder() {
  auto place = [&](int cell) {
    if (g_.ownerAt(cell) != 0) return;
    add(ActionType::PLACE_BUILDER, cell, KEYS.mhashes[player_][cell] ^ turn_, States::ADD_BUILDER);
  };
  const auto& workers = g_.pieces[player_];
  const uint32_t properties = power(own_).powerFlags;

  if (properties & (PF_START_PERIM | PF_START_OPPOSITE)) {
    // Stays -1 without the opposite-edge rule or before the first worker is placed; then the whole
    // perimeter is open.
    const int first = properties & PF_START_OPPOSITE ? workers[0] : -1;
    for (int cell : GEO.onPerimeter) {
      if (first < 0 || GEO.isOppositeEdge[first][cell]) place(cell);
    }
    return;
  }
  if (own_ == PROTEUS_TWO_BLOB && workers[1] >= 0) {  // the third worker goes beside the first, the fourth the second
    const int partner = workers[workers[2] < 0 ? 0 : 1];
    for (int cell : onboardNeighbours[partner]) place(cell);
    return;
  }
  for (int cell = 0; cell < BOARD_SIZE; ++cell) place(cell);
}

void Generator::setupActionsEarly() {
  if (own_ != SIREN) return addPassAction(true, States::NEXT_SETUP);
  // sirenLures later uses the chosen number as a direction index and does nothing from 8 up, so
  // the range must stay 0 to 7.
  for (int direction = 0; direction < 8; ++direction) {
    add(ActionType::DIRECTION_OPTIONS, -1, turn_ ^ KEYS.fhashes[player_][direction], States::NEXT_SETUP).value =
        direction;
  }
}

void Generator::setupActions() {
  switch (own_) {
    case DAEDALUS:
      return placeMazeMark(6, false);
    case ARIADNE:
      return placeMazeMark(4, true);
    case CARYATIDS:
    case CARYATIDS2:
      for (int cell = 0; cell < BOARD_SIZE; ++cell) {
        if (g_.ownerAt(cell) == 0 && TokenOwner(g_.board[cell]) == 0) addToken(cell, 0, States::NEXT_SETUP);
      }
      return;
    case MELPOMENE:
      return chooseTragicWorker();
    default:
      return addPassAction(true, States::NEXT_SETUP);
  }
}

void Generator::placeMazeMark(int lastMark, bool onWorkers) {
  // The player keeps the turn from mark to mark; only the last one hands it over.
  const bool isLast = counter() == lastMark;
  const States next = isLast ? States::NEXT_SETUP : States::SETUP;
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    const uint32_t word = g_.board[cell];
    if ((Flags(word) & M_MAZE) || (Owner(word) != 0 && !onWorkers)) continue;
    for (int style : {0, 1}) {
      const int64_t mark = KEYS.thashes[player_ | style << S_TOKEN_STYLE][cell];
      Action& action = add(ActionType::PLACE_TOKEN, cell, mark ^ (isLast ? turn_ : 0), next);
      action.value = style;
      action.named = true;
    }
  }
}

// Melpomene goes through her opponents, the counter telling where she is.
void Generator::chooseTragicWorker() {
  auto skipSelf = [&](int other) { return other == player_ ? other + 1 : other; };
  // With three players and Melpomene as player 3, counter 0 gives victim 1. At victim 2 the next
  // candidate, 3, is skipped to 4, which exceeds 3, so that choice is the last.
  const int victim = skipSelf(counter() < 1 ? 1 : counter());
  const bool isLast = skipSelf(victim + 1) > g_.numPlayers;
  for (int cell : g_.pieces[victim]) {
    if (cell >= 0) addSelectWorker(cell, isLast, isLast ? States::NEXT_SETUP : States::SETUP);
  }
}

}  // namespace kelvarion
