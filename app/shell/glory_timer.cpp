#include "app/shell/glory_timer.h"

#include "match/catalogue/glory.h"
#include "match/catalogue/settings.h"
#include "match/services/account.h"
#include "runtime/app.h"
#include "runtime/notices.h"
#include "runtime/words.h"

void ExManager::awaken() {
  BeginGlory();
  balance_ = setting::gloryPoints();
  setting::notificationId = 0;  // notices end with the run that made them
  setting::notificationGlory = false;
}

void ExManager::frameStep() {
  RefillGlory();
  const int points = setting::gloryPoints();
  if (points != balance_ && Account::current().signedIn()) Account::current().saveProgress();
  balance_ = points;
  announce(points);
}

// "NotificationGlory" holds while the notice waits, or isn't wanted.
void ExManager::announce(int points) {
  const bool full = points >= kFullGlory;
  if (setting::notificationGlory() != full) return;
  setting::notificationGlory = !full;
  auto* notices = app().findComponent<runtime::Notices>();
  if (!notices || !setting::notifications()) return;
  if (const int waiting = setting::notificationId()) notices->cancel(waiting);
  const auto seconds = double(SecondsToFullGlory());
  setting::notificationId = seconds > 0 ? notices->schedule(seconds, runtime::say("Kelvarion - Glory"),
                                                            runtime::say("Your glory is full again."))
                                        : 0;
}
