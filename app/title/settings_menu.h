// The settings of the title: volumes and language. While its card is open the scene stands still.
#pragma once

#include "app/shell/sliding_card.h"
#include "runtime/app.h"

class MainMenuSettingsMenu : public SlidingCard {
 public:
  // Asked to open and not yet to close.
  static inline const runtime::PerApp<bool> SettingsOn{false};

  struct Parts {
    runtime::Given<runtime::Button> btnEnable, btnResume;
  };
  explicit MainMenuSettingsMenu(Parts parts) : p(std::move(parts)) {}

  void Enable();
  void Disable();
  void ResumeClicked();

  void onShown() override;
  void onHidden() override;
  void onDestroyed() override { SettingsOn = false; }

 private:
  runtime::Sequence open();
  runtime::Sequence close();
  Parts p;
};
