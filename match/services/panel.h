// Panel: the buttons of the gods' powers, the flames on squares and the hop of the selected worker.
#pragma once

#include <string>
#include <string_view>

#include "match/room.h"

class Panel : public Room {
 public:
  using Room::Room;

  // Hiding always works. Showing only while the match runs and a human decides on this device.
  void ObjectUIVisible(std::string_view button, bool isVisible, bool InControlPanel = true);
  void RepositionButtons();
  void HideAllButtons();
  void setCaption(std::string_view button, std::string_view text, std::string_view sprite = {});

  void onAtlasChanged();
  void turnAtlasToggle(bool on);  // by code: nobody is told

  void StopAllFlames();
  void StopAllPawnSelected();

  std::string MessageString(int playerid, int additionalpawnid) const;  // before the instruction line
  void UpdateSliderText();

 private:
  bool mayShow() const;
};
