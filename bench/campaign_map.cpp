// What the campaign's map costs a frame at 1280×720 on one core, while a player flings it from end to end in seven
// seconds. The window needs some milliseconds of its own to show a frame: beyond 13 here it comes late.
#include <algorithm>
#include <cstdio>
#include <utility>
#include <vector>

#include "match/catalogue/campaign.h"
#include "match/catalogue/first_run.h"
#include "runtime/assets.h"
#include "runtime/driver.h"
#include "runtime/jobs.h"
#include "runtime/renderer.h"
#include "runtime/widgets.h"
#include "scenes/god_selection.h"
#include "scenes/match_scene.h"
#include "scenes/odyssey.h"

using namespace runtime;

namespace {

double milliseconds() { return double(timeComputed().count()) * 1e-3; }

}  // namespace

int main() {
  Driver game{{.assetsFolder = findAssets().string(), .randomSeed = 1}};
  App& app = game.app();
  WriteStartDefaults();
  WriteMatchDefaults();
  for (const CampaignNode& node : campaign::nodes()) campaign::earnTrophy(node);
  scenes::addMatchScene(app);
  scenes::addGodSelection(app);
  scenes::addOdyssey(app);

  Renderer renderer{1280, 720};
  std::vector<double> took;
  double last = milliseconds();
  app.onDraw = [&](App&) {
    renderer.draw(app);
    const double now = milliseconds();
    took.push_back(now - std::exchange(last, now));
  };
  game.open("Odyssey");
  game.run(3);
  std::printf("opening: %.0f ms\n", *std::ranges::max_element(took));

  for (const bool down : {true, false}) {
    took.clear();
    while (took.size() < 60 * 7) {
      game.drag({960, down ? 300.f : 700.f}, {960, down ? 700.f : 300.f}, 12);
      game.run(0.5);
    }
    std::ranges::sort(took, std::greater());
    std::printf("%s: %td of %zu frames take more than 13 ms; the longest %.0f, %.0f, %.0f; half of them up to %.1f\n",
                down ? "down" : "up", std::ranges::count_if(took, [](double t) { return t > 13; }), took.size(),
                took[0], took[1], took[2], took[took.size() / 2]);
  }
}
