#include "scenes/landscape.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "app/odyssey/map_effects.h"
#include "runtime/noise.h"
#include "runtime/widgets.h"
#include "scenes/island_parts.h"
#include "scenes/parts.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

const float kRise = std::sin(kSlant * kRadians);  // how much of a depth on the ground the picture shows

// What is in view and next to it exists, with some megabytes of pixels each; what lies further away goes. Modelling one
// takes some milliseconds, so a frame makes no more than one; it is then drawn little by little.
class Regions : public Component {
 public:
  using Build = std::function<void(Object& stage, const Region&)>;
  explicit Regions(Build build) : build_(std::move(build)) {}
  void add(Picture& picture, const Region& region) { all_.push_back({picture, region, {}}); }

  void lateFrameStep() override {
    const auto* group = object().getInParents<CanvasGroup>();
    const bool fades = group && group->opacity < 1;
    Strip* next = nullptr;
    float nearest = kAhead;
    for (Strip& strip : all_) {
      const float away = distance(*strip.picture);
      if (strip.things && away > kKept) remove(strip);
      strip.picture->visible = bool(strip.things);
      strip.picture->cuts = fades ? withoutOverlap(strip.region) : std::vector<Vec3>();
      if (strip.things || away > nearest) continue;
      next = &strip;
      nearest = away;
    }
    if (next) make(*next);  // and drawn from the next frame on
  }

 private:
  struct Strip {
    Ref<Picture> picture;
    Region region;
    Ref<Object> things;
  };
  static constexpr float kAhead = 3, kKept = 4;

  // What lies there twice would be seen as a line while the landscape is see-through.
  static std::vector<Vec3> withoutOverlap(const Region& region) {
    return {{0, -1, region.high / 2}, {0, 1, region.high / 2}};
  }

  void make(Strip& strip) {
    strip.things = app().create("Things", &strip.picture->stage->object());
    build_(*strip.things, strip.region);
  }
  static void remove(Strip& strip) {
    strip.things->destroy();
    strip.picture->drawAnew();
  }

  // From the screen's edge, in heights of a region.
  float distance(const Picture& region) const {
    const auto corners = region.object().get<Box>()->corners();
    return std::max(corners[0].y - app().screenHeight(), -corners[2].y) / (corners[2].y - corners[0].y);
  }

  Build build_;
  std::vector<Strip> all_;
};

}  // namespace

bool Region::sees(float y, float around) const { return std::abs(y - middle) < high / 2 + around; }
Vec3 Region::at(Vec2 place, float height) const { return {place.x / unit, height, (place.y - middle) / unit / kRise}; }
float Region::mapY(float z) const { return middle + z * unit * kRise; }

void addLandscape(Object& parent, const Landscape& land) {
  constexpr float kOverlap = 4;
  auto& regions = parent.add<Regions>(land.build);
  for (int i = 0; i < land.regions; ++i) {
    const Region region{(float(i) + 0.5f) * land.regionHigh, land.regionHigh, land.unit};
    const float high = region.high + kOverlap;
    Picture& shown = view(parent, "Region" + std::to_string(i + 1), {kBottom, {0, region.middle}, {land.wide, high}},
                          high / region.unit, {kSlant, 0, 0}, [](Object&) {});
    shown.stage->object().getInChildren<DirectionalLight>()->shadowRadius = 15;
    shown.isSolid = true;
    shown.visible = false;
    regions.add(shown, region);
  }
}

void addFirelight(Object& map, Vec2 flame, float size) {
  Picture& light = picture(map, "Firelight", {kBottom, flame, {size, size}}, "map.light");
  light.keepPixels = true;
  light.takesTaps = false;
  light.object().add<CanvasGroup>().takesTaps = false;
  light.object().add<OdysseyGlow>().alphaAdd = 0.3f;
}

namespace {

constexpr float kCell = 0.4f;
constexpr int kAcross = 68;

// The surface of the water, so many cells deep. Only its place and its colours differ from region to region.
const Mesh& surface(int deep) {
  static std::map<int, Mesh> made;
  Mesh& mesh = made[deep];
  if (!mesh.points.empty()) return mesh;
  for (int z = 0; z <= deep; ++z)
    for (int x = 0; x <= kAcross; ++x)
      mesh.points.push_back({(float(x) - kAcross / 2.f) * kCell, 0, (float(z) - float(deep) / 2) * kCell});
  for (int z = 0; z < deep; ++z)
    for (int x = 0; x < kAcross; ++x) {
      const int a = z * (kAcross + 1) + x, b = a + kAcross + 1;
      mesh.faces.push_back({{a, b, b + 1, a + 1}, {}, 0});
    }
  mesh.finish();
  mesh.keepOnlyWhatIsDrawn();
  return mesh;
}

}  // namespace

void addWater(Object& stage, const Region& region, const Colours& colourAt) {
  auto mesh = std::make_shared<Mesh>(surface(int((region.high / region.unit / kRise + 6) / kCell)));
  const float along = region.middle / region.unit / kRise;  // the waves go on from region to region
  for (Vec3& p : mesh->points) {
    const float drift = 0.94f + 0.12f * noise(p.x * 0.22f + 7, (p.z + along) * 0.3f);
    const Color c = colourAt({p.x * region.unit, region.mapY(p.z)});
    mesh->pointColors.push_back({c.r * drift, c.g * drift, c.b * drift});
    p.z += along;
  }
  mesh->bounds.low.z += along;
  mesh->bounds.high.z += along;
  Material water = seaMaterial();
  water.name = "Water";
  addPart(stage, mesh, water, {0, 0, -along}).castsShadow = false;
}

void lightByHour(Object& stage, const Region& region, const std::function<Color(float y)>& lightAt) {
  for (MeshRenderer* model : stage.allInChildren<MeshRenderer>()) {
    Material& look = model->material;
    if (look.name == "Water" || look.name == "Cloud" || look.name == "Fire") continue;
    const Vec3 at = model->object().position() - stage.position();
    look.color = look.color * lightAt(region.mapY(at.z));
  }
}

}  // namespace scenes
