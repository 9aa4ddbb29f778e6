#include "app/shell/pause_menu.h"

#include <cmath>
#include <string>

#include "app/shell/confirm_popups.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/end_menus.h"
#include "match/services/leaving.h"
#include "match/services/tutorial.h"
#include "match/turn/placement.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/tween.h"

using namespace runtime;

namespace {

constexpr float kHidden = 1080;
constexpr float kRow = 122, kBelow = 112;  // from one button to the next, and from the last one to the panel's edge

Emitter* matchMusic(App& app) {
  const Object* board = app.find("Board");
  return board ? board->get<Emitter>() : nullptr;
}

// The settings keep the square of the slider's place: loudness then grows as one expects.
void setSlider(Slider& slider, const setting::Number& volume) {
  if (!volume.isStored()) volume = 1;
  slider.set(std::sqrt(volume()));
}

bool isComputer(const GameManager& gm, int player) { return player != -1 && gm.m_Players[std::size_t(player)].isCPU; }

}  // namespace

void PauseMenu::awaken() {
  setOpen(0, false);
  p.panel->setAnchored({0, kHidden});
}

void PauseMenu::onShown() {
  p.btnPause->pressed.add(this, [this] { Enable(); });
  p.sliderSFX->changed.add(this, [this](float value) { SFXUpdate(value); });
  p.sliderMX->changed.add(this, [this](float value) { MXUpdate(value); });
  setSlider(*p.sliderSFX, setting::soundVolume);
  setSlider(*p.sliderMX, setting::musicVolume);
  start(SetButtonsCoroutine());
}

// The parts may have gone before, when the whole screen goes.
void PauseMenu::onHidden() {
  listen(false);
  if (p.btnPause) p.btnPause->pressed.remove(this);
  if (p.sliderSFX) p.sliderSFX->changed.remove(this);
  if (p.sliderMX) p.sliderMX->changed.remove(this);
  if (_paused) app().clock.scale = 1;  // the match has ended meanwhile: the other player gave up
  _paused = soundon = false;
  setOpen(0, false);
}

void PauseMenu::frameStep() {
  p.btnPause->interactable = PawnAnimationController::finihed;  // not while an animation must end
}

void PauseMenu::setOpen(float opacity, bool takesTaps) {
  if (auto* group = object().get<CanvasGroup>()) group->opacity = opacity, group->takesTaps = takesTaps;
}

void PauseMenu::listen(bool on) {
  const std::pair<Button*, void (PauseMenu::*)()> handlers[] = {{p.btnResume, &PauseMenu::ResumeClicked},
                                                                {p.btnQuit, &PauseMenu::QuitClicked},
                                                                {p.btnRestart, &PauseMenu::Restart},
                                                                {p.btnRestartOdyssey, &PauseMenu::Restart},
                                                                {p.btnRestartSwap, &PauseMenu::RestartSwap}};
  for (const auto& [button, handler] : handlers) {
    if (!button) continue;
    button->pressed.remove(this);
    if (on) button->pressed.add(this, [this, handler = handler] { (this->*handler)(); });
  }
}

// --- Opening and closing, in real time: the match stands still

void PauseMenu::Enable() {
  if (GameManager* gm = GameManager::current()) {
    gm->PopupActive = gm->PopupReset = false;
    gm->PopupMessage = gm->PopupResetMessage = "";
  }
  if (Object* popup = app().find("PopupMessagePrefab(Clone)")) popup->destroy();
  playClick();
  start(SetButtonsCoroutine());
  if (!_paused) start(EnableCoroutine());
}

Sequence PauseMenu::EnableCoroutine() {
  _paused = true;
  // A match against a stranger goes on: he would have to wait.
  const GameManager* gm = GameManager::current();
  const bool goesOn = gm && gm->Multiplayer && !setting::privateRoom();
  if (!goesOn) app().clock.scale = 0;
  tween::opacity(object(), 1, 0.25).realTime();
  tween::anchoredY(p.panel->object(), 0, 0.5).curve(ease::outBack).realTime();
  co_await realSeconds(0.5);
  listen(true);
  if (auto* group = object().get<CanvasGroup>()) group->takesTaps = true;
}

