#include "scenes/odyssey.h"

#include <array>
#include <string>

#include "app/odyssey/level_node.h"
#include "app/odyssey/odyssey_menu.h"
#include "app/odyssey/words.h"
#include "app/shell/help_tutorial_screen.h"
#include "app/shell/lock_icon.h"
#include "match/services/service_file.h"
#include "runtime/model.h"
#include "scenes/film_player.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"
#include "scenes/power_card.h"
#include "scenes/versus_panels.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr float kUnitsWide = 2560;

CanvasGroup& group(Object& o, float opacity, bool takesTaps) {
  auto& made = o.add<CanvasGroup>();
  made.opacity = opacity;
  made.takesTaps = takesTaps;
  return made;
}

CanvasGroup& cover(Object& parent, const char* name, Color color, float opacity) {
  Picture& made = picture(parent, name, {kCentre, {0, 0}, {0, 0}}, "", color);
  made.object().get<Box>()->stretch();
  return group(made.object(), opacity, false);
}

// --- An island

OdysseyLevelNode& addIsland(Object& section, const CampaignNode& node) {
  const Place whole{kCentre, {0, 0}, {300, 300}};
  Picture& backing = picture(section, campaign::nameOf(node), {kCentre, node.place, {300, 300}}, "island.plate");
  backing.keepPixels = true;
  Object& o = backing.object();
  o.setLocalScale(0.7f);
  o.add<Button>();

  picture(o, "Land", {kCentre, {0, 40}, {560, 500}}, "", {1, 1, 1, 0});  // it takes the tap, too, as the name does
  Object& lock = widget(o, "Lock", {kCentre, {0, 0}, {190, 190}}).object();
  Object& icon = o.app().createFrom("OdysseyLockIconPrefab", &lock);
  icon.setLocalScale(1.4f);
  icon.get<OdysseyLockIcon>()->Init(node.wonHere ? "Odyssey" : "Base", OdysseyLevelNodeState::LOCKED);
  Object& podium = widget(o, "PodiumImageParent", whole).object();
  picture(podium, "Portrait", {kCentre, {0, 8}, {236, 236}}, "Podium " + namesOf(node.god).list).keepPixels = true;
  const std::string name = nameOfGod(node.god);
  Picture& ribbon = picture(o, "Ribbon", {kCentre, {0, -168}, {70 + 37 * float(name.size()), 78}}, "ribbon");
  ribbon.keepPixels = true;
  text(ribbon.object(), "Name", {kCentre, {0, 1}, {700, 70}}, name, 48, color::kMarble, Font::kTitle).wraps = false;
  constexpr float kNextMark = 66, kMark = 52;
  const auto matches = float(node.matches.size());
  Picture& marks = picture(podium, "Marks", {kCentre, {0, -236}, {kNextMark * matches + 34, 70}}, "island.marks");
  marks.keepPixels = true;
  marks.object().setFirstSibling();
  std::vector<Ref<Picture>> each;
  for (int i = 0; i < int(node.matches.size()); ++i) {
    const float x = kNextMark * (float(i) - (matches - 1) / 2);
    each.emplace_back(picture(marks.object(), "Mark" + std::to_string(i), {kCentre, {x, 0}, {kMark, kMark}}, ""));
    each.back()->keepPixels = true;
  }
  Picture& trophy = picture(podium, "TrophyImage", {kCentre, {112, 96}, {130, 130}}, "GoldActive");
  trophy.keepPixels = true;
  return o.add<OdysseyLevelNode>(OdysseyLevelNode::Parts{.node = &node,
                                                         .lock = group(lock, 1, false),
                                                         .podium = group(podium, 0, false),
                                                         .name = group(ribbon.object(), 0, true),
                                                         .trophy = group(trophy.object(), 0, false),
                                                         .marks = std::move(each),
                                                         .backing = backing,
                                                         .goldenBacking = findSprite("Odyssey_BackingGold")});
}

