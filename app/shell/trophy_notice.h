// Tells in one short line what the player has just achieved, on whatever screen he is. One for the whole run.
#pragma once

#include "runtime/app.h"
#include "runtime/object.h"

class TrophyNotice : public runtime::Component {
 public:
  // While something else is celebrated.
  static inline const runtime::PerApp<bool> Waits{false};

  void begin() override { start(tell()); }
  void lateFrameStep() override;

 private:
  runtime::Sequence tell();
  runtime::Sequence show(std::string achievement);
  runtime::Ref<runtime::Object> plate_;  // with what is being told
};
