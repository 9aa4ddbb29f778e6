// The path that a player climbs by winning online: from the evening sea over green terraces and rocks to a temple on
// the peak, and the stars. Eight victories lead from the bottom to the top; fires burn as far as he has come.
//
// The mountain is a stair of terraces, two for each victory. Where they lie is said on the map, as they are seen there.
#include "scenes/online_path.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "match/catalogue/settings.h"
#include "runtime/app.h"
#include "runtime/noise.h"
#include "scenes/island_parts.h"
#include "scenes/landscape.h"
#include "scenes/look.h"
#include "scenes/parts.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr float kUnit = 150;     // of the map in one of space
constexpr float kMiddle = -255;  // the way keeps clear of the buttons
// Nine stops, for none to eight victories, lie on the even terraces 0 to 16. With one terrace
// between each two that makes 2 * 9 - 1 = 17.
constexpr int kStops = 9, kTerraces = 2 * kStops - 1;
constexpr float kShore = 800;
constexpr float kFirst = 920, kStep = 629.9f;  // of the terraces' front edges; a stop lies every 1260
constexpr float kRise = 1.15f;                 // from one to the next, in space
// The shares of a height and of a depth that are seen on the map: something h high and d deep
// covers (h * kUp + d * kDeep) * kUnit of it.
const float kUp = std::cos(kSlant * kRadians), kDeep = std::sin(kSlant * kRadians);

// --- From evening to night

struct Band {
  // A height on the map. Between two bands all colours are mixed; light is a factor on other
  // colours and may exceed 1.
  float at;
  Color air, grass, edge, rock, light;
};
// Must stay sorted by height without equal neighbours, as bandAt() takes the first band that isn't
// below y and divides by the distance to the one before.
constexpr std::array<Band, 6> kBands{{
    {0, Color::hex(0x8C7AA8), Color::hex(0x93BE66), Color::hex(0xEBD8A8), Color::hex(0xD6B98C), {1.1f, 1, 0.88f}},
    {2600,
     Color::hex(0x8C7AA8),
     Color::hex(0x8EBA62),
     Color::hex(0xE6CFA0),
     Color::hex(0xD6AE84),
     {1.12f, 0.94f, 0.8f}},
    {5200,
     Color::hex(0x7A66A0),
     Color::hex(0x8CBE70),
     Color::hex(0xE6C8A4),
     Color::hex(0xD2A48E),
     {1.06f, 0.86f, 0.86f}},
    {7800, Color::hex(0x424C90), Color::hex(0x8EB498), Color::hex(0xD6CCC4), Color::hex(0xB8A8B0), {0.84f, 0.8f, 1}},
    {10400,
     Color::hex(0x1C2A5E),
     Color::hex(0xC4CCD4),
     Color::hex(0xF0F0F4),
     Color::hex(0xB4B4C8),
     {0.7f, 0.76f, 1.02f}},
    {13000,
     Color::hex(0x0E1638),
     Color::hex(0xE6ECF4),
     Color::hex(0xF6F6FA),
     Color::hex(0xBCC0D6),
     {0.7f, 0.76f, 1.02f}},
}};

// At 3900, halfway from 2600 to 5200, everything is an even mix of the second and third band.
// Below 0 the clamp keeps the first band, above 13000 the last is returned.
Band bandAt(float y) {
  for (std::size_t i = 0; i + 1 < kBands.size(); ++i) {
    const Band &a = kBands[i], &b = kBands[i + 1];
    if (y > b.at) continue;
    const float t = std::clamp((y - a.at) / (b.at - a.at), 0.f, 1.f);
    return {y,
            mix(a.air, b.air, t),
            mix(a.grass, b.grass, t),
            mix(a.edge, b.edge, t),
            mix(a.rock, b.rock, t),
            mix(a.light, b.light, t)};
  }
  return kBands.back();
}

Material land(float y) {
  const Band band = bandAt(y);
  Material m;
  m.groupColors = {band.grass, band.edge, band.rock};
  m.texture = Texture::kStone;
  m.textureStrength = 0.07f;
  m.textureScale = {2, 2};
  return m;
}

// --- Places

float frontOf(int terrace) { return kFirst + kStep * float(terrace); }
float heightOf(int terrace) { return 0.4f + kRise * float(terrace); }
// -15 on even terraces and -495 on odd ones, so the way swings from side to side as it climbs.
float wayAt(int terrace) {  // where it comes up over the front edge
  return kMiddle + (terrace % 2 == 0 ? 240.f : -240.f);
}

