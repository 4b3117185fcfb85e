#include "field/camera/main_camera.h"

#include <algorithm>

#include "engine/render/light.h"
#include "framework/location/gps_manager.h"
#include "framework/objects/call.h"

namespace field {

void MainCamera::OnCreate() {
  mainCamera_ = object().Get<engine::Camera>();
  cullingMaskDefault_ = mainCamera_->cullingMask;
}

void MainCamera::SetMode(Mode mode, bool on) {
  mode_ = on ? mode_ | mode : mode_ & ~mode;
  const bool alone = IsMode(PlayerCreation);
  mainCamera_->cullingMask = alone ? 1u << kFigureLayer : cullingMaskDefault_;
  if (auto* gps = framework::GPSManager::instance()) gps->takesFixes = !alone;
}

void MainCamera::OnLateUpdate() {
  const LateUpdate call = onLateUpdate_;  // a copy, because the listener may replace itself
  framework::Call(call, *this);

  // Fog hides the end of the ground. It comes before the camera is low enough to see the horizon.
  constexpr float kClear = .82f, kFoggy = .64f;  // how steeply the camera looks down, 0 to 1
  engine::Ambience& air = engine::Ambience::Current();
  air.fog = std::clamp((kClear + object().forward().y) / (kClear - kFoggy), 0.f, 1.f);
  mainCamera_->farPlane = air.fog < 1 ? kFarPlane : air.fogEnd;  // where the fog is solid, the sky begins
}

}  // namespace field
