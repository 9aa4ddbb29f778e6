// One position of the game as plain data: copying it copies the game. Everything that the rules decide depends on this
// and nothing else.
#pragma once

#include <array>
#include <cstdint>
#include <type_traits>

#include "engine/rules/constants.h"
#include "engine/rules/geometry.h"
#include "engine/rules/phases.h"
#include "engine/rules/powers.h"

namespace kelvarion {

// --- The word of a square, taken apart and put together.
constexpr int Height(uint32_t word) { return static_cast<int>(word & M_HEIGHT); }
constexpr int Owner(uint32_t word) { return static_cast<int>((word & M_OWNER) >> S_OWNER); }
constexpr int pieceIdx(uint32_t word) { return static_cast<int>((word & M_INDEX) >> S_INDEX); }
constexpr uint32_t Flags(uint32_t word) { return word >> S_FLAGS; }
constexpr int TokenOwner(uint32_t word) { return static_cast<int>(Flags(word) & M_TOKEN_OWNER); }
constexpr uint32_t value(uint32_t flags, int pieceIdx, int owner, int height) {
  return flags << S_FLAGS | static_cast<uint32_t>(pieceIdx << S_INDEX | owner << S_OWNER | height);
}

// What a power has to remember beyond its counter. Absent for most.
struct PowerRecord {
  std::array<int16_t, 5> values{};
  int16_t length = -1;

  bool present() const { return length >= 0; }
  int operator[](int i) const { return values[i]; }
};

// Adonis' record: which of the opponent's workers must end the turn beside which of his.
struct AdonisOath {
  static constexpr int HEROIC = 128;  // can be kept only with the opponent's once-per-game power

  int manIdx, adonisIdx;
  bool heroic;

  explicit AdonisOath(const PowerRecord& record)
      : manIdx(record[0] & 7), adonisIdx(record[0] >> 3 & 7), heroic(record[0] & HEROIC) {}
};

// Gaea's record while she answers a dome: who built it, and in which phase that player goes on.
struct GaeaOffer {
  int builder;
  States next;
  int dome;

  GaeaOffer(int player, States state, int cell) : builder(player), next(state), dome(cell) {}
  explicit GaeaOffer(const PowerRecord& record)
      : builder(record[0]), next(static_cast<States>(record[1])), dome(record[2]) {}
  PowerRecord record() const {
    return {{static_cast<int16_t>(builder), static_cast<int16_t>(next), static_cast<int16_t>(dome)}, 3};
  }
};

struct Position {
  // --- The board. Write it through setCell only, which keeps the masks below.
  std::array<uint32_t, BOARD_SIZE> board{};

  // --- The players, from 1; entry 0 is nobody's.
  std::array<std::array<int8_t, MAX_WORKERS>, MAX_PLAYERS + 1> pieces{};  // squares of the workers, -1 off the board
  std::array<uint32_t, MAX_PLAYERS + 1> playerStateFlags{};               // entry 0: the global word
  std::array<PowerRecord, MAX_PLAYERS + 1> extendedPlayerState{};
  std::array<Powers, MAX_PLAYERS + 1> powers{};
  int8_t numPlayers = 0;

  // --- The turn.
  int8_t mover = 0;  // the player to act
  States state = States::ADD_BUILDER;
  int8_t last = -1;                 // square of the worker that acted last in this turn
  uint8_t workerOutOfPosition = 0;  // bits of the mover's workers that stand where they may not end the turn
  uint8_t turnNotes = 0;
  int8_t completeTowerCount = 0;
  int8_t winner = 0;  // 0 while playing, a player, or one of the codes in orvu::Game
  int32_t turnNumber = 0;
  int32_t histCount = 0;  // actions applied since the start
  int64_t hash = 0;       // changes only by what the actions carry

  // --- The board again, as sets of squares: one for each bit of the height, workers, and what may bind a step or a
  // build there (tokens, mazes, mad and tragic workers).
  std::array<uint32_t, 3> heightBits{};
  uint32_t occupied = 0;
  uint32_t marked = 0;

