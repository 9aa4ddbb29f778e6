// The mode selection: three stones in the clouds, each a way to play.
//
// A stone that is pressed while they still fly in is remembered, and goes on as soon as they have landed. The online
// panel lies in the same scene and hands the screen back when it closes.
#pragma once

#include <array>

#include "runtime/widgets.h"

class OnlineMenu;

class ModeSelect : public runtime::Component {
 public:
  struct Stone {
    runtime::Given<runtime::Button> button;
    runtime::Given<runtime::CanvasGroup> glow;  // around the chosen one
    runtime::Vec3 position{};                   // at rest
  };
  struct Parts {
    Stone stone1, stone2, stone3;                                      // online, on this device, the campaign
    runtime::Given<runtime::Object> frontElements;                     // slides away with the stones and their captions
    runtime::Given<runtime::CanvasGroup> textImageCanvasGroups;        // the captions
    runtime::Given<runtime::CanvasGroup> cloudBackNew, cloudFrontNew;  // behind and before the stones
    runtime::Given<runtime::Picture> transformBG;                      // the sky
    runtime::Given<runtime::Toggle> TutorialMode;                      // the guided first game
    runtime::Given<runtime::CanvasGroup> btnBack, m_achievementButton;
    runtime::Given<runtime::CanvasGroup> blackoutOverlay, whiteoutOverlay;
    runtime::Given<runtime::Picture> raycastBlocker;  // takes all taps while a choice is under way
    runtime::Given<OnlineMenu> onlineMenu;
  };
  explicit ModeSelect(Parts parts) : p(std::move(parts)) {}

  void StonePressedOnline();
  void StonePressedLocal();
  void StonePressedOdyssey();
  void BackPressed();

  // The online panel silences the way back while it is open, and hands the screen back when it closes.
  void onlinePanelOpened(bool open) {
    _backDisabled = open;
    if (!open) start(ReturnFromOnlineCoroutine());
  }

  void begin() override;
  void frameStep() override;
  void onShown() override;
  void onHidden() override;

 private:
  using Way = runtime::Sequence (ModeSelect::*)();
  void press(const Stone&, Way);
  void floatStones();
  void ActivateButton(Way);
  std::array<Stone*, 3> stones() { return {&p.stone1, &p.stone2, &p.stone3}; }
  void showOthers(const Stone&, bool);
  runtime::Sequence liftToMiddle(const Stone&);
  void showBack(bool);
  void showAchievements(bool);
  runtime::Sequence StartAnimation();
  runtime::Sequence StonePressedOnlineCoroutine();
  runtime::Sequence StonePressedLocalCoroutine();
  runtime::Sequence StonePressedOdysseyCoroutine();
  runtime::Sequence ReturnFromOnlineCoroutine();

  Parts p;
  float _lastScale = 1;  // of the sky at rest
  double _readySince = 0;
  bool _opensOnline = false;
  bool _backDisabled = false;
  bool _readyInput = false;    // a stone that is pressed goes on at once
  Way _readyButton = nullptr;  // where the stone leads that was pressed too early
};

// The switch for the guided first game: on until it was played to its end. Its picture shows it.
class TutorialModeButton : public runtime::Component {
 public:
  void ChangeBackground();
  void begin() override;
  const runtime::Sprite *TutOn = nullptr, *TutOff = nullptr;  // set by the scene

 private:
  void show();
};
