#include "scenes/board_look.h"

#include <algorithm>
#include <array>
#include <vector>

#include "scenes/look.h"

namespace scenes {

using namespace runtime;
using color::kGold;
using color::kMarble;
using color::kStone;

float chanceAt(int a, int b) {
  unsigned h = unsigned(a) * 374761393u + unsigned(b) * 668265263u;
  h = (h ^ h >> 13) * 1274126177u;
  return float((h ^ h >> 16) & 0xFFFF) / 65535.f;
}

namespace {

// Puts a mesh together from parts that are turned, scaled and coloured.
class Sculptor {
 public:
  struct Place {
    Vec3 at{};
    Vec3 scale{1, 1, 1};
    Vec3 angles{};
  };
  Sculptor& add(const Mesh& part, const Place& place, Color color = {}, int group = 0) {
    const Turn turn = turnOf(place.angles);
    const int first = int(mesh_->points.size());
    for (std::size_t i = 0; i < part.points.size(); ++i) {
      mesh_->points.push_back(turn * (part.points[i] * place.scale) + place.at);
      mesh_->pointColors.push_back(part.pointColors.empty() ? color : color * part.pointColors[i]);
    }
    for (Mesh::Face face : part.faces) {
      for (int& c : face.corners) c += first;
      face.group = group;
      mesh_->faces.push_back(std::move(face));
    }
    return *this;
  }
  // Colours or moves each point by its place.
  template <class Change>
  Sculptor& each(Change change) {
    for (std::size_t i = 0; i < mesh_->points.size(); ++i) change(mesh_->points[i], mesh_->pointColors[i]);
    return *this;
  }
  std::shared_ptr<const Mesh> finish(float roundBelow = 50) {
    mesh_->roundBelow = roundBelow;
    mesh_->finish();
    return mesh_;
  }

