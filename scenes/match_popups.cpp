// Popups, end menus and badges of a match, as templates.
#include <string>

#include "app/shell/back_key.h"
#include "app/shell/confirm_popups.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/end_game_menus.h"
#include "match/services/leaving.h"
#include "presentation/popups.h"
#include "runtime/tween.h"
#include "runtime/words.h"
#include "scenes/match_screen.h"
#include "scenes/particle_presets.h"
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

// In a match: beside the hourglass, where no square lies behind it.
void addBoardMessage(Object& o) {
  asWidget(o, {kTop, {0, 240}, {1100, 50}});
  o.add<CanvasGroup>();
  auto& popup = o.add<GenericPopupMessage>();
  Box& card = *picture(o, "Panel", {kCentre, {0, 0}, {720, 116}}, "panel.gold").object().get<Box>();
  Text& words = text(o, "Message", {kCentre, {0, 0}, {512, 88}}, "", 27, color::kInk, Font::kTextBold);
  words.automaticSize = true;
  words.smallest = 22, words.largest = 27;
  Box& lines = *words.object().get<Box>();
  card.pivot = lines.pivot = {0.5f, 1};
  card.setAnchored({-355, 234}), lines.setAnchored({-439, 220});
  button(o, "Button", {kCentre, {-84, 176}, {150, 90}}, "OK", "button.main").pressed.add(&popup, [&popup] {
    popup.Disable();
  });
}

// Comes down from the upper edge, and stays above the board and the word UNDO: one can play on. While a report is on
// its way, its picture is taken without it.
void addBugForm(Object& o) {
  asWidget(o, {kTop, {0, 180}, {1430, 116}});
  o.add<CanvasGroup>();
  auto& form = o.add<GenericPopupMessage>();
  form.isDebugLog = true;
  picture(o, "Panel", {kCentre, {0, 0}, {1430, 116}}, "panel.gold");
  Text& words = text(o, "Text", {kLeft, {492, 37}, {940, 30}}, "", 24, color::kInk, Font::kTextBold);
  words.align = Align::kLeft;
  words.automaticSize = true;
  words.smallest = 18, words.largest = 24;
  TextField& message = textField(o, "Message", {kLeft, {326, -15}, {620, 74}}, "");
  message.severalLines = true;
  message.label->size = 24;
  message.label->object().get<Box>()->size = {590, 57};  // two lines
  TextField& address = textField(o, "InputFieldEmail", {kLeft, {808, -15}, {320, 74}}, "E-MAIL");
  address.label->size = 26;
  form.Message = message;
  form.Email = address;
  button(o, "Send", {kRight, {-340, 0}, {208, 92}}, Words("SEND"), "button.main").pressed.add(&form, [&form] {
    form.SendEmail();
  });
  Button& close = button(o, "Close", {kRight, {-122, 0}, {208, 92}}, Words("CLOSE"));
  close.pressed.add(&form, [&form] { form.Disable(); });
  close.object().add<WayBack>();
}

void addNoInternet(Object& o) {
  asWidget(o, {kCentre, {0, 0}, {900, 300}});
  o.add<CanvasGroup>();
  auto& popup = o.add<GenericPopupMessage>();
  popup.isNoInternetPopup = true;
  picture(o, "Dim", {kCentre, {0, 0}, {4000, 4000}}, "dim").object().setActive(false);  // where a screen must wait
  picture(o, "Panel", {kCentre, {0, 0}, {900, 300}}, "panel.gold");
  Text& words = text(o, "Message", {kCentre, {0, 50}, {800, 150}}, Words("NO INTERNET CONNECTION"), 36, color::kInk,
                     Font::kTextBold);
  words.automaticSize = true;
  words.smallest = 22, words.largest = 36;
  Button& close = button(o, "Button", {kCentre, {0, -84}, {300, 96}}, "OK", "button.main");
  close.pressed.add(&popup, [&popup] { popup.Disable(); });
  close.object().add<WayBack>();
}

