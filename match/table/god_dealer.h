// GodDealer: who plays which god, and the buttons and icons that come with it.
#pragma once

#include <string>

#include "match/catalogue/gods.h"
#include "match/room.h"

class GodDealer : public Room {
 public:
  using Room::Room;

  void AssignGod();                                  // as the menus left them; draws the random ones
  void SetGod(std::string player, std::string god);  // one that was drawn on the other device
  void InitializeGod();                              // all powers at their start, all their buttons hidden
  void ShowGodCard();                                // the icons of one-time powers, for both players
  void NextChaosCard(int CardIndex, bool doit);

 private:
  void draw(int seat);
};
