#include "net/online/step_rights.h"

#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/services/turn_clock.h"
#include "net/online/step_checks.h"
#include "net/protocol/message.h"

namespace {

using protocol::Sender;

template <class... Kinds>
bool isOneOf(const Command& command) {
  return (std::holds_alternative<Kinds>(command) || ...);
}

bool endsTurn(const Command& command) {
  using namespace command;
  return isOneOf<ChangePlayer, PlacePawnDone, UndoPressed, ResetGame>(command);
}

// Only who plays a turn takes it back or hands it over, also while Gaea's owner is asked for a worker. And when all
// workers have just been placed it is nobody's turn.
bool mayEndTurn(const GameManager& gm, int seat) {
  const int plays = gm.activeplayer != -1 ? gm.controller() : gm.turnClock().onTurn();
  return plays == -1 || seat == plays;
}

// While his hourglass runs the engines ask the next player already, and nobody answers for him. Only of a worker who is
// placed the sender's engine knows first.
bool isHisTurn(const GameManager& gm, const Command& command, int seat) {
  if (endsTurn(command)) return mayEndTurn(gm, seat);
  const bool isAsked = gm.mover() == seat || wayOf(command) != Way::Step || isOneOf<command::Spawn>(command);
  return seat == gm.turnClock().onTurn() && isAsked;
}

}  // namespace

std::string StepRights::refusal(const GameManager& gm, const Command& command, int seat, int hostSeat) {
  if (gm.m_Players.size() != 2) return "there is no match";
  if (gm.GameEnd && wayOf(command) != Way::Aside) return "the match is over";
  switch (protocol::senderOf(command)) {
    case Sender::Nobody:
      return "nobody does that";
    case Sender::Host:
      if (seat != hostSeat) return "only the host deals";
      break;
    case Sender::Client:
      if (seat == hostSeat) return "only the guest does that";
      break;
    case Sender::First:
      if (seat != 0) return "the first player does that";
      break;
    case Sender::Second:
      if (seat != 1) return "the second player does that";
      break;
    case Sender::OnTurn:
      return refusalInLine(gm, command, seat);
    default:
      break;
  }
  return fits(gm, command, seat) ? "" : "it doesn't fit the match";
}

std::string StepRights::refusalInLine(const GameManager& gm, const Command& command, int seat) {
  if (told_ && seat == teller_ && shows(gm, *told_, command)) {
    if (const auto* block = std::get_if<command::RemoveBlock>(&command)) {
      if (block->last != (blocks_ <= 1)) return "a tower has more blocks, or fewer";
      if (--blocks_ > 0) return "";
    }
    told_.reset();
    return "";
  }
  // The engine of his own device knows what he has played, and may already ask the other player.
  const auto* tells = std::get_if<command::CallAi>(&command);
  const bool known = tells && seat == gm.OriginalLocalPlayerId;
  if (!known && !isHisTurn(gm, command, seat)) return "it isn't his turn";
  if (told_ && !endsTurn(command) && wayOf(command) != Way::Aside) return "his last action comes first";
  if (!fits(gm, command, seat)) return "it doesn't fit the match";
  if (endsTurn(command)) told_.reset();
  // Before the first turn the worker stands there already.
  if (tells && gm.activeplayer != -1) {
    told_ = parseAction(tells->action);
    teller_ = seat;
    blocks_ = told_->is(ActionKind::Remove) ? gm.Buildings[told_->to] : 0;
  }
  return "";
}
