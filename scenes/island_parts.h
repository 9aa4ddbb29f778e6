// What islands are made of: rough rock, towers of the game's own blocks, temples, trees.
#pragma once

#include <memory>
#include <vector>

#include "runtime/model.h"
#include "scenes/board_look.h"

namespace scenes {

runtime::MeshRenderer& addPart(runtime::Object& parent, std::shared_ptr<const runtime::Mesh>, runtime::Material,
                               runtime::Vec3 place, float scale = 1, float yaw = 0);

struct RockRing {
  float radius, height, rough;
  int group;  // of the faces up to the next ring
  auto operator<=>(const RockRing&) const = default;
};
// Rings around an axis, uneven like rock. The first and the last may be a point.
std::shared_ptr<const runtime::Mesh> roughMesh(const std::vector<RockRing>&, int seed, int sides = 28);

runtime::Material plain(runtime::Color);  // smooth stone
std::shared_ptr<const runtime::Mesh> column(float radius, float height);
void addTower(runtime::Object& stage, runtime::Vec3 foot, int levels, bool dome, float scale, float yaw = 0);
void addTemple(runtime::Object& stage, runtime::Vec3 foot, float scale, float yaw);
void addPlant(runtime::Object& stage, Scenery, runtime::Vec3 foot, float scale, int variant = 0);
void addLantern(runtime::Object& stage, runtime::Vec3 foot, bool burns = true);  // a column for a fire

}  // namespace scenes
