#include "match/turn/hourglass.h"

#include <algorithm>
#include <cmath>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/end_menus.h"
#include "match/services/online.h"
#include "match/services/panel.h"
#include "match/table/taps.h"
#include "match/table/undo.h"
#include "match/turn/turn_change.h"
#include "presentation/god_frames.h"
#include "presentation/power_card.h"
#include "presentation/sounds.h"
#include "runtime/animator.h"
#include "runtime/app.h"
#include "runtime/input.h"

namespace {

constexpr double kFade = 0.5;
constexpr float kNothingToUndo = 0.5f;  // opacity

void play(runtime::Object* object, std::string_view clip) {
  if (auto* animator = object ? object->get<runtime::Animator>() : nullptr) animator->play(clip);
}

void fade(const runtime::Ref<runtime::CanvasGroup>& group, float to) {
  if (group) runtime::tween::opacity(group->object(), to, kFade);
}

}  // namespace

void CountdownTimerController::begin() {
  play(hourglass2.get(), "Hourglass_Hidden");
  dim();
}

// At once: when a match begins, whatever was fading stands still.
void CountdownTimerController::dim() {
  for (const auto& group : {hourglass1CanvasGroup, hourglass2CanvasGroup})
    if (group) group->opacity = kNothingToUndo;
}

void CountdownTimerController::frameStep() {
  if (undoWaits_) return UndoPressed();
  HourglassCountdown& own = countdown(player);
  const std::optional<runtime::Touch> tap = tapBesideWidgets();
  const GameManager* gm = GameManager::current();
  if (!gm || gm->GamePause) return;
  if (tap && own.isRunning && tap->since > own.startedAt()) return tapped(tap->position);
  if (tap && goesOnEarly(tap->position)) wantsOnAt_ = app().clock.time;
  // He may have tapped while the last block still fell.
  constexpr double kLanding = 1;
  if (own.isRunning && wantsOnAt_ > own.startedAt() - kLanding) own.finish();
}

void CountdownTimerController::tapped(runtime::Vec2 point) {
  const GameManager& gm = *GameManager::current();
  if (gm.panel().isPlaceOfButton(point)) return;  // SKIP again: neither back nor on
  if (isNearUndo(point) && undoIsMine()) return UndoPressed();
  // A second tap on the last square must not cost the undo. Once the number stands there, it means: go on.
  constexpr double kDoubt = 0.6;
  if (app().clock.time - countdown(player).startedAt() < kDoubt && gm.taps().wasTappedLast(point)) return;
  if (!undoIsMine()) return;
  if (!gm.Multiplayer) gm.taps().chooseForNextTurn(point);  // the next one may have taken his worker already
  countdown(player).finish();
}

// Before the hourglass runs, a tap on the board may mean another square instead, and one near a button that button.
bool CountdownTimerController::goesOnEarly(runtime::Vec2 point) const {
  const GameManager& gm = *GameManager::current();
  const bool lands = gm.turnIsPassing() || countdown(player).isRunning;  // the last step, not one before a SKIP
  return lands && gm.taps().isBesideBoard(point) && !gm.taps().wasTappedLast(point) && !isNearUndo(point) &&
         !gm.panel().isPlaceOfButton(point) && undoIsMine();
}

// Just missing it would end the turn for good.
bool CountdownTimerController::isNearUndo(runtime::Vec2 point) const {
  constexpr float kMissed = 80;
  const auto isNear = [&](const runtime::Object& o) {
    const auto corners = o.get<runtime::Box>()->corners();
    const float x = std::clamp(point.x, corners[0].x, corners[2].x),
                y = std::clamp(point.y, corners[0].y, corners[2].y);
    return std::hypot(point.x - x, point.y - y) <= kMissed;
  };
  return isNear(player == 0 ? *hourglass1 : *hourglass2) || isNear(*undoPlates[std::size_t(player)]);
}

bool CountdownTimerController::undoIsHeld() const {
  return undoIsMine() && std::ranges::any_of(app().input().touches(), [&](const runtime::Touch& touch) {
           return touch.phase != runtime::Touch::kEnded && isNearUndo(touch.start) && isNearUndo(touch.position);
         });
}

std::optional<runtime::Touch> CountdownTimerController::tapBesideWidgets() const {
  const runtime::Input& input = app().input();
  std::optional<runtime::Touch> tap;
  for (const runtime::Touch& touch : input.touches()) {
    if (!touch.isTap() || touch.taken) continue;
    const auto under = input.under(touch.position);
    if (under.empty() || !under.front()->get<runtime::Box>()) tap = touch;
  }
  return tap;
}

