/*
 * Builds a complete field camera for tests: engine, input, map, settings and a figure to look at.
 * The constructor fixes the screen and the order of updates and runs one frame, so a test begins
 * with a rig that has been updated. After that, time passes only through Frame, in steps of a
 * thirtieth of a second.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/input/input.h"
#include "engine/render/light.h"
#include "engine/render/screen.h"
#include "engine/scene/catalogue.h"
#include "field/camera/camera_backup.h"
#include "field/camera/camera_controller.h"
#include "field/camera/field_camera.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "save/settings.h"

namespace field {

constexpr float kFrame = 1 / 30.f;

// The field's cameras, with the game centre in Tokyo and a figure to look at. One centimetre of the screen
// has 40 pixels.
class FieldCameraTest : public testing::Test {
 protected:
  FieldCameraTest() {
    engine::Screen::SetSize({540, 960});
    input.SetScreen({.pixels = {540, 960}, .pixelsPerCentimetre = 40});
    engine.SetOrder(engine::kHookUpdate, UpdateOrder());
    engine.SetOrder(engine::kHookLateUpdate, LateUpdateOrder());
    map.centre = centre;
    centre.OnInitializeGPSManager(kTokyo);
    Frame();
  }

  void Frame(int count = 1) {
    while (count-- > 0) engine.Step(kFrame);
  }
  void LookAtWalker() {
    // Ninety frames are three seconds, time for the camera to reach the walker.
    rig.target().LookAt(walker, &walker, nullptr);
    Frame(90);
  }
  glm::vec3 OnScreen(const glm::vec3& world) const { return main.cacheCamera().WorldToScreen(world); }

  static constexpr engine::GeoPoint kTokyo{35.681236, 139.767125};

  Map map;
  engine::Engine engine;
  engine::Input input{engine};
  MapLocationObserver& centre = engine::Object::Create("centre").Add<MapLocationObserver>();
  save::Settings settings;
  // BuildFieldCamera enters the rig and the main camera in the map. The next two members
  // dereference those entries, so they have to stay below this one, and the map, the input and the
  // settings above it.
  engine::Object& cameras = engine::Instantiate(
      "FieldCamera", nullptr, [this](engine::Object& object) { BuildFieldCamera(object, map, settings); });
  CameraController& rig = *map.rig;
  MainCamera& main = *map.mainCamera;
  engine::Object& walker = engine::Object::Create("walker");
};

}  // namespace field
