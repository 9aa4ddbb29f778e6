// Painter: flat shapes and text for widgets, in screen units. Every look of the interface is drawn with it, so it stays
// sharp at any window size.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "runtime/math.h"

namespace runtime {

class Bitmap;

// Two colours from top to bottom.
struct Fill {
  Color top, bottom;
  Fill(Color c) : top(c), bottom(c) {}  // NOLINT
  Fill(Color t, Color b) : top(t), bottom(b) {}
};

enum class Font { kTitle, kText, kTextBold };
enum class Align { kLeft, kCentre, kRight };

class Painter {
 public:
  virtual ~Painter() = default;
  virtual void polygon(std::span<const Vec2> corners, Fill) = 0;  // of any shape
  virtual void rounded(Rect, float radius, Fill) = 0;
  virtual void outline(Rect, float radius, float width, Color) = 0;
  virtual void shadow(Rect, float radius, float blur, Color) = 0;
  virtual void disc(Vec2 centre, float radius, Fill) = 0;
  virtual void ring(Vec2 centre, float radius, float width, Color) = 0;
  virtual void sector(Vec2 centre, float radius, float fromDegrees, float toDegrees, Color) = 0;  // 0 is up, clockwise
  virtual void line(std::span<const Vec2> points, float width, Color, bool closed = false) = 0;
  virtual void text(Vec2 baselineStart, std::string_view, Font, float size, Color) = 0;
  virtual float textWidth(std::string_view, Font, float size) = 0;
  // Stretched. It lives until the frame is drawn.
  virtual void bitmap(Rect, float radius, const Bitmap&, Color tint) = 0;
};

// A picture drawn from shapes, in any size: a button's face, a god's emblem, an icon. White and the sprite's own
// colours are multiplied by the tint.
struct Sprite {
  std::string name;
  std::function<void(Painter&, Rect, Color tint)> draw;
  int edition = 0;  // grows when it gets another look
};

// Sprites by name, filled by the game at its start. An unknown name draws nothing and is logged once.
void addSprite(std::string name, std::function<void(Painter&, Rect, Color tint)>);
const Sprite* findSprite(std::string_view name);

}  // namespace runtime
