#include "scenes/effects.h"

#include <string>

#include "match/model/grid.h"
#include "presentation/afflictions.h"
#include "presentation/last_turn.h"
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
  Vec3 place = {};                  // of its own, where the game's code gives it none
  void (*more)(Object&) = nullptr;  // what it needs besides

  Effect turning(Color into) const {
    return with([&](Effect& e) { e.endColor = into.fade(0); });
  }
  Effect at(Vec3 where) const {
    return with([&](Effect& e) { e.place = where; });
  }
  Effect and_(void (*extra)(Object&)) const {
    return with([&](Effect& e) { e.more = extra; });
  }

 private:
  template <class Change>
  Effect with(Change change) const {
    Effect copy = *this;
    change(copy);
    return copy;
  }
};

constexpr Vec3 kOverBoard{0, 6, 0}, kOverHead{0, 1.35f, 0};
constexpr Color kHearth = Color::bytes(255, 160, 70), kFreshLeaf = Color::bytes(190, 226, 96),
                kGreenEyes = Color::bytes(200, 255, 90), kMud = Color::bytes(112, 78, 50),
                kSunlight = Color::bytes(255, 226, 140), kPlumage = Color::bytes(70, 54, 96);

template <class T>
void with(Object& o) {
  o.add<T>();
}
Color colorOf(const Object& o) { return o.get<ParticleSystem>()->startColor; }

// A blow is felt all around.
void withWave(Object& o) { addLayer(o, wave(), colorOf(o)); }
Style still(Style s) {
  s.pulse = 0;
  return s;
}
// These and the ring stay, and rest: the loser looks for the winner only when the panel is there.
Style raysOfWinner() {
  Style s = still(flatGlyph("rays", 7));
  s.edge.a = 0;
  return s;
}
// Light falls on who has won and streams from his feet, and a ring of it runs over the board.
void withGlory(Object& o) {
  const auto shine = [&o](const char* glyph, float size, float endSize, float life, float high = 0) {
    const bool flat = high == 0;
    addLayer(o,
             {.shape = Style::kGlyph,
              .glyph = glyph,
              .burst = 1,
              .life = life,
              .size = size,
              .endSize = endSize,
              .speed = 0,
              .spin = flat ? 15.f : 0,
              .flat = flat},
             kSunlight, life, {0, high, 0});
  };
  shine("glyph.beam", 9, 9, 4, 7.6f);
  shine("glyph.rays", 8, 10, 4);
  shine("glyph.halo", 1, 15, 1);
  addLayer(o, burst(), kGold);
  addLayer(o, of(column(), "star", 0.42f), kGold, 6);
  addLayer(o, still(flatGlyph("hoop", 2.2f)), kGold, kLoop, {0, 0.06f, 0});
}
// It looks like a button, and is one.
void tappable(Object& o) {
  o.add<FloatingMark>();
  o.add<Collider>().floating = 0.25f;
}
void withRing(Object& o) { addLayer(o, ring(), colorOf(o), kLoop); }
void withRainbow(Object& o) {
  const Style below = o.get<ParticleSystem>()->style;
  const double lasts = o.get<ParticleSystem>()->duration;
  float height = 0;
  for (const Color color : {kOrange, kGold, Color::bytes(140, 220, 120), kBlue, kViolet})
    addLayer(o, below, color, lasts, {0, height -= 0.17f, 0});
}

Style lasting(Style s, float life) {
  s.life = life;
  return s;
}
Style fountain() {  // high out of the lava
  Style s = splash();
  s.burst = 44, s.life = 1.5f, s.size = 0.75f, s.endSize = 0.3f, s.lift = 11, s.speed = 2.6f;
  return s;
}
Style backwards(Style s) {
  s.speed = -s.speed;
  return s;
}
Style closer(Style s, int count, float radius) {
  s.burst = count;
  s.area.x = radius;
  return s;
}
Style dustRing() {  // from under a block
  Style s = closer(puff(1.8f), 22, 1.15f);
  s.speed = 1.2f;
  return s;
}

