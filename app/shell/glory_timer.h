// ExManager: the glory timer, one for the whole run. It gives glory back with time, keeps the account's copy of the
// progress up to date whenever the balance has changed, and tells the player's desktop when all of it is back.
#pragma once

#include "runtime/object.h"

class ExManager : public runtime::Component {
 public:
  void awaken() override;
  void frameStep() override;

 private:
  void announce(int points);
  int balance_ = 0;  // as the account knows it
};
