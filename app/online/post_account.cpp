#include "app/online/post_account.h"

#include <utility>

#include "app/online/account_folder.h"
#include "app/online/connection.h"
#include "app/online/shared_progress.h"
#include "match/game_manager.h"
#include "match/services/scores.h"
#include "runtime/app.h"
#include "runtime/post_box.h"
#include "runtime/store.h"

using runtime::Ref;

namespace {

constexpr std::string_view kSavedGame = "KelvarionGameSaved.dat";
constexpr double kPause = 1, kAgain = 3;  // between two copies; after an answer that didn't come

}  // namespace

void PostAccount::awaken() { Account::use({std::shared_ptr<void>(), this}); }  // the app owns it
void PostAccount::onDestroyed() {
  writing_ = false;  // the latest copy counts: who closes the window has just lost his match
  if (mayWrite()) writeProgress();
  if (&Account::current() == this) Account::use(std::make_shared<Account>());
}

std::string PostAccount::name() const { return app().post ? app().post->account() : ""; }

void PostAccount::frameStep() {
  const runtime::Post* post = app().post.get();
  if (!post) return;
  if (signedIn_ && post->trouble() == runtime::kSignedInElsewhere) signOut();
  if (tells_) tells_ = !tellSignedOut(app());  // as soon as there is room for it
  if (!post->connected() || post->trouble() == runtime::kSignedInElsewhere) return;
  if (!waiting_.empty() && !GameManager::current()) {  // a match isn't disturbed
    signedIn_ = true;
    keepFolderFor(app(), post->account());
    greeted_ = std::exchange(waiting_, {});
    for (const auto& done : greeted_) done(true);
  }
  const double now = app().clock.realTime;
  if (loaded_ && !reading_ && now >= readAgainAt_) readProgress();
  if (mayWrite() && now >= writeAgainAt_) writeProgress();
}

// Another device has taken over; what happens here from now on counts at the next sign-in.
void PostAccount::signOut() {
  signedIn_ = read_ = false;
  loaded_ = {};
  waiting_ = std::exchange(greeted_, {});
  tells_ = true;
}

void PostAccount::playHere() {
  tells_ = false;
  if (app().post) app().post->returnHere();
}

// --- The rating

void PostAccount::loadRating(std::function<void(std::optional<long>)> answer) {
  if (!app().post) return;
  app().post->read(*this, "scores/Kelvarion/" + name(), [answer = std::move(answer)](const auto& found) {
    if (!found) return;
    const auto scores = scoresOf(*found);
    answer(scores.empty() ? std::optional<long>() : long(scores[0].value));
  });
}

void PostAccount::reportRating(long rating, std::function<void(bool)> done) {
  if (!signedIn_ || !app().post) return;
  app().note("Reporting score " + std::to_string(rating) + " on leaderboard Kelvarion");
  app().post->keep("scores/Kelvarion/" + name(), scoreLine(double(rating), name()),
                   [self = Ref<PostAccount>(*this), done = std::move(done)](bool kept) {
                     if (!self) return;
                     self->app().note(kept ? "Reported score successfully" : "Failed to report score");
                     if (done) done(kept);
                   });
}

// --- The progress

void PostAccount::loadProgress(std::function<void(bool)> done) {
  loaded_ = std::move(done);
  read_ = false;
}

// Each device keeps a copy of its own, so that none can write over another's.
void PostAccount::readProgress() {
  reading_ = true;
  app().post->read(*this, "save/" + name() + "/+", [this](const auto& found) {
    reading_ = false;
    if (!loaded_) return;  // signed out meanwhile
    if (!found) {          // not the same as "there is none"
      readAgainAt_ = app().clock.realTime + kAgain;
      return;
    }
    std::vector<std::string> copies;
    for (const runtime::Kept& kept : *found)
      if (kept.shelf.find(kSavedGame) != kept.shelf.npos) copies.push_back(kept.text);
    if (!copies.empty()) SharedProgress().merge(copies);
    read_ = true;
    std::exchange(loaded_, {})(!copies.empty());
  });
}

bool PostAccount::mayWrite() const { return signedIn_ && read_ && unsaved_ && !writing_ && isOnline(app()); }

void PostAccount::writeProgress() {
  writeAgainAt_ = app().clock.realTime + kPause;
  SharedProgress progress;
  const std::string copy = progress.copy();
  // The copy must never know more than this device: what it had forgotten when it was killed would count as spent.
  if (!app().store().save()) return;
  unsaved_ = false;
  writing_ = true;
  app().post->keep("save/" + name() + "/" + std::string(kSavedGame) + "." + progress.device(), copy,
                   [self = Ref<PostAccount>(*this)](bool kept) {
                     if (!self) return;
                     self->writing_ = false;
                     self->unsaved_ = self->unsaved_ || !kept;
                     self->app().note(kept ? "---GOOGLE SAVE GAME--- Game Saved in Google Save Game"
                                           : "---GOOGLE SAVE GAME--- Game Not Saved in Google Save Game");
                   });
}

// --- Its screens

void PostAccount::showLeaderboard() {
  if (!app().find("Ratings(Clone)")) app().createFrom("Ratings");
}
