#include "legacy/ai/moves/action_list.h"

#include <algorithm>
#include <functional>

#include "legacy/ai/moves/generators.h"

namespace legacy {

namespace {

bool buildsByItself(God god, const Move& move) {
  return (god == God::Hermes && (move.HermesBuild[0].set() || move.HermesBuild[1].set())) ||
         (god == God::Jason && move.JasonWhereBuild.set() && move.JasonWherePlacePawn.set());
}

class Turns {
 public:
  Turns(const KelvarionGame2& board, bool all, const Line& played) : game(board), thorough(all), line(played) {}

  std::vector<ActionAi> list() {
    for (int w = 0; w < int(game.active().m_Pawns.size()); ++w) {
      if (!game.worker({game.activeplayer, w}).at.onBoard()) continue;
      for (const Move& move : movesOf(w)) addTurns(w, move);
    }
    return std::move(turns_);
  }

 private:
  std::vector<Move> movesOf(int pawnid);
  void addTurns(int pawnid, const Move&);

  const KelvarionGame2& game;
  const bool thorough;
  const Line& line;
  std::vector<Move> firstWorkersMoves_;
  std::vector<ActionAi> turns_;
};

// Terpsichore moves both workers, and the same two steps are found for each of them.
std::vector<Move> Turns::movesOf(int pawnid) {
  std::vector<Move> moves = AllowedMove(game, pawnid, thorough);
  if (game.active().GodName != God::Terpsichore) return moves;
  if (pawnid == 0) firstWorkersMoves_ = moves;
  if (pawnid == 1)
    std::erase_if(moves, [&](const Move& m) {
      return m.Terpsichore.set() && std::ranges::any_of(firstWorkersMoves_, [&](const Move& first) {
               return first.step == m.Terpsichore && first.Terpsichore == m.step;
             });
    });
  return moves;
}

void Turns::addTurns(int pawnid, const Move& move) {
  KelvarionGame2 moved = game;
  static_cast<ActionResult&>(moved) = {};
  ExecuteMove(moved, pawnid, move);

  // Nobody builds after a win.
  if (buildsByItself(game.active().GodName, move) || winnerOf(moved) != -1) {
    turns_.push_back({pawnid, move, {}, evaluate(moved, game.thinker)});
    return;
  }
  for (Build& build : AllowedBuild(moved, pawnid, thorough)) {
    KelvarionGame2 built = moved;
    ExecuteBuild(built, pawnid, build);
    const Built made = builtBy(built, pawnid, build);
    const int score = evaluate(built, game.thinker,
                               {.BuiltOnInspiration = line.BuiltOnInspiration,
                                .AmIDoming = made.tower,
                                .AmILevelBuilding3 = made.thirdLevel,
                                .MovedNotSafely = line.MovedNotSafely});
    turns_.push_back({pawnid, move, std::move(build), score});
  }
}

}  // namespace

std::vector<ActionAi> AllowedActionsSorted(const KelvarionGame2& game, bool max, bool thorough, const Line& line) {
  std::vector<ActionAi> turns = Turns(game, thorough, line).list();
  if (max)
    std::ranges::stable_sort(turns, std::greater(), &ActionAi::score);
  else
    std::ranges::stable_sort(turns, std::less(), &ActionAi::score);
  return turns;
}

KelvarionGame2 after(const KelvarionGame2& game, const ActionAi& turn) {
  KelvarionGame2 next = game;
  static_cast<ActionResult&>(next) = {};
  ExecuteMove(next, turn.pawnid, turn.move);
  ExecuteBuild(next, turn.pawnid, turn.build);
  return next;
}

Built builtBy(const KelvarionGame2& game, int pawnid, const Build& build) {
  const God god = game.active().GodName;
  if (god == God::Nemesis) return {};  // her swap may have taken the builder elsewhere
  if (build.GodSeleneDome) return {.tower = true};
  if (!build.block.set()) return {};
  const PawnName builder{game.activeplayer, build.pawntobuild == -1 ? pawnid : build.pawntobuild};
  const int height = game.m_Board[TransformUraniaCoordinates(god, game.worker(builder).at, build.block)];
  return {.tower = height == kFullTower, .thirdLevel = height == 3};
}

}  // namespace legacy
