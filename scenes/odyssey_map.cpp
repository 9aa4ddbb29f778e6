// The picture under the campaign's islands: a sea with the game's own blocks, temples and trees on its rocks, from the
// sunlit harbour through evening and night down to the fires of the underworld.
//
// It is one landscape, seen from above at a slant, and drawn in pictures that join without a seam. Here a unit in
// space is a hundred of the map's. Paths and the places of the islands come from the campaign's table.
#include <algorithm>
#include <array>
#include <cmath>

#include "match/catalogue/campaign.h"
#include "runtime/app.h"
#include "runtime/noise.h"
#include "runtime/widgets.h"
#include "scenes/island_parts.h"
#include "scenes/landscape.h"
#include "scenes/look.h"
#include "scenes/odyssey.h"
#include "scenes/parts.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr int kRegions = 24;
constexpr float kUnit = 100;
const float kRise = std::sin(kSlant * kRadians);  // how much of a depth on the ground the picture shows
constexpr float kCoast = 11420;                   // above it lies the land

// --- The hours of the journey

struct Hour {
  float at;  // height on the map
  Color sea, shallow, light;
};
constexpr std::array<Hour, 9> kHours{{
    {12000, Color::hex(0x5CC4DA), Color::hex(0xB8EEE4), {1.04f, 1.03f, 1}},
    {11060, Color::hex(0x35A9CC), Color::hex(0x9CE6DC), {1.03f, 1.02f, 1}},
    {9630, Color::hex(0x2492C0), Color::hex(0x7CD8D6), {1, 1, 1}},
    {8190, Color::hex(0x2A82B4), Color::hex(0x86CCC8), {1.05f, 0.98f, 0.88f}},
    {6770, Color::hex(0x4C7CA8), Color::hex(0xE2B894), {1.1f, 0.88f, 0.72f}},
    {5320, Color::hex(0x5C5C94), Color::hex(0xD8889A), {0.96f, 0.7f, 0.74f}},
    {3920, Color::hex(0x343F7A), Color::hex(0x7C7CC0), {0.6f, 0.6f, 0.88f}},
    {2380, Color::hex(0x1A2450), Color::hex(0x3C6EA0), {0.42f, 0.5f, 0.78f}},
    {1000, Color::hex(0x20101E), Color::hex(0xE2602A), {0.58f, 0.4f, 0.42f}},
}};

Hour hourAt(float y) {
  for (std::size_t i = 0; i + 1 < kHours.size(); ++i) {
    const Hour &above = kHours[i], &below = kHours[i + 1];
    if (y < below.at && i + 2 < kHours.size()) continue;
    const float t = std::clamp((above.at - y) / (above.at - below.at), 0.f, 1.f);
    return {y, mix(above.sea, below.sea, t), mix(above.shallow, below.shallow, t), mix(above.light, below.light, t)};
  }
  return kHours.front();
}

// --- Places on the map

Vec2 placeOf(const CampaignNode& node) {
  return {node.place.x, kSectionMiddles[std::size_t(node.section - 1)] + node.place.y};
}

float distanceTo(Vec2 p, Vec2 a, Vec2 b) {
  const Vec2 way = b - a, from = p - a;
  const float t = std::clamp((from.x * way.x + from.y * way.y) / (way.x * way.x + way.y * way.y + 1e-6f), 0.f, 1.f);
  return std::hypot(from.x - way.x * t, from.y - way.y * t);
}

// One in each section lights the way, clear of islands and paths.
constexpr std::array<Vec2, 8> kLanterns{
    {{-980, -230}, {0, 20}, {0, 0}, {-575, -300}, {400, -250}, {400, -200}, {400, -150}, {0, 230}}};
Vec2 lanternPlace(std::size_t section) { return kLanterns[section] + Vec2{0, kSectionMiddles[section]}; }

// Rocks and ships keep clear of islands, lanterns and paths.
bool isFree(Vec2 p, float around) {
  for (std::size_t i = 0; i < kLanterns.size(); ++i)
    if (const Vec2 off = lanternPlace(i) - p; std::hypot(off.x, off.y) < 90 + around) return false;
  for (const CampaignNode& node : campaign::nodes()) {
    const Vec2 at = placeOf(node);
    if (std::hypot(at.x - p.x, at.y - p.y) < 190 + around) return false;
    for (const God god : node.opens)
      if (distanceTo(p, at, placeOf(*campaign::nodeOf(god))) < 45 + around) return false;
  }
  return p.y < kCoast - 400;
}

