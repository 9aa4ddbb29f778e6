#include "scenes/clay.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace scenes {

using namespace runtime;

Vec3 alongCurve(std::span<const Vec3> points, float share) {
  const float along = share * float(points.size() - 1);
  const std::size_t i = std::min(std::size_t(along), points.size() - 2);
  const float u = along - float(i);
  const Vec3 b = points[i], c = points[i + 1], a = i > 0 ? points[i - 1] : b,
             d = i + 2 < points.size() ? points[i + 2] : c;
  return (b * 2.f + (c - a) * u + (a * 2.f - b * 5.f + c * 4.f - d) * (u * u) +
          (b * 3.f - a - c * 3.f + d) * (u * u * u)) *
         0.5f;
}

Clay& Clay::melt(float distance) {
  melt_ = distance;
  return *this;
}

Clay& Clay::ball(Vec3 middle, Vec3 radii, Vec3 angles) {
  parts_.push_back({Part::kBall, middle, radii, turnOf(angles), 0, 0, melt_, false, ++body_});
  return *this;
}

Clay& Clay::stick(Vec3 from, Vec3 to, float thickFrom, float thickTo) {
  parts_.push_back({Part::kStick, from, to, {}, thickFrom, thickTo, melt_, false, ++body_});
  return *this;
}

Clay& Clay::path(std::vector<Vec3> points, float thickFrom, float thickTo) {
  const auto steps = float(points.size() - 1);
  const int body = body_ + 1;
  for (std::size_t i = 0; i + 1 < points.size(); ++i) {
    stick(points[i], points[i + 1], mix(thickFrom, thickTo, float(i) / steps),
          mix(thickFrom, thickTo, float(i + 1) / steps));
    parts_.back().body = body;
  }
  return *this;
}

Clay& Clay::strand(const std::vector<Vec3>& points, float thick, float tip, float wave, float phase) {
  constexpr int kSteps = 14;
  auto thickAt = [&](float t) { return thick * (1 - (1 - tip) * t * t); };
  auto at = [&](float t) {
    const float swing = wave * t * std::sin(t * 9 + phase);
    return alongCurve(points, t) + Vec3{swing, 0, swing * 0.6f};
  };
  const int body = body_ + 1;
  for (int i = 0; i < kSteps; ++i) {
    const float from = float(i) / kSteps, to = float(i + 1) / kSteps;
    stick(at(from), at(to), thickAt(from), thickAt(to));
    parts_.back().body = body;
  }
  return *this;
}

Clay& Clay::cut(Vec3 middle, Vec3 radii, Vec3 angles) {
  ball(middle, radii, angles);
  parts_.back().away = true;
  return *this;
}

float Clay::distanceTo(const Part& part, Vec3 p) {
  if (part.kind == Part::kBall) {
    const Vec3 local = part.turn.back(p - part.a);
    const Vec3 r = part.b, unitBall{local.x / r.x, local.y / r.y, local.z / r.z};
    const Vec3 slope{unitBall.x / r.x, unitBall.y / r.y, unitBall.z / r.z};
    const float k = length(unitBall), steep = length(slope);
    return steep > 1e-6f ? k * (k - 1) / steep : -std::min({r.x, r.y, r.z});
  }
  const Vec3 along = part.b - part.a;
  const float share = std::clamp(dot(p - part.a, along) / std::max(dot(along, along), 1e-9f), 0.f, 1.f);
  return length(p - part.a - along * share) - mix(part.thickA, part.thickB, share);
}

float Clay::distance(std::span<const Part> parts, Vec3 p) {
  float d = 1e6f;
  for (std::size_t i = 0; i < parts.size();) {
    const Part& part = parts[i];
    float own = distanceTo(part, p);
    while (++i < parts.size() && parts[i].body == part.body) own = std::min(own, distanceTo(parts[i], p));
    const float k = std::max(part.melt, 1e-4f);
    if (part.away) {
      const float h = std::max(k - std::abs(-own - d), 0.f) / k;
      d = std::max(d, -own) + h * h * k / 4;
    } else {
      const float h = std::max(k - std::abs(own - d), 0.f) / k;
      d = std::min(d, own) - h * h * k / 4;
    }
  }
  return d;
}

