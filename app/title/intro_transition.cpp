#include "app/title/intro_transition.h"

#include <algorithm>
#include <cmath>

#include "app/companion/companion_main_menu.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/input.h"
#include "runtime/tween.h"

using namespace runtime;

namespace {

constexpr double kFlight = 10;

// A picture's way from above the clouds to its place in the title, and how it sways there: turned to an angle and back,
// moved to another place and back.
struct Layer {
  Given<Object> IntroTransition::Pictures::*picture;
  Vec3 above, title;
  float turn = 0;
  double turnTime = 1;
  Vec3 drift{};
  double driftDelay = 0;
};
using P = IntroTransition::Pictures;
const Layer kLayers[] = {
    {&P::m_titleCloudBackHorizon, {-791, -106, 90}, {-791, -106, 0}},
    {&P::m_titleCloudBackLeft, {-593, -995, 180}, {-593, -995, 0}, 5, 6},
    {&P::m_titleCloudBackRight, {-82, -2565, 180}, {-82, -2565, 0}, -5, 18},
    {&P::m_titleWater, {0, -367, 90}, {0, -367, 0}},
    {&P::m_titleFarIsland, {-584, 20, 90}, {-584, 20, 0}},
    {&P::m_titleBoatRight, {602, -83, 90}, {602, -83, 0}, 6, 2},
    {&P::m_titleBoatLeft, {-518, -37, 90}, {-518, -37, 0}, -5, 2},
    {&P::m_titleAphrodite, {363, 200, 600}, {363, 100, 0}, 0, 1, {0, -8, 3}, 1.25},
    {&P::m_titlePoseidon, {-372, 237, 600}, {-372, 137, 0}, 0, 1, {0, -10, 0}},
    {&P::m_titleIsland, {-14, -25, 650}, {-14, -125, 0}},
    {&P::m_titlePoseidonHand, {-208, 153, 650}, {-208, 53, 0}, -10, 5, {0, -10, 0}, 0.1},
    {&P::m_titleBoatBottom, {419, -352, 400}, {419, -352, 0}, -4, 1.5},
    {&P::m_titleFGGrass, {0, -559, 2200}, {0, -559, 0}},
    {&P::m_titleFGCloudLayer, {0, 0, 2500}, {0, 0, 0}},
};

bool isNarrow(const App& app) { return app.aspect() <= 1.35f; }

}  // namespace

void IntroTransition::awaken() {
  _skipTransition = app().clock.realTime > 1;  // the splash is for the start of the game only
  narrow_ = isNarrow(app());
  p.m_zelmorSplash->child(1)->setLocalScale(0.9f);
  RunTransitionInstant();
}

void IntroTransition::begin() {
  if (narrow_) {
    p.m_zelmorLogo->setLocalScale(0.5f);
    for (const auto& button : {p.m_btnMusic, p.m_btnCredits, p.m_btnAchievements}) button->setLocalScale(0.6375f);
  }
  const bool instant = setting::showCompanionMenu();
  if (instant) {
    setting::showCompanionMenu = false;
    p.m_companionMainMenu->EnableInstant();
  }
  setting::lastOdysseyChallengeNode = "";
  start(RunTransition(instant));
}

void IntroTransition::PlayTransition() {
  _skipTransition = true;
  start(RunTransition(false));
}

Sequence IntroTransition::RunTransition(bool instant) {
  const bool splash = !_skipTransition;
  setReady(false);
  p.m_zelmorSplash->setActive(splash);
  if (splash) {
    start(RunZelmorTransition());
    co_await seconds(3.5);
    ZelmorSplashOver = true;
    co_await picturesStand();
  }
  WriteStartDefaults();
  start(LoadInitialMusic());
  fly(true, instant ? 0 : 1);
  if (splash) co_await seconds(2.5);
  showButtons(splash ? 0.25 : 0);
  letPress(true);  // what one sees can be pressed, though the title still comes up

  if (splash) p.m_psSinglePlayer->play();
  popUp(*p.m_btnSinglePlayer);
  co_await seconds(0.25);
  if (splash) p.m_psCompanion->play();
  popUp(*p.m_btnCompanion);
  co_await seconds(0.75);
  setReady(true);
}

Sequence IntroTransition::RunZelmorTransition() {
  Object &backdrop = *p.m_zelmorSplash->child(0), &logo = *p.m_zelmorSplash->child(1);
  co_await seconds(0.25);
  tween::scale(logo, 1, 2).curve(ease::inOutQuad);
  co_await seconds(2);
  tween::opacity(logo, 0, 1);
  co_await seconds(1.5);
  co_await picturesStand();
  tween::opacity(backdrop, 0, 0.5);
  co_await seconds(0.5);
  p.m_zelmorSplash->setActive(false);
}

// They are made while the splash is shown. After a while they may also come one by one.
Sequence IntroTransition::picturesStand() {
  constexpr double kLongest = 9;  // seconds since the start of the game
  while (p.picturesAreMissing && p.picturesAreMissing(app()) && app().clock.realTime < kLongest) co_await nextFrame();
}

// --- The buttons

void IntroTransition::setReady(bool ready) {
  comesUp_ = !ready;
  letPress(ready);
}

void IntroTransition::letPress(bool on) {
  for (const auto& group : {p.mainButtons, p.m_minorButtonsLayer}) group->takesTaps = on;
}

void IntroTransition::showButtons(double time) {
  for (Object* part : {p.m_kelvarionLogo.get(), &p.m_minorButtonsLayer->object()}) tween::opacity(*part, 1, time);
}

