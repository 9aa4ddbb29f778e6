// Popups, end menus and badges of a match, as templates.
#include <string>

#include "app/shell/back_key.h"
#include "app/shell/confirm_popups.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/end_game_menus.h"
#include "presentation/popups.h"
#include "runtime/particles.h"
#include "runtime/tween.h"
#include "runtime/words.h"
#include "scenes/match_screen.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

void addMessagePopup(Object& o) {
  asWidget(o, {kTop, {0, 240}, {1100, 50}});
  o.add<CanvasGroup>();
  auto& popup = o.add<GenericPopupMessage>();
  picture(o, "Panel", {kCentre, {0, 0}, {1100, 300}}, "panel.gold");
  Text& words = text(o, "Message", {kCentre, {0, 50}, {980, 150}}, "", 36, color::kInk, Font::kTextBold);
  words.automaticSize = true;
  words.smallest = 22, words.largest = 36;
  button(o, "Button", {kCentre, {0, -84}, {300, 96}}, "OK", "button.main").pressed.add(&popup, [&popup] {
    popup.Disable();
  });
}

// Comes down from the upper edge. While a report is on its way, its picture is taken without it.
void addBugForm(Object& o) {
  asWidget(o, {kTop, {0, 180}, {1400, 260}});
  o.add<CanvasGroup>();
  auto& form = o.add<GenericPopupMessage>();
  form.isDebugLog = true;
  picture(o, "Panel", {kCentre, {0, 0}, {1400, 260}}, "panel.gold");
  Text& words = text(o, "Text", {kLeft, {450, 0}, {800, 216}}, "", 28, color::kInk, Font::kTextBold);
  words.vertical = 1;  // above the field, or in its place where no report can be sent
  words.align = Align::kLeft;
  TextField& message = textField(o, "Message", {kLeft, {450, -28}, {820, 164}}, "");
  message.severalLines = true;
  message.label->size = 26;
  message.label->object().get<Box>()->size = {780, 148};
  TextField& address = textField(o, "InputFieldEmail", {kRight, {-270, 54}, {480, 90}}, "E-MAIL");
  form.Message = message;
  form.Email = address;
  button(o, "Send", {kRight, {-392, -58}, {236, 92}}, "SEND", "button.main").pressed.add(&form, [&form] {
    form.SendEmail();
  });
  Button& close = button(o, "Close", {kRight, {-148, -58}, {236, 92}}, "CLOSE");
  close.pressed.add(&form, [&form] { form.Disable(); });
  close.object().add<WayBack>();
}

void addNoInternet(Object& o) {
  asWidget(o, {kCentre, {0, 0}, {900, 300}});
  o.add<CanvasGroup>();
  auto& popup = o.add<GenericPopupMessage>();
  popup.isNoInternetPopup = true;
  picture(o, "Panel", {kCentre, {0, 0}, {900, 300}}, "panel.gold");
  Text& words =
      text(o, "Message", {kCentre, {0, 50}, {800, 150}}, "NO INTERNET CONNECTION", 36, color::kInk, Font::kTextBold);
  words.automaticSize = true;
  words.smallest = 22, words.largest = 36;
  button(o, "Button", {kCentre, {0, -84}, {300, 96}}, "OK", "button.main").pressed.add(&popup, [&popup] {
    popup.Disable();
  });
}

void addNotice(Object& o, Vec2 size, float textSize) {
  asWidget(o, {kCentre, {0, 0}, size});
  picture(o, "Plate", {kCentre, {0, 0}, size}, "ribbon").takesTaps = false;
  text(o, "Text", {kCentre, {0, 0}, size - Vec2{30, 10}}, "NO MOVES", textSize, color::kMarble, Font::kTitle);
}

// What the tutorial says, between the hourglass and the player's frame.
void addTutorialWords(Object& o) {
  asWidget(o, {kBottomLeft, {235, 430}, {420, 240}});
  auto& group = o.add<CanvasGroup>();
  group.opacity = 0;
  group.takesTaps = false;
  Object& content = picture(o, "Content", {kCentre, {0, 0}, {420, 240}}, "panel.gold").object();
  Text& words = text(content, "UnlockText", {kCentre, {0, 0}, {360, 190}}, "", 38, color::kInk, Font::kTextBold);
  words.automaticSize = true;
  words.smallest = 20, words.largest = 38;
}

