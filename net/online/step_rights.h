// StepRights: may this player do that now? Both devices ask the same of each command when its turn comes, so both leave
// out the same ones, and their boards stay equal whatever a stranger sends.
#pragma once

#include <optional>
#include <string>

#include "match/commands/commands.h"
#include "match/model/actions.h"

class GameManager;

class StepRights {
 public:
  // Why not, for the log; empty: he may. `hostSeat`: whose device deals the gods.
  std::string refusal(const GameManager&, const Command&, int seat, int hostSeat);

 private:
  std::string refusalInLine(const GameManager&, const Command&, int seat);

  // Both engines have been told an action, and the boards are still to show it. Until then its player does nothing
  // else, though the engines may be further on than his turn.
  std::optional<Action> told_;
  int teller_ = -1, blocks_ = 0;  // of a tower that goes block by block
};
