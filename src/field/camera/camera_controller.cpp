#include "field/camera/camera_controller.h"

#include <cmath>

#include "engine/scene/maths.h"
#include "field/camera/camera_backup.h"
#include "field/world/map_location_observer.h"

namespace field {

void CameraController::OnCreateSingleton() { m_ZoomLevelIndex = ZoomLevel_InitIndex; }

void CameraController::OnStart() {
  MapLocationObserver::AddListenerOfReset(*this, [this](const glm::vec3&) { OnResetPosition(); });
}

void CameraController::OnEnable() {
  MainCamera::SetListenerOfLateUpdate([this](MainCamera& camera) { PlaceMainCamera(camera); });
  if (!std::exchange(m_ParametersMade, true)) {
    m_RootParameter = TransformParameter(root());
    m_PivotParameter = TransformParameter(pivot());
    m_ViewpointParameter = TransformParameter(viewpoint());
  }
  m_Shake = {};
}

void CameraController::OnDisable() {
  CameraBackup::SaveTransformTR(root(), pivot(), viewpoint());
  MainCamera::ResetListenerOfLateUpdate();
}

void CameraController::SetEnabled(bool enabled, bool input) {
  SetEnabled(enabled);
  if (m_SubCamera) m_SubCamera->SetEnabled(enabled);
  for (const auto& behaviour : m_BehaviourArray) behaviour->SetEnabled(input);
}

// ---- Zoom

void CameraController::SetRow(int row) {
  m_ZoomLevelIndex = row;
  SetIdealAmountZ(kZoomLevels[row].distance);
}

void CameraController::ChangeZoomLevel(bool up) {
  SetRow(up ? std::min(m_ZoomLevelIndex + 1, GetNearLimit()) : std::max(m_ZoomLevelIndex - 1, GetFarLimit()));
}

void CameraController::SetZoomLevelIndex(int zoomLevelIndex) {
  SetRow(std::clamp(zoomLevelIndex, ZoomLevel_StopFarIndex, ZoomLevel_StopNearIndex));
}

void CameraController::SetNearViewLock(ViewLockMode value, bool force) {
  if (!force && value == m_NearViewLockMode) return;
  m_NearViewLockMode = value;
  const int row = RowOnEntering(value, m_ZoomLevelIndex);
  if (row != m_ZoomLevelIndex) SetRow(row);
}

const std::array<int, 3>& CameraController::tiles() const {
  return kZoomLevels[std::clamp(m_ZoomLevelIndex, minZoomLevelIndex(), maxZoomLevelIndex())].tileZooms;
}

bool CameraController::isViewpointStopped() const {
  const float now = m_ViewpointParameter.amount.z, ideal = m_ViewpointParameter.idealAmount.z;
  return std::abs(now - ideal) <= .005f * std::max(std::abs(now), std::abs(ideal));
}

// ---- What it looks at

void CameraController::Release(bool pivotOffsetEnable) {
  m_LookAtTransform = m_FollowUpTransform = m_PivotRotationThresholdTransform = nullptr;
  m_PivotOffsetEnable = pivotOffsetEnable;
}

void CameraController::LookAt(engine::Object& lookAtTransform, engine::Object* followUpTransform,
                              engine::Object* pivotRotationThresholdTransform, bool pivotOffsetEnable) {
  m_LookAtTransform = lookAtTransform;
  m_FollowUpTransform = followUpTransform;
  m_PivotRotationThresholdTransform = pivotRotationThresholdTransform;
  m_PivotOffsetEnable = pivotOffsetEnable;
  m_PhasePositionGap = lookAtTransform.position();
  m_TileShiftCurrent = m_TileShiftDestinationValue = glm::vec3(0);
}

void CameraController::LookAt() { Release(true); }

void CameraController::SetRootAmount(const glm::vec3& position, bool shift) {
  Release(true);
  root().SetPosition(position);
  m_RootParameter.idealAmount = m_RootParameter.amount = position;
  if (shift) m_TileShiftDestinationValue = position - m_PhasePositionGap;
}

glm::vec3 CameraController::rootRelativePosition() const {
  return m_RelativeMode ? m_PhasePositionGap + m_TileShiftCurrent : glm::vec3(0);
}

void CameraController::OnResetPosition() {
  root().SetPosition(glm::vec3(0));
  m_RootParameter.idealAmount = m_RootParameter.amount = glm::vec3(0);
  m_TileShiftDestinationValue = -m_PhasePositionGap;
}

// ---- Turning

void CameraController::ResetRotation() {
  const int yaw = static_cast<int>(engine::RoundHalfEven(m_PivotParameter.idealAngle.y));
  const int rest = yaw % 360;
  m_PivotParameter.idealAngle.y = static_cast<float>(yaw - rest +
                                                     (rest > 180    ? 360
                                                      : rest < -180 ? -360
                                                                    : 0));
}

void CameraController::SetRotationChangedListener(RotationChanged call) {
  m_OnRotationChanged = std::move(call);
  if (m_OnRotationChanged) m_OnRotationChanged(GetPivotAngle());
}

void CameraController::ResetRotationChangedListener() {
  if (CameraController* self = instance()) self->m_OnRotationChanged = nullptr;
}

void CameraController::SetTopViewMode(bool on) {
  if (std::exchange(m_TopViewMode, on) == on) return;
  if (!on) m_Gestures.onDragUpdate.Raise(false, false, false);
}

// ---- Hand-over

void CameraController::BackupCamera() { CameraBackup::SaveTransformTR2(root(), pivot(), viewpoint()); }
void CameraController::RestoreCamera() { CameraBackup::LoadTransformTR(root(), pivot(), viewpoint()); }

void CameraController::PlaceMainCamera(MainCamera& camera) {
  camera.cacheTransform().SetPosition(viewpoint().position());
  camera.cacheTransform().SetRotation(viewpoint().rotation());
  camera.cacheCamera().fieldOfView = m_FieldOfView;
}

}  // namespace field
