// NetworkManagerHUDCustom: the host of a match on one device, and the way out of it.
//
// The screens before a match ask for it ("StartServer"), whoever leaves one asks for its end ("StopServer"). Then the
// screen opens from which the match was begun ("WhereToGo").
#pragma once

#include "runtime/object.h"

class NetworkManagerHUDCustom : public runtime::Component {
 public:
  void frameStep() override;

 private:
  void returnToScreen();
};

// An online match leaves its host and a player object for each device. They go, unless a search for an opponent is on.
void RemoveLastMatch(runtime::App&);
