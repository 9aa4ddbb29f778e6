#include "presentation/underworld.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/scenery.h"
#include "runtime/model.h"
#include "runtime/noise.h"

using namespace animation;
using runtime::Color;
using runtime::Material;

namespace {

Material lava() {
  Material m;
  m.name = "Hades_Lava";
  m.color = Color::hex(0xE8622A);
  m.texture = runtime::Texture::kLava;
  m.textureStrength = 0.5f;
  return m;
}

Material nightRock() {
  Material m;
  m.name = "Cliff_v001_Hades";
  m.color = Color::hex(0x5A4658);
  m.groupColors = {{0.7f, 0.68f, 0.72f, 1}, {0.95f, 0.95f, 0.95f, 1}, {1.25f, 1.15f, 1.2f, 1}};
  m.texture = runtime::Texture::kStone;
  m.textureScale = {2, 2};
  return m;
}

runtime::MeshRenderer* sceneryCalled(const char* name) {
  const runtime::Object* found = App::current().find(name);
  return found ? found->getInChildren<runtime::MeshRenderer>() : nullptr;
}

// Whenever the lava moves, much of the picture is drawn anew. So it moves in steps too small to be seen: of half a
// pixel at most. The glow of the rock changes in the same frames.
float slowTime() {
  constexpr double kSteps = 7.5;  // a second
  return float(std::floor(App::current().clock.time * kSteps) / kSteps);
}

// A point of the lava that is seen now: in the picture, above the players' frames, and not behind the island.
std::optional<Vec3> lavaInView() {
  constexpr float kLava = -3, kRim = 3.6f, kIsland = 13.5f;
  App& app = App::current();
  const runtime::Camera* camera = app.mainCamera();
  for (int tries = 0; camera && tries < 20; ++tries) {
    const float x = app.random(0.03f, 0.97f), y = app.random(0.35f, 0.95f);
    const auto ray = camera->rayThrough({x * App::kScreenWidth, y * app.screenHeight()});
    const auto at = [&](float height) {
      return ray.origin + ray.direction * ((height - ray.origin.y) / ray.direction.y);
    };
    const Vec3 lava = at(kLava), rim = at(kRim);
    if (std::hypot(lava.x, lava.z) > kIsland && std::hypot(rim.x, rim.z) > kIsland) return lava;
  }
  return {};
}

}  // namespace

void PawnAnimationController::SetupHadesWorld() {
  App& app = App::current();
  if (auto* extras = app.findComponent<BoardExtras>()) extras->object().setActive(false);
  if (runtime::Object* snow = app.find("Snow")) snow->setActive(false);
  if (auto* sea = sceneryCalled("Sea")) {
    sea->mesh = runtime::Mesh::plane({10, 10});  // the water's has its own blues
    sea->material = lava();
    sea->object().add<HadesLavaTextureAnimator>();
  }
  for (const char* name : {"TableBoard", "InnerWalls", "Cliff", "OuterWall1", "OuterWall2"})
    if (auto* rock = sceneryCalled(name)) rock->material = nightRock();
  if (auto* cliff = sceneryCalled("Cliff")) cliff->object().add<HadesCliffTextureAnimator>();
  app.createFrom("HadesIslandPrefab", app.find("Board"));
  if (runtime::Camera* camera = app.mainCamera()) {
    camera->background = {1, 0.9607f, 0.4627f, 1};
    camera->backgroundTop.reset();
  }
}

void PawnAnimationController::PlayHadesLavaBurstAnimation() {
  if (const auto place = lavaInView()) effectAt("HadesLavaBurstParticleEffect", *place);
}

void HadesLavaTextureAnimator::frameStep() {
  auto* seen = object().get<runtime::MeshRenderer>();
  if (!seen) return;
  const float t = slowTime();
  seen->material.textureOffset = {xOffset, yOffset + t * speedOffset};
  seen->material.textureScale = {textureScale, textureScale * (waveAdd + amplitude * std::sin(t * speedScale))};
}

void HadesCliffTextureAnimator::frameStep() {
  const float glow = std::max(0.f, 2.5f * runtime::noise(0, slowTime() * speedEmission) - 1);
  if (auto* seen = object().get<runtime::MeshRenderer>())
    seen->material.emission = {197 * glow / 255, 83 * glow / 255, 29 * glow / 255, 1};
}
