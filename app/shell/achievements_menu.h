// The card with the ways to the page of all trophies, which needs no account, and to the rating board, which does.
#pragma once

#include <string_view>

#include "app/shell/sliding_card.h"
#include "runtime/app.h"

// All trophies, on a page over the screen; at a god's row where one is named, as in the god list.
void ShowTrophies(runtime::App&, std::string_view god = {});

class MainMenuAchievementController : public SlidingCard {
 public:
  // Asked to open and not yet to close.
  static inline const runtime::PerApp<bool> AchievementOn{false};

  struct Parts {
    runtime::Given<runtime::Button> btnEnable, btnResume, btnAchievements, btnLeaderboard;
    runtime::Given<runtime::Object> signedOut;  // says what the ratings need
  };
  explicit MainMenuAchievementController(Parts parts) : p(std::move(parts)) {}

  void Enable();
  void Disable();
  void ResumeClicked() { Disable(); }
  void AchievementsClicked() { ShowTrophies(app()); }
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
