// PauseMenu: freezes the match and offers to go on, start anew or leave. The volumes beside them are VolumeSliders.
//
// While it is closed only the pause button shows.
#pragma once

#include <utility>

#include "app/shell/sliding_card.h"

class PauseMenu : public SlidingCard {
 public:
  struct Parts {
    runtime::Given<runtime::Box> panel;  // its card
    runtime::Given<runtime::Text> title;
    runtime::Given<runtime::Button> btnPause, btnResume, btnQuit, btnRestart, btnRestartSwap;
    // Where campaign matches are played: starting anew costs glory.
    runtime::Ref<runtime::Button> btnRestartOdyssey = {};
    runtime::Ref<runtime::Text> gloryText = {};
  };
  explicit PauseMenu(Parts parts) : p(std::move(parts)) {}

  void Enable();
  void Disable();
  void ResumeClicked();
  void QuitClicked();
  void Restart() { restart(false); }
  void RestartSwap() { restart(true); }

  void onShown() override;
  void onHidden() override;
  void frameStep() override;

 private:
  void restart(bool swapgods);
  void closeRanks(bool restarts, bool swaps);
  void clearTheWay();
  void ask();
  runtime::Sequence SetButtonsCoroutine();
  runtime::Sequence EnableCoroutine();
  runtime::Sequence DisableCoroutine();

  Parts p;
  bool _asked = false;  // it opens as soon as it may
};
