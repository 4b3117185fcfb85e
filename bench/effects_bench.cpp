// What do effects cost? First the processor's part alone: 2,000 particles and 200 energy balls, moved and
// made into meshes. Then whole frames of the painted street in which 20 paint bursts play, at 540 × 960, each
// until its pixels have been read back.

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "devtools/painted_town/painted_town.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/window.h"
#include "engine/scene/catalogue.h"
#include "field/blocks/block_materials.h"
#include "field/effects/effect_manager.h"
#include "field/effects/energy_ball_manager.h"

using namespace engine;
using devtools::PaintedTown;
using field::EffectManager;
using field::EnergyBallManager;

namespace {

constexpr float kFrame = 1 / 30.f;
using Milliseconds = std::chrono::duration<double, std::milli>;

template <class F>
double Time(F&& act) {
  const auto begin = std::chrono::steady_clock::now();
  act();
  return Milliseconds(std::chrono::steady_clock::now() - begin).count();
}

void Print(const char* what, std::vector<double> times) {
  std::ranges::sort(times);
  fmt::print("{}: p50 {:.2f} ms, p95 {:.2f} ms\n", what, times[times.size() / 2],
             times[times.size() * 95 / 100]);
}

void MeasureProcessor() {
  constexpr int kSystems = 20, kEach = 100;
  Engine engine;
  const auto renderer = MakeNullRenderer();
  SceneDrawer drawer(*renderer);
  Camera& camera = Object::Create("eye").Add<Camera>();
  camera.isMain = true;
  camera.object().SetPosition({0, 40, -140});
  Object::Create("balls").Add<EnergyBallManager>();
  for (int i = 0; i < kSystems; ++i) {
    auto& system = Object::Create("particles").Add<ParticleSystem>();
    system.burst = kEach;
    system.rate = 0;
    system.lifetime = system.duration = 1000;
    system.spin = 90;
    system.spread = .1f;
    system.Play();
  }
  const field::MeshData ground{.vertices = {{-60, 0, -60}, {-60, 0, 60}, {60, 0, 60}, {60, 0, -60}},
                               .uv = {},
                               .triangles = {0, 1, 2, 0, 2, 3}};
  std::vector<double> times;
  int balls = 0, frames = 0;
  for (int round = 0; round < 10; ++round) {
    for (int bank = 0; bank < 4; ++bank) EnergyBallManager::Put(ground, {}, EnergyBallManager::Kind::None);
    for (int frame = 0; frame < 45; ++frame, ++frames) {
      times.push_back(Time([&] { engine.Step(kFrame); }));
      balls += EnergyBallManager::instance()->aliveCount();
    }
  }
  Print(fmt::format("{} particles, {} energy balls", kSystems * kEach, balls / frames).c_str(), times);
}

void MeasureStreet() {
  constexpr int kEffects = 20, kFrames = 300;
  Engine engine;
  const auto renderer = MakeGlRenderer();
  field::AddBlockShaders(*renderer);
  PaintedTown town(PaintedTown::kViews[0]);
  SceneDrawer drawer(*renderer);
  Object::Create("effects").Add<EffectManager>();
  std::vector<double> times;
  for (int frame = 0; frame < kFrames; ++frame) {
    // Spread over their two seconds, before the camera.
    if (frame % 3 == 0) {
      const Object& eye = Camera::Main()->object();
      const glm::vec3 ahead = eye.position() + eye.forward() * (eye.position().y / -eye.forward().y);
      const float aside = static_cast<float>(frame / 3 % 7 - 3) * 14;
      EffectManager::CreateEffectOneShot("PaintBurst", {.position = {ahead.x + aside, 0, ahead.z - aside}});
    }
    times.push_back(Time([&] {
      town.Advance();
      engine.Step(kFrame);
      renderer->Read();
    }));
  }
  times.erase(times.begin(), times.begin() + 3 * kEffects);  // until all of them play
  Print(fmt::format("street with {} effects", kEffects).c_str(), times);
}

}  // namespace

int main() {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Catalogue::Current().SetAssets("assets");
  MeasureProcessor();
  Window window("effects_bench", {540, 960});
  MeasureStreet();
}
