/*
 * Lists the moves one worker of the active player may make, with what his god's power adds to
 * them. A short-lived object holds the board, the worker and the growing list. Its helpers append
 * to that list and never change the board: where one part of a move depends on an earlier one,
 * they check it on an altered copy. In a thorough search, moves that replace the step or begin
 * with a build come first. Then each valid step goes through a second choice by god, which adds it
 * plain, with extras, or in several variants.
 */
#include <algorithm>

#include "legacy/ai/board/rules.h"
#include "legacy/ai/moves/evaluate.h"
#include "legacy/ai/moves/generators.h"
#include "legacy/ai/moves/paths.h"

namespace legacy {

namespace {

// What an unusual move must gain to be worth looking at.
constexpr int kCornerGain = 200'000;
// A free square of level 3 beside an opponent on level 2 ordinarily weighs 10 * 10'000 = 100'000
// in evaluate, so a block that caps one can be enough by itself.
constexpr int kJasonGain = 100'000;

class Moves {
 public:
  Moves(const KelvarionGame2& board, int pawnid, bool all)
      : game(board), thorough(all), mover{game.activeplayer, pawnid} {}

  std::vector<Move> list() {
    // Without thorough, Charon, Scylla, Atalanta and Triton still get their extras, because
    // withStep asks for thorough only with Terpsichore and Artemis.
    if (thorough) beforeTheStep();
    for (const Square step : kAround)
      if (canStep(game, mover, step, false)) withStep(step);
    // This empties the member, so list() is good for one call on each object.
    return std::move(moves_);
  }

 private:
  void beforeTheStep();
  void withStep(Square step);

  void achilles();
  void prometheus();
  void siren();
  void hermes();
  void odysseus();
  void corner(const std::vector<PawnName>& victims, const std::vector<Square>& corners, std::size_t count,
              std::size_t next, std::vector<Move::Moved>& chosen);
  void jason();
  void charon(Square step);
  void scylla(Square step);
  void terpsichore(Square step);
  void artemis(Square step);

  // The start is read from the board passed in, not from game. That lets callers ask about a
  // second step, or a step after a build, by passing an altered copy.
  static bool canStep(const KelvarionGame2& board, PawnName pawn, Square delta, bool pickOthers = true) {
    return CheckIfMovementValid(board, pawn, board.worker(pawn).at, delta,
                                {.TartarusKnowsWhereAbyssIs = true, .OdysseusCanSelectPawns = pickOthers});
  }
  static bool canBuild(const KelvarionGame2& board, PawnName pawn, Square delta) {
    return CheckIfBuildValid(board, pawn.player, board.worker(pawn).at, delta);
  }
  Square here() const { return game.worker(mover).at; }
  int level(Square s) const { return game.m_Board[s]; }
  // Knows only workers 0 and 1, so callers must first make sure that there are two.
  PawnName other() const { return {mover.player, mover.pawn == 0 ? 1 : 0}; }
  KelvarionGame2 after(Square step) const {
    KelvarionGame2 next = game;
    walk(next, mover, step);
    return next;
  }
  // The reference holds only until the next add, which may reallocate the list. Without an
  // argument the move has no step of its own.
  Move& add(Square step = kNoSquare) {
    moves_.emplace_back().step = step;
    return moves_.back();
  }

