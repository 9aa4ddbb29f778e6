#include "net/online/match_making.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

#include "match/catalogue/settings.h"
#include "match/catalogue/version.h"
#include "match/game_manager.h"
#include "match/services/account.h"
#include "match/services/online.h"
#include "match/services/screens.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"

namespace {

using setting::LobbySide;
using setting::Request;

constexpr int kUsualRating = 1500, kWindow = 199;
constexpr double kLooksAgain = 3, kLongestList = 12, kLongestSilence = 30;  // real seconds
constexpr const char* kPrivate = "PRIVATE-";                                // in the names of rooms for friends

bool isPrivateHost() { return setting::privateRoom() && setting::privateRoomRole() == setting::Role::Server; }
bool isPublic(const OnlineRoom& room) {
  return room.name.find(kPrivate) == std::string::npos && !room.version().empty();
}

void handOverSide(LobbySide side) {
  setting::multiplayerLobby = side;
  setting::rollingDie = setting::privateRoom();
}

}  // namespace

void NetworkManagerHUDCustomNew::begin() {
  if (setting::autoMatch() == Request::Asked) setting::game = Request::None;
}

void NetworkManagerHUDCustomNew::frameStep() {
  settleRating();
  if (stopAsked()) return stop();
  if (setting::autoMatch() == Request::Asked) search();
  tryAgain();
  const int players = int(app().allByTag("Player").size());
  if (players == 2 && !LobbyLoaded && manager_.hasMet()) {
    app().note("6 - Opponent found!!!");
    playEffect("event:/SFX/Musical/Apolo");
    LobbyLoaded = true;  // the other device does the same
  }
  // A search goes on in the menus: he may have left for another screen in this very frame.
  if (LobbyLoaded && !GameLoaded && app().sceneName() != nameOf(Screen::MultiplayerLobby))
    goTo(Screen::MultiplayerLobby);
  if (LobbyLoaded) watchPlayers(players);
  if (setting::game() == Request::Asked && LobbyLoaded && !GameLoaded) startGame();
}

// --- How strong is he?

void NetworkManagerHUDCustomNew::settleRating() {
  if (ELO != -1) return;
  ELO = kUsualRating;
  if (setting::onlineRating.isStored()) {
    ELO = setting::onlineRating();
    if (ELO <= 300) ELO = kUsualRating;
    app().note("0.5 - From Player Pref, Elo = " + std::to_string(ELO));
  } else if (Account::current().signedIn()) {
    app().note("0 - Authenticated");
    Account::current().loadRating([self = runtime::Ref<NetworkManagerHUDCustomNew>(*this)](std::optional<long> rating) {
      if (!self || !rating) return;
      self->ELO = *rating <= 300 ? kUsualRating : int(std::min(*rating, 10000L));
      self->app().note("0.5 - Authenticated, Elo = " + std::to_string(self->ELO));
    });
  } else {
    app().note("0.5 - Not Authenticated, Elo = " + std::to_string(ELO));
  }
}

int NetworkManagerHUDCustomNew::strength() const {
  const int record = setting::onlineWinRate();
  const int bonus = record <= -2 ? 100 * record : 0;
  app().note("Winrate Bonus:" + std::to_string(bonus));
  return ELO + bonus;
}

int NetworkManagerHUDCustomNew::ratingOf(const OnlineRoom& room) {
  const std::size_t at = room.name.find("ELO=");
  int rating = kUsualRating;
  if (at != std::string::npos) std::from_chars(room.name.data() + at + 4, room.name.data() + room.name.size(), rating);
  return std::clamp(rating, -100000, 100000);
}

std::optional<OnlineRoom> NetworkManagerHUDCustomNew::choose(const std::vector<OnlineRoom>& rooms, int strength) {
  for (const OnlineRoom& room : rooms)
    if (std::abs(strength - ratingOf(room)) <= kWindow) return room;
  return rooms.empty() ? std::nullopt : std::optional(rooms.back());
}

// --- The end of a search, a lobby or a match

bool NetworkManagerHUDCustomNew::stopAsked() const {
  const setting::Stop asked = setting::stopServer();
  if (asked == setting::Stop::StopIt) return true;
  if (asked != setting::Stop::Stop) return false;
  const LobbySide side = setting::multiplayerLobby();  // the host waits until his guest has gone
  return side == LobbySide::Player2 || (side == LobbySide::Player1 && app().allByTag("Player").size() == 1);
}