 private:
  std::shared_ptr<Mesh> mesh_ = std::make_shared<Mesh>();
};

Color grey(float v) { return {v, v, v}; }

std::shared_ptr<const Mesh> ball(int sides = 12) {
  std::vector<Mesh::Ring> rings;
  const int steps = sides / 2;
  for (int i = 0; i <= steps; ++i) {
    const float angle = std::numbers::pi_v<float> * float(i) / float(steps);
    rings.push_back({i == 0 || i == steps ? 0 : std::sin(angle), -std::cos(angle)});
  }
  return Mesh::turned(rings, sides);
}

}  // namespace

// --- Pieces

namespace {

// A flat shape with a round top, seen from the front; its origin is in the middle of its foot.
Mesh niche(float halfWidth, float height) {
  Mesh mesh;
  mesh.points = {{halfWidth, 0, 0}, {-halfWidth, 0, 0}};
  for (int i = 0; i <= 5; ++i) {
    const float angle = std::numbers::pi_v<float> * float(i) / 5;
    mesh.points.push_back({-halfWidth * std::cos(angle), height - halfWidth + halfWidth * std::sin(angle), 0});
  }
  mesh.faces = {{{0, 1, 2, 3, 4, 5, 6, 7}, {}, 0}};
  return mesh;
}

struct Measure {
  float width, height;
};
constexpr Measure kPieces[] = {{2.2f, 0.9f}, {1.8f, 0.75f}, {1.4f, 0.6f}, {1.24f, 0.68f}};
}  // namespace

float pieceHeight(Piece piece) { return kPieces[int(piece)].height; }

std::shared_ptr<const Mesh> pieceMesh(Piece piece) {
  static const auto meshes = [] {
    std::array<std::shared_ptr<const Mesh>, 4> made;
    for (int i = 0; i < 3; ++i) {
      const auto [width, height] = kPieces[i];
      // White walls below a roof that stands out a little.
      Sculptor block;
      const float roof = 0.16f;
      block.add(*Mesh::box({width - 0.1f, height - roof, width - 0.1f}, {0, (height - roof) / 2, 0}), {}, grey(0.97f));
      block.add(*Mesh::bevelledBox({width, roof - 0.006f, width}, 0.05f, {0, height - roof / 2 - 0.003f, 0}), {}, {},
                3);
      // Framed, so that roofs side by side stay two.
      block.add(*Mesh::plane({width - 0.36f, width - 0.36f}), {{0, height, 0}}, grey(0.93f), 3);
      // Niches with round tops on all sides; the lowest block has a door in the middle.
      for (int side = 0; side < 4; ++side)
        for (int k = 0; k < 3 - i; ++k) {
          const bool door = i == 0 && k == 1;
          const float w = door ? 0.17f : 0.13f, foot = door ? 0 : height * 0.24f, top = height * (door ? 0.58f : 0.56f);
          const Vec3 angles{0, 90.f * float(side), 0};
          block.add(niche(w, top - foot),
                    {turnOf(angles) * Vec3{(float(k) - float(2 - i) / 2) * 0.58f, foot, (width - 0.1f) / -2 - 0.004f},
                     {1, 1, 1},
                     angles},
                    {}, door ? 2 : 1);
        }
      made[std::size_t(i)] = block.finish();
    }
    const auto [width, height] = kPieces[3];
    const float r = width / 2;
    Sculptor dome;
    std::vector<Mesh::Ring> outline{{r * 0.98f, 0}, {r, 0.04f}, {r, 0.1f}, {r * 0.94f, 0.12f}};
    for (int i = 0; i <= 7; ++i) {
      const float angle = std::numbers::pi_v<float> / 2 * float(i) / 7;
      outline.push_back({i == 7 ? 0 : r * 0.94f * std::cos(angle), 0.12f + (height - 0.2f) * std::sin(angle)});
    }
    dome.add(*Mesh::turned(outline, 28), {});
    dome.add(*Mesh::turned({{0.1f, 0}, {0.11f, 0.03f}, {0.05f, 0.07f}, {0.07f, 0.11f}, {0.06f, 0.15f}, {0, 0.22f}}, 12),
             {{0, height - 0.1f, 0}}, {}, 1);
    made[3] = dome.finish();
    return made;
  }();
  return meshes[std::size_t(piece)];
}

Material pieceMaterial(Piece piece) {
  Material m;
  if (piece == Piece::kDome) {
    m.name = "Dome";
    m.groupColors = {Color::hex(0x265CB0), kGold};
    m.shiny = true;
    return m;
  }
  m.name = "Marble";
  // Each floor has a roof of its own, also in how light it is: so the height of a tower is told at a glance, at dusk
  // and without colours too. Whatever stands on a roof leaves its edge free.
  constexpr Color kRoofs[] = {kMarble, Color::hex(0xE8B96A), Color::hex(0xB04A32)};
  m.groupColors = {kMarble, Color::hex(0xA9B4BC), Color::hex(0x4F86A8), kRoofs[int(piece)]};
  m.texture = Texture::kStone;
  m.textureScale = {3, 3};
  m.textureStrength = 0.035f;
  return m;
}

// --- Workers

namespace {

// Laurel around the head: pairs of leaves, one behind the other, which stand off enough to be seen from above and afar.
void addWreath(Sculptor& body, float head) {
  Sculptor leaf;
  leaf.add(*Mesh::turned({{0, 0}, {0.85f, 0.25f}, {0.9f, 0.55f}, {0, 1}}, 4), {{}, {0.07f, 0.3f, 0.035f}, {90, 0, 0}});
  const auto shape = leaf.finish(0);
  constexpr int kPairs = 10;
  constexpr Vec3 kUp{0, 1, 0};
  for (int i = 0; i < 2 * kPairs; ++i) {
    const Turn turn = turnOf({0, 180.f / kPairs * float(i), 0});
    const Vec3 out = turn.z, along = turn.x;
    const bool upper = i % 2;
    body.add(*shape,
             {out * head * 1.02f + kUp * 1.39f,
              {1, 1, 1},
              eulerAnglesOf(
                  turnTowards(along + out * (upper ? 0.15f : 0.55f) + kUp * (upper ? 0.5f : 0), out * 0.6f + kUp))},
             {}, 3);
  }
}

}  // namespace

std::shared_ptr<const Mesh> workerMesh(int worker, bool crest, bool wreath) {
  const bool slim = worker == 0;
  wreath = wreath && slim;
  static std::array<std::shared_ptr<const Mesh>, 8> meshes;
  auto& mesh = meshes[std::size_t(slim + 2 * crest + 4 * wreath)];
  if (mesh) return mesh;
  const float w = slim ? 0.88f : 1;
  Sculptor body;
  // A robe that widens to the ground, a sash, shoulders, and a head on a short neck.
  body.add(*Mesh::turned({{0.39f * w, 0},
                          {0.39f * w, 0.13f},
                          {0.365f * w, 0.19f},
                          {0.315f * w, 0.35f},
                          {0.27f * w, 0.58f},
                          {0.25f * w, 0.74f},
                          {0.29f * w, 0.88f},
                          {0.30f * w, 0.96f},
                          {0.24f * w, 1.04f},
                          {0.13f, 1.09f},
                          {0.11f, 1.14f}},
                         18),
           {});
  const float head = slim ? 0.235f : 0.25f;
  body.add(*ball(16), {{0, 1.35f, 0}, {head, head, head}});
  body.add(*Mesh::turned({{0.262f * w, 0}, {0.285f * w, 0.025f}, {0.285f * w, 0.06f}, {0.262f * w, 0.085f}}, 18),
           {{0, 0.66f, 0}}, {}, wreath ? 3 : 1);
  if (wreath)
    addWreath(body, head);
  else if (slim)
    body.add(
        *Mesh::turned({{head * 0.97f, 0}, {head * 1.07f, 0.015f}, {head * 1.05f, 0.055f}, {head * 0.9f, 0.07f}}, 16),
        {{0, 1.39f, 0}, {1, 1, 1}, {12, 0, 0}}, {}, 1);
  if (crest)
    body.add(*Mesh::turned({{0, -1}, {0.7f, -0.7f}, {1, 0}, {0.7f, 0.7f}, {0, 1}}, 12),
             {{0, 1.5f, 0.05f}, {0.055f, 0.2f, 0.31f}, {12, 0, 0}}, {}, 1);
  // A dark foot: it parts orange from honey and red roofs, and both from the grass, for every eye.
  body.add(*Mesh::turned({{0.47f, 0}, {0.505f, 0.02f}, {0.505f, 0.07f}, {0.33f, 0.12f}}, 20), {}, {}, 2);
  body.each([](Vec3& p, Color&) { p.y -= kWorkerHeight / 2; });
  return mesh = body.finish(60);
}

Material workerMaterial(Color color) {
  Material m;
  m.name = "Worker";
  m.groupColors = {mix(color, color * color, 0.35f), mix(color, kMarble, 0.75f), Color::hex(0x1C2A38),
                   Color::hex(0xF2C14E)};
  m.shiny = true;
  // As light as their player's colour they would be lost on grass and honey for eyes that don't part red from green.
  if (color == color::kPlayers[1]) m.groupColors[0] = color::kTerracotta;
  return m;
}

// --- Scenery

namespace {

constexpr Color kBark = Color::hex(0x7A5C40);

void addCypress(Sculptor& s, int variant) {
  s.add(*Mesh::turned({{0.09f, 0}, {0.07f, 0.3f}}, 7), {}, kBark);
  const std::vector<Mesh::Ring> outline{{0.1f, 0.2f},  {0.3f, 0.34f},  {0.37f, 0.62f}, {0.36f, 0.95f},
                                        {0.27f, 1.4f}, {0.14f, 1.85f}, {0, 2.2f}};
  s.add(*Mesh::turned(outline, 12), {{0, 0, 0}, {1, 0.9f + 0.2f * chanceAt(variant), 1}}, Color::hex(0x3F7047));
  s.each([](Vec3& p, Color& c) { c = c * (0.82f + 0.16f * std::min(p.y, 2.f)); });
}

void addOlive(Sculptor& s, int variant) {
  s.add(*Mesh::turned({{0.12f, 0}, {0.07f, 0.35f}, {0.09f, 0.7f}}, 7), {{0, 0, 0}, {1, 1, 1}, {0, 0, 8}}, kBark);
  const std::array<std::array<float, 4>, 4> crowns{
      {{0, 1, 0, 0.52f}, {0.36f, 0.82f, 0.12f, 0.36f}, {-0.34f, 0.86f, 0.1f, 0.38f}, {0.02f, 0.84f, -0.36f, 0.36f}}};
  for (std::size_t i = 0; i < crowns.size(); ++i) {
    const auto [x, y, z, r] = crowns[i];
    s.add(*ball(10), {{x, y, z}, {r, r * 0.8f, r}, {0, 40.f * float(variant) + 25.f * float(i), 0}},
          mix(Color::hex(0x6E9A4C), Color::hex(0x8FB06A), chanceAt(variant, int(i))));
  }
}

void addSheep(Sculptor& s) {
  const Color wool = Color::hex(0xF4EFE4), face = Color::hex(0x4A4038);
  s.add(*ball(10), {{0, 0.34f, 0}, {0.24f, 0.21f, 0.33f}}, wool);
  s.add(*ball(8), {{0, 0.42f, 0.16f}, {0.17f, 0.15f, 0.17f}}, wool);
  s.add(*ball(8), {{0, 0.42f, 0.36f}, {0.09f, 0.1f, 0.13f}, {25, 0, 0}}, face);
  for (int i = 0; i < 4; ++i)
    s.add(*Mesh::turned({{0.035f, 0}, {0.04f, 0.2f}}, 6), {{i & 1 ? 0.12f : -0.12f, 0, i & 2 ? 0.17f : -0.17f}}, face);
}

// A square sail, full of wind.
Mesh sailOf(int variant) {
  Mesh sail;
  constexpr int n = 6;
  for (int side = 0; side < 2; ++side)
    for (int i = 0; i <= n; ++i)
      for (int j = 0; j <= n; ++j) {
        const float u = float(i) / n * 2 - 1, v = float(j) / n;
        const float belly = (1 - u * u) * std::sin(v * std::numbers::pi_v<float>) * 0.42f;
        sail.points.push_back({u * (0.85f - 0.1f * v), 0.75f + v * 1.55f, 0.2f + belly + (side ? 0.02f : 0)});
        const bool stripe = j == 2 || j == 3;
        sail.pointColors.push_back(!stripe ? kMarble : variant ? Color::hex(0xDE7846) : Color::hex(0x3E86B0));
      }
  for (int side = 0; side < 2; ++side)
    for (int i = 0; i < n; ++i)
      for (int j = 0; j < n; ++j) {
        const int a = side * (n + 1) * (n + 1) + i * (n + 1) + j, b = a + 1, c = a + n + 2, d = a + n + 1;
        sail.faces.push_back({side ? std::vector{a, d, c, b} : std::vector{a, b, c, d}, {}, 0});
      }
  return sail;
}

void addBoat(Sculptor& s, int variant) {
  // A hull from boxes whose ends are drawn together.
  Sculptor hull;
  for (int i = 0; i < 6; ++i)
    hull.add(*Mesh::box({0.9f, 0.42f, 0.5f}), {{0, 0.12f, -1.25f + 0.5f * float(i)}}, Color::hex(0x9A5F38));
  s.add(*hull.each([](Vec3& p, Color&) {
               const float along = std::abs(p.z) / 1.5f;
               p.x *= (1 - 0.9f * along * along) * (p.y < 0.1f ? 0.55f : 1);
               p.y += 0.28f * along * along;
             })
             .finish(30),
        {});
  s.add(*Mesh::turned({{0.04f, 0}, {0.03f, 2.3f}}, 6), {{0, 0.3f, 0.15f}}, kBark);
  s.add(sailOf(variant), {});
}

void addCloud(Sculptor& s, int variant) {
  constexpr int kPuffs = 6;
  for (int i = 0; i < kPuffs; ++i) {
    const float along = (float(i) / (kPuffs - 1) - 0.5f) * 3.6f;
    const float r = 0.95f - 0.16f * std::abs(along) + 0.25f * chanceAt(i, variant);
    s.add(*ball(12),
          {{along, 0.15f * chanceAt(i, variant + 9), (chanceAt(variant, i) - 0.5f) * 1.1f}, {r, r * 0.62f, r * 0.85f}});
  }
}

std::shared_ptr<const Mesh> makeScenery(Scenery kind, int variant) {
  Sculptor s;
  switch (kind) {
    case Scenery::kCypress:
      addCypress(s, variant);
      break;
    case Scenery::kOlive:
      addOlive(s, variant);
      break;
    case Scenery::kSheep:
      addSheep(s);
      break;
    case Scenery::kBoat:
      addBoat(s, variant);
      break;
    case Scenery::kCloud:
      addCloud(s, variant);
      break;
  }
  return s.finish(70);
}

}  // namespace

std::shared_ptr<const Mesh> sceneryMesh(Scenery kind, int variant) {
  static std::map<std::pair<Scenery, int>, std::shared_ptr<const Mesh>> made;
  auto& mesh = made[{kind, variant}];
  if (!mesh) mesh = makeScenery(kind, variant);
  return mesh;
}

Material sceneryMaterial(Scenery kind) {
  Material m;
  m.name = "Scenery";
  if (kind == Scenery::kCloud) m.emission = {0.12f, 0.12f, 0.13f, 0};
  return m;
}

// --- Ground

namespace {

// A square's surface with sloping sides, as seen from above.
Mesh tileMesh(float width, float slope) {
  Mesh mesh;
  const float outer = width / 2, inner = outer - slope;
  for (const auto& [half, y] : {std::pair{inner, 0.f}, {outer, -0.07f}})
    for (const Vec2 sign : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}})
      mesh.points.push_back({sign.x * half, y, sign.y * half});
  mesh.faces.push_back({{0, 1, 2, 3}, {}, 0});
  for (int i = 0; i < 4; ++i) mesh.faces.push_back({{(i + 1) % 4, i, 4 + i, 4 + (i + 1) % 4}, {}, 0});
  return mesh;
}

