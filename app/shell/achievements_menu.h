// The card with the ways to the account's achievements and rating board.
#pragma once

#include "app/shell/sliding_card.h"
#include "runtime/app.h"

class MainMenuAchievementController : public SlidingCard {
 public:
  // Asked to open and not yet to close.
  static inline const runtime::PerApp<bool> AchievementOn{false};

  struct Parts {
    runtime::Given<runtime::Button> btnEnable, btnResume, btnAchievements, btnLeaderboard;
    runtime::Given<runtime::Object> signedOut;  // says why there is nothing to open
  };
  explicit MainMenuAchievementController(Parts parts) : p(std::move(parts)) {}

  void Enable();
  void Disable();
  void ResumeClicked() { Disable(); }
  void AchievementsClicked();
  void LeaderboardClicked();

  void awaken() override;
  void onShown() override;
  void onHidden() override;
  void onDestroyed() override { AchievementOn = false; }

 private:
  void showWays();
  runtime::Sequence open();
  runtime::Sequence close();
  Parts p;
};
