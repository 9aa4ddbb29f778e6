#include "scenes/effects.h"

#include <string>

#include "presentation/afflictions.h"
#include "presentation/power_marks.h"
#include "presentation/toggle_material.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "scenes/particle_presets.h"

namespace scenes {

using namespace runtime;
using namespace preset;

namespace {

struct Effect {
  const char* name;
  Style style;
  Color color;
  double lasts = kShot;
  const char* tag = "";
  Color endColor{1, 1, 1, 0};
  void (*more)(Object&) = nullptr;  // what it needs besides
};
template <class T>
void with(Object& o) {
  o.add<T>();
}

const Effect kEffects[] = {
    // Shared
    {"PawnMoveStartParticleSystem", puff(0.7f), kStone},
    {"PawnMoveEndParticleSystem", puff(0.7f), kStone},
    {"BaseMoveEndParticleSystem", puff(1.2f), kWhite},
    {"GrayExplodeParticleSystem", shards(), kStone},
    {"PawnVictoryParticleSystem", column(), kGold, kLoop, "PawnVictoryEffect"},

    // Markers of what may be chosen
    {"PlayerMoveIndicatorBlueParticleSystem", ring(), kBlue, kLoop, "MovementIndicator"},
    {"PlayerMoveIndicatorRedParticleSystem", ring(), kOrange, kLoop, "MovementIndicator"},
    {"PlayerMoveIndicatorGoldParticleSystem", ring(), kGold, kLoop, "MovementIndicator"},
    {"ArrowIndicatorParticleSystem", glyph("arrow", 1.1f), kGold, kLoop, "ArrowSelectIndicator"},
    {"GodHandIndicatorParticleSystem", glyph("hand"), kGold, kLoop, "GodHandIndicator"},
    {"DestroyIndicatorParticleSystem", glyph("cross"), kRed, kLoop, "DestroyIndicator"},
    {"MedeaDestroyIndicatorParticleSystem", flatGlyph("broken"), kRed, kLoop, "DestroyIndicator"},
    {"BiaKillParticleSystem", glyph("blades"), kRed, kLoop, "BiaKillIndicator"},
    {"ScyllaIndicatorParticleSystem", ring(0.7f), kSea, kLoop, "ScyllaIndicator"},
    {"NemesisIndicatorParticleSystem", flatGlyph("chase"), kViolet, kLoop, "NemesisIndicator"},
    {"ProteusIndicatorParticleSystem",
     glyph("spiral"),
     kWhite,
     kLoop,
     "ProteusIndicator",
     {},
     [](Object& o) { o.add<ToggleMaterialParticleSystem>().activeMaterial = kSea; }},

    // Powers in force
    {"LimusEffectParticleSystem", column(0.5f), kStone, kLoop, "LimusEffect"},
    {"HeraParticleSystem", flatGlyph("bar", 1.8f), kSea, kLoop, "HeraEffect"},
    {"PanEffectParticleSystem", of(column(), "leaf", 0.36f), kLeaf, kLoop, "PanEffect"},
    {"PersephoneButterflyEffect", orbit("butterfly", 0.8f), kPink, kLoop, "PersephoneEffect"},
    {"HippolytaActivateParticleEffect", flatGlyph("bar", 1.8f), kRed, kLoop, "HippolytaEffect"},
    {"AthenaActivateParticleEffect", flatGlyph("bar", 1.8f), kGold, kLoop, "AthenaEffect"},
    {"HippolytaDeactivateParticleEffect", burst(), kRed},
    {"AthenaDeactivateParticleEffect", burst(), kGold},
    {"AdonisHeartRingParticleSystem", orbit("heart"), kRed, kLoop, "AdonisEffect"},
    {"AphroditeHeartRingParticleSystem", orbit("heart"), kPink, kLoop, "AphroditeEffect"},
    {"ErosHeartRingParticleSystem", orbit("heart"), kOrange, kLoop, "", {}, with<ErosHeartEffect>},
    {"ApolloMusicRingParticleSystem", orbit("note"), kGold, 2},
    {"DionysusDrunkEffectPrefab", orbit("spiral", 1.4f), kViolet, kLoop, "", {}, with<DionysusDrunkEffect>},
    {"ErisFallParticleSystem", burst(), kGold},
    {"ErisAppleEffectPrefab", glyph("apple", 0.6f), kGold, kLoop, "", {}, with<ErisAppleEffect>},
    {"GraeaeParticleSystem", column(0.5f), kStone, kLoop},
    {"CastorAndPolluxParticleSystem", of(burst(), "star", 0.35f), kBlue, kShot, "", kGold.fade(0)},

    // Moves and arrivals
    {"TerpsichoreTrailParticleSystem", trail(), kPink, kLoop},
    {"TerpsichoreMoveEndParticleSystem", puff(), kPink},
    {"AtalantaBlueParticleSystem", trail(), kBlue},
    {"AtalantaOrangeParticleSystem", trail(), kOrange},
    {"HermesBlueParticleSystem", trail(), kBlue},
    {"HermesOrangeParticleSystem", trail(), kOrange},
    {"TritonSplashParticleEffect", splash(), kSea},
    {"ArtemisJumpParticleEffect", puff(), kLeaf},
    {"ArtemisLandParticleEffect", puff(), kLeaf},
    {"IrisTrailParticleSystem", trail(), kPink, 2, "", kSea.fade(0)},
    {"IrisSplashParticleEffect", splash(), kGold, kShot, "", kViolet.fade(0)},
    {"PegasusTrailParticleSystem", of(trail(), "feather", 0.34f), kWhite, 2},
    {"PegasusSplashParticleEffect", puff(), kWhite},
    {"BellerophonParticleSystem", of(column(), "feather", 0.34f), kWhite, 3},
    {"BellerophonBurstParticleSystem", burst(), kWhite},
    {"HarpiesWindParticleSystem", wind(), kStone, kLoop},
    {"HarpiesFeatherParticleSystem", glyph("feather", 0.4f), kStone, kLoop, "HarpiesFeather"},
    {"ScyllaBurstParticleSystem", splash(), kSea},
    {"OdysseusHitParticleSystem", burst(), kWhite},
    {"MinotaurBashParticleSystem", burst(), kRed},
    {"ProteusInParticleSystem", inwards(splash()), kSea},
    {"ProteusOutParticleSystem", splash(), kSea},
    {"DragPawnProteusParticleSystem", trail(), kSea},
    {"JasonLandParticleSystem", burst(), kGold},
    {"GaeaParticleSystem", of(column(), "leaf", 0.3f), kLeaf, kLoop},
    {"GaeaBurstParticleSystem", burst(), kLeaf},
    {"CharonSpawnParticleSystem", column(0.9f), kNight, kLoop},
    {"CharonSplashParticleSystem", splash(), kNight},
    {"MedusaEyesParticleSystem", glyph("eyes", 0.8f), Color::bytes(90, 230, 110)},
    {"AresSpearOutParticleSystem", of({.burst = 1, .speed = 0, .lift = 12}, "spear", 1.6f), kStone},
    {"AresSpearInParticleSystem", of({.burst = 1, .speed = 0, .lift = -9}, "spear", 1.6f), kStone, 1.5},
    {"NemesisParticleSystem", of(column(4), "feather", 0.4f), kViolet, 2},
    {"NemesisFeatherParticleSystem", of(shards(), "feather", 0.34f), kViolet},
    {"HeraclesThrowParticleSystem",
     {.shape = Style::kShard, .burst = 1, .size = 1, .endSize = 0.9f, .speed = 0, .lift = 16},
     kStone},
    {"PolyphemusThrowParticleSystem",
     {.shape = Style::kShard, .burst = 1, .size = 1, .endSize = 0.9f, .speed = 0, .lift = 16},
     kStone},

    // Builds
    {"HephaestusTrailParticleSystem", trail(), kLava, kLoop},
    {"HephaestusHitParticleSystem", burst(), kLava},
    {"AsteriaStarfieldParticleEffect", of(rain({16, 2, 16}, 40), "star", 0.3f), kWhite, 3},
    {"AsteriaTrailParticleEffect", trail(), kWhite, 2.2},
    {"AsteriaBurstParticleEffect", burst(), kWhite},
    {"DemeterParticleSystem", of(column(), "corn", 0.44f), kGold, kLoop},
    {"DemeterBurstParticleSystem", burst(), kGold},
    {"PoseidonBurstParticleSystem", splash(), kSea},
    {"PrometheusSpawnParticleSystem", of(column(), "flame", 0.34f), kLava, 3},
    {"HeraclesLandParticleSystem", shards(), kStone},
    {"PolyphemusLandParticleSystem", puff(1.2f), kStone},
    {"AtlasSpawnParticleSystem", column(), kBlue, 1.7},
    {"SeleneSpawnParticleSystem", column(), kWhite, 1.7},
    {"HestiaSpawnParticleSystem", of(column(), "flame", 0.34f), kOrange, 1.7},
    {"HestiaBurstParticleEffect", burst(), kOrange},
    {"ZeusSpawnParticleSystem", of(orbit("cloud"), "cloud", 1.6f), kNight, kLoop},
    {"ZeusBurstParticleEffect", of(burst(), "bolt", 0.6f), kWhite},
    {"AchillesSwordParticleSystem", of({.burst = 1, .speed = 0, .spin = 360}, "sword", 1.3f), kWhite},
    {"AchillesSpawnParticleSystem", puff(), kStone},
    {"MedeaDestroyParticleSystem", shards(), kViolet},
    {"DionysusBurstParticleSystem", splash(), kViolet},

    // Winds, the world of Hades, scenery
    {"WindTokenLandingParticleSystem", puff(), kStone},
    {"WindTokenClearParticleSystem", puff(), kWhite},
    {"AeolusWindParticleEffect", wind(), kWhite, kLoop, "AeolusWindEffect"},
    {"SirenWindParticleEffect", of(wind(), "note", 0.4f), kSea, kLoop, "SirenWindEffect"},
    {"HadesLavaBurstParticleEffect", splash(), kLava, 2},
    {"BoatExplosionParticleEffect", shards(), kOrange},
};

// A ring with a small arrow that points down into it.
void addPlaceIndicator(App& app, const char* colourName, Color color) {
  app.addTemplate(std::string("PlayerPlaceIndicator") + colourName + "ParticleSystem", [color](Object& o) {
    o.setTag("MovementIndicator");
    addParticles(o, ring(), color, kLoop);
    Object& arrow = o.app().create("Arrow", &o);
    arrow.setLocalPosition({0, 1, 0});
    addParticles(arrow, glyph("arrow", 0.6f), color, kLoop);
  });
}

// A patch below something in the air: its shadow, or the light from above on it.
void addPatch(App& app, const char* name, float radius, bool square, Color color, const char* tag = "") {
  app.addTemplate(name, [=](Object& o) {
    o.setTag(tag);
    auto& patch = o.add<BlobShadow>();
    patch.radius = radius;
    patch.square = square;
    patch.color = color;
    if (color.r > 0) patch.ignoredLayer.clear();  // light falls on everything
  });
}

}  // namespace

ParticleSystem& preset::addParticles(Object& object, Style style, Color color, double lasts, Color endColor) {
  auto& particles = object.add<ParticleSystem>();
  particles.style = std::move(style);
  particles.style.endColor = endColor;
  particles.startColor = color;
  particles.looping = lasts == kLoop;
  if (!particles.looping) particles.duration = lasts;
  // A marker shines on its own until it goes; everything else fades away.
  if (particles.looping && particles.style.rate <= 0) particles.style.endColor = {};
  return particles;
}

void addEffects(App& app) {
  for (const Effect& effect : kEffects)
    app.addTemplate(effect.name, [&effect](Object& o) {
      o.setTag(effect.tag);
      addParticles(o, effect.style, effect.color, effect.lasts, effect.endColor);
      if (effect.more) effect.more(o);
    });
  addPlaceIndicator(app, "Blue", kBlue);
  addPlaceIndicator(app, "Red", kOrange);
  addPlaceIndicator(app, "Gold", kGold);
  addPatch(app, "BlobShadowProjector", 0.55f, false, {0, 0, 0, 0.4f});
  addPatch(app, "BlobSquareShadowProjector", 1.1f, true, {0, 0, 0, 0.4f});
  addPatch(app, "VictoryBlobLightProjector", 2, false, {1, 0.92f, 0.6f, 0.4f}, "PawnVictoryEffect");
  addPatch(app, "AsteriaBlobLightProjector", 0.9f, false, {1, 1, 1, 0.5f});
  addGodEffects(app);
}

}  // namespace scenes
