#include "scenes/companion_versus.h"

#include "app/companion/companion_log_match_popup.h"
#include "app/companion/companion_versus.h"
#include "app/shell/back_key.h"
#include "runtime/words.h"
#include "scenes/companion_parts.h"
#include "scenes/film_player.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

// As high as the screen, but for these.
Box& column(Object& parent, std::string name, float x, float width, float top, float bottom) {
  Box& box = widget(parent, std::move(name), {kCentre, {x, (bottom - top) / 2}, {width, -top - bottom}});
  box.anchorLow.y = 0, box.anchorHigh.y = 1;
  return box;
}

// The god at the edge of the screen. What he can do stands in the middle, the first one's above the second one's.
CompanionVersus::Side addSide(Object& panels, int player) {
  const std::string n = std::to_string(player + 1);
  const float side = player == 0 ? -1.f : 1.f;
  column(panels, "Edge" + n, side * 640, 640, 0, 0).object().add<Picture>().tint = color::kPlayers[player];
  Picture& portrait = column(panels, "Player" + n + "_Back", side * 643, 634, 0, 0).object().add<Picture>();
  portrait.keepPixels = true;
  portrait.takesTaps = false;

  constexpr float kTopEdge = 20, kBottomEdge = 150, kGap = 16;
  Object& middle = column(panels, "Middle" + n, 0, 604, kTopEdge, kBottomEdge).object();
  Box& half = widget(middle, "Card" + n, {kCentre, {0, -side * kGap / 4}, {604, -kGap / 2}});
  half.anchorLow.y = player == 0 ? 0.5f : 0, half.anchorHigh.y = player == 0 ? 1 : 0.5f;
  Object& card = half.object();
  card.add<Picture>().show(player == 0 ? "panel.player1" : "panel.player2");
  Text& name = text(card, "Text" + n + "Shadow", {kTop, {-92, -60}, {366, 64}}, "", 48, color::kInk, Font::kTitle);
  name.align = Align::kLeft;
  name.automaticSize = true;
  name.smallest = 26, name.largest = 48;
  Button& tutorial = button(card, "BtnTutorial" + n, {kTop, {200, -60}, {166, 90}}, "VIDEO");
  picture(card, "Line", {kTop, {0, -112}, {550, 3}}, "", color::kGold).takesTaps = false;

  // A long text is scrolled.
  constexpr float kHead = 120, kFoot = 14, kFiner = 0.38f;  // the gods' texts are written for finer units
  Object& view = column(card, "Description" + n, 0, 556, kHead, kFoot).object();
  view.add<Picture>().tint = {1, 1, 1, 0};  // it can be dragged everywhere
  Text& words = text(view, "Panel" + n + "Text", {kTop, {0, 0}, {550 / kFiner, 400}}, "", 74);
  words.object().setLocalScale(kFiner);
  words.object().get<Box>()->pivot = {0.5f, 1};
  words.object().get<Box>()->setAnchored({0, 0});
  words.align = Align::kLeft;
  words.vertical = 1;
  auto& scroll = view.add<ScrollView>();
  scroll.content = words.object().get<Box>();
  scroll.fade = 60;  // where it goes on
  return {.portrait = portrait, .name = name, .description = words, .tutorial = tutorial};
}

CompanionLogMatchPopup::Side addFormSide(Object& card, int player) {
  const std::string n = std::to_string(player + 1);
  const float side = player == 0 ? -1.f : 1.f;
  const GodTile god = godTile(card, "LogMatchGodIcon" + n, {side * 582, 130}, 330, "frame_white");
  const GodTile power = godTile(card, "LogMatchPowerIcon" + n, {side * 362, -70}, 120, "frame_white");
  power.god.takesTaps = false;
  TextField& name =
      textField(card, "Player" + n + "Name", {kCentre, {side * 582, -96}, {330, 90}}, say("PLAYER {}", {n}));
  return {.god = god.god,
          .frame = god.frame,
          .powerGod = power.god,
          .powerFrame = power.frame,
          .winner = god.god.object().add<Button>(),
          .name = name};
}