// The steps that lead up to a terrace, and its way from there to the next ones.
constexpr int kSteps = 8;
constexpr float kStepDeep = 0.2f;
// t runs from 0 at the terrace's front edge to 1 at the foot of the next steps; what the next rise
// and its steps cover on the map is taken off first. The swing is flat at both ends, so the way
// meets the steps straight on.
Vec2 onWay(int terrace, float t) {
  const float foot = kStep - kRise * kUp * kUnit - kSteps * kStepDeep * kDeep * kUnit;
  const float swing = t * t * (3 - 2 * t);
  return {mix(wayAt(terrace), wayAt(terrace + 1), swing), frontOf(terrace) + foot * t};
}
// Halfway the two sides cancel out, so each stop lies at x = kMiddle.
Vec2 stopPlace(int stop) { return onWay(2 * stop, 0.5f); }
// At 0 only the first stop is reached, at 0.5 stops 0 to 4, at 1 all nine. The 0.01 keeps a stop
// lit when the fraction is rounded a little low.
bool isReached(int stop) { return float(stop) <= setting::onlineScrollPercent() * float(kStops - 1) + 0.01f; }

// A region lies as high as the mountain is there.
class Slope {
 public:
  // The region's floor is the mountain's height at its middle, so at() deals in small differences.
  // With the middle at 1929.9 it is 1.15; up to 1300 it stays 0.
  explicit Slope(const Region& region)
      : region_(region), level_(std::max(0.f, kRise * (region.middle - kShore - 500) / kStep)) {}
  // What is seen at this place of the map and lies so high.
  Vec3 at(Vec2 place, float height) const {
    // Raising a point moves it up on the map by up * kUp; bringing it forward by up * kUp / kDeep
    // moves it down as much. So the place on the map stays as asked.
    const float up = height - level_;
    return region_.at(place, up) - Vec3{0, 0, up * kUp / kDeep};
  }
  bool sees(float from, float to) const {
    return to > region_.middle - region_.high / 2 && from < region_.middle + region_.high / 2;
  }

 private:
  Region region_;
  float level_;
};

// --- The mountain

float halfWide(int terrace) { return mix(2300.f, 620.f, std::clamp((float(terrace) - 5) / 11, 0.f, 1.f)); }

// Rocks side by side, flat above; the one with the way on it stands in front.
void addTerrace(Object& stage, const Slope& slope, int terrace) {
  const float high = heightOf(terrace), front = frontOf(terrace), way = wayAt(terrace);
  const Material look = land(front);
  // x and back name the rock's front edge, so its centre goes r further in. There are only nine
  // shapes for a radius; the turn of 37 degrees for each seed makes neighbours differ.
  const auto rock = [&](float x, float back, float r, int seed, float lower) {
    // From terrace 5 on the sides hang 7 deep, further down than the clouds, which lie 5 under the
    // edge.
    const float down = terrace < 5 ? 2.2f : 7.f;
    addPart(stage,
            roughMesh({{0, 0, 0, 0},
                       {0.3f * r, 0, 0, 0},
                       {0.6f * r, 0, 0, 0},
                       {0.88f * r, 0, 0, 0},
                       {0.95f * r, -0.07f, 0.012f * r, 1},
                       {r, -0.17f, 0.03f * r, 2},
                       {1.02f * r, -0.62f, 0.05f * r, 2},
                       {1.07f * r, -1.2f, 0.05f * r, 2},
                       {1.2f * r, -down, 0.06f * r, 2}},
                      seed % 9, 40),
            look, slope.at({x, front + back}, high - lower) + Vec3{0, 0, r}, 1, 37.f * float(seed));
  };
  // Neither set back nor lowered, since the way and the steps are placed by exactly frontOf() and
  // heightOf().
  rock(way, 0, 4, terrace, 0);
  const float half = halfWide(terrace);
  int number = 0;
  // number runs on over both sides, to seven at most, so seeds stay apart from the next terrace's.
  // It also lowers each rock by another 0.012, so overlapping tops don't share a plane and
  // flicker. Terrace 0 gets four rocks on the left and three on the right, the top one a single
  // rock.
  for (const float side : {-1.f, 1.f})
    for (float x = way + side * 560; std::abs(x - kMiddle) < half; x += side * 560) {
      const int seed = ++number + terrace * 11;
      const float r = 3.3f + 0.7f * chanceAt(seed, 1);
      rock(x, 20 + 150 * chanceAt(seed, 2) + 0.05f * std::abs(x - way), r, seed, 0.012f * float(number));
    }
}