// --- What lies in the sea

struct Shore {
  Vec2 at;
  float radius;
};

// Shallow around the islands and along the coast.
void addSea(Object& stage, const Region& region, const std::vector<Shore>& shores) {
  addWater(stage, region, [&](Vec2 place) {
    const Hour hour = hourAt(place.y);
    float near = kCoast - 60 - place.y;
    for (const Shore& shore : shores)
      near = std::min(near, std::hypot(shore.at.x - place.x, (shore.at.y - place.y) / kRise) - shore.radius);
    const float waver = 60 * noise(place.x / kUnit * 0.8f, place.y / kUnit / kRise * 0.8f);
    const float shallow = std::clamp(1 - (near + waver) / 170, 0.f, 1.f);
    return mix(hour.sea, hour.shallow, shallow * shallow * 0.9f);
  });
}

constexpr float kUnderworld = 1750;  // below it nothing grows

Material land(float y) {
  Material m;
  m.groupColors = {Color::hex(0x93BA68), Color::hex(0xEBDCB0), Color::hex(0xD6BF94)};
  if (y < kUnderworld) m.groupColors = {Color::hex(0x8E7C78), Color::hex(0x9C7466), Color::hex(0x7A625C)};
  m.texture = Texture::kStone;
  m.textureStrength = 0.07f;
  m.textureScale = {2, 2};
  return m;
}

std::shared_ptr<const Mesh> islandMesh(int shape) {
  constexpr int kShapes = 7;
  static std::array<std::shared_ptr<const Mesh>, kShapes> meshes;
  auto& mesh = meshes[std::size_t(shape % kShapes)];
  if (!mesh)
    mesh = roughMesh({{0, 0.4f, 0, 0},
                      {1.2f, 0.4f, 0.02f, 0},
                      {1.5f, 0.36f, 0.07f, 2},
                      {1.62f, 0.1f, 0.1f, 1},
                      {1.95f, -0.02f, 0.12f, 1},
                      {2.1f, -0.2f, 0.1f, 1}},
                     shape % kShapes + 3, 24);
  return mesh;
}

// What grows and stands there lies behind and beside the god's plate.
void addIsland(Object& stage, const Region& region, Vec2 place, int number) {
  const Vec3 at = region.at(place) + Vec3{0, 0, 0.25f};
  addPart(stage, islandMesh(number), land(place.y), at, 1, 51.f * float(number));
  const Vec3 top = at + Vec3{0, 0.38f, 0};
  const float c = chanceAt(number, 5);
  const float side = chanceAt(number, 6) < 0.5f ? -1.f : 1.f;
  const Vec3 behind = top + Vec3{side * 0.35f, 0, 0.98f};
  if (c < 0.22f)
    addTemple(stage, behind, 0.36f, 90 + 14 * side);
  else if (c < 0.8f)
    addTower(stage, behind, 1 + int(chanceAt(number, 7) * 3), chanceAt(number, 8) < 0.5f, 0.42f, 20 * side);
  else
    for (const float x : {-0.4f, 0.f, 0.4f})
      addPart(stage, column(0.09f, 0.6f + 0.7f * chanceAt(number, int(x * 10) + 20)), plain(color::kMarble),
              behind + Vec3{x, 0, 0.1f * x});
  if (place.y < kUnderworld) return;
  addPlant(stage, Scenery::kCypress, top + Vec3{-1.22f * side, -0.02f, 0.45f}, 0.62f, number % 2);
  addPlant(stage, Scenery::kCypress, top + Vec3{-0.95f * side, -0.02f, 0.85f}, 0.48f, (number + 1) % 2);
  addPlant(stage, Scenery::kOlive, top + Vec3{1.25f * side, -0.02f, 0.3f}, 0.42f, number % 2);
}

