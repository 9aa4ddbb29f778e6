#include "app/shell/pause_menu.h"

#include <string>

#include "app/shell/confirm_popups.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/end_menus.h"
#include "match/services/leaving.h"
#include "match/services/tutorial.h"
#include "presentation/popups.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

constexpr float kRow = 122, kBelow = 112;  // from one button to the next, and from the last one to the panel's edge

}  // namespace

void PauseMenu::onShown() {
  p.btnPause->pressed.add(this, [this] { ask(); });
  p.btnResume->pressed.add(this, [this] { ResumeClicked(); });
  p.btnQuit->pressed.add(this, [this] { QuitClicked(); });
  p.btnRestart->pressed.add(this, [this] { Restart(); });
  p.btnRestartSwap->pressed.add(this, [this] { RestartSwap(); });
  if (p.btnRestartOdyssey) p.btnRestartOdyssey->pressed.add(this, [this] { Restart(); });
  start(SetButtonsCoroutine());
}

// The parts may have gone before, when the whole screen goes.
void PauseMenu::onHidden() {
  for (Button* button : {p.btnPause.get(), p.btnResume.get(), p.btnQuit.get(), p.btnRestart.get(),
                         p.btnRestartSwap.get(), p.btnRestartOdyssey.get()})
    if (button) button->pressed.remove(this);
  _asked = false;
  app().clock.scale = 1;  // the match may have ended meanwhile: the other player gave up
  SlidingCard::onHidden();
}

void PauseMenu::ask() {
  _asked = true;
  frameStep();
}

// Nobody is left in the air: who asks while a worker walks gets the menu as soon as he stands. Between two computers
// somebody always walks.
void PauseMenu::frameStep() {
  const GameManager* gm = GameManager::current();
  const bool mayOpen = !gm || !gm->workersAct();
  p.btnPause->normalTint.a = p.btnPause->hoverTint.a = mayOpen ? 1 : 0.75f;
  if (_asked && mayOpen) Enable();
}

// --- Opening and closing

void PauseMenu::Enable() {
  _asked = false;
  if (GameManager* gm = GameManager::current()) gm->dropPopup();
  clearTheWay();
  playClick();
  start(SetButtonsCoroutine());
  if (!isOpen()) start(EnableCoroutine());
}

// Messages move in the game's time: over the menu they would stay, and hide its buttons. A report that is being
// written, and the sign of a power that is just shown, wait below it.
void PauseMenu::clearTheWay() {
  GenericPopupMessage::removeAll();
  object().setLastSibling();
}

Sequence PauseMenu::EnableCoroutine() {
  // A match against a stranger goes on: he would have to wait.
  const GameManager* gm = GameManager::current();
  const bool goesOn = gm && gm->Multiplayer && !setting::privateRoom();
  if (!goesOn) app().clock.scale = 0;
  p.title->text = goesOn ? say("THE CLOCK RUNS ON") : say("PAUSE");
  co_await slideIn();
}

void PauseMenu::Disable() {
  if (isOpen()) start(DisableCoroutine());
}

Sequence PauseMenu::DisableCoroutine() {
  co_await slideOut();
  if (!isOpen()) app().clock.scale = 1;
}

void PauseMenu::ResumeClicked() {
  playClick();
  Disable();
}

// Which ways to start anew are offered: none in a computer's turn, nor against another device. Who has just made his
// last step is still on turn, though the computer thinks already.
Sequence PauseMenu::SetButtonsCoroutine() {
  while (!GameManager::current()) co_await nextFrame();
  const GameManager& gm = *GameManager::current();
  const int cost = setting::odysseyGloryCost();
  const bool isOnTurn = gm.acting() != -1 && !gm.isRealComputer(gm.acting());
  const bool offered = !gm.Multiplayer && (!gm.engineStarted() || isOnTurn || gm.MayActHere());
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
  if (GameManager* gm = GameManager::current()) AskToLeave(*gm);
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
