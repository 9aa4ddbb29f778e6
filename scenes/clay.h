// Clay: smooth bodies for giants, clouds and hills, put together from balls and sticks that melt into each other.
//
//   Clay().melt(0.1f).ball({0, 2, 0}, {0.4f, 0.5f, 0.4f}).stick({0, 0, 0}, {0, 1.6f, 0}, 0.5f, 0.3f).mesh(0.05f);
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "runtime/model.h"

namespace scenes {

runtime::Vec3 alongCurve(std::span<const runtime::Vec3> points, float share);  // smooth through all of them

class Clay {
 public:
  using Vec3 = runtime::Vec3;

  // What is added from here on runs into what is there over this distance.
  Clay& melt(float distance);
  Clay& ball(Vec3 middle, Vec3 radii, Vec3 angles = {});
  Clay& stick(Vec3 from, Vec3 to, float thickFrom, float thickTo);
  Clay& path(std::vector<Vec3> points, float thickFrom, float thickTo);  // sticks, one after the other
  // A lock of hair, a fold: a curve through a few points, thinner towards its end (`tip`: by what share), in waves.
  Clay& strand(const std::vector<Vec3>& points, float thick, float tip = 0.3f, float wave = 0, float phase = 0);
  Clay& cut(Vec3 middle, Vec3 radii, Vec3 angles = {});  // takes a ball away

  // `cell`: the size of its details.
  std::shared_ptr<const runtime::Mesh> mesh(float cell) const;

 private:
  struct Part {
    enum Kind { kBall, kStick } kind;
    Vec3 a, b;  // middle and radii, or both ends
    runtime::Turn turn;
    float thickA, thickB, melt;
    bool away;
    int body;  // the sticks of a path share one: they don't swell where they meet
  };
  static float distanceTo(const Part&, Vec3);
  static float distance(std::span<const Part>, Vec3);
  runtime::Bounds room() const;
  // What the surface there depends on. None: it doesn't come within reach of the point.
  std::vector<Part> partsAround(Vec3 middle, float reach) const;
  std::vector<Part> parts_;
  float melt_ = 0.05f;
  int body_ = 0;
};

}  // namespace scenes
