// The path that a player climbs by winning online: from the shore past groves and rocks to a temple on the peak, and
// the stars. Eight victories lead from the bottom to the top.
#include "scenes/online_path.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "match/catalogue/settings.h"
#include "runtime/noise.h"
#include "scenes/look.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr float kShore = 760, kPeak = 11500, kRidge = 1680;  // heights, and where the peak lies from the left
constexpr int kStops = 9;

struct Band {
  float at;
  Color air, left, right;  // of the mountain's lit and shaded side
};
constexpr std::array<Band, 7> kBands{{
    {0, Color::hex(0xF2C9A0), Color::hex(0xE9D9AE), Color::hex(0xC9AE84)},
    {1500, Color::hex(0xDE9F8C), Color::hex(0x9DB46C), Color::hex(0x64824E)},
    {3600, Color::hex(0x9C6E90), Color::hex(0x86A060), Color::hex(0x4C6A4C)},
    {5600, Color::hex(0x5A5088), Color::hex(0xB49A84), Color::hex(0x6E6072)},
    {7800, Color::hex(0x34407C), Color::hex(0x9A90A4), Color::hex(0x565478)},
    {9600, Color::hex(0x1E2C5C), Color::hex(0xDCE2F2), Color::hex(0x8490BC)},
    {13000, Color::hex(0x0E1836), Color::hex(0xF4F6FF), Color::hex(0xA4B0D8)},
}};

Band bandAt(float height) {
  for (std::size_t i = 0; i + 1 < kBands.size(); ++i) {
    const Band &low = kBands[i], &high = kBands[i + 1];
    if (height > high.at) continue;
    const float t = std::clamp((height - low.at) / (high.at - low.at), 0.f, 1.f);
    return {height, mix(low.air, high.air, t), mix(low.left, high.left, t), mix(low.right, high.right, t)};
  }
  return kBands.back();
}

float rough(float height, float seed, float size) { return (noise(height / size, seed) - 0.5f) * size; }

// How far the mountain reaches from its ridge at this height.
float half(float height) {
  const float down = std::clamp((kPeak - height) / (kPeak - kShore), 0.f, 1.f);
  return 90 + 2700 * std::pow(down, 1.25f);
}
float ridge(float height) { return kRidge + rough(height, 3, 700) * 0.8f; }

// The way up, swinging from side to side.
Vec2 pathAt(float height) {
  const float t = (height - 1080) / kClimb * float(kStops - 1);
  const float room = std::min(330.f, half(height) * 0.6f);
  return {kRidge + std::sin(t * 3.1415927f + 0.6f) * room, height};
}

class Sheet {
 public:
  Sheet(Painter& painter, Rect r, Color tint) : p(painter), r_(r), tint_(tint), unit_(r.width / kPathWide) {}
  Vec2 at(Vec2 v) const { return {r_.x + v.x * unit_, r_.y + v.y * unit_}; }
  float units(float n) const { return n * unit_; }
  Color tinted(Color c) const { return c * tint_; }
  void area(std::vector<Vec2> corners, Color top, Color bottom) const {
    for (Vec2& c : corners) c = at(c);
    p.polygon(corners, {top * tint_, bottom * tint_});
  }
  void disc(Vec2 middle, float radius, Color c) const { p.disc(at(middle), units(radius), c * tint_); }
  Painter& p;

 private:
  Rect r_;
  Color tint_;
  float unit_;
};

void drawAir(const Sheet& c) {
  for (std::size_t i = 0; i + 1 < kBands.size(); ++i) {
    const Band &low = kBands[i], &high = kBands[i + 1];
    c.area({{0, low.at - 4}, {kPathWide, low.at - 4}, {kPathWide, high.at}, {0, high.at}}, high.air, low.air);
  }
  for (int i = 0; i < 260; ++i) {
    const float up = std::fmod(float(i) * 0.754878f, 1.f), x = std::fmod(float(i) * 0.569840f, 1.f);
    const float height = mix(6400.f, kPathHigh, std::sqrt(up));
    c.disc({x * kPathWide, height}, i % 9 == 0 ? 8.f : 4.f, Color::hex(0xFFF8E6).fade(0.3f + 0.6f * up));
  }
}