CompanionLogMatchPopup& addForm(Object& screen, CanvasGroup& screensExit) {
  Object& root = widget(screen, "LogMatchPopup", {kCentre, {0, 0}, {0, 0}}).object();
  root.get<Box>()->stretch();
  Object& dark = picture(root, "BGDark", {kCentre, {0, 0}, {0, 0}}, "dim").object();
  dark.get<Box>()->stretch();
  auto& shade = dark.add<CanvasGroup>();
  shade.opacity = 0;
  shade.takesTaps = false;

  Object& card = picture(root, "RectFrames", {kCentre, {0, 1440}, {1560, 760}}, "panel.gold").object();
  text(card, "WhoWon", {kCentre, {0, 322}, {1300, 70}}, Words("WHO WON? TAP THE GOD."), 44, color::kInk, Font::kTitle);
  text(card, "Rate", {kCentre, {0, 246}, {760, 44}}, Words("How good was the match?"), 32, color::kSoftInk,
       Font::kTextBold);
  std::array<Ref<Button>, 5> rating;
  const auto pictures = stars(card, {kCentre, {0, 168}, {100, 100}}, 124);
  for (std::size_t i = 0; i < rating.size(); ++i) rating[i] = pictures[i]->object().add<Button>();
  text(card, "Balance", {kCentre, {0, 46}, {760, 44}}, Words("Which god was stronger?"), 32, color::kSoftInk,
       Font::kTextBold);
  Slider& gauge = balance(card, "Slider", {kCentre, {0, -70}, {500, 100}});

  Text& missing =
      text(card, "Missing", {kCentre, {0, -184}, {760, 44}}, "", 32, color::kDarkTerracotta, Font::kTextBold);
  Button& log = button(card, "LogMatch", {kCentre, {0, -280}, {440, 110}}, Words("LOG"), "button.main");
  Button& skip = button(card, "SkipBtn", {kCentre, {-480, -280}, {320, 96}}, Words("LEAVE"));
  Button& exit = iconButton(card, "ExitLogMatchupButton", {kTopRight, {-40, -40}, {96, 96}}, "icon.close");
  exit.object().add<WayBack>();
  return root.add<CompanionLogMatchPopup>(
      CompanionLogMatchPopup::Parts{.players = {addFormSide(card, 0), addFormSide(card, 1)},
                                    .stars = rating,
                                    .balance = gauge,
                                    .missing = missing,
                                    .log = log,
                                    .skip = skip,
                                    .exit = exit,
                                    .dark = shade,
                                    .card = card.add<CanvasGroup>(),
                                    .screensExit = screensExit});
}

void build(App& app) {
  menuCamera(app);
  Object& screen = canvas(app, "Canvas");
  Picture& sea = picture(screen, "Background", {kCentre, {0, 0}, {1920, 1080}}, "godselect.sea");
  sea.keepPixels = true;
  sea.object().get<Box>()->stretch();
  Object& panels = widget(screen, "Panels", {kCentre, {0, 0}, {0, 0}}).object();
  panels.get<Box>()->stretch();
  auto& group = panels.add<CanvasGroup>();
  const std::array<CompanionVersus::Side, 2> sides{addSide(panels, 0), addSide(panels, 1)};
  Button& logThis =
      button(panels, "LogThisMatch", {kBottom, {0, 76}, {590, 108}}, Words("LOG THIS MATCH"), "button.main");
  Button& back = wayBack(panels, "Back", {kTopLeft, {85, -85}, {100, 100}});

  CompanionLogMatchPopup& form = addForm(screen, back.object().add<CanvasGroup>());
  logThis.pressed.add(&form, [&form] { form.Enable(); });
  const FilmScreen films = filmPlayer(app);
  app.create("Controller")
      .add<CompanionVersus>(CompanionVersus::Parts{
          .players = sides, .panels = group, .films = films.player, .closeFilm = films.close, .back = back});
}

}  // namespace

void addCompanionVersus(App& app) {
  addCompanionSprites();
  app.addScene("CompanionVersus", build);
}

}  // namespace scenes