// Made once and shared. Its radius is 1, so the scale given to addPart is the stone's radius.
std::shared_ptr<const Mesh> flatStone() {
  static const auto mesh = Mesh::turned({{1, 0}, {1, 0.2f}, {0.86f, 0.32f}, {0, 0.32f}}, 7);
  return mesh;
}

// Flat stones on sand.
void addWay(Object& stage, const Slope& slope, int terrace) {
  constexpr int kRows = 16;
  const float high = heightOf(terrace);
  // The points are already in the region's space, hence the empty place in addPart. Row i adds
  // points 2i and 2i + 1, one on each side, and a face joins them to the row before: for i = 1
  // that is 0, 2, 3, 1.
  auto sand = std::make_shared<Mesh>();
  for (int i = 0; i <= kRows; ++i) {
    const float t = float(i) / kRows;
    const Vec3 here = slope.at(onWay(terrace, t), high + 0.03f);
    // The direction of the way, from just before to just after this row. At the ends t goes
    // slightly beyond 0 and 1, which onWay() allows.
    const Vec3 ahead = slope.at(onWay(terrace, t + 0.02f), high) - slope.at(onWay(terrace, t - 0.02f), high);
    const Vec3 across = Vec3{ahead.z, 0, -ahead.x} * (1 / std::hypot(ahead.x, ahead.z));
    for (const int side : {-1, 1})
      sand->points.push_back(here + across * (float(side) * (0.56f + 0.12f * chanceAt(i + side, terrace))));
    if (i > 0) sand->faces.push_back({{2 * i - 2, 2 * i, 2 * i + 1, 2 * i - 1}, {}, 0});
    // Stones lie on the odd rows 3 to 15, three on each; the rows nearest the front edge stay bare
    // sand.
    if (i % 2 == 0 || i == 1) continue;
    for (int side = -1; side <= 1; ++side) {
      // Adds at most 46 to the terrace's 60s, so no two terraces share a seed.
      const int seed = terrace * 60 + i * 3 + side;
      const float shade = 0.94f + 0.1f * chanceAt(seed, 3), r = 0.17f + 0.05f * chanceAt(seed, 6);
      addPart(stage, flatStone(), plain(Color::hex(0xFBF0DA) * Color{shade, shade, shade}),
              here + across * (0.36f * float(side)) + ahead * (0.6f * chanceAt(seed, 4) - 0.3f), r,
              360 * chanceAt(seed, 5));
    }
  }
  sand->finish();
  addPart(stage, sand, plain(Color::hex(0xE2C998)), {}).castsShadow = false;
}

void addSteps(Object& stage, const Slope& slope, int terrace) {
  const Vec3 top = slope.at({wayAt(terrace), frontOf(terrace)}, heightOf(terrace));
  for (int i = 0; i <= kSteps; ++i) {
    // Nine steps, each 1.15 / 9 = 0.128 lower than the one above. A box is shorter by as much as
    // it lies lower, so all end at one depth, 0.26 under the lower terrace, and no gap shows
    // beneath.
    const float down = kRise * float(i) / (kSteps + 1), high = kRise - down + 0.3f;
    addPart(stage, Mesh::bevelledBox({1.3f, high, 0.5f}, 0.02f, {0, -high / 2, 0}), plain(color::kMarble),
            top + Vec3{0, 0.04f - down, 0.2f - kStepDeep * float(i)});
  }
  for (const float side : {-0.76f, 0.76f})
    addPart(stage, Mesh::bevelledBox({0.2f, 1.5f, 0.5f}, 0.03f, {0, -0.6f, 0}), plain(color::kMarble),
            top + Vec3{side, 0, -0.05f});
}

