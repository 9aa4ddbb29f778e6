// PauseMenu: freezes the match and offers to go on, start anew or leave, and the volumes.
//
// While it is closed only the pause button shows.
#pragma once

#include <utility>

#include "runtime/object.h"
#include "runtime/widgets.h"

class PauseMenu : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Box> panel;  // slides in
    runtime::Given<runtime::Button> btnPause, btnResume, btnQuit, btnRestart, btnRestartSwap;
    runtime::Given<runtime::Slider> sliderSFX, sliderMX;
    // Where campaign matches are played: starting anew costs glory.
    runtime::Ref<runtime::Button> btnRestartOdyssey = {};
    runtime::Ref<runtime::Text> gloryText = {};
  };
  explicit PauseMenu(Parts parts) : p(std::move(parts)) {}

  void Enable();
  void Disable();
  bool isOpen() const { return _paused; }
  void ResumeClicked();
  void QuitClicked();
  void Restart() { restart(false); }
  void RestartSwap() { restart(true); }
  void SFXUpdate(float val);
  void MXUpdate(float val);

  void awaken() override;
  void onShown() override;
  void onHidden() override;
  void frameStep() override;

 private:
  void listen(bool on);  // to the buttons, which react only while the menu is fully open
  void setOpen(float opacity, bool takesTaps);
  void restart(bool swapgods);
  void closeRanks(bool restarts, bool swaps);
  runtime::Sequence SetButtonsCoroutine();
  runtime::Sequence EnableCoroutine();
  runtime::Sequence DisableCoroutine();
  runtime::Sequence QuitCoroutine();
  runtime::Sequence PlaySound();

  Parts p;
  bool _paused = false, soundon = false;
};
