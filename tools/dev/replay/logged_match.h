// LoggedMatch: what a match log tells of its match, for playing it again.
#pragma once

#include <array>
#include <istream>
#include <string>
#include <string_view>
#include <vector>

#include "match/catalogue/gods.h"

namespace replay {

struct LoggedStep {
  enum Kind {
    Played,     // an action of the engine
    Controls,   // Dionysus or Eris takes control of the opponent: the engine hears nothing of it
    TakesBack,  // the turn so far
    Resigns,
  };
  Kind kind = Played;
  std::string word = {};    // what the log calls it: "Build", "BothMove"
  std::string action = {};  // as the engine writes it: "Tile-c3"
  int line = 0;             // in the file, from 1
};

struct LoggedMatch {
  std::array<God, 2> gods{God::Mortal, God::Mortal};
  std::vector<LoggedStep> steps;
};

// Fails with the reason when it isn't the log of a match.
LoggedMatch readLog(std::istream&);

}  // namespace replay