// A round of marble between two fires.
constexpr std::array<Vec3, 2> kLanterns{{{-1.12f, 0, -0.72f}, {1.05f, 0, 0.8f}}};  // beside the way
void addStop(Object& stage, const Slope& slope, int stop) {
  const bool lit = isReached(stop);
  const Vec3 at = slope.at(stopPlace(stop), heightOf(2 * stop));
  // Three nested discs, each narrower and higher than the last (0.17, 0.24, 0.29), so that all
  // three show. The meshes are shared by all stops; only the materials depend on whether a stop is
  // reached.
  static const auto rim = Mesh::turned({{0.92f, 0}, {0.92f, 0.12f}, {0.86f, 0.17f}, {0, 0.17f}}, 36);
  static const auto plate = Mesh::turned({{0.66f, 0}, {0.66f, 0.2f}, {0.6f, 0.24f}, {0, 0.24f}}, 36);
  static const auto heart = Mesh::turned({{0.36f, 0}, {0.36f, 0.26f}, {0.32f, 0.29f}, {0, 0.29f}}, 28);
  Material gold = plain(lit ? color::kGold : Color::hex(0xA8A4A0));
  if (lit) gold.name = "Fire", gold.emission = {0.22f, 0.14f, 0.02f, 0};
  addPart(stage, rim, plain(color::kMarble), at);
  addPart(stage, plate, gold, at);
  Material middle = plain(lit ? Color::hex(0xFFF2C8) : color::kStone);
  if (lit) middle.name = "Fire", middle.emission = {0.2f, 0.18f, 0.1f, 0};
  addPart(stage, heart, middle, at);
  for (const Vec3 lantern : kLanterns) addLantern(stage, at + lantern, lit);
}

// --- What grows and stands there

void addThing(Object& stage, Vec3 at, int terrace, int seed) {
  // One chance picks the kind, against limits that sink with height. On terrace 0 a tower comes
  // below 0.26, a cypress below 0.62, an olive below 0.92, else a sheep. From terrace 13 on the
  // olives' limit lies under the cypresses', so none grow there.
  const float c = chanceAt(seed, 21), size = 0.85f + 0.3f * chanceAt(seed, 22), yaw = 50 * chanceAt(seed, 23) - 25;
  const float high = float(terrace) / kTerraces;  // the higher, the more rocks and the fewer trees
  if (c < 0.26f - 0.2f * high) {
    const int levels = 1 + int(3 * chanceAt(seed, 24));
    return addTower(stage, at, levels, levels == 1 || c < 0.1f, 0.42f, yaw);
  }
  if (c < 0.62f - 0.3f * high) return addPlant(stage, Scenery::kCypress, at, 0.8f * size, seed % 2);
  if (c < 0.92f - 0.7f * high) return addPlant(stage, Scenery::kOlive, at, 0.62f * size, seed % 2);
  // True up to terrace 7; above it columns and rocks take the place of sheep.
  if (high < 0.45f) {
    addPart(stage, sceneryMesh(Scenery::kSheep, seed % 2), sceneryMaterial(Scenery::kSheep), at, 0.6f, 8 * yaw);
    return;
  }
  if (c > 0.84f) {
    addPart(stage, column(0.12f, 0.5f + chanceAt(seed, 25)), plain(color::kMarble), at);
    return;
  }
  const float r = 0.3f * size;
  addPart(stage,
          roughMesh({{0, r * 1.3f, 0, 2}, {r * 0.6f, r, 0.2f * r, 2}, {r * 1.2f, -0.1f, 0.2f * r, 2}}, seed % 9, 9),
          land(frontOf(terrace)), at);
}

void addThings(Object& stage, const Slope& slope, int terrace) {
  const float half = halfWide(terrace) - 60;
  int seed = terrace * 100;
  // At most 21 places in a row, 42 on a terrace, so the seeds stay within the terrace's hundred.
  for (const float row : {110.f, 330.f})
    for (float x = kMiddle - half; x < kMiddle + half; x += 215) {
      // Counted even for a place that is then left out, so the others keep their seeds.
      ++seed;
      const Vec2 place{x + 110 * chanceAt(seed, 11), frontOf(terrace) + row + 110 * chanceAt(seed, 12)};
      // Where the way runs at this depth, to keep things off it; further back than 330 its end
      // counts.
      const Vec2 way = onWay(terrace, std::clamp((place.y - frontOf(terrace)) / 330, 0.f, 1.f));
      const bool below = terrace + 1 == kTerraces && std::abs(place.x - kMiddle) < 520;  // the temple
      const bool crowded = below || std::abs(place.x - way.x) < 290 || std::abs(place.x - wayAt(terrace + 1)) < 190;
      if (!crowded && chanceAt(seed, 13) < 0.72f) addThing(stage, slope.at(place, heightOf(terrace)), terrace, seed);
    }
}

// --- Below and above

