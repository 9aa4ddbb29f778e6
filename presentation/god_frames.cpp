#include "presentation/god_frames.h"

#include <utility>

#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/catalogue/texts.h"
#include "match/model/match.h"
#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using runtime::App;
using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

std::string whoIs(const Match& match, int player) {
  const Player& p = match.m_Players[std::size_t(player)];
  if (p.isCPUOriginal) return levelName(setting::seat(player).cpu());
  // What the match has done to the other one's rating only his own device knows. 0: he hasn't introduced himself yet.
  const bool known = p.ELO != 0 && (!match.GameEnd || player == match.OriginalLocalPlayerId);
  if (match.Multiplayer) return known ? p.PlayerName + " (" + std::to_string(p.ELO) + ")" : p.PlayerName;
  if (match.m_Players[std::size_t(Match::other(player))].isCPUOriginal) return runtime::say("YOU");
  return runtime::say("PLAYER {}", {std::to_string(player + 1)});
}

}  // namespace

GodFrameController* GodFrameController::of(int player) {
  const runtime::Object* frame = App::current().find("GodFrame" + std::to_string(player + 1) + "_Container");
  return frame ? frame->get<GodFrameController>() : nullptr;
}

void GodFrameController::showBoth(bool visible) {
  for (const int player : {0, 1}) {
    GodFrameController* frame = of(player);
    if (!frame) continue;
    if (visible) frame->UpdateGodFrame();
    frame->SetFrameVisibility(visible);
  }
}

void GodFrameController::begin() { UpdateGodFrame(); }

void GodFrameController::lateFrameStep() {
  const Match* match = Match::current();
  if (!match || !match->engineStarted() || match->m_Players.size() < 2) return;
  const bool plays = !match->GameEnd && (match->turnIsPassing() ? _plays : match->decider() == m_player);
  const bool here =
      !match->isRealComputer(m_player) && (!match->Multiplayer || m_player == match->OriginalLocalPlayerId);
  if (m_Who) {
    m_Who->text = plays && here ? runtime::say("YOUR TURN") : whoIs(*match, m_player);
    m_Who->tint = plays && here ? m_YourTurnColor : m_WhoColor;
  }
  if (std::exchange(_plays, plays) != plays && m_GodGlow) tween::opacity(m_GodGlow->object(), plays, 0.5);
}

void GodFrameController::UpdateGodFrame() {
  if (m_GodGlow) m_GodGlow->opacity = _plays;  // a new match has cut off its fading
  const CharacterSelectData* god = GodList().find(setting::seat(m_player == 0 ? 0 : 1).godName());
  if (!god) return;

  if (m_GodName) m_GodName->text = god->shownName();
  const std::string own = ".player" + std::to_string(m_player + 1);  // medals of his colour
  if (m_GodImage) m_GodImage->override = runtime::findSprite(god->godPodiumImage + own);
  if (m_GodPower) {
    m_GodPower->override = god->godPowerImage.empty() ? nullptr : runtime::findSprite(god->godPowerImage + own);
    m_GodPower->visible = m_GodPower->override != nullptr;
  }
}

void GodFrameController::SetFrameVisibility(bool isVisible) {
  if (auto* group = object().get<runtime::CanvasGroup>()) group->opacity = isVisible ? 1.f : 0.f;
}

void GodFrameController::StartGlowPower() {
  if (m_podiumPowerActiveGlow) tween::opacity(m_podiumPowerActiveGlow->object(), 1, 0.5);
}

void GodFrameController::StopGlowPower() {
  if (m_podiumPowerActiveGlow) tween::opacity(m_podiumPowerActiveGlow->object(), 0, 0.5);
}

void PawnAnimationController::StartGodFrameGlow(int player) {
  if (auto* frame = GodFrameController::of(player)) frame->StartGlowPower();
}

void PawnAnimationController::StopGodFrameGlow(int player) {
  if (auto* frame = GodFrameController::of(player)) frame->StopGlowPower();
}

void GodPowerIconController::SetGodIcon(int player, bool isnotused, bool isOn) {
  const runtime::Object* plate = App::current().find("GodPower" + std::to_string(player + 1));
  const auto* images = App::current().findComponent<GodPowerIconController>();
  if (!plate || !images) return;
  plate->get<runtime::CanvasGroup>()->opacity = isOn;
  plate->child("Star")->get<runtime::Picture>()->show(isnotused ? images->ActiveImage : images->InactiveImage);
  plate->child("PowerState")->get<runtime::Text>()->text =
      isnotused ? runtime::say("POWER\nREADY") : runtime::say("POWER\nUSED");
}

void GodPowerIconController::hideBoth() {
  for (const int player : {0, 1}) SetGodIcon(player, false, false);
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
