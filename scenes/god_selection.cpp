#include "scenes/god_selection.h"

#include "app/godselect/character_select_scene.h"
#include "app/godselect/companion_versus_tutorial.h"
#include "app/godselect/computer_level.h"
#include "app/godselect/game_tutorial_overlay.h"
#include "app/godselect/locked_god_notice.h"
#include "app/godselect/pulse.h"
#include "app/godselect/set_boxes.h"
#include "app/shell/back_key.h"
#include "app/title/menu_script.h"
#include "runtime/words.h"
#include "scenes/film_player.h"
#include "scenes/god_selection_sprites.h"
#include "scenes/lobby_overlay.h"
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

// For what has many shapes and seldom changes.
Picture& kept(Picture& shown) {
  shown.keepPixels = true;
  shown.takesTaps = false;
  return shown;
}

// From one distance below the upper edge to another one above the lower edge.
Box& between(Object& parent, std::string name, float top, float bottom, float width) {
  Box& box = widget(parent, std::move(name), {kCentre, {0, (bottom - top) / 2}, {width, -top - bottom}});
  box.anchorLow.y = 0, box.anchorHigh.y = 1;
  return box;
}

ScrollView& scrollView(Object& parent, std::string name, float top, float bottom, float width) {
  Object& view = between(parent, std::move(name), top, bottom, width).object();
  view.add<Picture>().tint = {1, 1, 1, 0};  // it can be dragged everywhere
  return view.add<ScrollView>();
}

// --- A player's side

Object& addComputerButton(Object& side, std::string name, int player, float y) {
  Object& made = picture(side, std::move(name), {kBottom, {0, y}, {560, 90}}, "ribbon").object();
  made.add<CanvasGroup>();
  Text& label = text(made, "Level", {kCentre, {0, 0}, {360, 60}}, "HUMAN", 34, color::kMarble, Font::kTitle);
  const auto arrow = [&](const char* arrowName, Vec2 anchor, float x, const char* icon) -> Button& {
    Object& area = picture(made, arrowName, {anchor, {x, 0}, {140, 90}}, "", {1, 1, 1, 0}).object();
    picture(area, "Arrow", {kCentre, {0, 0}, {56, 56}}, icon).takesTaps = false;
    return area.add<Button>();
  };
  Button& previous = arrow("Previous", kLeft, 60, "icon.left");
  Button& next = arrow("Next", kRight, -60, "icon.right");
  auto& level = made.add<CharacterSelectAIButton>(
      CharacterSelectAIButton::Parts{.player = player,
                                     .text = label,
                                     .arrowNext = *next.object().child(std::size_t(0))->get<Picture>(),
                                     .arrowPrev = *previous.object().child(std::size_t(0))->get<Picture>()});
  previous.pressed.add(&level, [&level] { level.ButtonPressed(-1); });
  next.pressed.add(&level, [&level] { level.ButtonPressed(1); });
  return made;
}

Object& addSetBoxes(Object& side, int player, float y) {
  Object& made = widget(side, "Sets", {kBottom, {0, y}, {560, 150}}).object();
  const std::string number = std::to_string(player + 1);
  const auto box = [&](const char* name, Vec2 middle, const Label& caption) -> Toggle& {
    return toggle(made, name + number, {kCentre, middle, {270, 66}}, caption);
  };
  made.add<SetBoxes>(
      SetBoxes::Boxes{box("CheckBase", {-142, 38}, Words("BASE GAME")), box("CheckVeltharn", {142, 38}, "VELTHARN"),
                      box("CheckPromo", {-142, -38}, "PROMO"), box("CheckHero", {142, -38}, Words("HEROES"))});
  return made;
}

struct Portrait {
  Picture &front, &back;
  Button& tutorial;
};

Portrait addPortrait(Object& side, int player) {
  const std::string panel = player == 0 ? "Panel2" : "Panel4";
  between(side, "Edge", 0, 0, 640).object().add<Picture>().show("godselect.column");
  const auto picture = [&](const char* name) -> Picture& {
    Object& portrait = between(side, panel + name, 0, 0, 634).object();
    Picture& shown = kept(portrait.add<Picture>());
    portrait.add<CanvasGroup>();
    return shown;
  };
  Picture &back = picture("_BackBG"), &front = picture("_Back");
  Button& tutorial = button(side, panel + "_BtnTutorial", {kBottom, {0, 62}, {400, 90}}, "VIDEO TUTORIAL");
  tutorial.object().add<CanvasGroup>();
  return {front, back, tutorial};
}

