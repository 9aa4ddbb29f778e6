#include "app/godselect/game_tutorial_overlay.h"

#include "app/godselect/character_select_scene.h"
#include "app/shell/sliding_card.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"

namespace tween = runtime::tween;

namespace {

constexpr float kParked = 2900;  // above every screen

}  // namespace

void GameTutorialOverlay::begin() {
  parts_.m_bgCanvas->opacity = 0;
  parts_.m_bgCanvas->takesTaps = false;
  parts_.m_backing->get<runtime::Box>()->setAnchored({0, kParked});
  parts_.m_backing->setActive(false);
}

void GameTutorialOverlay::OpenOverlay() {
  stopSequences();
  parts_.m_bgCanvas->takesTaps = true;
  parts_.m_backing->setActive(true);
  tween::opacity(parts_.m_bgCanvas->object(), 1, 0.5);
  SlideIn(*parts_.m_backing->get<runtime::CanvasGroup>());
}

void GameTutorialOverlay::CloseOverlay() {
  playClick();
  start(leave());
}

runtime::Sequence GameTutorialOverlay::leave() {
  tween::opacity(parts_.m_bgCanvas->object(), 0, 0.5);
  SlideAway(*parts_.m_backing->get<runtime::CanvasGroup>(), kParked);
  co_await runtime::seconds(0.5);
  parts_.m_bgCanvas->takesTaps = false;
  co_await runtime::seconds(0.25);
  parts_.m_backing->setActive(false);
}

void GameTutorialOverlay::RulesText() {
  playClick();
  if (const runtime::Object* other = app().find("RulesTextContainer")) other->get<GameTutorialOverlay>()->OpenOverlay();
}

void GameTutorialOverlay::StartTutorial(const char* link) {
  start(leave());
  if (auto* screen = app().findComponent<CharacterSelectScene>()) screen->PlayFilm(link);
}
