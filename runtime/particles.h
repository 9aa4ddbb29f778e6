// Particles: dust, sparks, rings and other small moving things. They live on the app's clock, drawn or not, so that a
// one-shot removes itself and a marker counts as there without a window too.
#pragma once

#include <cmath>
#include <string>
#include <vector>

#include "runtime/object.h"

namespace runtime {

struct ParticleStyle {
  enum Shape { kDisc, kSpark, kDrop, kShard, kRing, kTile, kStreak, kGlyph } shape = kDisc;  // a tile is a square ring
  // Where they start and where to: from a point or all over a ball in all directions, along the ground outwards from a
  // circle, anywhere in a box straight along the object's forward axis, or around the object and with it.
  enum Source { kPoint, kGroundCircle, kSphere, kBox, kOrbit } source = kPoint;
  std::string glyph = {};                  // kGlyph: a sprite's name
  Color color = {}, endColor{1, 1, 1, 0};  // multiplied with the system's startColor
  Color edge{0, 0, 0, 0};                  // around rings, tiles and glyphs, so that they show on any ground
  int burst = 0;   // at once, at the start. Without a rate, a looping system keeps these as they are
  float rate = 0;  // a second, while emitting
  float life = 0.8f;
  float size = 0.2f, endSize = 0.2f;
  float speed = 1, lift = 0;  // away from the source; upwards
  float gravity = 0;          // downwards, a second
  float spin = 0;             // degrees a second; of kOrbit: around the object
  float bob = 0;              // up and down, for glyphs
  float pulse = 0;            // share by which size swings
  Vec3 area{1, 1, 1};         // of the source: radius x, height y; of a box all its sides
  bool flat = false;          // lies on the ground instead of facing the viewer, as rings and tiles always do
  bool staysBehind = false;   // particles don't follow the moving object
};

// Takes the object's place and turn, but no scale. Playing, stopping and clearing include the systems below it.
//
// Below a Canvas it is drawn in its place among the widgets. There it also takes the scale; one of its units is 24 of
// the canvas, and what lies on the ground elsewhere faces the player.
class ParticleSystem : public Component {
 public:
  ParticleStyle style;
  Color startColor;
  float scale = 1;      // of the particles, not of their paths
  bool looping = true;  // off: emits no more, and ends when the last particle has died
  bool playWhenShown = true;
  bool removesItself = true;  // the object goes when all is over, below it too
  double duration = 1.2;      // of a one-shot: one that starts with looping off

  void play();
  void stop();   // emits no more
  void clear();  // and all particles go at once
  bool playing() const { return playing_; }
  bool alive() const;  // emitting, or particles left, below it too

  struct Particle {
    Vec3 position, velocity;  // from the object, or in the world when it stays behind
    float age = 0, life = 1, angle = 0, seed = 0;
  };
  const std::vector<Particle>& particles() const { return particles_; }
  Vec3 placeOf(const Particle&) const;  // in the world
  static constexpr float kCanvasUnits = 24;
  // What breathes or bobs does so in fifteen steps a second: nobody sees them, and the frames between cost nothing.
  static double slowly(double time) { return std::floor(time * 15) / 15; }
  bool onCanvas() const { return onCanvas_; }

  void onShown() override;
  void frameStep() override;

 private:
  void emit();
  Vec3 toWorld(Vec3 way) const;  // of a way from the object
  float chance();                // 0 to 1. Its own, so that decoration never changes the game's luck
  std::vector<Particle> particles_;
  double age_ = 0, owed_ = 0;
  bool playing_ = false, once_ = false, over_ = true, onCanvas_ = false;
  unsigned chance_ = 1;
};

}  // namespace runtime
