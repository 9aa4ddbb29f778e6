// What travels between two devices: a command of the match (match/commands/commands.h) as bytes.
//
//   std::string fault;
//   const auto bytes = write({Direction::ToHost, player, command::Move{0, 1, {1, 0}, ""}}, fault);
//   const auto message = read(received, fault);      // nothing: `fault` says why, for the log
//
// A player's device sends a command to the host, and the host sends it to both devices as a remote call. Names, ids and
// forms of all messages are the rows of rows.cpp. Whether one waits in line at its goal: `wayOf` (match/commands).
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "match/commands/commands.h"

namespace protocol {

enum class Direction : std::uint16_t { FromHost = 2, ToHost = 5 };  // as it stands in the message

struct Message {
  Direction direction;
  std::uint32_t player;  // number of the player object through which it goes
  Command command;
};

// Nothing if it can't be sent: a text is too long, a square isn't on the board, it doesn't go in this direction.
std::optional<std::vector<std::uint8_t>> write(const Message&, std::string& fault);

// Exactly one message, from whomever. Nothing if anything is wrong with it. Whether its sender may do that, and whether
// the player and the worker in it exist, is for the match to say.
std::optional<Message> read(std::span<const std::uint8_t>, std::string& fault);

// Whom a command is taken from. Host and Client are devices, all others are players, whichever device is the host.
enum class Sender {
  Both,
  ForItself,  // both; the host writes the sender's seat into it
  First,
  Second,
  OnTurn,
  ItsGod,  // who plays the god after whom it is named
  Host,
  Client,
  Nobody
};
Sender senderOf(const Command&);

// "CmdMove" to the host, "RpcMove" from it. Empty: it doesn't go there.
std::string_view nameOf(const Command&, Direction);

// For the log: `CmdMove(0, 1, 1, 0, "a1->b2")`, in one line whatever a stranger has written.
std::string textOf(const Command&, Direction);
// For the log, when a device without the role for it is to send it, or gets it.
std::string sentByWrongSide(const Command&, Direction);
std::string arrivedAtWrongSide(const Command&, Direction);

}  // namespace protocol
