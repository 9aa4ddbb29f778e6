#include "scenes/main_menu.h"

#include "app/shell/back_key.h"
#include "app/shell/confirm_popups.h"
#include "app/shell/menu_script.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

void build(App& app) {
  auto& menu = *menuCamera(app).get<MenuScript>();
  Object& screen = canvas(app, "Canvas");

  Object& ui = widget(screen, "UI", {kCentre, {0, 0}, {1920, 1080}}).object();
  ui.get<Box>()->stretch();
  ui.add<CanvasGroup>();
  text(ui, "Logo", {kCentre, {0, 270}, {900, 260}}, "KELVARION", 120, color::kMarble, Font::kTitle);
  button(ui, "Single Player", {kCentre, {0, -140}, {416, 152}}, "PLAY", "button.main").pressed.add(&menu, [&menu] {
    menu.OnClickSinglePlayer();
  });
  button(ui, "Companion", {kCentre, {0, -310}, {416, 152}}, "COMPANION");

  Object& minor = widget(screen, "MinorButtonsLayer", {kCentre, {0, 0}, {1920, 1080}}).object();
  minor.get<Box>()->stretch();
  minor.add<CanvasGroup>();
  iconButton(minor, "SettingsButton", {kTopRight, {-70, -70}, {100, 100}}, "icon.speaker");
  Button& achievements = iconButton(minor, "AchievementsButton", {kTopRight, {-190, -70}, {100, 100}}, "icon.up");
  iconButton(minor, "CreditsButton", {kTopRight, {-310, -70}, {100, 100}}, "icon.info").pressed.add(&menu, [&menu] {
    menu.OnClickCredits();
  });

  Picture& cover = picture(screen, "ModeTransition", {kCentre, {0, 0}, {1920, 1080}}, "", Color::hex(0x96D4E8));
  cover.object().get<Box>()->stretch();
  cover.object().add<CanvasGroup>().opacity = 0;
  cover.object().setLocalScale(0);
  achievementsPanel(app, achievements);
}

void addExitQuestion(Object& o) {
  using Popup = ApplicationExitConfirmMessagePopup;
  o.add<Box>().stretch();
  o.add<CanvasGroup>();
  auto& popup = o.add<Popup>();
  picture(o, "Panel", {kCentre, {0, 0}, {900, 360}}, "panel.gold");
  text(o, "Text", {kCentre, {0, 74}, {800, 130}}, "", 40, color::kInk, Font::kTitle);
  button(o, "Confirm", {kCentre, {-200, -80}, {340, 110}}, "LEAVE", "button.main").pressed.add(&popup, [&popup] {
    popup.ConfirmQuit();
  });
  Button& cancel = button(o, "Cancel", {kCentre, {200, -80}, {340, 110}}, "CANCEL");
  cancel.pressed.add(&popup, [&popup] { popup.CancelQuit(); });
  cancel.object().add<WayBack>();
}

}  // namespace

void addMainMenu(App& app) {
  app.addTemplate("ApplicationExitConfirmMessagePrefab", addExitQuestion);
  app.addScene("MainMenu", build);
}

}  // namespace scenes
