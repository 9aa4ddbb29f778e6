// Turns the two layers of a whirlpool, its first children, for as long as it lies there.
#pragma once

#include "runtime/object.h"

class WhirlpoolTokenController : public runtime::Component {
 public:
  void begin() override;
  void frameStep() override;

 private:
  runtime::Ref<runtime::Object> plane1, plane2;
};