// A question with a button for each answer.
template <class Popup>
void addQuestion(Object& o, const char* question, const char* yes, void (Popup::*confirm)(), void (Popup::*cancel)()) {
  asWidget(o, {kCentre, {0, 0}, {900, 300}});
  o.add<CanvasGroup>();
  auto& popup = o.add<Popup>();
  Object& dim = picture(o, "Dim", {kCentre, {0, 0}, {4000, 4000}}, "dim").object();  // nothing else can be pressed
  dim.layer = "UI";
  picture(o, "Panel", {kCentre, {0, 0}, {900, 360}}, "panel.gold");
  text(o, "Text", {kCentre, {0, 74}, {800, 130}}, question, 44, color::kInk, Font::kTitle);
  button(o, "Confirm", {kCentre, {-200, -80}, {340, 110}}, yes, "button.main").pressed.add(&popup, [&popup, confirm] {
    (popup.*confirm)();
  });
  Button& no = button(o, "Cancel", {kCentre, {200, -80}, {340, 110}}, "CANCEL");
  no.pressed.add(&popup, [&popup, cancel] { (popup.*cancel)(); });
  no.object().add<WayBack>();
}

// --- The end of a match

GameEndMenu::Parts addEndMenu(Object& o, const char* title, bool withButtons) {
  asWidget(o, {kBottom, {0, 108}, {1060, 200}});
  auto& plate = o.add<Picture>();
  plate.show("panel");
  text(o, "Title", {kCentre, {0, 66}, {640, 56}}, title, 46, color::kInk, Font::kTitle);
  Text& reason = text(o, "Reason", {kCentre, {0, 26}, {1000, 38}}, "", 30, color::kInk, Font::kTextBold);
  reason.automaticSize = true;
  reason.smallest = 22, reason.largest = 30;
  constexpr Place kButton{kCentre, {0, -42}, {310, 90}};
  Ref<Button> again, swap;
  if (withButtons) {
    again = button(o, "Replay", kButton, "PLAY AGAIN", "button.main");
    swap = button(o, "SwapGods", kButton, "SWAP GODS");
  }
  Button& exit = button(o, "Exit", kButton, "EXIT");
  exit.object().add<WayBack>();
  return {.panel = plate, .reason = reason, .m_btnExit = exit, .m_btnReplay = again, .m_btnSwapGods = swap};
}

Object& addTrumpet(Object& panel, bool left) {
  const Place place{kCentre, {left ? -225.f : 225.f, 70}, {86, 52}};
  Object& trumpet = picture(panel, left ? "TrumpetLeft" : "TrumpetRight", place, "trumpet.gold").object();
  trumpet.get<Picture>()->takesTaps = false;
  if (left) trumpet.setLocalScale({-1, 1, 1});
  return trumpet;
}

void addVictory(Object& o, bool withButtons) {
  const GameEndMenu::Parts parts = addEndMenu(o, "VICTORY", withButtons);
  Object &left = addTrumpet(o, true), &right = addTrumpet(o, false);
  o.add<GameEndVictoryMenu>(parts, left, right);
}

void addDefeat(Object& o, const char* title, bool withButtons) {
  const GameEndMenu::Parts parts = addEndMenu(o, title, withButtons);
  Button& replayOdyssey = button(o, "ReplayOdyssey", {kCentre, {0, -42}, {310, 90}}, "PLAY AGAIN", "button.main");
  replayOdyssey.object().setFirstSibling();  // the others follow to its right
  o.add<GameEndDefeatMenu>(parts, replayOdyssey);
}

// Falls over the whole screen.
void addFall(Object& o, std::vector<Color> colours, float size, float speed) {
  asWidget(o, {kCentre, {0, 0}, {1920, 1080}}).stretch();
  Picture& fall = o.add<Picture>();
  fall.takesTaps = false;
  fall.visible = false;
  for (int i = 0; i < 70; ++i) {
    const float x = -940 + 1880 * std::fmod(float(i) * 0.618034f, 1.f);
    Picture& flake =
        picture(o, "Flake", {kTop, {x, 60}, {size, size * 0.6f}}, "flake", colours[std::size_t(i) % colours.size()]);
    flake.takesTaps = false;
    tween::anchoredY(flake.object(), -1560, speed * (1 + 0.5 * std::fmod(i * 0.37, 1.0))).delay(0.06 * i);
    tween::rotateZ(flake.object(), i % 2 ? 900.f : -900.f, speed * 1.4).delay(0.06 * i);
  }
}

