// Plays the game's effects by name. With the name of a picture it needs no display, and writes a sheet with
// eight moments of the effect instead.

#include <fmt/format.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/input/input.h"
#include "engine/render/picture.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/window.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "field/effects/effect_manager.h"

using namespace engine;
using App::Field::Effects::EffectManager;

namespace {

namespace fs = std::filesystem;

constexpr float kFrame = 1 / 30.f;
constexpr float kRound = 3;  // seconds until it plays again
constexpr glm::ivec2 kSize{480, 480};

Camera& BuildStage() {
  Camera& camera = Object::Create("eye").Add<Camera>();
  camera.isMain = true;
  camera.fieldOfView = 40;
  camera.background = {.62f, .78f, .52f, 1};  // a lawn
  camera.object().SetPosition({0, 48, -72});
  camera.object().SetRotation(FromEuler({30, 0, 0}));
  return camera;
}

void Play(const std::string& name) {
  fmt::print("{}\n", name);
  EffectManager::CreateEffectOneShot(name, {});
}

void WriteSheet(Engine& engine, Renderer& renderer, const fs::path& file) {
  constexpr int kColumns = 4, kRows = 2, kFramesApart = 5;
  Texture sheet(kSize.x * kColumns, kSize.y * kRows);
  for (int shot = 0; shot < kColumns * kRows; ++shot) {
    for (int frame = 0; frame < kFramesApart; ++frame) engine.Step(kFrame);
    const auto picture = renderer.Read();
    for (int y = 0; y < kSize.y; ++y) {
      const int row = shot / kColumns * kSize.y + y, column = shot % kColumns * kSize.x;
      std::copy_n(&picture->pixels[y * kSize.x * 4], kSize.x * 4,
                  &sheet.pixels[(row * sheet.width + column) * 4]);
    }
  }
  const auto png = EncodePng(sheet);
  std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), png.size());
}

// The arrow keys go through the table; a saved table is read again.
void Watch(Engine& engine, Window& window, EffectManager& effects, std::string name) {
  Input input(engine);
  window.onEvent = [&](const SDL_Event& event) { input.Handle(event); };
  const fs::path table = Catalogue::Current().assets() / "effects/effects.tsv";
  auto read = fs::last_write_time(table);
  for (float time = 0; !engine.quitRequested(); time += kFrame) {
    window.PollEvents();
    engine.Step(kFrame);
    window.Swap();
    std::this_thread::sleep_for(std::chrono::duration<float>(kFrame));
    std::error_code absent;  // for a moment, while an editor saves it
    const auto written = fs::last_write_time(table, absent);
    const bool isNew = !absent && written != read;
    if (isNew) {
      read = written;
      effects.Load(table);
    }
    auto at = effects.table().find(name);
    if (input.Pressed(Key::Right) && at != effects.table().end() && ++at == effects.table().end())
      at = effects.table().begin();
    if (input.Pressed(Key::Left) && at != effects.table().end())
      at = std::prev(at == effects.table().begin() ? effects.table().end() : at);
    const bool isOther = at != effects.table().end() && at->first != name;
    if (isOther) name = at->first;
    if (!isNew && !isOther && time < kRound) continue;
    Play(name);
    time = 0;
  }
}

}  // namespace

int main(int count, char** words) {
  if (count < 2) {
    fmt::print("usage: effect-viewer NAME [PICTURES.png]\n");
    return 1;
  }
  const bool isPicture = count > 2;
  if (isPicture) setenv("SDL_VIDEODRIVER", "offscreen", 0);
  try {
    Engine engine;
    Window window("Effects", kSize);
    const auto renderer = MakeGlRenderer();
    SceneDrawer drawer(*renderer);
    Catalogue::Current().SetAssets("assets");
    BuildStage();
    EffectManager& effects = Object::Create("effects").Add<EffectManager>();
    Play(words[1]);
    isPicture ? WriteSheet(engine, *renderer, words[2]) : Watch(engine, window, effects, words[1]);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