// Only the hourglass in use can be seen, and tapped by whoever plays.
void CountdownTimerController::lateFrameStep() {
  const bool isOffered = offersUndo(), isMine = isOffered && undoIsMine();
  for (int side : {0, 1}) {
    const bool inUse = side == player && isMine;
    (side == 0 ? hourglass1CanvasGroup : hourglass2CanvasGroup)->takesTaps = inUse;
    undoPlates[std::size_t(side)]->setActive(inUse);
    if (isOffered) glows[std::size_t(side)]->setActive(isMine);  // it may fade out later
  }
}

HourglassCountdown& CountdownTimerController::countdown(int side) const {
  return *(side == 0 ? countdown1 : countdown2)->get<HourglassCountdown>();
}

void CountdownTimerController::ToggleHourglassFade(bool shouldFade) {
  fade(hourglass1CanvasGroup, shouldFade ? kNothingToUndo : 1);
  fade(hourglass2CanvasGroup, shouldFade ? kNothingToUndo : 1);
}

void CountdownTimerController::SetHourglassPlayer() {
  countdown(player).playHourglass("Hourglass_FadeIn");
  countdown(player).Reset();
}

void CountdownTimerController::beginMatch() {
  if (offersUndo()) endUndoOffer();
  restart();
  dim();
}

void CountdownTimerController::restart() {
  undoWaits_ = false;
  for (int side : {0, 1}) {
    countdown(side).Reset();
    countdown(side).StopCountdown();
    countdown(side).isGlow = false;
  }
}

// --- During the turn, and at its end

void CountdownTimerController::Glow() {
  ToggleHourglassFade(false);
  if (!GameManager::current()->m_Players[std::size_t(player)].isCPU) countdown(player).Glow();
}

void CountdownTimerController::MadeMove() {
  ToggleHourglassFade(false);
  SetHourglassPlayer();
  // The online clock shows its seconds there in other looks.
  for (auto& number : countdown(player).text)
    if (number) number->size = 128;
  if (auto& front = countdown(player).text[1]) front->tint = {};
  countdown(player).Flip();
}

void CountdownTimerController::UpdatePlayerState() {
  countdown(player).playHourglass("Hourglass_FadeOut");
  countdown(player).isGlow = false;
  player = Match::other(player);
  ToggleHourglassFade(true);
  SetHourglassPlayer();
}

void CountdownTimerController::TogglePlayer() {
  const GameManager& gm = *GameManager::current();
  const bool control = gm.GodDionysusStartImpersonate;  // whoever takes control plays on
  const bool gaeaPlaced = gm.activeplayer != -1 && gm.active().GodName == God::Mortal &&
                          gm.active().StaticGodName == God::Gaea && parseAction(gm.lastAction()).is(ActionKind::Place);
  const bool again = gm.mover() == player;  // the Siren places a worker after her song
  if (!control && !gaeaPlaced && !again) passDevice();
  gm.turn().ChangePlayerDone();
}

void CountdownTimerController::TogglePlayerCPU(bool triggerpass, bool forcepass) {
  const GameManager& gm = *GameManager::current();
  ToggleHourglassFade(true);
  const bool controlled = gm.activeplayer != -1 && gm.active().GodName == God::Mortal && gm.GodDionysusEndImpersonate;
  if (triggerpass && (forcepass || !controlled || gm.legal().awaiting(awaits::kGaeaWorker))) passDevice();
  HourglassCountdown& before = countdown(player);
  before.isGlow = false;
  before.StopCountdown();
  before.playHourglass("Hourglass_FadeOut");
  player = Match::other(player);
  SetHourglassPlayer();
}

// Two people at one device, and the match has begun. Once is enough: the banner hides what has just been built.
bool CountdownTimerController::passesDevice() const {
  const GameManager& gm = *GameManager::current();
  const auto isComputer = [](const Player& p) { return p.isCPU || p.isCPUOriginal; };
  return !gm.Multiplayer && !gm.DeviceWasPassed && gm.legal().histCount > 0 &&
         std::ranges::none_of(gm.m_Players, isComputer) && setting::pickMode() == setting::PickMode::Local;
}

void CountdownTimerController::passDevice() {
  if (!localPassMessage || !passesDevice()) return;
  GameManager::current()->DeviceWasPassed = true;
  localPassMessage->PassDevice(player);
}

