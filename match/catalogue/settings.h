// Settings: everything that outlives a screen, each declared once, in one line: its key, its stored form, and what
// holds while it is missing or damaged. What the player has set, what he has earned, what one screen hands to the next.
//
//   if (!setting::privateRoom()) …                    setting::privateRoom = true;
//   if (setting::pickMode() == setting::PickMode::Odyssey) …
//   setting::seat(0).godName = "APOLLO";
//
// Keys and stored forms never change: they lie on the players' devices. To look one up, search its key here.
#pragma once

#include <array>
#include <cstddef>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>

#include "runtime/enumerators.h"

namespace setting {

// --- How a setting is kept

// A key, put together from up to three pieces.
class Key {
 public:
  constexpr Key(const char* whole) : Key(std::string_view(whole)) {}  // NOLINT: a key is written as a text
  constexpr Key(std::string_view first, std::string_view second = {}, std::string_view third = {}) {
    for (const std::string_view piece : {first, second, third}) {
      if (size_ + piece.size() > text_.size()) throw std::length_error("A setting's key is too long");
      for (const char c : piece) text_[size_++] = c;
    }
  }
  constexpr std::string_view text() const { return {text_.data(), size_}; }

 private:
  std::array<char, 62> text_{};
  std::size_t size_ = 0;
};

class Entry {
 public:
  explicit constexpr Entry(Key key) : key_(key) {}
  constexpr std::string_view key() const { return key_.text(); }
  bool isStored() const;  // also when it is damaged
  bool isDamaged() const;
  void forget() const;

 private:
  Key key_;
};

// On or off, in one of the spellings that have come together over the years.
struct Spelling {
  std::string_view on, off;
};
inline constexpr Spelling kLower{"true", "false"}, kUpper{"True", "False"}, kCapitals{"TRUE", "FALSE"},
    kLetter{"Y", "N"}, kSwitch{"ON", "OFF"}, kLock{"UNLOCKED", "LOCKED"};

class Flag : public Entry {
 public:
  constexpr Flag(Key key, Spelling spelling, bool otherwise = false)
      : Entry(key), spelling_(spelling), otherwise_(otherwise) {}
  bool operator()() const;
  void operator=(bool) const;

 private:
  Spelling spelling_;
  bool otherwise_;
};

// One of the values of an enumeration, stored as the texts given here, in its order.
class ChoiceEntry : public Entry {
 public:
  std::string_view text() const { return texts_[index()]; }  // as it is stored

 protected:
  constexpr ChoiceEntry(Key key, std::initializer_list<std::string_view> texts, std::size_t otherwise)
      : Entry(key), otherwise_(otherwise) {
    for (const std::string_view text : texts) texts_.at(count_++) = text;
  }
  std::size_t index() const;
  void store(std::size_t index) const;

 private:
  std::array<std::string_view, 12> texts_{};
  std::size_t count_ = 0, otherwise_;
};

template <class Enum>
class Choice : public ChoiceEntry {
 public:
  constexpr Choice(Key key, std::initializer_list<std::string_view> texts, Enum otherwise = Enum())
      : ChoiceEntry(key, texts, std::size_t(otherwise)) {
    if (texts.size() != runtime::countOf<Enum>()) throw std::logic_error("A choice has no text");  // doesn't compile
  }
  Enum operator()() const { return Enum(index()); }
  void operator=(Enum value) const { store(std::size_t(value)); }
};

class Text : public Entry {
 public:
  explicit constexpr Text(Key key, std::string_view otherwise = "") : Entry(key), otherwise_(otherwise) {}
  std::string operator()() const;
  void operator=(std::string_view) const;

 private:
  std::string_view otherwise_;
};

class Whole : public Entry {
 public:
  explicit constexpr Whole(Key key, int otherwise = 0) : Entry(key), otherwise_(otherwise) {}
  int operator()() const;
  void operator=(int) const;
  constexpr int otherwise() const { return otherwise_; }

 private:
  int otherwise_;
};

// A whole number that is stored as a text.
class Digits : public Entry {
 public:
  explicit constexpr Digits(Key key, int otherwise = 0) : Entry(key), otherwise_(otherwise) {}
  int operator()() const;
  void operator=(int) const;
  constexpr int otherwise() const { return otherwise_; }

 private:
  int otherwise_;
};

class Number : public Entry {
 public:
  explicit constexpr Number(Key key, float otherwise = 0) : Entry(key), otherwise_(otherwise) {}
  float operator()() const;
  void operator=(float) const;
  constexpr float otherwise() const { return otherwise_; }

