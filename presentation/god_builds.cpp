// How pieces arrive that a god's power builds.
#include "presentation/build_effects.h"
#include "presentation/building_animation_controller.h"
#include "presentation/motion.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "presentation/speed.h"
#include "runtime/model.h"
#include "runtime/particles.h"

using namespace animation;

namespace {

constexpr Vec3 kOnGround{0, 0.1f, 0};

void turnTower(runtime::Object& piece, float rotation) {
  const Vec3 angles = piece.localAngles();
  piece.setLocalAngles({angles.x, rotation, angles.z});
}

// --- Out of the ground: three pushes, then a little jump

struct Growth {
  // Zero means no wait at all, so that the jump begins together with the last growth.
  double pushes[3];   // how long each takes, with the speed of the board
  double lastGrowth;  // seconds in which the third comes to full size
  runtime::Curve curve, lastCurve;
};

void grow(runtime::Object& piece, Vec3 end, Vec3 full, int push, const Growth& way) {
  // The third push leaves the height alone. The piece is still an eighth of a unit low, and the
  // jump that follows brings it to its place.
  if (push == 2) {
    tween::scale(piece, full, way.lastGrowth).curve(way.lastCurve);
    return;
  }
  // The first push ends a quarter of a unit low at half size, the second an eighth low at three
  // quarters. These sizes are shares of the full size, not of the one before.
  tween::localY(piece, end.y - (push == 0 ? 0.25f : 0.125f), 0.25 * buildingSpeed).curve(ease::inOutQuad);
  tween::scale(piece, full * (push == 0 ? 0.5f : 0.75f), 0.375).curve(way.curve);
}

runtime::Sequence jump(Ref<runtime::Object> piece, Vec3 end) {
  const double k = buildingSpeed;
  tween::localY(*piece, end.y + 1, 0.125 * k).curve(ease::outQuad);
  co_await seconds(0.125 * k);
  // The fall aims at the resting height itself, so the piece ends there however deep it stood
  // before the jump.
  tween::localY(*piece, end.y, 0.125 * k).curve(ease::inQuad);
  co_await seconds(0.125 * k);
}

// `source` is what it grows out of: it fades before the last push.
runtime::Sequence rise(Ref<runtime::Object> piece, Vec3 end, Vec3 full, Growth way, Ref<runtime::Object> source) {
  for (int push = 0; push < 3; ++push) {
    // A piece may have no source; null just skips the fading.
    if (push == 2 && source) letFade(*source);
    grow(*piece, end, full, push, way);
    // Only the waits follow the speed of the board, while the growing keeps its fixed seconds.
    // With other speeds the two drift apart, so check both when changing the times.
    if (way.pushes[push] > 0) co_await seconds(way.pushes[push] * buildingSpeed);
  }
  co_await jump(piece, end);
}

// Nothing of it is seen yet. Its full size.
Vec3 hide(runtime::Object& piece, Vec3 place, float rotation) {
  turnTower(piece, rotation);
  // The size is read before it is set to zero. The caller must keep the returned value, for
  // nothing else remembers it.
  const Vec3 full = piece.localScale();
  piece.setPosition(place);
  piece.setLocalScale(0);
  return full;
}

// --- Out of a heavenly body that comes down on the square

struct Reveal {
  const char *appears, *overlay;
};

// Only the mesh is shrunk; the piece itself keeps its scale. The returned size repeats the x scale
// on all three axes, so the mesh has to be scaled evenly.
Vec3 hideBody(runtime::Object& piece, Vec3 end, float rotation) {
  turnTower(piece, rotation);
  piece.setPosition(end);
  runtime::Object& body = meshChild(piece);
  const float size = body.localScale().x;
  body.setLocalScale(0);
  return {size, size, size};
}

runtime::Object& overScreen(std::string_view name) {
  const runtime::Object* panel = App::current().find("ControlPanel");
  // Without a control panel the picture is created with no parent.
  runtime::Object& overlay = App::current().createFrom(name, panel ? panel->parent() : nullptr);
  overlay.setLastSibling();
  return overlay;
}

runtime::Sequence reveal(Ref<runtime::Object> piece, Vec3 end, float rotation, Reveal look) {
  const Vec3 full = hideBody(*piece, end, rotation);
  const Daylight after(0.25);
  light(kDusk, 0.25);
  // Both pictures used here, the one of Atlas and the one of Selene, must carry an
  // AtlasUIController in their templates.
  overScreen(look.overlay).get<AtlasUIController>()->Init(end);
  effectOn(meshChild(*piece), look.appears);
  // The wait uses the picture's own constant, so the block appears at the moment the picture comes
  // down. Change the time there and both stay together.
  co_await seconds(AtlasUIController::kArrival);
  effectOn(meshChild(*piece), "AsteriaBurstParticleEffect");
  // The sequence doesn't wait for this last growth: whoever awaits it goes on while the block
  // still needs 0.25 s.
  tween::scale(meshChild(*piece), full, 0.25);
}

runtime::Sequence land(Ref<runtime::Object> piece, Vec3 end, double delay, float rotation, const char* burst) {
  // Hiding comes before the delay, so the block isn't seen on its square while it is still on its
  // way.
  const Vec3 full = hide(*piece, end, rotation);
  co_await seconds(delay);
  effectAt(burst, end).setLocalScale(1);
  touchGround();
  tween::scale(*piece, full, 0.3).curve(ease::outBounce);
  co_await seconds(0.3);
}

}  // namespace