void NetworkManagerHUDCustomNew::stop() {
  setting::stopServer = setting::Stop::Stopped;
  const bool inBackground = setting::searchGoesOn() && !LobbyLoaded;
  const LobbySide side = setting::multiplayerLobby();
  if (side != LobbySide::None)
    app().note(side == LobbySide::Player1 ? "NetworkManagerHUD=StopHost" : "NetworkManagerHUD=StopClient");
  manager_.stop();
  for (const char* step : {"Shutdown", "Init"}) app().note(std::string("NetworkTransport=") + step);
  ListMatches = LobbyLoaded = GameLoaded = ConnectionLost = false;
  setting::game = Request::None;
  setting::autoMatch = Request::None;
  setting::searchGoesOn = false;
  if (inBackground) return object().destroy();  // the player stays where he is, with the gods he has chosen

  const setting::WhereToGo wanted = setting::whereToGo();
  app().note("5 - manager.StopHost --> " + std::string(setting::whereToGo.text()));
  setting::whereToGo = setting::WhereToGo::None;
  if (wanted == setting::WhereToGo::Local) return goTo(Screen::CharacterSelect);
  if (wanted == setting::WhereToGo::Odyssey) return goTo(Screen::Odyssey);
  setting::openOnlineCanvas = true;
  if (side != LobbySide::None) playTheme(app(), Theme::kOnline);
  goTo(Screen::ModeSelect);
}

// --- The search

void NetworkManagerHUDCustomNew::search() {
  if (manager_.inMatch()) return;
  const double now = app().clock.realTime;
  if (!ListMatches || (!manager_.rooms && now - listedAt_ > kLongestList)) {
    ListMatches = true;
    listedAt_ = now;
    app().note("1 - manager.StartMatchMaker");
    app().note("2 - manager.matchMaker.ListMatches");
    if (setting::privateRoom())
      return manager_.listRooms([this](const OnlineRoom& r) { return mayBeFriends(r); },
                                [this](const OnlineRoom& r) { return manager_.leftOut().failures(r.account); });
    const int own = ELO;
    manager_.listRooms([this](const OnlineRoom& r) { return mayJoin(r); },
                       [own](const OnlineRoom& r) { return std::abs(ratingOf(r) - own); });
  } else if (manager_.rooms) {
    scan();
  }
}

// A host who is gone may stand in the list for long.
bool NetworkManagerHUDCustomNew::mayJoin(const OnlineRoom& room) const {
  return isPublic(room) && !manager_.leftOut().has(room.account, app().clock.realTime);
}

// Another private room may look like it; its host refuses.
bool NetworkManagerHUDCustomNew::mayBeFriends(const OnlineRoom& room) const {
  constexpr int kMostTries = 3;
  return !isPrivateHost() &&
         room.name == room.version() + " " + kPrivate + OnlineRoom::hint(setting::privateRoomCode(), room.networkId) &&
         manager_.leftOut().failures(room.account) < kMostTries;
}

void NetworkManagerHUDCustomNew::scan() {
  setting::autoMatch = Request::Served;
  if (!setting::onlineRating.isStored()) setting::onlineRating = ELO;  // or another device's has arrived meanwhile
  const std::vector<OnlineRoom> rooms = *manager_.rooms;
  for (std::size_t i = 0; i < rooms.size(); ++i)
    app().note("Room " + std::to_string(i + 1) + " - " + rooms[i].name +
               " ELOroom=" + std::to_string(ratingOf(rooms[i])) + " ELOPlayer=" + std::to_string(ELO));
  if (isPrivateHost()) return open(true);
  if (setting::privateRoom()) {
    if (!rooms.empty()) return join(rooms.back());
    app().note("ROOM not found!");
    manager_.tellVersion();
    setting::rollingDie = true;
    setting::privateRoomNotFound = true;
    return;
  }
  const int own = strength();
  const auto room = choose(rooms, own);
  if (!room) return open(false);
  if (std::abs(own - ratingOf(*room)) > kWindow)
    app().note("ROOM not found with matching ELO - Joining a Random Player");
  join(*room);
}