// Pale ranges behind, lower and lower.
void drawRanges(const Sheet& c) {
  for (const float top : {4300.f, 3100.f, 2100.f}) {
    std::vector<Vec2> line{{0, kShore}};
    for (int i = 0; i <= 32; ++i) {
      const float x = kPathWide * float(i) / 32;
      line.push_back({x, top + 900 * (noise(x / 620, top) - 0.5f) + 260 * (noise(x / 170, top) - 0.5f)});
    }
    line.push_back({kPathWide, kShore});
    const Color air = bandAt(top).air;
    c.area(line, mix(air, Color::hex(0x6C7CA4), 0.35f), mix(air, Color::hex(0xF6D8B8), 0.35f));
  }
}

void drawMountain(const Sheet& c) {
  constexpr float kStep = 40;  // of its outline
  const auto edge = [](float height, float sign) {
    return Vec2{ridge(height) + sign * half(height) + rough(height, sign * 9, 420) * 0.7f, height};
  };
  for (std::size_t i = 0; i + 1 < kBands.size(); ++i) {
    const float low = std::max(kBands[i].at, kShore - 60), high = std::min(kBands[i + 1].at, kPeak);
    if (low >= high) continue;
    for (const float sign : {-1.f, 1.f}) {
      std::vector<Vec2> outline, back;
      for (float height = low; height < high + kStep; height += kStep) {
        const float at = std::min(height, high);
        outline.push_back(edge(at, sign));
        back.push_back({ridge(at), at});
      }
      outline.insert(outline.end(), back.rbegin(), back.rend());
      const Band below = bandAt(low), above = bandAt(high);
      c.area(outline, sign < 0 ? above.left : above.right, sign < 0 ? below.left : below.right);
    }
  }
}

void drawSea(const Sheet& c) {
  c.area({{0, 0}, {kPathWide, 0}, {kPathWide, kShore}, {0, kShore}}, Color::hex(0xF0BE98), Color::hex(0x2C6C92));
  for (int i = 0; i < 46; ++i) {
    const float y = kShore * std::pow(std::fmod(float(i) * 0.618034f, 1.f), 1.4f);
    const float x = kPathWide * std::fmod(float(i) * 0.754878f, 1.f), wide = 260 * (1.2f - y / kShore);
    c.area({{x - wide, y}, {x, y + 7}, {x + wide, y}, {x, y - 7}}, Color{1, 1, 1, 0.3f}, Color{1, 1, 1, 0.3f});
  }
  std::vector<Vec2> beach;
  for (int i = 0; i <= 20; ++i) {
    const float t = float(i) / 20;
    beach.push_back({mix(500.f, 2900.f, t), kShore - 300 * std::sin(t * 3.1415927f) + 60 * noise(t * 9, 2)});
  }
  beach.push_back({3100, kShore + 130}), beach.push_back({300, kShore + 130});
  c.area(beach, Color::hex(0xEBDCB0), Color::hex(0xF8ECCC));
}