void addRocks(Object& stage, const Region& region, Vec2 place, int seed) {
  const Vec3 at = region.at(place);
  for (int i = 0; i < 3; ++i) {
    const float size = 0.18f + 0.3f * chanceAt(seed, i);
    addPart(stage,
            roughMesh({{0, size * 1.1f, 0, 2},
                       {size * 0.6f, size * 0.8f, 0.2f * size, 2},
                       {size, 0, 0.2f * size, 2},
                       {size * 1.2f, -0.3f, 0, 2}},
                      seed + i, 9),
            land(place.y), at + Vec3{0.7f * float(i - 1) * chanceAt(seed, i + 9), 0, 0.5f * chanceAt(seed, i + 5)});
  }
}

// What lies between the islands of the gods: ships by day, ruins further down.
struct Islet {
  enum Kind { kRocks, kBoat, kGrove, kRuin } kind;
  Vec2 at;
  int seed;
};

const std::vector<Islet>& islets() {
  static const std::vector<Islet> all = [] {
    std::vector<Islet> found;
    constexpr int kTries = 900;
    for (int i = 0; i < kTries; ++i) {
      const Vec2 at{-1230 + 2460 * chanceAt(i, 71), 700 + 10500 * (float(i) + chanceAt(i, 72)) / kTries};
      const float c = chanceAt(i, 73);
      const auto kind = c < 0.45f ? Islet::kRocks : c < 0.62f ? Islet::kBoat : c < 0.85f ? Islet::kGrove : Islet::kRuin;
      if (kind == Islet::kBoat && at.y < 4600) continue;
      const float around = kind == Islet::kRocks ? 60 : 105;
      const bool crowded = std::ranges::any_of(
          found, [&](const Islet& other) { return std::hypot(other.at.x - at.x, other.at.y - at.y) < 240; });
      if (!crowded && isFree(at, around)) found.push_back({kind, at, i});
    }
    return found;
  }();
  return all;
}

void addIslet(Object& stage, const Region& region, const Islet& islet) {
  const Vec3 at = region.at(islet.at);
  const float yaw = 360 * chanceAt(islet.seed, 74);
  if (islet.kind == Islet::kRocks) return addRocks(stage, region, islet.at, islet.seed);
  if (islet.kind == Islet::kBoat) {
    addPart(stage, sceneryMesh(Scenery::kBoat, islet.seed % 2), sceneryMaterial(Scenery::kBoat), at, 0.5f, yaw);
    return;
  }
  addPart(stage, islandMesh(islet.seed), land(islet.at.y), at, 0.46f, yaw);
  const Vec3 top = at + Vec3{0, 0.17f, 0};
  if (islet.kind == Islet::kRuin || islet.at.y < kUnderworld) {
    for (const float x : {-0.36f, 0.f, 0.36f})
      addPart(stage, column(0.08f, 0.35f + 0.8f * chanceAt(islet.seed, int(x * 10) + 9)), plain(color::kMarble),
              top + Vec3{x, 0, 0.2f * x});
    return;
  }
  addPlant(stage, Scenery::kCypress, top + Vec3{-0.2f, 0, 0.15f}, 0.62f, islet.seed % 2);
  addPlant(stage, Scenery::kOlive, top + Vec3{0.28f, 0, -0.1f}, 0.4f, islet.seed % 2);
}

// Where the journey ends: the house of Hades, with fires on the way to its door.
constexpr float kGate = 300;
void addGate(Object& stage, const Region& region) {
  addPart(stage,
          roughMesh({{0, 0.9f, 0, 0},
                     {3.4f, 0.9f, 0.05f, 0},
                     {3.7f, 0.8f, 0.12f, 2},
                     {4.3f, 0.1f, 0.2f, 2},
                     {4.7f, -0.3f, 0.2f, 2}},
                    5, 36),
          land(kGate), region.at({0, kGate}));
  addTemple(stage, region.at({0, kGate - 10}, 0.88f), 1.05f, 0);
  for (const float side : {-1.f, 1.f})
    for (int i = 0; i < 4; ++i)
      addLantern(stage, region.at({side * (560 + 190 * float(i)), kGate + 40 + 50 * float(i)}));
}

