#include "scenes/match_developer.h"

#include "runtime/words.h"
#include "scenes/parts.h"
#include "tools/dev/replay/animation_tester.h"
#include "tools/dev/replay/game_simulator.h"

namespace scenes {

using namespace runtime;

// A column at the left edge, where no square lies below it.
void addDeveloperControls(Object& screen) {
  float y = 180;  // below the buttons of the first player's power
  const auto next = [&y] { return Place{kLeft, {130, y -= 62}, {220, 54}}; };
  TextField& file = textField(screen, "GameSimulatorFileName", next(), say("log's name"));
  Button& play = button(screen, "Replay", next(), say("REPLAY"));
  Button& online = button(screen, "GameSimulatorToggleMultiplayer", next(), "Multiplayer (OFF)");
  Button& side = button(screen, "HumanOrCPU", next(), say("HUMAN OR CPU"));
  Slider& level = slider(screen, "GameSimulatorCPULevel", next());
  level.low = 1, level.high = 5, level.whole = true;
  level.setWithoutNotify(3);

  // Over the controls below REPLAY, until it is tapped away or the next replay begins.
  Object& plate = picture(screen, "ReplayFailure", {kLeft, {165, y + 62}, {290, 190}}, "panel").object();
  Text& failure = text(plate, "Words", {kCentre, {0, 0}, {262, 166}}, "", 26, color::kInk, Font::kTextBold);
  failure.plain = failure.automaticSize = true;
  failure.smallest = 18, failure.largest = 26;
  plate.add<Button>().pressed.add(&plate, [&plate] { plate.setActive(false); });
  plate.setActive(false);

  auto& simulator = screen.app()
                        .create("GameSimulator")
                        .add<GameSimulator>(GameSimulator::Parts{.fileName = file,
                                                                 .failure = failure,
                                                                 .multiplayer = *online.object().getInChildren<Text>(),
                                                                 .level = level});
  play.pressed.add(&simulator, [&simulator] { simulator.SimulateGame(); });
  online.pressed.add(&simulator, [&simulator] { simulator.ToggleMultiplayer(); });
  side.pressed.add(&simulator, [&simulator] { simulator.ToggleCPUHuman(); });

  screen.app().create("Blink", &screen).add<AnimationTester>().object().setActive(false);
}

}  // namespace scenes
