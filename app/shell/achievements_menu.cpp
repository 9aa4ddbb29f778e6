#include "app/shell/achievements_menu.h"

#include <algorithm>
#include <string>

#include "match/services/account.h"

using namespace runtime;

namespace {

// The screen's own way back makes room for the card.
void showBackButton(App& app, bool on) {
  const Object* back = app.find("SafeAreaBackBtn/BackBtn");
  if (auto* group = back ? back->get<CanvasGroup>() : nullptr) group->opacity = on, group->takesTaps = on;
}

}  // namespace

void ShowTrophies(App& app, std::string_view god) {
  if (app.find("Trophies(Clone)")) return;
  const Object& page = app.createFrom("Trophies");
  auto* view = page.getInChildren<ScrollView>();
  const Object* row = god.empty() ? nullptr : view->content->object().child("Row " + std::string(god));
  if (!row) return;
  const float seen = view->object().get<Box>()->wholeSize().y, hidden = view->content->wholeSize().y - seen;
  const float above = -row->get<Box>()->anchored().y - seen / 2;  // then it stands in the middle
  if (hidden > 0) view->setPosition({0, std::clamp(above / hidden, 0.f, 1.f)});
}

void MainMenuAchievementController::awaken() {
  SlidingCard::awaken();
  showWays();
}

// The account may have answered since the screen opened.
void MainMenuAchievementController::showWays() {
  const bool signedIn = Account::current().signedIn();
  p.btnLeaderboard->object().setActive(signedIn);
  p.signedOut->setActive(!signedIn);
}

void MainMenuAchievementController::onShown() {
  p.btnEnable->pressed.add(this, [this] { Enable(); });
  p.btnResume->pressed.add(this, [this] { ResumeClicked(); });
  p.btnAchievements->pressed.add(this, [this] { AchievementsClicked(); });
  p.btnLeaderboard->pressed.add(this, [this] { LeaderboardClicked(); });
}

void MainMenuAchievementController::onHidden() {
  AchievementOn = false;  // it goes with its screen
  for (Button* button : {p.btnEnable.get(), p.btnResume.get(), p.btnAchievements.get(), p.btnLeaderboard.get()})
    if (button) button->pressed.remove(this);
  SlidingCard::onHidden();
}

void MainMenuAchievementController::Enable() {
  if (!app().post) return AchievementsClicked();  // without a server there are no ratings to choose from
  AchievementOn = true;
  showWays();
  if (!isOpen()) start(open());
}

void MainMenuAchievementController::Disable() {
  AchievementOn = false;
  if (isOpen()) start(close());
}

Sequence MainMenuAchievementController::open() {
  showBackButton(app(), false);
  co_await slideIn();
}

Sequence MainMenuAchievementController::close() {
  co_await slideOut();
  co_await nextFrame();
  if (!isOpen()) showBackButton(app(), true);
}

void MainMenuAchievementController::LeaderboardClicked() {
  if (Account::current().signedIn()) Account::current().showLeaderboard();
}
