// CustomManager: the connection between two devices that play each other. It lives on the object "NetworkManager".
//
// One device opens a room and is the host; the other one finds it in the list and joins. Then two objects
// "Player(Clone)" stand on both, one for each device, until the match or the search ends. What a player does goes to
// the host, and from him to both devices, his own too (player_script.h).
//
// A connection that is lost for a moment goes on where it was: letters wait at the place where devices meet. Meanwhile
// the other device's object is switched off, and whoever counts the players sees only one.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "match/commands/commands.h"
#include "match/services/screens.h"
#include "net/online/left_out.h"
#include "net/online/line_watch.h"
#include "net/online/step_rights.h"
#include "runtime/post.h"

// As the list shows it.
struct OnlineRoom {
  std::string account, name;
  std::uint64_t networkId = 0;  // drawn when it opens
  int players = 0, size = 0;
  bool isFree() const { return players < size; }
  // Of its game: what stands before the first blank of its name, for good. By it older and newer games leave each other
  // alone. Empty: it doesn't tell.
  std::string version() const;
  std::string text() const;  // as it is kept for others
  static std::optional<OnlineRoom> read(const std::string& account, const std::string& text);  // written by a stranger

  // What a private room's name tells of its invitation code: who has the code finds the room by it, among few others.
  // One code in 16 looks the same, so nobody else can tell the code.
  static std::string hint(const std::string& code, std::uint64_t networkId);
};

class CustomManager : public runtime::Component {
 public:
  // --- Rooms
  // The free ones of others that are `wanted`, 20 at most, the nearest last, and none of another version of the game.
  // An answer that doesn't come leaves `rooms` unset.
  void listRooms(
      std::function<bool(const OnlineRoom&)> wanted,
      std::function<int(const OnlineRoom&)> distance = [](const OnlineRoom&) { return 0; });
  std::optional<std::vector<OnlineRoom>> rooms;
  // Nobody else is there but somebody with another version. He is told, too: in the list he sees only who has a room.
  std::optional<OnlineRoom> otherVersion;
  void tellVersion();
  // With a code only who knows it comes in, and the name ends with its hint.
  void createRoom(const std::string& name, int size, const std::string& code = "");
  void joinRoom(const OnlineRoom&, const std::string& code = "");
  bool joinFailed() const { return joinFailed_; }  // it was full, or nobody answered: look for another one
  void giveUp();                                   // nothing comes of this room, or of this guest
  const LeftOut& leftOut() const { return hosts_; }
  void closeRoom();  // nobody has come; this device will join another one
  void stop();       // the search or the match; the other device is told

  // --- Two devices
  bool inMatch() const { return role_ != Role::None; }  // a room is open, or another one's is being joined
  bool isHost() const { return role_ == Role::Host; }
  bool isJoined() const { return !other_.empty(); }
  bool hasMet() const { return isJoined() && taken_ > 0 && !left_ && !broken_; }  // they understand each other
  bool hasMissed() const;                                                         // they never will
  const std::string& other() const { return other_; }                             // account of the other device
  // He said so: nobody waits for him. But he may be ahead, and the last step is still to be seen here.
  bool otherHasLeft() const;
  LineState line() const;
  int seat() const;          // of this device: 0 offers the gods and begins
  void changeScene(Screen);  // of both, by the host
  bool send(Command);        // from this device's player

  void awaken() override;
  void frameStep() override;
  void onDestroyed() override;
  void onQuit() override;

 private:
  enum class Role { None, Host, Joining, Client };
  enum class Kind : std::uint8_t { Command, Call, Ready, Scene, Here, Goodbye };  // of a letter in a match
  struct Arrived {
    Command command;
    int seat;
  };

  runtime::Post* post() const { return app().post.get(); }
  void arrived(const runtime::Letter&);
  void joinAsked(const runtime::Letter&);
  bool mayComeIn(const runtime::Letter&);
  void otherLeaves();
  void matchLetter(const runtime::Letter&);
  void letter(Kind, int seat = 0, std::span<const std::uint8_t> content = {});
  void connect(const std::string& other, std::uint64_t match);
  runtime::Object& createPlayer(bool own);
  void seeOther(bool here);
  void greet();
  void showRoom(int players);
  bool isForged(const Command&, int seat, std::span<const std::uint8_t> call);  // in this guest's name

  // The host's part
  void take(Command, int seat, bool hosts);
  void relay(Command, int seat);
  // On every device
  void deliver(Command, int seat);
  bool hearsLobby(const Command&);
  static bool matchRuns();

  Role role_ = Role::None;
  OnlineRoom room_;  // this device's
  std::string other_;
  std::uint64_t match_ = 0;  // its number: letters of another one don't count
  std::uint32_t sent_ = 0, taken_ = 0;
  bool broken_ = false;   // a letter was lost: the match can't go on
  bool leaving_ = false;  // this device's player has said that he goes
  bool left_ = false;     // the other one has
  bool shown_ = false;    // the other one's entry among the rooms has been seen: without it he is gone
  bool joinFailed_ = false;
  double joinAskedAt_ = 0, greetedAt_ = 0, connectedAt_ = 0;
  LineWatch watch_;
  std::map<std::string, double> turnedAway_;  // accounts, and when
  std::string code_;                          // of the private room, this device's or its friend's
  std::map<std::string, int> wrongCodes_;     // tried by these accounts
  // Whoever looks at a host again finds himself welcome again.
  LeftOut hosts_{{.usual = 20, .often = 60}}, guests_{{.usual = 10, .often = 60}};
  runtime::Ref<runtime::Object> ownPlayer_, otherPlayer_;
  std::deque<Arrived> inbox_;
  std::deque<std::vector<std::uint8_t>> awaited_;  // this guest's own commands, as the host will send them back
  std::set<int> ready_;                            // seats whose match has begun
  StepRights rights_;
};
