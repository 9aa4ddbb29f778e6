// Challenges: each god has one, a feat that its player may achieve. Once met it is kept for good, and shown as a
// trophy.
//
// Feats that happen in an action are told by the sequences and the turn flow with `unlock`. The others show on the
// board or at the end of the match: they are the rows of a table in challenges.cpp, looked at in every frame.
#pragma once

#include <array>
#include <bitset>

#include "match/catalogue/gods.h"
#include "match/room.h"

class Challenges : public Room {
 public:
  using Room::Room;

  void step();

  // In the campaign people earn them, in public online matches the player of this device.
  bool CanISubmitAnAchievement(int playerid) const;
  // The player has met this god's challenge: stored and reported once a seat, however often the match is played again.
  void unlock(God, int playerid);
  void ResetAchievementsVariables(bool restartgame);

  // Tests on the board.
  bool StraighLineOfFiveBlocks() const;  // all of one height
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
