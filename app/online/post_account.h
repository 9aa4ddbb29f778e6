// PostAccount: the player's account is the one with which he reaches the place where devices meet.
//
// He is signed in once that place has accepted him in this run, also while the line is down for a moment. His progress
// is kept there; nothing is written before what lies there was read.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/online/shared_progress.h"
#include "match/services/account.h"
#include "runtime/object.h"

// Lives as long as the game.
class PostAccount : public runtime::Component, public Account {
 public:
  bool signedIn() const override { return signedIn_; }
  void signIn(std::function<void(bool)> done) override { waiting_.push_back(std::move(done)); }
  std::string name() const override;
  void loadRating(std::function<void(std::optional<long>)>) override;
  void reportRating(long rating, std::function<void(bool)>) override;
  void loadProgress(std::function<void(bool found)>) override;
  void saveProgress() override { unsaved_ = true; }
  void companionLogGotLost() override { SharedProgress::logGotLost(); }
  void playHere();  // after another device has taken over
  void showLeaderboard() override;

  void awaken() override;
  void frameStep() override;
  void onDestroyed() override;

 private:
  void signOut();
  void readProgress();
  void writeProgress();
  bool mayWrite() const;

  std::vector<std::function<void(bool)>> waiting_;  // for the sign-in
  std::vector<std::function<void(bool)>> greeted_;  // told of it; they will hear of the next one, too
  std::function<void(bool)> loaded_;
  bool signedIn_ = false, read_ = false, reading_ = false, unsaved_ = false, writing_ = false;
  bool tells_ = false;  // that another device has taken over
  double readAgainAt_ = 0, writeAgainAt_ = 0;
};
