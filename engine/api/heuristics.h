// How good a position is for each player, and which actions to try first: what the searches know about the game.
//
// A score adds up what the player's workers can reach in one move (how many squares, how high), what the opponents
// can't stop, and what the player's god makes of the board. All weights can be set in the game's settings, under their
// own names.
#pragma once

#include <array>
#include <cstdint>

#include "engine/foundation/config_map.h"
#include "engine/rules/heuristics.h"
#include "engine/rules/kelvarion_game.h"

namespace kelvarion {

class KelvarionHeuristics final : public Heuristics {
 public:
  // Throws std::invalid_argument if "hw" isn't a list of four whole numbers or more.
  KelvarionHeuristics(const KelvarionGame& game, const orvu::Value& config);

  Scores calcHeuristics(const KelvarionGame& game) const override;
  MoveOrder recommendedMoveOrder(KelvarionGame& game, orvu::Random& random) const override;
  bool isStable(const KelvarionGame& game) const override;

  // A much simpler judgement, in place of the other one when `enableQuorrinHeuristic` is set.
  Scores calcQuorrinHeuristics(const Position& position) const;

  static int MinSquareDistanceFromMe(const Position& position, int player, int pawn);  // to a worker of another player
  static bool useDiags(const Position& position);  // somebody's power makes workers mad: diagonals count
  static int postPandoraHeight(int height);        // of a square once its box is opened

  // --- Weights. Those of a god count only for the player who has it.
  int coverageWt;               // a square within reach
  int positionWt;               // a way to go
  int heightWt;                 // a point of height within reach (see hw)
  int pieceWt;                  // a worker on the board
  int unreachableByOpponentWt;  // a square that only others reach
  int partitionWt;              // a point of the best climb that nobody can disturb
  int chronusTowerWt;
  int pygmalionTowerWt;
  int gerasCoinWt;
  int cheloneTurnWt;
  int cheloneCloseWt;
  int sisyphusDomeWt;
  int erosLevel1Wt;
  int erosTogethernessWt;
  int caryatidsFreedomWt;
  int clioCoinWt;
  int hadesDropWt;
  int mnemosyneBuildTokenWt;
  int pandoraTallWt;
  int panBonusWt;
  int arachneBonusWt;
  int charybdisBonusWt;   // a whirlpool within reach
  int charybdisBonus3Wt;  // Charybdis's own one on the third level, out of reach
  int daedalusBonusWt;
  int dorvekArachneBonusWt;
  int bellerophonBonusWt;
  int morpheusWt;
  int maenadsNeighbourWt;

  bool enableMoveOrdering;
  int goodMoveCount;  // so many actions are put first
  bool enableQuintessence;
  bool enableQuorrinHeuristic;
  std::array<int, 4> hw{0, 1, 4, 9};        // points for a square within reach, by its height
  std::array<int, POWER_COUNT> heroicWt{};  // for a heroic power that isn't used up, by power

 private:
  struct Reach;

  int movementTerm(const Position& position, int player, Reach& reach) const;  // fills the reach
  int powerTerm(const Position& position, int player, const Reach& reach) const;
  int whirlpoolTerm(const Position& position, int player, uint32_t reached) const;
  static int bestPartition(const Position& position, int player, const Reach& reach, uint32_t others);
  static int addMnemosyneTokens(const Position& position, int player, Reach& reach);
  static uint32_t slide(const Position& position, int player, int man, uint32_t squares);

  void readHeightWeights(const orvu::Value& config);
  void readHeroicWeights(const orvu::Value& config);
};

}  // namespace kelvarion
