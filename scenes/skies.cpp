#include "scenes/skies.h"

#include <cmath>
#include <random>
#include <string>

#include "runtime/app.h"
#include "scenes/clay_body.h"

namespace scenes {

using namespace runtime;

namespace {

class Chance {
 public:
  explicit Chance(int seed) : source_(unsigned(seed) + 1) { source_.discard(3); }
  float operator()(float low, float high) { return mix(low, high, float(source_() % 10000) / 10000); }

 private:
  std::minstd_rand source_;
};

}  // namespace

Clay cloudShape(int shape) {
  Chance chance(shape * 77);
  Clay clay;
  clay.melt(0.22f);
  // A few large domes, and smaller ones that grow out of them.
  const int domes = 3 + shape % 2;
  for (int i = 0; i < domes; ++i) {
    const float along = (float(i) + 0.5f) / float(domes) * 2 - 1;
    const float r = (1 - 0.45f * along * along) * chance(0.75f, 1.05f);
    const Vec3 middle{along * 1.5f, 0.25f * r, chance(-0.3f, 0.3f)};
    clay.ball(middle, {r * 1.1f, r, r});
    for (int k = 0; k < 9; ++k) {
      const float turn = chance(-1.4f, 1.4f), up = chance(0, 1.1f), small = r * chance(0.26f, 0.46f);
      const Vec3 out{std::sin(turn) * std::cos(up), std::sin(up), -std::cos(turn) * std::cos(up)};
      clay.ball(middle + out * (r * 0.92f), {small, small, small});
    }
  }
  return clay;
}

Material cloudMaterial(float haze) {
  Material m;
  m.name = "Cloud";
  m.color = mix(Color{0.74f, 0.75f, 0.76f}, Color{0.42f, 0.5f, 0.55f}, haze);
  m.emission = mix(Color{0.3f, 0.35f, 0.4f, 0}, Color{0.46f, 0.58f, 0.64f, 0}, haze);
  return m;
}

namespace {

std::shared_ptr<const Mesh> cloudMesh(int shape) {
  shape %= kCloudShapes;
  return clayMesh(
      "Cloud" + std::to_string(shape), [shape] { return cloudShape(shape); }, kCloudCell);
}

// --- The air

struct Air {
  Color top, middle, bottom;  // the middle lies a third above the lower edge
  int stars;
};

void drawAir(Painter& p, Rect r, const Air& air, Color tint) {
  const float low = r.height * 0.3f;
  // They overlap: where two areas only meet, what lies behind shines through.
  p.rounded({r.x, r.y, r.width, low + 8}, 0, {air.middle * tint, air.bottom * tint});
  p.rounded({r.x, r.y + low, r.width, r.height - low}, 0, {air.top * tint, air.middle * tint});
  Chance chance(5);
  for (int i = 0; i < air.stars; ++i) {
    const float up = std::sqrt(chance(0, 1));
    const float size = r.width * (chance(0, 1) < 0.12f ? 0.0012f : 0.0006f);
    p.disc({r.x + r.width * chance(0, 1), r.y + r.height * mix(0.35f, 1.f, up)}, size,
           Color::hex(0xFFF8E6).fade(chance(0.3f, 0.9f) * up * tint.a));
  }
}

// The morning sun stands outside, to the upper left.
void drawSunrays(Painter& p, Rect r, Color tint) {
  const Vec2 sun{r.x + r.width * 0.16f, r.y + r.height * 0.94f};
  for (const float share : {0.38f, 0.23f, 0.13f}) {
    const float radius = r.width * share;
    p.shadow({sun.x - radius / 2, sun.y - radius / 2, radius, radius}, radius / 2, radius,
             Color::hex(0xFFF6DC).fade(0.3f * tint.a));
  }
  for (int i = 0; i < 5; ++i) {
    const float turn = (112 + 9 * float(i)) * kRadians, narrow = (1.5f + float(i * 3 % 4)) * kRadians;
    const Vec2 a{std::sin(turn - narrow), std::cos(turn - narrow)}, b{std::sin(turn + narrow), std::cos(turn + narrow)};
    const float near = r.width * 0.07f, far = r.width;
    const Vec2 ray[] = {sun + a * near, sun + a * far, sun + b * far, sun + b * near};
    p.polygon(ray, Color::hex(0xFFFBEF).fade(0.07f * tint.a));
  }
}

}  // namespace

void addSkies() {
  addSprite("sky.morning", [](Painter& p, Rect r, Color tint) {
    drawAir(p, r, {Color::hex(0x4FA3D1), Color::hex(0xCDEBF2), Color::hex(0xF4F1E4), 0}, tint);
    drawSunrays(p, r, tint);
  });
  addSprite("sky.evening", [](Painter& p, Rect r, Color tint) {
    drawAir(p, r, {Color::hex(0x12243C), Color::hex(0x6C587A), Color::hex(0xEFA67C), 260}, tint);
  });
  addSprite("sky.night", [](Painter& p, Rect r, Color tint) {
    drawAir(p, r, {Color::hex(0x0E1F36), Color::hex(0x245A80), Color::hex(0x5D9DB8), 420}, tint);
  });
}

Picture& sky(Object& canvas, Hour hour) {
  constexpr std::string_view kSprites[] = {"sky.morning", "sky.evening", "sky.night"};
  const float wide = canvas.get<Canvas>()->unitsWide * 1.05f;
  Picture& made = picture(canvas, "Background", {kCentre, {0, 0}, {wide, wide * 0.75f}}, kSprites[int(hour)]);
  made.keepPixels = made.isSolid = true;
  return made;
}

Picture& view(Object& parent, std::string name, const Place& place, float high, Vec3 angles,
              const std::function<void(Object&)>& build) {
  App& app = parent.app();
  Object& stage = app.create(name + "Stage");
  Picture& made = picture(parent, std::move(name), place, "");
  made.stage = stage.add<Stage>();
  build(stage);
  Object& pivot = app.create("Pivot", &stage);
  pivot.setLocalAngles(angles);
  Object& eye = app.create("Eye", &pivot);
  eye.setLocalPosition({0, 0, -30});
  eye.add<Camera>().orthographicSize = high / 2;
  auto& sun = app.create("Sun", &stage).add<DirectionalLight>();
  sun.from = {-0.75f, 1, -0.45f};
  sun.shadowRadius = 7;
  sun.normalAmbient = app.ambientLight;  // the same in a match, whose light has another measure
  return made;
}

// --- Clouds

void addCloudRow(Object& stage, Vec3 middle, float wide, float size, float haze, int seed) {
  Chance chance(seed);
  for (float x = -wide / 2; x < wide / 2 + size * 2; x += size * chance(2.2f, 3)) {
    Object& o = stage.app().create("cloud", &stage);
    o.setLocalPosition(middle + Vec3{x, size * chance(-0.35f, 0.2f), chance(-0.3f, 0.3f)});
    o.setLocalScale({size, size * chance(0.8f, 1.1f), size});
    o.setLocalAngles({0, chance(-20, 20), 0});
    auto& model = o.add<MeshRenderer>();
    model.mesh = cloudMesh(int(chance(0, kCloudShapes)));
    model.material = cloudMaterial(haze);
    model.castsShadow = false;
  }
}

CanvasGroup& cloudLayer(Object& canvas, std::string name, const Place& place,
                        const std::function<void(Object&)>& build) {
  Picture& layer = view(canvas, std::move(name), place, place.size.y / 100, {0, 0, 0}, build);
  layer.takesTaps = false;
  auto& group = layer.object().add<CanvasGroup>();
  group.takesTaps = false;
  return group;
}

}  // namespace scenes
