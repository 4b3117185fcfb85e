// Measures the cost of the frame rate display in each frame.

#include "devtools/frames/frame_display.h"

#include <benchmark/benchmark.h>

#include "engine/canvas/ui.h"
#include "engine/render/scene_drawer.h"

namespace {

// Runs once with the display hidden and once with rate, memory and graph shown. The display exists
// in both runs, so the difference between them is the cost of showing it.
void Frame(benchmark::State& state) {
  engine::Engine engine;
  const auto renderer = engine::MakeNullRenderer();
  const engine::SceneDrawer drawer(*renderer);
  engine::Ui ui;
  devtools::FrameDisplay& display = devtools::CreateFrameDisplay(*renderer);
  const bool isShown = state.range(0) != 0;
  display.ShowRate(isShown);
  display.ShowMemory(isShown);
  display.ShowGraph(isShown);
  // Only the steps are timed; the setup above is not.
  for (auto _ : state) engine.Step(1 / 30.f);
}
BENCHMARK(Frame)->ArgName("shown")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
