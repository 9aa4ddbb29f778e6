// What the effects of the board are made of: a few motions, and the colours that all of them share.
#pragma once

#include <string>

#include "match/catalogue/seat_color.h"
#include "runtime/particles.h"

namespace scenes::preset {

using runtime::Color;
using runtime::Vec3;
using Style = runtime::ParticleStyle;

inline constexpr Color kBlue = coat::kBlue, kOrange = coat::kOrange, kGold = Color::bytes(255, 204, 60),
                       kRed = Color::bytes(226, 64, 56), kSea = Color::bytes(60, 170, 190),
                       kLeaf = Color::bytes(104, 160, 72), kStone = Color::bytes(190, 186, 176),
                       kNight = Color::bytes(60, 50, 110), kLava = Color::bytes(255, 120, 30),
                       kViolet = Color::bytes(150, 110, 210), kPink = Color::bytes(255, 120, 160), kWhite{};

inline Style puff(float width = 1) {  // discs that run outwards over the ground
  return {.shape = Style::kDisc,
          .source = Style::kGroundCircle,
          .burst = 12,
          .life = 0.7f,
          .size = 0.3f * width,
          .endSize = 0.55f * width,
          .speed = 1.9f * width,
          .lift = 0.35f,
          .area = {0.35f * width, 0, 0}};
}
inline Style burst() {  // sparks in all directions
  return {.shape = Style::kSpark,
          .source = Style::kSphere,
          .burst = 26,
          .life = 0.8f,
          .size = 0.42f,
          .endSize = 0.06f,
          .speed = 5.5f,
          .gravity = 5,
          .area = {0.2f, 0, 0}};
}
inline Style splash() {  // drops, up and down again
  return {.shape = Style::kDrop,
          .source = Style::kGroundCircle,
          .burst = 26,
          .life = 0.9f,
          .size = 0.32f,
          .endSize = 0.12f,
          .speed = 2,
          .lift = 6,
          .gravity = 13,
          .area = {0.3f, 0, 0}};
}
inline Style shards() {  // tumbling pieces that fall
  return {.shape = Style::kShard,
          .source = Style::kSphere,
          .burst = 14,
          .life = 1,
          .size = 0.34f,
          .endSize = 0.16f,
          .speed = 2.6f,
          .lift = 3,
          .gravity = 12,
          .spin = 420,
          .area = {0.4f, 0, 0}};
}
// Around marks, so that they show on grass and on every roof: dark around light ones, which marble would swallow, light
// around those that a red roof would.
inline constexpr Color kEdge{0.06f, 0.13f, 0.2f, 0.75f}, kLightEdge{1, 0.98f, 0.92f, 0.9f};

inline Style ring(float width = 1) {  // lies on its square and breathes
  return {.shape = Style::kRing,
          .edge = kEdge,
          .burst = 1,
          .size = 2 * width,
          .endSize = 2 * width,
          .speed = 0,
          .pulse = 0.06f};
}
inline Style column(float width = 0.8f) {  // rising inside a ring
  return {.shape = Style::kDisc,
          .source = Style::kGroundCircle,
          .rate = 20,
          .life = 1.1f,
          .size = 0.34f,
          .endSize = 0.1f,
          .speed = 0,
          .lift = 2.4f,
          .area = {width, 0, 0}};
}
inline Style trail() {  // left where the moving thing was
  return {.shape = Style::kDisc,
          .source = Style::kSphere,
          .rate = 40,
          .life = 0.7f,
          .size = 0.34f,
          .endSize = 0.06f,
          .speed = 0.3f,
          .area = {0.25f, 0, 0},
          .staysBehind = true};
}
inline Style glyph(std::string name, float size = 1) {  // one picture that bobs
  return {.shape = Style::kGlyph,
          .glyph = "glyph." + name,
          .edge = kEdge,
          .burst = 1,
          .size = size,
          .endSize = size,
          .speed = 0,
          .bob = 0.15f};
}
inline Style flatGlyph(std::string name, float size = 2) {
  Style s = glyph(std::move(name), size);
  s.bob = 0;
  s.pulse = 0.05f;
  s.flat = true;
  return s;
}
inline Style orbit(std::string name, float height = 0) {  // six small pictures around somebody
  return {.shape = Style::kGlyph,
          .source = Style::kOrbit,
          .glyph = "glyph." + name,
          .burst = 6,
          .size = 0.42f,
          .endSize = 0.42f,
          .speed = 0,
          .spin = 70,
          .bob = 0.1f,
          .area = {1, height, 0}};
}
inline Style rain(Vec3 area, float rate, float fall = 9) {  // from above over an area
  return {.shape = Style::kStreak,
          .source = Style::kBox,
          .rate = rate,
          .life = 1.2f,
          .size = 0.16f,
          .endSize = 0.16f,
          .speed = 0,
          .lift = -fall,
          .area = area};
}
inline Style wind() {  // streaks across the board
  return {.shape = Style::kStreak,
          .source = Style::kBox,
          .rate = 30,
          .life = 1.3f,
          .size = 0.3f,
          .endSize = 0.1f,
          .speed = 14,
          .area = {13, 3, 12}};
}
inline Style of(Style s, std::string name, float size) {  // the same motion with pictures
  s.shape = Style::kGlyph;
  s.glyph = "glyph." + name;
  s.size = size;
  s.endSize = size * 0.6f;
  return s;
}
inline Style wave(float width = 3) {  // a ring that runs outwards over the ground
  return {.shape = Style::kRing, .burst = 1, .life = 0.45f, .size = width * 0.2f, .endSize = width, .speed = 0};
}
inline Style feathers() {  // lost on the way
  Style s = of(trail(), "feather", 0.8f);
  s.rate = 26, s.life = 1.3f, s.speed = 1.4f, s.gravity = 1.5f, s.spin = 120, s.area.x = 0.5f;
  return s;
}
inline Style inwards(Style s) {
  s.area.x = 1.3f;
  s.speed = -s.speed;
  return s;
}

// How long an effect stays: a shot of so many seconds, or until it is told to go.
inline constexpr double kLoop = 0, kShot = 1.2;

// Pieces and blocks that things rise around are that wide.
inline constexpr float kAroundPiece = 1.35f;

runtime::ParticleSystem& addParticles(runtime::Object&, Style, Color, double lasts = kShot,
                                      Color endColor = {1, 1, 1, 0});
// Another one on the same effect, which plays, stops and goes with it.
runtime::ParticleSystem& addLayer(runtime::Object&, Style, Color, double lasts = kShot, Vec3 place = {});

}  // namespace scenes::preset
