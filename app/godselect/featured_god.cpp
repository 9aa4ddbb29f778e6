#include "app/godselect/featured_god.h"

#include "app/godselect/pulse.h"
#include "match/catalogue/weekly_god.h"
#include "presentation/sounds.h"
#include "runtime/words.h"

using runtime::say;

void CharacterSelectFeaturedGod::Init(const CharacterSelectData& god, const runtime::Date& now,
                                      std::function<void()> keep) {
  parts_.image->show(god.selectPortrait);
  parts_.name->text = runtime::upper(god.shownName());
  parts_.heroText->text = god.ishero ? say("HERO OF THE WEEK") : say("GOD OF THE WEEK");
  const int days = 6 - weekly_god::dayOfYear(now) % 7, hours = 24 - now.hour;
  parts_.heroTimeLeft->text =
      days != 0 ? say("{}D {}HR", {std::to_string(days), std::to_string(hours)}) : say("{}HR", {std::to_string(hours)});
  keep_ = std::move(keep);
  parts_.keepBtn->pressed.add(this, [this] { KeepButtonPressed(); });
}

void CharacterSelectFeaturedGod::KeepButtonPressed() {
  playClick();
  kept_ = true;
  keep_();
}

void CharacterSelectFeaturedGod::SetChosen(bool byFirst, bool bySecond, bool banned) {
  parts_.keepBtn->interactable = !banned;
  kept_ = kept_ && (byFirst || bySecond);
  parts_.frame->show(!kept_                ? "banner_yellow"
                     : byFirst && bySecond ? "banner_bluecoral"
                     : byFirst             ? "banner_blue"
                                           : "banner_coral");
  parts_.frame->object().get<Pulse>()->set(kept_);
}
