// Two devices play one match. Each has a game of its own; letters between them take up to 0.3 seconds.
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
#include "match/turn/hourglass.h"
#include "net/online/custom_manager.h"
#include "runtime/local_post.h"
#include "tap_player.h"
#include "tests/offered_gods.h"

namespace {

struct Device {
  Device(God first, God second, int seat, unsigned seed, runtime::LocalExchange& exchange)
      : table({first}, {second}, int(seed) + seat) {
    setting::multiplayer = true;
    setting::singleplayer = false;
    setting::privateRoom = true;  // between friends no clock runs
    setting::privateRoomRole = seat == 0 ? setting::Role::Server : setting::Role::Client;
    setting::privateRoomRoleForPlayerOne = setting::Drawn::Id1;
    setting::privateRoomRoleForPlayerTwo = setting::Drawn::Id2;
    table.app.post = exchange.connect(table.app, seat == 0 ? "ann" : "bob");
    runtime::Object& object = table.app.create("NetworkManager");
    object.makePersistent();
    connection = object.add<CustomManager>();
  }
  MatchTable table;
  runtime::Ref<CustomManager> connection;
};

class TwoDevices {
  static constexpr int kLongestPause = 20;  // frames that a device misses

 public:
  TwoDevices(God first, God second, unsigned seed)
      : devices_{{first, second, 0, seed, exchange_}, {first, second, 1, seed, exchange_}}, chance_(seed) {
    meet();
    // A frame here is a frame there, but now and then a device is late.
    for (const int i : {0, 1})
      devices_[i].table.meanwhile = [this, i] {
        const int other = 1 - i;
        if (chance_() % 50 == 0) late_[other] = int(chance_() % kLongestPause);
        if (late_[other] > 0)
          --late_[other];
        else
          devices_[other].table.app.frame(0.05);
      };
  }

  void meet() {
    CustomManager &host = *devices_[0].connection, &guest = *devices_[1].connection;
    host.createRoom("a room", 2);
    const auto until = [&](const std::function<bool()>& condition) {
      for (int i = 0; i < 200 && !condition(); ++i)
        for (Device& device : devices_) device.table.app.frame(0.05);
    };
    until([&] {
      if (!guest.rooms) guest.listRooms([](const OnlineRoom&) { return true; });
      return guest.rooms && !guest.rooms->empty();
    });
    guest.joinRoom(guest.rooms.value().at(0));
    until([&] { return guest.isJoined() && host.isJoined(); });
    for (Device& device : devices_) device.table.open();
    exchange_.delay = {0, 0.3};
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
      bool busy = exchange_.isBusy() || !gm(0).MultiplayerPlayer1Started;
      for (const int seat : {0, 1})
        busy = busy || gm(seat).stepUnderWay() || gm(seat).CountDownStarted || !gm(seat).line().isQuiet();
      quiet = busy ? 0 : quiet + 1;
      if (quiet == kLongestPause + 5) return true;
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
  runtime::LocalExchange exchange_;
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