std::shared_ptr<const Mesh> tableMesh() {
  Sculptor table;
  const float width = 5 * kSquare, groove = 0.07f;
  table.add(*Mesh::box({width, 0.5f - groove, width}, {0, -(0.5f + groove) / 2, 0}), {}, grey(1), 0);
  for (int x = -2; x <= 2; ++x)
    for (int z = -2; z <= 2; ++z)
      table.add(tileMesh(kSquare - 0.07f, 0.045f), {{float(x) * kSquare, 0, float(z) * kSquare}},
                grey(0.98f + 0.04f * chanceAt(x + 9, z + 9)), (x + z) % 2 ? 2 : 1);
  return table.finish();
}

std::shared_ptr<const Mesh> innerWallsMesh() {
  Sculptor walls;
  const float inner = 2.5f * kSquare, thick = 0.5f, outer = inner + thick;
  for (int side = 0; side < 4; ++side) {
    const Vec3 angles{0, 90.f * float(side), 0};
    const Turn turn = turnOf(angles);
    walls.add(*Mesh::bevelledBox({2 * inner + thick, 0.63f, thick}, 0.06f),
              {turn * Vec3{-thick / 2, -0.165f, inner + thick / 2}, {1, 1, 1}, angles});
    // Steps down to the island.
    walls.add(*Mesh::bevelledBox({2 * outer + 1.3f, 0.24f, 0.65f}, 0.05f),
              {turn * Vec3{0.0f, -0.36f, outer + 0.325f}, {1, 1, 1}, angles}, grey(1), 1);
    // A gold stud on each corner.
    walls.add(*Mesh::turned({{0.17f, 0}, {0.17f, 0.03f}, {0.1f, 0.08f}, {0, 0.1f}}, 16),
              {turn * Vec3{inner + thick / 2, 0.15f, inner + thick / 2}}, {}, 2);
  }
  return walls.finish();
}

