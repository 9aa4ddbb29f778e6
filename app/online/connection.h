// Whether this device reaches others, and what a player can do about it when it doesn't.
#pragma once

#include <string>

#include "app/shell/confirm_popups.h"
#include "runtime/app.h"

inline const runtime::PerApp<std::string> serverAddress;  // for the player to read

bool isOnline(const runtime::App&);
std::string whyOffline(const runtime::App&);  // and what helps, in the player's language

// True when others can be reached; else the player reads why not.
bool askForConnection(runtime::App&);

// This device was signed out by another one. False: there is no room to say it now.
bool tellSignedOut(runtime::App&);

// Asks whether this device shall be the one that plays online. "PlayHereQuestion".
class PlayHereQuestion : public ConfirmPopup {
 public:
  void PlayHere();
  void Later() { cancel(); }
};

// Slides in from above; false: another message is open, and stays.
bool showMessage(runtime::App&, const std::string& words);
