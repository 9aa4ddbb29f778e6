// Challenges: each god has one. A row of a table says when it is met.
#pragma once

#include <array>
#include <bitset>

#include "match/catalogue/gods.h"
#include "match/room.h"

class Challenges : public Room {
 public:
  using Room::Room;

  void step();  // those that are looked at in every frame

  bool CanISubmitAnAchievement(int playerid) const;
  // The player has met this god's challenge: once a seat and scene it is stored and reported.
  void unlock(God, int playerid);
  void ResetAchievementsVariables(bool restartgame);

  // Tests on the board.
  bool StraighLineOfFiveBlocks() const;
  bool StraightLineOfThreeDomes(int playerid) const;
  bool AtLeastOneBlockPerCell() const;
  bool AnyPawnSurroundedByDomes(int playerid) const;
  bool AnyPawnInInitialPosition(int playerid) const;
  bool Pawns2LevelsDifference(int playerid) const;
  bool PanHas3WinningMoves(int playerid) const;
  bool CenterAllDomed() const;
  bool PawnAtGroundLevel(int playerid) const;

 private:
  std::array<std::bitset<kGods>, 2> reported_;
};
