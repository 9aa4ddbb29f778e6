// Messages between two devices: the bytes are fixed, as both may have different versions of the game.
#include "net/protocol/message.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>
#include <set>

#include "net/protocol/fields.h"
#include "net/protocol/rows.h"

using namespace protocol;

namespace {

using Bytes = std::vector<std::uint8_t>;

Bytes hex(const std::string& text) {
  Bytes bytes;
  for (std::size_t at = 0; at < text.size(); at += 3)
    bytes.push_back(std::uint8_t(std::stoi(text.substr(at, 2), nullptr, 16)));
  return bytes;
}

template <class C>
bool equal(const C& a, const C& b) {
  bool same = true;
  std::vector<const void*> fields;
  eachField(a, [&](const auto& field) { fields.push_back(&field); });
  std::size_t i = 0;
  eachField(b, [&](const auto& field) {
    same &= *static_cast<std::remove_reference_t<decltype(field)>*>(fields[i++]) == field;
  });
  return same;
}

bool equal(const Command& a, const Command& b) {
  return a.index() == b.index() &&
         std::visit([&b](const auto& one) { return equal(one, *std::get_if<std::decay_t<decltype(one)>>(&b)); }, a);
}

// Every command once, with fields that all differ from each other and from what a struct begins with.
struct Filler {
  int next = 0;
  void operator()(int& v) { v = ++next * 1000 - 3500; }
  void operator()(float& v) { v = float(++next) + 0.25f; }
  void operator()(bool& v) { v = ++next % 2 == 0; }
  void operator()(std::string& v) { v = "Ζεύς " + std::to_string(++next); }
  void operator()(Square& v) { ++next, v = {next % 3 - 1, -2 + next % 2}; }
  void operator()(runtime::Color& v) { v = {0.5f, 0.25f, 0, 0.75f}; }
  void operator()(std::vector<int>& v) { v = {++next, -next, 70000 + next}; }
};

template <std::size_t... all>
std::vector<Command> everyCommand(std::index_sequence<all...>) {
  const auto filled = []<class C>(C command) {
    eachField(command, Filler{});
    return Command(std::move(command));
  };
  return {filled(std::variant_alternative_t<all, AnyCommand>{})...};
}
std::vector<Command> everyCommand() {
  return everyCommand(std::make_index_sequence<std::variant_size_v<AnyCommand>>{});
}

std::vector<Bytes> everyMessage() {
  std::vector<Bytes> all;
  std::string fault;
  for (const Command& command : everyCommand())
    for (const Direction direction : {Direction::ToHost, Direction::FromHost})
      if (!nameOf(command, direction).empty()) all.push_back(write({direction, 300, command}, fault).value());
  return all;
}

// A message with these bytes behind its name and player.
Bytes withArguments(std::string_view name, const Bytes& arguments) {
  Writer writer;
  writer.fixed16(0);
  writer.fixed16(name.starts_with("Cmd") ? 5 : 2);
  writer.packed(idOf(name));
  writer.packed(1);
  writer.bytes.insert(writer.bytes.end(), arguments.begin(), arguments.end());
  writer.bytes[0] = std::uint8_t(writer.bytes.size() - 4);
  writer.bytes[1] = std::uint8_t((writer.bytes.size() - 4) >> 8);
  return writer.bytes;
}

}  // namespace

TEST(Bytes, NumbersTakeAsFewAsTheyNeed) {
  const std::pair<std::uint32_t, const char*> kCases[] = {
      {0, "00"},
      {240, "F0"},
      {241, "F1 01"},
      {2287, "F8 FF"},
      {2288, "F9 00 00"},
      {67823, "F9 FF FF"},
      {67824, "FA F0 08 01"},
      {(1u << 24) - 1, "FA FF FF FF"},
      {1u << 24, "FB 00 00 00 01"},
      {~0u, "FB FF FF FF FF"},
  };
  for (const auto& [number, bytes] : kCases) {
    Writer writer;
    writer.packed(number);
    EXPECT_EQ(writer.bytes, hex(bytes)) << number;
    Reader reader(writer.bytes);
    EXPECT_EQ(reader.packed(), number);
    EXPECT_EQ(reader.left(), 0u);
  }
  Writer writer;
  writer.field(1.5f);
  EXPECT_EQ(writer.bytes, hex("00 00 C0 3F"));
}

