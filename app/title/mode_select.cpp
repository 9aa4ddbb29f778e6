#include "app/title/mode_select.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/online/online_menu.h"
#include "match/catalogue/settings.h"
#include "match/services/account.h"
#include "match/services/screens.h"
#include "net/online/local_host.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"

using namespace runtime;

namespace {

constexpr Color kWhite{1, 1, 1}, kBlack{0, 0, 0};

void fade(const Ref<CanvasGroup>& group, float opacity, double time) { tween::opacity(group->object(), opacity, time); }

void land(const ModeSelect::Stone& stone) {
  tween::moveLocal(stone.button->object(), stone.position, 1).curve(ease::outBack);
}

}  // namespace

void ModeSelect::onShown() {
  p.btnBack->object().get<Button>()->pressed.add(this, [this] { BackPressed(); });
  p.stone1.button->pressed.add(this, [this] { StonePressedOnline(); });
  p.stone2.button->pressed.add(this, [this] { StonePressedLocal(); });
  p.stone3.button->pressed.add(this, [this] { StonePressedOdyssey(); });
}

void ModeSelect::onHidden() {
  if (p.btnBack) p.btnBack->object().get<Button>()->pressed.remove(this);
  for (const Stone* stone : stones())
    if (stone->button) stone->button->pressed.remove(this);
}

// --- The screen opens

void ModeSelect::begin() {
  RemoveLastMatch(app());
  showAchievements(true);
  p.blackoutOverlay->opacity = p.whiteoutOverlay->opacity = 0;
  for (Stone* stone : stones()) stone->position = stone->button->object().localPosition();
  _lastScale = p.transformBG->object().localScale().x;
  _opensOnline = setting::openOnlineCanvas();
  if (!_opensOnline) start(StartAnimation());
}

// After an online match, or a search that was stopped, the online panel is open at once. Where the search is stopped on
// this very screen, the wish is for the one that follows it.
void ModeSelect::frameStep() {
  floatStones();
  if (!std::exchange(_opensOnline, false)) return;
  setting::openOnlineCanvas = false;
  _readyInput = true;
  p.onlineMenu->Enable(true);
}

// At rest they rise and sink a little, each in its own time. Few steps a second look the same and cost less.
void ModeSelect::floatStones() {
  if (!_readyInput) {
    _readySince = app().clock.time;
    return;
  }
  const double time = std::floor((app().clock.time - _readySince) * 15) / 15;
  const float height = 16 * float(std::min(time / 3, 1.0));
  double pace = 0.9;
  for (const Stone* stone : stones()) {
    stone->button->object().setLocalPosition(stone->position + Vec3{0, height * float(std::sin(time * pace)), 0});
    pace += 0.13;
  }
}

Sequence ModeSelect::StartAnimation() {
  for (CanvasGroup* layer : {p.cloudBackNew.get(), p.cloudFrontNew.get()}) {
    const Vec3 rest = layer->object().localPosition() - Vec3{0, 100, 0};
    layer->object().setLocalPosition(rest - Vec3{0, 1000, 0});
    tween::moveLocal(layer->object(), rest, 2).curve(ease::outBack);
  }
  fade(p.textImageCanvasGroups, 1, 0.5);
  for (const Stone* stone : stones()) stone->button->object().setLocalPosition(stone->position + Vec3{0, 2200, 0});
  for (const Stone* stone : stones()) {
    land(*stone);
    co_await seconds(stone == &p.stone3 ? 1 : 0.125);
  }
  _readyInput = true;
  if (_readyButton) ActivateButton(_readyButton);
}

void ModeSelect::showAchievements(bool on) {
  CanvasGroup& button = *p.m_achievementButton;
  button.takesTaps = on && Account::current().signedIn();
  if (button.takesTaps || !on)
    tween::opacity(button.object(), on, 0.5);
  else
    button.opacity = 0;
}

void ModeSelect::showBack(bool on) { p.btnBack->opacity = on, p.btnBack->interactable = on; }

void ModeSelect::BackPressed() {
  if (_backDisabled) return;
  playClick();
  goTo(Screen::MainMenu);
}

// --- A stone is chosen

void ModeSelect::StonePressedOnline() {
  setting::tutorialMode = false;
  playTheme(app(), Theme::kOnline);
  press(p.stone1, &ModeSelect::StonePressedOnlineCoroutine);
}
void ModeSelect::StonePressedLocal() {
  setting::tutorialMode = p.TutorialMode->on();
  playTheme(app(), Theme::kGodSelection);
  press(p.stone2, &ModeSelect::StonePressedLocalCoroutine);
}
void ModeSelect::StonePressedOdyssey() {
  setting::tutorialMode = false;
  playTheme(app(), Theme::kOdyssey);
  press(p.stone3, &ModeSelect::StonePressedOdysseyCoroutine);
}

void ModeSelect::press(const Stone& stone, Way way) {
  playClick();
  p.raycastBlocker->takesTaps = true;
  fade(stone.glow, 1, 0.2);
  if (_readyInput)
    ActivateButton(way);
  else
    _readyButton = way;
}

