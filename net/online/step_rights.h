// StepRights: may this player do that now? Both devices ask the same of each command when its turn comes, so both leave
// out the same ones, and their boards stay equal whatever a stranger sends.
#pragma once

#include <string>

#include "match/commands/commands.h"

class GameManager;

class StepRights {
 public:
  // Why not, for the log; empty: he may. `hostSeat`: whose device deals the gods.
  std::string refusal(const GameManager&, const Command&, int seat, int hostSeat);

 private:
  // Who has told both engines an action: the step that shows it is his too, though the engines are further on.
  int teller_ = -1;
  bool refused_ = false;  // his last action: then the step that follows is left out as well
};