TEST(Messages, HaveFixedBytes) {
  const command::CallAi pass{"Pass", "Human - Move=Pass", 1, false, false};
  const std::tuple<Direction, Command, const char*> kCases[] = {
      {Direction::ToHost, pass,
       "22 00 05 00 FB B2 1E 2D C9 05 04 00 50 61 73 73 11 00 48 75 6D 61 6E 20 2D 20 4D 6F 76 65 3D 50 61 73 73 01 00 "
       "00"},
      {Direction::FromHost, pass,
       "22 00 02 00 FB 08 8A CA F7 05 04 00 50 61 73 73 11 00 48 75 6D 61 6E 20 2D 20 4D 6F 76 65 3D 50 61 73 73 01 00 "
       "00"},
      {Direction::ToHost, command::Resign{}, "06 00 05 00 FB FC 55 01 E3 05"},
      {Direction::FromHost, command::Resign{}, "06 00 02 00 FB 52 C1 9E 11 05"},
  };
  for (const auto& [direction, command, bytes] : kCases) {
    std::string fault;
    EXPECT_EQ(write({direction, 5, command}, fault), hex(bytes)) << fault;
    const auto message = read(hex(bytes), fault);
    ASSERT_TRUE(message) << fault;
    EXPECT_EQ(message->direction, direction);
    EXPECT_EQ(message->player, 5u);
    EXPECT_TRUE(equal(message->command, command));
  }
}

// Squares travel in three ways; the rows say which.
TEST(Messages, WriteSquaresAsTheirRowSays) {
  const std::pair<Command, const char*> kCases[] = {
      {command::Spawn{1, 0, {2, -1}}, "01 00 02 FB FF FF FF FF"},
      {command::Build{1, 0, {1, -1}}, "01 00 00 00 80 3F 00 00 80 BF"},
      {command::Collision{0, 1, {2, 1}, {1, 0}}, "00 01 02 01 00 00 80 3F 00 00 00 00"},
      {command::GodTartarusSetDone{{-2, 0}}, "00 00 00 C0 00 00 00 00"},
  };
  for (const auto& [command, bytes] : kCases) {
    std::string fault;
    EXPECT_EQ(write({Direction::ToHost, 1, command}, fault),
              withArguments(nameOf(command, Direction::ToHost), hex(bytes)));
  }
}

TEST(Messages, AreAllKnownAndDiffer) {
  std::set<std::uint32_t> ids;
  int toHost = 0, fromHost = 0;
  for (const Row& row : rows()) {
    if (!row.toHost.empty()) ++toHost, ids.insert(row.idToHost);
    if (!row.fromHost.empty()) ++fromHost, ids.insert(row.idFromHost);
  }
  EXPECT_EQ(toHost, 76);
  EXPECT_EQ(fromHost, 79);
  EXPECT_EQ(ids.size(), 155u);
}

TEST(Messages, BringEveryCommandThereAsItWas) {
  for (const Command& command : everyCommand())
    for (const Direction direction : {Direction::ToHost, Direction::FromHost}) {
      if (nameOf(command, direction).empty()) continue;
      std::string fault;
      const auto bytes = write({direction, 70000, command}, fault);
      ASSERT_TRUE(bytes) << fault;
      const auto message = read(*bytes, fault);
      ASSERT_TRUE(message) << fault;
      EXPECT_TRUE(equal(message->command, command)) << textOf(command, direction);
    }
}

TEST(Messages, ThatCantBeSentSayWhy) {
  const std::string longest(32767, 'a'), tooLong(32768, 'a');
  const std::tuple<Direction, Command, const char*> kCases[] = {
      {Direction::ToHost, command::PlaySound{longest}, ""},
      {Direction::ToHost, command::PlaySound{tooLong},
       "CmdPlaySound can't be sent: a text of 32768 characters is too long"},
      {Direction::FromHost, command::PlaySound{longest}, "RpcPlaySound can't be sent: it is too long"},
      {Direction::ToHost, command::Talus{0, 0, kNoSquare}, "CmdTalus can't be sent: no such square: -10, -10"},
      {Direction::ToHost, command::TakeGod{0, "Pan"}, "RpcAssignGod goes only the other way"},
  };
  for (const auto& [direction, command, why] : kCases) {
    std::string fault;
    EXPECT_EQ(write({direction, 1, command}, fault).has_value(), *why == 0);
    EXPECT_EQ(fault, why);
  }
}

