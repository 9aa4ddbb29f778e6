// Online: two devices play one match.
//
// What a player does is a command (match/commands). It goes to the host, who has both devices carry it out, the sender
// too. How commands travel is the network's business: it implements CommandSender on the players' network objects, and
// gives what arrives to `gm.line()`.
#pragma once

#include <optional>
#include <string>

#include "match/commands/commands.h"
#include "match/room.h"

// The line between the two devices, as far as this one can tell.
struct LineState {
  bool whole = true;
  bool ownLost = false;  // it is this device that has none
  double silence = 0;    // seconds since the other one was heard
  double away = 0;       // seconds in which this device had none, since the two have met
};

class CommandSender {
 public:
  virtual ~CommandSender() = default;
  virtual bool isMine() const = 0;  // of this device, and connected to the other one
  virtual bool send(Command) = 0;   // false: it can't be sent, and nothing will come of it
  virtual LineState line() const { return {}; }

  static CommandSender* ofThisDevice();  // null without a connection
};

class Online : public Room {
 public:
  using Room::Room;

  CommandSender* GetPS() const;  // of this device; null without a connection
  bool bothAreHere() const;      // the players of both devices
  bool isParted() const;         // they are, but one of them has no line

  // Arguments come from outside: what doesn't fit the match is dropped, with a line in the log.
  //
  // An action that another device has told its engine already: so does this one, and both write the message into the
  // match log. The sender only logs.
  void CallAi(const command::CallAi&);
  void introduce(const command::AlignNameandColorsELO&);
  void hear(const command::UpdateTurn&);
  void hear(const command::UpdateTimerLeft&);
  // Both engines know the same actions. A device that says otherwise for long is no longer waited for, nor one that
  // says so again and again in a turn.
  bool devicesInStep() const;
  void countWaiting();  // every frame
  // Seconds for which the other device hasn't confirmed what this player did, while he waits for it.
  double unconfirmed() const;
  // Every frame: a match that the other device doesn't begin or let go on, or a turn without an end, counts for nobody.
  void waitForOther();
  // Who leaves a running match loses it, unless the other one is out of reach: whose own line is lost would else only
  // have to pull his cable. The other one hears it as soon as he can, and nobody waits for his answer: he may be gone.
  bool losesByLeaving() const;
  void leave();
  void StopServer(int stopper);  // a player who left; -1: nobody did, there is only something to stop
  void lineIsGone();             // this device has waited long enough for the other one

  // Whose time runs and whose steps count. While Gaea is asked in the other one's turn, hers do. -1: nobody's.
  int onTurn() const;

  // The clock of a turn, every frame; in public matches only. Each device counts for its own player and tells the other
  // one; whose time is up has lost.
  //
  // While one of the two has no line it stands, on both. But who is away in his own turns for more than a minute in all
  // has bought enough time: the other device counts on, and his own takes that over when it hears of it.
  void DecrementOnlineTimer();
  // What this player has tapped before still counts; nothing that he taps now.
  bool isTimeUp() const;
  std::optional<float> countOfOther() const;  // what this device has counted for the other player
  void hearCount(float seconds);              // and the other one for this player
  void onPauseChanged(bool paused);           // who sends a public match to the background gives it up

 private:
  void refuse(const std::string& what);
  bool isHeldUp() const;
  bool turnIsEndless();
  int decided() const;  // the winner, or -1
  void countFor(int winner);
  float& clock() const;
  bool count(float& left, bool own, const LineState&);
  void waitForHandOver(const LineState&);

  double apartSince_ = 0, clockHeardAt_ = 0, waitsSince_ = -1;  // real time
  double zeroAt_ = 0;                                           // until then this player had time left
  int turn_ = -1, holder_ = -1;
  double heldSince_ = 0;        // real time: since then one and the same player is on turn
  std::size_t latestTurn_ = 0;  // began after so many actions
  double waited_ = 0;           // seconds of this turn in which only the other device's count kept this player waiting
  // Seconds of this match:
  float unsure_ = 0;    // have run off the clock since the other device was last heard
  float forgiven_ = 0;  // the other player was away in his turns
  float owed_ = 0;      // too long, when his next turn was about to begin
  float taken_ = 0;     // of this player's time, for the same
};
