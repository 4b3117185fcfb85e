#include "field/camera/camera_controller.h"

#include <random>

#include "engine/render/screen.h"
#include "field/camera/camera_backup.h"
#include "field/camera/camera_settings.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

namespace field {

namespace {

float Random01() {
  static std::minstd_rand random;
  return std::uniform_real_distribution<float>(0, 1)(random);
}

}  // namespace

void CameraController::OnStart() {
  map_.centre->AddListenerOfReset(*this, [this](const glm::vec3& shift) { target_.OnResetPosition(shift); });
}

void CameraController::OnEnable() {
  map_.mainCamera->SetListenerOfLateUpdate([this](MainCamera& camera) { PlaceMainCamera(camera); });
  if (!std::exchange(parametersMade_, true)) {
    target_.Begin(root());
    turning_.Begin(pivot());
    zoom_.Begin(viewpoint());
  }
  shake_ = {};
}

// ---- Handing over

void CameraController::OnDisable() {
  map_.cameraBackup->SaveTransformTR(root(), pivot(), viewpoint());
  map_.mainCamera->SetListenerOfLateUpdate(nullptr);
}

void CameraController::SetEnabled(bool enabled, bool input) {
  SetEnabled(enabled);
  if (m_SubCamera) m_SubCamera->SetEnabled(enabled);
  for (const auto& behaviour : m_Behaviours) behaviour->SetEnabled(input);
}

void CameraController::BackupCamera() { map_.cameraBackup->SaveTransformTR2(root(), pivot(), viewpoint()); }
void CameraController::RestoreCamera() { map_.cameraBackup->LoadTransformTR(root(), pivot(), viewpoint()); }

float CameraController::fieldOfView() const {
  const glm::vec2 picture = engine::Screen::size();
  return FieldOfViewFrom(-zoom_.amountZ(), picture.x / picture.y);
}

void CameraController::PlaceMainCamera(MainCamera& camera) {
  camera.cacheTransform().SetPosition(viewpoint().position());
  camera.cacheTransform().SetRotation(viewpoint().rotation());
  camera.cacheCamera().fieldOfView = fieldOfView();
}

// ---- Each frame

void CameraController::OnUpdate() {
  const float delta = engine::Engine::Current().clock().delta;
  if (turning_.compassTurns()) {
    gestures_.twist.reset();
    gestures_.rotation.reset();
  }

  zoom_.FollowButton(std::exchange(gestures_.zoomButton, std::nullopt), delta);
  if (zoom_.Update(std::exchange(gestures_.pinch, std::nullopt), target_.stagedMode(), delta))
    viewpoint().SetLocalPosition(ViewpointPosition());
  UpdateViewpointShake(delta);
  turning_.Update(delta);
  target_.Update(delta);
}

// Returns the viewpoint's place behind the pivot. Its distance shrinks with the map, so that the picture
// stays the same.
glm::vec3 CameraController::ViewpointPosition() const {
  return {0, 0, std::max(zoom_.amountZ() * target_.mapScale(), -kFarthest)};
}

void CameraController::SetMapScale(float scale) {
  target_.SetMapScale(scale);
  viewpoint().SetLocalPosition(ViewpointPosition());
}

void CameraController::UpdateViewpointShake(float delta) {
  constexpr ShakeSetting kSetting;
  if (shake_.left <= 0) return;
  shake_.left = std::max(0.f, shake_.left - delta);
  shake_.elapsedTime += delta;
  if (shake_.elapsedTime < kSetting.intervalTime && shake_.left > 0) return;
  shake_.elapsedTime = 0;
  const glm::vec3 place = ViewpointPosition();
  const float strength = -place.z * std::min(1.f, shake_.left * kSetting.fade);
  const auto step = [](bool& direction) {
    return std::exchange(direction, !direction) ? -Random01() : Random01();
  };
  const float x = step(shake_.directionX), y = step(shake_.directionY);
  viewpoint().SetLocalPosition(
      place + strength * glm::vec3(x * kSetting.positionIntenseX, y * kSetting.positionIntenseY, 0));
}

}  // namespace field
