// The gods' portraits: a figure before its ground, whole or head and shoulders.
#include "scenes/portraits/portraits.h"

#include <algorithm>
#include <string>

#include "scenes/god_emblems.h"
#include "scenes/look.h"
#include "scenes/portraits/parts.h"

namespace scenes {

using namespace runtime;

void drawEmblemOn(const Brush& b, God god, double x, double y, double radius, Color c) {
  const Vec2 at = b.onPicture({float(x), float(y)});
  const float r = float(radius) * b.unit();
  Pen pen(b.painter(), {at.x - r, at.y - r, 2 * r, 2 * r}, c * b.tint());
  drawEmblem(god, pen);
}

namespace {

struct Arms {
  ArmPlace hanging, staff, high, offered;
};
// The right arm, on the picture's left; mirrored for the other.
constexpr Arms kWhole{{{-2.35f, -4.4f}, {-2.3f, -6.3f}},
                      {{-2.9f, -4.2f}, {-3.15f, -2.9f}},
                      {{-3.05f, -2.6f}, {-3, -0.9f}},
                      {{-2.6f, -4.3f}, {-2.85f, -3}}};
constexpr Arms kBust{{{-2.35f, -4.4f}, {-2.3f, -6.3f}},
                     {{-2.35f, -4.4f}, {-2.3f, -6.3f}},
                     {{-2.6f, -2.5f}, {-1.72f, -0.95f}},
                     {{-2.5f, -4}, {-1.7f, -2.1f}}};

void medal(const Brush& b, God god, double x, double y, double radius) {
  const Vec2 at = b.onPicture({float(x), float(y)});
  const float r = float(radius) * b.unit();
  drawMedal(b.painter(), {at.x - r, at.y - r, 2 * r, 2 * r}, color::kNight, b.tint());
  drawEmblemOn(b, god, x, y, radius * 0.58, color::kMarble);
}

const ArmPlace& placeOf(const Arms& arms, Hold hold) {
  return hold == Hold::kStaff     ? arms.staff
         : hold == Hold::kHigh    ? arms.high
         : hold == Hold::kOffered ? arms.offered
                                  : arms.hanging;
}

void drawFigure(const Brush& b, const Figure& f, bool whole) {
  if (f.creature) return f.creature(b, f);
  const auto draw = [&](Draw part) {
    if (part) part(b, f);
  };
  const Arms& arms = whole ? kWhole : kBust;
  draw(f.back.behind), draw(f.dress.behind), draw(f.crown.behind), draw(f.hair.behind);
  if (!whole && f.left.hold == Hold::kStaff) f.left.draw(b.at(1.62, -2.55, 0, 0.92), f);
  drawBody(b, f);
  const Thing nothing;
  drawArm(b, f, placeOf(arms, whole ? f.right.hold : Hold::kNone), whole ? f.right : nothing);
  drawArm(b.flipped(), f, placeOf(arms, f.left.hold), !whole && f.left.hold == Hold::kStaff ? nothing : f.left);
  draw(f.dress.before);
  drawFace(b, f);
  draw(f.beard), draw(f.hair.before), draw(f.crown.before), draw(f.back.before);
}

void ground(const Brush& b, const Figure& f) {
  if (f.ground) f.ground(b, f);
}

void drawPortrait(Painter& p, Rect r, Color tint, const Figure& f) {
  const float size = std::max(r.width / 1280, r.height / 2160), middle = r.x + r.width / 2;
  ground(Brush(p, r, tint, {middle, r.y}, size * 640), f);
  drawFigure(Brush(p, r, tint, {middle, r.y + size * 1640}, size * 150), f, true);
  const Brush low(p, r, tint, {middle, r.y}, size * 640);
  const Tone marble{color::kMarble, color::kStone};
  low.form({{-1.1, -0.1, kCorner}, {1.1, -0.1, kCorner}, {1.1, 0.36, kCorner}, {-1.1, 0.36, kCorner}}, marble, 0.03);
  low.form({{-1.1, 0.33, kCorner}, {1.1, 0.33, kCorner}, {1.1, 0.42, kCorner}, {-1.1, 0.42, kCorner}}, marble, 0.02);
  medal(low, f.god, 0, 0.42, 0.21);
}

void drawTile(Painter& p, Rect r, Color tint, const Figure& f) {
  const float size = std::max(r.width / 281, r.height / 403), middle = r.x + r.width / 2;
  ground(Brush(p, r, tint, {middle, r.y}, size * 140.5f, size * 24), f);
  drawFigure(Brush(p, r, tint, {middle, r.y + size * 240}, size * 65, size * 24), f, false);
  medal(Brush(p, r, tint, {r.x + size * 50, r.y + r.height - size * 50}, size), f.god, 0, 0, 38);
}

}  // namespace

void addPortraits() {
  for (int i = 0; i < kGods; ++i) {
    const God god = God(i);
    const std::string name = namesOf(god).list;
    addSprite("Portrait " + name, [god](Painter& p, Rect r, Color tint) { drawPortrait(p, r, tint, figureOf(god)); });
    addSprite("Figure " + name, [god](Painter& p, Rect r, Color tint) {
      const float size = std::max(r.width / 1280, r.height / 2160);
      drawFigure(Brush(p, r, tint, {r.x + r.width / 2, r.y + size * 1640}, size * 150), figureOf(god), true);
    });
    addSprite("Tile " + name, [god](Painter& p, Rect r, Color tint) { drawTile(p, r, tint, figureOf(god)); });
  }
}

}  // namespace scenes
