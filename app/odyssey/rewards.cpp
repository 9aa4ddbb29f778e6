#include "app/odyssey/rewards.h"

#include <algorithm>
#include <cmath>

#include "app/odyssey/words.h"
#include "match/catalogue/gods_list.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/hue.h"
#include "runtime/input.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

// --- What a match earns

void OdysseyRewardPopup::Init(MessageType type, const std::string& godOrText) {
  std::string god = "<size=140><color=#FFCC00>" + godOrText + "</color></size>";
  for (std::size_t at = 0; (at = god.find(' ', at)) != god.npos;) god.replace(at, 1, "\u00A0");  // all on one line
  std::string words;
  if (type == Route) words = say("WIN THIS CHALLENGE TO UNLOCK NEW ROUTES ON THE MAP!");
  if (type == God) words = say("WIN THIS CHALLENGE TO UNLOCK {}!", {god});
  if (type == Trophy)
    words = godOrText.ends_with('S') ? say("WIN THIS CHALLENGE TO EARN {}' TROPHY!", {god})
                                     : say("WIN THIS CHALLENGE TO EARN {}'S TROPHY!", {god});
  if (type == Free) {  // sentences
    words = godOrText;
    message->largest = 56;
  }
  if (!words.empty()) message->text = words;
  object().get<CanvasGroup>()->opacity = 0;
  tween::opacity(object(), 1, 0.25);
}

void OdysseyRewardPopup::ContinuePressed() {
  if (_finished) return;
  _finished = true;
  playClick();
  start(leave());
}

Sequence OdysseyRewardPopup::leave() {
  object().get<CanvasGroup>()->takesTaps = false;
  tween::opacity(object(), 0, 0.25);
  co_await seconds(0.25);
  object().destroy();
}

// --- A trophy

Sequence OdysseyTrophyVictory::Animate(Ref<const Object> island) {
  Object &trophy = p.m_TrophyImage->object(), &glow = p.m_Glow->object();
  p.m_BG->opacity = p.m_Glow->opacity = 0;
  trophy.setLocalScale(0);
  tween::opacity(p.m_BG->object(), 0.5f, 0.5);
  co_await seconds(0.5);
  tween::scale(trophy, 2, 1).curve(ease::outBack);
  tween::opacity(glow, 1, 1);
  tween::rotateZ(glow, -40, 3);
  co_await seconds(2);
  for (Object* flying : {&trophy, &glow}) tween::move(*flying, island->position(), 0.75).curve(ease::inOutQuad);
  tween::scale(trophy, 0, 1).curve(ease::inBack);
  tween::opacity(glow, 0, 1);
  tween::opacity(p.m_BG->object(), 0, 0.5).delay(0.5);
  co_await seconds(1);
  object().destroy();
}

void OdysseyTrophyVictory::frameStep() {
  if (std::ranges::count(app().input().touches(), Touch::kBegan, &Touch::phase) > 0) object().destroy();
}

// --- A god

void GodUnlockPopup::Init(::God god) {
  p.title->text = p.titleShadow->text = entryOf(god).ishero ? say("HERO\nUNLOCKED!") : say("GOD\nUNLOCKED!");
  p.name->text = nameOfGod(god);
  p.portrait->show("Tile " + namesOf(god).list);
  p.backing->opacity = 0;
  p.close->interactable = false;
  p.container->setLocalScale(0);
  p.portrait->object().setLocalScale(0);
  start(open());
}

Sequence GodUnlockPopup::open() {
  tween::opacity(p.backing->object(), 0.85f, 0.5).curve(ease::inOutQuad);
  co_await seconds(0.25);
  // On a very wide screen there is less room above and below.
  constexpr float kMargin = 40;
  const float room = object().get<Box>()->wholeSize().y - kMargin, high = p.container->get<Box>()->wholeSize().y;
  tween::scale(*p.container, std::min(1.f, room / high), 0.5).curve(ease::outBack);
  co_await seconds(0.5);
  tween::scale(p.portrait->object(), 1, 0.5).curve(ease::outBack);
  co_await seconds(0.5);
  for (const auto& each : p.particles) each->StartAnimation();
  p.close->interactable = true;
}

void GodUnlockPopup::ClosePressed() {
  if (closing_) return;
  closing_ = true;
  playClick();
  stopSequences();
  start(leave());
}

Sequence GodUnlockPopup::leave() {
  p.close->interactable = false;
  for (const auto& each : p.particles) each->StopAnimation();
  tween::scale(p.portrait->object(), 0, 0.5).curve(ease::inBack);
  co_await seconds(0.25);
  tween::scale(*p.container, 0, 0.5).curve(ease::inBack);
  co_await seconds(0.5);
  tween::opacity(p.backing->object(), 0, 0.25).curve(ease::inOutQuad);
  co_await seconds(0.25);
  object().destroy();
}

Sequence GodUnlockedParticles::burst() {
  for (;;) {
    for (int i = 0; i < 4; ++i) {
      for (int k = 0; k < 5; ++k) app().createFrom("GodUnlockedParticle", &object());
      co_await seconds(0.2);
    }
    co_await seconds(3);
  }
}

Sequence GodUnlockedParticle::fly() {
  App& a = app();
  const float far = a.random(500, 750), turn = (90 + a.random(-45, 45)) * kRadians, time = a.random(0.5f, 0.6f);
  object().get<Picture>()->tint = colorOf({a.random(0.04f, 0.14f), 0.5f, 1});  // copper to gold
  object().setLocalScale({a.random(0.1f, 0.25f), a.random(0.25f, 0.5f), 1});
  object().setLocalAngles({0, 0, a.random(0, 360)});
  tween::moveLocal(object(), {std::cos(turn) * far, std::sin(turn) * far, 0}, time).curve(ease::outQuad);
  co_await seconds(time);
  tween::y(object(), object().position().y - 125, 2).curve(ease::inQuad);
  tween::opacity(object(), 0, 2);
  co_await seconds(2);
  object().destroy();
}
