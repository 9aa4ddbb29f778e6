/*
 * Keeps one game as a start position, the texts of its moves and the position they lead to. init
 * builds the start and the search; a move is applied to the position first and then joins the
 * history. Moves are taken back by playing the history again on a copy of the start, and their
 * texts wait in the redo buffer. Searches run on the current position, within limits that
 * setSearch takes from the strength and the device's speed. Whatever needs a position goes through
 * game(), which throws before there is one.
 */
#include "engine/api/java_api_impl.h"

#include <algorithm>
#include <cmath>
#include <iostream>
#include <limits>
#include <stdexcept>
#include <utility>

#include "engine/api/heuristics.h"
#include "engine/foundation/errors.h"
#include "engine/rules/selection/power_names.h"
#include "engine/rules/selection/power_selection.h"

namespace api {

using kelvarion::KelvarionHeuristics;
namespace Selection = kelvarion::KelvarionPowerSelection;

namespace {

char toLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; }

const SearchType& known(const SearchType* type) {
  if (!type) throw std::invalid_argument("A search needs its kind");
  return *type;
}

orvu::Map baseVuzFile(const std::vector<std::string>& optionalPowers) {
  auto file = orvu::map({{"world", orvu::map({{"numPlayers", 2}})},
                         {"topology", orvu::map({{"class", "world.topology.SquareAll"}, {"size", 5}})},
                         {"gods", !optionalPowers.empty()}});
  if (!optionalPowers.empty()) file->set("namedGods", orvu::listOf(optionalPowers));
  return file;
}

// Does the position list this text under this number? In any letter case.
bool isAction(KelvarionGame& game, int number, std::string_view text) {
  if (number >= game.numActions()) return false;
  return std::ranges::equal(game.actionDescription(number), text, {}, toLower, toLower);
}

}  // namespace

JavaApiImpl::JavaApiImpl() = default;
JavaApiImpl::~JavaApiImpl() = default;
JavaApiImpl::JavaApiImpl(JavaApiImpl&&) noexcept = default;
JavaApiImpl& JavaApiImpl::operator=(JavaApiImpl&&) noexcept = default;

std::unique_ptr<JavaApiImpl> JavaApiImpl::clone() const {
  auto copy = std::make_unique<JavaApiImpl>();
  copy->history = history;
  copy->redoBuffer = redoBuffer;
  copy->unlockTokens = unlockTokens;
  copy->initialState = initialState;
  // The start is shared, since it is held as const, but the position is copied, so moves in the
  // clone don't reach this game.
  if (currentState) copy->currentState = std::make_unique<KelvarionGame>(*currentState);
  copy->timeRatio = timeRatio;
  copy->ips = ips;
  copy->powers = powers;
  copy->searchStrength = searchStrength;
  // The stored limits are final, already scaled where a strength set them, so they go straight to
  // startSearch, which also gives the clone a search object of its own.
  if (searchType) copy->startSearch(searchType, secs, depth, drop);
  return copy;
}

// --- Setting up

StateForApi JavaApiImpl::init(const SearchType* srchType, const SearchStrength* srchStrength, double itersPerSec,
                              double secsOverride, int depthOverride, int /*dropOverride: only setSearch takes it*/,
                              std::string_view optionalPower1, std::string_view optionalPower2) {
  known(srchType);
  std::vector<std::string> names;
  if (!optionalPower1.empty() || !optionalPower2.empty()) {
    // One named power is enough for a game with gods: "APOLLO" and an empty name give APOLLO and
    // MAN, while two empty names leave the list empty.
    for (std::string_view name : {optionalPower1, optionalPower2}) names.emplace_back(name.empty() ? "MAN" : name);
  }
  const orvu::Map file = baseVuzFile(names);
  auto start = std::make_shared<KelvarionGame>();
  start->init(file);
  start->setHeuristics(std::make_shared<KelvarionHeuristics>(*start, file));

  // A speed that was measured badly would leave a computer player without any
  // time, or without a limit.
  const bool measured = std::isfinite(itersPerSec) && itersPerSec > 0;
  ips = measured ? itersPerSec : -1;
  // At 600 iterations a second the ratio is 300 / 600 = 0.5, so a strength's time is halved; an
  // unknown speed leaves it unchanged. The ratio has to be set before setSearch uses it.
  timeRatio = measured ? BASELINE_ITERS_PER_SEC / itersPerSec : 1;
  setSearch(srchType, srchStrength, secsOverride, depthOverride);
  // Powers, start and position are replaced only now, so an exception from the steps above leaves
  // the old ones in place.
  powers = std::move(names);
  initialState = std::move(start);
  resetToInitialState();
  return getState();
}

