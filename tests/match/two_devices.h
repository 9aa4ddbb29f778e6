// TwoDevices: a match on two devices that meet in this process, each with a game of its own.
//
//   TwoDevices match(God::Pan, God::Zeus, seed);
//   play(match, {"a1", "b1", "d5", "e5", "a1->b2"});
//   EXPECT_EQ(match.difference(), "");
#pragma once

#include <gtest/gtest.h>

#include <array>
#include <cstdlib>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <utility>

#include "board_check.h"
#include "engine/api/java_api_impl.h"
#include "match/catalogue/settings.h"
#include "match/commands/step_line.h"
#include "match/turn/hourglass.h"
#include "match_table.h"
#include "net/online/custom_manager.h"
#include "net/online/local_host.h"
#include "runtime/local_post.h"
#include "runtime/running.h"
#include "tap_player.h"

// PAIR="Pan,Zeus,17" plays only this match, with this seed.
struct Pairing {
  God first, second;
  unsigned seed;
};
inline std::optional<Pairing> wantedPair() {
  const char* wanted = std::getenv("PAIR");
  if (!wanted) return {};
  const std::string text(wanted);
  const std::size_t one = text.find(','), two = text.find(',', one + 1);
  const auto first = findGod(&GodNames::card, text.substr(0, one));
  const auto second = findGod(&GodNames::card, text.substr(one + 1, two - one - 1));
  return Pairing{first.value(), second.value(), unsigned(std::stoul(text.substr(two + 1)))};
}

// Another place to meet than this process: a real server, which needs its time between the frames.
struct MeetingPlace {
  std::function<std::unique_ptr<runtime::Post>(runtime::App&, const std::string& account)> connect;
  std::function<void()> betweenFrames;
};

