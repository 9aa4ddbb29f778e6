#include "app/shell/glory_pips.h"

#include <algorithm>
#include <utility>

#include "match/catalogue/glory.h"
#include "match/catalogue/settings.h"
#include "match/services/account.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/noise.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

constexpr double kFlight = 1.25, kNextPip = 0.125;

// From here to there, wandering this far aside.
Path wander(App& app, Vec3 from, Vec3 to, int points, float aside) {
  const auto chance = float(app.chance(100));
  std::vector<Vec3> way{from};
  for (int i = 0; i < points; ++i) {
    const float t = float(i) / float(points);
    way.push_back(mix(from, to, t) +
                  Vec3{aside * (noise(t + chance, 0) - 0.5f), aside * (noise(0, t + chance) - 0.5f), 0});
  }
  way.push_back(to);
  return Path(std::move(way));
}

}  // namespace

// --- One coin

void GloryAnimationPip::Animate(Path way, Pace pace, std::function<void()> landed) {
  tween::value(object(), 0, 1, kFlight, [this, way = std::move(way), pace](float t) {
    object().setPosition(pace == Pace::Even ? way.along(t) : way.at(t));
  });
  start(AnimateCoroutine(std::move(landed)));
}

Sequence GloryAnimationPip::AnimateCoroutine(std::function<void()> landed) {
  start(flash());
  co_await seconds(kFlight - 0.25);
  tween::opacity(object(), 0, 0.25);
  co_await seconds(0.25);
  landed();
  co_await flash();
  object().destroy();
}

Sequence GloryAnimationPip::flash() {
  Object& light = app().createFrom("GloryAnimationFlashPrefab", object().parent());
  light.setPosition(object().position());
  light.setLocalAngles({0, 0, app().random(0, 360)});
  light.setLocalScale(0);
  tween::scale(light, 1, 0.125);
  co_await seconds(0.125);
  tween::scale(light, 0, 0.25);
  co_await seconds(0.25);
  light.destroy();
}

// --- Earned

void OnlineGloryRewardMessagePopup::Init(int amountGlory) {
  _glory = std::clamp(amountGlory, 0, kFullGlory);
  const int before = setting::gloryPoints();
  EarnGlory(_glory);
  UnderWay = setting::gloryPoints() - before;
  if (Account::current().signedIn()) Account::current().saveProgress();
  const std::string number = "<size=200><color=#FFCC00>" + std::to_string(amountGlory) + "</color></size>";
  message->text = say("YOU EARNED {} GLORY!", {number});
  object().get<CanvasGroup>()->opacity = 0;
  tween::opacity(object(), 1, 0.75);
}

void OnlineGloryRewardMessagePopup::ContinuePressed() {
  if (_finished) return;
  _finished = true;
  playClick();
  start(FinishCoroutine());
}

// The words go first: one sees the meter behind them fill.
Sequence OnlineGloryRewardMessagePopup::FinishCoroutine() {
  for (Object* words : object().children()) {
    words->get<CanvasGroup>()->takesTaps = false;
    tween::opacity(*words, 0, 0.25);
  }
  co_await seconds(0.25);
  const Object* meter = app().find("GloryMeterBack");
  for (int i = 0; i < _glory && meter; ++i) {
    sendPip(meter->position());
    co_await seconds(kNextPip);
  }
  co_await seconds(1.75);
  object().destroy();
}

void OnlineGloryRewardMessagePopup::sendPip(Vec3 meter) {
  Object& pip = app().createFrom("GloryAnimationPipPrefab", &object());
  pip.setLocalScale(2);
  pip.setLocalPosition({app().random(-320, 320), 120 + app().random(-50, 50), 0});
  meter.x += app().random(-24, 16);
  pip.get<GloryAnimationPip>()->Animate(wander(app(), pip.position(), meter, 25, 15), GloryAnimationPip::Pace::Even,
                                        [] { UnderWay = std::max(UnderWay - 1, 0); });
}

// --- Spent

void OdysseyGloryAnimation::Init(const Object& target, int startPip, int numPips, const Object& pipPlaces) {
  if (std::exchange(_init, true)) return;
  playEffect("event:/SFX/Odyssey/Acievement");
  m_BG->opacity = 0;
  for (int i = startPip; i < startPip + numPips; ++i) {
    const Object* place = pipPlaces.child(std::size_t(i));
    if (!place) continue;
    Object& pip = app().createFrom("GloryAnimationPipPrefab", &object());
    pip.setPosition(place->position());
    _pips.emplace_back(pip.get<GloryAnimationPip>());
  }
  start(Animate(target.position()));
}

Sequence OdysseyGloryAnimation::Animate(Vec3 target) {
  tween::opacity(m_BG->object(), 0.5f, 0.5);
  co_await seconds(0.5);
  for (std::size_t i = 0; i < _pips.size(); ++i) {
    _pips[i]->Animate(wander(app(), _pips[i]->object().position(), target, 10, 150), GloryAnimationPip::Pace::Uneven,
                      [] {});
    co_await seconds(kNextPip);
  }
  co_await seconds(1.25);
  tween::opacity(m_BG->object(), 0, 0.5);
  co_await seconds(0.5);
  object().destroy();
}