void addShore(Object& stage, const Region& region, const Slope& slope) {
  Material sand = land(0);
  sand.groupColors = {Color::hex(0xF2E2B8), Color::hex(0xEBD8A8), Color::hex(0xDCC498)};
  // Nine banks 520 apart, about 3.5 in space, overlap into one beach, as each has a radius of
  // about 4.
  for (int i = 0; i < 9; ++i)
    addPart(stage,
            roughMesh({{0, 0.12f, 0, 0}, {3.2f, 0.1f, 0.05f, 0}, {4, -0.1f, 0.16f, 1}, {4.3f, -0.4f, 0.1f, 1}}, i, 40),
            sand, slope.at({-2100 + 520 * float(i), kShore - 70 + 60 * chanceAt(i, 3)}, 0) + Vec3{0, 0, 4});
  // The way begins at a landing stage.
  const Vec3 foot = slope.at({wayAt(0), kShore - 130}, 0.15f);
  Material wood = plain(Color::hex(0xA87850));
  const auto plank = Mesh::bevelledBox({1.2f, 0.1f, 0.24f}, 0.02f);
  for (int i = 0; i < 13; ++i) addPart(stage, plank, wood, foot + Vec3{0, 0.1f, 0.7f - 0.28f * float(i)});
  for (const float side : {-0.6f, 0.6f})
    for (int i = 0; i < 4; ++i)
      addPart(stage, column(0.07f, 0.8f), wood, foot + Vec3{side, -0.4f, 0.5f - 1.05f * float(i)});
  struct Ship {
    Vec2 at;
    float size, yaw;
  };
  // The yaw also picks the boat's shape: 250 % 4 / 2 is 1, the other three give 0.
  for (const Ship& ship :
       {Ship{{420, 360}, 0.8f, 60}, {{-1500, 380}, 0.7f, 250}, {{1250, 330}, 0.75f, 100}, {{-620, 170}, 0.6f, 80}})
    addPart(stage, sceneryMesh(Scenery::kBoat, int(ship.yaw) % 4 / 2), sceneryMaterial(Scenery::kBoat),
            region.at(ship.at), ship.size, ship.yaw);
}

void addSea(Object& stage, const Region& region) {
  addWater(stage, region, [](Vec2 place) {
    // The distance out from a shoreline that noise bends. The shallow colour fades over 330;
    // squared, it keeps only 0.25 * 0.85 = 0.21 of its weight halfway.
    const float off = kShore - 60 - place.y + 60 * noise(place.x / 190, place.y / 150);
    const float shallow = std::clamp(1 - off / 330, 0.f, 1.f);
    const Color evening = mix(Color::hex(0x2E8CB8), Color::hex(0x2A5C98), std::clamp(1 - place.y / 600, 0.f, 1.f));
    return mix(evening, Color::hex(0xA8E2D4), shallow * shallow * 0.85f);
  });
}

// The air far below the terraces, clouds in it, and above the peak the stars.
void addAir(Object& stage, const Region& region) {
  constexpr float kBelow = 7.5f;
  // Lower by 7.5, and back by as much as keeps it at the same place of the map, by the reckoning
  // of Slope::at().
  const Vec3 away = Vec3{0, -kBelow, kBelow * kUp / kDeep};
  constexpr int kShades = 14;
  for (int i = 0; i < kShades; ++i) {  // it shines itself: no shadow falls on it
    // Fourteen strips of one colour each, centred on the region and together 80 higher than it, so
    // its edges are covered.
    const float high = (region.high + 80) / kShades, y = region.middle + (float(i) + 0.5f - kShades / 2.f) * high;
    Material air;
    air.name = "Fire";
    air.color = {0, 0, 0};
    air.emission = bandAt(y).air;
    addPart(stage, Mesh::plane({28, high / kUnit / kDeep + 0.02f}), air, region.at({0, y}) + away).castsShadow = false;
  }

  Material star;
  star.name = "Fire";
  star.emission = {1, 0.96f, 0.86f, 0};
  static const auto point = Mesh::turned({{0, -0.5f}, {0.5f, 0}, {0, 0.5f}}, 6);
  for (int i = 0; i < 420; ++i) {
    // Each region runs through the same stars and takes its own, so all agree on one sky. The root
    // crowds them towards the top: only a quarter lie in the lower half.
    const float y = mix(6800.f, kPathHigh, std::sqrt(std::fmod(float(i) * 0.754878f, 1.f)));
    if (!region.sees(y, 0)) continue;
    const float x = 4000 * std::fmod(float(i) * 0.569840f, 1.f) - 2000;
    addPart(stage, point, star, region.at({x, y}) + away * 0.9f, i % 11 == 0 ? 0.13f : 0.04f + 0.04f * chanceAt(i, 2))
        .castsShadow = false;
  }
}

