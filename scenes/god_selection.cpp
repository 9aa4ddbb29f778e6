#include "scenes/god_selection.h"

#include "app/godselect/character_select_scene.h"
#include "app/godselect/computer_level.h"
#include "app/shell/back_key.h"
#include "app/shell/menu_script.h"
#include "scenes/god_selection_sprites.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"
#include "scenes/versus_panels.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr float kFine = 2;  // units of this canvas in one of the screen

// What stands in a column is measured in units of the screen.
Object& column(Object& strip, int number) {
  Box& box =
      widget(strip, "Column" + std::to_string(number), {kCentre, {1280 * float(number - 2), 0}, {1280 / kFine, 0}});
  box.anchorLow.y = 0.5f - 0.5f / kFine, box.anchorHigh.y = 0.5f + 0.5f / kFine;
  box.object().setLocalScale(kFine);
  return box.object();
}

// From one distance below the upper edge to another one above the lower edge.
Box& between(Object& parent, std::string name, float top, float bottom, float width) {
  Box& box = widget(parent, std::move(name), {kCentre, {0, (bottom - top) / 2}, {width, -top - bottom}});
  box.anchorLow.y = 0, box.anchorHigh.y = 1;
  return box;
}

Object& addComputerButton(Object& side, std::string name, int player) {
  const float y = player == 0 ? 76.f : 170.f;
  Object& made = picture(side, std::move(name), {kBottom, {0, y}, {560, 92}}, "ribbon").object();
  CharacterSelectAIButton::Parts parts;
  parts.player = player;
  parts.text = text(made, "Level", {kCentre, {0, 0}, {360, 60}}, "HUMAN", 34, color::kMarble, Font::kTitle);
  Button& previous = picture(made, "Previous", {kLeft, {50, 0}, {100, 92}}, "icon.left").object().add<Button>();
  Button& next = picture(made, "Next", {kRight, {-50, 0}, {100, 92}}, "icon.right").object().add<Button>();
  parts.arrowPrev = *previous.object().get<Picture>();
  parts.arrowNext = *next.object().get<Picture>();
  auto& level = made.add<CharacterSelectAIButton>(parts);
  previous.pressed.add(&level, [&level] { level.ButtonPressed(-1); });
  next.pressed.add(&level, [&level] { level.ButtonPressed(1); });
  return made;
}

GodPanel::Parts addInfo(Object& side, int player) {
  GodPanel::Parts parts;
  parts.player = player;
  const std::string n = player == 0 ? "1" : "5";
  between(side, "Card", 110, 20, 610).object().add<Picture>().show(player == 0 ? "panel.player1" : "panel.player2");

  Text& shadow = text(side, "NameShadow", {kTop, {0, -168}, {570, 66}}, "", 52, {0, 0, 0, 0.18f}, Font::kTitle);
  parts.name =
      text(shadow.object(), "PANEL" + n + "_NAME", {kCentre, {0, 3}, {570, 66}}, "", 52, color::kInk, Font::kTitle);

  Object& view = between(side, "Description", 210, 330, 560).object();
  view.add<Picture>().tint = {1, 1, 1, 0};  // all of it can be dragged
  auto& scroll = view.add<ScrollView>();
  Text& words = text(view, "Panel" + n + "Text", {kTop, {0, 0}, {560 * kFine, 400}}, "", 70);
  words.object().get<Box>()->pivot = {0.5f, 1};
  words.object().setLocalScale(1 / kFine);
  words.align = Align::kLeft;
  words.vertical = 1;
  scroll.content = words.object().get<Box>();
  parts.description = words;

  Object& power = widget(side, "Panel" + n + "_HeroPower", {kBottom, {-200, 250}, {140, 140}}).object();
  parts.power = picture(power, "Power", {kCentre, {0, 0}, {140, 140}}, "");
  const auto trophy = [&](const char* name, float x, const char* sprite) -> Button& {
    return picture(side, name, {kBottom, {x, 250}, {110, 110}}, sprite).object().add<Button>();
  };
  parts.trophyGold = trophy("TrophyGold", 40, "trophy.gold");
  parts.trophySilver = trophy("TrophySilver", 190, "trophy.silver");

  parts.sets = widget(side, "Sets", {kBottom, {0, 250}, {570, 140}}).object();
  parts.computer = addComputerButton(side, "Panel" + n + "_BtnHuman", player);
  return parts;
}

void addPortrait(Object& side, GodPanel::Parts& parts) {
  const std::string panel = parts.player == 0 ? "Panel2" : "Panel4";
  for (const char* name : {"_BackBG", "_Back"}) {
    Object& portrait = between(side, panel + name, 0, 0, 640).object();
    auto& shown = portrait.add<Picture>();
    shown.takesTaps = false;
    portrait.add<CanvasGroup>();
    (name == std::string("_Back") ? parts.portrait : parts.portraitBack) = shown;
  }
  parts.tutorial = button(side, panel + "_BtnTutorial", {kBottom, {0, 62}, {400, 90}}, "VIDEO TUTORIAL");
  parts.tutorial->object().add<CanvasGroup>();
}

