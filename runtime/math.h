// Numbers of space and colour: vectors, Euler angles, colours, rectangles.
//
// Space is left-handed: x right, y up, z away from the viewer. A rotation is three angles in degrees and turns first
// about z, then about x, then about y; a positive x angle looks down, a positive y angle turns to the right.
#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>

namespace runtime {

struct Vec2 {
  float x = 0, y = 0;
  friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
  friend bool operator==(Vec2, Vec2) = default;
};

struct Vec3 {
  float x = 0, y = 0, z = 0;
  friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend Vec3 operator*(Vec3 a, float k) { return {a.x * k, a.y * k, a.z * k}; }
  friend Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  friend bool operator==(Vec3, Vec3) = default;
};

inline float dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float length(Vec3 a) { return std::sqrt(dot(a, a)); }
inline Vec3 unit(Vec3 a) {
  float l = length(a);
  return l > 0 ? a * (1 / l) : a;
}
template <class T>
T mix(T a, T b, float t) {
  return a + (b - a) * t;
}

inline constexpr float kDegrees = 180 / std::numbers::pi_v<float>;
inline constexpr float kRadians = std::numbers::pi_v<float> / 180;

// An angle as it is read back: 0 up to, not including, 360.
inline float wholeTurn(float degrees) {
  float a = std::fmod(degrees, 360.f);
  return a < 0 ? (a + 360 >= 360 ? 0 : a + 360) : a;
}

// Columns are the turned axes: m * v turns v.
struct Turn {
  Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};
  friend Vec3 operator*(const Turn& m, Vec3 v) { return m.x * v.x + m.y * v.y + m.z * v.z; }
  friend Turn operator*(const Turn& a, const Turn& b) { return {a * b.x, a * b.y, a * b.z}; }
  Vec3 back(Vec3 v) const { return {dot(x, v), dot(y, v), dot(z, v)}; }  // the inverse turn
};
Turn turnOf(Vec3 eulerAngles);
Vec3 eulerAnglesOf(const Turn&);          // each 0 to 360
Turn turnTowards(Vec3 forward, Vec3 up);  // z axis along forward
Turn turnAbout(Vec3 axis, float degrees);

// Channels 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  static constexpr Color bytes(int r, int g, int b, int a = 255) {
    return {r / 255.f, g / 255.f, b / 255.f, a / 255.f};
  }
  static constexpr Color hex(std::uint32_t rgb) { return bytes(int(rgb >> 16), int(rgb >> 8 & 255), int(rgb & 255)); }
  constexpr Color fade(float alpha) const { return {r, g, b, a * alpha}; }
  friend Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
  friend Color operator-(Color a, Color b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
  friend Color operator*(Color a, float k) { return {a.r * k, a.g * k, a.b * k, a.a * k}; }
  friend Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
  friend bool operator==(Color, Color) = default;
};

// y up; (x, y) is the lower left corner.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  Vec2 centre() const { return {x + width / 2, y + height / 2}; }
  bool contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
  friend bool operator==(const Rect&, const Rect&) = default;
};

struct Bounds {
  Vec3 low, high;
  Vec3 size() const { return high - low; }
  Vec3 centre() const { return (low + high) * 0.5f; }
};

}  // namespace runtime
