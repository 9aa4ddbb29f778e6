#include "app/online/waiting_room.h"

#include <array>

#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using runtime::say;

namespace {
bool nobodyHasThisCode() {
  return setting::privateRoom() && setting::privateRoomRole() != setting::Role::Server &&
         setting::privateRoomNotFound();
}
}  // namespace

void MultiplayerWaitingRoom::begin() {
  p.m_btnCancel->pressed.add(this, [this] { CancelPressed(); });
  p.m_btnContinueSearch->pressed.add(this, [this] { ContinuePressed(); });
  p.m_btnContinueSearch->object().setActive(false);
  _shownNoConnectionMessage = setting::privateRoom();
  p.m_noConnectionMessage->opacity = 0;
  p.m_noConnectionMessage->takesTaps = false;
}

void MultiplayerWaitingRoom::frameStep() {
  if (!setting::privateRoom() && setting::multiplayerLobby() == setting::LobbySide::Player1 &&
      app().find("Player(Clone)"))
    offerToContinue();
  if (p.hourglass) p.hourglass->setActive(!nobodyHasThisCode());
  p.m_noConnectionMessage->object().setActive(!app().find("ConnectionNotice(Clone)"));  // which knows more
  constexpr float kLong = 12;
  _elapsed += float(app().clock.frame);
  if (_shownNoConnectionMessage || _elapsed <= kLong) return;
  _shownNoConnectionMessage = true;
  runtime::tween::opacity(p.m_noConnectionMessage->object(), 1, 0.5);
  p.m_noConnectionMessage->takesTaps = true;
}

// CANCEL stands in the middle as long as it is alone, and makes room.
void MultiplayerWaitingRoom::offerToContinue() {
  runtime::Object& button = p.m_btnContinueSearch->object();
  if (button.activeSelf()) return;
  button.setActive(true);
  runtime::tween::anchoredX(p.m_btnCancel->object(), -button.get<runtime::Box>()->anchored().x, 0.3)
      .curve(runtime::ease::outQuad);
}

void MultiplayerWaitingRoom::CancelPressed() {
  _shownNoConnectionMessage = true;
  playClick();
  if (app().find("NetworkManager")) {
    setting::stopServer = setting::Stop::StopIt;
    return;
  }
  app().log("NetworkManager not present... Load ModeSelect Scene");
  goTo(Screen::ModeSelect);
}

void MultiplayerWaitingRoom::ContinuePressed() {
  _shownNoConnectionMessage = true;
  playClick();
  setting::searchGoesOn = true;
  app().log("NetworkManager continue... Load ModeSelect Scene");
  goTo(Screen::ModeSelect);
}

void MultiplayerWaitingRoom::EnterLobby(int player) {
  _shownNoConnectionMessage = true;
  setting::multiplayerLobby = player == 0 ? setting::LobbySide::Player1 : setting::LobbySide::Player2;
  goTo(Screen::MultiplayerLobby);
}

// --- The caption

void WaitingRoomText::begin() {
  if (setting::privateRoom()) invitationcode = setting::privateRoomCode();
  since_ = app().clock.time;
  frameStep();
}

std::string WaitingRoomText::words(const std::string& dots) const {
  if (!setting::privateRoom()) return say("Looking for an opponent") + dots;
  if (setting::privateRoomRole() == setting::Role::Server)
    return say("Invitation code: {}\nWait here.", {invitationcode});
  if (nobodyHasThisCode()) return say("Match not found: {}", {invitationcode});
  return say("Joining match: {}", {invitationcode}) + dots;
}

void WaitingRoomText::frameStep() {
  static constexpr std::array kDots{"...", "   ", ".  ", ".. "};
  const auto frame = std::size_t((app().clock.time - since_) / 0.5) % kDots.size();
  caption_->text = words(kDots[frame]);
}
