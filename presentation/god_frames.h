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
  void StartGlow();  // it is his turn
  void StopGlow();
  void StartGlowPower();  // his power acts
  void StopGlowPower();

  static GodFrameController* of(int player);  // null when the scene has none

  void begin() override;

  // Set by the scene.
  runtime::Ref<runtime::Picture> m_GodImage, m_GodPower;
  runtime::Ref<runtime::Text> m_GodName, m_GodActionDescription;
  runtime::Ref<runtime::CanvasGroup> m_GodNameContainer;
  runtime::Ref<runtime::CanvasGroup> m_podiumPowerActiveGlow;
  runtime::Ref<runtime::Box> m_GodGlow;  // the strip below the name, risen while it is his turn

 private:
  void showGlow(bool on, double seconds);
  bool glowStarted = false, _started = false;
};

class GodPowerIconController : public runtime::Component {
 public:
  // Shown when isOn; bright while the power isn't used.
  static void SetGodIcon(int player, bool isnotused, bool isOn);

  std::string ActiveImage, InactiveImage;  // sprites
};

// "Pass the device", between two people at one device.
class LocalPassMessage : public runtime::Component {
 public:
  void PassDevice(int currentPlayer);

 private:
  runtime::Sequence sweep(float from);
};
