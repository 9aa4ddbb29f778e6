#include "engine/api/search/alpha_beta.h"

#include <algorithm>
#include <bitset>
#include <iostream>
#include <utility>

#include "engine/foundation/definitions.h"
#include "engine/foundation/fast_maths.h"
#include "engine/foundation/json.h"

namespace search {

using kelvarion::ActionList;
using kelvarion::MoveOrder;
using std::chrono::duration;
using std::chrono::duration_cast;
using std::chrono::milliseconds;

namespace {

constexpr int NODES_PER_LOOK_AT_THE_CLOCK = 32;

// Adds the time of its life to a step, if times are wanted.
class Timed {
 public:
  Timed(StepTimes* times, StepTimes::Step StepTimes::*step) : step_(times ? &(times->*step) : nullptr) {
    if (step_) start_ = std::chrono::steady_clock::now();
  }
  ~Timed() {
    if (step_) ++step_->count;
    pause();
  }
  Timed(const Timed&) = delete;
  void pause() {
    if (step_) step_->sum += duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now() - start_).count();
  }
  void goOn() {
    if (step_) start_ = std::chrono::steady_clock::now();
  }

 private:
  StepTimes::Step* step_;
  std::chrono::steady_clock::time_point start_;
};

}  // namespace

void ab::Line::merge(int move, int64_t hash, int64_t dhash, const Line& rest) {
  auto join = [](auto& list, auto first, const auto& others) {
    list.assign(1, first);
    list.insert(list.end(), others.begin(), others.end());
  };
  join(moves, move, rest.moves);
  join(hashes, hash, rest.hashes);
  join(dhashes, dhash, rest.dhashes);
}

void ab::Line::clear() {
  moves.clear();
  hashes.clear();
  dhashes.clear();
}

// --- One search

std::string MinimaxBase::search(WorkerListener* listener, const KelvarionGame& position, std::stop_token stop) {
  listener_ = listener;
  stop_ = std::move(stop);
  startT_ = clock();
  // A limit of many years is none; it would only overflow the clock.
  const double seconds = std::min(searchMaxSeconds, 1e8);
  stopT_ = startT_ + duration_cast<Time::duration>(duration<double>(seconds));

  Position root(position);
  resetSearch(root);
  if (usePositionTable && root.numActions() == 1) return singleActionChoice(root);

  if (listener_) listener_->startWork(1000);
  if (!root.isTerminal()) startAlphaBeta(root);
  if (!quietMode) std::clog << "Move table stats: " << moveTable_.report() << '\n';
  if (pv_.moves.empty()) return randomChoice(root);

  const int chosen = pv_.moves[0];
  std::string action = root.actionDescription(chosen);
  const double elapsed = duration<double>(clock() - startT_).count();
  if (listener_) {
    listener_->endWork("Selected move " + action + ", depth=" + std::to_string(pv_.moves.size()) + ", " +
                       orvu::Definitions::twodp(elapsed > 0 ? iterations_ / elapsed : 0) + "its/s");
  }
  for (const auto& child : rootNode_->rawChildren()) stats_.nodeList.push_back(child.get());
  std::swap(stats_.nodeList[0], stats_.nodeList[chosen]);
  stats_.fill(root, iterations_, elapsed);
  stats_.depth = static_cast<int>(pv_.moves.size());
  isSearchValid_ = true;
  return action;
}

void MinimaxBase::initForAnalysis(int depth, double searchTime) {
  searchMaxSeconds = searchTime;
  quietMode = true;
  maxDepth = depth;
}

void MinimaxBase::resetSearch(Position& root) {
  rootNode_ = std::make_unique<node::Node>(root.getOwner(), nullptr, 0, root.numActions());
  stats_ = {};
  isSearchValid_ = false;
  activePlayer_ = root.getOwner();
  searchDepth_ = 0;
  iterations_ = 0;
  nodes_ = 0;
  setBestLine({});
  moveTable_.clear();
  if (!usePositionTable) return;
  if (!positionTable_ || builtSize_ != tableSize) positionTable_.emplace(builtSize_ = tableSize, 12);
  positionTable_->clear();
}

