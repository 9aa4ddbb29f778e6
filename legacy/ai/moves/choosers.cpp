/*
 * Picks squares and workers by simple scores on the current board, without trying out replies.
 * Most choosers gather the squares that pass a test and let chance draw one; placement tries its
 * rules from the most particular to the most general and takes the first that yields a square.
 * Choosing a worker and scoring a build both rest on the same search for squares that somebody
 * could climb to next. Aiming a power first filters the squares by what that power allows, then
 * keeps those with the highest score.
 */
#include "legacy/ai/moves/choosers.h"

#include <algorithm>
#include <cstdlib>

#include "legacy/ai/board/rules.h"

namespace legacy {

namespace {

Square oneOf(const std::vector<Square>& squares, const Chance& chance) {
  // The test for empty also keeps chance from being asked for a number below 0 + 0, which doesn't
  // exist.
  return squares.empty() ? kNoSquare : squares[std::size_t(chance(int(squares.size())))];
}

template <class Test>
std::vector<Square> squaresWhere(Test test) {
  std::vector<Square> found;
  eachSquare([&](Square s) {
    if (test(s)) found.push_back(s);
  });
  return found;
}

// --- Placement

std::vector<Square> placed(const Side& side) {
  // Workers not yet placed are left out, so callers may look up the board under each square
  // returned.
  std::vector<Square> squares;
  for (const Worker& w : side.m_Pawns)
    if (w.at.onBoard()) squares.push_back(w.at);
  return squares;
}

// Next to somebody, but out of Bia's reach.
bool PawnSetupSomeoneisNeighbouringOrthogonallyme(const KelvarionGame2& game, int playerid, Square s) {
  const auto beside = [s](Square w) {
    return (w.x == s.x && std::abs(w.z - s.z) <= 1) || (w.z == s.z && std::abs(w.x - s.x) <= 1);
  };
  // Two squares away in a straight line or diagonal: offsets (2, 0) and (2, 2) are hunted, (2, 1)
  // isn't.
  const auto hunts = [s](Square w) {
    const int x = std::abs(w.x - s.x), z = std::abs(w.z - s.z);
    return std::max(x, z) == 2 && x != 1 && z != 1;
  };
  const God own = game.side(playerid).StaticGodName;
  const bool staysTogether = own == God::Graeae || own == God::Moerae;
  bool near = false;
  // One's own workers count as company only for Graeae and Moerae; for the others it takes another
  // player's.
  for (int p = 0; p < int(game.m_Players.size()); ++p)
    if (p != playerid || staysTogether) near |= std::ranges::any_of(placed(game.side(p)), beside);
  // Bia is no danger if she isn't playing or is the player himself.
  const int bia = game.CheckIfGodisPlaying(God::Bia);
  return near && (bia == -1 || bia == playerid || std::ranges::none_of(placed(game.side(bia)), hunts));
}

// On the edge, and opposite each other: they have to meet.
bool suitsEros(const std::vector<Square>& own, Square s) {
  if (!s.onEdge()) return false;
  if (own.empty()) return true;
  // With the first at (-2, 1), any edge square with x = 2 will do. A first worker in a corner
  // leaves two sides to choose from.
  return (std::abs(s.x) == 2 && s.x == -own[0].x) || (std::abs(s.z) == 2 && s.z == -own[0].z);
}

}  // namespace

Square AIPlacePawn(const KelvarionGame2& game, int playerid, const Chance& chance) {
  const auto freeWhere = [&](auto test) {
    return oneOf(squaresWhere([&](Square s) { return game.isFree(s) && test(s); }), chance);
  };
  const std::vector<Square> own = placed(game.side(playerid));
  // Has no fallback: if no suitable square is free, the answer is kNoSquare.
  if (game.side(playerid).GodName == God::Eros) return freeWhere([&](Square s) { return suitsEros(own, s); });

  std::vector<Square> all;
  for (const Side& side : game.m_Players)
    for (const Square s : placed(side)) all.push_back(s);
  // The first worker on an empty board goes next to the middle, but not onto it.
  if (all.empty()) return freeWhere([](Square s) { return s.touches({0, 0}) && s != Square{0, 0}; });

  const int circe = game.CheckIfGodisPlaying(God::Circe);
  const bool mustStayTogether = circe != -1 && circe != playerid;  // or she takes the power
  // One worker on the board, and it is his own, so there is no opponent to stand near yet.
  if (all.size() == 1 && !own.empty()) {
    // The second of one's own: beside the first, or across the middle.
    const Square first = all[0];
    // From (0, 1) these are (0, 0) and (1, 1), and across the middle (0, -1). From the edge, 2 + 1
    // = 3 is off the board and gets erased below, as does the middle's own mirror image, which is
    // occupied.
    std::vector<Square> good{{first.x, first.z == 1 ? 0 : first.z + 1}, {first.x == 1 ? 0 : first.x + 1, first.z}};
    if (!mustStayTogether) good.push_back({-first.x, -first.z});
    std::erase_if(good, [&](Square s) { return !s.onBoard() || !game.isFree(s); });
    if (!good.empty()) return oneOf(good, chance);
  }
  // Touching the worker last in his list is enough; here diagonal neighbours count too.
  if (mustStayTogether && !own.empty()) return freeWhere([&](Square s) { return s.touches(own.back()); });
  const Square near =
      freeWhere([&](Square s) { return PawnSetupSomeoneisNeighbouringOrthogonallyme(game, playerid, s); });
  // Company is only a wish. If no square offers it, any free one is taken.
  return near.set() ? near : freeWhere([](Square) { return true; });
}

Square AIPlacePawnJason(const KelvarionGame2& game, const Chance& chance) {
  return oneOf(squaresWhere([&](Square s) { return CheckIfCanPlacePawn(game, s); }), chance);
}

// Where it can climb at once.
Square AIBestPlacetoSpawnPawnGaea(const KelvarionGame2& game, Square dome) {
  Square best;
  // Starts below zero, so that a permitted square with nothing to climb can still be chosen.
  std::ptrdiff_t most = -1;
  for (const Square delta : kAround) {
    const Square s = dome + delta;
    if (!s.onBoard() || !CheckIfGaeaCanPlacePawn(game, s)) continue;
    const auto steps = std::ranges::count_if(
        kAround, [&](Square d) { return (s + d).onBoard() && game.isFree(s + d) && game.m_Board[s + d] == 1; });
    // Only a higher count replaces the best, so among equals the first in the order of kAround
    // stays; chance has no part in it.
    if (steps > most) best = s, most = steps;
  }
  return best;
}

// Who can move most, climb, and is near enough to an opponent who is about to win.
int AISelectPawn(const KelvarionGame2& game, int playerid, const Chance& chance) {
  // A plain step gives 1 point and a climbing one 1 + 2 = 3. Eight climbing steps make only 24, so
  // a single threat within two squares outweighs all mobility.
  constexpr int kStepUp = 2, kCanStop = 1000;
  const std::vector<Square> threats = AIOpponentLevelKNearLevelK1(game, playerid, 2, false);
  std::vector<int> scores;
  for (int w = 0; w < int(game.side(playerid).m_Pawns.size()); ++w) {
    const Square at = game.worker({playerid, w}).at;
    // The reference stays good for this round, since the list grows only at the start of the next.
    int& score = scores.emplace_back(0);
    for (const Square d : kAround) {
      if (!CheckIfMovementValid(game, {playerid, w}, at, d, {.OdysseusCanSelectPawns = true})) continue;
      // For Urania a step may end on the far side, so heights are compared at the square really
      // reached.
      const Square to = TransformUraniaCoordinates(game.side(playerid).GodName, at, d);
      score += 1 + (game.m_Board[to] == game.m_Board[at] + 1 ? kStepUp : 0);
    }
    score += kCanStop * int(std::ranges::count_if(
                            threats, [&](Square t) { return std::abs(t.x - at.x) <= 2 && std::abs(t.z - at.z) <= 2; }));
  }
  if (scores.empty()) return -1;
  const auto [low, high] = std::ranges::minmax_element(scores);
  // Chance decides only if all score the same. With 5, 7 and 7 the first of the two best, worker
  // 1, is taken.
  return *low == *high ? chance(int(scores.size())) : int(std::ranges::max_element(scores) - scores.begin());
}

// --- Builds

std::vector<Square> AIOpponentLevelK(const KelvarionGame2& game, int playerid, int level, bool myself) {
  std::vector<Square> found;
  for (int p = 0; p < int(game.m_Players.size()); ++p)
    for (const Square s : placed(game.side(p)))
      if ((p == playerid) == myself && game.m_Board[s] == level) found.push_back(s);
  return found;
}

std::vector<Square> AIOpponentLevelKNearLevelK1(const KelvarionGame2& game, int playerid, int level, bool myself) {
  std::vector<Square> found;
  for (const Square s : AIOpponentLevelK(game, playerid, level, myself))
    for (const Square d : kAround)
      if ((s + d).onBoard() && game.m_Board[s + d] == level + 1 && game.isFree(s + d)) found.push_back(s + d);
  return found;
}

int AIBestPlaceToBuild(const KelvarionGame2& game, PawnName pawn, Square delta) {
  constexpr int kAcrossTheEdge = 4;
  const Square from = game.worker(pawn).at;
  const Square target = TransformUraniaCoordinates(game.side(pawn.player).GodName, from, delta);
  const int level = game.m_Board[target];
  // Each axis on which the target differs from the plain sum adds 4, so a build that wraps on both
  // gets 8. This is small beside the hundreds below and mostly settles ties.
  int score = kAcrossTheEdge * ((target.x != from.x + delta.x) + (target.z != from.z + delta.z));

  // Capping a square that somebody could climb, or raising one beside him. Worth twice as much against an opponent.
  for (const bool myself : {false, true}) {
    // The signs are turned for his own side: what hinders an opponent is a loss when it hinders
    // his own worker.
    const int worth = myself ? -100 : 200;
    const auto climbers = [&](int height) {
      return int(std::ranges::count(AIOpponentLevelKNearLevelK1(game, pawn.player, height, myself), target));
    };
    const auto standing = [&](int height) {
      return int(std::ranges::count_if(AIOpponentLevelK(game, pawn.player, height, myself),
                                       [&](Square s) { return s.touches(target); }));
    };
    // The block caps a square that could be stepped on from level 2: +400 for each opponent who
    // could, -200 for each of his own.
    if (level == 3) score += 2 * worth * climbers(2);
    // The square goes from 2 to 3. That stops a climber from level 1 (+200 for an opponent, -100
    // for his own) but serves a neighbour on level 2 (-400 for an opponent, +200 for his own).
    if (level == 2) score += worth * climbers(1) - 2 * worth * standing(2);
    // Raising 1 to 2 gives those on level 1 a stair: -200 for each opponent beside it, +100 for
    // each of his own.
    if (level == 1) score -= worth * standing(1);
  }
  return score;
}

// --- What to aim a power at

int AIBestPlaceTo(Aim aim, const KelvarionGame2& game, Square target) {
  // On the board this is 0 in a corner, 1 elsewhere on the edge and 2 inside.
  const int inner = (std::abs(target.x) != 2) + (std::abs(target.z) != 2);
  switch (aim) {
    case Aim::Wind:
    case Aim::Eliminate:
      return inner;
    case Aim::Destroy:
      // A full tower in a corner scores 5 and still beats any other square, which has at most 2.
      return inner + (game.m_Board[target] == kFullTower ? 5 : 0);
    default:
      return inner + (game.m_Board[target] == 2 ? 2 : 0);
  }
}

namespace {
bool mayAim(Aim aim, const KelvarionGame2& game, PawnName pawn, Square target) {
  const Square from = game.worker(pawn).at;
  const bool neighbour = target != from && target.touches(from);
  switch (aim) {
    // No test for the board here, so a neighbour beyond the edge is allowed as well.
    case Aim::Wind:
      return neighbour;
    case Aim::Eliminate:
      return neighbour && CheckIfEliminateValid(game, pawn.player, from, target - from);
    case Aim::Destroy:
      return CheckIfRemoveBlockValid(game, target);
    case Aim::Whirpool:
      return target != from && CheckIfBuildValid(game, pawn.player, from, target - from);
    case Aim::Swap:
      return CheckIfSwapValid(game, pawn.player, target);
    case Aim::TalusToken:
      return neighbour && CheckIfICanPlaceTalusToken(game, target);
  }
  return false;
}
}  // namespace

Square AISelect(Aim aim, const KelvarionGame2& game, PawnName pawn, const Chance& chance) {
  constexpr int kRing = 3;  // a wind may blow off the board
  // Scores start at 0, so the first permitted square always replaces this.
  int highest = -1;
  std::vector<Square> best;
  for (int x = -kRing; x <= kRing; ++x)
    for (int z = -kRing; z <= kRing; ++z) {
      const Square s{x, z};
      // Only the wind gets past the board test with an outside square; its score doesn't look up a
      // height, so that does no harm.
      if ((aim != Aim::Wind && !s.onBoard()) || !mayAim(aim, game, pawn, s)) continue;
      const int score = AIBestPlaceTo(aim, game, s);
      // A better score throws out the squares kept so far, and an equal one joins them. Scores 1,
      // 2, 2 leave the last two for chance.
      if (score > highest) best.clear();
      highest = std::max(highest, score);
      if (score == highest) best.push_back(s);
    }
  return oneOf(best, chance);
}

bool AIPolyphemusBuildorSkip(const Chance& chance) { return chance(2) == 0; }

}  // namespace legacy
