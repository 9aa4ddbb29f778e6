#include "scenes/clay.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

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

// The surface runs where the distance changes its sign. Each cell of a grid that it passes through gets one point, in
// the middle of where it cuts the cell's edges; neighbours around an edge that is cut make a face. The grid is worked
// through in blocks: most are far from the surface, and the others have to do with few parts.
std::shared_ptr<const Mesh> Clay::mesh(float cell) const {
  Bounds room{{1e6f, 1e6f, 1e6f}, {-1e6f, -1e6f, -1e6f}};
  auto include = [&](Vec3 p, float r) {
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
  constexpr int kBlock = 6;  // cells on a side
  const Vec3 origin = room.low - Vec3{cell, cell, cell} * 2.f, size = room.size();
  auto blocksAlong = [&](float length) { return (int(length / cell) + 4) / kBlock + 1; };
  const int across = blocksAlong(size.x), up = blocksAlong(size.y), deep = blocksAlong(size.z);
  const int nx = across * kBlock + 1, ny = up * kBlock + 1, nz = deep * kBlock + 1;
  auto index = [&](int x, int y, int z) {
    return (std::size_t(z) * std::size_t(ny) + std::size_t(y)) * std::size_t(nx) + std::size_t(x);
  };
  auto at = [&](float x, float y, float z) { return origin + Vec3{x, y, z} * cell; };

  constexpr float kUnknown = 1e9f;
  std::vector<float> field(index(0, 0, nz), kUnknown);
  std::vector<int> points(field.size(), -1);
  auto made = std::make_shared<Mesh>();
  auto addPoint = [&](int x, int y, int z) {
    float corners[8];
    int inside = 0;
    for (int c = 0; c < 8; ++c) inside += (corners[c] = field[index(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2))]) < 0;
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
    points[index(x, y, z)] = int(made->points.size());
    made->points.push_back(at(float(x) + middle.x, float(y) + middle.y, float(z) + middle.z));
  };

  std::vector<Part> near;
  std::vector<float> distances(parts_.size());
  const float reach = cell * kBlock * 0.87f;  // from a block's middle to its corners
  for (int block = 0; block < across * up * deep; ++block) {
    const int x0 = block % across * kBlock, y0 = block / across % up * kBlock, z0 = block / across / up * kBlock;
    constexpr float kHalf = kBlock / 2.f;
    const Vec3 middle = at(float(x0) + kHalf, float(y0) + kHalf, float(z0) + kHalf);
    float nearest = 1e6f;
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      distances[i] = distanceTo(parts_[i], middle);
      if (!parts_[i].away) nearest = std::min(nearest, distances[i] - parts_[i].melt / 4);
    }
    if (nearest > reach * 1.6f) continue;  // distances to flat balls are only roughly right
    near.clear();
    for (std::size_t i = 0; i < parts_.size(); ++i)
      if (distances[i] < (parts_[i].away ? 0 : nearest) + 4 * reach + 2 * parts_[i].melt) near.push_back(parts_[i]);
    if (std::abs(distance(near, middle)) > reach * 1.6f) continue;
    for (int z = z0; z <= z0 + kBlock; ++z)
      for (int y = y0; y <= y0 + kBlock; ++y)
        for (int x = x0; x <= x0 + kBlock; ++x)
          if (float& d = field[index(x, y, z)]; d == kUnknown) d = distance(near, at(float(x), float(y), float(z)));
    for (int z = z0; z < z0 + kBlock; ++z)
      for (int y = y0; y < y0 + kBlock; ++y)
        for (int x = x0; x < x0 + kBlock; ++x) addPoint(x, y, z);
  }

  for (int z = 1; z + 1 < nz; ++z)
    for (int y = 1; y + 1 < ny; ++y)
      for (int x = 1; x + 1 < nx; ++x) {
        if (points[index(x, y, z)] < 0) continue;
        const int here[3] = {x, y, z};
        const bool inside = field[index(x, y, z)] < 0;
        for (int axis = 0; axis < 3; ++axis) {
          int next[3] = {x, y, z};
          ++next[axis];
          if ((field[index(next[0], next[1], next[2])] < 0) == inside) continue;
          std::vector<int> corners;
          for (const auto& [du, dv] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
            int around[3] = {here[0], here[1], here[2]};
            around[(axis + 1) % 3] -= du, around[(axis + 2) % 3] -= dv;
            corners.push_back(points[index(around[0], around[1], around[2])]);
          }
          if (std::ranges::find(corners, -1) != corners.end()) continue;
          if (!inside) std::ranges::reverse(corners);
          made->faces.push_back({std::move(corners), {}, 0});
        }
      }
  made->roundBelow = 89;
  made->finish();
  made->keepOnlyWhatIsDrawn();
  return made;
}

}  // namespace scenes
