// The board on which the earlier computer player tries out whole turns, with all that the gods have left on it.
//
// It is a value: whoever looks ahead works on a copy, and nobody has to take anything back. What gods leave behind has
// the names that it has in a match (match/model/turn_state.h).
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "match/catalogue/gods.h"
#include "match/model/square.h"
#include "match/model/turn_state.h"

class LegalActions;

namespace legacy {

struct Worker {
  Square at;      // kRemoved: out of the game
  int level = 0;  // of the ground under it
};
inline constexpr Square kRemoved{4, 4};

// A worker by its player and its number.
struct PawnName {
  int player = -1, pawn = -1;
  bool set() const { return player != -1 && pawn != -1; }
  friend bool operator==(PawnName, PawnName) = default;
};

struct Side {
  God GodName = God::Mortal;        // the power in force
  God StaticGodName = God::Mortal;  // the chosen god
  std::vector<Worker> m_Pawns;
};

// What a square can hold besides 0 to 3 blocks. Someone who only looks ahead takes every dome for a full tower.
inline constexpr int kFullTower = 4;
inline constexpr int kDomeOnGround = 5;  // 6 and 7: on one block, on two

// What the last action has brought.
struct ActionResult {
  PawnName SteppedUpOneLevel;       // the worker that has won by it
  int PanSteppingDown2 = -1;        // Pan's worker that came down two levels, and so has won
  bool BuiltOnInspiration = false;  // on one of Clio's coins
  Square domebuilt;                 // the last dome
};

struct KelvarionGame2 : BoardTokens, GodPowers, HeroPowers, ActionResult {
  std::vector<Side> m_Players;
  PerSquare<int> m_Board;
  int activeplayer = 0;  // who acts
  int TurnNumber = 0;    // of the match: looking ahead doesn't count
  int thinker = 0;       // for whom the computer plays; positions are judged from his side

  // What the rules engine allows in the match: pushes, lures, extra workers and tokens are known from there only. None:
  // there is no match behind this board.
  const LegalActions* offered = nullptr;
  PerSquare<bool> MoveSafe;  // known to be free of Tartarus's abyss

  // --- Who plays and who stands where
  Side& active() { return m_Players[std::size_t(activeplayer)]; }
  const Side& active() const { return m_Players[std::size_t(activeplayer)]; }
  Side& side(int player) { return m_Players[std::size_t(player)]; }
  const Side& side(int player) const { return m_Players[std::size_t(player)]; }
  Worker& worker(PawnName p) { return side(p.player).m_Pawns[std::size_t(p.pawn)]; }
  const Worker& worker(PawnName p) const { return side(p.player).m_Pawns[std::size_t(p.pawn)]; }
  bool hasTwoWorkers() const { return active().m_Pawns.size() == 2; }  // the active player

  int SeleneFemaleWorker() const { return GodSeleneFemaleWorker[std::size_t(activeplayer)]; }  // -1: she is gone

  int CheckIfGodisPlaying(God) const;  // who chose it or has its power now; -1: nobody
  bool isPlayingGod(God god) const { return CheckIfGodisPlaying(god) != -1; }
  PawnName pawnAt(Square) const;
  int WhoIsThisPawnOwner(Square s) const { return pawnAt(s).player; }
  std::optional<God> WhoIsThere(Square) const;
  bool isFree(Square s) const { return !pawnAt(s).set(); }
  bool PawnAreNeighbouring(int playerid) const;
  std::vector<PawnName> opponentsOf(int playerid) const;  // their workers, in order
  // With Hera on the board nobody else wins on its edge.
  bool HeraForbids(int playerid, Square) const;
};

// --- How the ground moves workers

// The way that a step really takes: the Harpies drive others on, as long as it doesn't go up.
Square HarpiesPushMe(const KelvarionGame2&, int playerid, Square start, Square delta);
// Through a whirlpool, if its twin is free.
void TransferPawnThroughWhirpool(const KelvarionGame2&, Worker&);
// Where a step or a build ends: for Urania the board has no edge.
Square TransformUraniaCoordinates(God, Square start, Square delta);

struct Walked {
  int before;      // the level that it left
  int landed;      // the level that it stepped onto
  Square landing;  // and that square, where a whirlpool may have taken it away from
};
Walked walk(KelvarionGame2&, PawnName, Square delta);

// --- How the ground grows

void placeBlock(KelvarionGame2&, Square);
KelvarionGame2 withBlock(const KelvarionGame2&, Square);  // and nothing else has changed

// --- Between two turns

// Which power each player has now: Circe takes one away from workers that stand apart, Chaos has that of his card.
void dealPowers(KelvarionGame2&);

// Five rows, the far one first: a digit for an empty square, "A" to "D" and "Q" to "T" for a worker of the first and
// the second player on level 0 to 3.
std::string PrintBoard(const KelvarionGame2&);

}  // namespace legacy