std::string MinimaxBase::singleActionChoice(Position& root) {
  std::string action = root.actionDescription(0);
  if (!quietMode) {
    std::clog << "Move " << root.historyCount() << ": returning only legal move, " << action << '\n';
  }
  stats_.nodeList = {&rootNode_->addChild(std::make_unique<node::Node>(activePlayer_, rootNode_.get(), 0, 1))};
  stats_.fill(root, 1, 0);
  return action;
}

// Out of time before anything was found. Giving up by lot would be worse than any move.
std::string MinimaxBase::randomChoice(Position& root) {
  if (!stop_.stop_requested()) util::debugDomain(root);  // who is stopped has not failed
  std::vector<int> choices;
  for (int i = 0; i < root.numActions(); ++i) {
    if (root.generateActions()[i].type != kelvarion::ActionType::RESIGN) choices.push_back(i);
  }
  return root.actionDescription(choices.empty() ? 0 : choices[rand_.next(static_cast<int>(choices.size()))]);
}

// --- One action deeper each time

void MinimaxBase::startAlphaBeta(Position& root) try {
  int32_t value = 0;
  for (; maxDepth < 1 || searchDepth_ <= maxDepth; ++searchDepth_) {
    const auto begin = clock();
    const int32_t before = value;
    hasJudged_ = false;
    const bool narrow = useWindowing && searchDepth_ >= 1;
    if (narrow) value = alphabeta(rootNode_.get(), root, 0, before - 1, before + 1);
    if (!narrow || value != before) value = alphabeta(rootNode_.get(), root, 0, LOSS, WIN);

    rootNode_->setValue(value, searchDepth_, LOSS, WIN);
    rootNode_->setVisits(iterations_);
    setBestLine(lines_[0]);
    rootNode_->setPV(pv_.moves, searchDepth_);
    if (searchDepth_ >= 1 && isFinished(value, clock() - begin)) return;
    if (!hasJudged_) return;  // every line has been followed to the end of the game
  }
} catch (const ab::TimeoutException&) {
  // What the last complete iteration found holds.
}

bool MinimaxBase::isFinished(int32_t value, Time::duration lastIteration) const {
  const auto now = clock();
  auto leaves = [&](bool exits, const std::string& reason) {
    if (!quietMode) {
      std::clog << (exits ? "Taking early " : "Ignoring early ") << " exit at depth " << searchDepth_ << " after "
                << duration_cast<milliseconds>(now - startT_).count() << "ms - " << reason << LOSS << " <= " << value
                << " <= " << WIN << '\n';
    }
    return exits;
  };
  if (isProven(value) && leaves(exitEarlyOnScore, value < 0 ? "loss detected :(    " : "win detected :)    ")) {
    return true;
  }
  if (searchMaxSeconds <= 0 || now + lastIteration <= stopT_) return false;
  const auto ms = duration_cast<milliseconds>(lastIteration).count();
  return leaves(exitEarlyOnTime, "not enough time for another pass (~" + std::to_string(ms) + "ms) ");
}

void MinimaxBase::checkStop() {
  if (stop_.stop_requested() || (listener_ && listener_->isStopRequested())) throw ab::TimeoutException();
  if (nodes_++ % NODES_PER_LOOK_AT_THE_CLOCK == 0 && searchMaxSeconds > 0 && clock() > stopT_) {
    throw ab::TimeoutException();
  }
}

// --- One node

MinimaxBase::Known MinimaxBase::look(int64_t hash) {
  if (!positionTable_) return {};
  hash::ABPosHashEntry& entry = positionTable_->getOrCreate(hash);
  return {&entry, static_cast<uint64_t>(hash), entry.bestMove, entry.lastKiller};
}