StateForApi JavaApiImpl::init(const SearchType* srchType, const SearchStrength* srchStrength, double secsOverride,
                              int depthOverride, std::string_view optionalPower1, std::string_view optionalPower2) {
  return init(srchType, srchStrength, -1, secsOverride, depthOverride, 0, optionalPower1, optionalPower2);
}

void JavaApiImpl::setSearch(const SearchType* srchType, const SearchStrength* srchStrength, double secsOverride,
                            int depthOverride, int dropOverride) {
  known(srchType);
  searchStrength = srchStrength;
  if (!srchStrength) return startSearch(srchType, secsOverride, depthOverride, dropOverride);
  const double limit = srchStrength->secs;
  // A negative limit means none and must skip the scaling, or std::max would turn it into 0.01
  // seconds. With a ratio of 0.5, 2 seconds become 1, and 0.01 becomes 0.005, which is raised to
  // 0.01 again.
  startSearch(srchType, limit < 0 ? limit : std::max(limit * timeRatio, SHORTEST_SEARCH), srchStrength->depth,
              srchStrength->drop);
}

void JavaApiImpl::startSearch(const SearchType* type, double maxSecs, int maxDepth, int dropPercentage) {
  searchType = type;
  secs = maxSecs;
  depth = maxDepth;
  drop = dropPercentage;
  Search = type->getSearch();
  const orvu::Map params = Search->Defaults();
  params->set("searchDepth", depth);
  params->set("moveDropPercentage", drop);
  params->set("maxSearchSecs", secs);
  Search->init(params);
  if (clock) Search->clock = clock;
}

// Hands out a changeable game even from const methods. A caller that only wants to try a move has
// to copy it first, as getPositionAfterMove does.
KelvarionGame& JavaApiImpl::game() const {
  if (!currentState) throw std::logic_error("The engine has no game yet: init or restore comes first");
  return *currentState;
}

void JavaApiImpl::resetToInitialState() {
  // A copy, so that play never touches the start, from which takeBack and applyHistory begin
  // again.
  currentState = initialState ? std::make_unique<KelvarionGame>(*initialState) : nullptr;
  history.clear();
  redoBuffer.clear();
}

// --- Playing

void JavaApiImpl::apply(KelvarionGame& state, std::string_view move) const try {
  state.applyAction(move);
} catch (const orvu::NotSupportedException& e) {
  // Adds the powers and the history to the message, so that the position can be reached again;
  // exceptions of other types pass unchanged.
  std::string text = std::string("Original Exception:\n\n") + e.what() + "\n\nPowers:";
  for (const std::string& power : powers) text += " " + power;
  text += "\n\nHistory:\n\n";
  for (const std::string& played : history) text += played + "\n";
  throw orvu::NotSupportedException(text);
}

StateForApi JavaApiImpl::applyMove(std::string_view move) {
  std::string text(move);
  // Applied first: if the move is refused, the exception leaves before the history has grown.
  apply(game(), text);
  history.push_back(std::move(text));
  return getState();
}

// Plays the game again up to the move before the last. The position remembers
// by number what was played, so only one action's text has to be looked at for
// each move.
void JavaApiImpl::takeBack() {
  redoBuffer.push_back(std::move(history.back()));
  history.pop_back();
  // A copy, taken before the next line destroys the position that holds the numbers.
  const std::vector<int> numbers = currentState->actionHistory();
  currentState = std::make_unique<KelvarionGame>(*initialState);
  for (size_t i = 0; i < history.size(); ++i) {
    // A number counts only if it names the same text here; a missing or different one falls back
    // to playing the text.
    if (i < numbers.size() && isAction(*currentState, numbers[i], history[i])) {
      currentState->applyNthAction(numbers[i]);
    } else {
      apply(*currentState, history[i]);
    }
  }
}

StateForApi JavaApiImpl::undo() {
  if (!history.empty()) takeBack();
  return getState();
}