GodPanel::Parts addInfo(Object& side, const Portrait& portrait, int player) {
  const std::string n = player == 0 ? "1" : "5";
  const float foot = player == 0 ? 20.f : 122.f;  // the second player's START stands below
  between(side, "Card", 110, foot, 610).object().add<Picture>().show(player == 0 ? "panel.player1" : "panel.player2");

  Text& shadow = text(side, "NameShadow", {kTop, {0, -157}, {560, 66}}, "", 54, {0, 0, 0, 0.16f}, Font::kTitle);
  Text& name =
      text(shadow.object(), "PANEL" + n + "_NAME", {kCentre, {0, 3}, {560, 66}}, "", 54, color::kInk, Font::kTitle);
  for (Text* line : {&shadow, &name}) line->automaticSize = true, line->smallest = 30, line->largest = 54;
  picture(side, "Line", {kTop, {0, -196}, {520, 3}}, "", color::kGold).takesTaps = false;

  ScrollView& view = scrollView(side, "Description", 206, foot + 232, 560);
  Text& words = text(view.object(), "Panel" + n + "Text", {kTop, {0, 0}, {560 * kFine, 400}}, "", 92);
  words.object().get<Box>()->pivot = {0.5f, 1};
  words.object().get<Box>()->setAnchored({0, 0});
  words.align = Align::kLeft;
  words.vertical = 1;
  view.content = words.object().get<Box>();
  view.fade = 40;

  const float row = foot + 168;
  Object& power = widget(side, "Panel" + n + "_HeroPower", {kBottom, {-180, row}, {120, 120}}).object();
  Picture& emblem = kept(picture(power, "Power", {kCentre, {0, 0}, {120, 120}}, ""));
  const auto trophy = [&](const char* trophyName, float x, const char* sprite) -> Button& {
    Picture& cup = picture(side, trophyName, {kBottom, {x, row}, {116, 116}}, sprite);
    cup.keepPixels = true;
    return cup.object().add<Button>();
  };
  Button& gold = trophy("TrophyGold", 0, "GoldInctive");
  Button& silver = trophy("TrophySilver", 180, "SilverInactive");
  Object& sets = addSetBoxes(side, player, row + 12);
  return {.player = player,
          .name = name,
          .description = words,
          .portrait = portrait.front,
          .portraitBack = portrait.back,
          .power = emblem,
          .trophyGold = gold,
          .trophySilver = silver,
          .tutorial = portrait.tutorial,
          .computer = addComputerButton(side, "Panel" + n + "_BtnHuman", player, foot + 56),
          .sets = sets};
}

// --- The rules

constexpr auto kRules = Words(
    "Two players take turns. On your turn you move one of your two Workers, and then it builds.\n\n"
    "<b>Move</b> to a free space next to it. It may climb one level at most, and jump down from any height.\n\n"
    "<b>Build</b> a block, or a dome on a third level, on a free space next to the Worker that has moved. Nobody can "
    "stand or build on a dome.\n\n"
    "<b>You win</b> when your Worker moves up onto the third level. You lose when you can't move or can't build.\n\n"
    "<b>Gods</b> give each player a power that bends these rules.");

// A card over the screen with its way back; it opens from above.
GameTutorialOverlay& addOverlay(Object& screen, const char* name, const Label& title) {
  Object& root = widget(screen, name, {kCentre, {0, 0}, {3840, 2160}}).object();
  root.get<Box>()->stretch();
  Object& dim = picture(root, "Dim", {kCentre, {0, 0}, {3840, 2160}}, "dim").object();
  dim.get<Box>()->stretch();
  Object& card = picture(root, "Card", {kCentre, {0, 2900}, {1300, 850}}, "panel.gold").object();
  card.setLocalScale(kFine);
  card.add<CanvasGroup>();
  text(card, "Title", {kTop, {0, -75}, {1000, 90}}, title, 56, color::kInk, Font::kTitle);
  auto& overlay = root.add<GameTutorialOverlay>(
      GameTutorialOverlay::Parts{.m_bgCanvas = dim.add<CanvasGroup>(), .m_backing = card});
  Button& back = iconButton(card, "Back", {kTopRight, {-75, -75}, {96, 96}}, "icon.close");
  back.object().add<WayBack>();
  back.pressed.add(&overlay, [&overlay] { overlay.CloseOverlay(); });
  return overlay;
}

