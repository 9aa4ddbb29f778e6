#include "app/online/online_menu.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "app/online/connection.h"
#include "app/online/private_match_menu.h"
#include "app/shell/glory_pips.h"
#include "app/shell/search_notice.h"
#include "match/catalogue/glory.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "presentation/popups.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/renderer.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using runtime::nextFrame;
using runtime::say;
using runtime::seconds;
using runtime::Sequence;
using runtime::until;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

constexpr float kPath = 10078.36f;  // from the shore to the stars

void closeMessage() {
  if (GenericPopupMessage* message = GenericPopupMessage::shown()) message->object().destroy();
}

}  // namespace

void OnlineMenu::onShown() {
  p.m_btnBack->pressed.add(this, [this] { Disable(); });
  p.m_btnFindMatch->pressed.add(this, [this] { FindMatchPressed(); });
  p.m_btnPrivateMatch->pressed.add(this, [this] { PrivateMatchPressed(); });
}

void OnlineMenu::onHidden() {
  for (const auto& button : {p.m_btnBack, p.m_btnFindMatch, p.m_btnPrivateMatch})
    if (button) button->pressed.remove(this);
}

void OnlineMenu::begin() {
  for (const auto& group : {p.m_bgCanvas, p.m_blackout, p.m_UIButtonElements}) {
    group->opacity = 0;
    group->takesTaps = false;
  }
  p.m_raycastBlocker->takesTaps = false;
  start(AnimateFindMatchButton());
  start(CreateSmokeCoroutine());
  start(CreateShineCoroutine());
}

void OnlineMenu::frameStep() {
  p.m_btnFindMatch->object().getInChildren<runtime::Text>()->text =
      setting::searchGoesOn() ? say("STOP SEARCH") : say("FIND MATCH");
  if (setting::connectionLost()) {
    setting::connectionLost = false;
    showMessage(app(), say("Your connection was lost. Please check it and try again."));
  }
  if (!setting::playerDisconnected()) return;
  setting::playerDisconnected = false;
  const std::string unheard = runtime::upper(setting::outOfReach());
  setting::outOfReach = "";
  if (unheard.empty())
    showMessage(app(),
                setting::onlineMatchWon() ? say("Your opponent has left. You win!") : say("Your opponent has left."));
  else
    showMessage(app(), setting::privateRoom() ? say("The connection to {} was lost.", {unheard})
                                              : say("The connection to {} was lost. Your rating stays.", {unheard}));
}

// --- Looking for an opponent

void OnlineMenu::FindMatchPressed() {
  if (setting::searchGoesOn()) {  // also without a connection: the search must end
    playClick();
    setting::stopServer = setting::Stop::StopIt;
    return;
  }
  if (!askForConnection(app())) return;
  playClick();
  closeMessage();
  setting::privateRoom = false;
  goTo(Screen::MultiplayerWaitingRoom);
}

void OnlineMenu::PrivateMatchPressed() {
  if (!askForConnection(app())) return;
  playClick();
  if (!askToStopSearch(app())) return;
  closeMessage();
  openPrivateMatch();
}

void OnlineMenu::openPrivateMatch() {
  tween::opacity(p.m_blackout->object(), 0.75f, 0.5);
  p.m_blackout->takesTaps = true;
  p.own->takesTaps = false;
  m_privateMatchMenu->Enable();
}

void OnlineMenu::privateMatchClosed() {
  p.m_blackout->takesTaps = false;
  p.own->takesTaps = true;
}

// --- Opening and closing

void OnlineMenu::Enable(bool instant) {
  p.m_raycastBlocker->takesTaps = false;
  open_ = true;
  start(CoroutineEnable(instant));
  const bool codeWasWrong = setting::privateRoom() && setting::privateRoomNotFound();
  if (instant && codeWasWrong) openPrivateMatch();  // there it can be mended
}

Sequence OnlineMenu::CoroutineEnable(bool instant) {
  p.own->takesTaps = p.m_bgCanvas->takesTaps = true;
  p.m_blackout->takesTaps = false;
  opened(true);
  start(AnimateScrollContent(instant));
  // The landscape is drawn little by little, and only for who looks. Until there is all of it the page is hardly there,
  // or, where it is open at once, in the dark.
  p.m_bgCanvas->opacity = instant ? 1 : 0.001f;
  p.m_blackout->opacity = instant;
  co_await runtime::untilDrawn(app(), 1);
  if (!p.m_blackout->takesTaps) tween::opacity(p.m_blackout->object(), 0, 0.3);  // no card lies on it
  if (!open_) co_return;                                                         // he has turned back
  tween::opacity(p.m_bgCanvas->object(), 1, 0.5);
  co_await nextFrame();
  start(TryShowGloryReward());
}

