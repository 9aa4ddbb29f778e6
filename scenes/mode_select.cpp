#include "scenes/mode_select.h"

#include <string>

#include "app/title/mode_select.h"
#include "match/services/leader_board.h"
#include "runtime/model.h"
#include "runtime/renderer.h"
#include "scenes/clay_body.h"
#include "scenes/menu_parts.h"
#include "scenes/online_menu.h"
#include "scenes/parts.h"
#include "scenes/pen.h"
#include "scenes/skies.h"
#include "scenes/stones.h"

namespace scenes {

using namespace runtime;

namespace {

// The canvas has finer units; what is made for the usual ones stands on it twice as large.
constexpr float kUnitsWide = 3840, kUsual = 2;

CanvasGroup& addCover(Object& screen, const char* name, Color color) {
  Picture& cover = picture(screen, name, {kCentre, {0, 0}, {0, 0}}, "", color);
  cover.object().get<Box>()->stretch();
  auto& group = cover.object().add<CanvasGroup>();
  group.opacity = 0;
  group.takesTaps = false;
  return group;
}

// On a low screen the names and the switch below them rise, so that both stay whole.
class RisesFromEdge : public Component {
 public:
  void awaken() override { rise(); }
  void frameStep() override { rise(); }

 private:
  void rise() {
    constexpr float kLowest = 430;  // so much of them lies below the middle, with the air under the switch
    const float up = std::max(0.f, kLowest - app().screenHeight() / 2) * kUsual;
    if (object().localPosition().y != up) object().setLocalPosition({0, up, 0});
  }
};

// --- The stones

ModeSelect::Stone addStoneButton(Object& front, const char* name, float x, Stone kind) {
  const Place place{kCentre, {x, 200}, {1060, 1120}};
  constexpr float high = 10.6f;
  const Vec3 angles{30, 30, 0};
  Object& stone = view(front, name, place, high, angles, [&](Object& stage) { addStone(stage, kind); }).object();
  // Chosen, it lies in the light of the evening.
  Picture& light = view(stone, std::string(name) + "Light", {kCentre, {0, 0}, place.size}, high, angles,
                        [&](Object& stage) { addStone(stage, kind); });
  light.tint = {1, 0.92f, 0.72f};
  light.takesTaps = false;
  light.stage->object().getInChildren<DirectionalLight>()->intensity = 1.3f;
  auto& glow = light.object().add<CanvasGroup>();
  glow.opacity = 0;
  stone.add<CanvasGroup>();
  auto& button = stone.add<Button>();
  button.disabledTint = {};
  return {.button = button, .glow = glow};
}

// A switch with room for its name. On a light ground, so that nobody takes it for another button like those above it.
void drawSwitch(Painter& p, Rect r, bool on, Color tint) {
  p.shadow({r.x, r.y - 4, r.width, r.height}, r.height / 2, 12, Color{0, 0.05f, 0.1f, 0.3f});
  p.rounded(r, r.height / 2, Color::hex(0xFBF6E8) * tint);
  const float high = r.height * 0.64f, wide = high * 1.9f;
  const Rect track{r.x + r.height * 0.2f, r.y + (r.height - high) / 2, wide, high};
  p.rounded(track, high / 2, (on ? Color::hex(0x5E9E2E) : Color::hex(0x98A2A8)) * tint);
  const Vec2 knob{on ? track.x + wide - high / 2 : track.x + high / 2, track.y + high / 2};
  p.disc(knob, high * 0.41f, color::kMarble * tint);
  if (on)
    Pen(p, {track.x + high * 0.16f, track.y + high * 0.2f, high * 0.6f, high * 0.6f}, color::kMarble * tint)
        .line({{-0.5f, 0.02f}, {-0.12f, -0.4f}, {0.56f, 0.46f}}, 0.3f);
}

Object& addCaption(Object& captions, float x, const Label& words) {
  Object& ribbon = picture(captions, words.text, {kCentre, {x, -280}, {360, 72}}, "ribbon").object();
  text(ribbon, "Text", {kCentre, {0, 1}, {330, 60}}, words, 38, color::kMarble, Font::kTitle);
  return ribbon;
}

// Who taps the name means the stone.
void lead(Object& caption, const ModeSelect::Stone& stone) {
  auto& name = caption.add<Button>();
  name.pressed.add(&name, [to = runtime::Ref<Button>(stone.button)] {
    if (to && to->usable()) to->clicked();
  });
}

Toggle& addTutorialToggle(Object& captions) {
  const Place place{kCentre, {0, -370}, {500, 76}};
  Object& made = picture(captions, "TutorialToggle", place, "", {1, 1, 1, 0}).object();
  Picture& background = picture(made, "Background", {kCentre, {0, 0}, place.size}, "");
  background.takesTaps = false;
  text(made, "Label", {kCentre, {52, 1}, {370, 60}}, Words("GUIDED FIRST GAME"), 30, color::kInk, Font::kTextBold);
  auto& toggle = made.add<Toggle>();
  auto& look = made.add<TutorialModeButton>();
  look.TutOn = findSprite("guided.on");
  look.TutOff = findSprite("guided.off");
  toggle.changed.add(&look, [&look](bool) { look.ChangeBackground(); });
  return toggle;
}

// --- The clouds

CanvasGroup& addCloudsBehind(Object& screen) {
  return cloudLayer(screen, "CloudBack", {kCentre, {0, -760}, {4400, 1800}}, [](Object& stage) {
    addCloudRow(stage, {0, 5, 8}, 46, 1, 0.75f, 1);
    addCloudRow(stage, {0, 3.2f, 4}, 46, 1.5f, 0.45f, 2);
    addCloudRow(stage, {0, 0.6f, 0}, 46, 2, 0.2f, 3);
    addCloudRow(stage, {0, -3, -4}, 46, 2.4f, 0, 4);
    addCloudRow(stage, {0, -7, -8}, 46, 3, 0, 5);
  });
}

CanvasGroup& addCloudsBefore(Object& screen) {
  return cloudLayer(screen, "CloudFront", {kCentre, {0, -1300}, {4400, 1400}}, [](Object& stage) {
    addCloudRow(stage, {0, 1, 0}, 46, 2.6f, 0, 6);
    addCloudRow(stage, {0, -4, -4}, 46, 3, 0, 7);
  });
}

// They take half a second to draw: whoever comes back sees the same pixels again.
void nameViews(const Object& screen) {
  for (const Picture* made : screen.allInChildren<Picture>())
    if (made->stage) made->stage->view = "modes." + made->object().name();
}

// As soon as the screen that is there has all of its own pictures. Nobody sees these: they lie far below it, and go
// when they have been drawn.
class CloudsAhead : public Component {
 public:
  void begin() override { start(draw()); }

