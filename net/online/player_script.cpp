#include "net/online/player_script.h"

#include "net/online/custom_manager.h"
#include "runtime/app.h"

bool PlayerScript::isMine() const { return mine_ && connection_ && connection_->isJoined(); }

LineState PlayerScript::line() const { return connection_ ? connection_->line() : LineState{}; }

bool PlayerScript::send(Command command) {
  if (!isMine()) return false;
  // The clock runs in every frame, and each line of the log tells the turn.
  if (const auto* clock = std::get_if<command::UpdateTimerLeft>(&command)) {
    const double now = app().clock.realTime;
    if (clock->seconds > 0 && now - clockSentAt_ < 0.1 && now >= clockSentAt_) return true;
    clockSentAt_ = now;
  }
  if (std::holds_alternative<command::UpdatePlayerId>(command)) turnSent_ = -1;  // another match
  if (const auto* turn = std::get_if<command::UpdateTurn>(&command))
    if (std::exchange(turnSent_, turn->actions) == turn->actions) return true;
  return connection_->send(std::move(command));
}
