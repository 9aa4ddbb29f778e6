#include "scenes/stones.h"

#include <cmath>

#include "runtime/app.h"
#include "runtime/model.h"
#include "scenes/board_look.h"
#include "scenes/island_parts.h"
#include "scenes/look.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr Color kGrass = Color::hex(0x93BA68), kSand = Color::hex(0xE6D6A8), kRock = Color::hex(0xD6BF94);

Material ground() {
  Material m;
  m.groupColors = {kGrass, kSand, kRock};
  m.texture = Texture::kStone;
  m.textureStrength = 0.07f;
  m.textureScale = {2, 2};
  return m;
}

// A rock that floats: grass on top, then rugged down to a point, with a few lumps that have come off.
void addRock(Object& stage, Vec3 place, float r, float depth, int seed) {
  Material rock = ground();
  rock.emission = {0.05f, 0.06f, 0.07f, 0};
  const float d = -depth;
  addPart(stage,
          roughMesh({{0, 0.03f * r, 0, 0},
                     {0.6f * r, 0.02f * r, 0, 0},
                     {0.93f * r, 0, 0.02f * r, 0},
                     {r, -0.2f, 0.04f * r, 1},
                     {0.98f * r, 0.12f * d, 0.06f * r, 2},
                     {0.9f * r, 0.25f * d, 0.1f * r, 2},
                     {0.74f * r, 0.42f * d, 0.13f * r, 2},
                     {0.52f * r, 0.6f * d, 0.13f * r, 2},
                     {0.32f * r, 0.77f * d, 0.1f * r, 2},
                     {0.13f * r, 0.92f * d, 0.05f * r, 2},
                     {0, d, 0, 2}},
                    seed),
          rock, place)
      .castsShadow = false;
  for (int i = 0; i < 4; ++i) {
    const float size = r * (0.05f + 0.07f * chanceAt(i, seed)), angle = 1.9f * float(i) + float(seed);
    const Vec3 at{0.62f * r * std::cos(angle), d * (0.6f + 0.26f * chanceAt(seed, i)), 0.62f * r * std::sin(angle)};
    addPart(stage,
            roughMesh({{0, size, 0, 2},
                       {size, 0.4f * size, 0.3f * size, 2},
                       {0.9f * size, -0.4f * size, 0.3f * size, 2},
                       {0, -1.2f * size, 0, 2}},
                      i, 9),
            rock, place + at)
        .castsShadow = false;
  }
}

void addWorker(Object& stage, Vec3 foot, int player, float scale, float yaw = 0) {
  foot.y += kWorkerHeight / 2 * scale;
  addPart(stage, workerMesh(1, player == 1), workerMaterial(color::kPlayers[player]), foot, scale, yaw);
}

// Two people at one board.
void addLocal(Object& stage) {
  addRock(stage, {0, 0, 0}, 4.5f, 5, 1);
  constexpr float size = 0.72f, step = kSquare * size;
  addPart(stage, Mesh::bevelledBox({3 * step + 0.5f, 0.3f, 3 * step + 0.5f}, 0.06f), plain(color::kMarble),
          {0, 0.2f, 0})
      .castsShadow = false;
  const auto tile = Mesh::bevelledBox({step - 0.06f, 0.1f, step - 0.06f}, 0.03f);
  for (int x = -1; x <= 1; ++x)
    for (int z = -1; z <= 1; ++z) {
      Material grass = plain((x + z) % 2 ? Color::hex(0x84AC60) : Color::hex(0x769E54));
      grass.texture = Texture::kGrass;
      addPart(stage, tile, grass, {float(x) * step, 0.36f, float(z) * step}).castsShadow = false;
    }
  constexpr float ground = 0.41f;
  auto square = [&](int x, int z) { return Vec3{float(x) * step, ground, float(z) * step}; };
  addTower(stage, square(-1, 1), 3, true, size);
  addTower(stage, square(0, 0), 2, false, size);
  addTower(stage, square(1, 1), 1, false, size);
  addTower(stage, square(-1, -1), 1, false, size);
  addWorker(stage, square(0, 0) + Vec3{0, 1.65f * kStacked * size, 0}, 0, size);
  addWorker(stage, square(1, -1), 1, size);
  addPlant(stage, Scenery::kCypress, {-3.6f, 0, 1.2f}, 0.8f);
  addPlant(stage, Scenery::kOlive, {3.6f, 0, -0.8f}, 0.7f, 1);
}

