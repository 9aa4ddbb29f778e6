#include "net/online/local_host.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/screens.h"
#include "net/online/match_making.h"
#include "runtime/app.h"

namespace {

using setting::Request;

std::string playersIn(int players) { return " - " + std::to_string(players) + " players - ELO="; }
bool isOlder(const OnlineRoom& room) {
  return room.name.find(playersIn(2)) != std::string::npos || room.name.find(playersIn(3)) != std::string::npos;
}
bool fits(const OnlineRoom& room) {
  const bool size =
      room.name.find("- " + std::to_string(setting::onlineNumberOfPlayers()) + " players -") != std::string::npos;
  return size && std::abs(NetworkManagerHUDCustomNew::ratingOf(room) - setting::onlineRating()) < 200;
}
// Whoever opens the room is player 1.
void takeSeat(setting::LobbySide side) {
  setting::multiplayerLobby = side;
  setting::privateRoom = false;  // the last match may have been in one
}
void openRoom(CustomManager& manager, int players) {
  takeSeat(setting::LobbySide::Player1);
  manager.createRoom(setting::onlineName() + playersIn(players) + std::to_string(setting::onlineRating()), players);
}

}  // namespace

void NetworkManagerHUDCustom::frameStep() {
  if (setting::multiplayer()) serveOlderRooms();
  // Whoever leaves somebody out of reach only says goodbye.
  const GameManager* gm = GameManager::current();
  if (manager && manager->otherHasLeft() && gm && gm->MultiplayerPlayer1Started && !gm->GameEnd)
    setting::stopServer = setting::Stop::StopIt;
  if (!setting::multiplayer() && setting::startServer() == setting::Request::Asked) {
    app().note("NetworkManagerHUD=StartHost");
    setting::startServer = setting::Request::Served;
  }
  const setting::Stop stop = setting::stopServer();
  if (stop != setting::Stop::Stop && stop != setting::Stop::StopIt) return;
  app().note("NetworkManagerHUD=StopHost");
  if (manager) {
    manager->stop();
    for (const auto& wish : {setting::autoMatch, setting::createRoom, setting::getRoomList, setting::joinRoom})
      wish = Request::None;  // the next visit has its own
  }
  for (const char* step : {"Shutdown", "Init"}) app().note(std::string("NetworkTransport=") + step);
  setting::stopServer = setting::Stop::Stopped;
  if (setting::guidedGameDone()) setting::tutorialMode = false;  // next he chooses from all gods
  returnToScreen();
}

// --- The older rooms. Each wish is served once.

const std::vector<OnlineRoom>* NetworkManagerHUDCustom::roomsOnceAsked(bool (*wanted)(const OnlineRoom&)) {
  if (!manager->rooms && !std::exchange(listing_, true)) manager->listRooms(wanted);
  return manager->rooms ? &*manager->rooms : nullptr;
}

void NetworkManagerHUDCustom::serveOlderRooms() {
  if (!manager) manager = object().add<CustomManager>();
  if (manager->inMatch()) return;
  if (setting::autoMatch() == Request::Asked) {
    const auto* rooms = roomsOnceAsked(isOlder);
    if (!rooms) return;
    setting::autoMatch = Request::Served;
    const auto found = std::ranges::find_if(*rooms, fits);
    if (found == rooms->end()) return openRoom(*manager, 2);
    takeSeat(setting::LobbySide::Player2);
    manager->joinRoom(*found);
  } else if (setting::createRoom() == Request::Asked) {
    setting::createRoom = Request::Served;
    openRoom(*manager, setting::onlineNumberOfPlayers() == 2 ? 2 : 3);
  } else if (setting::getRoomList() == Request::Asked) {
    const auto* rooms = roomsOnceAsked(isOlder);
    if (!rooms) return;
    setting::getRoomList = Request::Served;
    for (std::size_t i = 0; i < rooms->size() && i < std::size_t(setting::kRooms); ++i) {
      const setting::Room kept = setting::room(int(i) + 1);
      kept.name = (*rooms)[i].name;
      kept.networkId = std::to_string((*rooms)[i].networkId);
      kept.size = (*rooms)[i].players;
    }
    goTo(Screen::SelectPlayers);  // when all are written down: this object goes with its scene
  } else if (setting::joinRoom() == Request::Asked) {
    const auto* rooms = roomsOnceAsked(isOlder);
    if (!rooms) return;
    setting::joinRoom = Request::Served;
    const int number = setting::roomId();
    if (number < 1 || number > setting::kRooms) return;
    const std::string id = setting::room(number).networkId();
    takeSeat(setting::LobbySide::Player2);
    for (const OnlineRoom& room : *rooms)
      if (std::to_string(room.networkId) == id) return manager->joinRoom(room);
  }
}

// --- Back

void NetworkManagerHUDCustom::returnToScreen() {
  // The wanted screen first, then those that lie before it.
  const setting::WhereToGo wanted = setting::whereToGo();
  setting::whereToGo = setting::WhereToGo::None;
  std::vector<Screen> screens{Screen::MainMenu};
  if (wanted == setting::WhereToGo::Local) screens = {Screen::CharacterSelect, Screen::ModeSelect, Screen::MainMenu};
  if (wanted == setting::WhereToGo::Odyssey) screens = {Screen::Odyssey, Screen::ModeSelect, Screen::MainMenu};
  for (const Screen screen : screens) {
    if (exists(screen)) return goTo(screen);
    app().log("There is no screen \"" + std::string(nameOf(screen)) + "\" yet");
  }
  app().requestQuit();
}

void RemoveLastMatch(runtime::App& app) {
  if (setting::searchGoesOn()) return;
  for (const char* name : {"NetworkManager", "Player(Clone)"})
    while (runtime::Object* left = app.find(name)) left->destroy();
  // Nobody is left to stop it: the next search would.
  if (setting::stopServer() == setting::Stop::StopIt) setting::stopServer = setting::Stop::Stopped;
}
