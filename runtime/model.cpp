#include "runtime/model.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "runtime/app.h"
#include "runtime/particle_look.h"

namespace runtime {

// --- Meshes

namespace {

// Numbers faces so that those which pass smoothly into each other, in one colour, have the same.
std::vector<int> patchesOf(const Mesh& mesh, float round) {
  std::vector<int> patch(mesh.faces.size());
  std::iota(patch.begin(), patch.end(), 0);
  auto first = [&](int face) {
    while (patch[std::size_t(face)] != face)
      face = patch[std::size_t(face)] = patch[std::size_t(patch[std::size_t(face)])];
    return face;
  };
  struct Edge {
    int low, high, face;
    auto operator<=>(const Edge&) const = default;
  };
  std::vector<Edge> edges;
  edges.reserve(4 * mesh.faces.size());
  for (std::size_t f = 0; f < mesh.faces.size(); ++f) {
    const std::vector<int>& corners = mesh.faces[f].corners;
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const auto [low, high] = std::minmax(corners[i], corners[(i + 1) % corners.size()]);
      edges.push_back({low, high, int(f)});
    }
  }
  std::ranges::sort(edges);  // faces with a common edge come one after the other
  for (std::size_t from = 0, i = 1; i < edges.size(); ++i) {
    if (edges[i].low != edges[from].low || edges[i].high != edges[from].high) {
      from = i;
      continue;
    }
    const Mesh::Face &one = mesh.faces[std::size_t(edges[from].face)], &other = mesh.faces[std::size_t(edges[i].face)];
    if (one.group == other.group && dot(one.normal, other.normal) > round)
      patch[std::size_t(first(edges[i].face))] = first(edges[from].face);
  }
  for (std::size_t f = 0; f < patch.size(); ++f) patch[f] = first(int(f));
  return patch;
}

}  // namespace

void Mesh::keepOnlyWhatIsDrawn() {
  faces = {};
  points.shrink_to_fit();
  normals.shrink_to_fit();
  pieces.shrink_to_fit();
}

void Mesh::finish() {
  if (faces.empty() && !pieces.empty()) throw std::logic_error("a mesh is finished that has lost its faces");
  if (points.empty()) return;
  bounds = {points[0], points[0]};
  for (Vec3 p : points) {
    bounds.low = {std::min(bounds.low.x, p.x), std::min(bounds.low.y, p.y), std::min(bounds.low.z, p.z)};
    bounds.high = {std::max(bounds.high.x, p.x), std::max(bounds.high.y, p.y), std::max(bounds.high.z, p.z)};
  }
  std::vector<float> areas(faces.size());
  // The faces at point p are around[first[p]] up to around[first[p + 1]].
  std::vector<int> first(points.size() + 1), around;
  for (std::size_t f = 0; f < faces.size(); ++f) {
    Face& face = faces[f];
    Vec3 sum;
    for (std::size_t i = 1; i + 1 < face.corners.size(); ++i) {
      const Vec3 a = points[std::size_t(face.corners[0])];
      sum = sum + cross(points[std::size_t(face.corners[i])] - a, points[std::size_t(face.corners[i + 1])] - a);
    }
    areas[f] = length(sum);
    face.normal = unit(sum);
    for (int c : face.corners) ++first[std::size_t(c)];
  }
  std::partial_sum(first.begin(), first.end(), first.begin());
  around.resize(std::size_t(first.back()));
  for (std::size_t f = faces.size(); f-- > 0;)
    for (int c : faces[f].corners) around[std::size_t(--first[std::size_t(c)])] = int(f);

  pieces.clear();
  normals.clear();
  const float round = std::cos(roundBelow * kRadians);
  const std::vector<int> patches = patchesOf(*this, round);
  std::vector<int> own;  // of a face's corners
  for (std::size_t index = 0; index < faces.size(); ++index) {
    const Face& face = faces[index];
    own.clear();
    for (int c : face.corners) {
      Vec3 sum;
      for (int i = first[std::size_t(c)]; i < first[std::size_t(c) + 1]; ++i) {
        const auto f = std::size_t(around[std::size_t(i)]);
        if (dot(faces[f].normal, face.normal) > round) sum = sum + faces[f].normal * areas[f];
      }
      const Vec3 normal = length(sum) > 0 ? unit(sum) : face.normal;
      // Neighbours mostly have the same one: look among the last few.
      const std::size_t recent = normals.size() > 64 ? normals.size() - 64 : 0;
      std::size_t same = recent;
      while (same < normals.size() && dot(normals[same], normal) < 0.99999f) ++same;
      if (same == normals.size()) normals.push_back(normal);
      own.push_back(int(same));
    }
    for (std::size_t i = 1; i + 1 < face.corners.size(); i += 2) {
      Piece piece{i + 2 < face.corners.size() ? 4 : 3, {}, {}, face.group, patches[index]};
      for (int k = 0; k < piece.count; ++k) {
        const std::size_t corner = k == 0 ? 0 : i + std::size_t(k) - 1;
        piece.points[k] = face.corners[corner];
        piece.normals[k] = own[corner];
      }
      pieces.push_back(piece);
    }
  }
}

