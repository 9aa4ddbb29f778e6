#include "scenes/title_art.h"

#include <algorithm>
#include <cmath>

#include "runtime/model.h"
#include "runtime/renderer.h"
#include "scenes/board_look.h"
#include "scenes/clay_body.h"
#include "scenes/giants.h"
#include "scenes/parts.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

Object& layer(Object& parent, std::string name) {
  Box& box = widget(parent, std::move(name), {kCentre, {0, 0}, {1920, 1080}});
  box.stretch();
  return box.object();
}

// Things in space as a flat picture: where it lies from its layer's origin, how much of space it shows, and from where.
struct View {
  Vec2 middle, size;
  float units;  // that it is high
  Vec3 towards{};
  Vec3 angles{8, 0, 0};
};

Object& stagePicture(Object& parent, std::string name, const View& view) {
  App& app = parent.app();
  Object& stage = app.create(name + "Stage");
  Object& eye = app.create("Eye", &stage);
  eye.setLocalAngles(view.angles);
  eye.setLocalPosition(view.towards - turnOf(view.angles) * Vec3{0, 0, 40});
  eye.add<Camera>().orthographicSize = view.units / 2;
  auto& sun = app.create("Sun", &stage).add<DirectionalLight>();
  sun.from = {-0.5f, 0.9f, -1.5f};
  sun.shadowRadius = view.units;
  Picture& picture = scenes::picture(parent, std::move(name), {kCentre, view.middle, view.size}, "");
  picture.stage = stage.add<Stage>();
  picture.stage->view = "title." + picture.object().parent()->name() + picture.object().name();
  showWhenMade(picture);
  picture.takesTaps = false;
  return stage;
}

// On a low screen all of the scenery gets smaller, so that the giants keep their heads.
class FitsHeight : public Component {
 public:
  void awaken() override { fit(); }
  void frameStep() override { fit(); }

 private:
  void fit() { object().setLocalScale(std::clamp(app().screenHeight() / 1060, 0.7f, 1.f)); }
};

Object& anchor(Object& title, std::string name) {
  return widget(title, std::move(name), {kCentre, {0, 0}, {0, 0}}).object();
}

Object& flat(Object& parent, std::string name, Vec2 at, Vec2 size, std::string_view sprite) {
  Picture& face = picture(parent, std::move(name), {kCentre, at, size}, sprite);
  face.takesTaps = false;
  face.keepPixels = true;
  return face.object();
}

// --- What is flat

void drawSky(Painter& p, Rect r, Color tint) {
  const Color top = Color::hex(0x2F8FC4), middle = Color::hex(0x8FD3EA), low = Color::hex(0xF3F1DC);
  const float horizon = r.y + 140;
  p.rounded({r.x, horizon + 900, r.width, r.y + r.height - horizon - 900}, 0, top * tint);
  p.rounded({r.x, horizon + 260, r.width, 648}, 0, {top * tint, middle * tint});
  p.rounded({r.x, horizon - 60, r.width, 328}, 0, {middle * tint, low * tint});
  p.rounded({r.x, r.y, r.width, horizon - 59 - r.y}, 0, low * tint);
  // The morning sun behind the island.
  const Vec2 sun{r.x + r.width / 2, horizon + 150};
  for (int i = 0; i < 28; ++i) {
    const float a = (float(i) * 360 / 28 + 4) * kRadians, wide = (i % 2 ? 2.2f : 3.6f) * kRadians, x = std::sin(a),
                y = std::cos(a);
    // As far as the picture goes: on the way down to the island one sees all of it.
    const float aside = r.width / 2 / std::max(std::abs(x), 0.01f),
                along = (y > 0 ? r.y + r.height - sun.y : sun.y - r.y) / std::max(std::abs(y), 0.01f);
    const float far = std::min(aside, along);
    const Vec2 ray[] = {sun, sun + Vec2{std::sin(a - wide), std::cos(a - wide)} * far,
                        sun + Vec2{std::sin(a + wide), std::cos(a + wide)} * far};
    p.polygon(ray, Color{1, 1, 0.92f, 0.07f}.fade(tint.a));
  }
  for (const auto& [radius, strength] : {std::pair{620.f, 0.30f}, {360.f, 0.42f}, {170.f, 0.6f}})
    p.shadow({sun.x - radius * 0.2f, sun.y - radius * 0.2f, radius * 0.4f, radius * 0.4f}, radius * 0.2f, radius * 1.6f,
             Color{1, 0.98f, 0.86f, strength}.fade(tint.a));
}

