#include "app/shell/achievements_menu.h"

#include "match/services/account.h"

using namespace runtime;

namespace {

// The screen's own way back makes room for the card.
void showBackButton(App& app, bool on) {
  const Object* back = app.find("SafeAreaBackBtn/BackBtn");
  if (auto* group = back ? back->get<CanvasGroup>() : nullptr) group->opacity = on, group->takesTaps = on;
}

}  // namespace

void MainMenuAchievementController::awaken() {
  SlidingCard::awaken();
  showWays();
}

// The account may have answered since the screen opened.
void MainMenuAchievementController::showWays() {
  const bool signedIn = Account::current().signedIn();
  for (const auto& button : {p.btnAchievements, p.btnLeaderboard})
    if (button) button->object().setActive(signedIn);
  if (p.signedOut) p.signedOut->setActive(!signedIn);
}

void MainMenuAchievementController::onShown() {
  if (p.btnEnable) p.btnEnable->pressed.add(this, [this] { Enable(); });
}

void MainMenuAchievementController::onHidden() {
  AchievementOn = false;  // it goes with its screen
  if (p.btnEnable) p.btnEnable->pressed.remove(this);
  listen(false);
  SlidingCard::onHidden();
}

void MainMenuAchievementController::listen(bool on) {
  using Menu = MainMenuAchievementController;
  const std::pair<Button*, void (Menu::*)()> handlers[] = {{p.btnResume, &Menu::ResumeClicked},
                                                           {p.btnAchievements, &Menu::AchievementsClicked},
                                                           {p.btnLeaderboard, &Menu::LeaderboardClicked}};
  for (const auto& [button, handler] : handlers) {
    if (!button) continue;
    button->pressed.remove(this);
    if (on) button->pressed.add(this, [this, handler = handler] { (this->*handler)(); });
  }
}

void MainMenuAchievementController::Enable() {
  AchievementOn = true;
  showWays();
  if (!_paused) start(open());
}

void MainMenuAchievementController::Disable() {
  AchievementOn = false;
  if (_paused) start(close());
}

Sequence MainMenuAchievementController::open() {
  showBackButton(app(), false);
  co_await slideIn();
  listen(true);
}

Sequence MainMenuAchievementController::close() {
  listen(false);
  co_await slideOut();
  co_await nextFrame();
  showBackButton(app(), true);
}

void MainMenuAchievementController::AchievementsClicked() {
  if (Account::current().signedIn()) Account::current().showAchievements();
}
void MainMenuAchievementController::LeaderboardClicked() {
  if (Account::current().signedIn()) Account::current().showLeaderboard();
}