void addRules(Object& screen) {
  GameTutorialOverlay& films = addOverlay(screen, "GameTutorialOverlay", Words("THE RULES"));
  Object& card = *films.object().child("Card");
  const auto choice = [&](const char* name, float y, const Label& caption, void (GameTutorialOverlay::*does)()) {
    button(card, name, {kTop, {0, y}, {760, 130}}, caption, "button.main").pressed.add(&films, [&films, does] {
      (films.*does)();
    });
  };
  choice("BaseGame", -270, Words("VIDEO: BASE GAME"), &GameTutorialOverlay::TutorialBaseGame);
  choice("Veltharn", -450, Words("VIDEO: VELTHARN"), &GameTutorialOverlay::TutorialVeltharn);
  choice("Rules", -630, Words("READ THE RULES"), &GameTutorialOverlay::RulesText);

  GameTutorialOverlay& words = addOverlay(screen, "RulesTextContainer", Words("THE RULES"));
  Text& rules = text(*words.object().child("Card"), "Rules", {kTop, {0, -470}, {1140, 680}}, kRules, 36);
  rules.align = Align::kLeft;
  rules.vertical = 1;
}

// --- Templates

void addTile(Object& o) {
  o.setTag("CharacterSelect_Button");
  asWidget(o, {kTopLeft, {0, 0}, {281, 403}});
  auto& portrait = o.add<Picture>();
  portrait.keepPixels = true;
  Picture& frame = picture(o, "Frame", {kCentre, {0, 0}, {281, 403}}, "frame_white");
  frame.object().add<CanvasGroup>();
  frame.object().add<Pulse>();
  Picture& mark = picture(o, "HeroMark", {kTopRight, {-50, -50}, {76, 76}}, "HeroMark");
  Picture& plate = picture(o, "Plate", {kBottom, {0, 15}, {253, 66}}, "tile.name");
  plate.object().get<Box>()->pivot = {0.5f, 0};
  for (Picture* part : {&frame, &mark, &plate}) kept(*part);
  auto& hero = mark.object().add<CanvasGroup>();
  hero.opacity = 0;
  Text& name = text(plate.object(), "Name", {kCentre, {0, 0}, {247, 100}}, "", 45, color::kMarble, Font::kTextBold);
  o.add<CharacterSelectButton>(
      CharacterSelectButton::Parts{.portrait = portrait, .frame = frame, .name = name, .hero = hero});
}

// Measures of the banner of the god of the week.
struct Banner {
  float high;
  Vec2 portrait, portraitSize;
  float words, wide;  // the middle of its three lines, and their width
  struct Line {
    float y, size;
  } title, name, time;
  float clock;
  Vec2 button;
  float buttonWide;
};
constexpr Banner kBanner{440, {160, 0}, {265, 380}, 135, 880, {152, 56}, {54, 92}, {-108, 60}, -250, {-230, -108}, 190};
// On a phone it leaves its room to the tiles.
constexpr Banner kLowBanner{210, {92, 0}, {126, 180}, -82, 700, {62, 44}, {2, 64}, {-62, 44}, -178, {-176, 0}, 152};

void addFeaturedGod(Object& o) {
  const Banner& b = o.app().screenHeight() < 1000 ? kLowBanner : kBanner;
  o.setTag("FeaturedGodPrefab");
  const Vec2 size{1240, b.high};
  asWidget(o, {kTop, {0, -10 - b.high / 2}, size});
  Picture& frame = picture(o, "Frame", {kCentre, {0, 0}, size}, "banner_yellow");
  frame.object().add<CanvasGroup>();
  frame.object().add<Pulse>();
  frame.takesTaps = false;
  Picture& image = picture(o, "Image", {kLeft, b.portrait, b.portraitSize}, "");
  kept(image);
  const auto line = [&](const char* name, const Banner::Line& at, Color ink) -> Text& {
    Text& made = text(o, name, {kCentre, {b.words, at.y}, {b.wide, at.size * 1.3f}}, "", at.size, ink, Font::kTitle);
    made.automaticSize = true;
    made.smallest = 40, made.largest = at.size;
    return made;
  };
  Text &title = line("Title", b.title, color::kGold), &name = line("Name", b.name, color::kMarble);
  const float sign = b.time.size * 1.16f, wide = 320;
  picture(o, "Hourglass", {kCentre, {b.clock, b.time.y}, {sign, sign}}, "icon.hourglass", color::kGold).takesTaps =
      false;
  Text& time = text(o, "TimeLeft", {kCentre, {b.clock + 0.7f * sign + wide / 2, b.time.y}, {wide, b.time.size * 1.3f}},
                    "", b.time.size, color::kMarble, Font::kTextBold);
  time.align = Align::kLeft;
  Object& keep = widget(o, "KeepPlace", {kRight, b.button, {b.buttonWide, 90}}).object();
  keep.setLocalScale(kFine);
  Button& button =
      scenes::button(keep, "FeaturedGodButton", {kCentre, {0, 0}, {b.buttonWide, 90}}, Words("PICK"), "button.main");
  o.add<CharacterSelectFeaturedGod>(CharacterSelectFeaturedGod::Parts{
      .image = image, .frame = frame, .heroText = title, .heroTimeLeft = time, .name = name, .keepBtn = button});
}

