#include "scenes/menu_parts.h"

#include "app/odyssey/glory_display.h"
#include "app/shell/achievements_menu.h"
#include "app/shell/back_key.h"
#include "app/shell/lock_icon.h"
#include "app/title/menu_script.h"
#include "runtime/model.h"
#include "scenes/parts.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;

namespace {

class Leaves : public Component {
 public:
  void begin() override { start(leave()); }

 private:
  Sequence leave() {
    co_await seconds(3);
    object().destroy();
  }
};

}  // namespace

void leaveSoon(Object& notice) { notice.add<Leaves>(); }

Object& menuCamera(App& app) {
  Object& camera = app.create("Main Camera");
  camera.add<Camera>().background = Color::hex(0x1E608C);
  camera.add<MenuScript>();
  return camera;
}

Button& wayBack(Object& parent, std::string name, const Place& place, const Label& leadsTo) {
  Button& made = iconButton(parent, std::move(name), place, "icon.left");
  made.object().add<WayBack>();
  if (leadsTo.text.empty()) return made;
  const Vec2 size{260, place.size.y};
  Text& words = text(made.object(), "LeadsTo", {kRight, {14 + size.x / 2, 0}, size}, std::move(leadsTo), 30,
                     color::kMarble, Font::kTitle);
  words.align = Align::kLeft;
  words.shadow = color::kNight;
  words.automaticSize = true;
  words.smallest = 20, words.largest = 30;
  return made;
}

void achievementsPanel(App& app, Button& enable) {
  Object& layer = canvas(app, "AchievementsCanvas", 5);
  Object& menu = widget(layer, "AchievementsMenu", {kCentre, {0, 0}, {1920, 1080}}).object();
  menu.get<Box>()->stretch();
  menu.add<CanvasGroup>();
  picture(menu, "Dim", {kCentre, {0, 0}, {1920, 1080}}, "dim").object().get<Box>()->stretch();
  Object& card = picture(menu, "Card", {kCentre, {0, 1080}, {900, 720}}, "panel.gold").object();
  text(card, "Title", {kTop, {0, -90}, {800, 90}}, Words("ACHIEVEMENTS"), 56, color::kInk, Font::kTitle);
  Text& signedOut = text(card, "SignedOut", {kCentre, {0, -50}, {740, 140}},
                         Words("To compare your rating with others you need a server."), 36, color::kSoftInk);
  Button& achievements = button(card, "Achievements", {kCentre, {0, 110}, {520, 120}}, Words("ACHIEVEMENTS"));
  Button& ratings = button(card, "Leaderboard", {kCentre, {0, -40}, {520, 120}}, Words("RATINGS"));
  Button& resume = button(card, "btnResume", {kBottom, {0, 110}, {460, 116}}, Words("BACK"), "button.main");
  resume.object().add<WayBack>();
  menu.add<MainMenuAchievementController>(MainMenuAchievementController::Parts{.btnEnable = enable,
                                                                               .btnResume = resume,
                                                                               .btnAchievements = achievements,
                                                                               .btnLeaderboard = ratings,
                                                                               .signedOut = signedOut.object()});
}

// --- The campaign's signs

void addLockIcon(App& app) {
  const auto lock = [](const char* name, const char* shape, bool ring) {
    addSprite(name, [=](Painter& p, Rect r, Color tint) {
      if (ring) p.ring(r.centre(), r.width * 0.66f, r.width * 0.05f, color::kGold * tint);
      if (const Sprite* sign = findSprite(shape)) sign->draw(p, r, tint);
    });
  };
  lock("Odyssey_LockStarting", "lock.iron", false);  // gold stands for a god who is to be won
  lock("om_lockIcon_odyssey", "lock.closed", true);
  lock("om_lockIcon_color_odyssey", "lock.open", true);
  app.addTemplate("OdysseyLockIconPrefab", [](Object& o) {
    asWidget(o, {kCentre, {0, 0}, {136, 136}});
    auto& look = o.add<Picture>();
    look.keepPixels = true;
    look.takesTaps = false;
    o.add<OdysseyLockIcon>();
  });
}

void addGlorySprites() {
  addSprite("glory.point", [](Painter& p, Rect r, Color tint) {
    drawMedal(p, r, color::kGold, tint);
    const float size = r.width * 0.62f;
    Pen(p, {r.centre().x - size / 2, r.centre().y - size / 2, size, size}, color::kMarble * tint).star({0, 0}, 1);
  });
  addSprite("glory.meter", [](Painter& p, Rect r, Color tint) {
    drawPlate(p, r, r.height / 2, {Color::hex(0x0E1C2A), Color::hex(0x1E3448)}, Color::hex(0x5A6B7A), 3, tint);
  });
  addSprite("glory.fill", [](Painter& p, Rect r, Color tint) {
    const Rect inner{r.x + 5, r.y + 5, r.width - 10, r.height - 10};
    p.rounded(inner, inner.height / 2, {Color::hex(0xE2B24A) * tint, Color::hex(0xA87414) * tint});
  });
}

Object& gloryMeter(Object& parent) {
  Object& meter = picture(parent, "GloryMeter", {kCentre, {0, 0}, {600, 104}}, "ribbon").object();
  picture(meter, "Sign", {kLeft, {62, 0}, {76, 76}}, "glory.point").takesTaps = false;
  Object& back = picture(meter, "GloryMeterBack", {kCentre, {-34, 0}, {300, 46}}, "glory.meter").object();
  Picture& fill = picture(back, "Fill", {kCentre, {0, 0}, {300, 46}}, "glory.fill");
  fill.fills = Picture::kRight;
  Text& points = text(back, "Points", {kCentre, {0, 1}, {280, 50}}, "", 38, color::kMarble, Font::kTextBold);
  points.shadow = {0, 0, 0, 0.6f};
  Text& timer = text(meter, "Timer", {kRight, {-100, 0}, {170, 60}}, "", 34, color::kMarble, Font::kTextBold);
  meter.add<GlorySystem>(GlorySystem::Parts{fill, points, timer});
  return meter;
}

}  // namespace scenes
