/*
 * Walks one worker over the board step by step, depth first, on a copy of the game that the walk
 * owns. Climb stops at the first place its caller accepts and returns the steps; Stroll collects
 * the steps to the squares it reaches on one level. Both back out by restoring the worker and the
 * path but leave the squares marked, so a dead end is not explored again from another side.
 */
#include "legacy/ai/moves/paths.h"

#include <algorithm>
#include <array>
#include <functional>

#include "legacy/ai/board/rules.h"

namespace legacy {

namespace {

// Bounds the recursion: at this many steps Climb turns back, and Stroll keeps the way but doesn't
// lengthen it.
constexpr std::size_t kLongest = 24;

// Looks for a square as far as it takes. Where one has been is never tried again.
struct Climb {
  KelvarionGame2 game;
  const PawnName pawn;
  std::function<bool(Square)> mayCross;
  std::function<bool(const Worker&)> arrived;
  PerSquare<bool> visited{};
  Path path{};

  bool go();
  bool goes(Square delta);
};

// Tries one step and what lies beyond it. On success the path holds the steps down to the goal; on
// failure the worker and the path are as they were.
bool Climb::goes(Square delta) {
  Worker& worker = game.worker(pawn);
  const Worker before = worker;
  if (!(before.at + delta).onBoard() || !mayCross(before.at + delta)) return false;
  if (!CheckIfMovementValid(game, pawn, before.at, delta, {.OdysseusCanSelectPawns = true})) return false;
  // Asks for the square where the Harpies' push would end, since the worker would go on from
  // there.
  if (visited[before.at + HarpiesPushMe(game, pawn.player, before.at, delta)]) return false;
  visited[walk(game, pawn, delta).landing] = true;
  path.push_back(delta);
  if (arrived(worker) || go()) return true;
  path.pop_back();
  worker = before;
  return false;
}

// Each step begins in another direction than the one before, so that the way doesn't hug one side.
bool Climb::go() {
  // The steps tried first at depths 0 to 3 are (1,1), (-1,-1), (1,-1) and (-1,1).
  constexpr std::array kDown{1, 0, -1}, kUp{-1, 0, 1};
  const std::size_t depth = path.size();
  visited[game.worker(pawn).at] = true;
  if (depth == kLongest) return false;
  for (const int dx : depth % 2 == 0 ? kDown : kUp)
    for (const int dz : depth % 3 == 0 ? kDown : kUp)
      if ((dx != 0 || dz != 0) && goes({dx, dz})) return true;
  return false;
}

std::optional<Path> found(Climb climb) {
  if (!climb.go()) return std::nullopt;
  return std::move(climb.path);
}

}  // namespace

std::optional<Path> CanIClimbToLevel3(const KelvarionGame2& game, PawnName pawn) {
  const bool innerOnly = game.isPlayingGod(God::Hera);
  const auto counts = [=](Square s) { return !innerOnly || !s.onEdge(); };
  bool exists = false;
  eachSquare([&](Square s) { exists |= game.m_Board[s] == 3 && counts(s); });
  if (!exists) return std::nullopt;
  return found({.game = game,
                .pawn = pawn,
                .mayCross = [](Square) { return true; },
                .arrived = [=](const Worker& w) { return w.level == 3 && counts(w.at); }});
}

std::optional<Path> CanIClimbToLevel2Or3inPerimeter(const KelvarionGame2& game, PawnName pawn) {
  int highest = 0;
  eachSquare([&](Square s) {
    // The middle lines are those where a coordinate is 0. Heights above 3 are passed over: of 1, 2
    // and 4, 2 is the highest.
    if (s.x != 0 && s.z != 0 && game.m_Board[s] <= 3) highest = std::max(highest, game.m_Board[s]);
  });
  if (highest < 2) return std::nullopt;
  // Inner squares may be entered only at the height looked for, so stepping inward is meant as the
  // last step.
  return found({.game = game,
                .pawn = pawn,
                .mayCross = [&game, highest](Square s) { return s.onEdge() || game.m_Board[s] == highest; },
                .arrived = [highest](const Worker& w) { return w.level == highest; }});
}

namespace {

struct Stroll {
  KelvarionGame2 game;
  const PawnName pawn;
  const int level;
  const std::size_t longest;
  PerSquare<bool> visited{};
  Path path{};
  std::vector<Path> all{};

  void go() {
    Worker& worker = game.worker(pawn);
    const Worker here = worker;
    visited[here.at] = true;
    all.push_back(path);
    // A push can end on another level; that way is kept, but doesn't go on from there.
    if (here.level != level || path.size() == longest) return;
    for (const Square delta : kAround) {
      const Square target = here.at + delta;
      if (!target.onBoard() || game.m_Board[target] != level || visited[target]) continue;
      if (!CheckIfMovementValid(game, pawn, here.at, delta,
                                {.TartarusKnowsWhereAbyssIs = true, .OdysseusCanSelectPawns = true}))
        continue;
      visited[walk(game, pawn, delta).landing] = true;
      path.push_back(delta);
      go();
      path.pop_back();
      worker = here;
    }
  }
};

}  // namespace

std::vector<Path> CalculateAllPossiblePathAtSameLevel(const KelvarionGame2& game, PawnName pawn) {
  const int level = game.worker(pawn).level;
  const auto& workers = game.side(pawn.player).m_Pawns;
  const bool bothOnGround = level == 0 && workers.size() == 2 && workers[pawn.pawn == 0 ? 1 : 0].level == 0;
  Stroll stroll{.game = game, .pawn = pawn, .level = level, .longest = bothOnGround ? 1 : kLongest};
  stroll.go();
  return std::move(stroll.all);
}

}  // namespace legacy
