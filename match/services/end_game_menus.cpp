#include "match/services/end_game_menus.h"

#include <vector>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/loop/ribbon.h"
#include "match/services/end_menus.h"
#include "match/services/leaving.h"
#include "match/services/tutorial.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

bool isCampaign() {
  const GameManager* gm = GameManager::current();
  return gm && gm->Odyssey;
}

}  // namespace

void GameEndMenu::begin() {
  const GameManager* gm = GameManager::current();
  if (!gm) return;
  p.reason->text = ResultWords(*gm);
  if (const int winner = gm->winner(); winner != -1) {
    p.panel->show(winner == 0 ? "card.player1" : "card.player2");
    if (p.winner) p.winner->show("Tile " + namesOf(gm->m_Players[std::size_t(winner)].StaticGodName).list);
  }

  runtime::Object& panel = p.panel->object();
  std::vector<runtime::Object*> offered;
  for (runtime::Object* child : panel.children())
    if (child->activeSelf() && child->get<runtime::Button>()) offered.push_back(child);
  constexpr float kStep = 310;
  const float middle = p.reason->object().get<runtime::Box>()->anchored().x;  // beside the winner's portrait
  float x = middle - kStep / 2 * float(offered.size() - 1);
  for (runtime::Object* button : offered) {
    auto& box = *button->get<runtime::Box>();
    box.setAnchored({x, box.anchored().y});
    x += kStep;
  }

  constexpr float kShown = 108;  // until now it was below the screen
  auto& group = panel.add<runtime::CanvasGroup>();
  group.takesTaps = false;  // whoever still taps the board presses nothing that comes by
  tween::anchoredY(panel, kShown, 0.6).curve(ease::outBack).then([&group] { group.takesTaps = true; });
}

void GameEndMenu::onShown() {
  if (p.m_btnReplay) p.m_btnReplay->pressed.add(this, [this] { ReplayPressed(); });
  if (p.m_btnSwapGods) p.m_btnSwapGods->pressed.add(this, [this] { SwapGodsPressed(); });
  p.m_btnExit->pressed.add(this, [this] { ExitPressed(); });
  if (Tutorial::running()) guideOn();
}

// The script knows its seats; and who has played it is to go on to the gods.
void GameEndMenu::guideOn() {
  if (!p.m_btnReplay || !p.m_btnSwapGods) return;
  p.m_btnSwapGods->object().setActive(false);
  p.m_btnReplay->object().get<runtime::Picture>()->show("button.blue");
  p.m_btnExit->object().get<runtime::Picture>()->show("button.main");
  p.m_btnExit->object().child("Text")->get<runtime::Text>()->text = runtime::say("CHOOSE A GOD");
}

void GameEndMenu::onHidden() {
  for (runtime::Button* button : {p.m_btnReplay.get(), p.m_btnSwapGods.get(), p.m_btnExit.get()})
    if (button) button->pressed.remove(this);
}

void GameEndMenu::restart(bool swapgods) {
  playClick();
  if (GameManager* gm = GameManager::current()) gm->endMenus().RestartWithSameGods(swapgods);
  object().destroy();
}

void GameEndMenu::ExitPressed() {
  playClick();
  if (GameManager* gm = GameManager::current()) AskToLeave(*gm);  // another match may have begun meanwhile
}

// --- Victory

void GameEndVictoryMenu::begin() {
  GameEndMenu::begin();
  if (isCampaign())  // on to the map, where something opens
    p.m_btnExit->object().child("Text")->get<runtime::Text>()->text = runtime::say("CONTINUE");
  for (runtime::Object* trumpet : {m_trumpetLeft.get(), m_trumpetRight.get()}) {
    trumpet->setLocalAngles({0, 0, trumpet == m_trumpetLeft ? -30.f : 30.f});
    tween::rotateZ(*trumpet, 0, 1.5).curve(ease::outElastic).delay(0.4);
  }
  if (runtime::Object* screen = app().find("CanvasParticles")) ps = app().createFrom("VictoryParticleSystem", screen);
}

void GameEndVictoryMenu::onDestroyed() {
  if (ps) ps->destroy();
}

// --- Defeat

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

void GameEndWindow::RestartWithSameGods(bool swapgods) {
  PawnAnimationController::ResetCamera();
  if (GameManager* gm = GameManager::current()) gm->endMenus().RestartWithSameGods(swapgods);
}