float chance(int i) {
  const float x = std::sin(float(i) * 12.9898f) * 43758.5453f;
  return x - std::floor(x);
}

void drawWater(Painter& p, Rect r, Color tint) {
  const float top = r.y + r.height;
  p.rounded({r.x, top - 260, r.width, 260}, 0, {Color::hex(0x8CD3DC) * tint, Color::hex(0x2F9CBE) * tint});
  p.rounded({r.x, r.y, r.width, r.height - 259}, 0, {Color::hex(0x2F9CBE) * tint, Color::hex(0x14587F) * tint});
  for (int i = 0; i < 150; ++i) {  // small waves, larger towards the viewer
    const float near = chance(i) * chance(i + 900), y = top - 14 - near * (r.height - 40);
    const float width = 26 + 150 * near, x = r.x + chance(i + 300) * (r.width - width);
    p.rounded({x, y, width, 2 + 5 * near}, 3, Color{1, 1, 1, 0.10f + 0.16f * chance(i + 500)}.fade(tint.a));
  }
  for (int i = 0; i < 46; ++i) {  // the sun on them
    const float near = chance(i + 50) * 0.5f, y = top - 8 - near * r.height, spread = 60 + 420 * near;
    p.rounded({r.x + r.width / 2 + (chance(i + 77) - 0.5f) * spread * 2, y, 30 + 90 * near, 2 + 5 * near}, 3,
              Color{1, 0.97f, 0.82f, 0.5f}.fade(tint.a));
  }
}

void drawFoam(Painter& p, Rect r, Color tint) {
  const Vec2 c = r.centre();
  for (const auto& [share, strength] : {std::pair{1.f, 0.2f}, {0.93f, 0.3f}, {0.86f, 0.55f}}) {
    std::vector<Vec2> ring;
    for (int i = 0; i < 180; ++i) {
      const float a = float(i) * 2 * kRadians,
                  rough = 1 + 0.014f * std::sin(a * 9 + share * 20) + 0.008f * std::sin(a * 23);
      ring.push_back(c + Vec2{std::cos(a) * r.width, std::sin(a) * r.height} * (0.5f * share * rough));
    }
    p.polygon(ring, Color{1, 1, 1, strength}.fade(tint.a));
  }
}

// --- What stands in space

Object& thing(Object& parent, std::string name, std::shared_ptr<const Mesh> mesh, Material material, Vec3 place,
              float yaw = 0, float size = 1) {
  Object& o = parent.app().create(std::move(name), &parent);
  o.setLocalPosition(place);
  o.setLocalAngles({0, yaw, 0});
  o.setLocalScale(size);
  auto& model = o.add<MeshRenderer>();
  model.mesh = std::move(mesh);
  model.material = std::move(material);
  return o;
}

Object& scenery(Object& parent, Scenery kind, Vec3 place, float yaw = 0, float size = 1, int variant = 0) {
  return thing(parent, "Scenery", sceneryMesh(kind, variant), sceneryMaterial(kind), place, yaw, size);
}

