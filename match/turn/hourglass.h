// The hourglasses at the sides of the board: after a step they offer to undo the turn, after the last one they count
// down and hand it over.
#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/object.h"
#include "runtime/sequence.h"
#include "runtime/widgets.h"

class GameManager;
class HourglassCountdown;
class LocalPassMessage;

class CountdownTimerController : public runtime::Component {
 public:
  int player = 0;  // whose hourglass is in use

  void Glow();      // a step was made
  void MadeMove();  // the last one: the countdown begins
  void TogglePlayer();
  // Over to the other side without a countdown. Between two people at one device, `triggerpass` asks them to pass it,
  // `forcepass` also within a turn.
  void TogglePlayerCPU(bool triggerpass, bool forcepass);
  void UpdatePlayerState();
  void UndoPressed();                        // by whoever has made the steps
  runtime::Sequence UndoPressedCoroutine();  // and then it happens
  bool undoIsHeld() const;                   // a finger is down on it
  bool undoIsMine() const;                   // the steps that it would take back were made here, by a person
  void ToggleHourglassFade(bool shouldFade);
  void restart();     // both stand still and full
  void beginMatch();  // another one on the same board: of the last one nothing can be taken back

  void begin() override;
  void frameStep() override;  // who has thought enough taps anywhere and hands over at once
  void lateFrameStep() override;

  // Set by the scene.
  runtime::Ref<runtime::Object> hourglass1, hourglass2, countdown1, countdown2;
  runtime::Ref<runtime::CanvasGroup> hourglass1CanvasGroup, hourglass2CanvasGroup;
  std::array<runtime::Ref<runtime::Object>, 2> undoPlates;  // beside each hourglass: what a tap does
  std::array<runtime::Ref<runtime::Object>, 2> glows;       // around it: it can be tapped
  runtime::Ref<LocalPassMessage> localPassMessage;
  HourglassCountdown& countdown(int side) const;

 private:
  void SetHourglassPlayer();
  bool passesDevice() const;
  void passDevice();
  bool offersUndo() const;
  void endUndoOffer();
  void dim();
  std::optional<runtime::Touch> tapBesideWidgets() const;  // the pause menu, too, keeps taps away
  void tapped(runtime::Vec2 screenPoint);                  // while it runs
  bool goesOnEarly(runtime::Vec2 screenPoint) const;
  bool isNearUndo(runtime::Vec2 screenPoint) const;
  bool undoWaits_ = false;  // until the board rests
  double wantsOnAt_ = -1;   // somebody tapped beside the board while the last step still moved
};

// The number in an hourglass. Its hourglass is its grandparent; between them is the group that fades it.
class HourglassCountdown : public runtime::Component {
 public:
  static inline const runtime::PerApp<int> maxtime{3};  // a replay of a log counts less
  static constexpr double kStep = 0.77;                 // seconds from one number to the next: time to reach it
  int time = maxtime;
  bool isGlow = false;     // an undo is offered
  bool isRunning = false;  // it counts
  runtime::Ref<CountdownTimerController> timer;
  std::array<runtime::Ref<runtime::Text>, 2> text;

  void awaken() override;
  void DecrementTime();  // called by its animation, once a step
  void finish();         // the turn goes over now
  double startedAt() const { return startedAt_; }
  void StartCountdown();
  void StopCountdown();
  void Reset();
  void Glow();
  void Flip();
  void playHourglass(std::string_view clip);

  static bool IsRunning();  // any of them
  static void SetVisible(bool visible);

 private:
  void show(int number);
  void setShown(bool);

  double startedAt_ = 0;
};
