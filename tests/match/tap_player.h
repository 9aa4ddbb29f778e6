// Whole actions by taps and buttons, for tests: the match's frames run meanwhile.
#pragma once

#include <string_view>
#include <utility>

#include "match_table.h"
#include "tools/dev/replay/tap_player.h"

class TapPlayer {
 public:
  explicit TapPlayer(MatchTable& table) : match(table), player_(*table.gm, table.finger()) {}

  void play(Action a) { match.run(player_.play(std::move(a))); }
  void play(std::string_view action) { play(parseAction(action)); }
  // Some of what the engine allows can't be reached by the match's buttons.
  bool canPlay(const Action& a) const { return player_.canPlay(a); }

 private:
  MatchTable& match;
  replay::TapPlayer player_;
};
