// What lives around the board. A quick tap makes trees rustle, clouds rain, boats burst and sheep fly; the match
// doesn't notice.
#pragma once

#include <vector>

#include "runtime/object.h"

// Hidden as a whole when Hades plays.
class BoardExtras : public runtime::Component {};

// Sways and turns a thing around the place where it began.
class AutomaticMovementAnimation : public runtime::Component {
 public:
  // For each axis: how often (half periods a second), how far, and where in its period it begins.
  runtime::Vec3 SinPosFreq, SinPosAmp, SinPosOff;
  runtime::Vec3 SinRotFreq, SinRotAmp, SinRotOff;
  runtime::Vec3 RotOverTime;  // degrees a second

  void begin() override;
  void frameStep() override;

 private:
  runtime::Vec3 _startPosition, _startRotation;
};

class TappableScenery : public runtime::Component {
 public:
  void onPointerDown() override { timer = 0; }
  void frameStep() override;
  void onPointerUp() override;

 protected:
  virtual std::vector<const char*> sounds() const = 0;
  virtual void tapped() = 0;
  virtual bool counts() const { return timer < 0.1f; }
  void playSounds();
  void hide();  // for the rest of the scene

 private:
  runtime::Sequence sound();
  float timer = 0;
  bool soundon = false;
};

class Trees : public TappableScenery {
 protected:
  std::vector<const char*> sounds() const override { return {"event:/SFX/Board/Tree"}; }
  void tapped() override { playSounds(); }
};

// Those with a rain below them turn into it.
class Clouds : public TappableScenery {
 protected:
  std::vector<const char*> sounds() const override { return {"event:/SFX/Board/Wind", "event:/SFX/Board/Rain"}; }
  void tapped() override;
};

class Boats : public TappableScenery {
 protected:
  std::vector<const char*> sounds() const override { return {"event:/SFX/Board/Boats"}; }
  void tapped() override;

 private:
  bool _exploded = false;
};

// Flies when it is dragged away: the finger has to leave all sheep before it lifts.
class Sheeps : public TappableScenery {
 protected:
  std::vector<const char*> sounds() const override { return {"event:/SFX/Board/Sheeps"}; }
  bool counts() const override;
  void tapped() override;

 private:
  runtime::Sequence fly();
  bool _animated = false;
};
