// StepLine: two devices carry out all steps in one order, each when the one before has ended here.
//
// What a player does goes to the host, and from there to both devices, his own too. There it waits in this line. The
// network calls `arrived`; the match takes the next one after its own frame step, so that what both devices do by
// themselves (an answer that can only be a pass, a worker that can't move) always comes before the next player's step.
#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <vector>

#include "match/commands/commands.h"
#include "match/room.h"

class StepLine : public Room {
 public:
  using Room::Room;

  // On one device at once. With two it goes out, but for a new step while another one is under way.
  void perform(std::vector<Command> step);

  void arrived(Command, int seat);  // from the host; whose device had sent it
  void frameStep();
  void clear();  // for another match

  // Nothing waits, nothing is being carried out, and nothing of this device is on its way. Who is on turn doesn't wait
  // for what the other one sends: it will be left out.
  bool isQuiet() const;
  // The next player's step may be here already, but it comes after what both devices do by themselves.
  bool isBetweenSteps() const { return running_ == 0 && sent_ == 0; }
  double unanswered() const;  // for so many seconds something that this device has sent hasn't come back
  // What both devices have heard of isn't carried out here yet.
  bool isBehind() const { return running_ > 0 || !waiting_.empty(); }
  template <class C>
  bool holds() const {  // such a command, which the other device may have carried out already
    return std::ranges::any_of(waiting_, [](const Waiting& w) { return std::holds_alternative<C>(w.command); });
  }

  // Asked of each command when its turn comes. False: it is left out, on both devices alike.
  std::function<bool(const Command&, int seat)> allows;

 private:
  struct Waiting {
    Command command;
    int seat;
    bool allowed = false;  // it has been asked
  };
  bool isFree() const;
  bool lacksItsAction() const;
  runtime::Sequence run(Command);

  std::deque<Waiting> waiting_;
  int sent_ = 0, running_ = 0;  // not carried out yet, and just now
  double sentAt_ = 0;           // real time, the first that isn't back
  bool removesBlock_ = false;   // the one that started last
};
