#include "net/protocol/message.h"

#include <algorithm>
#include <utility>

#include "net/protocol/rows.h"

namespace protocol {

namespace {

constexpr std::size_t kHeader = 4;  // how many bytes follow it, and the direction
constexpr std::size_t kLongest = 65535, kLongestFromHost = 32767 - kHeader;  // behind the header

const Row* find(std::uint32_t id, Direction direction) {
  const auto found = std::ranges::find_if(
      rows(), [&](const Row& row) { return !row.name(direction).empty() && row.id(direction) == id; });
  return found == rows().end() ? nullptr : &*found;
}

}  // namespace

std::optional<std::vector<std::uint8_t>> write(const Message& message, std::string& fault) {
  const auto& [direction, player, command] = message;
  const Row& row = rowOf(command);
  const std::string_view name = row.name(direction);
  if (name.empty()) {
    fault = std::string(row.name(direction == Direction::ToHost ? Direction::FromHost : Direction::ToHost)) +
            " goes only the other way";
    return {};
  }
  Writer writer;
  writer.fixed16(0);
  writer.fixed16(std::uint16_t(direction));
  writer.packed(row.id(direction));
  writer.packed(player);
  row.write(command, writer);
  const std::size_t size = writer.bytes.size() - kHeader;
  fault = writer.fault();
  if (fault.empty() && size > (direction == Direction::ToHost ? kLongest : kLongestFromHost)) fault = "it is too long";
  if (!fault.empty()) {
    fault = std::string(name) + " can't be sent: " + fault;
    return {};
  }
  writer.bytes[0] = std::uint8_t(size);
  writer.bytes[1] = std::uint8_t(size >> 8);
  return std::move(writer.bytes);
}

std::optional<Message> read(std::span<const std::uint8_t> bytes, std::string& fault) {
  const auto refuse = [&fault](std::string why) {
    fault = std::move(why);
    return std::nullopt;
  };
  Reader reader(bytes);
  const std::size_t size = reader.fixed16();
  const auto direction = Direction(reader.fixed16());
  if (!reader.fault().empty() || size != reader.left()) return refuse("a message of another length than it says");
  if (direction != Direction::ToHost && direction != Direction::FromHost) return refuse("no message of a match");
  const std::uint32_t id = reader.packed(), player = reader.packed();
  const Row* row = find(id, direction);
  if (!row) return refuse("an unknown message: " + std::to_string(id));
  const std::string name(row->name(direction));
  if (!row->read) return refuse(name + " isn't used");
  Command command = row->read(reader);
  if (reader.fault().empty() && reader.left() > 0) return refuse(name + " is damaged: something is left over");
  if (!reader.fault().empty()) return refuse(name + " is damaged: " + reader.fault());
  fault.clear();
  return Message{direction, player, std::move(command)};
}

Sender senderOf(const Command& command) { return rowOf(command).sender; }

std::string_view nameOf(const Command& command, Direction direction) { return rowOf(command).name(direction); }

std::string textOf(const Command& command, Direction direction) {
  return std::string(nameOf(command, direction)) + '(' + rowOf(command).arguments(command) + ')';
}

std::string sentByWrongSide(const Command& command, Direction direction) {
  const std::string name(nameOf(command, direction));
  return direction == Direction::ToHost ? "Command function " + name + " called on server."
                                        : "RPC Function " + name + " called on client.";
}

std::string arrivedAtWrongSide(const Command& command, Direction direction) {
  const std::string name(nameOf(command, direction));
  return direction == Direction::ToHost ? "Command " + name + " called on client."
                                        : "RPC " + name + " called on server.";
}

}  // namespace protocol