std::shared_ptr<const Mesh> Mesh::box(Vec3 size, Vec3 origin) {
  auto mesh = std::make_shared<Mesh>();
  for (int i = 0; i < 8; ++i)
    mesh->points.push_back(Vec3{(i & 1) - 0.5f, (i >> 1 & 1) - 0.5f, (i >> 2 & 1) - 0.5f} * size + origin);
  for (std::vector<int> corners :
       {std::vector{2, 6, 7, 3}, {1, 5, 4, 0}, {0, 2, 3, 1}, {5, 7, 6, 4}, {4, 6, 2, 0}, {1, 3, 7, 5}})
    mesh->faces.push_back({std::move(corners), {}, 0});
  mesh->finish();
  return mesh;
}

std::shared_ptr<const Mesh> Mesh::bevelledBox(Vec3 size, float bevel, Vec3 origin) {
  auto mesh = std::make_shared<Mesh>();
  bevel = std::min({bevel, size.x / 2, size.y / 2, size.z / 2});
  if (bevel <= 0) return box(size, origin);
  // Higher than wide: seen from above at 45 degrees, the far edges then mostly hide instead of showing as thin lines.
  const float drop = std::min(bevel * 1.3f, size.y);
  const Vec3 half = size * 0.5f;
  // Around the box, two points at each corner: one on either side that meets there.
  std::vector<Vec2> around;
  for (const Vec2 sign : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}}) {
    const Vec2 onX{sign.x * half.x, sign.y * (half.z - bevel)}, onZ{sign.x * (half.x - bevel), sign.y * half.z};
    const bool first = sign.x * sign.y > 0;  // clockwise from above
    around.push_back(first ? onZ : onX);
    around.push_back(first ? onX : onZ);
  }
  for (const float y : {-half.y, half.y - drop})
    for (const Vec2 p : around) mesh->points.push_back(Vec3{p.x, y, p.y} + origin);
  for (const Vec2 sign : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}})
    mesh->points.push_back(Vec3{sign.x * (half.x - bevel), half.y, sign.y * (half.z - bevel)} + origin);
  auto add = [&](std::vector<int> corners) { mesh->faces.push_back({std::move(corners), {}, 0}); };
  add({16, 17, 18, 19});
  for (int i = 0; i < 8; ++i) add({(i + 1) % 8, 8 + (i + 1) % 8, 8 + i, i});  // sides and upright edges
  for (int i = 0; i < 4; ++i) {
    const int next = (i + 1) % 4;
    add({8 + 2 * i + 1, 16 + i, 8 + 2 * i});                // corner
    add({8 + 2 * next, 16 + next, 16 + i, 8 + 2 * i + 1});  // upper edge
  }
  add({7, 6, 5, 4, 3, 2, 1, 0});
  mesh->finish();
  return mesh;
}

std::shared_ptr<const Mesh> Mesh::turned(std::vector<Ring> outline, int sides, float squash) {
  auto mesh = std::make_shared<Mesh>();
  std::vector<int> first;  // index of each ring's first point; a ring without radius is one point
  auto single = [&](std::size_t ring) { return outline[ring].radius <= 0.0001f; };
  for (std::size_t r = 0; r < outline.size(); ++r) {
    first.push_back(int(mesh->points.size()));
    for (int s = 0; s < (single(r) ? 1 : sides); ++s) {
      const float angle = 2 * std::numbers::pi_v<float> * float(s) / float(sides);
      mesh->points.push_back(
          {outline[r].radius * std::cos(angle), outline[r].height, outline[r].radius * std::sin(angle) * squash});
    }
  }
  auto point = [&](std::size_t ring, int side) { return first[ring] + (single(ring) ? 0 : side % sides); };
  for (std::size_t r = 0; r + 1 < outline.size(); ++r)
    for (int s = 0; s < sides; ++s) {
      std::vector<int> corners{point(r, s), point(r + 1, s)};
      if (!single(r + 1)) corners.push_back(point(r + 1, s + 1));
      if (!single(r)) corners.push_back(point(r, s + 1));
      if (corners.size() > 2) mesh->faces.push_back({std::move(corners), {}, 0});
    }
  if (!outline.empty() && !single(outline.size() - 1)) {
    std::vector<int> lid;
    for (int s = sides; s > 0; --s) lid.push_back(point(outline.size() - 1, s));
    mesh->faces.push_back({std::move(lid), {}, 0});
  }
  mesh->finish();
  return mesh;
}

