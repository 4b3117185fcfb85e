// Measures a frame of a busy scene, and checks that an idle one allocates no memory.

#include <benchmark/benchmark.h>

#include "engine/scene/object.h"
#include "tests/support/allocations.h"

namespace {

using namespace engine;

struct Mover : Component {
  void OnUpdate() override { at += 1; }
  Steps Wait() {
    // A wait lasts 30,000 steps of a thirtieth of a second, so the routines are nearly always
    // asleep.
    for (;;) co_await Seconds{1000};
  }
  float at = 0;
};

void Frame(benchmark::State& state) {
  Engine engine;
  for (int i = 0; i < state.range(0); ++i) Object::Create("mover").Add<Mover>();
  Mover& owner = Object::Create("owner").Add<Mover>();
  // All routines belong to one object, apart from the many movers that update.
  for (int i = 0; i < state.range(1); ++i) owner.Run(owner.Wait());
  // These steps come before the counter is read, so memory taken while the scene starts up isn't
  // counted.
  for (int i = 0; i < 3; ++i) engine.Step(1 / 30.f);

  const std::size_t before = allocations;
  for (auto _ : state) engine.Step(1 / 30.f);
  // The average per step; 0 means that no measured step allocated.
  state.counters["allocations"] = static_cast<double>(allocations - before) / state.iterations();
}
BENCHMARK(Frame)->ArgNames({"objects", "routines"})->Args({10000, 1000})->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
