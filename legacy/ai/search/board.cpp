/*
 * Translates the board into pieces, text and random keys. PrintBoard writes the text that
 * ComputeBoardZobristKey reads for a starting key; after that UpdateZobristKey follows single
 * squares, so both ways must agree on the same Piece for a square.
 */
#include "legacy/ai/search/board.h"

#include <random>
#include <stdexcept>

namespace legacy {

// ERROR leads to ERROR again, so a worker can't leave it by going on.
StatusAi NextStatus(StatusAi status) {
  switch (status) {
    case StatusAi::NEW:
      return StatusAi::MOVE;
    case StatusAi::MOVE:
      return StatusAi::BUILD;
    case StatusAi::BUILD:
      return StatusAi::END;
    case StatusAi::END:
      return StatusAi::NEW;
    default:
      return StatusAi::ERROR;
  }
}

bool CompareActions(const Actions& a, const Actions& b) {
  return a.ActionType == b.ActionType && a.playerid == b.playerid && a.startx == b.startx && a.startz == b.startz &&
         a.x == b.x && a.z == b.z;
}

// Level 2 gives 2 without a worker, 7 for player 0 and 12 for player 1. Bare ground and values out
// of range give None.
Piece GetPiece(int level, int player) {
  if (player == -1) return level >= 1 && level <= kDome ? Piece(level) : Piece::None;
  if (level < 0 || level > kTop || player < 0 || player > 1) return Piece::None;
  return Piece(int(player == 0 ? Piece::Player1Level0 : Piece::Player2Level0) + level);
}

int WhoIsThisPawnOwner(const std::vector<Players>& players, int x, int z) {
  for (std::size_t player = 0; player < players.size(); ++player)
    for (const Pawns& pawn : players[player].Pawn)
      if (pawn.x == x && pawn.z == z) return int(player);
  return -1;
}

std::string PrintBoard(const Kelvarion& game) {
  std::string text;
  for (int square = 0; square < kSquares; ++square) {
    const auto [x, z] = Deserialize(square);
    const int height = game.Board[x][z];
    const int owner = WhoIsThisPawnOwner(game.Player, x, z);
    // The second player on height 2 is 'S'. A worker whose piece is None adds no letter, which
    // makes the text too short for a key.
    if (owner == -1)
      text += std::to_string(height);
    else if (GetPiece(height, owner) != Piece::None)
      text += char((owner == 0 ? 'A' : 'Q') + height);
  }
  return text;
}

namespace {

constexpr int kSlots = 16;  // a square; pieces leave the last two free
constexpr int kPlayerSlot = 14;
constexpr int kMustBuildSlot = 15;

ZobristKey::Key randomKey(int square, int slot) {
  static const auto table = [] {
    std::array<ZobristKey::Key, kSquares * kSlots> keys;
    std::mt19937_64 random(0);  // the same keys in every run: a search can be repeated
    for (ZobristKey::Key& key : keys) key = random();
    return keys;
  }();
  // Each square owns 16 neighbouring keys: square 7 with slot 12 is entry 124 of 400.
  return table[square * kSlots + slot];
}

Piece pieceOf(char letter) {
  if (letter >= '1' && letter <= '4') return Piece(letter - '0');
  if (letter >= 'A' && letter <= 'D') return GetPiece(letter - 'A', 0);
  if (letter >= 'Q' && letter <= 'T') return GetPiece(letter - 'Q', 1);
  return Piece::None;
}

}  // namespace

ZobristKey::Key ZobristKey::ComputeBoardZobristKey(std::string_view board) {
  if (board.size() < kSquares) throw std::invalid_argument("A board has 25 squares: " + std::string(board));
  Key key = 0;
  // Empty ground has a key too, so a first build swaps None for Base like any other change.
  // Characters after the 25th are ignored.
  for (int square = 0; square < kSquares; ++square) key ^= randomKey(square, int(pieceOf(board[square])));
  return key;
}

ZobristKey::Key ZobristKey::UpdateZobristKey(Key key, int square, Piece before, Piece after) {
  // XOR undoes itself: the same call with before and after exchanged restores the old key.
  return key ^ randomKey(square, int(before)) ^ randomKey(square, int(after));
}

ZobristKey::Key ZobristKey::PlayerKey(int player) { return randomKey(player, kPlayerSlot); }
ZobristKey::Key ZobristKey::MustBuildKey(int square) { return randomKey(square, kMustBuildSlot); }

}  // namespace legacy