void addNotice(Object& o, Vec2 size, float textSize) {
  asWidget(o, {kCentre, {0, 0}, size});
  picture(o, "Plate", {kCentre, {0, 0}, size}, "ribbon").takesTaps = false;
  text(o, "Text", {kCentre, {0, 0}, size - Vec2{30, 10}}, Words("NO MOVES"), textSize, color::kMarble, Font::kTitle);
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
void addQuestion(Object& o, const Label& question, const Label& yes, void (Popup::*confirm)(),
                 void (Popup::*cancel)()) {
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
  Button& no = button(o, "Cancel", {kCentre, {200, -80}, {340, 110}}, Words("CANCEL"));
  no.pressed.add(&popup, [&popup, cancel] { (popup.*cancel)(); });
  no.object().add<WayBack>();
}

// --- The end of a match

enum class Result { Victory, Defeat, Draw };

// The middle of what is written beside the winner's portrait, which stands on his own side of the screen.
float besidePortrait() {
  const GameManager* gm = GameManager::current();
  return gm && gm->winner() == 1 ? -90.f : 90.f;
}

// A little higher than its edge, the winner looks out of it.
GameEndMenu::Parts addEndMenu(Object& o, Result result, bool withButtons) {
  asWidget(o, {kBottom, {0, -200}, {1130, 200}});  // below the screen, until it is filled
  auto& plate = o.add<Picture>();
  plate.show("panel");
  const float middle = result == Result::Draw ? 0 : besidePortrait();
  Ref<Picture> winner;
  if (middle != 0) {
    const Place tile{middle > 0 ? kLeft : kRight, {middle > 0 ? 100.f : -100.f, 30}, {167, 240}};
    winner = picture(o, "Winner", tile, "");
    Picture& frame = picture(o, "WinnerFrame", tile, "frame_yellow");
    for (Picture* part : {winner.get(), &frame}) part->keepPixels = true, part->takesTaps = false;
  }
  const Words titles[] = {Words("VICTORY"), Words("DEFEAT"), Words("DRAW")};
  text(o, "Title", {kCentre, {middle, 66}, {640, 56}}, titles[int(result)], 46, color::kInk, Font::kTitle);
  Text& reason = text(o, "Reason", {kCentre, {middle, 24}, {912, 40}}, "", 32, color::kInk, Font::kTextBold);
  reason.automaticSize = true;
  reason.smallest = 22, reason.largest = 32;
  const Place place{kCentre, {middle, -42}, {292, 90}};  // where all buttons begin
  Ref<Button> again, swap;
  if (withButtons) {
    again = button(o, "Replay", place, Words("PLAY AGAIN"), "button.main");
    swap = button(o, "SwapGods", place, Words("SWAP GODS"));
  }
  Button& exit = button(o, "Exit", place, Words("EXIT"));
  exit.object().add<WayBack>();
  return {.panel = plate,
          .reason = reason,
          .m_btnExit = exit,
          .m_btnReplay = again,
          .m_btnSwapGods = swap,
          .winner = winner};
}

Object& addTrumpet(Object& panel, bool left) {
  const Place place{kCentre, {besidePortrait() + (left ? -225.f : 225.f), 70}, {86, 52}};
  Object& trumpet = picture(panel, left ? "TrumpetLeft" : "TrumpetRight", place, "trumpet").object();
  trumpet.get<Picture>()->takesTaps = false;
  if (left) trumpet.setLocalScale({-1, 1, 1});
  return trumpet;
}

void addVictory(Object& o, bool withButtons) {
  const GameEndMenu::Parts parts = addEndMenu(o, Result::Victory, withButtons);
  Object &left = addTrumpet(o, true), &right = addTrumpet(o, false);
  o.add<GameEndVictoryMenu>(parts, left, right);
}

void addDefeat(Object& o, Result result, bool withButtons) {
  const GameEndMenu::Parts parts = addEndMenu(o, result, withButtons);
  const Box& exit = *parts.m_btnExit->object().get<Box>();
  Button& replayOdyssey =
      button(o, "ReplayOdyssey", {kCentre, exit.anchored(), exit.size}, Words("PLAY AGAIN"), "button.main");
  replayOdyssey.object().setFirstSibling();  // the others follow to its right
  o.add<GameEndDefeatMenu>(parts, replayOdyssey);
}

// In the winner's colour and in gold. All of it hangs above the screen at the start, and comes down in ten seconds.
void addConfetti(Object& o) {
  asWidget(o, {kTop, {0, 0}, {0, 0}});
  const GameManager* gm = GameManager::current();
  const Color colours[] = {color::kGold, color::kPlayers[gm && gm->m_Players[1].isWinner], color::kMarble};
  constexpr float kHigh = 90;
  constexpr Vec3 kAreas[] = {{86, kHigh, 0}, {-86, kHigh, 0}, {86, -kHigh, 0}};  // all throw the same dice
  for (int i = 0; i < 3; ++i) {
    const preset::Style fall{.shape = preset::Style::kGlyph,
                             .source = preset::Style::kBox,
                             .glyph = "flake",
                             .burst = i < 2 ? 120 : 40,
                             .life = 16,
                             .size = 1.1f,
                             .endSize = 1.1f,
                             .speed = -16,
                             .spin = i % 2 ? 200.f : -240.f,
                             .area = kAreas[i]};
    ParticleSystem& flakes = preset::addLayer(o, fall, colours[i], 12, {0, 12 * kHigh, 0});
    flakes.style.endColor = {};
    flakes.playWhenShown = true;
  }
}

// The campaign's map begins in white, the other screens in the dark.
void addLeavingCurtain(Object& o) {
  auto& screen = o.add<Canvas>();
  screen.order = 900;
  screen.place();
  const GameManager* gm = GameManager::current();
  Picture& light =
      picture(o, "Light", {kCentre, {0, 0}, {0, 0}}, "", gm && gm->Odyssey ? Color{1, 1, 1} : Color{0, 0, 0});
  light.object().get<Box>()->stretch();
  o.add<CanvasGroup>().opacity = 0;
  tween::opacity(o, 1, kCurtainFalls).curve(ease::outQuad).realTime();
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
  app.addTemplate("BoardMessagePrefab", addBoardMessage);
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
  app.addTemplate("LeavingCurtain", addLeavingCurtain);
  app.addTemplate("QuitConfirmMessagePrefab", [](Object& o) {
    using Popup = QuitConfirmMessagePopup;
    addQuestion<Popup>(o, Words("LEAVE THE MATCH?"), Words("LEAVE"), &Popup::ConfirmQuit, &Popup::CancelQuit);
    const GameManager* gm = GameManager::current();
    if (gm && gm->Multiplayer && setting::privateRoom()) return;
    text(o, "Counts", {kCentre, {0, 10}, {800, 44}}, Words("It will not be kept."), 30, color::kSoftInk,
         Font::kTextBold);
  });
  app.addTemplate("RestartConfirmMessagePrefab", [](Object& o) {
    using Popup = RestartConfirmMessagePopup;
    addQuestion<Popup>(o, Words("RESTART THE MATCH?"), Words("RESTART"), &Popup::ConfirmRestart, &Popup::CancelRestart);
  });
  for (const bool withButtons : {true, false}) {
    const std::string end = withButtons ? "" : "NoButtons";
    app.addTemplate("GameEnd_VictoryPrefab" + end, [withButtons](Object& o) { addVictory(o, withButtons); });
    app.addTemplate("GameEnd_DefeatPrefab" + end,
                    [withButtons](Object& o) { addDefeat(o, Result::Defeat, withButtons); });
    app.addTemplate("GameEnd_DrawPrefab" + end, [withButtons](Object& o) { addDefeat(o, Result::Draw, withButtons); });
  }
  app.addTemplate("GameLogBugPrefab", addBugForm);
  app.addTemplate("NoInternetPopupPrefab", addNoInternet);
  app.addTemplate("VictoryParticleSystem", addConfetti);
  for (int player : {1, 2})
    app.addTemplate("MorpheusIndicator" + std::to_string(player) + "Prefab",
                    [player](Object& o) { addBadge(o, player); });
}

}  // namespace scenes
