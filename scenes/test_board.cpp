#include "scenes/test_board.h"

#include "app/shell/back_key.h"
#include "net/online/local_host.h"
#include "runtime/words.h"
#include "scenes/match_world.h"
#include "scenes/parts.h"
#include "tools/dev/panel/test_panel.h"
#include "tools/dev/panel/update_board.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr Vec2 kControl{160, 50};
constexpr Place kHidden{kBottom, {44, 150}, kControl};  // until a god needs it, and then beside his player's list

// --- The position

std::vector<Ref<TextField>> addCells(Object& screen) {
  std::vector<Ref<TextField>> cells;
  for (int i = 0; i < 25; ++i) {
    const Vec2 middle{86 + 76 * float(i % 5), -86 - 56 * float(i / 5)};
    TextField& cell = textField(screen, "InputField" + std::to_string(i + 1), {kTopLeft, middle, {70, 50}}, "");
    cell.longest = 6;
    cells.emplace_back(cell);
  }
  return cells;
}

TextField& captioned(Object& screen, std::string name, float x, const Label& caption) {
  text(screen, name + "Caption", {kTopLeft, {x, -372}, {130, 26}}, std::move(caption), 20);
  return textField(screen, std::move(name), {kTopLeft, {x, -412}, {122, 50}}, "");
}

// --- The gods

Slider& addSlider(Object& screen, std::string name, int low, int high) {
  Slider& made = slider(screen, std::move(name), kHidden);
  made.low = float(low), made.high = float(high), made.whole = true;
  return made;
}

// With its value beside it.
Slider& addCounter(Object& screen, std::string name, int most) {
  Slider& made = addSlider(screen, std::move(name), 0, most);
  text(made.object(), "Value", {kRight, {24, 0}, {40, 50}}, "", 26, color::kMarble, Font::kTitle);
  return made;
}

struct Power {
  God god;
  const char* name;
};
constexpr Power kOncePowers[] = {{God::Bellerophon, "BellerophonPower"},
                                 {God::Achilles, "AchillesPower"},
                                 {God::Atalanta, "AtalantaPower"},
                                 {God::Jason, "JasonPower"},
                                 {God::Odysseus, "OdysseusPower"},
                                 {God::Adonis, "AdonisPower"},
                                 {God::Medea, "MedeaPower"},
                                 {God::Heracles, "HeraclesPower"},
                                 {God::Polyphemus, "PolyphemusPower"},
                                 {God::Theseus, "TheseusPower"}};

Toggle& addPower(Object& screen, std::string name, const Label& caption) {
  Toggle& made = toggle(screen, std::move(name), kHidden, std::move(caption));
  made.object().child("Label")->get<Text>()->tint = color::kMarble;
  return made;
}

// --- Everything else

ProgressBar& addProgress(Object& screen) {
  Object& bar = widget(screen, "AIProgressBar", {kTopLeft, {366, -454}, {608, 16}}).object();
  picture(bar, "FillerBg", {kCentre, {0, 0}, {608, 16}}, "slider.track");
  Picture& fill = picture(bar, "Filler", {{0, 0.5f}, {0, 0}, {0, 16}}, "slider.fill");
  auto& progress = bar.add<ProgressBar>();
  progress.fill = fill.object().get<Box>();
  return progress;
}

Text& line(Object& parent, std::string name, const Place& place, float size, Font font = Font::kTitle) {
  Text& made = text(parent, std::move(name), place, "", size, color::kMarble, font);
  made.shadow = {0, 0, 0, 0.6f};
  return made;
}