void NetworkManagerHUDCustomNew::join(const OnlineRoom& room) {
  handOverSide(LobbySide::Player2);
  app().note("4 - manager.matchMaker.JoinMatch");
  manager_.joinRoom(room, setting::privateRoom() ? setting::privateRoomCode() : "");
  app().note("ROOM = " + room.name);
}

void NetworkManagerHUDCustomNew::open(bool privateRoom) {
  handOverSide(LobbySide::Player1);
  app().note("3 - manager.matchMaker.CreateMatch");
  const std::string name =
      std::string(kVersion) + " " +
      (privateRoom ? kPrivate : setting::onlineName() + " - ELO=" + std::to_string(setting::onlineRating()));
  manager_.createRoom(name, 2, privateRoom ? setting::privateRoomCode() : "");
  ListMatches = false;
  listedAt_ = app().clock.realTime;
  app().note("ROOM = " + name);
}

// Whoever came too late looks again, and so does he whose opponent has left at once. And two who have opened a room at
// the same moment find each other: the one whose account sorts later closes his.
void NetworkManagerHUDCustomNew::tryAgain() {
  if (manager_.joinFailed() || (manager_.hasMissed() && !LobbyLoaded)) {
    manager_.giveUp();
    ListMatches = false;
    setting::autoMatch = Request::Asked;
    return;
  }
  if (!manager_.isHost() || manager_.isJoined() || setting::privateRoom()) return;
  const double now = app().clock.realTime;
  if (ListMatches && manager_.rooms) {
    ListMatches = false;
    listedAt_ = now;
    if (manager_.rooms->empty()) return;
    const std::vector<OnlineRoom> earlier = *manager_.rooms;
    manager_.closeRoom();
    join(*choose(earlier, strength()));
  } else if (now - listedAt_ > kLooksAgain) {
    ListMatches = true;
    listedAt_ = now;
    const std::string own = app().post->account();
    const int rating = ELO;
    manager_.listRooms(
        [=, this](const OnlineRoom& r) { return mayJoin(r) && (r.account < own || r.version() != kVersion); },
        [rating](const OnlineRoom& r) { return std::abs(ratingOf(r) - rating); });
  }
}

// --- Two players

void NetworkManagerHUDCustomNew::watchPlayers(int players) {
  const double now = app().clock.realTime;
  if (manager_.line().ownLost) ownLineLostAt_ = now;
  const GameManager* gm = GameManager::current();
  if (gm && gm->Multiplayer && gm->GameEnd) return;  // who looks at its end isn't sent away
  if (players == 2) {
    ConnectionLost = false;
  } else if (!std::exchange(ConnectionLost, true)) {
    ConnectionLostStart = now;
  } else if (now - ConnectionLostStart > kLongestSilence || manager_.otherHasLeft()) {
    app().note("6 - Disconnected");
    if (gm && gm->Multiplayer) gm->online().lineIsGone();
    setting::stopServer = setting::Stop::StopIt;
    // Who comes back, and finds that the other one hasn't waited, has lost his own line.
    constexpr double kJustNow = 5;
    const bool own = ownLineLostAt_ >= 0 && now - ownLineLostAt_ < kJustNow;
    (own ? setting::connectionLost : setting::playerDisconnected) = true;
    setting::outOfReach = own || manager_.otherHasLeft() ? "" : manager_.other();
  }
}

std::optional<NetworkManagerHUDCustomNew::Silence> NetworkManagerHUDCustomNew::silence() const {
  if (!ConnectionLost) return {};
  const double lasts = app().clock.realTime - ConnectionLostStart;
  return Silence{lasts, std::max(0.0, kLongestSilence - lasts)};
}

void NetworkManagerHUDCustomNew::startGame() {
  GameLoaded = true;
  setting::game = Request::Served;
  handOver(Screen::Kelvarion);
  const Account& account = Account::current();
  setting::onlineName = account.signedIn() ? account.name() : std::string(setting::multiplayerLobby.text());
  if (!setting::onlineRating.isStored()) setting::onlineRating = kUsualRating;
  if (!manager_.isHost()) return;
  goTo(Screen::Kelvarion);
  manager_.changeScene(Screen::Kelvarion);
}

void createNetworkManager(runtime::App& app) {
  if (app.find("NetworkManager")) return;
  runtime::Object& object = app.create("NetworkManager");
  object.makePersistent();
  auto& manager = object.add<CustomManager>();
  object.add<NetworkManagerHUDCustomNew>(manager);
}