void addTile(Object& o) {
  o.setTag("CharacterSelect_Button");
  Box& box = o.add<Box>();
  box.anchorLow = box.anchorHigh = kTopLeft;
  box.size = {281, 403};
  auto& portrait = o.add<Picture>();
  o.add<CanvasGroup>();
  Picture& frame = picture(o, "Frame", {kCentre, {0, 0}, {281, 403}}, "frame_white");
  frame.takesTaps = false;
  Picture& mark = picture(o, "HeroMark", {kTopRight, {-36, -36}, {64, 64}}, "hero.mark");
  mark.takesTaps = false;
  auto& hero = mark.object().add<CanvasGroup>();
  hero.opacity = 0;
  Text& name = text(o, "Name", {kBottom, {0, 42}, {258, 60}}, "", 46, color::kMarble, Font::kTextBold);
  name.automaticSize = true;
  name.smallest = 34, name.largest = 46;
  o.add<CharacterSelectButton>(
      CharacterSelectButton::Parts{.portrait = portrait, .frame = frame, .name = name, .hero = hero});
}

void build(App& app) {
  Object& camera = menuCamera(app);
  Object& screen = canvas(app, "Canvas", 0, 1920 * kFine);
  screen.add<CanvasGroup>();
  picture(screen, "Background", {kCentre, {0, 0}, {3840, 2160}}, "godselect.sky").object().get<Box>()->stretch();
  Object& strip = widget(screen, "Panels", {kCentre, {0, 0}, {3840, 2160}}).object();
  strip.get<Box>()->stretch();
  strip.add<CanvasGroup>();

  std::array<Object*, 5> columns{};
  for (int i = 0; i < 5; ++i) columns[std::size_t(i)] = &column(strip, i + 1);
  std::array<GodPanel::Parts, 2> sides{addInfo(*columns[0], 0), addInfo(*columns[4], 1)};
  addPortrait(*columns[1], sides[0]);
  addPortrait(*columns[3], sides[1]);

  Button& back = button(*columns[0], "Panel1_BtnMenu", {kTop, {-165, -56}, {280, 84}}, "< BACK");
  back.object().add<WayBack>();
  back.pressed.add(&back, [&camera] { camera.get<MenuScript>()->onBackClick(); });
  Button& exit = button(*columns[4], "Exit", {kTop, {165, -56}, {280, 84}}, "MAIN MENU");

  Object& middle = *columns[2];
  TextField& search = textField(middle, "SEARCH", {kTop, {0, -56}, {600, 76}}, "SEARCH");
  Object& tilesArea = between(middle, "Panel3_Back", 110, 170, 640).object();
  Object& view = between(tilesArea, "ScrollView", 0, 0, 640).object();
  view.add<Picture>().tint = {1, 1, 1, 0};
  auto& scroll = view.add<ScrollView>();
  Box& container = widget(view, "Container_Select", {kTop, {0, 0}, {1260, 2160}});
  container.pivot = {0.5f, 1};
  container.setAnchored({0, 0});
  container.object().setLocalScale(1 / kFine);
  scroll.content = container;
  auto& grid = container.object().add<GodGrid>();
  Text& comparison = text(middle, "Comparison", {kBottom, {0, 136}, {620, 40}}, "", 30, color::kMarble, Font::kTitle);
  Button& next = button(middle, "Panel3_BtnNextPlayer", {kBottom, {0, 62}, {560, 92}}, "NEXT PLAYER >", "button.main");
  Button& start =
      button(*columns[4], "Panel5_BtnStartGame", {kBottom, {0, 62}, {560, 92}}, "START MATCHUP!", "button.main");

  Picture& white = picture(screen, "WhiteCover", {kCentre, {0, 0}, {3840, 2160}}, "");
  white.takesTaps = false;
  white.object().get<Box>()->stretch();

  auto& selection = camera.add<CharacterSelectScene>(
      CharacterSelectScene::Parts{.panels = strip,
                                  .players = {columns[0]->add<GodPanel>(sides[0]), columns[4]->add<GodPanel>(sides[1])},
                                  .grid = grid,
                                  .search = search,
                                  .next = next,
                                  .start = start,
                                  .back = back,
                                  .comparison = comparison,
                                  .whiteoutOverlay = white.object().add<CanvasGroup>(),
                                  .versusPanels = versusPanels(app)});
  next.pressed.add(&selection, [&selection] { selection.NextPlayer(); });
  start.pressed.add(&selection, [&selection] { selection.StartGame(); });
  exit.pressed.add(&selection, [&selection] { selection.ExitPressed(); });
}

}  // namespace

void addGodSelection(App& app) {
  addGodSelectionSprites();
  app.addTemplate("CharacterSelect_Button", addTile);
  app.addScene("CharacterSelect", build);
}

}  // namespace scenes