// --- Undo

void CountdownTimerController::endUndoOffer() {
  HourglassCountdown& own = countdown(player);
  own.playHourglass(own.isGlow ? "Hourglass_GlowFadeOut" : "Hourglass_Undo");
  own.isGlow = false;
  ToggleHourglassFade(true);
  own.Reset();
  own.StopCountdown();
}

bool CountdownTimerController::offersUndo() const { return countdown(player).isGlow || countdown(player).isRunning; }

// With two devices: this one plays the side whose hourglass is in use.
bool CountdownTimerController::undoIsMine() const {
  const GameManager& gm = *GameManager::current();
  if (!gm.Multiplayer) return !gm.m_Players[std::size_t(player)].isCPU;
  const bool controls = gm.GodDionysusStartImpersonate || gm.GodDionysusEndImpersonate;
  return player == gm.LocalPlayerId || (controls && player == gm.OriginalLocalPlayerId);
}

void CountdownTimerController::UndoPressed() {
  GameManager& gm = *GameManager::current();
  const bool possible = gm.CanIReset && !gm.endMenus().isPending() && !gm.GameEnd && offersUndo() && undoIsMine();
  undoWaits_ = possible && (gm.stepUnderWay() || !gm.online().devicesInStep());
  if (!possible || undoWaits_) return;
  countdown(player).StopCountdown();  // else the turn could be over before the answer is here
  if (gm.Multiplayer) gm.Logger("Reset Invoked - Point 3.3 False");
  gm.perform(command::UndoPressed{});
}

runtime::Sequence CountdownTimerController::UndoPressedCoroutine() {
  GameManager& gm = *GameManager::current();
  co_await runtime::until([&gm] { return !gm.CoroutineRunning(); });
  if (gm.GameEnd) co_return;
  gm.CanIReset = false;
  endUndoOffer();
  playClick();
  gm.Logger(player == 0 ? "Reset Invoked - Point 3.1 False" : "Reset Invoked - Point 3.2 False");
  gm.undo().ResetGame();
}

// --- The number

void HourglassCountdown::awaken() {
  runtime::Object* below = object().child(std::size_t(0));
  text = {object().get<runtime::Text>(), below ? below->get<runtime::Text>() : nullptr};
  setShown(false);
  Reset();
  isGlow = false;
}

void HourglassCountdown::show(int number) {
  for (auto& t : text)
    if (t) t->text = std::to_string(number);
}

void HourglassCountdown::setShown(bool shown) {
  runtime::Object* group = object().parent();
  if (auto* fades = group ? group->get<runtime::CanvasGroup>() : nullptr) fades->opacity = shown ? 1 : 0;
}

void HourglassCountdown::playHourglass(std::string_view clip) {
  runtime::Object* group = object().parent();
  play(group ? group->parent() : nullptr, clip);
}

void HourglassCountdown::Reset() { show(time = maxtime); }

void HourglassCountdown::Glow() {
  playHourglass("Hourglass_Glow");
  isGlow = true;
}

void HourglassCountdown::Flip() {
  playHourglass("Hourglass_Flip");
  isGlow = false;
  StartCountdown();
}

void HourglassCountdown::StartCountdown() {
  isRunning = true;
  startedAt_ = app().clock.time;
  play(&object(), "Countdown");
  setShown(true);
}

void HourglassCountdown::StopCountdown() {
  isRunning = false;
  play(&object(), "Idle");
  setShown(false);
}

// Who reads what a god can do keeps his undo meanwhile; two devices count alike.
void HourglassCountdown::DecrementTime() {
  if (!GameManager::current()->Multiplayer && app().findComponent<PowerCard>()) return;
  if (time > 1) return show(--time);
  // Whose finger is down on UNDO has come in time. One step more is enough to lift it.
  if (time == 1 && timer->undoIsHeld())
    time = 0;
  else
    finish();
}

void HourglassCountdown::finish() {
  StopCountdown();
  timer->TogglePlayer();
  show(time = 0);
}

bool HourglassCountdown::IsRunning() {
  bool running = false;
  runtime::App::current().each<HourglassCountdown>([&](HourglassCountdown& c) { running = running || c.isRunning; });
  return running;
}

void HourglassCountdown::SetVisible(bool visible) {
  runtime::App::current().each<CountdownTimerController>([&](CountdownTimerController& c) {
    if (auto* group = c.object().get<runtime::CanvasGroup>()) group->opacity = visible ? 1 : 0;
  });
}