// The island: rings from its middle outwards and down its side, uneven like a rock.
std::shared_ptr<const Mesh> cliffMesh() {
  auto mesh = std::make_shared<Mesh>();
  struct Ring {
    float radius, height, rough;
    int group;  // of the faces up to the next ring
    float brightness;
  };
  // 0 grass, 1 sand, 2 rock
  const std::vector<Ring> rings{{6, 3.1f, 0, 1, 1},
                                {9.3f, 3.1f, 0.25f, 0, 1},
                                {11.4f, 3.1f, 0.16f, 1, 1},
                                {12, 2.92f, 0.18f, 2, 1.02f},
                                {12.15f, 2.3f, 0.3f, 2, 0.98f},
                                {11.85f, 1.5f, 0.4f, 2, 0.94f},
                                {12.3f, 0.7f, 0.45f, 2, 0.92f},
                                {12.1f, -0.4f, 0.5f, 2, 0.86f},
                                {12.6f, -1.6f, 0.5f, 2, 0.8f},
                                {13, -3.2f, 0.6f, 2, 0.7f}};
  constexpr int sides = 56;
  for (std::size_t r = 0; r < rings.size(); ++r)
    for (int s = 0; s < sides; ++s) {
      const float angle = 2 * std::numbers::pi_v<float> * float(s) / sides;
      const float wave =
          0.6f * std::sin(angle * 5 + 1) + 0.5f * std::sin(angle * 9 + 2) + chanceAt(s, int(r)) * 1.6f - 0.8f;
      const float radius = rings[r].radius + rings[r].rough * wave;
      const float bump = r > 2 ? (chanceAt(s, int(r) + 40) - 0.5f) * 0.3f : 0;
      mesh->points.push_back({radius * std::cos(angle), rings[r].height + bump, radius * std::sin(angle)});
      mesh->pointColors.push_back(grey(rings[r].brightness * (0.94f + 0.1f * chanceAt(s, int(r) + 80))));
    }
  for (std::size_t r = 0; r + 1 < rings.size(); ++r)
    for (int s = 0; s < sides; ++s) {
      const int a = int(r) * sides + s, b = int(r) * sides + (s + 1) % sides;
      mesh->faces.push_back({{a, b, a + sides}, {}, rings[r].group});
      mesh->faces.push_back({{b, b + sides, a + sides}, {}, rings[r].group});
    }
  mesh->roundBelow = 24;
  mesh->finish();
  return mesh;
}

