// Two questions about the turn that the list of legal moves doesn't answer: how
// a half-entered path can go on, and whether the turn is lost whatever happens.
#include <climits>
#include <stdexcept>

#include "engine/api/java_api_impl.h"
#include "engine/rules/oracle.h"
#include "engine/rules/steps.h"

namespace api {

using namespace kelvarion;

namespace {

// Numbers the squares row by row: a1 is 0, e1 is 4, b3 is 1 + 5 * 2 = 11 and e5 is 24. Only the
// first two characters are read, so text after the square is accepted.
int cellOf(std::string_view text) {
  if (text.size() < 2 || text[0] < 'a' || text[0] > 'e' || text[1] < '1' || text[1] > '5') {
    throw std::invalid_argument("\"" + std::string(text) + "\" doesn't begin with a square");
  }
  return text[0] - 'a' + 5 * (text[1] - '1');
}

// There is at least one part, since a text without an arrow, even an empty one, comes back whole.
// The parts are views into the given text and must not outlive it.
std::vector<std::string_view> splitPath(std::string_view text) {
  std::vector<std::string_view> parts;
  for (size_t end; (end = text.find("->")) != text.npos; text.remove_prefix(end + 2))
    parts.push_back(text.substr(0, end));
  parts.push_back(text);
  return parts;
}

}  // namespace

// Tries each cell that the topology offers after the last square, and lets the rules list the
// walks that begin that way. A step can be terminal, internal or both. It works on a copy of the
// game, and a malformed prefix or unknown player throws.
IncrementalMovesForApi JavaApiImpl::getIncrementalMoves(int player, std::string_view movePrefix) const {
  IncrementalMovesForApi next;
  KelvarionGame trial(game());
  if (player < 1 || player > trial.numPlayers) throw std::invalid_argument("There is no such player");

  std::vector<int> path;
  for (std::string_view part : splitPath(movePrefix)) {
    if (part.starts_with('>')) part.remove_prefix(1);  // tunnels: "->>e4"
    path.push_back(cellOf(part));
  }
  const size_t entered = path.size();
  // The loop above has thrown for a prefix shorter than two characters, so the subtraction can't
  // wrap around.
  const int start = path[0], here = cellOf(movePrefix.substr(movePrefix.size() - 2));
  const uint32_t word = trial.board[start];

  // Hermes' move ends with a first step to another level.
  if (trial.state == States::MOVE_BUILDER_HERMES && entered == 1) {
    const ActionList& actions = trial.generateActions();
    for (int i = 0; i < actions.size(); ++i) {
      if (actions[i].from != start) continue;
      const std::string text = actions.notation(actions[i]);
      const auto parts = splitPath(text);
      if (parts.size() == 2 && trial.heightAt(cellOf(parts[1])) != Height(word)) {
        next.terminalMoves.push_back("->" + std::string(parts[1]));
      }
    }
  }

  // Ariadne's thread runs through the maze from the second step on.
  uint32_t flags = trial.playerStateFlags[player];
  // The start square counts in entered, so 2 means that one step has been made.
  if (trial.powers[player] == Powers::ARIADNE && entered >= 2) flags |= F_DAEDALUS;
  const Steps steps(trial, player);
  // A slot for the next square, overwritten in each round. The value of entered was taken before,
  // so it still is the length of the prefix.
  path.push_back(-1);
  for (int cell : steps.moveTopologyType(here, Flags(word) & BF_MAD, flags)[here]) {
    path.back() = cell;
    const ActionList& walks = trial.walksAlong(player, path);
    int count = 0;
    std::string shortest;
    for (int i = 0; i < walks.size(); ++i) {
      std::string text = walks.notation(walks[i]);
      // A walk no longer than the prefix adds no step to it.
      if (text.size() <= movePrefix.size()) continue;
      ++count;
      if (shortest.empty() || text.size() < shortest.size()) shortest = std::move(text);
    }
    if (shortest.empty()) continue;
    const auto parts = splitPath(shortest);
    const std::string step = "->" + std::string(parts.at(entered));
    // For the prefix a1->b1, entered is 2. A shortest walk a1->b1->c1 has 3 parts, so ->c1 can end
    // the move; if a second walk goes through c1, the step is listed as internal too.
    const bool endsHere = parts.size() == entered + 1;
    if (endsHere) next.terminalMoves.push_back(step);
    if (!endsHere || count >= 2) next.internalMoves.push_back(step);
  }
  return next;
}

// The cache hooks are optional, each by itself. A finished game gives false without running the
// oracle, and that answer isn't stored.
bool JavaApiImpl::mustLoseThisTurn() const {
  if (mustLoseCache.find) {
    if (const auto known = mustLoseCache.find()) return *known;
  }
  if (game().isTerminal()) return false;
  // Relies on the order of OracleResult: NO and whatever ranks above it count as lost.
  const bool answer = NotLoseOracle(game(), game().mover).runOracle() >= OracleResult::NO;
  if (mustLoseCache.add) mustLoseCache.add(answer);
  return answer;
}

}  // namespace api
