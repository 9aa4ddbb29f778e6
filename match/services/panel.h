// Panel: the buttons of the gods' powers, the flames on squares and the hop of the selected worker.
#pragma once

#include <string>
#include <string_view>

#include "match/room.h"
#include "match/services/power_button.h"
#include "runtime/math.h"

class Panel : public Room {
 public:
  using Room::Room;

  // Hiding always works. Showing only while the match runs and a human decides on this device.
  void show(PowerButton, bool visible = true);
  void ObjectUIVisible(std::string_view window, bool isVisible);  // of the screen, in the same way
  void RepositionButtons();
  void HideAllButtons();
  // Of the player who acts: there stands a button, stood one in this turn, or would the first one stand.
  bool isPlaceOfButton(runtime::Vec2 screenPoint) const;
  void setCaption(PowerButton, const runtime::Words&);
  void writeCaptions();  // of all, in the player's language

  void onAtlasChanged();
  void turnAtlasToggle(bool on);  // by code: nobody is told

  void StopAllFlames();
  void StopAllPawnSelected();

  std::string MessageString(int playerid, int additionalpawnid) const;  // before the instruction line
  void UpdateSliderText();

 private:
  bool mayShow() const;
};