std::shared_ptr<const Mesh> outerWallMesh(bool second) {
  Sculptor wall;
  constexpr int pieces = 22;
  for (int i = 1; i < pieces; ++i) {
    const float angle = 180.f * float(i) / pieces + (second ? 180 : 0);
    const float a = angle * kRadians, r = 11.72f;
    const bool post = i % 4 == 2;
    if (i == 11 || i == 10 || i == 12) continue;  // a gap with a view of the sea
    wall.add(*Mesh::box(post ? Vec3{0.42f, 0.55f, 0.42f} : Vec3{0.28f, 0.32f, 1.68f}),
             {{r * std::cos(a), post ? 0.27f : 0.16f, r * std::sin(a)}, {1, 1, 1}, {0, -angle, 0}},
             grey(0.96f + 0.06f * chanceAt(i, second)));
  }
  return wall.finish();
}

Object& addModel(Object& parent, const char* name, std::shared_ptr<const Mesh> mesh, Material material,
                 Vec3 place = {}) {
  Object& o = parent.app().create(name, &parent);
  auto& model = o.add<MeshRenderer>();
  model.mesh = std::move(mesh);
  model.material = std::move(material);
  o.setLocalPosition(place);
  return o;
}

}  // namespace

std::shared_ptr<const Mesh> seaMesh() {
  auto mesh = std::make_shared<Mesh>();
  // Foam at the rock, shallow water, then deeper and deeper.
  const std::vector<std::pair<float, Color>> rings{{1.1f, Color::hex(0xF2FBF8)},  {1.32f, Color::hex(0xE6F6F2)},
                                                   {1.38f, Color::hex(0x94DADC)}, {1.55f, Color::hex(0x62BFD0)},
                                                   {1.9f, Color::hex(0x429FC0)},  {2.6f, Color::hex(0x2F80AA)},
                                                   {5, Color::hex(0x1C5C88)}};
  constexpr int sides = 56;
  for (std::size_t r = 0; r < rings.size(); ++r)
    for (int s = 0; s < sides; ++s) {
      const float angle = 2 * std::numbers::pi_v<float> * float(s) / sides;
      const float wave = r > 0 && r < 5 ? 0.03f * std::sin(angle * 5 + 1) + 0.03f * std::sin(angle * 9 + 2) +
                                              0.02f * chanceAt(s, int(r))
                                        : 0;
      const float radius = rings[r].first + wave;
      mesh->points.push_back({radius * std::cos(angle), 0, radius * std::sin(angle)});
      mesh->pointColors.push_back(rings[r].second);
    }
  for (std::size_t r = 0; r + 1 < rings.size(); ++r)
    for (int s = 0; s < sides; ++s) {
      const int a = int(r) * sides + s, b = int(r) * sides + (s + 1) % sides;
      mesh->faces.push_back({{a, b, b + sides, a + sides}, {}, 0});
    }
  mesh->finish();
  return mesh;
}