void IntroTransition::popUp(Object& button, double time) {
  button.setActive(true);
  tween::scale(button, narrow_ ? 0.6f : 0.8f, time).curve(ease::outElastic);
}

// --- The flight

void IntroTransition::fly(bool down, double pace) {
  const double wait = pace == 1 && !_skipTransition ? 0.25 : 0;
  auto glide = [&](Object& o, Vec3 above, Vec3 title, double downTime, double upTime, Curve curve) {
    tween::cancel(o);
    tween::moveLocal(o, down ? title : above, (down ? downTime : upTime) * pace).curve(curve).delay(wait);
  };
  Object& clouds = *p.pictures.m_verticalCloudLayer;
  glide(*p.pictures.m_verticalLayer, {0, -800, 0}, {}, 6, 3, ease::outQuart);
  glide(clouds, {}, {0, 1000, -1500}, 12, 3, ease::outQuart);
  tween::opacity(clouds, down ? 0 : 1, 1.6 * pace).delay(down ? 1.2 * pace + wait : 0);
  glide(*clouds.child(0), {}, {0, 0, -200}, 12, 3, ease::outQuart);
  glide(*clouds.child("leftArea"), {}, {-1000, 0, 0}, 4, 1, ease::inOutQuad);
  glide(*clouds.child("rightArea"), {}, {1000, 0, 0}, 4, 1, ease::inOutQuad);
  for (const Layer& layer : kLayers) {
    const bool far = layer.picture == &P::m_titleCloudBackHorizon;
    glide(*(p.pictures.*layer.picture), layer.above, layer.title, far ? 1 : kFlight, far ? 0.5 : 5,
          down ? ease::outQuart : ease::inQuart);
  }
  if (down && swaysSince_ < 0) swaysSince_ = app().clock.time;
}

void IntroTransition::PlayReverseTransition() {
  stopSequences();
  start(ReverseTransition());
}

Sequence IntroTransition::ReverseTransition() {
  swaysSince_ = -1;
  for (Object* button : {p.m_btnSinglePlayer.get(), p.m_btnCompanion.get()})
    tween::scale(*button, 0, 0.25).curve(ease::outQuad);
  co_await seconds(0.25);
  p.m_btnSinglePlayer->setActive(false), p.m_btnCompanion->setActive(false);
  for (Object* part : {p.m_kelvarionLogo.get(), &p.m_minorButtonsLayer->object()})
    part->get<CanvasGroup>()->opacity = 0;
  fly(false, 1);
}

void IntroTransition::RunTransitionInstant() {
  for (Object* button : {p.m_btnSinglePlayer.get(), p.m_btnCompanion.get()}) {
    button->setLocalScale(0);
    button->setActive(false);
  }
  for (Object* part : {p.m_kelvarionLogo.get(), &p.m_minorButtonsLayer->object()})
    part->get<CanvasGroup>()->opacity = 0;
  fly(false, 0);
}

// Few steps a second are enough for a calm sea, and cost little.
void IntroTransition::sway() {
  constexpr double kStep = 1.0 / 12;
  const double now = app().clock.time;
  if (swaysSince_ < 0 || now - swayed_ < kStep - 1e-3) return;
  swayed_ = now;
  auto thereAndBack = [](double t) {
    const double turn = std::fmod(t, 2.0);
    return ease::inOutQuad.at(float(turn > 1 ? 2 - turn : turn));
  };
  // What moves by less than half a pixel waits: all that it covers would be drawn anew.
  constexpr float kWorthIt = 0.75f;
  for (const Layer& layer : kLayers) {
    Object& picture = *(p.pictures.*layer.picture);
    const Vec2 size = picture.get<Box>()->wholeSize();
    if (layer.turn != 0) {
      const float angle = layer.turn * thereAndBack((now - swaysSince_) / layer.turnTime);
      const float turn = std::remainder(angle - picture.localAngles().z, 360.f) * kRadians;
      if (std::abs(turn) * std::hypot(size.x, size.y) / 2 > kWorthIt) picture.setLocalAngles({0, 0, angle});
    }
    const double drifts = now - swaysSince_ - kFlight - layer.driftDelay;
    if (drifts <= 0 || layer.drift == Vec3{}) continue;
    const Vec3 place = layer.title + layer.drift * thereAndBack(drifts / 3), way = place - picture.localPosition();
    if (std::hypot(way.x, way.y) > kWorthIt) picture.setLocalPosition(place);
  }
}

// --- The player can't wait

void IntroTransition::frameStep() {
  const Input& input = app().input();
  const bool tapped = std::ranges::any_of(input.touches(), [](const auto& t) { return t.phase == Touch::kBegan; });
  if (comesUp_ && (tapped || input.anyPressed())) showTitleNow();
  sway();
}

void IntroTransition::showTitleNow() {
  constexpr double kQuick = 0.03;  // a third of a second instead of the ten
  stopSequences();
  ZelmorSplashOver = true;
  p.m_zelmorSplash->setActive(false);
  start(LoadInitialMusic());
  fly(true, kQuick);
  showButtons(0.25);
  for (Object* button : {p.m_btnSinglePlayer.get(), p.m_btnCompanion.get()}) popUp(*button, 0.5);
  setReady(true);
}

// --- Music

Sequence IntroTransition::LoadInitialMusic() {
  while (!soundIsReady()) co_await nextFrame();
  playTheme(app(), Theme::kMenu);
}