Bounds Clay::room() const {
  Bounds room{{1e6f, 1e6f, 1e6f}, {-1e6f, -1e6f, -1e6f}};
  const auto include = [&](Vec3 p, float r) {
    room.low = {std::min(room.low.x, p.x - r), std::min(room.low.y, p.y - r), std::min(room.low.z, p.z - r)};
    room.high = {std::max(room.high.x, p.x + r), std::max(room.high.y, p.y + r), std::max(room.high.z, p.z + r)};
  };
  for (const Part& part : parts_) {
    if (part.away) continue;
    if (part.kind == Part::kBall) {
      include(part.a, std::max({part.b.x, part.b.y, part.b.z}) + part.melt / 4);
    } else {
      include(part.a, part.thickA + part.melt / 4);
      include(part.b, part.thickB + part.melt / 4);
    }
  }
  return room;
}

std::vector<Clay::Part> Clay::partsAround(Vec3 middle, float reach) const {
  std::vector<float> distances(parts_.size());
  float nearest = 1e6f;
  for (std::size_t i = 0; i < parts_.size(); ++i) {
    distances[i] = distanceTo(parts_[i], middle);
    if (!parts_[i].away) nearest = std::min(nearest, distances[i] - parts_[i].melt / 4);
  }
  if (nearest > reach * 1.6f) return {};  // distances to flat balls are only roughly right
  std::vector<Part> near;
  for (std::size_t i = 0; i < parts_.size(); ++i)
    if (distances[i] < (parts_[i].away ? 0 : nearest) + 4 * reach + 2 * parts_[i].melt) near.push_back(parts_[i]);
  return std::abs(distance(near, middle)) > reach * 1.6f ? std::vector<Part>() : near;
}

namespace {

// The surface runs where the distance changes its sign. Each cell of a grid that it passes through gets one point, in
// the middle of where it cuts the cell's edges; neighbours around an edge that is cut make a face. The grid is worked
// through in blocks: most are far from the surface, and the others have to do with few parts.
class Surface {
 public:
  Surface(const Bounds& room, float cell)
      : cell_(cell),
        origin_(room.low - Vec3{cell, cell, cell} * 2.f),
        across_(blocksAlong(room.size().x)),
        up_(blocksAlong(room.size().y)),
        deep_(blocksAlong(room.size().z)),
        field_(index(0, 0, deep_ * kBlock + 1), kUnknown),
        points_(field_.size(), -1) {}

  int blocks() const { return across_ * up_ * deep_; }
  float reach() const { return cell_ * kBlock * 0.87f; }  // from a block's middle to its corners
  Vec3 middleOf(int block) const {
    constexpr float kHalf = kBlock / 2.f;
    const Corner c = cornerOf(block);
    return at(float(c.x) + kHalf, float(c.y) + kHalf, float(c.z) + kHalf);
  }

  template <class Distance>
  void work(int block, Distance distance) {
    const Corner c = cornerOf(block);
    for (int z = c.z; z <= c.z + kBlock; ++z)
      for (int y = c.y; y <= c.y + kBlock; ++y)
        for (int x = c.x; x <= c.x + kBlock; ++x)
          if (float& d = field_[index(x, y, z)]; d == kUnknown) d = distance(at(float(x), float(y), float(z)));
    for (int z = c.z; z < c.z + kBlock; ++z)
      for (int y = c.y; y < c.y + kBlock; ++y)
        for (int x = c.x; x < c.x + kBlock; ++x) addPoint(x, y, z);
  }

