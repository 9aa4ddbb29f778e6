// The sword that Theseus throws: it spins along an arc and is gone where it hits.
#pragma once

#include "runtime/object.h"

class TheseusSwordThrowEffect : public runtime::Component {
 public:
  void Init(runtime::Vec3 startPos, runtime::Vec3 endPos);
  void frameStep() override;

 private:
  runtime::Sequence finish();
  float _dY = 0;  // where it flies
};