// The view climbs to where the player has come. He needn't wait for it.
Sequence OnlineMenu::AnimateScrollContent(bool instant) {
  const float reached = std::clamp(setting::onlineScrollPercent(), 0.f, 1.f);
  const double time = instant ? 0 : std::clamp(4.0 * double(reached), 2.0, 4.0);
  tween::anchoredY(p.m_scrollContent->object(), -kPath * reached, time).curve(ease::inOutQuad);
  start(EnableUIButtonElements(instant ? 0 : 0.5));
  co_return;
}

Sequence OnlineMenu::EnableUIButtonElements(double time) {
  tween::opacity(p.m_UIButtonElements->object(), 1, time);
  co_await seconds(time);
  p.m_UIButtonElements->takesTaps = true;
}

void OnlineMenu::Disable() {
  if (!std::exchange(open_, false)) return;  // a second tap while it fades
  p.m_raycastBlocker->takesTaps = true;
  playClick();
  if (GenericPopupMessage* message = GenericPopupMessage::shown()) message->Disable();
  start(CoroutineDisable());
  opened(false);
}

Sequence OnlineMenu::CoroutineDisable() {
  tween::opacity(p.m_bgCanvas->object(), 0, 0.5);
  co_await seconds(0.5);
  p.m_bgCanvas->takesTaps = false;
}

// --- What the last match has earned

Sequence OnlineMenu::TryShowGloryReward() {
  co_await until([] { return !GenericPopupMessage::shown(); });  // how the match has ended is read first
  constexpr int kForVictory = 6, kForDefeat = 3;
  int glory = 0;
  if (setting::onlineMatchWon()) {
    setting::onlineMatchWon = false;
    glory = kForVictory;
  } else if (setting::onlineMatchLost()) {
    setting::onlineMatchLost = false;
    glory = kForDefeat;
  }
  glory = std::min(glory, kFullGlory - setting::gloryPoints());  // more isn't added
  if (glory > 0)
    app()
        .createFrom("OnlineGloryRewardMessagePrefab", app().find("Canvas"))
        .get<OnlineGloryRewardMessagePopup>()
        ->Init(glory);
}

// --- Little things that move

Sequence OnlineMenu::AnimateFindMatchButton() {
  for (;;) {
    tween::scale(p.m_btnFindMatch->object(), 2.0375f, 0.75).curve(ease::inOutQuad);
    co_await seconds(0.85);
    tween::scale(p.m_btnFindMatch->object(), 2, 0.75).curve(ease::inOutQuad);
    co_await seconds(1.25);
  }
}

// Unseen they would only cost time.
Sequence OnlineMenu::CreateSmokeCoroutine() {
  for (;;) {
    if (open_) app().createFrom("PandoraBoxSmokePrefab", &p.m_btnPrivateMatch->object());
    co_await seconds(0.1);
  }
}

Sequence OnlineMenu::CreateShineCoroutine() {
  for (;;) {
    if (open_) app().createFrom("ELOShinePrefab", &*p.m_ELOIcon);
    co_await seconds(double(app().random(0.1f, 1)));
  }
}

// --- The rating

namespace {
const runtime::PerApp<std::optional<int>> shownRating;
}

void ELODisplay::begin() {
  const int rating = setting::onlineRating();
  show(rating, rating - shownRating->value_or(rating));
}

// What arrives from the account's other device while one looks has come from no match here.
void ELODisplay::frameStep() {
  if (const int rating = setting::onlineRating(); rating != shownRating.get()) show(rating, 0);
}

void ELODisplay::show(int rating, int change) {
  shownRating = rating;
  ELOUIText->text = std::to_string(rating);
  change_->text = change == 0 ? "" : (change > 0 ? "+" : "\u2212") + std::to_string(std::abs(change));
}

Sequence ELOShineEffect::shine() {
  const float aside = app().random(-75, 75), up = app().random(-130, 130), size = app().random(0.025f, 0.065f);
  object().setLocalAngles({0, 0, app().random(0, 360)});
  object().setLocalScale(0);
  object().get<runtime::CanvasGroup>()->opacity = app().random(0, 1);
  object().setLocalPosition(object().localPosition() + runtime::Vec3{aside + 65, up - 30, 0});
  for (const float full : {1.f, 0.f}) {
    tween::scale(object(), size * full, 0.25);
    tween::opacity(object(), full, 0.25);
    co_await seconds(0.25);
  }
  object().destroy();
}
