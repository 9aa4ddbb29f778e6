#include "app/online/private_match_menu.h"

#include <algorithm>

#include "app/online/connection.h"
#include "app/online/online_menu.h"
#include "app/shell/sliding_card.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/tween.h"

using runtime::Button;
using runtime::CanvasGroup;
using runtime::seconds;
using runtime::Sequence;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

constexpr float kHidden = 2900;
constexpr double kSlide = 0.75;
constexpr std::size_t kDigits = 6;  // of a code

// --- A panel above this one

Sequence open(CanvasGroup& panel, Button& closes) {
  closes.interactable = false;
  panel.takesTaps = true;
  tween::opacity(panel.object(), 1, 0.25);
  runtime::Object& box = *panel.object().child(std::size_t(1));
  box.setLocalScale(0);
  tween::scale(box, 2, 0.5).curve(ease::outBack);
  co_await seconds(0.5);
  closes.interactable = true;
}

// What lies below can be tapped at once: the field with the wrong code.
void close(CanvasGroup& panel, Button& closes) {
  closes.interactable = false;
  panel.takesTaps = false;
  tween::opacity(panel.object(), 0, 0.25);
  tween::scale(*panel.object().child(std::size_t(1)), 0, 0.5).curve(ease::inBack);
}

}  // namespace

void PrivateMatchMenu::onShown() {
  p.m_btnBack->pressed.add(this, [this] { Disable(); });
  p.m_btnCreateMatch->pressed.add(this, [this] { CreateMatchPressed(); });
  p.m_btnJoinMatch->pressed.add(this, [this] { JoinMatchPressed(); });
  p.m_codeDoesntExistPanelBtn->pressed.add(this, [this] { CodeDoesntExistPressed(); });
  p.m_btnCreateCancel->pressed.add(this, [this] { CreateMatchCancelPressed(); });
  p.m_inputJoin->changed.add(this, [this](const std::string&) { cleanCode(); });
  p.m_inputJoin->entered.add(this, [this](const std::string&) { JoinMatchPressed(); });
}

void PrivateMatchMenu::onHidden() {
  for (const auto& button :
       {p.m_btnBack, p.m_btnCreateMatch, p.m_btnJoinMatch, p.m_codeDoesntExistPanelBtn, p.m_btnCreateCancel})
    if (button) button->pressed.remove(this);
  if (p.m_inputJoin) p.m_inputJoin->changed.remove(this), p.m_inputJoin->entered.remove(this);
}

void PrivateMatchMenu::Enable() {
  if (_disableButtons) return;
  if (setting::privateRoomNotFound()) p.m_inputJoin->setWithoutNotify(setting::privateRoomCode());
  SlideIn(*object().get<runtime::CanvasGroup>());
}

void PrivateMatchMenu::Disable() {
  if (_disableButtons) return;
  playClick();
  start(CoroutineDisable());
}

Sequence PrivateMatchMenu::CoroutineDisable() {
  _disableButtons = true;
  SlideAway(*object().get<runtime::CanvasGroup>(), kHidden);
  tween::opacity(p.m_onlineMenu->parts().m_blackout->object(), 0, kSlide);
  co_await seconds(kSlide);
  _disableButtons = false;
  p.m_onlineMenu->privateMatchClosed();
}

// --- The code

std::string PrivateMatchMenu::RoomCode(runtime::App& app) {
  std::string code;
  while (code.size() < kDigits) code += char('0' + app.chance(10));
  return code;
}

bool PrivateMatchMenu::isCode(const std::string& typed) {
  return typed.size() == kDigits && std::ranges::all_of(typed, [](char c) { return c >= '0' && c <= '9'; });
}

void PrivateMatchMenu::search(bool host, const std::string& code) {
  setting::privateRoom = true;
  setting::privateRoomRole = host ? setting::Role::Server : setting::Role::Client;
  setting::privateRoomNotFound = false;
  for (const auto& seat : {setting::privateRoomRoleForPlayerOne, setting::privateRoomRoleForPlayerTwo})
    seat = setting::Drawn::None;
  setting::privateRoomCode = code;
  goTo(Screen::MultiplayerWaitingRoom);
}

void PrivateMatchMenu::CreateMatchPressed() {
  if (_disableButtons || !askForConnection(app())) return;
  playClick();
  const std::string code = RoomCode(app());
  search(true, code);
  app().clipboard.setText(code);
}

void PrivateMatchMenu::JoinMatchPressed() {
  if (_disableButtons || !askForConnection(app())) return;
  playClick();
  if (isCode(p.m_inputJoin->value()))
    search(false, p.m_inputJoin->value());
  else
    start(open(*p.m_codeDoesntExistPanel, *p.m_codeDoesntExistPanelBtn));
}

// Only the digits of what is typed or pasted, "Code: 123 456" too. Who types on has another code.
void PrivateMatchMenu::cleanCode() {
  std::string code = p.m_inputJoin->value();
  std::erase_if(code, [](char c) { return c < '0' || c > '9'; });
  if (code.size() > kDigits) code.erase(0, code.size() - kDigits);
  p.m_inputJoin->setWithoutNotify(code);
}

// --- The panels above this one

void PrivateMatchMenu::CodeDoesntExistPressed() {
  playClick();
  close(*p.m_codeDoesntExistPanel, *p.m_codeDoesntExistPanelBtn);
}

Sequence PrivateMatchMenu::EnableWaitingForJoinPanel(std::string randomCode) {
  p.m_joinCodeText->text = std::move(randomCode);
  return open(*p.m_privateCreatePanel, *p.m_btnCreateCancel);
}

void PrivateMatchMenu::CreateMatchCancelPressed() { close(*p.m_privateCreatePanel, *p.m_btnCreateCancel); }