void addLockedGodNotice(Object& o) {
  asWidget(o, {kCentre, {0, 0}, {1280, 720}}).stretch();
  Picture& dim = picture(o, "Backing", {kCentre, {0, 0}, {4000, 4000}}, "dim");
  Object& panel = picture(o, "Panel", {kCentre, {0, 0}, {1000, 640}}, "panel.gold").object();
  Picture& portrait = kept(picture(panel, "Portrait", {kLeft, {200, 0}, {330, 556}}, ""));
  Text& title = text(panel, "Title", {kCentre, {175, 190}, {560, 170}}, "", 64, color::kInk, Font::kTitle);
  Text& shadow = text(panel, "Text", {kCentre, {175, 30}, {560, 130}}, "", 40, {0, 0, 0, 0.16f}, Font::kTextBold);
  text(shadow.object(), "Words", {kCentre, {0, 2}, {560, 130}}, "", 40, color::kSoftInk, Font::kTextBold);
  Button& onwards =
      button(panel, "Continue", {kCentre, {175, -105}, {520, 100}}, Words("CONTINUE TO ODYSSEY"), "button.main");
  Button& close = button(panel, "Close", {kCentre, {175, -225}, {300, 96}}, Words("CLOSE"));
  close.object().add<WayBack>();
  o.add<LockedGodNotice>(LockedGodNotice::Parts{.panel = panel,
                                                .backing = dim.object().add<CanvasGroup>(),
                                                .title = title,
                                                .text = shadow,
                                                .portrait = portrait,
                                                .close = close,
                                                .toCampaign = onwards});
}

// In the campaign one chooses against somebody.
Text& addOpponent(Object& side) {
  Object& ribbon = picture(side, "Opponent", {kTop, {0, -56}, {600, 84}}, "ribbon").object();
  Text& words = text(ribbon, "Words", {kCentre, {0, 1}, {550, 60}}, "", 34, color::kMarble, Font::kTitle);
  words.automaticSize = true;
  words.smallest = 22, words.largest = 34;
  words.wraps = false;
  return words;
}

// --- The scene