// --- From above

runtime::Sequence BuildingAnimationController::SpawnBuilding(Object piece, Vec3 end, float rotation) {
  turnTower(*piece, rotation);
  co_await drop(piece, end, buildingSpeed);
}

runtime::Sequence BuildingAnimationController::SpawnTerpsichoreBuilding(Object piece, Vec3 end, float rotation) {
  turnTower(*piece, rotation);
  co_await drop(piece, end, buildingSpeed, "TerpsichoreBlockLandParticleSystem");
}

// White-hot and three times as high, it is forged into shape with three strokes.
runtime::Sequence BuildingAnimationController::SpawnHephaestusAbility(Object piece, Vec3 end, float rotation) {
  struct Stroke {
    float height;
    runtime::Color glow;
  };
  // Heights are multiples of the piece's own. It starts at 3 and the strokes bring it to 2, 1.5
  // and 1. The last must be 1 with a black glow, or the piece would stay stretched or shining.
  static constexpr Stroke kStrokes[] = {
      {2, {0.5f, 0.25f, 0, 1}}, {1.5f, {0.25f, 0.125f, 0.25f, 0.25f}}, {1, {0, 0, 0, 1}}};

  const double k = buildingSpeed;
  turnTower(*piece, rotation);
  piece->setLocalPosition(end + Vec3{0, 25, 0});
  // This has to be read before the stretching, because the strokes are measured by the true
  // height.
  const Vec3 full = piece->localScale();
  piece->setLocalScale({full.x, 3 * full.y, full.z});
  runtime::Material* material = nullptr;
  // A piece without a renderer is forged without glow. The pointer leads into the renderer and is
  // used again after waits, so the piece must last until the strokes are done.
  if (auto* body = meshChild(*piece).get<runtime::MeshRenderer>()) material = &body->material;
  if (material) material->emission = {1, 1, 1, 1};
  Lasting trail(effectOn(*piece, "HephaestusTrailParticleSystem"));
  Shadow shadow(*piece, "BlobSquareShadowProjector", 38.5f);
  tween::localY(*piece, end.y, 0.5 * k).curve(ease::inQuad);
  co_await seconds(0.5 * k);

  playEffect("event:/SFX/Creation/Hephestus");
  touchGround();
  shadow.land();
  trail.end();
  effectLeftBy(*piece, kBlockDust, kOnGround);
  co_await seconds(0.25);
  for (const Stroke& stroke : kStrokes) {
    tween::scaleY(*piece, stroke.height * full.y, 0.25).curve(ease::outBack);
    if (material) material->emission = stroke.glow;
    effectOn(*piece, "HephaestusHitParticleSystem");
    co_await seconds(0.25);
  }
}

// A star from the sky, which shines on after it has landed.
runtime::Sequence BuildingAnimationController::SpawnAsteriaAbility(Object piece, Vec3 end, float rotation) {
  const double k = buildingSpeed;
  App::current().createFrom("AsteriaStarfieldParticleEffect");
  turnTower(*piece, rotation);
  piece->setLocalPosition(end + Vec3{0, 25, 0});
  const Daylight after(0.5);
  light(kDusk, 0.25);
  Shadow glow(*piece, "AsteriaBlobLightProjector", 0);
  effectOn(meshChild(*piece), "AsteriaTrailParticleEffect");
  // The star takes a whole k to fall, twice as long as the piece of Hephaestus.
  tween::localY(*piece, end.y, k).curve(ease::inQuad);
  co_await seconds(k);

  glow.land();
  effectLeftBy(*piece, kBlockDust, kOnGround);
  effectOn(meshChild(*piece), "AsteriaBurstParticleEffect");
  tween::localY(*piece, end.y + 1, 0.25 * k).curve(ease::outQuad);
  co_await seconds(0.25 * k);
  // The light is hung on the mesh at the top of the hop and so comes down with the piece.
  effectOn(meshChild(*piece), "AsteriaPointLight");
  tween::localY(*piece, end.y, 0.25 * k).curve(ease::inQuad);
  // The descent needs half of this time; for the other half the piece rests before the sequence
  // ends.
  co_await seconds(0.5 * k);
}