// The harbour where the journey begins: white houses on terraces, a temple above them.
void addHarbour(Object& stage, const Region& region) {
  const auto terrace = [&](float x, float y, float radius, float height, int seed) {
    addPart(stage,
            roughMesh({{0, height, 0, 0},
                       {radius * 0.8f, height, 0.03f * radius, 0},
                       {radius * 0.94f, height - 0.05f, 0.03f * radius, 2},
                       {radius, 0, 0.04f * radius, 1},
                       {radius * 1.06f, -0.2f, 0.04f * radius, 1}},
                      seed, 40),
            land(y), region.at({x, y}));
  };
  for (int i = 0; i < 7; ++i) terrace(-1350 + 450 * float(i), kCoast + 300 + 60 * chanceAt(i, 1), 4.1f, 0.5f, i + 1);
  for (int i = 0; i < 6; ++i) terrace(-1300 + 520 * float(i), kCoast + 425 + 40 * chanceAt(i, 2), 3.6f, 0.95f, i + 11);
  for (int i = 0; i < 5; ++i) terrace(-1200 + 600 * float(i), kCoast + 595, 3.9f, 1.4f, i + 21);
  for (int row = 0; row < 3; ++row)
    for (int i = 0; i < 13; ++i) {
      const float x = -1200 + 200 * float(i) + 90 * chanceAt(i, row + 30);
      if (row == 2 && std::abs(x) < 330) continue;
      const Vec3 at =
          region.at({x, kCoast + 55 + 145 * float(row) + 35 * chanceAt(i, row)}, 0.48f + 0.45f * float(row));
      const float c = chanceAt(i, row + 50);
      if (c < 0.62f)
        addTower(stage, at, 1 + int(c * 4.5f), c < 0.28f, 0.4f, 40 * c);
      else
        addPlant(stage, c < 0.85f ? Scenery::kCypress : Scenery::kOlive, at, 0.75f, i % 2);
    }
  addTemple(stage, region.at({0, kCoast + 350}, 1.38f), 0.85f, 90);
  for (const float x : {-520.f, -260.f, 330.f, 610.f})
    addPart(stage, sceneryMesh(Scenery::kBoat, int(x) % 2 ? 1 : 0), sceneryMaterial(Scenery::kBoat),
            region.at({x, kCoast - 190 - 0.12f * std::abs(x)}), 0.62f, x < 0 ? 70.f : 250.f);
  addCloudRow(stage, region.at({0, kCoast + 520}, 1.5f), 34, 0.9f, 0.3f, 3);
}

void addRegion(Object& stage, const Region& region) {
  std::vector<Shore> shores;
  int number = 0;
  for (const CampaignNode& node : campaign::nodes()) {
    const Vec2 at = placeOf(node);
    ++number;
    if (!region.sees(at.y)) continue;
    shores.push_back({{at.x, at.y + 20}, 205});
    addIsland(stage, region, at, number);
  }
  for (const Islet& islet : islets())
    if (region.sees(islet.at.y)) {
      addIslet(stage, region, islet);
      if (islet.kind != Islet::kBoat) shores.push_back({islet.at, islet.kind == Islet::kRocks ? 45.f : 95.f});
    }
  for (std::size_t i = 0; i < kLanterns.size(); ++i) {
    const Vec2 at = lanternPlace(i);
    if (!region.sees(at.y)) continue;
    addPart(stage, islandMesh(int(i)), land(at.y), region.at(at), 0.3f);
    addLantern(stage, region.at(at, 0.1f));
    shores.push_back({at, 60});
  }
  if (region.sees(kGate, 700)) addGate(stage, region);
  if (region.sees(kCoast + 400, 900)) addHarbour(stage, region);
  addSea(stage, region, shores);
  lightByHour(stage, region, [](float y) { return hourAt(y).light; });
}

}  // namespace

void addMapPicture(Object& content) {
  Object& whole = widget(content, "MapPicture", {kCentre, {0, 0}, {kMapWide, kMapHigh}}).object();
  constexpr int kSeen = kRegions - 1;  // nobody gets as far as the uppermost
  addLandscape(whole, {kMapWide, kMapHigh / kRegions, kSeen, kUnit, addRegion});
  for (std::size_t i = 0; i < kLanterns.size(); ++i)
    addFirelight(whole, lanternPlace(i) + Vec2{0, 1.45f * kUnit * std::cos(kSlant * kRadians)}, 60);
}

}  // namespace scenes