void ModeSelect::ActivateButton(Way way) {
  fade(p.textImageCanvasGroups, 0, 0.5);
  _readyInput = false;
  _readyButton = nullptr;
  start((this->*way)());
}

void ModeSelect::showOthers(const Stone& chosen, bool shown) {
  for (const Stone* stone : stones())
    if (stone != &chosen) tween::opacity(stone->button->object(), shown, 0.25);
}

// The others make room first.
Sequence ModeSelect::liftToMiddle(const Stone& stone) {
  showOthers(stone, false);
  co_await seconds(0.2);
  Vec3 middle = p.stone2.position;
  middle.z = stone.position.z - 500;
  stone.button->object().setLastSibling();
  tween::moveLocal(stone.button->object(), middle, 1).curve(ease::outBack);
}

// The view rushes on towards the stone; the others pass it by.
Sequence ModeSelect::StonePressedLocalCoroutine() {
  showBack(false);
  showAchievements(false);
  Object& sky = p.transformBG->object();
  tween::scale(sky, 4, 1.5);
  tween::localY(sky, -1600, 1.5);
  tween::tint(sky, kWhite, 0.5).delay(1);
  constexpr float kFar = 5000, kAside = 7000;
  for (Object* passed :
       {&p.stone1.button->object(), &p.stone3.button->object(), &p.cloudBackNew->object(), &p.cloudFrontNew->object()})
    tween::y(*passed, passed->position().y - kFar, 2).curve(ease::inOutQuad);
  for (const auto& [stone, aside] : {std::pair{&p.stone1, -kAside}, {&p.stone3, kAside}}) {
    Object& passed = stone->button->object();
    tween::x(passed, passed.position().x + aside, 2).curve(ease::inOutQuad);
    tween::scale(passed, 6, 2).curve(ease::inOutQuad);
  }
  p.stone2.button->object().setLastSibling();
  tween::localZ(p.stone2.button->object(), -3000, 1.3).curve(ease::inQuad);
  tween::opacity(p.blackoutOverlay->object(), 1, 0.25).delay(1);
  SceneLoading next = goToLater(Screen::CharacterSelect);
  next.allowOpening(false);
  co_await seconds(1.25);
  next.allowOpening(true);
}

Sequence ModeSelect::StonePressedOdysseyCoroutine() {
  showBack(false);
  co_await liftToMiddle(p.stone3);
  co_await seconds(0.8);
  tween::localY(*p.frontElements, -2300, 2).curve(ease::inQuad);
  tween::scale(p.transformBG->object(), 2, 1.5);
  tween::tint(p.transformBG->object(), kWhite, 2);
  fade(p.cloudBackNew, 0, 1);
  fade(p.cloudFrontNew, 0, 1);
  fade(p.whiteoutOverlay, 1, 1.5);
  co_await seconds(1.5);
  goTo(Screen::Odyssey);
}

// The way back stays where it is: the panel has its own there.
Sequence ModeSelect::StonePressedOnlineCoroutine() {
  showAchievements(false);
  co_await liftToMiddle(p.stone1);
  co_await seconds(0.2);
  tween::localY(*p.frontElements, 2300, 1.5).curve(ease::inQuad);
  Object& sky = p.transformBG->object();
  tween::scale(sky, 4, 1);
  tween::localY(sky, 900, 1);
  tween::tint(sky, kBlack, 2);
  fade(p.cloudBackNew, 0, 1);
  fade(p.cloudFrontNew, 0, 1);
  tween::opacity(p.stone1.button->object(), 0, 0.25);
  p.onlineMenu->Enable(false);
}

// Who turns back at once may find the way there still under way.
Sequence ModeSelect::ReturnFromOnlineCoroutine() {
  for (Object* moved : {&p.transformBG->object(), &p.cloudBackNew->object(), &p.cloudFrontNew->object(),
                        &p.stone1.button->object(), &*p.frontElements})
    tween::cancel(*moved);
  land(p.stone1);
  tween::opacity(p.stone1.button->object(), 1, 0.25);
  playTheme(app(), Theme::kMenu);
  showAchievements(true);
  fade(p.stone1.glow, 0, 0.5);
  Object& sky = p.transformBG->object();
  tween::scale(sky, _lastScale, 1);
  tween::localY(sky, 0, 1);
  tween::tint(sky, kWhite, 1);
  tween::localY(*p.frontElements, 0, 1.5).curve(ease::inQuad);
  co_await seconds(0.5);
  fade(p.cloudBackNew, 1, 1);
  fade(p.cloudFrontNew, 1, 1);
  fade(p.textImageCanvasGroups, 1, 0.5);
  showOthers(p.stone1, true);
  co_await seconds(1);
  _readyInput = true;
  p.raycastBlocker->takesTaps = false;
}

// --- The guided first game

void TutorialModeButton::begin() {
  object().get<Toggle>()->setWithoutNotify(!setting::guidedGameDone());
  show();
}

void TutorialModeButton::ChangeBackground() {
  playClick();
  setting::guidedGameDone = !object().get<Toggle>()->on();
  show();
}

void TutorialModeButton::show() {
  const bool on = object().get<Toggle>()->on();
  object().child("Background")->get<Picture>()->sprite = on ? TutOn : TutOff;
}
