/*
 * Compares two games field by field, and plays a game out at random. The comparison gathers a line
 * of text for each mismatch, and two positions count as the same when that text stays empty, so
 * whatever is added to the report also tightens the test.
 */
#include "engine/rules/inspection.h"

#include "engine/foundation/random.h"

namespace kelvarion {

namespace {

// An absent record gives "none" whatever its entries hold, so sameRecord finds two absent ones
// equal.
std::string textOf(const PowerRecord& record) {
  std::string text = "[";
  for (int i = 0; i < record.length; ++i) text += (i ? "," : "") + std::to_string(record[i]);
  return record.present() ? text + "]" : "none";
}

bool sameRecord(const PowerRecord& a, const PowerRecord& b) { return textOf(a) == textOf(b); }

}  // namespace

std::string reportPositionDifferences(KelvarionGame& game, KelvarionGame& other) {
  std::string text;
  const auto differ = [&](bool different, const char* what) {
    if (different) text += std::string(what) + " mismatch\n";
  };
  const auto compare = [&](const std::string& what, auto mine, auto theirs) {
    if (mine != theirs) text += what + ", " + std::to_string(mine) + " vs " + std::to_string(theirs) + "\n";
  };

  differ(game.mover != other.mover, "Mover");
  differ(game.numPlayers != other.numPlayers, "Player count");
  differ(game.numActions() != other.numActions(), "Action count");
  // Actions are matched by their description and not by their place, so the same actions in
  // another order are no mismatch here.
  for (int i = 0; i < other.numActions(); ++i) {
    const std::string action = other.actionDescription(i);
    if (game.actionIndex(action) < 0) text += "Action description mismatch: " + action + " not found in move list\n";
  }
  differ(game.gettheSeed() != other.gettheSeed(), "Seed");
  differ(game.winner != other.winner, "Winner");

  for (std::size_t i = 0; i < game.board.size(); ++i)
    compare("Board mismatch index " + std::to_string(i), game.board[i], other.board[i]);
  for (std::size_t i = 0; i < game.playerStateFlags.size(); ++i)
    compare("playerStateFlags mismatch index " + std::to_string(i), game.playerStateFlags[i],
            other.playerStateFlags[i]);
  for (std::size_t i = 0; i < game.extendedPlayerState.size(); ++i) {
    const PowerRecord &mine = game.extendedPlayerState[i], &theirs = other.extendedPlayerState[i];
    if (!sameRecord(mine, theirs))
      text += "extendedPlayerState mismatch " + textOf(mine) + " vs " + textOf(theirs) + "\n";
  }
  differ(game.last != other.last, "last");
  differ(game.workerOutOfPosition != other.workerOutOfPosition, "workerOutOfPosition");
  for (std::size_t i = 0; i < game.pieces.size(); ++i)
    for (std::size_t j = 0; j < game.pieces[i].size(); ++j)
      compare("pieces mismatch index [" + std::to_string(i) + "][" + std::to_string(j) + "]", game.pieces[i][j],
              other.pieces[i][j]);
  differ(game.state != other.state, "state");
  differ(game.completeTowerCount != other.completeTowerCount, "completeTowerCount");
  return text;
}

bool isSamePosition(KelvarionGame& game, KelvarionGame& other) {
  return reportPositionDifferences(game, other).empty();
}

int randomPlayout(KelvarionGame& game) {
  // Kept from before the play, because `mover` changes with the turns and the score is for whoever
  // was to act at the start. The moves are made in `game` itself, so a caller who still needs the
  // position must pass a copy.
  const int player = game.mover;
  orvu::Random random;
  // The limit on moves can stop the play before the game is decided; mcScore then judges the
  // position reached.
  while (!game.isTerminal() && game.histCount < KelvarionGame::MAX_MOVES)
    game.applyNthAction(random.next(game.numActions()));
  return game.mcScore(player);
}

bool canSwap(KelvarionGame& game) { return game.actionIndex("Swap") >= 0; }

}  // namespace kelvarion
