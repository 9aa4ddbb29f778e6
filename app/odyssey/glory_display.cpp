#include "app/odyssey/glory_display.h"

#include <algorithm>

#include "app/shell/glory_pips.h"
#include "match/catalogue/glory.h"
#include "match/catalogue/settings.h"

void GlorySystem::begin() {
  BeginGlory();
  frameStep();
}

void GlorySystem::frameStep() {
  const int points = std::clamp(setting::gloryPoints() - OnlineGloryRewardMessagePopup::UnderWay, 0, kFullGlory);
  p.fill->fillAmount = float(points) / kFullGlory;
  p.points->text = std::to_string(points);
  p.timer->text = GloryTimerToText();
}

std::string GloryTimerToText() {
  if (setting::gloryPoints() >= kFullGlory) return "-";
  std::int64_t left = std::max<std::int64_t>(0, kSecondsToGlory - SecondsSinceGlory());
  constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  const auto take = [&left](int unit) {
    const std::int64_t count = left / unit;
    left %= unit;
    return count;
  };
  const std::int64_t days = take(kDay), hours = take(kHour), minutes = take(kMinute);
  if (days > 0) return std::to_string(days) + "D " + std::to_string(hours) + "HR";
  if (hours > 0) return std::to_string(hours) + "HR " + std::to_string(minutes) + "M";
  return std::to_string(minutes) + "M " + std::to_string(left) + "S";
}
