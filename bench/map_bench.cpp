// Measures frames of the painted town over the local server's data: from the street, in near and in far view,
// with a moving camera, 300 frames each until they are drawn; then the same at the low resolution that the
// settings offer. "building" measures the street while its props appear, which happens at each new tile:
// there, the slowest frame counts. The optional argument is a prefix for the last picture of each view.
//
// "main" is the processor time of the main thread alone, and "all" that of all threads. On a busy machine,
// they are more reliable than the elapsed time. A software driver fills its pixels on other threads.

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <set>

#include "bench/bench_window.h"
#include "bench/length.h"
#include "devtools/painted_town/painted_town.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/scene_drawer.h"
#include "field/blocks/block_materials.h"

using devtools::PaintedTown;

namespace {

const int kFrames = Length(300, 5);

double ProcessorTime(clockid_t whose) {
  timespec time;
  clock_gettime(whose, &time);
  return time.tv_sec * 1e3 + time.tv_nsec * 1e-6;
}
double Now() {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
      .count();
}

// The durations of many frames in milliseconds.
struct Times {
  void Sort() {
    std::ranges::sort(whole);
    std::ranges::sort(main);
    std::ranges::sort(all);
  }
  std::string At(double part) const {
    const auto i = static_cast<std::size_t>((whole.size() - 1) * part);
    return fmt::format("{:.1f} ms (main {:.1f}, all {:.1f})", whole[i], main[i], all[i]);
  }
  std::vector<double> whole, main, all;
};

class Measurement {
 public:
  explicit Measurement(const PaintedTown::View& view) : town(view) {}

  void Frame() {
    const double begin = Now(), beginMain = ProcessorTime(CLOCK_THREAD_CPUTIME_ID),
                 beginAll = ProcessorTime(CLOCK_PROCESS_CPUTIME_ID);
    town.Advance();
    engine.Step(1 / 30.f);
    glFinish();
    times.whole.push_back(Now() - begin);
    times.main.push_back(ProcessorTime(CLOCK_THREAD_CPUTIME_ID) - beginMain);
    times.all.push_back(ProcessorTime(CLOCK_PROCESS_CPUTIME_ID) - beginAll);
  }

  engine::Engine engine;
  std::unique_ptr<engine::Renderer> renderer = [] {
    auto made = engine::MakeGlRenderer();
    field::AddBlockShaders(*made);
    return made;
  }();
  PaintedTown town;
  engine::SceneDrawer drawer{*renderer};
  Times times;
};

void Measure(const PaintedTown::View& view, float resolution, const std::string& picturePath) {
  Measurement run(view);
  engine::Camera::Main()->resolution = resolution;
  run.town.FinishProps();
  std::size_t blocks = 0;
  for (int frame = 0; frame < kFrames; ++frame) {
    run.Frame();
    std::set<std::string> seen;
    for (const auto& piece : run.town.InSight()) seen.insert(piece.shape->block_id);
    blocks += seen.size();
  }
  run.times.Sort();
  const auto& count = run.renderer->lastFrame();
  fmt::print("{}{}: {} blocks in sight, {} triangles in {} draws; p50 {}, p95 {}\n", view.name,
             resolution < 1 ? ", low resolution" : "", blocks / kFrames, count.triangles, count.draws,
             run.times.At(.5), run.times.At(.95));
  if (picturePath.empty()) return;
  engine::WritePng(picturePath, *run.renderer->Read());
}

void MeasureBuilding(const PaintedTown::View& view) {
  Measurement run(view);
  run.Frame();
  const auto grounds = run.renderer->lastFrame().draws;
  // Skips the frames until the first props appear, in which the driver compiles shaders.
  while (run.renderer->lastFrame().draws == grounds) run.Frame();
  run.times = {};
  while (run.town.isBuilding()) run.Frame();
  run.times.Sort();
  fmt::print("{}, building: {} frames; p50 {}, p95 {}, slowest {}\n", view.name, run.times.whole.size(),
             run.times.At(.5), run.times.At(.95), run.times.At(1));
}

}  // namespace

int main(int count, char** words) {
  const engine::Window window = OpenBenchWindow();
  for (const auto& view : PaintedTown::kViews) {
    if (view.props) MeasureBuilding(view);
    for (const float resolution : {1.f, .5f}) {
      const char* name = resolution < 1 ? "-low" : "";
      Measure(view, resolution, count > 1 ? fmt::format("{}-{}{}.png", words[1], view.name, name) : "");
    }
  }
}