void build(App& app, bool lobby) {
  Object& camera = menuCamera(app);
  Object& screen = canvas(app, "Canvas", 0, 1920 * kFine);
  screen.add<CanvasGroup>();
  kept(picture(screen, "Background", {kCentre, {0, 0}, {3840, 2160}}, "godselect.sea")).object().get<Box>()->stretch();
  Object& strip = widget(screen, "Panels", {kCentre, {0, 0}, {3840, 2160}}).object();
  strip.get<Box>()->stretch();
  strip.add<CanvasGroup>();

  std::array<Object*, 5> columns{};
  for (int i = 0; i < 5; ++i) columns[std::size_t(i)] = &column(strip, i + 1);
  const std::array<GodPanel::Parts, 2> sides{addInfo(*columns[0], addPortrait(*columns[1], 0), 0),
                                             addInfo(*columns[4], addPortrait(*columns[3], 1), 1)};

  if (lobby)
    for (const std::size_t portrait : {1, 3}) addOfferHint(*columns[portrait]);

  auto& menu = *camera.get<MenuScript>();
  const bool fromMap = setting::pickMode() == setting::PickMode::Odyssey;
  Button& back = wayBack(*columns[0], "Panel1_BtnMenu", {kTop, {-258, -56}, {92, 92}},
                         fromMap ? Label(Words("ODYSSEY MAP")) : Label(""));

  Object& middle = *columns[2];
  TextField& search = textField(middle, "SEARCH", {kTop, {0, -56}, {610, 88}}, "SEARCH");
  Button& clearSearch = iconButton(middle, "ClearSearch", {kTop, {258, -56}, {90, 90}}, "icon.close");
  clearSearch.object().add<WayBack>();
  Object& tiles = between(middle, "Panel3_Back", 110, 116, 640).object();
  ScrollView& view = scrollView(tiles, "ScrollView", 0, 0, 640);
  view.fade = 60;
  Box& container = widget(view.object(), "Container_Select", {kTop, {0, 0}, {1260, 2160}});
  container.pivot = {0.5f, 1};
  container.setAnchored({0, 0});
  container.object().setLocalScale(1 / kFine);
  view.content = container;
  Text& nobody =
      text(tiles, "Nobody", {kTop, {0, -310}, {580, 60}}, Words("NOBODY FOUND"), 34, color::kMarble, Font::kTitle);
  Text& comparison = text(middle, "Comparison", {kBottom, {0, 136}, {620, 44}}, "", 32, color::kMarble, Font::kTitle);
  comparison.automaticSize = true;
  comparison.smallest = 22, comparison.largest = 32;
  Button& next = button(middle, "Panel3_BtnNextPlayer", {kBottom, {0, 62}, {560, 92}}, "", "button.main");
  Button& start = button(*columns[4], "Panel5_BtnStartGame", {kBottom, {0, 62}, {560, 92}}, "", "button.main");

  Picture& white = picture(screen, "WhiteCover", {kCentre, {0, 0}, {3840, 2160}}, "");
  white.takesTaps = false;
  white.object().get<Box>()->stretch();

  const FilmScreen films = filmPlayer(app);
  if (setting::pickMode() == setting::PickMode::Tutorial) {
    addRules(screen);
    films.player.object().add<CompanionVersusTutorial>();
  }

  CharacterSelectVersusPanels& versus = versusPanels(app);
  auto& selection = camera.add<CharacterSelectScene>(
      CharacterSelectScene::Parts{.panels = strip,
                                  .players = {columns[0]->add<GodPanel>(sides[0]), columns[4]->add<GodPanel>(sides[1])},
                                  .grid = container.object().add<GodGrid>(),
                                  .search = search,
                                  .clearSearch = clearSearch,
                                  .next = next,
                                  .start = start,
                                  .back = back,
                                  .nobodyFound = nobody,
                                  .opponent = addOpponent(*columns[1]),
                                  .comparison = comparison,
                                  .whiteoutOverlay = white.object().add<CanvasGroup>(),
                                  .versusPanels = versus,
                                  .films = films.player});
  next.pressed.add(&selection, [&selection] { selection.NextPlayer(); });
  back.pressed.add(&selection, [&menu, &selection] {
    const bool isSecond = selection.CurrentPlayer() == 1;  // on his page only the back key reaches this button
    isSecond ? selection.NextPlayer() : menu.onBackClick();
  });
  for (const GodPanel::Parts& side : sides)
    side.tutorial->pressed.add(&selection, [&selection] { selection.TutorialPressed(); });
  films.close.pressed.add(&selection, [&selection] { selection.TutorialClosed(); });
  for (const GodPanel::Parts& side : sides)
    for (Button* trophy : {side.trophyGold.get(), side.trophySilver.get()})
      trophy->pressed.add(&selection, [&selection] { selection.TrophyPressed(); });
  start.pressed.add(&selection, [&selection] { selection.StartGame(); });
  if (lobby)
    addLobbyOverlay(screen, versus);
  else
    button(*columns[4], "Exit", {kTop, {145, -56}, {320, 90}}, Words("MAIN MENU"))
        .pressed.add(&selection, [&selection] { selection.ExitPressed(); });
}

}  // namespace

void addGodSelection(App& app) {
  addGodSelectionSprites();
  addLockIcon(app);
  app.addTemplate("CharacterSelect_Button", addTile);
  app.addTemplate("FeaturedGodPrefab", addFeaturedGod);
  app.addTemplate("LockedGodNotice", addLockedGodNotice);
  app.addScene("CharacterSelect", [](App& a) { build(a, false); });
  app.addScene("MultiplayerLobby", [](App& a) { build(a, true); });
}

}  // namespace scenes
