// The form in which two people record the match they have just played on the table.
#pragma once

#include <array>
#include <optional>

#include "runtime/object.h"
#include "runtime/widgets.h"

class CompanionLogMatchPopup : public runtime::Component {
 public:
  struct Side {
    runtime::Given<runtime::Picture> god, frame;            // to tap: this god has won
    runtime::Given<runtime::Picture> powerGod, powerFrame;  // at his end of the balance
    runtime::Given<runtime::Button> winner;
    runtime::Given<runtime::TextField> name;
  };
  struct Parts {
    std::array<Side, 2> players;
    std::array<runtime::Ref<runtime::Button>, 5> stars;
    runtime::Given<runtime::Slider> balance;  // 1 to 5: from player 1's advantage to player 2's
    runtime::Given<runtime::Text> missing;    // what LOG still waits for
    runtime::Given<runtime::Button> log, skip, exit;
    runtime::Given<runtime::CanvasGroup> dark;         // behind the form
    runtime::Given<runtime::CanvasGroup> card;         // slides in and out
    runtime::Given<runtime::CanvasGroup> screensExit;  // hidden meanwhile
  };
  explicit CompanionLogMatchPopup(Parts parts) : parts_(std::move(parts)) {}

  void onShown() override;

  void Enable();  // what has been chosen before stands
  void Disable();
  void WinnerPressed(int player);
  void StarPressed(int star);  // 1 to 5
  void LogMatch();
  void BackPressed();  // leaves without an entry

 private:
  void SetupPopup();
  void updateLogButton();
  Parts parts_;
  std::optional<int> winner_, rating_;
};
