// Measures the cost of effects. The first part is without drawing: 2,000 particles and 200 energy balls that
// are moved and made into meshes, and 100 rising numbers. The second part is whole frames of the painted
// street at 540 × 960, each until it is drawn: without effects, with 100 numbers, and with 20 paint bursts.

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <functional>

#include "bench/bench_window.h"
#include "bench/length.h"
#include "devtools/painted_town/painted_town.h"
#include "engine/render/scene_drawer.h"
#include "engine/scene/catalogue.h"
#include "field/blocks/block_materials.h"
#include "field/effects/effect_manager.h"
#include "field/effects/energy_ball_manager.h"
#include "field/effects/popup_label_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

using namespace engine;
using devtools::PaintedTown;
using field::EffectManager;
using field::EnergyBallManager;
using field::Map;
using field::MapLocationObserver;
using field::PopupLabelManager;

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
  Map map;
  Engine engine;
  const auto renderer = MakeNullRenderer();
  SceneDrawer drawer(*renderer);
  Camera& camera = Object::Create("eye").Add<Camera>();
  camera.isMain = true;
  camera.object().SetPosition({0, 40, -140});
  auto& balls = Object::Create("balls").Add<EnergyBallManager>(map);
  balls.SetTargetPosition(glm::vec3(0));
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
  int alive = 0, frames = 0;
  for (int round = 0; round < Length(10, 1); ++round) {
    for (int bank = 0; bank < 4; ++bank) balls.Put(ground, {}, EnergyBallManager::Kind::None);
    for (int frame = 0; frame < 45; ++frame, ++frames) {
      times.push_back(Time([&] { engine.Step(kFrame); }));
      alive += balls.aliveCount();
    }
  }
  Print(fmt::format("{} particles, {} energy balls", kSystems * kEach, alive / frames).c_str(), times);
}

// Adds rising numbers at a steady rate, so that kNumbers of them are always visible.
constexpr int kNumbers = 100;
constexpr float kFlight = 1.3f;  // seconds for which a number is visible
void AddNumbers(const Map& map, int frame, const glm::vec3& middle) {
  constexpr float kPerFrame = kNumbers * kFrame / kFlight;
  for (int i = int(frame * kPerFrame); i < int((frame + 1) * kPerFrame); ++i) {
    const auto kind = static_cast<PopupLabelManager::Kind>(i % 2);
    map.numbers->Add(kind, i % 999 + 1, middle + glm::vec3(i % 7 - 3, 0, i % 5 - 2) * 5.f);
  }
}

void MeasureNumbers() {
  Map map;
  Engine engine;
  const auto renderer = MakeNullRenderer();
  SceneDrawer drawer(*renderer);
  Camera& camera = Object::Create("eye").Add<Camera>();
  camera.isMain = true;
  camera.object().SetPosition({0, 0, -100});
  map.centre = Object::Create("centre").Add<MapLocationObserver>();
  map.numbers = Object::Create("numbers").Add<PopupLabelManager>(map);
  const Object& numbers = map.numbers->object();
  std::vector<double> times;
  for (int frame = 0; frame < Length(600, 70); ++frame) {
    times.push_back(Time([&] {
      AddNumbers(map, frame, {0, 0, 0});
      engine.Step(kFrame);
    }));
  }
  times.erase(times.begin(), times.begin() + 60);
  const auto flying = std::ranges::count_if(numbers.children(), &Object::activeSelf);
  Print(fmt::format("{} numbers", flying).c_str(), times);
}

// Measures frames of the street while `happen` adds effects on the ground in front of the camera.
void MeasureStreet(const char* what,
                   const std::function<void(const Map& map, int frame, const glm::vec3& ahead)>& happen) {
  const int kFrames = Length(300, 70);
  Map map;
  Engine engine;
  const auto renderer = MakeGlRenderer();
  field::AddBlockShaders(*renderer);
  PaintedTown town(PaintedTown::kViews[0]);
  SceneDrawer drawer(*renderer);
  map.centre = Object::Create("centre").Add<MapLocationObserver>();
  map.effects = Object::Create("effects").Add<EffectManager>(map);
  map.numbers = Object::Create("numbers").Add<PopupLabelManager>(map);
  std::vector<double> times;
  for (int frame = 0; frame < kFrames; ++frame) {
    const Object& eye = Camera::Main()->object();
    happen(map, frame, eye.position() + eye.forward() * (eye.position().y / -eye.forward().y));
    times.push_back(Time([&] {
      town.Advance();
      engine.Step(kFrame);
      glFinish();
    }));
  }
  times.erase(times.begin(), times.begin() + 60);  // leaves out frames with fewer effects
  Print(what, times);
}

// Starts a burst in every third frame, so that 20 are visible at a time.
void BurstAside(const Map& map, int frame, const glm::vec3& ahead) {
  const float aside = static_cast<float>(frame / 3 % 7 - 3) * 14;
  if (frame % 3 == 0)
    map.effects->CreateEffectOneShot("PaintBurst", {.position = {ahead.x + aside, 0, ahead.z - aside}});
}

}  // namespace

int main() {
  Catalogue::Current().SetAssets("assets");
  MeasureProcessor();
  MeasureNumbers();
  const Window window = OpenBenchWindow();
  MeasureStreet("street", [](const Map&, int, const glm::vec3&) {});
  MeasureStreet("street with 100 numbers", AddNumbers);
  MeasureStreet("street with 20 effects", BurstAside);
}
