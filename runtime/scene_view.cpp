#include "runtime/scene_view.h"

#include <algorithm>

#include "runtime/particle_look.h"
#include "runtime/textures.h"

namespace runtime {

namespace {

// Light from above is cool, what the ground throws back is warm, and so is the sun. A white face that looks up shows as
// white when all three reach it.
constexpr Color kSky{0.60f, 0.64f, 0.70f}, kGround{0.42f, 0.38f, 0.35f}, kSun{0.50f, 0.45f, 0.37f};
constexpr Color kNight{0.62f, 0.8f, 1.3f, 1};  // the less light there is, the bluer it gets
// What flies higher above the ground casts no shadow: it would fall far off, on the sea even.
constexpr float kRoof = 3.5f;

// The material's colour of a group of faces, after its changes of hue and so on.
Color colorOf(const Material& m, int group) {
  Color c = m.color;
  if (std::size_t(group) < m.groupColors.size()) c = c * m.groupColors[std::size_t(group)];
  if (m.hue != 0) {  // turned about the axis of greys
    const float s = std::sin(m.hue * kRadians), k = std::cos(m.hue * kRadians), third = (1 - k) / 3,
                root = s * 0.57735f;
    c = {c.r * (k + third) + c.g * (third - root) + c.b * (third + root),
         c.r * (third + root) + c.g * (k + third) + c.b * (third - root),
         c.r * (third - root) + c.g * (third + root) + c.b * (k + third), c.a};
  }
  const float grey = 0.3f * c.r + 0.59f * c.g + 0.11f * c.b, colour = m.saturation * (1 - m.gray);
  auto channel = [&](float v) { return std::max(0.f, (grey + (v - grey) * colour) * m.brightness); };
  return {channel(c.r), channel(c.g), channel(c.b), c.a * m.opacity};
}

bool isOpaque(const Material& m) {
  float least = 1;
  for (const Color& c : m.groupColors) least = std::min(least, c.a);
  return m.opacity >= 1 && m.color.a >= 1 && least >= 1;
}

}  // namespace

SceneView::Map SceneView::mapOf(const Object& o) const {
  const Vec3 origin = o.position();
  return {o.toWorld({1, 0, 0}) - origin, o.toWorld({0, 1, 0}) - origin, o.toWorld({0, 0, 1}) - origin, origin};
}

Vec3 SceneView::toPicture(Vec3 world) const {
  const Vec3 seen = turn_.back(world - eye_);
  return {float(raster_.width()) / 2 + seen.x * scale_, float(raster_.height()) / 2 - seen.y * scale_, seen.z};
}

void SceneView::look(App& app, const Camera& camera) {
  turn_ = camera.object().turn();
  eye_ = camera.object().position() + camera.shakeOffset();
  scale_ = float(raster_.height()) / (2 * std::max(camera.orthographicSize, 1e-3f));
  const DirectionalLight *sun = nullptr, *any = nullptr;  // a stage without one has that of the scene
  app.each<DirectionalLight>([&](const DirectionalLight& light) {
    const Stage* where = staged_ ? light.object().getInParents<Stage>() : nullptr;
    if (!sun && where == stage_) sun = &light;
    if (!any && !where) any = &light;
  });
  if (!sun) sun = any;
  const Vec3 from = sun ? sun->from : Vec3{0.4f, 1, -0.5f};
  const float normal = sun ? sun->normalAmbient : 1;
  brightness_ =
      std::clamp(app.ambientLight / std::max(normal, 1e-3f), sun ? sun->darkest : 0.05f, sun ? sun->brightest : 2.f);
  towardsSun_ = unit(from);
  halfway_ = unit(towardsSun_ - turn_.z);
  sunlight_ = (sun ? sun->intensity : 1) * brightness_;
  const Vec3 centre = sun ? sun->shadowCentre : Vec3{};
  const float radius = sun ? sun->shadowRadius : 10;
  if (!(centre == shadowCentre_) || radius != shadowRadius_ || !(shadowSun_ == towardsSun_)) {
    shadowSun_ = towardsSun_;
    shadowCentre_ = centre;
    shadowRadius_ = radius;
    raster_.sunGrid.cover(centre, radius, towardsSun_, centre.y - radius);
    raster_.skyGrid.cover(centre, radius, {0, 1, 0}, centre.y - radius);
    casters_.clear();
  }
  lamps_.clear();
  each<PointLight>(app, [&](const PointLight& lamp) {
    if (lamp.enabled() && lamp.intensity > 0 && lamp.range > 0)
      lamps_.push_back({lamp.object().position(), lamp.color * lamp.intensity, lamp.range});
  });
}

// The part of a grid over which something lies.
Rect SceneView::covered(const HeightGrid& grid, const Mesh& mesh, const Map& map) {
  const Vec3 half = mesh.bounds.size() * 0.5f, at = grid.toGrid(map(mesh.bounds.centre())), origin = grid.toGrid({});
  Vec2 reach;
  for (const Vec3 side : {map.x * half.x, map.y * half.y, map.z * half.z}) {
    const Vec3 on = grid.toGrid(side) - origin;
    reach = reach + Vec2{std::abs(on.x), std::abs(on.y)};
  }
  return {at.x - reach.x, at.y - reach.y, 2 * reach.x, 2 * reach.y};
}

void SceneView::castShadows(App& app) {
  castersBefore_.swap(casters_);
  casters_.clear();
  each<MeshRenderer>(app, [&](const MeshRenderer& r) {
    if (!r.castsShadow || !r.visible || !r.enabled() || !r.mesh || r.material.opacity < 1) return;
    const Map map = mapOf(r.object());
    const Vec3 middle = map(r.mesh->bounds.centre()), half = r.mesh->bounds.size() * 0.5f;
    const float reachDown = std::abs(map.x.y * half.x) + std::abs(map.y.y * half.y) + std::abs(map.z.y * half.z);
    const bool flies = middle.y - reachDown > shadowCentre_.y + kRoof;
    casters_.push_back(
        {&r, r.mesh.get(), map, covered(raster_.sunGrid, *r.mesh, map), covered(raster_.skyGrid, *r.mesh, map), flies});
  });
  castAnew(raster_.sunGrid, &Caster::onSun);
  castAnew(raster_.skyGrid, &Caster::onSky);
}

// Only the part of the grid where something has come, gone or moved.
void SceneView::castAnew(HeightGrid& grid, Rect Caster::*covered) {
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  auto include = [&](const Caster& c) {
    const Rect& r = c.*covered;
    low = {std::min(low.x, r.x), std::min(low.y, r.y)};
    high = {std::max(high.x, r.x + r.width), std::max(high.y, r.y + r.height)};
  };
  for (std::size_t i = 0; i < std::max(casters_.size(), castersBefore_.size()); ++i) {
    const Caster* now = i < casters_.size() ? &casters_[i] : nullptr;
    const Caster* before = i < castersBefore_.size() ? &castersBefore_[i] : nullptr;
    if (now && before && now->model == before->model && now->mesh == before->mesh && now->map == before->map) continue;
    if (now) include(*now);
    if (before) include(*before);
  }
  if (low.x > high.x) return;
  grid.begin(low, high);
  for (const Caster& c : casters_) {
    const Rect& r = c.*covered;
    if (r.x > high.x || r.y > high.y || r.x + r.width < low.x || r.y + r.height < low.y) continue;
    if (c.flies) continue;
    grid_.clear();
    for (Vec3 p : c.mesh->points) grid_.push_back(grid.toGrid(c.map(p)));
    for (const Mesh::Piece& piece : c.mesh->pieces)
      for (int i = 2; i < piece.count; ++i)
        grid.add(grid_[std::size_t(piece.points[0])], grid_[std::size_t(piece.points[i - 1])],
                 grid_[std::size_t(piece.points[i])]);
  }
  grid.finish(&grid == &raster_.skyGrid ? 0.9f : 0);
}

SceneView::Light SceneView::lightOn(Vec3 normal, bool shiny) const {
  const float up = normal.y * 0.5f + 0.5f, towards = std::max(0.f, dot(normal, towardsSun_));
  const float gloss = shiny ? std::pow(std::max(0.f, dot(normal, halfway_)), 48.f) * 0.6f : 0;
  const Color hue = mix(kNight, Color{}, std::min(brightness_, 1.f));
  return {mix(kGround, kSky, up) * hue * brightness_, kSun * hue * (towards * sunlight_), gloss * sunlight_,
          -dot(normal, turn_.z)};
}

Color SceneView::pointLightOn(Vec3 place, Vec3 normal) const {
  Color sum{0, 0, 0, 0};
  for (const Lamp& lamp : lamps_) {
    const Vec3 way = lamp.place - place;
    const float distance = length(way), near = std::max(0.f, 1 - distance / lamp.range);
    const float facing = distance > 0 ? 0.4f + 0.6f * std::max(0.f, dot(way, normal) / distance) : 1;
    sum = sum + lamp.color * (near * near * facing);
  }
  return sum;
}

Raster::Corner SceneView::cornerOf(const MeshRenderer& r, const Map& map, Color color, const Mesh::Piece& piece, int i,
                                   std::size_t normal) const {
  const Mesh& mesh = *r.mesh;
  const Material& material = r.material;
  const auto index = std::size_t(piece.points[i]);
  const Vec3 at = mesh.points[index];
  const Light& light = lights_[normal];
  const Color own = mesh.pointColors.empty() ? color : color * mesh.pointColors[index];
  Raster::Corner corner{points_[index].place,
                        own * light.shade + material.emission,
                        own * light.sun + Color{1, 1, 1} * light.gloss,
                        points_[index].onSunGrid,
                        points_[index].onSkyGrid,
                        {}};
  if (!lamps_.empty()) corner.shade = corner.shade + own * pointLightOn(map(at), mesh.normals[normal]);
  // Lifted off the surface, so that it doesn't lie in its own shadow, nor in that of a wall that the sun shines on.
  corner.onSunGrid.z += 0.22f;
  corner.onSkyGrid.z += 0.05f;
  if (material.texture != Texture::kNone) {
    // Laid on from the axis that the face looks along most; it repeats every ten units.
    const Vec3 n = mesh.normals[std::size_t(piece.normals[0])];
    const float x = std::abs(n.x), y = std::abs(n.y), z = std::abs(n.z);
    const Vec2 flat = y >= x && y >= z ? Vec2{at.x, at.z} : x >= z ? Vec2{at.z, at.y} : Vec2{at.x, at.y};
    const Vec2 &scale = material.textureScale, &offset = material.textureOffset;
    corner.onPattern = Vec2{flat.x * scale.x / 10 + offset.x, flat.y * scale.y / 10 + offset.y} * Pattern::kSize;
  }
  return corner;
}

bool SceneView::isInPicture(const Mesh& mesh, const Map& map) const {
  const Vec3 middle = toPicture(map(mesh.bounds.centre())), half = mesh.bounds.size() * 0.5f;
  auto reach = [&](Vec3 way) {
    return scale_ * (std::abs(dot(map.x, way)) * half.x + std::abs(dot(map.y, way)) * half.y +
                     std::abs(dot(map.z, way)) * half.z);
  };
  const float aside = reach(turn_.x), up = reach(turn_.y);
  return middle.x + aside >= 0 && middle.y + up >= 0 && middle.x - aside <= float(raster_.width()) &&
         middle.y - up <= float(raster_.height());
}

void SceneView::drawMesh(const MeshRenderer& r, const Map& map) {
  const Mesh& mesh = *r.mesh;
  const Material& material = r.material;
  points_.clear();
  for (Vec3 p : mesh.points) {
    const Vec3 world = map(p);
    points_.push_back({toPicture(world), raster_.sunGrid.toGrid(world), raster_.skyGrid.toGrid(world)});
  }
  // A normal turns like its face even when the axes have different scales.
  const Vec3 nx = map.x * (1 / std::max(dot(map.x, map.x), 1e-12f)),
             ny = map.y * (1 / std::max(dot(map.y, map.y), 1e-12f)),
             nz = map.z * (1 / std::max(dot(map.z, map.z), 1e-12f));
  lights_.clear();
  for (Vec3 n : mesh.normals) lights_.push_back(lightOn(unit(nx * n.x + ny * n.y + nz * n.z), material.shiny));

  Raster::Look look{patternOf(material.texture), material.textureStrength, true, 0};
  int group = -1;
  Color color;
  Raster::Corner corners[4];
  for (std::size_t index = 0; index < mesh.pieces.size(); ++index) {
    const Mesh::Piece& piece = mesh.pieces[index];
    const Vec3 &a = points_[std::size_t(piece.points[0])].place, &b = points_[std::size_t(piece.points[1])].place,
               &c = points_[std::size_t(piece.points[2])].place,
               &d = points_[std::size_t(piece.points[piece.count - 1])].place;
    // The area as seen, doubled, from the diagonals or from two sides. Below 0 it is seen from behind.
    const Vec3& start = piece.count == 4 ? b : a;
    const Vec3& end = piece.count == 4 ? d : b;
    const float area =
        (piece.count == 4 ? 1 : -1) * ((c.x - a.x) * (end.y - start.y) - (end.x - start.x) * (c.y - a.y));
    if (area <= 0) continue;
    if (piece.group != group) color = colorOf(material, group = piece.group);
    if (color.a < 0.995f) {
      if (color.a > 0.002f) veils_.push_back({r.drawLayer, (a.z + c.z) / 2, Veil::kFace, &r, int(index)});
      continue;
    }
    // A face seen so much from the side that it is thinner than a pixel shows up as dots. It takes the light of the
    // corner that faces the viewer most, and so passes for a part of the neighbour.
    const float across = std::max(std::hypot(c.x - a.x, c.y - a.y), std::hypot(d.x - b.x, d.y - b.y));
    const int* frontal = nullptr;
    if (area < 1.5f * across)
      frontal = std::max_element(piece.normals, piece.normals + piece.count, [&](int n, int other) {
        return lights_[std::size_t(n)].facing < lights_[std::size_t(other)].facing;
      });
    for (int i = 0; i < piece.count; ++i)
      corners[i] = cornerOf(r, map, color, piece, i, std::size_t(frontal ? *frontal : piece.normals[i]));
    look.patch = patches_ + piece.patch;
    raster_.face({corners, std::size_t(piece.count)}, look);
  }
}

void SceneView::layPainter(Vec3 origin, Vec3 x, Vec3 y, float lift) {
  const Vec3 o = toPicture(origin), a = toPicture(origin + x) - o, b = toPicture(origin + y) - o;
  painter_.setPlace({{a.x, a.y}, {b.x, b.y}, {o.x, o.y}});
  const float area = a.x * b.y - a.y * b.x;
  Vec3 plane{0, 0, o.z};
  if (std::abs(area) > 1e-9f) {
    plane.x = (a.z * b.y - b.z * a.y) / area;
    plane.y = (b.z * a.x - a.z * b.x) / area;
    plane.z = o.z - plane.x * o.x - plane.y * o.y;
  }
  plane.z -= lift;
  painter_.depth = {plane, 1};
}

void SceneView::drawFace(const MeshRenderer& r, int index) {
  const Mesh& mesh = *r.mesh;
  const Mesh::Piece& piece = mesh.pieces[std::size_t(index)];
  const Map map = mapOf(r.object());
  Vec3 corner[4];
  for (int i = 0; i < piece.count; ++i) corner[i] = map(mesh.points[std::size_t(piece.points[i])]);
  const Vec3 x = corner[1] - corner[0], y = corner[2] - corner[0], normal = unit(cross(x, y));
  const Color own = colorOf(r.material, piece.group);
  const Light light = lightOn(normal, r.material.shiny);
  Color color = own * (light.shade + light.sun) + r.material.emission;
  if (!lamps_.empty()) color = color + own * pointLightOn(corner[0], normal);
  color = {std::min(color.r, 1.f), std::min(color.g, 1.f), std::min(color.b, 1.f), own.a};
  layPainter(corner[0], x, y, 0.01f);
  Vec2 flat[4] = {{0, 0}, {1, 0}, {0, 1}, {}};
  if (piece.count == 4) {  // the last corner in terms of the first two sides
    const Vec3 last = corner[3] - corner[0];
    const float xx = dot(x, x), xy = dot(x, y), yy = dot(y, y), whole = xx * yy - xy * xy;
    if (whole == 0) return;
    flat[3] = {(dot(last, x) * yy - dot(last, y) * xy) / whole, (dot(last, y) * xx - dot(last, x) * xy) / whole};
  }
  painter_.polygon({flat, std::size_t(piece.count)}, color);
}

namespace {

constexpr float kNoGround = -1e9f;

// Where a triangle lies under a point.
float heightUnder(Vec3 p, Vec3 a, Vec3 b, Vec3 c) {
  const float area = (b.x - a.x) * (c.z - a.z) - (c.x - a.x) * (b.z - a.z);
  if (std::abs(area) < 1e-9f) return kNoGround;
  const float shareB = ((p.x - a.x) * (c.z - a.z) - (c.x - a.x) * (p.z - a.z)) / area;
  const float shareC = ((b.x - a.x) * (p.z - a.z) - (p.x - a.x) * (b.z - a.z)) / area;
  if (shareB < 0 || shareC < 0 || shareB + shareC > 1) return kNoGround;
  const float height = a.y + (b.y - a.y) * shareB + (c.y - a.y) * shareC;
  return height <= p.y ? height : kNoGround;
}

}  // namespace

// The ground below a blob: the highest face under it, its own object and those above that left out.
void SceneView::drawBlob(App& app, const BlobShadow& blob) {
  const Vec3 from = blob.object().position();
  float ground = kNoGround;
  each<MeshRenderer>(app, [&](const MeshRenderer& r) {
    if (!r.mesh || !r.visible || !r.enabled() || r.object().layer == blob.ignoredLayer) return;
    for (const Object* o = &blob.object(); o; o = o->parent())
      if (o == &r.object()) return;
    const Bounds bounds = r.bounds();
    if (from.x < bounds.low.x || from.x > bounds.high.x || from.z < bounds.low.z || from.z > bounds.high.z ||
        bounds.low.y > from.y || bounds.high.y < ground)
      return;
    const Map map = mapOf(r.object());
    for (const Mesh::Piece& piece : r.mesh->pieces)
      for (int i = 2; i < piece.count; ++i)
        ground = std::max(ground, heightUnder(from, map(r.mesh->points[std::size_t(piece.points[0])]),
                                              map(r.mesh->points[std::size_t(piece.points[i - 1])]),
                                              map(r.mesh->points[std::size_t(piece.points[i])])));
  });
  if (ground == kNoGround) return;
  layPainter({from.x, ground, from.z}, {1, 0, 0}, {0, 0, 1}, 0.05f);
  const float r = blob.radius;
  painter_.shadow({-r, -r, 2 * r, 2 * r}, blob.square ? r * 0.1f : r, r * (blob.square ? 0.4f : 0.9f), blob.color);
}

void SceneView::drawParticle(const ParticleSystem& system, const ParticleSystem::Particle& p) {
  const ParticleLook look(system, p);
  if (!look.seen()) return;
  const Vec3 place = system.placeOf(p);
  if (liesFlat(system.style)) {
    const float turn = (p.angle + system.object().angles().y) * kRadians;
    layPainter(place, {std::cos(turn), 0, -std::sin(turn)}, {std::sin(turn), 0, std::cos(turn)}, 0.05f);
  } else {
    layPainter(place, turn_.x * std::cos(look.turn) + turn_.y * std::sin(look.turn),
               turn_.y * std::cos(look.turn) - turn_.x * std::sin(look.turn), 0.3f);
  }
  const Vec3 way = system.style.staysBehind ? p.velocity : system.object().turn() * p.velocity;
  look.draw(painter_, {dot(way, turn_.x), dot(way, turn_.y)});
}

// A number for everything that a mesh's faces follow from, but for the view and the shadows that fall on it.
std::uint64_t SceneView::stateOf(const MeshRenderer& r, const Map& map) {
  const Material& m = r.material;
  const float numbers[] = {m.opacity, m.gray, m.hue, m.saturation, m.brightness, m.textureStrength};
  const int choices[] = {int(m.texture), m.shiny, r.castsShadow, r.drawLayer};
  const void* things[] = {&r, r.mesh.get()};
  std::uint64_t state = hashOf(m.groupColors.data(), m.groupColors.size() * sizeof(Color));
  auto add = [&](const auto&... values) { ((state = hashOf(&values, sizeof values, state)), ...); };
  add(things, map, m.color, m.emission, numbers, choices, m.textureOffset, m.textureScale);
  return state;
}

std::uint64_t SceneView::stateOfView() const {
  std::uint64_t state = hashOf(&turn_, sizeof turn_);
  auto add = [&](const auto&... values) { ((state = hashOf(&values, sizeof values, state)), ...); };
  add(eye_, scale_, brightness_, sunlight_, towardsSun_, shadowCentre_, shadowRadius_);
  for (const Lamp& lamp : lamps_) add(lamp);
  return state;
}

bool SceneView::drawMeshes(App& app, std::uint64_t view, Time until) {
  castShadows(app);
  raster_.clearFaces();
  veils_.clear();
  patches_ = 0;
  std::vector<std::shared_ptr<const Mesh>>& now = drawn_;
  now.clear();
  for (const Seen& seen : seen_) now.push_back(seen.renderer->mesh);
  bool inTime = true;
  for (const auto& [renderer, map, own] : seen_) {
    const MeshRenderer& r = *renderer;
    if (!isInPicture(*r.mesh, map)) continue;
    // Mostly only a few things differ from the last time. What one can see through is a veil, and always comes anew.
    const Rect onSun = covered(raster_.sunGrid, *r.mesh, map), onSky = covered(raster_.skyGrid, *r.mesh, map);
    const auto shadows = [](const HeightGrid& grid, const Rect& part) {
      return grid.part({part.x, part.y}, {part.x + part.width, part.y + part.height}).version;
    };
    const std::uint64_t state[] = {view, own, shadows(raster_.sunGrid, onSun), shadows(raster_.skyGrid, onSky),
                                   std::uint64_t(patches_)};
    const bool opaque = isOpaque(r.material);
    if (!raster_.knowsThing(opaque ? hashOf(state, sizeof state) : 0)) {
      drawMesh(r, map);
      inTime = !opaque || until == Time::max() || Time::clock::now() < until;
    }
    patches_ += int(r.mesh->pieces.size());
    if (!inTime) break;
  }
  kept_.swap(now);
  faceVeils_ = veils_.size();
  return inTime;
}

bool SceneView::draw(App& app, const Camera* camera, const Stage* stage, Time until) {
  stage_ = stage;
  staged_ = app.findComponent<Stage>() != nullptr;
  if (!camera) {
    if (state_ || !raster_.hasFaces()) raster_.clearFaces();
    state_ = 0;
    return true;
  }
  look(app, *camera);
  // Most of the time only particles and widgets move.
  const std::uint64_t view = stateOfView();
  std::uint64_t state = view;
  seen_.clear();
  each<MeshRenderer>(app, [&](const MeshRenderer& r) {
    if (!r.mesh || !r.visible || !r.enabled()) return;
    const Map map = mapOf(r.object());
    const std::uint64_t own = stateOf(r, map);
    seen_.push_back({&r, map, own});
    state = hashOf(&own, sizeof own, state);
  });
  if (state |= 1; state != state_ || !raster_.hasFaces()) {
    state_ = drawMeshes(app, view, until) ? state : 0;
    if (!state_) return false;
  }
  veils_.resize(faceVeils_);
  each<BlobShadow>(app, [&](const BlobShadow& blob) {
    if (blob.enabled()) veils_.push_back({-1, toPicture(blob.object().position()).z, Veil::kBlob, &blob, 0});
  });
  each<ParticleSystem>(app, [&](const ParticleSystem& system) {
    if (!system.enabled() || system.onCanvas()) return;
    for (std::size_t i = 0; i < system.particles().size(); ++i)
      veils_.push_back({0, toPicture(system.placeOf(system.particles()[i])).z, Veil::kParticle, &system, int(i)});
  });
  sorted_ = veils_;
  std::sort(sorted_.begin(), sorted_.end(), [](const Veil& a, const Veil& b) {
    if (a.layer != b.layer) return a.layer < b.layer;
    if (a.distance != b.distance) return a.distance > b.distance;
    return a.index < b.index;
  });
  painter_.opacity = 1;
  painter_.clip = {};
  for (const Veil& veil : sorted_) switch (veil.kind) {
      case Veil::kFace:
        drawFace(static_cast<const MeshRenderer&>(*veil.what), veil.index);
        break;
      case Veil::kBlob:
        drawBlob(app, static_cast<const BlobShadow&>(*veil.what));
        break;
      case Veil::kParticle: {
        const auto& system = static_cast<const ParticleSystem&>(*veil.what);
        drawParticle(system, system.particles()[std::size_t(veil.index)]);
        break;
      }
    }
  painter_.depth = {};
  return true;
}

}  // namespace runtime