// A match in full swing.
void addIsland(Object& stage) {
  Object& board = stage.app().create("Board", &stage);
  addGround(board);
  board.child("Sea")->setActive(false);
  Object& extras = stage.app().create("Extras", &stage);
  addScenery(extras);
  for (Object* o : extras.children())
    if (o->name() == "boat" || o->name() == "cloud") o->setActive(false);
  constexpr int kTowers[5][5] = {{1, 0, 0, 2, 0}, {0, 3, 1, 0, 1}, {0, 2, 4, 3, 0}, {1, 0, 2, 0, 0}, {0, 0, 1, 0, 2}};
  auto top = [&](int x, int z) {
    float y = 0;
    for (int level = 0; level < kTowers[z + 2][x + 2]; ++level) y += pieceHeight(Piece(level)) * kStacked;
    return squarePlace(x, z) + Vec3{0, y, 0};
  };
  for (int z = -2; z <= 2; ++z)
    for (int x = -2; x <= 2; ++x) {
      Vec3 at = squarePlace(x, z);
      for (int level = 0; level < kTowers[z + 2][x + 2]; ++level) {
        thing(board, "Piece", pieceMesh(Piece(level)), pieceMaterial(Piece(level)), at);
        at.y += pieceHeight(Piece(level)) * kStacked;
      }
    }
  const std::tuple<int, int, int> workers[] = {{0, 1, 0}, {0, -1, 1}, {1, 0, -1}, {1, -2, 1}};
  int number = 0;
  for (const auto& [player, x, z] : workers)
    thing(board, "Worker", workerMesh(number++ % 2, player == 1), workerMaterial(color::kPlayers[player]),
          top(x, z) + Vec3{0, kWorkerHeight / 2, 0});
}

void addCloud(Object& stage, int seed, Vec3 place, float size, float haze = 0) {
  const int shape = seed % kCloudShapes;
  Object& o = addClay(stage, "Cloud" + std::to_string(shape), [=] { return cloudShape(shape); }, kCloudCell, {});
  o.setLocalPosition(place);
  o.setLocalScale(size);
  o.get<MeshRenderer>()->material = cloudMaterial(haze);
}

// --- The pictures. Each lies on an anchor of its own, which the title moves.

Object& addPlain(Object& title, const char* name, Vec2 at, Vec2 size, std::string_view sprite) {
  Object& made = anchor(title, name);
  flat(made, "Picture", at, size, sprite);
  return made;
}

// `furnish` puts things onto its stage.
template <class Furnish>
Object& addView(Object& title, const char* name, const View& view, Furnish furnish) {
  Object& made = anchor(title, name);
  furnish(stagePicture(made, "Picture", view));
  return made;
}

Object& addHorizon(Object& title) {
  return addView(title, "CloudBackHorizon", {{791, 180}, {2900, 200}, 3, {0, 0.7f, 0}}, [](Object& stage) {
    for (int i = 0; i < 9; ++i)  // the last one on the left: both sides end beyond the widest screen
      addCloud(stage, i, {-16 + 5.4f * float(i < 8 ? i : -1), 0, float(i % 2)}, 0.9f + 0.5f * chance(i), 0.2f);
  });
}

Object& addSmallCloud(Object& title, const char* name, Vec2 middle, Vec2 size, int seed) {
  return addView(title, name, {middle, size, 2.6f, {0, 0.7f, 0}}, [seed](Object& stage) {
    addCloud(stage, seed, {0, 0.5f, 0}, 1, 0.1f);
  });
}

Object& addFarIsland(Object& title) {
  return addView(title, "FarIsland", {{-240, 60}, {380, 170}, 5, {0, 1.7f, 0}}, [](Object& stage) {
    const auto shape = [] {
      return Clay()
          .melt(0.6f)
          .ball({0, -0.4f, 0}, {4.6f, 1.3f, 2})
          .ball({-1.6f, 0.4f, 0}, {1.7f, 1.7f, 1.4f})
          .ball({0.2f, 0.4f, 0}, {2, 1, 1.4f});
    };
    addClay(stage, "FarIsland", shape, 0.1f, {.color = Color::hex(0x9DB49A)});
  });
}

Object& addBoat(Object& title, const char* name, const View& view, float yaw, int variant = 0) {
  return addView(title, name, view, [=](Object& stage) { scenery(stage, Scenery::kBoat, {}, yaw, 1, variant); });
}

// A part of a view, so large and so far from its middle.
View part(const View& whole, Vec2 at, Vec2 size) {
  const float unit = whole.units / whole.size.y;
  return {whole.middle + at, size, size.y * unit, whole.towards + turnOf(whole.angles) * Vec3{at.x, at.y, 0} * unit,
          whole.angles};
}

// Closed eyes, which are seen for a moment now and then.
class Blink : public Component {
 public:
  explicit Blink(double every) : every_(every) {}
  void frameStep() override {
    bool& visible = object().get<Picture>()->visible;
    if (drawn_) visible = std::fmod(app().clock.time, every_) < 0.13;
    drawn_ = drawn_ || visible;  // the first time while nobody sees it: that takes longest
  }