// --- Out of the ground

runtime::Sequence BuildingAnimationController::SpawnDemeterAbility(Object piece, Vec3 end, float rotation) {
  const Vec3 full = hide(*piece, end - Vec3{0, 2, 0}, rotation);
  const Lasting corn(effectAt("DemeterParticleSystem", end));
  // With a speed of 1 the waits are 0.375, 0.375 and 0.125 s and the jump takes 0.25 s, 1.125 s in
  // all. The last growth starts at 0.75 s and lasts 0.375 s, so full size and landing meet.
  co_await rise(piece, end, full, {{0.375, 0.375, 0.125}, 0.375, ease::inOutBack, ease::inOutBack}, corn.effect);
  effectAt("DemeterBurstParticleSystem", end + kOnGround);
  effectAt(kBlockDust, end + kOnGround);
}

runtime::Sequence BuildingAnimationController::SpawnPoseidonAbility(Object piece, Vec3 end, float rotation) {
  const Vec3 full = hide(*piece, end - Vec3{0, 2, 0}, rotation);
  effectAt("PoseidonSpawnParticleSystem", end).setLocalAngles({0, App::current().random(0, 360), 0});
  co_await seconds(0.25);
  // The zero lets the piece jump out of the water while it still grows from three quarters to full
  // size.
  co_await rise(piece, end, full, {{0.375, 0.375, 0}, 0.375, ease::linear, ease::inOutBack}, nullptr);
  effectAt("PoseidonBurstParticleSystem", end).setLocalScale(1);
}

runtime::Sequence BuildingAnimationController::SpawnPrometheusAbility(Object piece, Vec3 end, float rotation) {
  const Vec3 full = hide(*piece, end - Vec3{0, 2, 0}, rotation);
  const Lasting fire(effectAt("PrometheusSpawnParticleSystem", end));
  co_await seconds(0.5);
  co_await rise(piece, end, full, {{0.375, 0.375, 0.125}, 0.375, ease::linear, ease::linear}, fire.effect);
  effectAt(kBlockDust, end + kOnGround);
  touchGround();
}

runtime::Sequence BuildingAnimationController::SpawnMorpheusAbility(Object piece, Vec3 end, float rotation) {
  // This one is hidden at its resting place, not two units below like the others that grow.
  const Vec3 full = hide(*piece, end, rotation);
  effectAt("MorpheusSandParticleSystem", end);
  // Wait and last growth are both 0.625, so at a speed of 1 the block is complete before it jumps.
  co_await rise(piece, end, full, {{0.375, 0.375, 0.625}, 0.625, ease::linear, ease::linear}, nullptr);
  co_await seconds(0.25);
}

// --- Thrown

runtime::Sequence BuildingAnimationController::SpawnHeraclesLandAbility(Object piece, Vec3 end, float initialDelay,
                                                                        float rotation) {
  co_await land(piece, end, initialDelay, rotation, "HeraclesLandParticleSystem");
}
runtime::Sequence BuildingAnimationController::SpawnPolyphemusLandAbility(Object piece, Vec3 end, float initialDelay,
                                                                          float rotation) {
  co_await land(piece, end, initialDelay, rotation, "PolyphemusLandParticleSystem");
}

// --- Out of light and fire

runtime::Sequence BuildingAnimationController::SpawnAtlasAbility(Object piece, Vec3 end, float rotation) {
  co_await reveal(piece, end, rotation, {"AtlasSpawnParticleSystem", "AtlasUIPrefab"});
}
runtime::Sequence BuildingAnimationController::SpawnSeleneAbility(Object piece, Vec3 end, float rotation) {
  co_await reveal(piece, end, rotation, {"SeleneSpawnParticleSystem", "SeleneUIPrefab"});
}

