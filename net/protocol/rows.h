// All messages that two devices know: a row for each command and the remote call that the host makes of it.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "net/protocol/bytes.h"
#include "net/protocol/message.h"

namespace protocol {

// Both devices make a message's id from its name, so a name never changes.
constexpr std::uint32_t idOf(std::string_view name) {
  std::uint32_t id = 0;
  for (const std::string_view part :
       {std::string_view("PlayerScript:"), name.substr(0, 3), std::string_view(":"), name})
    for (const char c : part) id = id * 31 + static_cast<unsigned char>(c);
  return id;
}

struct Row {
  std::string_view toHost, fromHost;  // names; empty: it doesn't go there
  Sender sender;

  // Without a command in this game these are empty: then it is only known by name.
  std::size_t command = std::variant_npos;  // which of AnyCommand
  void (*write)(const Command&, Writer&) = nullptr;
  Command (*read)(Reader&) = nullptr;
  std::string (*arguments)(const Command&) = nullptr;

  std::uint32_t idToHost = idOf(toHost), idFromHost = idOf(fromHost);

  constexpr std::string_view name(Direction d) const { return d == Direction::ToHost ? toHost : fromHost; }
  constexpr std::uint32_t id(Direction d) const { return d == Direction::ToHost ? idToHost : idFromHost; }
};

std::span<const Row> rows();
const Row& rowOf(const Command&);

}  // namespace protocol
