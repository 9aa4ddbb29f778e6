#include "app/shell/confirm_popups.h"

#include "app/shell/glory_pips.h"
#include "app/shell/pause_menu.h"
#include "match/catalogue/glory.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/end_menus.h"
#include "match/services/leaving.h"
#include "match/services/online.h"
#include "match/turn/hourglass.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

namespace {
constexpr double kFade = 0.3;
}

void ConfirmPopup::awaken() {
  if (auto* group = object().get<CanvasGroup>()) group->opacity = 0;
  tween::opacity(object(), 1, 0.5).realTime();
  _asked = app().clock.realTime;
}

// The second click of a double click on the button that asked is no answer.
bool ConfirmPopup::answer() {
  if (_isDone || app().clock.realTime - _asked < Input::kDoubleTap) return false;
  playClick();
  return _isDone = true;
}

void ConfirmPopup::cancel() {
  if (answer()) start(goAway());
}

Sequence ConfirmPopup::goAway() {
  // An open pause menu keeps the match still.
  const auto* menu = app().findComponent<PauseMenu>();
  if (!menu || !menu->isOpen()) app().clock.scale = 1;
  app().input().lastTapTakes(kFade);
  if (auto* group = object().get<CanvasGroup>()) group->takesTaps = false;
  co_await fadeOut();
  object().destroy();
}

Sequence ConfirmPopup::fadeOut() {
  tween::opacity(object(), 0, kFade).realTime();
  co_await realSeconds(kFade);
}

// --- Leaving the match

// The other one's line may be lost, or come back, while one reads.
void QuitConfirmMessagePopup::frameStep() {
  const GameManager* gm = GameManager::current();
  const Object* counts = object().child("Counts");
  if (!gm || !gm->Multiplayer || !counts) return;
  counts->get<Text>()->text = gm->online().losesByLeaving() ? say("It counts as a defeat.") : say("Your rating stays.");
}

void QuitConfirmMessagePopup::ConfirmQuit() {
  GameManager* gm = GameManager::current();
  if (gm && answer()) closesGame ? app().requestQuit() : BeginToLeave(*gm);
}

// --- Starting anew

void RestartConfirmMessagePopup::SetSwapGods(bool swap) {
  _restartSwapGods = swap;
  if (swap) object().child("Text")->get<Text>()->text = say("SWAP GODS AND RESTART?");
}

void RestartConfirmMessagePopup::ConfirmRestart() {
  if (!answer()) return;
  const GameManager* gm = GameManager::current();
  const int cost = setting::odysseyGloryCost();
  if (_restartSwapGods || !gm || !gm->Odyssey || cost == 0)
    restart(_restartSwapGods);
  else if (SpendGlory(cost))
    start(PlayGloryAnimation());
  else
    start(goAway());
}

void RestartConfirmMessagePopup::restart(bool swapgods) {
  if (auto* menu = app().findComponent<PauseMenu>()) menu->Disable();
  if (GameManager* gm = GameManager::current()) gm->endMenus().RestartWithSameGods(swapgods);
  object().destroy();
}

Sequence RestartConfirmMessagePopup::PlayGloryAnimation() {
  // The match goes on behind it. If the computer's turn came, it could win: then he would have paid for nothing.
  if (const GameManager* gm = GameManager::current())
    for (int side : {0, 1}) gm->CTC->countdown(side).StopCountdown();
  app().clock.scale = 1;
  tween::opacity(object(), 0, 0.5).realTime();
  const Object *button = app().find("RestartButtonOdyssey"), *meter = app().find("GloryPipContainer");
  if (button && meter && app().hasTemplate("GloryAnimationPrefab"))
    app()
        .createFrom("GloryAnimationPrefab", object().parent())
        .get<OdysseyGloryAnimation>()
        ->Init(*button, setting::gloryPoints(), setting::odysseyGloryCost(), *meter);
  co_await seconds(2.5);
  restart(false);
}

// --- Leaving the app

void ApplicationExitConfirmMessagePopup::Enable(std::string txt, bool) {
  if (Object* label = object().child("Text"))
    if (auto* text = label->get<Text>()) text->text = upper(std::move(txt));
  tween::anchoredY(object(), 0, 1).curve(ease::outBack);
}

void ApplicationExitConfirmMessagePopup::ConfirmQuit() {
  if (answer()) start(leaveApp());
}

Sequence ApplicationExitConfirmMessagePopup::leaveApp() {
  co_await fadeOut();
  app().clock.scale = 1;
  app().requestQuit();
}