  void setCell(int cell, uint32_t word) {
    board[cell] = word;
    const uint32_t bit = 1u << cell;
    auto put = [&](uint32_t& set, bool in) { set = (set & ~bit) | (in ? bit : 0); };
    put(heightBits[0], word & 1);
    put(heightBits[1], word & 2);
    put(heightBits[2], word & 4);
    put(occupied, word & M_OWNER);
    put(marked, Flags(word) & (M_TOKEN_INFO | M_MAZE | BF_MAD | BF_TRAGIC));
  }

  // Squares with at least so many blocks, domes or not; none from 4 on.
  using Heights = std::array<uint32_t, 7>;
  Heights squaresByHeight() const {
    const uint32_t low = heightBits[0], high = heightBits[1];
    return {ALL_SQUARES, low | high, high, low & high};
  }

  int heightAt(int cell) const { return Height(board[cell]); }
  int ownerAt(int cell) const { return Owner(board[cell]); }
  int workerCount(int player) const { return power(powers[player]).count; }  // on and off the board
  int wind() const { return static_cast<int>((playerStateFlags[0] & M_WIND) >> S_WIND); }
  int counter(int player) const { return static_cast<int>(playerStateFlags[player] & M_COUNT); }

  // --- What bars a square. A token may do so for some players, for moves or for builds; the three tests of a whole
  // square differ in what else they count.
  bool protectedCell(int player, int cell, bool isMove, bool isBuild) const {
    return TokenOwner(board[cell]) != 0 && tokenProtects(player, cell, isMove, isBuild);
  }
  bool protectedCell(int player, int cell) const { return protectedCell(player, cell, false, true); }
  bool isDomed(int player, int cell) const;                  // has a dome, or looks so to this player
  bool isObstructed(int player, int cell) const;             // that, or a worker stands there
  bool isObstructedForMovement(int player, int cell) const;  // dome, worker, or barred to moves
  bool obstructedCell(int player, int cell) const;           // dome, worker, or barred to builds
  bool limusCell(int player, int cell) const;                // next to another player's Limus
  int charybdisFreeToken(int player) const;  // which of the player's whirlpools isn't on the board: 1, 0, -1 for none
  int charybdisDest(int dest, bool ignoreOccupation) const;  // where a whirlpool carries a worker from here, or -1

  // --- Workers, by their squares.
  int otherWorker(int player, int worker) const {
    return worker == pieces[player][0] ? pieces[player][1] : pieces[player][0];
  }
  bool nextToPower(int man, int player, Powers power) const;  // next to a worker of another player who holds it
  bool nextToAphrodite(int man, int player) const { return nextToPower(man, player, Powers::APHRODITE); }
  bool legalLastPosition(int player, int cell, int idx) const;  // may worker idx end its move here?
  bool workerSleepingDueToHypnus(int player, int idx) const;
  bool workerTrappedByDorvekArachne(int player, int man) const;
  CellList<BOARD_SIZE> petrified(int medusa) const;  // squares whose workers she turns to stone at the end of her turn
  bool winningByMovingAllowed(int player, int dest, uint32_t workerFlags) const;

  // --- Players.
  int peekNextPlayer() const;                             // after the mover, without those who have lost
  int findOpposingPower(int player, Powers power) const;  // the first other player who holds it, or -1
  States startState(int player) const;                    // the phase in which the player's turn begins
  int numMoves(int player) const;        // steps that the player's power lets one worker take in a move
  bool gerasNeedPass(int player) const;  // owes Geras a pass, and can't win before
  bool failedAdonis(int player) const;   // is obliged to stand beside Adonis, and doesn't

 private:
  bool tokenProtects(int player, int cell, bool isMove, bool isBuild) const;
};
static_assert(std::is_trivially_copyable_v<Position> && sizeof(Position) <= 256);

}  // namespace kelvarion