const Effect kEffects[] = {
    // Shared
    {"PawnMoveStartParticleSystem", puff(0.7f), kStone},
    {"PawnMoveEndParticleSystem", puff(0.7f), kStone},
    {"BaseMoveEndParticleSystem", puff(1.2f), kWhite},
    {"BlockLandParticleSystem", dustRing(), kWhite.fade(0.6f)},
    {"TerpsichoreBlockLandParticleSystem", dustRing(), kPink.fade(0.7f)},
    {"GrayExplodeParticleSystem", shards(), kStone},
    Effect{"PawnVictoryParticleSystem", raysOfWinner(), kSunlight, kLoop, "PawnVictoryEffect"}.and_(withGlory),

    // Markers of what may be chosen
    {"PlayerMoveIndicatorBlueParticleSystem", ring(), kBlue, kLoop, "MovementIndicator"},
    {"PlayerMoveIndicatorRedParticleSystem", ring(), kOrange, kLoop, "MovementIndicator"},
    Effect{"LastTurnBlueParticleSystem", still(ring(1.1f)), kBlue.fade(0.55f), kLoop}.and_(with<LastTurnMark>),
    Effect{"LastTurnRedParticleSystem", still(ring(1.1f)), kOrange.fade(0.55f), kLoop}.and_(with<LastTurnMark>),
    Effect{"ArrowIndicatorParticleSystem", glyph("arrow", 1.1f), kGold, kLoop, "ArrowSelectIndicator"}.and_(tappable),
    Effect{"GodHandIndicatorParticleSystem", glyph("hand"), kGold, kLoop, "GodHandIndicator"}.and_(tappable),
    Effect{"GodHandSquareParticleSystem", flatGlyph("hand", 1.3f), kGold, kLoop, "GodHandIndicator"}.and_(withRing),
    Effect{"DestroyIndicatorParticleSystem", glyph("cross"), kRed, kLoop, "DestroyIndicator"}.and_(tappable),
    {"MedeaDestroyIndicatorParticleSystem", flatGlyph("broken"), kRed, kLoop, "DestroyIndicator"},
    {"BiaKillParticleSystem", flatGlyph("blades", 1.3f), kRed, kLoop, "BiaKillIndicator"},
    {"ScyllaIndicatorParticleSystem", ring(1.05f), kSea, kLoop, "ScyllaIndicator"},
    {"NemesisIndicatorParticleSystem", flatGlyph("chase"), kViolet, kLoop, "NemesisIndicator"},
    Effect{"ProteusIndicatorParticleSystem", glyph("spiral"), kWhite, kLoop, "ProteusIndicator"}.and_([](Object& o) {
      o.add<ToggleMaterialParticleSystem>().activeMaterial = kSea;
      tappable(o);
    }),

    // Powers in force
    {"LimusEffectParticleSystem", flatGlyph("bar", 1.8f), kMud, kLoop, "LimusEffect"},
    {"HeraParticleSystem", flatGlyph("bar", 1.8f), kSea, kLoop, "HeraEffect"},
    {"PanEffectParticleSystem", of(column(), "leaf", 0.85f), kFreshLeaf, kLoop, "PanEffect"},
    {"PersephoneButterflyEffect", orbit("butterfly", 0.8f), kPink, kLoop, "PersephoneEffect"},
    {"HippolytaActivateParticleEffect", flatGlyph("bar", 1.8f), kRed, kLoop, "HippolytaEffect"},
    {"AthenaActivateParticleEffect", flatGlyph("bar", 1.8f), kGold, kLoop, "AthenaEffect"},
    {"HippolytaDeactivateParticleEffect", burst(), kRed},
    {"AthenaDeactivateParticleEffect", burst(), kGold},
    {"AdonisHeartRingParticleSystem", orbit("heart"), kRed, kLoop, "AdonisEffect"},
    {"AphroditeHeartRingParticleSystem", orbit("heart"), kPink, kLoop, "AphroditeEffect"},
    Effect{"ErosHeartRingParticleSystem", orbit("heart"), kOrange, kLoop}.and_(with<ErosHeartEffect>),
    {"ApolloMusicRingParticleSystem", lasting(of(orbit("note"), "note", 0.6f), 2.4f), kGold, 2},
    Effect{"DionysusDrunkEffectPrefab", closer(orbit("spiral", 1.1f), 4, 0.5f), kViolet, kLoop}.and_(
        with<DionysusDrunkEffect>),
    Effect{"ErisFallParticleSystem", burst(), kGold}.at(kOverHead),
    Effect{"ErisAppleEffectPrefab", glyph("apple", 0.9f), kGold, kLoop}.at(kOverHead).and_(with<ErisAppleEffect>),
    {"GraeaeParticleSystem", column(0.5f), kStone, kLoop},
    Effect{"CastorAndPolluxParticleSystem", of(burst(), "star", 0.6f), kBlue}.turning(kGold),

    // Moves and arrivals
    {"TerpsichoreTrailParticleSystem", trail(), kPink, kLoop},
    {"TerpsichoreMoveEndParticleSystem", puff(), kPink},
    {"AtalantaBlueParticleSystem", trail(), kBlue},
    {"AtalantaOrangeParticleSystem", trail(), kOrange},
    Effect{"TritonSplashParticleEffect", splash(), kSea}.and_(withWave),
    {"ArtemisJumpParticleEffect", puff(), kFreshLeaf},
    {"ArtemisLandParticleEffect", puff(), kFreshLeaf},
    Effect{"IrisTrailParticleSystem", trail(), kRed, 2}.at({0, 0.5f, 0}).and_(withRainbow),
    Effect{"IrisSplashParticleEffect", splash(), kGold}.turning(kViolet).and_(withWave),
    {"PegasusTrailParticleSystem", of(trail(), "feather", 0.6f), kWhite, 2},
    Effect{"PegasusSplashParticleEffect", puff(), kWhite}.and_(withWave),
    {"BellerophonParticleSystem", of(column(), "feather", 0.6f), kWhite, 1.6},
    Effect{"BellerophonBurstParticleSystem", burst(), kWhite}.and_(withWave),
    Effect{"HarpiesWindParticleSystem", wind(), kWhite, kLoop}.at(kOverBoard),
    {"HarpiesFeatherParticleSystem", feathers(), kPlumage, kLoop},
    Effect{"ScyllaBurstParticleSystem", splash(), kSea}.and_(withWave),
    {"OdysseusHitParticleSystem", burst(), kWhite},
    Effect{"MinotaurBashParticleSystem", burst(), kRed}.and_(withWave),
    {"ProteusInParticleSystem", inwards(splash()), kSea},
    Effect{"ProteusOutParticleSystem", splash(), kSea}.and_(withWave),
    Effect{"JasonLandParticleSystem", burst(), kGold}.and_(withWave),
    {"GaeaParticleSystem", of(column(), "leaf", 0.8f), kFreshLeaf, kLoop},
    Effect{"GaeaBurstParticleSystem", of(burst(), "leaf", 0.6f), kFreshLeaf}.and_(withWave),
    Effect{"CharonSplashParticleSystem", splash(), kNight}.and_(withWave),
    Effect{"MedusaGazeParticleSystem", column(0.55f), kGreenEyes, 1.6}.at({0, -0.7f, 0}).and_(withRing),
    Effect{"MedusaEyesParticleSystem", lasting(glyph("eyes", 1.7f), 1.3f), kGreenEyes}.at(kOverHead),
    Effect{"NemesisParticleSystem", lasting(closer(of(orbit("feather"), "feather", 1.1f), 28, 6), 2.4f), kViolet, 2}.at(
        kOverBoard),
    {"NemesisFeatherParticleSystem", of(shards(), "feather", 0.6f), kViolet},

    // Builds
    {"HephaestusTrailParticleSystem", trail(), kLava, kLoop},
    Effect{"HephaestusHitParticleSystem", burst(), kLava}.and_(withWave),
    Effect{"AsteriaStarfieldParticleEffect", of(rain({16, 2, 16}, 40), "star", 0.5f), kWhite, 3}.at(kOverBoard),
    {"AsteriaTrailParticleEffect", trail(), kWhite, 2.2},
    Effect{"AsteriaBurstParticleEffect", of(burst(), "star", 0.6f), kWhite}.and_(withWave),
    {"DemeterParticleSystem", of(column(kAroundPiece), "corn", 1.1f), kGold, kLoop},
    Effect{"DemeterBurstParticleSystem", burst(), kGold}.and_(withWave),
    Effect{"PoseidonBurstParticleSystem", splash(), kSea}.and_(withWave),
    {"PrometheusSpawnParticleSystem", of(column(kAroundPiece), "flame", 0.7f), kLava, kLoop},
    Effect{"HeraclesLandParticleSystem", shards(), kStone}.and_(withWave),
    Effect{"PolyphemusLandParticleSystem", puff(1.3f), kStone}.and_(withWave),
    {"AtlasSpawnParticleSystem", column(1), kBlue, 1.7},
    {"SeleneSpawnParticleSystem", of(column(1), "star", 0.5f), kWhite, 1.7},
    {"HestiaSpawnParticleSystem", of(column(kAroundPiece), "flame", 0.7f), kHearth, 1.7},
    Effect{"HestiaBurstParticleEffect", burst(), kHearth}.and_(withWave),
    {"AchillesSwordParticleSystem", of({.burst = 1, .speed = 0, .spin = 540}, "sword", 2.2f), kWhite},
    {"AchillesSpawnParticleSystem", puff(), kStone},
    {"MedeaDestroyParticleSystem", shards(), kViolet},
    Effect{"DionysusBurstParticleSystem", splash(), Color::bytes(170, 50, 110)}.and_(withWave),

    // Winds, the world of Hades, scenery
    {"WindTokenLandingParticleSystem", puff(1.4f), kStone},
    {"WindTokenClearParticleSystem", puff(1.4f), kWhite},
    Effect{"AeolusWindParticleEffect", backwards(wind()), kWhite, kLoop, "AeolusWindEffect"}.at(kOverBoard),
    Effect{"SirenWindParticleEffect", of(backwards(wind()), "note", 0.7f), kSea, kLoop, "SirenWindEffect"}.at(
        kOverBoard),
    Effect{"HadesLavaBurstParticleEffect", fountain(), kGold, 2}.turning(kRed).and_(withWave),
    {"BoatExplosionParticleEffect", shards(), kOrange},
};