Material seaMaterial() {
  Material m;
  m.name = "Sea";
  m.texture = Texture::kWater;
  m.textureStrength = 0.1f;
  m.textureScale = {5, 5};
  return m;
}

void addGround(Object& board) {
  // Modelled once: every match, the title and the pictures of the modes stand on the same ground.
  static const auto tableShape = tableMesh(), wallsShape = innerWallsMesh(), cliffShape = cliffMesh(),
                    firstWallShape = outerWallMesh(false), secondWallShape = outerWallMesh(true), seaShape = seaMesh();

  Material table;
  table.name = "Table";
  table.groupColors = {Color::hex(0xC9B88E), Color::hex(0x769E54), Color::hex(0x84AC60)};
  table.texture = Texture::kGrass;
  table.textureStrength = 0.06f;
  table.textureScale = {2.5f, 2.5f};
  addModel(board, "TableBoard", tableShape, table, {0, kGround, 0});

  Material walls;
  walls.name = "Walls";
  walls.groupColors = {kMarble, kStone, kGold};
  walls.texture = Texture::kStone;
  walls.textureStrength = 0.04f;
  walls.textureScale = {3, 3};
  addModel(board, "InnerWalls", wallsShape, walls, {0, kGround, 0});

  Material cliff;
  cliff.name = "Cliff";
  cliff.groupColors = {Color::hex(0xA9BE78), Color::hex(0xDCC998), Color::hex(0xC4AE84)};
  cliff.texture = Texture::kGrass;
  cliff.textureStrength = 0.07f;
  cliff.textureScale = {2, 2};
  addModel(board, "Cliff", cliffShape, cliff);

  Material outer = walls;
  outer.name = "OuterWall";
  outer.groupColors = {mix(kMarble, kStone, 0.5f)};
  addModel(board, "OuterWall1", firstWallShape, outer, {0, 3.1f, 0});
  addModel(board, "OuterWall2", secondWallShape, outer, {0, 3.1f, 0});

  addModel(board, "Sea", seaShape, seaMaterial(), {0, -3, 0}).setLocalScale(10);
}

