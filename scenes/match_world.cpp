#include "scenes/match_world.h"

#include <string>

#include "app/title/lasting_objects.h"
#include "match/catalogue/seat_color.h"
#include "match/model/match.h"
#include "presentation/camera_controller.h"
#include "presentation/scenery.h"
#include "presentation/selected_worker.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "runtime/sound.h"
#include "scenes/board_look.h"
#include "scenes/look.h"
#include "scenes/particle_presets.h"

namespace scenes {

using namespace runtime;
using preset::Style;

namespace {

Object& addBody(Object& parent, std::string name, std::shared_ptr<const Mesh> mesh, Material material,
                Vec3 place = {}) {
  Object& body = parent.app().create(std::move(name), &parent);
  body.setLocalPosition(place);
  auto& model = body.add<MeshRenderer>();
  model.mesh = std::move(mesh);
  model.material = std::move(material);
  return body;
}

// --- Workers

void addWorker(Object& o, int worker) {
  auto& pawn = o.add<PawnManager>();
  const std::pair<Material PawnManager::*, Color> coats[] = {
      {&PawnManager::MatWhite, coat::kWhite},   {&PawnManager::MatBlue, coat::kBlue},
      {&PawnManager::MatPink, coat::kPink},     {&PawnManager::MatTan, coat::kTan},
      {&PawnManager::MatOrange, coat::kOrange}, {&PawnManager::MatPurple, coat::kPurple}};
  for (const auto& [material, color] : coats) pawn.*material = workerMaterial(color);
  pawn.body = [worker](bool crest, bool wreath) { return workerMesh(worker, crest, wreath); };
  o.add<Collider>();
  addBody(o, "Body", workerMesh(worker, false), workerMaterial({}), {0, kWorkerHeight / 2, 0});
}

// --- Squares: only a place to tap and a light that says "build here"; the ground is drawn as one piece.

ParticleSystem& addFlame(Object& parent, std::string name, ParticleStyle style, Color color) {
  auto& flame = parent.app().create(std::move(name), &parent).add<ParticleSystem>();
  flame.style = std::move(style);
  flame.startColor = color;
  flame.playWhenShown = flame.removesItself = false;
  return flame;
}

void addSquare(Object& o) {
  constexpr float kHalf = 1.267f;  // of the way to the next one: no tap falls between them
  o.add<Collider>().box = Bounds{{-kHalf, -0.01f, -kHalf}, {kHalf, 0, kHalf}};
  ParticleSystem& flame = addFlame(o, "Flame Enchant", {.life = 0.3f}, {});
  flame.object().setLocalPosition({0, 0.1f, 0});
  // The outline of the next block; rings are for steps.
  addFlame(flame.object(), "Outline",
           {.shape = Style::kTile,
            .edge = preset::kEdge,
            .burst = 1,
            .life = 0.3f,
            .size = 1.8f,
            .endSize = 1.8f,
            .speed = 0,
            .pulse = 0.05f},
           {});
  addFlame(flame.object(), "Sparkles",
           {.shape = Style::kSpark,
            .source = Style::kGroundCircle,
            .rate = 9,
            .life = 1,
            .size = 0.16f,
            .endSize = 0.02f,
            .speed = 0,
            .lift = 1.2f,
            .area = {0.9f, 0, 0}},
           Color::bytes(255, 255, 181));
  addFlame(flame.object(), "Ray",
           {.shape = Style::kDisc,
            .burst = 1,
            .life = 0.3f,
            .size = 0.5f,
            .endSize = 0.5f,
            .speed = 0,
            .pulse = 0.12f,
            .flat = true},
           {1, 1, 1, 0.5f});
  o.add<Grid>().m_FlameEnchant = flame;
}

// --- Tokens

Material plain(Color color) {
  Material m;
  m.color = color;
  return m;
}

ParticleSystem& addGlow(Object& parent, std::string name, Color color) {
  ParticleSystem& glow = addFlame(parent, std::move(name),
                                  {.shape = ParticleStyle::kSpark,
                                   .source = ParticleStyle::kGroundCircle,
                                   .rate = 8,
                                   .life = 0.9f,
                                   .size = 0.14f,
                                   .endSize = 0.02f,
                                   .speed = 0,
                                   .lift = 1,
                                   .area = {0.6f, 0, 0}},
                                  color);
  return glow;
}

// Around a token: whose it is, where both players have the same god.
void addRim(Object& token, float radius) {
  Object& rim = token.app().create("Rim", &token);
  constexpr float kBelow = -0.02f;  // the lid that closes it would hide a flat token
  rim.add<MeshRenderer>().mesh =
      Mesh::turned({{radius, 0}, {radius + 0.16f, 0}, {radius + 0.16f, 0.1f}, {radius, 0.14f}, {radius, kBelow}}, 32);
  rim.setActive(false);
}

// A coin; its face holds, as code counts them, two plain children, the glow of either player, and what is its own.
void addCoin(Object& o, const char* tag, Color face, const char* emblem, bool sparkles) {
  o.setTag(tag);
  Object& coin =
      addBody(o, "Coin", Mesh::turned({{0.62f, 0}, {0.7f, 0.05f}, {0.7f, 0.14f}, {0.6f, 0.18f}, {0.01f, 0.18f}}, 28),
              plain(face));
  App& app = o.app();
  auto& picture = app.create("Emblem", &coin).add<ParticleSystem>();
  picture.object().setLocalPosition({0, 0.24f, 0});
  picture.style = {.shape = ParticleStyle::kGlyph,
                   .glyph = emblem,
                   .burst = 1,
                   .size = 0.8f,
                   .endSize = 0.8f,
                   .speed = 0,
                   .flat = true};
  picture.style.endColor = {};
  picture.startColor = color::kInk;
  addRim(coin, 0.68f);
  addGlow(coin, "GlowBlue", color::kPlayers[0]);
  addGlow(coin, "GlowOrange", color::kPlayers[1]);
  if (!sparkles) return;
  app.create("Edge", &coin);
  ParticleSystem& falling = addGlow(coin, "Falling", color::kGold);
  falling.style.lift = -1;
  falling.looping = false;
  falling.duration = 2;
}

void addWhirlpool(Object& o) {
  o.setTag("WhirpoolToken");
  Object& pool = addBody(o, "Pool", Mesh::turned({{0.95f, 0}, {1, 0.04f}, {0.55f, 0.07f}, {0.01f, 0.02f}}, 32),
                         plain(Color::bytes(60, 170, 190)));
  App& app = o.app();
  app.create("Foam", &pool);
  addRim(pool, 0.98f);
  addGlow(pool, "GlowBlue", color::kPlayers[0]);
  addGlow(pool, "GlowOrange", color::kPlayers[1]);
  Object& turning = app.create("Turning", &o);
  for (const char* name : {"Inner", "Outer"}) {
    auto& spiral = app.create(name, &turning).add<ParticleSystem>();
    spiral.object().setLocalPosition({0, 0.12f, 0});
    const float size = name[0] == 'I' ? 1.1f : 1.8f;
    spiral.style = {.shape = ParticleStyle::kGlyph,
                    .source = ParticleStyle::kPoint,
                    .glyph = "glyph.spiral",
                    .burst = 1,
                    .size = size,
                    .endSize = size,
                    .speed = 0,
                    .spin = name[0] == 'I' ? -160.f : -90.f,
                    .flat = true};
    spiral.style.endColor = {};
    spiral.startColor = {1, 1, 1, 0.75f};
  }
  addFlame(o, "ParticleStream",
           {.shape = ParticleStyle::kDrop,
            .source = ParticleStyle::kGroundCircle,
            .rate = 14,
            .life = 0.8f,
            .size = 0.14f,
            .endSize = 0.04f,
            .speed = -0.6f,
            .lift = 0.6f,
            .area = {0.9f, 0, 0}},
           Color::bytes(190, 236, 246));
}

// An arrow on the ground, along its own forward axis.
std::shared_ptr<const Mesh> arrowMesh(float length, float width) {
  auto mesh = std::make_shared<Mesh>();
  const float l = length / 2, neck = l - width, w = width / 2;
  const Vec2 outline[] = {{-w * 0.5f, -l}, {-w * 0.5f, neck}, {-w, neck},    {0, l},
                          {w, neck},       {w * 0.5f, neck},  {w * 0.5f, -l}};
  for (Vec2 p : outline) mesh->points.push_back({p.x, 0, p.y});
  mesh->faces.push_back({{2, 3, 4}, {}, 0});
  mesh->faces.push_back({{0, 1, 5, 6}, {}, 0});
  mesh->finish();
  return mesh;
}

// Dark around light, so that it shows on grass and on marble.
void addArrow(Object& o, const char* tag, Color color) {
  o.setTag(tag);
  Object& edge = addBody(o, "Edge", arrowMesh(2.1f, 1.3f), plain(color::kInk));
  Object& face = addBody(edge, "Arrow", arrowMesh(1.7f, 0.95f), plain(color), {0, 0.02f, 0});
  edge.setLocalAngles({0, 90, 0});
  for (Object* part : {&edge, &face}) part->get<MeshRenderer>()->castsShadow = false;
}

// Stands beside the board, where every player sees it.
void addBesideToken(Object& o, const char* tag, Vec3 place, Color face, Color arrow) {
  o.setTag(tag);
  o.setLocalPosition(place);
  Object& plate =
      addBody(o, "Plate", Mesh::turned({{1.3f, 0}, {1.4f, 0.08f}, {1.4f, 0.24f}, {1.25f, 0.3f}, {0.01f, 0.3f}}, 32),
              plain(face));
  addBody(plate, "Arrow", arrowMesh(2, 1), plain(arrow), {0, 0.34f, 0}).setLocalAngles({0, -67.5f, 0});
}

void addSetUpSquare(Object& o, float width, Color color) {
  Material glass = plain(color);
  glass.opacity = 0.5f;
  addBody(o, "Tile", Mesh::box({width, 0.05f, width}), glass).get<MeshRenderer>()->castsShadow = false;
}

void addHadesIsland(Object& o) {
  o.setTag("HadesEffect");
  Material rock = plain(Color::hex(0x33283A));
  rock.texture = Texture::kStone;
  addBody(o, "Rock", Mesh::turned({{12.2f, 2.9f}, {12, 3.5f}, {11.5f, 3.6f}, {11.25f, 3.12f}, {9, 3.12f}}, 40), rock);
}

// Trees rustle, clouds rain, boats burst, sheep sway and fly.
void wakeScenery(Object& extras) {
  for (Object* thing : extras.children()) {
    thing->add<Collider>();
    if (thing->name() == "tree") thing->add<Trees>();
    if (thing->name() == "boat") thing->add<Boats>();
    if (thing->name() == "cloud") {
      thing->add<Clouds>();
      ParticleSystem& rain = addFlame(*thing, "Rain",
                                      {.shape = ParticleStyle::kStreak,
                                       .source = ParticleStyle::kBox,
                                       .rate = 60,
                                       .life = 1,
                                       .size = 0.12f,
                                       .endSize = 0.12f,
                                       .speed = 0,
                                       .lift = -9,
                                       .area = {3, 0.5f, 2}},
                                      Color::bytes(150, 205, 230));
      rain.looping = false;
      rain.duration = 4;
    }
    if (thing->name() == "sheep") {
      thing->add<Sheeps>();
      thing->get<MeshRenderer>()->castsShadow = false;  // or the shadows of the whole board are cast anew
      auto& sway = thing->add<AutomaticMovementAnimation>();
      sway.SinRotFreq = {0, 0, 1.3f};
      sway.SinRotAmp = {0, 0, 3};
      sway.stepsPerSecond = 10;
    }
  }
}

void addSelectedRing(App& app) {
  Style ring = preset::ring(0.72f);
  ring.pulse = 0;  // he hops already
  Object& o = addFlame(*app.find("World"), "SelectedWorker", ring, preset::kGold).object();
  ParticleSystem& light =
      addFlame(o, "Light", {.shape = Style::kDisc, .burst = 1, .size = 1.9f, .endSize = 1.9f, .speed = 0, .flat = true},
               {1, 0.92f, 0.6f, 0.6f});
  light.object().setLocalPosition({0, -0.03f, 0});  // below the ring
  o.add<SelectedRing>();
}

void addSnow(App& app) {
  auto& snow = app.create("Snow").add<ParticleSystem>();
  snow.object().setLocalPosition({0, 10, 0});
  snow.playWhenShown = snow.removesItself = false;
  snow.style = {.shape = ParticleStyle::kDisc,
                .source = ParticleStyle::kBox,
                .rate = 37,
                .life = 4,
                .size = 0.14f,
                .endSize = 0.14f,
                .speed = 0,
                .lift = -3,
                .area = {30, 4, 30}};
  snow.style.endColor = {};
}

}  // namespace

void addMatchTemplates(App& app) {
  const SceneParts names;
  for (int worker = 0; worker < 4; ++worker)
    app.addTemplate(names.m_Pawn[std::size_t(worker)], [worker](Object& o) { addWorker(o, worker); });
  for (const auto& [name, piece] : {std::pair{names.m_Base, Piece::kBase},
                                    {names.m_Mid, Piece::kMiddle},
                                    {names.m_Top, Piece::kTop},
                                    {names.m_Dome, Piece::kDome}})
    app.addTemplate(name, [piece = piece](Object& o) {
      o.setTag("Building");
      addBody(o, "Body", pieceMesh(piece), pieceMaterial(piece));
      o.add<Collider>();
      o.add<OnSquare>();
    });
  app.addTemplate(names.m_Grid, addSquare);
  app.addTemplate(names.m_MoeraeSquare, [](Object& o) { addSetUpSquare(o, 5, color::kGold); });
  app.addTemplate(names.m_TartarusSquare, [](Object& o) { addSetUpSquare(o, 2.4f, Color::hex(0x3C326E)); });

  app.addTemplate("TokenTalusCoinPrefab",
                  [](Object& o) { addCoin(o, "", Color::hex(0xC08A4A), "glyph.flame", false); });
  app.addTemplate("TokenClioCoinPrefab",
                  [](Object& o) { addCoin(o, "InspirationToken", Color::hex(0xE2C46A), "glyph.star", true); });
  app.addTemplate("TokenCharybdisWhirlpoolPrefab", addWhirlpool);
  app.addTemplate("AeolusMovementIndicatorPrefab",
                  [](Object& o) { addArrow(o, "AeolusMovementIndicator", color::kMarble); });
  app.addTemplate("SirenMovementIndicatorPrefab",
                  [](Object& o) { addArrow(o, "SirenMovementIndicator", Color::hex(0x3CAABE)); });
  app.addTemplate("WindToken", [](Object& o) {
    addBesideToken(o, "WindToken", {-4.2f, 3.26f, -8.9f}, color::kMarble, Color::hex(0x6FA8C0));
  });
  for (int second : {0, 1})  // each on her player's side: two of them may sing
    app.addTemplate(second ? "SirenToken2" : "SirenToken", [second](Object& o) {
      addBesideToken(o, "SirenToken", second ? Vec3{0, 3.26f, 9.8f} : Vec3{-0.9f, 3.26f, -9.8f},
                     color::kPlayers[second], Color::hex(0x2C7F92));
    });
  app.addTemplate("HadesIslandPrefab", addHadesIsland);
}

void buildMatchWorld(App& app) {
  Object& world = app.create("World");
  Object& board = app.create("Board", &world);
  board.add<Emitter>().event = "event:/Music/Board";
  addGround(board);
  Object& extras = app.create("BoardExtras", &board);
  extras.add<BoardExtras>();
  addScenery(extras);
  wakeScenery(extras);
  app.create("Grids", &world);
  addView(app);
  app.find("Main Camera")->add<CameraController>();
  addSnow(app);
  addSelectedRing(app);
  CreateMusicPlayers(app);
}

}  // namespace scenes
