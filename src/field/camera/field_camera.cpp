#include "field/camera/field_camera.h"

#include "engine/canvas/canvas.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_backup.h"
#include "field/camera/camera_controller.h"
#include "field/camera/camera_gestures.h"
#include "field/camera/cross_fade_camera.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "ui/gestures/double_click_recognizer.h"
#include "ui/gestures/map_control_recognizer.h"

namespace field {

using ui::DoubleClickRecognizer;
using ui::MapControlRecognizer;

namespace {

constexpr float kNearPlane = 1;
constexpr glm::vec4 kSky{.78f, .88f, .96f, 1};
constexpr glm::vec2 kFirstAngle{19, 0};  // low enough to show where the streets lead
constexpr float kFirstDistance = kZoomLevels[kFirstZoom].distance;

engine::Camera& AddCamera(engine::Object& object, int drawOrder) {
  engine::Camera& camera = object.Add<engine::Camera>();
  camera.drawOrder = drawOrder;
  camera.nearPlane = kNearPlane;
  camera.farPlane = MainCamera::kFarPlane;
  return camera;
}

}  // namespace

void BuildFieldCamera(engine::Object& object, Map& map, const save::Settings& settings) {
  map.cameraBackup = object.Add<CameraBackup>();

  engine::Object& mainObject = engine::Object::Create("MainCamera", &object);
  engine::Camera& mainCamera = AddCamera(mainObject, 0);
  mainCamera.isMain = true;
  mainCamera.background = kSky;
  mainCamera.cullingMask = ~(1u << kOverlayLayer | 1u << kTouchLayer);
  map.mainCamera = mainObject.Add<MainCamera>();

  engine::Object& root = engine::Object::Create("Root", &object);
  engine::Object& pivot = engine::Object::Create("Pivot", &root);
  engine::Object& viewpoint = engine::Object::Create("Viewpoint", &pivot);
  pivot.SetLocalRotation(engine::FromEuler({kFirstAngle, 0}));
  viewpoint.SetLocalPosition({0, 0, kFirstDistance});

  CameraGestures& fingers = root.Add<CameraGestures>();
  MapControlRecognizer& mapControl = root.Add<MapControlRecognizer>();
  DoubleClickRecognizer& doubleClick = root.Add<DoubleClickRecognizer>();
  CameraController& rig = root.Add<CameraController>(map, settings);
  map.rig = rig;
  rig.m_RootTransform = root;
  rig.m_PivotTransform = pivot;
  rig.m_ViewpointTransform = viewpoint;
  rig.m_Behaviours = {fingers, mapControl, doubleClick};
  mapControl.onMapControl.AddFixed([&rig](const auto& gesture) { rig.gestures().OnMapControl(gesture); });
  doubleClick.onDoubleClick.AddFixed([&rig](const glm::vec2&) { rig.gestures().OnDoubleClick(); });

  engine::Camera& subCamera = AddCamera(viewpoint, 1);
  subCamera.clear = engine::Clear::Depth;
  subCamera.cullingMask = 1u << kOverlayLayer;
  subCamera.fieldOfView = kMapFieldOfView;
  rig.m_SubCamera = subCamera;

  engine::Object& fade = engine::Object::Create("CrossFadeCamera", &object);
  AddCamera(fade, 2);
  map.crossFade = fade.Add<CrossFadeCamera>(map);
}

void DrawWithMap(engine::Canvas& canvas, const Map& map) {
  canvas.object().SetLayer(kOverlayLayer);
  if (map.rig) canvas.camera = map.rig->m_SubCamera;
}

std::vector<std::type_index> UpdateOrder() {
  return {typeid(CameraGestures), typeid(MapControlRecognizer), typeid(DoubleClickRecognizer),
          typeid(CameraController)};
}

std::vector<std::type_index> LateUpdateOrder() { return {typeid(MapLocationObserver), typeid(MainCamera)}; }

}  // namespace field