void addScenery(Object& extras) {
  struct Item {
    Scenery kind;
    float x, y, z, yaw, size;
  };
  // Clear of the places beside the board where tokens land.
  const std::vector<Item> items{
      {Scenery::kCypress, 10.3f, 3.1f, -3.2f, 0, 1},   {Scenery::kCypress, 10.7f, 3.1f, -1.7f, 0, 0.85f},
      {Scenery::kOlive, 9.6f, 3.1f, 3.9f, 20, 1.1f},   {Scenery::kCypress, 2.4f, 3.1f, -10.6f, 0, 1},
      {Scenery::kOlive, 4.6f, 3.1f, -9.5f, 80, 1},     {Scenery::kOlive, 3.4f, 3.1f, 10.2f, 130, 1.05f},
      {Scenery::kCypress, 5.2f, 3.1f, 9.3f, 0, 0.95f}, {Scenery::kOlive, -10.3f, 3.1f, 2.6f, 0, 0.9f},
      {Scenery::kSheep, -9.9f, 3.1f, -1.6f, 40, 1.2f}, {Scenery::kSheep, -10.7f, 3.1f, -0.4f, 150, 1.1f},
      {Scenery::kSheep, 8.6f, 3.1f, 6.2f, 250, 1.2f},  {Scenery::kBoat, 3.8f, -3, 14, 60, 1},
      {Scenery::kBoat, -3.8f, -3, -14, 200, 1},        {Scenery::kCloud, -0.5f, 7, 13.6f, 70, 1},
      {Scenery::kCloud, -7.2f, 7, -11.5f, 100, 1}};
  const char* names[] = {"tree", "tree", "sheep", "boat", "cloud"};
  int variant = 0;
  for (const Item& item : items) {
    Object& o = addModel(extras, names[int(item.kind)], sceneryMesh(item.kind, variant++ % 2),
                         sceneryMaterial(item.kind), {item.x, item.y, item.z});
    o.setLocalAngles({0, item.yaw, 0});
    o.setLocalScale(item.size);
    if (item.kind == Scenery::kCloud) o.get<MeshRenderer>()->castsShadow = false;
  }
}

void addView(App& app) {
  Object& pivot = app.create("CameraPivot");
  pivot.setLocalAngles({0, -75, 0});
  Object& eye = app.create("Main Camera", &pivot);
  eye.setLocalPosition({0, 42, -37});
  eye.setLocalAngles({46.83f, 0, 0});
  auto& camera = eye.add<Camera>();
  camera.orthographicSize = 9;
  camera.background = Color::hex(0x1E608C);

  Object& sun = app.create("Sun");
  auto& light = sun.add<DirectionalLight>();
  light.normalAmbient = 3.13f;
  light.darkest = 0.25f, light.brightest = 1.35f;  // gods may darken the board or make it flare: it stays readable
  light.shadowCentre = {0, kGround, 0};
  light.shadowRadius = 14;
  app.ambientLight = 3.13f;
}

Vec3 squarePlace(int x, int z) { return {float(x) * kSquare, kGround, float(z) * kSquare}; }

}  // namespace scenes