 private:
  double every_;
  bool drawn_ = false;
};

// They rise out of the clouds.
Object& addGiant(Object& title, const char* name, float x, Vec2 eyes, double blinks, void (*body)(Object&, bool)) {
  const View view{{x, -65}, {900, 911}, 8.3f, {0, -0.95f, 0}};
  Object& made = addView(title, name, view, [body](Object& stage) {
    body(stage, false);
    for (int i = 0; i < 6; ++i)
      addCloud(stage, i, {-2.35f + 0.94f * float(i), -4.2f + 0.3f * float(i % 2), -2.4f - 0.5f * float(i % 2)},
               0.5f + 0.08f * float(i % 3));
  });
  body(stagePicture(made, "Lids", part(view, eyes, {150, 100})), true);
  made.child("Lids")->add<Blink>(blinks);
  return made;
}

Object& addMatch(Object& title) {
  Object& island = anchor(title, "Island");
  flat(island, "Foam", {0, -300}, {840, 190}, "title.foam");
  addIsland(stagePicture(island, "Picture", {{0, -75}, {980, 610}, 19, {0, 1.2f, 0}, {30, -22, 0}}));
  return island;
}

Object& addGrass(Object& title) {
  return addView(title, "Grass", {{0, 40}, {3200, 640}, 8, {0, 0.6f, 0}, {14, 0, 0}}, [](Object& stage) {
    const auto shape = [] {
      return Clay()
          .melt(1.2f)
          .ball({-13, -3.2f, 0}, {7, 4.4f, 4})
          .ball({13, -3.3f, 0}, {7, 4.2f, 4})
          .ball({0, -6.6f, 0}, {24, 4.2f, 5});
    };
    addClay(stage, "Grass", shape, 0.2f, {.color = color::kOlive});
    for (const auto& [kind, x, y, size] : {std::tuple{Scenery::kCypress, -12.2f, 1.1f, 1.5f},
                                           {Scenery::kCypress, -11.2f, 1.0f, 1.15f},
                                           {Scenery::kOlive, -9.4f, 0.55f, 1.3f},
                                           {Scenery::kSheep, -10.6f, 1.05f, 0.95f},
                                           {Scenery::kCypress, 12.4f, 0.9f, 1.4f},
                                           {Scenery::kOlive, 10.6f, 0.7f, 1.25f},
                                           {Scenery::kSheep, 11.35f, 0.8f, 1.1f},
                                           {Scenery::kSheep, 13.6f, 1.05f, 1}})
      scenery(stage, kind, {x, y, -0.6f}, x * 25, size);
  });
}

Object& addFrontClouds(Object& title) {
  return addView(title, "FrontClouds", {{0, -600}, {3000, 400}, 4.4f, {0, 1, 0}}, [](Object& stage) {
    for (int i = 0; i < 6; ++i)
      addCloud(stage, i,
               {(i < 3 ? -16.f : 9.5f) + 3.2f * float(i % 3), -0.05f - 0.2f * float(i % 3 == (i < 3 ? 2 : 0)), 0},
               1.2f);
  });
}

// Through these one flies down.
Object& addCloudCover(Object& screen) {
  Object& clouds = layer(screen, "CloudLayer");
  clouds.add<CanvasGroup>().takesTaps = false;
  const float high = screen.app().aspect() < 1.5f ? 2050 : 1700;  // of each; nothing may look out below
  const auto cover = [&](const char* name, float x, Vec2 size) {
    addView(clouds, name, {{x, 0}, size, size.y / 100, {}, {}}, [&](Object& stage) {
      stage.child("Sun")->get<DirectionalLight>()->from = {-0.75f, 1, -0.45f};  // that they have dark feet
      // Larger and closer from row to row; none reaches the picture's sides.
      for (int i = 0; i < int(size.y / 34); ++i) {
        const float row = float(i) / 5, large = (0.8f + 0.13f * row) * (0.8f + 0.4f * chance(i + 9));
        const float along = (float(i % 5) - 2.4f + 0.8f * chance(i + int(x))) / 2.4f;
        addCloud(stage, i * 7 / 3,
                 {(size.x / 200 - 2.1f * large) * along, size.y / 200 - 1.1f - 1.6f * row + chance(i), -3 * row}, large,
                 0.3f - 0.03f * row);
      }
    });
  };
  cover("CloudBank", 0, {2300, high});
  cover("leftArea", -560, {1700, high});
  cover("rightArea", 560, {1700, high});
  return clouds;
}

}  // namespace

