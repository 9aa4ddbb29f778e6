// Dionysus and Eris may play the opponent's turn: the computer's choice.
#include "match/game_manager.h"
#include "match/loop/computer_turn.h"

runtime::Sequence ComputerTurn::AIImpersonate() {
  co_await gm.computer().answerQuickly();
  const std::string chosen = gm.m_ORVU.result;
  gm.m_ORVU.clear();
  if (chosen.empty()) co_return;
  if (chosen == "Pass") {
    gm.recordComputerStep("Impersonate", chosen);
    gm.perform(command::SkipImpersonate{});
    co_return;
  }
  const int owner = gm.WhoIsThisPawnOwner(parseAction(chosen).from);
  gm.Logger(gm.logLine(gm.computerName(), "Impersonate", "Player" + std::to_string(owner + 1)));
  gm.perform(command::ManageImpersonate{owner});
}
