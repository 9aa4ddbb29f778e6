#include "engine/api/records.h"

#include "engine/api/language.h"
#include "engine/foundation/errors.h"
#include "engine/rules/kelvarion_game.h"

namespace api {

using namespace kelvarion;

StateForApi::StateForApi(KelvarionGame& game)
    : boardCells(5),
      playerToMove(game.mover),
      stateDescription(game.stateDescription()),
      turnNumber(game.turnNumber),
      winner(game.winner) {
  for (int cell = 0; cell < BOARD_SIZE; ++cell) {
    const int height = game.heightAt(cell), owner = game.ownerAt(cell);
    boardCells[cell % 5].push_back({.height = height,
                                    .isDome = height > 3,
                                    .owner = owner,
                                    .pieceIndex = owner < 1 ? -1 : pieceIdx(game.board[cell]),
                                    .tokensAsCSV = game.cellTokens(cell),
                                    .label = cellName(cell)});
  }
  pieces.resize(game.numPlayers + 1);
  powers.resize(game.numPlayers + 1);
  powerStates.resize(game.numPlayers + 1);
  for (int player = 1; player <= game.numPlayers; ++player) {
    for (int idx = 0; idx < game.workerCount(player); ++idx) {
      PiecesForApi worker{.owner = player, .idx = idx, .female = idx % 2 == 0};
      if (const int cell = game.pieces[player][idx]; cell >= 0) {
        worker.row = cell % 5;
        worker.col = cell / 5;
        worker.cell = cellName(cell);
        worker.traits = game.workerTraits(cell);
      }
      pieces[player].push_back(std::move(worker));
    }
    powers[player] = std::string_view(power(game.powers[player]).displayName);
    powerStates[player] = game.inspectState(player);
  }
}

std::string StateForApi::toJsonString() const {
  throw orvu::NotSupportedException("The state of a game can't be written as JSON; save the engine instead");
}

orvu::Map MoveDetails::toJson() const {
  auto json = orvu::map();
  json->set(language::Keys::MOVE_DESCRIPTION, move);
  json->set(language::Keys::MOVE_SEARCH_VISITS, visits);
  json->set(language::Keys::MOVE_SEARCH_VALUE, value);
  return json;
}

}  // namespace api
