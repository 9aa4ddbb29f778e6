// Drawing: pixels of small pictures. Colours are compared loosely, as gradients are dithered.
#include <gtest/gtest.h>

#include <fstream>
#include <optional>

#include "runtime/bitmap.h"
#include "runtime/driver.h"
#include "runtime/input.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "runtime/renderer.h"
#include "runtime/widgets.h"
#include "tests/failing_system.h"

namespace runtime {
namespace {

struct DrawingTest : testing::Test {
  Driver game;
  App& app = game.app();
  Renderer renderer{192, 108};
  Camera* camera = nullptr;

  // A view from straight above: one unit is ten pixels, x to the right, z upwards.
  void lookDown() {
    camera = &app.create("Main Camera").add<Camera>();
    camera->orthographicSize = 5.4f;
    camera->background = {0, 0, 0};
    camera->object().setPosition({0, 20, 0});
    camera->object().setAngles({90, 0, 0});
  }
  MeshRenderer& block(Vec3 at, Vec3 size, Color color) {
    Object& o = app.create("block");
    o.setPosition(at);
    auto& model = o.add<MeshRenderer>();
    model.mesh = Mesh::box(size);
    model.material.emission = color;  // as it is, whatever the light
    model.material.color = {0, 0, 0};
    return model;
  }
  Object& canvas() {
    if (Object* known = app.find("Canvas")) return *known;
    Object& made = app.create("Canvas");
    made.add<Canvas>();
    return made;
  }
  // A plain rectangle; its lower left corner and size in pixels of the picture, ten units each.
  Picture& picture(Rect pixels, Color color, Object* parent = nullptr) {
    Object& o = app.create("picture", parent ? parent : &canvas());
    Box& box = o.add<Box>();
    box.anchorLow = box.anchorHigh = box.pivot = {0, 0};
    box.size = {pixels.width * 10, pixels.height * 10};
    box.setAnchored({pixels.x * 10, pixels.y * 10});
    auto& made = o.add<Picture>();
    made.tint = color;
    return made;
  }
  Sprite ring_{"ring", [](Painter& p, Rect r, Color tint) { p.ring(r.centre(), r.width / 2, r.width / 8, tint); }};
  Sprite glow_{"glow", [](Painter& p, Rect r, Color tint) { p.shadow(r, r.width / 2, r.width / 3, tint); }};
  // Pixels from the lower left corner.
  Color at(int x, int y) const {
    const std::uint32_t p = renderer.pixels()[(renderer.height() - 1 - y) * renderer.stride() + x];
    return Color::hex(p & 0xFFFFFF);
  }
  void expect(int x, int y, Color wanted, float spare = 0.02f) {
    const Color c = at(x, y), off = c - wanted;
    EXPECT_LT(std::max({std::abs(off.r), std::abs(off.g), std::abs(off.b)}), spare)
        << x << ", " << y << ": " << c.r << " " << c.g << " " << c.b;
  }
};
constexpr Color kRed{1, 0, 0}, kGreen{0, 1, 0}, kBlue{0, 0, 1}, kBlack{0, 0, 0}, kWhite{1, 1, 1};

TEST_F(DrawingTest, TheNearestIsSeenWhateverCameFirst) {
  lookDown();
  block({0, 2, 0}, {2, 2, 2}, kRed);
  block({0, 0, 0}, {6, 2, 6}, kGreen);
  block({1.5f, 5, 0}, {1, 1, 1}, kBlue);
  renderer.draw(app);
  expect(96, 54, kRed);
  expect(96, 70, kGreen);
  expect(111, 54, kBlue);
  expect(140, 54, kBlack);
}

TEST_F(DrawingTest, EdgesAreSmooth) {
  lookDown();
  MeshRenderer& model = block({0, 0, 0}, {4, 1, 4}, kWhite);
  model.object().setAngles({0, 10, 0});
  renderer.draw(app);
  int between = 0;
  for (int x = 70; x < 122; ++x)
    for (int y = 60; y < 80; ++y) between += at(x, y).g > 0.1f && at(x, y).g < 0.9f;
  EXPECT_GT(between, 30);
  // Neighbours of one surface leave no gap between them.
  for (int x = 80; x < 112; ++x)
    for (int y = 38; y < 70; ++y) expect(x, y, kWhite);
}

TEST_F(DrawingTest, TheSunCastsShadows) {
  lookDown();
  app.create("Sun").add<DirectionalLight>().from = {1, 1, 0};
  MeshRenderer& ground = block({0, -0.5f, 0}, {18, 1, 10}, kBlack);
  ground.material.color = kWhite;
  block({0, 1.5f, 0}, {1, 3, 1}, kBlack);
  renderer.draw(app);
  const float lit = at(130, 54).g, shaded = at(76, 54).g;
  EXPECT_LT(shaded, lit * 0.8f);
  EXPECT_GT(shaded, lit * 0.3f);
  EXPECT_GT(at(30, 54).g, lit * 0.95f);  // beyond the shadow's end

  // Near a high thing less of the sky is seen; it makes no difference elsewhere.
  Object& tower = block({6, 1.5f, 2}, {1, 3, 1}, kBlack).object();
  renderer.draw(app);
  EXPECT_LT(at(165, 74).g, lit * 0.97f);  // on its sunny side
  EXPECT_GT(at(116, 114 - 20).g, lit * 0.97f);
  tower.destroy();

  // What flies high casts none: it would lie far from what is below.
  block({7, 8, -3}, {1, 1, 1}, kBlack);
  renderer.draw(app);
  EXPECT_GT(at(86, 24).g, lit * 0.95f);

  app.ambientLight = 0.1f;
  renderer.draw(app);
  EXPECT_LT(at(130, 54).g, lit * 0.2f);
}

TEST_F(DrawingTest, WhatOneCanSeeThroughHidesBehindNearerThings) {
  lookDown();
  block({0, -1, 0}, {10, 1, 10}, kGreen);
  MeshRenderer& glass = block({0, 1, 0}, {6, 1, 6}, kRed);
  glass.material.opacity = 0.5f;
  block({2, 3, 0}, {1, 1, 1}, kBlue);
  Object& marker = app.create("marker");
  marker.setPosition({-2, 0, 0});  // below the glass
  auto& ring = marker.add<ParticleSystem>();
  ring.style.shape = ParticleStyle::kDisc;
  ring.style.burst = 1;
  ring.style.size = 3;
  ring.style.speed = 0;
  ring.style.color = kWhite;
  ring.play();
  renderer.draw(app);
  expect(116, 54, kBlue);
  expect(96, 80, {0.5f, 0.5f, 0});
  EXPECT_GT(at(76, 54).b, 0.2f);  // the marker shines through
  EXPECT_LT(at(76, 54).b, 0.6f);
}

TEST_F(DrawingTest, WidgetsLieInTheirOrderWithExactEdges) {
  lookDown();
  block({0, 0, 0}, {30, 1, 30}, kGreen);
  picture({10, 10, 40, 20}, kRed);
  picture({30.5f, 10.25f, 40, 20}, kBlue);
  renderer.draw(app);
  expect(20, 20, kRed);
  expect(40, 20, kBlue);
  expect(30, 20, {0.5f, 0, 0.5f});  // half of this pixel
  expect(60, 10, {0, 0.25f, 0.75f});
  expect(9, 20, kGreen);
  expect(80, 20, kGreen);
  app.find("Canvas")->child(std::size_t(0))->setLastSibling();
  renderer.draw(app);
  expect(40, 20, kRed);
}

TEST_F(DrawingTest, GroupsFadeFillsGrowAndViewsCut) {
  Picture& faded = picture({0, 0, 20, 20}, kWhite);
  faded.object().add<CanvasGroup>().opacity = 0.5f;
  picture({5, 5, 10, 10}, kWhite, &faded.object()).object().add<CanvasGroup>().ignoresParents = true;

  for (const auto& [fills, x] : {std::pair{Picture::kUp, 30}, {Picture::kRight, 60}, {Picture::kRadial, 90}}) {
    Picture& p = picture({float(x), 0, 20, 20}, kWhite);
    p.fills = fills;
    p.fillAmount = 0.75f;
  }
  Picture& view = picture({120, 0, 20, 20}, kBlue);
  view.object().add<ScrollView>();
  picture({10, 10, 40, 40}, kRed, &view.object());
  renderer.draw(app);

  expect(2, 2, {0.5f, 0.5f, 0.5f});
  expect(10, 10, kWhite);
  expect(40, 14, kWhite), expect(40, 16, kBlack);  // from below
  expect(74, 10, kWhite), expect(76, 10, kBlack);  // from the left
  expect(95, 5, kWhite), expect(95, 15, kBlack);   // round, from above: the last quarter is missing
  expect(105, 15, kWhite), expect(105, 5, kWhite);
  expect(125, 5, kBlue), expect(135, 15, kRed), expect(145, 15, kBlack), expect(135, 25, kBlack);
}

TEST_F(DrawingTest, AScrollViewFadesOutBelowAsLongAsMoreFollows) {
  addSprite("red", [](Painter& p, Rect r, Color) { p.rounded(r, 0, kRed); });
  Picture& frame = picture({0, 0, 100, 100}, {1, 1, 1, 0});
  auto& view = frame.object().add<ScrollView>();
  Picture& content = picture({0, -100, 100, 200}, {1, 1, 1, 0}, &frame.object());
  picture({0, 0, 50, 200}, kRed, &content.object());
  Picture& kept = picture({50, 0, 50, 200}, kWhite, &content.object());  // pixels, which hide what lies below
  kept.show("red");
  kept.keepPixels = true;
  view.content = content.object().get<Box>();
  view.fade = 400;
  for (int i = 0; i < 2; ++i) renderer.draw(app);
  for (const int x : {25, 75}) expect(x, 60, kRed), expect(x, 20, {0.5f, 0, 0}, 0.04f), expect(x, 0, kBlack, 0.04f);
  view.setPosition({0, 1});
  renderer.draw(app);
  for (const int x : {25, 75}) expect(x, 20, kRed), expect(x, 0, kRed);
}

TEST_F(DrawingTest, WhatChangedIsDrawnAsIfAllWere) {
  lookDown();
  app.create("Sun").add<DirectionalLight>();
  block({0, -0.5f, 0}, {19, 1, 10}, kBlack).material.color = kWhite;
  std::vector<MeshRenderer*> blocks;
  for (int i = 0; i < 12; ++i) {
    blocks.push_back(&block({float(i) * 1.4f - 8, 0.5f, float(i % 4) * 2 - 3}, {1, 1, 1}, kBlack));
    blocks.back()->material.color = {0.5f, 0.7f, 0.9f};
  }
  Picture& panel = picture({10, 80, 30, 20}, {1, 0.5f, 0, 0.5f});
  Object& label = app.create("label", &canvas());
  label.add<Box>().size = {800, 200};
  Text& text = label.add<Text>();
  text.size = 200;
  Object& marker = app.create("marker");
  auto& ring = marker.add<ParticleSystem>();
  ring.style = {.shape = ParticleStyle::kRing, .burst = 1, .size = 3, .endSize = 3, .speed = 0, .pulse = 0.3f};
  ring.play();
  for (int i = 0; i < 60; ++i) {
    marker.setPosition({float(i % 6) - 3, 0.3f, 1});
    if (i == 50) camera->background = {0.2f, 0.3f, 0.4f};
    MeshRenderer& moved = *blocks[std::size_t(app.chance(12))];
    if (i < 40)
      moved.object().setPosition(moved.object().position() +
                                 Vec3{app.random(-1, 1), app.random(0, 0.3f), app.random(-1, 1)});
    if (i % 5 == 0) text.text = std::to_string(i);
    if (i % 7 == 0) panel.visible = !panel.visible;
    if (i < 40 && i % 11 == 0) moved.visible = !moved.visible;
    if (i == 30) camera->object().setAngles({70, 10, 0});
    renderer.draw(app);
    std::optional<NoThreads> system;
    if (i == 20) system.emplace();
    Renderer fresh(192, 108, 3);
    fresh.draw(app);
    for (int y = 0; y < 108; ++y)
      ASSERT_TRUE(std::equal(fresh.pixels() + y * fresh.stride(), fresh.pixels() + y * fresh.stride() + 192,
                             renderer.pixels() + y * renderer.stride()))
          << "step " << i << ", row " << y;
  }
  renderer.draw(app);
  EXPECT_EQ(renderer.changedRows().from, renderer.changedRows().to);  // nothing moved: nothing drawn
}

// Only what looks different is drawn again: a part of a tile, a face where it is seen. So the picture has to be the
// same as one from a new renderer, whatever changed: what lies hidden, what comes to light, patterns, shadows, widgets.
TEST_F(DrawingTest, StepByStepItLooksAsIfDrawnAnew) {
  lookDown();
  app.create("Sun").add<DirectionalLight>().from = {1, 1, 0};
  std::vector<MeshRenderer*> blocks;
  for (int i = 0; i < 30; ++i) blocks.push_back(&block({}, {2, 1, 2}, kRed));
  MeshRenderer& ground = block({0, -2, 0}, {30, 1, 8}, kBlack);
  ground.material.color = kGreen;
  ground.material.texture = Texture::kLava;
  ground.material.textureStrength = 0.5f;
  std::vector<Picture*> pictures;
  for (int i = 0; i < 12; ++i) {
    pictures.push_back(&picture({float(i * 37 % 170), float(i * 23 % 90), 20, 20}, kWhite.fade(0.5f)));
    pictures.back()->sprite = i % 2 ? &ring_ : &glow_;
    pictures.back()->keepPixels = i % 3 == 0;
  }
  const Vec3 places[] = {{-5, 0, 0}, {-4, 1, 1}, {-4.5f, 2, 0}, {0, 0, 0}, {1, 1, 0}, {1, 1, 1}, {5, 3, 1}, {5, 2, 1}};
  const Color looks[] = {kRed, kGreen, kBlue, kWhite};
  for (int step = 0; step < 200; ++step) {
    MeshRenderer& changed = *blocks[std::size_t(app.chance(30))];
    if (step < 30) blocks[std::size_t(step)]->object().setPosition(places[step % 8]);
    if (step % 9 < 3) changed.object().setPosition(places[app.chance(8)]);
    if (step % 33 == 0) changed.visible = !changed.visible;
    if (step % 2 == 0) changed.material.emission = looks[app.chance(4)];
    if (step % 5 < 3) ground.material.textureOffset.y += 0.01f;
    Box& box = *pictures[std::size_t(app.chance(12))]->object().get<Box>();
    if (step % 4 < 3) box.setAnchored(box.anchored() + Vec2{app.random(-30, 30), app.random(-30, 30)});
    if (step % 50 == 49) pictures[std::size_t(app.chance(12))]->object().setActive(step % 100 == 49);
    renderer.draw(app);
    Renderer fresh(192, 108);
    fresh.draw(app);
    for (int y = 0; y < 108; ++y)
      ASSERT_TRUE(std::equal(fresh.pixels() + y * fresh.stride(), fresh.pixels() + y * fresh.stride() + 192,
                             renderer.pixels() + y * renderer.stride()))
          << "step " << step << ", row " << y;
  }
}

TEST_F(DrawingTest, InPassingItLooksTheSame) {
  lookDown();
  app.create("Sun").add<DirectionalLight>().from = {1, 1, 0};
  block({0, -1, 0}, {19, 1, 10}, kBlack).material.color = kWhite;
  for (int i = 0; i < 5; ++i) block({float(i) * 3 - 6, 0, float(i % 2)}, {1, 2, 1}, {0.2f * float(i), 0.5f, 0.1f});
  for (int i = 0; i < 8; ++i)
    picture({float(i) * 20, float(i % 3) * 30, 50, 40}, Color{1, 0.5f, 0}.fade(0.3f * float(i % 4)));
  Picture& glow = picture({60, 20, 80, 60}, kBlue.fade(0.7f));
  glow.sprite = &glow_;
  Renderer sharper(192, 108);
  renderer.seenInPassing(sharper);
  for (int step = 0; step < 12; ++step) {
    camera->object().setAngles({90 - float(step), float(step) * 3, 0});
    if (step == 6) glow.tint = kRed;
    if (step == 9) glow.visible = false;
    renderer.draw(app);
    Renderer fresh(192, 108);
    fresh.draw(app);
    int most = 0;
    for (int y = 0; y < 108; ++y)
      for (int x = 0; x < 192; ++x)
        for (int shift = 0; shift < 32; shift += 8)
          most = std::max(most, std::abs(int(fresh.pixels()[y * fresh.stride() + x] >> shift & 255) -
                                         int(renderer.pixels()[y * renderer.stride() + x] >> shift & 255)));
    EXPECT_LE(most, 4) << "step " << step;
  }
}

TEST_F(DrawingTest, OddValuesDrawNothingAndHarmNobody) {
  lookDown();
  const float bad = std::nanf("");
  block({bad, 0, 0}, {1, 1, 1}, kRed);
  block({0, 0, 0}, {1e20f, 1, 1e20f}, kRed).object().setLocalScale(1e20f);
  block({0, 0, 0}, {1, 1, 1}, kRed).object().setLocalScale(0);
  picture({bad, 0, 10, 10}, kRed);
  picture({0, 0, 1e30f, 1e30f}, kRed);
  picture({10, 10, -5, -5}, kRed);
  Object& label = app.create("label", &canvas());
  label.add<Box>().size = {0, 0};
  Text& text = label.add<Text>();
  text.text = "far too long";
  text.automaticSize = true;
  renderer.resize(1, 1);
  renderer.draw(app);
  renderer.resize(333, 77);
  renderer.draw(app);
}

TEST_F(DrawingTest, APictureIsSavedInAnyShape) {
  lookDown();
  const auto file = std::filesystem::path(testing::TempDir()) / "picture.png";
  EXPECT_TRUE(savePicture(app, file, 40, 30));
  std::ifstream in(file, std::ios::binary);
  char head[24] = {};
  in.read(head, sizeof head);
  EXPECT_EQ(std::string(head + 1, 3), "PNG");
  EXPECT_EQ(head[19], 40);
  EXPECT_EQ(head[23], 30);
  EXPECT_FLOAT_EQ(app.aspect(), 16.f / 9);
  std::filesystem::remove(file);
  EXPECT_FALSE(savePicture(app, "/nowhere/at/all.png", 40, 30));
}

// --- Pictures kept as pixels

// A sprite that counts how often it is drawn: a disc on a half-transparent square.
struct Counted {
  int drawn = 0;
  Sprite sprite{"counted", [this](Painter& p, Rect r, Color tint) {
                  ++drawn;
                  p.rounded(r, 0, Color{0, 0, 1, 0.5f} * tint);
                  p.disc(r.centre(), r.width / 4, Color{1, 1, 0} * tint);
                }};
};

TEST_F(DrawingTest, KeptPictureLooksLikeTheSpriteAndIsDrawnOnce) {
  Counted counted;
  Picture& shown = picture({20, 20, 40, 40}, {});
  shown.sprite = &counted.sprite;
  game.frames();
  renderer.draw(app);
  const std::vector<std::uint32_t> direct(renderer.pixels(), renderer.pixels() + renderer.stride() * renderer.height());
  shown.keepPixels = true;
  game.frames();
  renderer.draw(app);
  for (int y = 0; y < renderer.height(); ++y)
    for (int x = 0; x < renderer.width(); ++x)
      for (int shift : {0, 8, 16}) {
        const auto i = std::size_t(y * renderer.stride() + x);
        ASSERT_NEAR(int(direct[i] >> shift & 255), int(renderer.pixels()[i] >> shift & 255), 3) << x << "," << y;
      }

  const int before = counted.drawn;
  Box& box = *shown.object().get<Box>();
  for (int i = 1; i <= 20; ++i) {
    box.setAnchored({200 + 13.f * float(i), 200});
    shown.object().setLocalAngles({0, 0, 3.f * float(i)});
    shown.object().setLocalScale(1 + 0.04f * float(i));
    shown.tint = {1, 1, 1, 1 - 0.02f * float(i)};
    game.frames();
    renderer.draw(app);
  }
  EXPECT_EQ(before, counted.drawn);
  game.run(1);  // it has come to rest, larger
  game.frames();
  renderer.draw(app);
  EXPECT_GT(counted.drawn, before);
}

TEST_F(DrawingTest, EqualPicturesShareTheirPixelsAndThoseOutOfSightWait) {
  Counted common, hidden[3];
  for (float x : {20.f, 80.f, 140.f}) {
    Picture& shown = picture({x, 20, 40, 40}, {});
    shown.sprite = &common.sprite;
    shown.keepPixels = true;
  }
  for (Counted& c : hidden) {
    Picture& beside = picture({-400, 20, 40, 40}, {});
    beside.sprite = &c.sprite;
    beside.keepPixels = true;
  }
  Counted alone;
  Picture& other = picture({20, 60, 40, 40}, {});
  other.sprite = &alone.sprite;
  other.keepPixels = true;
  for (int frame = 0; frame < 4; ++frame) {
    renderer.draw(app);
    EXPECT_EQ(common.drawn, alone.drawn);
    EXPECT_EQ(std::ranges::count_if(hidden, [](const Counted& c) { return c.drawn > 0; }), frame)
        << "one a frame, when nothing else is to be drawn";
  }
}

TEST_F(DrawingTest, APictureIsCutAlongALine) {
  picture({0, 0, 192, 108}, kBlue);
  picture({0, 0, 192, 108}, kRed).cuts = {{1, 0, -960}};  // right of the middle
  renderer.draw(app);
  expect(80, 54, kBlue);
  expect(110, 54, kRed);
}

TEST_F(DrawingTest, StageIsSeenOnlyInItsPicture) {
  Object& island = app.create("Island");
  island.add<Stage>();
  lookDown();
  camera->object().setParent(&island);
  block({0, 0, 0}, {4, 1, 4}, kGreen).object().setParent(&island);
  EXPECT_EQ(nullptr, app.mainCamera());
  picture({0, 0, 192, 108}, kBlue);
  Picture& view = picture({0, 0, 96, 54}, kWhite);
  view.stage = island.get<Stage>();
  renderer.draw(app);
  expect(48, 27, kGreen);
  expect(48, 40, kBlue);  // see-through beside it
  expect(96, 54, kBlue);  // not in the scene itself
}

// It comes into view after so many frames in which it was drawn ahead.
TEST_F(DrawingTest, AStageThatFillsItsPictureIsWholeWheneverItIsSeen) {
  Object& island = app.create("Island");
  island.add<Stage>();
  lookDown();
  camera->object().setParent(&island);
  camera->orthographicSize = 20;
  block({0, 0, 0}, {20, 1, 42}, kGreen).object().setParent(&island);
  block({0, 2, 0}, {4, 1, 4}, kRed).object().setParent(&island);
  Picture& view = picture({0, 0, 192, 400}, kWhite);
  view.isSolid = true;
  view.stage = island.get<Stage>();
  for (const int ahead : {0, 1, 2, 3, 6}) {
    view.drawAnew();
    view.object().get<Box>()->setAnchored({0, 2000});
    for (int i = 0; i < ahead; ++i) renderer.draw(app);
    view.object().get<Box>()->setAnchored({0, -1460});
    renderer.draw(app);
    expect(96, 54, kRed);
    for (const int x : {2, 96, 189})
      for (const int y : {2, 105}) expect(x, y, kGreen);
  }
}

TEST_F(DrawingTest, PatienceOnlyChangesWhenAPictureIsSeen) {
  Object& island = app.create("Island");
  island.add<Stage>();
  lookDown();
  camera->object().setParent(&island);
  for (int i = 0; i < 5; ++i)
    block({2 * float(i) - 4, 0, 0}, {1, 1, 4}, i % 2 ? kRed : kBlue).object().setParent(&island);
  picture({0, 0, 192, 108}, kGreen);
  Picture &view = picture({0, 0, 192, 108}, kWhite), &flat = picture({0, 0, 40, 20}, kWhite);
  view.stage = island.get<Stage>();
  flat.sprite = &ring_;
  flat.keepPixels = true;
  renderer.draw(app);
  const std::vector<std::uint32_t> atOnce(renderer.pixels(), renderer.pixels() + renderer.stride() * 108);

  view.drawAnew(), flat.drawAnew();
  renderer.setPatience(1e-9);  // so each frame does as little as it can
  int frames = 0;
  do {
    renderer.draw(app);
    expect(2, 10, kWhite);  // a sprite is seen at once
  } while (lacksPictures(app) && ++frames < 100);
  EXPECT_GT(frames, 5);
  for (int i = 0; i < 10; ++i) renderer.draw(app);  // and then kept, too
  EXPECT_TRUE(std::equal(atOnce.begin(), atOnce.end(), renderer.pixels()));

  island.get<Stage>()->view = "island";  // whoever comes back sees it at once, in another size, too
  do renderer.draw(app);
  while (lacksPictures(app));
  view.drawAnew();
  view.object().setLocalScale(0.9f);
  renderer.draw(app);
  EXPECT_FALSE(lacksPictures(app));

  game.run(0.3);  // and sharply, once it rests
  for (int i = 0; i < 100; ++i) renderer.draw(app);
  Renderer fromNothing{192, 108};
  view.drawAnew();
  fromNothing.draw(app);
  EXPECT_TRUE(std::equal(fromNothing.pixels(), fromNothing.pixels() + renderer.stride() * 108, renderer.pixels()));
}

TEST_F(DrawingTest, ASolidSpriteHasNoEdge) {
  picture({0, 0, 192, 108}, kWhite);
  const Sprite plain{"plain", [](Painter& p, Rect r, Color) { p.rounded(r, 0, kRed); }};
  Picture& shown = picture({40, 30, 60, 40}, kWhite);
  Picture& dot = picture({10, 10, 1, 1}, kWhite);  // nothing but edge
  for (Picture* solid : {&shown, &dot}) {
    solid->sprite = &plain;
    solid->keepPixels = solid->isSolid = true;
  }
  renderer.draw(app);
  expect(39, 50, kWhite);
  expect(42, 50, kRed);
  expect(10, 10, kRed);
}

TEST_F(DrawingTest, BorrowedPixelsFollowTheirVersion) {
  std::vector<std::uint32_t> pixels(64 * 32, 0xFFFF0000u);
  auto film = std::make_shared<Bitmap>();
  film->borrow(pixels.data(), 64, 32, 64);
  picture({0, 0, 192, 108}, kBlue);
  Picture& shown = picture({64, 44, 64, 32}, kWhite);
  shown.bitmap = film;
  renderer.draw(app);
  expect(65, 45, kRed);
  expect(127, 75, kRed);
  expect(63, 45, kBlue);
  expect(128, 75, kBlue);
  pixels.assign(pixels.size(), 0xFF00FF00u);
  film->changed();
  renderer.draw(app);
  expect(96, 60, kGreen);
  shown.bitmapRadius = 100;
  shown.tint = {1, 1, 1, 0.5f};
  renderer.draw(app);
  expect(65, 45, kBlue);
  expect(96, 60, {0, 0.5f, 0.5f});
}

TEST_F(DrawingTest, ParticlesOnACanvasLieBetweenTheWidgets) {
  Picture& below = picture({0, 0, 192, 108}, kBlue);
  Object& emitter = app.create("burst", &below.object());
  emitter.add<Box>();
  auto& system = emitter.add<ParticleSystem>();
  system.style = {.shape = ParticleStyle::kDrop, .burst = 1, .size = 20, .endSize = 20, .speed = 0};  // 48 pixels wide
  system.style.color = system.style.endColor = kWhite;
  system.play();
  picture({96, 0, 96, 108}, kRed);
  game.frames();
  renderer.draw(app);
  expect(80, 54, kWhite);
  expect(80, 76, kBlue);
  expect(100, 54, kRed);
  emitter.setLocalScale(0.5f);
  renderer.draw(app);
  expect(80, 54, kBlue);
}

TEST_F(DrawingTest, ButtonShowsItsPictureForEachState) {
  const Sprite red{"", [](Painter&p, Rect r, Color tint) { p.rounded(r, 0, kRed * tint); }},
      green{"", [](Painter&p, Rect r, Color tint) { p.rounded(r, 0, kGreen * tint); }};
  Picture& face = picture({40, 40, 40, 40}, kWhite);
  auto& button = face.object().add<Button>();
  button.pressedSprite = &red;
  button.disabledSprite = &green;
  app.input().touch(0, Touch::kBegan, {600, 600});
  game.frames();
  renderer.draw(app);
  expect(60, 60, kRed);
  button.interactable = false;
  renderer.draw(app);
  expect(60, 60, kGreen);  // neither grey nor faded
  button.disabledSprite = nullptr;
  renderer.draw(app);
  EXPECT_LT(at(60, 60).g, 0.9f);
}

}  // namespace
}  // namespace runtime
