// What heroes throw: it flies in an arc within sight and is gone where it hits.
#pragma once

#include "runtime/object.h"

class Thrown : public runtime::Component {
 public:
  void Init(runtime::Vec3 startPos, runtime::Vec3 endPos, double duration);
  void frameStep() override;

 protected:
  virtual void turn(runtime::Vec3 way) = 0;  // to where it flies now
  float seconds() const { return float(elapsed_); }

 private:
  runtime::Vec3 from_, to_;
  float height_ = 0;
  double duration_ = 0, elapsed_ = 0;
};

class TheseusSwordThrowEffect : public Thrown {  // spins about its z axis
  void turn(runtime::Vec3 way) override;
};
class ThrownBoulder : public Thrown {  // tumbles forwards
  void turn(runtime::Vec3 way) override;
};
class ThrownSpear : public Thrown {  // its z axis first
  void turn(runtime::Vec3 way) override;
};