int32_t MinimaxBase::alphabeta(node::Node* parent, Position& position, int depth, int32_t minV, int32_t maxV) {
  const Timed timed(times_, &StepTimes::ab);
  checkStop();
  if (static_cast<int>(lines_.size()) <= depth) lines_.resize(depth + 1);
  lines_[depth].clear();

  Known known = look(position.Hash());
  int32_t value;
  if (position.isTerminal()) {
    value = terminalState(position, depth);
  } else if (depth == searchDepth_) {
    value = heuristic(position, depth, known);
  } else {
    ab::Range range{minV, maxV};
    if (useBounds && known.entry && known.entry->lastDepth == searchDepth_) {
      if (known.entry->lb >= maxV) return known.entry->lb;
      if (known.entry->ub <= minV) return known.entry->ub;
      range = {std::max(minV, known.entry->lb), std::min(maxV, known.entry->ub)};
    }
    value = searchActions(parent, position, depth, range, known);
  }
  known.update([&](auto& entry) { entry.setHistory(searchDepth_, value, minV, maxV); });
  return value;
}

int32_t MinimaxBase::searchActions(node::Node* parent, Position& position, int depth, ab::Range& range, Known& known) {
  const bool isFriend = position.getOwner() == activePlayer_;
  const int count = position.numActions();
  int32_t value = isFriend ? LOSS : WIN;
  auto tryAction = [&](int move) {
    value = checkPosition(parent, position, depth, isFriend, range, value, move, known);
    return range.isClosed();
  };

  const bool bestFirst = failFast && known.bestMove >= 0 && known.bestMove < count;
  if (bestFirst && tryAction(known.bestMove)) return value;
  const bool killerNext = overKill && known.lastKiller >= 0 && known.lastKiller < count;
  if (killerNext && known.lastKiller != known.bestMove && tryAction(known.lastKiller)) return value;

  MoveOrder tried;
  auto attempt = [&](int move, bool isOverlooked = false) {
    tried.add(move);
    if (isOverlooked || !tryAction(move)) return false;
    if (useHistory) updateHistory(position, tried);
    known.update([&](auto& entry) { entry.lastKiller = static_cast<int16_t>(move); });
    return true;
  };
  const bool seesAll = depth == 0 || moveDropPercentage == 0;
  if (seesAll ? inOrder(position, depth, known, attempt) : inOrderOverlookingSome(position, depth, known, attempt)) {
    return value;
  }
  report(range, depth);
  return value;
}

// The node's value once the action has been searched too.
int32_t MinimaxBase::checkPosition(node::Node* parent, Position& position, int depth, bool isFriend, ab::Range& range,
                                   int32_t value, int move, Known& known) {
  const Timed timed(times_, &StepTimes::cp);
  const int64_t before = iterations_;
  Position child(position, move);
  const int32_t score = alphabeta(nullptr, child, depth + 1, range.minValue, range.maxValue);
  if (parent) updateChild(*parent, position, child, move, iterations_ - before, score, range);

  const bool better = isFriend ? score > value : score < value;
  if (better) {
    value = score;
    known.update([&](auto& entry) { entry.bestMove = static_cast<int16_t>(move); });
  }
  if (isFriend) {
    range.minValue = std::max(range.minValue, value);
  } else {
    range.maxValue = std::min(range.maxValue, value);
  }
  if (better && !range.isClosed()) {
    lines_[depth].merge(move, child.Hash(), child.Hash() ^ position.Hash(), lines_[depth + 1]);
  }
  return value;
}

void MinimaxBase::updateChild(node::Node& parent, Position& position, Position& child, int move, int64_t its,
                              int32_t score, const ab::Range& range) const {
  node::Node* node = parent.nthChild(move);
  if (!node) {
    node = &parent.addChild(std::make_unique<node::Node>(position.getOwner(), &parent, move, child.numActions()));
  }
  node->setValue(score, searchDepth_, range.minValue, range.maxValue);
  node->setVisits(node->Visits() + its);
}

// --- Which action first

