// Asks before something happens to the log of the matches on the table.
#pragma once

#include <functional>
#include <string>

#include "app/shell/confirm_popups.h"

// "ClearLogConfirmMessagePrefab".
class ClearLogConfirmMessagePopup : public ConfirmPopup {
 public:
  struct Question {
    std::string words, about, yes;  // `about` says more, as it was typed; `yes` is on the button
    std::function<void()> confirmed;
  };
  static void ask(runtime::App&, Question);  // one at a time

  void ConfirmClearLog();
  void CancelClearLog() { cancel(); }

 private:
  std::function<void()> confirmed_;
};
