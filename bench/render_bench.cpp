// Measures how long a frame of the map takes on this machine. Draws flat pieces of thirty triangles in twelve
// colours, all visible to a moving camera, and prints statistics.

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "bench/bench_window.h"
#include "bench/length.h"
#include "engine/render/camera.h"
#include "engine/render/draw_source.h"
#include "engine/render/mesh.h"
#include "engine/render/picture.h"
#include "engine/render/scene_drawer.h"
#include "engine/scene/maths.h"

using namespace engine;

namespace {

constexpr int kTriangles = 30;
const int kFrames = Length(300, 5);
constexpr float kStep = 9;  // distance between the middles of neighbouring pieces

// Creates a block with rounded sides, cut into strips like the blocks of the map.
std::shared_ptr<const Mesh> Piece(float x, float z) {
  auto mesh = std::make_shared<Mesh>();
  constexpr int kSteps = kTriangles / 2;
  for (int i = 0; i <= kSteps; ++i) {
    const float along = i * 2.f / kSteps - 1, half = kStep * .45f;
    const float width = half * (1 - .3f * along * along);
    mesh->positions.push_back({x - width, 0, z + along * half});
    mesh->positions.push_back({x + width, 0, z + along * half});
  }
  for (std::uint32_t i = 0; i < kTriangles; i += 2)
    mesh->indices.insert(mesh->indices.end(), {i, i + 2, i + 1, i + 1, i + 2, i + 3});
  mesh->RecomputeBounds();
  mesh->Release();
  return mesh;
}

// Creates the map's shader for flat ground, which is drawn in a fixed order, without a depth test.
Shader FlatColour() {
  Shader shader;
  shader.vertex = "in vec4 _Color; flat out vec4 tint; void main() { tint = _Color; Project(position); }";
  shader.fragment = "flat in vec4 tint; void main() { pixel = vec4(Fogged(tint.rgb), tint.a); }";
  shader.blend = Shader::Blend::Never;
  shader.depth = false;
  return shader;
}

// Returns the share of the picture that isn't background.
double Covered(const Texture& picture) {
  std::size_t covered = 0;
  for (std::size_t i = 0; i < picture.pixels.size(); i += 4) covered += picture.pixels[i + 1] < 200;
  return 4. * covered / picture.pixels.size();
}

void Measure(int pieces, const char* picturePath) {
  Engine engine;
  const auto renderer = MakeGlRenderer();
  SceneDrawer drawer(*renderer);
  Camera& camera = Object::Create("camera").Add<Camera>();
  camera.background = {1, 1, 1, 1};

  const int columns = static_cast<int>(std::sqrt(pieces * 540. / 960)),
            rows = (pieces + columns - 1) / columns;
  renderer->AddShader("FlatColour", FlatColour());
  const auto material = std::make_shared<Material>();
  material->shader = "FlatColour";
  std::vector<Values> colours(12);
  for (int i = 0; i < 12; ++i) colours[i].Set(ValueId("_Color"), glm::vec4(i / 12.f, .5f, 1 - i / 12.f, 1));
  std::vector<DrawItem> items(pieces);
  for (int i = 0; i < pieces; ++i) {
    items[i].mesh =
        Piece((i % columns - (columns - 1) * .5f) * kStep, (i / columns - (rows - 1) * .5f) * kStep);
    items[i].material = material;
    items[i].own = &colours[i * 7 % 12];
  }
  const auto source =
      AddDrawSource([&](const Camera&, auto& all) { all.insert(all.end(), items.begin(), items.end()); });

  camera.farPlane = 5000;
  const float height = rows * kStep / 2 / std::tan(glm::radians(camera.fieldOfView / 2)) * 1.1f;
  std::vector<double> times;
  for (int frame = 0; frame < kFrames; ++frame) {
    const float t = frame * .05f;
    camera.object().SetLocalPosition({kStep * std::sin(t), height, kStep * std::cos(t)});
    camera.object().SetLocalRotation(FromEuler({89 + std::sin(t), 0, 0}));
    const auto begin = std::chrono::steady_clock::now();
    engine.Step(1 / 30.f);
    glFinish();
    times.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  }
  const auto picture = renderer->Read();
  std::ranges::sort(times);
  const Renderer::Count& drawn = renderer->lastFrame();
  fmt::print("{} pieces of {} triangles: {} in view, {} draws, ", pieces, kTriangles, drawn.items,
             drawn.draws);
  fmt::print("{:.0f} % of the picture covered; ", 100 * Covered(*picture));
  fmt::print("p50 {:.1f} ms, p95 {:.1f} ms\n", times[kFrames / 2], times[kFrames * 95 / 100]);
  if (picturePath == nullptr) return;
  WritePng(picturePath, *picture);
}

}  // namespace

// The optional argument is a file for the last picture.
int main(int count, char** words) {
  const Window window = OpenBenchWindow();
  for (const int pieces : {2000, 10000}) Measure(pieces, count > 1 ? words[1] : nullptr);
}