// The most promising ones first. They are put in order only as far as they are visited: most nodes end with the first
// or second one.
template <class Visit>
bool MinimaxBase::inOrder(Position& position, int depth, const Known& known, Visit visit) {
  Timed timed(times_, &StepTimes::go);
  const ActionList& actions = position.generateActions();
  const int count = actions.size();
  const int64_t hash = position.Hash();
  Placed placed;
  auto isEnough = [&](int i) {
    if (i < 0 || i >= count || placed[i]) return false;
    placed.set(i);
    timed.pause();
    const bool enough = visit(i);
    timed.goOn();
    return enough;
  };

  MoveOrder base;
  if (useGameOrder) {
    base = position.recommendedMoveOrder(rand_);
  } else {
    for (int i : orvu::FastMaths::randomPermutation(rand_, count)) base.add(i);
  }
  if (base.size() == 1 && !known.entry) return isEnough(base[0]);
  if (recommendedMovesOnly && base.size() != count) {
    placed.set();
    for (int i : base) placed.reset(i);
  }
  if (known.entry && failFast && known.bestMove >= 0) placed.set(known.bestMove);
  if (known.entry && overKill && known.lastKiller >= 0) placed.set(known.lastKiller);

  for (int i = 0; i < count; ++i) {
    if (isOnBestLine(actions[i].hash, hash, depth) && isEnough(i)) return true;
  }
  if (useBestMoves && isEnough(known.bestMove)) return true;
  if (useKillers && isEnough(known.lastKiller)) return true;
  if (useHistory) {
    for (int k = 0; k < (known.entry ? base.size() : count); ++k) {
      const int i = known.entry ? base[k] : k;
      if (placed[i]) continue;
      const hash::ABMoveHashEntry& entry = moveTable_.getOrCreate(hash ^ actions[i].hash);
      if (entry.butterflyValue < entry.histValue && isEnough(i)) return true;
    }
  }
  if (fullOrdering) sortByScore(actions, base, placed);
  return std::any_of(base.begin(), base.end(), isEnough);
}

// Weak players don't see every action.
template <class Visit>
bool MinimaxBase::inOrderOverlookingSome(Position& position, int depth, const Known& known, Visit visit) {
  MoveOrder order;
  inOrder(position, depth, known, [&](int move) {
    order.add(move);
    return false;
  });
  int remaining = order.size();
  int drop = moveDropPercentage * remaining / 100;
  for (int move : order) {
    if (drop > 0 && drop >= remaining) return false;
    const bool isOverlooked = drop > 0 && rand_.next(remaining--) < drop / 2;
    if (isOverlooked) --drop;
    if (visit(move, isOverlooked)) return true;
  }
  return false;
}

// An action of the last best line, or the same one in another position. Nearly all others are told by a few bits.
bool MinimaxBase::isOnBestLine(int64_t actionHash, int64_t hash, int depth) const {
  const int64_t change = hash ^ actionHash;
  if (!(pvHashBits_ >> (actionHash & 63) & 1) && !(pvChangeBits_ >> (change & 63) & 1)) return false;
  const size_t from = addAllPv ? 0 : depth, to = addAllPv ? pv_.moves.size() : std::min(from + 1, pv_.moves.size());
  for (size_t ply = from; ply < to; ++ply) {
    if (actionHash == pv_.hashes[ply] || change == pv_.dhashes[ply]) return true;
  }
  return false;
}

void MinimaxBase::setBestLine(const ab::Line& line) {
  pv_ = line;
  pvHashBits_ = pvChangeBits_ = 0;
  for (int64_t hash : pv_.hashes) pvHashBits_ |= uint64_t{1} << (hash & 63);
  for (int64_t change : pv_.dhashes) pvChangeBits_ |= uint64_t{1} << (change & 63);
}

void MinimaxBase::sortByScore(const ActionList& actions, MoveOrder& base, const Placed& placed) {
  std::array<int32_t, ActionList::MAX_ACTIONS> weights{};
  for (int i : base) {
    if (placed[i]) continue;
    if (const auto* entry = positionTable_->getNoCreate(actions[i].hash)) weights[i] = -entry->heuristicValue;
  }
  std::stable_sort(base.begin(), base.end(), [&](int a, int b) { return weights[a] < weights[b]; });
}

