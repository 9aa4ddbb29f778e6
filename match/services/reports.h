// Reports: what a player has achieved, kept on this device.
#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "match/room.h"
#include "runtime/app.h"

class Reports : public Room {
 public:
  using Room::Room;

  // May he earn it? Always: what is earned without an account goes up at the next sign-in. Whether he has one:
  // `Account::signedIn`.
  static bool signedIn() { return true; }

  static void achieved(std::string_view achievement);  // such as "achievement_pan_challenge"

  // What was achieved for the first time, until the player has been told.
  static inline const runtime::PerApp<std::deque<std::string>> news{std::deque<std::string>()};

  // After a public online match: the rating, the win rate and the scroll that fills with wins, once a match.
  // `forceplayer`: who has won because the other one left; -1: the players' records tell.
  void UpdateElo(bool isDraw, int forceplayer = -1);

  // After any online match that is won at this device: one more victory of its god, on the board that all share.
  void CountVictory(int winner) const;
};
