#include "scenes/menu_parts.h"

#include "app/shell/achievements_menu.h"
#include "app/shell/back_key.h"
#include "app/shell/menu_script.h"
#include "runtime/model.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

Object& menuCamera(App& app) {
  Object& camera = app.create("Main Camera");
  camera.add<Camera>().background = Color::hex(0x1E608C);
  camera.add<MenuScript>();
  return camera;
}

void achievementsPanel(App& app, Button& enable) {
  Object& layer = canvas(app, "AchievementsCanvas", 5);
  Object& menu = widget(layer, "AchievementsMenu", {kCentre, {0, 0}, {1920, 1080}}).object();
  menu.get<Box>()->stretch();
  menu.add<CanvasGroup>();
  picture(menu, "Dim", {kCentre, {0, 0}, {1920, 1080}}, "dim").object().get<Box>()->stretch();
  Object& card = picture(menu, "Card", {kCentre, {0, 1080}, {900, 720}}, "panel.gold").object();
  text(card, "Title", {kTop, {0, -90}, {800, 90}}, "ACHIEVEMENTS", 56, color::kInk, Font::kTitle);
  Text& signedOut = text(card, "SignedOut", {kCentre, {0, 40}, {740, 260}},
                         "Achievements and ratings need an account, and there is none yet.", 36, color::kSoftInk);
  Button& achievements = button(card, "Achievements", {kCentre, {0, 110}, {520, 120}}, "ACHIEVEMENTS");
  Button& ratings = button(card, "Leaderboard", {kCentre, {0, -40}, {520, 120}}, "RATINGS");
  Button& resume = button(card, "btnResume", {kBottom, {0, 110}, {460, 116}}, "BACK", "button.main");
  resume.object().add<WayBack>();
  menu.add<MainMenuAchievementController>(MainMenuAchievementController::Parts{.btnEnable = enable,
                                                                               .btnResume = resume,
                                                                               .btnAchievements = achievements,
                                                                               .btnLeaderboard = ratings,
                                                                               .signedOut = signedOut.object()});
}

}  // namespace scenes
