// Account: the player's account with an outside game service, and what is kept there: the rating's board, trophies and
// a copy of the progress. This one is signed out; whoever has an account is `PostAccount` (app/online).
//
// Answers come on the main thread, in any order, late or never. Who waits for one must not be a screen: it may be gone.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

class Account {
 public:
  virtual ~Account() = default;

  virtual bool signedIn() const { return false; }
  virtual void signIn(std::function<void(bool success)>) {}
  virtual std::string name() const { return {}; }
  virtual std::string email() const { return {}; }

  virtual void loadRating(std::function<void(std::optional<long>)>) {}  // none: the board has no score of this player
  virtual void reportRating(long /*rating*/, std::function<void(bool success)>) {}

  // The copy of the progress. Once it is read, the settings hold it, too. Not found: there was none yet.
  virtual void loadProgress(std::function<void(bool found)> /*done*/) {}
  virtual void saveProgress() {}
  virtual void companionLogGotLost() {}  // nobody has deleted its matches: they come back from the copy

  virtual void showLeaderboard() {}  // the service's screen

  static Account& current();  // of the running app
  static void use(std::shared_ptr<Account>);
};
