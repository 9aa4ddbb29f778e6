#include "scenes/loading.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "app/shell/loading_screen.h"
#include "scenes/parts.h"
#include "scenes/skies.h"
#include "scenes/versus_panels.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr float kNeck = 0.045f, kBelly = 0.66f, kEnd = 0.82f;  // of the glass, from its middle outwards

// Half as wide as the glass is there: it opens softly, and closes a little towards its end.
float glassAt(float y) {
  constexpr float kWidest = 0.66f;
  const float t = y / kEnd, opens = std::min(t / kWidest, 1.f), closes = std::max(0.f, t - kWidest) / (1 - kWidest);
  return mix(kNeck, kBelly, opens * opens * (3 - 2 * opens)) * (1 - 0.16f * closes * closes);
}

// A slice of one of the two glasses, between two distances from the middle; or a part of its width, 1 being the edge.
std::vector<Vec2> slice(Rect r, float side, float from, float to, float left = -1, float right = 1) {
  constexpr int kSteps = 14;
  std::vector<Vec2> outline;
  const auto add = [&](float across, float y) {
    outline.push_back(r.centre() + Vec2{across * glassAt(y) * r.width / 2, side * y * r.height / 2});
  };
  for (int i = 0; i <= kSteps; ++i) add(left, mix(from, to, float(i) / kSteps));
  for (int i = 0; i <= kSteps; ++i) add(right, mix(to, from, float(i) / kSteps));
  return outline;
}

void drawGlass(Painter& p, Rect r, Color tint) {
  const Fill gold{mix(color::kGold, color::kMarble, 0.35f) * tint, color::kGold * tint};
  for (const float side : {-1.f, 1.f}) {
    p.polygon(slice(r, side, 0, kEnd), Color{1, 1, 1, 0.2f} * tint);
    p.polygon(slice(r, side, 0.34f, 0.7f, -0.86f, -0.72f), Color{1, 1, 1, 0.5f} * tint);  // light along the left
    const float post = r.width * 0.045f;
    p.rounded({r.centre().x + side * r.width * 0.385f - post / 2, r.y + r.height * 0.08f, post, r.height * 0.84f},
              post / 2, gold);
  }
  for (const float side : {-1.f, 1.f}) {
    const Vec2 middle = r.centre() + Vec2{0, side * r.height * 0.44f};
    drawPlate(p, {middle.x - r.width * 0.47f, middle.y - r.height * 0.04f, r.width * 0.94f, r.height * 0.08f},
              r.height * 0.04f, {color::kNight, color::kDarkNight}, color::kGold, r.height * 0.014f, tint);
  }
}

// The screen shows it upside down while the sand runs: what is left lies below, next to the neck.
void drawSand(Painter& p, Rect r, float run, Color tint) {
  const Fill sand{Color::hex(0xF0C765) * tint, color::kGold * tint};
  if (run < 1) p.polygon(slice(r, -1, 0, kEnd * std::sqrt(1 - run)), sand);
  if (run > 0) p.polygon(slice(r, 1, kEnd * std::sqrt(1 - run), kEnd), sand);
}

// The screen is made in the midst of a frame and seen at its end, before anything on it has begun.
class LoadingCanvasController : public Component {
 public:
  explicit LoadingCanvasController(CharacterSelectVersusPanels& gods) : versusPanels(gods) {}
  void awaken() override { versusPanels.begin(); }

 private:
  CharacterSelectVersusPanels& versusPanels;
};

void addCanvas(Object& o) {
  auto& screen = o.add<Canvas>();
  screen.order = 1000;
  screen.place();
  sky(o, Hour::kMorning);
  cloudLayer(o, "Clouds", {kCentre, {0, -560}, {2200, 900}}, [](Object& stage) {
    addCloudRow(stage, {0, 1.6f, 4}, 24, 0.7f, 0.5f, 3);
    for (int i = 0; i < 4; ++i) addCloudRow(stage, {0, -2 * float(i), -4 * float(i)}, 24, 1.2f, 0, 5 + i);
  });

  CharacterSelectVersusPanels& gods = versusPanelsOn(o, "Versus");
  gods.setupOnLoad = true;
  gods.versusParticle->object().setActive(false);  // the hourglass takes its place
  gods.hint->object().parent()->setActive(false);

  turningHourglass(o, {0, 170});

  Object& ribbon = picture(o, "Ribbon", {kCentre, {0, -10}, {360, 76}}, "ribbon").object();
  Text& words = text(ribbon, "Loading", {kCentre, {22, 1}, {300, 60}}, "", 32, color::kMarble, Font::kTitle);
  words.align = Align::kLeft;
  words.object().add<LoadingText>();
  o.add<LoadingCanvasController>(gods);
}

}  // namespace

Object& turningHourglass(Object& parent, Vec2 middle) {
  Object& hourglass = widget(parent, "Hourglass", {kCentre, middle, {1700, 2480}}).object();
  const Place whole{kCentre, {0, 0}, {1700, 2480}};
  std::vector<Ref<CanvasGroup>> sands;
  for (const char* name : {"loading.sand1", "loading.sand2", "loading.sand3", "loading.sand4"})
    sands.emplace_back(picture(hourglass, name, whole, name).object().add<CanvasGroup>());
  picture(hourglass, "Glass", whole, "loading.glass");
  hourglass.add<LoadingRotate>(std::move(sands));
  return hourglass;
}

void addLoadingScreen(App& app) {
  addSkies();
  addSprite("loading.glass", drawGlass);
  for (int i = 0; i < 4; ++i)
    addSprite("loading.sand" + std::to_string(i + 1),
              [i](Painter& p, Rect r, Color tint) { drawSand(p, r, float(i) / 3, tint); });
  app.addTemplate("LoadingCanvas", addCanvas);
}

}  // namespace scenes
