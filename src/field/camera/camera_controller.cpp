#include "field/camera/camera_controller.h"

#include <random>

#include "engine/render/light.h"
#include "engine/render/screen.h"
#include "field/camera/camera_backup.h"
#include "field/camera/camera_settings.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

namespace field {

namespace {

constexpr float FogEffectiveThreshold = 40;  // degrees

float Random01() {
  static std::minstd_rand random;
  return std::uniform_real_distribution<float>(0, 1)(random);
}

}  // namespace

void CameraController::OnStart() {
  m_Map.centre->AddListenerOfReset(*this,
                                   [this](const glm::vec3& shift) { m_Target.OnResetPosition(shift); });
}

void CameraController::OnEnable() {
  m_Map.mainCamera->SetListenerOfLateUpdate([this](MainCamera& camera) { PlaceMainCamera(camera); });
  if (!std::exchange(m_ParametersMade, true)) {
    m_Target.Begin(root());
    m_Turning.Begin(pivot());
    m_Zoom.Begin(viewpoint());
  }
  m_Shake = {};
}

// ---- Handing over

void CameraController::OnDisable() {
  m_Map.cameraBackup->SaveTransformTR(root(), pivot(), viewpoint());
  m_Map.mainCamera->SetListenerOfLateUpdate(nullptr);
}

void CameraController::SetEnabled(bool enabled, bool input) {
  SetEnabled(enabled);
  if (m_SubCamera) m_SubCamera->SetEnabled(enabled);
  for (const auto& behaviour : m_BehaviourArray) behaviour->SetEnabled(input);
}

void CameraController::BackupCamera() { m_Map.cameraBackup->SaveTransformTR2(root(), pivot(), viewpoint()); }
void CameraController::RestoreCamera() { m_Map.cameraBackup->LoadTransformTR(root(), pivot(), viewpoint()); }

float CameraController::fieldOfView() const {
  const glm::vec2 picture = engine::Screen::size();
  return FieldOfViewFrom(-m_Zoom.amountZ(), picture.x / picture.y);
}

void CameraController::PlaceMainCamera(MainCamera& camera) {
  camera.cacheTransform().SetPosition(viewpoint().position());
  camera.cacheTransform().SetRotation(viewpoint().rotation());
  camera.cacheCamera().fieldOfView = fieldOfView();
}

// ---- Each frame

void CameraController::OnUpdate() {
  const float delta = engine::Engine::Current().clock().delta;
  if (m_Turning.compassTurns()) {
    m_Gestures.twist.reset();
    m_Gestures.rotation.reset();
  }

  if (m_Zoom.Update(std::exchange(m_Gestures.pinch, std::nullopt), m_Target.stagedMode(), delta))
    viewpoint().SetLocalPosition(ViewpointPosition());
  UpdateViewpointShake(delta);
  m_Turning.Update(delta);
  m_Target.Update(delta);
  engine::Ambience::Current().fog = m_Turning.GetPivotAngle().x < FogEffectiveThreshold;
}

// Half as near to a map of half the size: what it shows stays the same.
glm::vec3 CameraController::ViewpointPosition() const {
  return {0, 0, std::max(m_Zoom.amountZ() * m_Target.mapScale(), -kFarthest)};
}

void CameraController::SetMapScale(float scale) {
  m_Target.SetMapScale(scale);
  viewpoint().SetLocalPosition(ViewpointPosition());
}

void CameraController::UpdateViewpointShake(float delta) {
  constexpr ShakeSetting kSetting;
  if (m_Shake.left <= 0) return;
  m_Shake.left = std::max(0.f, m_Shake.left - delta);
  m_Shake.elapsedTime += delta;
  if (m_Shake.elapsedTime < kSetting.IntervalTime && m_Shake.left > 0) return;
  m_Shake.elapsedTime = 0;
  const float strength = std::min(1.f, m_Shake.left * kSetting.Fade);
  const auto step = [](bool& direction) {
    return std::exchange(direction, !direction) ? -Random01() : Random01();
  };
  const float x = step(m_Shake.directionX), y = step(m_Shake.directionY);
  viewpoint().SetLocalPosition(ViewpointPosition() + strength * glm::vec3(x * kSetting.PositionIntenseX,
                                                                          y * kSetting.PositionIntenseY, 0));
}

}  // namespace field