// The last one has caused the cut-off.
void MinimaxBase::updateHistory(Position& position, const MoveOrder& tried) {
  const ActionList& actions = position.generateActions();
  auto entry = [&](int i) -> auto& { return moveTable_.getOrCreate(position.Hash() ^ actions[tried[i]].hash); };
  const int cutOff = tried.size() - 1;
  for (int i = 0; i < cutOff; ++i) ++entry(i).butterflyValue;
  ++entry(cutOff).histValue;
}

// --- Scores

int32_t MinimaxBase::terminalState(const Position& position, int depth) {
  ++iterations_;
  const int result = position.mcScore(activePlayer_);
  if (result > 0) return WIN - depth * WIN_DILUTION_FACTOR;
  if (result < 0) return LOSS + depth * WIN_DILUTION_FACTOR;
  return 0;
}

int32_t MinimaxBase::heuristic(Position& position, int depth, Known& known) {
  ++iterations_;
  hasJudged_ = true;
  if (known.entry && known.entry->heuristicValue != 0) return known.entry->heuristicValue;
  if (useQuintessence && !position.isStable()) return playOn(position, depth);
  const int32_t score = staticScore(position);
  known.update([&](auto& entry) { entry.heuristicValue = score; });
  return score;
}

// The score of the first stable position, by the most promising actions.
int32_t MinimaxBase::playOn(Position& position, int depth) {
  if (position.isStable()) return staticScore(position);
  int move = -1;
  if (positionTable_) {
    const auto* entry = positionTable_->getNoCreate(position.Hash());
    if (entry && entry->bestMove < position.numActions()) move = entry->bestMove;
  }
  if (move < 0) {
    const MoveOrder order = position.recommendedMoveOrder(rand_);
    if (order.empty()) return staticScore(position);
    move = order[0];
  }
  Position next(position, move);
  return next.isTerminal() ? terminalState(next, depth + 1) : playOn(next, depth + 1);
}

int32_t MinimaxBase::staticScore(const Position& position) const {
  const kelvarion::Scores scores = position.calcHeuristics();
  int32_t sum = 0;
  for (int player = 1; player <= position.numAgents(); ++player) {
    sum += player == activePlayer_ ? scores[player] : -scores[player];
  }
  return sum;
}

// --- Telling

void MinimaxBase::report(const ab::Range& range, int depth) {
  if (!listener_) return;
  const auto now = clock();
  if (reportT_ && now - *reportT_ < milliseconds(REPORT_INTERVAL)) return;
  reportT_ = now;
  greatestDepth_ = std::max(greatestDepth_, depth);
  listener_->reportProgress("its=" + util::itsDescription(iterations_) + ", score=[" +
                                util::abValueDescription(range.minValue) +
                                "<=v<=" + util::abValueDescription(range.maxValue) + "], ply=" + std::to_string(depth) +
                                "/" + std::to_string(greatestDepth_),
                            pv_.moves, depth);
  if (searchMaxSeconds > 0) {
    const double elapsed = duration<double, std::milli>(now - startT_).count();
    listener_->reportProgress(static_cast<int>(elapsed / searchMaxSeconds));
  }
}

std::string MinimaxBase::limits() const {
  std::string text = maxDepth > 0 ? "depth=" + std::to_string(maxDepth) : "";
  if (searchMaxSeconds > 0) {
    text += (text.empty() ? "t=" : ", t=") + orvu::Definitions::twodp(searchMaxSeconds) + "s";
  }
  return text;
}

// --- The two kinds

using orvu::JSONUtilities::findBoolean;
using orvu::JSONUtilities::findDouble;
using orvu::JSONUtilities::findInt;

MobileAlphaBeta::MobileAlphaBeta() : MinimaxBase(10) { addAllPv = true; }

orvu::Map MobileAlphaBeta::Defaults() const {
  return orvu::map({{"maxSearchSecs", 1.0},
                    {"quietMode", true},
                    {"simulationsPerVisit", 100},
                    {"searchDepth", -1},
                    {"useGameOrder", true},
                    {"useQuintessence", true},
                    {"useHistory", true},
                    {"useAllPv", true},
                    {"moveDropPercentage", 0}});
}

