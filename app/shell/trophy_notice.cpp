#include "app/shell/trophy_notice.h"

#include <utility>

#include "match/catalogue/achievements.h"
#include "match/model/match.h"
#include "match/services/reports.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"

using namespace runtime;

Sequence TrophyNotice::tell() {
  for (;;) {
    co_await until([] { return !Reports::news->empty() && !Waits; });
    std::string achievement = std::move(Reports::news->front());
    Reports::news->pop_front();
    if (!newsOf(achievement).empty() && app().hasTemplate("TrophyNotice")) co_await show(std::move(achievement));
  }
}

Sequence TrophyNotice::show(std::string achievement) {
  Object& notice = app().createFrom("TrophyNotice");
  notice.makePersistent();
  notice.getInChildren<Text>()->text = newsOf(achievement);
  Object& plate = *notice.child("Plate");
  plate_ = plate;
  plate.child("Cup")->get<Picture>()->show(isSilver(achievement) ? "SilverActive" : "GoldActive");
  tween::opacity(plate, 1, 0.3).realTime();
  co_await realSeconds(4);
  tween::opacity(plate, 0, 0.4).realTime();
  co_await realSeconds(0.5);
  notice.destroy();
}

// Where nothing is needed: in a match beside its clock, above the board; on the map below the glory.
void TrophyNotice::lateFrameStep() {
  if (plate_) plate_->get<Box>()->setAnchored(Match::current() ? Vec2{-510, -50} : Vec2{0, -164});
}