  // Must stay declared before mover, which is initialised from it. Being a reference, it needs the
  // caller's board to live as long as this object.
  const KelvarionGame2& game;
  const bool thorough;
  const PawnName mover;
  std::vector<Move> moves_;
};

void Moves::beforeTheStep() {
  switch (game.active().GodName) {
    case God::Achilles:
      return achilles();
    case God::Prometheus:
      return prometheus();
    case God::Siren:
      return siren();
    case God::Hermes:
      return hermes();
    case God::Odysseus:
      return odysseus();
    case God::Jason:
      return jason();
    default:
      return;
  }
}

// A case that returns has to add the step itself; one that breaks gets the plain step at the end.
// Turning a return into a break would list the step once more.
void Moves::withStep(Square step) {
  switch (game.active().GodName) {
    case God::Charon:
      return charon(step);
    case God::Atalanta:
      add(step).fastMoves = CanIClimbToLevel3(after(step), mover).value_or(Path{});
      return;
    case God::Triton: {
      const KelvarionGame2 next = after(step);
      const Worker& w = next.worker(mover);
      Move& move = add(step);
      // The longer run is looked for only if the step ended on the edge at level 0 or 1. If none
      // is found, the path is empty and the step stands alone.
      if (w.level <= 1 && w.at.onEdge()) move.fastMoves = CanIClimbToLevel2Or3inPerimeter(next, mover).value_or(Path{});
      return;
    }
    case God::Terpsichore:
      // Here the plain step isn't added: if the other worker can't move afterwards, this step
      // yields nothing.
      if (thorough && game.hasTwoWorkers()) return terpsichore(step);
      break;
    case God::Scylla:
      return scylla(step);
    case God::Artemis:
      return artemis(step);
    default:
      break;
  }
  add(step);
}

// --- Instead of the step, or before it

// He builds himself the stair to win by.
void Moves::achilles() {
  if (game.worker(mover).level != 2) return;
  for (const Square block : kAround) {
    if (!canBuild(game, mover, block) || level(here() + block) != 2) continue;
    const KelvarionGame2 built = withBlock(game, here() + block);
    // All steps from the altered board are listed, not just the one onto the raised square.
    for (const Square step : kAround)
      if (canStep(built, mover, step)) add(step).AchillesBuild = block;
  }
}

void Moves::prometheus() {
  for (const Square block : kAround) {
    if (!canBuild(game, mover, block)) continue;
    const KelvarionGame2 built = withBlock(game, here() + block);
    // After building he may not climb, and the new block counts. From level 1, a neighbour of
    // height 1 that gets the block is now 2 and refused, while one raised from 0 to 1 is still
    // allowed.
    for (const Square step : kAround)
      if (canStep(built, mover, step) && built.m_Board[here() + step] <= level(here()))
        add(step).PrometheusBuild = block;
  }
}

// Every choice of those whom she can lure.
void Moves::siren() {
  std::vector<Move::Moved> lurable;
  for (const PawnName pawn : game.opponentsOf(mover.player))
    if (const Square to = luredTo(game, game.worker(pawn).at); to.set()) lurable.push_back({pawn, to});
  // Each bit of choice stands for one lurable worker. With two of them, 1 takes the first, 2 the
  // second and 3 both. With none the limit is 1 and the loop doesn't run; luring nobody is left to
  // the plain steps.
  for (unsigned choice = 1; choice < 1u << lurable.size(); ++choice) {
    Move& move = add();
    for (std::size_t i = 0; i < lurable.size(); ++i)
      if (choice >> i & 1) move.others.push_back(lurable[i]);
  }
}

// Both workers wander on their levels; then either of them builds.
void Moves::hermes() {
  // So a caller who asks only about worker 1 gets his single steps, but none of these moves.
  if (mover.pawn != 0) return;  // or all would come twice
  const auto walkAll = [](KelvarionGame2 board, PawnName pawn, const Path& path) {
    for (const Square step : path) walk(board, pawn, step);
    return board;
  };
  const bool two = game.hasTwoWorkers();
  for (const Path& first : CalculateAllPossiblePathAtSameLevel(game, mover)) {
    const KelvarionGame2 moved = walkAll(game, mover, first);
    // The second worker's paths start from the board on which the first has already walked. A lone
    // worker gets one empty path, so that the body still runs once for his builds.
    for (const Path& second : two ? CalculateAllPossiblePathAtSameLevel(moved, other()) : std::vector<Path>{{}}) {
      const KelvarionGame2 arrived = two ? walkAll(moved, other(), second) : moved;
      for (int builder = 0; builder < (two ? 2 : 1); ++builder)
        for (const Square block : kAround) {
          if (!canBuild(arrived, {mover.player, builder}, block)) continue;
          Move& move = add();
          move.HermesMoves = {first, second};
          move.HermesBuild[std::size_t(builder)] = block;
        }
    }
  }
}

void Moves::odysseus() {
  if (!CheckIfCornersAreFree(game)) return;
  std::vector<PawnName> victims;
  for (const PawnName pawn : game.opponentsOf(mover.player))
    if (CheckIfNeighbourGod(game, God::Odysseus, game.worker(pawn).at)) victims.push_back(pawn);
  std::vector<Square> corners;
  for (const Square s : {Square{2, 2}, Square{2, -2}, Square{-2, 2}, Square{-2, -2}})
    if (game.isFree(s) && level(s) <= 3) corners.push_back(s);
  std::vector<Move::Moved> chosen;
  // Smaller sets come first, and no set is larger than the number of free corners.
  for (std::size_t count = 1; count <= std::min(victims.size(), corners.size()); ++count)
    corner(victims, corners, count, 0, chosen);
}

// Every set of so many victims, on every choice of corners.
void Moves::corner(const std::vector<PawnName>& victims, const std::vector<Square>& corners, std::size_t count,
                   std::size_t next, std::vector<Move::Moved>& chosen) {
  // The set is complete. It is judged once, before the steps, so a poor one costs no further work.
  // A gain of exactly kCornerGain still passes.
  if (chosen.size() == count) {
    KelvarionGame2 cornered = game;
    for (const Move::Moved& c : chosen) cornered.worker(c.pawn) = {c.to, level(c.to)};
    if (evaluate(cornered, mover.player) < evaluate(game, mover.player) + kCornerGain) return;
    // Steps are checked on the board as it was, not on the one with the victims in the corners.
    for (const Square step : kAround)
      if (canStep(game, mover, step, false)) add(step).others = chosen;
    return;
  }
  // Victims are taken in rising order, so each set comes up once, while its corners vary. Two
  // victims and four corners give 2 * 4 = 8 single placements and 4 * 3 = 12 double ones. Each
  // push is undone after the recursion, so chosen returns as it came.
  for (std::size_t victim = next; victim < victims.size(); ++victim)
    for (const Square s : corners) {
      if (std::ranges::find(chosen, s, &Move::Moved::to) != chosen.end()) continue;
      chosen.push_back({victims[victim], s});
      corner(victims, corners, count, victim + 1, chosen);
      chosen.pop_back();
    }
}

// His third worker comes onto the edge, if its block is worth it.
void Moves::jason() {
  const int before = evaluate(game, mover.player);
  eachSquare([&](Square s) {
    if (!s.onEdge() || !CheckIfCanPlacePawn(game, s)) return;
    for (const Square block : kAround) {
      if (!CheckIfBuildValid(game, mover.player, s, block)) continue;
      // Only the block is scored; the new worker isn't on the board for it.
      if (evaluate(withBlock(game, s + block), mover.player) < before + kJasonGain) continue;
      Move& move = add();
      move.JasonWherePlacePawn = s;
      move.JasonWhereBuild = block;
    }
  });
}

// --- Along with the step

// He carries a neighbour to the opposite side, where he can't step himself then. Its old place becomes free.
void Moves::charon(Square step) {
  // The step may lead onto an occupied square. Then the plain step is left out, and only ferrying
  // away the worker who stands there makes room.
  const bool free = game.isFree(here() + step);
  if (free && level(here() + step) <= level(here()) + 1) add(step);
  for (const Square ferry : kAround) {
    const Square landing = here() - ferry;
    if (!CheckIfSelectValid(game, here(), ferry, false, true)) continue;
    // From (0, 0), a neighbour at (1, 0) lands on (-1, 0), so the step to (-1, 0) is refused with
    // this ferry. The test for the board comes first, because the next ones look the square up.
    if (!landing.onBoard() || !game.isFree(landing) || level(landing) > 3 || here() + step == landing) continue;
    if (!free && step != ferry) continue;
    Move& move = add(step);
    move.CharonPawnFerry = game.pawnAt(here() + ferry);
    move.CharonFinalFerryPosition = landing;
  }
}

void Moves::scylla(Square step) {
  add(step);
  // Neighbours are those of the square he leaves, before the step.
  for (const Square dragged : kAround)
    if (CheckIfSelectValid(game, here(), dragged, false, true)) add(step).Scylla = game.pawnAt(here() + dragged);
}

void Moves::terpsichore(Square step) {
  const KelvarionGame2 next = after(step);
  // Checked after the first step, so the square just left counts as empty and the one just entered
  // as taken.
  for (const Square second : kAround)
    if (canStep(next, other(), second)) add(step).Terpsichore = second;
}

void Moves::artemis(Square step) {
  add(step);
  if (!thorough) return;
  const KelvarionGame2 next = after(step);
  // The second step may not undo the first: after (1, 0), the step (-1, 0) is skipped.
  for (const Square second : kAround)
    if (second != Square{-step.x, -step.z} && canStep(next, mover, second)) add(step).Artemis = second;
}

}  // namespace

std::vector<Move> AllowedMove(const KelvarionGame2& game, int pawnid, bool thorough) {
  return Moves(game, pawnid, thorough).list();
}

}  // namespace legacy