  std::shared_ptr<const Mesh> finish() {
    for (int z = 1; z < deep_ * kBlock; ++z)
      for (int y = 1; y < up_ * kBlock; ++y)
        for (int x = 1; x < across_ * kBlock; ++x)
          if (points_[index(x, y, z)] >= 0) addFaces({x, y, z});
    made_->roundBelow = 89;
    made_->finish();
    made_->keepOnlyWhatIsDrawn();
    return made_;
  }

 private:
  static constexpr int kBlock = 6;  // cells on a side
  static constexpr float kUnknown = 1e9f;
  struct Corner {
    int x, y, z;
  };

  int blocksAlong(float length) const { return (int(length / cell_) + 4) / kBlock + 1; }
  Corner cornerOf(int block) const {
    return {block % across_ * kBlock, block / across_ % up_ * kBlock, block / across_ / up_ * kBlock};
  }
  std::size_t index(int x, int y, int z) const {
    const int wide = across_ * kBlock + 1, high = up_ * kBlock + 1;
    return (std::size_t(z) * std::size_t(high) + std::size_t(y)) * std::size_t(wide) + std::size_t(x);
  }
  Vec3 at(float x, float y, float z) const { return origin_ + Vec3{x, y, z} * cell_; }

  void addPoint(int x, int y, int z) {
    float corners[8];
    int inside = 0;
    for (int c = 0; c < 8; ++c) inside += (corners[c] = field_[index(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2))]) < 0;
    if (inside == 0 || inside == 8) return;
    Vec3 sum;
    int cuts = 0;
    for (int a = 0; a < 8; ++a)
      for (const int axis : {1, 2, 4}) {
        const int b = a | axis;
        if (a & axis || (corners[a] < 0) == (corners[b] < 0)) continue;
        const float share = corners[a] / (corners[a] - corners[b]);
        sum = sum + Vec3{float(a & 1) + (axis == 1 ? share : 0), float(a >> 1 & 1) + (axis == 2 ? share : 0),
                         float(a >> 2) + (axis == 4 ? share : 0)};
        ++cuts;
      }
    const Vec3 middle = sum * (1 / float(cuts));
    points_[index(x, y, z)] = int(made_->points.size());
    made_->points.push_back(at(float(x) + middle.x, float(y) + middle.y, float(z) + middle.z));
  }

  // Of the three edges that leave a corner of the grid.
  void addFaces(const std::array<int, 3>& here) {
    const bool inside = field_[index(here[0], here[1], here[2])] < 0;
    for (std::size_t axis = 0; axis < 3; ++axis) {
      std::array<int, 3> next = here;
      ++next[axis];
      if ((field_[index(next[0], next[1], next[2])] < 0) == inside) continue;
      std::vector<int> corners;
      for (const auto& [du, dv] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
        std::array<int, 3> around = here;
        around[(axis + 1) % 3] -= du, around[(axis + 2) % 3] -= dv;
        corners.push_back(points_[index(around[0], around[1], around[2])]);
      }
      if (std::ranges::find(corners, -1) != corners.end()) continue;
      if (!inside) std::ranges::reverse(corners);
      made_->faces.push_back({std::move(corners), {}, 0});
    }
  }

  const float cell_;
  const Vec3 origin_;
  const int across_, up_, deep_;  // in blocks
  std::vector<float> field_;      // the distance at each corner of the grid
  std::vector<int> points_;       // of each cell; -1: the surface doesn't pass through
  std::shared_ptr<Mesh> made_ = std::make_shared<Mesh>();
};

}  // namespace

std::shared_ptr<const Mesh> Clay::mesh(float cell) const {
  Surface surface(room(), cell);
  for (int block = 0; block < surface.blocks(); ++block)
    if (const std::vector<Part> near = partsAround(surface.middleOf(block), surface.reach()); !near.empty())
      surface.work(block, [&near](Vec3 p) { return distance(near, p); });
  return surface.finish();
}

}  // namespace scenes
