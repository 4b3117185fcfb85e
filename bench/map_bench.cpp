// How long does a frame of the painted town take on this machine? From the street, in near and in far view
// over the local server's town, 300 frames each with a moving camera, each until its pixels have been read
// back. With a file name it also saves the last picture of each view there.

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <set>

#include "devtools/painted_town/painted_town.h"
#include "engine/render/picture.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/window.h"
#include "field/blocks/block_materials.h"

using App::DevTools::PaintedTown;

namespace {

constexpr int kFrames = 300;

void Measure(const PaintedTown::View& view, const std::string& picturePath) {
  engine::Engine engine;
  const auto renderer = engine::MakeGlRenderer();
  App::Field::Maps::AddBlockShaders(*renderer);
  PaintedTown town(view);
  engine::SceneDrawer drawer(*renderer);

  std::vector<double> times;
  std::size_t blocks = 0;
  std::shared_ptr<engine::Texture> picture;
  for (int frame = 0; frame < kFrames; ++frame) {
    const auto begin = std::chrono::steady_clock::now();
    town.Advance();
    engine.Step(1 / 30.f);
    picture = renderer->Read();
    times.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());

    std::set<std::string> seen;
    for (const auto& piece : town.InSight()) seen.insert(piece.shape->block_id);
    blocks += seen.size();
  }
  std::ranges::sort(times);
  const auto& count = renderer->lastFrame();
  fmt::print("{}: {} blocks in sight, {} triangles in {} draws; p50 {:.1f} ms, p95 {:.1f} ms\n", view.name,
             blocks / kFrames, count.triangles, count.draws, times[kFrames / 2], times[kFrames * 95 / 100]);
  if (picturePath.empty()) return;
  engine::WritePng(picturePath, *picture);
}

}  // namespace

int main(int count, char** words) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  engine::Window window("map_bench", {540, 960});
  for (const auto& view : PaintedTown::kViews)
    Measure(view, count > 1 ? fmt::format("{}-{}.png", words[1], view.name) : "");
}
