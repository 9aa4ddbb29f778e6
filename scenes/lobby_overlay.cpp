#include "scenes/lobby_overlay.h"

#include "app/online/lobby.h"
#include "app/online/opponent_words.h"
#include "app/online/patient_words.h"
#include "runtime/words.h"
#include "scenes/loading.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr Vec2 kPortrait{281, 403};

// On a wide screen there is no room below the way out: the words stand beside it.
bool isLow(const App& app) { return app.screenHeight() < 1000; }

Object& addView(Object& all, const char* name, const Label& words) {
  const float height = all.app().screenHeight();
  Object& view = widget(all, name, {kCentre, {0, 0}, {1920, height}}).object();
  const bool low = isLow(all.app());
  const Place place{kTop, {0, low ? -66.f : -170.f}, {low ? 1060.f : 1500.f, 90}};
  Text& heading = text(view, "Words", place, words, 50, color::kMarble, Font::kTitle);
  heading.shadow = color::kNight;
  heading.automaticSize = true;
  heading.smallest = 26, heading.largest = 50;
  view.setActive(false);
  return view;
}

MultiplayerLobby::God addGod(Object& view, int index) {
  const float x = index == 0 ? -460 : 460;
  const std::string n = std::to_string(index + 1);
  Object& card = picture(view, "God" + n, {kCentre, {x, isLow(view.app()) ? 28.f : -6.f}, {860, 560}},
                         index == 0 ? "panel.player1" : "panel.player2")
                     .object();
  MultiplayerLobby::God god;
  god.portrait = picture(card, "Portrait", {kLeft, {175, 0}, kPortrait * 1.15f}, "");
  god.frame = picture(card, "Frame", {kLeft, {175, 0}, kPortrait * 1.15f}, "frame_white");
  for (const auto& part : {god.portrait, god.frame}) part->keepPixels = true, part->takesTaps = false;
  god.power = picture(card, "Power", {kTopRight, {-85, -75}, {110, 110}}, "");
  god.power->keepPixels = true;
  god.power->takesTaps = false;
  Text& name = text(card, "Name", {kTop, {95, -75}, {300, 80}}, "", 48, color::kInk, Font::kTitle);
  name.automaticSize = true;
  name.smallest = 26, name.largest = 48;
  god.name = name;
  // The gods' texts are written for finer units.
  Text& words = text(card, "Description", {kCentre, {165, -60}, {480 / 0.38f, 400 / 0.38f}}, "", 74);
  words.object().setLocalScale(0.38f);
  words.align = Align::kLeft;
  words.vertical = 1;
  words.automaticSize = true;
  words.smallest = 58, words.largest = 74;
  god.description = words;
  god.button = card.add<Button>();
  return god;
}

}  // namespace

void addOfferHint(Object& column) {
  Picture& line = picture(column, "OfferHint", {kTop, {0, -62}, {610, 100}}, "ribbon");
  Text& words = text(line.object(), "Words", {kCentre, {0, 0}, {540, 84}}, say("Choose two gods."), 30, color::kMarble);
  words.automaticSize = true;
  words.smallest = 20, words.largest = 30;
  line.takesTaps = false;
  words.object().add<OpponentWords>(words, [](const std::string& name) {
    return say("Choose two gods. {} takes one of them, you play the other.", {name});
  });
}

void addLobbyOverlay(Object& screen, CharacterSelectVersusPanels& versus) {
  Object& overlay = widget(screen, "LobbyOverlay", {kCentre, {0, 0}, {0, 0}}).object();
  overlay.get<Box>()->stretch();
  auto& group = overlay.add<CanvasGroup>();
  Picture& sea = picture(overlay, "Background", {kCentre, {0, 0}, {3840, 2160}}, "godselect.sea");
  sea.keepPixels = true;
  sea.object().get<Box>()->stretch();
  Object& all = widget(overlay, "All", {kCentre, {0, 0}, {1920, screen.app().screenHeight()}}).object();
  all.setLocalScale(2);  // the canvas has finer units

  Object& roles = addView(all, "RolesOpen", Words("Drawing lots: who offers, who picks?"));
  Object& chooses = addView(all, "OpponentChooses", Words("Your opponent is choosing two gods. You pick one."));
  Object& sent = addView(all, "OfferSent", Words("Your opponent picks one of these. You play the other."));
  Object& pick = addView(all, "Pick", Words("Which one do you play?"));
  for (Object* waits : {&roles, &chooses}) turningHourglass(*waits, {0, -20}).setLocalScale(0.16f);
  // Nobody is hurried here, so nobody must feel caught.
  for (Object* waits : {&chooses, &sent}) {
    Text& line = text(*waits, "MayLeave", {kBottom, {0, 92}, {1500, 60}},
                      Words("Taking too long? You may leave: your rating stays."), 32, color::kMarble, Font::kTextBold);
    line.visible = false;
    line.object().add<PatientWords>(line);
  }
  Text& who = text(all, "Opponent", {kTopRight, {-205, -66}, {370, 90}}, "", 30, color::kMarble, Font::kTitle);
  who.shadow = color::kNight;
  who.automaticSize = true;
  who.smallest = 20, who.largest = 30;
  who.object().add<OpponentWords>(who, [](const std::string& name) { return say("Against {}", {name}); });
  std::array<Ref<Picture>, 2> offered;
  for (const int index : {0, 1}) {
    const Place place{kCentre, {index == 0 ? -230.f : 230.f, -40}, kPortrait * 1.4f};
    offered[std::size_t(index)] = picture(sent, "Offered" + std::to_string(index + 1), place, "");
    picture(sent, "Frame" + std::to_string(index + 1), place, "frame_white").keepPixels = true;
    offered[std::size_t(index)]->keepPixels = true;
  }
  const std::array gods{addGod(pick, 0), addGod(pick, 1)};
  Button& begin = button(pick, "StartMatch", {kBottom, {0, 118}, {480, 100}}, Words("START MATCH"), "button.main");
  Button& forfeit = wayBack(all, "Forfeit", {kTopLeft, {85, -70}, {100, 100}}, Words("LEAVE"));
  overlay.add<MultiplayerLobby>(MultiplayerLobby::Parts{.canvas = group,
                                                        .overlayPlayer1Second = sent,
                                                        .overlayPlayer2First = chooses,
                                                        .overlayPlayer2Second = pick,
                                                        .overlayPlayerWaiting = roles,
                                                        .offered = offered,
                                                        .gods = gods,
                                                        .m_btnForfeit = forfeit,
                                                        .m_btnStartMatch = begin,
                                                        .versusPanels = versus});
}

}  // namespace scenes
