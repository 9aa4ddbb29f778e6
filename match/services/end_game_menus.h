// The menus at the end of a match: who has won, and play again, swap gods or leave.
#pragma once

#include "runtime/object.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"

// What both menus share.
class GameEndMenu : public runtime::Component {
 public:
  void ReplayPressed();
  void SwapGodsPressed();
  void ExitPressed();

  void begin() override;
  void onShown() override;
  void onHidden() override;

  // Set by the template; buttons are optional.
  runtime::Ref<runtime::Object> panel, m_trumpetLeft, m_trumpetRight, m_cloudLeft, m_cloudRight;
  runtime::Ref<runtime::Button> m_btnReplay, m_btnSwapGods, m_btnExit;

 protected:
  // How the trumpets come in and swing.
  struct Swing {
    double arrival;
    runtime::Curve arrivalCurve;
    float left, right;  // degrees
    double leftTime, rightTime;
    runtime::Curve curve;
  };
  virtual const char* particles() const = 0;
  virtual Swing swing() const = 0;

 private:
  runtime::Sequence StartAnimationCoroutine();
  runtime::Sequence restart(bool swapgods);
  runtime::Ref<runtime::Object> ps;  // confetti or ash over the screen
};

class GameEndVictoryMenu : public GameEndMenu {
 public:
  void SetPlayerWonText();  // between two people at one device
  void onShown() override;

  runtime::Ref<runtime::CanvasGroup> m_bannerFirst, m_bannerSecond;  // "Player 1", "Player 2"; below each: "has won"

 protected:
  const char* particles() const override { return "VictoryParticleSystem"; }
  Swing swing() const override;
};

class GameEndDefeatMenu : public GameEndMenu {
 public:
  void onShown() override;
  void onHidden() override;

  runtime::Ref<runtime::Button> m_btnReplayOdyssey;  // of a campaign match
  runtime::Ref<runtime::Text> m_gloryCostText;

 protected:
  const char* particles() const override { return "DefeatParticleSystem"; }
  Swing swing() const override;
};

// A plain window with the same choice; the scene may show it.
class GameEndWindow : public runtime::Component {
 public:
  void RestartWithSwapGods() { RestartWithSameGods(true); }
  void RestartWithSameGods(bool swapgods) { start(restart(swapgods)); }

 private:
  runtime::Sequence restart(bool swapgods);
};
