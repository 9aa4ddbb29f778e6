// Ways, chance and colours of things that fly and glow.
#include "runtime/path.h"

#include <gtest/gtest.h>

#include "runtime/hue.h"
#include "runtime/noise.h"

namespace runtime {
namespace {

TEST(Path, LeadsThroughAllPointsAtAnEvenPace) {
  const std::vector<Vec3> points = {{0, 0, 0}, {10, 0, 0}, {12, 30, 0}, {100, 30, 5}};
  const Path path(points);
  for (std::size_t i = 0; i < points.size(); ++i) EXPECT_LT(length(path.at(float(i) / 3) - points[i]), 1e-3f);
  float least = 1e9f, most = 0;
  for (int i = 0; i < 100; ++i) {
    const float step = length(path.along(float(i + 1) / 100) - path.along(float(i) / 100));
    least = std::min(least, step);
    most = std::max(most, step);
  }
  EXPECT_LT(most, least * 1.3f);
  EXPECT_LT(length(path.along(1) - points.back()), 1e-3f);
  EXPECT_EQ(Path({{1, 2, 3}}).along(0.5f), (Vec3{1, 2, 3}));
}

TEST(Noise, ChangesSmoothlyWithinItsLimits) {
  float low = 1, high = 0;
  for (int i = -3000; i < 3000; ++i) {
    const float x = float(i) * 0.037f, here = noise(x, x * 0.7f);
    EXPECT_LT(std::abs(noise(x + 0.01f, x * 0.7f) - here), 0.05f);
    low = std::min(low, here);
    high = std::max(high, here);
  }
  EXPECT_GE(low, 0);
  EXPECT_LT(low, 0.25f);
  EXPECT_GT(high, 0.75f);
  EXPECT_LE(high, 1);
}

TEST(Hue, LeadsToAColour) {
  EXPECT_EQ(colorOf({0, 1, 1}), (Color{1, 0, 0}));
  EXPECT_EQ(colorOf({0.7f, 0, 0.5f}), (Color{0.5f, 0.5f, 0.5f}));
  const Color between = colorOf({0.25f, 0.5f, 0.8f});  // yellow and green
  EXPECT_NEAR(between.r, 0.6f, 1e-5f);
  EXPECT_NEAR(between.g, 0.8f, 1e-5f);
  EXPECT_NEAR(between.b, 0.4f, 1e-5f);
}

}  // namespace
}  // namespace runtime
