// What the runtime costs a frame: look-ups, hooks, waiting sequences, tweens. "new" counts allocations a round.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "runtime/app.h"
#include "runtime/tween.h"

namespace {
std::uint64_t allocations = 0;
}
[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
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
      Object& o = app.create("Grid (" + std::to_string(i / 100) + "," + std::to_string(i % 100) + ")", &board);
      o.add<Piece>();
      if (i % 400 == 0) {
        o.setTag("Indicator");
        o.add<Indicator>();
      }
    }
    app.frame(1 / 60.0);
  }
};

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
Sequence wait(const bool& flag) {
  co_await until([&flag] { return flag; });
}
Sequence poll() {
  for (;;) co_await nextFrame();
}

void frameOf5000Sequences(benchmark::State& state, Sequence (*start)()) {
  App app{{.randomSeed = 1}};
  Object& owner = app.create("GameManager");
  for (int i = 0; i < kSequences; ++i) owner.start(start());
  measure(state, [&] { app.frame(1 / 60.0); });
}
BENCHMARK_CAPTURE(frameOf5000Sequences, sleeping, sleep);
BENCHMARK_CAPTURE(frameOf5000Sequences, testing, [] {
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

}  // namespace
}  // namespace runtime

BENCHMARK_MAIN();