runtime::Sequence BuildingAnimationController::SpawnHestiaAbility(Object piece, Vec3 end, float rotation) {
  const Vec3 full = hideBody(*piece, end, rotation);
  effectOn(meshChild(*piece), "HestiaSpawnParticleSystem");
  co_await seconds(0.9);
  effectOn(meshChild(*piece), "HestiaBurstParticleEffect");
  tween::scale(meshChild(*piece), full, 0.125);
  // The growth takes the first 0.125 s of this; the rest is a pause with the block complete.
  co_await seconds(0.4);
}

// His worker floats while lightning puts the block below it.
runtime::Sequence BuildingAnimationController::SpawnZeusAbility(Object pawn, Object block, Vec3 endPawn, Vec3 endBlock,
                                                                float rotation) {
  const Vec3 full = hideBody(*block, endBlock, rotation);
  // `endPawn` is where he stands once the block is there. He is half a unit above it after 0.75 s,
  // before the block appears at 0.9 s, so it doesn't grow through him.
  tween::move(*pawn, endPawn + Vec3{0, 0.5f, 0}, 0.75).curve(ease::inOutQuad);
  Daylight after(0.4);
  light(kDusk, 0.5);
  // The cloud stands over the block's square, but its height is reckoned from the worker, to keep
  // it above his head.
  const float overHead = apex(endPawn, endPawn, 2.6f) + 0.8f;
  Lasting cloud(effectAt("ZeusSpawnParticleSystem", {endBlock.x, overHead, endBlock.z}));
  co_await seconds(0.9);

  effectAt("ZeusBurstParticleEffect", endBlock + Vec3{0, 1, 0});
  light(5, 0.1);
  cloud.end();
  tween::scale(meshChild(*block), full, 0.125);
  co_await seconds(0.2);
  after.dawn();
  // Only now, with the block at full size, does he settle the last half unit onto it.
  tween::move(*pawn, endPawn, 0.5).curve(ease::inOutQuad);
  co_await seconds(0.5);
}

runtime::Sequence BuildingAnimationController::SpawnChronosAbility(Vec3 end, int step) {
  overScreen("ChronosUIPrefab").get<ChronosUIController>()->Init(end, step);
  // The clock turns and rests until 1.4 s and is gone at 1.65 s, so the burst comes while it
  // shrinks. The two run side by side, and a change to the clock's times has to be matched here.
  co_await seconds(1.5);
  effectAt("AsteriaBurstParticleEffect", end);
}

// --- By a worker's own hands

runtime::Sequence BuildingAnimationController::SpawnAchillesAbility(Object pawn, Vec3 end, Object piece,
                                                                    float rotation) {
  // The worker's place is kept before he rises, to bring him back to the same height.
  const Vec3 full = hide(*piece, end, rotation), home = pawn->position();
  const float facing = face(*pawn, home, end, 0.25 * buildingSpeed).y;
  Shadow shadow(*pawn);
  tween::y(*pawn, end.y, 0.25).curve(ease::outQuad);
  co_await seconds(0.25);
  effectOn(meshChild(*pawn), "AchillesSwordParticleSystem").setAngles({0, facing, 0});
  co_await seconds(0.25);
  effectAt("AchillesSpawnParticleSystem", end);
  // The block needs 0.5 s, and so do the two waits that follow. It is complete just as the worker
  // is down again.
  tween::scale(*piece, full, 0.5);
  co_await seconds(0.25);
  tween::y(*pawn, home.y, 0.25).curve(ease::inQuad);
  co_await seconds(0.25);
  leaveDust(*pawn);
}

// The block under a worker goes.
runtime::Sequence BuildingAnimationController::SpawnMedeaAbility(Object pawn, Object toDestroy, Vec3 end) {
  effectAt("MedeaDestroyParticleSystem", end);
  // There may be no block to take away; the jump is played all the same.
  if (toDestroy) toDestroy->destroy();
  tween::y(*pawn, pawn->position().y + 3, 0.25).curve(ease::outQuad);
  Shadow shadow(*pawn);
  co_await seconds(0.25);
  // The worker goes from the top of his jump to `end` in one move, which covers both the jump and
  // the height lost with the block.
  tween::move(*pawn, end, 0.5).curve(ease::inQuad);
  co_await seconds(0.5);
  leaveDust(*pawn);
}

// When the dome has landed that completes a tower.
runtime::Sequence BuildingAnimationController::SpawnDionysusAbility(Vec3 end) {
  // A plainly dropped piece touches the ground after half of buildingSpeed, so this must start
  // together with the dome's fall for the burst to meet the landing.
  co_await seconds(0.5 * buildingSpeed);
  effectAt("DionysusBurstParticleSystem", end);
}