TEST(Messages, AreRefusedWhenDamaged) {
  const auto floats = [](float x, float z) {
    Writer writer;
    writer.field(0), writer.field(0), writer.field(x), writer.field(z);
    return writer.bytes;
  };
  const std::pair<const char*, Bytes> kCases[] = {
      {"nothing at all", {}},
      {"shorter than it says", hex("07 00 05 00 FB FC 55 01 E3 05")},
      {"another direction", hex("06 00 03 00 FB FC 55 01 E3 05")},
      {"an id of the other direction", hex("06 00 02 00 FB FC 55 01 E3 05")},
      {"an id that nobody has", hex("02 00 05 00 00 05")},
      {"something is left over", withArguments("CmdResign", {0})},
      {"an argument is missing", withArguments("CmdStopServer", {})},
      {"a text longer than the message", withArguments("CmdPlaySound", hex("05 00 61 62"))},
      {"a list longer than the message", withArguments("CmdEliminateAll", hex("00 FF FF 01"))},
      {"half a square", withArguments("CmdBuild", floats(0.5f, 0))},
      {"no number", withArguments("CmdBuild", floats(std::nanf(""), 0))},
      {"endless", withArguments("CmdBuild", floats(0, -std::numeric_limits<float>::infinity()))},
      {"beside the board", withArguments("CmdTalus", hex("00 00 03 00"))},
      {"one that no device sends", withArguments("CmdFirstWind", hex("00 00"))},
  };
  for (const auto& [what, bytes] : kCases) {
    std::string fault;
    EXPECT_FALSE(read(bytes, fault)) << what;
    EXPECT_FALSE(fault.empty()) << what;
  }
}

TEST(Messages, MendTextsAndTruths) {
  std::string fault;
  auto message = read(withArguments("CmdPlaySound", hex("03 00 61 FF 62")), fault);
  ASSERT_TRUE(message) << fault;
  EXPECT_EQ(std::get<command::PlaySound>(message->command).event, "a\uFFFDb");
  message = read(withArguments("CmdStartGame", {2}), fault);
  ASSERT_TRUE(message) << fault;
  EXPECT_FALSE(std::get<command::StartGame>(message->command).started);
}

TEST(Messages, FromStrangersDoNoHarm) {
  const std::vector<Bytes> good = everyMessage();
  std::mt19937 chance(11);
  int accepted = 0;
  for (int i = 0; i < 20000; ++i) {
    Bytes bytes = good[chance() % good.size()];
    for (unsigned n = chance() % 4; n > 0; --n) bytes[chance() % bytes.size()] = std::uint8_t(chance());
    if (chance() % 3 == 0) bytes.resize(chance() % (bytes.size() + 4));
    if (bytes.size() >= 4 && chance() % 4 != 0) {  // so that what is behind the header is looked at, too
      bytes[0] = std::uint8_t(bytes.size() - 4);
      bytes[1] = 0;
    }
    std::string fault;
    const auto message = read(bytes, fault);
    EXPECT_NE(message.has_value(), !fault.empty());
    if (!message) continue;
    ++accepted;
    // What was taken can be sent on, and is written in one line.
    EXPECT_TRUE(write(*message, fault)) << fault;
    EXPECT_EQ(textOf(message->command, message->direction).find('\n'), std::string::npos);
  }
  EXPECT_GT(accepted, 1000);
  EXPECT_LT(accepted, 19000);
}

TEST(Messages, AreNamedInTheLog) {
  const Command move = command::Move{0, 1, {1, 0}, "a1->b2\nCmdResign()"};
  EXPECT_EQ(textOf(move, Direction::ToHost), "CmdMove(0, 1, 1, 0, \"a1->b2 CmdResign()\")");
  EXPECT_EQ(sentByWrongSide(move, Direction::ToHost), "Command function CmdMove called on server.");
  EXPECT_EQ(arrivedAtWrongSide(move, Direction::ToHost), "Command CmdMove called on client.");
  EXPECT_EQ(sentByWrongSide(move, Direction::FromHost), "RPC Function RpcMove called on client.");
  EXPECT_EQ(arrivedAtWrongSide(move, Direction::FromHost), "RPC RpcMove called on server.");
}