std::shared_ptr<const Mesh> Mesh::plane(Vec2 size) {
  auto mesh = std::make_shared<Mesh>();
  const float x = size.x / 2, z = size.y / 2;
  mesh->points = {{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}};
  mesh->faces = {{{0, 1, 2, 3}, {}, 0}};
  mesh->finish();
  return mesh;
}

std::shared_ptr<const Mesh> Mesh::joined(std::vector<std::pair<std::shared_ptr<const Mesh>, Vec3>> parts) {
  auto mesh = std::make_shared<Mesh>();
  const bool coloured =
      std::any_of(parts.begin(), parts.end(), [](const auto& part) { return !part.first->pointColors.empty(); });
  for (std::size_t group = 0; group < parts.size(); ++group) {
    const auto& [part, shift] = parts[group];
    if (part->faces.empty() && !part->pieces.empty())
      throw std::logic_error("a mesh is joined that has lost its faces");
    const int first = int(mesh->points.size());
    for (Vec3 p : part->points) mesh->points.push_back(p + shift);
    if (coloured) {
      mesh->pointColors.insert(mesh->pointColors.end(), part->pointColors.begin(), part->pointColors.end());
      mesh->pointColors.resize(mesh->points.size());
    }
    for (Face face : part->faces) {
      for (int& c : face.corners) c += first;
      face.group = int(group);
      mesh->faces.push_back(std::move(face));
    }
  }
  mesh->finish();
  return mesh;
}

Bounds MeshRenderer::bounds() const {
  const Vec3 origin = object().position();
  if (!mesh) return {origin, origin};
  constexpr float far = std::numeric_limits<float>::max();
  Bounds all{{far, far, far}, {-far, -far, -far}};
  for (int i = 0; i < 8; ++i) {
    const Vec3 &l = mesh->bounds.low, &h = mesh->bounds.high;
    const Vec3 p = object().toWorld({i & 1 ? h.x : l.x, i & 2 ? h.y : l.y, i & 4 ? h.z : l.z});
    all.low = {std::min(all.low.x, p.x), std::min(all.low.y, p.y), std::min(all.low.z, p.z)};
    all.high = {std::max(all.high.x, p.x), std::max(all.high.y, p.y), std::max(all.high.z, p.z)};
  }
  return all;
}

// --- Colliders

namespace {

// Where a ray enters a box; behind the origin doesn't count.
bool enters(const Bounds& box, Vec3 origin, Vec3 direction, float& distance) {
  float near = 0, far = std::numeric_limits<float>::max();
  const float o[3] = {origin.x, origin.y, origin.z}, d[3] = {direction.x, direction.y, direction.z};
  const float low[3] = {box.low.x, box.low.y, box.low.z}, high[3] = {box.high.x, box.high.y, box.high.z};
  for (int axis = 0; axis < 3; ++axis) {
    if (std::abs(d[axis]) < 1e-9f) {
      if (o[axis] < low[axis] || o[axis] > high[axis]) return false;
      continue;
    }
    const float a = (low[axis] - o[axis]) / d[axis], b = (high[axis] - o[axis]) / d[axis];
    near = std::max(near, std::min(a, b));
    far = std::min(far, std::max(a, b));
  }
  distance = near;
  return near <= far;
}

// Where it meets the nearest face, from whichever side.
bool enters(const Mesh& mesh, Vec3 origin, Vec3 direction, float& distance) {
  if (float box = 0; !enters(mesh.bounds, origin, direction, box)) return false;
  bool any = false;
  const auto triangle = [&](Vec3 a, Vec3 b, Vec3 c) {
    const Vec3 ab = b - a, ac = c - a, across = cross(direction, ac);
    const float volume = dot(ab, across);
    if (std::abs(volume) < 1e-12f) return;  // seen from its edge
    const Vec3 from = origin - a, aside = cross(from, ab);
    const float u = dot(from, across) / volume, v = dot(direction, aside) / volume, far = dot(ac, aside) / volume;
    if (u < 0 || v < 0 || u + v > 1 || far < 0 || (any && far >= distance)) return;
    distance = far;
    any = true;
  };
  for (const Mesh::Piece& piece : mesh.pieces) {
    const auto at = [&](int corner) { return mesh.points[std::size_t(piece.points[corner])]; };
    triangle(at(0), at(1), at(2));
    if (piece.count == 4) triangle(at(0), at(2), at(3));
  }
  return any;
}

}  // namespace

