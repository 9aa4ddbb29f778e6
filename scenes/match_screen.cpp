#include "scenes/match_screen.h"

#include <string>

#include "app/shell/back_key.h"
#include "app/shell/match_lines.h"
#include "app/shell/pause_menu.h"
#include "app/shell/volume_sliders.h"
#include "app/title/menu_script.h"
#include "match/catalogue/developer.h"
#include "match/game_manager.h"
#include "match/services/bug_report.h"
#include "match/services/end_game_menus.h"
#include "match/services/panel.h"
#include "match/turn/hourglass.h"
#include "presentation/god_frames.h"
#include "runtime/animator.h"
#include "scenes/parts.h"
#include "scenes/power_card.h"
#include "scenes/versus_panels.h"

namespace scenes {

using namespace runtime;

namespace {

// --- The buttons of the gods' powers

constexpr Place kPowerPlace{kTop, {-800, -320}, {250, 115}};

void addPowerButtons(Object& screen) {
  Object& panel = widget(screen, "ControlPanel", {kCentre, {0, 0}, {1920, 1080}}).object();
  panel.get<Box>()->stretch();
  for (const PowerButtonRow& b : powerButtons()) {
    Object* made;
    if (b.press) {
      made = &button(panel, b.name, kPowerPlace, "", b.button == PowerButton::Resign ? "button.main" : "button.blue")
                  .object();
    } else {
      made = &picture(panel, b.name, kPowerPlace, "button.blue").object();
      Text& words = text(*made, "Label", {kCentre, {20, 0}, {166, 84}}, "", 26, color::kMarble, Font::kTitle);
      words.automaticSize = true, words.largest = 30;
      Object& box = picture(*made, "Background", {kLeft, {36, 0}, {40, 40}}, "toggle").object();
      Picture& mark = picture(box, "Checkmark", {kCentre, {0, 0}, {32, 32}}, "check");
      mark.takesTaps = box.get<Picture>()->takesTaps = false;
      auto& toggle = made->add<Toggle>();
      toggle.mark = mark;
      toggle.setWithoutNotify(false);
    }
    made->layer = "UI";
    made->setActive(false);
  }
}

// --- The players' frames

void addGodFrame(Object& area, int player) {
  const float side = player == 0 ? 1.f : -1.f;  // the second one is the mirror of the first
  const std::string number = std::to_string(player + 1), own = ".player" + number;
  const std::string name = "GodFrame" + number + "_Container";
  Object& frame =
      widget(area, name, {player == 0 ? kBottomLeft : kBottomRight, {-196.5f * side, 150}, {1160, 300}}).object();
  frame.add<CanvasGroup>().takesTaps = true;
  auto& c = frame.add<GodFrameController>();
  c.m_player = player;

  // Who plays, and what he has to do now.
  Picture& light = picture(frame, "TurnGlow", {kCentre, {388 * side, 0}, {384, 300}}, "glow" + own);
  c.m_GodGlow = light.object().add<CanvasGroup>();
  c.m_GodGlow->opacity = 0;
  light.takesTaps = false;
  const float podium = 300 * side;
  Object& place = widget(frame, "Podium", {kCentre, {podium, -38}, {190, 190}}).object();
  Picture& glow = picture(place, "PowerGlow", {kCentre, {0, 0}, {250, 250}}, "glow.power");
  c.m_podiumPowerActiveGlow = glow.object().add<CanvasGroup>();
  c.m_podiumPowerActiveGlow->opacity = 0;
  glow.takesTaps = false;
  // Whatever of it one taps, it tells about the god.
  Picture& god = picture(place, "God", {kCentre, {0, 0}, {180, 180}}, player == 0 ? "medal.1" : "medal.2");
  picture(god.object(), "Rim", {kCentre, {0, 0}, {204, 204}}, "rim" + own).takesTaps = false;
  c.m_GodImage = god;
  c.m_GodPower = picture(frame, "PowerIcon", {kCentre, {podium + 132 * side, -92}, {76, 76}}, "");

  Object& names = picture(frame, "NameArea", {kCentre, {388 * side, 104}, {372, 92}}, "ribbon" + own).object();
  Text& godName = text(names, "Name", {kCentre, {0, 18}, {330, 44}}, "", 32, color::kMarble, Font::kTitle);
  Text& who = text(names, "Who", {kCentre, {0, -20}, {330, 40}}, "", 26, color::kStone, Font::kTextBold);
  for (Text* line : {&godName, &who}) line->automaticSize = true, line->smallest = 16, line->largest = line->size;
  who.plain = true;  // a name that another device has sent
  c.m_GodName = godName;
  c.m_Who = who;
  c.m_WhoColor = color::kStone, c.m_YourTurnColor = color::kGold;

  iconButton(frame, "InfoButton", {kCentre, {podium + 132 * side, 8}, {90, 90}}, "icon.info").object().layer = "UI";
}

void addPowerIcons(Object& screen) {
  Object& icons = widget(screen, "GodPowerIcons", {kCentre, {0, 0}, {1920, 1080}}).object();
  icons.get<Box>()->stretch();
  auto& c = icons.add<GodPowerIconController>();
  c.ActiveImage = "power.ready", c.InactiveImage = "power.spent";
  for (int player : {0, 1}) {
    const std::string number = std::to_string(player + 1);
    const Place place{player == 0 ? kBottomLeft : kBottomRight, {player == 0 ? 393.f : -393.f, 50}, {200, 76}};
    Picture& plate = picture(icons, "GodPower" + number, place, "ribbon.player" + number);
    plate.takesTaps = false;
    plate.object().add<CanvasGroup>().opacity = 0;
    picture(plate.object(), "Star", {kCentre, {-62, 0}, {58, 58}}, "power.ready").takesTaps = false;
    text(plate.object(), "PowerState", {kCentre, {30, 0}, {120, 60}}, "", 24, color::kMarble, Font::kTextBold);
  }
}

// --- The hourglasses

void fadeBody(Object& hourglass, float opacity) { hourglass.child("Body")->get<Picture>()->tint.a = opacity; }
void fadeRim(Object& hourglass, float opacity) { hourglass.child("Rim")->get<Picture>()->tint.a = opacity; }
void turnBody(Object& hourglass, float degrees) { hourglass.child("Body")->setLocalAngles({0, 0, degrees}); }

void addHourglassClips(Animator& a) {
  a.clips["Hourglass_Hidden"] = {.tracks = {{{{0, 0}}, fadeBody}, {{{0, 0}}, fadeRim}}};
  a.clips["Hourglass_FadeIn"] = {.duration = 0.3, .tracks = {{{{0, 0}, {0.3, 1}}, fadeBody}, {{{0, 0}}, turnBody}}};
  a.clips["Hourglass_FadeOut"] = {.duration = 0.3, .tracks = {{{{0, 1}, {0.3, 0}}, fadeBody}, {{{0, 0}}, fadeRim}}};
  // Each of the others may cut off the fading in: then the body would stay unseen.
  const Clip::Track seen{{{0, 1}}, fadeBody}, noRim{{{0, 0}}, fadeRim};
  a.clips["Hourglass_Glow"] = {
      .duration = 1, .loops = true, .tracks = {seen, {{{0, 0.35f}, {0.5, 1}, {1, 0.35f}}, fadeRim}}};
  a.clips["Hourglass_GlowFadeOut"] = {.duration = 0.3, .tracks = {{{{0, 1}, {0.3, 0}}, fadeRim}}};
  a.clips["Hourglass_Flip"] = {.duration = 0.5, .tracks = {seen, noRim, {{{0, 0}, {0.5, 180}}, turnBody}}};
  a.clips["Hourglass_Undo"] = {.duration = 0.5, .tracks = {seen, noRim, {{{0, 180}, {0.5, 0}}, turnBody}}};
}

void addHourglasses(Object& screen) {
  Object& area = widget(screen, "CountdownTimerController", {kCentre, {0, 0}, {1920, 1080}}).object();
  area.get<Box>()->stretch();
  area.add<CanvasGroup>();
  auto& timer = area.add<CountdownTimerController>();
  for (int side : {0, 1}) {
    const float x = side == 0 ? -800.f : 800.f;
    Object& hourglass =
        picture(area, "Hourglass" + std::to_string(side + 1), {kTop, {x, -180}, {130, 170}}, "", {1, 1, 1, 0}).object();
    hourglass.layer = "UI";
    Picture& rim = picture(hourglass, "Rim", {kCentre, {0, 0}, {150, 190}}, "hourglass.rim", {1, 1, 1, 0});
    Picture& body =
        picture(hourglass, "Body", {kCentre, {0, 0}, {116, 156}}, side == 0 ? "hourglass.1" : "hourglass.2");
    rim.takesTaps = body.takesTaps = false;
    // On the side of the board: the buttons of a power stand below, the letter above.
    Picture& plate = picture(hourglass, "Plate", {kCentre, {side == 0 ? 156.f : -156.f, 0}, {190, 64}}, "ribbon");
    text(plate.object(), "Undo", {kCentre, {0, 0}, {160, 40}}, Words("UNDO"), 28, color::kMarble, Font::kTitle);
    timer.undoPlates[std::size_t(side)] = plate.object();
    timer.glows[std::size_t(side)] = rim.object();
    auto& fades = hourglass.add<CanvasGroup>();
    hourglass.add<Button>().pressed.add(&timer, [&timer] { timer.UndoPressed(); });
    auto& animator = hourglass.add<Animator>();
    addHourglassClips(animator);

    Object& group = widget(hourglass, "Group", {kCentre, {0, 0}, {130, 170}}).object();
    group.add<CanvasGroup>().opacity = 0;
    picture(group, "Shade", {kCentre, {0, 0}, {142, 142}}, "hourglass.shade").takesTaps = false;
    Text& shadow = text(group, "Number", {kCentre, {3, -4}, {130, 150}}, "", 100, {0, 0, 0, 0.45f}, Font::kTitle);
    text(shadow.object(), "Countdown", {kCentre, {-3, 4}, {130, 150}}, "", 100, {}, Font::kTitle);
    auto& counting = shadow.object().add<Animator>();
    counting.clips["Idle"] = {};
    counting.clips["Countdown"] = {.duration = HourglassCountdown::kStep,
                                   .loops = true,
                                   .calls = {{HourglassCountdown::kStep, [](Object& number) {
                                                number.get<HourglassCountdown>()->DecrementTime();
                                              }}}};
    shadow.object().add<HourglassCountdown>().timer = timer;

    (side == 0 ? timer.hourglass1 : timer.hourglass2) = hourglass;
    (side == 0 ? timer.countdown1 : timer.countdown2) = shadow.object();
    (side == 0 ? timer.hourglass1CanvasGroup : timer.hourglass2CanvasGroup) = fades;
  }
}

// --- Everything else

template <class Behaviour>
void line(Object& screen, std::string name, const Place& place, float size, Font font = Font::kTextBold) {
  Picture& plate = picture(screen, name, place, "ribbon");
  plate.takesTaps = false;
  Text& words =
      text(plate.object(), "Line", {kCentre, {0, 0}, place.size - Vec2{60, 10}}, "", size, color::kMarble, font);
  words.automaticSize = true;
  words.smallest = 14, words.largest = size;
  words.wraps = false;
  words.plain = true;  // players' names
  plate.object().add<Behaviour>(MatchLine::Parts{.plate = plate, .words = words});
}

void addPauseMenu(Object& screen) {
  Object& root = widget(screen, "PauseMenu", {kCentre, {0, 0}, {1920, 1080}}).object();
  root.get<Box>()->stretch();
  root.add<CanvasGroup>();
  picture(root, "Dim", {kCentre, {0, 0}, {1920, 1080}}, "dim").object().get<Box>()->stretch();

  Object& panel = picture(root, "Panel", {kCentre, {0, 1080}, {900, 800}}, "panel.gold").object();
  Text& title = text(panel, "Title", {kTop, {0, -80}, {800, 80}}, "", 56, color::kInk, Font::kTitle);
  const auto volume = [&panel](const char* name, float y, const char* icon) -> Slider& {
    picture(panel, icon, {kTop, {-300, y}, {60, 60}}, icon, color::kSoftInk).takesTaps = false;
    return slider(panel, name, {kTop, {50, y}, {540, 90}});
  };
  Button& pause = iconButton(root, "PauseButton", {kTopRight, {-65, -62}, {96, 96}}, "icon.pause");
  pause.object().add<CanvasGroup>().ignoresParents = true;
  pause.object().layer = "UI";
  Button& resume = button(panel, "btnResume", {kTop, {0, -200}, {460, 110}}, Words("RESUME"), "button.main");
  // The back key pauses, and goes on.
  pause.object().add<WayBack>();
  resume.object().add<WayBack>();
  Slider &sounds = volume("sliderSFX", -320, "icon.speaker"), &music = volume("sliderMX", -430, "icon.music");
  panel.add<VolumeSliders>(VolumeSliders::Parts{.sliderSFX = sounds, .sliderMX = music});
  Button& odyssey = button(panel, "RestartButtonOdyssey", {kTop, {0, -550}, {400, 104}}, Words("RESTART"));
  root.add<PauseMenu>(PauseMenu::Parts{
      .panel = *panel.get<Box>(),
      .title = title,
      .btnPause = pause,
      .btnResume = resume,
      .btnQuit = button(panel, "btnQuit", {kTop, {0, -672}, {400, 104}}, Words("LEAVE")),
      .btnRestart = button(panel, "btnRestart", {kTop, {-215, -550}, {400, 104}}, Words("RESTART")),
      .btnRestartSwap = button(panel, "btnRestartSwap", {kTop, {215, -550}, {400, 104}}, Words("SWAP GODS")),
      .btnRestartOdyssey = odyssey,
      .gloryText = text(odyssey.object(), "Cost", {kRight, {50, 0}, {90, 60}}, "", 36)});
  Object& pips = widget(panel, "GloryPipContainer", {kBottom, {0, 40}, {600, 30}}).object();
  for (int i = 0; i < 15; ++i) widget(pips, "Pip", {kLeft, {20 + 40 * float(i), 0}, {30, 30}});
}

// Players leave by the pause menu. This way is for the developers, who leave often.
void addQuickExit(Object& screen) {
  auto& menu = screen.add<MenuScript>();
  Button& exit = button(screen, "ExitButton", {kTopRight, {-220, -62}, {180, 84}}, Words("EXIT"));
  exit.object().layer = "UI";
  exit.pressed.add(&menu, [&menu] { menu.OnClickExitGame(); });
  exit.object().setActive(withDeveloperTools);
  Object& window = picture(screen, "QuitWindow", {kCentre, {0, 0}, {900, 360}}, "panel.gold").object();
  text(window, "Text", {kCentre, {0, 74}, {800, 130}}, Words("LEAVE THE MATCH?"), 40, color::kInk, Font::kTitle);
  button(window, "Yes", {kCentre, {-200, -80}, {340, 110}}, Words("LEAVE"), "button.main").pressed.add(&menu, [&menu] {
    menu.OnClickQuitYes();
  });
  Button& no = button(window, "No", {kCentre, {200, -80}, {340, 110}}, Words("CANCEL"));
  no.pressed.add(&menu, [&menu] { menu.OnClickQuitNo(); });
  no.object().add<WayBack>();
  window.setActive(false);
}

void addBanner(Object& screen) {
  Object& banner = picture(screen, "HandOverBanner", {kCentre, {1400, 0}, {860, 200}}, "ribbon").object();
  banner.get<Picture>()->takesTaps = false;
  text(banner, "Text", {kCentre, {0, 0}, {780, 120}}, Words("PASS THE DEVICE"), 60, color::kMarble, Font::kTitle);
  banner.add<LocalPassMessage>();
}

}  // namespace

Object& buildMatchScreen(App& app) {
  Object& screen = canvas(app, "Canvas");
  addPowerButtons(screen);

  Object& area = widget(screen, "UISafeArea", {kCentre, {0, 0}, {1920, 1080}}).object();
  area.get<Box>()->stretch();
  for (int player : {0, 1}) addGodFrame(area, player);
  addPowerIcons(screen);
  widget(screen, "Player1PanelParent", {kBottomLeft, {0, 0}, {0, 0}});
  widget(screen, "Player2PanelParent", {kBottomRight, {0, 0}, {0, 0}});
  addHourglasses(screen);
  addBanner(screen);
  line<PromptRibbon>(screen, "Prompt", {kBottom, {0, 56}, {900, 84}}, 36, Font::kTitle);  // between the two frames
  line<ResultLine>(screen, "Result", {kBottom, {0, 56}, {900, 84}}, 34);
  // The match's own instructions and result, which only tests read. Players read the two lines above.
  text(widget(screen, "Instruction", {kBottom, {0, 0}, {0, 0}}).object(), "Line", {kCentre, {0, 0}, {0, 0}}, "", 30)
      .visible = false;
  line<MatchLine>(screen, "TurnClock", {kTop, {0, -50}, {300, 60}}, 34);

  iconButton(screen, "SendEmail", {kTopLeft, {65, -62}, {96, 96}}, "icon.mail");
  widget(screen, "Done", {kCentre, {0, 0}, {0, 0}}).object().setActive(false);
  Object& window = picture(screen, "GameEndWindow", {kCentre, {0, 0}, {900, 300}}, "panel").object();
  auto& end = window.add<GameEndWindow>();
  button(window, "SwapGodButton", {kCentre, {0, 0}, {400, 104}}, Words("SWAP GODS")).pressed.add(&end, [&end] {
    end.RestartWithSwapGods();
  });
  window.setActive(false);
  addPauseMenu(screen);
  addQuickExit(screen);
  PowerCard& card = addPowerCard(screen);  // over all of it
  for (int player : {0, 1})
    for (const char* part : {"InfoButton", "Podium/God", "PowerIcon", "NameArea"}) {
      Object& tapped = *area.child(std::size_t(player))->child(part);
      Button* known = tapped.get<Button>();
      (known ? *known : tapped.add<Button>()).pressed.add(&card, [&card, player] { card.open(player); });
    }

  canvas(app, "CanvasParticles", -1);  // over the board, below all that is read and pressed
  versusPanels(app, true);
  return screen;
}

void connectMatchScreen(Object& screen, GameManager& gm) {
  for (const PowerButtonRow& b : powerButtons()) {
    Object* made = screen.child("ControlPanel")->child(b.name);
    if (b.press)
      made->get<Button>()->pressed.add(&gm, [&b, &gm] { b.press(gm); });
    else
      made->get<Toggle>()->changed.add(&gm, [&gm](bool) { gm.panel().onAtlasChanged(); });
  }
  screen.child("SendEmail")->get<Button>()->pressed.add(&gm, [&gm] { gm.bugReport().SendEmail(); });
  gm.m_TextMessage = screen.child("Instruction/Line")->get<Text>();
  gm.m_TextMessage4 = screen.child("TurnClock/Line")->get<Text>();
  auto* timer = screen.child("CountdownTimerController")->get<CountdownTimerController>();
  timer->localPassMessage = screen.child("HandOverBanner")->get<LocalPassMessage>();
  gm.CTC = timer;
}

}  // namespace scenes