// Beside the mountain, lower than its edge.
void addClouds(Object& stage, const Region& region, const Slope& slope) {
  for (int i = 6; i < kTerraces; ++i)
    for (const float side : {-1.f, 1.f}) {
      const float y = frontOf(i) + 300 * chanceAt(i, 31 + int(side));
      if (!region.sees(y, 300)) continue;
      const float x = kMiddle + side * (halfWide(i) + 620 + 160 * chanceAt(i, 41 + int(side)));
      addCloudRow(stage, slope.at({x, y}, heightOf(i) - 5), 1.6f, 0.7f + 0.5f * chanceAt(i, 51), 0.2f,
                  i + 40 + int(side));
    }
  // Finds the clouds by their material's name, so it must follow the loop that adds them. It
  // multiplies in place; a second pass would tint them again.
  for (MeshRenderer* model : stage.allInChildren<MeshRenderer>()) {
    Material& look = model->material;
    if (look.name != "Cloud") continue;
    const Color light = bandAt(region.middle).light * Color{0.75f, 0.75f, 0.75f};
    look.color = look.color * light;
    look.emission = look.emission * light;
  }
}

Vec3 peak(const Slope& slope) { return slope.at({kMiddle, frontOf(kTerraces - 1) + 325}, heightOf(kTerraces - 1)); }

// The rock's top is 0.5 above the terrace, the height at which addGoal() sets the temple and its
// lanterns. Change them together.
void addPeak(Object& stage, const Slope& slope) {
  addPart(stage,
          roughMesh(
              {{0, 0.5f, 0, 0}, {3.1f, 0.5f, 0, 0}, {3.25f, 0.42f, 0.04f, 1}, {3.4f, 0, 0.08f, 2}, {3.6f, -1, 0.1f, 2}},
              4, 40),
          land(frontOf(kTerraces - 1)), peak(slope) + Vec3{0, 0, 3.4f});
}

void addGoal(Object& stage, const Slope& slope) {
  addTemple(stage, peak(slope) + Vec3{0, 0.5f, 1.6f}, 0.74f, 78);
  for (const float side : {-1.f, 1.f})
    addLantern(stage, peak(slope) + Vec3{side * 1.95f, 0.5f, 1.1f}, isReached(kStops - 1));
}

void addRegion(Object& stage, const Region& region) {
  const Slope slope(region);
  for (int i = 0; i < kTerraces; ++i) {
    // What belongs to a terrace reaches past its front edge, so a region also builds terraces
    // whose front lies up to 1300 below it or 350 above it.
    if (!slope.sees(frontOf(i) - 350, frontOf(i) + 1300)) continue;
    addTerrace(stage, slope, i);
    addSteps(stage, slope, i);
    addThings(stage, slope, i);
    if (i + 1 < kTerraces) addWay(stage, slope, i);
    if (i % 2 == 0) addStop(stage, slope, i / 2);
  }
  const bool seesPeak = slope.sees(frontOf(kTerraces - 1), kPathHigh);
  if (seesPeak) addPeak(stage, slope);
  // A region that reaches below 1100 gets shore and sea, any other gets air and clouds.
  if (slope.sees(0, kShore + 300)) {
    addShore(stage, region, slope);
    addSea(stage, region);
  } else {
    addAir(stage, region);
    addClouds(stage, region, slope);
  }
  lightByHour(stage, region, [](float y) { return bandAt(y).light; });
  if (seesPeak) addGoal(stage, slope);  // bright, whatever the hour
}

}  // namespace

void addOnlinePath(Object& content) {
  constexpr int kRegions = 16;
  constexpr float kFlame = 1.45f;  // above a lantern's foot
  addLandscape(content, {kPathWide, kPathHigh / kRegions, kRegions, kUnit, addRegion});
  // Reached stops follow one another from the bottom, so the loop may end at the first unreached
  // one. The lantern's offset in space is turned into the map's: x -1.12 becomes 168 to the left,
  // and depth and flame height add up through kDeep and kUp.
  for (int stop = 0; stop < kStops && isReached(stop); ++stop)
    for (const Vec3 lantern : kLanterns)
      addFirelight(content, stopPlace(stop) + Vec2{lantern.x, lantern.z * kDeep + kFlame * kUp} * kUnit, 130);
}

}  // namespace scenes