struct Device {
  Device(God first, God second, int seat, int hostSeat, unsigned seed, const MeetingPlace& place, bool strangers,
         const std::string& dataFolder)
      : table({first}, {second}, int(seed) + seat, dataFolder) {
    setting::multiplayer = true;
    setting::singleplayer = false;
    setting::privateRoom = !strangers;  // between friends no clock runs
    setting::multiplayerLobby = seat == hostSeat ? setting::LobbySide::Player1 : setting::LobbySide::Player2;
    setting::privateRoomRole = seat == hostSeat ? setting::Role::Server : setting::Role::Client;
    setting::privateRoomRoleForPlayerOne = hostSeat == 0 ? setting::Drawn::Id1 : setting::Drawn::Id2;
    setting::privateRoomRoleForPlayerTwo = hostSeat == 0 ? setting::Drawn::Id2 : setting::Drawn::Id1;
    table.app.post = place.connect(table.app, seat == 0 ? "ann" : "bob");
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
  TwoDevices(God first, God second, unsigned seed, bool strangers = false, MeetingPlace place = {},
             const std::array<std::string, 2>& dataFolders = {})
      : place_(place.connect ? std::move(place) : inThisProcess()),
        host_(!strangers && seed % 2 == 0 ? 1 : 0),
        devices_{{first, second, 0, host_, seed, place_, strangers, dataFolders[0]},
                 {first, second, 1, host_, seed, place_, strangers, dataFolders[1]}},
        strangers_(strangers),
        chance_(seed) {
    meet();
    // A frame here is a frame there, but now and then a device is late.
    for (const int i : {0, 1})
      devices_[i].table.meanwhile = [this, i] {
        const int other = 1 - i;
        if (!strangers_ && !resting_ && chance_() % 50 == 0) late_[other] = int(chance_() % kLongestPause);
        // Or its player has opened the menu, and nothing moves there.
        if (!strangers_ && !resting_ && chance_() % 300 == 0) paused_[other] = int(chance_() % 60);
        devices_[other].table.app.clock.scale = paused_[other] > 0 ? 0 : 1;
        if (paused_[other] > 0) --paused_[other];
        if (late_[other] > 0)
          --late_[other];
        else
          devices_[other].table.app.frame(0.05);
        place_.betweenFrames();
      };
  }

  runtime::LocalExchange& exchange() { return exchange_; }  // the accounts are "ann" and "bob"

  void meet() {
    CustomManager &host = *devices_[host_].connection, &guest = *devices_[1 - host_].connection;
    host.createRoom("a room", 2);
    const auto until = [&](const std::function<bool()>& condition) {
      for (int i = 0; i < 1000 && !condition(); ++i) {
        for (Device& device : devices_) device.table.app.frame(0.05);
        place_.betweenFrames();
      }
    };
    until([&] { return devices_[0].table.app.post->connected() && devices_[1].table.app.post->connected(); });
    int frames = 0;
    until([&] {
      if (frames++ % 20 == 0) guest.listRooms([](const OnlineRoom&) { return true; });
      return guest.rooms && !guest.rooms->empty();
    });
    guest.joinRoom(guest.rooms.value().at(0));
    until([&] { return guest.isJoined() && host.isJoined(); });
    for (Device& device : devices_) {
      device.table.open();
      // That is for matches on one device; the scene of two has none.
      const runtime::Running here(device.table.app);
      device.table.app.each<NetworkManagerHUDCustom>([](NetworkManagerHUDCustom& own) { own.object().destroy(); });
    }
    exchange_.delay = {0, 0.3};
  }

  MatchTable& table(int seat) { return devices_[seat].table; }
  GameManager& gm(int seat) { return *table(seat).gm; }
  // What no button of this device would send.
  void send(int seat, Command command) { devices_[seat].connection->send(std::move(command)); }

  // The device whose player decides now.
  MatchTable& actor() {
    MatchTable& found = table(gm(0).MayActHere() ? 0 : 1);
    found.app.clock.scale = 1;
    found.frames();
    return found;
  }

  bool rest() {
    table(0).app.clock.scale = 1;
    for (int frames = 0, quiet = 0, inTime = 0; frames < 4000; ++frames) {
      table(0).frames();
      bool busy = !gm(0).MultiplayerPlayer1Started;
      for (const int seat : {0, 1})
        busy = busy || gm(seat).stepUnderWay() || gm(seat).CountDownStarted || !gm(seat).line().isQuiet();
      quiet = busy ? 0 : quiet + 1;
      // What still flies lands in a moment, also where the menu is open.
      resting_ = resting_ || quiet > 5;
      inTime = resting_ && late_[1] <= 0 && paused_[1] <= 0 ? inTime + 1 : 0;
      if (quiet >= kLongestPause && inTime > 2 * kLongestPause) return std::exchange(resting_, false);
    }
    return false;
  }

  std::string difference() {
    const GameManager &first = gm(0), &second = gm(1);
    if (history(first) != history(second)) return "the engines know other actions: " + history(second);
    if (first.legal().description != second.legal().description) return "the engines differ";
    if (first.activeplayer != second.activeplayer) return "another player's turn";
    if (first.GameEnd != second.GameEnd) return "one match is over";
    const std::vector<std::string> lines = logged(0), others = logged(1);
    for (std::size_t back = 1; back <= std::min(lines.size(), others.size()); ++back)
      if (lines[lines.size() - back] != others[others.size() - back])
        return "the match logs differ: " + lines[lines.size() - back] + "; " + others[others.size() - back];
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
  // What players did. The oldest lines may be gone.
  std::vector<std::string> logged(int seat) {
    std::vector<std::string> found;
    for (const std::string& line : table(seat).app.logLines())
      if (line.starts_with("Human - ")) found.push_back(line);
    return found;
  }

  MeetingPlace inThisProcess() {
    return {[this](runtime::App& app, const std::string& account) { return exchange_.connect(app, account); }, [] {}};
  }

  runtime::LocalExchange exchange_;
  MeetingPlace place_;
  int host_;  // his seat; friends draw it
  Device devices_[2];
  bool strangers_;  // their clock runs, and is told all the time; so no device is late
  std::mt19937 chance_;
  int late_[2]{}, paused_[2]{};
  bool resting_ = false;  // then nobody is late any more
};

// One action after the other, each by whose turn it is.
inline void play(TwoDevices& match, std::initializer_list<const char*> actions) {
  for (const char* action : actions) {
    ASSERT_TRUE(match.rest());
    TapPlayer(match.actor()).play(action);
  }
  ASSERT_TRUE(match.rest());
}