bool Collider::hitsPicture(Vec3 origin, Vec3 direction, float around, float& distance) const {
  constexpr float kDrawn = 0.8f;  // of its square; the corners are empty
  bool any = false;
  for (const ParticleSystem* system : object().allInChildren<ParticleSystem>()) {
    if (system->style.shape != ParticleStyle::kGlyph || liesFlat(system->style) || system->onCanvas()) continue;
    const float reach = system->style.size * system->scale / 2 * kDrawn + around;
    for (const ParticleSystem::Particle& p : system->particles()) {
      const Vec3 way = system->placeOf(p) - origin;
      const float far = dot(way, direction);
      if (dot(way, way) - far * far > reach * reach || (any && far >= distance)) continue;
      distance = far;
      any = true;
    }
  }
  return any;
}

bool Collider::isSeenAt(Vec2 screenPoint) const {
  const Camera* camera = app().mainCamera();
  if (!camera || !floating) return false;
  const Camera::Ray ray = camera->rayThrough(screenPoint);
  float distance = 0;
  return hitsPicture(ray.origin, ray.direction, 0, distance);
}

bool Collider::hit(Vec3 origin, Vec3 direction, float& distance) const {
  if (floating) return hitsPicture(origin, direction, *floating, distance);
  // In the object's own space, so that a turned box stays a box. Its lengths along the ray are the world's.
  const auto hits = [&](const Object& owner, const auto& shape, float& far) {
    const Vec3 from = owner.toLocal(origin), to = owner.toLocal(origin + direction);
    return enters(shape, from, to - from, far);
  };
  if (box) return hits(object(), *box, distance);
  bool any = false;
  for (const MeshRenderer* part : object().allInChildren<MeshRenderer>()) {
    float far = 0;
    if (!part->mesh || !part->visible || !part->object().active() || !hits(part->object(), *part->mesh, far)) continue;
    distance = any ? std::min(distance, far) : far;
    any = true;
  }
  return any;
}

void addCollidersUnder(App& app, Vec2 screenPoint, std::vector<Object*>& found) {
  const Camera* camera = app.mainCamera();
  if (!camera) return;
  const Camera::Ray ray = camera->rayThrough(screenPoint);
  std::vector<std::pair<float, Object*>> hits;
  app.each<Collider>([&](Collider& collider) {
    float distance = 0;
    if (collider.enabled() && !stageOf(collider.object()) && collider.hit(ray.origin, ray.direction, distance))
      hits.emplace_back(distance, &collider.object());
  });
  std::stable_sort(hits.begin(), hits.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  for (const auto& [distance, object] : hits) found.push_back(object);
}

// --- Camera

const Stage* stageOf(const Object& object) {
  if (!object.app().findComponent<Stage>()) return nullptr;
  return object.getInParents<Stage>();
}

Vec2 Camera::toScreen(Vec3 point) const {
  const Vec3 seen = object().turn().back(point - object().position() - shakeOffset());
  const float height = app().screenHeight(), scale = height / (2 * orthographicSize);
  return {App::kScreenWidth / 2 + seen.x * scale, height / 2 + seen.y * scale};
}

Camera::Ray Camera::rayThrough(Vec2 p) const {
  const float height = app().screenHeight(), scale = 2 * orthographicSize / height;
  const Turn turn = object().turn();
  const Vec3 aside = turn.x * ((p.x - App::kScreenWidth / 2) * scale) + turn.y * ((p.y - height / 2) * scale);
  return {object().position() + shakeOffset() + aside, turn.z};
}

void Camera::shake(Vec3 amount, double seconds) {
  shakeAmount_ = amount;
  shakeStart_ = app().clock.time;
  shakeEnd_ = shakeStart_ + seconds;
}

Vec3 Camera::shakeOffset() const {
  const double now = app().clock.time;
  if (now >= shakeEnd_) return {};
  const float left = float((shakeEnd_ - now) / (shakeEnd_ - shakeStart_)), t = float(now - shakeStart_);
  return shakeAmount_ * Vec3{std::sin(t * 71), std::sin(t * 83 + 1), std::sin(t * 59 + 2)} * (left * left);
}

}  // namespace runtime
