// Reports: what a player has achieved, kept on this device.
#pragma once

#include <string_view>

#include "match/room.h"

class Reports : public Room {
 public:
  using Room::Room;

  // Achievements and ratings belong to an account. There is none outside the game yet, so whoever plays on this device
  // counts as signed in.
  static bool signedIn() { return true; }

  static void achieved(std::string_view achievement);  // such as "achievement_pan_challenge"

  // After a public online match: the rating, the win rate and the scroll that fills with wins, once a match.
  // `forceplayer`: who has won because the other one left; -1: the players' records tell.
  void UpdateElo(bool isDraw, int forceplayer = -1);
};
