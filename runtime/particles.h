// Particles: dust, sparks, rings and other small moving things. They live on the app's clock, drawn or not, so that a
// one-shot removes itself and a marker counts as there without a window too.
#pragma once

#include <vector>

#include "runtime/object.h"

namespace runtime {

struct ParticleStyle {
  enum Shape { kDisc, kSpark, kDrop, kShard, kRing, kStreak, kGlyph } shape = kDisc;
  enum Source { kPoint, kGroundCircle, kSphere, kBox, kOrbit } source = kPoint;
  std::string glyph;                  // kGlyph: a sprite's name
  Color color, endColor{1, 1, 1, 0};  // multiplied with the system's startColor
  int burst = 0;                      // at once, at the start
  float rate = 0;                     // a second, while emitting
  float life = 0.8f;
  float size = 0.2f, endSize = 0.2f;
  float speed = 1, lift = 0;  // away from the source; upwards
  float gravity = 0;          // downwards, a second
  float spin = 0;             // degrees a second
  float bob = 0;              // up and down, for glyphs
  float pulse = 0;            // share by which size swings
  Vec3 area{1, 1, 1};         // of the source
  bool staysBehind = false;   // particles don't follow the moving object
};

class ParticleSystem : public Component {
 public:
  ParticleStyle style;
  Color startColor;
  bool looping = true;  // off: emits no more, and ends when the last particle has died
  bool playWhenShown = true;
  bool removesItself = true;  // the object goes when all is over
  double duration = 1.2;      // of a one-shot

  void play();
  void stop();   // emits no more
  void clear();  // and all particles go at once
  bool playing() const { return playing_; }
  bool alive() const;  // emitting, or particles left

  struct Particle {
    Vec3 position, velocity;
    float age = 0, life = 1, angle = 0, seed = 0;
  };
  const std::vector<Particle>& particles() const { return particles_; }

  void onShown() override;
  void frameStep() override;

 private:
  std::vector<Particle> particles_;
  double age_ = 0, owed_ = 0;
  bool playing_ = false;
};

}  // namespace runtime
