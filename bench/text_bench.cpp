// Measures the cost of a long label when its text changes, and of a canvas when nothing changes.

#include <benchmark/benchmark.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_tree.h"
#include "engine/canvas/text.h"
#include "engine/canvas/ui.h"
#include "engine/unicode/utf8.h"
#include "tests/support/allocations.h"

namespace {

using namespace engine;

struct Stage {
  Stage() {
    Object& root = Object::Create("Canvas");
    canvas = root.Add<Canvas>();
  }
  Text& Label(glm::vec2 size) {
    Text& text = Object::Create("label", &canvas->object()).Add<Text>();
    text.rect().SetSizeDelta(size);
    return text;
  }
  Engine engine;
  Ui ui;
  Ref<Canvas> canvas;
};

// Returns a text of 500 different characters. Another `first` gives the same characters in another order.
std::string Japanese(int first) {
  std::u32string text;
  for (int i = 0; i < 500; ++i) text += static_cast<char32_t>(0x4E00 + (first + i) % 500 * 7);
  return EncodeUtf8(text);
}

// Measures the time from a new text to its mesh.
void NewText(benchmark::State& state) {
  Stage stage;
  Text& label = stage.Label({480, 900});
  const std::string texts[] = {Japanese(0), Japanese(100)};
  std::size_t next = 0;
  for (int i = 0; i < 3; ++i) {
    label.SetText(texts[next++ % 2]);
    stage.ui.Update();
  }
  for (auto _ : state) {
    label.SetText(texts[next++ % 2]);
    stage.ui.Update();
  }
  state.counters["characters"] = label.layout().characters.size();
  state.counters["lines"] = label.layout().lines.size();
  state.counters["triangles"] = stage.canvas->tree().items().at(0).mesh->indices.size() / 3;
}
BENCHMARK(NewText)->Unit(benchmark::kMicrosecond);

// Measures text whose glyphs were never drawn before.
void FirstTime(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    Stage stage;
    Text& label = stage.Label({480, 900});
    stage.ui.Update();
    state.ResumeTiming();
    label.SetText(Japanese(0));
    stage.ui.Update();
  }
}
BENCHMARK(FirstTime)->Unit(benchmark::kMicrosecond);

void IdleFrame(benchmark::State& state) {
  Stage stage;
  for (int i = 0; i < state.range(0); ++i) stage.Label({100, 30}).SetText("名前");
  for (int i = 0; i < 3; ++i) stage.engine.Step(1 / 30.f);
  const std::size_t before = allocations;
  for (auto _ : state) stage.engine.Step(1 / 30.f);
  state.counters["allocations"] = static_cast<double>(allocations - before) / state.iterations();
}
BENCHMARK(IdleFrame)->ArgName("labels")->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
