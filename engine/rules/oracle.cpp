#include "engine/rules/oracle.h"

#include <vector>

#include "engine/rules/generator.h"
#include "engine/rules/referee.h"
#include "engine/rules/steps.h"

namespace kelvarion {

using enum Powers;

namespace {

constexpr int HERMES_HORIZON = 6;  // actions: he may go on without end

// What the rest of the turn depends on.
uint64_t digest(const Position& g) {
  uint64_t sum = 0;
  auto add = [&](uint64_t value) {
    sum = (sum ^ value) * 0x9E3779B97F4A7C15;
    sum ^= sum >> 32;
  };
  for (uint32_t word : g.board) add(word);
  for (uint32_t word : g.playerStateFlags) add(word);
  for (const PowerRecord& record : g.extendedPlayerState) {
    for (int16_t entry : record.values) add(static_cast<uint16_t>(entry));
  }
  add(static_cast<uint64_t>(g.state) << 32 | static_cast<uint64_t>(g.workerOutOfPosition) << 24 |
      static_cast<uint64_t>(g.turnNotes) << 16 | static_cast<uint64_t>(static_cast<uint8_t>(g.last)) << 8 |
      static_cast<uint64_t>(g.mover));
  add(static_cast<uint64_t>(g.histCount));
  return sum;
}

}  // namespace

KelvarionOracle::KelvarionOracle(const Position& position, int player)
    : initialState_(position),
      player_(player),
      own_(position.powers[player]),
      heroicActionUsed_(position.playerStateFlags[player] & F_HERO) {}

OracleResult KelvarionOracle::runOracle() {
  Position start = initialState_;
  configureFirstState(start);
  start.turnNotes |= TN_FILTERING;
  return searchAll(start, getDepth());
}

void KelvarionOracle::pruneActions(ActionList& list, bool forcePrune) {
  const OracleDepth depth = remainingDepth();
  if ((initialState_.turnNotes & TN_FILTERING) || depth == NONE) return;
  Position start = initialState_;
  start.turnNotes |= TN_FILTERING;

  bool anyYes = false;
  std::vector<Action> keep, resign, no;
  for (int i = 0; i < list.size(); ++i) {
    const OracleResult result = search(start, list, i, i + 1, depth);
    anyYes = anyYes || result == OracleResult::YES;
    if (result == OracleResult::YES || result == OracleResult::IF_HEROIC) keep.push_back(list[i]);
    if (result == OracleResult::NO) (list[i].type == ActionType::RESIGN ? resign : no).push_back(list[i]);
  }
  if (keep.empty() && !forcePrune) return;

  list.resize(0);
  const bool mayDecline = !anyYes && !keep.empty() && nonHeroicNoOkay();
  for (const Action& action : keep) list.add(action);
  for (const Action& action : resign) list.add(action);
  for (const Action& action : no) {
    if (mayDecline) list.add(action);
  }
}

OracleResult KelvarionOracle::searchAll(const Position& present, OracleDepth depth) {
  if (depth == NONE) return OracleResult::NO;
  if (const auto answer = answerAtOnce(present, depth)) return *answer;
  if (own_ == HERMES && present.histCount - initialState_.histCount >= HERMES_HORIZON) return OracleResult::NO;
  const bool wholeTurn = depth >= ONE_MOVE;
  const uint64_t key = wholeTurn ? digest(present) : 0;
  if (const auto known = visited_.find(key); wholeTurn && known != visited_.end()) return known->second;

  ActionList list;
  Generator(present, list).generate();
  const OracleResult result = search(present, list, 0, list.size(), depth);
  if (wholeTurn) visited_.emplace(key, result);
  return result;
}

// Does one of these actions, and whatever may follow, reach the goal?
OracleResult KelvarionOracle::search(const Position& present, const ActionList& list, int first, int last,
                                     OracleDepth depth) {
  const bool wholeTurn = depth == ONE_MOVE || depth == END_OF_TURN;
  const OracleDepth next = depth == UP_TO_THREE ? UP_TO_TWO : depth <= EXACTLY_TWO ? ONE : depth;
  bool heroic = false, heroicSeen = false;

  for (int i = first; i < last; ++i) {
    if (list[i].type == ActionType::RESIGN) continue;
    Position after = present;
    Referee(after).applyAction(list, list[i]);
    ++after.histCount;

    const bool reached = goalAchieved(after);
    bool goOn = turnGoesOn(present, after, list[i], depth);
    bool counts = reached;
    if (goOn) {
      if (depth == END_OF_TURN_PRUNABLE) {
        goOn = reached;  // only what meets the goal already is followed
        counts = false;
      } else {
        goOn = !reached || (wholeTurn && ephemeralGoal());
        counts = !goOn;
      }
    }
    if (goOn) {
      const OracleResult later = searchAll(after, next);
      if (later == OracleResult::YES) return later;
      heroic = heroic || later == OracleResult::IF_HEROIC;
    } else if (counts) {
      if (!usedHeroic(after)) return OracleResult::YES;
      heroic = true;
    }
    heroicSeen = heroicSeen || usedHeroic(after);
  }
  return heroic ? OracleResult::IF_HEROIC : heroicSeen ? OracleResult::NO_DESPITE_HEROIC : OracleResult::NO;
}

bool KelvarionOracle::turnGoesOn(const Position& before, const Position& after, const Action& action,
                                 OracleDepth depth) const {
  if (depth == ONE || after.winner != 0 || after.turnNumber != before.turnNumber) return false;
  const bool freeStep = action.type == ActionType::STEP && !action.forced;
  return depth != ONE_MOVE || !freeStep;
}

KelvarionOracle::OracleDepth KelvarionOracle::getDepth() const {
  if (heroicActionUsed_) return ONE_MOVE;
  switch (own_) {
    case CARYATIDS:
    case EPIMETHEUS:
      return END_OF_TURN;
    case THESEUS:
    case MEDUSA:
      return END_OF_TURN_PRUNABLE;
    case PYGMALION_GALATEA:
    case ODYSSEUS:
    case CHARON:
    case SIREN:
    case JASON:
    case ACHILLES:
    case PANDORA:
      return ONE_MOVE;
    case CASTOR_POLLUX:
    case TERPSICHORE:
      return EXACTLY_TWO;
    case HERMES:
      return UP_TO_TWO;
    default:
      return ONE;
  }
}

// What is left of it in the present phase.
KelvarionOracle::OracleDepth KelvarionOracle::remainingDepth() const {
  const bool moving = phase(initialState_.state).isMove(), moved = initialState_.turnNotes & TN_MOVED;
  switch (const OracleDepth depth = getDepth()) {
    case ONE:
      return initialState_.state == initialState_.startState(player_) ? ONE : NONE;
    case UP_TO_TWO:
      return moving ? UP_TO_THREE : NONE;
    case EXACTLY_TWO:
      return !moving ? NONE : moved ? ONE : EXACTLY_TWO;
    case ONE_MOVE:
      return moved ? NONE : ONE_MOVE;
    default:
      return depth;
  }
}

KelvarionOracle::OracleDepth PersephoneOracle::getDepth() const {
  if (own_ == PROMETHEUS || own_ == HERMES) return ONE;
  const OracleDepth depth = KelvarionOracle::getDepth();
  return depth >= END_OF_TURN_PRUNABLE ? ONE : depth;
}

AdonisOracle::AdonisOracle(const Position& position, int player)
    : KelvarionOracle(position, player),
      adonis_(std::max(0, position.findOpposingPower(player, ADONIS))),
      oath_(position.extendedPlayerState[adonis_]) {}

// Hermes has by far the most ways through a turn. After his first move the workers take turns, walking on their level;
// once he builds, nobody moves any more. With two actions left at most, the named worker has one move.
std::optional<OracleResult> AdonisOracle::answerAtOnce(const Position& g, OracleDepth depth) const {
  if (own_ != HERMES || g.last < 0) return std::nullopt;
  const int his = g.pieces[adonis_][oath_.adonisIdx], named = g.pieces[player_][oath_.manIdx];
  const int next = g.otherWorker(player_, g.last);
  if (!phase(g.state).isMove() || his < 0 || named < 0 || next < 0) return OracleResult::NO;
  auto reaches = [&](const Position& position) {
    return (Steps(position, player_).multiStepWorker(named) & onboardNeighbours[his].bits()) != 0;
  };
  if (next == named) return reaches(g) ? OracleResult::YES : OracleResult::NO;
  if (depth == ONE) return OracleResult::NO;

  // The other one goes first: that can help only by clearing the way.
  Position cleared = g;
  cleared.setCell(next, g.board[next] & ~(M_OWNER | M_INDEX));
  return reaches(cleared) ? std::nullopt : std::optional(OracleResult::NO);
}

bool AdonisOracle::goalAchieved(const Position& g) const {
  const int his = g.pieces[adonis_][oath_.adonisIdx], own = g.pieces[player_][oath_.manIdx];
  return his >= 0 && own >= 0 && GEO.isAdjacent[his][own];
}

// The legal actions first. Whom Adonis has named loses after all others, and Heracles would try every set of domes
// there.
OracleResult NotLoseOracle::runOracle() {
  Position start = initialState_;
  ActionList legal;
  Generator(start, legal).generate();
  start.turnNotes |= TN_FILTERING;
  const OracleResult result = search(start, legal, 0, legal.size(), getDepth());
  return result == OracleResult::YES ? result : KelvarionOracle::runOracle();
}

}  // namespace kelvarion