 private:
  Sequence draw() {
    co_await until([this] { return app().onDraw && !isBeingMade(app()) && !lacksPictures(app()); });
    Object& screen = canvas(app(), "NextScreen", 0, kUnitsWide);
    Object& below = widget(screen, "Below", {kCentre, {0, -9000}, {0, 0}}).object();
    addCloudsBehind(below);
    addCloudsBefore(below);
    nameViews(screen);
    const std::vector<Picture*> clouds = screen.allInChildren<Picture>();
    co_await until([&clouds] { return std::ranges::all_of(clouds, [](const Picture* p) { return isKept(*p); }); });
    screen.destroy();
  }
};

void build(App& app) {
  menuCamera(app);
  Object& screen = canvas(app, "Canvas", 0, kUnitsWide);
  Picture& background = sky(screen, Hour::kMorning);
  CanvasGroup& cloudBack = addCloudsBehind(screen);

  Object& front = widget(screen, "FrontElements", {kCentre, {0, 0}, {0, 0}}).object();
  front.get<Box>()->stretch();
  Object& captions = widget(front, "Captions", {kCentre, {0, 0}, {100, 100}}).object();
  captions.setLocalScale(kUsual);
  captions.add<RisesFromEdge>();
  auto& words = captions.add<CanvasGroup>();
  Object &onlineName = addCaption(captions, -590, "ONLINE"), &localName = addCaption(captions, 0, Words("LOCAL")),
         &odysseyName = addCaption(captions, 590, Words("ODYSSEY"));
  Toggle& tutorial = addTutorialToggle(captions);
  const ModeSelect::Stone online = addStoneButton(front, "StoneOnline", -1180, Stone::kOnline),
                          local = addStoneButton(front, "StoneLocal", 0, Stone::kLocal),
                          odyssey = addStoneButton(front, "StoneOdyssey", 1180, Stone::kOdyssey);
  captions.setLastSibling();  // the ship of the third stone sinks as deep as they lie
  lead(onlineName, online), lead(localName, local), lead(odysseyName, odyssey);
  CanvasGroup& cloudFront = addCloudsBefore(screen);
  nameViews(screen);

  Button& achievements = iconButton(screen, "AchievementsBtn", {kTopRight, {-170, -170}, {100, 100}}, "icon.trophy");
  achievements.object().setLocalScale(kUsual);
  auto& trophies = achievements.object().add<CanvasGroup>();
  Object& safeArea = widget(screen, "SafeAreaBackBtn", {kCentre, {0, 0}, {0, 0}}).object();
  safeArea.get<Box>()->stretch();
  Button& back = wayBack(safeArea, "BackBtn", {kTopLeft, {170, -170}, {100, 100}});
  back.object().setLocalScale(kUsual);
  auto& backGroup = back.object().add<CanvasGroup>();

  Picture& blocker = picture(screen, "RaycastBlocker", {kCentre, {0, 0}, {0, 0}}, "", {1, 1, 1, 0});
  blocker.object().get<Box>()->stretch();
  blocker.takesTaps = false;
  OnlineMenu& panel = addOnlineMenu(screen, blocker);
  CanvasGroup& white = addCover(screen, "WhiteCover", {1, 1, 1});
  CanvasGroup& black = addCover(screen, "BlackCover", {0, 0, 0});
  blocker.object().setLastSibling();  // over everything

  ModeSelect& modes = app.create("Controller")
                          .add<ModeSelect>(ModeSelect::Parts{.stone1 = online,
                                                             .stone2 = local,
                                                             .stone3 = odyssey,
                                                             .frontElements = front,
                                                             .textImageCanvasGroups = words,
                                                             .cloudBackNew = cloudBack,
                                                             .cloudFrontNew = cloudFront,
                                                             .transformBG = background,
                                                             .TutorialMode = tutorial,
                                                             .btnBack = backGroup,
                                                             .m_achievementButton = trophies,
                                                             .blackoutOverlay = black,
                                                             .whiteoutOverlay = white,
                                                             .raycastBlocker = blocker,
                                                             .onlineMenu = panel});
  panel.opened = [modes = Ref<ModeSelect>(modes)](bool open) {
    if (modes) modes->onlinePanelOpened(open);
  };
  achievementsPanel(app, achievements);
  app.create("LeaderBoard").add<LeaderBoard>().gameName = "God";  // sends what the last match has left
}

}  // namespace

void drawCloudsAhead(App& app) { app.create("CloudsAhead").add<CloudsAhead>(); }

void addModeSelect(App& app) {
  addSkies();
  addGlorySprites();
  addOnlineMenuTemplates(app);
  for (const bool on : {true, false})
    addSprite(on ? "guided.on" : "guided.off", [on](Painter& p, Rect r, Color tint) { drawSwitch(p, r, on, tint); });
  app.addScene("ModeSelect", build);
}

}  // namespace scenes
