#include "match/catalogue/glory.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "match/catalogue/settings.h"
#include "runtime/app.h"

namespace {

using namespace std::chrono;

sys_seconds now() {
  return floor<seconds>(sys_time<milliseconds>(milliseconds(runtime::App::current().clock.utcMilliseconds())));
}

void stamp() { setting::gloryLastUpdate = GloryTime(); }

// An unreadable one lies so far back that the player gets all his points.
sys_seconds stamped() {
  int year = 0, hour = 0, minute = 0, second = 0;
  unsigned month = 0, day = 0;
  char rest = 0;
  const int read = std::sscanf(setting::gloryLastUpdate().c_str(), "%4d-%2u-%2u %2d:%2d:%2d%c", &year, &month, &day,
                               &hour, &minute, &second, &rest);
  const year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
  const bool valid =
      read == 6 && date.ok() && hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
  return valid ? sys_days(date) + hours(hour) + minutes(minute) + seconds(second) : sys_days(January / 1 / 1);
}

}  // namespace

std::string GloryTime() {
  const runtime::Date d = runtime::dateOf(runtime::App::current().clock.utcMilliseconds());
  char text[64];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", d.year, d.month, d.day, d.hour, d.minute, d.second);
  return text;
}

void BeginGlory() {
  if (!setting::gloryLastUpdate.isStored()) stamp();
  if (!setting::gloryPoints.isStored()) setting::gloryPoints = 10;
}

bool SpendGlory(int points) {
  const int had = setting::gloryPoints();
  if (points < 0 || points > had) return false;
  if (points == 0) return true;
  if (had >= kFullGlory) stamp();  // the wait for the next point begins now
  setting::gloryPoints = had - points;
  setting::notificationGlory = false;  // it will be full at another time
  return true;
}

void EarnGlory(int points) {
  if (points > 0) setting::gloryPoints = std::min(setting::gloryPoints() + points, kFullGlory);
}

void RefillGlory() {
  if (SecondsSinceGlory() < 0) stamp();  // a clock was ahead: nobody waits until that day
  const int had = setting::gloryPoints();
  const std::int64_t back = SecondsSinceGlory() / kSecondsToGlory;
  if (had >= kFullGlory || back < 1) return;
  setting::gloryPoints = had + int(std::min<std::int64_t>(back, kFullGlory - had));
  stamp();
}

std::int64_t SecondsSinceGlory() { return (now() - stamped()).count(); }

std::int64_t SecondsToFullGlory() {
  const int missing = kFullGlory - setting::gloryPoints();
  return missing > 0 ? missing * std::int64_t(kSecondsToGlory) - SecondsSinceGlory() : 0;
}
