// Questions before a step that can't be undone: leaving a running match, starting it anew, leaving the app. Each fades
// in by itself and takes one answer.
#pragma once

#include <string>

#include "runtime/object.h"
#include "runtime/widgets.h"

class ConfirmPopup : public runtime::Component {
 public:
  void awaken() override;

 protected:
  bool answer();  // false: there was one already, or the question can't have been read yet
  void cancel();
  runtime::Sequence fadeOut();  // in real time; the match may stand still
  runtime::Sequence goAway();

 private:
  bool _isDone = false;
  double _asked = 0;
};

class QuitConfirmMessagePopup : public ConfirmPopup {
 public:
  void frameStep() override;
  void ConfirmQuit();
  void CancelQuit() { cancel(); }
  bool closesGame = false;  // and not only the match
};

class RestartConfirmMessagePopup : public ConfirmPopup {
 public:
  void SetSwapGods(bool swap);
  void ConfirmRestart();
  void CancelRestart() { cancel(); }

 private:
  runtime::Sequence PlayGloryAnimation();
  void restart(bool swapgods);
  bool _restartSwapGods = false;
};

class ApplicationExitConfirmMessagePopup : public ConfirmPopup {
 public:
  void Enable(std::string txt, bool comedownmore);  // the second one has no effect
  void ConfirmQuit();
  void CancelQuit() { cancel(); }

 private:
  runtime::Sequence leaveApp();
};
