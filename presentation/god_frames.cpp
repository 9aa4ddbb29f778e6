#include "presentation/god_frames.h"

#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/model/match.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using runtime::App;
using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

constexpr float kGlowHidden = -500, kGlowShown = 0;

// "Achilles (1200)": how players are called online.
std::string calling(const Player& player) { return player.PlayerName + " (" + std::to_string(player.ELO) + ")"; }

}  // namespace

GodFrameController* GodFrameController::of(int player) {
  const runtime::Object* frame = App::current().find("GodFrame" + std::to_string(player + 1) + "_Container");
  return frame ? frame->get<GodFrameController>() : nullptr;
}

void GodFrameController::begin() {
  showGlow(false, 0);
  const Match* match = Match::current();
  if (match && match->m_Players.size() >= 2)
    UpdateGodFrame(match->Multiplayer, calling(match->m_Players[0]), calling(match->m_Players[1]));
  else
    UpdateGodFrame(false, "", "");
  _started = true;
}

void GodFrameController::UpdateGodFrame(bool isonline, std::string p1name, std::string p2name) {
  const CharacterSelectRecord& gods = GodList();
  const int index = gods.getID(setting::seat(m_player == 0 ? 0 : 1).godName());
  if (index == -1) return;
  const CharacterSelectData& god = gods.data[std::size_t(index)];

  const std::string name = runtime::localized(god.nameENG, god.nameITA);
  if (m_GodName) m_GodName->text = isonline ? name + "\n" + (m_player == 0 ? p1name : p2name) + "\n" : name;
  if (m_GodImage) m_GodImage->override = runtime::findSprite(god.godPodiumImage);
  if (m_GodPower) {
    m_GodPower->override = god.godPowerImage.empty() ? nullptr : runtime::findSprite(god.godPowerImage);
    m_GodPower->visible = m_GodPower->override != nullptr;
  }
}

void GodFrameController::SetFrameVisibility(bool isVisible) {
  if (auto* group = object().get<runtime::CanvasGroup>()) group->opacity = isVisible ? 1.f : 0.f;
}

void GodFrameController::SetGodActionText(std::string text) {
  if (m_GodActionDescription) m_GodActionDescription->text = runtime::upper(std::move(text));
}

// The strip rises and the name comes in, or both go.
void GodFrameController::showGlow(bool on, double duration) {
  if (m_GodGlow) tween::anchoredY(m_GodGlow->object(), on ? kGlowShown : kGlowHidden, duration).curve(ease::inOutQuad);
  if (m_GodNameContainer) tween::opacity(m_GodNameContainer->object(), on ? 1 : 0, duration);
}

void GodFrameController::StartGlow() {
  if (glowStarted) return;
  glowStarted = true;
  showGlow(true, 0.5);
}

void GodFrameController::StopGlow() {
  if (!glowStarted) return;
  glowStarted = false;
  showGlow(false, _started ? 0.5 : 0);
}

void GodFrameController::StartGlowPower() {
  if (m_podiumPowerActiveGlow) tween::opacity(m_podiumPowerActiveGlow->object(), 1, 0.5);
}

void GodFrameController::StopGlowPower() {
  if (m_podiumPowerActiveGlow) tween::opacity(m_podiumPowerActiveGlow->object(), 0, 0.5);
}

void GodPowerIconController::SetGodIcon(int player, bool isnotused, bool isOn) {
  const runtime::Object* icon = App::current().find("GodPower" + std::to_string(player + 1));
  auto* picture = icon ? icon->get<runtime::Picture>() : nullptr;
  const auto* images = App::current().findComponent<GodPowerIconController>();
  if (!picture) return;
  picture->visible = isOn;
  if (images) picture->sprite = runtime::findSprite(isnotused ? images->ActiveImage : images->InactiveImage);
}

void LocalPassMessage::PassDevice(int currentPlayer) {
  stopSequences();
  if (setting::tutorialMode()) return;
  if (currentPlayer == 0 || currentPlayer == 1) start(sweep(currentPlayer == 1 ? 1400.f : -1400.f));
}

runtime::Sequence LocalPassMessage::sweep(float from) {
  object().get<runtime::Box>()->setAnchored({from, 0});
  co_await seconds(0.1);
  if (const Match* match = Match::current(); match && match->GameEnd) co_return;  // the other one can't move
  tween::anchoredX(object(), 0, 0.3).curve(ease::inOutQuad);
  co_await seconds(1);
  tween::anchoredX(object(), -from, 0.3).curve(ease::inOutQuad);
}
