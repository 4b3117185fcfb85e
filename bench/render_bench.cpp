// How long does a frame of the map take on this machine? Draws flat pieces of thirty triangles in twelve
// colours with a moving camera, reads the pixels back now and then, and prints what it drew.

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <glm/gtc/constants.hpp>

#include "engine/render/camera.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/window.h"
#include "engine/scene/maths.h"

using namespace engine;

namespace {

constexpr int kFrames = 300, kTriangles = 30;

std::shared_ptr<Mesh> Piece(float x, float z) {
  auto mesh = std::make_shared<Mesh>();
  for (int i = 0; i < kTriangles + 2; ++i) {
    const float a = i * glm::two_pi<float>() / (kTriangles + 2);
    mesh->positions.push_back({x + 4 * std::sin(a), 0, z + 4 * std::cos(a)});
  }
  for (std::uint32_t i = 0; i < kTriangles; ++i) mesh->indices.insert(mesh->indices.end(), {0, i + 1, i + 2});
  mesh->RecomputeBounds();
  mesh->Release();
  return mesh;
}

void Measure(int pieces) {
  Engine engine;
  const auto renderer = MakeGlRenderer();
  SceneDrawer drawer(*renderer);
  Camera& camera = Object::Create("camera").Add<Camera>();
  camera.isMain = true;
  camera.background = {1, 1, 1, 1};

  const int side = static_cast<int>(std::ceil(std::sqrt(pieces)));
  const auto material = std::make_shared<Material>();
  std::vector<Values> colours(12);
  for (int i = 0; i < 12; ++i) colours[i].Set(ValueId("_Color"), glm::vec4(i / 12.f, .5f, 1 - i / 12.f, 1));
  std::vector<DrawItem> items(pieces);
  for (int i = 0; i < pieces; ++i) {
    items[i].mesh = Piece((i % side - side / 2) * 9.f, (i / side - side / 2) * 9.f);
    items[i].material = material;
    items[i].own = &colours[i % 12];
  }
  const auto source =
      AddDrawSource([&](const Camera&, auto& all) { all.insert(all.end(), items.begin(), items.end()); });

  std::vector<double> times;
  for (int frame = 0; frame < kFrames; ++frame) {
    const float t = frame * .01f;
    camera.object().SetLocalPosition({20 * std::sin(t), side * 7.6f, 20 * std::cos(t)});
    camera.object().SetLocalRotation(FromEuler({88, 10 * std::sin(t), 0}));
    const auto begin = std::chrono::steady_clock::now();
    engine.Step(1 / 30.f);
    const auto picture = renderer->Read();  // waits for the drawing to end
    times.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    if (frame + 1 < kFrames) continue;
    std::size_t covered = 0;
    for (std::size_t i = 0; i < picture->pixels.size(); i += 4) covered += picture->pixels[i + 1] < 200;
    std::ranges::sort(times);
    fmt::print(
        "{} pieces: {} in view in {} draws, {:.0f} % of the picture covered; p50 {:.1f} ms, p95 {:.1f} ms\n",
        pieces, renderer->lastFrame().items, renderer->lastFrame().draws,
        400. * covered / picture->pixels.size(), times[kFrames / 2], times[kFrames * 95 / 100]);
  }
}

}  // namespace

int main() {
  Window window("render_bench", {540, 960});
  for (const int pieces : {2000, 10000}) Measure(pieces);
}
