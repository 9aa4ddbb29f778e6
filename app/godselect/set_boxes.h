// SetBoxes: the check boxes for the sets that a random god may come from. Both players' boxes show the same.
#pragma once

#include <array>

#include "runtime/widgets.h"

class SetBoxes : public runtime::Component {
 public:
  using Boxes = std::array<runtime::Ref<runtime::Toggle>, 4>;  // base, Veltharn, promo, heroes
  explicit SetBoxes(Boxes boxes) : boxes_(std::move(boxes)) {}

  void onShown() override { read(); }
  void begin() override;

 private:
  void read();
  void UpdatePlayerPrefs();
  Boxes boxes_;
};
