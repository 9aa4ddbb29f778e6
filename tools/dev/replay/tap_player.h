// TapPlayer: plays actions of the engine as a person would, by taps and buttons. A sequence that waits with the match;
// it fails with the reason when an action can't be entered.
//
//   TapPlayer player(gm, finger);
//   runtime::Sequence playing = player.play(parseAction("c3->d4"));
//   co_await std::move(playing);
#pragma once

#include <string_view>

#include "match/model/actions.h"
#include "tools/dev/replay/finger.h"

namespace replay {

class TapPlayer {
 public:
  TapPlayer(GameManager& match, Finger& hand) : gm(match), finger(hand) {}

  runtime::Sequence play(Action);  // a copy: the list that it stands in changes meanwhile
  runtime::Sequence press(std::string_view button);
  bool offers(std::string_view button) const;
  // Some of what the engine allows can't be reached by the match's buttons.
  bool canPlay(const Action&) const;

 private:
  runtime::Sequence tap(Square);
  runtime::Sequence select(Square worker);
  runtime::Sequence comeBack(const Action&);
  runtime::Sequence exchange(const Action&);
  runtime::Sequence place(const Action&);
  runtime::Sequence force(const Action&);
  runtime::Sequence swap(const Action&);
  runtime::Sequence move(const Action&);
  runtime::Sequence walk(Square to);
  runtime::Sequence build(const Action&);
  runtime::Sequence pass();
  runtime::Sequence settle();  // the hourglass may run on
  runtime::Sequence rest();    // it may not
  Square windTarget(const Action&) const;
  bool entered(const Action& a) const { return gm.lastAction() == a.text; }

  GameManager& gm;
  Finger& finger;
};

}  // namespace replay
