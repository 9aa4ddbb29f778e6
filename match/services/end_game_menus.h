// The panel at the end of a match: how it ended, and play again, swap gods or leave. It stands at the lower edge, so
// that the board can still be seen and turned.
#pragma once

#include <utility>

#include "runtime/object.h"
#include "runtime/widgets.h"

class GameEndMenu : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Picture> panel;  // slides in
    runtime::Given<runtime::Text> reason;
    runtime::Given<runtime::Button> m_btnExit;
    runtime::Ref<runtime::Button> m_btnReplay = {}, m_btnSwapGods = {};  // none after an online match
    runtime::Ref<runtime::Picture> winner = {};                          // none after a draw
  };
  explicit GameEndMenu(Parts parts) : p(std::move(parts)) {}

  void ReplayPressed() { restart(false); }
  void SwapGodsPressed() { restart(true); }
  void ExitPressed();

  void begin() override;
  void onShown() override;
  void onHidden() override;

 protected:
  Parts p;

 private:
  void restart(bool swapgods);
  void guideOn();
};

// With trumpets, and confetti over the board.
class GameEndVictoryMenu : public GameEndMenu {
 public:
  GameEndVictoryMenu(Parts parts, runtime::Object& left, runtime::Object& right)
      : GameEndMenu(std::move(parts)), m_trumpetLeft(left), m_trumpetRight(right) {}

  void begin() override;
  void onDestroyed() override;

 private:
  runtime::Ref<runtime::Object> m_trumpetLeft, m_trumpetRight, ps;
};

// Of a draw, too.
class GameEndDefeatMenu : public GameEndMenu {
 public:
  GameEndDefeatMenu(Parts parts, runtime::Button& replayOdyssey)
      : GameEndMenu(std::move(parts)), m_btnReplayOdyssey(replayOdyssey) {}

  void onShown() override;
  void onHidden() override;

 private:
  runtime::Ref<runtime::Button> m_btnReplayOdyssey;  // of a campaign match
};

// A plain window with the same choice; the scene may show it.
class GameEndWindow : public runtime::Component {
 public:
  void RestartWithSwapGods() { RestartWithSameGods(true); }
  void RestartWithSameGods(bool swapgods);
};
