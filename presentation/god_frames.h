// God frames: the two panels at the sides of the board with the players' gods, and the icons of one-time powers.
#pragma once

#include <string>

#include "runtime/object.h"
#include "runtime/widgets.h"

class GodFrameController : public runtime::Component {
 public:
  int m_player = 0;

  void UpdateGodFrame(bool isonline, std::string p1name, std::string p2name);
  void SetFrameVisibility(bool isVisible);
  void SetGodActionText(std::string text);
  void ToggleContainer();  // opens or closes the description
  void StartGlow();        // it is his turn
  void StopGlow();
  void StartGlowPower();  // his power acts
  void StopGlowPower();

  static GodFrameController* of(int player);  // null when the scene has none
};

class GodPowerIconController : public runtime::Component {
 public:
  // Shown when isOn; bright while the power isn't used.
  static void SetGodIcon(int player, bool isnotused, bool isOn);
};

// "Pass the device", between two people at one device.
class LocalPassMessage : public runtime::Component {
 public:
  void PassDevice(int currentPlayer);
};
