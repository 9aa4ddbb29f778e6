#include "app/online/private_match_menu.h"

#include <algorithm>

#include "app/online/connection.h"
#include "app/online/online_menu.h"
#include "app/shell/sliding_card.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "presentation/sounds.h"
#include "runtime/tween.h"

using runtime::seconds;
using runtime::Sequence;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {
constexpr float kHidden = 2900;
constexpr double kSlide = 0.75;
}  // namespace

void PrivateMatchMenu::onShown() {
  p.m_btnBack->pressed.add(this, [this] { Disable(); });
  p.m_btnCreateMatch->pressed.add(this, [this] { CreateMatchPressed(); });
  p.m_btnJoinMatch->pressed.add(this, [this] { JoinMatchPressed(); });
  p.m_codeDoesntExistPanelBtn->pressed.add(this, [this] { CodeDoesntExistPressed(); });
  p.m_inputJoin->changed.add(this, [this](const std::string&) { cleanCode(); });
}

void PrivateMatchMenu::onHidden() {
  for (const auto& button : {p.m_btnBack, p.m_btnCreateMatch, p.m_btnJoinMatch, p.m_codeDoesntExistPanelBtn})
    if (button) button->pressed.remove(this);
  if (p.m_inputJoin) p.m_inputJoin->changed.remove(this);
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
  p.m_onlineMenu->Enable(false);
}

// --- The code

std::string PrivateMatchMenu::RoomCode(runtime::App& app) {
  std::string code;
  for (int digit = 0; digit < 6; ++digit) code += char('0' + app.chance(10));
  return code;
}

// Blanks around it and a sign are let through: the waiting room then says that there is no such match.
bool PrivateMatchMenu::isCode(const std::string& typed) {
  std::string_view number = typed;
  while (number.starts_with(' ')) number.remove_prefix(1);
  while (number.ends_with(' ')) number.remove_suffix(1);
  if (number.starts_with('-') || number.starts_with('+')) number.remove_prefix(1);
  return typed.size() == 6 && !number.empty() &&
         std::ranges::all_of(number, [](char c) { return c >= '0' && c <= '9'; });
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
    start(EnableCodeDoesntExistPanel());
}

// Only the digits of what is typed or pasted, "Code: 123 456" too.
void PrivateMatchMenu::cleanCode() {
  constexpr std::size_t kDigits = 6;
  std::string code = p.m_inputJoin->value();
  std::erase_if(code, [](char c) { return c < '0' || c > '9'; });
  p.m_inputJoin->setWithoutNotify(code.substr(0, kDigits));
}

// --- The panel above this one

Sequence PrivateMatchMenu::EnableCodeDoesntExistPanel() {
  p.m_codeDoesntExistPanelBtn->interactable = false;
  p.m_codeDoesntExistPanel->takesTaps = true;
  tween::opacity(p.m_codeDoesntExistPanel->object(), 1, 0.25);
  runtime::Object& box = *p.m_codeDoesntExistPanel->object().child(std::size_t(1));
  box.setLocalScale(0);
  tween::scale(box, 2, 0.5).curve(ease::outBack);
  co_await seconds(0.5);
  p.m_codeDoesntExistPanelBtn->interactable = true;
}

// The field with the wrong code, below, can be tapped at once.
void PrivateMatchMenu::CodeDoesntExistPressed() {
  playClick();
  p.m_codeDoesntExistPanelBtn->interactable = false;
  p.m_codeDoesntExistPanel->takesTaps = false;
  tween::opacity(p.m_codeDoesntExistPanel->object(), 0, 0.25);
  tween::scale(*p.m_codeDoesntExistPanel->object().child(std::size_t(1)), 0, 0.5).curve(ease::inBack);
}
