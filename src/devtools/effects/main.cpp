// Draws eight moments of one of the game's effects onto a sheet, without a display.

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

#include "engine/render/picture.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/window.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "field/effects/effect_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

using namespace engine;
using field::EffectManager;

namespace {

namespace fs = std::filesystem;

constexpr float kFrame = 1 / 30.f;
constexpr glm::ivec2 kSize{480, 480};

Camera& BuildStage() {
  Camera& camera = Object::Create("eye").Add<Camera>();
  camera.isMain = true;
  camera.fieldOfView = 40;
  camera.background = {.62f, .78f, .52f, 1};  // the colour of a lawn
  camera.object().SetPosition({0, 48, -72});
  camera.object().SetRotation(FromEuler({30, 0, 0}));
  return camera;
}

// Returns when the first picture is taken. An endless effect has filled the air by then; one that begins with
// a burst is shown from its beginning.
float StartOf(const std::vector<field::EffectPart>& parts) {
  // A looping part asks for a wait of one lifetime, any other part for none, and the shortest wait
  // wins. Loops of 2 and 3 seconds give 2; with a burst among them the result is 0. The list must
  // have at least one part, because the found element is dereferenced.
  const auto wait = [](const field::EffectPart& part) { return part.loop ? part.lifetime : 0; };
  return wait(*std::ranges::min_element(parts, {}, wait));
}

// Pictures are 5 frames of 1/30 s apart, so the first comes 1/6 s after the start and the eighth
// after 4/3 s.
bool WriteSheet(Engine& engine, Renderer& renderer, const fs::path& file) {
  constexpr int kColumns = 4, kRows = 2, kFramesApart = 5;
  Texture sheet(kSize.x * kColumns, kSize.y * kRows);
  for (int shot = 0; shot < kColumns * kRows; ++shot) {
    for (int frame = 0; frame < kFramesApart; ++frame) engine.Step(kFrame);
    const auto picture = renderer.Read();
    for (int y = 0; y < kSize.y; ++y) {
      // The sheet fills row by row. Shot 5 belongs to row 1, column 1, so its corner is at pixel
      // 480, 480.
      const int row = shot / kColumns * kSize.y + y, column = shot % kColumns * kSize.x;
      std::copy_n(&picture->pixels[y * kSize.x * 4], kSize.x * 4,
                  &sheet.pixels[(row * sheet.width + column) * 4]);
    }
  }
  return WritePng(file, sheet);
}

}  // namespace

int main(int count, char** words) {
  if (count != 3) {
    fmt::print("usage: effect-sheet NAME PICTURE.png\n");
    return 1;
  }
  // The last argument 0 keeps a driver that the environment already names. SDL reads the variable
  // when it starts, so this must come before the window.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  try {
    // Locals are destroyed in reverse order, so the map outlives the engine, and the renderer
    // outlives the drawer built on it.
    field::Map map;
    Engine engine;
    Window window("Effects", kSize);
    const auto renderer = MakeGlRenderer();
    SceneDrawer drawer(*renderer);
    Catalogue::Current().SetAssets("assets");
    BuildStage();
    map.centre = Object::Create("centre").Add<field::MapLocationObserver>();
    auto& effects = Object::Create("effects").Add<EffectManager>(map);
    if (!effects.CreateEffect(words[1], effects.object())) return 1;
    // A wait of 2 seconds takes about 60 steps; a wait of 0 takes none.
    for (float left = StartOf(effects.table().at(words[1])); left > 0; left -= kFrame) engine.Step(kFrame);
    return WriteSheet(engine, *renderer, words[2]) ? 0 : 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
