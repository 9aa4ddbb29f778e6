// The board on which the earlier computer player thinks: heights, workers, and whose step it is. It knows no gods.
//
// Squares are (x, z) from 0 to 4, numbered column by column: x * 5 + z.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace legacy {

inline constexpr int kSide = 5;
inline constexpr int kSquares = kSide * kSide;
inline constexpr int kTop = 3;   // who steps up here wins
inline constexpr int kDome = 4;  // nobody stands or builds here

struct Coord {
  int x;
  int z;
};

constexpr int Serialize(int x, int z) { return x * kSide + z; }
constexpr Coord Deserialize(int square) { return {square / kSide, square % kSide}; }

// Where a worker is in its turn. Also the kind of a step, which is MOVE or BUILD.
enum class StatusAi { NEW, MOVE, BUILD, END, ERROR };

StatusAi NextStatus(StatusAi status);  // NEW, MOVE, BUILD, END, and NEW again

struct Pawns {
  int x = 0;
  int z = 0;
  StatusAi PlayerStatus = StatusAi::NEW;

  void GoToNextStatus() { PlayerStatus = NextStatus(PlayerStatus); }
};

struct Players {
  std::string GodName;
  std::vector<Pawns> Pawn;
};

struct Kelvarion {
  std::array<std::array<int, kSide>, kSide> Board{};      // heights, [x][z]
  std::array<std::array<bool, kSide>, kSide> Occupied{};  // true exactly where a worker stands
  int activeplayer = 0;
  std::vector<Players> Player;
};

// One step of a worker: it goes to (x, z), or builds there.
struct Actions {
  StatusAi ActionType = StatusAi::MOVE;
  int playerid = 0;
  int pawnid = 0;
  int startx = 0;  // where the worker stands before the step
  int startz = 0;
  int x = 0;
  int z = 0;
  int score = 0;          // of the position after it, where steps are sorted
  bool isKiller = false;  // it refuted this position before
};

bool CompareActions(const Actions& a, const Actions& b);  // the same step, whatever its score

// What stands on one square. Without a worker it is the height.
enum class Piece : std::uint8_t {
  None,
  Base,
  Middle,
  Top,
  Dome,
  Player1Level0 = 5,  // up to level 3
  Player2Level0 = 10,
  Player2Level3 = 13,
};

Piece GetPiece(int level, int player);                                      // player -1: nobody
int WhoIsThisPawnOwner(const std::vector<Players>& players, int x, int z);  // -1: nobody

// 25 characters, one a square: its height, or "A" to "D" and "Q" to "T" for a worker of the first and the second player
// on height 0 to 3.
std::string PrintBoard(const Kelvarion& game);

// A number for each position, kept up to date step by step.
struct ZobristKey {
  using Key = std::uint64_t;

  // Throws std::invalid_argument if the text is shorter than a board.
  static Key ComputeBoardZobristKey(std::string_view board);
  static Key UpdateZobristKey(Key key, int square, Piece before, Piece after);

  // The board doesn't show whose step it is, nor which worker has to build. A table of positions needs both.
  static Key PlayerKey(int player);
  static Key MustBuildKey(int square);
};

}  // namespace legacy
