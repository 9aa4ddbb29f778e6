// GameTutorialOverlay: a card that slides over the god selection: one with the films of the rules, one with their text.
#pragma once

#include "runtime/object.h"
#include "runtime/widgets.h"

class GameTutorialOverlay : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::CanvasGroup> m_bgCanvas;  // dims the screen
    runtime::Given<runtime::Object> m_backing;        // the card
  };
  explicit GameTutorialOverlay(Parts parts) : parts_(std::move(parts)) {}

  void OpenOverlay();
  void CloseOverlay();
  void RulesText();  // opens the other card over this one
  void TutorialBaseGame() { StartTutorial("film:Rules"); }
  void TutorialVeltharn() { StartTutorial("film:Veltharn"); }

  void begin() override;

 private:
  void StartTutorial(const char* link);
  runtime::Sequence leave();
  Parts parts_;
};
