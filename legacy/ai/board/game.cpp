/*
 * Answers who stands where, moves workers over the ground, raises towers and hands out the powers
 * between turns. A step goes through walk, which finds the target, lets the Harpies push the
 * worker on, and then sends him through a whirlpool. Worker levels are copies of the board's
 * heights, so code that moves a worker refreshes both together. dealPowers works out each side's
 * present power from the god it was given, and the lookups here go by one or both of these.
 */
#include "legacy/ai/board/game.h"

#include <algorithm>

#include "match/catalogue/cards.h"
#include "match/model/token_lists.h"

namespace legacy {

// Finds a god by the given name or by the present power, so one whose power is taken away still
// counts as playing. The first match in player order is returned, or -1.
int KelvarionGame2::CheckIfGodisPlaying(God god) const {
  const auto found =
      std::ranges::find_if(m_Players, [&](const Side& s) { return s.StaticGodName == god || s.GodName == god; });
  return found == m_Players.end() ? -1 : int(found - m_Players.begin());
}

// A square off the board names nobody, even if a worker's record holds such a square. If two
// workers share one, the lower player number comes first, then the lower worker number.
PawnName KelvarionGame2::pawnAt(Square s) const {
  if (!s.onBoard()) return {};
  for (std::size_t p = 0; p < m_Players.size(); ++p)
    for (std::size_t w = 0; w < m_Players[p].m_Pawns.size(); ++w)
      if (m_Players[p].m_Pawns[w].at == s) return {int(p), int(w)};
  return {};
}

std::optional<God> KelvarionGame2::WhoIsThere(Square s) const {
  const PawnName pawn = pawnAt(s);
  if (!pawn.set()) return std::nullopt;
  return side(pawn.player).GodName;
}

// Searches for two workers, one after the other in the list, who don't touch. Finding none means
// true, so a side with a single worker passes.
bool KelvarionGame2::PawnAreNeighbouring(int playerid) const {
  return std::ranges::adjacent_find(side(playerid).m_Pawns, [](const Worker& a, const Worker& b) {
           return !a.at.touches(b.at);
         }) == side(playerid).m_Pawns.end();
}

std::vector<PawnName> KelvarionGame2::opponentsOf(int playerid) const {
  std::vector<PawnName> all;
  for (int p = 0; p < int(m_Players.size()); ++p)
    for (int w = 0; p != playerid && w < int(side(p).m_Pawns.size()); ++w) all.push_back({p, w});
  return all;
}

bool KelvarionGame2::HeraForbids(int playerid, Square s) const {
  const int hera = CheckIfGodisPlaying(God::Hera);
  return hera != -1 && hera != playerid && s.onEdge();
}

// --- How the ground moves workers

Square HarpiesPushMe(const KelvarionGame2& game, int playerid, Square start, Square delta) {
  // The first square is taken as given; only those after it are tested.
  if (!game.isPlayingGod(God::Harpies) || game.side(playerid).GodName == God::Harpies) return delta;
  Square way = delta;
  // Each square is compared with the one before it, not with the start. From x = -2 with delta (1,
  // 0) over level ground the result is (4, 0); a higher square at x = 1 stops him at x = 0, which
  // gives (2, 0).
  for (Square next = way + delta; (start + next).onBoard(); next = next + delta) {
    if (game.m_Board[start + next] > game.m_Board[start + way] || !game.isFree(start + next)) break;
    way = next;
  }
  return way;
}

void TransferPawnThroughWhirpool(const KelvarionGame2& game, Worker& worker) {
  const Square twin = token::otherWhirlpool(game, worker.at);
  // With no twin, or with somebody on it, the worker stays where he landed.
  if (!twin.set() || !game.isFree(twin)) return;
  worker = {twin, game.m_Board[twin]};
}

Square TransformUraniaCoordinates(God god, Square start, Square delta) {
  return god == God::Urania ? wrapped(start + delta) : start + delta;
}

Walked walk(KelvarionGame2& game, PawnName pawn, Square delta) {
  Worker& worker = game.worker(pawn);
  // Saved now, because the record is overwritten below.
  const int before = worker.level;
  const Square target = TransformUraniaCoordinates(game.side(pawn.player).GodName, worker.at, delta);
  // Once Urania's step has wrapped round the board, delta no longer points from the start to the
  // target, so the push is left out.
  const bool acrossTheEdge = target != worker.at + delta;
  const Square landing = acrossTheEdge ? target : worker.at + HarpiesPushMe(game, pawn.player, worker.at, delta);
  worker = {landing, game.m_Board[landing]};
  TransferPawnThroughWhirpool(game, worker);
  // Tells of the landing square, while the worker's record may already be on the other whirlpool;
  // wins needs both.
  return {before, game.m_Board[landing], landing};
}

// --- How the ground grows

void placeBlock(KelvarionGame2& game, Square s) {
  // Asked before the raise: a block on level 3 is the dome that Chronus and Chaos count.
  if (game.m_Board[s] == 3) {
    game.GodChronusNumberofDomes += game.isPlayingGod(God::Chronus);
    game.ChaosCardsIndex += game.isPlayingGod(God::Chaos);
  }
  ++game.m_Board[s];
  token::remove(game.WhirpoolTokenPosition, s);
  if (token::inspiration(game, s)) game.BuiltOnInspiration = true;
}

// Changes the height in a copy and nothing else: tokens and counters stay as they were, unlike
// with placeBlock.
KelvarionGame2 withBlock(const KelvarionGame2& game, Square s) {
  KelvarionGame2 built = game;
  ++built.m_Board[s];
  return built;
}

// --- Between two turns

namespace {

std::optional<God> powerOfCard(const KelvarionGame2& game) {
  const auto card = std::size_t(game.ChaosCardsIndex);
  // The deck must be there before its size is asked, and a negative index is turned away here,
  // since the cast above has made it a huge number.
  if (!game.ChaosCardsDeck || game.ChaosCardsIndex < 0 || card >= game.ChaosCardsDeck->size()) return std::nullopt;
  return findGod(&GodNames::card, (*game.ChaosCardsDeck)[card].GodName);
}

// The order decides: Circe's borrowed power first, then the loss to the player she took it from,
// so that a robbed Chaos is a Mortal and no card is read. Chaos without a card keeps his present
// power.
God powerOf(const KelvarionGame2& game, int player) {
  const Side& side = game.side(player);
  if (side.StaticGodName == God::Circe && game.GodCirceGetPower) return game.GodCircePowerName;
  if (game.GodCirceGetPower && game.GodCircePowerId == player) return God::Mortal;
  if (side.StaticGodName == God::Chaos) return powerOfCard(game).value_or(side.GodName);
  return side.StaticGodName;
}

}  // namespace

// Clears the last loan first, so it can be called again at each turn.
void dealPowers(KelvarionGame2& game) {
  game.GodCirceGetPower = false;
  game.GodCircePowerName = God::Mortal;
  game.GodCircePowerId = -1;
  const int players = int(game.m_Players.size());
  for (int p = 0; p < players && game.isPlayingGod(God::Circe); ++p) {
    // Circe takes from a player whose workers stand apart; if several do, the last one counts.
    if (game.side(p).StaticGodName == God::Circe || game.PawnAreNeighbouring(p)) continue;
    game.GodCirceGetPower = true;
    game.GodCircePowerName = game.side(p).StaticGodName;
    game.GodCircePowerId = p;
  }
  // Waits until the search is over, as Circe may sit before the player she takes from.
  for (int p = 0; p < players; ++p) game.side(p).GodName = powerOf(game, p);
}

std::string PrintBoard(const KelvarionGame2& game) {
  std::string text;
  for (int z = 2; z >= -2; --z) {
    for (int x = -2; x <= 2; ++x) {
      const int height = game.m_Board[{x, z}];
      const int owner = game.WhoIsThisPawnOwner({x, z});
      // A free square shows its height, a worker a letter: on level 2 player 0 is C and player 1
      // is S.
      if (owner == -1)
        text += std::to_string(height);
      else if (owner <= 1 && height <= 3)
        text += char((owner == 0 ? 'A' : 'Q') + height);
    }
    text += '\n';
  }
  return text;
}

}  // namespace legacy
