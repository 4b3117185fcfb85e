#include "field/camera/main_camera.h"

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
}

}  // namespace field
