// The menus at the end of a match: who has won, and play again, swap gods or leave.
#pragma once

#include <utility>

#include "runtime/object.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"

// What both menus share.
class GameEndMenu : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Object> panel, m_trumpetLeft, m_trumpetRight, m_cloudLeft, m_cloudRight;
    runtime::Given<runtime::Button> m_btnExit;
    runtime::Ref<runtime::Button> m_btnReplay = {}, m_btnSwapGods = {};  // none after an online match
  };
  explicit GameEndMenu(Parts parts) : p(std::move(parts)) {}

  void ReplayPressed();
  void SwapGodsPressed();
  void ExitPressed();

  void begin() override;
  void onShown() override;
  void onHidden() override;

 protected:
  // How the trumpets come in and swing.
  struct Swing {
    double arrival;
    runtime::Curve arrivalCurve;
    float left, right;  // degrees
    double leftTime, rightTime;
    runtime::Curve curve;
  };
  virtual const char* particles() const = 0;  // over the screen; null: none
  virtual Swing swing() const = 0;
  Parts p;

 private:
  runtime::Sequence StartAnimationCoroutine();
  runtime::Sequence restart(bool swapgods);
  runtime::Ref<runtime::Object> ps;  // confetti or ash over the screen
};

class GameEndVictoryMenu : public GameEndMenu {
 public:
  struct Banners {  // "Player 1", "Player 2"; below each: "has won"
    runtime::Given<runtime::CanvasGroup> m_bannerFirst, m_bannerSecond;
  };
  GameEndVictoryMenu(Parts parts, Banners both) : GameEndMenu(std::move(parts)), banners(std::move(both)) {}

  void SetPlayerWonText();  // between two people at one device
  void onShown() override;

 protected:
  const char* particles() const override { return "VictoryParticleSystem"; }
  Swing swing() const override;

 private:
  Banners banners;
};

class GameEndDefeatMenu : public GameEndMenu {
 public:
  GameEndDefeatMenu(Parts parts, runtime::Button& replayOdyssey)
      : GameEndMenu(std::move(parts)), m_btnReplayOdyssey(replayOdyssey) {}

  void onShown() override;
  void onHidden() override;

 protected:
  const char* particles() const override { return "DefeatParticleSystem"; }
  Swing swing() const override;

 private:
  runtime::Ref<runtime::Button> m_btnReplayOdyssey;  // of a campaign match
};

// Nobody has won: no confetti and no ash.
class GameEndDrawMenu : public GameEndDefeatMenu {
 public:
  using GameEndDefeatMenu::GameEndDefeatMenu;

 protected:
  const char* particles() const override { return nullptr; }
};

// A plain window with the same choice; the scene may show it.
class GameEndWindow : public runtime::Component {
 public:
  void RestartWithSwapGods() { RestartWithSameGods(true); }
  void RestartWithSameGods(bool swapgods) { start(restart(swapgods)); }

 private:
  runtime::Sequence restart(bool swapgods);
};
