/*
 * Drives fresh engines through recorded, searched or random games and reports what comes out as
 * text. Recorded games and prepared positions share one path: `init` with the two powers, then
 * `apply` feeds the action list in, one action at a time. The playouts instead ask the engine for
 * each action until it names a winner. Nothing is kept between calls, and an exception from the
 * engine passes through to the caller.
 */
#include "tools/dev/menu/engine_trials.h"

#include <algorithm>
#include <chrono>

namespace trials {

using api::JavaApiImpl;
using api::SearchStrength;
using api::SearchType;

namespace {

// The pieces of a list join into one string, so each piece but the last must end in a comma and a
// space; otherwise `apply` would take two actions for one. Callers pick games by index, so the
// order matters.
constexpr RecordedGame kGames[] = {
    {"testAchillesLoss", "ACHILLES", "ATLAS",
     "e1, a5, d2, b4, e1->d1, Tile-e2, d2->c2, Dome-d2, d1->e1, Tile-e2, b4->c4, Dome-b5, a5->a4, Tile-a3, c4->b3, "
     "Tile-b4, a4->a5, Tile-b4, b3->a3, Dome-a4, e1->d1, Tile-c1, c2->c1, Tile-c2, d1->e1, Tile-d1, c1->c2, Dome-d1",
     "Black (Achilles)  to move"},
    {"testPanWin", "HEPHAESTUS", "PAN",
     "a3, c5, a1, c3, a3->b3, Tilex2-a2, c3->c4, Tile-d4, b3->c2, Tilex2-b2, c4->d4, Tile-c4, c2->c1, Tilex2-b1, "
     "d4->c4, Tile-d4, c5->b5, Tile-a5, c4->d4, Tile-c4, b5->b4, Tile-c4",
     "Red (Pan)  to move"},
    {"testHermesInfinite", "HERMES", "LIMUS",
     "b2, d2, b1, e2, b2->b3, Pass, Tile-a3 using b3, e2->d3, Tile-e3, b3->a4, Pass, Tile-b3 using a4, b1->b2, "
     "Tile-a2, d2->c3->c4->d5, a4->b4->c5, Pass, Tile-e5 using d5, b2->b3, Tile-c3, Pass, Tile-e5 using d5, b3->b4, "
     "Tile-b3, Pass, Tile-e5 using d5, d3->e3, Tile-e2, Pass, Dome-e5 using d5, e3->d4, Tile-d3",
     "Black (Hermes)  to move"}};

// The count comes first: two words "a" and "b" give "2 a b", and an empty list gives "0".
std::string joined(const std::vector<std::string>& words) {
  std::string text = std::to_string(words.size());
  for (const std::string& word : words) text += " " + word;
  return text;
}

// Cuts at ", ". For "e1, a5" the first `end` is 2, so "e1" is played and 4 characters go; then
// nothing is found, `end` becomes 2 and "a5" is played. An empty list plays nothing.
void apply(JavaApiImpl& engine, std::string_view actions) {
  while (!actions.empty()) {
    const std::size_t end = std::min(actions.find(", "), actions.size());
    engine.applyMove(actions.substr(0, end));
    // Capped, because after the last action `end + 2` lies beyond the text, and remove_prefix must
    // not go past it.
    actions.remove_prefix(std::min(end + 2, actions.size()));
  }
}

}  // namespace

std::span<const RecordedGame> recordedGames() { return kGames; }

Played replay(const RecordedGame& game) {
  JavaApiImpl engine;
  engine.init(SearchType::MOBILE, SearchStrength::COMPETENT, -1, -1, game.power1, game.power2);
  apply(engine, game.actions);
  // The count is taken from the engine's own history, not from the text.
  return {int(engine.history.size()), engine.getState().stateDescription};
}

JavaApiImpl apiWithHistoryApplied(std::string_view p1, std::string_view p2, std::string_view moves) {
  JavaApiImpl engine;
  engine.init(SearchType::MOBILE, nullptr, 0.1, -1, p1, p2);
  apply(engine, moves);
  return engine;
}

std::string verify(const JavaApiImpl& api, std::string_view movePrefix, std::string_view terminal,
                   std::string_view internalvar) {
  // Asks for the player whose turn it is, so the prefix must start at one of his workers.
  const api::IncrementalMovesForApi next = api.getIncrementalMoves(api.getState().playerToMove, movePrefix);
  // Both lists are compared even if the first differs, so the answer can hold two lines.
  return checkList("it ends at ", next.terminalMoves, terminal) +
         checkList("it goes on from ", next.internalMoves, internalvar);
}

std::string checkList(std::string_view note, const std::vector<std::string>& toTest, std::string_view actual) {
  std::string found;
  // The order counts: "->b2;->c2" does not equal "->c2;->b2". An empty list equals an empty text.
  for (const std::string& part : toTest) found += (found.empty() ? "" : ";") + part;
  return found == actual ? "" : std::string(note) + found + "\n";
}

// Each line: how many entries the answer has, the two powers, and who has the edge. Some filters fit no pair.
void testBalancedPowerCombo(const Say& note) {
  constexpr struct {
    const char* filter;
    double least, most;
  } kQuestions[] = {{"Apollo|Artemis", 0, 0.1}, {"Apollo|Artemis", 0.2, 0.5}, {"Jason|Limus", 0, 0.2}};
  for (const auto& q : kQuestions) note(joined(JavaApiImpl::getBalancedPowerCombination(q.filter, q.least, q.most, 0)));
}

void TestDesktopPlayout(const Say& note) {
  JavaApiImpl engine;
  engine.init(SearchType::DESKTOP, nullptr, -1, 6, "MAN", "MAN");
  // The clock starts after `init`, so the figure covers the search and the playing of actions, but
  // not the setting up.
  const auto begun = std::chrono::steady_clock::now();
  // A winner of 0 means that the game is still going on.
  while (engine.getState().winner == 0) {
    const auto best = engine.getBestMove();
    // Without an action the loop could never end, so the trial stops here and gives no time.
    if (!best) return note("the engine finds no action: " + engine.getState().stateDescription);
    engine.applyMove(*best);
  }
  const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - begun;
  note(std::to_string(engine.history.size()) + " actions in " + std::to_string(took.count()) + " ms");
}

void TestRandomPlayout(const Say& note, const Chance& chance) {
  JavaApiImpl engine;
  engine.init(SearchType::DESKTOP, nullptr, 0.1, -1);
  note("New state: " + engine.getState().stateDescription);
  for (int n = 0; engine.getState().winner == 0; ++n) {
    const auto moves = engine.getAvailableMoves();
    // Must come before the draw: with no moves, `chance` would be asked for a number below 0.
    if (moves.empty()) return note("nobody has won, and nothing can be played");
    const std::string move = moves[std::size_t(chance(int(moves.size())))].move;
    note("Random Move Selected " + std::to_string(n) + " move=" + move);
    engine.applyMove(move);
    note("Applied " + move + ". New state: " + engine.getState().stateDescription);
  }
}

}  // namespace trials
