#include "scenes/effects.h"

#include <string>

#include "presentation/toggle_material.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "scenes/board_look.h"

namespace scenes {

using namespace runtime;
using Style = ParticleStyle;

namespace {

constexpr Color kBlue = Color::bytes(104, 219, 250), kOrange = Color::bytes(255, 174, 136),
                kGold = Color::bytes(255, 204, 60), kRed = Color::bytes(226, 64, 56), kSea = Color::bytes(60, 170, 190),
                kLeaf = Color::bytes(104, 160, 72), kStone = Color::bytes(190, 186, 176),
                kNight = Color::bytes(60, 50, 110), kLava = Color::bytes(255, 120, 30),
                kViolet = Color::bytes(150, 110, 210), kPink = Color::bytes(255, 120, 160), kWhite{};

// --- What everything is made of

Style puff(float width = 1) {  // discs that run outwards over the ground
  return {.shape = Style::kDisc,
          .source = Style::kGroundCircle,
          .burst = 12,
          .life = 0.7f,
          .size = 0.3f * width,
          .endSize = 0.55f * width,
          .speed = 1.9f * width,
          .lift = 0.35f,
          .area = {0.35f * width, 0, 0}};
}
Style burst() {  // sparks in all directions
  return {.shape = Style::kSpark,
          .source = Style::kSphere,
          .burst = 24,
          .life = 0.8f,
          .size = 0.2f,
          .endSize = 0.05f,
          .speed = 5,
          .gravity = 4,
          .area = {0.2f, 0, 0}};
}
Style splash() {  // drops, up and down again
  return {.shape = Style::kDrop,
          .source = Style::kGroundCircle,
          .burst = 16,
          .life = 0.9f,
          .size = 0.2f,
          .endSize = 0.1f,
          .speed = 1.8f,
          .lift = 5.5f,
          .gravity = 13,
          .area = {0.3f, 0, 0}};
}
Style shards() {  // tumbling pieces that fall
  return {.shape = Style::kShard,
          .source = Style::kSphere,
          .burst = 14,
          .life = 1,
          .size = 0.34f,
          .endSize = 0.16f,
          .speed = 2.6f,
          .lift = 3,
          .gravity = 12,
          .spin = 420,
          .area = {0.4f, 0, 0}};
}
Style ring(float width = 1) {  // lies on its square and breathes
  return {.shape = Style::kRing, .burst = 1, .size = 2 * width, .endSize = 2 * width, .speed = 0, .pulse = 0.06f};
}
Style column(float width = 0.8f) {  // rising inside a ring
  return {.shape = Style::kDisc,
          .source = Style::kGroundCircle,
          .rate = 16,
          .life = 1.1f,
          .size = 0.22f,
          .endSize = 0.08f,
          .speed = 0,
          .lift = 2.4f,
          .area = {width, 0, 0}};
}
Style trail() {  // left where the moving thing was
  return {.shape = Style::kDisc,
          .source = Style::kSphere,
          .rate = 40,
          .life = 0.7f,
          .size = 0.34f,
          .endSize = 0.06f,
          .speed = 0.3f,
          .area = {0.25f, 0, 0},
          .staysBehind = true};
}
Style glyph(std::string name, float size = 1) {  // one picture that bobs
  return {.shape = Style::kGlyph,
          .glyph = "glyph." + name,
          .burst = 1,
          .size = size,
          .endSize = size,
          .speed = 0,
          .bob = 0.15f};
}
Style flatGlyph(std::string name, float size = 2) {
  Style s = glyph(std::move(name), size);
  s.bob = 0;
  s.pulse = 0.05f;
  s.flat = true;
  return s;
}
Style orbit(std::string name, float height = 0) {  // six small pictures around somebody
  return {.shape = Style::kGlyph,
          .source = Style::kOrbit,
          .glyph = "glyph." + name,
          .burst = 6,
          .size = 0.42f,
          .endSize = 0.42f,
          .speed = 0,
          .spin = 70,
          .bob = 0.1f,
          .area = {1, height, 0}};
}
Style rain(Vec3 area, float rate, float fall = 9) {  // from above over an area
  return {.shape = Style::kStreak,
          .source = Style::kBox,
          .rate = rate,
          .life = 1.2f,
          .size = 0.16f,
          .endSize = 0.16f,
          .speed = 0,
          .lift = -fall,
          .area = area};
}
Style wind() {  // streaks across the board
  return {.shape = Style::kStreak,
          .source = Style::kBox,
          .rate = 26,
          .life = 1.4f,
          .size = 0.14f,
          .endSize = 0.05f,
          .speed = 13,
          .area = {14, 5, 12}};
}
Style of(Style s, std::string name, float size) {  // the same motion with pictures
  s.shape = Style::kGlyph;
  s.glyph = "glyph." + name;
  s.size = size;
  s.endSize = size * 0.6f;
  return s;
}
Style inwards(Style s) {
  s.area.x = 1.3f;
  s.speed = -s.speed;
  return s;
}

// How long it stays: a shot of so many seconds, or until it is told to go.
constexpr double kLoop = 0;
constexpr double kShot = 1.2;

struct Effect {
  const char* name;
  Style style;
  Color color;
  double lasts = kShot;
  const char* tag = "";
  Color endColor{1, 1, 1, 0};
};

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
    {"ProteusIndicatorParticleSystem", glyph("spiral"), kWhite, kLoop, "ProteusIndicator"},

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
    {"ErosHeartRingParticleSystem", orbit("heart"), kOrange, kLoop},
    {"ApolloMusicRingParticleSystem", orbit("note"), kGold, 2},
    {"DionysusDrunkEffectPrefab", orbit("spiral", 1.4f), kViolet, kLoop},
    {"ErisFallParticleSystem", burst(), kGold},
    {"ErisAppleEffectPrefab", glyph("apple", 0.6f), kGold, kLoop},
    {"HypnusEffectPrefab", glyph("spiral", 0.7f), kNight, kLoop},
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
};

void addParticles(Object& object, const Effect& e) {
  auto& particles = object.add<ParticleSystem>();
  particles.style = e.style;
  particles.style.endColor = e.endColor;
  particles.startColor = e.color;
  particles.looping = e.lasts == kLoop;
  if (!particles.looping) particles.duration = e.lasts;
  // A marker shines on its own until it goes; everything else fades away.
  if (particles.looping && e.style.rate <= 0) particles.style.endColor = {};
}

// A ring with a small arrow that points down into it.
void addPlaceIndicator(App& app, const char* colourName, Color color) {
  app.addTemplate(std::string("PlayerPlaceIndicator") + colourName + "ParticleSystem", [color](Object& o) {
    o.setTag("MovementIndicator");
    addParticles(o, {"", ring(), color, kLoop});
    Object& arrow = o.app().create("Arrow", &o);
    arrow.setLocalPosition({0, 1, 0});
    addParticles(arrow, {"", glyph("arrow", 0.6f), color, kLoop});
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

void addEffects(App& app) {
  for (const Effect& effect : kEffects)
    app.addTemplate(effect.name, [&effect](Object& o) {
      o.setTag(effect.tag);
      addParticles(o, effect);
      if (o.tag() == "ProteusIndicator") o.add<ToggleMaterialParticleSystem>().activeMaterial = kSea;
    });
  addPlaceIndicator(app, "Blue", kBlue);
  addPlaceIndicator(app, "Red", kOrange);
  addPlaceIndicator(app, "Gold", kGold);
  addPatch(app, "BlobShadowProjector", 0.55f, false, {0, 0, 0, 0.4f});
  addPatch(app, "BlobSquareShadowProjector", 1.1f, true, {0, 0, 0, 0.4f});
  addPatch(app, "VictoryBlobLightProjector", 2, false, {1, 0.92f, 0.6f, 0.4f}, "PawnVictoryEffect");
  addPatch(app, "AsteriaBlobLightProjector", 0.9f, false, {1, 1, 1, 0.5f});
}

}  // namespace scenes
