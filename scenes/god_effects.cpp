// Effects of the gods that are made of more than one part, and the pictures that they put over the screen.
#include "presentation/afflictions.h"
#include "presentation/build_effects.h"
#include "presentation/strikes.h"
#include "runtime/model.h"
#include "scenes/board_look.h"
#include "scenes/effects.h"
#include "scenes/particle_presets.h"
#include "scenes/parts.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;
using namespace preset;

namespace {

Object& part(Object& of, const char* name, Vec3 place = {}, Vec3 angles = {}) {
  Object& made = of.app().create(name, &of);
  made.setLocalPosition(place);
  made.setLocalAngles(angles);
  return made;
}

// --- On the board

// A worker's shape that fades where it has just been.
class AfterImage : public Component {
 public:
  void frameStep() override {
    constexpr float kStay = 0.6f, kOpacity = 0.55f;
    age_ += float(app().clock.frame);
    if (age_ >= kStay) return object().destroy();
    object().get<MeshRenderer>()->material.opacity = kOpacity * (1 - age_ / kStay);
  }

 private:
  float age_ = 0;
};
void addAfterImage(Object& o, Color color) {
  auto& seen = o.add<MeshRenderer>();
  seen.mesh = workerMesh(0, false);
  seen.castsShadow = false;
  seen.material.color = color;
  o.add<AfterImage>();
}

// It flies along its x axis and spins about its z axis.
void addSword(Object& o) {
  const auto blade = Mesh::box({1.3f, 0.06f, 0.24f}), guard = Mesh::box({0.13f, 0.1f, 0.66f}),
             hilt = Mesh::box({0.45f, 0.1f, 0.13f});
  auto& seen = o.add<MeshRenderer>();
  seen.mesh = Mesh::joined({{blade, {0.32f, 0, 0}}, {guard, {-0.36f, 0, 0}}, {hilt, {-0.64f, 0, 0}}});
  seen.material.groupColors = {Color::hex(0xE8EEF2), color::kGold, Color::hex(0x8A5A34)};
  seen.material.shiny = true;
  o.add<TheseusSwordThrowEffect>();
}

Object& addThing(Object& o, std::shared_ptr<const Mesh> mesh, Material material) {
  Object& thing = part(o, "Thing");
  auto& seen = thing.add<MeshRenderer>();
  seen.mesh = std::move(mesh);
  seen.material = std::move(material);
  return thing;
}

// Its tip is in front.
Object& addSpear(Object& o) {
  Material material;
  material.groupColors = {Color::hex(0x8A5A34), Color::hex(0xE8EEF2)};
  material.shiny = true;
  Object& spear = addThing(o,
                           Mesh::joined({{Mesh::turned({{0.07f, -1.2f}, {0.07f, 0.7f}}, 8), {}},
                                         {Mesh::turned({{0.04f, 0.6f}, {0.2f, 0.8f}, {0.01f, 1.5f}}, 8), {}}}),
                           material);
  spear.setLocalAngles({90, 0, 0});
  return spear;
}

void addFlyingSpear(Object& o) {
  addSpear(o);
  o.add<ThrownSpear>();
}

// It sticks in the block until the block goes.
void addStuckSpear(Object& o) {
  Object& spear = addSpear(o);
  spear.setLocalAngles({140, 0, 0});
  spear.setLocalPosition({0, 1.05f, -0.75f});
  addParticles(o, burst(), kRed, 0.6);
  addLayer(o, wave(), kRed);
}

void addBoulder(Object& o) {
  Material material;
  material.color = Color::hex(0x9C9484);
  material.texture = Texture::kStone;
  addThing(
      o, Mesh::turned({{0.01f, -0.5f}, {0.3f, -0.48f}, {0.62f, -0.2f}, {0.6f, 0.2f}, {0.25f, 0.48f}, {0.01f, 0.5f}}, 7),
      material)
      .get<MeshRenderer>()
      ->castsShadow = false;
  o.add<ThrownBoulder>();
}

// Below the feet of the worker whom it carries.
void addFerry(Object& o) {
  o.setLocalPosition({0, -0.9f, 0});
  addParticles(o, trail(), kNight, 1);
  Material material;
  material.color = Color::hex(0x4A3E78);
  addThing(o, Mesh::turned({{0.1f, 0}, {0.5f, 0.1f}, {0.72f, 0.5f}, {0.62f, 0.5f}, {0.4f, 0.2f}, {0.01f, 0.18f}}, 20),
           material)
      .setLocalScale({0.8f, 1, 1.7f});
}

// A thundercloud, and the stroke out of it.
void addThundercloud(Object& o) {
  Style cloud = orbit("cloud");
  cloud.size = cloud.endSize = 2.4f, cloud.area.x = 0.9f, cloud.spin = 40;
  addParticles(o, cloud, Color::bytes(126, 120, 168), kLoop);
  Style sparks = of(rain({2.4f, 0.3f, 2.4f}, 14, 8), "bolt", 0.6f);
  sparks.life = 0.35f;
  addLayer(o, sparks, kGold, kLoop, {0, -0.8f, 0});
}
void addLightning(Object& o) {
  Style bolt = glyph("bolt", 5);
  bolt.life = 0.5f, bolt.bob = 0;
  bolt.edge = {};  // its dark would show through
  addParticles(o, burst(), kWhite);
  addLayer(o, bolt, kGold, kShot, {0, 2.2f, 0});
  addLayer(o, wave(4), kWhite);
}

void addSleep(Object& o) {
  o.setLocalPosition({0, 1.2f, 0});
  Object& swing = part(o, "Swing", {}, {30, 0, 0});
  swing.add<HypnusEffect>();
  Style spiral = glyph("spiral", 1.1f);
  spiral.spin = -120;
  addParticles(part(swing, "Spiral", {0, 0.5f, 0}), spiral, kNight, kLoop);
}

void addWaves(Object& o) {
  Style foam = splash();
  foam.burst = 0, foam.rate = 40, foam.lift = 3, foam.area.x = kAroundPiece, foam.speed = 0.5f;
  addParticles(o, ring(1.3f), kSea, kLoop);
  addLayer(o, foam, kSea, kLoop);
  o.add<PoseidonWaveAnimation>();
}

// Out of the air onto his square, as out of a hand.
void addSand(Object& o) {
  Style pile = column(kAroundPiece);
  pile.size = 0.2f;
  addParticles(o, pile, kGold, 1.6);
  Style sand = rain({1.6f, 0.5f, 1.6f}, 110, 5);
  sand.shape = Style::kDisc, sand.size = sand.endSize = 0.17f, sand.life = 0.9f;
  addLayer(o, sand, kGold, 1.6, {0, 4, 0});
}

// --- Over the screen

void asBadge(Object& o, float size) {
  o.add<Box>().size = {size, size};
  o.add<CanvasGroup>().takesTaps = false;
}

Object& overlayPicture(Object& o, const char* name, const Place& place, std::string_view sprite, Color tint = {}) {
  Picture& made = picture(o, name, place, sprite, tint);
  made.takesTaps = false;
  return made.object();
}

void addReveal(Object& o, std::string_view sprite) {
  constexpr float kSize = 160;
  asBadge(o, kSize);
  o.add<AtlasUIController>();
  overlayPicture(o, "Picture", {kCentre, {0, 0}, {kSize, kSize}}, sprite);
}

void addClock(Object& o) {
  constexpr float kSize = 190;
  asBadge(o, kSize);
  auto& overlay = o.add<ChronosUIController>();
  overlayPicture(o, "Face", {kCentre, {0, 0}, {kSize, kSize}}, "clock.face");
  Object& pivot = widget(o, "HandPivot", {kCentre, {0, 0}, {0, 0}}).object();
  overlayPicture(pivot, "Hand", {kCentre, {0, 0}, {kSize, kSize}}, "clock.hand");
  overlay.m_handPivot = pivot;
}

void addEye(Object& o) {
  o.add<Box>().size = {160, 100};
  o.setLocalScale(0.6f);
  auto& eye = o.add<GraeaeEyeEffect>();
  Object& white = overlayPicture(o, "Eye", {kCentre, {0, 0}, {160, 100}}, "eye.white");
  eye.m_eye = white.get<Box>();
  eye.m_pupil = overlayPicture(white, "Pupil", {kCentre, {0, 0}, {50, 50}}, "eye.pupil").get<Box>();
}

void addTwinBadge(Object& o, std::string_view sprite) {
  asBadge(o, 400);
  o.add<CastorAndPolluxEffect>();
  overlayPicture(o, "Badge", {kCentre, {0, 0}, {400, 400}}, sprite);
}

// --- Their sprites

Color tinted(Color c, Color tint) { return c * tint; }

void addHeavenlyBodies() {
  addSprite("earth", [](Painter& p, Rect r, Color tint) {
    Pen pen(p, r, tint);
    p.disc(r.centre(), r.width * 0.49f, tinted(color::kGold, tint));
    p.disc(r.centre(), r.width * 0.465f, {tinted(Color::hex(0x5CB6E0), tint), tinted(Color::hex(0x1F5C94), tint)});
    const Pen land(p, r, tinted(Color::hex(0x8DB465), tint));
    land.area({{-0.62f, 0.5f}, {-0.3f, 0.78f}, {0.02f, 0.7f}, {-0.08f, 0.38f}, {-0.4f, 0.12f}, {-0.7f, 0.18f}});
    land.area({{-0.4f, 0.14f}, {-0.12f, 0.02f}, {-0.14f, -0.4f}, {-0.32f, -0.72f}, {-0.46f, -0.3f}});
    land.area({{0.24f, 0.62f}, {0.6f, 0.56f}, {0.82f, 0.2f}, {0.5f, 0.06f}, {0.22f, 0.26f}});
    land.area({{0.34f, 0.02f}, {0.66f, 0}, {0.6f, -0.42f}, {0.42f, -0.6f}, {0.28f, -0.26f}});
  });
  addSprite("moon", [](Painter& p, Rect r, Color tint) {
    p.disc(r.centre(), r.width * 0.49f, tinted(Color::hex(0xBFD4F2).fade(0.35f), tint));
    p.disc(r.centre(), r.width * 0.44f, {tinted(Color::hex(0xFFFDF2), tint), tinted(Color::hex(0xC9D2E4), tint)});
    const Pen craters(p, r, tinted(Color::hex(0xB4BED2), tint));
    craters.disc({-0.3f, 0.3f}, 0.16f);
    craters.disc({0.24f, 0.1f}, 0.22f);
    craters.disc({-0.16f, -0.36f}, 0.13f);
    craters.disc({0.36f, -0.42f}, 0.1f);
    craters.disc({0.1f, 0.56f}, 0.08f);
  });
}

void addClockSprites() {
  addSprite("clock.face", [](Painter& p, Rect r, Color tint) {
    drawMedal(p, r, color::kMarble, tint);
    const Pen marks(p, r, tinted(color::kInk, tint));
    for (int i = 0; i < 60; ++i) {
      const bool fifth = i % 12 == 0;
      const auto at = [&](float radius) { return Pen::arcPoints({}, radius, float(i) * 6, float(i) * 6, radius)[0]; };
      marks.line({at(fifth ? 0.58f : 0.7f), at(0.76f)}, fifth ? 0.05f : 0.018f);
    }
  });
  addSprite("clock.hand", [](Painter& p, Rect r, Color tint) {
    const Pen hand(p, r, tinted(color::kDarkTerracotta, tint));
    hand.area({{-0.045f, -0.14f}, {-0.03f, 0.5f}, {0, 0.66f}, {0.03f, 0.5f}, {0.045f, -0.14f}});
    hand.disc({}, 0.09f);
  });
}

void addBadges() {
  addSprite("eye.white", [](Painter& p, Rect r, Color tint) {
    std::vector<Vec2> lids;
    for (int i = 0; i <= 24; ++i) {
      const float t = float(i) / 24, side = std::sin(t * 2 * std::numbers::pi_v<float>);
      const float x = -std::cos(t * 2 * std::numbers::pi_v<float>);
      lids.push_back(r.centre() + Vec2{x * r.width * 0.48f, side * std::abs(side) * r.height * 0.42f});
    }
    p.polygon(lids, {tinted(Color::hex(0xFFFDF6), tint), tinted(Color::hex(0xD9D2C4), tint)});
    p.line(lids, r.height * 0.06f, tinted(color::kInk, tint), true);
  });
  addSprite("eye.pupil", [](Painter& p, Rect r, Color tint) {
    p.disc(r.centre(), r.width * 0.5f, {tinted(Color::hex(0x8FA04A), tint), tinted(Color::hex(0x4E5C28), tint)});
    p.disc(r.centre(), r.width * 0.25f, tinted(color::kInk, tint));
    p.disc(r.centre() + Vec2{-r.width * 0.16f, r.width * 0.16f}, r.width * 0.09f, tint);
  });
  const auto twins = [](const Pen& pen) {
    pen.star({-0.3f, 0.42f}, 0.2f);
    pen.star({0.3f, 0.42f}, 0.2f);
  };
  addSprite("badge.move", [twins](Painter& p, Rect r, Color tint) {
    drawMedal(p, r, color::kBlue, tint);
    const Pen pen(p, r, tinted(color::kMarble, tint));
    twins(pen);
    for (const float x : {-0.3f, 0.14f}) {  // two steps onwards
      pen.area({{x - 0.12f, 0.12f}, {x + 0.22f, -0.18f}, {x - 0.12f, -0.48f}, {x, -0.18f}});
    }
  });
  addSprite("badge.build", [twins](Painter& p, Rect r, Color tint) {
    drawMedal(p, r, color::kTerracotta, tint);
    const Pen pen(p, r, tinted(color::kMarble, tint));
    twins(pen);
    pen.bar({-0.42f, -0.5f, 0.84f, 0.26f}, 0.04f);
    pen.bar({-0.28f, -0.2f, 0.56f, 0.24f}, 0.04f);
  });
}

}  // namespace

