// TurnClock: who takes too long for his turns in a public online match has lost.
//
// Each device counts for its own player and tells the other one. While one of the two has no line the clock stands, on
// both. But who is away in his own turns for more than a minute in all has bought enough time: the other device counts
// on, and his own takes that over when it hears of it.
#pragma once

#include <optional>

#include "match/commands/commands.h"
#include "match/room.h"

struct LineState;

class TurnClock : public Room {
 public:
  using Room::Room;

  // Whose time runs and whose steps count. While Gaea is asked in the other one's turn, hers do. -1: nobody's.
  int onTurn() const;
  void DecrementOnlineTimer();  // every frame
  // What this player has tapped before still counts; nothing that he taps now.
  bool isTimeUp() const;

  void hear(const command::UpdateTimerLeft&);  // from the other player's device
  std::optional<float> countOfOther() const;   // what this device has counted for the other player
  void hearCount(float seconds);               // and the other one for this player

 private:
  float& timeLeft() const;
  bool count(float& left, bool own, const LineState&);
  void waitForHandOver(const LineState&);

  double heardAt_ = 0;  // real time: the other device has said how much is left there
  double zeroAt_ = 0;   // until then this player had time left
  // Seconds of this match:
  float unsure_ = 0;    // have run off the clock since the other device was last heard
  float forgiven_ = 0;  // the other player was away in his turns
  float owed_ = 0;      // too long, when his next turn was about to begin
  float taken_ = 0;     // of this player's time, for the same
};
