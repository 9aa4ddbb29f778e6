// What other gods do to workers for a while: drunk, tempted by an apple, asleep, watched. And the badges of the twins.
//
// Each is the component of an effect that hangs on a worker or follows it over the screen.
#pragma once

#include "runtime/model.h"
#include "runtime/object.h"
#include "runtime/widgets.h"

// The worker's body sways until Finish, which leaves it as it was before.
class DionysusDrunkEffect : public runtime::Component {
 public:
  void Init(runtime::Object& mesh);
  void Finish();
  void onDestroyed() override { steady(); }

 private:
  runtime::Sequence sway();
  void steady();
  runtime::Ref<runtime::Object> _mesh;
  runtime::Vec3 _lastAngle, _lastPosition;
};

class ErisAppleEffect : public runtime::Component {};

// Rocks what hangs below it; its parent stands upright and turns to the viewer.
class HypnusEffect : public runtime::Component {
 public:
  void begin() override { start(rock()); }
  void frameStep() override;

 private:
  runtime::Sequence rock();
};

// A widget that stays over a worker, wherever worker and camera go.
class FollowsWorker : public runtime::Component {
 public:
  void frameStep() override;

 protected:
  runtime::Ref<runtime::Object> _pawn;
  float above = 4;
};

class GraeaeEyeEffect : public FollowsWorker {
 public:
  void Init(runtime::Object& pawn, runtime::Object& particleSystem);
  void Finish();

  runtime::Ref<runtime::Box> m_pupil, m_eye;  // set by the template

 private:
  runtime::Sequence lookAround();
  runtime::Ref<runtime::Object> _particleSystem;
};

class CastorAndPolluxEffect : public FollowsWorker {
 public:
  void awaken() override;
  void Init(runtime::Object& pawn, int worker);
  void Finish() { start(close()); }

  int index = -1;

 private:
  runtime::Sequence close();
};
