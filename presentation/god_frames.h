// God frames: the two panels at the sides of the board with the players' gods, and the icons of one-time powers. They
// tell who plays, and who is a computer of which strength.
#pragma once

#include <string>

#include "runtime/object.h"
#include "runtime/widgets.h"

class GodFrameController : public runtime::Component {
 public:
  int m_player = 0;

  void UpdateGodFrame();  // another god
  void SetFrameVisibility(bool isVisible);
  void StartGlowPower();  // his power acts
  void StopGlowPower();

  static GodFrameController* of(int player);  // null when the scene has none
  static void showBoth(bool visible);         // with the gods as they have been dealt

  void begin() override;
  void lateFrameStep() override;

  // Set by the scene.
  runtime::Ref<runtime::Picture> m_GodImage, m_GodPower;
  runtime::Ref<runtime::Text> m_GodName;
  runtime::Ref<runtime::Text> m_Who;           // below the name: the player, or that it is his turn
  runtime::Color m_WhoColor, m_YourTurnColor;  // of these words
  runtime::Ref<runtime::CanvasGroup> m_podiumPowerActiveGlow;
  runtime::Ref<runtime::CanvasGroup> m_GodGlow;  // around name and medal while it is his turn

 private:
  bool _plays = false;
};

class GodPowerIconController : public runtime::Component {
 public:
  // Shown when isOn; bright while the power isn't used.
  static void SetGodIcon(int player, bool isnotused, bool isOn);
  static void hideBoth();

  std::string ActiveImage, InactiveImage;  // sprites
};

// "Pass the device", between two people at one device.
class LocalPassMessage : public runtime::Component {
 public:
  void PassDevice(int currentPlayer);

 private:
  runtime::Sequence sweep(float from);
};
