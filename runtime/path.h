// Path: a smooth curve through points, to fly along.
#pragma once

#include <vector>

#include "runtime/math.h"

namespace runtime {

class Path {
 public:
  explicit Path(std::vector<Vec3> points);  // one at least
  Vec3 at(float share) const;               // each piece between two points takes the same time
  Vec3 along(float share) const;            // at constant speed
  float length() const { return lengths_.back(); }

 private:
  static constexpr int kSteps = 16;  // a piece, in which its length is measured
  std::vector<Vec3> points_;
  std::vector<float> lengths_{0};  // from the start to the end of each step
};

}  // namespace runtime