// A ring with a small arrow that points down into it.
void addPlaceIndicator(App& app, const char* colourName, Color color) {
  app.addTemplate(std::string("PlayerPlaceIndicator") + colourName + "ParticleSystem", [color](Object& o) {
    o.setTag("MovementIndicator");
    addParticles(o, ring(), color, kLoop);
    addLayer(o, glyph("arrow", 0.6f), color, kLoop, {0, 1, 0});
    tappable(o);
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
  if (particles.style.edge.a > 0 && 0.3f * color.r + 0.6f * color.g + 0.1f * color.b < 0.5f)
    particles.style.edge = kLightEdge;
  // A marker shines on its own until it goes; everything else fades away.
  if (particles.looping && particles.style.rate <= 0) particles.style.endColor = {};
  return particles;
}

ParticleSystem& preset::addLayer(Object& effect, Style style, Color color, double lasts, Vec3 place) {
  Object& layer = effect.app().create("Layer", &effect);
  layer.setLocalPosition(place);
  ParticleSystem& particles = addParticles(layer, std::move(style), color, lasts);
  particles.playWhenShown = false;  // the effect does it
  return particles;
}

void addEffects(App& app) {
  for (const Effect& effect : kEffects)
    app.addTemplate(effect.name, [&effect](Object& o) {
      o.setTag(effect.tag);
      addParticles(o, effect.style, effect.color, effect.lasts, effect.endColor);
      o.setLocalPosition(effect.place);
      if (effect.more) effect.more(o);
    });
  addPlaceIndicator(app, "Blue", kBlue);
  addPlaceIndicator(app, "Red", kOrange);
  addPatch(app, "BlobShadowProjector", 0.55f, false, {0, 0, 0, 0.4f});
  addPatch(app, "BlobSquareShadowProjector", 1.1f, true, {0, 0, 0, 0.4f});
  // On the roof alone: whoever stands on it or behind it keeps his colour.
  addPatch(app, "VictoryBlobLightProjector", 0.8f, false, {1, 0.78f, 0.42f, 0.15f}, "PawnVictoryEffect");
  addPatch(app, "AsteriaBlobLightProjector", 0.9f, false, {1, 1, 1, 0.5f});
  addGodEffects(app);
}

}  // namespace scenes
