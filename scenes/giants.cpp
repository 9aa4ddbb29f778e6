#include "scenes/giants.h"

#include "scenes/board_look.h"
#include "scenes/clay_body.h"
#include "scenes/look.h"

namespace scenes {

using namespace runtime;

namespace {

const Color kTan = Color::hex(0xDDA37C), kRose = Color::hex(0xF2C4A4), kSnow = Color::hex(0xF4F0E6),
            kAmber = Color::hex(0xC87F3A), kSea = Color::hex(0x2C7CA8), kLinen = Color::hex(0xF5EBDD);

Object& joint(Object& parent, const char* name, Vec3 place, Vec3 angles = {}) {
  Object& made = parent.app().create(name, &parent);
  made.setLocalPosition(place);
  made.setLocalAngles(angles);
  return made;
}

// What both heads have in common; the eyes look down at the board.
Clay skull(float chin, float cheek) {
  Clay c;
  c.melt(0.25f).ball({0, 0.28f, 0.06f}, {0.73f, 0.85f, 0.8f}).ball({0, -0.32f, -0.14f}, {chin, 0.58f, 0.56f});
  c.melt(0.2f);
  for (const float s : {-1.f, 1.f}) c.ball({s * 0.36f, -0.12f, -0.44f}, {0.26f, 0.22f, 0.22f * cheek});
  c.melt(0.1f);
  for (const float s : {-1.f, 1.f}) c.cut({s * 0.29f, 0.12f, -0.9f}, {0.24f, 0.14f, 0.2f});
  c.melt(0.06f);
  for (const float s : {-1.f, 1.f}) c.ball({s * 0.28f, 0.125f, -0.585f}, {0.185f, 0.1f, 0.15f});
  c.melt(0.05f);
  for (const float s : {-1.f, 1.f}) c.ball({s * 0.73f, 0.03f, 0.06f}, {0.09f, 0.19f, 0.13f});
  return c;
}

struct Eyes {
  std::string whose;
  float aside;  // where they look: down and to this side, at the board
  Color iris, skin, lashes;
  float thick;  // of the lashes
};

constexpr Vec3 kEyeball{0.155f, 0.095f, 0.13f};

// A flat disc on both eyeballs where they look, or a little beside that.
Clay discs(float aside, float size, float above, Vec2 beside = {}) {
  Clay c;
  c.melt(0.003f);
  for (const float s : {-1.f, 1.f}) {
    const Turn turn = turnOf({0, -s * 14, 0});
    const Vec3 to = unit(turn.back({aside, -0.16f, -1})),
               out = unit(turn * Vec3{to.x / kEyeball.x, to.y / kEyeball.y, to.z / kEyeball.z});
    const Vec3 at =
        Vec3{s * 0.285f, 0.012f, -0.615f} + turn * Vec3{to.x * kEyeball.x, to.y * kEyeball.y, to.z * kEyeball.z};
    c.ball(at + out * above + Vec3{beside.x, beside.y, 0}, {size, size, 0.022f},
           eulerAnglesOf(turnTowards(out, {0, 1, 0})));
  }
  return c;
}

void addEyes(Object& o, const Eyes& e, bool closed) {
  const auto balls = [closed] {
    Clay c;
    c.melt(0.005f);
    for (const float s : {-1.f, 1.f})
      c.ball({s * 0.285f, closed ? 0.03f : 0.012f, -0.615f}, kEyeball * (closed ? 1.04f : 1), {0, -s * 14, 0});
    return c;
  };
  const auto lashes = [closed, thick = e.thick] {
    const float y = closed ? -0.055f : 0.085f, z = closed ? -0.75f : -0.758f, ends = closed ? -0.02f : 0.02f;
    Clay c;
    c.melt(0.02f);
    for (const float s : {-1.f, 1.f})
      c.path({{s * 0.11f, ends, -0.71f}, {s * 0.2f, y, z}, {s * 0.32f, y, z}, {s * 0.47f, ends, -0.68f}}, thick,
             thick * 0.8f);
    return c;
  };
  const std::string whose = e.whose + (closed ? ".Closed" : ".");
  addClay(o, whose + "Eyes", balls, 0.016f, {.color = closed ? e.skin : Color::hex(0xFAF6EE)});
  addClay(o, whose + "Lashes", lashes, 0.016f, {.color = e.lashes});
  if (closed) return;
  const float aside = e.aside;
  addClay(o, whose + "Irises", [=] { return discs(aside, 0.074f, -0.006f); }, 0.01f, {.color = e.iris});
  addClay(o, whose + "Pupils", [=] { return discs(aside, 0.038f, 0.004f); }, 0.008f, {.color = Color::hex(0x1C2A38)});
  addClay(o, whose + "Glints",
          [=] {
            return discs(aside, 0.015f, 0.012f, {-0.028f, 0.028f});
          },
          0.006f, {.color = Color::hex(0xFFFFFF)});
}

// A ring around the head, tilted backwards.
Vec3 onBrow(float degrees, float y, float wide = 1) {
  const float a = degrees * kRadians;
  return {std::sin(a) * 1.0f * wide, y + 0.16f * std::cos(a), 0.18f - std::cos(a) * 1.05f * wide};
}

// Part of such a ring, from one angle to another; in front it is higher by `arch`.
std::vector<Vec3> around(float from, float to, float y, float wide, float arch = 0) {
  std::vector<Vec3> points;
  for (float d = from; d <= to; d += 10) points.push_back(onBrow(d, y + arch * std::cos(d * 0.9f * kRadians), wide));
  return points;
}

// Palm in `at`, fingers along the hand's −z axis, the thumb on the side of `thumb`. Curl 0: flat, above 1: a fist, with
// the thumb across.
void hand(Clay& c, Vec3 at, Vec3 angles, float size, float thumb, float curl) {
  const Turn turn = turnOf(angles);
  auto place = [&](Vec3 v) { return at + turn * (Vec3{v.x * thumb, v.y, v.z} * size); };
  c.melt(0.12f * size);
  for (const float x : {-0.18f, 0.f, 0.16f})
    c.stick(place({x, 0, 0.2f}), place({x * 1.1f, 0, -0.26f}), 0.13f * size, 0.12f * size);
  c.melt(0.035f * size);
  for (int finger = 0; finger < 4; ++finger) {
    const float length = finger == 0 ? 0.72f : finger == 3 ? 0.88f : 1, spread = 0.1f * (float(finger) - 1.5f);
    Vec3 from{-0.25f + 0.16f * float(finger), 0, -0.3f};
    float bend = 0, thick = finger == 0 ? 0.07f : 0.082f;
    for (const auto& [bone, share] : {std::pair{0.28f, 50.f}, {0.2f, 60.f}, {0.15f, 45.f}}) {
      bend += curl * share * kRadians;
      const Vec3 to =
          from + Vec3{std::sin(spread) * std::cos(bend), -std::sin(bend), -std::cos(bend)} * (bone * length);
      c.stick(place(from), place(to), thick * size, (thick - 0.008f) * size);
      from = to;
      thick -= 0.008f;
    }
  }
  const bool fist = curl > 1;
  c.path({place({0.2f, -0.02f, 0.1f}), place({0.38f, -0.08f, -0.08f}),
          place(fist ? Vec3{0.4f, -0.1f, -0.42f} : Vec3{0.42f - 0.1f * curl, -0.12f - 0.16f * curl, -0.3f}),
          place(fist ? Vec3{0.22f, -0.33f, -0.55f} : Vec3{0.4f - 0.24f * curl, -0.14f - 0.26f * curl, -0.46f})},
         0.1f * size, 0.066f * size);
}

// --- Poseidon

void addPoseidonsHead(Object& o, bool closed) {
  Clay face = skull(0.56f, 1);
  face.melt(0.1f).stick({0, 0.3f, -0.73f}, {0, -0.05f, -0.96f}, 0.075f, 0.105f);
  for (const float s : {-1.f, 1.f}) face.ball({s * 0.09f, -0.09f, -0.85f}, {0.08f, 0.06f, 0.09f});
  addClay(o, "Poseidon.Face", [=] { return face; }, 0.03f, {.color = kTan});
  addEyes(o, {"Poseidon", 0.25f, kSea, kTan, Color::hex(0x74432F), 0.016f}, closed);
  addClay(o, "Poseidon.Hair",
          [] {
            Clay hair;
            hair.melt(0.1f).ball({0, 0.5f, 0.24f}, {0.82f, 0.78f, 0.82f}).melt(0.025f);
            for (const float s : {-1.f, 1.f})
              for (int i = 0; i < 10; ++i) {
                const float u = float(i) / 9, a = mix(42.f, 160.f, u) * kRadians, x = std::sin(a), z = -std::cos(a);
                const float end = 0.14f * float(i * 5 % 3);
                hair.strand({{s * 0.05f, 1.18f, -0.3f + 0.5f * u},
                             {s * (0.35f + 0.34f * x), 1.0f, z * 0.6f + 0.12f},
                             {s * (0.6f + 0.36f * x), 0.4f, z * 0.68f + 0.14f},
                             {s * (0.62f + 0.42f * x), -0.25f, z * 0.52f + 0.22f},
                             {s * (0.66f + 0.42f * x), -0.8f - 0.5f * end, z * 0.42f + 0.2f},
                             {s * (0.86f + 0.3f * x), -1.25f - 0.5f * end, z * 0.3f + 0.12f}},
                            0.15f, 0.15f, 0.06f, float(i) * 0.7f);
              }
            return hair;
          },
          0.036f, {.color = kSnow});
  addClay(o, "Poseidon.Beard",
          [] {
            Clay beard;
            beard.melt(0.1f).ball({0, -0.74f, -0.3f}, {0.5f, 0.5f, 0.42f}).melt(0.04f);
            for (const float s : {-1.f, 1.f}) {
              for (int i = 0; i < 6; ++i) {
                const float u = float(i) / 5;  // from the middle to the ear
                beard.strand({{s * mix(0.05f, 0.68f, u), mix(-0.5f, 0.1f, u), mix(-0.78f, -0.18f, u)},
                              {s * mix(0.1f, 0.7f, u), mix(-0.85f, -0.4f, u), mix(-0.86f, -0.36f, u)},
                              {s * mix(0.1f, 0.6f, u), mix(-1.25f, -0.9f, u), mix(-0.84f, -0.48f, u)},
                              {s * mix(0.2f, 0.66f, u), mix(-1.8f, -1.2f, u), mix(-0.74f, -0.6f, u)}},
                             0.15f, 0.25f, 0.06f, float(i) * 2.1f + s);
              }
              beard.strand({{s * 0.02f, -0.23f, -0.93f},
                            {s * 0.2f, -0.32f, -0.94f},
                            {s * 0.42f, -0.4f, -0.84f},
                            {s * 0.66f, -0.33f, -0.74f}},
                           0.09f, 0.3f);
            }
            return beard.ball({0, -0.46f, -0.81f}, {0.12f, 0.05f, 0.05f});
          },
          0.032f, {.color = kSnow});
  addClay(o, "Poseidon.Brows",
          [] {
            Clay brows;
            brows.melt(0.03f);
            for (const float s : {-1.f, 1.f})
              brows.strand({{s * 0.12f, 0.37f, -0.8f},
                            {s * 0.26f, 0.42f, -0.78f},
                            {s * 0.44f, 0.39f, -0.69f},
                            {s * 0.64f, 0.28f, -0.52f}},
                           0.085f, 0.4f);
            return brows;
          },
          0.026f, {.color = kSnow});
  addClay(o, "Poseidon.Crown",
          [] {
            Clay crown;
            crown.melt(0.05f);
            crown.path(around(0, 360, 0.84f, 1.04f), 0.1f, 0.1f);
            for (int i = 0; i < 12; ++i) {
              const float at = 30 * float(i), height = i % 2 ? 1.24f : 1.54f;
              crown.stick(onBrow(at, 0.86f, 1.04f), onBrow(at, height, 1.12f), 0.1f, 0.04f)
                  .ball(onBrow(at, height + 0.04f, 1.125f), {0.075f, 0.075f, 0.075f});
            }
            return crown;
          },
          0.03f, {.color = color::kGold, .shiny = true});
}

}  // namespace

void addPoseidon(Object& parent, bool eyesClosed) {
  Object& god = joint(parent, "Poseidon", {}, {0, -24, 0});
  addPoseidonsHead(joint(god, "Head", {0.05f, 1.3f, -0.25f}, {16, -14, 4}), eyesClosed);
  addClay(god, "Poseidon.Body",
          [] {
            Clay body;
            body.melt(0.35f)
                .stick({0, 0.3f, 0}, {0, -0.6f, 0.1f}, 0.48f, 0.7f)
                .ball({0, -1.1f, 0.15f}, {1.3f, 0.9f, 0.75f});
            body.ball({0, -2.3f, 0.15f}, {1.02f, 1.3f, 0.72f}).melt(0.22f);
            for (const float s : {-1.f, 1.f}) {
              body.ball({s * 0.58f, -1.2f, -0.34f}, {0.66f, 0.44f, 0.42f}, {0, 0, -8 * s});
              body.ball({s * 1.55f, -0.72f, 0.1f}, {0.58f, 0.54f, 0.54f})
                  .stick({0, -0.35f, 0.2f}, {s * 1.4f, -0.62f, 0.15f}, 0.44f, 0.42f);
            }
            body.melt(0.12f);
            for (const float s : {-1.f, 1.f})
              for (const float y : {-2.0f, -2.42f, -2.84f}) body.ball({s * 0.27f, y, -0.44f}, {0.25f, 0.2f, 0.19f});
            // The upper arm towards the island; the forearm is a picture of its own.
            body.melt(0.25f)
                .ball({1.2f, -1.1f, -0.34f}, {0.36f, 0.32f, 0.3f})
                .stick({1.62f, -0.8f, 0.05f}, {2.55f, -1.5f, -0.9f}, 0.44f, 0.35f)
                .ball({1.95f, -0.98f, -0.4f}, {0.46f, 0.42f, 0.42f});
            // The other one holds the trident.
            body.stick({-1.62f, -0.85f, 0.1f}, {-2.15f, -2.25f, -0.1f}, 0.43f, 0.35f)
                .stick({-2.15f, -2.25f, -0.1f}, {-2.42f, -1.12f, -0.95f}, 0.35f, 0.21f);
            hand(body, {-2.42f, -1.0f, -1.22f}, {0, 0, 90}, 0.95f, 1, 1.4f);
            return body;
          },
          0.05f, {.color = kTan});
  addClay(god, "Poseidon.Robe",
          [] {
            Clay robe;
            robe.melt(0.06f);
            for (int i = 0; i < 7; ++i) {
              const float u = float(i) / 6;
              robe.strand({{-1.95f + 0.85f * u, -0.22f, 0.8f},
                           {-1.8f + 0.9f * u, -0.1f, 0.1f - 0.12f * u},
                           {-1.4f + 1.0f * u, -0.95f - 0.35f * u, -0.74f - 0.12f * std::sin(u * 3)},
                           {-0.3f + 1.0f * u, -2.2f - 0.5f * u, -0.86f},
                           {0.9f + 0.6f * u, -3.2f - 0.3f * u, -0.6f}},
                          0.2f, 1);
            }
            return robe.melt(0.3f).ball({0, -3.5f, 0.1f}, {1.5f, 1.0f, 1.0f});
          },
          0.05f, {.color = kSea});
  addClay(god, "Poseidon.Trident",
          [] {
            Clay t;
            t.melt(0.05f)
                .stick({-2.2f, -3.95f, -1.5f}, {-2.2f, 1.9f, -1.5f}, 0.085f, 0.085f)
                .stick({-2.75f, 1.9f, -1.5f}, {-1.65f, 1.9f, -1.5f}, 0.08f, 0.08f);
            for (const float x : {-0.55f, 0.f, 0.55f}) {
              const float tip = x == 0 ? 3.2f : 2.95f;
              t.stick({-2.2f + x, 1.9f, -1.5f}, {-2.2f + x, tip, -1.5f}, 0.08f, 0.06f)
                  .stick({-2.2f + x, tip - 0.12f, -1.5f}, {-2.2f + x, tip + 0.22f, -1.5f}, 0.15f, 0.015f);
            }
            return t.ball({-2.2f, 1.9f, -1.5f}, {0.17f, 0.17f, 0.17f});
          },
          0.04f, {.color = color::kGold, .shiny = true});
}

void addPoseidonsHand(Object& parent) {
  Object& arm = joint(parent, "Arm", {});
  addClay(arm, "Poseidon.Forearm",
          [] {
            Clay c;
            c.melt(0.15f)
                .stick({0, 0, 0}, {1.55f, 0.42f, -0.4f}, 0.36f, 0.22f)
                .ball({0.5f, 0.12f, -0.12f}, {0.56f, 0.35f, 0.36f}, {0, 15, 14});
            hand(c, {1.88f, 0.45f, -0.5f}, {8, -76, 0}, 1.05f, -1, 0.6f);
            return c;
          },
          0.035f, {.color = kTan});
  addClay(arm, "Poseidon.Band",
          [] {
            Clay band;
            band.melt(0.02f);
            const Turn turn = turnTowards(unit({1.55f, 0.42f, -0.4f}), {0, 1, 0});
            std::vector<Vec3> ring;
            for (int i = 0; i <= 24; ++i) {
              const float a = float(i) * 15 * kRadians;
              ring.push_back(Vec3{1.2f, 0.325f, -0.31f} + turn * Vec3{std::cos(a) * 0.27f, std::sin(a) * 0.27f, 0});
            }
            return band.path(ring, 0.07f, 0.07f);
          },
          0.026f, {.color = color::kGold, .shiny = true});
  Object& dome = joint(arm, "Dome", {2.42f, -0.5f, -0.66f}, {0, 0, 5});
  auto& model = dome.add<MeshRenderer>();
  model.mesh = pieceMesh(Piece::kDome);
  model.material = pieceMaterial(Piece::kDome);
  dome.setLocalScale(0.8f);
}

// --- Aphrodite

namespace {

void addAphroditesHead(Object& o, bool closed) {
  addClay(o, "Aphrodite.Face",
          [] {
            Clay face = skull(0.53f, 0.7f);
            face.melt(0.2f);
            for (const float s : {-1.f, 1.f}) face.ball({s * 0.42f, -0.3f, -0.14f}, {0.22f, 0.32f, 0.34f});
            face.melt(0.1f).ball({0, -0.74f, -0.4f}, {0.16f, 0.13f, 0.15f});
            face.melt(0.09f).stick({0, 0.26f, -0.73f}, {0, -0.08f, -0.92f}, 0.055f, 0.072f);
            for (const float s : {-1.f, 1.f}) face.ball({s * 0.055f, -0.11f, -0.85f}, {0.055f, 0.042f, 0.07f});
            return face;
          },
          0.028f, {.color = kRose});
  addClay(o, "Aphrodite.Lips",
          [] {
            Clay lips;
            lips.melt(0.02f).ball({0, -0.43f, -0.752f}, {0.115f, 0.045f, 0.05f});
            for (const float s : {-1.f, 1.f})
              lips.path({{s * 0.008f, -0.368f, -0.775f},
                         {s * 0.055f, -0.35f, -0.772f},
                         {s * 0.13f, -0.358f, -0.742f},
                         {s * 0.215f, -0.332f, -0.69f}},
                        0.034f, 0.012f)
                  .path({{s * 0.06f, -0.425f, -0.76f}, {s * 0.14f, -0.395f, -0.735f}, {s * 0.21f, -0.335f, -0.692f}},
                        0.036f, 0.01f);
            return lips;
          },
          0.012f, {.color = Color::hex(0xD0705F)});
  addClay(o, "Aphrodite.Smile",
          [] {
            return Clay().melt(0.01f).path({{-0.225f, -0.326f, -0.695f},
                                            {-0.13f, -0.376f, -0.756f},
                                            {-0.05f, -0.39f, -0.79f},
                                            {0, -0.394f, -0.797f},
                                            {0.05f, -0.39f, -0.79f},
                                            {0.13f, -0.376f, -0.756f},
                                            {0.225f, -0.326f, -0.695f}},
                                           0.011f, 0.011f);
          },
          0.009f, {.color = Color::hex(0x8E4038)});
  addEyes(o, {"Aphrodite", -0.25f, Color::hex(0x5F8F4E), kRose, Color::hex(0x5E3728), 0.022f}, closed);
  addClay(o, "Aphrodite.Brows",
          [] {
            Clay brows;
            brows.melt(0.02f);
            for (const float s : {-1.f, 1.f})
              brows.strand({{s * 0.11f, 0.27f, -0.765f},
                            {s * 0.26f, 0.34f, -0.74f},
                            {s * 0.44f, 0.32f, -0.64f},
                            {s * 0.57f, 0.23f, -0.52f}},
                           0.034f, 0.5f);
            return brows;
          },
          0.018f, {.color = Color::hex(0x9C602F)});
  addClay(o, "Aphrodite.Hair",
          [] {
            Clay hair;
            hair.melt(0.08f).ball({0, 0.48f, 0.26f}, {0.79f, 0.75f, 0.81f}).melt(0.025f);
            // Parted, drawn back over the ears to a knot; from there a braid hangs over one shoulder.
            for (const float s : {-1.f, 1.f})
              for (int i = 0; i < 5; ++i) {
                const float u = float(i) / 4;
                hair.strand({{s * 0.02f, 1.06f, -0.46f + 0.79f * u},
                             {s * 0.42f, 0.82f + 0.18f * u, -0.48f + 0.81f * u},
                             {s * 0.76f, 0.42f + 0.13f * u, -0.24f + 0.64f * u},
                             {s * 0.78f, 0.12f + 0.1f * u, 0.15f + 0.5f * u},
                             {s * 0.35f, 0.1f + 0.12f * u, 0.78f + 0.12f * u}},
                            0.12f, 0.7f);
              }
            hair.ball({0, 0.3f, 1.05f}, {0.42f, 0.4f, 0.36f});
            return hair;
          },
          0.034f, {.color = kAmber});
  addClay(o, "Aphrodite.Diadem",
          [] {
            Clay ring;
            ring.melt(0.03f);
            return ring.path(around(-100, 100, 0.68f, 0.89f), 0.05f, 0.05f)
                .path(around(-100, 100, 0.72f, 0.9f, 0.12f), 0.05f, 0.05f);
          },
          0.026f, {.color = color::kGold, .shiny = true});
  addClay(o, "Aphrodite.Pearls",
          [] {
            Clay pearls;
            pearls.melt(0.01f);
            for (int i = -4; i <= 4; ++i) {
              const float size = 0.1f - 0.012f * float(std::abs(i));
              pearls.ball(onBrow(18 * float(i), 0.9f - 0.026f * float(std::abs(i)), 0.93f), {size, size, size});
            }
            for (const float s : {-1.f, 1.f}) pearls.ball({s * 0.76f, -0.26f, 0.02f}, {0.075f, 0.1f, 0.075f});
            return pearls;
          },
          0.026f, {.color = Color::hex(0xFBF4EA), .shiny = true});
}

}  // namespace

void addAphrodite(Object& parent, bool eyesClosed) {
  Object& god = joint(parent, "Aphrodite", {}, {0, 30, 0});
  addAphroditesHead(joint(god, "Head", {0, 1.08f, -0.3f}, {18, 2, -7}), eyesClosed);
  addClay(god, "Aphrodite.Body",
          [] {
            Clay body;
            body.melt(0.3f)
                .stick({0, 0.5f, -0.08f}, {0, -0.5f, 0.12f}, 0.32f, 0.46f)
                .ball({0, -1.05f, 0.15f}, {1.05f, 0.66f, 0.56f});
            for (const float s : {-1.f, 1.f})
              body.ball({s * 1.2f, -0.78f, 0.12f}, {0.42f, 0.38f, 0.38f})
                  .stick({0, -0.36f, 0.15f}, {s * 1.1f, -0.66f, 0.15f}, 0.3f, 0.32f);
            // One arm lies before her, the other one carries the chin: she thinks.
            body.melt(0.16f)
                .stick({1.28f, -0.85f, 0.1f}, {1.55f, -2.25f, -0.5f}, 0.33f, 0.27f)
                .stick({1.55f, -2.25f, -0.5f}, {0.3f, -2.34f, -1.24f}, 0.27f, 0.17f);
            hand(body, {0.0f, -2.33f, -1.41f}, {0, 60, 0}, 0.85f, -1, 0.25f);
            body.stick({-1.28f, -0.85f, 0.1f}, {-1.05f, -2.2f, -1.1f}, 0.33f, 0.27f)
                .stick({-1.05f, -2.2f, -1.1f}, {-0.32f, -0.36f, -1.16f}, 0.26f, 0.16f);
            hand(body, {-0.08f, -0.12f, -1.16f}, {40, -90, 90}, 0.85f, 1, 1.2f);
            return body;
          },
          0.038f, {.color = kRose});
  addClay(god, "Aphrodite.Braid",
          [] {
            const Vec3 way[] = {{0.1f, 1.2f, 0.8f},     {0.62f, 0.55f, 0.5f},  {0.94f, -0.15f, 0.02f},
                                {0.93f, -0.8f, -0.58f}, {0.88f, -1.3f, -0.8f}, {0.86f, -1.7f, -0.86f}};
            Clay braid;
            braid.melt(0.02f);
            for (int lock = 0; lock < 3; ++lock) {  // each goes from side to side, before and behind the others
              std::vector<Vec3> points;
              for (int i = 0; i <= 70; ++i) {
                const float t = float(i) / 70, a = (t * 4.6f + float(lock) / 3) * 360 * kRadians,
                            wide = 0.2f - 0.08f * t;
                points.push_back(alongCurve(way, t) + Vec3{std::sin(a), 0, 0.5f * std::sin(2 * a)} * wide);
              }
              braid.path(points, 0.165f, 0.1f);
            }
            for (int i = -2; i <= 2; ++i) {  // its end, below the band
              const float aside = 0.055f * float(i);
              braid.strand({{0.86f, -1.66f, -0.86f},
                            {0.86f + aside, -1.88f, -0.92f},
                            {0.85f + 0.2f * aside, -2.24f + 0.05f * std::abs(float(i)), -0.98f}},
                           0.09f, 0.2f);
            }
            return braid;
          },
          0.03f, {.color = kAmber});
  addClay(god, "Aphrodite.Band",
          [] {
            return Clay().melt(0.02f).ball({0.86f, -1.72f, -0.87f}, {0.215f, 0.085f, 0.22f});
          },
          0.024f, {.color = color::kGold, .shiny = true});
  addClay(
      god, "Aphrodite.Robe",
      [] {
        Clay robe;
        robe.melt(0.2f);
        for (const float s : {-1.f, 1.f}) robe.ball({s * 0.42f, -1.38f, -0.3f}, {0.5f, 0.44f, 0.42f});
        robe.ball({0, -1.75f, 0.12f}, {0.92f, 0.56f, 0.64f})
            .ball({0, -2.4f, 0.15f}, {0.86f, 0.9f, 0.64f})
            .ball({0, -3.7f, 0.1f}, {1.4f, 0.9f, 1})
            .melt(0.07f);
        for (int i = 0; i < 11; ++i) {
          const float x = -1 + 0.2f * float(i), round = x * x;
          robe.strand({{x * 0.86f, -1.2f + 0.22f * std::abs(x), -0.62f + 0.45f * round},
                       {x * 0.88f, -1.95f, -0.6f + 0.4f * round},
                       {x * 0.96f, -2.6f, -0.62f + 0.4f * round},
                       {x * 1.5f, -4.2f, -1.0f + 0.5f * round}},
                      0.1f, 1.2f);
        }
        for (const float s : {-1.f, 1.f})
          robe.strand({{s * 0.56f, -1.05f, -0.52f}, {s * 0.84f, -0.5f, -0.18f}, {s * 0.88f, -0.36f, 0.2f}}, 0.13f, 1);
        return robe;
      },
      0.045f, {.color = kLinen});
  addClay(god, "Aphrodite.Sash",
          [] {
            Clay sash;
            sash.melt(0.05f);
            std::vector<Vec3> ring;
            for (int i = 0; i <= 24; ++i) {
              const float a = float(i) * 15 * kRadians;
              ring.push_back({std::sin(a) * 0.95f, -1.98f, 0.13f - std::cos(a) * 0.78f});
            }
            return sash.path(ring, 0.11f, 0.11f);
          },
          0.036f, {.color = color::kTerracotta});
}

}  // namespace scenes
