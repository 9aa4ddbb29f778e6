#include "scenes/island_parts.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <tuple>

#include "runtime/app.h"
#include "runtime/noise.h"
#include "scenes/clay.h"
#include "scenes/look.h"

namespace scenes {

using namespace runtime;

MeshRenderer& addPart(Object& parent, std::shared_ptr<const Mesh> mesh, Material material, Vec3 place, float scale,
                      float yaw) {
  Object& o = parent.app().create("part", &parent);
  o.setLocalPosition(place);
  o.setLocalScale(scale);
  o.setLocalAngles({0, yaw, 0});
  auto& model = o.add<MeshRenderer>();
  model.mesh = std::move(mesh);
  model.material = std::move(material);
  return model;
}

namespace {

std::shared_ptr<const Mesh> makeRock(const std::vector<RockRing>& rings, int seed, int sides) {
  auto mesh = std::make_shared<Mesh>();
  for (std::size_t r = 0; r < rings.size(); ++r)
    for (int s = 0; s < sides; ++s) {
      const float angle = 2 * std::numbers::pi_v<float> * float(s) / sides;
      const float wave = 0.5f * std::sin(angle * 3 + float(seed)) + 0.3f * std::sin(angle * 5 + 2 * float(seed));
      const float out = rings[r].radius + rings[r].rough * (wave + 1.6f * chanceAt(s + seed, int(r)) - 0.8f);
      const float bump = rings[r].rough * 0.8f * (chanceAt(s, int(r) + seed) - 0.5f);
      mesh->points.push_back({out * std::cos(angle), rings[r].height + bump, out * std::sin(angle)});
      // Below, rock has the light that comes back from the clouds.
      const float below = std::clamp(-rings[r].height / 5, 0.f, 1.f);
      const Vec3 p = mesh->points.back();  // grass changes softly
      const float v =
          0.94f + 0.1f * (rings[r].group == 0 ? noise(0.7f * p.x + float(seed), 0.7f * p.z) : chanceAt(s, int(r) + 80));
      mesh->pointColors.push_back(mix(Color{v, v, v}, Color{1.25f * v, 1.42f * v, 1.7f * v}, below));
    }
  for (std::size_t r = 0; r + 1 < rings.size(); ++r)
    for (int s = 0; s < sides; ++s) {
      const int a = int(r) * sides + s, b = int(r) * sides + (s + 1) % sides;
      if (rings[r].radius > 0) mesh->faces.push_back({{a, b, a + sides}, {}, rings[r].group});
      if (rings[r + 1].radius > 0) mesh->faces.push_back({{b, b + sides, a + sides}, {}, rings[r].group});
    }
  mesh->roundBelow = 24;
  mesh->finish();
  return mesh;
}

}  // namespace

// Each rock and column is made once: the same ones are there at every visit.
std::shared_ptr<const Mesh> roughMesh(const std::vector<RockRing>& rings, int seed, int sides) {
  static std::map<std::tuple<std::vector<RockRing>, int, int>, std::shared_ptr<const Mesh>> made;
  auto& mesh = made[{rings, seed, sides}];
  if (!mesh) mesh = makeRock(rings, seed, sides);
  return mesh;
}

Material plain(Color color) {
  Material m;
  m.color = color;
  m.texture = Texture::kStone;
  m.textureStrength = 0.035f;
  m.textureScale = {3, 3};
  return m;
}

void addTower(Object& stage, Vec3 foot, int levels, bool dome, float scale, float yaw) {
  const Piece pieces[] = {Piece::kBase, Piece::kMiddle, Piece::kTop, Piece::kDome};
  for (int i = 0; i < levels + dome; ++i) {
    const Piece piece = i == levels ? Piece::kDome : pieces[i];
    addPart(stage, pieceMesh(piece), pieceMaterial(piece), foot, scale, yaw);
    foot.y += pieceHeight(piece) * kStacked * scale;
  }
}

void addPlant(Object& stage, Scenery kind, Vec3 foot, float scale, int variant) {
  addPart(stage, sceneryMesh(kind, variant), sceneryMaterial(kind), foot, scale, 40.f * float(variant));
}

std::shared_ptr<const Mesh> column(float radius, float height) {
  static std::map<std::pair<float, float>, std::shared_ptr<const Mesh>> made;
  auto& mesh = made[{radius, height}];
  if (!mesh)
    mesh = Mesh::turned({{radius * 1.3f, 0},
                         {radius * 1.3f, 0.06f},
                         {radius, 0.1f},
                         {radius * 0.85f, height - 0.1f},
                         {radius * 1.25f, height - 0.05f},
                         {radius * 1.25f, height}},
                        12);
  return mesh;
}

namespace {

// Rows of tiles run down both sides from the ridge; in front and behind there is a gable.
std::shared_ptr<const Mesh> makeRoof() {
  constexpr int kRows = 20;
  constexpr float kWide = 1.45f, kLong = 1.95f, kHigh = 0.75f;
  auto roof = std::make_shared<Mesh>();
  for (int i = 0; i <= kRows; ++i) {
    const float z = mix(-kLong, kLong, float(i) / kRows), up = i % 2 ? 0.08f : 0;
    roof->points.insert(roof->points.end(), {{-kWide, up, z}, {0, kHigh + up, z}, {kWide, up, z}});
  }
  for (int a = 0; a < 3 * kRows; a += 3) {
    roof->faces.push_back({{a, a + 3, a + 4, a + 1}, {}, 0});
    roof->faces.push_back({{a + 2, a + 1, a + 4, a + 5}, {}, 0});
  }
  roof->faces.push_back({{0, 1, 2}, {}, 1});
  roof->faces.push_back({{3 * kRows, 3 * kRows + 2, 3 * kRows + 1}, {}, 1});
  roof->roundBelow = 20;
  roof->finish();
  return roof;
}

}  // namespace

void addTemple(Object& stage, Vec3 foot, float scale, float yaw) {
  Object& temple = stage.app().create("Temple", &stage);
  temple.setLocalPosition(foot);
  temple.setLocalScale(scale);
  temple.setLocalAngles({0, yaw, 0});
  const Material marble = plain(color::kMarble);
  addPart(temple, Mesh::bevelledBox({3.2f, 0.2f, 4.2f}, 0.05f, {0, 0.1f, 0}), marble, {});
  addPart(temple, Mesh::bevelledBox({2.8f, 0.2f, 3.8f}, 0.05f, {0, 0.3f, 0}), marble, {});
  addPart(temple, Mesh::box({1.5f, 1.5f, 2.5f}, {0, 1.15f, 0}), plain(color::kStone), {});
  const auto pillar = column(0.14f, 1.5f);
  for (const float z : {-1.6f, -0.8f, 0.f, 0.8f, 1.6f})
    for (const float x : {-1.1f, -0.37f, 0.37f, 1.1f})
      if (std::abs(x) > 1 || std::abs(z) > 1.5f) addPart(temple, pillar, marble, {x, 0.4f, z});
  addPart(temple, Mesh::bevelledBox({2.7f, 0.25f, 3.7f}, 0.04f, {0, 2.02f, 0}), marble, {});
  static const auto roof = makeRoof();
  Material tiles = plain({});
  tiles.groupColors = {color::kTerracotta, color::kMarble};
  addPart(temple, roof, tiles, {0, 2.14f, 0});
}

// A column with a fire on it.
void addLantern(Object& stage, Vec3 foot, bool burns) {
  static const auto flame =
      Clay().ball({0, 0.16f, 0}, {0.17f, 0.2f, 0.17f}).ball({0, 0.4f, 0}, {0.07f, 0.2f, 0.07f}).mesh(0.04f);
  Material fire;
  fire.name = "Fire";
  fire.color = Color::hex(0xE2602A);
  fire.emission = {0.9f, 0.36f, 0.06f, 0};
  addPart(stage, column(0.16f, 1.1f), plain(color::kMarble), foot);
  if (burns) addPart(stage, flame, fire, foot + Vec3{0, 1.1f, 0});
}

}  // namespace scenes
