#include "presentation/popups.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "match/model/match.h"
#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "runtime/model.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using runtime::App;
using runtime::seconds;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

// Heights at which a popup waits, stands and leaves.
struct Heights {
  float start, shown, hidden;
};
constexpr Heights kMessage{240, -240, 240}, kForm{180, -180, 1250};
constexpr float kLow = -600;

// --- Mail addresses, in plain letters whatever the system's language
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isWordCharacter(char c) { return isLetter(c) || isDigit(c) || c == '_' || c == '-'; }

std::vector<std::string> partsOf(const std::string& text) {
  std::vector<std::string> parts{""};
  for (char c : text)
    if (c == '.')
      parts.emplace_back();
    else
      parts.back() += c;
  return parts;
}

}  // namespace

void GenericPopupMessage::begin() {
  object().get<runtime::Box>()->setAnchored({0, isDebugLog ? kForm.start : kMessage.start});
  if (auto* group = object().get<runtime::CanvasGroup>()) group->opacity = 1;
}

void GenericPopupMessage::Enable(std::string txt, bool comedownmore) {
  if (runtime::Object* label = object().child(1))
    if (auto* text = label->getInChildren<runtime::Text>()) text->text = std::move(txt);
  const float shown = comedownmore ? kLow : isDebugLog ? kForm.shown : kMessage.shown;
  tween::anchoredY(object(), shown, 1).curve(ease::outBack);
}

void GenericPopupMessage::Disable() {
  if (_disabled) return;
  _disabled = true;
  playClick();
  start(leave());
  if (const runtime::Object* report = app().find("SendEmail"))
    if (auto* button = report->get<runtime::Button>()) button->interactable = true;
}

runtime::Sequence GenericPopupMessage::leave() {
  if (isNoInternetPopup) {
    tween::opacity(object(), 0, 0.25);
    co_await seconds(0.25);
  } else {
    tween::anchoredY(object(), isDebugLog ? kForm.hidden : kMessage.hidden, 1).curve(ease::inBack);
    co_await seconds(1);
  }
  object().destroy();
}

void GenericPopupMessage::SendEmail() {
  playClick();
  if (Message && Email && isMailAddress(Email->value())) send(Message->value(), Email->value());
}

bool isMailAddress(const std::string& text) {
  const std::size_t at = text.find('@');
  if (at == std::string::npos) return false;
  const auto name = partsOf(text.substr(0, at)), host = partsOf(text.substr(at + 1));
  const auto isWord = [](const std::string& part) {
    return !part.empty() && std::ranges::all_of(part, isWordCharacter);
  };
  if (!std::ranges::all_of(name, isWord) || !std::ranges::all_of(host, isWord)) return false;
  if (name.size() == 1 && name[0].size() == 1 && !isLetter(name[0][0])) return false;

  const auto isByte = [](const std::string& part) {
    return part.size() <= 3 && std::ranges::all_of(part, isDigit) && std::stoi(part) <= 255;
  };
  if (host.size() == 4 && std::ranges::all_of(host, isByte)) return true;
  const std::string& country = host.back();
  return host.size() >= 2 && country.size() >= 2 && country.size() <= 4 && std::ranges::all_of(country, isLetter) &&
         std::all_of(host.begin(), host.end() - 1,
                     [](const std::string& part) { return part.size() >= 2 && isLetter(part[0]); });
}

GenericPopupMessage* GenericPopupMessage::shown() {
  const runtime::Object* popup = App::current().find("PopupMessagePrefab(Clone)");
  return popup ? popup->get<GenericPopupMessage>() : nullptr;
}

// --- On the board

void PawnAnimationController::CreateGenericPopupMessage(std::string message, bool comedownmore, bool reset,
                                                        std::string resetmessage) {
  message = runtime::upper(std::move(message));
  runtime::Object& made = App::current().createFrom("PopupMessagePrefab", App::current().find("Canvas"));
  auto& popup = *made.get<GenericPopupMessage>();
  if (reset) {
    // Its button undoes the turn instead; nothing else can dismiss it.
    popup._disabled = true;
    auto& pressed = made.child("Button")->get<runtime::Button>()->pressed;
    pressed.removeAll();
    pressed.add(&popup, [resetmessage] { InvokeReset(resetmessage); });
    if (runtime::Object* caption = made.child("Button/Text"))
      caption->get<runtime::Text>()->text = runtime::localized("UNDO", "ANNULLA");
  }
  made.setLocalScale(1);
  popup.Enable(std::move(message), comedownmore);
}

void PawnAnimationController::InvokeReset(std::string resetmessage) {
  Match* match = Match::current();
  if (!match || match->stepUnderWay()) return;  // it can be pressed again
  if (auto* popup = GenericPopupMessage::shown()) {
    popup->_disabled = false;
    popup->Disable();
  }
  match->Logger(resetmessage);
  match->ResetGame();
}

void PawnAnimationController::PlayNoMovesNotification(Object pawn, std::string reason) {
  App& app = App::current();
  runtime::Object& banner = app.createFrom("NoMovesNotification", app.find("Canvas"));
  banner.get<NoMovesNotification>()->Init(pawn->position() + Vec3{0, 2.4f, 0}, runtime::upper(std::move(reason)));
}

void NoMovesNotification::Init(runtime::Vec3 worldPosition, std::string reason) {
  if (_init) return;
  _init = true;
  _worldPosition = worldPosition;
  m_Why->object().setActive(!reason.empty());
  m_Why->object().getInChildren<runtime::Text>()->text = std::move(reason);
  object().setLocalScale(0);
  start(popUp());
}

runtime::Sequence NoMovesNotification::popUp() {
  tween::scale(object(), 1, 1).curve(ease::outElastic);
  co_await seconds(2);
  tween::scale(object(), 0, 1).curve(ease::inElastic);
  co_await seconds(1);
  object().destroy();
}

void NoMovesNotification::frameStep() {
  const runtime::Camera* camera = app().mainCamera();
  if (!_init || !camera) return;
  // Clear of the worker's head, and inside the picture over the far corner.
  constexpr float kRoom = 50;
  const float below = m_Why->object().activeSelf() ? 65 : 0;
  const runtime::Vec2 place = camera->toScreen(_worldPosition);
  object().setPosition({place.x, std::min(place.y + below, app().screenHeight() - 2 * kRoom) + kRoom, 0});
}

runtime::Sequence GenericUINotification::Animate() {
  object().setLocalScale(0);
  tween::scale(object(), 2, 1).curve(ease::outElastic);
  co_await seconds(1.5);
  tween::scale(object(), 0, 0.25).curve(ease::outQuad);
  co_await seconds(0.25);
  object().destroy();
}
