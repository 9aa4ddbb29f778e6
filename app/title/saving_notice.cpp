#include "app/title/saving_notice.h"

#include "app/shell/achievements_menu.h"
#include "app/title/intro_transition.h"
#include "match/catalogue/player_prefs.h"
#include "match/catalogue/settings.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"
#include "runtime/words.h"

using namespace runtime;

void SavingNotice::begin() {
  tellOfLosses();
  app().store().savingChanged.add(this, [this] { tell(); });
  tell();
}

void SavingNotice::onDestroyed() { app().store().savingChanged.remove(this); }

// A damaged entry stays so until the game writes it anew: at the next start it is no news.
void SavingNotice::tellOfLosses() {
  const Store::Damage damage = app().store().damage();
  const int lost = PlayerPrefs::CountDamaged();
  const bool isNews = damage != Store::Damage::kNone || lost > setting::lossesTold();
  if (lost != setting::lossesTold()) setting::lossesTold = lost;
  if (damage == Store::Damage::kAll)
    tellNext(runtime::say("Your settings and progress could not be read: the game begins anew."));
  else if (isNews)
    tellNext(runtime::say("Some settings or progress were damaged, and may be lost."));
}

void SavingNotice::tell() {
  const Store::Saving now = app().store().saving();
  if (now == told_) return;
  told_ = now;
  switch (now) {
    case Store::Saving::kWorks:
      return;
    case Store::Saving::kDiskFull:
      return tellNext(runtime::say("The disk is full: progress isn't being saved."));
    case Store::Saving::kRefused:
      return tellNext(runtime::say("Progress isn't being saved: the disk refuses it."));
    case Store::Saving::kUnreadable:
      return tellNext(runtime::say("Your progress can't be read now: this game saves nothing."));
    case Store::Saving::kReadsOnly:
      return tellNext(runtime::say("The game is open twice: this one saves nothing."));
  }
}

void SavingNotice::tellNext(std::string words) {
  waiting_.push_back(std::move(words));
  if (waiting_.size() == 1) start(sayAll());
}

Sequence SavingNotice::sayAll() {
  while (!waiting_.empty()) {
    co_await show(waiting_.front());
    waiting_.pop_front();
  }
}

// On every screen, also while a match stands still; but not before splash and flight are over.
Sequence SavingNotice::show(std::string words) {
  if (!app().hasTemplate("SavingNotice")) co_return;
  co_await nextFrame();  // a title that has just opened knows it then
  co_await until([this] {
    const auto* title = app().findComponent<IntroTransition>();
    return !title || !title->comesUp();
  });
  Object& notice = app().createFrom("SavingNotice");
  notice.makePersistent();
  notice.getInChildren<Text>()->text = std::move(words);
  Object& plate = *notice.child(std::size_t(0));
  plate_ = plate;
  tween::opacity(plate, 1, 0.4).realTime();
  co_await realSeconds(7);
  tween::opacity(plate, 0, 0.4).realTime();
  co_await realSeconds(0.5);
  notice.destroy();
}

// An open card has its heading there: the words make room, above it.
void SavingNotice::lateFrameStep() {
  constexpr float kUsual = -264, kAboveCards = -42;
  if (!plate_) return;
  const bool card =
      app().clock.scale == 0 || MainMenuAchievementController::AchievementOn || app().find("Trophies(Clone)");
  plate_->get<Box>()->setAnchored({0, card ? kAboveCards : kUsual});
}