IntroTransition::Pictures addTitlePictures(Object& screen) {
  addSprite("title.sky", drawSky);
  addSprite("title.water", drawWater);
  addSprite("title.foam", drawFoam);
  Object& title = layer(screen, "TitleLayer");
  title.add<FitsHeight>();
  return {
      .m_verticalLayer = title,
      .m_titleSky = addPlain(title, "Sky", {0, 720}, {2900, 1640}, "title.sky"),
      .m_titleCloudBackHorizon = addHorizon(title),
      .m_titleCloudBackLeft = addSmallCloud(title, "CloudBackLeft", {-160, 1290}, {560, 230}, 20),
      .m_titleCloudBackRight = addSmallCloud(title, "CloudBackRight", {700, 2900}, {640, 260}, 31),
      .m_titleWater = addPlain(title, "Water", {0, -40}, {2900, 900}, "title.water"),
      .m_titleFarIsland = addFarIsland(title),
      .m_titleBoatRight = addBoat(title, "BoatRight", {{90, 60}, {130, 140}, 3.2f, {0, 1.3f, 0}}, 235, 1),
      .m_titleBoatLeft = addBoat(title, "BoatLeft", {{-300, 20}, {110, 120}, 3.2f, {0, 1.3f, 0}}, 130),
      .m_titleAphrodite = addGiant(title, "Aphrodite", 165, {-80, 260}, 5.3, addAphrodite),
      .m_titlePoseidon = addGiant(title, "Poseidon", -155, {25, 281}, 6.7, addPoseidon),
      .m_titleIsland = addMatch(title),
      .m_titlePoseidonHand =
          addView(title, "PoseidonHand", {{130, 0}, {420, 360}, 3.6f, {1.3f, 0.1f, 0}}, addPoseidonsHand),
      .m_titleBoatBottom = addBoat(title, "BoatBottom", {{150, 60}, {260, 260}, 3.4f, {0, 1.3f, 0}, {14, 0, 0}}, 215),
      .m_titleFGGrass = addGrass(title),
      .m_titleFGCloudLayer = addFrontClouds(title),
      .m_verticalCloudLayer = addCloudCover(screen),
  };
}

bool titleIsMissing(App& app) { return app.onDraw && (isBeingMade(app) || lacksPictures(app)); }

Object& addLogo(Object& ui) {
  Text& logo = text(ui, "Logo", {kTitleLogo, {0, 0}, {900, 180}}, "KELVARION", 104, color::kMarble, Font::kTitle);
  logo.shadow = {0.05f, 0.2f, 0.3f, 0.55f};
  logo.object().add<CanvasGroup>().takesTaps = false;
  return logo.object();
}

Object& addPublisher(Object& parent, const Place& place) {
  const bool onCloud = parent.app().aspect() <= 1.35f;
  Text& logo = text(parent, "PublisherLogo", place, "ZELMOR", place.size.y * 0.375f,
                    onCloud ? color::kInk : color::kMarble, Font::kTitle);
  if (!onCloud) logo.shadow = {0.08f, 0.2f, 0.32f, 0.8f};
  return logo.object();
}

Object& addSplash(Object& screen) {
  Object& splash = layer(screen, "PublisherSplash");
  splash.add<CanvasGroup>().takesTaps = false;
  Picture& night = picture(splash, "Backdrop", {kCentre, {0, 0}, {1920, 1080}}, "", color::kDarkNight);
  night.object().get<Box>()->stretch();
  night.object().add<CanvasGroup>();
  text(splash, "Logo", {kCentre, {0, 0}, {700, 300}}, "ZELMOR", 110, color::kMarble, Font::kTitle)
      .object()
      .add<CanvasGroup>();
  return splash;
}

}  // namespace scenes
