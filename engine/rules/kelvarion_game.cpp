#include "engine/rules/kelvarion_game.h"

#include <algorithm>
#include <iostream>

#include "engine/foundation/domain.h"
#include "engine/foundation/errors.h"
#include "engine/rules/generator.h"
#include "engine/rules/referee.h"

using namespace kelvarion;

KelvarionGame::KelvarionGame() {
  for (auto& workers : pieces) workers.fill(-1);
}

KelvarionGame::KelvarionGame(const KelvarionGame& other)
    : Position(other),
      movesMade_(other.movesMade_),
      seed_(other.seed_),
      heuristicsOwner_(other.heuristicsOwner_),
      heuristics_(other.heuristics_) {}

KelvarionGame& KelvarionGame::operator=(const KelvarionGame& other) {
  if (this == &other) return *this;
  Position::operator=(other);
  movesMade_ = other.movesMade_;
  seed_ = other.seed_;
  heuristicsOwner_ = other.heuristicsOwner_;
  heuristics_ = other.heuristics_;
  stepNotUpForced = false;
  invalidateActions();
  return *this;
}

KelvarionGame::KelvarionGame(KelvarionGame& parent, int n)
    : Position(parent), isSearchCopy_(true), seed_(parent.seed_), heuristics_(parent.heuristics_) {
  apply(parent.generateActions(), parent.actions_.at(n), n);
}

const ActionList& KelvarionGame::generateActions() {
  if (actions_.empty()) Generator(*this, actions_, stepNotUpForced).generate();
  return actions_;
}

int KelvarionGame::countActions() const {
  ActionList list;
  return Generator(*this, list, stepNotUpForced).count();
}

const ActionList& KelvarionGame::walksAlong(int player, std::span<const int> path) {
  invalidateActions();
  Generator(*this, actions_, stepNotUpForced).walksAlong(player, path);
  return actions_;
}

std::string KelvarionGame::actionDescription(int n) {
  if (n >= 0 && n < numActions()) return actions_.notation(actions_[n]);
  return "error - index " + std::to_string(n) + " out of range";
}

int KelvarionGame::actionIndex(std::string_view text) {
  auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c; };
  auto same = [&](char a, char b) { return lower(a) == lower(b); };
  for (int i = 0; i < numActions(); ++i) {
    const std::string legal = actions_.notation(actions_[i]);
    if (std::equal(text.begin(), text.end(), legal.begin(), legal.end(), same)) return i;
  }
  return -1;
}

void KelvarionGame::applyNthAction(int n) {
  const Action action = generateActions().at(n);
  apply(actions_, action, n);
}

// A fault in the rules must not take the match with it: the game counts as abandoned then.
void KelvarionGame::apply(const ActionList& list, const Action& action, int n) {
  try {
    Referee(*this).applyAction(list, action);
  } catch (const std::exception& error) {
    std::clog << stateDebug() << '\n';
    std::cerr << error.what() << '\n';
    winner = orvu::Game::ABANDONED;
    return;
  }
  hash = action.hash;
  ++histCount;
  if (!isSearchCopy_) movesMade_.push_back(n);
  invalidateActions();
}

bool KelvarionGame::tryAction(std::string_view text) {
  const int n = actionIndex(text);
  if (n < 0) return false;
  applyNthAction(n);
  return true;
}

void KelvarionGame::applyAction(std::string_view text) {
  if (tryAction(text)) return;
  throw orvu::NotSupportedException(std::string(text) + " cannot be applied to the current state: " + stateDebug());
}

std::string KelvarionGame::stateDebug() {
  std::string text = "\nMoves {";
  try {
    for (int i = 0; i < numActions(); ++i) text += actions_.notation(actions_[i]) + ",";
  } catch (const std::exception&) {
    text += "error - not available";
  }
  text += "}\nHistory {";
  for (int n : movesMade_) text += std::to_string(n) + ",";
  return text + "}";
}

bool KelvarionGame::isTerminal() {
  if (winner == 0 && histCount == MAX_MOVES) winner = orvu::Game::ABANDONED;
  return winner != 0;
}

int KelvarionGame::mcScore(int player) const { return winner < 1 ? 0 : winner == player ? 1 : -1; }

// --- For the computer players

void KelvarionGame::setHeuristics(std::shared_ptr<const Heuristics> heuristics) {
  heuristicsOwner_ = std::move(heuristics);
  heuristics_ = heuristicsOwner_.get();
}

Scores KelvarionGame::calcHeuristics() const { return heuristics_ ? heuristics_->calcHeuristics(*this) : Scores{}; }

bool KelvarionGame::isStable() const { return !heuristics_ || heuristics_->isStable(*this); }

MoveOrder KelvarionGame::recommendedMoveOrder(orvu::Random& random) {
  if (heuristics_) return heuristics_->recommendedMoveOrder(*this, random);
  MoveOrder order;
  for (int i = 0; i < numActions(); ++i) order.add(i);
  return order;
}

void KelvarionGame::nullMove() {
  state = States::END_OF_TURN;
  Referee(*this).postActionCleanup();
  invalidateActions();
}