// Two islands, and a way of light from one to the other.
void addOnline(Object& stage) {
  const Vec3 left{-2.45f, 0.6f, 1.4f}, right{2.45f, -0.6f, -1.4f};
  addRock(stage, left, 2.05f, 4, 2);
  addRock(stage, right, 2.05f, 4, 5);
  addTower(stage, left + Vec3{-0.5f, 0.05f, 0.2f}, 3, false, 0.72f, 20);
  addTower(stage, left + Vec3{0.1f, 0.05f, -1.3f}, 1, false, 0.45f, 50);
  addWorker(stage, left + Vec3{-0.5f, 0.05f + 2.25f * kStacked * 0.72f, 0.2f}, 0, 0.85f);
  addPlant(stage, Scenery::kCypress, left + Vec3{-1.5f, 0, -0.9f}, 0.7f);
  addTower(stage, right + Vec3{0.5f, 0.05f, 0}, 2, false, 0.72f, -15);
  addWorker(stage, right + Vec3{0.5f, 0.05f + 1.65f * kStacked * 0.72f, 0}, 1, 0.85f, 90);
  addPlant(stage, Scenery::kOlive, right + Vec3{0.9f, 0, -1.5f}, 0.6f, 1);
  // A bridge: blocks along an arc, with a low wall on either side.
  const Vec3 from = left + Vec3{1.35f, 0, -0.75f}, along = right + Vec3{-1.35f, 0, 0.75f} - from;
  const float length = std::hypot(along.x, along.z), yaw = std::atan2(along.x, along.z) / kRadians;
  constexpr int blocks = 13;
  auto height = [&](float t) { return along.y * t + 2.4f * t * (1 - t); };
  for (int i = 0; i < blocks; ++i) {
    const float t = (float(i) + 0.5f) / blocks, step = length / blocks;
    const float rise = height(t + 0.5f / blocks) - height(t - 0.5f / blocks);
    Object& block = stage.app().create("Block", &stage);
    block.setLocalPosition(from + Vec3{along.x * t, height(t), along.z * t});
    block.setLocalAngles({-std::atan2(rise, step) / kRadians, yaw, 0});
    const float reach = std::hypot(rise, step) + 0.03f;
    addPart(block, Mesh::box({0.95f, 0.34f, reach}), plain(color::kMarble), {});
    for (const float side : {-0.5f, 0.5f})
      addPart(block, Mesh::box({0.16f, 0.62f, reach}), plain(color::kMarble), {side, 0.06f, 0});
  }
}

// A long road up to a temple.
void addOdyssey(Object& stage) {
  addRock(stage, {0, 0, 0}, 4.3f, 5, 9);
  const Vec3 top{0.5f, 0, 0.9f};
  addPart(stage,
          roughMesh({{0, 2.6f, 0, 0},
                     {1.2f, 2.6f, 0.02f, 0},
                     {1.45f, 2.5f, 0.1f, 2},
                     {1.75f, 1.75f, 0.2f, 0},
                     {2.1f, 1.65f, 0.15f, 2},
                     {2.4f, 0.85f, 0.2f, 0},
                     {2.75f, 0.75f, 0.15f, 2},
                     {3, 0, 0.1f, 0}},
                    4),
          ground(), top);
  addTemple(stage, top + Vec3{0, 2.6f, 0}, 0.6f, 60);
  // Steps wind up around the hill.
  constexpr int steps = 44;
  const auto slab = Mesh::bevelledBox({0.62f, 0.6f, 0.36f}, 0.03f);
  for (int i = 0; i < steps; ++i) {
    const float t = float(i) / (steps - 1), angle = 5.6f - 5.9f * t, r = mix(3.05f, 1.5f, t), y = 2.62f * t;
    Object& step = stage.app().create("Step", &stage);
    step.setLocalPosition(top + Vec3{r * std::cos(angle), y - 0.2f, r * std::sin(angle)});
    step.setLocalAngles({0, -angle / kRadians, 0});
    addPart(step, slab, plain(color::kMarble), {});
  }
  addPlant(stage, Scenery::kCypress, {-3, 0, 0.6f}, 0.9f);
  addPlant(stage, Scenery::kCypress, {-3.4f, 0, -0.4f}, 0.7f, 1);
  addPlant(stage, Scenery::kOlive, {2.4f, 0, -2.6f}, 0.7f, 1);
  const Vec3 harbour{-3.4f, -2, -4.2f};
  addPart(stage, sceneryMesh(Scenery::kBoat, 1), sceneryMaterial(Scenery::kBoat), harbour, 0.95f, 150);
  addPart(stage, sceneryMesh(Scenery::kCloud, 1), sceneryMaterial(Scenery::kCloud), harbour + Vec3{0, -0.25f, 0}, 0.62f,
          60);
}

}  // namespace

void addStone(Object& stage, Stone stone) {
  if (stone == Stone::kOnline) addOnline(stage);
  if (stone == Stone::kLocal) addLocal(stage);
  if (stone == Stone::kOdyssey) addOdyssey(stage);
}

}  // namespace scenes
