#include "scenes/companion_parts.h"

#include <cmath>

#include "app/companion/match_card.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;

namespace {

void drawStar(Painter& p, Rect r, Color edge, Fill face) {
  std::array<Vec2, 10> outline;
  const auto draw = [&](float size, Fill fill) {
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const float turn = float(i) * 36 * kRadians, far = r.width / 2 * size * (i % 2 ? 0.5f : 1);
      outline[i] = r.centre() + Vec2{std::sin(turn) * far, std::cos(turn) * far};
    }
    p.polygon(outline, fill);
  };
  draw(1, edge);
  draw(0.78f, face);
}

// Two pans on a beam; the heavier one is the stronger god's.
void drawScales(Painter& p, Rect r, int position, Color tint) {
  drawMedal(p, r, color::kNight, tint);
  Pen pen(p, r, color::kMarble * tint);
  const float drop = float(3 - position) * 0.13f;
  const Vec2 left{-0.46f, 0.2f - drop}, right{0.46f, 0.2f + drop};
  pen.line({{0, -0.45f}, {0, 0.2f}}, 0.09f);
  pen.line({{-0.2f, -0.45f}, {0.2f, -0.45f}}, 0.1f);
  pen.line({left, right}, 0.09f);
  for (const Vec2 end : {left, right})
    pen.area(
        {end + Vec2{-0.2f, -0.16f}, end + Vec2{0.2f, -0.16f}, end + Vec2{0.1f, -0.32f}, end + Vec2{-0.1f, -0.32f}}),
        pen.line({end + Vec2{-0.17f, -0.16f}, end, end + Vec2{0.17f, -0.16f}}, 0.04f);
}

}  // namespace

void addCompanionSprites() {
  using namespace color;
  addSprite("star.full", [](Painter& p, Rect r, Color tint) {
    drawStar(p, r, mix(kGold, kInk, 0.35f) * tint, {mix(kGold, kMarble, 0.35f) * tint, kGold * tint});
  });
  addSprite("star.empty",
            [](Painter& p, Rect r, Color tint) { drawStar(p, r, mix(kStone, kInk, 0.35f) * tint, kStone * tint); });
  for (int position = 1; position <= 5; ++position)
    addSprite("balance." + std::to_string(position),
              [position](Painter& p, Rect r, Color tint) { drawScales(p, r, position, tint); });
}

GodTile godTile(Object& parent, std::string name, Vec2 middle, float height, std::string_view frame) {
  const Place place{kCentre, middle, {height * 281 / 403, height}};
  Picture& god = picture(parent, name, place, "");
  Picture& edge = picture(parent, name + "Frame", place, frame);
  for (Picture* part : {&god, &edge}) part->keepPixels = true;
  edge.takesTaps = false;
  return {god, edge};
}

Slider& balance(Object& parent, std::string name, const Place& place) {
  Slider& made = slider(parent, std::move(name), place);
  made.fill->object().setActive(false);  // neither end is more than the other
  made.handle->size = {place.size.y, place.size.y};
  made.handle->object().get<Picture>()->keepPixels = true;
  made.low = 1, made.high = 5;
  made.whole = true;
  made.setWithoutNotify(3);
  match_card::showBalance(made);
  return made;
}

std::array<Picture*, 5> stars(Object& parent, const Place& third, float apart) {
  std::array<Picture*, 5> made{};
  for (int i = 0; i < 5; ++i) {
    const Vec2 middle = third.middle + Vec2{float(i - 2) * apart, 0};
    made[std::size_t(i)] =
        &picture(parent, "Star_" + std::to_string(i + 1), {third.anchor, middle, third.size}, "star.empty");
  }
  return made;
}

}  // namespace scenes
