#include "presentation/popups.h"

#include <algorithm>
#include <utility>

#include "match/model/match.h"
#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "runtime/input.h"
#include "runtime/model.h"
#include "runtime/transfer.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using runtime::App;
using runtime::realSeconds;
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
  if (onlyUndoCloses || std::exchange(_leaves, true)) return;
  playClick();
  start(leave());
  if (!isDebugLog) return;
  if (const runtime::Object* report = app().find("SendEmail"))
    if (auto* button = report->get<runtime::Button>()) button->interactable = true;
}

runtime::Sequence GenericPopupMessage::leave() {
  if (isNoInternetPopup) {
    constexpr double kFade = 0.25;
    object().get<runtime::CanvasGroup>()->takesTaps = false;  // what lies below can be pressed at once
    app().input().lastTapTakes(kFade);
    tween::opacity(object(), 0, kFade).realTime();
    co_await realSeconds(kFade);
  } else {
    constexpr double kSlide = 0.4;
    tween::cancel(object());  // it may still come
    tween::anchoredY(object(), isDebugLog ? kForm.hidden : kMessage.hidden, kSlide).curve(ease::inBack).realTime();
    co_await realSeconds(kSlide);
  }
  object().destroy();
}

void GenericPopupMessage::SendEmail() {
  playClick();
  if (!Message || !Email) return;
  const std::string address(runtime::trimmed(Email->value()));
  if (canBeAnswered(address)) return send(Message->value(), address);
  if (runtime::Object* label = object().child(1))
    if (auto* text = label->getInChildren<runtime::Text>()) text->text = runtime::say("Where can we answer you?");
  runtime::Object& field = Email->object();
  tween::cancel(field);
  field.setLocalAngles({});
  tween::rotateZ(field, 3, 0.4).curve(ease::shake).then([&field] { field.setLocalAngles({}); });
}

bool canBeAnswered(std::string_view address) {
  const std::string_view host = address.substr(std::min(address.find('@'), address.size()));
  return runtime::isMailAddress(address) && host.find('.', 2) != host.npos && !host.ends_with('.');
}

GenericPopupMessage* GenericPopupMessage::shown() {
  const runtime::Object* popup = App::current().find("PopupMessagePrefab(Clone)");
  return popup ? popup->get<GenericPopupMessage>() : nullptr;
}

void GenericPopupMessage::removeAll() {
  for (const GenericPopupMessage* popup : App::current().allComponents<GenericPopupMessage>())
    if (!popup->isDebugLog) popup->object().destroy();
}

// --- On the board

void PawnAnimationController::CreateGenericPopupMessage(std::string message, bool comedownmore, bool reset,
                                                        std::string resetmessage) {
  message = runtime::upper(std::move(message));
  runtime::Object& made = App::current().createFrom("BoardMessagePrefab", App::current().find("Canvas"));
  made.setName("PopupMessagePrefab(Clone)");  // a message like any other
  auto& popup = *made.get<GenericPopupMessage>();
  if (reset) {
    // Its button undoes the turn instead; nothing else can dismiss it.
    popup.onlyUndoCloses = true;
    auto& pressed = made.child("Button")->get<runtime::Button>()->pressed;
    pressed.removeAll();
    pressed.add(&popup, [resetmessage] { InvokeReset(resetmessage); });
    if (runtime::Object* caption = made.child("Button/Text"))
      caption->get<runtime::Text>()->text = runtime::say("UNDO");
  }
  made.setLocalScale(1);
  popup.Enable(std::move(message), comedownmore);

  // Long words need a higher card.
  auto &card = *made.child("Panel")->get<runtime::Box>(), &lines = *made.child("Message")->get<runtime::Box>();
  const float more = made.child("Message")->get<runtime::Text>()->extent().y - lines.size.y;
  if (more > 0) card.size.y += more, lines.size.y += more;
}

void PawnAnimationController::InvokeReset(std::string resetmessage) {
  Match* match = Match::current();
  if (!match || match->stepUnderWay()) return;  // it can be pressed again
  if (auto* popup = GenericPopupMessage::shown()) {
    popup->onlyUndoCloses = false;
    popup->Disable();
  }
  match->Logger(resetmessage);
  match->ResetGame();
}

namespace {
runtime::Object& showBanner(runtime::Vec3 point, std::string reason) {
  App& app = App::current();
  runtime::Object& banner = app.createFrom("NoMovesNotification", app.find("Canvas"));
  banner.get<NoMovesNotification>()->Init(point, runtime::upper(std::move(reason)));
  return banner;
}
}  // namespace

void PawnAnimationController::PlayNoMovesNotification(Object pawn, std::string reason) {
  showBanner(pawn->position() + Vec3{0, 2.4f, 0}, std::move(reason));
}

void PawnAnimationController::TellWhyNot(Vec3 point, std::string reason) {
  runtime::Object& banner = showBanner(point, std::move(reason));
  for (const char* title : {"Plate", "Text"}) banner.child(title)->setActive(false);
}

void PawnAnimationController::NodWithPrompt() {
  runtime::Object* prompt = App::current().find("Prompt");
  if (!prompt) return;
  tween::scale(*prompt, 1.12f, 0.12).curve(ease::outQuad);
  tween::scale(*prompt, 1, 0.25).curve(ease::inOutQuad).delay(0.12);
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
