#include "match/services/end_game_menus.h"

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/end_menus.h"
#include "match/services/leaving.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/popups.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/tween.h"

using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

bool isCampaign() {
  const GameManager* gm = GameManager::current();
  return gm && gm->Odyssey;
}

// Back and forth without end.
void drift(runtime::Object& cloud, float to) { tween::anchoredX(cloud, to, 2).curve(ease::inOutQuad).pingPong(); }

}  // namespace

void GameEndMenu::begin() {
  if (auto* group = object().get<runtime::CanvasGroup>()) group->opacity = 0;
  p.panel->setLocalScale(0);
  p.m_trumpetLeft->setLocalPosition({235, 0, 0});
  p.m_trumpetRight->setLocalPosition({-235, 0, 0});
  for (runtime::Object* cloud : {p.m_cloudLeft.get(), p.m_cloudRight.get()}) tween::opacity(*cloud, 0, 0);
  start(StartAnimationCoroutine());
}

void GameEndMenu::onShown() {
  if (p.m_btnReplay) p.m_btnReplay->pressed.add(this, [this] { ReplayPressed(); });
  if (p.m_btnSwapGods) p.m_btnSwapGods->pressed.add(this, [this] { SwapGodsPressed(); });
  p.m_btnExit->pressed.add(this, [this] { ExitPressed(); });
}

void GameEndMenu::onHidden() {
  for (runtime::Button* button : {p.m_btnReplay.get(), p.m_btnSwapGods.get(), p.m_btnExit.get()})
    if (button) button->pressed.remove(this);
}

runtime::Sequence GameEndMenu::StartAnimationCoroutine() {
  tween::opacity(object(), 1, 0.25);
  for (runtime::Object* cloud : {p.m_cloudLeft.get(), p.m_cloudRight.get()}) tween::opacity(*cloud, 1, 1);
  co_await seconds(0.25);
  tween::scale(*p.panel, 1, 1.25).curve(ease::outBack);
  co_await seconds(0.5);

  if (auto* popup = GenericPopupMessage::shown()) popup->Disable();
  runtime::Object* screen = app().find("CanvasParticles");
  if (screen && particles()) ps = app().createFrom(particles(), screen);
  const Swing s = swing();
  tween::anchoredX(*p.m_trumpetLeft, -175, s.arrival).curve(s.arrivalCurve);
  tween::anchoredX(*p.m_trumpetRight, 175, s.arrival).curve(s.arrivalCurve);
  drift(*p.m_cloudLeft, -291);
  co_await seconds(1);
  drift(*p.m_cloudRight, 331);
  tween::rotateZ(*p.m_trumpetLeft, s.left, s.leftTime).curve(s.curve).pingPong();
  co_await seconds(1);
  tween::rotateZ(*p.m_trumpetRight, s.right, s.rightTime).curve(s.curve).pingPong();
}

void GameEndMenu::ReplayPressed() {
  playClick();
  start(restart(false));
}

void GameEndMenu::SwapGodsPressed() {
  playClick();
  start(restart(true));
}

runtime::Sequence GameEndMenu::restart(bool swapgods) {
  co_await PawnAnimationController::ResetCamera();
  if (GameManager* gm = GameManager::current()) gm->endMenus().RestartWithSameGods(swapgods);
  if (ps) ps->destroy();
  object().destroy();
}

void GameEndMenu::ExitPressed() {
  playClick();
  GameManager* gm = GameManager::current();
  if (gm && !gm->GameEnd) {  // another match has begun meanwhile
    app().createFrom("QuitConfirmMessagePrefab", app().find("Canvas"));
    return;
  }
  setting::loadingCanvas = setting::Loading::Quit;
  if (const runtime::Object* board = app().find("Board"); board && soundIsReady())
    if (auto* emitter = board->get<runtime::Emitter>()) emitter->stop();
  if (gm) LeaveMatch(*gm, true);
  if (ps) ps->destroy();
  object().destroy();
}

// --- Victory

GameEndMenu::Swing GameEndVictoryMenu::swing() const { return {0.5, ease::outBack, 5, -5, 4, 4, ease::inOutQuad}; }

void GameEndVictoryMenu::onShown() {
  GameEndMenu::onShown();
  const GameManager* gm = GameManager::current();
  if (!gm || gm->m_Players.empty()) return;
  (gm->m_Players[0].isWinner ? banners.m_bannerFirst : banners.m_bannerSecond)->opacity = 1;
}

void GameEndVictoryMenu::SetPlayerWonText() {
  for (const auto& banner : {banners.m_bannerFirst, banners.m_bannerSecond})
    if (runtime::Object* caption = banner->object().child(std::size_t(0)))
      if (auto* group = caption->get<runtime::CanvasGroup>()) group->opacity = 1;
}

// --- Defeat

GameEndMenu::Swing GameEndDefeatMenu::swing() const {
  return {2.5, ease::inOutQuad, 11.3f, -10.55f, 6.22, 5.21, ease::inOutBounce};
}

void GameEndDefeatMenu::onShown() {
  GameEndMenu::onShown();
  if (isCampaign()) m_btnReplayOdyssey->pressed.add(this, [this] { ReplayPressed(); });
  m_btnReplayOdyssey->object().setActive(isCampaign());
  if (p.m_btnReplay && isCampaign()) p.m_btnReplay->object().setActive(false);
}

void GameEndDefeatMenu::onHidden() {
  GameEndMenu::onHidden();
  if (m_btnReplayOdyssey) m_btnReplayOdyssey->pressed.remove(this);
}

runtime::Sequence GameEndWindow::restart(bool swapgods) {
  co_await PawnAnimationController::ResetCamera();
  if (GameManager* gm = GameManager::current()) gm->endMenus().RestartWithSameGods(swapgods);
}
