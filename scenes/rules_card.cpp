#include "scenes/rules_card.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <vector>

#include "app/shell/back_key.h"
#include "match/services/tutorial.h"
#include "scenes/board_look.h"
#include "scenes/parts.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

// A square of the picture: how high its tower is, 4 with the dome, and whether a worker stands on it.
struct Spot {
  float x, z;
  int levels;
  bool worker = false;
};
struct Hop {
  int from, to;  // spots
  bool allowed = true;
};
struct Rule {
  Words words;
  std::vector<Spot> spots;
  std::vector<Hop> hops;
};

const std::array<Rule, 4>& rules() {
  static const std::array<Rule, 4> all{
      {{Words("Climb one level at a time.\nGo down as far as you like."),
        {{-1.5f, 0, 0, true}, {-0.5f, 0, 1}, {0.5f, 0, 2}, {1.5f, 0, 0}},
        {{0, 1}, {1, 2}, {2, 3}}},
       {Words("A dome closes a tower: nobody goes up there any more."),
        {{-0.5f, 0, 2, true}, {0.5f, 0, 4}},
        {{0, 1, false}}},
       {Words("Step up onto the third level, and you win."), {{-1, 0, 1}, {0, 0, 2, true}, {1, 0, 3}}, {{1, 2}}},
       {Words("If none of your Workers can move, you lose."),
        {{0, -0.5f, 0, true}, {1, -0.5f, 2}, {-1, -0.5f, 4}, {0, 0.5f, 3}, {1, 0.5f, 4}, {-1, 0.5f, 2}},
        {}}}};
  return all;
}

// --- How a picture is seen

constexpr Vec3 kTurned{24, 24, 0};
constexpr float kHigh = 7.8f, kMiddle = 2.1f;  // units from top to bottom, and the height in its middle

Vec3 topOf(const Spot& s) {
  Vec3 place{s.x * kSquare, -kMiddle, s.z * kSquare};
  for (int level = 0; level < s.levels; ++level) place.y += kStacked * pieceHeight(Piece(level));
  return place;
}

// From the middle of the picture, in its units.
Vec2 seen(Vec3 p) {
  const float up = kTurned.x * kRadians, turn = kTurned.y * kRadians;
  return {p.x * std::cos(turn) - p.z * std::sin(turn),
          p.y * std::cos(up) + (p.x * std::sin(turn) + p.z * std::cos(turn)) * std::sin(up)};
}

void drawHop(Painter& p, Rect r, const Spot& from, const Spot& to, bool allowed, Color tint) {
  const float unit = r.height / kHigh;
  const Vec2 start = r.centre() + seen(topOf(from) + Vec3{0, 1.7f, 0}) * unit,
             end = r.centre() + seen(topOf(to) + Vec3{0, 0.5f, 0}) * unit;
  const Vec2 bend{mix(start.x, end.x, 0.6f), std::max(start.y, end.y) + 1.1f * unit};
  const auto at = [&](float t) { return mix(mix(start, bend, t), mix(bend, end, t), t); };
  std::array<Vec2, 13> way;
  for (std::size_t i = 0; i < way.size(); ++i) way[i] = at(0.92f * float(i) / float(way.size() - 1));
  const Color ink = (allowed ? color::kGold : color::kSoftInk) * tint, barred = color::kDarkTerracotta * tint;
  p.line(way, 0.24f * unit, ink);
  const Vec2 last = end - bend, ahead = last * (unit / std::hypot(last.x, last.y)), aside{-ahead.y, ahead.x};
  p.polygon(std::array{end + ahead * 0.1f, end - ahead * 0.55f + aside * 0.36f, end - ahead * 0.55f - aside * 0.36f},
            ink);
  if (allowed) return;
  const Vec2 middle = at(0.45f);
  const float arm = 0.5f * unit;
  p.line(std::array{middle + Vec2{-arm, -arm}, middle + Vec2{arm, arm}}, 0.3f * unit, barred);
  p.line(std::array{middle + Vec2{-arm, arm}, middle + Vec2{arm, -arm}}, 0.3f * unit, barred);
}

void addPiece(Object& stage, std::shared_ptr<const Mesh> mesh, const Material& material, Vec3 place) {
  Object& o = stage.app().create("Piece", &stage);
  auto& model = o.add<MeshRenderer>();
  model.mesh = std::move(mesh);
  model.material = material;
  o.setLocalPosition(place);
}

void build(Object& stage, const std::vector<Spot>& spots) {
  for (const Spot& s : spots) {
    for (int level = 0; level < s.levels; ++level)
      addPiece(stage, pieceMesh(Piece(level)), pieceMaterial(Piece(level)), topOf({s.x, s.z, level}));
    if (s.worker)
      addPiece(stage, workerMesh(0, false), workerMaterial(color::kPlayers[0]),
               topOf(s) + Vec3{0, kWorkerHeight / 2, 0});
  }
}

void addCard(Object& o) {
  asWidget(o, {kCentre, {0, 0}, {1920, 1080}}).stretch();
  o.add<CanvasGroup>();
  Picture& background = picture(o, "Background", {kCentre, {0, 0}, {2016, 1512}}, "sky.morning");
  background.keepPixels = background.isSolid = true;
  Object& card = picture(o, "Card", {kCentre, {0, 0}, {1640, 790}}, "panel.gold").object();
  text(card, "Title", {kTop, {0, -54}, {1200, 66}}, Words("BEFORE YOU BEGIN"), 50, color::kInk, Font::kTitle);
  text(card, "Turn", {kTop, {0, -112}, {1500, 54}}, Words("Each turn: move a Worker, then build with it."), 40,
       color::kDarkTerracotta, Font::kTextBold);
  for (std::size_t i = 0; i < rules().size(); ++i) {
    const Rule& rule = rules()[i];
    const std::string number = std::to_string(i + 1);
    const float x = 390 * (float(i) - 1.5f);
    const Place frame{kTop, {x, -306}, {366, 320}};
    picture(card, "Ground" + number, frame, "rules.ground");
    Picture& scene = view(card, "Rule" + number, frame, kHigh, kTurned, [&](Object& s) { build(s, rule.spots); });
    scene.stage->view = "Rule" + number;
    picture(card, "Hops" + number, frame, "rules.hops" + number);
    text(card, "Words" + number, {kTop, {x, -540}, {362, 124}}, rule.words, 33).vertical = 1;
  }
  text(card, "Hint", {kBottom, {0, 150}, {1500, 60}},
       Words("FOR ALL THE RULES, SEE MAIN MENU > COMPANION > TUTORIALS."), 24, color::kSoftInk);
  Button& begin = button(card, "Start", {kBottom, {0, 68}, {420, 104}}, Words("START"), "button.main");
  begin.object().add<WayBack>();
  o.add<RulesCard>(begin);
}

}  // namespace

void addRulesCard(App& app) {
  addSprite("rules.ground", [](Painter& p, Rect r, Color tint) {
    drawPlate(p, r, 24, {Color::hex(0x96D4E8), Color::hex(0xDDF1F2)}, color::kGold, 3, tint);
  });
  for (std::size_t i = 0; i < rules().size(); ++i)
    addSprite("rules.hops" + std::to_string(i + 1), [&rule = rules()[i]](Painter& p, Rect r, Color tint) {
      for (const Hop& hop : rule.hops)
        drawHop(p, r, rule.spots[std::size_t(hop.from)], rule.spots[std::size_t(hop.to)], hop.allowed, tint);
    });
  app.addTemplate("RulesCard", addCard);
}

}  // namespace scenes
