// PauseMenu: freezes the match and offers to go on, start anew or leave, and the volumes.
//
// Its object's second child is the panel that slides in. While the menu is closed only the pause button shows.
#pragma once

#include "runtime/object.h"
#include "runtime/widgets.h"

class PauseMenu : public runtime::Component {
 public:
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

  // Set by the scene.
  runtime::Ref<runtime::Button> btnPause, btnResume, btnQuit, btnRestart, btnRestartSwap, btnRestartOdyssey;
  runtime::Ref<runtime::Slider> sliderSFX, sliderMX;
  runtime::Ref<runtime::Text> gloryText;  // what a campaign match costs

 private:
  runtime::Object* panel() const { return object().child(1); }
  void listen(bool on);  // to the buttons, which react only while the menu is fully open
  void setOpen(float opacity, bool takesTaps);
  void restart(bool swapgods);
  runtime::Sequence SetButtonsCoroutine();
  runtime::Sequence EnableCoroutine();
  runtime::Sequence DisableCoroutine();
  runtime::Sequence QuitCoroutine();
  runtime::Sequence PlaySound();

  bool _paused = false, soundon = false;
};
