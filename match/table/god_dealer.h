// GodDealer: who plays which god, and the buttons and icons that come with it.
//
// The screens before the match leave a god for each seat in the settings, "RANDOM" for one to be drawn.
#pragma once

#include <string>
#include <string_view>

#include "match/room.h"

class GodDealer : public Room {
 public:
  using Room::Room;

  void AssignGod();                                                // draws what isn't chosen yet
  void take(int seat, const std::string& card);                    // "Apollo"
  void SetGod(const std::string& player, const std::string& god);  // "Player1GodName", "APOLLO"

  void InitializeGod();          // all powers at their start, all their buttons hidden
  void ShowGodCard();            // the icons of one-time powers, for both players
  void showChaosCard(int slot);  // whose power is Chaos's now
  void newTycheDeck();

 private:
  std::string draw(int seat);
  void dealDeck(int seat);
};
