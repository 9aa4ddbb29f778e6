#include "runtime/path.h"

#include <algorithm>

namespace runtime {

Path::Path(std::vector<Vec3> points) : points_(std::move(points)) {
  if (points_.empty()) points_.emplace_back();
  const std::size_t steps = (points_.size() - 1) * kSteps;
  for (std::size_t i = 1; i <= steps; ++i)
    lengths_.push_back(lengths_.back() +
                       runtime::length(at(float(i) / float(steps)) - at(float(i - 1) / float(steps))));
}

Vec3 Path::at(float share) const {
  const auto last = int(points_.size()) - 1;
  const float place = std::clamp(share, 0.f, 1.f) * float(last);
  const int piece = std::clamp(int(place), 0, std::max(last - 1, 0));
  const float t = place - float(piece);
  auto point = [&](int i) { return points_[std::size_t(std::clamp(i, 0, last))]; };
  const Vec3 before = point(piece - 1), from = point(piece), to = point(piece + 1), after = point(piece + 2);
  return (from * 2 + (to - before) * t + (before * 2 - from * 5 + to * 4 - after) * (t * t) +
          (from * 3 - before - to * 3 + after) * (t * t * t)) *
         0.5f;
}

Vec3 Path::along(float share) const {
  if (!(length() > 0)) return at(share);
  const float way = std::clamp(share, 0.f, 1.f) * length();
  const auto next = std::min(std::ranges::lower_bound(lengths_, way), lengths_.end() - 1);
  const auto index = std::max<std::ptrdiff_t>(next - lengths_.begin(), 1);
  const float from = lengths_[std::size_t(index - 1)], to = lengths_[std::size_t(index)];
  const float part = to > from ? (way - from) / (to - from) : 0;
  return at((float(index - 1) + part) / float(lengths_.size() - 1));
}

}  // namespace runtime
