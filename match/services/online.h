// Online: two devices play one match.
//
// What a player does is a command (match/commands). It goes to the host, who has both devices carry it out, the sender
// too. How commands travel is the network's business: it implements CommandSender on the players' network objects, and
// gives what arrives to `gm.line()`.
#pragma once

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
  LineState lineState() const;   // whole without a connection
  bool isParted() const;         // one of the two has no line

  // Arguments come from outside: what doesn't fit the match is dropped, with a line in the log.
  //
  // An action that another device has told its engine already: so does this one, and both write the message into the
  // match log. The sender only logs.
  void CallAi(const command::CallAi&);
  void introduce(const command::AlignNameandColorsELO&);

  // Both engines know the same actions. A device that says otherwise for long is no longer waited for, nor one that
  // says so again and again in a turn.
  bool devicesInStep() const;
  void hear(const command::UpdateTurn&);
  void countWaiting();  // every frame
  // Seconds for which the other device hasn't confirmed what this player did, while he waits for it.
  double unconfirmed() const;

  // Who leaves a running match loses it, unless the other one is out of reach: whose own line is lost would else only
  // have to pull his cable. The other one hears it as soon as he can, and nobody waits for his answer: he may be gone.
  bool losesByLeaving() const;
  void leave();
  void StopServer(int stopper);      // a player who left; -1: nobody did, there is only something to stop
  void lineIsGone();                 // this device has waited long enough for the other one
  void onPauseChanged(bool paused);  // who sends a public match to the background gives it up

 private:
  void refuse(const std::string& what);
  int decided() const;  // the winner, or -1
  void countFor(int winner);

  double apartSince_ = 0;  // real time: since then they aren't in step
  double waited_ = 0;      // seconds of this turn in which only the other device's count kept this player waiting
  int turn_ = -1;
};