void PauseMenu::Disable() {
  if (_paused) start(DisableCoroutine());
}

Sequence PauseMenu::DisableCoroutine() {
  listen(false);
  tween::anchoredY(p.panel->object(), kHidden, 0.5).curve(ease::inBack).realTime();
  co_await realSeconds(0.25);
  tween::opacity(object(), 0, 0.25).realTime();
  co_await realSeconds(0.25);
  if (auto* group = object().get<CanvasGroup>()) group->takesTaps = false;
  _paused = false;
  app().clock.scale = 1;
}

void PauseMenu::ResumeClicked() {
  playClick();
  Disable();
}

// Which ways to start anew are offered: none against a computer that thinks, nor against another device.
Sequence PauseMenu::SetButtonsCoroutine() {
  while (!GameManager::current()) co_await nextFrame();
  const GameManager& gm = *GameManager::current();
  const int cost = setting::odysseyGloryCost();
  const bool offered =
      !gm.Multiplayer && (gm.m_Players.empty() || (!isComputer(gm, gm.activeplayer) &&
                                                   !isComputer(gm, gm.placement().CalculatePlayerToPlacePawn())));
  const bool paid = offered && gm.Odyssey && cost != 0;
  p.btnRestart->object().setActive(offered && !paid);
  const bool swaps = offered && !gm.Odyssey && !Tutorial::running();
  p.btnRestartSwap->object().setActive(swaps);
  if (p.btnRestartOdyssey) p.btnRestartOdyssey->object().setActive(paid);
  if (paid) {
    if (p.gloryText) p.gloryText->text = "X" + std::to_string(cost);
    if (p.btnRestartOdyssey && setting::gloryPoints() < cost) p.btnRestartOdyssey->interactable = false;
  }
  closeRanks(offered, swaps);
  co_await nextFrame();
}

// No gap where a button isn't offered.
void PauseMenu::closeRanks(bool restarts, bool swaps) {
  const auto place = [](const Button& button) -> Box& { return *button.object().get<Box>(); };
  const float middle = place(*p.btnRestartSwap).anchored().x, row = place(*p.btnRestart).anchored().y;
  place(*p.btnRestart).setAnchored({swaps ? -middle : 0, row});
  const float last = restarts ? row - kRow : row;
  place(*p.btnQuit).setAnchored({0, last});
  p.panel->size.y = kBelow - last;
}

// --- Leaving and starting anew

void PauseMenu::QuitClicked() {
  playClick();
  const GameManager* gm = GameManager::current();
  if (gm && !gm->GameEnd) {
    app().createFrom("QuitConfirmMessagePrefab", app().find("Canvas"));
    return;
  }
  setting::loadingCanvas = setting::Loading::Quit;
  if (Emitter* music = matchMusic(app()); music && soundIsReady()) music->stop();
  start(QuitCoroutine());
}

Sequence PauseMenu::QuitCoroutine() {
  co_await DisableCoroutine();
  if (GameManager* gm = GameManager::current()) LeaveMatch(*gm, true);
}

void PauseMenu::restart(bool swapgods) {
  playClick();
  GameManager* gm = GameManager::current();
  if (gm && gm->GameEnd) {
    Disable();
    gm->endMenus().RestartWithSameGods(swapgods);
    return;
  }
  Object& question = app().createFrom("RestartConfirmMessagePrefab", app().find("Canvas"));
  question.get<RestartConfirmMessagePopup>()->SetSwapGods(swapgods);
}

// --- Volumes

void PauseMenu::SFXUpdate(float val) {
  setting::soundVolume = val * val;
  if (!soundon) start(PlaySound());
}

// A sound to judge by, at most every 0.6 seconds while the slider is moved.
Sequence PauseMenu::PlaySound() {
  if (!soundIsReady()) co_return;
  soundon = true;
  playClick();
  co_await realSeconds(0.6);
  soundon = false;
}

void PauseMenu::MXUpdate(float val) {
  setting::musicVolume = val * val;
  if (Emitter* music = matchMusic(app()); music && soundIsReady()) music->setVolume(val * val);
}
