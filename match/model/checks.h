// RuleChecks: may this worker do that now? All answers come from the engine's legal actions.
//
// What is particular to them: a god whose step is entered in parts (Artemis, Hermes, Triton, Atalanta) is judged by how
// the engine would continue the path so far, and choices that the player makes on screen (a dome on a low tower) decide
// between actions that are both legal. Only workers that are hidden from the opponent need rules of the match's own.
//
// `start` is the worker's square, `delta` the offset to the target.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "match/catalogue/gods.h"
#include "match/model/actions.h"
#include "match/model/pawn_manager.h"

class Match;

class RuleChecks {
 public:
  explicit RuleChecks(Match& match) : gm(match) {}

  // --- Moves
  bool CheckIfMovementValid(int playerid, int pawnid, Square start, Square delta,
                            bool SkipPersephoneCheck = false) const;
  bool CheckIfCanStepUp(int playerid, int pawnid, Square start) const;  // by exactly one level
  bool GodHypnusCanIMove(int playerid, int pawnid) const;

  // Paths entered step by step. The path so far begins with its first cell: "a1", "a1->b2".
  struct Continuations {
    std::vector<std::vector<Hop>> internalMoves;  // after these the path may go on
    std::vector<std::vector<Hop>> terminalMoves;  // after these it may end
    static bool reaches(const std::vector<std::vector<Hop>>&, Square);
  };
  const Continuations& continuations(std::string_view path) const;

  // --- Builds
  bool CheckIfBuildValid(int playerid, int pawnid, Square start, Square delta) const;
  bool CheckIfDestroyValid(Square target) const;  // a block may be taken away there: Ares, Medea
  bool CheckIfRemoveBlockValid(Square target) const { return CheckIfDestroyValid(target); }
  bool CheckIfICanPlaceTalusToken(Square) const;

  // --- Workers of the opponent
  bool CheckIfSelectValid(Square start, Square delta, bool checkfloor, bool checkdelta) const;
  bool CheckIfEliminateValid(int playerid, Square start, Square delta) const;  // Medusa, Theseus
  bool CheckIfCanBePushedBack(Square worker) const;
  bool CheckIfSwapValid(int playerid, Square) const;
  bool CheckIfICanBeLuredSouth(Square worker) const;  // also ferried, cornered: moved by force
  bool CheckIfOdysseus(Square worker) const { return CheckIfICanBeLuredSouth(worker); }

  // --- Extra workers
  bool CheckIfJasonCanPlacePawn(Square) const;
  bool CheckIfGaeaCanPlacePawn(Square s) const { return CheckIfJasonCanPlacePawn(s); }
  bool CheckIfGaeaCanPlacePawnPossible(Square dome) const;  // next to it

  // --- How much is left to do. The kind is Move, Build, Destroy or Eliminate.
  int CheckifNumber(int playerid, Step kind, Square worker) const;

  // --- Who stands near. The square itself counts; a square with an inspiration token is near nobody.
  bool CheckIfNeighbourGod(God, Square) const;
  bool CheckIfNeighbourAphrodite(int playerid, Square) const;               // the opponent's
  bool CheckIfNeighbourLimus(int playerid, Square) const;                   // the opponent's
  bool CheckIfNeighbourPlayerId2(int playerid, Square, bool myself) const;  // up to two squares away
  bool CheckIfSomeoneisNeighbouringme(int playerid) const;
  bool CheckIfICanReachGod(God, int playerid, int pawnid, Square start) const;

  // --- What the opponent's god takes away from the mover.
  const std::vector<Action>& movesPreventedByOtherPower() const;
  bool lostByOtherPower() const;                                      // without it the turn could be completed
  std::vector<Square> squaresPreventedByAthena(Square worker) const;  // where it could step but for her

 private:
  bool entersPath(int playerid) const;
  std::string artemisPath(Square here) const;
  bool wantsLowDome(int playerid) const;
  int countMoves(int playerid, Square worker) const;
  bool nearOpponent(int playerid, God, Square) const;
  // Rules of the match's own, for squares where the opponent's worker is hidden (hidden_workers.cpp).
  bool CheckIfMovementValidOld(int playerid, int pawnid, Square start, Square delta, bool SkipPersephoneCheck) const;
  bool CheckIfBuildValidOld(int playerid, Square start, Square delta) const;

  Match& gm;
  // Answers that cost a clone of the engine, kept until the position changes.
  struct Cache {
    std::uint64_t stamp = ~std::uint64_t(0);
    std::vector<std::pair<std::string, std::unique_ptr<Continuations>>> continuations;
    std::optional<std::vector<Action>> preventedByPower, preventedByAthena;
    std::optional<bool> lostByPower;
  };
  mutable Cache cache_;
  Cache& cache() const;
};