void addGodEffects(App& app) {
  addHeavenlyBodies();
  addClockSprites();
  addBadges();

  app.addTemplate("Hermes1ParticleEffect", [](Object& o) { addAfterImage(o, kBlue); });
  app.addTemplate("Hermes2ParticleEffect", [](Object& o) { addAfterImage(o, kOrange); });
  app.addTemplate("TheseusSwordThrowPrefab", addSword);
  app.addTemplate("HypnusEffectPrefab", addSleep);
  app.addTemplate("AresSpearOutParticleSystem", addFlyingSpear);
  app.addTemplate("AresSpearInParticleSystem", addStuckSpear);
  app.addTemplate("HeraclesThrowParticleSystem", addBoulder);
  app.addTemplate("CharonSpawnParticleSystem", addFerry);
  app.addTemplate("ZeusSpawnParticleSystem", addThundercloud);
  app.addTemplate("ZeusBurstParticleEffect", addLightning);
  app.addTemplate("PoseidonSpawnParticleSystem", addWaves);
  app.addTemplate("MorpheusSandParticleSystem", addSand);
  app.addTemplate("AsteriaPointLight", [](Object& o) {
    auto& light = o.add<PointLight>();
    light.intensity = 20, light.range = 6, light.color = {0.09f, 0.1f, 0.12f, 1};  // bright enough for one tower
    o.add<AsteriaLightController>();
  });

  app.addTemplate("AtlasUIPrefab", [](Object& o) { addReveal(o, "earth"); });
  app.addTemplate("SeleneUIPrefab", [](Object& o) { addReveal(o, "moon"); });
  app.addTemplate("ChronosUIPrefab", addClock);
  app.addTemplate("GraeaeEyeUIPrefab", addEye);
  app.addTemplate("CastorAndPollux_Move", [](Object& o) { addTwinBadge(o, "badge.move"); });
  app.addTemplate("CastorAndPollux_Build", [](Object& o) { addTwinBadge(o, "badge.build"); });
}

}  // namespace scenes
