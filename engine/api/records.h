// What the engine answers with: plain records, made from a position at that moment and never changed afterwards.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/foundation/config_map.h"

class KelvarionGame;

namespace api {

struct BoardCellForApi {
  int height = 0;  // blocks, plus 4 for a dome: 7 is a complete tower
  bool isDome = false;
  int owner = 0;        // player whose worker stands here, 0 = none
  int pieceIndex = -1;  // which of the player's workers
  std::string tokensAsCSV;
  std::string label;  // "a1" to "e5"

  bool operator==(const BoardCellForApi&) const = default;
};

struct PiecesForApi {
  // Mind the names: row is the column ("a" = 0), col the row ("1" = 0). Both -1 for a worker off the board.
  int row = -1;
  int col = -1;
  std::string cell = "Off";
  int owner = 0;
  int idx = 0;
  bool female = true;    // every worker with an even index
  std::string traits{};  // such as "Mad,Female"

  bool operator==(const PiecesForApi&) const = default;
};

struct StateForApi {
  StateForApi() = default;
  explicit StateForApi(KelvarionGame& game);

  std::vector<std::vector<BoardCellForApi>> boardCells;  // [x][y]: column, then row
  std::vector<std::vector<PiecesForApi>> pieces;         // by player; 0 is nobody
  int playerToMove = 0;
  std::string stateDescription;
  std::vector<std::string> powers;       // by player: "Apollo", "Man"; nobody has none
  std::vector<std::string> powerStates;  // by player: "Lost", "Hero Power=Used", …
  int turnNumber = 0;
  int winner = 0;  // below 0: ended without one

  std::string toJsonString() const;  // throws: a snapshot has no text form
};

struct MoveDescriptor {
  std::string move;      // "c3->d4"
  std::string moveType;  // "Step"
};

struct MoveDetails {
  std::string move;
  int visits = 0;    // positions that the search scored below this move
  double value = 0;  // from -1, lost, to 1, won

  orvu::Map toJson() const;
};

struct PowerDetailsForApi {
  std::string name;
  int startPieces = 0;
};

// The squares that may follow a half-entered path, as the rest of an action's text: "->d4", "->d4=>e5".
struct IncrementalMovesForApi {
  std::vector<std::string> terminalMoves;  // the move may end there
  std::vector<std::string> internalMoves;  // it may go on from there
};

}  // namespace api
