// The hourglasses at the sides of the board: after a step they offer to undo the turn, after the last one they count
// down and hand it over.
#pragma once

#include <array>

#include "runtime/object.h"
#include "runtime/sequence.h"
#include "runtime/widgets.h"

class HourglassCountdown;
class LocalPassMessage;

class CountdownTimerController : public runtime::Component {
 public:
  int player = 0;  // whose hourglass is in use

  void Glow();      // a step was made
  void MadeMove();  // the last one: the countdown begins
  void TogglePlayer();
  void TogglePlayerCPU(bool triggerpass, bool forcepass);  // over to the other side without a countdown
  void UpdatePlayerState();
  void UndoPressed(bool doit);
  runtime::Sequence UndoPressedCoroutine();
  void ToggleHourglassFade(bool shouldFade);
  void SetHourglassPlayer();

  void begin() override;

  // Set by the scene.
  runtime::Ref<runtime::Object> hourglass1, hourglass2, countdown1, countdown2;
  runtime::Ref<runtime::CanvasGroup> hourglass1CanvasGroup, hourglass2CanvasGroup, undoText;
  runtime::Ref<LocalPassMessage> localPassMessage;
  HourglassCountdown& countdown(int side) const;

 private:
  void SetHourglassPlayerCPU();
};

class HourglassCountdown : public runtime::Component {
 public:
  static constexpr int maxtime = 3;
  int time = maxtime;
  bool isGlow = false;  // an undo is offered
  bool isRunning = false;
  runtime::Ref<CountdownTimerController> timer;
  std::array<runtime::Ref<runtime::Text>, 2> text;

  void awaken() override;
  void DecrementTime();  // called by its animation, once a step
  void StopCountdown();
  void StopHourGlassCPU();
  void Reset();
  void Glow();
  void Flip();
  runtime::Sequence StartCountdown();

  static bool IsRunning();  // any of them
  static void SetVisible(bool visible);
};