 private:
  float otherwise_;
};

// --- What the choices are. The names are those of the stored texts.

// What the god selection is for.
enum class PickMode {
  Local,
  Odyssey,
  MultiplayerLobby,
  Standard,
  Tutorial,
  ChooseGodRandom,
  ChooseGodDraft,
  ChooseGodChoose,
  ChooseGodChoose2
};
enum class Controller { Human, CPU1, CPU2, CPU3, CPU4, CPU5 };
enum class GodChoice { Select, Random };
enum class Loading { None, Play, Quit };          // what the next loading screen shows
enum class WhereToGo { None, Local, Odyssey };    // after a match; None: the title, or online the mode selection
enum class Request { None, Asked, Served };       // from a screen to the host of matches: served once
enum class Stop { None, Stop, StopIt, Stopped };  // Stop: the match, when the other device has left; StopIt: at once
enum class Role { None, Server, Client };         // of a private room
enum class Drawn { None, Id1, Id2 };              // the seat that the die gave in a private room
enum class LobbySide { None, Player1, Player2 };  // of an online match; never emptied, so ask `multiplayer` first

// --- The player's settings

inline constexpr Number musicVolume{"MXVolume", 1}, soundVolume{"SFXVolume", 1};
inline constexpr Text language{"Language"};  // "English", "Italian"; empty: the system's
inline constexpr Flag notifications{"Notification", kSwitch};
inline constexpr Flag baseGods{"Check_Base", kLetter, true}, veltharnGods{"Check_Veltharn", kLetter, true},
    promoGods{"Check_Promo", kLetter, true}, heroes{"Check_Hero", kLetter, true};  // sets on the player's table
inline constexpr Flag balancedPair{"Check_Balanced", kLetter, true};
inline constexpr Text userEmail{"UserEmail"}, personalEmail{"PersonalEmail"};
inline constexpr Number benchmark{"AIBenchMark", -1};              // speed of this device; -1: not measured yet
inline constexpr Flag benchmarkIsFair{"AIBenchMarkFair", kLower};  // earlier a busy device was taken for a slow one

// --- What kind of match, and where its screens are

inline constexpr Flag multiplayer{"Multiplayer", kLower}, singleplayer{"Singleplayer", kLower, true},
    companion{"Companion", kLower}, odyssey{"Odyssey", kLower}, tutorialMode{"TutorialMode", kLower};
inline constexpr Flag guidedGameDone{"GuidedGameBegun", kLower};  // played to its end, or declined
inline constexpr Flag rulesRead{"RulesRead", kLower};             // or he has played before there was their card
inline constexpr Choice<PickMode> pickMode{
    "CharacterSelect",
    {"Local", "Odyssey", "MultiplayerLobby", "Standard", "Tutorial", "ChooseGodRandom", "ChooseGodDraft",
     "ChooseGodChoose", "ChooseGodChoose2"}};
inline constexpr Choice<Loading> loadingCanvas{"LoadingCanvas", {"", "Play", "Quit"}};
inline constexpr Choice<WhereToGo> whereToGo{"WhereToGo", {"", "Local", "Odyssey"}};
inline constexpr Text logName{"LogName"};  // the latest match's log file

// --- Who sits where

inline constexpr Digits numberOfPlayers{"NumberofPlayers", 2}, onlineNumberOfPlayers{"OnlineNumberofPlayers", 2};

struct Seat {
  std::string_view player, usualColor;
  Text godName{{player, "GodName"}};  // upper case; "RANDOM": drawn when the match begins; empty: not chosen
  Choice<Controller> cpu{{player, "CPU"}, {"Human", "CPU1", "CPU2", "CPU3", "CPU4", "CPU5"}};
  // What the player wants in matches on one device. Other matches, the campaign's for one, set `cpu` as they need it.
  Choice<Controller> localCpu{{player, "LocalCPU"}, {"Human", "CPU1", "CPU2", "CPU3", "CPU4", "CPU5"}};
  Text name{{player, "Name"}};
  Text color{{player, "Color"}, usualColor};  // red, green and blue, three digits each
  Choice<GodChoice> godChoice{{player, "GodChoice"}, {"Select", "Random"}};
};
constexpr Seat seat(int number) {  // from 0
  constexpr std::array kSeats{Seat{"Player1", "104219250"}, Seat{"Player2", "255174136"}, Seat{"Player3", "255174136"}};
  return kSeats.at(std::size_t(number));
}

// --- Online: finding each other

inline constexpr Choice<Request> startServer{"StartServer", {"", "Start", "Started"}},
    game{"Game", {"", "Start", "Started"}}, autoMatch{"AutoMatch", {"", "Match", "Matched"}},
    createRoom{"CreateRoom", {"", "Create", "Created"}}, getRoomList{"GetRoomList", {"", "Get", "Got"}},
    joinRoom{"JoinRoom", {"", "Join", "Joined"}};
inline constexpr Choice<Stop> stopServer{"StopServer", {"", "Stop", "StopIt", "Stopped"}};
inline constexpr Flag searchGoesOn{"DontDestroyNetworkManager", kUpper};  // in the background
inline constexpr Flag openOnlineCanvas{"OpenOnlineCanvas", kUpper};
inline constexpr Flag playerDisconnected{"PlayerDisconnected", kUpper};
inline constexpr Text outOfReach{"OutOfReach"};  // who he is, where he hasn't left but can't be heard any more
inline constexpr Flag connectionLost{"ConnectionLost", kUpper};  // this device's, and with it the match
inline constexpr Choice<LobbySide> multiplayerLobby{"MultiplayerLobby", {"", "Player1", "Player2"}};
inline constexpr Flag doRandomization{"DoRandomization", kUpper};  // the gods on offer are drawn anew
inline constexpr Flag rollingDie{"RollingDie", kLower};            // for the seats of a private room
inline constexpr Flag privateRoom{"PrivateRoom", kUpper}, privateRoomNotFound{"PrivateRoomNotFound", kUpper};
inline constexpr Choice<Role> privateRoomRole{"PrivateRoomRole", {"", "Server", "Client"}};
inline constexpr Text privateRoomCode{"PrivateRoomCode"};
inline constexpr Choice<Drawn> privateRoomRoleForPlayerOne{"PrivateRoomRoleForPlayerOne", {"", "Id1", "Id2"}},
    privateRoomRoleForPlayerTwo{"PrivateRoomRoleForPlayerTwo", {"", "Id1", "Id2"}};

// The older list of rooms, numbered from 1 to 20.
struct Room {
  std::string_view number;
  Text name{{"Room", number, "Name"}}, networkId{{"Room", number, "NetworkId"}};
  Digits size{{"Room", number, "Size"}};
};
inline constexpr int kRooms = 20;
constexpr Room room(int number) {
  constexpr std::string_view kDigits = "0102030405060708091011121314151617181920";
  const std::string_view two = kDigits.substr(std::size_t(number - 1) * 2, 2);
  return {number < 10 ? two.substr(1) : two};
}
inline constexpr Digits roomId{"RoomId"};

// --- Online: the player

inline constexpr Text onlineName{"OnlinePlayer1Name"}, onlineColor{"OnlinePlayer1Color", "104219250"};
inline constexpr Digits onlineRating{"OnlinePlayer1ELO", 1500}, onlineMatches{"OnlinePlayer1NumberofMatches"};
inline constexpr Whole onlineWinRate{"OnlinePlayer1WinRate"};        // matches won, less those lost
inline constexpr Number onlineScrollPercent{"OnlineScrollPercent"};  // of the way to ascension
inline constexpr Flag onlineMatchWon{"OnlineMatchWon", kLower}, onlineMatchLost{"OnlineMatchLost", kLower};

// --- Campaign and glory. What the islands keep: campaign.h

inline constexpr Text odysseyLevel{"OdysseyLevel"}, odysseyLevelNode{"OdysseyLevelNode"};  // keys of the latest match
inline constexpr Text odysseyFirstGod{"OdysseyFirstGod"}, odysseyCurrentChallenge{"OdysseyCurrentChallenge"},
    lastOdysseyChallengeNode{"LastOdysseyChallengeNode"};
inline constexpr Digits odysseyAiLevel{"OdysseyAiLevel", 1};
inline constexpr Whole odysseyGloryCost{"OdysseyGloryCost"}, newOdysseyCompleted{"NewOdysseyCompleted"};
inline constexpr Flag simulateOdysseyMatch{"SimulateOdysseyMatch", kLetter};

// Earned for good. `god` as the god list has it ("Castor & Pollux"), `trophy` as in "achievement_heroic".
constexpr Flag godWon(std::string_view god) { return {{"ODYSSEY", god}, kLock}; }
constexpr Flag achievement(std::string_view trophy) { return {{trophy}, kLock}; }

inline constexpr Whole gloryPoints{"GloryPoints", 10};
inline constexpr Text gloryLastUpdate{"GloryLastUpdate"};  // when the last point was refilled
inline constexpr Flag notificationGlory{"NotificationGlory", kCapitals};
inline constexpr Whole notificationId{"NotificationId"};

inline constexpr Whole lossesTold{"LossesTold"};  // damaged entries that the player knows of

// --- Notes from one menu to the next

inline constexpr Flag showCompanionMenu{"ShowCompanionMenu", kLower};
inline constexpr Flag doLoadSelectGodsPressed{"DoLoadSelectGodsPressed", kUpper};
inline constexpr Flag logMatchPressed{"IDidLogMatchPressed", kUpper};
inline constexpr Text featuredGod{"FeaturedGod"}, internetTime{"InternetTime"};

}  // namespace setting
