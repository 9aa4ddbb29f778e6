// How long a frame of the god selection takes at 1280×720 on one core: all 68 tiles being scrolled, a page sliding to
// the other player, and at rest.
#include "scenes/god_selection.h"

#include <benchmark/benchmark.h>

#include <cmath>

#include "match/catalogue/settings.h"
#include "runtime/assets.h"
#include "runtime/driver.h"
#include "runtime/renderer.h"
#include "runtime/widgets.h"
#include "scenes/match_scene.h"

using namespace runtime;

namespace {

struct Selection {
  Driver game{{.assetsFolder = findAssets().string(), .randomSeed = 1}};
  Renderer renderer{1280, 720};

  explicit Selection(setting::PickMode mode) {
    scenes::addMatchScene(game.app());
    scenes::addGodSelection(game.app());
    setting::pickMode = mode;
    game.open("CharacterSelect");
    game.run(1.5);
    renderer.draw(game.app());
  }
  template <class Change>
  void measure(benchmark::State& state, Change change) {
    int step = 0;
    for (auto _ : state) {
      change(step++);
      game.frames();
      renderer.draw(game.app());
    }
  }
};

void scroll(benchmark::State& state) {
  Selection s(setting::PickMode::Tutorial);
  auto& view = *s.game.object("ScrollView").get<ScrollView>();
  // From the first row to the last in five seconds, and back.
  s.measure(state, [&](int step) { view.setPosition({0, std::abs(float(step % 600) / 300 - 1)}); });
}
BENCHMARK(scroll)->Unit(benchmark::kMillisecond);

void slideToTheOtherPlayer(benchmark::State& state) {
  Selection s(setting::PickMode::Local);
  Object& strip = s.game.object("Panels");
  s.measure(state, [&](int step) { strip.setLocalPosition({-float(step % 64) * 40, 0, 0}); });
}
BENCHMARK(slideToTheOtherPlayer)->Unit(benchmark::kMillisecond);

void rest(benchmark::State& state) {
  Selection s(setting::PickMode::Local);
  s.measure(state, [](int) {});
}
BENCHMARK(rest)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
