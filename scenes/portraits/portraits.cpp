// The gods' portraits: a figure before its ground, whole or head and shoulders.
#include "scenes/portraits/portraits.h"

#include <algorithm>
#include <string>

#include "scenes/god_emblems.h"
#include "scenes/look.h"
#include "scenes/portraits/parts.h"
#include "scenes/portraits/tones.h"

namespace scenes {

using namespace runtime;

void drawEmblemOn(const Brush& b, God god, double x, double y, double radius, Color c) {
  const Vec2 at = b.onPicture({float(x), float(y)});
  const float r = float(radius) * b.unit();
  Pen pen(b.painter(), {at.x - r, at.y - r, 2 * r, 2 * r}, c * b.tint());
  drawEmblem(god, pen);
}

namespace {

// The right arm, on the picture's left; mirrored for the other.
ArmPlace placeOf(Hold hold) {
  switch (hold) {
    case Hold::kHip:
      return {{-3.05f, -4.2f}, {-1.3f, -5.2f}};
    case Hold::kLift:
      return {{-3.2f, -1.7f}, {-2.35f, 0.15f}};
    case Hold::kStaff:
      return {{-2.7f, -4.2f}, {-2.9f, -2.9f}};
    case Hold::kHigh:
      return {{-2.85f, -2.6f}, {-2.65f, -0.9f}};
    case Hold::kOffered:
      return {{-2.55f, -4.2f}, {-2.55f, -3}};
    default:
      return {{-2.3f, -4.2f}, {-2.3f, -6.05f}};
  }
}

void medal(const Brush& b, God god, double x, double y, double radius) {
  const Vec2 at = b.onPicture({float(x), float(y)});
  const float r = float(radius) * b.unit();
  drawMedal(b.painter(), {at.x - r, at.y - r, 2 * r, 2 * r}, color::kNight, b.tint());
  drawEmblemOn(b, god, x, y, radius * 0.58, color::kMarble);
}

}  // namespace

void drawPerson(const Brush& b, const Figure& f, View view) {
  constexpr double kNeck = -1.15;
  const Brush head = b.at(0, kNeck, f.face.tilt).at(0, -kNeck).stretched(f.face.width, 1);
  const Brush body = b.at(0, kNeck, 0, f.bulk).at(0, -kNeck);
  const auto draw = [&](const Brush& with, Draw part) {
    if (part) part(with, f);
  };
  draw(body, f.back.behind), draw(body, f.dress.behind), draw(head, f.crown.behind), draw(head, f.hair.behind);
  const Thing nothing;
  const bool bust = view == View::kBust;
  if (bust && f.left.hold == Hold::kStaff)
    f.left.draw(b.at(1.6, -2.6, 0, 0.9), f);  // beside the head, without the hand
  drawBody(body, f);
  if (!bust) draw(b.at(-2.85, -7.95, 0, 1.1), f.beast);
  for (const bool left : {false, true}) {
    const Thing& thing = bust ? nothing : left ? f.left : f.right;
    drawArm(left ? body.flipped() : body, f, placeOf(thing.hold), thing);
  }
  draw(body, f.dress.before);
  drawFace(head, f);
  draw(head, f.beard), draw(head, f.hair.before), draw(head, f.crown.before), draw(body, f.back.before);
  if (bust && (f.left.hold == Hold::kHigh || f.left.hold == Hold::kOffered)) {
    const bool high = f.left.hold == Hold::kHigh;
    drawArm(b.at(high ? 1.6 : 1.45, high ? -1.3 : -2.1, 0, 0.86).flipped(), f, {{-0.95f, -1.9f}, {0, 0}}, f.left,
            ArmPart::kForearm);
  }
}

namespace {

void drawFigure(const Brush& b, const Figure& f, View view) { (f.scene ? f.scene : drawPerson)(b, f, view); }

// What the figure stands behind, with a running key; of clay for the heroes.
void plinth(const Brush& b, const Tone& stone, Color pattern) {
  const auto slab = [&](double low, double high, const Tone& t) {
    b.form({{-1.1, low, kCorner}, {1.1, low, kCorner}, {1.1, high, kCorner}, {-1.1, high, kCorner}}, t, 0.012);
  };
  b.fill({{-1.1, 0.42, kCorner}, {1.1, 0.42, kCorner}, {1.1, 0.46, kCorner}, {-1.1, 0.46, kCorner}},
         Fill(color::kInk.fade(0), color::kInk.fade(0.3f)));
  slab(-0.1, 0.42, stone);
  slab(0.36, 0.42, Tone(mix(stone.light, Color{1, 1, 1}, 0.3f), stone.shade));
  b.line({{-1.1, 0.35}, {1.1, 0.35}}, 0.008, tone::kGold.light);
  b.both([&](const Brush& s) { keyPattern(s.at(0.02, 0.22), 1.1, 0.085, pattern); });
  b.line({{-1.1, 0.19}, {1.1, 0.19}}, 0.008, tone::kGold.light);
}

// The figure keeps its size to the width. High pictures show more sky; low ones lose a little of it, and the plinth.
void drawPortrait(Painter& p, Rect r, Color tint, const Figure& f, bool withMedal = true) {
  const float size = r.width / 1280, lost = std::max(2160 - r.height / size, 0.f);
  const float cut = lost - std::min(lost * 0.25f, 130.f);  // from below
  const Vec2 foot{r.x + r.width / 2, r.y - cut * size};
  const Brush land(p, r, tint, foot, size * 640);
  if (f.ground) f.ground(land, f);
  const float aside = f.beast ? 45 : 0;
  drawFigure(Brush(p, r, tint, foot + Vec2{size * aside, size * 1600}, size * 170), f, View::kWhole);
  const bool hero = f.ground == ground::vase;
  plinth(land, hero ? Tone(hex(0xB45A38)) : tone::kMarble, hero ? hex(0x4A2820) : hex(0xD8C8A8));
  if (withMedal) medal(land, f.god, 0, (cut + 365) / 640, 0.21);  // above the button that some screens lay there
}

void drawTile(Painter& p, Rect r, Color tint, const Figure& f) {
  const float size = std::max(r.width / 281, r.height / 403), middle = r.x + r.width / 2;
  if (f.ground) f.ground(Brush(p, r, tint, {middle, r.y}, size * 140.5f, size * 24), f);
  drawFigure(Brush(p, r, tint, {middle, r.y + size * 240}, size * 65, size * 24), f, View::kBust);
  medal(Brush(p, r, tint, {r.x + size * 50, r.y + r.height - size * 50}, size), f.god, 0, 0, 38);
}

}  // namespace

void addPortraits() {
  for (int i = 0; i < kGods; ++i) {
    const God god = God(i);
    const std::string name = namesOf(god).list;
    addSprite("Portrait " + name, [god](Painter& p, Rect r, Color tint) { drawPortrait(p, r, tint, figureOf(god)); });
    addSprite("Figure " + name, [god](Painter& p, Rect r, Color tint) {
      const float size = r.height / 2160;
      drawFigure(Brush(p, r, tint, {r.x + r.width / 2, r.y + size * 1600}, size * 170), figureOf(god), View::kWhole);
    });
    addSprite("Tile " + name, [god](Painter& p, Rect r, Color tint) { drawTile(p, r, tint, figureOf(god)); });
  }
  addSprite("Portrait Nobody",
            [](Painter& p, Rect r, Color tint) { drawPortrait(p, r, tint, figureOf(God::Random), false); });
}

}  // namespace scenes
