#include "devtools/viewers/stage_viewer.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/input/input.h"
#include "engine/render/drawable.h"
#include "field/camera/camera_controller.h"
#include "field/environment/environment.h"
#include "field/look/solids.h"
#include "field/world/map.h"

namespace devtools {

using namespace engine;
using field::Environment;
using field::MainCamera;
using screens::CloseUpCamera;

namespace {

constexpr glm::vec2 kFromTheFront{12, 20};  // pitch and yaw in degrees
constexpr float kNearest = 2, kFarthest = 200, kDistanceStep = .12f;
constexpr glm::vec3 kBesideThePlayer{14, 0, 0};
constexpr int kRightButton = 3;

}  // namespace

void StageViewer::OnCreate() {
  Viewer::OnCreate();
  viewport_ = map.mainCamera->object().Add<ui::Viewport>();
  viewport_->m_Region = RectOf(*m_Room);
  map.environment->SetEffectVisible(false);
  if (map.rig) m_Camera->object().SetPosition(map.rig->root().position() + kBesideThePlayer);
  SetOnStreet(false);
}

void StageViewer::OnDestroy() {
  Engine::Current().SetTimeScale(1);
  if (viewport_) Destroy(*viewport_);
  if (map.mainCamera) map.mainCamera->SetMode(MainCamera::PlayerCreation, false);
  if (map.environment) map.environment->SetEffectVisible(true);
  Viewer::OnDestroy();
}

void StageViewer::SetUp() {
  AddStageSettings();
  Viewer::SetUp();
  m_Selector->Step(0);
}

void StageViewer::AddStageSettings() {
  m_Settings->AddButton("Look from the front", [this] { LookFromTheFront(); });
  m_Settings->AddSwitch("On the street", isOnStreet_, [this](bool isOn) { SetOnStreet(isOn); });
  m_Settings->AddSwitch("Black background", m_Darkness->activeSelf(), [this](bool isOn) { SetDark(isOn); });
  m_Settings->AddSlider("Pace of time, %", {0, 200, Engine::Current().clock().scale * 100},
                        [](float speed) { Engine::Current().SetTimeScale(speed / 100); });
}

void StageViewer::SetOnStreet(bool isOnStreet) {
  isOnStreet_ = isOnStreet;
  map.mainCamera->SetMode(MainCamera::PlayerCreation, !isOnStreet);
  SetDark(m_Darkness->activeSelf());
}

void StageViewer::SetDark(bool isDark) {
  m_Darkness->SetActive(isDark);
  m_Floor->SetActive(!isOnStreet_ && !isDark);
}

// ---- Camera

void StageViewer::LookAt(float size) {
  size_ = size;
  middle_ = {0, size * .4f, 0};
  distance_ = std::max(2.6f * size, kNearest);
  m_Camera->SetPivotAngle(kFromTheFront);
  PlaceCamera();
}

void StageViewer::PlaceCamera() {
  m_Camera->SetPivotAmount(middle_);
  m_Camera->SetViewpointAmount({0, 0, -distance_});
}

void StageViewer::Zoom(float notches) {
  if (isCameraFixed) return;
  distance_ = std::clamp(distance_ * std::exp(-kDistanceStep * notches), kNearest, kFarthest);
  PlaceCamera();
}

// Moves the camera sideways while the right mouse button is held.
void StageViewer::OnUpdate() {
  const Input& input = Input::Current();
  for (const InputEvent& event : input.events()) {
    const auto* mouse = std::get_if<MouseEvent>(&event);
    if (mouse == nullptr || mouse->kind == MouseEvent::Move || mouse->button != kRightButton) continue;
    const auto hit = EventSystem::Current().HitAt(mouse->position);
    isMoving_ = mouse->kind == MouseEvent::Press && hit && hit->object == m_Room && !isCameraFixed;
    pointer_ = mouse->position;
  }
  const glm::vec2 drag = input.pointer() - std::exchange(pointer_, input.pointer());
  if (!isMoving_ || drag == glm::vec2(0)) return;
  const glm::quat turn = map.mainCamera->cacheTransform().rotation();
  middle_ -= turn * glm::vec3(drag, 0) * (distance_ / input.screen().pixels.y);
  PlaceCamera();
}

namespace {

// Builds a black box around everything, drawn right after the sky.
void BuildDarkness(Object& object) {
  constexpr float kFar = 400;
  auto mesh = std::make_shared<Mesh>();
  for (int corner = 0; corner < 8; ++corner)
    mesh->positions.push_back(kFar * (glm::vec3(corner & 1, corner >> 1 & 1, corner >> 2) * 2.f - 1.f));
  mesh->indices = {0, 1, 3, 0, 3, 2, 4, 5, 7, 4, 7, 6, 0, 1, 5, 0, 5, 4,
                   2, 3, 7, 2, 7, 6, 0, 2, 6, 0, 6, 4, 1, 3, 7, 1, 7, 5};
  mesh->RecomputeBounds();
  auto black = std::make_shared<Material>();
  black->shader = "UI";  // a shader without depth test and fog
  black->queue = 1;
  black->values.Set(ValueId("_Color"), glm::vec4(0, 0, 0, 1));
  object.Add<MeshView>(mesh, black);
  object.SetLayer(field::kFigureLayer);
  object.SetActive(false);
}

}  // namespace

void BuildStage(StageViewer& viewer) {
  Object& place = Object::Create("Place", &viewer.object());
  CloseUpCamera& camera = screens::AddCloseUpCamera(place, viewer.map, {});
  camera.m_FromField = false;
  camera.m_PitchLimits = {-89, 89};
  viewer.m_Camera = camera;
  viewer.m_Stand = Object::Create("Stand", &place);
  Object& floor = Object::Create("Floor", &place);
  const field::Solid disc[] = {{field::Solid::Post, {0, -.5f, 0}, {16, .5f, 16}, 0xC9D8BE}};
  field::AddModel(floor, field::BuildModel(disc));
  floor.SetLayerRecursively(field::kFigureLayer);
  viewer.m_Floor = floor;
  viewer.m_Darkness = Object::Create("Darkness", &place);
  BuildDarkness(*viewer.m_Darkness);

  Object& room = *viewer.m_Room;
  room.Add<GraphicCast>();
  auto& pointer = room.Add<PointerTrigger>();
  pointer.Add(PointerTrigger::Drag, [&camera, &viewer](const PointerEvent& drag) {
    if (!viewer.isCameraFixed) camera.OnDragToPivotRotation(drag);
  });
  pointer.Add(PointerTrigger::Wheel, [&viewer](const PointerEvent& event) { viewer.Zoom(event.wheel.y); });
}

}  // namespace devtools
