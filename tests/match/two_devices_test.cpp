// Two devices play one match. Each has a game of its own, and they are joined by nothing but a function that passes
// messages from one to the other, later.
//
// ALL=1 plays every pair of gods that may meet, which takes an hour of one core; PART=3/8 a part of them.
#include <gtest/gtest.h>

#include <cstdio>
#include <deque>
#include <random>
#include <set>

#include "board_check.h"
#include "engine/api/java_api_impl.h"
#include "match/catalogue/settings.h"
#include "match/commands/step_line.h"
#include "match/services/online.h"
#include "match/turn/hourglass.h"
#include "net/protocol/message.h"
#include "tap_player.h"
#include "tests/offered_gods.h"

namespace {

// As it arrives on the other side: to the host, and from there to both.
Command sent(Command command) {
  using protocol::Direction;
  std::string fault;
  for (const Direction direction : {Direction::ToHost, Direction::FromHost}) {
    if (protocol::nameOf(command, direction).empty()) continue;  // some go one way only
    const auto bytes = protocol::write({direction, 1, command}, fault);
    auto message = bytes ? protocol::read(*bytes, fault) : std::nullopt;
    if (message)
      command = std::move(message->command);
    else
      ADD_FAILURE() << fault;
  }
  return command;
}

// The first device is the host: it deals the gods and counts who is ready. The order in which commands are sent is the
// same for both.
class Wire {
 public:
  explicit Wire(unsigned seed) : chance_(seed) {}

  void send(int from, Command command) {
    command = sent(std::move(command));
    if (std::holds_alternative<command::AssignGod>(command)) return post(0, {std::move(command), from});
    if (std::holds_alternative<command::UpdatePlayerId>(command)) ready_.insert(from);
    // An undo may begin the match anew. Then both report again.
    if (std::holds_alternative<command::UndoPressed>(command) || std::holds_alternative<command::ResetGame>(command))
      ready_.clear();
    for (const int to : {0, 1}) post(to, {command, from, int(ready_.size())});
  }

  void deliver(int to, GameManager& gm) {
    ++now_[to];
    for (std::deque<Letter>& way = ways_[to]; !way.empty() && way.front().due <= now_[to]; way.pop_front()) {
      if (std::holds_alternative<command::UpdatePlayerId>(way.front().command))
        gm.ServerPlayerId = way.front().ready;
      else
        gm.line().arrived(way.front().command, way.front().from);
    }
  }
  bool isEmpty() const { return ways_[0].empty() && ways_[1].empty(); }

 private:
  struct Letter {
    Command command;
    int from;
    int ready = 0;
    int due = 0;
  };
  void post(int to, Letter letter) {
    constexpr unsigned kLongest = 6;  // frames: 0.3 seconds
    letter.due = now_[to] + int(chance_() % (kLongest + 1));
    if (!ways_[to].empty()) letter.due = std::max(letter.due, ways_[to].back().due);
    ways_[to].push_back(std::move(letter));
  }

  std::mt19937 chance_;
  std::deque<Letter> ways_[2];
  int now_[2]{};
  std::set<int> ready_;
};

class Post : public runtime::Component, public CommandSender {
 public:
  Wire* wire = nullptr;
  int seat = -1;
  bool isMine() const override { return true; }
  void send(Command command) override { wire->send(seat, std::move(command)); }
  void frameStep() override {
    if (GameManager* gm = GameManager::current()) wire->deliver(seat, *gm);
  }
};

struct Device {
  Device(God first, God second, int seat, unsigned seed, Wire& wire) : table({first}, {second}, int(seed) + seat) {
    setting::multiplayer = true;
    setting::singleplayer = false;
    setting::privateRoom = true;  // between friends no clock runs
    setting::privateRoomRole = seat == 0 ? setting::Role::Server : setting::Role::Client;
    setting::privateRoomRoleForPlayerOne = setting::Drawn::Id1;
    setting::privateRoomRoleForPlayerTwo = setting::Drawn::Id2;
    for (const int player : {0, 1}) {
      runtime::Object& object = table.app.create("Player(Clone)");
      object.setTag("Player");
      object.makePersistent();
      if (player != seat) continue;
      Post& post = object.add<Post>();
      post.wire = &wire;
      post.seat = seat;
    }
    table.open();
  }
  MatchTable table;
};

class TwoDevices {
 public:
  TwoDevices(God first, God second, unsigned seed)
      : wire_(seed), devices_{{first, second, 0, seed, wire_}, {first, second, 1, seed, wire_}}, chance_(seed) {
    // A frame here is a frame there, but now and then a device is late.
    for (const int i : {0, 1})
      devices_[i].table.meanwhile = [this, i] {
        const int other = 1 - i;
        if (chance_() % 50 == 0) late_[other] += int(chance_() % 20);
        if (late_[other] > 0)
          --late_[other];
        else
          devices_[other].table.app.frame(0.05);
      };
  }

  MatchTable& table(int seat) { return devices_[seat].table; }
  GameManager& gm(int seat) { return *table(seat).gm; }

  // The device whose player decides now.
  MatchTable& actor() {
    MatchTable& found = table(gm(0).MayActHere() ? 0 : 1);
    found.frames();
    return found;
  }

  bool rest() {
    for (int frames = 0, quiet = 0; frames < 4000; ++frames) {
      table(0).frames();
      bool busy = !wire_.isEmpty() || !gm(0).MultiplayerPlayer1Started;
      for (const int seat : {0, 1}) busy = busy || gm(seat).stepUnderWay() || gm(seat).CountDownStarted;
      quiet = busy ? 0 : quiet + 1;
      if (quiet == 5) return true;
    }
    return false;
  }

