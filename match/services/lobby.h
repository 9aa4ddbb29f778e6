// Lobby: where two players who met online choose their gods. The network tells it what has arrived there; the match
// doesn't exist yet.
#pragma once

#include <string>

#include "match/commands/commands.h"

class Lobby {
 public:
  virtual ~Lobby() = default;
  virtual void SetOverlayPlayer2Second(const std::string& first, const std::string& second, bool israndom1,
                                       bool israndom2) = 0;                               // the two gods on offer
  virtual void AssignGodToGame(const std::string& first, const std::string& second) = 0;  // who plays whom
  virtual void SetGameStartVariable() = 0;                                                // the match begins
};
