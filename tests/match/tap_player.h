// TapPlayer: plays actions of the engine as a person would, by taps and buttons.
#pragma once

#include <string>

#include "match/model/actions.h"
#include "match_table.h"

class TapPlayer {
 public:
  explicit TapPlayer(MatchTable& table) : match(table), gm(*table.gm) {}

  void play(Action);  // a copy: the list that it stands in changes meanwhile
  void play(std::string_view action) { play(parseAction(action)); }
  // Some of what the engine allows can't be reached by the match's buttons.
  bool canPlay(const Action&) const;

 private:
  void tap(Square);
  void select(Square worker);
  void press(std::string_view button);
  void move(const Action&);
  void build(const Action&);
  void pass();
  void settle();  // the hourglass may run on

  MatchTable& match;
  GameManager& gm;
};