  std::string difference() {
    const GameManager &first = gm(0), &second = gm(1);
    if (history(first) != history(second)) return "the engines know other actions: " + history(second);
    if (first.legal().description != second.legal().description) return "the engines differ";
    if (first.activeplayer != second.activeplayer) return "another player's turn";
    if (first.GameEnd != second.GameEnd) return "one match is over";
    std::string difference;
    eachSquare([&](Square at) {
      if (first.Buildings[at] != second.Buildings[at] ||
          first.WhoIsThisPawnOwner(at) != second.WhoIsThisPawnOwner(at) ||
          first.WhoIsThisPawnId(at) != second.WhoIsThisPawnId(at))
        difference += cellOf(at) + " differs; ";
    });
    return difference;
  }
  // Between two actions both boards are the engine's.
  std::string wrong() {
    if (gm(0).GameEnd) return "";  // the loser's workers have gone
    return gm(0).activeplayer == -1 ? gm(0).differenceFromEngine() : wrongOnBoard(gm(0)) + wrongOnBoard(gm(1));
  }
  static std::string history(const GameManager& gm) {
    std::string all;
    for (const std::string& action : gm.api().getHistory()) all += action + " ";
    return all;
  }

 private:
  Wire wire_;
  Device devices_[2];
  std::mt19937 chance_;
  int late_[2]{};
};

// One action after the other, with undos at any moment. Empty when all went well.
std::string playInTurn(God first, God second, unsigned seed, int longest) {
  TwoDevices match(first, second, seed);
  std::mt19937 chance(seed);
  std::string played;
  for (int i = 0; i < longest; ++i) {
    if (!match.rest()) return played + ": never comes to rest";
    if (const std::string trouble = match.difference() + match.wrong(); !trouble.empty())
      return played + ": " + trouble;
    if (match.gm(0).GameEnd) return "";
    MatchTable& table = match.actor();
    GameManager& gm = *table.gm;
    if (!gm.MayActHere()) return played + ": nobody may act";
    const LegalActions& legal = gm.legal();
    if (legal.onlyResign()) {
      gm.ResetGame();  // as the popup does
      continue;
    }
    const Action next = *(legal.begin() + std::ptrdiff_t(chance() % legal.size()));
    if (next.is(ActionKind::Resign) || !TapPlayer(table).canPlay(next)) continue;
    played += next.text + " ";
    try {
      TapPlayer(table).play(next);
    } catch (const std::exception& e) {
      return played + ": " + e.what();
    }
    if (chance() % 5 != 0) continue;
    table.frames(1 + int(chance() % 50));  // the hourglass may run already
    gm.CTC->UndoPressed();
    played += "(undo) ";
  }
  return "";
}

// Both players touch whatever they can reach, at any moment.
std::string playWildly(God first, God second, unsigned seed, int longest) {
  TwoDevices match(first, second, seed);
  std::mt19937 chance(seed);
  const auto press = [&](MatchTable& table) {
    const auto& buttons = table.app.find("Canvas")->child("ControlPanel")->children();
    const std::string& name = buttons[chance() % buttons.size()]->name();
    if (name != "GodAtlasBuildDome")
      table.press(name);
    else if (table.offers(name))
      table.gm->atlasToggle()->clicked();
  };
  for (int round = 0; round < longest; ++round) {
    if (!match.rest()) return TwoDevices::history(match.gm(0)) + ": never comes to rest";
    if (const std::string trouble = match.difference(); !trouble.empty())
      return TwoDevices::history(match.gm(0)) + ": " + trouble;
    if (match.gm(0).GameEnd) return "";
    if (match.gm(0).legal().onlyResign()) match.actor().gm->ResetGame();
    for (int i = 0; i < 40; ++i) {
      MatchTable& table = match.table(int(chance() % 2));
      table.frames();
      const unsigned what = chance() % 12;
      if (what < 6) table.tap({int(chance() % 5) - 2, int(chance() % 5) - 2});
      if (what == 6) table.gm->CTC->UndoPressed();
      if (what == 7) press(table);
    }
  }
  return "";
}

// A sample, or all.
std::vector<std::pair<God, God>> pairsToPlay(std::mt19937& chance) {
  const runtime::App forTheList({.assetsFolder = PROJECT_FOLDER "/assets"});
  const std::vector<God> gods = offeredGods();
  std::vector<std::pair<God, God>> pairs;
  if (!getenv("ALL")) {
    for (std::size_t i = 0; i < gods.size(); i += 8) pairs.emplace_back(gods[i], opponentFor(gods[i], chance));
    return pairs;
  }
  for (const God first : gods)
    for (const God second : gods)
      if (Cards::CheckGodCompatible(namesOf(first).list, namesOf(second).list)) pairs.emplace_back(first, second);
  unsigned part = 0, parts = 1;
  if (const char* wanted = getenv("PART")) std::sscanf(wanted, "%u/%u", &part, &parts);
  std::vector<std::pair<God, God>> some;
  for (std::size_t i = part % parts; i < pairs.size(); i += parts) some.push_back(pairs[i]);
  return some;
}

TEST(TwoDevices, StayEqual) {
  std::mt19937 chance(getenv("SEED") ? unsigned(atoi(getenv("SEED"))) : 3);
  const bool all = getenv("ALL");
  for (const auto& [first, second] : pairsToPlay(chance)) {
    SCOPED_TRACE(namesOf(first).card + " against " + namesOf(second).card);
    const unsigned seed = chance();
    EXPECT_EQ(playInTurn(first, second, seed, all ? 100 : 30), "") << seed;
    EXPECT_EQ(playWildly(first, second, seed, all ? 30 : 10), "") << seed;
  }
}

}  // namespace