StateForApi JavaApiImpl::undoWholeTurn() {
  if (history.empty()) return getState();
  takeBack();
  // The turn is read after one move is taken back, so a call at the start of a turn goes back
  // through the turn before. If moves m1 to m4 lead to turns 1, 2, 2 and 3, the first step leaves
  // the game after m3, in turn 2; the loop stops after m1, in turn 1, and redo plays m2, which
  // gives the first position of turn 2.
  const int turn = currentState->turnNumber;
  while (!history.empty() && currentState->turnNumber == turn) takeBack();
  // In turn 1 the loop runs until the history is empty, which is the start itself, so nothing has
  // to be played again.
  if (turn != 1) return redo();  // the move that ended the turn before
  return getState();
}

StateForApi JavaApiImpl::redo() {
  if (redoBuffer.empty()) return getState();
  const std::string move = std::move(redoBuffer.back());
  redoBuffer.pop_back();
  return applyMove(move);
}

StateForApi JavaApiImpl::applyHistory(const std::vector<std::string>& moves) {
  resetToInitialState();
  // If a move is refused, the exception leaves the game after the moves before it, not as it was
  // before the call.
  for (const std::string& move : moves) applyMove(move);
  return getState();
}

// --- Asking

StateForApi JavaApiImpl::getState() const { return StateForApi(game()); }

StateForApi JavaApiImpl::getPositionAfterMove(std::string_view move) const {
  KelvarionGame copy(game());
  apply(copy, move);
  return StateForApi(copy);
}

std::vector<MoveDescriptor> JavaApiImpl::getAvailableMoves() const try {
  std::vector<MoveDescriptor> moves;
  const kelvarion::ActionList& actions = game().generateActions();
  for (int i = 0; i < actions.size(); ++i) {
    moves.push_back({actions.notation(actions[i]), std::string(actions[i].typeName())});
  }
  return moves;
} catch (const std::exception&) {
  return {};
}

// --- Thinking

std::optional<std::string> JavaApiImpl::getBestMove(search::WorkerListener* listener) try {
  KelvarionGame& position = game();  // first: without one there is no search either
  return Search->search(listener, position, stopToken);
} catch (const std::exception& e) {
  std::cout << e.what() << std::endl;
  return std::nullopt;
}

std::vector<MoveDetails> JavaApiImpl::searchMoves(search::WorkerListener* listener) {
  std::vector<MoveDetails> moves;
  try {
    KelvarionGame& position = game();
    const int chosen = position.actionIndex(Search->search(listener, position, stopToken));
    std::vector<const search::node::Node*> options;
    for (const auto& child : Search->rawRootNode()->rawChildren()) options.push_back(child.get());
    const auto found = std::ranges::find_if(options, [&](auto* node) { return node && node->N() == chosen; });
    // Only two entries change places: with children 0 to 4 and 3 chosen, the order becomes 3, 1,
    // 2, 0, 4. The rest isn't sorted by visits or value.
    if (found != options.end()) std::iter_swap(options.begin(), found);
    for (const auto* node : options) {
      if (!node) continue;
      // Visits are counted in 64 bits; a count above the largest int is capped, as a plain cast
      // would give a wrong number.
      const auto visits = static_cast<int>(std::min<int64_t>(node->Visits(), std::numeric_limits<int>::max()));
      moves.push_back({currentState->actionDescription(node->N()), visits, node->meanValue()});
    }
  } catch (const std::exception& e) {
    std::cout << e.what() << std::endl;
  }
  return moves;
}

// --- Powers

std::vector<std::string> JavaApiImpl::getPowerList() { return Selection::powerList("SHOWABLE"); }

std::optional<PowerDetailsForApi> JavaApiImpl::getPowerDetails(std::string_view powerName) {
  const kelvarion::KelvarionPowers* power = kelvarion::toPower(powerName);
  if (!power) return std::nullopt;
  return PowerDetailsForApi{std::string(std::string_view(power->displayName)), power->count};
}

std::vector<std::string> JavaApiImpl::getBalancedPowerCombination(std::string_view filter, double minUnfair,
                                                                  double maxUnfair, int64_t seed) {
  return Selection::chooseFromStats(filter, minUnfair, maxUnfair, seed);
}

std::string JavaApiImpl::validatePowerCombination(const std::vector<std::string>& powerList) {
  if (powerList.size() > 2) return "Only two player games are supported\n";
  return Selection::validateCombination(powerList);
}

}  // namespace api