TestPanel& addPanel(Object& screen, NewAI& ai) {
  Object& background = picture(screen, "Background", {kTop, {0, -110}, {700, 70}}, "ribbon").object();
  TestPanel::Parts parts{.InputField = addCells(screen),
                         .ActivePlayer = captioned(screen, "ActivePlayer", 112, say("player 0 or 1")),
                         .AILevel = captioned(screen, "AILevel", 238, say("level")),
                         .Result = captioned(screen, "Result", 364, say("score")),
                         .TurnNumber = line(screen, "TurnNumber", {kTop, {0, -40}, {900, 50}}, 30),
                         .Winner = line(screen, "Winner", {kTop, {0, -110}, {700, 70}}, 40),
                         .Actions = line(screen, "Actions", {kBottom, {0, 28}, {1500, 44}}, 34, Font::kTextBold),
                         .winnerBackground = background,
                         .AIGod = {},
                         .AIGodName = {},
                         .AeolusWind = addSlider(screen, "AeolusWind", 1, 8),
                         .SirenToken = addSlider(screen, "SirenToken", 1, 8),
                         .ClioBuild = addCounter(screen, "ClioBuild", 6),
                         .MorpheusBuild = addCounter(screen, "MorpheusBuild", 10),
                         .GaeaPawn = addCounter(screen, "GaeaPawn", 4),
                         .DionysusPower = addPower(screen, "DionysusPower", say("controls")),
                         .controls = {},
                         .CalculateMove = button(screen, "CalculateMove", {kTopLeft, {560, -86}, {220, 54}},
                                                 say("PLAY A TURN"), "button.main"),
                         .ai = ai};
  for (const int player : {0, 1}) {
    const auto seat = std::size_t(player);
    const std::string number = std::to_string(player + 1);
    const float y = player == 0 ? 150 : 81;
    parts.AIGod[seat] = dropDown(screen, "AIGod" + number, {kBottom, {-130, y}, {170, 56}}, {});
    parts.AIGodName[seat] = line(screen, "AIGodName" + number, {kBottom, {300, y}, {260, 50}}, 26);
  }
  const auto control = [&](God god, Component& widget) {
    parts.controls.push_back({god, *widget.object().get<Box>()});
  };
  control(God::Aeolus, *parts.AeolusWind);
  control(God::Siren, *parts.SirenToken);
  control(God::Clio, *parts.ClioBuild);
  control(God::Morpheus, *parts.MorpheusBuild);
  control(God::Gaea, *parts.GaeaPawn);
  control(God::Dionysus, *parts.DionysusPower);
  for (const Power& power : kOncePowers) control(power.god, addPower(screen, power.name, say("power used")));
  return screen.add<TestPanel>(std::move(parts));
}

void addButtons(Object& screen, TestPanel& panel, UpdateBoard& preview) {
  float y = -86;
  const auto add = [&](const char* name, const Label& caption) -> Button& {
    return button(screen, name, {kTopLeft, {560, y -= 62}, {220, 54}}, std::move(caption));
  };
  screen.child("CalculateMove")->get<Button>()->pressed.add(&panel, [&panel] { panel.SimulateAI(); });
  add("Reset", say("RESET")).pressed.add(&panel, [&panel] { panel.ResetAI(); });
  add("Score", say("SCORE")).pressed.add(&panel, [&panel] { panel.CurrentBoardScore(); });
  add("Climb3", say("CLIMB TO 3")).pressed.add(&panel, [&panel] { panel.TestPath(); });
  add("Climb2", say("CLIMB THE EDGE")).pressed.add(&panel, [&panel] { panel.TestPath2(); });
  Button& leave = add("Leave", say("LEAVE"));
  leave.pressed.add(&preview, [&preview] { preview.StopSimulation(); });
  leave.object().add<WayBack>();
}

void build(App& app) {
  Object& screen = canvas(app, "Canvas");
  buildMatchWorld(app);
  Object& view = *app.find("CameraPivot");
  view.setLocalAngles({});  // the far row is far
  view.setPosition({-3, 0, 0});
  picture(screen, "Plate", {kTopLeft, {366, -252}, {672, 452}}, "panel");
  TestPanel& panel = addPanel(screen, screen.add<NewAI>(addProgress(screen)));
  UpdateBoard& preview = app.create("Preview", app.find("Board")).add<UpdateBoard>(panel);
  addButtons(screen, panel, preview);
  app.create("NetworkManager").add<NetworkManagerHUDCustom>();
}

}  // namespace

void addTestBoard(App& app) { app.addScene("MenuMultiplayer2", build); }

}  // namespace scenes
