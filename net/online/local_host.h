// NetworkManagerHUDCustom: the host of a match on one device, and the way out of it.
//
// The screens before a match ask for it ("StartServer"), whoever leaves one asks for its end ("StopServer"). Then the
// screen opens from which the match was begun ("WhereToGo"). It also serves the older set-up screen, which finds rooms
// online by name.
#pragma once

#include <vector>

#include "net/online/custom_manager.h"
#include "runtime/object.h"

class NetworkManagerHUDCustom : public runtime::Component {
 public:
  void frameStep() override;

 private:
  void returnToScreen();
  void serveOlderRooms();
  const std::vector<OnlineRoom>* roomsOnceAsked(bool (*wanted)(const OnlineRoom&));  // null until they are here

  bool listing_ = false;
  runtime::Ref<CustomManager> manager;  // for the older rooms only: a match on one device needs no connection
};

// An online match leaves its host and a player object for each device. They go, unless a search for an opponent is on.
void RemoveLastMatch(runtime::App&);
