// What the runtime costs a frame: look-ups, hooks, waiting sequences, tweens. "new" counts allocations a round.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "app/godselect/versus_panels.h"
#include "engine/rules/kelvarion_game.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/screens.h"
#include "runtime/app.h"
#include "runtime/assets.h"
#include "runtime/renderer.h"
#include "runtime/tween.h"
#include "scenes/all_screens.h"

namespace {
// Runs on for the whole program, set-up included, so only differences between two readings mean
// anything.
std::uint64_t allocations = 0;
}
// Replaces the global operator for the whole program. The standard array and nothrow forms end up
// here too, so they are counted as well.
[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// The memory comes from malloc, so both forms of delete have to hand it to free.
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace runtime {
namespace {

constexpr int kObjects = 10'000, kSequences = 5'000;

struct Piece : Component {};
struct Indicator : Component {
  void frameStep() override { ++steps; }
  int steps = 0;
};

// A scene of many objects: every 400th carries the tag "Indicator" and a component.
struct Scene {
  App app{{.randomSeed = 1}};
  Object& board = app.create("Board");
  Scene() {
    for (int i = 0; i < kObjects; ++i) {
      // Object 7321 becomes "Grid (73,21)", the one that findByName looks for, about three
      // quarters of the way through.
      Object& o = app.create("Grid (" + std::to_string(i / 100) + "," + std::to_string(i % 100) + ")", &board);
      o.add<Piece>();
      if (i % 400 == 0) {
        o.setTag("Indicator");
        o.add<Indicator>();
      }
    }
    // What new objects cost in their first frame is paid here, before anything is measured.
    app.frame(1 / 60.0);
  }
};

// Runs the work once beforehand, so that one-time costs and buffers growing to their size stay out
// of both the time and the count. The counter is divided by the rounds: 500 allocations in 1000
// rounds show as 0.5.
template <class Work>
void measure(benchmark::State& state, Work work) {
  work();
  std::uint64_t before = allocations;
  for (auto _ : state) work();
  state.counters["new"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}

void findByName(benchmark::State& state) {
  Scene scene;
  measure(state, [&] { benchmark::DoNotOptimize(scene.app.find("Grid (73,21)")); });
}
BENCHMARK(findByName);

void findByTag(benchmark::State& state) {
  Scene scene;
  measure(state, [&] { benchmark::DoNotOptimize(scene.app.findByTag("Indicator")); });
}
BENCHMARK(findByTag);

// Objects 0, 400, 800 and so on up to 9600 carry the tag, which makes 25.
void all25ByTag(benchmark::State& state) {
  Scene scene;
  measure(state, [&] { benchmark::DoNotOptimize(scene.app.allByTag("Indicator")); });
}
BENCHMARK(all25ByTag);

void findByComponent(benchmark::State& state) {
  Scene scene;
  measure(state, [&] { benchmark::DoNotOptimize(scene.app.findComponent<Indicator>()); });
}
BENCHMARK(findByComponent);

void createAndDestroy(benchmark::State& state) {
  Scene scene;
  measure(state, [&] {
    // The frame belongs to the round, so that anything the app puts off until then is paid for
    // here and can't pile up.
    scene.app.create("Effect").add<Piece>().object().destroy();
    scene.app.frame(1 / 60.0);
  });
}
BENCHMARK(createAndDestroy);

void frameOf10000Objects(benchmark::State& state) {
  Scene scene;
  measure(state, [&] { scene.app.frame(1 / 60.0); });
}
BENCHMARK(frameOf10000Objects);

Sequence sleep() { co_await seconds(1e9); }
// The sequence keeps a reference, not a copy: the flag has to outlive it.
Sequence wait(const bool& flag) {
  co_await until([&flag] { return flag; });
}
Sequence poll() {
  for (;;) co_await nextFrame();
}

// The kinds of waiting are compared by what a frame costs with 5000 sequences of one kind: asleep
// for a time that no run reaches, testing a condition that stays false, or resumed each frame.
void frameOf5000Sequences(benchmark::State& state, Sequence (*start)()) {
  App app{{.randomSeed = 1}};
  Object& owner = app.create("GameManager");
  for (int i = 0; i < kSequences; ++i) owner.start(start());
  measure(state, [&] { app.frame(1 / 60.0); });
}
BENCHMARK_CAPTURE(frameOf5000Sequences, sleeping, sleep);
BENCHMARK_CAPTURE(frameOf5000Sequences, testing, [] {
  // Static because the sequences still refer to it after this function has returned.
  static const bool never = false;
  return wait(never);
});
BENCHMARK_CAPTURE(frameOf5000Sequences, eachFrame, poll);

void frameOf1000Tweens(benchmark::State& state) {
  App app{{.randomSeed = 1}};
  for (int i = 0; i < 1000; ++i) tween::localY(app.create("Pawn"), 1, 1).pingPong();
  measure(state, [&] { app.frame(1 / 60.0); });
}
BENCHMARK(frameOf1000Tweens);

// --- Drawing: a match as it is played. Each round is a whole frame of the game, so that whatever costs something while
// nobody does anything is seen here.

struct PlayedMatch {
  App app{{.assetsFolder = findAssets().string(), .randomSeed = 1}};
  Renderer renderer{1280, 720};
  Object* pivot = nullptr;
  Object* worker = nullptr;
  explicit PlayedMatch(const char* god = "APOLLO") {
    app.clock.utcMilliseconds = [] { return std::int64_t{1'750'000'000'000}; };  // in June it never snows
    KelvarionGame::SetLog(false);
    // The defaults come before the mode and the seats, so that they can't undo what is chosen
    // below.
    WriteStartDefaults();
    WriteMatchDefaults();
    setMode(Mode::OneDevice);
    for (int player : {0, 1}) {
      setting::seat(player).cpu = setting::Controller::Human;
      setting::seat(player).godName = player == 0 ? god : "ATLAS";
    }
    handOver(Screen::MenuMultiplayer);
    scenes::addAllScreens(app);
    app.loadScene(nameOf(Screen::MenuMultiplayer));
    constexpr int kCurtainUp = 300;
    // Five seconds of game time, in steps of a sixtieth. They run before onDraw is set, so this
    // renderer draws none of them.
    for (int i = 0; i < kCurtainUp; ++i) {
      if (auto* gods = app.findComponent<CharacterSelectVersusPanels>()) gods->goOn();  // nobody reads them
      app.frame(1 / 60.0);
    }
    pivot = app.find("CameraPivot");
    build();
    // Captures this, so the match must stay at its address while the app can still draw. The frame
    // that follows draws the finished board once before measuring.
    app.onDraw = [this](App& a) { renderer.draw(a); };
    app.frame(1 / 60.0);
  }

  // Late in a match.
  void build() {
    auto& gm = *app.findComponent<GameManager>();
    const std::string pieces[] = {gm.m_Base, gm.m_Mid, gm.m_Top, gm.m_Dome};
    // Pieces on each square, by x and then z; 4 includes the dome. Indices 0 to 4 stand for the
    // coordinates -2 to 2: heights[1][2] is 4, so square (-1, 0) gets base, middle, top and dome.
    const int heights[5][5] = {{0, 1, 2, 0, 0}, {0, 3, 4, 1, 0}, {1, 2, 0, 0, 2}, {0, 0, 1, 3, 0}, {0, 0, 0, 4, 1}};
    const auto put = [&](const std::string& name, Square s) {
      Object& thing = app.createFrom(name, app.find("Board"));
      thing.setLocalPosition(gm.pointOn(s));
      return &thing;
    };
    for (int x = 0; x < 5; ++x)
      for (int z = 0; z < 5; ++z)
        for (int& floor = gm.Buildings[{x - 2, z - 2}]; floor < heights[x][z]; ++floor)
          put(pieces[floor], {x - 2, z - 2});
    // After the buildings, since two of these squares have one floor by now. worker keeps the
    // last, on the bare square (2, 0); that is the one workerHops moves.
    for (const Square s : {Square{-2, -2}, {0, -2}, {1, 0}, {2, 0}}) worker = put(gm.m_Pawn[0], s);
  }
};

// Nothing happens; a worker hops; the view turns, so that every pixel is new.
void drawMatch(benchmark::State& state, void (*change)(PlayedMatch&, int step), const char* god = "APOLLO") {
  PlayedMatch match(god);
  int step = 0;
  measure(state, [&] {
    change(match, ++step);
    match.app.frame(1 / 60.0);
  });
}
BENCHMARK_CAPTURE(drawMatch, still, [](PlayedMatch&, int) {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(
    drawMatch, stillInTheUnderworld, [](PlayedMatch&, int) {}, "HADES")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(drawMatch, workerHops, [](PlayedMatch& m, int step) {
  // The height swings between 4.4 and 5.4; the absolute sine makes one hop of about 31 steps.
  const Vec3 at = m.worker->localPosition();
  m.worker->setLocalPosition({at.x, 4.4f + std::abs(std::sin(float(step) * 0.1f)), at.z});
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(drawMatch, viewTurns, [](PlayedMatch& m, int step) {
  m.pivot->setLocalAngles({0, float(step) * 0.5f, 0});
})->Unit(benchmark::kMillisecond);

// --- A title of fifteen large layers that sway: clouds with soft edges over sky, sea and grass. Kept as pixels they
// cost little; at 15 steps a second all of them have to stay below a tenth of a core, that is 6.6 ms a step.

struct Title {
  App app{{.randomSeed = 1}};
  Renderer renderer{1280, 720};
  std::vector<Box*> layers;
  // The pictures point to these two sprites, so they have to live as long as the layers are drawn.
  Sprite sky{"sky", [](Painter& p, Rect r, Color tint) {
               p.rounded(r, 0, {Color::hex(0xCEECF2) * tint, Color::hex(0x60B0CE) * tint});
             }};
  Sprite cloud{"cloud", [](Painter& p, Rect r, Color tint) {
                 for (int i = 0; i < 40; ++i) {
                   // Forty overlapping puffs from the left edge to the right, 0.4 to 0.7 of the
                   // height in size: 200 to 350 in a layer 500 high.
                   const float size = r.height * (0.4f + 0.05f * float(i % 7));
                   const float x = r.x + (r.width - size) * float(i) / 39;
                   p.shadow({x, r.y + r.height * 0.1f, size, size}, size / 2, size / 3, Color{1, 1, 1, 0.8f} * tint);
                 }
               }};
  explicit Title(bool keeps) {
    Object& canvas = app.create("Canvas");
    canvas.add<Canvas>();
    for (int i = 0; i < 15; ++i) {
      Object& o = app.create("layer", &canvas);
      Box& box = o.add<Box>();
      // Layer 0 is the large background, 3, 6, 9 and 12 are wide strips, and the other ten are
      // smaller.
      box.size = i == 0 ? Vec2{2700, 3200} : i % 3 == 0 ? Vec2{2700, 400} : Vec2{900, 500};
      // The remainders scatter the layers the same way in every run: layer 1 lands at (-303,
      // -289).
      box.setAnchored({float(i * 397 % 1400) - 700, i == 0 ? 0 : float(i * 211 % 800) - 500});
      auto& picture = o.add<Picture>();
      picture.sprite = i % 5 == 0 ? &sky : &cloud;
      picture.keepPixels = keeps;
      layers.push_back(&box);
    }
    // The first drawing happens here, outside the measurement.
    renderer.draw(app);
  }
  void sway(int step) {
    for (std::size_t i = 0; i < layers.size(); ++i) {
      const float t = float(step) * 0.07f + float(i);
      // Small steps in a slowly turning direction add up to a circle of radius 0.8 / 0.07, about
      // 11, so that no layer drifts away. One round takes some 90 steps, and each layer is a
      // radian ahead of the one before.
      layers[i]->setAnchored(layers[i]->anchored() + Vec2{std::cos(t), std::sin(t)} * 0.8f);
      if (i % 4 == 1) layers[i]->object().setLocalAngles({0, 0, std::sin(t)});  // some hang on a pivot
    }
  }
};
void drawTitle(benchmark::State& state, bool keeps) {
  Title title(keeps);
  int step = 0;
  measure(state, [&] {
    title.sway(++step);
    // Draws directly instead of running a frame of the app, so the figure is for swaying and
    // drawing alone.
    title.renderer.draw(title.app);
  });
}
BENCHMARK_CAPTURE(drawTitle, kept, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(drawTitle, anew, false)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace runtime

// With "--picture FILE" it saves the board that drawMatch measures, to see what the figures are for.
int main(int count, char** words) {
  // Both picture options are handled before the benchmark library sees the words, as it would
  // refuse them as unrecognized.
  if (count == 3 && std::string(words[1]) == "--title") {
    runtime::Title title(true);
    return runtime::savePicture(title.app, words[2], 1280, 720) ? 0 : 1;
  }
  if (count == 3 && std::string(words[1]) == "--picture") {
    runtime::PlayedMatch match;
    return runtime::savePicture(match.app, words[2], 1280, 720) ? 0 : 1;
  }
  // Takes the library's own flags out of the words; whatever is left then ends the program with 1.
  benchmark::Initialize(&count, words);
  if (benchmark::ReportUnrecognizedArguments(count, words)) return 1;
  benchmark::RunSpecifiedBenchmarks();
}
