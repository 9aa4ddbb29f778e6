// The player's glory on the screen. The rule: match/catalogue/glory.h.
#pragma once

#include <string>

#include "runtime/widgets.h"

// How many points there are, and how long it takes to the next one.
class GlorySystem : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Picture> fill;
    runtime::Given<runtime::Text> points, timer;
  };
  explicit GlorySystem(Parts parts) : p(std::move(parts)) {}
  void begin() override;
  void frameStep() override;

 private:
  Parts p;
};

std::string GloryTimerToText();  // "14M 59S"; "-" when all points are there