void drawTree(const Sheet& c, Vec2 foot, float size, bool cypress) {
  const Color dark = Color::hex(0x3E5E40), light = Color::hex(0x6E9050);
  c.area({{foot.x - size * 0.07f, foot.y},
          {foot.x + size * 0.07f, foot.y},
          {foot.x + size * 0.05f, foot.y + size * 0.5f},
          {foot.x - size * 0.05f, foot.y + size * 0.5f}},
         Color::hex(0x6A5040), Color::hex(0x6A5040));
  if (cypress) {
    c.area({{foot.x - size * 0.2f, foot.y + size * 0.3f},
            {foot.x, foot.y + size * 0.16f},
            {foot.x + size * 0.2f, foot.y + size * 0.3f},
            {foot.x + size * 0.13f, foot.y + size * 0.9f},
            {foot.x, foot.y + size * 1.5f},
            {foot.x - size * 0.13f, foot.y + size * 0.9f}},
           light, dark);
    return;
  }
  for (const Vec2 leaf : {Vec2{-0.26f, 0.6f}, {0.26f, 0.62f}, {0, 0.82f}})
    c.disc(foot + leaf * size, size * 0.32f, mix(dark, light, leaf.y - 0.3f));
}

void drawGrove(const Sheet& c) {
  for (int i = 0; i < 90; ++i) {
    const float height = mix(5400.f, 900.f, std::fmod(float(i) * 0.618034f, 1.f));
    const float x = kRidge + half(height) * 1.8f * (std::fmod(float(i) * 0.754878f, 1.f) - 0.5f);
    if (std::abs(x - pathAt(height).x) > 150) drawTree(c, {x, height}, 150, i % 3 == 0);
  }
}

void drawTemple(const Sheet& c, Vec2 foot, float wide) {
  const Color light = color::kMarble, shade = color::kStone;
  const auto block = [&](float x, float y, float w, float h, Color top, Color bottom) {
    c.area({{foot.x + x, foot.y + y},
            {foot.x + x + w, foot.y + y},
            {foot.x + x + w, foot.y + y + h},
            {foot.x + x, foot.y + y + h}},
           top, bottom);
  };
  block(-wide * 0.56f, 0, wide * 1.12f, wide * 0.09f, light, shade);
  block(-wide * 0.42f, wide * 0.09f, wide * 0.84f, wide * 0.44f, Color::hex(0x5C5A78), Color::hex(0xE2A860));
  for (int i = 0; i < 5; ++i)
    block(wide * (-0.46f + 0.2f * float(i)), wide * 0.09f, wide * 0.11f, wide * 0.44f, light, shade);
  block(-wide * 0.52f, wide * 0.53f, wide * 1.04f, wide * 0.08f, light, shade);
  c.area({{foot.x - wide * 0.56f, foot.y + wide * 0.61f},
          {foot.x + wide * 0.56f, foot.y + wide * 0.61f},
          {foot.x, foot.y + wide * 0.86f}},
         light, shade);
}

void drawWay(const Sheet& c) {
  std::vector<Vec2> points;
  for (float height = kShore - 120; height <= 1080 + kClimb; height += 30) points.push_back(c.at(pathAt(height)));
  c.p.line(points, c.units(64), c.tinted(Color::hex(0x4A4056).fade(0.5f)));
  c.p.line(points, c.units(44), c.tinted(Color::hex(0xF4E4BE)));
}

// A stop for each victory; those behind the player are lit.
void drawStops(const Sheet& c) {
  const float reached = setting::onlineScrollPercent() * float(kStops - 1) + 0.01f;
  for (int i = 0; i < kStops; ++i) {
    const Vec2 place = pathAt(1080 + kClimb * float(i) / float(kStops - 1));
    const bool lit = float(i) <= reached;
    if (lit) c.disc(place, 120, color::kGold.fade(0.28f));
    c.disc(place, 74, lit ? color::kGold : Color::hex(0x5A5874));
    c.disc(place, 56, lit ? Color::hex(0xFFF2C8) : Color::hex(0x8A88A4));
  }
}

}  // namespace

void drawOnlinePath(Painter& painter, Rect r, Color tint) {
  const Sheet c(painter, r, tint);
  drawAir(c);
  drawRanges(c);
  drawSea(c);
  drawMountain(c);
  drawGrove(c);
  drawWay(c);
  drawTemple(c, pathAt(1080 + kClimb) + Vec2{0, 90}, 520);
  drawStops(c);
}

}  // namespace scenes
