#include "screens/kit/close_up_camera.h"

#include <algorithm>

#include "engine/render/screen.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_backup.h"
#include "field/world/map.h"

namespace screens {

using field::CameraBackup;
using field::MainCamera;
using field::TransformParameter;

namespace {

void Show(engine::Object& node, TransformParameter& parameter, float amountShare, float angleShare,
          const field::AngleLimits& pitch) {
  if (parameter.EaseAmount(amountShare)) node.SetLocalPosition(parameter.amount);
  if (parameter.EaseAngle(angleShare, pitch)) {
    node.SetLocalRotation(engine::FromEuler({parameter.angle, 0}));
  }
}

}  // namespace

void CloseUpCamera::OnCreate() {
  pivot_ = TransformParameter(*m_PivotTransform);
  viewpoint_ = TransformParameter(*m_ViewpointTransform);
}

void CloseUpCamera::OnEnable() {
  if (!map_.mainCamera) return;
  map_.mainCamera->SetListenerOfLateUpdate([this](MainCamera& camera) { PlaceMainCamera(camera); });
  if (!m_FromField) return;
  map_.cameraBackup->LoadTransformTR(*m_RootTransform, *m_PivotTransform, *m_ViewpointTransform);
  StartFromHere();
}

// Lets the nodes ease towards their ideal poses from where they are now.
void CloseUpCamera::StartFromHere() {
  const TransformParameter pivot(*m_PivotTransform), viewpoint(*m_ViewpointTransform);
  pivot_ = {pivot_.idealAmount, pivot.amount, pivot_.idealAngle, pivot.angle};
  viewpoint_ = {viewpoint_.idealAmount, viewpoint.amount, viewpoint_.idealAngle, viewpoint.angle};
}

void CloseUpCamera::TurnTo(const glm::vec3& place) {
  engine::Object &pivot = *m_PivotTransform, &viewpoint = *m_ViewpointTransform;
  const glm::vec3 pivotPosition = pivot.position(), viewpointPosition = viewpoint.position();
  const glm::quat pivotRotation = pivot.rotation(), viewpointRotation = viewpoint.rotation();
  m_RootTransform->SetPosition(place);
  m_RootTransform->SetRotation(glm::quat(1, 0, 0, 0));
  pivot.SetPosition(pivotPosition);
  pivot.SetRotation(pivotRotation);
  viewpoint.SetPosition(viewpointPosition);
  viewpoint.SetRotation(viewpointRotation);
  StartFromHere();
}

void CloseUpCamera::OnDisable() {
  if (!map_.mainCamera) return;
  if (m_FromField) {
    map_.cameraBackup->SaveTransformTR(*m_RootTransform, *m_PivotTransform, *m_ViewpointTransform);
  }
  map_.mainCamera->SetListenerOfLateUpdate(nullptr);
}

void CloseUpCamera::OnUpdate() {
  const float delta = engine::Engine::Current().clock().unscaledDelta;
  if (const auto turn = std::exchange(pivotUpdater_, std::nullopt)) {
    pivot_.idealAngle += *turn * m_AngleScaling;
    pivot_.idealAngle.x = std::clamp(pivot_.idealAngle.x, m_PitchLimits.min, m_PitchLimits.max);
  }
  Show(*m_ViewpointTransform, viewpoint_, m_AmountSmooth * delta, m_AngleSmooth * delta, {});
  Show(*m_PivotTransform, pivot_, m_AmountSmooth * delta, m_AngleSmooth * delta, m_PitchLimits);
}

void CloseUpCamera::PlaceMainCamera(MainCamera& camera) const {
  camera.cacheTransform().SetPosition(m_ViewpointTransform->position());
  camera.cacheTransform().SetRotation(m_ViewpointTransform->rotation());
  camera.cacheCamera().fieldOfView = m_FieldOfView;
}

void CloseUpCamera::OnDragToPivotRotation(const engine::PointerEvent& drag) {
  if (!enabled() || drag.button != 0 || drag.delta == glm::vec2(0)) return;
  const engine::Object* middle = pivotRotationThresholdTransform_.get();
  const float split = middle != nullptr ? map_.mainCamera->cacheCamera().WorldToScreen(middle->position()).y
                                        : engine::Screen::size().y / 4;
  pivotUpdater_ = glm::vec2(m_PitchingDirection ? -drag.delta.y : drag.delta.y,
                            drag.position.y >= split ? -drag.delta.x : drag.delta.x);
}

CloseUpCamera& AddCloseUpCamera(engine::Object& object, const field::Map& map, const CloseUpPose& pose) {
  engine::Object& root = engine::Object::Create("Root", &object);
  engine::Object& pivot = engine::Object::Create("Pivot", &root);
  engine::Object& viewpoint = engine::Object::Create("Viewpoint", &pivot);
  pivot.SetLocalPosition({0, pose.height, 0});
  pivot.SetLocalRotation(engine::FromEuler({pose.angle, 0}));
  viewpoint.SetLocalPosition({0, 0, -pose.distance});
  CloseUpCamera& camera = object.Add<CloseUpCamera>(map);
  camera.m_RootTransform = root;
  camera.m_PivotTransform = pivot;
  camera.m_ViewpointTransform = viewpoint;
  return camera;
}

}  // namespace screens
