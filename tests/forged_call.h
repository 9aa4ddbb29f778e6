// What a dishonest host writes to his guest: a call for a command that the guest has never sent.
#pragma once

#include <string>
#include <vector>

#include "net/protocol/message.h"

// `last`: the last letter of their match that has arrived there; the new one becomes it.
inline const std::vector<std::byte>& forgeCall(std::vector<std::byte>& last, const Command& command, int seat = 1) {
  constexpr std::size_t kNumber = 8, kKind = 12, kSeat = 13;
  last.resize(kSeat + 1);
  for (std::size_t at = kNumber; at < kKind; ++at) {  // the lowest byte first
    last[at] = std::byte(std::to_integer<int>(last[at]) + 1);
    if (last[at] != std::byte{0}) break;
  }
  last[kKind] = std::byte{1};
  last[kSeat] = std::byte(seat);
  std::string fault;
  const auto bytes = protocol::write({protocol::Direction::FromHost, 1, command}, fault);
  for (const std::uint8_t byte : bytes.value()) last.push_back(std::byte(byte));
  return last;
}
