// LineWatch: can two devices hear each other, and if not, which of them has lost its line?
//
// Each greets the other one every second. Who hears nothing writes to himself, too: when that comes back, the other
// one's line is lost, else his own.
#pragma once

#include <algorithm>

#include "match/services/online.h"

class LineWatch {
 public:
  static constexpr double kGreetsEvery = 1, kSilent = 5;  // real seconds

  void begin(double now) { *this = {}, otherAt_ = ownAt_ = now; }
  void heardOther(double now) { otherAt_ = now, hasLine(now); }
  void hasLine(double now) {
    if (now - ownAt_ > kDoubtful) away_ += now - ownAt_;
    ownAt_ = now;
  }
  bool asksItself(double now) const { return now - otherAt_ > 1.5 * kGreetsEvery; }

  // `connected`: as the post knows, which notices a pulled cable late.
  LineState state(double now, bool connected) const {
    const bool own = !connected || now - ownAt_ > kDoubtful;
    return {.whole = connected && now - otherAt_ <= kSilent, .ownLost = own, .silence = now - otherAt_, .away = away_};
  }

 private:
  static constexpr double kDoubtful = kSilent - kGreetsEvery;  // what it last wrote to itself may still be on its way
  double otherAt_ = 0, ownAt_ = 0, away_ = 0;
};
