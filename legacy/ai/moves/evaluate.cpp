#include "legacy/ai/moves/evaluate.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <limits>
#include <optional>

#include "legacy/ai/board/rules.h"

namespace legacy {

namespace {

using Points = std::int64_t;  // products of them are large

constexpr Points kUnsafe = -300'000;      // a worker where the abyss may be
constexpr Points kCirce = 200'000;        // my power is safe from her
constexpr Points kThreat = 200'000;       // a worker that can be taken away
constexpr Points kElimination = 150'000;  // a worker taken away, for each step that was left
constexpr Points kTower = 150'000;        // for Chronus
constexpr Points kCloseness = 100'000;    // of Eros's workers, by their squared distance
constexpr Points kCoin = -400'000;        // Clio builds on a coin of her own
constexpr Points kDome = 50'000;          // near Gaea and Dionysus
constexpr Points kPanDrop = 100'000;      // for each square that he can win by
constexpr Points kPanReady = 10'000;      // for each square from which he might
constexpr std::array<Points, 3> kHeight{1, 100, 10'000};

class Judge {
 public:
  Judge(const KelvarionGame2& board, int playerid, const Line& played) : game(board), me(playerid), line(played) {}

  std::optional<int> decided() const;
  Points general() const;  // for what concerns both players
  Points workers() const;
  Points dionysus() const;

 private:
  Points sign(int player) const { return player == me ? 1 : -1; }
  int won(PawnName) const;

  Points abyss() const;
  Points threats(God) const;
  Points chronus() const;
  Points eros() const;
  Points worker(PawnName) const;
  Points domesAround(Square) const;

  struct Room {
    int other = 0, same = 0;  // free neighbours so many levels higher, and on the same level
  };
  Room SpaceUnoccupiedHigherN(PawnName, int numberoffloor) const;

  const KelvarionGame2& game;
  const int me;
  const Line line;
};

// --- The end

// On the third level, or by coming down to the ground as Pan.
int Judge::won(PawnName pawn) const {
  if (pawn.player == game.thinker) return kWin * MoeraeMultiplier(game, pawn);
  if (line.AmILevelBuilding3) return -kWin - 1;
  return line.AmIDoming ? -kWin + 1 : -kWin;
}

// Eros's workers have met: on the first level; of three players, on any.
bool lovers(const KelvarionGame2& game, int eros) {
  const auto& w = game.side(eros).m_Pawns;
  if (w.size() != 2 || !w[0].at.onBoard() || !w[1].at.onBoard() || !w[0].at.touches(w[1].at)) return false;
  const int first = game.m_Board[w[0].at], second = game.m_Board[w[1].at];
  return first == second && (first == 1 || game.m_Players.size() == 3);
}

std::optional<int> Judge::decided() const {
  const int winner = winnerOf(game);
  if (winner == -1) return std::nullopt;
  if (winner == game.SteppedUpOneLevel.player) return won(game.SteppedUpOneLevel);
  if (game.PanSteppingDown2 != -1) return won({winner, game.PanSteppingDown2});
  return winner == game.thinker ? kWin : -kWin;
}

// --- What concerns both players

Points Judge::abyss() const {
  if (line.MovedNotSafely != 0) return line.MovedNotSafely * kUnsafe;
  const int tartarus = game.CheckIfGodisPlaying(God::Tartarus);
  if (tartarus == -1 || tartarus == me || me != game.thinker) return 0;
  return kUnsafe * std::ranges::count_if(game.side(me).m_Pawns,
                                         [&](const Worker& w) { return w.at.onBoard() && !game.MoveSafe[w.at]; });
}

// Workers that Medusa or Theseus could take away after their next step.
Points Judge::threats(God god) const {
  const int owner = game.CheckIfGodisPlaying(god);
  if (owner == -1) return 0;
  const auto inDanger = [&](int height, Square s) {
    const int there = game.WhoIsThisPawnOwner(s);
    if (there == -1 || there == owner) return false;
    return god == God::Medusa ? game.m_Board[s] < height : game.m_Board[s] == height + 2;
  };
  Points found = 0;
  for (int w = 0; w < int(game.side(owner).m_Pawns.size()); ++w)
    for (const Square delta : kAround) {
      const Square from = game.worker({owner, w}).at, to = from + delta;
      if (!to.onBoard() || !CheckIfMovementValid(game, {owner, w}, from, delta, {.OdysseusCanSelectPawns = true}))
        continue;
      found += std::ranges::count_if(kAround, [&](Square d) { return inDanger(game.m_Board[to], to + d); });
    }
  return found * kThreat * sign(owner);
}

// They count twice, unless Eros watches, whose own goal outweighs them.
Points Judge::chronus() const {
  const int chronus = game.CheckIfGodisPlaying(God::Chronus);
  if (chronus == -1) return 0;
  const int eros = game.CheckIfGodisPlaying(God::Eros);
  const bool once = eros != -1 && game.side(eros).m_Pawns.size() == 2;
  return game.GodChronusNumberofDomes * kTower * (once ? 1 : 2) * (chronus == game.thinker ? 1 : -1);
}

// He shouldn't give his plan away.
Points Judge::eros() const {
  const int eros = game.CheckIfGodisPlaying(God::Eros);
  if (eros == -1 || game.side(eros).m_Pawns.size() != 2) return 0;
  const int distance = MinSquareDistanceFromMe(game, eros, {eros, 0}, 0);
  return distance == 0 ? 0 : -sign(eros) * (kCloseness / distance);
}

Points Judge::general() const {
  Points s = abyss();
  if (const int circe = game.CheckIfGodisPlaying(God::Circe); circe != -1 && circe != me)
    s += game.PawnAreNeighbouring(me) ? kCirce : -kCirce;
  s += threats(God::Medusa) + threats(God::Theseus);
  if (line.AmIEliminating != -1) s += sign(line.AmIEliminating) * line.EliminateLevel * kElimination;
  s += chronus() + eros();
  if ((line.BuiltOnInspiration || game.BuiltOnInspiration) && game.side(me).GodName == God::Clio) s += kCoin;
  return s;
}

// --- Workers

Judge::Room Judge::SpaceUnoccupiedHigherN(PawnName pawn, int numberoffloor) const {
  const Worker& w = game.worker(pawn);
  const bool overTheEdge = game.side(pawn.player).GodName == God::Urania;
  const int fate = MoeraeMultiplier(game, pawn);
  Room room;
  for (const Square delta : kAround) {
    Square s = w.at + delta;
    if (overTheEdge)
      s = wrapped(s);
    else if (!s.onBoard() || game.HeraForbids(pawn.player, s))
      continue;
    if (!s.onBoard() || !game.isFree(s)) continue;
    if (game.m_Board[s] == w.level + numberoffloor) room.other += fate;
    if (game.m_Board[s] == w.level) room.same += fate;
  }
  return room;
}

Points Judge::domesAround(Square at) const {
  return std::ranges::count_if(kAround,
                               [&](Square d) { return (at + d).onBoard() && game.m_Board[at + d] == kFullTower; });
}

Points Judge::worker(PawnName pawn) const {
  const Worker& w = game.worker(pawn);
  Points s = 0;
  if (w.level >= 0 && w.level <= 2) {
    const Points height = kHeight[std::size_t(w.level)];
    const Room up = SpaceUnoccupiedHigherN(pawn, 1);
    const Points base = height * (10 * up.other + up.same + 10);
    // An opponent is worse the farther he is from anybody who could stop him.
    s += pawn.player == me ? base : -base * std::max(1, MinSquareDistanceFromMe(game, me, pawn, -1) / 4);
    const int eros = game.CheckIfGodisPlaying(God::Eros);
    if (eros != -1 && eros != me && eros != pawn.player) s -= 21 * height * sign(pawn.player);
  }
  if (game.CheckIfGodisPlaying(God::Gaea) == pawn.player && game.side(pawn.player).m_Pawns.size() < 4)
    s += sign(pawn.player) * kDome * domesAround(w.at);
  if (game.CheckIfGodisPlaying(God::Pan) == pawn.player && w.level == 2) {
    const Room down = SpaceUnoccupiedHigherN(pawn, -2);
    s += sign(pawn.player) * (kPanDrop * (down.other + 1) + kPanReady * down.same);
  }
  return s;
}

Points Judge::workers() const {
  Points s = 0;
  for (int p = 0; p < int(game.m_Players.size()); ++p)
    for (int w = 0; w < int(game.side(p).m_Pawns.size()); ++w) s += worker({p, w});
  return s;
}

// In a bad position towers near him decide; the last player profits from them.
Points Judge::dionysus() const {
  const int dionysus = game.CheckIfGodisPlaying(God::Dionysus);
  if (dionysus == -1) return 0;
  Points domes = 0;
  for (const Worker& w : game.side(dionysus).m_Pawns) domes += domesAround(w.at);
  return domes * kDome * sign(int(game.m_Players.size()) - 1);
}

}  // namespace

int evaluate(const KelvarionGame2& game, int playerid, const Line& line) {
  const Judge judge(game, playerid, line);
  if (const auto end = judge.decided()) return *end;
  Points s = judge.general() + judge.workers();
  if (s < 0) s += judge.dionysus();
  return int(std::clamp<Points>(s, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

int winnerOf(const KelvarionGame2& game) {
  const int chronus = game.CheckIfGodisPlaying(God::Chronus), eros = game.CheckIfGodisPlaying(God::Eros);
  if (chronus != -1 && game.GodChronusNumberofDomes > 4) return chronus;
  if (eros != -1 && lovers(game, eros)) return eros;
  if (game.SteppedUpOneLevel.set()) return game.SteppedUpOneLevel.player;
  return game.PanSteppingDown2 == -1 ? -1 : game.CheckIfGodisPlaying(God::Pan);
}

int MoeraeMultiplier(const KelvarionGame2& game, PawnName pawn) {
  if (!game.isPlayingGod(God::Moerae) || game.side(pawn.player).GodName == God::Moerae) return 1;
  const Square at = game.worker(pawn).at;
  const auto chosen = {game.GodMoeraeWin1, game.GodMoeraeWin2, game.GodMoeraeWin3, game.GodMoeraeWin4};
  return std::ranges::find(chosen, at) == chosen.end() ? 1 : -1;
}

int MinSquareDistanceFromMe(const KelvarionGame2& game, int playerme, PawnName pawn, int excludepawnid) {
  const Square to = game.worker(pawn).at;
  int nearest = 10'000;
  for (int w = 0; w < int(game.side(playerme).m_Pawns.size()); ++w) {
    if (w == excludepawnid) continue;
    const Square way = game.worker({playerme, w}).at - to;
    nearest = std::min(nearest, way.x * way.x + way.z * way.z);
  }
  return nearest;
}

}  // namespace legacy