void MobileAlphaBeta::init(const orvu::Value& params) {
  const orvu::Map usual = Defaults();
  searchMaxSeconds = findDouble(params, "maxSearchSecs", usual);
  quietMode = findBoolean(params, "quietMode", usual);
  maxDepth = findInt(params, "searchDepth", usual);
  useGameOrder = findBoolean(params, "useGameOrder", usual);
  useQuintessence = findBoolean(params, "useQuintessence", usual);
  useHistory = findBoolean(params, "useHistory", usual);
  addAllPv = findBoolean(params, "useAllPv", usual);
  moveDropPercentage = std::clamp(findInt(params, "moveDropPercentage", usual), 0, 99);
}

std::string MobileAlphaBeta::ToString() const {
  return std::string("Mobileαβ + ") + (useGameOrder ? "o" : "") + (useQuintessence ? "q" : "") +
         (useHistory ? "k" : "") + (addAllPv ? "a" : "") + " (" + limits() + ")";
}

AlphaBeta::AlphaBeta() : MinimaxBase(16) { usePositionTable = true; }

std::span<const AlphaBeta::Switch> AlphaBeta::switches() {
  static constexpr Switch SWITCHES[] = {{"exitEarlyOnTime", &AlphaBeta::exitEarlyOnTime},
                                        {"exitEarlyOnScore", &AlphaBeta::exitEarlyOnScore},
                                        {"useGameOrder", &AlphaBeta::useGameOrder},
                                        {"useCountermoves", &AlphaBeta::useBestMoves},
                                        {"useQuintessence", &AlphaBeta::useQuintessence},
                                        {"failFast", &AlphaBeta::failFast},
                                        {"fullOrdering", &AlphaBeta::fullOrdering},
                                        {"overkill", &AlphaBeta::overKill},
                                        {"useKillers", &AlphaBeta::useKillers},
                                        {"useHistory", &AlphaBeta::useHistory},
                                        {"useBounds", &AlphaBeta::useBounds},
                                        {"useWindowing", &AlphaBeta::useWindowing},
                                        {"useShortcuts", &AlphaBeta::useShortcuts},
                                        {"recommendedMovesOnly", &AlphaBeta::recommendedMovesOnly}};
  return SWITCHES;
}

orvu::Map AlphaBeta::Defaults() const {
  orvu::Map usual = orvu::map({{"maxSearchSecs", searchMaxSeconds},
                               {"quietMode", quietMode},
                               {"searchDepth", maxDepth},
                               {"shortcutMode", false},
                               {"hashTableSize", tableSize}});
  for (const auto& [key, field] : switches()) usual->set(key, this->*field);
  return usual;
}

void AlphaBeta::init(const orvu::Value& params) {
  const orvu::Map usual = Defaults();
  searchMaxSeconds = findDouble(params, "maxSearchSecs", usual);
  quietMode = findBoolean(params, "quietMode", usual);
  maxDepth = findInt(params, "searchDepth", usual);
  tableSize = findInt(params, "hashTableSize", usual);
  for (const auto& [key, field] : switches()) this->*field = findBoolean(params, key, usual);
  if (!quietMode) std::clog << "Initialised with " << orvu::JSONUtilities::objectToString(params) << '\n';
}

std::string AlphaBeta::ToString() const {
  std::string flags;
  for (const auto& [letter, set] : {std::pair{"f", failFast},
                                    {"o", useGameOrder},
                                    {"c", useBestMoves},
                                    {"q", useQuintessence},
                                    {"B", useHistory},
                                    {"K", useKillers},
                                    {"~K", overKill},
                                    {"O", fullOrdering},
                                    {"b", useBounds},
                                    {"w", useWindowing},
                                    {"s", useShortcuts}}) {
    if (set) flags += letter;
  }
  return "αβ + " + flags + " (" + limits() + ")";
}

}  // namespace search