// In three sentences, or as a film or a page where the settings name one.
void addHelp(App& app, Button& help, OdysseyMenu& menu) {
  const std::string link = serviceSettings(app).text("page.campaign");
  if (link.empty()) {
    help.pressed.add(&menu, [&menu] { menu.HelpPressed(); });
    return;
  }
  const FilmScreen films = filmPlayer(app);
  app.create("CampaignHelp")
      .add<HelpTutorialScreen>(HelpTutorialScreen::Parts{.m_tutorialButton = help,
                                                         .m_backButton = films.close,
                                                         .m_CanvasToHide = *app.find("Canvas")->get<CanvasGroup>(),
                                                         .player = films.player,
                                                         .url = link});
}

void build(App& app) {
  app.create("Main Camera").add<Camera>();
  Object& screen = canvas(app, "Canvas", 0, kUnitsWide);
  screen.add<CanvasGroup>();

  Object& map = widget(screen, "OdysseyMenu", {kCentre, {0, 0}, {0, 0}}).object();
  map.get<Box>()->stretch();
  Object& mapView = widget(map, "MapView", {kCentre, {0, 0}, {0, 0}}).object();
  mapView.get<Box>()->stretch();
  Box& content = widget(mapView, "MapContent", {kBottom, {0, 0}, {kMapWide, kMapHigh}});
  content.pivot = {0.5f, 0};
  content.setAnchored({0, 0});
  auto& scroll = mapView.add<ScrollView>();
  scroll.content = content;
  addMapPicture(content.object());
  std::array<Object*, 8> sections{};
  for (std::size_t i = 0; i < sections.size(); ++i)
    sections[i] = &widget(content.object(), "Section" + std::to_string(i + 1),
                          {kBottom, {0, kSectionMiddles[i]}, {kMapWide, 1440}})
                       .object();
  std::vector<OdysseyLevelNode*> islands;
  for (const CampaignNode& node : campaign::nodes())
    islands.push_back(&addIsland(*sections[std::size_t(node.section - 1)], node));
  CanvasGroup& zoomCover = cover(map, "ZoomCover", Color::hex(0x1E608C), 0);

  Object& glory = widget(screen, "GloryMenuBtn", {kTop, {0, -75}, {600, 104}}).object();
  gloryMeter(glory);
  Button& help = button(screen, "HelpBtn", {kTopRight, {-100, -90}, {130, 130}}, "?", "button.round");
  Button& back = wayBack(screen, "Back", {kTopLeft, {100, -90}, {130, 130}});
  const auto further = [&](const char* name, float y, const char* icon) -> Button& {  // beside the islands
    Button& made = iconButton(screen, name, {kBottomRight, {-80, y}, {110, 110}}, icon);
    group(made.object(), 0, false);
    return made;
  };
  Button &up = further("Upwards", 208, "icon.up"), &down = further("Downwards", 80, "icon.down");
  CanvasGroup& white = cover(screen, "WhiteCover", {1, 1, 1}, 1);

  auto& menu = map.add<OdysseyMenu>(OdysseyMenu::Parts{.map = map,
                                                       .scroll = scroll,
                                                       .content = content,
                                                       .zoomCover = zoomCover,
                                                       .whiteCover = white,
                                                       .glory = group(glory, 1, false),
                                                       .help = help.object().add<CanvasGroup>(),
                                                       .upwards = *up.object().get<CanvasGroup>(),
                                                       .downwards = *down.object().get<CanvasGroup>(),
                                                       .versusPanels = versusPanels(app),
                                                       .power = addPowerCard(canvas(app, "PowerCards", 2))});
  for (OdysseyLevelNode* each : islands)
    each->object().get<Button>()->pressed.add(&menu, [&menu] { menu.IslandPressed(); });
  back.pressed.add(&menu, [&menu] { menu.BackPressed(); });
  up.pressed.add(&menu, [&menu] { menu.travel(false); });
  down.pressed.add(&menu, [&menu] { menu.travel(true); });
  addHelp(app, help, menu);
}

}  // namespace

void addOdyssey(App& app) {
  addOdysseySprites();
  addGlorySprites();
  addLockIcon(app);
  addOdysseyTemplates(app);
  app.addScene("Odyssey", build);
}

}  // namespace scenes
