// What lives around the board. A tap makes trees rustle, clouds rain, boats burst and sheep fly; the match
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
  float stepsPerSecond = 0;   // 0: in every frame. Each step has the board drawn again

  void begin() override;
  void frameStep() override;

 private:
  runtime::Vec3 _startPosition, _startRotation;
};

class TappableScenery : public runtime::Component {
 public:
  void onTap(runtime::Vec2 screenPoint) override = 0;

 protected:
  virtual std::vector<const char*> sounds() const = 0;
  void playSounds();
  void hide();  // for the rest of the scene

 private:
  runtime::Sequence sound();
  bool soundon = false;
};

class Trees : public TappableScenery {
 public:
  void onTap(runtime::Vec2) override { playSounds(); }

 protected:
  std::vector<const char*> sounds() const override { return {"event:/SFX/Board/Tree"}; }
};

// Those with a rain below them turn into it.
class Clouds : public TappableScenery {
 public:
  void onTap(runtime::Vec2) override;

 protected:
  std::vector<const char*> sounds() const override { return {"event:/SFX/Board/Wind", "event:/SFX/Board/Rain"}; }
};

class Boats : public TappableScenery {
 public:
  void onTap(runtime::Vec2) override;

 protected:
  std::vector<const char*> sounds() const override { return {"event:/SFX/Board/Boats"}; }

 private:
  bool _exploded = false;
};

class Sheeps : public TappableScenery {
 public:
  void onTap(runtime::Vec2) override;

 protected:
  std::vector<const char*> sounds() const override { return {"event:/SFX/Board/Sheeps"}; }

 private:
  runtime::Sequence fly();
  bool _animated = false;
};
