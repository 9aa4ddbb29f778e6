// What the title does when it opens: some of it on every return, some once in a run, one thing once for each device.
#include <optional>

#include "app/companion/companion_main_menu.h"
#include "app/shell/internet_date.h"
#include "app/title/menu_script.h"
#include "engine/api/benchmark.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/catalogue/version.h"
#include "match/catalogue/weekly_god.h"
#include "match/services/account.h"
#include "match/services/report_mail.h"
#include "net/online/local_host.h"
#include "runtime/app.h"
#include "runtime/jobs.h"
#include "runtime/notices.h"
#include "runtime/words.h"

namespace {

// True for the first one who asks in this run.
bool isFirst(runtime::App& app, const char* what) {
  if (app.find(what)) return false;
  app.create(what).makePersistent();
  return true;
}

// --- The account. Its answers may come when the title is long gone, and in any order.

constexpr int kFirstRating = 1500, kLowest = 300;  // who lies below begins anew

void reportRating() {
  Account::current().reportRating(setting::onlineRating(), [](bool) {});
}

// Who played before there was a copy of the progress may have a score on the board.
void takeRating() {
  Account::current().loadRating([](std::optional<long> rating) {
    if (rating)
      setting::onlineRating = int(*rating);
    else
      reportRating();
  });
}

void signedIn(bool success) {
  if (!success) return;
  Account& account = Account::current();
  setting::userEmail = account.email();
  if (!setting::onlineRating.isStored() || setting::onlineRating() <= kLowest) setting::onlineRating = kFirstRating;
  account.loadProgress([](bool found) {
    Account::current().saveProgress();  // writing first would lose what lies there
    if (found)
      reportRating();
    else
      takeRating();
  });
}

// --- The next god of the week

void announceWeeklyGod(runtime::App& app) {
  setting::notificationGlory = false;
  constexpr std::int64_t kHour = 3600, kDay = 24 * kHour;
  const std::int64_t now = app.clock.utcMilliseconds() + std::int64_t(app.clock.localOffsetMinutes()) * 60'000;
  const runtime::Date date = runtime::dateOf(now);
  const std::int64_t delay = 7 * kDay - weekly_god::dayOfYear(date) % 7 * kDay - date.hour * kHour;
  // Counted from that day: the last week of the year is a short one.
  const int week = weekly_god::weekOf(weekly_god::dayOfYear(runtime::dateOf(now + delay * 1000)));
  const std::string god = weekly_god::in(week);
  auto* notices = app.findComponent<runtime::Notices>();
  if (!notices || !setting::notifications() || god.empty()) return;
  using runtime::say;
  const std::string name = GodList().find(god)->shownName();
  notices->cancelAll();
  notices->schedule(double(delay), say("Kelvarion - God of the Week"), say("You can now play as {}!", {name}));
}

// --- The device's speed

// Moves a second; a short measurement would be a lottery.
double measureSpeed(const std::stop_token& stop) {
  constexpr std::int64_t kEnough = 300'000;
  benchmark::Benchmark speed(runtime::timeComputed);
  while (speed.micros < kEnough && !stop.stop_requested())
    speed.run(api::language::SearchType::MOBILE, 8, 4, "MAN", "MAN");
  return speed.itersPerSec();
}

// --- What went wrong here is mailed to the game's makers, if there is a way

void sendCrashReport(runtime::Component& owner, const std::string& title, const std::string& problem) {
  runtime::App& app = owner.app();
  ReportMail letter(app);
  if (!letter.possible()) return app.log(title + ": " + problem);
  letter.copyTo(setting::personalEmail());
  letter.mail.subject = title;
  letter.mail.text = "Message: " + problem + "\nVersion: " + std::string(kVersion);
  app.log("Connecting to SMTP server");
  letter.send(owner, [&app](const std::string& trouble) { app.log(trouble.empty() ? "Message Sent!" : trouble); });
}

}  // namespace

void MenuScript::begin() {
  WriteStartDefaults();
  auto* date = app().findComponent<InternetDate>();
  // Nothing of it may keep the screen from opening. The letter goes out from an object that outlives it.
  const auto tryTo = [date](auto start, const char* ifItFails) {
    try {
      start();
    } catch (const std::exception& e) {
      if (date) sendCrashReport(*date, ifItFails, e.what());
    }
  };
  if (isFirst(app(), "TriedToAuthenticate")) {
    setting::searchGoesOn = false;
    tryTo(
        [] {
          if (!Account::current().signedIn()) Account::current().signIn(signedIn);
        },
        "Kelvarion - Bug - Crash on Android Google Play Games Login");
  }
  if (!onTitle()) return;
  setting::tutorialMode = false;
  setting::doRandomization = true;
  CompanionMainMenu::CompanionOn = false;
  RemoveLastMatch(app());

  if (setting::benchmark() <= 0 || !setting::benchmarkIsFair())
    app().jobs().start<double>(
        *this, [](const std::stop_token& stop) { return measureSpeed(stop); },
        [](const runtime::Outcome<double>& speed) {
          if (!speed.value || !benchmark::isUsable(*speed.value)) return;
          setting::benchmark = float(*speed.value);
          setting::benchmarkIsFair = true;
        });
  if (date && isFirst(app(), "AskedForTheDate")) date->GetInternetTime();
  if (isFirst(app(), "TriedToInitializeNotifications"))
    tryTo([this] { announceWeeklyGod(app()); }, "Kelvarion - Bug - Crash on Notifications");
}
