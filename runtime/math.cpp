#include "runtime/math.h"

#include <algorithm>

namespace runtime {

Turn turnOf(Vec3 angles) {
  const float sx = std::sin(angles.x * kRadians), cx = std::cos(angles.x * kRadians);
  const float sy = std::sin(angles.y * kRadians), cy = std::cos(angles.y * kRadians);
  const float sz = std::sin(angles.z * kRadians), cz = std::cos(angles.z * kRadians);
  return {{cy * cz + sy * sx * sz, cx * sz, -sy * cz + cy * sx * sz},
          {-cy * sz + sy * sx * cz, cx * cz, sy * sz + cy * sx * cz},
          {sy * cx, -sx, cy * cx}};
}

Vec3 eulerAnglesOf(const Turn& t) {
  const float x = std::asin(std::clamp(-t.z.y, -1.f, 1.f));
  float y, z;
  if (std::abs(t.z.y) < 0.99999f) {
    y = std::atan2(t.z.x, t.z.z);
    z = std::atan2(t.x.y, t.y.y);
  } else {  // looking straight up or down: y and z turn about the same axis, so y takes it all
    y = std::atan2(-t.x.z, t.x.x);
    z = 0;
  }
  return {wholeTurn(x * kDegrees), wholeTurn(y * kDegrees), wholeTurn(z * kDegrees)};
}

Turn turnTowards(Vec3 forward, Vec3 up) {
  if (length(forward) == 0) return {};
  const Vec3 z = unit(forward);
  Vec3 x = cross(up, z);
  if (length(x) < 1e-6f) x = cross(std::abs(z.y) < 0.9f ? Vec3{0, 1, 0} : Vec3{0, 0, z.y > 0 ? -1.f : 1.f}, z);
  x = unit(x);
  return {x, cross(z, x), z};
}

Turn turnAbout(Vec3 axis, float degrees) {
  const Vec3 a = unit(axis);
  const float s = std::sin(degrees * kRadians), c = std::cos(degrees * kRadians);
  const auto turned = [&](Vec3 v) { return v * c + cross(a, v) * s + a * (dot(a, v) * (1 - c)); };
  return {turned({1, 0, 0}), turned({0, 1, 0}), turned({0, 0, 1})};
}

}  // namespace runtime