// --- The badge that counts the coins of Morpheus

void addBadge(Object& o, int player) {
  o.setTag("Morpheus" + std::to_string(player) + "Indicator");
  asWidget(o, {player == 1 ? kBottomLeft : kBottomRight, {0, 0}, {110, 110}});
  auto& drop = o.add<Picture>();
  drop.show("coin");
  drop.takesTaps = false;
  text(o, "Number", {kCentre, {0, 0}, {160, 160}}, "0", 96, {}, Font::kTitle).object().setLocalScale(0.5f);
  Object& changes = widget(o, "Changes", {kCentre, {0, 0}, {110, 110}}).object();
  for (const char* way : {"Up", "Down"}) {
    auto& change = widget(changes, way, {kCentre, {0, 0}, {0, 0}}).object().add<ParticleSystem>();
    change.playWhenShown = change.removesItself = change.looping = false;
  }
}

}  // namespace

void addScreenTemplates(App& app) {
  app.addTemplate("PopupMessagePrefab", addMessagePopup);
  app.addTemplate("NoMovesNotification", [](Object& o) {
    addNotice(o, {300, 90}, 34);
    Picture& why = picture(o, "Why", {kCentre, {0, -78}, {560, 66}}, "ribbon");
    why.takesTaps = false;
    Text& words = text(why.object(), "Text", {kCentre, {0, 0}, {510, 58}}, "", 24, color::kMarble, Font::kTextBold);
    words.automaticSize = true;
    words.smallest = 16, words.largest = 24;
    o.add<NoMovesNotification>().m_Why = why;
  });
  app.addTemplate("GenericUINotification", [](Object& o) {
    addNotice(o, {260, 80}, 30);
    o.add<GenericUINotification>();
  });
  app.addTemplate("TutorialModePopup", addTutorialWords);
  app.addTemplate("QuitConfirmMessagePrefab", [](Object& o) {
    using Popup = QuitConfirmMessagePopup;
    addQuestion<Popup>(o, "LEAVE THE MATCH?", "LEAVE", &Popup::ConfirmQuit, &Popup::CancelQuit);
    const GameManager* gm = GameManager::current();
    if (gm && gm->Multiplayer && setting::privateRoom()) return;
    text(o, "Counts", {kCentre, {0, 10}, {800, 44}},
         gm && gm->Multiplayer ? localized("It counts as a defeat.", "Conta come sconfitta.")
                               : localized("It will not be kept.", "Non verrà salvata."),
         30, color::kSoftInk, Font::kTextBold);
  });
  app.addTemplate("RestartConfirmMessagePrefab", [](Object& o) {
    using Popup = RestartConfirmMessagePopup;
    addQuestion<Popup>(o, "RESTART THE MATCH?", "RESTART", &Popup::ConfirmRestart, &Popup::CancelRestart);
  });
  for (const bool withButtons : {true, false}) {
    const std::string end = withButtons ? "" : "NoButtons";
    app.addTemplate("GameEnd_VictoryPrefab" + end, [withButtons](Object& o) { addVictory(o, withButtons); });
    app.addTemplate("GameEnd_DefeatPrefab" + end, [withButtons](Object& o) { addDefeat(o, "DEFEAT", withButtons); });
    app.addTemplate("GameEnd_DrawPrefab" + end, [withButtons](Object& o) { addDefeat(o, "DRAW", withButtons); });
  }
  app.addTemplate("GameLogBugPrefab", addBugForm);
  app.addTemplate("NoInternetPopupPrefab", addNoInternet);
  app.addTemplate("VictoryParticleSystem", [](Object& o) {
    addFall(o, {color::kGold, color::kTerracotta, color::kPlayers[0], color::kPlayers[1], color::kMarble}, 26, 4);
  });
  for (int player : {1, 2})
    app.addTemplate("MorpheusIndicator" + std::to_string(player) + "Prefab",
                    [player](Object& o) { addBadge(o, player); });
}

}  // namespace scenes
